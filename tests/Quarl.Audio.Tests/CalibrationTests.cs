/*
 * Checks how measured headphone levels become amplitude factors, are saved as JSON, come back
 * after a restart and are refused if they are out of range. FinishCalibration holds two levels as
 * Results, and PushCalibrationResults turns them into the Custom source that all sounds use and
 * that is kept in the file. A restart is played through with a second HeadlessHost on the same
 * data folder, followed by another Initialize. Tests that need a certain file write it before they
 * call Initialize, since that is when it is read.
 */
using Quarl.Host;

namespace Quarl.Audio.Tests;

/// <summary>The calibration of each ear in dB SPL.</summary>
public sealed class CalibrationTests : IDisposable
{
    /// <summary>
    /// Field initializers run in this order and before the constructor's body, so the host exists
    /// when the default level is read and when the constructor asks for Folders.Data.
    /// </summary>
    private readonly HeadlessHost host = new();
    private readonly string path;
    private readonly double usual = Calibration.PlatformDefaultCalibration().LevelLeft;

    public CalibrationTests() => path = Path.Combine(Directory.CreateDirectory(Path.Combine(Folders.Data, "System")).FullName, "Calibration.json");

    public void Dispose() => host.Dispose();

    [Fact]
    public void Measured_levels_count_for_all_sounds_once_they_are_saved()
    {
        Calibration.Initialize();
        Calibration.FinishCalibration(101, 95);
        // A sound at the calibrated level gets the factor 0.03125, and each 20 dB less divide it
        // by ten. On the left 81 - 101 = -20 dB gives 0.003125, on the right 81 - 95 = -14 dB
        // gives 0.03125 * 10^(-14/20).
        Assert.Equal((0.003125, 0.03125 * Math.Pow(10, -0.7)), Calibration.GetLevelFactors(81, 81, Calibration.Source.Results));
        // Without a source the levels in force count, and these are still the defaults: results
        // that aren't saved change no other sound.
        Assert.Equal((0.03125, 0.03125), Calibration.GetLevelFactors(usual, usual));

        Assert.True(Calibration.PushCalibrationResults());
        Assert.Equal(Calibration.Source.Custom, Calibration.GetSourceForVerificationPanel());
        using (var later = new HeadlessHost(dataFolder: Folders.Data))
        {
            Calibration.Initialize();
            Assert.Equal(new(101, 95), Calibration.InitiateCalibration());
            Assert.False(Calibration.RecalibrationNeeded);
            Calibration.DropCalibrationResults(Calibration.Source.Custom);
        }

        Assert.DoesNotContain("Custom", File.ReadAllText(path));
    }

    /// <summary>Another one mostly has other headphones. The levels stay in force, but nobody has measured them there.</summary>
    [Fact]
    public void A_calibration_knows_the_sound_device_that_it_was_measured_with()
    {
        File.WriteAllText(path, """{ "Version": 2, "Custom": { "LeftLevel": 101, "RightLevel": 95 } }""");
        Calibration.Initialize();
        host.SoundDevice = "Speakers";
        // One of an earlier version can't tell.
        Assert.True(Calibration.IsCalibrated);
        // The device is noted here and not when the results are pushed. They are pushed with the
        // headphones on, and yet the calibration belongs to the speakers.
        Calibration.FinishCalibration(88, 89);
        host.SoundDevice = "Headphones";
        Calibration.PushCalibrationResults();
        Assert.False(Calibration.IsCalibrated);

        using var later = new HeadlessHost(dataFolder: Folders.Data) { SoundDevice = "Speakers" };
        Calibration.Initialize();
        Assert.True(Calibration.IsCalibrated);
        // Nobody hears anything wrong there.
        later.SoundDevice = null;
        Assert.True(Calibration.IsCalibrated);
        later.SoundDevice = "Headphones";
        Assert.Equal((false, "Speakers", new(88, 89)), (Calibration.IsCalibrated, Calibration.OtherDevice, Calibration.InForce));

        // Windows counts the USB ports that a device has been at.
        later.SoundDevice = "Speakers (Interface 2)";
        Calibration.FinishCalibration(88, 89);
        Calibration.PushCalibrationResults();
        later.SoundDevice = "Speakers (3- Interface 2)";
        Assert.True(Calibration.IsCalibrated);
    }

