using System.Text.Json.Nodes;
using Brisel.Shell;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Psychoacoustic;

/// <summary>What panels ask of a task that repeats its sounds and collects answers, which are numbers. Durations are in seconds.</summary>
public interface IResponseCollectionTask
{
    double InterTrialDuration { get; }

    /// <summary>The pause before the sound is heard again.</summary>
    double InterStimulusDuration { get; }

    IResponseCollectionAlgorithm GetAlgorithm();

    /// <summary>Takes what the procedure has made of all answers.</summary>
    void SetOutputStepValue(double value);
}

/// <summary>The base of tasks that repeat the sound of a trial until it is answered.</summary>
public abstract class RepeatingPanel<TTask> : AssessmentPanel<TTask> where TTask : class, IResponseCollectionTask
{
    protected abstract Answers<int> Answers { get; }

    /// <summary>How the sound that was heard last was made.</summary>
    protected JsonObject Sound { get; private set; } = [];

    /// <summary>Called once, before the first trial.</summary>
    protected abstract void CreateView();

    /// <summary>Writes down the trial that has ended, and tells what its answer was.</summary>
    protected abstract int TakeAnswer();

    /// <summary>Called at the beginning of the pause before a trial.</summary>
    protected virtual void PrepareTrial()
    {
    }

    /// <summary>Called each time before the sound is built.</summary>
    protected virtual void ChooseSound()
    {
    }

    /// <summary>Called each time when the sound begins.</summary>
    protected virtual void HearSound()
    {
    }

    protected sealed override IEnumerator<Wait?> PlayTrials()
    {
        CreateView();
        for (; ; TrialNum++)
        {
            yield return InOneGo(Present);
            if (IsDone) break;
            Task.GetAlgorithm().SubmitTrialResult(TakeAnswer());
        }
        Task.SetOutputStepValue(IsSilent ? double.NaN : Task.GetAlgorithm().GetOutputStepValue());
    }

    /// <summary>A pause, and then the sound until there is an answer, if there is another trial.</summary>
    private IEnumerator<Wait?> Present()
    {
        PrepareTrial();
        yield return Wait.Seconds(Task.InterTrialDuration);
        if (AskWhetherDone(Task.GetAlgorithm())) yield break;

        ChooseSound();
        BeginTrial(true);
        yield return Wait.For(PrepareSound(0));
        // Nobody can judge what they haven't begun to hear.
        var asking = RunBeside(Answers.Ask());
        try
        {
            while (true)
            {
                Player.Play();
                Sound = Measurement.DescribeSound(0);
                HearSound();
                yield return Wait.Until(() => !Player.IsPlaying || asking.Ended);
                if (!WasHeardWhole()) yield break;
                var next = Time.Now + Task.InterStimulusDuration;
                yield return Wait.Until(() => Time.Now >= next || asking.Ended);
                if (asking.Ended) yield break;
                ChooseSound();
                Measurement.RebuildSound();
                yield return Wait.For(PrepareSound(0));
                if (asking.Ended) yield break;
            }
        }
        finally
        {
            asking.Stop();
        }
    }
}
