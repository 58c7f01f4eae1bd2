using Quarl.Audio;
using Quarl.Audio.Audiometry;
using Quarl.Audio.Visualization;

namespace Brisel.Stimuli;

/// <summary>
/// The last look at an interval before anybody can hear it. Level regulators refuse what is requested too loud; this also finds
/// what has become too loud behind them, by mixing or filtering, and what none of them has touched.
/// </summary>
public static class FinishedSound
{
    private const double SafetyLimit = Calibration.SafetyLimit;

    /// <summary>Half a second.</summary>
    private const int Moment = 22050;

    /// <summary>
    /// 3 dB: how much more power than the whole sound its loudest moment may have. Speech needs as much, and so does a tone that is
    /// interrupted half of the time.
    /// </summary>
    private const double MostFluctuation = 2;

    /// <summary>What the power of a short tone or noise owes to where it is cut.</summary>
    private const double Tolerance = 1.05;

    /// <summary>The most power that chance has been seen to add to a noise of a second, as a share, and half as much again.</summary>
    private const double LuckInASecond = 0.25;

    /// <summary>
    /// How much louder than it claims to be a sound may seem: its spectrum is known for bands, and a short tone isn't all of one frequency.
    /// </summary>
    private const double MostBlur = 1.25;

    /// <summary>The spectrum of a fifth of a second. What lies this far below its peak can't matter, however well it is heard.</summary>
    private const int WindowOrder = 13;

    private const double Faintest = -80;

    /// <summary>Brings a sound to a level in dB SPL, renders and checks it.</summary>
    public static SimpleAudioClip AtLevel(IQuarlStream sound, double level)
    {
        var leveled = sound.Normalize(level);
        var clip = leveled.Cache();
        Check(clip, [leveled]);
        return clip;
    }

    /// <summary>Makes a stereo sound as quiet as the limit has it.</summary>
    public static SimpleAudioClip Soften(SimpleAudioClip clip)
    {
        var excess = Math.Max(ExcessAt(AudioChannel.Left), ExcessAt(AudioChannel.Right));
        return excess > 1 ? clip.Scale(1 / Math.Sqrt(excess)).Cache() : clip;

        double ExcessAt(AudioChannel ear) =>
            Math.Max(PowerOf(clip, (int)ear), LoudestMoment(clip, (int)ear) / MostFluctuation) / PowerAtLimit(constraints: null, ear);
    }

    /// <param name="parts">The sounds that were mixed. Those that refer to a calibration for hearing levels have theirs in dB HL.</param>
    public static void Check(SimpleAudioClip clip, IReadOnlyList<IQuarlStream> parts)
    {
        var settings = OutputSettings.Cached;
        var peak = 0f;
        foreach (var sample in clip.Samples)
        {
            if (!float.IsFinite(sample)) throw new StreamCompositionException("The stream has samples that aren't numbers.");
            peak = Math.Max(peak, Math.Abs(sample));
        }
        if (peak > 1 && settings.ClippingResponse != ClippingResponse.Ignore)
        {
            throw new StreamCompositionException(
                "Clipping detected in stream. Levels are set too high for given amplifier/calibration", 20 * Math.Log10(peak));
        }

        if (!settings.SafetyLimit) return;
        RequireSafe(clip, parts, AudioChannel.Left);
        RequireSafe(clip, parts, AudioChannel.Right);
    }

    private static void RequireSafe(SimpleAudioClip clip, IReadOnlyList<IQuarlStream> parts, AudioChannel ear)
    {
        var power = LoudestMoment(clip, (int)ear);
        if (power == 0) return;
        Part[] heard =
        [
            .. parts.Where(part => part.GetChannelRMS()[ChannelOf(part, ear)] > 0).Select(part => AsHeard(part, ear, clip.ChannelSamples)),
        ];
        // The limit of a mix is that of its sounds, mostly that of the stronger ones.
        var dose = heard.Sum(part => part.Dose);
        var limit = heard.Length > 0 ? heard.Sum(part => part.Power) / dose : PowerAtLimit(constraints: null, ear);
        if (power <= Tolerance * limit) return;
        // Few sounds get here, so it may take time to hear their parts again.
        Refuse(power / limit, heard.Sum(part => part.Dose / dose * Fluctuation(part, clip.ChannelSamples)));
        // A part that was cut behind its regulator may have lost the pauses that its level counts on.
        Refuse(PowerOf(clip, (int)ear) / limit, heard.Sum(part => part.Dose / dose * Luck(part, clip)));

        void Refuse(double excess, double allowed)
        {
            if (excess <= Tolerance * allowed) return;
            throw new StreamCompositionException(
                $"The sound would reach {SafetyLimit + 10 * Math.Log10(excess):F1} dB at the {ear.ToString().ToLower()} ear. "
                + $"The safety limit is {SafetyLimit} dB.", 10 * Math.Log10(excess / Math.Max(allowed, 1)));
        }
    }

