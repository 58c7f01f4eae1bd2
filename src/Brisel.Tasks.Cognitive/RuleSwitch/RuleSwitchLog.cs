/*
 * Records the rule switch task in two places: a log of its own, with a record at the start, one
 * for each trial passed in and one at the end, and a summary in the battery log. The four static
 * LogRecord tables say which fields a record has and how they are read from the RuleSwitchLog or
 * from an Answered. RuleSwitchPanel creates the object when play begins, hands over trials in the
 * order played and asks for the end last. That order matters, because a trial's number and whether
 * it is a switch come from what earlier calls left in total and lastRule.
 */
using Brisel.Shell;
using Quarl.Mathematics;
using Quarl.Scripting;
using Quarl.Utility;
using static Brisel.Tasks.Cognitive.RuleSwitchSequenceGenerator;

namespace Brisel.Tasks.Cognitive;

/// <summary>What the rule switch task writes down: each trial of the assessment, and at the end a summary for the battery.</summary>
internal sealed class RuleSwitchLog
{
    private static readonly LogRecord<RuleSwitchLog> Start = new("RuleSwitchTrial", "When the task begins:")
    {
        { "Event", "\"Start\".", _ => "Start" },
        { "t", "ms since 1970", "When it began.", log => log.startTime },
        { "Parameters", "The stage's settings.", log => log.stageInfo.Serialize() },
    };

    /// <summary>
    /// Rule, color and shape are written by the names of their enum members, so renaming a member
    /// changes the recorded data.
    /// </summary>
    private static readonly LogRecord<Answered> TrialRecord =
        new("RuleSwitchTrial", "After each trial of the assessment; practice isn't recorded:")
        {
            { "Event", "\"Trial\".", _ => "Trial" },
            { "Stage", "\"ColorAssessment\", \"ShapeAssessment\" or, where both rules come, \"MixedAssessment\".", answer => answer.Block },
            { "Trial", "Number of the trial, from 0, through all blocks.", answer => answer.Number },
            { "ProblemType", "What counted: \"Color\" or \"Shape\".", answer => $"{answer.Trial.Rule}" },
            { "TargetColor", "What was shown: \"Red\" or \"Blue\".", answer => $"{answer.Trial.Color}" },
            { "TargetShape", "\"Square\" or \"Circle\"; a cat is a square, a dog is a circle.", answer => $"{answer.Trial.Shape}" },
            { "IsCongruent", "Whether both rules asked for the same button.", answer => answer.Trial.IsCongruent },
            { "ResponseColor", "The color of the button; \"MAX\" without an answer.", answer => Describe(answer.Reaction.Response?.Color) },
            { "ResponseShape", "Its shape; \"MAX\" without an answer.", answer => Describe(answer.Reaction.Response?.Shape) },
            { "IsCorrect", "Whether it was the right one.", answer => answer.IsHit },
            { "IsSwitchTrial", "Whether the trial before had the other rule.", answer => answer.IsSwitch },
            { "PresentationTime", "ms since 1970", "When the display showed the shape.", answer => answer.Reaction.PresentationTime },
            { "ResponseTime", "ms since 1970", "When the answer was pressed.", answer => answer.Reaction.ResponseTime },
            {
                "ReactionTime", "ms", "From the one to the other; without an answer, how long it was waited for.",
                answer => answer.Reaction.ReactionTime, answer => answer.Reaction.Response is not null
            },
        };

    /// <summary>
    /// The time is read from the clock when the field is evaluated, while Start uses the moment
    /// kept in startTime.
    /// </summary>
    private static readonly LogRecord<RuleSwitchLog> End = new("RuleSwitchTrial", "When the task ends:")
    {
        { "Event", "\"End\".", _ => "End" },
        { "t", "ms since 1970", "When it ended.", _ => Epoch.Time },
    };

