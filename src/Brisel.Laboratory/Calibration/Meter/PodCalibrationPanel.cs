using Brisel.Shell;
using Quarl.Audio;
using Quarl.Audio.Audiometry;
using Quarl.Data;
using Quarl.Host;
using static Quarl.Audio.Audiometry.AudiometricCalibration;

namespace Brisel.Laboratory;

/// <summary>
/// The page on which an operator lets a sound level meter measure the headphones, check them, or calibrates the microphone. What was
/// measured is kept, whatever ends the work, and can be gone on with.
/// </summary>
public sealed class PodCalibrationPanel : SubFrame
{
    /// <summary>The headphones' reference thresholds.</summary>
    private const string Transducer = "DD450";

    /// <summary>dB; what a microphone is calibrated with unless the operator says otherwise.</summary>
    private const double MicrophoneLevel = 80;

    private readonly QuarlClipPlayer player = new();
    private CalibrationSummary summary = null!;
    private Label warning = null!;
    private MeterForm meterForm = null!;
    private Node ready = null!;
    private Label unmeasured = null!;
    private Label outdatedMicrophone = null!;
    private Node step = null!;
    private Label heading = null!;
    private Label instructions = null!;
    private Node levelRow = null!;
    private TextField levelField = null!;
    private Node progressRow = null!;
    private ProgressBar progress = null!;
    private Label timeLeft = null!;
    private Button goOn = null!;
    private Label otherDevice = null!;
    private Button calibrate = null!;
    private Button calibrateAnew = null!;
    private Button validate = null!;
    private Button continueButton = null!;
    private Button cancelButton = null!;

    /// <summary>The sound device that was heard when the page was last brought up to date.</summary>
    private string device = "";

    private CancellationTokenSource? running;
    private TaskCompletionSource? pressed;

    /// <summary>What tones and narrow noises are measured at, in Hz.</summary>
    public IReadOnlyList<double> Frequencies { get; init; } =
        [250, 500, 1000, 1500, 2000, 3000, 4000, 6000, 8000, 9000, 10000, 11200, 12500, 14000, 16000];

    /// <summary>Where the meter listens.</summary>
    public int MeterPort { get; init; } = 80;

    public override void FocusAcquired() => ShowReady();

    /// <summary>Nobody would see what is being measured, or that the headphones are loud.</summary>
    public override void FocusLost()
    {
        running?.Cancel();
        player.Clear();
        DropCalibrationResults(Source.Results);
        Engine.Input.Focus = null;
    }

    protected override void OnCreated()
    {
        Node.Add(player);
        var page = Node.Column("Meter", Theme.Gap, Margins.All(Theme.Edge)).Fill().Stretched();
        page.Text("Calibration with a sound level meter", Theme.HeadingSize, bold: true);
        warning = page.Text("Nobody may wear the headphones now: the sounds are loud enough to harm ears.", bold: true);
        warning.Tint = Theme.Danger;

        ready = page.Column("Ready", Theme.Gap).Flexible().Stretched();
        var scroll = ready.Add("Calibrations").Flexible().Scroll(Theme.Gap);
        unmeasured = scroll.Text("These headphones have not been measured yet, so hearing levels (dB HL) are guesses.");
        outdatedMicrophone = scroll.Text(
            "The microphone was calibrated by an earlier version of Brisel, and may show levels that are too high. Please calibrate it again.");
        summary = new(scroll);
        scroll.Text(
            $"Hearing levels (dB HL) go by the reference thresholds of {Transducer} headphones, from RETSPLs/{Transducer}.json in the data folder.",
            Theme.SmallSize).Tint = Theme.Muted;
        otherDevice = ready.Text("", Theme.SmallSize);
        (otherDevice.Tint, otherDevice.Plain) = (Theme.Danger, true);
        goOn = ready.Row("Resume").Button("Go on", () => BeginCalibration(GetIncompleteCalibration()), ButtonStyle.Primary);
        var starts = ready.Row("Starts", Theme.Gap);
        calibrate = starts.Button("Calibrate", () => BeginCalibration(null), ButtonStyle.Primary);
        calibrateAnew = starts.Button("Calibrate", AskToBeginAnew);
        validate = starts.Button("Validate", () => Begin("Validation cancelled.", Validate));
        starts.Button("Microphone", () => Begin("Mic Calibration cancelled.", CalibrateMicrophone));
        starts.Button("Console", () => PodStateVisualizer.Open(MeterPort));

        step = page.Column("Step", Theme.Gap).Flexible().Stretched();
        heading = step.Text("", Theme.HeadingSize, bold: true);
        instructions = step.Text("");
        meterForm = new(step);
        levelRow = step.Row("Level", Theme.SmallGap);
        levelField = levelRow.Field(kind: TextFieldKind.Decimal);
        levelField.Node.Sized(width: 280);
        levelRow.Text("dB at the microphone").Wrap = false;
        progressRow = step.Column("Progress", Theme.SmallGap).Stretched();
        progress = progressRow.ProgressBar();
        timeLeft = progressRow.Text("", Theme.SmallSize);
        timeLeft.Tint = Theme.Muted;
        step.Add("Room").Sized(height: 0).Flexible();
        var bottom = step.Row("Bottom", Theme.Gap, alignment: Align.MiddleRight);
        cancelButton = bottom.Button("Cancel", AskToCancel);
        continueButton = bottom.Button("Continue", () => pressed?.TrySetResult(), ButtonStyle.Primary);
    }

