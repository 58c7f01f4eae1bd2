/*
 * Holds what a study can set for the letter-number task, and the results that later parts of the
 * battery can use. Each result is a number marked as an output, paired with a text setting for its
 * key. The panel reads the settings while it plays, and calls `NotifyStats` once after the
 * assessment to copy the score into the outputs.
 */
using Brisel.Shell;
using Brisel.Stimuli;
using Quarl.Parameters;

namespace Brisel.Tasks.Cognitive;

/// <summary>The settings of the letter-number span.</summary>
[PropertyChoiceTitle("Letter/Number Task", "LetterNumberTask")]
[PropertyChoiceInfo("Participants see or hear letters and digits, and type them in order from memory.")]
[FoundBy("verbal working memory, short-term memory, digit span, sequencing")]
[StringFieldDisplay("StageLabel", "Stage Label", "Letter/Number Task")]
public sealed class LetterNumberStageInfo : GeneralBatteryStageInfo
{
    public override string DisplayStageTypeText => "Letter Number Task";

    /// <summary>
    /// Matters only while the end screen is not skipped. When this is off, that page still comes,
    /// but without its text.
    /// </summary>
    [BoolDisplay("Show Score", initial: true)]
    [FieldInfo("The last page tells how many answers were right: about half for most people. The span is \"Longest Perfect Sequence Length Output\".")]
    public bool ShowScore { get; set; }

    [BoolDisplay("Skip End Screen", initial: false)]
    [FieldInfo("On: the battery goes on at once. Off: a last page says that the task is over.")]
    public bool SkipEndScreen { get; set; }

    /// <summary>Stored batteries have it.</summary>
    [BoolDisplay("Enable Lives Algorithm (has no effect)", initial: false)]
    [NoEffect]
    public bool EnableLivesAlgorithm { get; set; }

    /// <summary>
    /// A span found below this is raised to it. It is the centre and not the lower end: at 4, the
    /// sequences have 2 to 5 characters.
    /// </summary>
    [IntFieldDisplay("Minimum Sequence Length", initial: 4)]
    [FieldInfo(
        "The task finds out how much somebody can keep in mind, and goes on around that, but at least around this length. Usually 4.")]
    public int MinSequenceLength { get; set; }

    /// <summary>
    /// A span found above this is lowered to it: at 8, the sequences have 6 to 9 characters. Should
    /// the minimum be larger than this, this one wins.
    /// </summary>
    [IntFieldDisplay("Maximum Sequence Length", initial: 8)]
    [FieldInfo("And at most around this length: the longest sequence has one more. Usually 8.")]
    public int MaxSequenceLength { get; set; }

    /// <summary>
    /// Not a guarantee of a voice: if any character lacks a recording, the panel shows them all,
    /// and the log says "Regular".
    /// </summary>
    [BoolDisplay("Enable Audio", initial: false)]
    [FieldInfo("On: a voice says the letters and digits. Off: they are shown.")]
    public bool EnableAudio { get; set; }

    /// <summary>
    /// The choices come from the method named here. `nameof` keeps the link when that method is
    /// renamed.
    /// </summary>
    [EnumDropdownDisplay("Gender", LetterNumberGender.Male, nameof(GetAudioGender))]
    [FieldInfo("Whose voice says them, where they are spoken.")]
    public LetterNumberGender AudioGender { get; set; }

    [IntFieldDisplay("Audio Sound Level", initial: 75, minimum: 45, maximum: 90, postfix: "dB")]
    [FieldInfo("How loud the voice is, where they are spoken. Usually 75 dB.")]
    public int AudioSoundLevel { get; set; }

    /// <summary>
    /// Like the other outputs, 0 until `NotifyStats` runs. Whoever quits before the assessment is
    /// over leaves them so.
    /// </summary>
    [OutputField] public int LongestPerfectSequenceLength { get; private set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Longest Perfect Sequence Length Output")]
    [FieldInfo("The span: how long the longest sequence was that was typed without a mistake.")]
    public string LongestPerfectSequenceLengthKey { get; set; } = "";

    /// <summary>
    /// The twelve are the assessment: four lengths, three sequences of each. Calibration trials do
    /// not count here, though they do for the longest sequence.
    /// </summary>
    [OutputField] public int LetterNumberHits { get; private set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Letter Number Hits Output")]
    [FieldInfo("How many of the last 12 sequences were right.")]
    public string LetterNumberHitsKey { get; set; } = "";

    [OutputField] public int LetterNumberMisses { get; private set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Letter Number Misses Output")]
    [FieldInfo("How many of the last 12 sequences were wrong.")]
    public string LetterNumberMissesKey { get; set; } = "";

    [OutputField] public int StartingSequenceLength { get; private set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Starting Sequence Length Output")]
    [FieldInfo("How long the first sequence was: always 2.")]
    public string StartingSequenceLengthKey { get; set; } = "";

    /// <summary>
    /// The assessment shuffles its lengths by default, so this can be any of the four and need not
    /// be the longest.
    /// </summary>
    [OutputField] public int EndingSequenceLength { get; private set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Ending Sequence Length Output")]
    [FieldInfo("How long the last sequence was.")]
    public string EndingSequenceLengthKey { get; set; } = "";

    /// <summary>
    /// Not the same as the misses: a wrong key that was taken back can still end in a right answer,
    /// and calibration trials count here as well.
    /// </summary>
    [OutputField] public int ImperfectTrials { get; private set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Imperfect Trials Output")]
    [FieldInfo("In how many sequences a wrong key was pressed, even if it was taken back.")]
    public string ImperfectTrialsKey { get; set; } = "";

    [OutputField] public int CorrectResponsesCorrectSpot { get; private set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Correct Responses Correct Spot Output")]
    [FieldInfo("How many characters were typed in their place, over all sequences.")]
    public string CorrectResponsesCorrectSpotKey { get; set; } = "";

    [OutputField] public int CorrectResponsesWrongSpot { get; private set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Correct Responses Wrong Spot Output")]
    [FieldInfo("In how many places another character was typed than belongs there, over all sequences.")]
    public string CorrectResponsesWrongSpotKey { get; set; } = "";

    public override void PopulateModuleTypes(ISet<ModuleType> moduleTypes)
    {
        // The module is asked for only when a voice is wanted; shown characters do without it.
        if (EnableAudio) moduleTypes.Add(ModuleType.LetterNumber);
    }

    public static List<ValueNamePair> GetAudioGender() => [new(LetterNumberGender.Male, "Male"), new(LetterNumberGender.Female, "Female")];

    /// <summary>
    /// The only place that sets the outputs, so a new one needs a line here or it stays at its
    /// default. The starting length is a constant of the score class; the others come from this
    /// run.
    /// </summary>
    internal void NotifyStats(LetterNumberScore score)
    {
        LongestPerfectSequenceLength = score.LongestPerfectSequence;
        LetterNumberHits = score.Hits;
        LetterNumberMisses = score.Misses;
        StartingSequenceLength = LetterNumberScore.StartingSequenceLength;
        EndingSequenceLength = score.EndingSequenceLength;
        ImperfectTrials = score.ImperfectTrials;
        CorrectResponsesCorrectSpot = score.CorrectSpots;
        CorrectResponsesWrongSpot = score.WrongSpots;
    }
}
