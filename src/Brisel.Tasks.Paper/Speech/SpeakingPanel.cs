using Brisel.Shell;
using Quarl.Audio;
using Quarl.Host;

namespace Brisel.Tasks.Paper;

/// <summary>The base of tasks in which the participant hears or says something.</summary>
/// <example>
/// <code>
/// yield return Record(word);
/// yield return Wait.Seconds(5);
/// Recorder.End();
/// Log(Recorder.Answer);
/// </code>
/// </example>
public abstract class SpeakingPanel<TStage> : WordListPanel<TStage> where TStage : PaperStageInfo
{
    private bool interrupted;

    private protected QuarlClipPlayer Player { get; private set; } = null!;

    private protected SpeechRecorder Recorder { get; private set; } = null!;

    protected override void OnCreated()
    {
        base.OnCreated();
        Player = Node.Add<QuarlClipPlayer>();
        Recorder = Node.Add<SpeechRecorder>();
        Node.Add(new RecordingDot(Sheet, Recorder));
        Word.Node.Fill(Theme.Edge, RecordingDot.Room, Theme.Edge, Theme.Edge);
    }

    protected override void OnPaused()
    {
        interrupted = Player.IsPlaying;
        Player.Stop();
    }

    /// <summary>What was said until now is kept, also when the participant stops.</summary>
    protected override void Close()
    {
        Player.Stop();
        if (Recorder.IsRecording) KeepRecording();
    }

    /// <summary>Ends the recording that runs.</summary>
    private protected virtual void KeepRecording() => Recorder.End();

    /// <summary>Makes sure that there is a microphone, before anything happens that can't be repeated.</summary>
    private protected Wait NeedMicrophone()
    {
        return Wait.For(Steps());

        IEnumerator<Wait?> Steps()
        {
            if (Recorder.FindMicrophone()) yield break;
            yield return Wait.For(Ask(
                ModalDialog.Mode.Accept, "Microphone Error", "This battery cannot be performed because no microphone has been detected!"));
            BatteryManager.AbortBattery();
        }
    }

    /// <summary>Begins to record. Whoever has pulled out the microphone since the task began is asked for it, and loses nothing.</summary>
    /// <inheritdoc cref="SpokenAnswer(string, string)"/>
    private protected Wait Record(string subject)
    {
        return Wait.For(Steps());

        IEnumerator<Wait?> Steps()
        {
            while (!Recorder.Begin(subject, StageInfo.DisplayName))
            {
                yield return Wait.For(Ask(
                    ModalDialog.Mode.Accept, "Error",
                    "Could not access the microphone. Please make sure that it is connected. Then press Ok, and the task goes on."));
            }
        }
    }

    /// <summary>Plays a sound to its end. After a question in between it goes on where it was.</summary>
    /// <param name="begun">Told when the first sample was heard, in milliseconds since 1970.</param>
    private protected Wait Play(IQuarlStream sound, Action<double>? begun = null)
    {
        return Wait.For(Steps());

        IEnumerator<Wait?> Steps()
        {
            yield return Wait.For(AwaitSound());
            interrupted = false;
            Player.PlayAnew(sound);
            yield return Wait.Until(() => !double.IsNaN(Player.Onset) || !Player.IsPlaying);
            begun?.Invoke(Player.Onset);
            while (Player.IsPlaying || interrupted)
            {
                if (interrupted && !Paused)
                {
                    interrupted = false;
                    Player.Play();
                }
                yield return null;
            }
            NeedsSound = false;
            WasSpokenWhole(Player);
        }
    }

    /// <summary>
    /// Records an answer of any length. The wait is over when the participant has pressed the button that leads on, or when the time is
    /// up. The recording goes on.
    /// </summary>
    /// <param name="subject">What is answered.</param>
    /// <param name="prompt">Shown after the countdown.</param>
    /// <param name="least">After how many seconds from there the participant may go on.</param>
    /// <param name="most">When the time is up, in seconds from the beginning of the countdown.</param>
    private protected Wait TakeAnswer(string subject, ICountdownType countdown, string prompt, int least, int most)
    {
        return Wait.For(Steps());

        IEnumerator<Wait?> Steps()
        {
            yield return Record(subject);
            var begun = Time.Now;
            if (countdown is Countdown { CountdownRate: > 0 } counted)
            {
                foreach (var word in counted.GetCountdownTextList())
                {
                    Word.SetText(word);
                    yield return Wait.Seconds(counted.CountdownRate);
                }
            }
            Word.SetText(prompt);
            yield return Wait.Seconds(least);
            OfferToContinue();
            yield return Wait.Until(() => IsDone || Time.Now - begun > most);
        }
    }
}
