using Quarl.Audio;
using Quarl.Audio.Audiometry;

namespace Stimuli;

/// <summary>
/// The last look at an interval before anybody can hear it. Level regulators refuse what is requested too loud; this also finds
/// what has become too loud behind them, by mixing or filtering, and what none of them has touched.
/// </summary>
internal static class FinishedSound
{
    private const double SafetyLimit = 90;

    /// <summary>25 ms.</summary>
    private const int BlockFrames = 1102;

    private const int BlocksPerSecond = 40;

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
        var power = LoudestSecond(clip, (int)ear);
        if (power == 0) return;
        var excess = power / PowerAtLimit(parts, ear);
        // Few sounds get here, so it may take time to hear their parts again.
        if (excess <= Tolerance || excess <= Tolerance * parts.Max(part => Fluctuation(part, ear, clip.ChannelSamples))) return;
        throw new StreamCompositionException(
            $"The sound would reach {SafetyLimit + 10 * Math.Log10(excess):F1} dB at the {ear.ToString().ToLower()} ear. "
            + $"The safety limit is {SafetyLimit} dB.");
    }

    /// <summary>The power that is as loud as is safe. A mix takes it from its sounds, mostly from the stronger ones.</summary>
    private static double PowerAtLimit(IReadOnlyList<IQuarlStream> parts, AudioChannel ear)
    {
        double sum = 0, dose = 0;
        foreach (var part in parts)
        {
            var power = PowerOf(part, ear);
            sum += power;
            dose += power / PowerAtLimit(part.GetPresentationConstraints()[ChannelOf(part, ear)], ear);
        }

        return sum > 0 ? sum / dose : PowerAtLimit(constraints: null, ear);
    }

    private static double PowerAtLimit(PresentationConstraints? constraints, AudioChannel ear)
    {
        var (left, right) = Calibration.GetLevelFactors(SafetyLimit, SafetyLimit);
        var amplitude = constraints is not null
            ? AudiometricCalibration.GetLevelRMS(SafetyLimit, constraints.calibrationSet, constraints.frequency, ear)
            : ear == AudioChannel.Left ? left : right;
        return amplitude * amplitude;
    }

    /// <summary>
    /// How much more power a sound has in its loudest second than its level says. A level is that of the whole sound, its pauses
    /// included, and noise is never even.
    /// </summary>
    private static double Fluctuation(IQuarlStream part, AudioChannel ear, int frames) =>
        PowerOf(part, ear) is > 0 and var power
            ? Math.Min(MostFluctuation, LoudestSecond(part.Truncate(frames).Cache(), ChannelOf(part, ear)) / power)
            : 1;

    private static double PowerOf(IQuarlStream part, AudioChannel ear) => Math.Pow(part.GetChannelRMS()[ChannelOf(part, ear)], 2);

    private static int ChannelOf(IQuarlStream part, AudioChannel ear) => Math.Min((int)ear, part.Channels - 1);

    /// <summary>The mean power of the loudest second, or of the whole sound when it is shorter. Silence around it doesn't count.</summary>
    private static double LoudestSecond(SimpleAudioClip clip, int channel)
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

        var length = Math.Min(blocks.Length, BlocksPerSecond);
        var sum = blocks.AsSpan(0, length).ToArray().Sum();
        var loudest = sum;
        for (var next = length; next < blocks.Length; next++) loudest = Math.Max(loudest, sum += blocks[next] - blocks[next - length]);
        return loudest / length * blocks.Length / frames;
    }
}