    protected override void OnFrame()
    {
        if (!ready.Active || MeasuredDevice.Present == device) return;
        summary.ShowDevice();
        ShowDevice();
    }

    private void ShowReady()
    {
        (ready.Active, step.Active, warning.Node.Active) = (true, false, true);
        var incomplete = GetIncompleteCalibration();
        goOn.Node.Parent!.Active = calibrateAnew.Node.Active = incomplete is not null;
        calibrate.Node.Active = incomplete is null;
        if (incomplete is not null) goOn.SetText($"Go on with {Describe(incomplete)}");
        validate.Interactable = HasCalibrationProfile();
        unmeasured.Node.Active = !HasCalibrationProfile();
        outdatedMicrophone.Node.Active = NeedsNewMicCalibration;
        summary.Refresh();
        ShowDevice();
    }

    /// <summary>With the levels of two sound devices, sounds would be too loud at one of them.</summary>
    private void ShowDevice()
    {
        device = MeasuredDevice.Present;
        var elsewhere = GetIncompleteCalibration() is { Device: not "" } incomplete && incomplete.Device != device ? incomplete : null;
        goOn.Interactable = elsewhere is null;
        otherDevice.Node.Active = elsewhere is not null;
        // One that is still connected may have lost its place to another.
        otherDevice.Text = elsewhere is null ? ""
            : $"To go on with {Describe(elsewhere)}, connect \"{elsewhere.Device}\" again, or choose it in the sound settings of this computer.";
    }

    private static string Describe(CalibrationProfile incomplete) => $"the calibration of {incomplete.CalibrationDate:d MMM HH:mm}";

    private void BeginCalibration(CalibrationProfile? existing) => Begin("Calibration cancelled.", () => Calibrate(existing));

    private async void AskToBeginAnew()
    {
        var existing = Describe(GetIncompleteCalibration()!);
        if (!await ModalDialog.Ask(
            "Begin anew?", $"You can't go on with {existing} then. To measure it all again can take two hours.", "Cancel", "Begin anew",
            escape: ModalDialog.Response.A))
        {
            BeginCalibration(null);
        }
    }

    /// <summary>Runs one of the procedures, and says how it ended.</summary>
    private async void Begin(string cancelled, Func<Task> work)
    {
        using var run = new CancellationTokenSource();
        running = run;
        (ready.Active, step.Active) = (false, true);
        try
        {
            await work();
        }
        catch (OperationCanceledException)
        {
            if (IsRunning()) await ShowEnd(cancelled, KeptNote());
        }
        catch (Exception failure)
        {
            Log.Error("Unexpected Calibration Error", failure);
            if (IsRunning()) await ShowEnd($"Calibration Error: {failure.Message}", KeptNote());
        }
        finally
        {
            player.Stop();
            if (IsRunning())
            {
                running = null;
                DropCalibrationResults(Source.Results);
                if (Running) ShowReady();
            }
        }

        bool IsRunning() => running == run;
        string KeptNote() => GetIncompleteCalibration() is null ? "" : "What was measured so far is kept. You can go on with it.";
    }

