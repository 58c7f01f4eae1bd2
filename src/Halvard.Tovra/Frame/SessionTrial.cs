/*
 * Describes the fields that end the log records of all three games. A `SessionTrial` holds the
 * values of one trial, and `Record` turns them into fields: each entry pairs a name and an
 * explanation, often with a unit, with a function that reads the value. The entries for press
 * times and for the delay between them also carry a condition, which compares the press with
 * `GamePress.None` and so tells a missing press from a real time.
 */
using Brisel.Shell;

namespace Halvard.Tovra;

/// <summary>What the record of a trial tells in all games, after the fields of its own game.</summary>
/// <param name="Time">In milliseconds, since the section began.</param>
/// <param name="Spoiled">Empty for a trial that was played fairly.</param>
internal sealed record SessionTrial(
    int Time, GamePress Press, GamePress Needless, DateTime NeedlessDate, int Number, string Spoiled, FrameRate FrameRate)
{
    /// <summary>
    /// Each inner pair of braces is a call of `Add`, made once when the type is initialised. The
    /// condition of a time must test the same press that its reader uses: `Press` for the first
    /// three, `Needless` for `interTrialResponseTime`. `interTrialResponseDateTime` has no
    /// condition, so `NeedlessDate` is written even when `Needless` is `None`. Its format drops
    /// zeros at the end of the fraction: half a second past 12:00:05 ends in `12:00:05.5`, a full
    /// second has no point.
    /// </summary>
    public static readonly LogRecord<SessionTrial> Record = new("Logs of the Halvard games", """
        The three games, `TovraRizUruReze`, `TovraUfo` and `TovraRaradovoDedaz`, write a log for each practice and one for the game itself; its header `IsPractice` tells them apart. All their records go on with these fields:
        """)
    {
        { "time", "ms", "From the beginning of the section until the record was written.", trial => trial.Time },
        {
            "Lumet", "s", "When the program came to the press of which `NativeTouch` tells, since it was started; -1 without one.",
            trial => trial.Press.Handled, trial => trial.Press != GamePress.None
        },
        {
            "NativeTouch", "s",
            "When the system received the first press since the trial before; in `TovraUfo` and `TovraRaradovoDedaz` the second, if there were two. The "
                + "answer may be a later one: `responseTime` always tells of the answer.",
            trial => trial.Press.Received, trial => trial.Press != GamePress.None
        },
        { "DifferenceLumet-NT", "s", "From the one to the other.", trial => trial.Press.Delay, trial => trial.Press != GamePress.None },
        {
            "interTrialResponseTime", "s",
            "The same as `Lumet` for the latest press after that one, which may be the answer; in `TovraUfo` and `TovraRaradovoDedaz` for the latest third "
                + "press. It stands until there is another; -1 if there was none yet.",
            trial => trial.Needless.Handled, trial => trial.Needless != GamePress.None
        },
        { "interTrialResponseDateTime", "Its date and time in UTC.", trial => $"{trial.NeedlessDate:yyyy-MM-ddTHH:mm:ss.FFFFFFFK}" },
        { "TrialNumber", "From 0.", trial => trial.Number },
        {
            "Spoiled", "\"Repeated\" if the trial was spoiled, as by an answer that came too early, and comes again at the end; \"Kept\" if it doesn't: "
                + "practice never does, and other trials only twice. Empty for all others.", trial => trial.Spoiled
        },
        { "FPSMean", "1/s", "How many pictures the device drew during the trial.", trial => trial.FrameRate.Mean },
        { "FPSVariance", "1/s²", "Their variance.", trial => trial.FrameRate.Variance },
    };
}
