/*
 * Holds the settings of a quiz played in rounds, and answers what the battery asks about the
 * stage: its module type, the file to download and the number of planned trials. The attributes
 * give each setting its label, initial value and range, while the properties only store what was
 * chosen. The overrides and `CountTrials` work from these stored values, so they need the settings
 * to be filled in first.
 */
using Brisel.Shell;
using Brisel.Stimuli;
using Quarl.Parameters;

namespace Brisel.Tasks.Cognitive;

/// <summary>The settings of the quiz.</summary>
[PropertyChoiceTitle("Knowledge Builders Task", "KB Task")]
[PropertyChoiceInfo("A quiz about the world, with pictures.")]
[FoundBy("questionnaire, knowledge, vocabulary")]
[StringFieldDisplay("StageLabel", "Stage Label", "KB Task")]
public sealed class KBStageInfo : GeneralBatteryStageInfo, IPlansTrials
{
    public override string DisplayStageTypeText => "KB Task";

    [IntFieldDisplay("Trials per Round", initial: 10, minimum: 1, maximum: 10)]
    [FieldInfo("How many questions make a round. Usually 10.")]
    public int Trials { get; set; }

    [IntFieldDisplay("Num of Rounds", initial: 15, minimum: 1, maximum: 15)]
    [FieldInfo("How many rounds are played. Each can have another difficulty. Usually 15.")]
    public int Rounds { get; set; }

    /// <summary>
    /// With ten trials and the usual thresholds, 8 right answers reach this share, 4 fall below the
    /// fail share, and 5 to 7 do neither.
    /// </summary>
    [DoubleFieldDisplay("Pass % Threshold", initial: 0.8, minimum: 0, maximum: 1)]
    [FieldInfo("From this share of right answers on, the next round is harder. A share, not a percentage: usually 0.8.")]
    public double PassThreshold { get; set; }

    [DoubleFieldDisplay("Fail % Threshold", initial: 0.5, minimum: 0, maximum: 1)]
    [FieldInfo("Below this share of right answers, the next round is easier. A share, not a percentage: usually 0.5.")]
    public double FailThreshold { get; set; }

    [StringFieldDisplay("Json URL", "/Brisel/Images/kbquestions.json")]
    [FieldInfo("The file with the questions, on the study's server. " + WebFiles.FetchedOnce)]
    public string QuestionsJsonURL { get; set; } = "";

    public override void PopulateModuleTypes(ISet<ModuleType> moduleTypes) => moduleTypes.Add(ModuleType.KnowledgeBuilder);

    public override IEnumerable<string> DirectDownloadURLs() => [QuestionsJsonURL];

    /// <summary>
    /// The cast comes before the multiplication, so the product is computed as a `long`. The
    /// initial settings give 10 * 15 = 150.
    /// </summary>
    public long CountTrials() => (long)Trials * Rounds;
}
