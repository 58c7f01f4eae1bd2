/*
 * Plays the operator who measures headphones and checks the result, on a headless host whose
 * volume, sound device and headphones a test can change. The constructor builds a calibration page
 * and a verification page, of which Open shows one; Choose, Type and DragLevelTo work the
 * controls, and Listen measures what is really played. Levels pass through two states in the
 * static Calibration: a finished run, or FinishCalibration, leaves them pending, and saving, or
 * PushCalibrationResults, puts them in force. Tests that need levels to begin with call these two
 * methods in that order.
 */
using System.Numerics;
using Brisel.Shell;
using Brisel.Testing;
using Quarl.Audio;
using Quarl.Audio.Audiometry;
using Quarl.Data;
using Quarl.Host;

namespace Brisel.Laboratory.Tests;

/// <summary>An operator measures the headphones, and checks what came of it.</summary>
public sealed class CalibrationTests : IDisposable
{
    /// <summary>
    /// xUnit makes a new instance of the class for each test, so a test has its own host and pages,
    /// and Dispose ends them.
    /// </summary>
    private readonly HeadlessHost host = new(1280, 800);
    private SubFrame calibration = null!;
    private SubFrame verification = null!;

    public CalibrationTests()
    {
        BothWays.Watch(host);
        host.Show(root =>
        {
            root.Add(new Box { Tint = Theme.Background });
            var room = root.Add("Room").Fill(650, 64, 64, 64).AsCard();
            // The lambda reads the field verification when the run finishes, not now, so it may
            // name a page that is assigned on the next line.
            calibration = room.Add("Calibration").Fill().Add(new CalibrationPanel { RunFinished = () => SubFrame.Switch(calibration, verification) });
            verification = room.Add("Verification").Fill().Add(new SoundVerificationPanel());
            // Both pages start inactive, so that a test can set devices and levels before a page
            // opens.
            calibration.Node.Active = verification.Node.Active = false;
        });
    }

    public void Dispose() => host.Dispose();

    /// <summary>
    /// Leaves the page that is shown, if there is one. At the first call neither is active, and
    /// Switch gets null as the page to leave.
    /// </summary>
    private void Open(SubFrame page)
    {
        SubFrame.Switch(((SubFrame[])[calibration, verification]).FirstOrDefault(shown => shown.Node.Active), page);
        host.Run(0.1);
    }

    /// <summary>
    /// A list is found by the option it shows now, so a test has to know the current choice. The
    /// first press opens the list, the second picks from it.
    /// </summary>
    private void Choose(string shown, string option)
    {
        host.Press(shown);
        host.Press(option);
    }

    /// <summary>
    /// Types into whatever has the focus, so the level's field must have it already. Enter
    /// confirms, and the second that follows gives the page time to react.
    /// </summary>
    private void Type(string level)
    {
        host.Type(level);
        host.PressKey(Key.Enter);
        host.Run(1);
    }

    /// <summary>
    /// Presses the slider at a share of its travel, which begins and ends 28 inside its edges. On a
    /// slider from 0 to 400, a share of 0.5 gives 28 + 0.5 * 344 = 200, the middle, and 1 gives
    /// 372. As the full travel ends at 110 dB, callers pass the level divided by 110.
    /// </summary>
    private void DragLevelTo(float share)
    {
        var corners = host.Find("Slider").WorldCorners();
        var (from, to) = (corners[0], corners[2]);
        host.PressAt(new(28 + from.X + share * (to.X - from.X - 56), (from.Y + to.Y) / 2));
        host.Run(0.3);
    }

    /// <summary>Whether that is the heading. The page lists all its steps, too.</summary>
    private bool IsMeasuring(string earphone) => host.Texts().Contains(earphone);

    /// <summary>The RMS at each ear of what is played now, in dB above that of the calibration's tones.</summary>
    private Vector2 Listen()
    {
        // The wait lets a change take effect, so that the samples taken below belong to the new
        // sound.
        host.Run(0.6);
        // The last 17640 samples, left and right in turn, are 8820 for an ear. The number must
        // stay even, or the ears would change places.
        var heard = host.Played[^17640..];
        // The factor 1024 makes an RMS of 1/32 the zero point, since its square is 1/1024. Silence
        // has a mean of 0, whose logarithm is negative infinity, so that value stands for an ear
        // that hears nothing. Rounding to 0.1 dB allows exact comparisons.
        float Level(int ear) => MathF.Round(10 * MathF.Log10(heard.Where((_, i) => i % 2 == ear).Average(sample => sample * sample) * 1024), 1);
        return new(Level(0), Level(1));
    }