    private async Task Calibrate(CalibrationProfile? existing)
    {
        var run = await PrepareRun();
        if (existing is null) InitiateCalibration(RETSPLManager.GetRETSPL(Transducer)!);
        else InitiateCalibration(existing);
        var profile = GetIncompleteCalibration()!;
        foreach (var ear in (AudioChannel[])[AudioChannel.Left, AudioChannel.Right])
        {
            if (run.IsDone(profile, ear)) continue;
            await PrepareEarphone(ear);
            await Measure(run, ear, () => run.Calibrate(profile, ear));
        }

        const string alsoNeeded = "Tests in dB SPL need the \"Headphone calibration\", too.";
        string[] missing = [.. run.FindMissing(profile)];
        FinalizeCalibrationResults(select: missing.Length == 0);
        if (missing.Length == 0)
        {
            await ModalDialog.Ask("Calibration Complete", $"Calibration completed successfully.\n{alsoNeeded}", "OK");
            return;
        }

        var gaps = $"These sounds have no level at both ears: {string.Join(", ", missing)}.\n";
        if (!profile.IsComplete())
        {
            await ModalDialog.Ask("Calibration Incomplete", $"{gaps}It can't be used like this, but you can go on with it.", "OK");
            return;
        }
        if (GetCustomCalibration() is { } before && before != profile)
        {
            if (!await ModalDialog.Ask("Calibration Incomplete", $"{gaps}Which calibration shall hold?", "This one", "The one before")) return;
            gaps = "";
        }
        SetCustomCalibration(profile);
        await ModalDialog.Ask("Calibration Incomplete", $"{gaps}This calibration holds all the same, and you can go on with it.\n{alsoNeeded}", "OK");
    }

    private async Task Validate()
    {
        var run = await PrepareRun();
        InitiateValidation(GetCustomCalibration()!.TransducerProfile);
        try
        {
            foreach (var ear in (AudioChannel[])[AudioChannel.Left, AudioChannel.Right])
            {
                await PrepareEarphone(ear);
                await Measure(run, ear, () => run.Check(ear));
            }
        }
        catch
        {
            DropValidationResults();
            throw;
        }
        if (FinalizeValidationResults() is { } results) await ModalDialog.Ask("Validation Complete", new ValidationView(results).Summarize(), "OK");
    }

    private async Task CalibrateMicrophone()
    {
        const int seconds = 5;
        warning.Node.Active = false; // nothing is played
        levelField.Text = $"{MicrophoneLevel}";
        double level;
        do
        {
            await Ask(
                "Prepare Mic Calibration", "Play a steady noise beside the microphone. Type in what the sound level meter shows there.", levelRow);
        }
        while (!double.TryParse(levelField.Text, out level));

        Show("Recording", "Keep the noise as it is.");
        var name = Engine.Microphones.Names.FirstOrDefault(name => name.Contains("Drumlin_Pod", StringComparison.Ordinal));
        using var recording = Engine.Microphones.Record(seconds, name) ?? throw new CalibrationException("Unable to monitor ambient noise because of a lack of microphone");
        while (!recording.Ended) await Task.Delay(TimeSpan.FromSeconds(0.1), Time.Provider, running!.Token);
        var samples = new float[recording.Length];
        recording.Copy(0, samples);
        var power = BroadMonitorBand.GetUncalibratedPower(samples);
        if (double.IsNaN(power)) throw new CalibrationException("The microphone has recorded nothing but silence.");
        SubmitMicCalibrationOffset(power, level);
        await ShowEnd("Complete", "The levels of this microphone are right now.");
    }

