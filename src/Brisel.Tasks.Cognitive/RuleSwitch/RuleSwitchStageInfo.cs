using Brisel.Shell;
using Quarl.Parameters;

namespace Brisel.Tasks.Cognitive;

/// <summary>The settings of the rule switch task.</summary>
[PropertyChoiceTitle("Rule Switch Task", "RuleSwitchTask")]
[PropertyChoiceInfo("Participants sort pictures by shape or by colour, and the rule keeps changing.")]
public sealed class RuleSwitchStageInfo : GeneralBatteryStageInfo
{
    [EnumDropdownDisplay("Stim Type", RuleSwitchEngine.StimType.Shapes, nameof(GetStimType))]
    public RuleSwitchEngine.StimType StimType { get; set; }

    /// <summary>Which rule comes first where each is played by itself.</summary>
    [EnumDropdownDisplay("First Assessment", RuleSwitchEngine.FirstAssessment.Shapes, nameof(GetFirstType))]
    public RuleSwitchEngine.FirstAssessment FirstAssessment { get; set; }

    /// <summary>How long the rule can be read before there is something to judge by it.</summary>
    [DoubleFieldDisplay("Pre Task Time", initial: 0.5, minimum: 0.01, postfix: "s")]
    public double PreTaskTime { get; set; }

    [IntFieldDisplay("Mixed Assessment Sets (8)", initial: 8, minimum: 0, maximum: 50)]
    public int MixedAssessmentSets { get; set; }

    [IntFieldDisplay("Color Assessment Sets (4)", initial: 5, minimum: 0, maximum: 50)]
    public int ColorAssessmentSets { get; set; }

    [IntFieldDisplay("Shape Assessment Sets (4)", initial: 5, minimum: 0, maximum: 50)]
    public int ShapeAssessmentSets { get; set; }

    [BoolDisplay("Skip End Screen", initial: true)]
    public bool SkipEndScreen { get; set; }

    /// <summary>Stages of this kind are accepted whatever their condition holds.</summary>
    public override bool CurrentValuesValid() => true;

    public static List<ValueNamePair> GetStimType() =>
        [new(RuleSwitchEngine.StimType.Shapes, "Shapes"), new(RuleSwitchEngine.StimType.CatsAndDogs, "Cats and Dogs")];

    public static List<ValueNamePair> GetFirstType() =>
        [new(RuleSwitchEngine.FirstAssessment.Shapes, "Shapes"), new(RuleSwitchEngine.FirstAssessment.Colors, "Colors")];
}
