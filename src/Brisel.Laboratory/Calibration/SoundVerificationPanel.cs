/*
 * Plays a chosen sound at a chosen level for comparison with a meter, and shows, saves or drops
 * the calibration. Opening the page resets the controls and may connect the Pod; usingPod keeps
 * the outcome, which decides the unit of levels, how sounds are built and which notes are visible.
 * Changed choices run into Replay, which restarts a playing sound through Begin and SetUpSound, or
 * stops it when the level is loud. ShowSetting rewrites what depends on the controls, and
 * ShowSource, also run each second, what depends on the calibration. Saving and dropping end in
 * Replace or Drop, which both refresh the page.
 */
using Brisel.Shell;
using Brisel.Stimuli.CustomCalibration;
using Quarl.Audio;
using Quarl.Audio.Audiometry;
using Quarl.Host;

namespace Brisel.Laboratory;

/// <summary>
/// The page on which an operator checks with a sound level meter whether sounds have the levels that they should, sees which
/// calibration is in force, and saves or drops it.
/// </summary>
public sealed class SoundVerificationPanel : SoundPage
{
    private const int UsualLevel = 50;
    /// <summary>
    /// The slider goes further than Calibration.SafetyLimit on purpose of measuring; IsLoud marks
    /// the part above the limit, where sounds start by the button alone.
    /// </summary>
    private const int LoudestLevel = 110;

    /// <summary>The place of the Pod's own oscillator among the kinds of sound.</summary>
    private const int Oscillator = (int)AudiometricCalibration.CalibrationSet.MAX;
    /// <summary>
    /// In milliseconds, so the oscillator plays for 30 seconds unless it is stopped or begun anew.
    /// </summary>
    private const double OscillatorMS = 30000;

    /// <summary>Seconds without a new level, while the slider is being dragged, before the sound takes it on.</summary>
    private const double Patience = 0.2;

    /// <summary>
    /// True only after ConnectToPod has succeeded for this visit. It turns levels into dB HL, is
    /// handed to the stimulus, and hides the part about the calibration in dB SPL.
    /// </summary>
    private bool usingPod;
    /// <summary>
    /// Real time of the last level change that playback hasn't taken up yet; null when nothing
    /// waits. The slider sets it, OnFrame and Begin clear it.
    /// </summary>
    private double? levelChangedAt;
    private Slider level = null!;
    private Label levelText = null!;
    private Label caution = null!;
    private DropDown channelChoice = null!;
    private Node legacy = null!;
    private Label source = null!;
    private Label sourceHint = null!;
    private Label leftEarphone = null!;
    private Label rightEarphone = null!;
    private Label hearingLevels = null!;
    private Label soundLevels = null!;
    private Label recommendedLimit = null!;
    private Label pureToneCeiling = null!;
    private Button save = null!;
    private Button clear = null!;
    private (ControlColors Face, ControlColors Text) plainColors;

    /// <summary>
    /// Asked anew at each call, so it turns null as soon as the results are saved or dropped. Save
    /// gets the step that follows a successful save, while discarding drops the measured results
    /// and leaves a saved profile to Drop's other case.
    /// </summary>
    public override UnsavedWork? Unsaved => !IsPending ? null
        : new("The headphones were measured, but the new levels are not saved yet. Would you like to save them?", Save)
        {
            Discard = () => Drop(Calibration.Source.Results),
        };

    /// <summary>Whether new levels in dB SPL wait to be checked and saved.</summary>
    private static bool IsPending => Calibration.GetSourceForVerificationPanel() == Calibration.Source.Results;

    /// <summary>The Pod's own oscillator knows no others.</summary>
    private bool AreHearingLevels => usingPod || ChosenType == Oscillator;

    /// <summary>
    /// Follows both the Pod and the chosen type: without the Pod, going from a pure tone to the
    /// oscillator changes the same slider value from dB SPL to dB HL.
    /// </summary>
    private string Unit => AreHearingLevels ? "dB HL" : "dB SPL";

    private AudioChannel ChosenChannel => (AudioChannel)channelChoice.Chosen;

    /// <summary>
    /// The limit itself still counts as not loud, since the comparison is strict.
    /// </summary>
    private bool IsLoud => level.Value > Calibration.SafetyLimit;

