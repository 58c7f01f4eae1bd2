using Brisel.Shell;
using Brisel.Stimuli.CustomCalibration;
using Quarl.Audio;
using Quarl.Audio.Audiometry;
using Quarl.Host;

namespace Brisel.Laboratory;

/// <summary>
/// The page on which an operator measures the headphones: it plays a sound of known amplitude into one earphone after the
/// other, and takes down what the sound level meter shows.
/// </summary>
public sealed class CalibrationPanel : SoundPage
{
    private readonly List<(Box Face, Label Text)> steps = [];
    private CalibrationState state;

    /// <summary>The only sound device that is measured, as the system calls it; empty until there is one.</summary>
    private string device = "";

    /// <summary>The levels that were measured with this device before, if there are any.</summary>
    private Calibration.CalibrationValue? known;

    private double levelLeft;
    private string soundLeft = "";

    /// <summary>Whether the headphones are heard at full volume, so that something can be measured.</summary>
    private bool isReady;

    private Label heading = null!;
    private Label instructions = null!;
    private Node measurement = null!;
    private TextField measuredLevel = null!;
    private Label doubt = null!;
    private Button next = null!;

    private enum CalibrationState { None, Left, Right }

    /// <summary>What follows when both earphones are measured, or the operator gives up.</summary>
    public Action? RunFinished { get; init; }

    protected override string AtOtherVolumes => "then the sound begins";

    /// <summary>Whether another sound device is heard than the one that is measured.</summary>
    private bool IsOtherHeard => state != CalibrationState.None && MeasuredDevice.UnlessPresent(device) is not null;

    private bool CanMeasure => CalibrationRun.IsVolumeFull && !IsOtherHeard;

    private double? Measured => double.TryParse(measuredLevel.Text, out var level) && Calibration.IsPlausible(level) ? level : null;

    public override void FocusAcquired()
    {
        Enter(CalibrationState.None);
        base.FocusAcquired();
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        var page = Node.Column("Calibration", Theme.Gap * 1.5f, Margins.All(Theme.Edge)).Fill();
        page.Get<Stack>()!.Stretch = true;
        var top = page.Row("Top");
        top.Text("Headphone calibration", Theme.HeadingSize, bold: true).Node.Flexible();
        top.Button("Cancel", () => RunFinished?.Invoke());
        AddSteps(page.Row("Steps", Theme.SmallGap));

        var middle = page.Row("Middle", Theme.Gap, alignment: Align.UpperLeft).Flexible();
        var left = middle.Column("Left", Theme.SmallGap).Sized(width: 420);
        left.Add("Headphones").Sized(420, 300).Add(Headphones);
        left.Text(
            "One number for each ear holds for all sounds. Measure at 1000 Hz, then check other frequencies under Sound verification.", Theme.SmallSize).Tint = Theme.Muted;
        var task = middle.Column("Task", Theme.Gap).Flexible();
        task.Get<Stack>()!.Stretch = true;
        heading = task.Text("", Theme.HeadingSize, bold: true);
        instructions = task.Text("");
        measurement = task.Row("Measurement", Theme.SmallGap);
        measuredLevel = measurement.Field(kind: TextFieldKind.Decimal);
        measuredLevel.Node.Sized(width: 280);
        measuredLevel.Changed += _ => Judge(finished: false);
        measuredLevel.Ended += _ => Judge(finished: true);
        measuredLevel.Confirmed += Next;
        measurement.Text("dB SPL").Wrap = false;
        measurement.Add("Space").Flexible();
        AddPlayButton(measurement);
        doubt = task.Text("", Theme.SmallSize);
        doubt.Tint = Theme.Danger;
        AddNotices(task);

        var bottom = page.Row("Bottom", alignment: Align.LowerLeft);
        AddSoundChoices(bottom);
        next = bottom.Button("Begin", Next, ButtonStyle.Primary);
        next.Node.Sized(width: 400);
    }

    /// <summary>
    /// What the meter shows at any other volume, or with another device, must not be taken for a measurement, so there is nothing to
    /// measure then.
    /// </summary>
    protected override void WatchDevice()
    {
        if (state == CalibrationState.None) return;
        if (device == "") device = MeasuredDevice.Present;
        if (isReady != CanMeasure)
        {
            isReady = !isReady;
            if (isReady) Play();
            else Stop();
        }
        AllowPresses();
    }

    protected override string DescribeHindrance() => !IsOtherHeard ? base.DescribeHindrance()
        : $"The sound waits for \"{device}\". Connect it again, or choose it in the sound settings of this computer. "
            + $"To begin anew with this sound device, press \"{next.Text}\".";

    protected override Task Begin(QuarlClipPlayer player) =>
        CanMeasure ? base.Begin(player) : throw new StreamCompositionException(
            $"The sound waits for the {(Engine.Sound.Present && !IsOtherHeard ? "full volume" : "headphones")}.");

    protected override Func<IQuarlStream> SetUpSound()
    {
        var sound = new CalibrationStimulus
        {
            ApplyToTargetInterval = true,
            TransformCollection = new(),
            StimulusRMS = Calibration.TargetRms,
            StimulusType = (AudiometricCalibration.CalibrationSet)ChosenType,
            StimulusFrequency = ChosenTone,
            PresentationChannel = state == CalibrationState.Left ? AudioChannel.Left : AudioChannel.Right,
        }.ConstructSound();
        return () => sound.BuildStream(true, 0)!;
    }