    [Fact]
    public void Both_earphones_are_measured_checked_and_saved()
    {
        Open(calibration);
        host.Press("Begin");
        // The left earphone comes first, alone, and at the reference level.
        Assert.Equal(new(0, float.NegativeInfinity), Listen());
        host.Type("88.5");
        host.Press("Next");
        Assert.Equal(new(float.NegativeInfinity, 0), Listen());
        // The frequency changes between the ears, so the two levels belong to different sounds,
        // and both must be remembered.
        Choose("1000 Hz", "2000 Hz");
        // Choosing from the list takes the focus elsewhere, so the field is pressed before typing.
        // Single also requires that just one text field is in use.
        host.Press(host.Scenes.GetAll<TextField>().Single(field => field.Running).Node);
        host.Type("95");
        host.PressKey(Key.Enter);
        // A vector made from one number has it at both ears: after the last level, both are
        // silent.
        Assert.Equal(new(float.NegativeInfinity), Listen());
        Assert.Equal("a tone of 1000 Hz (left) and a tone of 2000 Hz (right)", Calibration.MeasuredSounds.Waiting);

        Assert.True(host.Shows("Calibration Results"));
        Assert.True(host.Shows("88.5 dB SPL"));
        Assert.True(host.Shows("taken to give 110 dB HL"));
        host.Press("Play");
        // A sound is played at the wanted level minus the measured one. For 50 dB that is -38.5 at
        // the left and -45 at the right, so different earphones end up equally loud.
        Assert.Equal(new(50 - 88.5f, 50 - 95), Listen());
        Choose("Both", "Right");
        Assert.Equal(new(float.NegativeInfinity, 50 - 95), Listen());

        host.Press("Save");
        Assert.True(host.Shows("Active Profile"));
        Assert.Equal(new(88.5, 95), Calibration.InitiateCalibration());
        Assert.Empty(host.Problems);
    }

    [Fact]
    public void Nobody_measures_headphones_by_pressing_buttons_alone()
    {
        Open(calibration);
        host.Press("Begin");
        foreach (var (ear, level) in new[] { ("Left earphone", "91"), ("Right earphone", "92") })
        {
            // Nothing was typed yet, so Enter must not lead on to the next step.
            host.PressKey(Key.Enter);
            host.Run(1);
            Assert.True(IsMeasuring(ear));
            Type(level);
        }
        host.Press("Save");
        Assert.True(Calibration.IsCalibrated);
        Open(calibration);
        // Now there are levels for this device, and the same buttons may confirm them unchanged.
        foreach (var button in new[] { "Begin", "Next", "Finish" }) host.Press(button);
        Assert.Equal(new(91, 92), Calibration.InitiateCalibration());
        Assert.True(host.Shows("Calibration Results"));

        // Nor those that are connected later.
        host.SoundDevice = null;
        // The run begins without a device. When "Speakers" appears, the 91 and 92 that were
        // measured before don't count for it, so Enter alone stays at the left earphone.
        Open(calibration);
        host.Press("Begin");
        host.SoundDevice = "Speakers";
        host.Run(2);
        host.PressKey(Key.Enter);
        Assert.True(IsMeasuring("Left earphone"));

        // Nor those at another sound device, whether the old levels are saved or not.
        host.SoundDevice = "Speakers";
        // The run above left its levels pending. They are still there in the first round, and
        // "Clear" drops them at its end, so the second round meets the saved ones alone.
        foreach (var isPending in new[] { true, false })
        {
            Open(calibration);
            foreach (var button in new[] { "Begin", "Next" }) host.Press(button);
            Assert.True(IsMeasuring("Left earphone"));
            Open(verification);
            if (isPending) host.Press("Clear");
        }
    }

    /// <summary>
    /// 884 lies above the range of 40 to 140, 8 lies below it, and "-" is no number.
    /// </summary>
    [Theory]
    [InlineData("884")]
    [InlineData("8")]
    [InlineData("-")]
    public void A_slip_of_the_finger_is_no_measurement(string typed)
    {
        Open(calibration);
        host.Press("Begin");
        host.Type(typed);
        host.Press("Next");
        // The button and the Enter key are both tried. "Next" belongs to the left earphone, as the
        // last step has "Finish", so seeing it below means that the run hasn't moved on.
        host.PressKey(Key.Enter);
        Assert.True(host.Shows("Headphones show between 40 and 140 dB SPL here."));
        Assert.True(host.Shows("Next"));

        host.Press("Cancel");
        host.Run(0.1);
        Assert.True(host.Shows("Default Profile"));
    }