    /// <summary>
    /// The page is usable before the Pod answers: everything up to the await runs at once with
    /// usingPod false. Only a page without pending results and with a hearing level profile goes on
    /// to connect.
    /// </summary>
    public override async void FocusAcquired()
    {
        base.FocusAcquired();
        level.Value = UsualLevel;
        channelChoice.Chosen = (int)AudioChannel.Both;
        // A former visit may have left this true. It has to be false before the two calls below,
        // which read it for the unit and for what is visible.
        usingPod = false;
        ShowSetting();
        ShowSource();
        // Through the Pod, nobody could check and save the new levels.
        if (IsPending || !AudiometricCalibration.HasCalibrationProfile()) return;

        usingPod = await ConnectToPod();
        // Unit, expected reading and visible notes all depend on usingPod, so both halves of the
        // page are written again after the attempt.
        ShowSetting();
        ShowSource();
    }

    /// <summary>
    /// Builds the controls once. Callbacks and the Show methods use the fields assigned here, so a
    /// control must exist before anything that reads it runs.
    /// </summary>
    protected override void OnCreated()
    {
        base.OnCreated();
        var page = Node.Add("Verification").Fill(Theme.Gap).Scroll(Theme.Gap, Margins.All(Theme.Gap));
        page.Text("Sound verification", Theme.HeadingSize, bold: true);

        var sound = page.Row("Sound", Theme.Gap, alignment: Align.UpperLeft);
        sound.Add("Headphones").Sized(360, 300).Add(Headphones);
        var task = sound.Column("Level", Theme.SmallGap).Flexible();
        task.Get<Stack>()!.Stretch = true;
        var levelRow = task.Row("Chosen", Theme.SmallGap);
        levelText = levelRow.Text("", Theme.TitleSize, bold: true);
        levelText.Wrap = false;
        levelRow.Add("Space").Flexible();
        AddPlayButton(levelRow, ButtonStyle.Primary);
        // A loud level goes to Replay at once, which stops the sound without waiting. Any other
        // level just notes the time, so that dragging doesn't begin a new sound at every step;
        // OnFrame picks it up later.
        level = task.Slider(0, LoudestLevel, UsualLevel, _ =>
        {
            if (IsLoud) Replay();
            else levelChangedAt = Time.Real;
            ShowSetting();
        }, step: 1);
        caution = task.Text("");
        AddNotices(task);

        var choices = page.Row("Choices");
        // "Oscillator" comes after the calibration types, whose numbers run from 0 to MAX - 1, and
        // so gets the index MAX that the constant Oscillator stands for.
        AddSoundChoices(choices, "Oscillator");
        channelChoice = AddChoice(choices, "Earphone", Enum.GetNames<AudioChannel>(), _ => Replay());
        AddLegacy(page);
        hearingLevels = page.Text("", Theme.SmallSize);
        soundLevels = page.Text("", Theme.SmallSize);
        hearingLevels.Plain = soundLevels.Plain = true;
    }

    protected override void OnFrame()
    {
        base.OnFrame();
        // Each new level moves the deadline: changes at 10.0 and 10.1 seconds lead to one Replay,
        // at 10.3 or in the first frame after it.
        if (levelChangedAt is not { } then || Time.Real < then + Patience) return;
        // Cleared before Replay, which starts nothing while no sound plays and would otherwise be
        // called again in every frame.
        levelChangedAt = null;
        Replay();
    }

    /// <summary>Somebody may still wear the headphones: a loud sound waits for a press of its own, made after the warning.</summary>
    protected override void Replay()
    {
        // Comes first because a changed type or earphone alters the unit, the caution and the
        // picture even when no sound is playing.
        ShowSetting();
        if (IsLoud) Stop();
        else base.Replay();
    }

    /// <summary>Another sound device may be there by now.</summary>
    protected override void WatchDevice() => ShowSource();

