/*
 * Scales sample arrays so that they are heard at a wanted level. The methods that take a level
 * first get the RMS wanted at each ear from GetPlayableFactors, then let Resolve settle the
 * scheme, and hand both to a NormalizeStereo or NormalizeMono method. Those divide the wanted
 * amplitude by the one that is present, through Measured or Assigned. ScaleStereo and SpreadMono
 * then write the result as interleaved stereo. A level or factor that can't be had throws before
 * any sample is written, whereas an array that is too short is only logged and left as it was.
 */
using Quarl.Host;

namespace Quarl.Audio;

public static partial class Normalization
{
    /// <summary>Brings stereo samples to a level.</summary>
    public static void Normalize(
        double desiredLevel, float[] samples, float[]? destination = null, Scheme scheme = Scheme.RMS,
        Calibration.Source source = Calibration.Source.Custom, bool safetyLimit = true)
    {
        // These are the RMS amplitudes wanted at the ears, not yet multipliers for the samples.
        // Asking for them first means that an unplayable level throws while the samples are still
        // untouched.
        var (left, right) = GetPlayableFactors(desiredLevel, source, safetyLimit);
        if (Resolve(scheme, Scheme.RMS, rmsKnown: false) == Scheme.Peak) NormalizeStereo_Peak(left, right, samples, destination);
        else NormalizeStereo_RMS(left, right, samples, destination);
    }

    /// <summary>Brings stereo samples, whose RMS the caller knows, to a level.</summary>
    public static void Normalize(
        double desiredLevel, double effectiveRMS, float[] samples, float[]? destination = null, Scheme scheme = Scheme.RMSAssigned,
        Calibration.Source source = Calibration.Source.Custom, bool safetyLimit = true)
    {
        var (left, right) = GetPlayableFactors(desiredLevel, source, safetyLimit);
        // An unexpected scheme such as MAX comes back from Resolve as RMSAssigned, so it ends in
        // the default branch and uses the caller's RMS.
        switch (Resolve(scheme, Scheme.RMSAssigned, rmsKnown: true))
        {
            case Scheme.RMS: NormalizeStereo_RMS(left, right, samples, destination); break;
            case Scheme.Peak: NormalizeStereo_Peak(left, right, samples, destination); break;
            default: NormalizeStereo_TargetRMS(left, right, effectiveRMS, samples, destination); break;
        }
    }

    /// <summary>Brings mono samples to a level.</summary>
    /// <returns>The stereo output, a new one if none was given.</returns>
    public static float[]? NormalizeMono(
        double desiredLevel, float[] monoInput, float[]? stereoOutput = null, int inputOffset = 0, int outputOffset = 0,
        int sampleCount = int.MaxValue, Scheme scheme = Scheme.RMS,
        Calibration.Source source = Calibration.Source.Custom, bool safetyLimit = true)
    {
        var (left, right) = GetPlayableFactors(desiredLevel, source, safetyLimit);
        return Resolve(scheme, Scheme.RMS, rmsKnown: false) == Scheme.Peak
            ? NormalizeMono_Peak(left, right, monoInput, stereoOutput, inputOffset, outputOffset, sampleCount)
            : NormalizeMono_RMS(left, right, monoInput, stereoOutput, inputOffset, outputOffset, sampleCount);
    }

    /// <summary>Brings mono samples, whose RMS the caller knows, to a level.</summary>
    /// <returns>The stereo output, a new one if none was given.</returns>
    public static float[]? NormalizeMono(
        double desiredLevel, double effectiveRMS, float[] monoInput, float[]? stereoOutput = null, int inputOffset = 0, int outputOffset = 0,
        int sampleCount = int.MaxValue, Scheme scheme = Scheme.RMS,
        Calibration.Source source = Calibration.Source.Custom, bool safetyLimit = true)
    {
        var (left, right) = GetPlayableFactors(desiredLevel, source, safetyLimit);
        // Only RMSAssigned uses effectiveRMS. The other schemes measure the chosen samples, and an
        // unexpected scheme falls back to RMS here.
        return Resolve(scheme, Scheme.RMS, rmsKnown: true) switch
        {
            Scheme.RMSAssigned =>
                NormalizeMono_TargetRMS(left, right, effectiveRMS, monoInput, stereoOutput, inputOffset, outputOffset, sampleCount),
            Scheme.Peak => NormalizeMono_Peak(left, right, monoInput, stereoOutput, inputOffset, outputOffset, sampleCount),
            _ => NormalizeMono_RMS(left, right, monoInput, stereoOutput, inputOffset, outputOffset, sampleCount),
        };
    }