    [Fact]
    public void A_level_far_from_what_is_known_is_taken_only_after_a_question()
    {
        // Puts 94 and 85 in force, as the levels that new ones are compared with.
        Calibration.FinishCalibration(94, 85);
        Calibration.PushCalibrationResults();
        Open(calibration);
        host.Press("Begin");
        // Enter and Escape both have to decline. Had the first one accepted 49, the question
        // wouldn't come up again in the second round.
        foreach (var key in new[] { Key.Enter, Key.Escape })
        {
            Type("49");
            // Earphones measured as weaker are driven harder: 94 - 49 = 45 dB.
            Assert.True(host.Shows("All sounds at the left ear would be 45 dB louder than now."));
            host.PressKey(key);
            host.Run(0.5);
        }
        Type("94");
        Assert.True(IsMeasuring("Right earphone"));
        // 85 is the known level of this ear, and yet there is a question, because 94 - 85 = 9 dB
        // lie between the ears.
        Type("85");
        Assert.True(host.Shows("The right earphone would be 9 dB weaker than the other one."));
        Assert.True(host.Shows("For the left earphone, you typed 94 dB SPL."));
        host.Press("Yes");
        host.Run(0.5);
        Assert.True(host.Shows("Calibration Results"));
        Assert.Equal(new(94, 85), Calibration.InitiateCalibration());
    }

    /// <summary>What a meter shows at 75 % would make all sounds 7.5 dB too loud at 100 %.</summary>
    [Fact]
    public void Nothing_is_measured_until_the_volume_is_full()
    {
        host.SystemVolume = 0.75f;
        Open(calibration);
        host.Press("Begin");
        host.Run(2);
        Assert.Equal(new(float.NegativeInfinity), Listen());
        // A level typed while no tone is heard is not accepted.
        Type("88.5");
        Assert.True(host.Shows("Set it to exactly 100 %, then the sound begins."));

        host.SystemVolume = 1;
        host.Run(2);
        Assert.Equal(new(0, float.NegativeInfinity), Listen());
        // The volume falls after the tone has begun and right before the level is typed, so it has
        // to be looked at again when the level is confirmed.
        host.SystemVolume = 0.9f;
        Type("88.5");
        Assert.True(IsMeasuring("Left earphone"));
        host.Run(2);
        Assert.Equal(new(float.NegativeInfinity), Listen());
        host.SystemVolume = 1;
        // Full volume isn't enough: without headphones the level is refused just the same.
        host.HasHeadphones = false;
        Type("88.5");
        Assert.True(IsMeasuring("Left earphone"));
        host.HasHeadphones = true;
        host.Run(2);
        Type("88.5");
        Assert.True(IsMeasuring("Right earphone"));
        Assert.Equal(new(float.NegativeInfinity, 0), Listen());
    }

    /// <summary>With the levels of two devices, one ear would hear everything up to 33 dB too loud.</summary>
    [Fact]
    public void Both_earphones_are_those_of_one_sound_device()
    {
        Open(calibration);
        host.Press("Begin");
        Type("94");
        // The device changes between the ears, when the left level is already taken for
        // "Headphones".
        host.SoundDevice = "Speakers";
        host.Run(2);
        Assert.Equal(new(float.NegativeInfinity), Listen());
        Assert.True(host.Shows("The sound waits for \"Headphones\"."));
        Assert.False(host.Scenes.GetAll<Button>().Single(button => button is { Running: true, Text: "Play" }).Interactable);
        Type("61");
        Assert.True(host.Shows("You began to measure \"Headphones\", but now \"Speakers\" is heard."));
        host.Press("Ok");
        host.Run(0.5);
        // The left level is given up with the run: nothing is pending, and the default is still in
        // use.
        Assert.Equal(Calibration.Source.Default, Calibration.GetSourceForVerificationPanel());

        // What was typed outlasts a moment without the device, and belongs to it whatever is heard when the last question is answered.
        host.Press("Begin");
        Type("90");
        // This level isn't confirmed yet. It has to stay in the field while the device vanishes,
        // is replaced and comes back.
        host.Type("70");
        foreach (var heard in (string?[])[null, "Headphones", "Speakers"])
        {
            host.SoundDevice = heard;
            host.Run(2);
        }
        host.Press("Finish");
        host.Run(0.5);
        // 90 and 70 are far enough apart for a question, and the device is gone when it is
        // answered. The levels still belong to "Speakers", where both were typed, as the two texts
        // below show.
        host.SoundDevice = null;
        host.Press("Yes");
        host.Run(0.5);
        Assert.Equal(new(90, 70), Calibration.InitiateCalibration());
        host.SoundDevice = "Headphones";
        host.Run(2);
        Assert.True(host.Shows("They belong to another sound device."));
        host.SoundDevice = "Speakers";
        host.Run(2);
        Assert.True(host.Shows("Check some sounds with the meter, then save."));
    }

