using System.Text.Json.Nodes;
using Brisel.Shell;
using Quarl.Audio;
using Quarl.Audio.Filters;
using Quarl.Audio.Synthesis;
using Quarl.Host;
using Quarl.Utility;

namespace Brisel.Tasks.Psychoacoustic;

/// <summary>
/// Four sounds, all the same but the second or the third. The participant says which. They are played as one, so that the times
/// between them are right to the sample.
/// </summary>
public abstract class FourIntervalPanel : AssessmentPanel<IIntervalTaskParameters>
{
    private protected static readonly LogRecord<FourIntervalPanel> Trial = new()
    {
        { "Trial", "Number of the trial, from 0.", task => task.TrialNum },
        { "TargetInterval", "Which sound was another than the rest: 0 for the second, 1 for the third.", task => task.target },
        { "ResponseInterval", "Which one was chosen, in the same way.", task => task.Answer.Interval },
        { "CorrectResponse", "Whether the answer was right.", task => task.IsCorrect },
        { "PresentationTimes", "ms since 1970", "When each of the four sounds began.", task => new JsonArray([.. task.GetOnsets().Select(onset => (JsonNode)onset)]) },
        { "ResponseTime", "ms since 1970", "When the answer was pressed. Nobody can do that before the fourth sound is over.", task => task.view.Answers.Reaction.ResponseTime },
        { "Sounds", "How each of the four sounds was made: what was drawn by chance, the calibration, and the volume of the device (1 is full).", task => new JsonArray([.. task.order.Select(sound => (JsonNode)task.Measurement.DescribeSound(sound))]) },
    };

    /// <summary>Which of the trial's sounds is heard when: 0 is the target, the others are standards.</summary>
    private int[] order = [];
    private IntervalView view = null!;
    private int target;

    /// <summary>Frames from the beginning of a sound to that of the next, and how many of them belong to the sound.</summary>
    private (int Distance, int Length) frames;

    protected sealed override int SoundsInTrial => 4;

    /// <summary>Whether the participant also says if the target went up or down.</summary>
    protected abstract bool AsksDirection { get; }

    internal IntervalChoice Answer => view.Answers.Reaction.Response!.Value;

    private IntervalChoice RightAnswer => new(target);

    private bool IsCorrect => Answer == RightAnswer;

    public override void FocusLost()
    {
        base.FocusLost();
        Engine.Background = Theme.Background;
    }

    protected abstract string GetQuitButtonText();

    /// <summary>Writes down the trial that has ended.</summary>
    protected abstract void LogTrial();

    protected sealed override IEnumerator<Wait?> PlayTrials()
    {
        QuitButton.SetText(GetQuitButtonText());
        Engine.Background = IntervalFace.BackgroundOf(Task.IntervalStyle);
        Parameters.Tint = Color.White;
        view = new(Room, Task.IntervalStyle, AsksDirection);
        for (; ; TrialNum++)
        {
            yield return InOneGo(Present);
            if (IsDone) break;
            LogTrial();
            Task.GetAlgorithm().SubmitTrialResult(IsCorrect);
            if (!ShowsFeedback) continue;
            view.ShowFeedback(Answer, RightAnswer);
            yield return Wait.Seconds(Task.FeedbackDuration);
        }
    }

    /// <summary>A pause, and then the sounds and the question, if there is another trial.</summary>
    private IEnumerator<Wait?> Present()
    {
        BeginTrial(true, false, false, false);
        view.ShowSound(null);
        yield return Wait.Seconds(Task.InterTrialInterval);
        if (AskWhetherDone(Task.GetAlgorithm())) yield break;

        target = Chance.Shared.NextDouble() > 0.5 ? 0 : 1;
        order = target == 0 ? [2, 0, 1, 3] : [2, 1, 0, 3];
        yield return Wait.For(Prepare(JoinSounds));
        Player.Play();
        while (Player.IsPlaying)
        {
            view.ShowSound(FindHeardSound());
            yield return Wait.NextFrame;
        }
        view.ShowSound(null);
        if (WasHeardWhole()) yield return view.Answers.Ask();
    }

    private StreamConcatenator JoinSounds()
    {
        IQuarlStream[] sounds = [.. order.Select(Measurement.GetSound).EqualizeAndCenter(Task.MinimumStimulusInterval)];
        var pause = (int)Math.Round(Task.InterStimulusInterval * IQuarlStream.StandardRate);
        frames = (sounds[0].ChannelSamples + pause, sounds[0].ChannelSamples);
        return new(sounds.SelectMany(sound => new[] { sound, new SilenceStream(sound.Channels, pause) }).SkipLast(1));
    }

    /// <summary>Which of the four is heard now; none in a pause, or before the first.</summary>
    private int? FindHeardSound()
    {
        var frame = (Epoch.Time - Player.Onset) / 1000 * IQuarlStream.StandardRate;
        return frame >= 0 && frame % frames.Distance < frames.Length ? Math.Min(3, (int)(frame / frames.Distance)) : null;
    }

    private IEnumerable<Moment> GetOnsets() =>
        Enumerable.Range(0, 4).Select(sound => Player.Onset + 1000.0 * sound * frames.Distance / IQuarlStream.StandardRate);
}
