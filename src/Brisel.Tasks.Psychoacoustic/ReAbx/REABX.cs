/*
 * Holds the settings of a task in which blocks of sounds are sorted into targets and standards,
 * and hands them to the swipe panel through IREABXTask. The explicit implementations of that
 * interface turn milliseconds into seconds, put help lines in place of blank card texts, and ask
 * the groups for target count and swipe direction for a plain value at each read. FindFault weighs
 * the threshold against the size of a block and against the range of target counts that
 * ITargetsPerBlock tells. The unit of success is the block and not the single sound, and GuessRate
 * is therefore the chance of passing a whole block by luck.
 */
using Brisel.Stimuli;
using MathNet.Numerics.Distributions;
using Quarl.Parameters;

namespace Brisel.Tasks.Psychoacoustic;

/// <summary>Before which blocks a reference can be heard.</summary>
public enum PrecursorDisplay
{
    Always = 0,
    FirstBlock = 1,
    Never = 2,
    /// <summary>
    /// One more than the last choice, and no choice itself: CueFrequencies leaves it out, and
    /// SwipePanel, which tests for Always and FirstBlock, would treat it like Never.
    /// </summary>
    MAX = 3,
}

/// <summary>What the swipe panel asks of its task. Durations are in seconds.</summary>
public interface IREABXTask
{
    string TargetLabel { get; }

    string StandardLabel { get; }

    string StimulusLabel { get; }

    string TargetBody { get; }

    string StandardBody { get; }

    string StimulusBody { get; }

    double InterStimulusInterval { get; }

    double MinimumStimulusInterval { get; }

    int TrialsPerBlock { get; }

    /// <summary>
    /// Can change from block to block if the count roves, so a block has to read it once and keep
    /// the number.
    /// </summary>
    int TargetsPerBlock { get; }

    /// <summary>How many right answers make a block right.</summary>
    int CorrectTrialThreshold { get; }

    /// <summary>
    /// If chance decides anew for each interval, every read is a new draw. Whoever shows a card has
    /// to read this once and keep the result.
    /// </summary>
    SwipeTargetDirection SwipeTargetDirection { get; }

    PrecursorDisplay ShowTargetCue { get; }

    PrecursorDisplay ShowStandardCue { get; }

    bool AllowTargetCueReplay { get; }

    bool AllowStandardCueReplay { get; }

    bool AllowStimReplay { get; }

    IBinaryOutcomeAlgorithm GetAlgorithm();
}

/// <summary>Blocks of sounds, each to be told as target or standard by a swipe, after references of both.</summary>
[PropertyChoiceTitle("RE-ABX Task", "REABX")]
[PropertyChoiceInfo("Participants hear both kinds of sounds first, and then sort a block of them by swiping.")]
public sealed class REABX : StimulusPropertyGroup, ITaskConfiguration, IREABXTask, IVerifiedGroup
{
    /// <summary>
    /// Stands on both reference labels, and becomes the text of a reference card whose body is left
    /// blank.
    /// </summary>
    private const string SideOfReference = "Listen, then drag the card to its color.";

    [IntFieldDisplay("Intervals Per Block", 10, 1, 10000, "intervals")]
    [FieldInfo("How many sounds make a block. Usually 10.")]
    public int TrialsPerBlock { get; set; }

    [AppendSelection(typeof(FixedTargetsPerBlock), typeof(RovingTargetsPerBlock))]
    public ITargetsPerBlock TargetsPerBlock { get; set; } = null!;

    /// <summary>
    /// This and TrialsPerBlock can each go up to 10000, so the fields alone do not keep the
    /// threshold within the block; FindFault compares the two. By default 8 of 10 are needed, that
    /// is, at most 2 wrong. Guessing manages that in 1 + 10 + 45 = 56 of 1024 cases, so GuessRate
    /// is about 0.055.
    /// </summary>
    [IntFieldDisplay("Block Correct Response Threshold", 8, 1, 10000, "correct responses")]
    [FieldInfo("With so many right answers the block counts as one right answer for the algorithm. Usually 8.")]
    public int CorrectTrialThreshold { get; set; }

    [DoubleFieldDisplay("InterstimInterval", "Interstimulus Interval", 250, 0, 10000, "ms")]
    [FieldInfo("The pause before each sound. Usually 250 ms.")]
    public double InterStimulusInterval { get; set; }

