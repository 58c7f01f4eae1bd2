/*
 * Checks how measured levels are collected, stored, selected and turned into the RMS or
 * attenuation for a hearing level. The calibration is static and keeps its state between calls, so
 * the constructor creates the host first, then loads the threshold tables and initializes the
 * calibration from the host's data folder. A run goes from InitiateCalibration over pushed values
 * to FinalizeCalibrationResults; Measure does the first two steps. Tests of a restart open a
 * second host on the same data folder and call Initialize again, so that what they read afterwards
 * comes from the files.
 */
using System.Text.Json.Nodes;
using Quarl.Audio.Audiometry;
using Quarl.Audio.Synthesis;
using Quarl.Host;
using static Quarl.Audio.Audiometry.AudiometricCalibration;

namespace Quarl.Audio.Tests;

public sealed class AudiometricCalibrationTests : IDisposable
{
    private readonly HeadlessHost host = new();

    public AudiometricCalibrationTests()
    {
        RETSPLManager.DeserializeAll();
        Initialize();
    }

    private static TransducerProfile Headphones => RETSPLManager.GetRETSPL("DD450")!;

    private static string Settings => Path.Combine(Folders.Data, "System", "AudiometricCalibration.json");

    private static string Calibrations => Path.Combine(Folders.Data, "Calibration");

    public void Dispose() => host.Dispose();

    /// <summary>
    /// Begins a calibration and gives both ears one oscillator value and one level in each of the
    /// sets, but doesn't finalize it. The ears differ, 0.001 on the left and 0.002 on the right, so
    /// that a mix-up of channels shows. Sets that aren't passed stay without a measurement, which
    /// makes the calibration incomplete.
    /// </summary>
    private static void Measure(params CalibrationSet[] sets)
    {
        InitiateCalibration(Headphones);
        foreach (var ear in (AudioChannel[])[AudioChannel.Left, AudioChannel.Right])
        {
            PushOscillatorCalibrationValue(40, 1000.7, ear, 20);
            foreach (var set in sets) PushCalibrationValue(60, set, 1000, ear, ear == AudioChannel.Left ? 0.001 : 0.002);
        }
    }

    [Fact]
    public void Without_a_calibration_the_nominal_levels_hold()
    {
        Assert.False(IsCalibrationReady());
        // 0.0003125 is 0.03125 lowered by 40 dB.
        Assert.Equal(0.0003125, GetLevelRMS(70, CalibrationSet.PureTone, 1000, AudioChannel.Left), 1e-12);
        Assert.Equal(60, GetOscillatorAttenuation(70, 1000, AudioChannel.Right));
        // Two levels were asked for by now, but the fallback is reported only once.
        Assert.Equal("Fallback behavior with Audiometric Calibration for Source: Custom", Assert.Single(host.Problems).Message);
        Assert.Equal("""{"Version":1}""", JsonNode.Parse(File.ReadAllText(Settings))!.ToJsonString());
        Assert.Throws<InvalidOperationException>(() => GetLevelSPL(Source.Custom, 1000, 20));
    }

    /// <summary>Nominal levels take 90 dB HL to be 71 dB SPL with usual headphones. Some are louder by 30 dB and more.</summary>
    [Theory]
    [InlineData(91, 91, true)]
    [InlineData(109, 109, true)]
    [InlineData(91, 111, false)]
    [InlineData(125, 91, false)]
    public void Nominal_levels_are_safe_with_loud_headphones_too(double left, double right, bool safe)
    {
        // The louder ear decides. Nominally 90 dB HL is 71 dB SPL with headphones that give 91, so
        // 109 makes it 71 + 18 = 89, just within the limit of 90, and 111 makes it 91, which is
        // refused.
        Calibration.FinishCalibration(left, right);
        Calibration.PushCalibrationResults();
        var failure = Record.Exception(() => Regulate(safetyLimit: true));
        Assert.Equal(safe, failure is null);
        if (!safe) Assert.StartsWith("Tried to exceed safety limit of 90dB SPL", Assert.IsType<StreamCompositionException>(failure).Message);
        // Without the limit, the same level must pass with all of these headphones; an exception
        // here would fail the test.
        Regulate(safetyLimit: false);

        static void Regulate(bool safetyLimit) =>
            LevelRegulation.GetAmplitudeFactors(90, CalibrationSet.PureTone, 1000, out _, out _, safetyLimit: safetyLimit);
    }

