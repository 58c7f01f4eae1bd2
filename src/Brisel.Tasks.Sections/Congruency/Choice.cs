using Brisel.Shell;
using Brisel.Tasks.Cognitive;

namespace Brisel.Tasks.Sections;

/// <summary>A trial with two answers, and what became of it.</summary>
/// <param name="Number">Counts the section's trials from 0.</param>
/// <param name="Before">The trial before it, if it isn't the section's first.</param>
public readonly record struct Choice<TTrial>(int Number, TTrial Trial, TTrial? Before, Reaction<Direction> Reaction, bool IsCorrect)
    where TTrial : struct
{
    /// <summary>How the record of each trial begins.</summary>
    internal static LogRecord<Choice<TTrial>> Beginning { get; } = new()
    {
        { "Event", "\"Trial\".", _ => "Trial" },
        { "TrialNumber", "Number of the trial within its section, from 0.", choice => choice.Number },
    };

    internal static LogRecord<Choice<TTrial>> Times { get; } = new()
    {
        { "PresentationTime", "ms since 1970", "When the display showed what is asked about.", choice => choice.Reaction.PresentationTime },
        {
            "ResponseTime", "ms since 1970",
            "When the answer was pressed, or \"Submit\" where there is that button; without an answer, when its time was up.",
            choice => choice.Reaction.ResponseTime
        },
        {
            "ReactionTime", "ms", "From the one to the other; -1 without an answer.",
            choice => choice.IsAnswered ? choice.Reaction.ReactionTime : -1, choice => choice.IsAnswered
        },
    };

    public bool IsAnswered => Reaction.Response is not null;

    /// <summary>The side that was pressed, as logs name it.</summary>
    internal string Response => Reaction.Response is { } response ? $"{response}" : NoResponse;

    /// <summary>What logs have in place of an answer that wasn't given.</summary>
    internal const string NoResponse = "MAX";
}
