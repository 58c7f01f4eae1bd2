/*
 * Builds the start page of the calibration: notices, a summary, and buttons that call the actions
 * handed in by the owner. OnCreated makes the controls once, and Refresh then decides what is
 * shown and can be pressed, from the calibration in force and the incomplete one, if any. Between
 * refreshes, OnFrame only follows changes of the sound device. Refresh uses controls that
 * OnCreated assigns, so it must not run earlier.
 */
using Brisel.Shell;
using Quarl.Audio;
using Quarl.Audio.Audiometry;
using Quarl.Host;
using static Quarl.Audio.Audiometry.AudiometricCalibration;

namespace Brisel.Laboratory;

/// <summary>Shows which calibration holds, and what can begin.</summary>
internal sealed class CalibrationOverview : Component
{
    private Label unmeasured = null!;
    private Label outdatedMicrophone = null!;
    private CalibrationSummary summary = null!;
    private Label otherDevice = null!;
    private Button goOn = null!;
    private Button calibrate = null!;
    private Button calibrateAnew = null!;
    private Button validate = null!;

    /// <summary>The sound device that was heard when the page was last brought up to date.</summary>
    private string device = "";

    /// <summary>Begins a calibration, or goes on with one.</summary>
    public required Action<CalibrationProfile?> Calibrate { get; init; }

    public required Action Validate { get; init; }

    public required Action CalibrateMicrophone { get; init; }

    public required Action OpenConsole { get; init; }

    public void Refresh()
    {
        var incomplete = GetIncompleteCalibration();
        // Hides the whole "Resume" row, not just its button. Of the two buttons named "Calibrate",
        // one shows at a time: the one that asks first stands in while an incomplete calibration
        // could be lost.
        goOn.Node.Parent!.Active = calibrateAnew.Node.Active = incomplete is not null;
        calibrate.Node.Active = incomplete is null;
        if (incomplete is not null) goOn.SetText($"Go on with {Describe(incomplete)}");
        validate.Interactable = HasCalibrationProfile();
        unmeasured.Node.Active = !HasCalibrationProfile();
        outdatedMicrophone.Node.Active = NeedsNewMicCalibration;
        summary.Refresh();
        // Needed even if the device is the same, because the incomplete calibration may be another
        // one now.
        ShowDevice();
    }

    protected override void OnCreated()
    {
        var scroll = Node.Add("Calibrations").Flexible().Scroll(Theme.Gap);
        unmeasured = scroll.Text("These headphones have not been measured yet, so hearing levels (dB HL) are guesses.");
        outdatedMicrophone = scroll.Text(
            "The microphone was calibrated by an earlier version of Brisel, and may show levels that are too high. Please calibrate it again.");
        summary = new(scroll);
        const string transducer = PodCalibrationPanel.Transducer;
        scroll.Text(
            $"Hearing levels (dB HL) go by the reference thresholds of {transducer} headphones, from RETSPLs/{transducer}.json in the data folder.",
            Theme.SmallSize).Tint = Theme.Muted;
        otherDevice = Node.Text("", Theme.SmallSize);
        (otherDevice.Tint, otherDevice.Plain) = (Theme.Danger, true);
        // Looks the calibration up when pressed, not when the page is built, so it goes on with
        // the present one.
        goOn = Node.Row("Resume").Button("Go on", () => Calibrate(GetIncompleteCalibration()), ButtonStyle.Primary);
        var starts = Node.Row("Starts", Theme.Gap);
        calibrate = starts.Button("Calibrate", () => Calibrate(null), ButtonStyle.Primary);
        calibrateAnew = starts.Button("Calibrate", AskToBeginAnew);
        validate = starts.Button("Validate", Validate);
        starts.Button("Microphone", CalibrateMicrophone);
        starts.Button("Console", OpenConsole);
    }

    protected override void OnFrame()
    {
        // ShowDevice stores the present device, so the work below runs once per change and not in
        // each frame.
        if (MeasuredDevice.Present == device) return;
        summary.ShowDevice();
        ShowDevice();
    }

    /// <summary>With the levels of two sound devices, sounds would be too loud at one of them.</summary>
    private void ShowDevice()
    {
        device = MeasuredDevice.Present;
        // Going on is barred only if the incomplete calibration names a device and another one is
        // present. Begun on "A" while "B" is heard, it locks the button and shows the hint. With
        // an empty name it may go on, and CalibrationRun then takes the device that is present.
        var elsewhere = GetIncompleteCalibration() is { Device: not "" } incomplete && incomplete.Device != device ? incomplete : null;
        goOn.Interactable = elsewhere is null;
        otherDevice.Node.Active = elsewhere is not null;
        // One that is still connected may have lost its place to another.
        otherDevice.Text = elsewhere is null ? ""
            : $"To go on with {Describe(elsewhere)}, connect \"{elsewhere.Device}\" again, or choose it in the sound settings of this computer.";
    }

    /// <summary>
    /// Only reachable through the button that Refresh shows when there is an incomplete
    /// calibration, which is why the lookup is taken as not null.
    /// </summary>
    private async void AskToBeginAnew()
    {
        var existing = Describe(GetIncompleteCalibration()!);
        // Ask yields true for its first answer, "Cancel", which Escape gives too. So only "Begin
        // anew" gets past the negation, and null starts a calibration from nothing.
        if (!await ModalDialog.Ask(
            "Begin anew?", $"You can't go on with {existing} then. To measure it all again can take two hours.", "Cancel", "Begin anew",
            escape: ModalDialog.Response.A))
        {
            Calibrate(null);
        }
    }

    private static string Describe(CalibrationProfile incomplete) => $"the calibration of {incomplete.CalibrationDate:d MMM HH:mm}";
}