    /// <summary>Nothing in the file may turn into a level that nobody measured.</summary>
    [Theory]
    [InlineData("""{ "Version": 2, "Custom": { "LeftLevel": 100 } }""")]
    [InlineData("""{ "Version": 2, "Custom": { "LeftLevel": 100, "RightLevel": "NaN" } }""")]
    [InlineData("""{ "Version": 2, "Custom": { "LeftLevel": 100, "RightLevel": 10 } }""")]
    [InlineData("""{ "Version": 2, "Custom": [100, 100] }""")]
    [InlineData("""{ "Custom": { "LeftLevel": 100, "RightLevel": 100 } }""")]
    [InlineData("""{ "Version": 2, "Custom": { "Left""")]
    public void Saved_levels_that_are_no_use_are_ignored_and_asked_for_anew(string saved)
    {
        File.WriteAllText(path, saved);
        Calibration.Initialize();
        // The levels are taken as a pair or not at all: a sound 100 on the left doesn't survive a
        // right one that is missing, no number or, like 10, below the lower limit of 40.
        Assert.True(Calibration.RecalibrationNeeded);
        Assert.Equal((0.03125, 0.03125), Calibration.GetLevelFactors(usual, usual));
    }

    [Fact]
    public void A_damaged_file_is_set_aside_before_a_new_one_is_written()
    {
        File.WriteAllText(path, "{ \"Version");
        Calibration.Initialize();
        Assert.Contains("\"Version\": 2", File.ReadAllText(path));
        // Initialize moves the unreadable text unchanged to the ErrorSystem folder and puts a
        // valid file in its place, so whatever could still be rescued by hand isn't overwritten.
        Assert.Equal("{ \"Version", File.ReadAllText(Path.Combine(Folders.Data, "ErrorSystem", "Calibration.json")));
    }

    [Theory]
    [InlineData(40, true)]
    [InlineData(140, true)]
    [InlineData(39.9, false)]
    [InlineData(140.1, false)]
    [InlineData(double.NaN, false)]
    [InlineData(double.PositiveInfinity, false)]
    public void An_entry_that_no_headphones_can_have_is_refused(double level, bool accepted)
    {
        // Both limits, 40 and 140, are still allowed. NaN needs a case of its own because every
        // comparison with it is false, so a check for "too low or too high" would let it pass. A
        // refused entry throws and leaves the default source in place.
        var failure = Record.Exception(() => Calibration.FinishCalibration(91, level));
        Assert.Equal(accepted, failure is null);
        Assert.Equal(accepted ? Calibration.Source.Results : Calibration.Source.Default, Calibration.GetSourceForVerificationPanel());
    }

    [Fact]
    public void The_limits_are_those_of_the_weaker_ear()
    {
        Calibration.FinishCalibration(80, 91);
        var (limit, ceiling) = Calibration.GetLimitRecommendations(Calibration.Source.Results);
        // The left ear counts with its 80 dB at a factor of 0.03125. Full scale is 20 * log10(32)
        // = 30.103 dB above that, at 110.103 dB. The limit is 20 dB lower, and the ceiling is
        // 3.010 dB lower, which is the RMS level of a full-scale sine. Taking the right ear would
        // make both 11 dB higher.
        Assert.Equal((90.103, 107.093), (Math.Round(limit, 3), Math.Round(ceiling, 3)));
    }

    [Fact]
    public void Tones_have_names_and_frequencies()
    {
        // MAX is the number of tones and no tone itself, so the range stops before it. The names
        // of the others hold their frequencies: _11_200Hz becomes 11200.
        var tones = Enumerable.Range(0, (int)Calibration.Tone.MAX).Select(tone => (Calibration.Tone)tone).ToArray();
        Assert.All(tones, tone => Assert.Equal(
            Calibration.GetFrequency(tone),
            double.Parse(tone.ToString().Replace("_", "").Replace("Hz", ""))));
        Assert.Equal("11.2 kHz", Calibration.GetToneName(Calibration.Tone._11_200Hz));
        // An unknown tone doesn't throw but gets an empty name and 100 Hz. Both methods are given
        // MAX here, yet the problem is logged once.
        Assert.Equal(("", 100), (Calibration.GetToneName(Calibration.Tone.MAX), Calibration.GetFrequency(Calibration.Tone.MAX)));
        Assert.Single(host.Problems, problem => problem.Message == "Unexpected Tone: MAX");
    }
}
