/*
 * Multiplies a sound by one factor for each ear. Each base constructor stores a function that
 * yields the two factors: fixed ones come back as given, while levels pass through
 * Normalization.GetEarLevels and then ScalingFactors.For. FindGains runs that function and narrows
 * the results to float for GainFilter. The two concrete classes differ in the inner stream they
 * accept, stereo or mono, and both give two gains.
 */
namespace Quarl.Audio.Filters;

/// <summary>Scales a sound by fixed factors, or so that it has a level in dB SPL at each ear.</summary>
public abstract class Normalizer : GainFilter
{
    private readonly Func<(double Left, double Right)> findFactors;

    private protected Normalizer(IQuarlStream stream, double leftFactor, double rightFactor) : base(stream, 2)
    {
        // The test is on the float value because FindGains hands out floats: 1e39 is finite as a
        // double but infinite as a float, so it is refused here.
        if (!float.IsFinite((float)leftFactor) || !float.IsFinite((float)rightFactor))
        {
            throw new StreamCompositionException($"Cannot scale a stream by {leftFactor} (left) and {rightFactor} (right).");
        }

        findFactors = () => (leftFactor, rightFactor);
    }

    /// <summary>
    /// Nothing is computed at construction. The lambda runs when FindGains is called, so an
    /// exception from finding the levels or factors appears there.
    /// </summary>
    private protected Normalizer(IQuarlStream stream, (double Left, double Right) levels, Calibration.Source source, bool safetyLimit)
        : base(stream, 2) => findFactors = () =>
    {
        var (left, right) = Normalization.GetEarLevels(levels.Left, levels.Right, source, safetyLimit);
        return ScalingFactors.For(stream, left, right);
    };

    protected override float[] FindGains()
    {
        var (left, right) = findFactors();
        return [(float)left, (float)right];
    }
}

/// <summary>The <see cref="Normalizer"/> of stereo sounds.</summary>
public class NormalizerFilter : Normalizer
{
    public NormalizerFilter(IQuarlStream stream, double leftFactor, double rightFactor)
        : base(Stereo(stream), leftFactor, rightFactor) { }

    /// <summary>
    /// The type of the third argument picks the constructor: (stream, 0.5, 0.5) scales by factors,
    /// while (stream, 65, true) aims at a level.
    /// </summary>
    public NormalizerFilter(IQuarlStream stream, double presentationLevel, bool safetyLimit = true)
        : this(stream, presentationLevel, Calibration.Source.Custom, safetyLimit) { }

    public NormalizerFilter(IQuarlStream stream, (double Left, double Right) presentationLevels, bool safetyLimit = true)
        : base(Stereo(stream), presentationLevels, Calibration.Source.Custom, safetyLimit) { }

    public NormalizerFilter(IQuarlStream stream, double presentationLevel, Calibration.Source source, bool safetyLimit = true)
        : base(Stereo(stream), (presentationLevel, presentationLevel), source, safetyLimit) { }

    /// <summary>
    /// Static, so that it can check the stream inside the constructor initializer, before the base
    /// class receives it.
    /// </summary>
    private static IQuarlStream Stereo(IQuarlStream stream) => Require(2, stream, "NormalizerFilter inner stream must have two channels.");
}

/// <summary>The <see cref="Normalizer"/> of mono sounds: both ears hear them.</summary>
public class NormalizerMonoFilter : Normalizer
{
    public NormalizerMonoFilter(IQuarlStream stream, double leftFactor, double rightFactor)
        : base(Mono(stream), leftFactor, rightFactor) { }

    public NormalizerMonoFilter(IQuarlStream stream, double presentationLevel, bool safetyLimit = true)
        : this(stream, (presentationLevel, presentationLevel), safetyLimit) { }

    public NormalizerMonoFilter(IQuarlStream stream, (double Left, double Right) presentationLevels, bool safetyLimit = true)
        : base(Mono(stream), presentationLevels, Calibration.Source.Custom, safetyLimit) { }

    /// <summary>
    /// Two entries, one for each output channel, although the inner stream has only one channel.
    /// </summary>
    public override IReadOnlyList<PresentationConstraints?> GetPresentationConstraints() => [null, null];

    private static IQuarlStream Mono(IQuarlStream stream) =>
        Require(1, stream, "NormalizerMonoFilter inner stream must have only one channel.");
}
