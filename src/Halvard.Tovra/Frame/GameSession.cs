using System.Text.Json.Nodes;
using Brisel.Shell;
using Quarl.Host;
using Quarl.Utility;

namespace Halvard.Tovra;

/// <summary>
/// What one section writes down, a practice or the game itself: its trials, each at once, in a log of its own, and in the battery's
/// log how it ended. A study's database gets the same, where there is one.
/// </summary>
internal sealed class GameSession(
    GameTitle game, bool isPractice, JsonObject stageInfo, JsonObject scriptContext, FrameRate frameRate, SessionRecord? record)
{
    private readonly Moment startTime = Epoch.Time;
    private readonly Dictionary<string, GeneralBriselLog> logs = [];
    private GamePress press = GamePress.None;
    private GamePress needless = GamePress.None;
    private DateTime needlessDate;
    private int trials;

    /// <inheritdoc cref="SectionEnd.FingerUsed"/>
    public string? FingerUsed { get; set; }

    /// <summary>Whether the latest trial was spoiled, and what came of it, as its record has it.</summary>
    public string Spoiled { get; set; } = "";

    /// <summary>What evaluations call a practice, or the game itself.</summary>
    public static string KeyOf(bool isPractice) => isPractice ? "StartingWindow" : "Real";

    /// <summary>Notes the times of a press for the trial's record, from within its handler.</summary>
    public void NotePress() => press = GamePress.Now;

    /// <summary>Notes a press that comes on top.</summary>
    public void NoteFurtherPress() => (needless, needlessDate) = (GamePress.Now, Time.UtcNow.UtcDateTime);

    /// <summary>Writes what belongs to a trial, into the log that the kind of record names.</summary>
    /// <param name="list">See <see cref="SessionRecord.AddTrial"/>.</param>
    /// <inheritdoc cref="GeneralBriselLog.Write{T}"/>
    public void Write<T>(LogRecord<T> kind, T source, string list = "")
    {
        Write(kind, source, list, press, Spoiled);
        (press, Spoiled) = (GamePress.None, "");
    }

    /// <summary>Writes what is done without a press. The latest one belongs to the next record.</summary>
    /// <inheritdoc cref="Write{T}(LogRecord{T}, T, string)"/>
    public void WriteWithoutPress<T>(LogRecord<T> kind, T source, string list, Moment start) =>
        Write(kind, source, list, GamePress.None, spoiled: "", start);

    /// <param name="score">The points that the player saw.</param>
    public void Finish(bool isComplete, bool isPracticePassed, int score)
    {
        var end = new SectionEnd(game, isPractice, stageInfo, isComplete, isPracticePassed, score, FingerUsed);
        LogManager.GetBatteryLog().Write(game.LogName, startTime, end.Record, end);
        Complete(isComplete ? game.CompleteStatus : null, isPracticePassed);
    }

    /// <summary>For a section that somebody has left. One that is finished stays so.</summary>
    public void BreakOff() => Complete(status: null, isPracticePassed: false);

    private void Write<T>(LogRecord<T> kind, T source, string list, GamePress press, string spoiled, Moment? start = null)
    {
        if (!logs.TryGetValue(kind.Log, out var log))
        {
            logs[kind.Log] = log = LogManager.CreateGeneralLog(kind.Log, stageInfo, scriptContext, new() { ["IsPractice"] = isPractice });
        }
        var trial = new SessionTrial((int)(Epoch.Time - startTime), press, needless, needlessDate, trials++, spoiled, frameRate);
        var written = log.Write(kind, source, SessionTrial.Record, trial, start);
        record?.AddTrial(written, list);
    }

    private void Complete(string? status, bool isPracticePassed)
    {
        record?.Finish(status, isPracticePassed, FingerUsed, frameRate);
        record = null;
    }
}
