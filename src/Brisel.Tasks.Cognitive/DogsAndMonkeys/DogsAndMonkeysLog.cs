/*
 * Keeps the record of one run of dogs and monkeys. The constructor opens the task's log, and
 * LogTrial then has to get the trials in the order they were played, since it compares each animal
 * with the one before. It writes a row for each trial, and counts those outside practice into
 * TrialStats. AddScores reads these counters for the last page, and LogEnd hands the whole object
 * to Summary for the battery log. The static records hold only column names and functions, so the
 * data of a run stay in the instance.
 */
using Brisel.Shell;
using Quarl.Host;
using Quarl.Mathematics;
using Quarl.Scripting;
using Quarl.Utility;
using static Brisel.Tasks.Cognitive.DogsAndMonkeysPanel;
using static Brisel.Tasks.Cognitive.DogsAndMonkeysSequenceGenerator;

namespace Brisel.Tasks.Cognitive;

/// <summary>What dogs and monkeys writes down: each trial, and at the end a summary for the battery.</summary>
internal sealed class DogsAndMonkeysLog
{
    /// <summary>What researchers call the task.</summary>
    private const string AlternateTaskName = "Countermanding";

    /// <summary>
    /// Without an answer a row has "None" for response_pos, false for is_correct and true for
    /// timed_out, so a wrong press is a row where the last two are both false.
    /// </summary>
    private static readonly LogRecord<Answered> Trial = new("DogsAndMonkeys", "After each trial, also in practice:")
    {
        {
            "stage", "\"Target\" with dogs, \"NonTarget\" with monkeys, \"Mixed\" with both; with \"Practice\" behind it before it counts.",
            answer => $"{answer.Stage}"
        },
        { "trial", "Number of the trial in its stage, from 0.", answer => answer.Number },
        { "problem_type", "\"Congruent\" for a dog, \"Incongruent\" for a monkey.", answer => answer.Stim.IsTarget ? "Congruent" : "Incongruent" },
        { "stim_pos", "Where it was: \"Left\" or \"Right\".", answer => $"{answer.Stim.Side}" },
        { "response_pos", "Which button was pressed; \"None\" without an answer.", answer => answer.Reaction.Response?.ToString() ?? "None" },
        { "is_correct", "Whether it was the right one.", answer => answer.IsHit },
        { "timed_out", "Whether there was no answer in time.", answer => answer.Reaction.Response is null },
        { "is_switch_trial", "With both animals: whether it was another one than before. So is the first.", answer => answer.IsSwitch },
        { "presentation_time", "ms since 1970", "When the display showed the animal.", answer => answer.Reaction.PresentationTime },
        { "response_time", "ms since 1970", "When the answer was pressed.", answer => answer.Reaction.ResponseTime },
        {
            "reaction_time", "ms", "From the one to the other; without an answer, how long it was waited for.",
            answer => answer.Reaction.ReactionTime, answer => answer.Reaction.Response is not null
        },
    };

    /// <summary>
    /// Each Describe call adds seven entries that begin with its first argument, such as switchHits
    /// and switchAccuracy, so changing that argument renames seven columns. The functions read the
    /// counters only when LogEnd writes.
    /// </summary>
    private static readonly LogRecord<DogsAndMonkeysLog> Summary = new("BatteryLog", "`DogsAndMonkeys`: dogs and monkeys has ended.")
    {
        { "AlternateTaskName", $"\"{AlternateTaskName}\".", _ => AlternateTaskName },
        Describe("singleCongruent", "trials of the stage with dogs alone", log => log.singleTarget),
        Describe("singleNonCongruent", "trials of the stage with monkeys alone", log => log.singleNonTarget),
        Describe("total", "trials of the mixed stage", log => log.total),
        Describe("congruent", "mixed trials with a dog", log => log.target),
        Describe("incongruent", "mixed trials with a monkey", log => log.nonTarget),
        Describe("switch", "mixed trials with another animal than before, and in the first", log => log.switches),
        Describe("nonSwitch", "mixed trials with the same animal as before", log => log.nonSwitches),
        { "Parameters", "The stage's settings.", log => log.stageInfo.Serialize() },
    };

    private readonly DogsAndMonkeysStageInfo stageInfo;
    private readonly GeneralBriselLog log;
    /// <summary>
    /// Taken as the object is built, which the panel does before its first page, so the time spent
    /// on instructions lies within the run.
    /// </summary>
    private readonly Moment startTime = Epoch.Time;
    private readonly TrialStats singleTarget = new();
    private readonly TrialStats singleNonTarget = new();
    private readonly TrialStats total = new();
    private readonly TrialStats target = new();
    private readonly TrialStats nonTarget = new();
    private readonly TrialStats switches = new();
    private readonly TrialStats nonSwitches = new();
    private Stim last;