    /// <summary>Finds the box, or offers the one made of software.</summary>
    private async Task ConnectPod()
    {
        if (PodManager.Initialized) return;
        await Ask("Connect Pod", "Connect the sound box (Pod) to this computer, and the headphones to the box. Without a box, go on all the same.");
        Show("Connecting to Pod", "");
        var result = await PodManager.Initialize().WaitAsync(running!.Token);
        if (result == PodManager.InitializeResult.NoPairedPodFound
            && await ModalDialog.Ask("No sound box found", "This program can do the work of the box. Then the headphones stay connected to this computer.", "Use the program", "Cancel"))
        {
            SettingsStore.SetSetting(StandardSettings.SoftwarePod.Name, true);
            result = await PodManager.Initialize();
        }
        if (result != PodManager.InitializeResult.Success) throw new CalibrationException(PodManager.InitializeResultDescription(result));
    }

    private async Task<CalibrationRun> PrepareRun()
    {
        await ConnectPod();
        var meter = await ConnectMeter();
        double[] unheard = [.. Frequencies.Where(frequency => !MeterBand.Covers(meter.Bands, frequency))];
        if (unheard.Length > 0)
        {
            await ModalDialog.Ask(
                "Some sounds can't be measured",
                $"This sound level meter hears nothing below {meter.Bands[0].Label} or above {meter.Bands[^1].Label}. "
                + $"These frequencies are left out: {string.Join(", ", unheard)} Hz.", "OK");
        }
        return new(player, meter, Frequencies, ShowProgress, running!.Token);
    }

    private async Task<SoundLevelMeter> ConnectMeter()
    {
        meterForm.Begin();
        for (var note = ""; ; note = "Failed to connect to SLM. Check its address, user name and password.")
        {
            await Ask("Connect SLM and enter IP Address", note, meterForm.Node);
            if (meterForm.FindFault() is var (title, text))
            {
                await ModalDialog.Ask(title, text, "OK");
                continue;
            }
            if (!await meterForm.Address!.Value.MayGetPassword()) continue;
            Show("Connecting to SLM", "");
            var meter = meterForm.CreateMeter(MeterPort);
            if (await meter.Connect(meterForm.Channel, running!.Token)) return meter;
            running!.Token.ThrowIfCancellationRequested();
        }
    }

    private Task PrepareEarphone(AudioChannel ear) => Ask(
        ear == AudioChannel.Left ? "Prepare Left (Black) headphone" : "Prepare Right (Red) headphone",
        $"Put the <b>{ear.ToString().ToLowerInvariant()}</b> earphone on the coupler of the meter, and keep the room quiet.\n"
        + "Set the volume of this device to 100 %.");

    private async Task Measure(CalibrationRun run, AudioChannel ear, Func<Task> work)
    {
        Show($"{ear} earphone", "", details: progressRow);
        var watching = Run(Watch());
        try
        {
            await work();
        }
        finally
        {
            watching.Stop();
        }

        IEnumerator<Wait?> Watch()
        {
            while (true)
            {
                progress.Share = run.Share;
                var minutes = Math.Ceiling(run.SecondsLeft / 60);
                timeLeft.Text = $"{100 * run.Share:0} % done, about {(minutes > 90 ? $"{minutes / 60:0.0} hours" : $"{minutes} min")} left";
                yield return Wait.RealSeconds(0.5);
            }
        }
    }

    private void ShowProgress(string text) => instructions.Text = text;

    /// <param name="details">What belongs to this step besides its text.</param>
    private void Show(string title, string text, string? button = null, Node? details = null)
    {
        (heading.Text, instructions.Text) = (title, text);
        continueButton.Node.Active = button is not null;
        if (button is not null) continueButton.SetText(button);
        foreach (var node in new[] { meterForm.Node, levelRow, progressRow }) node.Active = node == details;
        cancelButton.Node.Active = true;
    }

    /// <summary>Shows what the operator has to do, and waits until it is done.</summary>
    private async Task Ask(string title, string text, Node? details = null)
    {
        Show(title, text, "Continue", details);
        pressed = new();
        await pressed.Task.WaitAsync(running!.Token);
    }

    private async Task ShowEnd(string title, string text)
    {
        Show(title, text, "Finish");
        cancelButton.Node.Active = false;
        pressed = new();
        await pressed.Task;
    }

    private void AskToCancel() => ModalDialog.ShowSimpleModal(
        ModalDialog.Mode.YesNo, "Cancel?", "Are you sure you want to cancel the current procedure?", answer =>
        {
            if (answer == ModalDialog.Response.Yes) running?.Cancel();
        });
}
