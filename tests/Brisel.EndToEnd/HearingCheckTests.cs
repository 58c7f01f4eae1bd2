/*
 * Runs the hearing check with a simulated Listener whose thresholds are known, and compares them
 * with the report, the logs and the sounds that were played. Listener thresholds and logged levels
 * are in dB SPL, while the report is in dB HL; JustHeard and TonesAboveSound convert between them.
 * Other tests cover people who answer to silence, hear nothing or want a break. Two work on the
 * assessments directly, without the screens, to check the length of silence and the ends of the
 * search.
 */
using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Stimuli;
using Brisel.Tasks.Psychoacoustic;
using Brisel.Testing;
using Quarl.Audio;
using Quarl.Parameters;

namespace Brisel.EndToEnd;

/// <summary>The app's main job, from the first screen to the thresholds, with somebody whose hearing is known.</summary>
public sealed class HearingCheckTests
{
    /// <summary>The softest and the loudest tone of the check, in dB HL.</summary>
    private const double Softest = -10, Loudest = 70;

    /// <summary>How much louder the tones are than the whole sound with its pauses, whose level is set.</summary>
    private const double TonesAboveSound = 1.125;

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
        // These are in dB HL. The second case goes beyond the check's range at both ends, with -20
        // at 500 Hz and 95 at 4000 Hz.
        var thresholds = new Dictionary<int, double> { [500] = lowest, [1000] = 17, [2000] = 31, [4000] = highest };
        using var device = new NewDevice(width, height);
        var host = device.Host;
        Calibration.FinishCalibration(left, right);
        Calibration.PushCalibrationResults();
        // At half volume the app has to ask for more. The volume goes up once that request has
        // been seen, since the levels compared below depend on it.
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
            device.Look();
        }

        // The listener judges in dB SPL, so 17 dB HL at 1000 Hz becomes 17 + 5.5 = 22.5.
        var listener = new Listener(host)
        {
            Threshold = frequency => thresholds[Nominal(frequency)] + JustHeard[Nominal(frequency)],
            Headphones = (left, right),
        };
        listener.Play(() => host.Shows("Thank you"));
        host.Run(0.5);
        // The report is read before Continue leaves it. From "500 Hz" on, the texts come in pairs
        // of frequency and result, so 1000 Hz, at place 1, has the texts 2 and 3.
        var report = host.Texts().SkipWhile(text => text != "500 Hz").ToArray();
        device.Press("Continue");

        Assert.All(thresholds.Index(), expected =>
        {
            var (place, (frequency, threshold)) = expected;
            var found = Outcomes().Single(outcome => $"{outcome["Name"]}" == $"Hearingcheck{frequency}Hz")["Thresholds"]![0]!["Threshold"];
            // Turns the logged level into dB HL. At 1000 Hz, 24.375 becomes 24.375 + 1.125 - 5.5 =
            // 20.
            var level = double.Parse($"{found}") + TonesAboveSound - JustHeard[frequency];
            // A threshold outside the range can't be found, so the nearest end is expected: 95
            // counts as 70 and -20 as -10.
            Assert.Equal(Math.Clamp(threshold, Softest, Loudest), level, 5.0);
            Assert.Equal(
                [$"{frequency} Hz", $"{(threshold > Loudest ? "louder than " : "")}{level} dB HL{(threshold < Softest ? " or softer" : "")}"],
                report[(2 * place)..(2 * place + 2)]);

            var heard = listener.Diary.Select(trial => trial.Sound).OfType<HeardSound>().Where(sound => Nominal(sound.Frequency) == frequency).ToArray();
            var logged = NewDevice.Records("Ada", 0, $"Hearingcheck{frequency}Hz").Where(trial => !(bool)trial["IsCatch"]!).ToArray();
            // Zip would silently stop at the shorter list, so the lengths are compared first.
            // Silent trials are left out of both lists.
            Assert.Equal(logged.Length, heard.Length);
            Assert.All(heard.Zip(logged), trial =>
            {
                var played = double.Parse($"{trial.Second["Parameters"]!["Target"]![0]!["Value"]}") + TonesAboveSound;
                // Both ears have to get the logged level, even in the case where the earphones
                // differ by 12.5 dB.
                Assert.Equal(played, trial.First.Left, 0.1);
                Assert.Equal(played, trial.First.Right, 0.1);
            });
        });
        Assert.Empty(host.Problems);
    }

    /// <summary>They would be given thresholds otherwise, and very good ones.</summary>
    /// <param name="lapseRate">The share of questions that are answered by a coin.</param>
    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void Whoever_hears_tones_in_silence_is_told_that_nothing_was_measured(double lapseRate)
    {
        using var device = new NewDevice(1280, 800);
        device.Press("Hearing check", "Start");
        device.Host.Type("Ada");
        device.Press("Continue", "Continue");
        var listener = new Listener(device.Host) { Headphones = (91, 91), Threshold = _ => -100, HearsSilence = true, LapseRate = lapseRate };
        // Answering Yes to silence brings up a warning, and with this skill the listener goes on
        // past it to the end.
        listener.Learn(new Acknowledging());
        listener.Play(() => device.Host.Shows("Thank you"));
        device.Host.Run(0.5);
        device.Look();
        Assert.True(device.Host.Shows("you often pressed Yes when there was nothing to hear"));
        Assert.DoesNotContain(device.Host.Texts(), text => text.Contains("dB HL"));
    }

    /// <summary>Whoever notices that the question comes sooner after silence is never caught.</summary>
    [Fact]
    public void Silence_takes_as_long_as_the_sounds_among_which_it_comes()
    {
        using var device = new NewDevice(1280, 800);
        var tests = FindTestsWithSilence();
        Assert.Equal(5, tests.Length);
        Assert.All(tests, test =>
        {
            var sounds = test.Begin(new(), 2);
            sounds.BuildSet(true, false);
            // With unequal lengths, the wait before the question would tell people which of the
            // two they had been given.
            Assert.Equal(sounds.GetClip(0).Duration(), sounds.GetClip(1).Duration());
        });
    }

    /// <summary>"Even the loudest sound wasn't heard" is true only if it was played.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void The_search_goes_to_both_ends_of_its_steps(bool hears)
    {
        using var device = new NewDevice(1280, 800);
        Assert.All(FindTestsWithSilence(), test =>
        {
            test.Begin(new(), 1);
            // The same answer every time drives the search to one end: hearing everything to the
            // lowest level, hearing nothing to the highest.
            var algorithm = ((YesNoTask)test.TaskConfiguration).Algorithm;
            while (!algorithm.IsDone()) algorithm.SubmitTrialResult(hears);
            var (lowest, highest) = ((INumberParameterTemplate)test.Templates.Synchronize().Single()).FindRange()!.Value;
            Assert.Equal(hears ? lowest : highest, double.Parse($"{test.PopulateOutputs(new())[0]!["Threshold"]}"));
        });
    }

    /// <summary>Maybe a wheel at the headphones was at zero.</summary>
    [Fact]
    public void Whoever_hears_nothing_isnt_told_a_threshold()
    {
        using var device = new NewDevice(1280, 800);
        device.Press("Hearing check", "Start");
        device.Host.Type("Ada");
        device.Press("Continue", "Continue");
        // No tone reaches 200 dB, so the listener answers No throughout.
        new Listener(device.Host) { Headphones = (91, 91), Threshold = _ => 200 }.Play(() => device.Host.Shows("Thank you"));
        device.Host.Run(0.5);
        device.Look();
        Assert.True(device.Host.Shows("You heard none of the tones. Did the headphones work? If they did, please have your hearing tested."));
        Assert.DoesNotContain(device.Host.Texts(), text => text.Contains("dB HL"));
    }

    [Fact]
    public void Whoever_asks_for_a_break_gets_one_and_then_hears_the_same_tones_again()
    {
        using var device = new NewDevice(1280, 800);
        var host = device.Host;
        // The battery with the tones isn't offered on the first screen, although
        // FindTestsWithSilence can load it by name.
        Assert.False(host.Shows("Hearing check tones"));
        device.Press("Hearing check", "Start");
        host.Type("Ada");
        device.Press("Continue", "Continue");

        // Who hears now better and now worse keeps the search going until silence has come often enough.
        var imaginative = new Listener(host) { Headphones = (91, 91), HearsSilence = true };
        // The threshold changes with the number of trials so far: 10 after an even number and 50
        // after an odd one.
        imaginative.Threshold = _ => imaginative.Diary.Count % 2 == 0 ? 10 : 50;
        imaginative.Play(() => host.Shows("There was nothing to hear"));
        host.Run(8 + 6);
        device.Press("Continue");
        Assert.True(host.Shows("Are you ready to continue?"));
        device.Press("No");
        host.RunUntil(() => host.Shows("Take a break"));
        host.Run(0.5);
        device.Press("Continue");

        new Listener(host) { Headphones = (91, 91), Threshold = frequency => JustHeard[Nominal(frequency)] + 18 }.Play(() => host.Shows("Thank you"));
        host.Run(0.5);
        // Who hears from 18 dB HL is reported at 20 for each of the four frequencies, so nothing
        // of the disturbed first attempt is left in the report.
        Assert.Equal(Enumerable.Repeat("20 dB HL", 4), host.Texts().Where(text => text.EndsWith("dB HL")));
        device.Press("Continue");
        // 1000 Hz is there twice, because the attempt before the break is logged as well as its
        // repetition.
        Assert.Equal(["1000", "1000", "2000", "4000", "500"], Outcomes().Select(outcome => $"{outcome["ScriptContext"]!["tone"]}"));
    }

    /// <summary>
    /// Gathers the shared assessments and those inside the battery of tones. Stages of another kind
    /// become null, which the pattern drops together with tasks that have no catch trials.
    /// </summary>
    private static AssessmentInfo[] FindTestsWithSilence() =>
    [
        .. from test in AssessmentSerialization.GetSharedAssessmentNames().Select(AssessmentSerialization.GetSharedAssessment)
               .Concat(BatterySerialization.GetBattery("Hearing check tones")!.Stages.Select(stage => (stage as LocalAssessmentStageInfo)?.AssessmentInfo))
           where test?.TaskConfiguration is YesNoTask { CatchTrialScheme: CatchTrialsOn }
           select test,
    ];

    /// <summary>A short tone is never quite at its frequency.</summary>
    private static int Nominal(double frequency) => (int)Math.Round(frequency / 10) * 10;

    /// <summary>
    /// Yields one record for each assessment in Ada's battery log, in the order in which the log
    /// has them.
    /// </summary>
    private static IEnumerable<JsonNode> Outcomes() =>
        NewDevice.Records("Ada", 0, "BatteryLog").Where(record => $"{record["StageType"]}" == "LocalAssessment");

    /// <summary>Takes no notice of a warning.</summary>
    private sealed class Acknowledging : Skill
    {
        public override bool Act()
        {
            if (IsOffered("Continue")) Host.Press("Continue");
            return false;
        }
    }
}
