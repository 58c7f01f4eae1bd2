using System.Text.Json.Nodes;
using Brisel.Tasks.Psychoacoustic.Tests;
using Quarl.Audio;

namespace Brisel.EndToEnd;

/// <summary>The app's main job, from the first screen to the thresholds, with somebody whose hearing is known.</summary>
public sealed class HearingCheckTests
{
    /// <summary>The softest and the loudest tone of the check, in dB HL.</summary>
    private const double Softest = -10, Loudest = 70;

    /// <summary>What is 0 dB HL, in dB SPL.</summary>
    private static readonly Dictionary<int, double> JustHeard = new() { [500] = 11, [1000] = 5.5, [2000] = 4.5, [4000] = 9.5 };

    /// <param name="lowest">The threshold at 500 Hz, in dB HL.</param>
    /// <param name="highest">That at 4000 Hz.</param>
    /// <param name="left">What the left earphone makes of the calibration's tone, in dB SPL.</param>
    [Theory]
    [InlineData(1280, 800, 13, 52, 91, 91)]
    [InlineData(1920, 1080, -20, 95, 101, 88.5)]
    public void The_sample_battery_finds_the_thresholds_of_a_listener(
        int width, int height, double lowest, double highest, double left, double right)
    {
        var thresholds = new Dictionary<int, double> { [500] = lowest, [1000] = 17, [2000] = 31, [4000] = highest };
        using var device = new NewDevice(width, height);
        var host = device.Host;
        Calibration.FinishCalibration(left, right);
        Calibration.PushCalibrationResults();
        host.SystemVolume = 0.5f;
        device.Press("Hearing check", "Start");
        host.Type("Ada");
        device.Press("Continue", "Continue", "Continue");
        Assert.True(host.Shows("turn the volume all the way up"));
        host.SystemVolume = 1;

        foreach (var text in new[] { "Listen", "Did you hear" })
        {
            host.RunUntil(() => host.Shows(text));
            host.Run(0.1);
            device.SavePicture();
        }

        var listener = new HearingParticipant(host, thresholds.ToDictionary(tone => tone.Key, tone => tone.Value + JustHeard[tone.Key]))
        {
            Headphones = (left, right),
        };
        listener.Play(() => host.Shows("Thank you"));
        host.Run(0.5);
        var report = host.Texts().SkipWhile(text => text != "500 Hz").ToArray();
        device.Press("Continue");

        Assert.All(thresholds.Index(), expected =>
        {
            var (place, (frequency, threshold)) = expected;
            var found = Outcomes().Single(outcome => $"{outcome["Name"]}" == $"Hearingcheck{frequency}Hz")["Thresholds"]![0]!["Threshold"];
            var level = double.Parse($"{found}") - JustHeard[frequency];
            Assert.Equal(Math.Clamp(threshold, Softest, Loudest), level, 5.0);
            Assert.Equal(
                [$"{frequency} Hz", $"{(threshold > Loudest ? "louder than " : "")}{level} dB HL{(threshold < Softest ? " or softer" : "")}"],
                report[(2 * place)..(2 * place + 2)]);

            var heard = listener.Diary.Where(trial => trial.Frequency == frequency).ToArray();
            var logged = NewDevice.Records("Ada", 0, $"Hearingcheck{frequency}Hz").Where(trial => !(bool)trial["IsCatch"]!).ToArray();
            Assert.Equal(logged.Length, heard.Length);
            Assert.All(heard.Zip(logged), trial =>
            {
                var played = double.Parse($"{trial.Second["Parameters"]!["Target"]![0]!["Value"]}");
                Assert.Equal(played, trial.First.Left, 0.1);
                Assert.Equal(played, trial.First.Right, 0.1);
            });
        });
        Assert.Empty(host.Problems);
    }

    private static IEnumerable<JsonNode> Outcomes() =>
        NewDevice.Records("Ada", 0, "BatteryLog").Where(record => $"{record["StageType"]}" == "LocalAssessment");
}
