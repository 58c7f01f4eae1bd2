/*
 * Describes a picture naming stage: its texts, which pictures it shows and how long each one
 * stays. ImageNamingPanel reads the settings while it runs; the times are in milliseconds, and it
 * divides them by 1000 to wait in seconds. How a picture ends is a choice of its own, made by
 * picking one of the two IEndTrialType classes at the end.
 */
using Brisel.Stimuli;
using Quarl.Parameters;

namespace Brisel.Tasks.Paper;

[PropertyChoiceTitle("ACT: Boston Naming", "ACTBostonNaming")]
[PropertyChoiceInfo("Show the pictures of a naming test, and record what the user calls them.")]
[FoundBy("language, vocabulary, picture naming, confrontation naming, word finding, aphasia")]
[StringFieldDisplay("StageLabel", "Stage Label", "Boston Images")]
public sealed class WordListBostonImagesStageInfo : PaperStageInfo
{
    public override string DisplayStageTypeText => "ACT Boston Naming";

    [StringFieldDisplay("Title Text", "Image Naming")]
    [FieldInfo(Explained.Title)]
    public string TitleText { get; set; } = "";

    [StringFieldDisplay("Image Caption", "Can you name this?")]
    [FieldInfo("Stands below each picture.")]
    public string ImageCaption { get; set; } = "";

    /// <summary>
    /// The last picture shows the continue text of the shared configuration instead, as nothing
    /// follows it.
    /// </summary>
    [StringFieldDisplay("Next Button Text", "Next Image")]
    [FieldInfo("On the button for the next picture.")]
    public string NextButtonText { get; set; } = "";

    [StringDropdownDisplay("Image Set", "ADPR", retainMissingValues: true, nameof(GetImageSetNames))]
    [FieldInfo("Which pictures are shown.")]
    public string ImageSet { get; set; } = "";

    /// <summary>
    /// Handed to the library together with ImageSet, so it picks within the chosen set and doesn't
    /// replace that choice.
    /// </summary>
    [BoolDisplay("Use New Images", initial: false)]
    [FieldInfo("On: a second set of pictures, of other things.")]
    public bool UseNewImages { get; set; }

    /// <summary>
    /// Holds back the button, not the timeout: a shorter MaxRecordTime ends the picture first.
    /// </summary>
    [RunsWith(atMost: Doable.Milliseconds)]
    [IntFieldDisplay("Minimum Record Time", initial: 2000, minimum: 0, postfix: "ms")]
    [FieldInfo("After this time people can ask for the next picture. Usually 2000 ms.")]
    public int MinRecordTime { get; set; }

    /// <summary>
    /// Follows the last picture too, so the stage ends only after this pause.
    /// </summary>
    [RunsWith(atMost: Doable.Milliseconds)]
    [IntFieldDisplay("Intertrial Interval", initial: 1000, minimum: 0, postfix: "ms")]
    [FieldInfo("The recording goes on for so long after each picture. Usually 1000 ms.")]
    public int IntertrialInterval { get; set; }

    /// <summary>
    /// The panel tests only for EndTrialTypeTimeout and treats anything else as having no time
    /// limit. A further kind of ending would need its own case in WaitForName.
    /// </summary>
    [AppendSelection(typeof(EndTrialTypeTimeout), typeof(EndTrialTypeContinueButton))]
    public IEndTrialType EndTrialType { get; set; } = null!;

    /// <summary>
    /// Found by name from the dropdown of ImageSet, so it has to stay reachable under the name
    /// given there.
    /// </summary>
    public static List<string> GetImageSetNames() => [.. ACTLibrary.BostonSetNames];

    public override void PopulateModuleTypes(ISet<ModuleType> moduleTypes) => moduleTypes.Add(ModuleType.ACT);
}

/// <summary>
/// Has no members of its own: the panel tells the choices apart by their type.
/// </summary>
[PropertyGroupTitle("End Trial Type", "EndTrialType")]
[PropertyGroupInfo("What determines when a trial over?")]
public interface IEndTrialType : IPropertyGroup;

/// <summary>A picture goes when its time is up, or when the participant asks for the next one.</summary>
[PropertyChoiceTitle("Timeout", "EndTrialTypeTimeout")]
[PropertyChoiceInfo("It goes on after a while.")]
public sealed class EndTrialTypeTimeout : CommonPropertyGroup, IEndTrialType
{
    /// <summary>
    /// Counted from when the panel begins to wait for the name, not from when the button appears.
    /// With 0 the picture goes without any wait.
    /// </summary>
    [RunsWith(atMost: Doable.Milliseconds)]
    [IntFieldDisplay("Maximum Record Time", initial: 10000, minimum: 0, postfix: "ms")]
    [FieldInfo("After this time the next picture comes by itself. Usually 10000 ms.")]
    public int MaxRecordTime { get; set; }
}

/// <summary>
/// Carries no settings, since MinRecordTime on the stage already says when the button appears.
/// </summary>
[PropertyChoiceTitle("Continue Button", "EndTrialTypeContinueButton")]
[PropertyChoiceInfo("Participants press a button to go on.")]
public sealed class EndTrialTypeContinueButton : CommonPropertyGroup, IEndTrialType;
