/*
 * Holds the outcome of one rule-switching trial and the table of columns that turns it into a log
 * entry; RizUruRezeGame writes one after each trial, before its feedback.
 */
using Brisel.Shell;

namespace Halvard.Tovra.RizUruReze;

/// <summary>What is written down about one trial. Times are in milliseconds.</summary>
/// <param name="Window">How long the answer might take.</param>
/// <param name="Taps">The presses since the trial before.</param>
/// <param name="Pause">The time until the next trial.</param>
internal sealed record PlayedRuleTrial(RuleTrial Trial, int Window, Side? Response, int? ResponseTime, int Taps, int Pause)
{
    /// <summary>
    /// The indices for answer, shape and color are the numeric values of their enums, so reordering
    /// Side, Glyph or GlyphColor would change what logged numbers mean; the rule is written by its
    /// name, so renaming a member would show there. Without an answer the time reads 0 and the
    /// index -1, and a second function on those columns marks the value as absent.
    /// </summary>
    public static readonly LogRecord<PlayedRuleTrial> Record = new("TovraRizUruReze", "After each trial:")
    {
        { "responseWindow", "ms", "How long the answer might take.", played => (float)played.Window },
        {
            "responseTime", "ms", "How long it took; 0 without one.",
            played => (float)(played.ResponseTime ?? 0), played => played.ResponseTime is not null
        },
        { "isASwitch", "Whether the rule was another than in the trial before.", played => played.Trial.IsSwitch },
        { "isCongruent", "Whether the right answer was that of the trial before.", played => played.Trial.IsCongruent },
        {
            "answerIndex",
            "0 for the left button, 1 for the right one, -1 without an answer. The left one is right for the sun and for orange, the right one for the moon "
            + "and for purple.",
            played => (int?)played.Response ?? -1, played => played.Response is not null
        },
        { "correctAnswerType", "The rule: \"Shape\" or \"Color\".", played => $"{played.Trial.Rule}" },
        { "displayedShapeIndex", "0 for the sun, 1 for the moon.", played => (int)played.Trial.Glyph },
        { "displayedColorIndex", "0 for orange, 1 for purple.", played => (int)played.Trial.Color },
        { "tapCount", "How often the buttons were pressed since the trial before.", played => played.Taps },
        { "interTimeInterval", "ms", "The pause before the next trial.", played => played.Pause },
    };
}
