/*
 * Writes the course of one session to two logs. The constructor opens the task's own log and
 * writes the start record; LogTrial first brings the scores and key times up to date and then
 * writes the trial, so that the running statistics include it; LogEnd writes the battery summary
 * and then the end record. The static tables pair the name and description of a field with a
 * function that reads its value from the object handed to Write. Construct it when the task
 * begins, then call LogTrial per finished trial and LogEnd at the end.
 */
using System.Text.Json.Nodes;
using Brisel.Shell;
using Quarl.Mathematics;
using Quarl.Scripting;
using Quarl.Utility;

namespace Brisel.Tasks.Speech;

/// <summary>What the audio-visual span writes down: each trial, and at the end a summary for the battery.</summary>
internal sealed class AvdatLog
{
    private const string Name = "AvdatTaskEvents";

    private static readonly LogRecord<AvdatLog> Start = new(Name, "When the task begins:")
    {
        { "Event", "`Start`.", _ => "Start" },
        { "t", "ms since 1970", "When it began.", log => log.startTime },
        { "Parameters", "The stage's settings.", log => log.stageInfo.Serialize() },
    };

    /// <summary>
    /// A pair, because the trial alone doesn't know the mean and deviation over the session, which
    /// come from the log. Where an entry ends in a second function, that asks whether there is a
    /// value at all: without a key there is no first response time.
    /// </summary>
    private static readonly LogRecord<(AvdatTrial Trial, AvdatLog Log)> Trial = new(Name, "After each trial:")
    {
        { "Event", "`Trial`.", _ => "Trial" },
        { "TrialNumber", "Number of the trial, from 1.", end => end.Trial.Number },
        { "StimulusType", "What was asked for: `Auditory` or `Visual`.", end => $"{end.Trial.Kind.StimulusType}" },
        { "Cued", "Whether the participant knew that beforehand.", end => end.Trial.Kind.IsCued },
        { "SequenceStartTime", "ms since 1970", "When the last item of the sequence began.", end => end.Trial.LastItemTime },
        { "ExpectedSequence", "What was asked for.", end => end.Trial.Expected },
        { "DistractorSequence", "What was to be seen while the digits were heard, or heard while the letters were seen.", end => end.Trial.Distractor },
        { "InputPresentTime", "ms since 1970", "When the answer could be typed.", end => end.Trial.InputPresentTime },
        {
            "InputStartTime", "ms since 1970", "The first key, or the end of the time without any.",
            end => end.Trial.InputStartTime, end => end.Trial.HasKeys
        },
        { "InputEndTime", "ms since 1970", "When the answer was submitted, or the time for it was over.", end => end.Trial.InputEndTime },
        { "Input", "What was typed.", end => end.Trial.Input },
        {
            "FirstInputResponseTime", "ms", "How long the first key took.",
            end => end.Trial.InputStartTime - end.Trial.InputPresentTime, end => end.Trial.HasKeys
        },
        {
            "PerItemProcessingTimeMean", "ms", "The mean time from key to key, over all trials so far.",
            end => end.Log.processingTimes.Mean, end => end.Log.processingTimes.Count > 0
        },
        {
            "PerItemProcessingTimeMedian", "ms", "The median time from key to key in this trial.",
            end => end.Trial.GetMedianProcessingTime(), end => end.Trial.HasProcessingTimes
        },
        {
            "PerItemProcessingTimeStdDev", "ms", "The standard deviation over all trials so far.",
            end => end.Log.processingTimes.StdDev, end => end.Log.processingTimes.Count > 0
        },
        { "Timeout", "Whether the time was over. Such a trial counts as a miss.", end => end.Trial.TimedOut },
        { "Correct", "Whether what was typed is right, in time or not.", end => end.Trial.IsCorrect },
        {
            "KeyPresses", "Each key with its time `t` (ms since 1970) and its name `k`; the last is `Submit` or `Timeout`.",
            end => end.Trial.KeyPresses.ToJson(press => new JsonObject { ["t"] = press.Time, ["k"] = press.Key })
        },
    };

