/*
 * Holds what a battery sets for Corsi blocks and what the task reports back. NeoCorsiBlocksPanel
 * reads the settings and writes the results while it plays, so one object serves both ways. A
 * result is a property with OutputField, followed by a string setting of the same name with Key at
 * its end. The static lists at the end supply the dropdowns, which find them by name.
 */
using Brisel.Shell;
using Quarl.Parameters;

namespace Brisel.Tasks.Cognitive;

/// <summary>Which way the sequences are tapped back: as they were shown, in reverse, or first one and then the other.</summary>
public enum CorsiMode { Full, Basic, BasicBackwards }

/// <summary>What shows the sequence: blocks that light up, or animals that look out of their holes.</summary>
public enum CorsiStimulusType { Blocks, Gophers, DogsAndMonkeys, DogsAndGophers }

/// <summary>Whether there is more to do than to tap a sequence: animals to sort in between, or two kinds of them to be told apart.</summary>
public enum CorsiTask { SimpleCorsi, ComplexCorsi, SequencingCorsi }

/// <summary>The settings and results of Corsi blocks.</summary>
[PropertyChoiceTitle("Cognitive: Corsi Blocks", "CorsiBlocks")]
[PropertyChoiceInfo("Blocks light up one after another. Participants press them in the same order.")]
[FoundBy("visuospatial memory, spatial span, short-term memory, working memory, block tapping, places")]
public sealed class CorsiBlocksStageInfo : GeneralBatteryStageInfo, IQualifiedGroup
{
    public override string DisplayStageTypeText => "Corsi Blocks";

    /// <summary>
    /// Decides which stages the panel plays. Full runs the forward stages before the reverse ones,
    /// and the algorithm is initialized anew for the second assessment.
    /// </summary>
    [EnumDropdownDisplay("Corsi Mode", CorsiMode.Full, nameof(GetCorsiModeChoices))]
    [FieldInfo("Forward: places are tapped as they were shown. Backward: in reverse. Full: first one, then the other.")]
    public CorsiMode CorsiMode { get; set; }

    /// <summary>
    /// Play overwrites this with DogsAndMonkeys when the sequencing task is set with blocks or
    /// gophers, so after the start it may differ from what was chosen.
    /// </summary>
    [EnumDropdownDisplay("Corsi Stimulus", CorsiStimulusType.Blocks, nameof(GetCorsiStimulusTypeChoices))]
    [FieldInfo("What shows the sequence: blocks that light up, or animals that look out of their holes.")]
    public CorsiStimulusType CorsiStimulusType { get; set; }

    /// <summary>
    /// Complex adds a sorting step after each place shown. Sequencing asks twice per trial, first
    /// for the other animal and then for the dogs.
    /// </summary>
    [EnumDropdownDisplay("Corsi Task", CorsiTask.SimpleCorsi, nameof(GetCorsiTaskChoices))]
    [FieldInfo("Complex: an animal is sorted after each place. Sequencing: the places of two kinds of animals are tapped apart.")]
    public CorsiTask CorsiTask { get; set; }

    /// <summary>
    /// Sets the length of each assessment sequence through Difficulty, ends the assessment when
    /// SubmitTrialResult returns false, and gives the span through Threshold. Practice doesn't ask
    /// it: its length is fixed. It must be set before an assessment begins.
    /// </summary>
    [PropertyGroupTitle("Algorithm")]
    [PropertyGroupInfo("Which algorithm to use for stopping the task.")]
    [AppendSelection(typeof(CorsiBlocksLivesAlgorithm), typeof(CorsiBlocksStandardAlgorithm), typeof(CorsiBlocksCustomTrialLength))]
    public ISpanProcedure Algorithm { get; set; } = null!;

    /// <summary>
    /// Play calls Create on it once, so practice and assessment, forward and reverse, draw from the
    /// same source of sequences.
    /// </summary>
    [PropertyGroupTitle("Sequence Type", "Sequence")]
    [AppendSelection(typeof(CorsiBlocksDefaultSequences), typeof(CorsiBlocksCustomSequences))]
    public ISequencesType Sequence { get; set; } = null!;

    /// <summary>
    /// Only changes the last page. The results are counted and handed over either way.
    /// </summary>
    [BoolDisplay("ShowScore", "Show Ending Score", initial: false)]
    [FieldInfo("At the end participants see how they did.")]
    public bool ShowScore { get; set; }

    /// <summary>
    /// Turned off, it drops just the first stage of the list: Full still has three stages and
    /// begins with the forward assessment, while the other modes have only their assessment left.
    /// </summary>
    [BoolDisplay("Enable Tutorial", initial: true)]
    [FieldInfo("Begins with a practice. The practice before the backward part of \"Full\" comes in any case.")]
    public bool EnableTutorial { get; set; }

    /// <summary>
    /// Written at the start of Play, after the stimulus may have been changed, so it names what was
    /// really shown.
    /// </summary>
    [OutputField] public string StimulusType { get; set; } = "";
    [DisplayOutputFieldKey, StringFieldDisplay("Stimulus Type Output")]
    [FieldInfo("What was shown: \"Blocks\", for example.")]
    public string StimulusTypeKey { get; set; } = "";

