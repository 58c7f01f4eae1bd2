/*
 * Writes each answer of Corsi blocks to two logs, one row for the answer and one for every action
 * that led to it. The static records describe the columns, and Write picks the one for answers by
 * the task, while all tasks share the one for actions. Both logs are opened when the object is
 * constructed, under names made from the stage's task. The rows of the two logs belong together by
 * task and trial number.
 */
using Brisel.Shell;
using Quarl.Scripting;

namespace Brisel.Tasks.Cognitive;

/// <summary>An answer in Corsi blocks, and what it answers.</summary>
/// <param name="Number">Counts the answers of a stage from 0.</param>
/// <param name="Sequence">What was shown, in its order.</param>
/// <param name="Animals">Which animal was in each of these places, by its first letter.</param>
/// <param name="PresentationTime">When the pause before its last place began, in ms since 1970.</param>
/// <param name="ResponseStartTime">When the places could be tapped.</param>
/// <param name="Sorted">Whether the animals in between got their food; null for those that got nothing.</param>
internal sealed record CorsiBlocksAnswer(
    CorsiTask Task, CorsiStage Stage, int Number, IReadOnlyList<int> Sequence, string Animals, double PresentationTime,
    double ResponseStartTime, IReadOnlyList<int> Taps, int ClearCount, IReadOnlyList<TapAction> Actions, Correctness Correctness,
    IReadOnlyList<bool?> Sorted);

/// <summary>What Corsi blocks writes down: each answer that counts, and in another log all that led to it.</summary>
internal sealed class CorsiBlocksLog(CorsiBlocksStageInfo stageInfo, GlobalRuntimeContext scriptContext)
{
    /// <summary>
    /// The columns common to all tasks; the three records below include them, so a change here
    /// reaches every trial log. It has to stay above them, since static fields are initialized in
    /// textual order and they would otherwise take in null. The submit time is that of the last
    /// action, so an answer needs at least one action, and the one that ended it must come last.
    /// </summary>
    private static readonly LogRecord<CorsiBlocksAnswer> EachTrial = new()
    {
        { "task", "\"SimpleCorsi\", \"ComplexCorsi\" or \"SequencingCorsi\".", answer => $"{answer.Task}" },
        { "stage", "\"ForwardSequence\" or \"ReverseSequence\".", answer => $"{answer.Stage}" },
        { "trial", "Number of the answer in its stage, from 0.", answer => answer.Number },
        { "target_sequence", "The places in the order in which they appeared: 1 to 9, and A to C.", answer => CorsiSequences.Name(answer.Sequence) },
        { "response_sequence", "The places in the order in which they were tapped.", answer => CorsiSequences.Name(answer.Taps) },
        {
            "perfect_answer", "Whether they are the same: in reverse, where that is asked for, and for each kind of animal, where they are told apart.",
            answer => answer.Correctness.IsPerfect
        },
        { "clear_count", "How often the participant began anew.", answer => answer.ClearCount },
        { "presentation_time", "ms since 1970", "When the pause before the last place began.", answer => answer.PresentationTime },
        { "response_start_time", "ms since 1970", "When the places could be tapped.", answer => answer.ResponseStartTime },
        { "response_submit_time", "ms since 1970", "When the answer was sent, or its time was up.", answer => answer.Actions[^1].Time },
    };

    /// <summary>
    /// Needs no columns beyond the common ones.
    /// </summary>
    private static readonly LogRecord<CorsiBlocksAnswer> SimpleTrial = new("SimpleCorsiTrial", "After each answer that counts:") { EachTrial };

    /// <summary>
    /// Each entry of Sorted falls into exactly one of the three counts, so they add up to its
    /// length: true, false, null, true gives 2 hits, 1 miss and 1 without response. The comparison
    /// with true and false is needed because the entries are nullable.
    /// </summary>
    private static readonly LogRecord<CorsiBlocksAnswer> ComplexTrial = new("ComplexCorsiTrial", "After each answer that counts:")
    {
        EachTrial,
        { "distractor_hits", "How many of the animals in between got their food.", answer => answer.Sorted.Count(isCorrect => isCorrect == true) },
        { "distractor_misses", "How many got the other's.", answer => answer.Sorted.Count(isCorrect => isCorrect == false) },
        { "distractor_no_response", "How many got nothing in time.", answer => answer.Sorted.Count(isCorrect => isCorrect is null) },
    };