    [Fact]
    public void A_calibration_that_cant_be_written_isnt_finished_and_can_be_later()
    {
        Measure(CalibrationSet.PureTone, CalibrationSet.Narrowband, CalibrationSet.Broadband);
        // A folder with the name that the calibration file is going to have makes writing it fail.
        var inTheWay = Directory.CreateDirectory(Path.Combine(Calibrations, "Calibration_26_01_05_09_00_00.json"));
        Assert.Throws<IOException>(() => FinalizeCalibrationResults());
        Assert.False(HasCalibrationProfile());
        // The measured values must survive the failure, because the second attempt below finalizes
        // them without measuring again.
        Assert.NotNull(GetIncompleteCalibration());

        inTheWay.Delete();
        Assert.Empty(FinalizeCalibrationResults());
        Assert.True(HasCalibrationProfile());
    }

    [Fact]
    public void A_finished_calibration_is_selected_now_and_at_the_next_start()
    {
        Measure(CalibrationSet.PureTone, CalibrationSet.Narrowband, CalibrationSet.Broadband);
        // An attenuation of 20 dB is a factor of 0.1, and a sine at full scale has an RMS of 1 /
        // sqrt(2). The value was pushed for 1000.7 Hz and is found at 1000 Hz.
        Assert.Equal(0.1 / Math.Sqrt(2), GetIncompleteCalibration()!.Oscillator!.GetRMS(1000, 40, AudioChannel.Left), 1e-12);
        Assert.True(File.Exists(CalibrationProgressFilePath));

        Assert.Empty(FinalizeCalibrationResults());
        SubmitMicCalibrationOffset(62, 70);
        Assert.False(File.Exists(CalibrationProgressFilePath));
        Assert.Equal("Calibration_26_01_05_09_00_00.json", Path.GetFileName(Assert.Single(Directory.GetFiles(Calibrations))));

        using var later = new HeadlessHost(dataFolder: Folders.Data);
        Initialize();
        // The right ear got 0.002 at 60 dB HL. Broadband noise has no frequency of its own, so NaN
        // is passed and the measured level still found.
        Assert.Equal(0.002, GetLevelRMS(60, CalibrationSet.Broadband, double.NaN, AudioChannel.Right));
        // 20 dB HL plus the threshold of 5.5 dB at 1000 Hz.
        Assert.Equal(25.5, GetLevelSPL(Source.Custom, 1000, 20));
        // The submitted pair 62 and 70 gives an offset of 8 dB, which turns 50 into 58.
        Assert.Equal((58, false), (GetCorrectedMicLevel(50), NeedsNewMicCalibration));
        // OtherDevice is null as long as the sound device is the one that was calibrated. After a
        // change it names the calibrated one, not the new one.
        Assert.Null(OtherDevice);
        later.SoundDevice = "Speakers";
        Assert.Equal("Headphones", OtherDevice);
        Assert.True(IsSelectedHistoricCalibrationProfile(0));
        Assert.Empty(later.Problems);
    }

    [Fact]
    public void An_incomplete_calibration_is_kept_but_not_selected_and_can_be_gone_on_with_after_a_restart()
    {
        Measure(CalibrationSet.PureTone);
        // Finalizing returns the names of the sets that lack a measurement. The result is written
        // nevertheless, as the restart below finds one profile, but it can't be selected, not even
        // explicitly.
        Assert.Equal(["narrowband noise", "broadband noise"], FinalizeCalibrationResults());
        Assert.False(HasCalibrationProfile());
        Assert.Throws<ArgumentException>(() => SetCustomCalibration(0));

        using var later = new HeadlessHost(dataFolder: Folders.Data);
        Initialize();
        Assert.Equal(1, NumHistoricCalibrationProfiles());
        // Passing the incomplete calibration instead of headphones goes on with it: the pure tones
        // measured before the restart count, and only the two missing sets are pushed.
        InitiateCalibration(GetIncompleteCalibration()!);
        foreach (var ear in (AudioChannel[])[AudioChannel.Left, AudioChannel.Right])
        {
            PushCalibrationValue(60, CalibrationSet.Narrowband, 1000, ear, 0.001);
            PushCalibrationValue(60, CalibrationSet.Broadband, 0, ear, 0.001);
        }

        Assert.Empty(FinalizeCalibrationResults());
        Assert.True(HasCalibrationProfile());
        // The completed calibration takes the place of the incomplete one instead of adding a
        // second file.
        Assert.Single(Directory.GetFiles(Calibrations));
    }

