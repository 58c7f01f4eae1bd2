using Quarl.Host;
using Quarl.Utility;

namespace Quarl.Audio;

/// <summary>
/// The Pod as a part of this program, for computers without the box. It lies where the box would: behind the mix of all
/// players. It has an oscillator, attenuators in tenths of a decibel, a mute for each channel, and pulses; no filters, and no latency.
/// </summary>
public sealed class SoftwarePod : IPodDevice
{
    /// <summary>Ten milliseconds in which a tone grows. A wave that begins at once is a click.</summary>
    private static readonly float[] Ramp =
        [.. Enumerable.Range(0, SoundOutput.SampleRate / 100).Select(i => 0.5f - 0.5f * MathF.Cos(MathF.PI * i / (SoundOutput.SampleRate / 100)))];

    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(2);

    private readonly SoundOutput output;
    private readonly TimeProvider time = Time.Provider;
    private readonly Channel left = new(), right = new();
    private volatile Setup setup = new(0, 0, null);
    private readonly SoundOnset onset = new();

    /// <summary>How often the sound device has taken samples.</summary>
    private volatile int fills;

    /// <summary>What was heard last, and for how many frames; the sound thread's own.</summary>
    private Setup? heard;
    private long played;

    private SoftwarePod(SoundOutput output) => this.output = output;

    public TimeSpan Latency => TimeSpan.Zero;

    public Moment Onset => onset.Value;

    /// <summary>Puts a muted box behind everything that this computer plays.</summary>
    public static SoftwarePod Connect(SoundOutput output)
    {
        var pod = new SoftwarePod(output);
        output.Behind = pod.Fill;
        return pod;
    }

    public async Task SetMuteStateAsync(AudioChannel channel, bool mute)
    {
        Channel[] channels = [.. channel != AudioChannel.Right ? [left] : (Channel[])[], .. channel != AudioChannel.Left ? [right] : (Channel[])[]];
        foreach (var changed in channels) changed.Open = !mute;
        if (!mute || channels.All(changed => changed.Muted)) return;

        // The samples that are being made now may still be heard. After that, the sound fades.
        var (begun, first) = (time.GetTimestamp(), fills + 2);
        while (output.Present && (fills < first || channels.Any(changed => changed.Sounds)))
        {
            if (time.GetElapsedTime(begun) > Patience) throw new TimeoutException("The sound device has stopped in the middle of a sound.");
            await Task.Delay(TimeSpan.FromMilliseconds(5), time);
        }
        foreach (var changed in channels) changed.Muted = true;
    }

    public Task PrepareAudioAsync(double attenuation, PresentationConstraints? left, PresentationConstraints? right) =>
        Take(new(ToFactor(attenuation), ToFactor(attenuation), null));

    public Task PrepareOscillatorAsync(OscillatorPresentation presentation) => Take(new(
        presentation.LeftStimulus is { } left ? ToFactor(left.Attenuation) : 0,
        presentation.RightStimulus is { } right ? ToFactor(right.Attenuation) : 0,
        presentation));

    private static float ToFactor(double attenuation) => double.IsNaN(attenuation)
        ? throw new ArgumentException("An attenuation must be a number, or nobody knows how loud the sound is.")
        : (float)Decibels.ToFactor(-Math.Clamp(Math.Round(attenuation * 10), 0, 1599) / 10);

    private Task Take(Setup next)
    {
        // What sounds with the old attenuation would be far too loud with the new one.
        if (!left.Muted || !right.Muted)
        {
            throw new InvalidOperationException("The box must be muted before it is set up anew.");
        }
        onset.Forget();
        setup = next;
        return Task.CompletedTask;
    }

    /// <summary>The sound thread's part.</summary>
    private void Fill(Span<float> mix)
    {
        var (openLeft, openRight, now) = (left.Open, right.Open, setup);
        if (openLeft || openRight || left.Sounds || right.Sounds)
        {
            Fill(mix, now, openLeft, openRight);
        }
        else
        {
            mix.Clear();
        }
        fills++;
    }

    private void Fill(Span<float> mix, Setup now, bool openLeft, bool openRight)
    {
        if (!ReferenceEquals(heard, now)) (heard, played) = (now, 0);
        var tone = now.Oscillator;
        // The device's samples were counted when they were mixed.
        if (tone is not null && played == 0) onset.Note(output.Flow.Delay - mix.Length / 2.0 / SoundOutput.SampleRate);
        for (var i = 0; i + 1 < mix.Length; i += 2, played++)
        {
            if (tone is not null)
            {
                var wave = (float)Math.Sin(2 * Math.PI * (tone.Frequency * played / SoundOutput.SampleRate % 1));
                mix[i] = wave * now.EnvelopeOf(tone.LeftStimulus, played);
                mix[i + 1] = wave * now.EnvelopeOf(tone.RightStimulus, played);
            }
            mix[i] *= now.Left * left.Step(openLeft);
            mix[i + 1] *= now.Right * right.Step(openRight);
        }
    }

    /// <param name="Left">What the attenuator leaves of a sample.</param>
    /// <param name="Oscillator">What the oscillator plays; null while the computer is heard.</param>
    private sealed record Setup(float Left, float Right, OscillatorPresentation? Oscillator)
    {
        private readonly long pulse = (Oscillator?.PulsePresentTimeMS ?? 0) * SoundOutput.SampleRate / 1000;
        private readonly long pause = (Oscillator?.PulseMuteTimeMS ?? 0) * SoundOutput.SampleRate / 1000;
        private readonly long end = (long)((Oscillator?.DurationMS ?? 0) * SoundOutput.SampleRate / 1000);

        /// <summary>
        /// How much of the tone is heard: it grows and fades within each pulse. It ends by itself, also when the program is too busy to mute it.
        /// </summary>
        public float EnvelopeOf(OscillatorStimulus? stimulus, long frame)
        {
            if (stimulus is null || frame >= end) return 0;
            var fromEdge = Math.Min(frame, end - frame);
            if (stimulus.Pulsing)
            {
                fromEdge = frame % (pulse + pause);
                fromEdge = Math.Min(fromEdge, pulse - fromEdge);
            }
            return fromEdge >= Ramp.Length ? 1 : fromEdge > 0 ? Ramp[fromEdge] : 0;
        }
    }

    /// <summary>The mute of one channel. It opens at once, since nothing sounds by then, and closes as a sound fades.</summary>
    private sealed class Channel
    {
        private volatile int step;
        private volatile bool open;

        /// <summary>What is asked for.</summary>
        public bool Open
        {
            get => open;
            set
            {
                if (value) Muted = false;
                open = value;
            }
        }

        /// <summary>Whether the channel is known to be silent; the main thread's own.</summary>
        public bool Muted { get; set; } = true;

        /// <summary>Whether something was still heard at the end of the last samples.</summary>
        public bool Sounds => step > 0;

        /// <summary>What the mute leaves of the next sample.</summary>
        public float Step(bool isOpen)
        {
            step = isOpen ? Ramp.Length : Math.Max(0, step - 1);
            return step == Ramp.Length ? 1 : Ramp[step];
        }
    }
}
