/*
 * Turns the end of a section into columns for the battery's log. GameSession.Finish creates one
 * and writes it with the Record that it chooses by FingerUsed. Both kinds of record are put
 * together from Results and Part; they differ in their description and in fingerUsed, which stands
 * between the two.
 */
using System.Text.Json.Nodes;
using Brisel.Shell;

namespace Halvard.Tovra;

/// <summary>How a section ended, for the battery's log.</summary>
/// <param name="Parameters">The stage's settings.</param>
/// <param name="FingerUsed">"index" or "thumb", if somebody was asked.</param>
internal sealed record SectionEnd(
    GameTitle Game, bool IsPractice, JsonObject Parameters, bool IsComplete, bool IsPracticePassed, int Score, string? FingerUsed)
{
    /// <summary>
    /// A JsonNode can have only one parent, so the settings go in as a clone: the session hands the
    /// same object to its other logs.
    /// </summary>
    private static readonly LogRecord<SectionEnd> Results = new()
    {
        { "Parameters", "The stage's settings.", end => end.Parameters.DeepClone() },
        { "gameType", "The game's name in evaluations.", end => end.Game.TypeName },
        { "Key", "\"StartingWindow\" for a practice, \"Real\" for the game.", end => GameSession.KeyOf(end.IsPractice) },
        {
            "FinishStatus", "\"Successful\" or, in the other two games, \"Complete\"; \"Incomplete\" when the practice was broken off.",
            end => end.IsComplete ? end.Game.CompleteStatus : "Incomplete"
        },
        { "is_partial", "Whether it was a practice.", end => end.IsPractice },
        { "PracticeApproved", "Whether the latest practice was passed.", end => end.IsPracticePassed },
        {
            "Score", "The points that the player saw. Right answers in a row bring more and more of them, so a single slip can halve them. To compare "
                + "people or days, take the answers and times in the game's own log.", end => end.Score
        },
    };

    /// <summary>
    /// Static fields are set in the order of the text, so this and Results have to stay above the
    /// two records that include them, which would otherwise get null.
    /// </summary>
    private static readonly LogRecord<SectionEnd> Part = new()
    {
        { "IsPractice", "The same as `is_partial`.", end => end.IsPractice },
    };

    private static readonly LogRecord<SectionEnd> WithoutFinger = new(
        "BatteryLog", "`TovraRizUruReze`, `TovraUfo` and `TovraRaradovoDedaz`: a practice or the game itself has ended.")
    {
        Results, Part,
    };

    private static readonly LogRecord<SectionEnd> WithFinger = new(
        "BatteryLog", "The same three games: somebody over twelve has played the game itself with a finger, from the map.")
    {
        Results,
        { "fingerUsed", "What they say about it: \"index\" or \"thumb\".", end => end.FingerUsed },
        Part,
    };

    /// <summary>
    /// Without an answer the column is left out, not written empty.
    /// </summary>
    public LogRecord<SectionEnd> Record => FingerUsed is null ? WithoutFinger : WithFinger;
}
