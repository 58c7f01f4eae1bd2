using Quarl.Mathematics;

namespace Quarl.Audio.Filters;

/// <summary>
/// Delays the sound at each ear by any time, also by parts of a sample, through the phases of its spectrum. What is pushed
/// out at the end comes in at the beginning.
/// </summary>
public class SinglePassPhaseReencoder : WholeSoundFilter
{
    private readonly double[] timeShifts;

    /// <summary>Delays a mono sound, by seconds.</summary>
    public SinglePassPhaseReencoder(IQuarlStream stream, double timeShift)
        : this(Finite(stream), [timeShift])
    {
        if (stream.Channels != 1)
        {
            throw new StreamCompositionException(
                "Cannot Single-Pass Phase Reencode a stereo stream with only one argument. Use two arguments or Split first.");
        }
    }

    /// <summary>Delays what each ear hears, by seconds.</summary>
    public SinglePassPhaseReencoder(IQuarlStream stream, double leftTimeShift, double rightTimeShift)
        : this(Finite(stream), [leftTimeShift, rightTimeShift])
    {
        if (stream.Channels > 2)
        {
            throw new StreamCompositionException("Cannot Single-Pass Phase Reencode a stream with more than 2 channels.");
        }
    }

    private SinglePassPhaseReencoder(IQuarlStream stream, double[] timeShifts) : base(stream, TransformRMSBehavior.Passthrough) =>
        this.timeShifts = timeShifts;

    public override int Channels => timeShifts.Length;

    protected override float[] Render()
    {
        var samples = new float[TotalSamples];
        for (var channel = 0; channel < Channels; channel++)
        {
            var sound = stream.ComplexSamples(Math.Min(channel, stream.Channels - 1), -1);
            if (timeShifts[channel] != 0) Delay(sound, timeShifts[channel] * SamplingRate);
            for (var i = 0; i < sound.Length; i++) samples[i * Channels + channel] = (float)sound[i].Real;
        }

        return samples;
    }

    private static void Delay(Complex64[] sound, double samples)
    {
        var phasors = PhaseShift.Phasors(sound.Length, samples);
        Fourier.Forward(sound);
        for (var k = 0; k < sound.Length; k++) sound[k] *= phasors[k];
        Fourier.Inverse(sound);
    }

    private static IQuarlStream Finite(IQuarlStream stream) => stream.ChannelSamples == IQuarlStream.Endless
        ? throw new StreamCompositionException(
            "Cannot Single-Pass Phase Reencode an infinite stream. Truncate first or use a Frame-based Reencoder.")
        : stream;
}
