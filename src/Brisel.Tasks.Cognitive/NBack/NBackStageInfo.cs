/*
 * Holds the settings of an n-back that runs in blocks, together with the results it reports.
 * FindFault looks first for a cutoff that somebody who never taps can't reach, then for a start
 * below level 1. PopulateModuleTypes asks for the recordings that the chosen set needs, and Uses
 * ties the sound level to the sets that are heard. NotifyStats copies level and score into the
 * output properties, whose setters are private and are called nowhere else.
 */
using Brisel.Shell;
using Brisel.Stimuli;
using Quarl.Audio;
using Quarl.Parameters;

namespace Brisel.Tasks.Cognitive;

/// <summary>What there is to remember.</summary>
public enum NearTransferSet { Animals, FruitsAndVeggies, Vehicles, AudioTones, AudioLetters }

/// <summary>The settings of the n-back.</summary>
[PropertyChoiceTitle("nBack Task", "nBackTask")]
[PropertyChoiceInfo("Participants press when something is the same as a few steps before.")]
[FoundBy("n-back, 2-back, working memory, updating, cognitive load, executive functions")]
public sealed class NBackStageInfo : GeneralBatteryStageInfo, ISwitchedGroup
{
    /// <summary>
    /// The choices come from GetStimSet, found by its name. The value also decides whether
    /// AudioSoundLevel matters and whether recorded letters are needed.
    /// </summary>
    [EnumDropdownDisplay("Stim Set", NearTransferSet.Animals, nameof(GetStimSet))]
    [FieldInfo("What there is to remember: pictures, tones or spoken letters.")]
    public NearTransferSet StimSet { get; set; }

    [BoolDisplay("Show Score", initial: true)]
    [FieldInfo("The last page tells which level was reached.")]
    public bool ShowScore { get; set; }

    [BoolDisplay("Enable Slow Mode", initial: false)]
    [FieldInfo("Everything lasts half as long again: 3.75 s for each picture or sound in place of 2.5 s.")]
    public bool EnableSlowMode { get; set; }

    [IntFieldDisplay("Threshold to Advance", initial: 3)]
    [FieldInfo("Below this level everybody gets to the next one, however many mistakes they make. Usually 3.")]
    public int ThresholdToAdvance { get; set; }

    /// <summary>
    /// FindLostEnd compares this with the number of targets in a block, because a person who never
    /// taps makes exactly that many mistakes.
    /// </summary>
    [IntFieldDisplay("Progress Cutoff", initial: 3)]
    [FieldInfo("From that level on, a block with this many mistakes is the last one. Usually 3.")]
    public int ProgressCutoff { get; set; }

    [IntFieldDisplay("Block Progression Cutoff", initial: 3, minimum: 1, maximum: 5)]
    [FieldInfo("Levels up to this one begin with a practice, and the first level in any case. Usually 3.")]
    public int BlockProgressCutoff { get; set; }

    /// <summary>
    /// The range has only an upper end. A value below 1 is reported by FindFault instead, with a
    /// hint of its own.
    /// </summary>
    [RunsWith(atMost: 20)]
    [IntFieldDisplay("Min N Level", initial: 1)]
    [FieldInfo("How many steps back people compare at first. Usually 1.")]
    public int MinNLevel { get; set; }

    /// <summary>
    /// FindLostEnd takes the lower of this and NBackLevel.HighestOfAll, so there a greater number
    /// changes nothing.
    /// </summary>
    [IntFieldDisplay("Max N Level", initial: 20)]
    [FieldInfo("How many steps back people compare at most, up to 20. Usually 20.")]
    public int MaxNLevel { get; set; }

    [RunsWith(atMost: Doable.Trials)]
    [IntFieldDisplay("Trial Per Level Amount", initial: 30)]
    [FieldInfo("How many pictures or sounds a block has, after the first that can't be compared yet. Usually 30.")]
    public int TrialPerLevelAmount { get; set; }

    [RunsWith(atMost: Doable.Trials)]
    [IntFieldDisplay("Practice Trial Batch Size", initial: 10)]
    [FieldInfo("How many pictures or sounds a practice has, after the first that can't be compared yet. Usually 10.")]
    public int PracticeTrialBatchSize { get; set; }

    /// <summary>
    /// Matters only for tones and letters; for pictures, Uses answers false for it.
    /// </summary>
    [RunsWith(atLeast: 0, atMost: Calibration.SafetyLimit)]
    [DoubleFieldDisplay("Audio Sound Level", initial: 80, postfix: "DB")]
    [FieldInfo("How loud tones and letters are. Usually 80 dB.")]
    public double AudioSoundLevel { get; set; }

