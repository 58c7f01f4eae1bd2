using Quarl.Audio;
using Quarl.Audio.Audiometry;

namespace Brisel.Stimuli;

/// <summary>
/// The last look at an interval before anybody can hear it. Level regulators refuse what is requested too loud; this also finds
/// what has become too loud behind them, by mixing or filtering, and what none of them has touched.
/// </summary>
internal static class FinishedSound
{
    private const double SafetyLimit = Calibration.SafetyLimit;

    /// <summary>25 ms.</summary>
    private const int BlockFrames = 1102;

    private const int BlocksPerSecond = 40;

    /// <summary>An eighth of a second: what sound level meters call fast, as they call a second slow.</summary>
    private const int BlocksPerMoment = 5;

    /// <summary>How much more power than a second a moment may have: with the 3 dB below, that is 10 dB, as syllables have in speech.</summary>
    private const double MostOfMoment = 5;

    /// <summary>3 dB: a tone that is interrupted half of the time has this over its level while it sounds.</summary>
    private const double MostFluctuation = 2;

    /// <summary>What the power of a short tone or noise owes to where it is cut.</summary>
    private const double Tolerance = 1.05;

    /// <param name="parts">The sounds that were mixed. Those that refer to a calibration for hearing levels have theirs in dB HL.</param>
    public static void Check(SimpleAudioClip clip, IReadOnlyList<IQuarlStream> parts)
    {
        var settings = OutputSettings.Cached;
        foreach (var sample in clip.Samples)
        {
            if (!float.IsFinite(sample)) throw new StreamCompositionException("The stream has samples that aren't numbers.");
            if (Math.Abs(sample) > 1 && settings.ClippingResponse != ClippingResponse.Ignore)
            {
                throw new StreamCompositionException(
                    "Clipping detected in stream. Levels are set too high for given amplifier/calibration");
            }
        }

        if (!settings.SafetyLimit) return;
        RequireSafe(clip, parts, AudioChannel.Left);
        RequireSafe(clip, parts, AudioChannel.Right);
    }

    private static void RequireSafe(SimpleAudioClip clip, IReadOnlyList<IQuarlStream> parts, AudioChannel ear)
    {
        var power = LoudestPower(clip, (int)ear);
        if (power == 0) return;
        Part[] heard = [.. parts.Select(part => AsHeard(part, ear)).Where(part => part.Power > 0)];
        // The limit of a mix is that of its sounds, mostly that of the stronger ones.
        var dose = heard.Sum(part => part.Dose);
        var excess = power / (heard.Length > 0 ? heard.Sum(part => part.Power) / dose : PowerAtLimit(constraints: null, ear));
        if (excess <= Tolerance) return;
        // Few sounds get here, so it may take time to hear their parts again.
        if (excess <= Tolerance * heard.Sum(part => part.Dose / dose * Fluctuation(part, clip.ChannelSamples))) return;
        throw new StreamCompositionException(
            $"The sound would reach {SafetyLimit + 10 * Math.Log10(excess):F1} dB at the {ear.ToString().ToLower()} ear. "
            + $"The safety limit is {SafetyLimit} dB.");
    }

    private static Part AsHeard(IQuarlStream sound, AudioChannel ear)
    {
        var channel = Math.Min((int)ear, sound.Channels - 1);
        return new(
            sound, channel, Math.Pow(sound.GetChannelRMS()[channel], 2), PowerAtLimit(sound.GetPresentationConstraints()[channel], ear));
    }

    private static double PowerAtLimit(PresentationConstraints? constraints, AudioChannel ear)
    {
        var (left, right) = Calibration.GetLevelFactors(SafetyLimit, SafetyLimit);
        var amplitude = constraints is not null
            ? AudiometricCalibration.GetLevelRMS(SafetyLimit, constraints.CalibrationSet, constraints.Frequency, ear)
            : ear == AudioChannel.Left ? left : right;
        return amplitude * amplitude;
    }

    /// <summary>
    /// How much more power a sound has where it is loudest than its level says. A level is that of the whole sound, its pauses
    /// included, and noise is never even.
    /// </summary>
    private static double Fluctuation(Part part, int frames) =>
        Math.Min(MostFluctuation, LoudestPower(part.Sound.Truncate(frames).Cache(), part.Channel) / part.Power);

    /// <summary>
    /// The mean power of the loudest second, or of the whole sound when it is shorter; more if a moment stands out. Silence around
    /// the sound doesn't count.
    /// </summary>
    private static double LoudestPower(SimpleAudioClip clip, int channel)
    {
        var (samples, step) = (clip.Samples, clip.Channels);
        var (first, last) = (channel, samples.Length - step + channel);
        while (first <= last && samples[first] == 0) first += step;
        while (first <= last && samples[last] == 0) last -= step;
        if (first > last) return 0;

        var frames = (last - first) / step + 1;
        var blocks = new double[Math.Max(1, frames / BlockFrames)];
        for (var i = 0; i < frames; i++)
        {
            double sample = samples[first + i * step];
            blocks[(long)i * blocks.Length / frames] += sample * sample;
        }

        return Math.Max(Loudest(BlocksPerSecond), Loudest(BlocksPerMoment) / MostOfMoment) * blocks.Length / frames;

        double Loudest(int length)
        {
            length = Math.Min(length, blocks.Length);
            var sum = blocks.AsSpan(0, length).ToArray().Sum();
            var loudest = sum;
            for (var next = length; next < blocks.Length; next++) loudest = Math.Max(loudest, sum += blocks[next] - blocks[next - length]);
            return loudest / length;
        }
    }

    /// <summary>One of the sounds of a mix, as an ear hears it.</summary>
    /// <param name="Power">What its level promises.</param>
    /// <param name="Limit">The power that is as loud as is safe.</param>
    private sealed record Part(IQuarlStream Sound, int Channel, double Power, double Limit)
    {
        public double Dose => Power / Limit;
    }
}
