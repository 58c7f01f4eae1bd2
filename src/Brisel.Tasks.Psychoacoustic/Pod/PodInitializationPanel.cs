/*
 * Shows how the connection to the pod is going and offers to retry or abort. Begin runs Connect,
 * which wants a calibration profile before it searches and then shows a message for each result;
 * after a success it goes on by itself. Show replaces the page's text and also stores what the
 * Continue button does, so that text and action belong together.
 */
using Brisel.Shell;
using Quarl.Audio;
using Quarl.Audio.Audiometry;
using Quarl.Data;
using Quarl.Host;

namespace Brisel.Tasks.Psychoacoustic;

/// <summary>Connects the sound box before a battery needs it, and says what to do when that fails.</summary>
public sealed class PodInitializationPanel : StagePage<PodInitializationStageInfo>
{
    private const double SecondsOfSuccess = 2;

    private Action afterwards = () => { };

    protected override QuitWords QuitWords => new() { Question = "Are you sure you want to quit this battery?" };

    protected override void OnCreated()
    {
        base.OnCreated();
        QuitButton.Node.Active = Administrator.ShowsEverything;
    }

    protected override void Begin() => Run(Connect());

    protected override void Continue() => afterwards();

    private IEnumerator<Wait?> Connect()
    {
        // Without a calibration the search isn't started at all, and the button can only abort.
        if (!AudiometricCalibration.HasCalibrationProfile())
        {
            Show("No pod calibration found.", "Abort", BatteryManager.AbortBattery);
            yield break;
        }

        Show("Please Wait\n\nInitializing");
        var search = PodManager.Initialize();
        // Result is read only after the search has been waited for.
        yield return search;
        switch (search.Result)
        {
            case PodManager.InitializeResult.Success:
                Show("Pod initialization successful.");
                yield return Wait.RealSeconds(SecondsOfSuccess);
                GoOn();
                break;
            case PodManager.InitializeResult.NoPairedPodFound:
                Show("A pod is required for this test, but none was found.", "Abort", BatteryManager.AbortBattery);
                break;
            default:
                Log.Error($"Pod initialization error: {search.Result}");
                // Retry runs Begin and thus the whole of Connect again, the calibration check
                // included.
                Show(
                    "Could not connect to the pod.\n\nTry pressing the button on the side of the pod, wait a few seconds, then press retry.",
                    "Retry", Begin);
                break;
        }
    }

    private void Show(string text, string? button = null, Action? afterwards = null)
    {
        Content.DestroyChildren();
        AddTexts("", text);
        ContinueButton.Node.Active = button is not null;
        if (button is not null) ContinueButton.SetText(button);
        // A message without an action gets an empty one, so that a retry or an abort left from an
        // earlier message can't run.
        this.afterwards = afterwards ?? (() => { });
    }
}
