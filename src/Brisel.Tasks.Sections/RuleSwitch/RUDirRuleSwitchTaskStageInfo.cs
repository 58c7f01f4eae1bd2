using System.Numerics;
using Brisel.Shell;
using Brisel.Tasks.Cognitive;
using Quarl.Host;
using Quarl.Parameters;
using static Brisel.Tasks.Cognitive.RuleSwitchSequenceGenerator;

namespace Brisel.Tasks.Sections;

/// <summary>The settings of the rule switch task in sections.</summary>
[PropertyChoiceTitle("RUDir Rule Switch Task", "RUDirRuleSwitchTask")]
[PropertyChoiceInfo("Participants sort by a rule that keeps changing, with demonstration and practice.")]
public sealed class RUDirRuleSwitchTaskStageInfo : GeneralBatteryStageInfo, IIslandTask
{
    public string TaskTitle => "RuleSwitch";

    [BoolDisplay("Task Only", initial: false)]
    public bool TaskOnly { get; set; }

    [BoolDisplay("Enable Color Tutorial", initial: true)]
    public bool EnableColorTutorial { get; set; }

    [BoolDisplay("Enable Color Practice", initial: true)]
    public bool EnableColorPractice { get; set; }

    [BoolDisplay("Enable Color Remedial", initial: true)]
    public bool EnableColorRemedial { get; set; }

    [BoolDisplay("Enable Color Assessment", initial: true)]
    public bool EnableColorAssessment { get; set; }

    [BoolDisplay("Enable Non-Target Tutorial", initial: true)]
    public bool EnableShapeTutorial { get; set; }

    [BoolDisplay("Enable Non-Target Practice", initial: true)]
    public bool EnableShapePractice { get; set; }

    [BoolDisplay("Enable Non-Target Remedial", initial: true)]
    public bool EnableShapeRemedial { get; set; }

    [BoolDisplay("Enable Non-Target Assessment", initial: true)]
    public bool EnableShapeAssessment { get; set; }

    [BoolDisplay("EnableMixedTutorial", initial: true)]
    public bool EnableMixedTutorial { get; set; }

    [BoolDisplay("EnableMixedPractice", initial: true)]
    public bool EnableMixedPractice { get; set; }

    [BoolDisplay("EnableMixedRemedial", initial: true)]
    public bool EnableMixedRemedial { get; set; }

    /// <remarks>The task shows shapes in any case. Stored batteries keep the setting.</remarks>
    [EnumDropdownDisplay("Stim Type", StimType.Shapes, nameof(GetStimType))]
    public StimType StimType { get; set; }

    /// <remarks>The color comes first in any case. Stored batteries keep the setting.</remarks>
    [EnumDropdownDisplay("First Assessment", RuleSwitchEngine.FirstAssessment.Shapes, nameof(GetFirstType))]
    public RuleSwitchEngine.FirstAssessment FirstAssessment { get; set; }

    [IntFieldDisplay("Mixed Assessment Sets (8)", initial: 8, minimum: 0, maximum: 50)]
    public int MixedAssessmentSets { get; set; }

    [IntFieldDisplay("Color Assessment Sets (4)", initial: 5, minimum: 0, maximum: 50)]
    public int ColorAssessmentSets { get; set; }

    [IntFieldDisplay("Shape Assessment Sets (4)", initial: 5, minimum: 0, maximum: 50)]
    public int ShapeAssessmentSets { get; set; }

    /// <summary>How long there is an answer to be given, from the moment in which the rule is shown.</summary>
    [DoubleFieldDisplay("Time to Respond", initial: 15, minimum: 0, postfix: "s")]
    public double ResponseTime { get; set; }

    [DoubleFieldDisplay("Feedback Time", initial: 1.5, minimum: 0, postfix: "s")]
    public double FeedbackTime { get; set; }

    /// <summary>How long the rule can be read before there is something to judge by it.</summary>
    [DoubleFieldDisplay("Pre Task Time", initial: 0.5, minimum: 0, postfix: "s")]
    public double PreTaskTime { get; set; }

    [DoubleFieldDisplay("ITI Time", initial: 0.5, minimum: 0, postfix: "s")]
    public double ITITime { get; set; }

    /// <summary>How long the shape stays.</summary>
    [DoubleFieldDisplay("Stim Display Time", initial: 1, minimum: 0, postfix: "s")]
    public double StimDisplayTime { get; set; }

    /// <remarks>Whether there are second practices say their own switches. Stored batteries keep this setting.</remarks>
    [BoolDisplay("Using Remedial", initial: true)]
    public bool UsingRemedial { get; set; }

    [IntFieldDisplay("Num Single Practice Errors For Remedial", initial: 1)]
    public int SinglePracticeErrorsForRemedial { get; set; }

    [IntFieldDisplay("Num Mixed Practice Errors For Remedial", initial: 2)]
    public int MixedPracticeErrorsForRemedial { get; set; }

    public static List<ValueNamePair> GetStimType() => StimTypes.Offered;

    public static List<ValueNamePair> GetFirstType() => RuleSwitchStageInfo.GetFirstType();

    public override bool CurrentValuesValid() => true;

    public void AddEmblem(Node island)
    {
        AddShape(Answer.Left, new(0, 0.4f));
        AddShape(Answer.Right, new(0.4f, 0));

        void AddShape(Answer answer, Vector2 corner)
        {
            var shape = island.Image(ColoredShapes.PictureOf(answer.Shape));
            shape.Tint = ColoredShapes.ColorOf(answer.Color);
            shape.Node.Anchor(corner, corner + new Vector2(0.6f), default, default);
        }
    }
}