    [OutputField] public int BlockNumber { get; private set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Block Number Output")]
    [FieldInfo("The number of the last block, from 0.")]
    public string BlockNumberKey { get; set; } = "";

    [OutputField] public int EndingLevel { get; private set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Ending Level Output")]
    [FieldInfo("The level of the last block.")]
    public string EndingLevelKey { get; set; } = "";

    /// <summary>
    /// Lies above EndingLevel when the last block was played on a lower level than an earlier one.
    /// </summary>
    [OutputField] public int HighestNLevel { get; private set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Highest N Level Output")]
    [FieldInfo("The highest level that was reached.")]
    public string HighestNLevelKey { get; set; } = "";

    [OutputField] public int Trials { get; private set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Trials Output")]
    [FieldInfo("How many pictures or sounds the last block had, after the first that can't be compared yet.")]
    public string TrialsKey { get; set; } = "";

    [OutputField] public int NBackHits { get; private set; }
    [DisplayOutputFieldKey, StringFieldDisplay("N Back Hits Output")]
    [FieldInfo("How often people pressed rightly in the last block.")]
    public string NBackHitsKey { get; set; } = "";

    [OutputField] public int NBackMisses { get; private set; }
    [DisplayOutputFieldKey, StringFieldDisplay("N Back Misses Output")]
    [FieldInfo("How often they should have pressed and didn't, in the last block.")]
    public string NBackMissesKey { get; set; } = "";

    [OutputField] public int NBackFalseAlarms { get; private set; }
    [DisplayOutputFieldKey, StringFieldDisplay("N Back False Alarms Output")]
    [FieldInfo("How often they pressed without a reason, in the last block.")]
    public string NBackFalseAlarmsKey { get; set; } = "";

    /// <summary>
    /// True for every name but AudioSoundLevel, so a new setting counts as used until it gets a
    /// condition here.
    /// </summary>
    public bool Uses(string setting) => setting != nameof(AudioSoundLevel) || StimSet.IsAudio();

    /// <summary>
    /// Gives one fault at most: a lost end hides a "Min N Level" that is too low until the first is
    /// mended. With a sound cutoff, a level of 0 is reported and 1 passes.
    /// </summary>
    public override SettingsFault? FindFault() => FindLostEnd() ?? (MinNLevel >= 1 ? null
        : new($"There is no level {MinNLevel}: people begin at level 1. Set a \"Min N Level\" of 1.")
        {
            Field = GetType().GetProperty(nameof(MinNLevel)), LetsRun = true,
        });

    /// <summary>
    /// Tones are computed and pictures are loaded by name, so only spoken letters need a module.
    /// </summary>
    public override void PopulateModuleTypes(ISet<ModuleType> moduleTypes)
    {
        if (StimSet == NearTransferSet.AudioLetters) moduleTypes.Add(ModuleType.LetterNumber);
    }

    /// <summary>
    /// A new value of the enum needs an entry here to be offered, and a case in NBackStimuli.Load,
    /// which otherwise loads the animals for it.
    /// </summary>
    public static List<ValueNamePair> GetStimSet() =>
    [
        new(NearTransferSet.Animals, "Animals"), new(NearTransferSet.FruitsAndVeggies, "Fruits and Veggies"),
        new(NearTransferSet.Vehicles, "Vehicles"), new(NearTransferSet.AudioTones, "Audio Tones"),
        new(NearTransferSet.AudioLetters, "Audio Letters"),
    ];

    /// <summary>Whoever never taps misses all targets, and nothing else. So many mistakes must end the task.</summary>
    private SettingsFault? FindLostEnd()
    {
        // A negative amount counts as 0 trials.
        var targets = NBackBlock.CountTargets(Math.Max(0, TrialPerLevelAmount));
        // No fault if the missed targets alone reach the cutoff, or if the cutoff counts only from
        // the top level on, so that nothing is left to climb. With 2 targets, a cutoff of 3 and a
        // threshold of 3, a "Max N Level" of 3 passes, since 3 >= 3.
        if (targets >= ProgressCutoff || Math.Max(MinNLevel, ThresholdToAdvance) >= Math.Min(MaxNLevel, NBackLevel.HighestOfAll)) return null;
        var mistakes = targets == 1 ? "1 mistake" : $"{targets} mistakes";
        // With no targets at all, a cutoff of 0 is not proposed, only more trials. With 2 targets
        // the advice is to set the cutoff to 2 or to raise the trials.
        var remedy = targets > 0 ? $"Set \"Progress Cutoff\" to {targets}, or raise" : "Raise";
        return new($"Whoever never taps gets to the highest level, with only {mistakes} in each block. {remedy} \"Trial Per Level Amount\".")
        {
            Field = GetType().GetProperty(nameof(ProgressCutoff)), LetsRun = true,
        };
    }

    /// <summary>
    /// Each call replaces all the outputs, so the last one stands. The level is read at the moment
    /// of the call: call this before the levels move on, or EndingLevel won't belong to the block
    /// in the score.
    /// </summary>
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