    /// <summary>
    /// Called by Play inside its try block, so an exception thrown here ends up as the text of the
    /// problem notice instead of leaving the page.
    /// </summary>
    protected override Task Begin(QuarlClipPlayer player)
    {
        // The sound that begins now takes the current level anyway. A change still waiting would
        // make OnFrame start it a second time.
        levelChangedAt = null;
        // The oscillator has to be handled before the base method, because its index is no member
        // of CalibrationSet and SetUpSound casts the chosen type to one.
        if (ChosenType != Oscillator) return base.Begin(player);
        if (!PodManager.Initialized) throw new StreamCompositionException("The oscillator is a part of the Pod, and no Pod is connected.");
        // The builder's own limit is switched off, as the slider may go above it; the warning and
        // the separate press for loud levels take its place here.
        return player.PlayOscillatorStimulusAsync(new OscillatorPresentation.Builder(Calibration.GetFrequency(ChosenTone))
            .DurationMS(OscillatorMS).LevelHL(ChosenChannel, level.Value, safetyLimit: false).Build());
    }

    /// <summary>
    /// Reads all controls now, on the calling thread, and returns a function that touches none of
    /// them. The base page runs that function on a worker thread for noises, while the operator may
    /// already be moving the slider.
    /// </summary>
    protected override Func<IQuarlStream> SetUpSound()
    {
        var (wanted, unit) = (level.Value, Unit);
        var sound = new VerificationStimulus
        {
            ApplyToTargetInterval = true,
            TransformCollection = new(),
            CalibrationSource = Calibration.Source.Results,
            UsePod = usingPod,
            StimulusLevel = wanted,
            StimulusType = (AudiometricCalibration.CalibrationSet)ChosenType,
            StimulusFrequency = ChosenTone,
            PresentationChannel = ChosenChannel,
        }.ConstructSound();
        return () =>
        {
            // Endless streams are returned without a look at their peak. For others a peak above 1
            // is refused, and the message names the reachable level: with 90 wanted and a peak
            // that RMSToDB turns into 6, it says 84.0.
            var stream = sound.BuildStream(true, 0)!;
            // A noise has peaks far above its level. Where they exceed the range of samples they are cut off, which makes it quieter.
            return stream.ChannelSamples == IQuarlStream.Endless || stream.FindPeak() is not (> 1 and var peak)
                ? stream
                : throw new StreamCompositionException(
                    $"Unable to play {wanted} {unit}: this noise reaches {wanted - AudiometricCalibration.RMSToDB(peak):0.0} {unit} at most.");
        };
    }

    /// <summary>
    /// Builds the part that ShowSource fills and that is hidden while the Pod is used.
    /// </summary>
    private void AddLegacy(Node page)
    {
        legacy = page.Column("In force", Theme.Gap).Stretched();
        legacy.Add("Line").Sized(height: Theme.LineWidth).Add(new Box { Tint = Theme.Border });
        var top = legacy.Row("Source");
        var words = top.Column("Words", 0).Flexible();
        words.Get<Stack>()!.Stretch = true;
        source = words.Text("", bold: true);
        sourceHint = words.Text("", Theme.SmallSize);
        sourceHint.Plain = true;
        clear = top.Button("Reset", Clear);
        save = top.Button("Save", () => Save(saved: null));
        // Kept before ShowSource first paints the button green, so that it can put the usual
        // colors back once nothing is pending.
        plainColors = (save.Colors, save.TextColors);

        // Some captions need a second line where there is little room.
        var values = legacy.Row("Values", alignment: Align.LowerLeft);
        leftEarphone = AddValue(values, "Left earphone");
        rightEarphone = AddValue(values, "Right earphone");
        // What ears can take is another matter.
        recommendedLimit = AddValue(values, "Headphones reach");
        pureToneCeiling = AddValue(values, "With pure tones");
    }

    private static Label AddValue(Node parent, string caption)
    {
        var column = parent.Column(caption, 0).Flexible();
        column.Text(caption, Theme.SmallSize).Tint = Theme.Muted;
        return column.Text("", bold: true);
    }

    /// <summary>
    /// The overlay stays up while the Pod is being initialized. On failure a dialog gives the
    /// reason, and the false result leaves the page working in dB SPL.
    /// </summary>
    private async Task<bool> ConnectToPod()
    {
        SimpleOverlayUI.Show("Connecting the Pod. Please wait.");
        var result = await PodManager.Initialize();
        SimpleOverlayUI.Hide();
        if (result == PodManager.InitializeResult.Success) return true;
        ModalDialog.ShowSimpleModal(ModalDialog.Mode.Accept, "Pod Error", PodManager.InitializeResultDescription(result));
        return false;
    }

