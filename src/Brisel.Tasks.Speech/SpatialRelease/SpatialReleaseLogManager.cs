/*
 * Writes the events of a task as lines of JSON into two files, one of its own and one shared by
 * all tasks. The constructor writes the start and its date; after that the caller logs responses,
 * completions and dates as they come. The static records define the fields of each kind of line,
 * and Write turns one of them and its source into text. What a file couldn't take is kept in
 * memory and goes out with the next line.
 */
using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Stimuli;
using Brisel.Stimuli.SpatialRelease;
using Quarl.Host;
using Quarl.IO;
using Quarl.Scripting;
using Quarl.Utility;

namespace Brisel.Tasks.Speech;

/// <summary>
/// A log of everything that happens in a task with sentences, beside its trial log: one JSON object in each line. All goes into a file for
/// the task, and into one that goes on from task to task.
/// </summary>
public sealed class SpatialReleaseLogManager
{
    /// <summary>
    /// Begins the names of both files and is given to each record, so a change starts a new shared
    /// log.
    /// </summary>
    public const string Name = "LogPipesTask";

    /// <summary>
    /// A record has one source, so the two things that this one draws on come as a tuple.
    /// </summary>
    private static readonly LogRecord<(AssessmentInfo Assessment, GlobalRuntimeContext ScriptContext)> Start = new(
        Name,
        "The detailed log of tasks with sentences, which the setting \"Exhaustive Spatial Release Logging\" switches on. It is a file of JSON "
        + "lines in the folder `Logs` itself. When a task begins:")
    {
        { "Label", "`START NEW TASK`.", _ => "START NEW TASK" },
        { "Time", "ms since 1970", "When it began.", _ => Epoch.Time },
        { "AssessmentName", "The assessment's name, as in the names of files.", task => task.Assessment.GetFileName() },
        { "TaskType", "Always `CRMPipes`.", _ => "CRMPipes" },
        { "AssessmentInfo", "The assessment's settings.", task => task.Assessment.Serialize() },
        { "ScriptContext", "The battery's variables and their values.", task => task.ScriptContext.Serialize() },
        { "Events", "Always empty: the events follow, a line for each.", _ => new JsonArray() },
    };

    /// <summary>
    /// The source is the label itself. Time and Date each read the clock, so they can differ by a
    /// moment.
    /// </summary>
    private static readonly LogRecord<string> Date = new(
        Name, "Right after that, when the procedure is done or, in games, whenever a board is, and at the end of a game:")
    {
        { "Label", "`START TASK DATE`, `FINISHED ROUND DATE` or `FINISHED RUN DATE`.", label => label },
        { "Time", "ms since 1970", "Now.", _ => Epoch.Time },
        { "Date", "The same on the calendar and the clock of this device.", _ => $"{Time.UtcNow.ToLocalTime():G}" },
    };

    /// <summary>
    /// Time and ResponseTime hold the same value. Subtracting PresentationTime gives the time since
    /// the sentences began: 2500 less 1000 is 1500 ms. The colour is written as the enum's value,
    /// so reordering that enum would change what logs mean; the number goes through ToInt, as the
    /// labels on ColorBoard do.
    /// </summary>
    private static readonly LogRecord<Response> Answer = new(Name, "After each trial:")
    {
        { "Label", "`RESPONSE`.", _ => "RESPONSE" },
        { "Time", "ms since 1970", "When the answer was pressed.", response => response.Time },
        { "Trial", "Number of the trial, from 0.", response => response.Trial },
        { "ResponseColor", "0 for blue, 1 for red, 2 for white, 3 for green.", response => (int)response.Color },
        { "ResponseNumber", "The number that was pressed.", response => response.Number.ToInt() },
        { "PresentationTime", "ms since 1970", "When the sentences began.", response => response.PresentationTime },
        { "ResponseTime", "ms since 1970", "When the answer was pressed.", response => response.Time },
        { "Parameters", "The values that the procedure had chosen for the trial's sounds.", response => response.Parameters },
        { "MetaData", "Where the procedure stood.", response => response.MetaData },
    };

    /// <summary>
    /// Cloned because a JSON node can have only one parent: the caller's array may already belong
    /// to another object, or be logged again.
    /// </summary>
    private static readonly LogRecord<JsonArray> Completion = new(Name, "When the procedure is done:")
    {
        { "Label", "`ALGORITHM COMPLETION`.", _ => "ALGORITHM COMPLETION" },
        { "AlgorithmCompletion", "What each controlled parameter arrived at.", thresholds => thresholds.DeepClone() },
    };

    /// <summary>The files, each with what its disk hasn't taken yet.</summary>
    private readonly Dictionary<string, string> waiting;

    public SpatialReleaseLogManager(AssessmentInfo assessment, GlobalRuntimeContext scriptContext)
    {
        var folder = DataManagement.PathForDataSubDirectory(LogDirectories.LogsDirectory);
        // The time in the first name keeps repeated runs of an assessment apart. The second name
        // is the same for each task, so its file grows. Both begin with nothing waiting.
        waiting = new[] { $"{Name}_{assessment.GetFileName()}_{Time.EpochMilliseconds}.json", $"{Name}.json" }
            .ToDictionary(file => Path.Combine(folder, file), _ => "");
        // Must come before any other line: in the shared file, only this one shows where a new
        // task begins.
        Write(Start, (assessment, scriptContext));
        LogDate("START TASK DATE");
    }

    public void LogResponse(Response response) => Write(Answer, response);

    /// <summary>
    /// Writes two lines, the thresholds first and then the date that closes the round.
    /// </summary>
    public void LogEnd(JsonArray thresholds)
    {
        LogCompletion(thresholds);
        LogDate("FINISHED ROUND DATE");
    }

    public void LogCompletion(JsonArray thresholds) => Write(Completion, thresholds);

    public void LogDate(string label) => Write(Date, label);

    /// <remarks>The trial log says the same, and warns of a full disk. So here it stops nobody.</remarks>
    public void Write<T>(LogRecord<T> kind, T source)
    {
        // Built once, before the loop, so that both files get the same text with the same times.
        var line = $"{kind.Of(source).ToJsonText()}\n";
        // Giving an existing key a new value doesn't disturb this enumeration, but adding a key
        // here would make it throw.
        foreach (var path in waiting.Keys)
        {
            // Added before the attempt, so a failure loses nothing: if two lines fail and the
            // third gets through, all three are written in order.
            waiting[path] += line;
            try
            {
                File.AppendAllText(path, waiting[path]);
                // Emptied only once the append has returned; otherwise the text stays for the next
                // call.
                waiting[path] = "";
            }
            catch (Exception failure) when (FileReader.IsDiskFailure(failure))
            {
                // A full disk ends up here, and the loop goes on to the other file. Other
                // exceptions reach the caller.
                Log.Error("The detailed log of a task can't be written.", failure);
            }
        }
    }

    /// <param name="Time">When the answer was pressed. Both times are in milliseconds since 1970.</param>
    public sealed record Response(
        int Trial, SelectionColor Color, SelectionNumber Number, double PresentationTime, double Time, JsonObject Parameters, JsonObject MetaData);
}