    /// <summary>
    /// Both channels are divided by the RMS of the louder one, which keeps their balance. With 0.2
    /// on the left, 0.1 on the right and 0.1 wanted at both ears, both factors are 0.5 and the
    /// channels end at 0.1 and 0.05.
    /// </summary>
    public static void NormalizeStereo_RMS(double levelFactorL, double levelFactorR, float[] samples, float[]? destination = null) =>
        ScaleStereo(samples, destination, Measured(levelFactorL, levelFactorR, LouderRMS(samples)));

    /// <summary>
    /// An odd sample at the end belongs to no frame and isn't scaled, so it mustn't set the peak
    /// either: of 5 samples, 5 / 2 * 2 = 4 are searched.
    /// </summary>
    public static void NormalizeStereo_Peak(double levelFactorL, double levelFactorR, float[] samples, float[]? destination = null) =>
        ScaleStereo(samples, destination, Measured(PeakOf(levelFactorL), PeakOf(levelFactorR), Peak(samples.AsSpan(0, samples.Length / 2 * 2))));

    /// <summary>
    /// Nothing is measured here, so the result is only as right as effectiveRMS. A 0 or NaN there
    /// throws, even if the samples are silent.
    /// </summary>
    public static void NormalizeStereo_TargetRMS(
        double levelFactorL, double levelFactorR, double effectiveRMS, float[] samples, float[]? destination = null) =>
        ScaleStereo(samples, destination, Assigned(levelFactorL, levelFactorR, effectiveRMS));

    /// <summary>
    /// The RMS is taken from the samples that SpreadMono picks, not from the whole input, so a part
    /// of a longer sound is brought to the level by itself.
    /// </summary>
    public static float[]? NormalizeMono_RMS(
        double levelFactorL, double levelFactorR, float[] monoInput, float[]? stereoOutput = null,
        int inputOffset = 0, int outputOffset = 0, int sampleCount = int.MaxValue) =>
        SpreadMono(monoInput, stereoOutput, inputOffset, outputOffset, sampleCount,
            samples => Measured(levelFactorL, levelFactorR, MemoryClip.RootMeanSquare(samples, 0, 1)));

    public static float[]? NormalizeMono_Peak(
        double levelFactorL, double levelFactorR, float[] monoInput, float[]? stereoOutput = null,
        int inputOffset = 0, int outputOffset = 0, int sampleCount = int.MaxValue) =>
        SpreadMono(monoInput, stereoOutput, inputOffset, outputOffset, sampleCount,
            samples => Measured(PeakOf(levelFactorL), PeakOf(levelFactorR), Peak(samples)));

    public static float[]? NormalizeMono_TargetRMS(
        double levelFactorL, double levelFactorR, double effectiveRMS, float[] monoInput, float[]? stereoOutput = null,
        int inputOffset = 0, int outputOffset = 0, int sampleCount = int.MaxValue) =>
        SpreadMono(monoInput, stereoOutput, inputOffset, outputOffset, sampleCount, _ => Assigned(levelFactorL, levelFactorR, effectiveRMS));

    /// <summary>Scales mono samples in place to an RMS of 1.</summary>
    public static void NormalizeRMSMono(float[] samples)
    {
        // Both wanted values are 1, so the two factors are equal and one is enough.
        var (factor, _) = Measured(1, 1, MemoryClip.RootMeanSquare(samples, 0, 1));
        foreach (ref var sample in samples.AsSpan()) sample *= factor;
    }

    /// <summary>Scales stereo samples in place so that the louder channel has an RMS of 1.</summary>
    public static void NormalizeRMSStereo(float[] samples) => NormalizeStereo_RMS(1, 1, samples);

    /// <summary>The scheme that can be followed; says so if it isn't the one that was asked for.</summary>
    private static Scheme Resolve(Scheme scheme, Scheme usual, bool rmsKnown)
    {
        // Every way out returns RMS, Peak or RMSAssigned, and RMSAssigned only if the caller gave
        // an RMS. The callers' switches rely on this. A mismatch is logged, and the sound is still
        // scaled.
        switch (scheme)
        {
            case Scheme.RMS or Scheme.Peak:
                if (rmsKnown) Log.Error("Argument effectiveRMS provided, but not meaningful.");
                return scheme;
            case Scheme.RMSAssigned:
                if (rmsKnown) return scheme;
                Log.Error("You must provide a effectiveRMS to use this Scheme.");
                return Scheme.RMS;
            default:
                Log.Error($"Unexpected Scheme: {scheme}");
                // This ends after one more step, since the callers pass RMS or RMSAssigned as the
                // usual scheme, and each of these has its own case above.
                return Resolve(usual, usual, rmsKnown);
        }
    }

