/*
 * Turns the answers of the Corsi task into log records. A `CorsiAnswer` holds what was shown and
 * tapped and judges itself when it is made; `CorsiCounts` collects the answers of one section and
 * works out its totals from them. `CorsiLog` lists the columns once for trials, actions and
 * summaries, and builds a simple and a complex record from each list. The panel writes an answer
 * first and adds it to the counts afterwards; the summary reads the counts when it is made.
 */
using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Tasks.Cognitive;

namespace Brisel.Tasks.Sections;

/// <summary>An answer of the Corsi task in sections, and what it answers.</summary>
/// <param name="Number">Counts the section's sequences from 0.</param>
/// <param name="PresentationTime">When the sequence began, in ms since 1970.</param>
/// <param name="ResponseStartTime">When the aliens could be tapped.</param>
internal sealed record CorsiAnswer(
    int Number, IReadOnlyList<int> Target, double PresentationTime, double ResponseStartTime, IReadOnlyList<int> Taps, int ClearCount,
    IReadOnlyList<TapAction> Actions)
{
    /// <summary>
    /// The action that closed the answer, by sending it or by running out of time. `Actions` must
    /// therefore never be empty and must have that action last; the panel appends `screen.End` for
    /// this. An empty list throws here.
    /// </summary>
    public TapAction End => Actions[^1];

    /// <summary>
    /// Worked out once, when the record is constructed. A copy made by `with` takes over this
    /// value, so changing `Target` or `Taps` that way would leave the old judgement in place.
    /// </summary>
    public Correctness Correctness { get; } = CorrectnessChecker.Check(Target, Taps, stopsAtStranger: true);

    /// <summary>What comes too late is wrong.</summary>
    public bool IsCorrect => Correctness.IsPerfect && !End.IsTimeOut;
}

/// <summary>Counts the answers of a section.</summary>
internal sealed class CorsiCounts(DistressSignals signals, JsonObject variables)
{
    /// <summary>
    /// In the order in which they were given. The totals below are computed from this list at each
    /// reading, so they can't drift apart from it.
    /// </summary>
    private readonly List<CorsiAnswer> answers = [];

    public DistressSignals Signals => signals;

    public JsonObject Variables => variables;

    /// <summary>
    /// Also numbers the sequences: the panel reads it before it adds the answer, so the first
    /// sequence gets 0 and the second 1.
    /// </summary>
    public int Trials => answers.Count;

    public int Hits => answers.Count(answer => answer.IsCorrect);

    /// <summary>
    /// Goes by the time alone: an answer with some taps that was never sent counts here too.
    /// </summary>
    public int NoResponses => answers.Count(answer => answer.End.IsTimeOut);

    /// <summary>The longest sequence that was tapped perfectly, or 0.</summary>
    public int Longest => answers.Where(answer => answer.IsCorrect).Select(answer => answer.Target.Count).DefaultIfEmpty().Max();

    /// <summary>
    /// Takes in all answers, also those that ran out of time, so it can grow while `Hits` doesn't.
    /// </summary>
    public int InPlace => answers.Sum(answer => answer.Correctness.InPlace);

    public int OutOfPlace => answers.Sum(answer => answer.Correctness.OutOfPlace);

    public void Add(CorsiAnswer answer) => answers.Add(answer);
}

/// <summary>What the Corsi task writes down of each section.</summary>
internal static class CorsiLog
{
    /// <summary>
    /// An entry gives the column's name, sometimes a unit, its description and the function for its
    /// value. Where a last function follows, it is false for just those answers whose value is only
    /// a filler, such as the -1 of `ResponseStartTime`. Keep the two conditions of such an entry in
    /// step.
    /// </summary>
    private static readonly LogRecord<CorsiAnswer> EachTrial = new()
    {
        { "Event", "\"Trial\".", _ => "Trial" },
        { "Stage", "\"ForwardSequence\".", _ => "ForwardSequence" },
        { "Trial", "Number of the sequence within its section, from 0.", answer => answer.Number },
        { "TargetSequence", "The holes in the order in which aliens appeared: 1 to 9, and A to C.", answer => CorsiSequences.Name(answer.Target) },
        { "ResponseSequence", "The holes in the order of the taps, without what was cleared.", answer => CorsiSequences.Name(answer.Taps) },
        { "PerfectAnswer", "Whether they are the same, and the answer came in time.", answer => answer.IsCorrect },
        { "ClearCount", "How often the participant began anew.", answer => answer.ClearCount },
        { "PresentationTime", "ms since 1970", "When the sequence began.", answer => answer.PresentationTime },
        {
            "ResponseStartTime", "ms since 1970", "When the aliens could be tapped; -1 if the answer wasn't sent in time.",
            answer => answer.End.IsTimeOut ? -1 : answer.ResponseStartTime, answer => !answer.End.IsTimeOut
        },
        { "ResponseSubmitTrue", "Whether the answer was sent in time.", answer => !answer.End.IsTimeOut },
        { "ResponseSubmitTime", "ms since 1970", "When the answer was sent, or its time was up.", answer => answer.End.Time },
    };