    private static int ChannelOf(IQuarlStream sound, AudioChannel ear) => Math.Min((int)ear, sound.Channels - 1);

    private static Part AsHeard(IQuarlStream sound, AudioChannel ear, int frames)
    {
        var channel = ChannelOf(sound, ear);
        var constraints = sound.GetPresentationConstraints()[channel];
        var limit = PowerAtLimit(constraints, ear);
        if (constraints is not null && AudiometricCalibration.HasCalibrationProfile())
        {
            var samples = sound.Truncate(frames).IsolateChannel(channel).Cache().Samples;
            limit = Math.Min(limit, MostBlur * PowerAtLimit(samples, constraints.CalibrationSet, ear));
        }

        return new(sound, channel, Math.Pow(sound.GetChannelRMS()[channel], 2), limit);
    }

    private static double PowerAtLimit(PresentationConstraints? constraints, AudioChannel ear)
    {
        if (constraints is not null) return PowerAtLimit(constraints.CalibrationSet, constraints.Frequency, ear);
        var (left, right) = Calibration.GetLevelFactors(SafetyLimit, SafetyLimit);
        return Math.Pow(ear == AudioChannel.Left ? left : right, 2);
    }

    private static double PowerAtLimit(AudiometricCalibration.CalibrationSet kind, double frequency, AudioChannel ear) =>
        Math.Pow(AudiometricCalibration.GetLevelRMS(SafetyLimit, kind, frequency, ear), 2);

    /// <summary>
    /// The power at the limit of what a sound consists of, whatever it claims to be: 90 dB HL are 25 dB more at 125 Hz than at 1000 Hz, and a tone of
    /// 1000 Hz that was levelled like one of 125 Hz would hurt.
    /// </summary>
    private static double PowerAtLimit(float[] samples, AudiometricCalibration.CalibrationSet kind, AudioChannel ear)
    {
        if (kind == AudiometricCalibration.CalibrationSet.Broadband) kind = AudiometricCalibration.CalibrationSet.Narrowband;
        var spectrum = PowerSpectralDensity.Decompose(samples, WindowOrder);
        var faintest = spectrum.Max() + Faintest;
        var (power, dose) = (0.0, 0.0);
        for (var k = 1; k < spectrum.Length; k++)
        {
            if (!(spectrum[k] > faintest)) continue;
            var part = Math.Pow(10, spectrum[k] / 10);
            power += part;
            dose += part / PowerAtLimit(kind, FrequencyDomain.GetComplexSampleFrequency(2 * spectrum.Length, k), ear);
        }

        return dose > 0 ? power / dose : double.PositiveInfinity;
    }

    /// <summary>How much more power a sound has in its loudest moment than its level says, which is that of the whole sound, pauses included.</summary>
    private static double Fluctuation(Part part, int frames) =>
        Math.Min(MostFluctuation, LoudestMoment(part.Sound.Truncate(frames).Cache(), part.Channel) / part.Power);

    /// <summary>
    /// How much more power a part has as a whole than its level says, as far as chance can have made it: that of a narrow noise is another one each
    /// time, the more so the shorter it is.
    /// </summary>
    private static double Luck(Part part, SimpleAudioClip clip) => Math.Clamp(
        PowerOf(part.Sound.Truncate(clip.ChannelSamples).Cache(), part.Channel) / part.Power, 1, 1 + LuckInASecond / Math.Sqrt(clip.Duration()));

    private static double PowerOf(SimpleAudioClip clip, int channel) => Math.Pow(clip.GetChannelRMS()[channel], 2);

    /// <summary>The mean power of the loudest half second, or of the whole sound if that is more. Silence around the sound doesn't count.</summary>
    private static double LoudestMoment(SimpleAudioClip clip, int channel)
    {
        var (samples, step) = (clip.Samples, clip.Channels);
        var (first, last) = (channel, samples.Length - step + channel);
        while (first <= last && samples[first] == 0) first += step;
        while (first <= last && samples[last] == 0) last -= step;
        if (first > last) return 0;

        var frames = (last - first) / step + 1;
        var length = Math.Min(frames, Moment);
        var (whole, sum, loudest) = (0.0, 0.0, 0.0);
        for (var i = first; i <= last; i += step)
        {
            whole += Power(i);
            sum += Power(i) - (i - length * step >= first ? Power(i - length * step) : 0);
            loudest = Math.Max(loudest, sum);
        }

        return Math.Max(loudest / length, whole / frames);

        double Power(int i) => (double)samples[i] * samples[i];
    }

    /// <summary>One of the sounds of a mix, as an ear hears it.</summary>
    /// <param name="Power">What its level promises.</param>
    /// <param name="Limit">The power that is as loud as is safe.</param>
    private sealed record Part(IQuarlStream Sound, int Channel, double Power, double Limit)
    {
        public double Dose => Power / Limit;
    }
}