    [Fact]
    public void What_was_added_to_a_calibration_with_gaps_outlasts_the_beginning_of_another_one()
    {
        Measure(CalibrationSet.PureTone, CalibrationSet.Narrowband, CalibrationSet.Broadband);
        FinalizeCalibrationResults(select: false);
        SetCustomCalibration(0);
        InitiateCalibration(GetIncompleteCalibration()!);
        // Only the left ear gets this value, and nothing finalizes it. It must be kept all the
        // same when Measure begins another calibration below.
        PushCalibrationValue(60, CalibrationSet.PureTone, 8000, AudioChannel.Left, 0.005);
        host.Run(1);
        Measure(CalibrationSet.PureTone);

        using var later = new HeadlessHost(dataFolder: Folders.Data);
        Initialize();
        // After the restart, the selected calibration and the one begun last are two different
        // ones; the value at 8000 Hz belongs to the selected one.
        Assert.NotSame(GetCustomCalibration(), GetIncompleteCalibration());
        Assert.Equal(0.005, GetLevelRMS(60, CalibrationSet.PureTone, 8000, AudioChannel.Left));
    }

    [Fact]
    public void A_run_that_was_broken_off_is_found_again_and_bad_files_hurt_nobody()
    {
        Measure(CalibrationSet.PureTone);
        // Another one begins, but is broken off before its first level.
        host.SoundDevice = "Speakers";
        InitiateCalibration(Headphones);
        File.WriteAllText(Path.Combine(Calibrations, "Calibration_1.json"), """{ "CalibrationDate": "yesterday" }""");
        File.WriteAllText(Path.Combine(Calibrations, "Calibration_2.json"), "{");
        // The settings now point to a file whose date can't be read, so the start has to cope with
        // a selected calibration that fails to load.
        File.WriteAllText(Settings, """{ "Version": 1, "Current": "Calibration_1.json" }""");

        using var later = new HeadlessHost(dataFolder: Folders.Data);
        Initialize();
        Assert.Equal(0, NumHistoricCalibrationProfiles());
        // The second run had no level yet, so it didn't replace the first one: both the value and
        // the device are those of the run on the headphones.
        Assert.Equal(0.001, GetIncompleteCalibration()!.PureTone.GetRMS(1000, 60, AudioChannel.Left));
        Assert.Equal("Headphones", GetIncompleteCalibration()!.Device);
        Assert.Contains(later.Problems, problem => problem.Message.StartsWith("Unable to load calibration file: "));
    }

    [Fact]
    public void Levels_and_frequencies_between_the_measured_ones_are_read_off_the_lines()
    {
        var tones = new FrequencyCollection();
        // Points are set out of order, and the one at 50 dB has a value for the right ear only.
        // The levels must come out sorted, and the left ear must be read across that gap.
        tones.SetCalibrationPoint(1000, 60, AudioChannel.Left, 0.1);
        tones.SetCalibrationPoint(1000, 40, AudioChannel.Left, 0.01);
        tones.SetCalibrationPoint(1000, 50, AudioChannel.Right, 0.5);
        tones.SetCalibrationPoint(4000, 40, AudioChannel.Left, 0.03);
        double RMS(double frequency, double level) => Math.Round(tones.GetRMS(frequency, level, AudioChannel.Left), 6);

        // Between levels the line is straight in dB: at 50 it gives sqrt(0.01 * 0.1) = 0.031623.
        // Beyond the ends it goes on by a factor of 10 for 20 dB, so 20 gives 0.001 and 80 gives
        // 1.
        Assert.Equal([40, 50, 60], tones.Points[0].Levels.Points.Select(point => point.LevelHL));
        Assert.Equal(
            [0.01, 0.031623, 0.1, 0.001, 1], (double[])[RMS(1000, 40), RMS(1000, 50), RMS(1000, 60), RMS(1000, 20), RMS(1000, 80)]);
        // Between frequencies the RMS is linear over octaves: 2000 Hz lies half-way from 1000 to
        // 4000, so it gives (0.01 + 0.03) / 2 = 0.02. Outside the measured range, the nearest
        // value holds.
        Assert.Equal([0.01, 0.02, 0.03], (double[])[RMS(100, 40), RMS(2000, 40), RMS(9000, 40)]);
        // The right ear has no value at 4000 Hz. The result is NaN, although the ear was measured
        // at 1000 Hz.
        Assert.Equal(double.NaN, tones.GetRMS(4000, 40, AudioChannel.Right));
        Assert.Equal((5.5, 30.5, 56), (Headphones.GetRETSPL(1000), Headphones.GetRETSPL(100), Headphones.GetRETSPL(20000)));
    }

