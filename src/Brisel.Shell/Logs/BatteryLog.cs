/*
 * Writes the stages of a battery as JSON records into one log. The Write methods have a LogRecord
 * turn their source into a JsonObject; all of them end in LogJsonObject, which puts the common
 * leading fields before it, adds marks of the current visit and hands the entry to LogManager. The
 * static LogRecord fields serve twice, since Codebook reads their texts for its page. Place, name
 * and run number come from shared state at the moment of writing, so a record has to be written
 * while its stage is still the current one. Open comes first, WriteEnd and then CloseFile last.
 */
using System.Text.Json.Nodes;
using Quarl.Data;
using Quarl.Host;
using Quarl.IO.Logging;
using Quarl.Parameters;
using Quarl.Scripting;
using Quarl.Utility;

namespace Brisel.Shell;

/// <summary>The log of a whole battery: one record for each stage, with its outcome.</summary>
public sealed class BatteryLog
{
    /// <summary>
    /// The log name is the same as in the LogRecord fields below, by which the codebook groups its
    /// sections. Change them together.
    /// </summary>
    private readonly JsonLogger logger =
        new JsonLogger.Builder(ApplicationData.Name, ApplicationData.Version).SetStandardMetadata("BatteryLog").Build();

    /// <summary>
    /// The functions that ignore their argument read global state when Of is called. EndTime and
    /// Duration share one Now, so they agree: a start at 1000 and a Now of 4500 give a Duration of
    /// 3500.
    /// </summary>
    private static readonly LogRecord<(string StageType, Moment StartTime, Moment Now)> Leading =
        new("BatteryLog", "Every record begins with these fields. Those of its `StageType` follow.")
        {
            { "StageType", "What kind of stage has ended.", stage => stage.StageType },
            {
                "Run",
                "How many stages participants had seen before, in this run of the battery. The stage's own log has the same number. It differs "
                    + "between participants when a stage was skipped: `StagePlace` doesn't.",
                _ => RunCounter.RunNumber
            },
            {
                "StagePlace", "The stage's place in the battery, from 1, as the editor lists it. `3.1` is the first stage of the battery that the third one runs.",
                _ => BatteryManager.CurrentPlace
            },
            { "StageName", "The stage's name, as it was typed in the editor.", _ => BatteryManager.CurrentName },
            { "StartTime", "ms since 1970", "When the stage began, or the part of it that the record tells of.", stage => stage.StartTime },
            { "EndTime", "ms since 1970", "When it ended.", stage => stage.Now },
            {
                "Duration", "ms", "From the one to the other, whatever time the stage has waited: see `Interruptions` above.",
                stage => stage.Now - stage.StartTime
            },
            {
                "EndSystemVolume", "The device's volume at the end, where 1 is full; 0 without sound.",
                _ => Engine.Current.Sound.HeardVolume, _ => Engine.Current.Sound.Present
            },
        };

    private static readonly LogRecord<string> Skipped = new("BatteryLog", "`Skipped`: a stage was left out.")
    {
        { "Reason", "Why.", reason => reason },
    };

    private static readonly LogRecord<string> Failed = new(
        "BatteryLog", "`Failed`: a stage couldn't be played, or stopped. The battery went on after it, unless `End` follows at once.")
    {
        { "Reason", "What was wrong, in the program's words.", reason => reason },
    };

    private static readonly LogRecord<(bool IsFinished, GlobalRuntimeContext Variables)> End = new(
        "BatteryLog", "`End`: always the last record. Where it is missing, the program broke off. `StageName` is the stage that was stopped, if one was.")
    {
        { "IsFinished", "`true` if the battery was played to its end, `false` if somebody stopped it.", end => end.IsFinished },
        {
            "ScriptContext",
            "The battery's variables and their values, such as the participant's group. `NotMeasured` names those whose number only stands where there is "
                + "none: it was left blank, or nothing was measured.",
            end => end.Variables.Serialize()
        },
    };

    /// <summary>
    /// Declared without fields, because the names of a stage's outputs are known only at run time:
    /// WriteSeen adds them. The declaration still gives the codebook its paragraph.
    /// </summary>
    private static readonly LogRecord<IPropertyGroup?> Seen = new(
        "BatteryLog",
        "`Stage`: participants have seen a stage that has no record of its own, such as a page of instructions, a break or a report, or they have left one "
            + "of which only parts have a record. Once it has results that can go to variables, they follow under their stored names, whether they went "
            + "to any or not: see [What can be set](settings.md).");