    /// <summary>
    /// The letters stand in the order of the target sequence, not of the taps. For 352 with dogs in
    /// 3 and 2 and a monkey in 5 they read DMD.
    /// </summary>
    private static readonly LogRecord<CorsiBlocksAnswer> SequencingTrial = new(
        "SequencingCorsiTrial",
        "After each answer that counts. The places of the dogs are asked for last, and each kind of animal is judged for itself: 532 is a perfect "
        + "answer to 352 if there were dogs in 3 and 2.")
    {
        EachTrial,
        {
            "target_animals", "Which animal was in each place of the `target_sequence`: D for a dog, M for a monkey, G for a gopher.",
            answer => answer.Animals
        },
    };

    /// <summary>
    /// An action doesn't carry its task or trial number, so each row is made from the action paired
    /// with its answer. The last function of button_pressed and of dwell_time is false in just the
    /// cases for which the description names -1; change the two together.
    /// </summary>
    private static readonly LogRecord<(CorsiBlocksAnswer Answer, TapAction Action)> Action =
        new(
            "SimpleCorsiAction",
            "For each thing that was done in an answer that counts. The other two tasks have logs of their own names, `ComplexCorsiAction` and "
            + "`SequencingCorsiAction`.")
        {
            { "task", "As in the log of the answers.", done => $"{done.Answer.Task}" },
            { "trial", "Number of the answer in its stage, from 0.", done => done.Answer.Number },
            { "action", "1: a place was tapped; 0: everything was cleared; 9: the answer was sent, or its time was up.", done => done.Action.Action },
            { "button_pressed", "Which place, from 0; -1 for the other actions.", done => done.Action.Place, done => done.Action.Place >= 0 },
            { "time_out", "Whether time was up.", done => done.Action.IsTimeOut },
            { "dwell_time", "ms", "How long the finger was down; -1 when time was up.", done => done.Action.Dwell, done => !done.Action.IsTimeOut },
            { "response_time", "ms since 1970", "When it was done.", done => done.Action.Time },
        };

    /// <summary>
    /// The kind ends the log's name and matches the ending of the record names above, as in
    /// ComplexCorsiTrial and ComplexCorsiAction.
    /// </summary>
    private readonly GeneralBriselLog trials = Create(stageInfo, scriptContext, "Trial");
    private readonly GeneralBriselLog actions = Create(stageInfo, scriptContext, "Action");

    public void Write(CorsiBlocksAnswer answer)
    {
        // The columns follow the task of the answer, but the log's name follows the task of the
        // stage settings, so the two must agree. Any task other than the two named gets the simple
        // columns.
        trials.Write(
            answer.Task switch
            {
                CorsiTask.ComplexCorsi => ComplexTrial,
                CorsiTask.SequencingCorsi => SequencingTrial,
                _ => SimpleTrial,
            },
            answer);
        // Rows keep the order in which things were done. Three taps and the sending make four rows
        // here beside one in the trial log.
        foreach (var action in answer.Actions) actions.Write(Action, (answer, action));
    }

    /// <summary>
    /// Static because field initializers call it, and those can't use instance methods. The task's
    /// enum name becomes part of the log's name, so renaming a member renames its logs. The
    /// settings are serialized here, once for each log, and not again with each answer.
    /// </summary>
    private static GeneralBriselLog Create(CorsiBlocksStageInfo stageInfo, GlobalRuntimeContext scriptContext, string kind) =>
        LogManager.CreateGeneralLog($"{stageInfo.CorsiTask}{kind}", stageInfo.Serialize(), scriptContext.Serialize());
}