    /// <summary>
    /// An action doesn't know its sequence, so each comes paired with its answer, which supplies
    /// the number. The action that ends the answer gets a row as well, since it is part of
    /// `Actions`.
    /// </summary>
    private static readonly LogRecord<(CorsiAnswer Answer, TapAction Action)> EachAction = new()
    {
        // The complex task says so too. Evaluations of stored data rely on it.
        { "Task", "\"SimpleCorsi\", in both tasks.", _ => "SimpleCorsi" },
        { "Trial", "Number of the sequence within its section, from 0.", done => done.Answer.Number },
        { "Action", "1: an alien was tapped; 0: everything was cleared; 9: the answer was sent, or its time was up.", done => done.Action.Action },
        { "ButtonPressed", "Which hole, from 0; -1 for the other actions.", done => done.Action.Place, done => done.Action.Place >= 0 },
        { "TimeOut", "Whether time was up.", done => done.Action.IsTimeOut },
        { "DwellTime", "ms", "How long the finger was down; -1 when time was up.", done => done.Action.Dwell, done => !done.Action.IsTimeOut },
        { "ResponseTime", "ms since 1970", "When it was done.", done => done.Action.Time },
    };

    /// <summary>
    /// Hits, misses and missing responses add up to `TotalTrials`, because an answer that ran out
    /// of time is never correct. With 10 sequences, 6 hits and 1 time-out, the misses are 10 - 6 -
    /// 1 = 3. The variables are cloned because a JSON node can have only one parent.
    /// </summary>
    private static readonly LogRecord<CorsiCounts> EachSummary = new()
    {
        { "Parameters", "The battery's variables.", counts => counts.Variables.DeepClone() },
        { "TotalTrials", "How many sequences the section had.", counts => counts.Trials },
        // What looks out of the holes is an alien, but stored data call it so.
        { "StimulusType", "\"SmallGopher\".", _ => "SmallGopher" },
        {
            "LongestForwardSequenceLength", "The longest sequence that was tapped perfectly; 0 without any.",
            counts => counts.Longest, counts => counts.Longest > 0
        },
        { "LongestReverseSequenceLength", "-1: there are none in reverse.", _ => -1, _ => false },
        { "TotalHits", "Perfect answers.", counts => counts.Hits },
        { "TotalMisses", "Other answers that were sent in time.", counts => counts.Trials - counts.Hits - counts.NoResponses },
        { "TotalNoResponse", "Answers that weren't.", counts => counts.NoResponses },
        // Whatever its name says: evaluations of stored data rely on it.
        { "ImperfectTrials", "Perfect answers, as in `TotalHits`.", counts => counts.Hits },
        { "CorrectResponsesCorrectSpot", "How many holes were tapped at their turn.", counts => counts.InPlace },
        {
            "CorrectResponsesWrongSpot",
            "How many others belonged to the sequence too. The count of an answer ends with the first, from its end, that didn't.",
            counts => counts.OutOfPlace
        },
    };

    public static readonly LogRecord<CorsiAnswer> SimpleTrial = new("RUDirSimpleCorsiTrial", "After each sequence:") { EachTrial };

    /// <summary>
    /// Has the same columns as `SimpleTrial`; only the record's name tells the tasks apart.
    /// </summary>
    public static readonly LogRecord<CorsiAnswer> ComplexTrial = new("RUDirComplexCorsiTrial", "After each sequence:") { EachTrial };

    public static readonly LogRecord<(CorsiAnswer Answer, TapAction Action)> SimpleAction =
        new("RUDirSimpleCorsiAction", "For each thing that was done in an answer:") { EachAction };

    public static readonly LogRecord<(CorsiAnswer Answer, TapAction Action)> ComplexAction =
        new("RUDirComplexCorsiAction", "For each thing that was done in an answer:") { EachAction };

    public static readonly LogRecord<CorsiCounts> SimpleSummary =
        new("BatteryLog", "`Corsi`: a section of the Corsi task in sections has ended, also one of practice.")
        {
            EachSummary,
            { "CorsiTask", "\"SimpleCorsi\".", _ => "SimpleCorsi" },
        };

    /// <summary>
    /// The distractor counts come from the `DistressSignals` that the panel keeps for all its
    /// sections, not from this section's answers. To get those of one section, subtract the summary
    /// before it: 2 hits after practice and 7 after the assessment make 5 in the assessment.
    /// </summary>
    public static readonly LogRecord<CorsiCounts> ComplexSummary = new("BatteryLog", "`Corsi`, with questions after each alien:")
    {
        EachSummary,
        { "DistractorHits", "Right answers to these questions since the task began, also in practice.", counts => counts.Signals.Hits },
        { "DistractorMisses", "Wrong answers, counted in the same way.", counts => counts.Signals.Misses },
        { "DistractorNoResponse", "Questions without an answer, counted in the same way.", counts => counts.Signals.NoResponses },
        { "CorsiTask", "\"ComplexCorsi\".", _ => "ComplexCorsi" },
    };
}
