/*
 * Tells the rest of the task how many trials of each kind make up a length, whether one modality
 * is used or two. AvdatSequenceGenerator asks CountTrials for its four kinds to mix them, AvdatLog
 * to scale its scores, and AvdatPanel to see whether sound is needed. AvdatTrialKind is compared
 * by value, so that it can serve as a dictionary key and in the comparison that picks the single
 * kind.
 */
using Quarl.Parameters;

namespace Brisel.Tasks.Speech;

/// <summary>
/// The names are data as well: the dropdown offers them, the single modality compares its setting
/// with one, and the log writes them. A new name would no longer match settings stored under the
/// old one.
/// </summary>
public enum AvdatStimulusType { Auditory = 0, Visual = 1 }

/// <summary>What is asked for: what was heard, or what was seen.</summary>
/// <param name="IsCued">Whether the participant knows it beforehand.</param>
public readonly record struct AvdatTrialKind(AvdatStimulusType StimulusType, bool IsCued);

/// <summary>Whether there is one thing to attend to at a time, or something to hear and something else to see.</summary>
[PropertyGroupTitle("Modality Type", "ModalityType")]
[PropertyGroupInfo("The modality type.")]
public interface IAvdatModalityType : IPropertyGroup
{
    /// <summary>Whoever is right less often at a length, and makes mistakes there, gets no longer sequences.</summary>
    int MinimumCorrectTrials { get; set; }

    /// <summary>
    /// Must equal the sum of CountTrials over the four kinds, as the total score is divided by it
    /// and the kinds' scores by their own counts. AvdatStageInfo.FindFault refuses 0.
    /// </summary>
    int TotalTrialsPerLength { get; }

    /// <summary>Of how many trials each length consists.</summary>
    int CountTrials(AvdatTrialKind kind);
}

[PropertyChoiceTitle("Single Modality", "SingleModality")]
[PropertyChoiceInfo("Participants only hear digits, or only see letters.")]
public sealed class AvdatSingleModalityType : CommonPropertyGroup, IAvdatModalityType
{
    [StringDropdownDisplay("Stimulus Type", "", retainMissingValues: false, nameof(GetStimulusTypes))]
    [FieldInfo("Auditory: digits are heard. Visual: letters are seen.")]
    public string StimulusType { get; set; } = "";

    [BoolDisplay("IsCued", "Cued", true)]
    [FieldInfo("People know beforehand whether to listen or to look.")]
    public bool IsCued { get; set; }

    [RunsWith(atMost: Doable.Trials)]
    [IntFieldDisplay("Trials Per Length", 3, 1)]
    [FieldInfo("How many sequences of each length come. Usually 3.")]
    public int TrialsPerLength { get; set; }

    /// <summary>
    /// May exceed the trials per length: Play stops only after a miss, so three right out of three
    /// lead on even if 4 are asked for.
    /// </summary>
    [IntFieldDisplay("Minimum Correct Trials", 1, 1)]
    [FieldInfo("From the minimum length on, so many of them must be right to go on to longer ones. Usually 1.")]
    public int MinimumCorrectTrials { get; set; }

    public int TotalTrialsPerLength => TrialsPerLength;

    /// <summary>
    /// Any text but `Auditory`, an empty one too, means visual.
    /// </summary>
    private AvdatTrialKind Kind =>
        new(StimulusType == nameof(AvdatStimulusType.Auditory) ? AvdatStimulusType.Auditory : AvdatStimulusType.Visual, IsCued);

    /// <summary>
    /// An auditory cued setting of 3 gives the generator the counts 0, 3, 0, 0.
    /// </summary>
    public int CountTrials(AvdatTrialKind kind) => kind == Kind ? TrialsPerLength : 0;

    public static IEnumerable<string> GetStimulusTypes() => Enum.GetNames<AvdatStimulusType>();
}

[PropertyChoiceTitle("Dual Modality", "DualModality")]
[PropertyChoiceInfo("Participants hear digits and see letters at the same time, and learn which of them to type.")]
public sealed class AvdatDualModalityType : CommonPropertyGroup, IAvdatModalityType
{
    /// <summary>
    /// 0 leaves this kind out; FindFault objects when all four are 0.
    /// </summary>
    [RunsWith(atMost: Doable.Trials)]
    [IntFieldDisplay("Auditory Uncued Trials Per Length", 3, 0)]
    [FieldInfo("Sequences of each length in which the heard digits count, and people don't know it beforehand. Usually 3.")]
    public int AuditoryUncuedTrialsPerLength { get; set; }

    [RunsWith(atMost: Doable.Trials)]
    [IntFieldDisplay("Auditory Cued Trials Per Length", 3, 0)]
    [FieldInfo("Sequences of each length in which the heard digits count, and people know it beforehand. Usually 3.")]
    public int AuditoryCuedTrialsPerLength { get; set; }

    [RunsWith(atMost: Doable.Trials)]
    [IntFieldDisplay("Visual Uncued Trials Per Length", 3, 0)]
    [FieldInfo("Sequences of each length in which the seen letters count, and people don't know it beforehand. Usually 3.")]
    public int VisualUncuedTrialsPerLength { get; set; }

    [RunsWith(atMost: Doable.Trials)]
    [IntFieldDisplay("Visual Cued Trials Per Length", 3, 0)]
    [FieldInfo("Sequences of each length in which the seen letters count, and people know it beforehand. Usually 3.")]
    public int VisualCuedTrialsPerLength { get; set; }

    /// <summary>
    /// Hits of the four kinds count together: 3 auditory and 1 visual are enough for 4.
    /// </summary>
    [IntFieldDisplay("Minimum Correct Trials", 4, 1)]
    [FieldInfo("From the minimum length on, so many of each length must be right to go on to longer ones. Usually 4.")]
    public int MinimumCorrectTrials { get; set; }

    public int TotalTrialsPerLength =>
        AuditoryUncuedTrialsPerLength + AuditoryCuedTrialsPerLength + VisualUncuedTrialsPerLength + VisualCuedTrialsPerLength;

    public int CountTrials(AvdatTrialKind kind) => kind switch
    {
        (AvdatStimulusType.Auditory, false) => AuditoryUncuedTrialsPerLength,
        (AvdatStimulusType.Auditory, true) => AuditoryCuedTrialsPerLength,
        (AvdatStimulusType.Visual, false) => VisualUncuedTrialsPerLength,
        _ => VisualCuedTrialsPerLength,
    };
}
