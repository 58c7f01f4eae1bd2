/*
 * Leads an operator through one of three procedures: calibrating headphones, checking them or
 * calibrating the microphone. Begin swaps the overview for the guide, lets the guide run the
 * procedure, and returns to the overview when it is over. The two headphone procedures call
 * PrepareRun, which connects the sound box and then the meter, and afterwards work through the
 * left and the right ear with PrepareEarphone and Measure. Their results gather in the static
 * AudiometricCalibration, so what is initiated there has to be finalized or dropped. Waits take
 * guide.Cancellation, which is how leaving the page ends them.
 */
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
    internal const string Transducer = "DD450";

    /// <summary>dB; what a microphone is calibrated with unless the operator says otherwise.</summary>
    private const double MicrophoneLevel = 80;

    /// <summary>
    /// One player serves all runs, so stopping it here silences whatever a procedure has left
    /// playing.
    /// </summary>
    private readonly QuarlClipPlayer player = new();
    /// <summary>
    /// This field and those below are null until OnCreated has run.
    /// </summary>
    private Label warning = null!;
    private CalibrationOverview overview = null!;
    private CalibrationGuide guide = null!;
    private MeterForm meterForm = null!;
    private CalibrationProgress progress = null!;
    private TextField levelField = null!;

    /// <summary>What tones and narrow noises are measured at, in Hz.</summary>
    public IReadOnlyList<double> Frequencies { get; init; } =
        [250, 500, 1000, 1500, 2000, 3000, 4000, 6000, 8000, 9000, 10000, 11200, 12500, 14000, 16000];

    /// <summary>Where the meter listens.</summary>
    public int MeterPort { get; init; } = 80;

    public override void FocusAcquired() => ShowOverview();

    /// <summary>Nobody would see what is being measured, or that the headphones are loud.</summary>
    public override void FocusLost()
    {
        // Cancelled before the player is cleared, so that the procedure is told to end before its
        // sound is taken away.
        guide.Cancel();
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

        // The handlers pass Begin a procedure that hasn't started, so that the view changes first.
        // The console isn't a procedure and opens without Begin.
        overview = page.Column("Ready", Theme.Gap).Flexible().Stretched().Add(new CalibrationOverview
        {
            Calibrate = existing => Begin(() => Calibrate(existing), "Calibration cancelled."),
            Validate = () => Begin(Validate, "Validation cancelled."),
            CalibrateMicrophone = () => Begin(CalibrateMicrophone, "Mic Calibration cancelled."),
            OpenConsole = () => PodStateVisualizer.Open(MeterPort),
        });

        guide = new(page);
        // The form, the progress and the level row are built inside the guide's details, where a
        // step can name the one that it needs.
        meterForm = new(guide.Details);
        progress = new(guide.Details);
        var level = guide.Details.Row("Level", Theme.SmallGap);
        levelField = level.Field(kind: TextFieldKind.Decimal);
        levelField.Node.Sized(width: 280);
        level.Text("dB at the microphone").Wrap = false;
    }

    private void ShowOverview()
    {
        (overview.Node.Active, guide.Node.Active, warning.Node.Active) = (true, false, true);
        overview.Refresh();
    }

    private async void Begin(Func<Task> procedure, string cancelled)
    {
        (overview.Node.Active, guide.Node.Active) = (false, true);
        // The last argument promises that work is kept only where an incomplete calibration
        // exists, so it stays empty for a procedure that left none.
        var isOver = await guide.Lead(procedure, cancelled, () =>
            GetIncompleteCalibration() is null ? "" : "What was measured so far is kept. You can go on with it.");
        // Comes before the check below, so that no sound goes on whichever way the procedure
        // ended.
        player.Stop();
        if (!isOver) return;
        DropCalibrationResults(Source.Results);
        // The page may have been left while the procedure ran.
        if (Running) ShowOverview();
    }

    private async Task Calibrate(CalibrationProfile? existing)
    {
        // Connects everything before a calibration is initiated, so a failed connection leaves no
        // new one behind.
        var run = await PrepareRun();
        if (existing is null) InitiateCalibration(RETSPLManager.GetRETSPL(Transducer)!);
        else InitiateCalibration(existing);
        // Fetched only now, since initiating is what makes it the incomplete calibration.
        var profile = GetIncompleteCalibration()!;
        foreach (var ear in (AudioChannel[])[AudioChannel.Left, AudioChannel.Right])
        {
            // When an earlier calibration is gone on with, the operator needn't put on an earphone
            // that has nothing left to measure.
            if (run.IsDone(profile, ear)) continue;
            await PrepareEarphone(ear);
            await Measure(run, ear, () => run.Calibrate(profile, ear));
        }

        const string alsoNeeded = "Tests in dB SPL need the \"Headphone calibration\", too.";
        string[] missing = [.. run.FindMissing(profile)];
        // Finalized even with gaps, but selected only without any. With gaps, the code below
        // decides whether it comes into force.
        FinalizeCalibrationResults(select: missing.Length == 0);
        if (missing.Length == 0)
        {
            await ModalDialog.Ask("Calibration Complete", $"Calibration completed successfully.\n{alsoNeeded}", "OK");
            return;
        }

        var gaps = $"These sounds have no level at both ears: {string.Join(", ", missing)}.\n";
        // Two measures apply: missing lists any sound without a level at both ears, while
        // IsComplete tells whether the calibration can be used despite that.
        if (!profile.IsComplete())
        {
            await ModalDialog.Ask("Calibration Incomplete", $"{gaps}It can't be used like this, but you can go on with it.", "OK");
            return;
        }
        // Asks only if a different calibration holds, as there is nothing to choose between
        // otherwise. The gaps are then cleared, because the question has already named them.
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
        // Needs a calibration in force, and checks against the transducer profile of that one.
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
            // Unlike a calibration, a check that was cancelled or failed isn't kept. Rethrowing
            // lets the guide learn how it ended.
            DropValidationResults();
            throw;
        }
        // Without results there is nothing to sum up, and the procedure ends without a message.
        if (FinalizeValidationResults() is { } results) await ModalDialog.Ask("Validation Complete", new ValidationView(results).Summarize(), "OK");
    }

    private async Task CalibrateMicrophone()
    {
        warning.Node.Active = false; // nothing is played
        levelField.Text = $"{MicrophoneLevel}";
        double level;
        // Asks again until the text can be read as a number; the field keeps what was typed.
        do
        {
            await guide.Ask(
                "Prepare Mic Calibration", "Play a steady noise beside the microphone. Type in what the sound level meter shows there.",
                levelField.Node.Parent);
        }
        while (!double.TryParse(levelField.Text, out level));

        guide.Show("Recording", "Keep the noise as it is.");
        // Pairs the power that the microphone recorded, before any correction, with the level that
        // the meter showed for the same noise. The noise must therefore not change between typing
        // and recording.
        SubmitMicCalibrationOffset(BroadMonitorBand.GetUncalibratedPower(await RecordNoise()), level);
        await guide.ShowEnd("Complete", "The levels of this microphone are right now.");
    }

    /// <summary>What one microphone hears within five seconds.</summary>
    private async Task<float[]> RecordNoise()
    {
        const int seconds = 5, leastSeconds = 1;
        var names = Engine.Microphones.Names;
        // Null if no microphone has this in its name; the check for a fallen-out microphone below
        // applies only then.
        var name = names.FirstOrDefault(name => name.Contains("Drumlin_Pod", StringComparison.Ordinal));
        using var recording = Engine.Microphones.Record(seconds, name) ?? throw new CalibrationException("Unable to monitor ambient noise because of a lack of microphone");
        var hasOthers = false;
        while (!recording.Ended)
        {
            await Task.Delay(TimeSpan.FromSeconds(0.1), Time.Provider, guide.Cancellation);
            // Remembers any change of the list during the recording, even if it is undone by the
            // end. An empty list doesn't count, since nothing could have taken over.
            hasOthers |= Engine.Microphones.Names is { Count: > 0 } present && !present.SequenceEqual(names);
        }

        // Where the usual one falls out, another goes on in its place.
        if (name is null && hasOthers && recording.Gaps.Count > 0)
        {
            // Takes three signs together: no microphone was asked for by name, the list changed,
            // and the recording has gaps. A noise pieced together from two microphones would give
            // a wrong offset.
            throw new CalibrationException(
                "The microphone fell out, and another one may have gone on in its place. Connect the right one, and begin again.");
        }
        var samples = new float[recording.Length];
        recording.Copy(0, samples);
        var heard = LeaveOutSilence(samples);
        // Measured after the silence is taken out, so at least one of the five seconds has to hold
        // sound. At 48000 samples a second, that is 48000 samples.
        return heard.Length >= leastSeconds * recording.SampleRate ? heard
            : throw new CalibrationException("The microphone has recorded hardly anything but silence.");
    }

    /// <summary>
    /// A steady noise has no pauses. Where there is one, the microphone gave nothing, and the noise would seem too soft. The recording knows
    /// only the longer ones for gaps, since voices do pause.
    /// </summary>
    private static float[] LeaveOutSilence(float[] samples)
    {
        // A hundredth of a second in samples, so 480 at a rate of 48000.
        const int shortest = SoundOutput.SampleRate / 100;
        List<float> heard = [];
        var silent = 0;
        foreach (var sample in samples)
        {
            if (sample == 0)
            {
                silent++;
                continue;
            }
            // Short runs of zeros belong to the noise and are put back: 3 zeros between two sounds
            // stay, while 2000 vanish. With no zeros waiting, this adds nothing.
            if (silent < shortest) heard.AddRange(new float[silent]);
            silent = 0;
            heard.Add(sample);
        }
        // Zeros at the very end are dropped however few they are, because only a later sound would
        // put them back.
        return [.. heard];
    }

    /// <summary>Finds the box, or offers the one made of software.</summary>
    private async Task ConnectPod()
    {
        // A box that is already connected needs no question, so a second procedure goes straight
        // on.
        if (PodManager.Initialized) return;
        await guide.Ask("Connect Pod", "Connect the sound box (Pod) to this computer, and the headphones to the box. Without a box, go on all the same.");
        guide.Show("Connecting to Pod", "");
        // Cancelling ends only the waiting; it doesn't stop the initialization itself.
        var result = await PodManager.Initialize().WaitAsync(guide.Cancellation);
        // Repeats while no box is found and the operator wants the program instead. A refusal
        // leaves the result as it is, and the check after the loop throws.
        while (result == PodManager.InitializeResult.NoPairedPodFound
            && await ModalDialog.Ask("No sound box found", "This program can do the work of the box. Then the headphones stay connected to this computer.", "Use the program", "Cancel"))
        {
            // Without access the setting stays untouched, and the question comes again.
            if (!await GetAccess()) continue;
            // Stored before the next attempt, which is meant to go by it.
            SettingsStore.SetSetting(StandardSettings.SoftwarePod.Name, true);
            result = await PodManager.Initialize();
        }
        if (result != PodManager.InitializeResult.Success) throw new CalibrationException(PodManager.InitializeResultDescription(result));
    }

    /// <summary>On a device that isn't locked, this page is open to anybody, and the settings are not.</summary>
    private static Task<bool> GetAccess()
    {
        if (Administrator.HasAccess) return Task.FromResult(true);
        // Turns the callback of the password page into a task. Its result is whether access was
        // really gained, not merely that the page was answered.
        var answered = new TaskCompletionSource<bool>();
        AdministratorPassword.Ask(Administrator.LogIn, () => answered.SetResult(Administrator.HasAccess));
        return answered.Task;
    }

    private async Task<CalibrationRun> PrepareRun()
    {
        await ConnectPod();
        var meter = await ConnectMeter();
        // Which bands there are is known only once the meter is connected. The lowest and the
        // highest band count as heard.
        double[] unheard = [.. Frequencies.Where(frequency => !MeterBand.Covers(meter.Bands, frequency))];
        if (unheard.Length > 0)
        {
            await ModalDialog.Ask(
                "Some sounds can't be measured",
                $"This sound level meter hears nothing below {meter.Bands[0].Label} or above {meter.Bands[^1].Label}. "
                + $"These frequencies are left out: {string.Join(", ", unheard)} Hz.", "OK");
        }
        return new(player, meter, Frequencies, guide.Tell, guide.Cancellation);
    }

    private async Task<SoundLevelMeter> ConnectMeter()
    {
        meterForm.Begin();
        // Has no end of its own: it is left with a connected meter or by an exception, such as
        // that of a cancellation.
        for (var note = ""; ; note = "Failed to connect to SLM. Check its address, user name and password.")
        {
            await guide.Ask("Connect SLM and enter IP Address", note, meterForm.Node);
            // The pattern matches only if there is a fault; null lets the code go on, and the
            // address below is then known to be valid.
            if (meterForm.FindFault() is var (title, text))
            {
                await ModalDialog.Ask(title, text, "OK");
                continue;
            }
            // Asked before the meter is created, because that is where the password is handed
            // over. A refusal leads back to the form.
            if (!await meterForm.Address!.Value.MayGetPassword()) continue;
            guide.Show("Connecting to SLM", "");
            var meter = meterForm.CreateMeter(MeterPort);
            if (await meter.Connect(meterForm.Channel, guide.Cancellation)) return meter;
            // A cancelled attempt may also come back as false. Without this, the operator would be
            // asked for the address again instead of the procedure ending.
            guide.Cancellation.ThrowIfCancellationRequested();
        }
    }

    private Task PrepareEarphone(AudioChannel ear) => guide.Ask(
        ear == AudioChannel.Left ? "Prepare Left (Black) headphone" : "Prepare Right (Red) headphone",
        $"Put the <b>{ear.ToString().ToLowerInvariant()}</b> earphone on the coupler of the meter, and keep the room quiet.\n"
        + "Set the volume of this device to 100 %.");

    private async Task Measure(CalibrationRun run, AudioChannel ear, Func<Task> work)
    {
        guide.Show($"{ear} earphone", "", progress.Node);
        // Runs beside the work and keeps the display up to date while the measuring is awaited.
        var following = Run(progress.Follow(run));
        try
        {
            await work();
        }
        finally
        {
            // Also reached when the work fails or is cancelled; otherwise the display would go on
            // following a run that has ended.
            following.Stop();
        }
    }
}
