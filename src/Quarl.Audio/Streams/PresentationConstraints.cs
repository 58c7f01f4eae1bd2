using Quarl.Audio.AnalyticStreams;
using Quarl.Audio.Audiometry;

namespace Quarl.Audio;

/// <summary>
/// The calibration that the level of one channel refers to. A compromise comes of mixing sounds that were levelled
/// with different ones; its level is then only nearly right.
/// </summary>
/// <param name="CalibrationSet">The kind of sound that was calibrated.</param>
/// <param name="Frequency">Of the tone or of the middle of the band, in Hz. Broadband sound has none.</param>
/// <param name="IsCompromise">Whether it comes of constraints that did not agree.</param>
public sealed record PresentationConstraints(AudiometricCalibration.CalibrationSet CalibrationSet, double Frequency, bool IsCompromise)
{
    private bool IsBroadband => CalibrationSet == AudiometricCalibration.CalibrationSet.Broadband;

    /// <summary>Whether both refer to the same calibration, compromise or not.</summary>
    public bool IsEquivalent(PresentationConstraints other) =>
        CalibrationSet == other.CalibrationSet && (IsBroadband || Frequency == other.Frequency);

    /// <summary>What holds for a channel that mixes two sounds.</summary>
    public static PresentationConstraints? Compromise(PresentationConstraints? first, PresentationConstraints? second)
    {
        if (first is null) return second;
        if (second is null || first.IsEquivalent(second)) return first;
        if (first.IsBroadband && first.IsCompromise || second.IsBroadband && second.IsCompromise) return first;
        return !first.IsBroadband && !second.IsBroadband && first.Frequency == second.Frequency
            ? new(AudiometricCalibration.CalibrationSet.Narrowband, first.Frequency, true)
            : new(AudiometricCalibration.CalibrationSet.Broadband, double.NaN, true);
    }

    /// <summary>What holds for each channel of a mix.</summary>
    public static IReadOnlyList<PresentationConstraints?> ExtractSetConstraintsChannelwise(IEnumerable<IQuarlStream> streams) =>
        streams.Select(stream => stream.GetPresentationConstraints())
            .Aggregate((mix, next) => mix.Zip(next, Compromise).ToArray());

    /// <summary>What holds for a mix of streams that have one channel each.</summary>
    public static PresentationConstraints? ExtractSetConstraints(IEnumerable<IAnalyticStream> streams)
    {
        var constraints = streams.Select(stream => stream.GetPresentationConstraints()).OfType<PresentationConstraints>().ToArray();
        return constraints.Length == 0
            ? null
            : constraints.Where(next => !next.IsEquivalent(constraints[0])).Aggregate(constraints[0], (mix, next) => Compromise(mix, next)!);
    }
}