    [DoubleFieldDisplay("MinStimInterval", "Minimum Stimulus Interval", 500, 0, 10000, "ms")]
    [FieldInfo("Sounds that are shorter lie in the middle of silence, so that each lasts at least so long. Usually 500 ms.")]
    public double MinimumStimulusInterval { get; set; }

    [AppendSelection(typeof(FixedSwipeDirection), typeof(RandomSwipeDirection))]
    public ISwipeTargetDirection SwipeDirection { get; set; } = null!;

    [HelpLine(SideOfReference)]
    [StringFieldDisplay("Target Cue Label", "Target Reference")]
    [FieldInfo("The title on the card with the target.")]
    public string TargetLabel { get; set; } = "";

    [HelpLine(SideOfReference)]
    [StringFieldDisplay("Standard Cue Label", "Standard Reference")]
    [FieldInfo("The title on the card with the standard.")]
    public string StandardLabel { get; set; } = "";

    [HelpLine("Drag the card to the sound that it is like.")]
    [StringFieldDisplay("StimLabel", "Stimulus Label", "Stimulus")]
    [FieldInfo("The title on the cards that are sorted.")]
    public string StimulusLabel { get; set; } = "";

    [StringFieldDisplay("Target Cue Body")]
    [FieldInfo("More words on the card with the target.")]
    public string TargetBody { get; set; } = "";

    [StringFieldDisplay("Standard Cue Body")]
    [FieldInfo("More words on the card with the standard.")]
    public string StandardBody { get; set; } = "";

    [StringFieldDisplay("StimBody", "Stimulus Body", "")]
    [FieldInfo("More words on the cards that are sorted.")]
    public string StimulusBody { get; set; } = "";

    [EnumDropdownDisplay("Target Cue Frequency", PrecursorDisplay.Always, nameof(CueFrequencies))]
    [FieldInfo("When people hear what the target sounds like, before they sort.")]
    public PrecursorDisplay ShowTargetCue { get; set; }

    [EnumDropdownDisplay("Standard Cue Frequency", PrecursorDisplay.Always, nameof(CueFrequencies))]
    [FieldInfo("When people hear what the standard sounds like, before they sort.")]
    public PrecursorDisplay ShowStandardCue { get; set; }

    [BoolDisplay("Allow Target Cue Replaying", true)]
    [FieldInfo("People can hear the target again while they sort.")]
    public bool AllowTargetCueReplay { get; set; }

    [BoolDisplay("Allow Standard Cue Replaying", true)]
    [FieldInfo("People can hear the standard again while they sort.")]
    public bool AllowStandardCueReplay { get; set; }

    [BoolDisplay("Allow Stimulus Replaying", true)]
    [FieldInfo("People can hear the sound again that they are sorting.")]
    public bool AllowStimReplay { get; set; }

    [AppendSelection(
        typeof(SimpleStaircaseAlgorithm), typeof(StagedStaircaseAlgorithm), typeof(FixedPresentationAlgorithm),
        typeof(ProgressiveAlgorithm), typeof(ConstantStimulusAlgorithm), typeof(AdaptiveScanAlgorithm), typeof(ScriptedAlgorithm))]
    public IBinaryOutcomeAlgorithm Algorithm { get; set; } = null!;

    public bool HasStandards => true;

    /// <summary>
    /// How often somebody passes a block who drags each card to either side. Procedures divide by what is left of 1, so there always is something.
    /// </summary>
    public double GuessRate => Math.Min(0.999, Binomial.CDF(0.5, Math.Max(0, TrialsPerBlock), TrialsPerBlock - CorrectTrialThreshold));

    /// <summary>
    /// Passes the name of the label and not of the body, because the HelpLine attribute stands on
    /// the label.
    /// </summary>
    string IREABXTask.TargetBody => BodyOrHelp(TargetBody, nameof(TargetLabel));

    string IREABXTask.StandardBody => BodyOrHelp(StandardBody, nameof(StandardLabel));

    string IREABXTask.StimulusBody => BodyOrHelp(StimulusBody, nameof(StimulusLabel));

    /// <summary>
    /// The setting of the same name is in milliseconds, so its default of 250 is 0.25 here.
    /// </summary>
    double IREABXTask.InterStimulusInterval => InterStimulusInterval / 1000;