    /// <summary>
    /// Color and Shape together make up Total, and so do Switch and NonSwitch. The two mixed
    /// entries share only the trials of the mixed block: with 20 color, 20 shape and 64 mixed
    /// trials, Total has 104 and they have 64 between them.
    /// </summary>
    private static readonly LogRecord<RuleSwitchLog> Summary = new(
        "BatteryLog",
        "`RuleSwitch`: the rule switch task has ended. The cost of a switch is the difference between `MixedSwitch…` and `MixedNonSwitch…`. "
        + "`NonSwitch…` has the blocks with a single rule, too, which are easier.")
    {
        { "Parameters", "The stage's settings.", log => log.stageInfo.Serialize() },
        { "Color", "trials in which the color counted", log => log.color },
        { "Shape", "trials in which the shape counted", log => log.shape },
        { "Switch", "trials after one with the other rule", log => log.switches },
        { "NonSwitch", "the first trial and those after one with the same rule", log => log.nonSwitches },
        { "Total", "all trials", log => log.total },
        { "MixedSwitch", "mixed trials after one with the other rule", log => log.mixedSwitches },
        { "MixedNonSwitch", "mixed trials after one with the same rule", log => log.mixedNonSwitches },
    };

    private readonly RuleSwitchStageInfo stageInfo;
    private readonly GeneralBriselLog log;
    /// <summary>
    /// Taken before the constructor's body runs, so the start record and the battery summary carry
    /// the same moment.
    /// </summary>
    private readonly Moment startTime = Epoch.Time;
    private readonly TrialStats color = new();
    private readonly TrialStats shape = new();
    private readonly TrialStats switches = new();
    private readonly TrialStats nonSwitches = new();
    private readonly TrialStats total = new();
    private readonly TrialStats mixedSwitches = new();
    private readonly TrialStats mixedNonSwitches = new();
    /// <summary>
    /// The rule of the trial logged last, or null before the first. It isn't reset between blocks.
    /// </summary>
    private ProblemType? lastRule;

    public RuleSwitchLog(RuleSwitchStageInfo stageInfo, GlobalRuntimeContext scriptContext)
    {
        // Must be set before Start is written, since that record reads the settings from this
        // object.
        this.stageInfo = stageInfo;
        log = LogManager.CreateGeneralLog("RuleSwitchTrial", stageInfo.Serialize(), scriptContext.Serialize());
        log.Write(Start, this);
    }

    public void LogTrial(string block, Trial trial, Reaction<Answer> reaction)
    {
        // The total doesn't have this trial yet, so its count is the trial's number: 0 for the
        // first, 1 for the second. The rules Shape, Shape, Color, Color, Shape give false, false,
        // true, false, true for IsSwitch; the first is false because lastRule is still null.
        var answer = new Answered(block, total.Trials, trial, reaction, IsSwitch: lastRule is not null && lastRule != trial.Rule);
        // Has to come after the comparison above, or no trial would ever be a switch.
        lastRule = trial.Rule;
        log.Write(TrialRecord, answer);
        reaction.CountIn(answer.IsHit, trial.Rule == ProblemType.Color ? color : shape, answer.IsSwitch ? switches : nonSwitches, total);
        // The first mixed trial is compared with the last one of the block before. If that was a
        // color trial and the mixed block opens with Shape, it counts as a mixed switch.
        if (block == RuleSwitchPanel.MixedBlock) reaction.CountIn(answer.IsHit, answer.IsSwitch ? mixedSwitches : mixedNonSwitches);
    }

    /// <summary>
    /// Meant to be called once, after the last trial: a second call would write the summary and the
    /// end record again.
    /// </summary>
    public void LogEnd()
    {
        LogManager.GetBatteryLog().Write("RuleSwitch", startTime, Summary, this);
        log.Write(End, this);
    }

    /// <summary>Evaluations know a missing answer by "MAX".</summary>
    private static string Describe<T>(T? part) where T : struct => part is null ? "MAX" : $"{part}";

    private readonly record struct Answered(string Block, int Number, Trial Trial, Reaction<Answer> Reaction, bool IsSwitch)
    {
        /// <summary>
        /// Without an answer, null goes to IsMatchedBy. RuleSwitchPanel.IsRight uses the same test,
        /// so the log and the panel judge an answer alike.
        /// </summary>
        public bool IsHit => Trial.IsMatchedBy(Reaction.Response);
    }
}
