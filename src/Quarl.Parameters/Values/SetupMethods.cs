/*
 * Builds the entries of dropdowns by pairing enumeration values with names from
 * StimEnumExtensions. Each public method lists its values by hand, in the order in which they
 * appear, and Choices or Phases makes the pairs. An enumeration member that is added later shows
 * up only when it is named here too, and the MAX members stay out for the same reason.
 */
using Quarl.Audio;

namespace Quarl.Parameters;

/// <summary>Choice lists that any settings class may name in its dropdowns.</summary>
public static class SetupMethods
{
    public static List<ValueNamePair> GenFreq0123() =>
        Phases(GenerationPhase.Instance, GenerationPhase.Interval, GenerationPhase.Trial, GenerationPhase.Task);

    /// <summary>
    /// Leaves out Interval, so a value can change within a sound or last for the whole trial.
    /// </summary>
    public static List<ValueNamePair> GenFreq023() => Phases(GenerationPhase.Instance, GenerationPhase.Trial, GenerationPhase.Task);

    /// <summary>
    /// Leaves out Instance, the one phase in which RandomizingProperty draws at each read.
    /// </summary>
    public static List<ValueNamePair> GenFreq123() => Phases(GenerationPhase.Interval, GenerationPhase.Trial, GenerationPhase.Task);

    public static List<ValueNamePair> GenFreq23() => Phases(GenerationPhase.Trial, GenerationPhase.Task);

    /// <summary>
    /// Shows Trial as "Block", but the value behind the entry is still GenerationPhase.Trial.
    /// </summary>
    public static List<ValueNamePair> GenFreqBlock23() =>
        Choices(StimEnumExtensions.ToAltDisplayName, GenerationPhase.Trial, GenerationPhase.Task);

    public static List<ValueNamePair> GenFreqBlock123() =>
        Choices(StimEnumExtensions.ToAltDisplayName, GenerationPhase.Interval, GenerationPhase.Trial, GenerationPhase.Task);

    public static List<ValueNamePair> FrequencyDistributionChoices() =>
        Choices(StimEnumExtensions.ToDisplayName, FrequencyDistribution.Exponential, FrequencyDistribution.Linear);

    public static List<ValueNamePair> AmplitudeFactorChoices() => Choices(
        StimEnumExtensions.ToDisplayName, AmplitudeFactor.Violet, AmplitudeFactor.Blue, AmplitudeFactor.White, AmplitudeFactor.Pink,
        AmplitudeFactor.Brown);

    public static List<ValueNamePair> AmplitudeDistributionChoices() => Choices(
        StimEnumExtensions.ToDisplayName, AmplitudeDistribution.Unitary, AmplitudeDistribution.FlatRandom, AmplitudeDistribution.Rayleigh);

    /// <summary>
    /// Uses the longer names, such as "Monaural Left" and "Diotic"; the two methods below show the
    /// plain member names.
    /// </summary>
    public static List<ValueNamePair> AudioChannelPresentationNames() =>
        Choices(StimEnumExtensions.ToPresentationName, AudioChannel.Left, AudioChannel.Right, AudioChannel.Both);

    public static List<ValueNamePair> AudioChannelLRPresentationNames() =>
        Choices(StimEnumExtensions.ToSimplePresentationName, AudioChannel.Left, AudioChannel.Right);

    public static List<ValueNamePair> AudioChannelLRBPresentationNames() =>
        Choices(StimEnumExtensions.ToSimplePresentationName, AudioChannel.Left, AudioChannel.Right, AudioChannel.Both);

    /// <summary>
    /// The names are written out here, as StimEnumExtensions has none for this enumeration.
    /// </summary>
    public static List<ValueNamePair> GetRMSBehaviorChoices() =>
        [new(TransformRMSBehavior.Passthrough, "Passthrough"), new(TransformRMSBehavior.Recalculate, "Recalculate")];

    private static List<ValueNamePair> Phases(params GenerationPhase[] phases) => Choices(StimEnumExtensions.ToDisplayName, phases);

    /// <summary>
    /// Makes a new list at each call, so callers share none. T selects which overload of
    /// ToDisplayName is meant. A value without a name would be logged and listed with an empty one.
    /// </summary>
    private static List<ValueNamePair> Choices<T>(Func<T, string> nameOf, params T[] values) where T : struct, Enum =>
        [.. values.Select(value => new ValueNamePair(value, nameOf(value)))];
}
