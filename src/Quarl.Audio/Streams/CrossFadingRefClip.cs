using Quarl.Mathematics;

namespace Quarl.Audio;

/// <summary>
/// A mono recording of noise that goes on for ever on both ears: it fades in at a random place, and where it ends it
/// fades over into its own beginning at equal power.
/// </summary>
public sealed class CrossFadingRefClip : QuarlAudioClip
{
    /// <summary>One second.</summary>
    private const int FadeSamples = IQuarlStream.StandardRate;

    private static readonly float[] Window = Windowing.GetHalfWindow(Windowing.Function.Sine, FadeSamples);

    private readonly float[] samples;
    private readonly float leftFactor;
    private readonly float rightFactor;
    private int position;

    /// <summary>How much of the fade-in has been heard.</summary>
    private int fadedIn;

    public CrossFadingRefClip(float[] samples, double leftFactor, double rightFactor, int initialPosition = -1)
    {
        if (LastStart(samples) <= 0) throw new StreamCompositionException("A recording needs more than two seconds to fade over into itself.");
        this.samples = samples;
        this.leftFactor = (float)leftFactor;
        this.rightFactor = (float)rightFactor;
        Reset();
        if (initialPosition != -1) Seek(initialPosition);
    }

    public override int Channels => 2;

    public override int TotalSamples => IQuarlStream.Endless;

    public override int ChannelSamples => IQuarlStream.Endless;

    /// <summary>Starts anew at another random place.</summary>
    public override void Reset()
    {
        position = CustomRandom.Next(0, LastStart(samples));
        fadedIn = 0;
    }

    /// <summary>Moves within the recording. A fade-in that is under way begins again there.</summary>
    public override void Seek(int position)
    {
        this.position = GeneralMath.Clamp(position, 0, LastStart(samples));
        if (fadedIn < FadeSamples) fadedIn = 0;
    }

    public override int Read(float[] data, int offset, int count)
    {
        var frames = data.AsSpan(offset, count);
        for (var i = 0; i + 1 < frames.Length; i += 2)
        {
            var sample = NextSample();
            frames[i] = leftFactor * sample;
            frames[i + 1] = rightFactor * sample;
        }

        return count;
    }

    private float NextSample()
    {
        var sample = samples[position];
        var intoFade = position - (samples.Length - FadeSamples);
        if (intoFade >= 0) sample = Window[FadeSamples - 1 - intoFade] * sample + Window[intoFade] * samples[intoFade];
        if (fadedIn < FadeSamples) sample *= Window[fadedIn++];

        // The first second was heard within the fade.
        if (++position == samples.Length) position = FadeSamples;
        return sample;
    }

    /// <summary>A loop has no beginning to measure from, and noise needs no such measure: its maker knows its level.</summary>
    public override IReadOnlyList<double> GetChannelRMS() => throw new NotSupportedException();

    private static int LastStart(float[] samples) => samples.Length - 2 * FadeSamples - 2;
}