    [Fact]
    public void Whoever_measures_a_second_frequency_learns_that_it_replaces_the_first()
    {
        Open(calibration);
        Measure("97");
        host.Press("Save");
        Assert.True(host.Shows("Active Profile"));
        SubFrame.Switch(verification, calibration);
        host.Run(0.1);
        Choose("1000 Hz", "2000 Hz");
        Measure("90");
        host.Press("Save");
        host.Run(0.5);
        // The old levels were measured with another tone, so saving asks first and names that
        // tone.
        Assert.True(host.Shows("Replace what you measured with a tone of 1000 Hz?"));
        // 97 - 90 = 7: with the lower measured level, sounds are played that much stronger.
        Assert.True(host.Shows("all of them are 7 dB louder than now."));
        // Escape and "Keep the old one" both leave the new levels pending, so "Save" can ask again
        // after either of them.
        host.PressKey(Key.Escape);
        host.Run(0.5);
        host.Press("Save");
        host.Run(0.5);
        host.Press("Keep the old one");
        host.Run(0.5);
        Assert.Equal(new(97, 97), Calibration.InForce);
        host.Press("Save");
        host.Run(0.5);
        host.Press("Replace it");
        host.Run(0.5);
        Assert.Equal(new(90, 90), Calibration.InForce);

        // Both ears get the same level, which avoids the question about a difference between them.
        void Measure(string level)
        {
            host.Press("Begin");
            for (var ear = 0; ear < 2; ear++) Type(level);
        }
    }

    /// <summary>Tests in dB SPL would go on with guesses.</summary>
    [Fact]
    public void New_levels_can_be_saved_after_a_calibration_for_the_Pod()
    {
        BoxedHeadphones.Calibrate();
        Administrator.LogIn();
        SettingsStore.SetSetting(StandardSettings.SoftwarePod.Name, true);
        Open(verification);
        Choose("1000 Hz", "250 Hz");
        Assert.True(host.Shows("50 dB HL") && host.Shows("The sound level meter should show 68 dB SPL."));
        Assert.True(host.Shows("Levels in dB SPL aren't calibrated."));

        Calibration.FinishCalibration(94, 97);
        // The levels changed behind the open page. Switching from the page to itself opens it
        // again, with the new ones.
        SubFrame.Switch(verification, verification);
        host.Press("Play");
        Assert.Equal(new(50 - 94, 50 - 97), Listen());
        // The Pod's own tones know no other levels.
        Choose("Pure Tone", "Oscillator");
        Assert.True(host.Shows("50 dB HL"));
        // Saving has to work even while the oscillator is chosen, which doesn't use these levels.
        host.Press("Save");
        Assert.Equal(new(94, 97), Calibration.InForce);
    }

    /// <summary>
    /// 91 is in force and 94 is pending, so the first value of a row tells which of them wins. For
    /// the same tone one answer settles it. For another tone, "Yes" leads to a second question, and
    /// that one decides.
    /// </summary>
    [Theory]
    [InlineData(94, "a tone of 1000 Hz", "Yes")]
    [InlineData(91, "a tone of 1000 Hz", "No")]
    [InlineData(94, "a tone of 2000 Hz", "Yes", "Replace it")]
    [InlineData(91, "a tone of 2000 Hz", "Yes", "Keep the old one")]
    public void Whoever_leaves_the_settings_is_asked_about_new_levels(double level, string sound, params string[] answers)
    {
        Calibration.FinishCalibration(91, 91, "a tone of 1000 Hz");
        Calibration.PushCalibrationResults();
        ShellScreens.Register(host.Scenes, [],
        [
            new(SettingFrameMode.Verification, "Sounds", _ => new SoundVerificationPanel()), new(SettingFrameMode.About, "About", _ => new AboutSettings()),
        ], []);
        MenuManager.Show("Settings");
        host.Run(0.5);
        Calibration.FinishCalibration(94, 94, sound);
        host.Press("About");
        host.Press("← Back");
        host.Run(0.5);
        // Escape takes back the wish to leave, so "← Back" has to be pressed again before the
        // answers are given.
        host.PressKey(Key.Escape);
        host.Run(0.5);
        foreach (var answer in answers.Prepend("← Back"))
        {
            // Until the last answer is given, nothing is decided and the new levels are still
            // pending.
            Assert.Equal(Calibration.Source.Results, Calibration.GetSourceForVerificationPanel());
            host.Press(answer);
            host.Run(0.5);
        }
        Assert.Equal((Calibration.Source.Custom, new(level, level)), (Calibration.GetSourceForVerificationPanel(), Calibration.InForce));
    }

