using Brisel.Shell;
using Brisel.Stimuli;
using Quarl.Parameters;

namespace Brisel.Tasks.Cognitive;

/// <summary>The settings of the quiz.</summary>
[PropertyChoiceTitle("Knowledge Builders Task", "KB Task")]
[PropertyChoiceInfo("A quiz about the world, with pictures.")]
[StringFieldDisplay("StageLabel", "Stage Label", "KB Task")]
public sealed class KBStageInfo : GeneralBatteryStageInfo
{
    public override string DisplayStageTypeText => "KB Task";

    [IntFieldDisplay("Trials per Round", initial: 10, minimum: 1, maximum: 10)]
    public int Trials { get; set; }

    [IntFieldDisplay("Num of Rounds", initial: 15, minimum: 1, maximum: 15)]
    public int Rounds { get; set; }

    /// <summary>From this share of right answers on, the next round is harder.</summary>
    [DoubleFieldDisplay("Pass % Threshold", initial: 0.8, minimum: 0, maximum: 1)]
    public double PassThreshold { get; set; }

    /// <summary>Below this share the next round is easier.</summary>
    [DoubleFieldDisplay("Fail % Threshold", initial: 0.5, minimum: 0, maximum: 1)]
    public double FailThreshold { get; set; }

    [StringFieldDisplay("Json URL", "/Brisel/Images/kbquestions.json")]
    public string QuestionsJsonURL { get; set; } = "";

    public override void PopulateModuleTypes(ISet<ModuleType> moduleTypes) => moduleTypes.Add(ModuleType.KnowledgeBuilder);

    public override IEnumerable<string> DirectDownloadURLs() => [QuestionsJsonURL];
}
