using Brisel.Shell;
using Brisel.Stimuli;
using Quarl.Parameters;

namespace Brisel.Tasks.Cognitive;

/// <summary>The settings of the letter-number span.</summary>
[PropertyChoiceTitle("Letter/Number Task", "LetterNumberTask")]
[PropertyChoiceInfo("Participants see or hear letters and digits, and type them in order from memory.")]
[StringFieldDisplay("StageLabel", "Stage Label", "Letter/Number Task")]
public sealed class LetterNumberStageInfo : GeneralBatteryStageInfo
{
    public override string DisplayStageTypeText => "Letter Number Task";

    [BoolDisplay("Show Score", initial: true)]
    public bool ShowScore { get; set; }

    [BoolDisplay("Skip End Screen", initial: false)]
    public bool SkipEndScreen { get; set; }

    /// <summary>Stored batteries have it.</summary>
    [BoolDisplay("Enable Lives Algorithm (has no effect)", initial: false)]
    public bool EnableLivesAlgorithm { get; set; }

    /// <summary>The lengths of the assessment lie around the length that was found before, but at least around this one.</summary>
    [IntFieldDisplay("Minimum Sequence Length", initial: 4)]
    public int MinSequenceLength { get; set; }

    /// <summary>And at most around this one.</summary>
    [IntFieldDisplay("Maximum Sequence Length", initial: 8)]
    public int MaxSequenceLength { get; set; }

    /// <summary>Whether the sequences are spoken instead of shown.</summary>
    [BoolDisplay("Enable Audio", initial: false)]
    public bool EnableAudio { get; set; }

    [EnumDropdownDisplay("Gender", LetterNumberGender.Male, nameof(GetAudioGender))]
    public LetterNumberGender AudioGender { get; set; }

    [IntFieldDisplay("Audio Sound Level", initial: 75, minimum: 45, maximum: 90, postfix: "dB")]
    public int AudioSoundLevel { get; set; }

    [OutputField] public int LongestPerfectSequenceLength { get; private set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Longest Perfect Sequence Length Output")] public string LongestPerfectSequenceLengthKey { get; set; } = "";

    [OutputField] public int LetterNumberHits { get; private set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Letter Number Hits Output")] public string LetterNumberHitsKey { get; set; } = "";

    [OutputField] public int LetterNumberMisses { get; private set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Letter Number Misses Output")] public string LetterNumberMissesKey { get; set; } = "";

    [OutputField] public int StartingSequenceLength { get; private set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Starting Sequence Length Output")] public string StartingSequenceLengthKey { get; set; } = "";

    [OutputField] public int EndingSequenceLength { get; private set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Ending Sequence Length Output")] public string EndingSequenceLengthKey { get; set; } = "";

    [OutputField] public int ImperfectTrials { get; private set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Imperfect Trials Output")] public string ImperfectTrialsKey { get; set; } = "";

    [OutputField] public int CorrectResponsesCorrectSpot { get; private set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Correct Responses Correct Spot Output")] public string CorrectResponsesCorrectSpotKey { get; set; } = "";

    [OutputField] public int CorrectResponsesWrongSpot { get; private set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Correct Responses Wrong Spot Output")] public string CorrectResponsesWrongSpotKey { get; set; } = "";

    /// <summary>Stages of this kind are accepted whatever their condition holds.</summary>
    public override bool CurrentValuesValid() => true;

    public override void PopulateModuleTypes(ISet<ModuleType> moduleTypes)
    {
        if (EnableAudio) moduleTypes.Add(ModuleType.LetterNumber);
    }

    public static List<ValueNamePair> GetAudioGender() => [new(LetterNumberGender.Male, "Male"), new(LetterNumberGender.Female, "Female")];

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
