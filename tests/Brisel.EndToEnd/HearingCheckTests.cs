using System.Text.Json.Nodes;
using Brisel.Tasks.Psychoacoustic.Tests;

namespace Brisel.EndToEnd;

/// <summary>The app's main job, from the first screen to the thresholds, with somebody whose hearing is known.</summary>
public sealed class HearingCheckTests
{
    /// <summary>The loudest tone of the check, in dB HL.</summary>
    private const double Loudest = 80;

    /// <param name="highest">The threshold at 4000 Hz, in dB HL.</param>
    [Theory]
    [InlineData(1280, 800, 52)]
    [InlineData(1920, 1080, 95)]
    public void The_sample_battery_finds_the_thresholds_of_a_listener(int width, int height, double highest)
    {
        var thresholds = new Dictionary<int, double> { [500] = 13, [1000] = 17, [2000] = 31, [4000] = highest };
        using var device = new NewDevice(width, height);
        var host = device.Host;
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

        var listener = new HearingParticipant(host, thresholds);
        listener.Play(() => host.Shows("Thank you"));
        host.Run(0.5);
        var report = host.Texts().SkipWhile(text => text != "500 Hz").ToArray();
        device.Press("Continue");

        Assert.All(thresholds.Index(), expected =>
        {
            var (place, (frequency, threshold)) = expected;
            var found = Outcomes().Single(outcome => $"{outcome["Name"]}" == $"Hearingcheck{frequency}Hz")["Thresholds"]![0]!["Threshold"];
            Assert.Equal(Math.Min(threshold, Loudest), double.Parse($"{found}"), 5.0);
            Assert.Equal([$"{frequency} Hz", $"{(threshold > Loudest ? "louder than " : "")}{found} dB HL"], report[(2 * place)..(2 * place + 2)]);

            var heard = listener.Diary.Where(trial => trial.Frequency == frequency).ToArray();
            var logged = NewDevice.Records("Ada", 0, $"Hearingcheck{frequency}Hz").Where(trial => !(bool)trial["IsCatch"]!).ToArray();
            Assert.Equal(logged.Length, heard.Length);
            Assert.All(heard.Zip(logged), trial =>
            {
                var level = double.Parse($"{trial.Second["Parameters"]!["Target"]![0]!["Value"]}");
                Assert.Equal(level, trial.First.Left, 0.1);
                Assert.Equal(level, trial.First.Right, 0.1);
            });
        });
        Assert.Contains("Fallback behavior with Audiometric Calibration", Assert.Single(host.Problems).Message);
    }

    private static IEnumerable<JsonNode> Outcomes() =>
        NewDevice.Records("Ada", 0, "BatteryLog").Where(record => $"{record["StageType"]}" == "LocalAssessment");
}
