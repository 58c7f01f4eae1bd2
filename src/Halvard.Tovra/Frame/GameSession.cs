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
    private static readonly LogRecord<GameSession> Trial = new("Logs of the Halvard games", """
        The three games, `TovraRizUruReze`, `TovraUfo` and `TovraRaradovoDedaz`, write a log for each practice and one for the game itself; its header `IsPractice` tells them apart. All their records go on with these fields:
        """)
    {
        { "time", "ms", "From the beginning of the section until the record was written.", session => (int)(Epoch.Time - session.startTime) },
        {
            "Lumet", "s", "When the program came to the press of which `NativeTouch` tells, since it was started; -1 without one.",
            session => session.press.Handled, session => session.press != Press.None
        },
        {
            "NativeTouch", "s",
            "When the system received the first press since the trial before; in `TovraUfo` and `TovraRaradovoDedaz` the second, if there were two. The "
                + "answer may be a later one: `responseTime` always tells of the answer.",
            session => session.press.Received, session => session.press != Press.None
        },
        { "DifferenceLumet-NT", "s", "From the one to the other.", session => session.press.Delay, session => session.press != Press.None },
        {
            "interTrialResponseTime", "s",
            "The same as `Lumet` for the latest press after that one, which may be the answer; in `TovraUfo` and `TovraRaradovoDedaz` for the latest third "
                + "press. It stands until there is another; -1 if there was none yet.",
            session => session.needless.Handled, session => session.needless != Press.None
        },
        { "interTrialResponseDateTime", "Its date and time in UTC.", session => $"{session.needlessDate:yyyy-MM-ddTHH:mm:ss.FFFFFFFK}" },
        { "TrialNumber", "From 0.", session => session.trials },
        {
            "Spoiled", "\"Repeated\" if the trial was spoiled, as by an answer that came too early, and comes again at the end; \"Kept\" if it doesn't: "
                + "practice never does, and other trials only twice. Empty for all others.", session => session.Spoiled
        },
        { "FPSMean", "1/s", "How many pictures the device drew during the trial.", session => session.frameRate.Mean },
        { "FPSVariance", "1/s²", "Their variance.", session => session.frameRate.Variance },
    };

    private static readonly LogRecord<GameSession> Results = new()
    {
        { "Parameters", "The stage's settings.", session => session.stageInfo.DeepClone() },
        { "gameType", "The game's name in evaluations.", session => session.game.TypeName },
        { "Key", "\"StartingWindow\" for a practice, \"Real\" for the game.", session => KeyOf(session.isPractice) },
        {
            "FinishStatus", "\"Successful\" or, in the other two games, \"Complete\"; \"Incomplete\" when the practice was broken off.",
            session => session.isComplete ? session.game.CompleteStatus : "Incomplete"
        },
        { "is_partial", "Whether it was a practice.", session => session.isPractice },
        { "PracticeApproved", "Whether the latest practice was passed.", session => session.isPracticePassed },
        {
            "Score", "The points that the player saw. Right answers in a row bring more and more of them, so a single slip can halve them. To compare "
                + "people or days, take the answers and times in the game's own log.", session => session.score
        },
    };

    private static readonly LogRecord<GameSession> Part = new()
    {
        { "IsPractice", "The same as `is_partial`.", session => session.isPractice },
    };

    private static readonly LogRecord<GameSession> End = new(
        "BatteryLog", "`TovraRizUruReze`, `TovraUfo` and `TovraRaradovoDedaz`: a practice or the game itself has ended.")
    {
        Results, Part,
    };

    private static readonly LogRecord<GameSession> EndWithFinger = new(
        "BatteryLog", "The same three games: somebody over twelve has played the game itself with a finger, from the map.")
    {
        Results,
        { "fingerUsed", "What they say about it: \"index\" or \"thumb\".", session => session.FingerUsed },
        Part,
    };

    private readonly Moment startTime = Epoch.Time;
    private readonly GameTitle game = game;
    private readonly bool isPractice = isPractice;
    private readonly JsonObject stageInfo = stageInfo;
    private readonly FrameRate frameRate = frameRate;
    private readonly Dictionary<string, GeneralBriselLog> logs = [];
    private SessionRecord? record = record;
    private Press press = Press.None;
    private Press needless = Press.None;
    private DateTime needlessDate;
    private int trials;
    private bool isComplete;
    private bool isPracticePassed;
    private int score;

    /// <summary>"index" or "thumb", if somebody was asked.</summary>
    public string? FingerUsed { get; set; }

    /// <summary>Whether the latest trial was spoiled, and what came of it, as its record has it.</summary>
    public string Spoiled { get; set; } = "";

    /// <summary>What evaluations call a practice, or the game itself.</summary>
    public static string KeyOf(bool isPractice) => isPractice ? "StartingWindow" : "Real";

    /// <summary>Notes the times of a press for the trial's record, from within its handler.</summary>
    public void NotePress() => press = Press.Now;

    /// <summary>Notes a press that comes on top.</summary>
    public void NoteFurtherPress() => (needless, needlessDate) = (Press.Now, Time.UtcNow.UtcDateTime);

    /// <summary>Writes into the log that the kind of record names.</summary>
    /// <param name="list">See <see cref="SessionRecord.AddTrial"/>.</param>
    /// <param name="hasPress">False for what is done without one. The latest press then belongs to the next record.</param>
    /// <inheritdoc cref="GeneralBriselLog.Write{T}"/>
    public void Write<T>(LogRecord<T> kind, T source, string list = "", bool hasPress = true, Moment? start = null)
    {
        var latest = (press, Spoiled);
        if (!hasPress) (press, Spoiled) = (Press.None, "");
        if (!logs.TryGetValue(kind.Log, out var log))
        {
            logs[kind.Log] = log = LogManager.CreateGeneralLog(kind.Log, stageInfo, scriptContext, new() { ["IsPractice"] = isPractice });
        }
        var written = log.Write(kind, source, Trial, this, start);
        record?.AddTrial(written, list);
        (press, Spoiled) = hasPress ? (Press.None, "") : latest;
        trials++;
    }

    public void Finish(bool isComplete, bool isPracticePassed, int score)
    {
        (this.isComplete, this.isPracticePassed, this.score) = (isComplete, isPracticePassed, score);
        LogManager.GetBatteryLog().Write(game.LogName, startTime, FingerUsed is null ? End : EndWithFinger, this);
        Complete(isComplete ? game.CompleteStatus : null);
    }

    /// <summary>For a section that somebody has left. One that is finished stays so.</summary>
    public void BreakOff() => Complete(status: null);

    private void Complete(string? status)
    {
        record?.Finish(status, isPracticePassed, FingerUsed, frameRate);
        record = null;
    }

    /// <summary>Seconds since the start of the program, to the millisecond.</summary>
    public readonly record struct Press(double Received, double Handled)
    {
        public static readonly Press None = new(-1, -1);

        /// <summary>While a press is handled, the clock stands at its time. The machine's own goes on.</summary>
        public static Press Now => new(Math.Round(Time.Real, 3), Math.Round(Time.Clock.Running, 3));

        public double Delay => this == None ? -1 : Math.Round(Handled - Received, 3);
    }
}
