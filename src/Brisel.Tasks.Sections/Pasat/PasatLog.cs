/*
 * Defines what the serial addition logs: a section's first number, each later number with its sum
 * and answer, and the totals at the end. Each record lists its fields with a function that reads
 * the value from the data handed to it. RUDirPasatPanel builds a PasatSum after each question,
 * writes it with Trial and counts it into a PasatCounts, from which Summary is made.
 */
using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Tasks.Cognitive;
using Quarl.Mathematics;

namespace Brisel.Tasks.Sections;

/// <summary>A sum of the serial addition in sections, and its answer.</summary>
/// <param name="Number">Counts the numbers of a section from 0. The first has no sum.</param>
internal readonly record struct PasatSum(int Number, int First, int Second, string Options, Reaction<int> Reaction)
{
    public int Sum => First + Second;

    /// <summary>
    /// A null response equals no number, so a time-out counts as not correct.
    /// </summary>
    public bool IsCorrect => Reaction.Response == Sum;

    public bool IsTimeOut => Reaction.Response is null;
}

/// <summary>
/// One object serves a whole section: the panel goes on counting into Sums, and the summary reads
/// the totals as they stand when it is written.
/// </summary>
internal sealed record PasatCounts(JsonObject Variables)
{
    public TrialStats Sums { get; } = new();
}

/// <summary>What the serial addition writes down of each section.</summary>
internal static class PasatLog
{
    /// <param name="PresentationTime">In ms since 1970.</param>
    public readonly record struct FirstNumber(int Number, double PresentationTime);

    /// <summary>
    /// Shares its log name and four field names with Trial. Its fixed 0 fits the numbering there,
    /// where sums start at 1.
    /// </summary>
    public static readonly LogRecord<FirstNumber> First = new("RUDirPasat", "After a section's first number, which has no answer:")
    {
        { "Event", "\"Trial\".", _ => "Trial" },
        { "TrialNumber", "0.", _ => 0 },
        { "CurrentCue", "The number.", first => first.Number },
        { "PresentationTime", "ms since 1970", "When the display showed it.", first => first.PresentationTime },
    };

    /// <summary>
    /// CorrectlyAnswered is false both for a wrong sum and for none, and TimedOut tells them apart.
    /// After 4 and 5, pressing 8 gives CorrectSum 9, Response 8 and TimedOut false; no answer gives
    /// Response -1 and TimedOut true.
    /// </summary>
    public static readonly LogRecord<PasatSum> Trial = new("RUDirPasat", "After each other number:")
    {
        { "Event", "\"Trial\".", _ => "Trial" },
        { "TrialNumber", "Number within its section, from 0.", sum => sum.Number },
        { "CurrentCue", "The number that came last.", sum => sum.Second },
        { "PreviousNumber", "The one before it, which was hidden.", sum => sum.First },
        { "CorrectSum", "Both together.", sum => sum.Sum },
        { "SetOfAnswerOptions", "What the buttons said.", sum => sum.Options },
        { "PresentationTime", "ms since 1970", "When the number was there, and the buttons open.", sum => sum.Reaction.PresentationTime },
        { "ResponseTime", "ms since 1970", "When the answer was pressed; without one, when its time was up.", sum => sum.Reaction.ResponseTime },
        { "ReactionTime", "ms", "From the one to the other.", sum => sum.Reaction.ReactionTime, sum => !sum.IsTimeOut },
        { "CorrectlyAnswered", "Whether the right sum was pressed.", sum => sum.IsCorrect },
        { "Response", "What was pressed; -1 without an answer.", sum => sum.Reaction.Response ?? -1, sum => !sum.IsTimeOut },
        { "TimedOut", "Whether there was no answer in time.", sum => sum.IsTimeOut },
    };

    /// <summary>
    /// The variables are cloned because a JSON node can have only one parent: the battery's own
    /// object can't be put into a second tree.
    /// </summary>
    public static readonly LogRecord<PasatCounts> Summary =
        new("BatteryLog", "`Pasat`: a section of the serial addition in sections has ended, also one of practice.")
        {
            { "Parameters", "The battery's variables.", counts => counts.Variables.DeepClone() },
            { "FrontEndName", "\"Number Chain\".", _ => "Number Chain" },
            { "CueType", "\"Single\".", _ => $"{PasatPlusPanel.CueType.Single}" },
            { "ResponseType", "\"MultipleChoice\".", _ => $"{PasatPlusPanel.ResponseType.MultipleChoice}" },
            { "TotalTrials", "How many sums there were.", counts => counts.Sums.Trials },
            { "TotalHits", "How many were right.", counts => counts.Sums.Hits },
            { "TotalMisses", "How many were wrong.", counts => counts.Sums.Misses },
            { "TotalNoResponse", "How many weren't answered.", counts => counts.Sums.NoResponses },
        };
}