    /// <summary>The longest sequence that was tapped perfectly, or -1.</summary>
    [OutputField] public int LongestForwardSequenceLength { get; set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Longest Forward Sequence Length Output")]
    [FieldInfo("The longest sequence that was tapped forward without a mistake: the span. -1 without any.")]
    public string LongestForwardSequenceLengthKey { get; set; } = "";

    /// <inheritdoc cref="LongestForwardSequenceLength"/>
    [OutputField] public int LongestReverseSequenceLength { get; set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Longest Reverse Sequence Length Output")]
    [FieldInfo("The longest sequence that was tapped backward without a mistake: the span. -1 without any.")]
    public string LongestReverseSequenceLengthKey { get; set; } = "";

    /// <summary>
    /// An assessment trial adds one either here or to TotalMisses, so the two together are the
    /// number of trials behind the accuracy. Practice adds to neither.
    /// </summary>
    [OutputField] public int TotalHits { get; set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Total Hits Output")]
    [FieldInfo("How many sequences were tapped without a mistake.")]
    public string TotalHitsKey { get; set; } = "";

    /// <summary>Answers without a tap are among them.</summary>
    [OutputField] public int TotalMisses { get; set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Total Misses Output")]
    [FieldInfo("How many sequences were tapped wrongly or not at all.")]
    public string TotalMissesKey { get; set; } = "";

    /// <summary>
    /// Counts trials whose list of taps is empty at the end; in the sequencing task both halves
    /// must be empty. Such a trial is in the hits or misses too, so this number must not be added
    /// to their sum.
    /// </summary>
    [OutputField] public int TotalNoResponse { get; set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Total No Response Output")]
    [FieldInfo("How many sequences were not tapped at all.")]
    public string TotalNoResponseKey { get; set; } = "";

    /// <summary>Answers with all the right places, also in a wrong order. Perfect ones are among them.</summary>
    [OutputField] public int TotalImperfectSequence { get; set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Total Imperfect Sequence Output")]
    [FieldInfo("How many sequences had all the right places, in whatever order.")]
    public string TotalImperfectSequenceKey { get; set; } = "";

    /// <summary>
    /// Counts taps, not trials, and only those of assessments. In reverse the turn is compared with
    /// the reversed sequence; in the sequencing task it is the turn among the places of one animal.
    /// </summary>
    [OutputField] public int NumCorrectResponsesInCorrectSpot { get; set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Num Correct Responses In Correct Spot Output")]
    [FieldInfo("How many taps had the right place at the right turn, over all sequences.")]
    public string NumCorrectResponsesInCorrectSpotKey { get; set; } = "";

    /// <summary>
    /// Together with NumCorrectResponsesInCorrectSpot, this decides per trial whether
    /// TotalImperfectSequence goes up.
    /// </summary>
    [OutputField] public int NumCorrectResponsesInWrongSpot { get; set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Num Correct Responses In Wrong Spot Output")]
    [FieldInfo("How many taps had a place of the sequence at a wrong turn, over all sequences.")]
    public string NumCorrectResponsesInWrongSpotKey { get; set; } = "";

    /// <summary>
    /// CountSorted adds to this and the next two after each trial. Without the complex task nothing
    /// is sorted, so a trial adds 0.
    /// </summary>
    [OutputField] public int DistractorHits { get; set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Distractor Hits Output")]
    [FieldInfo("How many animals were sorted rightly, in the complex task, also in its practice.")]
    public string DistractorHitsKey { get; set; } = "";

    [OutputField] public int DistractorMisses { get; set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Distractor Misses Output")]
    [FieldInfo("How many animals were sorted wrongly, in the complex task, also in its practice.")]
    public string DistractorMissesKey { get; set; } = "";

    [OutputField] public int DistractorNoResponse { get; set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Distractor No Response Output")]
    [FieldInfo("How many animals were not sorted in time, in the complex task, also in its practice.")]
    public string DistractorNoResponseKey { get; set; } = "";

    /// <summary>
    /// Holds the name of the enum value, not the shorter label from the dropdown.
    /// </summary>
    [OutputField] public string CorsiTaskOutput { get; set; } = "";
    [DisplayOutputFieldKey, StringFieldDisplay("Corsi Task Output")]
    [FieldInfo("Which task it was: \"SimpleCorsi\", for example.")]
    public string CorsiTaskOutputKey { get; set; } = "";

    /// <summary>In milliseconds since 1970.</summary>
    [OutputField] public double TimeStarted { get; set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Time Started Output")]
    [FieldInfo("When the task began, in milliseconds since 1970.")]
    public string TimeStartedKey { get; set; } = "";

    /// <summary>
    /// The or belongs to the pattern, so both stimulus types count only together with the
    /// sequencing task: gophers in the simple task give null. Play tests the same condition before
    /// it changes the stimulus, so the two have to be changed together.
    /// </summary>
    public string? FindReservation() =>
        CorsiTask == CorsiTask.SequencingCorsi && CorsiStimulusType is CorsiStimulusType.Blocks or CorsiStimulusType.Gophers
            ? "\"Sequencing\" needs two kinds of animals: participants see dogs and monkeys."
            : null;

    /// <summary>
    /// The labels differ from the enum names: Basic is offered as "Forward" and BasicBackwards as
    /// "Backward".
    /// </summary>
    public static List<ValueNamePair> GetCorsiModeChoices() =>
        [new(CorsiMode.Full, "Full"), new(CorsiMode.Basic, "Forward"), new(CorsiMode.BasicBackwards, "Backward")];

    /// <summary>
    /// Lists all four stimulus types. A new one needs an entry here, and an arm in Fill, where an
    /// unlisted type is named as dogs and gophers.
    /// </summary>
    public static List<ValueNamePair> GetCorsiStimulusTypeChoices() =>
    [
        new(CorsiStimulusType.Blocks, "Blocks"), new(CorsiStimulusType.Gophers, "Gophers"),
        new(CorsiStimulusType.DogsAndMonkeys, "Dogs And Monkeys"), new(CorsiStimulusType.DogsAndGophers, "Dogs And Gophers"),
    ];

    public static List<ValueNamePair> GetCorsiTaskChoices() =>
        [new(CorsiTask.SimpleCorsi, "Simple"), new(CorsiTask.ComplexCorsi, "Complex"), new(CorsiTask.SequencingCorsi, "Sequencing")];
}
