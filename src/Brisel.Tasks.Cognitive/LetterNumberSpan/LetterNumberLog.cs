/*
 * Writes a record at the start, after each trial and at the end of the task, and a summary for the
 * battery. Each static `LogRecord` ties a column to its description and to a function that reads
 * the value, so the documentation and the data stay side by side. An instance goes with one run:
 * the constructor writes the start, `LogTrial` writes and collects trials, `AssessmentBegins`
 * notes a time, and `LogEnd` closes. The summary takes its counts from the score, but its averages
 * and lists from the collected trials.
 */
using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Stimuli;
using Quarl.Data;
using Quarl.Scripting;
using Quarl.Utility;

namespace Brisel.Tasks.Cognitive;

/// <summary>What the letter-number span writes down: each trial, and at the end a summary for the battery.</summary>
internal sealed class LetterNumberLog
{
    /// <summary>
    /// The start, trial and end records share this name with the log itself, so only their `Event`
    /// column tells them apart.
    /// </summary>
    private const string Name = "LetterNumberSpanTrial";

    /// <summary>
    /// The functions run against the log object itself, which is why the constructor must have set
    /// `stageInfo` before it writes this record.
    /// </summary>
    private static readonly LogRecord<LetterNumberLog> Start = new(Name, "When the task begins:")
    {
        { "Event", "\"Start\".", _ => "Start" },
        { "t", "ms since 1970", "When it began.", _ => Epoch.Time },
        { "Parameters", "The stage's settings.", log => log.stageInfo.Serialize() },
    };

    /// <summary>
    /// `PresentationEndTime` and `NumberStartTime` read the same value, because the presentation
    /// counts as over when the digit pad appears. `KeysPressed` is cloned because a `JsonNode` can
    /// have only one parent: the record gets its own copy and the trial keeps its array.
    /// </summary>
    private static readonly LogRecord<LetterNumberTrial> Trial = new(Name, "After each trial, also in the practice:")
    {
        { "Event", "\"Trial\".", _ => "Trial" },
        { "Stage", "\"Practice\", \"Calibration\" (which finds the participant's length) or \"Assessment\".", trial => trial.Stage },
        { "Trial", "Number of the trial within its stage, from 0.", trial => trial.Number },
        { "Sequence", "The characters as they came.", trial => trial.Sequence },
        { "LetterInput", "The letters that were typed.", trial => trial.Letters.Text },
        { "NumberInput", "The digits that were typed.", trial => trial.Numbers.Text },
        { "IsCorrect", "Whether all of them are there and in order.", trial => trial.IsCorrect },
        { "PresentationStartTime", "ms since 1970", "When the first character was shown, or began to be heard.", trial => trial.PresentationStartTime },
        { "PresentationEndTime", "ms since 1970", "When digits could be typed.", trial => trial.Numbers.StartTime },
        { "ResponseTime", "ms since 1970", "When the answer was taken: half a second after the last \"Done\".", trial => trial.ResponseTime },
        { "LetterStartTime", "ms since 1970", "When letters could be typed.", trial => trial.Letters.StartTime },
        { "LetterEndTime", "ms since 1970", "The \"Done\" after them.", trial => trial.Letters.EndTime },
        { "NumberStartTime", "ms since 1970", "When digits could be typed.", trial => trial.Numbers.StartTime },
        { "NumberEndTime", "ms since 1970", "The \"Done\" after them.", trial => trial.Numbers.EndTime },
        {
            "KeysPressed",
            "Each key with its time `t` (ms since 1970), its name in `KeyPressed`, and in `CorrectOrder` whether it was its turn. "
            + "`Delete` and the last `Done` stand there as well, always with `false`. Keys beyond the length of the sequence are left out.",
            trial => trial.KeysPressed.DeepClone()
        },
    };

    private static readonly LogRecord<LetterNumberLog> End = new(Name, "When the task ends:")
    {
        { "Event", "\"End\".", _ => "End" },
        { "t", "ms since 1970", "When it ended.", _ => Epoch.Time },
    };

