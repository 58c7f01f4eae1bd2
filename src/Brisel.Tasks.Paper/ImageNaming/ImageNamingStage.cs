using Brisel.Stimuli;
using Quarl.Parameters;

namespace Brisel.Tasks.Paper;

[PropertyChoiceTitle("ACT: Boston Naming", "ACTBostonNaming")]
[PropertyChoiceInfo("Show the pictures of a naming test, and record what the user calls them.")]
[StringFieldDisplay("StageLabel", "Stage Label", "Boston Images")]
public sealed class WordListBostonImagesStageInfo : PaperStageInfo
{
    public override string DisplayStageTypeText => "ACT Boston Naming";

    [StringFieldDisplay("Title Text", "Image Naming")]
    public string TitleText { get; set; } = "";

    [StringFieldDisplay("Image Caption", "Can you name this?")]
    public string ImageCaption { get; set; } = "";

    [StringFieldDisplay("Next Button Text", "Next Image")]
    public string NextButtonText { get; set; } = "";

    [StringDropdownDisplay("Image Set", "ADPR", retainMissingValues: true, nameof(GetImageSetNames))]
    public string ImageSet { get; set; } = "";

    [BoolDisplay("Use New Images", initial: false)]
    public bool UseNewImages { get; set; }

    /// <summary>After how long the participant may ask for the next picture.</summary>
    [IntFieldDisplay("Minimum Record Time", initial: 2000, minimum: 0, postfix: "ms")]
    public int MinRecordTime { get; set; }

    /// <summary>How long the recording goes on when a picture has gone.</summary>
    [IntFieldDisplay("Intertrial Interval", initial: 1000, minimum: 0, postfix: "ms")]
    public int IntertrialInterval { get; set; }

    [AppendSelection(typeof(EndTrialTypeTimeout), typeof(EndTrialTypeContinueButton))]
    public IEndTrialType EndTrialType { get; set; } = null!;

    public static List<string> GetImageSetNames() => [.. ACTLibrary.BostonSetNames];

    public override void PopulateModuleTypes(ISet<ModuleType> moduleTypes) => moduleTypes.Add(ModuleType.ACT);
}

[PropertyGroupTitle("End Trial Type", "EndTrialType")]
[PropertyGroupInfo("What determines when a trial over?")]
public interface IEndTrialType : IPropertyGroup;

/// <summary>A picture goes when its time is up, or when the participant asks for the next one.</summary>
[PropertyChoiceTitle("Timeout", "EndTrialTypeTimeout")]
[PropertyChoiceInfo("It goes on after a while.")]
public sealed class EndTrialTypeTimeout : CommonPropertyGroup, IEndTrialType
{
    [IntFieldDisplay("Maximum Record Time", initial: 10000, minimum: 0, postfix: "ms")]
    public int MaxRecordTime { get; set; }
}

[PropertyChoiceTitle("Continue Button", "EndTrialTypeContinueButton")]
[PropertyChoiceInfo("Participants press a button to go on.")]
public sealed class EndTrialTypeContinueButton : CommonPropertyGroup, IEndTrialType;
