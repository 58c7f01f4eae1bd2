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
public sealed class CorsiBlocksStageInfo : GeneralBatteryStageInfo
{
    public override string DisplayStageTypeText => "Corsi Blocks";

    [EnumDropdownDisplay("Corsi Mode", CorsiMode.Full, nameof(GetCorsiModeChoices))]
    public CorsiMode CorsiMode { get; set; }

    [EnumDropdownDisplay("Corsi Stimulus", CorsiStimulusType.Blocks, nameof(GetCorsiStimulusTypeChoices))]
    public CorsiStimulusType CorsiStimulusType { get; set; }

    [EnumDropdownDisplay("Corsi Task", CorsiTask.SimpleCorsi, nameof(GetCorsiTaskChoices))]
    public CorsiTask CorsiTask { get; set; }

    [PropertyGroupTitle("Algorithm")]
    [PropertyGroupInfo("Which algorithm to use for stopping the task.")]
    [AppendSelection(typeof(CorsiBlocksLivesAlgorithm), typeof(CorsiBlocksStandardAlgorithm), typeof(CorsiBlocksCustomTrialLength))]
    public ISpanProcedure Algorithm { get; set; } = null!;

    [PropertyGroupTitle("Sequence Type", "Sequence")]
    [AppendSelection(typeof(CorsiBlocksDefaultSequences), typeof(CorsiBlocksCustomSequences))]
    public ISequencesType Sequence { get; set; } = null!;

    [BoolDisplay("ShowScore", "Show Ending Score", initial: false)]
    public bool ShowScore { get; set; }

    /// <summary>Whether the first thing is a practice. The one in reverse order comes in any case.</summary>
    [BoolDisplay("Enable Tutorial", initial: true)]
    public bool EnableTutorial { get; set; }

    [OutputField] public string StimulusType { get; set; } = "";
    [DisplayOutputFieldKey, StringFieldDisplay("Stimulus Type Output")] public string StimulusTypeKey { get; set; } = "";

    /// <summary>The longest sequence that was tapped perfectly, or -1.</summary>
    [OutputField] public int LongestForwardSequenceLength { get; set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Longest Forward Sequence Length Output")]
    public string LongestForwardSequenceLengthKey { get; set; } = "";

    /// <inheritdoc cref="LongestForwardSequenceLength"/>
    [OutputField] public int LongestReverseSequenceLength { get; set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Longest Reverse Sequence Length Output")]
    public string LongestReverseSequenceLengthKey { get; set; } = "";

    [OutputField] public int TotalHits { get; set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Total Hits Output")] public string TotalHitsKey { get; set; } = "";

    /// <summary>Answers without a tap are among them.</summary>
    [OutputField] public int TotalMisses { get; set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Total Misses Output")] public string TotalMissesKey { get; set; } = "";

    [OutputField] public int TotalNoResponse { get; set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Total No Response Output")] public string TotalNoResponseKey { get; set; } = "";

    /// <summary>Answers with all the right places, also in a wrong order. Perfect ones are among them.</summary>
    [OutputField] public int TotalImperfectSequence { get; set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Total Imperfect Sequence Output")]
    public string TotalImperfectSequenceKey { get; set; } = "";

    [OutputField] public int NumCorrectResponsesInCorrectSpot { get; set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Num Correct Responses In Correct Spot Output")]
    public string NumCorrectResponsesInCorrectSpotKey { get; set; } = "";

    [OutputField] public int NumCorrectResponsesInWrongSpot { get; set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Num Correct Responses In Wrong Spot Output")]
    public string NumCorrectResponsesInWrongSpotKey { get; set; } = "";

    [OutputField] public int DistractorHits { get; set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Distractor Hits Output")] public string DistractorHitsKey { get; set; } = "";

    [OutputField] public int DistractorMisses { get; set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Distractor Misses Output")] public string DistractorMissesKey { get; set; } = "";

    [OutputField] public int DistractorNoResponse { get; set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Distractor No Response Output")] public string DistractorNoResponseKey { get; set; } = "";

    [OutputField] public string CorsiTaskOutput { get; set; } = "";
    [DisplayOutputFieldKey, StringFieldDisplay("Corsi Task Output")] public string CorsiTaskOutputKey { get; set; } = "";

    /// <summary>In milliseconds since 1970.</summary>
    [OutputField] public double TimeStarted { get; set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Time Started Output")] public string TimeStartedKey { get; set; } = "";

    public static List<ValueNamePair> GetCorsiModeChoices() =>
        [new(CorsiMode.Full, "Full"), new(CorsiMode.Basic, "Forward"), new(CorsiMode.BasicBackwards, "Backward")];

    public static List<ValueNamePair> GetCorsiStimulusTypeChoices() =>
    [
        new(CorsiStimulusType.Blocks, "Blocks"), new(CorsiStimulusType.Gophers, "Gophers"),
        new(CorsiStimulusType.DogsAndMonkeys, "Dogs And Monkeys"), new(CorsiStimulusType.DogsAndGophers, "Dogs And Gophers"),
    ];

    public static List<ValueNamePair> GetCorsiTaskChoices() =>
        [new(CorsiTask.SimpleCorsi, "Simple"), new(CorsiTask.ComplexCorsi, "Complex"), new(CorsiTask.SequencingCorsi, "Sequencing")];

    public override bool CurrentValuesValid() =>
        base.CurrentValuesValid()
        && (Sequence as CustomSequencesType)?.FindWrongSequence() is null
        && (Algorithm as IVerifiedGroup)?.FindFault() is null;
}