    private static readonly LogRecord<double> End = new(Name, "When the task ends:")
    {
        { "Event", "`End`.", _ => "End" },
        { "t", "ms since 1970", "When it ended.", time => time },
    };

    private static readonly LogRecord<AvdatLog> Summary = new("BatteryLog", "`Avdat`: the audio-visual span has ended, or was left.")
    {
        { "Parameters", "The stage's settings.", log => log.stageInfo.Serialize() },
        { "EventLogName", "The name of the task's own log.", log => log.events.JsonFilename },
        {
            "Results",
            "`Total`, and with two modalities also `AuditoryUncued`, `AuditoryCued`, `VisualUncued` and `VisualCued`, each where there were such "
            + "trials: `Hits`, `Misses` and their sum `Trials`; `NumPossible`, the trials up to the greatest length; `Score`, the hits among "
            + "those; `WeightedScore`, the length of the hits, shared among the trials; and the last lengths that were right (`CorrectLength`) "
            + "and that were tried (`PresentedLength`).",
            log => log.DescribeResults()
        },
    };

    private readonly AvdatStageInfo stageInfo;
    private readonly GeneralBriselLog events;
    /// <summary>
    /// Taken as the object is made, before the log is opened. The start record and the battery
    /// entry both use it, so they agree.
    /// </summary>
    private readonly Moment startTime = Epoch.Time;
    private readonly StatsAccumulator processingTimes = new();
    private readonly AvdatScore total;
    /// <summary>
    /// Holds all four kinds, even those without trials, so that the lookup in LogTrial finds its
    /// kind. A kind without trials has 0 per length, which would make a divisor of 0;
    /// DescribeResults leaves it out.
    /// </summary>
    private readonly Dictionary<AvdatTrialKind, AvdatScore> kinds;

    public AvdatLog(AvdatStageInfo stageInfo, GlobalRuntimeContext scriptContext)
    {
        this.stageInfo = stageInfo;
        var modality = stageInfo.AvdatModalityType;
        total = new(modality.TotalTrialsPerLength);
        kinds = AvdatSequenceGenerator.Kinds.ToDictionary(kind => kind, kind => new AvdatScore(modality.CountTrials(kind)));
        events = LogManager.CreateGeneralLog(Name, stageInfo.Serialize(), scriptContext.Serialize());
        events.Write(Start, this);
    }

    public void LogTrial(AvdatTrial trial)
    {
        // A right answer that wasn't submitted in time is written as `Correct` but counts as a
        // miss here. AvdatPanel.Play uses the same condition to decide on longer sequences, so
        // change both together.
        var isHit = trial is { IsCorrect: true, TimedOut: false };
        total.Count(trial.Expected.Length, isHit);
        kinds[trial.Kind].Count(trial.Expected.Length, isHit);
        foreach (var time in trial.GetProcessingTimes()) processingTimes.Append(time);
        events.Write(Trial, (trial, this));
    }

    public void LogEnd()
    {
        LogManager.GetBatteryLog().Write("Avdat", startTime, Summary, this);
        events.Write(End, Epoch.Time);
    }

    private JsonObject DescribeResults()
    {
        // Both ends count: from 3 to 7 there are 5 lengths. Lengths that weren't reached count
        // too. With 3 trials each, someone right at 3 and 4 and wrong throughout at 5 has 6 hits
        // of 15 possible, a Score of 0.4, and a WeightedScore of (3 * 3 + 3 * 4) / 9, about 2.33.
        var lengths = stageInfo.MaximumLength - stageInfo.StartingLength + 1;
        var results = new JsonObject();
        // Without trials WeightedScore would be 0 / 0, which is NaN and no JSON number. Whoever
        // leaves before the first trial is logged gets an empty object.
        if (total.Trials > 0) results["Total"] = total.Serialize(lengths);
        // With one modality the trials are of one kind, and its score would repeat the total.
        if (stageInfo.AvdatModalityType is not AvdatDualModalityType) return results;
        foreach (var (kind, score) in kinds)
        {
            if (score.Trials > 0) results[$"{kind.StimulusType}{(kind.IsCued ? "Cued" : "Uncued")}"] = score.Serialize(lengths);
        }
        return results;
    }
}
