using System.Text.Json.Nodes;
using Brisel.Shell;
using Quarl.Audio;
using Quarl.Host;
using Quarl.Utility;

namespace Brisel.Tasks.Vision;

/// <summary>What a learning task draws, shows, asks and writes down. <see cref="PLPanel"/> does all else.</summary>
/// <param name="screen">What the participant sees.</param>
public abstract class PLTrials(PLScreen screen)
{
    /// <summary>Number of the trial, from 0.</summary>
    public int Number { get; set; }

    /// <summary>The answer that would be right.</summary>
    public int Target { get; protected set; }

    /// <summary>The answer that was given, if any.</summary>
    public int? Response { get; set; }

    public bool IsCorrect => Response == Target;

    public PhaseTimes Times { get; } = new();

    /// <summary>The values that the procedure had chosen.</summary>
    public JsonObject Parameters { get; set; } = [];

    /// <summary>Plays what has to be heard in a trial. Where there is nothing like that, there is no player.</summary>
    public virtual QuarlClipPlayer? CuePlayer => null;

    protected PLScreen Screen => screen;

    /// <summary>Draws a trial, and shows it until there is something to be answered.</summary>
    public abstract IEnumerator<Wait?> Present();

    /// <summary>Takes away all that belongs to the trial.</summary>
    public virtual void Hide() => Screen.Fixation = FixationType.None;

    /// <summary>Shows in a free square what was to be seen.</summary>
    public virtual void ShowSolution(Node place)
    {
    }

    public abstract void Write(GeneralBriselLog log);

    /// <summary>The mark for the eyes, a pause, the stimulus, and another pause.</summary>
    protected IEnumerator<Wait?> ShowBriefly(PLTask task, IBlankDuration pauseBefore, Action showStimulus)
    {
        Screen.Fixation = task.FixationType;
        yield return Times.Last("FixationTime", task.FixationDuration.GetSeconds());
        Screen.Fixation = FixationType.None;
        yield return Times.Last("", pauseBefore.GetSeconds());
        showStimulus();
        yield return Times.Last("PresentationTime", task.PresentationDuration.GetSeconds(), isSeen: true);
        Hide();
        yield return Times.Last("HiddenTime", task.PostPresentationBlankDuration.GetSeconds());
    }
}

/// <summary>
/// The phases of a trial. Each begins with something new on the screen, and is as old as the display's picture of it. Those of no length
/// share the picture of the next.
/// </summary>
public sealed class PhaseTimes
{
    private readonly Dictionary<string, double> times = [];
    private readonly List<string> unseen = [];

    /// <summary>When a phase was seen to begin, in milliseconds since 1970; -1 if it never was.</summary>
    public double this[string phase]
    {
        get => times.GetValueOrDefault(phase, -1);
        set => times[phase] = value;
    }

    public void Clear()
    {
        times.Clear();
        unseen.Clear();
    }

    /// <summary>Leaves what has just been put on the screen there, for the nearest number of refreshes.</summary>
    /// <param name="phase">What the log calls its beginning.</param>
    /// <param name="isSeen">Whether there is at least one picture of it.</param>
    public Wait Last(string phase, double seconds, bool isSeen = false)
    {
        return Wait.For(Steps());

        IEnumerator<Wait?> Steps()
        {
            unseen.Add(phase);
            if (seconds <= 0 && !isSeen) yield break;
            var onset = new Onset();
            yield return onset;
            Note(Epoch.Time - onset.Milliseconds);
            yield return onset.After(seconds);
        }
    }

    /// <summary>Takes the time of a picture for all phases that had none of their own.</summary>
    public void Note(double time)
    {
        foreach (var phase in unseen) times[phase] = time;
        unseen.Clear();
    }
}

internal static class PhaseTimeFields
{
    /// <summary>Adds the time at which a phase began.</summary>
    public static void Add<T>(this LogRecord<T> record, string phase, string meaning) where T : PLTrials =>
        record.Add(phase, "ms since 1970", meaning, trial => trial.Times[phase], trial => trial.Times[phase] >= 0);
}