    private void AddSteps(Node row)
    {
        foreach (var text in (string[])["1   Get ready", "2   Left earphone", "3   Right earphone"])
        {
            var step = row.Add(text).Sized(height: 72).Flexible();
            var face = step.Add(new Box { Corner = Theme.Corner });
            steps.Add((face, step.Add("Text").Fill().Add(new Label { Text = text, Size = Theme.SmallSize, Bold = true, Alignment = Align.Center })));
        }
    }

    private void Next()
    {
        if (IsOtherHeard)
        {
            BeginAnew();
            return;
        }
        if (state != CalibrationState.None && !(isReady && CanMeasure)) return;
        switch (state)
        {
            case CalibrationState.None:
                device = MeasuredDevice.Present;
                // What usual headphones have is a guess, and so is what others have. Two presses must not make a measurement of it.
                known = device != "" && Calibration.AreNewestMeasuredHere ? Calibration.InitiateCalibration() : null;
                Enter(CalibrationState.Left);
                break;
            case CalibrationState.Left when Measured is { } level:
                Confirm(level, Calibration.InForce.LevelLeft, other: null, () =>
                {
                    (levelLeft, soundLeft) = (level, ChosenSound);
                    Enter(CalibrationState.Right);
                });
                break;
            case CalibrationState.Right when Measured is { } level:
                Confirm(level, Calibration.InForce.LevelRight, levelLeft, () =>
                {
                    Stop();
                    var sounds = ChosenSound == soundLeft ? soundLeft : $"{soundLeft} (left) and {ChosenSound} (right)";
                    Calibration.FinishCalibration(levelLeft, level, sounds, device);
                    RunFinished?.Invoke();
                });
                break;
        }
    }

    /// <summary>With the left earphone of one device and the right one of another, an ear would hear everything too loud.</summary>
    private void BeginAnew()
    {
        Stop();
        ModalDialog.ShowSimpleModal(
            ModalDialog.Mode.Accept, "Another sound device is heard",
            $"You began to measure \"{device}\", but now \"{MeasuredDevice.Present}\" is heard. Each has levels of its own, so nothing was "
            + "stored, and the measuring begins anew.");
        Enter(CalibrationState.None);
    }

    /// <summary>Takes a level at once if it is like those that are known already, and otherwise after a question. The sound goes on meanwhile.</summary>
    private async void Confirm(double level, double now, double? other, Action take)
    {
        var (louder, apart) = (now - level, level - other ?? 0);
        if (Math.Abs(louder) > Calibration.MostDifference || Math.Abs(apart) > Calibration.MostDifference)
        {
            var ear = Headphones.Ear.ToString()!.ToLowerInvariant();
            var meaning = Math.Abs(louder) > Calibration.MostDifference
                ? $"All sounds at the {ear} ear would be {Math.Abs(louder):0.#} dB {(louder > 0 ? "louder" : "quieter")} than now."
                : $"The {ear} earphone would be {Math.Abs(apart):0.#} dB {(apart > 0 ? "stronger" : "weaker")} than the other one. Most are nearly alike.";
            if (other is not null) meaning += $" For the left earphone, you typed {other:0.##} dB SPL.";
            // No key must confirm a slip.
            if (await ModalDialog.Ask($"Does the meter show {level:0.##} dB SPL?", meaning, "Type it again", "Yes", escape: ModalDialog.Response.A))
            {
                measuredLevel.TakeFocus();
                measuredLevel.SelectAll();
                return;
            }
        }

        take();
    }

    private void Enter(CalibrationState entered)
    {
        state = entered;
        isReady = CanMeasure;
        var begun = state != CalibrationState.None;
        for (var i = 0; i < steps.Count; i++)
        {
            steps[i].Face.Tint = i == (int)state ? Theme.Accent : i < (int)state ? Theme.AccentSoft : Theme.Sunken;
            steps[i].Text.Tint = i == (int)state ? Theme.OnAccent : i < (int)state ? Theme.Accent : Theme.Muted;
        }

        (heading.Text, instructions.Text, next.Text, Headphones.Ear) = state switch
        {
            CalibrationState.None => (
                "Get your sound level meter ready",
                "Turn the volume of this device all the way up.\nSet the meter to slow, without weighting (Z).\n"
                + "Put the <b>left</b> earphone on its coupler. When you begin, the sound will play there.",
                "Begin", (AudioChannel?)null),
            CalibrationState.Left => (
                "Left earphone", "Wait until the reading is steady, then type in what the meter shows.", "Next", AudioChannel.Left),
            _ => (
                "Right earphone", "Put the <b>right</b> earphone on the coupler. Type in what the meter shows now.", "Finish", AudioChannel.Right),
        };
        measurement.Active = begun;
        measuredLevel.Text = $"{(state == CalibrationState.Left ? known?.LevelLeft : known?.LevelRight):0.##}";
        Judge(finished: true);
        if (!begun) return;
        measuredLevel.TakeFocus();
        measuredLevel.SelectAll();
        if (isReady) Play();
    }

    /// <summary>A level that no headphones have is a slip of the finger, and would make all sounds too loud or too quiet.</summary>
    private void Judge(bool finished)
    {
        AllowPresses();
        var hopeless = finished || double.TryParse(measuredLevel.Text, out var level) && level > Calibration.HighestLevel;
        doubt.Text = Measured is not null || measuredLevel.Text == "" || !hopeless
            ? ""
            : $"Headphones show between {Calibration.LowestLevel} and {Calibration.HighestLevel} dB SPL here.";
    }

    private void AllowPresses()
    {
        CanPlay = isReady;
        next.Interactable = state == CalibrationState.None || IsOtherHeard || isReady && Measured is not null;
    }
}