    /// <summary>A calibration is complete with a single frequency. Its RMS for 50 dB HL at 125 Hz would be 75 dB HL at 1000 Hz.</summary>
    [Theory]
    [InlineData(125)]
    [InlineData(1000)]
    [InlineData(2500)]
    [InlineData(16000)]
    public void A_frequency_that_wasnt_measured_gets_its_own_hearing_level(double frequency)
    {
        // Pure tones are left out here, because Measure would add 1000 Hz, one of the frequencies
        // that have to be derived from 125 and 8000 Hz.
        Measure(CalibrationSet.Narrowband, CalibrationSet.Broadband);
        foreach (var measured in (double[])[125, 8000])
        {
            // Headphones that give 91 dB SPL everywhere.
            var rms = Calibration.TargetRms * Math.Pow(10, (Headphones.GetSPL(measured, 50) - 91) / 20);
            PushCalibrationValue(50, CalibrationSet.PureTone, measured, AudioChannel.Left, rms);
            PushCalibrationValue(50, CalibrationSet.PureTone, measured, AudioChannel.Right, rms);
        }

        FinalizeCalibrationResults();
        // This turns the RMS back into the sound pressure that such headphones give. For 1000 Hz
        // it must be 50 + 5.5 = 55.5 dB SPL; the RMS of 125 Hz taken over unchanged would give
        // 80.5.
        var heard = 91 + RMSToDB(GetLevelRMS(50, CalibrationSet.PureTone, frequency, AudioChannel.Left) / Calibration.TargetRms);
        Assert.Equal(50 + Headphones.GetRETSPL(frequency), heard, 1e-9);
    }

    /// <summary>An RMS of 0.1 is about 100 dB SPL, whatever the file says.</summary>
    [Theory]
    [InlineData(0.1)]
    [InlineData(-0.0001)]
    [InlineData(0)]
    public void A_measurement_that_no_headphones_can_give_plays_nothing(double rms)
    {
        Measure(CalibrationSet.PureTone, CalibrationSet.Narrowband, CalibrationSet.Broadband);
        PushCalibrationValue(30, CalibrationSet.PureTone, 4000, AudioChannel.Left, rms);
        // The right ear gets a plausible value, so only the left one is out of range.
        PushCalibrationValue(30, CalibrationSet.PureTone, 4000, AudioChannel.Right, 0.0001);
        PushOscillatorCalibrationValue(30, 4000, AudioChannel.Left, ConvertOscillatorRMSToAttenuation(rms));
        // The calibration still counts as complete. The bad value shows only when it is used: as
        // NaN for the oscillator and as an exception for a stream.
        Assert.Empty(FinalizeCalibrationResults());
        Assert.Equal(double.NaN, GetOscillatorAttenuation(20, 4000, AudioChannel.Left));
        Assert.Contains("Calibrate the headphones again", Assert.Throws<StreamCompositionException>(
            () => new SineWave(1, 4000).AudiometricRegulate(20, CalibrationSet.PureTone, 4000).GetChannelRMS()).Message);
    }