    [Fact]
    public void A_loud_sound_waits_for_a_press_of_its_own()
    {
        Calibration.FinishCalibration(91, 91);
        Open(verification);
        host.Press("Play");
        // The sound is already playing and follows the slider at once to 80 - 91 = -11.
        DragLevelTo(80 / 110f);
        Assert.Equal(new(80 - 91), Listen());
        // At 100 dB the same movement stops the sound, and it takes a new press of "Play" to hear
        // it.
        DragLevelTo(100 / 110f);
        Assert.True(host.Shows("Take the headphones off before you press \"Play\"."));
        Assert.Equal(new(float.NegativeInfinity), Listen());
        host.Press("Play");
        Assert.Equal(new(100 - 91), Listen());
        // At this level another sound doesn't begin by itself either.
        Choose("1000 Hz", "2000 Hz");
        Assert.Equal(new(float.NegativeInfinity), Listen());
    }

    [Fact]
    public void A_level_that_the_headphones_dont_reach_is_told_and_not_played()
    {
        Calibration.FinishCalibration(60, 60);
        Open(verification);
        DragLevelTo(1);
        host.Press("Play");
        // 60 dB belong to a tone with an RMS of 1/32. A full-scale sine has an RMS of 0.707, which
        // is 27.1 dB more, and 60 + 27.1 = 87.1.
        Assert.True(host.Shows("Unable to play 110 dB SPL: the headphones reach 87.1 dB SPL at the left ear."));
        Assert.Equal(new(float.NegativeInfinity), Listen());

        // A noise has peaks, and ends before a tone does.
        DragLevelTo(80 / 110f);
        Choose("Pure Tone", "Narrowband");
        host.Press("Play");
        host.Await(() => host.Shows("this noise reaches"));
        // The noise reaches seventy-odd dB, less than the 87.1 of a tone, so 80 is too much for
        // it. The exact number is left open.
        Assert.Contains(host.Texts(), text => text.StartsWith("Unable to play 80 dB SPL: this noise reaches 7"));
    }

    [Fact]
    public void A_saved_calibration_is_deleted_only_after_a_question()
    {
        Calibration.FinishCalibration(90, 90);
        Calibration.PushCalibrationResults();
        // The 90 is saved and the 91 is pending on top of it. "Clear" drops the pending one, and
        // the saved profile shows again.
        Calibration.FinishCalibration(91, 91);
        Open(verification);
        host.Press("Clear");
        // The second round begins by finding the saved profile still active, which shows that
        // "Cancel" deleted nothing.
        foreach (var answer in (string[])["Cancel", "Confirm"])
        {
            Assert.True(host.Shows("Active Profile"));
            host.Run(0.6);
            host.Press("Reset");
            host.Run(0.2);
            host.Press(answer);
        }

        Assert.True(host.Shows("Default Profile"));
    }

    [Fact]
    public void Without_the_Pod_a_calibration_for_it_leaves_the_usual_one_in_force()
    {
        AudiometricCalibration.InitiateCalibration(new TransducerProfile("DD450"));
        // Both ears get values for the oscillator and for all three sets of sounds before the
        // calibration is finalized, so that what is missing below is the Pod and not a value.
        foreach (var ear in (AudioChannel[])[AudioChannel.Left, AudioChannel.Right])
        {
            AudiometricCalibration.PushOscillatorCalibrationValue(60, 1000, ear, 40);
            AudiometricCalibration.PushCalibrationValue(60, AudiometricCalibration.CalibrationSet.PureTone, 1000, ear, 0.001);
            AudiometricCalibration.PushCalibrationValue(60, AudiometricCalibration.CalibrationSet.Narrowband, 1000, ear, 0.001);
            AudiometricCalibration.PushCalibrationValue(60, AudiometricCalibration.CalibrationSet.Broadband, 1000, ear, 0.001);
        }

        AudiometricCalibration.FinalizeCalibrationResults();
        Open(verification);
        host.Run(0.2);
        Assert.True(host.Shows("Could not find a paired pod."));
        host.Press("Ok");
        Assert.True(host.Shows("Default Profile"));
        Choose("Pure Tone", "Oscillator");
        host.Press("Play");
        Assert.True(host.Shows("The oscillator is a part of the Pod, and no Pod is connected."));
    }
}
