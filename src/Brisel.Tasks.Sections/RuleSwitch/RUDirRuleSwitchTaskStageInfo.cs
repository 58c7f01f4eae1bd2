/*
 * Holds what can be set for the rule switch task, with attributes that give each property its
 * label, default, limits and explanation. RUDirRuleSwitchPanel reads the switches, set counts and
 * times when it builds its blocks and presents trials. FindFault checks the two times that depend
 * on each other, and CountTrials works out the length of the assessments. AddEmblem draws the two
 * possible answers as the picture of the task.
 */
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
[FoundBy("attention, task switching, switch cost, set shifting, cognitive flexibility, executive functions, reaction time")]
public sealed class RUDirRuleSwitchTaskStageInfo : GeneralBatteryStageInfo, IIslandTask, IPlansTrials
{
    public string TaskTitle => "RuleSwitch";

    /// <summary>
    /// CountTrials leaves out the assessments by a single rule when this is on, so that just the
    /// mixed one counts.
    /// </summary>
    [BoolDisplay("Task Only", initial: false)]
    [FieldInfo(Explained.TaskOnly)]
    public bool TaskOnly { get; set; }

    [BoolDisplay("Enable Color Tutorial", initial: true)]
    [FieldInfo("Somebody shows how to sort by colour.")]
    public bool EnableColorTutorial { get; set; }

    [BoolDisplay("Enable Color Practice", initial: true)]
    [FieldInfo("There is a practice by colour alone.")]
    public bool EnableColorPractice { get; set; }

    [BoolDisplay("Enable Color Remedial", initial: true)]
    [FieldInfo("Who fails the practice by colour gets another one.")]
    public bool EnableColorRemedial { get; set; }

    [BoolDisplay("Enable Color Assessment", initial: true)]
    [FieldInfo("There is an assessment by colour alone.")]
    public bool EnableColorAssessment { get; set; }

    /// <summary>
    /// In the labels of this and the next three switches, "Non-Target" means the block by shape.
    /// </summary>
    [BoolDisplay("Enable Non-Target Tutorial", initial: true)]
    [FieldInfo("Somebody shows how to sort by shape.")]
    public bool EnableShapeTutorial { get; set; }

    [BoolDisplay("Enable Non-Target Practice", initial: true)]
    [FieldInfo("There is a practice by shape alone.")]
    public bool EnableShapePractice { get; set; }

    [BoolDisplay("Enable Non-Target Remedial", initial: true)]
    [FieldInfo("Who fails the practice by shape gets another one.")]
    public bool EnableShapeRemedial { get; set; }

    [BoolDisplay("Enable Non-Target Assessment", initial: true)]
    [FieldInfo("There is an assessment by shape alone.")]
    public bool EnableShapeAssessment { get; set; }

    /// <summary>
    /// The mixed block has switches for its tutorial and its two practices, but none for its
    /// assessment, which is left out by setting MixedAssessmentSets to 0.
    /// </summary>
    [BoolDisplay("EnableMixedTutorial", initial: true)]
    [FieldInfo("Somebody shows how it is done while the rule keeps changing.")]
    public bool EnableMixedTutorial { get; set; }

    [BoolDisplay("EnableMixedPractice", initial: true)]
    [FieldInfo("There is a practice in which the rule keeps changing.")]
    public bool EnableMixedPractice { get; set; }

    [BoolDisplay("EnableMixedRemedial", initial: true)]
    [FieldInfo("Who fails that practice gets another one.")]
    public bool EnableMixedRemedial { get; set; }

    /// <remarks>The task shows shapes in any case. Stored batteries keep the setting.</remarks>
    [EnumDropdownDisplay("Stim Type", StimType.Shapes, nameof(GetStimType))]
    [NoEffect("participants always see squares and circles.")]
    public StimType StimType { get; set; }

    /// <remarks>The color comes first in any case. Stored batteries keep the setting.</remarks>
    [EnumDropdownDisplay("First Assessment", RuleSwitchPanel.FirstAssessment.Shapes, nameof(GetFirstType))]
    [NoEffect("colour always comes first.")]
    public RuleSwitchPanel.FirstAssessment FirstAssessment { get; set; }

    /// <summary>
    /// The default gives 8 * 8 = 64 trials, and the maximum 50 * 8 = 400.
    /// </summary>
    [IntFieldDisplay("Mixed Assessment Sets (8)", initial: 8, minimum: 0, maximum: 50)]
    [FieldInfo("Sets of 8 trials in which the rule keeps changing. Usually 8.")]
    public int MixedAssessmentSets { get; set; }

    /// <summary>
    /// The default gives 5 * 4 = 20 trials. They also need EnableColorAssessment.
    /// </summary>
    [IntFieldDisplay("Color Assessment Sets (4)", initial: 5, minimum: 0, maximum: 50)]
    [FieldInfo("Sets of 4 trials by colour alone. Usually 5.")]
    public int ColorAssessmentSets { get; set; }

    [IntFieldDisplay("Shape Assessment Sets (4)", initial: 5, minimum: 0, maximum: 50)]
    [FieldInfo("Sets of 4 trials by shape alone. Usually 5.")]
    public int ShapeAssessmentSets { get; set; }

