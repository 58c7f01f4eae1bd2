using Brisel.Shell;
using Brisel.Stimuli;
using Quarl.Parameters;

namespace Brisel.Tasks.Cognitive;

/// <summary>What there is to remember.</summary>
public enum NearTransferSet { Animals, FruitsAndVeggies, Vehicles, AudioTones, AudioLetters }

/// <summary>The settings of the n-back.</summary>
[PropertyChoiceTitle("nBack Task", "nBackTask")]
[PropertyChoiceInfo("Participants press when something is the same as a few steps before.")]
public sealed class NBackStageInfo : GeneralBatteryStageInfo
{
    [EnumDropdownDisplay("Stim Set", NearTransferSet.Animals, nameof(GetStimSet))]
    public NearTransferSet StimSet { get; set; }

    [BoolDisplay("Show Score", initial: true)]
    public bool ShowScore { get; set; }

    /// <summary>Makes everything last half as long again.</summary>
    [BoolDisplay("Enable Slow Mode", initial: false)]
    public bool EnableSlowMode { get; set; }

    /// <summary>Below this level, everybody gets to the next one.</summary>
    [IntFieldDisplay("Threshold to Advance", initial: 3)]
    public int ThresholdToAdvance { get; set; }

    /// <summary>From that level on, a block with this many errors is the last.</summary>
    [IntFieldDisplay("Progress Cutoff", initial: 3)]
    public int ProgressCutoff { get; set; }

    /// <summary>Up to this level, each level begins with a practice block.</summary>
    [IntFieldDisplay("Block Progression Cutoff", initial: 3, minimum: 1, maximum: 5)]
    public int BlockProgressCutoff { get; set; }

    [IntFieldDisplay("Min N Level", initial: 1)]
    public int MinNLevel { get; set; }

    [IntFieldDisplay("Max N Level", initial: 20)]
    public int MaxNLevel { get; set; }

    [IntFieldDisplay("Trial Per Level Amount", initial: 30)]
    public int TrialPerLevelAmount { get; set; }

    [IntFieldDisplay("Practice Trial Batch Size", initial: 10)]
    public int PracticeTrialBatchSize { get; set; }

    [DoubleFieldDisplay("Audio Sound Level", initial: 80, postfix: "DB")]
    public double AudioSoundLevel { get; set; }

    [OutputField] public int BlockNumber { get; private set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Block Number Output")] public string BlockNumberKey { get; set; } = "";

    [OutputField] public int EndingLevel { get; private set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Ending Level Output")] public string EndingLevelKey { get; set; } = "";

    [OutputField] public int HighestNLevel { get; private set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Highest N Level Output")] public string HighestNLevelKey { get; set; } = "";

    [OutputField] public int Trials { get; private set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Trials Output")] public string TrialsKey { get; set; } = "";

    [OutputField] public int NBackHits { get; private set; }
    [DisplayOutputFieldKey, StringFieldDisplay("N Back Hits Output")] public string NBackHitsKey { get; set; } = "";

    [OutputField] public int NBackMisses { get; private set; }
    [DisplayOutputFieldKey, StringFieldDisplay("N Back Misses Output")] public string NBackMissesKey { get; set; } = "";

    [OutputField] public int NBackFalseAlarms { get; private set; }
    [DisplayOutputFieldKey, StringFieldDisplay("N Back False Alarms Output")] public string NBackFalseAlarmsKey { get; set; } = "";

    public override void PopulateModuleTypes(ISet<ModuleType> moduleTypes)
    {
        if (StimSet == NearTransferSet.AudioLetters) moduleTypes.Add(ModuleType.LetterNumber);
    }

    public static List<ValueNamePair> GetStimSet() =>
    [
        new(NearTransferSet.Animals, "Animals"), new(NearTransferSet.FruitsAndVeggies, "Fruits and Veggies"),
        new(NearTransferSet.Vehicles, "Vehicles"), new(NearTransferSet.AudioTones, "Audio Tones"),
        new(NearTransferSet.AudioLetters, "Audio Letters"),
    ];

    internal void NotifyStats(NBackLevels levels, NBackScore score)
    {
        BlockNumber = score.Block;
        EndingLevel = levels.Level;
        HighestNLevel = levels.HighestLevel;
        Trials = levels.Trials;
        NBackHits = score.Hits;
        NBackMisses = score.Misses;
        NBackFalseAlarms = score.FalseAlarms;
    }
}