    [Fact]
    public void While_it_is_being_made_a_calibration_makes_the_best_of_what_it_has()
    {
        InitiateCalibration(Headphones);
        // Asks the calibration in progress for 60 dB HL at the right ear. Below, only the left ear
        // has a pure tone, so the answers have to be carried over from the other ear, another set
        // and another frequency.
        double Estimate(CalibrationSet set, double frequency) => EstimateRMS(Source.Results, set, frequency, 60, AudioChannel.Right);
        // Nothing is measured yet, so the estimate comes from the threshold table. Broadband noise
        // is given 4.5 dB, the threshold at 2000 Hz, and 60 dB HL lies 26.5 dB below 91.
        Assert.Equal(0.03125 * Math.Pow(10, (4.5 + 60 - 91) / 20), Estimate(CalibrationSet.Broadband, double.NaN), 1e-12);
        Assert.Equal(64.5, EstimateOscillatorAttenuation(Source.Results, 1000, 60, AudioChannel.Left));

        PushCalibrationValue(60, CalibrationSet.PureTone, 1000, AudioChannel.Left, 0.003);
        // The thresholds at 2000 and 500 Hz are 1 dB lower and 5.5 dB higher than at 1000 Hz.
        Assert.Equal(0.003 * Math.Pow(10, -1 / 20.0), Estimate(CalibrationSet.Broadband, double.NaN), 1e-12);
        Assert.Equal(0.003 * Math.Pow(10, 5.5 / 20), Estimate(CalibrationSet.Narrowband, 500), 1e-12);
        PushOscillatorCalibrationValue(60, 1000, AudioChannel.Right, 33);
        // The oscillator was measured at the right ear only, and its 33 dB are taken for the left
        // one too.
        Assert.Equal(33, EstimateOscillatorAttenuation(Source.Results, 1000, 60, AudioChannel.Left), 1e-9);
        Assert.Throws<InvalidOperationException>(() => EstimateRMS(Source.Default, CalibrationSet.PureTone, 1000, 60, AudioChannel.Left));
    }

    /// <summary>An ear without a measurement used to get the sound as it is, at full scale.</summary>
    [Fact]
    public void An_ear_that_wasnt_measured_hears_nothing()
    {
        InitiateCalibration(Headphones);
        PushCalibrationValue(60, CalibrationSet.PureTone, 1000, AudioChannel.Left, 0.001);
        var tone = new SineWave(1, 1000);
        // The safety limit is off, so only missing measurements and full scale can stop a level
        // here.
        void Regulate(IQuarlStream stream, double level, out double left, out double right) => LevelRegulation.GetRMSScalingFactors(
            stream, level, CalibrationSet.PureTone, 1000, out left, out right, Source.Results, safetyLimit: false);

        // A tone with one channel goes to both ears, so the missing right level stops it. The tone
        // put on the left channel below needs no level for the right ear.
        Assert.Equal(
            "Unable to play 60 dB HL: the calibration has no level for the right ear. Calibrate the headphones again.",
            Assert.Throws<StreamCompositionException>(() => Regulate(tone, 60, out _, out _)).Message);
        Assert.Throws<StreamCompositionException>(() => LevelRegulation.GetAmplitudeFactors(
            60, CalibrationSet.Broadband, 0, out _, out _, Source.Results));

        Regulate(tone.SelectiveUpChannel(AudioChannel.Left), 60, out var left, out _);
        // A sine of amplitude 1 has an RMS of 1 / sqrt(2), so reaching 0.001 takes a factor of
        // 0.001 * sqrt(2).
        Assert.Equal(0.001 * Math.Sqrt(2), left, 1e-9);
        // That factor leaves 57.0 dB up to full scale, so the left ear reaches 60 + 57.0 = 117.0
        // dB HL.
        Assert.Equal(
            "Unable to play 120 dB HL: the headphones reach 117.0 dB HL at the left ear.",
            Assert.Throws<StreamCompositionException>(() => Regulate(tone.SelectiveUpChannel(AudioChannel.Left), 120, out _, out _)).Message);
    }