    double IREABXTask.MinimumStimulusInterval => MinimumStimulusInterval / 1000;

    int IREABXTask.TargetsPerBlock => TargetsPerBlock.GetTargetsPerBlock();

    SwipeTargetDirection IREABXTask.SwipeTargetDirection => SwipeDirection.GetTargetSwipeDirection();

    public string LogName => "REABX";

    public SettingsFault? FindFault()
    {
        // The first message that applies wins. The second test is left out if a group under
        // TargetsPerBlock takes variables, since Range may then not have the numbers of the run.
        var fault = CorrectTrialThreshold > TrialsPerBlock
                ? $"Nobody can pass a block: {CorrectTrialThreshold} of its {TrialsPerBlock} sounds would have to be sorted rightly."
            : !TargetsPerBlock.GetAll<IPropertyGroup>().Any(SettingsCheck.TakesVariables) && PassesWithoutListening()
                ? $"Whoever drags all cards the same way passes: {CorrectTrialThreshold} right answers are enough. Change the \"Target Intervals\", or ask for more."
            : null;
        // Either message is returned with LetsRun set, and null means that neither test objected.
        return fault is null ? null : new(fault) { LetsRun = true };
    }

    public IBinaryOutcomeAlgorithm GetAlgorithm() => Algorithm;

    /// <summary>
    /// An interface method has to be matched with its exact return type, so the public method with
    /// its narrower type cannot serve for this one too.
    /// </summary>
    IAlgorithm ITaskConfiguration.GetAlgorithm() => Algorithm;

    /// <summary>Whether one side alone brings enough right answers in more than half of the blocks.</summary>
    private bool PassesWithoutListening()
    {
        // Both ends belong to the range, so 4 to 6 makes three possible counts, which are weighed
        // alike. The 1.0 keeps the division below from being one of integers.
        var (least, most) = TargetsPerBlock.Range;
        var blocks = most - least + 1.0;
        // Dragging all cards to the target side gets as many right as there are targets, so the
        // first term counts the possible numbers from the threshold up. The other side gets the
        // rest right, so the second term counts those up to TrialsPerBlock -
        // CorrectTrialThreshold. With 4 to 6 targets in 10 and a threshold of 5, both terms are 2,
        // and 2/3 is more than 0.5. With a threshold of 8 both are -1; a count below zero needs no
        // clamping, as it just fails the comparison.
        return Math.Max(most - Math.Max(least, CorrectTrialThreshold) + 1, Math.Min(most, TrialsPerBlock - CorrectTrialThreshold) - least + 1) / blocks > 0.5;
    }

    /// <summary>
    /// Null, empty and white space all count as blank; any other body is used unchanged.
    /// </summary>
    private string BodyOrHelp(string body, string label) => string.IsNullOrWhiteSpace(body) ? this.GetHelpLine(label) : body;

    private static List<ValueNamePair> CueFrequencies() =>
    [
        new(PrecursorDisplay.Always, "Every Block"),
        new(PrecursorDisplay.FirstBlock, "First Block Only"),
        new(PrecursorDisplay.Never, "Never"),
    ];
}

[PropertyGroupTitle("Targets Per Block")]
[PropertyGroupInfo("How many sounds of a block are targets.")]
public interface ITargetsPerBlock : IPropertyGroup
{
    (int Least, int Most) Range { get; }

    int GetTargetsPerBlock();
}

/// <summary>
/// Has equal ends in its Range, so PassesWithoutListening sees a single case, and its share is
/// either 1 or not above 0.
/// </summary>
[IntFieldDisplay("Value", "Target Intervals", 5, 0, 10000, "targets")]
public sealed class FixedTargetsPerBlock : SimpleValueStore<int>, ITargetsPerBlock
{
    public (int Least, int Most) Range => (Value, Value);

    public int GetTargetsPerBlock() => Value;
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreqBlock23))]
[RovingIntDisplay("Target Intervals", 5, radius: 1, lower: 4, upper: 6, minimum: 0, maximum: 10000, "targets")]
public sealed class RovingTargetsPerBlock : RandomizingIntProperty, ITargetsPerBlock
{
    public (int Least, int Most) Range => (LowerBound, UpperBound);

    /// <summary>
    /// When this number changes is settled in the base class, not here.
    /// </summary>
    public int GetTargetsPerBlock() => IntValue;
}
