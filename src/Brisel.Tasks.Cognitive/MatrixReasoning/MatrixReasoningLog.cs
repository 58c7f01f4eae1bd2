/*
 * Turns presses and the final result into log records by way of two static tables, in which each
 * column has a function that reads its value. LogPress writes to the log that is created with the
 * instance, from the stage's settings and the script's context. LogEnd needs no instance: it
 * writes to the battery's log, with the start time that the caller kept.
 */
using Brisel.Shell;
using Quarl.Scripting;
using Quarl.Utility;

namespace Brisel.Tasks.Cognitive;

/// <summary>What the matrix task writes down: each press while a problem is shown, and at the end a summary for the battery.</summary>
internal sealed class MatrixReasoningLog(MatrixReasoningStageInfo stageInfo, GlobalRuntimeContext scriptContext)
{
    /// <summary>
    /// Press carries no time. The last column reads the clock itself, so a press has to be logged
    /// when it happens, not collected for later.
    /// </summary>
    private static readonly LogRecord<Press> Pressed =
        new("MatrixReasoningLog", "Whenever something is pressed while a problem is shown, and once more when the answers are submitted:")
    {
        { "Stage", "\"Practice\" or \"Assessment\".", press => $"{press.Stage}" },
        { "ProblemNumber", "Number of the problem, from 0.", press => press.Problem },
        { "CurrentResponse", "The alternative that is chosen now, from 0; -1 for none.", press => press.Response, press => press.Response >= 0 },
        { "CorrectResponse", "The alternative that is right.", press => press.Answer },
        {
            "NavDirection", "0: an alternative was pressed. 1: the button that leads on, or submits. -1: the one that leads back.",
            press => (int)press.Way
        },
        { "Time", "ms since 1970", "When it was pressed.", _ => Epoch.Time },
    };

    private static readonly LogRecord<Result> Summary =
        new("BatteryLog", "`MatrixReasoning`: the answers to the problems were submitted, or the time was up.")
    {
        { "ProblemSet", "The file that lists the problems.", result => result.ProblemSet },
        { "Hits", "How many problems were solved.", result => result.Hits },
        { "Misses", "How many have a wrong answer.", result => result.Misses },
        { "NoResponses", "How many have none.", result => result.NoResponses },
    };

    private readonly GeneralBriselLog log =
        LogManager.CreateGeneralLog("MatrixReasoningLog", stageInfo.Serialize(), scriptContext.Serialize());

    /// <summary>
    /// The log gets these names as text; renaming one changes the data.
    /// </summary>
    public enum Stage { Practice, Assessment }

    /// <summary>
    /// The numbers are what NavDirection records, by a cast, so they must keep their values.
    /// </summary>
    public enum Way { Back = -1, Stay = 0, On = 1 }

    public void LogPress(in Press press) => log.Write(Pressed, press);

    public static void LogEnd(Moment startTime, in Result result) =>
        LogManager.GetBatteryLog().Write("MatrixReasoning", startTime, Summary, result);

    public readonly record struct Press(Stage Stage, int Problem, int Response, int Answer, Way Way);

    /// <summary>
    /// The panel counts so that the last three add up to the number of problems.
    /// </summary>
    public readonly record struct Result(string ProblemSet, int Hits, int Misses, int NoResponses);
}