    /// <summary>
    /// The counts leave out the practice, but the averages and the three lists include it, so the
    /// lists are longer than the counts suggest: by 5 entries, or by 10 where the practice was
    /// repeated. `Average` throws on an empty list. That does not happen here, since the summary is
    /// written only once the assessment has begun, and by then the practice trials are in `trials`.
    /// </summary>
    private static readonly LogRecord<(LetterNumberScore Score, LetterNumberLog Log)> Summary =
        new("BatteryLog", "`LetterNumber`: the letter-number span has ended. `StartTime` is that of the assessment, after the practice.")
        {
            { "Element", "Number of the study's part, from 0.", _ => ProtocolManager.ElementNumber },
            {
                "Hit",
                "Right answers in the assessment: about half for most people, since its lengths follow the participant. "
                    + "The span is `LongestPerfectSequence`.",
                end => end.Score.Hits
            },
            { "Miss", "Wrong answers in the assessment.", end => end.Score.Misses },
            { "StartingSequenceLength", "How long the first sequence was.", _ => LetterNumberScore.StartingSequenceLength },
            {
                "LongestPerfectSequence", "The span: how long the longest sequence was that came back right, after the practice.",
                end => end.Score.LongestPerfectSequence
            },
            { "EndingSequenceLength", "How long the last sequence was.", end => end.Score.EndingSequenceLength },
            { "ImperfectTrials", "Trials after the practice in which a key was pressed out of its turn, even if it was taken back.", end => end.Score.ImperfectTrials },
            { "CorrectResponsesCorrectSpot", "Characters in their right places, after the practice.", end => end.Score.CorrectSpots },
            { "CorrectResponsesWrongSpot", "In how many places another character was typed than belongs there, after the practice.", end => end.Score.WrongSpots },
            { "StimSet", "\"Audio Female\", \"Audio Male\", or \"Regular\" where the characters were shown.", end => end.Log.StimSet },
            { "AverageLetterInputTime", "s", "How long the letters took to type, over all trials, also in practice.", end => end.Log.trials.Average(trial => trial.Letters.Seconds) },
            { "AverageNumberInputTime", "s", "How long the digits took to type, over all trials, also in practice.", end => end.Log.trials.Average(trial => trial.Numbers.Seconds) },
            { "TrialSequences", "The sequences of all trials, also in practice.", end => end.Log.List(trial => trial.Sequence) },
            { "TrialResponses", "For each of them \"True\" when it was right, else \"False\".", end => end.Log.List(trial => $"{trial.IsCorrect}") },
            { "TrialReactionTimes", "s", "How long it took to type each answer.", end => end.Log.List(trial => $"{trial.Numbers.Seconds + trial.Letters.Seconds}") },
        };

    private readonly LetterNumberStageInfo stageInfo;
    private readonly bool isSpoken;
    private readonly GeneralBriselLog log;
    /// <summary>
    /// In order of play, practice included. The summary reads these same objects at the end, so a
    /// trial must not change after it was logged.
    /// </summary>
    private readonly List<LetterNumberTrial> trials = [];
    /// <summary>
    /// Null until the assessment begins, and so also the mark of whether there is anything to tell
    /// the battery.
    /// </summary>
    private Moment? assessmentStartTime;

    /// <summary>
    /// Whether the sequences are spoken must be settled before this is called, because the value is
    /// kept for the summary.
    /// </summary>
    public LetterNumberLog(LetterNumberStageInfo stageInfo, GlobalRuntimeContext scriptContext, bool isSpoken)
    {
        this.stageInfo = stageInfo;
        this.isSpoken = isSpoken;
        log = LogManager.CreateGeneralLog(Name, stageInfo.Serialize(), scriptContext.Serialize());
        // Comes last, since the record reads the fields set above.
        log.Write(Start, this);
    }

    /// <summary>
    /// Goes by how the sequences were really presented, not by the audio setting: with audio on but
    /// a recording missing, this is "Regular".
    /// </summary>
    private string StimSet => !isSpoken ? "Regular" : stageInfo.AudioGender == LetterNumberGender.Female ? "Audio Female" : "Audio Male";

    /// <summary>
    /// Expects a finished trial, as it is written at once. The panel calls it after an interrupted
    /// trial has been run again, so a broken attempt leaves no record.
    /// </summary>
    public void LogTrial(LetterNumberTrial trial)
    {
        trials.Add(trial);
        log.Write(Trial, trial);
    }

    /// <summary>The battery takes the assessment alone for the whole task.</summary>
    public void AssessmentBegins() => assessmentStartTime = Epoch.Time;

    public void LogEnd(LetterNumberScore score)
    {
        // Whoever leaves during the practice or the calibration gets no summary, only the end
        // record. Whoever leaves during the assessment gets one with the counts so far.
        if (assessmentStartTime is { } startTime) LogManager.GetBatteryLog().Write("LetterNumber", startTime, Summary, (score, this));
        log.Write(End, this);
    }

    /// <summary>
    /// Keeps the order of play, so the same index in each of the summary's lists means the same
    /// trial. Values are stored as text, the reaction times too.
    /// </summary>
    private JsonArray List(Func<LetterNumberTrial, string> value) => [.. trials.Select(trial => (JsonNode?)value(trial))];
}