    [Fact]
    public void A_check_is_kept_with_what_was_measured()
    {
        Measure(CalibrationSet.PureTone, CalibrationSet.Narrowband, CalibrationSet.Broadband);
        FinalizeCalibrationResults();
        // A check has to be initiated first; even a finished calibration takes no validation
        // values before that.
        Assert.Throws<InvalidOperationException>(() => PushValidationValue(60, CalibrationSet.PureTone, 1000, AudioChannel.Left, 0.1, 61));
        InitiateValidation(Headphones);
        PushValidationValue(60, CalibrationSet.PureTone, 1000, AudioChannel.Left, 0.001, 61);
        PushValidationValue(40, CalibrationSet.PureTone, 1000, AudioChannel.Left, 0.0001, 40.5);
        PushOscillatorValidationValue(60, 1000.5, AudioChannel.Right, 35, 59);
        FinalizeValidationResults();

        using var later = new HeadlessHost(dataFolder: Folders.Data);
        Initialize();
        var check = GetValidationResults()!;
        // The level of 60 was pushed first, but the points are sorted by the attempted level.
        Assert.Equal([40, 60], check.PureTone.Points[0].Levels.Points.Select(point => point.AttemptedLevelHL));
        // The right ear wasn't checked at this point, so its level is NaN and not zero.
        Assert.Equal((0.001, 61, double.NaN), (check.PureTone.Points[0].Levels.Points[1].LeftExpectedRMS,
            check.PureTone.Points[0].Levels.Points[1].LeftLevelHL, check.PureTone.Points[0].Levels.Points[1].RightLevelHL));
        Assert.Equal((1000.5, 35), (check.Oscillator!.Points[0].Frequency, check.Oscillator.Points[0].Levels.Points[0].RightExpectedRMS));
    }

    [Fact]
    public void Tables_of_thresholds_are_filed_by_the_names_of_the_headphones()
    {
        var folder = Path.Combine(Folders.Data, "RETSPLs");
        File.WriteAllText(Path.Combine(folder, "a.json"), new TransducerProfile("New Name", new RETSPLEntry(1000, 5)).Serialize().ToJsonString());
        File.WriteAllText(Path.Combine(folder, "b.json"), new TransducerProfile("New Name", new RETSPLEntry(1000, 6)).Serialize().ToJsonString());
        RETSPLManager.DeserializeAll();

        // Both files claim the same name. One keeps it, the other gets a number, and the files are
        // renamed to match, without spaces.
        Assert.Equal(["DD450", "New Name", "New Name (1)"], RETSPLManager.GetRETSPLNames().Order());
        Assert.Equal(["DD450.json", "NewName(1).json", "NewName.json"], Directory.GetFiles(folder).Select(Path.GetFileName).Order());
        Assert.Equal(29, Headphones.RETSPLs.Count);
        // A name that is taken is only replaced on request; otherwise the caller is told to ask.
        Assert.Equal(IO.SaveDataResult.OverwriteQuery, RETSPLManager.AddRETSPL(new("DD450")));
        Assert.Equal(IO.SaveDataResult.Overwritten, RETSPLManager.AddRETSPL(new("New Name", new RETSPLEntry(1000, 7)), replace: true));
        Assert.Contains("7", File.ReadAllText(Path.Combine(folder, "NewName.json")));
    }

    [Theory]
    [InlineData("DD450", "DD450 (copy)", "DD450 - Copy", "Copy of DD450")]
    [InlineData("New Name", "Backup")]
    public void Copies_of_a_table_of_thresholds_leave_the_original_its_name(string headphones, params string[] copies)
    {
        // The original is the file named like its headphones, without spaces. Some copies sort
        // before it and others after it, so the order of the files can't decide who keeps the
        // name.
        Write(headphones.Replace(" ", ""), threshold: 7);
        foreach (var copy in copies) Write(copy, threshold: 5);
        // By the second start, the copies have names of their own.
        for (var start = 0; start < 2; start++)
        {
            RETSPLManager.DeserializeAll();
            Assert.Equal(7, RETSPLManager.GetRETSPL(headphones)!.GetRETSPL(1000));
        }

        // Each file holds the same name inside, so only the file name tells the original from its
        // copies, and the threshold, 7 or 5, shows which one was taken.
        void Write(string file, double threshold) => File.WriteAllText(
            Path.Combine(Folders.Data, "RETSPLs", $"{file}.json"),
            new TransducerProfile(headphones, new RETSPLEntry(1000, threshold)).Serialize().ToJsonString());
    }
}
