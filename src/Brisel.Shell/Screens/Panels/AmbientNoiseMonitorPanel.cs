/*
 * Records for the length that the stage asks for, shows the progress, and hands on the power
 * within the stage's band. Begin starts the recording and Listen waits for its end; both ways,
 * with and without a microphone, lead to Tell, which stores the result and leaves the stage.
 */
using Quarl.Host;

namespace Brisel.Shell;

/// <summary>Listens to the room for some seconds.</summary>
public sealed class AmbientNoiseMonitorPanel : StagePage<AmbientNoiseStageInfo>
{
    /// <summary>
    /// Kept so that OnDestroyed can release it, also when the page goes before the recording has
    /// ended.
    /// </summary>
    private Recording? recording;

    protected override void Begin()
    {
        ContinueButton.Node.Active = false;
        AddTexts("Please be quiet for a moment", "We are listening to how loud the room is.");
        // Whole seconds, at least one: 2.3 becomes 3, and 0 becomes 1.
        var seconds = Math.Max(1, Math.Ceiling(StageInfo.Duration));
        recording = Engine.Microphones.Record(seconds);
        if (recording is null)
        {
            ModalDialog.ShowSimpleModal(
                ModalDialog.Mode.Accept, "Microphone Error",
                "This battery stage cannot be performed because no microphone has been detected!", _ => Tell(double.NaN));
        }
        else
        {
            Run(Listen(recording, Content.ProgressBar()));
        }
    }

    protected override void OnDestroyed() => recording?.Dispose();

    private IEnumerator<Wait?> Listen(Recording recording, ProgressBar progress)
    {
        while (!recording.Ended)
        {
            progress.Share = (float)recording.Position / recording.Length;
            yield return null;
        }

        var samples = new float[recording.Length];
        recording.Copy(0, samples);
        // With a gap the samples don't cover the whole time, so no power is worked out from them.
        Tell(recording.Gaps.Count > 0 ? double.NaN : StageInfo.MonitorBand.GetPower(samples));
    }

    /// <param name="power">Not a number where nothing was heard. Later stages find the variable all the same.</param>
    private void Tell(double power)
    {
        StageInfo.Power = power;
        HandOver();
        GoOn();
    }
}