    /// <summary>
    /// Writes what follows from the controls alone. It starts no sound, so it can be called at any
    /// time after OnCreated.
    /// </summary>
    private void ShowSetting()
    {
        levelText.Text = $"{level.Value} {Unit}";
        levelText.Tint = IsLoud ? Theme.Danger : Theme.Text;
        caution.Text = (IsLoud ? "Take the headphones off before you press \"Play\". This can harm the ears. " : "") + DescribeReading();
        caution.Tint = IsLoud ? Theme.Danger : Theme.Muted;
        Headphones.Ear = ChosenChannel;
    }

    /// <summary>Tells what the sound level meter should show, which knows no hearing levels.</summary>
    private string DescribeReading()
    {
        // In dB SPL the level and the reading are the same number, so there is nothing to convert;
        // a loud level leaves the warning to stand alone.
        if (!AreHearingLevels) return IsLoud ? "" : "Compare what the sound level meter shows with this level.";
        // Without reference thresholds a hearing level can't be turned into a reading, and the
        // line stays empty.
        if (AudiometricCalibration.GetCustomCalibration()?.TransducerProfile is not { RETSPLs.Count: > 0 } thresholds) return "";
        var isBroadband = ChosenType == (int)AudiometricCalibration.CalibrationSet.Broadband;
        // Broadband noise has no tone of its own, so the frequency choice is passed over and the
        // thresholds are asked with the constant for broadband.
        var reading = thresholds.GetSPL(isBroadband ? MeasuredSound.BroadbandFrequency : Calibration.GetFrequency(ChosenTone), level.Value);
        return $"The sound level meter should show {reading:0.#} dB SPL.";
    }

    /// <summary>
    /// Reads the calibration afresh on every call and keeps nothing, so running each second it also
    /// follows a change of sound device.
    /// </summary>
    private void ShowSource()
    {
        legacy.Active = !usingPod;
        var inForce = Calibration.GetSourceForVerificationPanel();
        var pending = inForce == Calibration.Source.Results;
        (source.Text, sourceHint.Text) = inForce switch
        {
            Calibration.Source.Results => (
                "Calibration Results", Calibration.AreNewestMeasuredHere ? "Check some sounds with the meter, then save."
                    : "They belong to another sound device. Connect it again to check them."),
            Calibration.Source.Custom => (
                "Active Profile", Calibration.OtherDevice is { } device ? $"Headphones {DescribeOther(device)}" : "Your headphones, as they were measured."),
            _ => ("Default Profile", "Typical headphones. Calibrate yours for true levels."),
        };
        source.Tint = pending ? Theme.Success : Theme.Text;
        // Red warns that the levels, pending or saved, came from another sound device. The default
        // profile was not measured by anyone here and is never marked so.
        sourceHint.Tint = inForce != Calibration.Source.Default && !Calibration.AreNewestMeasuredHere ? Theme.Danger : Theme.Muted;
        (clear.Text, clear.Interactable) = (pending ? "Clear" : "Reset", inForce != Calibration.Source.Default);
        // Saving makes sense for pending results alone, and this is what keeps the button from
        // reaching Save without them.
        save.Interactable = pending;
        (save.Colors, save.TextColors) = pending ? (ControlColors.Of(Theme.Success), ControlColors.Of(Theme.OnAccent)) : plainColors;

        var (left, right) = Calibration.InitiateCalibration();
        leftEarphone.Text = $"{left:0.##} dB SPL";
        rightEarphone.Text = $"{right:0.##} dB SPL";
        hearingLevels.Text =
            AudiometricCalibration.OtherDevice is { } other ? $"Levels in dB HL were {DescribeOther(other)}"
            : AudiometricCalibration.GetCustomCalibration() is { } profile
                ? $"Levels in dB HL have a calibration of their own, of {profile.CalibrationDate:yyyy-MM-dd}."
                : $"Levels in dB HL aren't calibrated: both earphones are taken to give {AudiometricCalibration.NominalHL} dB HL.";
        hearingLevels.Tint = AudiometricCalibration.OtherDevice is null ? Theme.Muted : Theme.Danger;
        // Elsewhere the source tells.
        soundLevels.Node.Active = usingPod && !Calibration.IsCalibrated;
        soundLevels.Text = Calibration.OtherDevice is { } measured ? $"Levels in dB SPL were {DescribeOther(measured)}"
            : "Levels in dB SPL aren't calibrated. They need the \"Headphone calibration\".";
        soundLevels.Tint = Calibration.OtherDevice is null ? Theme.Muted : Theme.Danger;
        // The limits are asked for the source found at the top, so they match the name shown
        // beside them.
        var (limit, ceiling) = Calibration.GetLimitRecommendations(inForce);
        ShowLimit(recommendedLimit, limit);
        ShowLimit(pureToneCeiling, ceiling);
    }

