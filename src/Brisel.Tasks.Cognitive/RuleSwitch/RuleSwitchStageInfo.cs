/*
 * Holds what an experimenter can set for the task, with the attributes that describe each field's
 * label, initial value and limits. RuleSwitchPanel reads the values while it plays, and
 * RuleSwitchLog writes them all down in serialized form.
 */
using Brisel.Shell;
using Quarl.Parameters;

namespace Brisel.Tasks.Cognitive;

/// <summary>The settings of the rule switch task.</summary>
[PropertyChoiceTitle("Rule Switch Task", "RuleSwitchTask")]
[PropertyChoiceInfo("Participants sort pictures by shape or by colour, and the rule keeps changing.")]
[FoundBy("task switching, switch cost, set shifting, card sorting, cognitive flexibility, executive functions, reaction time")]
public sealed class RuleSwitchStageInfo : GeneralBatteryStageInfo, IPlansTrials
{
    /// <summary>
    /// Changes the drawings only. The trials and the log still speak of squares and circles when
    /// cats and dogs are shown.
    /// </summary>
    [EnumDropdownDisplay("Stim Type", RuleSwitchPanel.StimType.Shapes, nameof(GetStimType))]
    [FieldInfo("What is sorted: squares and circles, or cats and dogs, in two colours.")]
    public RuleSwitchPanel.StimType StimType { get; set; }

    [EnumDropdownDisplay("First Assessment", RuleSwitchPanel.FirstAssessment.Shapes, nameof(GetFirstType))]
    [FieldInfo("Which rule comes first, while each is played by itself.")]
    public RuleSwitchPanel.FirstAssessment FirstAssessment { get; set; }

    /// <summary>
    /// Spent before every picture: at 0.5 s, the 104 assessment trials of the initial settings take
    /// 52 s for this alone.
    /// </summary>
    [RunsWith(atMost: Doable.Seconds)]
    [DoubleFieldDisplay("Pre Task Time", initial: 0.5, minimum: 0.01, postfix: "s")]
    [FieldInfo("How long the rule can be read before the picture comes. Usually 0.5 s.")]
    public double PreTaskTime { get; set; }

    [IntFieldDisplay("Mixed Assessment Sets (8)", initial: 8, minimum: 0, maximum: 50)]
    [FieldInfo("Sets of 8 trials in which the rule keeps changing. Usually 8.")]
    public int MixedAssessmentSets { get; set; }

    [IntFieldDisplay("Color Assessment Sets (4)", initial: 5, minimum: 0, maximum: 50)]
    [FieldInfo("Sets of 4 trials by colour alone. Usually 5.")]
    public int ColorAssessmentSets { get; set; }

    [IntFieldDisplay("Shape Assessment Sets (4)", initial: 5, minimum: 0, maximum: 50)]
    [FieldInfo("Sets of 4 trials by shape alone. Usually 5.")]
    public int ShapeAssessmentSets { get; set; }

    [BoolDisplay("Skip End Screen", initial: true)]
    [FieldInfo("On: the battery goes on at once. Off: a last page says that the task is over.")]
    public bool SkipEndScreen { get; set; }

    /// <summary>
    /// Counts the assessment without practice. The initial settings give 4 * 5 + 4 * 5 + 8 * 8 =
    /// 104, and the largest allowed ones 200 + 200 + 400 = 800. The factors must match the size of
    /// the sets that GenerateStimList makes.
    /// </summary>
    public long CountTrials() => 4L * ColorAssessmentSets + 4L * ShapeAssessmentSets + 8L * MixedAssessmentSets;

    /// <summary>
    /// The dropdown's attribute finds this method by name. A new member of the enum needs an entry
    /// here to be offered.
    /// </summary>
    public static List<ValueNamePair> GetStimType() =>
        [new(RuleSwitchPanel.StimType.Shapes, "Shapes"), new(RuleSwitchPanel.StimType.CatsAndDogs, "Cats and Dogs")];

    public static List<ValueNamePair> GetFirstType() =>
        [new(RuleSwitchPanel.FirstAssessment.Shapes, "Shapes"), new(RuleSwitchPanel.FirstAssessment.Colors, "Colors")];
}