    /// <summary>
    /// Throws if the level is above the safety limit while that is in force, if the calibration
    /// doesn't know an ear, or if an ear would need more than a full-scale sine. Both ears must
    /// pass, even if one channel of the samples is silent.
    /// </summary>
    private static (double Left, double Right) GetPlayableFactors(double desiredLevel, Calibration.Source source, bool safetyLimit)
    {
        var (left, right) = GetEarLevels(desiredLevel, desiredLevel, source, safetyLimit);
        return (left.Playable, right.Playable);
    }

    /// <summary>
    /// Measured divides the wanted amplitude by the present one, so where a peak is present, a peak
    /// must be wanted too.
    /// </summary>
    private static double PeakOf(double rms) => rms * Calibration.RmsToPeak;

    /// <summary>
    /// Gives 0 for an empty span, which Measured then treats as silence. A NaN among the samples
    /// carries through Math.Max and makes the factor throw.
    /// </summary>
    private static double Peak(ReadOnlySpan<float> samples)
    {
        var peak = 0f;
        foreach (var sample in samples) peak = Math.Max(peak, Math.Abs(sample));
        return peak;
    }

    /// <summary>
    /// The samples are interleaved: the left channel starts at 0, the right one at 1, and each goes
    /// on in steps of 2.
    /// </summary>
    private static double LouderRMS(float[] samples) =>
        Math.Max(MemoryClip.RootMeanSquare(samples, 0, 2), MemoryClip.RootMeanSquare(samples, 1, 2));

    /// <summary>The factors from what was measured; silence is left as it is.</summary>
    private static (float Left, float Right) Measured(double left, double right, double present) =>
        present == 0 ? (1, 1) : Assigned(left, right, present);

    /// <summary>The factors from what a caller says of the samples, which may not be silent if it says 0.</summary>
    private static (float Left, float Right) Assigned(double left, double right, double present) =>
        ((float)ScalingFactors.Factor(left, present), (float)ScalingFactors.Factor(right, present));

    /// <summary>
    /// Without a destination the samples are overwritten. A longer destination keeps what it holds
    /// behind the samples' frames.
    /// </summary>
    private static void ScaleStereo(float[] samples, float[]? destination, (float Left, float Right) factors)
    {
        destination ??= samples;
        if (destination.Length < samples.Length)
        {
            Log.Error($"Destination length ({destination.Length}) shorter than Source length ({samples.Length})");
            return;
        }

        for (var i = 0; i + 1 < samples.Length; i += 2)
        {
            (destination[i], destination[i + 1]) = (factors.Left * samples[i], factors.Right * samples[i + 1]);
        }
    }

    /// <summary>
    /// inputOffset and sampleCount count mono samples, outputOffset counts stereo frames, so output
    /// indexes are doubled. When a length doesn't fit, the caller gets back what was passed as
    /// stereoOutput, which is null if there was none.
    /// </summary>
    private static float[]? SpreadMono(
        float[] monoInput, float[]? stereoOutput, int inputOffset, int outputOffset, int sampleCount,
        Func<ReadOnlySpan<float>, (float Left, float Right)> getFactors)
    {
        // int.MaxValue stands for as many as fit. With 100 samples in, inputOffset 20, an output
        // of 120 and outputOffset 10, the input leaves 80 and the output 120 / 2 - 10 = 50, so 50
        // are taken. Any other count is checked below, not shortened.
        if (sampleCount == int.MaxValue)
        {
            var room = stereoOutput is null ? int.MaxValue : stereoOutput.Length / 2 - outputOffset;
            sampleCount = Math.Max(0, Math.Min(monoInput.Length - inputOffset, room));
        }

        var requiredLength = 2 * (outputOffset + sampleCount);
        if (monoInput.Length < inputOffset + sampleCount)
        {
            Log.Error($"Input length ({monoInput.Length}) shorter than required length ({inputOffset + sampleCount})");
            return stereoOutput;
        }

        if (stereoOutput is not null && stereoOutput.Length < requiredLength)
        {
            Log.Error($"Output length ({stereoOutput.Length}) shorter than required length ({requiredLength})");
            return stereoOutput;
        }

        // A new array also has room for outputOffset frames in front, which stay silent.
        stereoOutput ??= new float[requiredLength];
        var samples = monoInput.AsSpan(inputOffset, sampleCount);
        // The factors are found once, for all the chosen samples, and before the first write, so
        // that a failure leaves a given output unchanged.
        var (left, right) = getFactors(samples);
        for (var i = 0; i < samples.Length; i++)
        {
            (stereoOutput[2 * (outputOffset + i)], stereoOutput[2 * (outputOffset + i) + 1]) = (left * samples[i], right * samples[i]);
        }

        return stereoOutput;
    }
}