    private static void ShowLimit(Label label, double limit)
    {
        label.Text = $"{limit:0.##} dB";
        // A limit below the safety limit is red: these headphones can't reach all levels that are
        // otherwise allowed.
        label.Tint = limit >= Calibration.SafetyLimit ? Theme.Text : Theme.Danger;
    }

    /// <summary>Whoever has measured a second frequency may think that both are kept.</summary>
    private void Save(Action? saved)
    {
        // Names of the sounds used for the saved and for the waiting calibration. The question is
        // needed only if both are known and differ.
        var (before, waiting) = Calibration.MeasuredSounds;
        if (before == "" || waiting == "" || before == waiting)
        {
            Replace(saved);
            return;
        }
        var (now, then) = (Calibration.InForce, Calibration.InitiateCalibration());
        // Old minus new, because headphones measured as weaker are driven harder: 100 dB in force
        // and 97 dB measured give 3, told as "3 dB louder than now".
        var (left, right) = (now.LevelLeft - then.LevelLeft, now.LevelRight - then.LevelRight);
        ModalDialog.ShowCustomSimpleModal(
            $"Replace what you measured with {before}?",
            $"One number for each ear holds for all sounds. With the new one, measured with {waiting}, all of them are "
            + (left == right ? $"{Describe(left)}." : $"{Describe(left)} at the left ear, and {Describe(right)} at the right."),
            "Keep the old one", "Replace it", null, answer =>
            {
                if (answer == ModalDialog.Response.B)
                {
                    // The third answer, also given by escape, matches neither branch: the results
                    // stay pending and saved isn't called, so whoever was leaving remains here.
                    Replace(saved);
                }
                else if (answer == ModalDialog.Response.A && saved is not null)
                {
                    // Who was leaving would be asked about the new one again and again.
                    Drop(Calibration.Source.Results);
                    saved();
                }
            },
            escape: ModalDialog.Response.C);

        static string Describe(double louder) => louder == 0 ? "as now" : $"{Math.Abs(louder):0.#} dB {(louder > 0 ? "louder" : "softer")} than now";
    }

    private void Replace(Action? saved)
    {
        // The result tells whether the profile reached the disk. The page is refreshed either way,
        // but saved follows only after a successful write; otherwise the dialog says what is at
        // stake.
        var isWritten = Calibration.PushCalibrationResults();
        ShowSource();
        if (isWritten)
        {
            saved?.Invoke();
            return;
        }
        ModalDialog.ShowSimpleModal(
            ModalDialog.Mode.Accept, "Calibration", "The calibration could not be written to the disk. It is lost when the app ends.");
    }

    /// <summary>
    /// One button with two meanings, as its caption tells. Pending results go without a question,
    /// whereas a saved profile is deleted only after a confirmation.
    /// </summary>
    private void Clear()
    {
        if (Calibration.GetSourceForVerificationPanel() == Calibration.Source.Results)
        {
            Drop(Calibration.Source.Results);
            return;
        }

        ModalDialog.ShowSimpleModal(
            ModalDialog.Mode.ConfirmCancel, "Delete Calibration",
            "Are you sure you want to delete your current Calibration Profile? This cannot be undone.",
            answer =>
            {
                if (answer == ModalDialog.Response.Confirm) Drop(Calibration.Source.Custom);
            });
    }

    private void Drop(Calibration.Source source)
    {
        Calibration.DropCalibrationResults(source);
        ShowSource();
        // A sound that is playing was built with the levels just dropped, so it is begun again, or
        // stopped if it is loud.
        Replay();
    }
}
