/*
 * Holds what a battery can set for the tutorial: the shape, whether the guide goes on by itself,
 * and the fade. The number of patches, the hits needed and the response time are constants in
 * GaborContourTutorialPanel.
 */
using Brisel.Shell;
using Quarl.Parameters;

namespace Brisel.Tasks.Vision;

/// <summary>The settings of the tutorial for the contour task.</summary>
[PropertyChoiceTitle("Vision: Contour Tutorial", "GaborContourTutorial")]
[PropertyChoiceInfo("Tutorial for the vision contour task.")]
[StringFieldDisplay("StageLabel", "Stage Label", "Contour Tutorial")]
public sealed class GaborContourTutorialStageInfo : GeneralBatteryStageInfo
{
    public override string DisplayStageTypeText => "Gabor Contour Task";

    [EnumDropdownDisplay("Contour", ContourClass.Circle_General, nameof(GetContourClass))]
    [FieldInfo("Which shape is explained and hidden.")]
    public ContourClass Contour { get; set; }

    [BoolDisplay("Auto Advance Guide", initial: false)]
    [FieldInfo("The explanation at the beginning goes on by itself.")]
    public bool AutoAdvanceGuide { get; set; }

    /// <summary>
    /// Here this is the real length of the fade, as Present passes it on. In the task the setting
    /// of the same name only extends the time for gold.
    /// </summary>
    [RunsWith(atMost: Doable.Seconds)]
    [DoubleFieldDisplay("Fade In Time", initial: 0.5, minimum: 0, postfix: "s")]
    [FieldInfo("How long the patches take to appear. Usually 0.5 s.")]
    public double FadeInTime { get; set; }

    public static List<ValueNamePair> GetContourClass() => ContourChoices.Contours();
}
