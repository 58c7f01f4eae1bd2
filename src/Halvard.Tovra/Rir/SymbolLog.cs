/*
 * Holds the result of one trial together with the table of columns that turns it into a log entry;
 * RirGame fills one in after each symbol.
 */
using Brisel.Shell;

namespace Halvard.Tovra.Rir;

/// <summary>What is written down about one trial. Times are in milliseconds.</summary>
/// <param name="ResponseTime">Null if nothing was pressed.</param>
internal sealed record PlayedSymbol(bool IsTarget, int Window, int? ResponseTime, int NeedlessTaps, int Pause)
{
    /// <summary>
    /// Each column reads its value from the record by a function. The response time has a second
    /// one that tells whether there is a value, so the 0 written without a press can be told from a
    /// measured time.
    /// </summary>
    public static readonly LogRecord<PlayedSymbol> Record = new("TovraUfo", "After each trial:")
    {
        {
            "responseTime", "ms", "From the symbol to the press; 0 without one.",
            played => played.ResponseTime ?? 0, played => played.ResponseTime is not null
        },
        { "responseWindow", "ms", "How long a press was waited for.", played => played.Window },
        { "isTarget", "Whether it was the symbol to press for.", played => played.IsTarget },
        { "buttonPressed", "Whether the button was pressed.", played => played.ResponseTime is not null },
        { "tapCount", "How often there was a third press since the trial before, counted since the stage began.", played => played.NeedlessTaps },
        { "interTimeInterval", "ms", "The pause before the next trial.", played => played.Pause },
    };
}