    /// <summary>Begins the file, so that it tells of the battery also where the device breaks down before the first record.</summary>
    public void Open() => LogManager.Write(logger.OpenFileIfNecessary);

    /// <summary>
    /// A skipped stage has no beginning, so the present moment stands in, and Duration comes out at
    /// about 0.
    /// </summary>
    public void WriteSkipped(string reason) => Write("Skipped", Epoch.Time, Skipped, reason);

    /// <summary>
    /// The start is the moment of writing here too: Duration doesn't tell how long the stage had
    /// run before it failed.
    /// </summary>
    public void WriteFailed(string reason) => Write("Failed", Epoch.Time, Failed, reason);

    /// <summary>
    /// The unmeasured names are those of variables, which lie inside ScriptContext and not beside
    /// it.
    /// </summary>
    public void WriteEnd(bool isFinished, Moment startTime, GlobalRuntimeContext variables) =>
        Write("End", startTime, End, (isFinished, variables), [.. variables.Unmeasured]);

    /// <param name="results">What has the stage's output fields, if there are any.</param>
    internal void WriteSeen(Moment startTime, IPropertyGroup? results)
    {
        // A null source does no harm, as Seen has no field function that would read it.
        var record = Seen.Of(results);
        (string Name, object? Value, bool IsMeasured)[] outputs = [.. results?.GetOutputs() ?? []];
        // JSON has no number for NaN, and the serializer refuses it by default, so it is written
        // as text. The constant pattern matches NaN, which == never does. A null value becomes a
        // JSON null, and of two outputs with one name the later stays.
        foreach (var (name, value, _) in outputs) record[name] = value is double.NaN ? $"{value}" : JsonValue.Create(value);
        // Takes only the names whose flag is false: of (Mean, 0, false) and (Count, 0, true), Mean
        // alone is marked, and the 0 of Count stands as a result.
        LogRecord.MarkUnmeasured(record, [.. outputs.Where(output => !output.IsMeasured).Select(output => output.Name)]);
        LogJsonObject("Stage", startTime, record);
    }

    /// <param name="stageType">What the record is called in the log.</param>
    /// <param name="startTime">When the stage began.</param>
    /// <param name="kind">Its fields follow the leading ones, or replace those whose names they have.</param>
    public void Write<T>(string stageType, Moment startTime, LogRecord<T> kind, T source) =>
        LogJsonObject(stageType, startTime, kind.Of(source));

    /// <summary>Writes a record inside which some numbers mean nothing.</summary>
    /// <param name="unmeasured">Their names.</param>
    internal void Write<T>(string stageType, Moment startTime, LogRecord<T> kind, T source, IReadOnlyCollection<string> unmeasured)
    {
        var record = kind.Of(source);
        // Marks the record before the leading fields are joined to it, so the names refer to what
        // this kind of record holds.
        LogRecord.MarkUnmeasured(record, unmeasured);
        LogJsonObject(stageType, startTime, record);
    }

    /// <summary>Writes a record that ends with fields of another kind.</summary>
    public void Write<T, TMore>(string stageType, Moment startTime, LogRecord<T> kind, T source, LogRecord<TMore> more, TMore moreSource) =>
        LogJsonObject(stageType, startTime, kind.Of(source, more, moreSource));

    /// <remarks>Some stages have no log of their own that could tell of interruptions, and of sounds that were made by computer.</remarks>
    internal void LogJsonObject(string stageType, Moment startTime, JsonObject record)
    {
        // The clock is read here, so EndTime is the moment of this call. Call it when the stage
        // ends, not after further work.
        var entry = Leading.Of((stageType, startTime, Epoch.Time));
        // The leading fields are there first, so that the record's own can follow or replace them.
        LogRecord.Append(entry, record);
        // Works on the joined entry and gets the start time, from which interruptions are counted.
        // Without a visit, nothing is marked.
        BatteryManager.Visit?.Mark(entry, startTime);
        // The entry gets this field only if there is something to tell; null and an empty
        // description both leave it out.
        if (LogManager.DescribeOwnMaterial() is { Count: > 0 } material) entry["Material"] = material;
        LogManager.Write(logger, entry);
        // Comes after the write, so the visit hears only of records that LogManager has been
        // given.
        BatteryManager.Visit?.NoteRecord();
    }

    public void CloseFile(bool upload) => logger.CloseFile(upload);
}