    /// <summary>
    /// The limit here looks at this value alone. Whether enough of it is left after PreTaskTime is
    /// checked by FindFault.
    /// </summary>
    [RunsWith(atLeast: Doable.Reaction)]
    [DoubleFieldDisplay("Time to Respond", initial: 15, minimum: 0, postfix: "s")]
    [FieldInfo("After this time a trial goes by unanswered. It begins with the rule, before the shape comes. Usually 15 s.")]
    public double ResponseTime { get; set; }

    [RunsWith(atMost: Doable.Seconds)]
    [DoubleFieldDisplay("Feedback Time", initial: 1.5, minimum: 0, postfix: "s")]
    [FieldInfo(Explained.FeedbackTime)]
    public double FeedbackTime { get; set; }

    /// <summary>
    /// Taken out of ResponseTime and not added to it, so a longer value leaves less time to answer.
    /// </summary>
    [RunsWith(atMost: Doable.Seconds)]
    [DoubleFieldDisplay("Pre Task Time", initial: 0.5, minimum: 0, postfix: "s")]
    [FieldInfo("How long the rule can be read before the shape comes. Usually 0.5 s.")]
    public double PreTaskTime { get; set; }

    [RunsWith(atMost: Doable.Seconds)]
    [DoubleFieldDisplay("ITI Time", initial: 0.5, minimum: 0, postfix: "s")]
    [FieldInfo(Explained.Pause)]
    public double ITITime { get; set; }

    /// <summary>
    /// Counted from the coming of the shape. With the defaults the shape is there from 0.5 s to 1.5
    /// s after the word, while answers are taken until 15 s.
    /// </summary>
    [RunsWith(atLeast: Doable.Glimpse)]
    [DoubleFieldDisplay("Stim Display Time", initial: 1, minimum: 0, postfix: "s")]
    [FieldInfo("How long the shape stays. Answers count after that too. Usually 1 s.")]
    public double StimDisplayTime { get; set; }

    /// <remarks>Whether there are second practices say their own switches. Stored batteries keep this setting.</remarks>
    [BoolDisplay("Using Remedial", initial: true)]
    [NoEffect(Explained.UsingRemedial)]
    public bool UsingRemedial { get; set; }

    /// <summary>
    /// Shared by the color block and the shape block.
    /// </summary>
    [IntFieldDisplay("Num Single Practice Errors For Remedial", initial: 1)]
    [FieldInfo("With so many mistakes a practice by one rule has failed. Usually 1.")]
    public int SinglePracticeErrorsForRemedial { get; set; }

    /// <summary>
    /// Kept apart from the limit for a single rule, so that the practice with both rules can allow
    /// more mistakes.
    /// </summary>
    [IntFieldDisplay("Num Mixed Practice Errors For Remedial", initial: 2)]
    [FieldInfo("With so many mistakes the practice with both rules has failed. Usually 2.")]
    public int MixedPracticeErrorsForRemedial { get; set; }

    /// <summary>
    /// Null means that the settings can be used. What counts is the time left after the word, 15 -
    /// 0.5 = 14.5 s by default, and a rest of exactly Doable.Reaction still passes. Present would
    /// cut a negative rest to 0, so such settings have to be reported here.
    /// </summary>
    public override SettingsFault? FindFault() => ResponseTime - PreTaskTime >= Doable.Reaction
        ? null
        : $"\"Time to Respond\" begins with the rule. \"Pre Task Time\" takes {PreTaskTime} s of its {ResponseTime} s, so nobody can answer.";

    /// <summary>
    /// Practices are not counted. The defaults give 8 * 8 + 4 * 5 + 4 * 5 = 104 trials, and 64 with
    /// TaskOnly. The factors must agree with the sizes of the sets that GenerateStimList makes for
    /// the panel. They are long, so the products are not worked out as int.
    /// </summary>
    public long CountTrials() => 8L * MixedAssessmentSets
        + (EnableColorAssessment && !TaskOnly ? 4L * ColorAssessmentSets : 0) + (EnableShapeAssessment && !TaskOnly ? 4L * ShapeAssessmentSets : 0);

    public static List<ValueNamePair> GetStimType() => StimTypes.Offered;

    /// <summary>
    /// Borrowed from the other rule switch settings, whose enum this property shares.
    /// </summary>
    public static List<ValueNamePair> GetFirstType() => RuleSwitchStageInfo.GetFirstType();

    /// <summary>
    /// Anchors are fractions of the island. The left answer fills 0 to 0.6 across and 0.4 to 1
    /// upwards, the right one 0.4 to 1 across and 0 to 0.6 upwards, so they overlap in the middle.
    /// </summary>
    public void AddEmblem(Node island)
    {
        AddShape(Answer.Left, new(0, 0.4f));
        AddShape(Answer.Right, new(0.4f, 0));

        void AddShape(Answer answer, Vector2 corner)
        {
            var shape = island.Image(ColoredShapes.PictureOf(answer.Shape));
            shape.Tint = ColoredShapes.ColorOf(answer.Color);
            // Corner plus 0.6 must stay within 1, or the shape sticks out of the island.
            shape.Node.Anchor(corner, corner + new Vector2(0.6f), default, default);
        }
    }
}