    public DogsAndMonkeysLog(DogsAndMonkeysStageInfo stageInfo, GlobalRuntimeContext scriptContext)
    {
        this.stageInfo = stageInfo;
        log = LogManager.CreateGeneralLog(
            "DogsAndMonkeys", stageInfo.Serialize(), scriptContext.Serialize(), new() { ["AlternateTaskName"] = AlternateTaskName });
    }

    /// <param name="number">Number of the trial in its stage, from 0.</param>
    public void LogTrial(Stage stage, int number, Stim stim, Reaction<Direction> reaction)
    {
        // The two stages joined by "or" form one pattern, tested before the "&&", so stages with a
        // single animal give false throughout. In mixed ones number 0 is a switch, which also
        // keeps an animal from the stage before out of the comparison. Dog, dog, monkey, monkey
        // gives true, false, true, false.
        var isSwitch = stage is Stage.MixedPractice or Stage.Mixed && (number == 0 || stim.IsTarget != last.IsTarget);
        last = stim;
        var answer = new Answered(stage, number, stim, reaction, isSwitch);
        log.Write(Trial, answer);
        // Practice stages match no case: their row is written by now, but the counters stay as
        // they are.
        switch (stage)
        {
            case Stage.Target:
                reaction.CountIn(answer.IsHit, singleTarget);
                break;
            case Stage.NonTarget:
                reaction.CountIn(answer.IsHit, singleNonTarget);
                break;
            case Stage.Mixed:
                // One mixed trial goes into three counters, so dogs and monkeys together make up
                // the total, and so do switches and non-switches. A monkey after a dog counts in
                // total, nonTarget and switches.
                reaction.CountIn(answer.IsHit, total, stim.IsTarget ? target : nonTarget, isSwitch ? switches : nonSwitches);
                break;
        }
    }

    public void LogEnd() => LogManager.GetBatteryLog().Write("DogsAndMonkeys", startTime, Summary, this);

    /// <summary>Shows on the last page how the mixed stage went.</summary>
    public void AddScores(Node page)
    {
        var table = page.Column("Scores", Theme.Gap);
        AddRow("", "Right answers", "Average time", bold: true);
        AddScore("Dogs", target);
        AddScore("Monkeys", nonTarget);

        // HitAccuracy is a share, so 0.875 is shown as 87.5%. The time is the average of right
        // answers alone, in whole milliseconds.
        void AddScore(string animal, TrialStats stats) =>
            AddRow(animal, $"{stats.HitAccuracy * 100:F1}%", $"{stats.HitAverageReactionTime:F0} ms");

        void AddRow(string animal, string accuracy, string time, bool bold = false)
        {
            var row = table.Row("Row");
            foreach (var text in new[] { animal, accuracy, time }) row.Text(text, Theme.ReadingSize, bold).Node.Sized(width: 560);
        }
    }

    /// <summary>
    /// The second function of an entry tells whether there is anything behind the value. Three
    /// trials without a press have an accuracy, as Trials is 3, but no reaction times, as Hits and
    /// Misses are both 0.
    /// </summary>
    private static LogRecord<DogsAndMonkeysLog> Describe(string name, string trials, Func<DogsAndMonkeysLog, TrialStats> stats) => new()
    {
        { $"{name}Hits", $"Right answers in {trials}.", log => stats(log).Hits },
        { $"{name}Misses", $"Wrong answers in {trials}.", log => stats(log).Misses },
        { $"{name}NoResponses", $"How often there was no answer in {trials}.", log => stats(log).NoResponses },
        { $"{name}Accuracy", $"Share of right answers in {trials}, from 0 to 1.", log => stats(log).HitAccuracy, log => stats(log).Trials > 0 },
        {
            $"{name}AverageReactionTime", "ms", $"Average reaction time in {trials}; 0 without any.",
            log => stats(log).AverageReactionTime, log => stats(log) is not { Hits: 0, Misses: 0 }
        },
        {
            $"{name}HitAverageReactionTime", "ms", "The same of right answers alone.",
            log => stats(log).HitAverageReactionTime, log => stats(log).Hits > 0
        },
        {
            $"{name}MissAverageReactionTime", "ms", "The same of wrong answers alone.",
            log => stats(log).MissAverageReactionTime, log => stats(log).Misses > 0
        },
    };

    private readonly record struct Answered(Stage Stage, int Number, Stim Stim, Reaction<Direction> Reaction, bool IsSwitch)
    {
        /// <summary>
        /// Without an answer Response is null, which equals no direction, so this is false. CountIn
        /// gets the reaction as well, and can tell a missing answer from a wrong one.
        /// </summary>
        public bool IsHit => Reaction.Response == Stim.Answer;
    }
}
