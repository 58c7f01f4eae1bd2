using System.Collections.Concurrent;
using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Tasks.Cognitive;
using Brisel.Tasks.Psychoacoustic;
using Brisel.Tasks.Speech;
using Brisel.Testing;
using Quarl.Audio;
using Quarl.Data;
using Quarl.Host;
using Quarl.Utility;

namespace Brisel.EndToEnd;

/// <summary>Nobody counts as deaf, or as forgetful, who couldn't hear what was played.</summary>
public sealed class LostSoundTests
{
    /// <summary>Their sounds only say how somebody does, or are music.</summary>
    private static readonly string[] ForEyes =
        ["GaborContourTask", "GaborContourTutorial", "LocalPLAssessment", "RaradovoDedazTask", "RizUruRezeTask", "UFOTask"];

    [Fact]
    public void Every_sound_that_a_log_tells_of_was_heard()
    {
        ConcurrentBag<string> faults = [], heard = [];
        Parallel.ForEach(Partitioner.Create(SweptKind.WithEndless.Where(kind => !ForEyes.Contains(kind.Name) && (Environment.GetEnvironmentVariable("ONLY") is not { } o || o.Split(',').Contains(kind.Name))), EnumerablePartitionerOptions.NoBuffering), kind =>
        {
            using var device = new FailingDevice(kind);
            if (device.FindFault() is not { } fault) return;
            heard.Add(kind.Name + " " + device.Info);
            if (fault != "") faults.Add($"{kind.Name}: {fault}");
        });
        Assert.True(faults.IsEmpty, string.Join('\n', faults.Order()));
        File.WriteAllLines("/tmp/snd/heard.txt", heard.Order());
    }

    /// <summary>A device whose sound fails in one way after the other, each time in the middle of something to hear.</summary>
    private sealed class FailingDevice : IDisposable
    {
        private const string Question = "Nothing can be heard any more";

        private readonly HeadlessHost host = new(320, 200) { SoundMemory = 1, Pointer = 0 };
        private readonly HastyParticipant participant;
        private readonly SweptKind kind;
        private readonly List<(double From, double To)> failures = [];

        public FailingDevice(SweptKind kind)
        {
            (this.kind, participant) = (kind, new(host));
            BriselApp.Begin(host.Engine);
            host.Run(1);
            Administrator.LogIn();
            SettingsStore.SetSetting("SoftwarePod", true);
            SettingsStore.SetSetting("RequireMaxVolume", false);
            Administrator.LogOut();
            BoxedHeadphones.Calibrate();
        }

        public void Dispose() => host.Dispose();

        /// <returns>Null where there is nothing to hear.</returns>
        public string? FindFault()
        {
            Begin();
            if (!Act(() => host.Scenes.GetAll<QuarlClipPlayer>().Any(), 10) || !AwaitSound()) return null;
            var fault = Fail(3, asks: true, fails => host.HasHeadphones = !fails)
                ?? Fail(1, asks: false, fails => host.SoundStandsStill = fails)
                ?? Fail(20, asks: true, fails => host.SoundStandsStill = fails)
                ?? Fail(3, asks: true, fails => host.SystemVolume = fails ? 0 : 0.6f);
            Act(() => false, 60);
            BatteryManager.AbortBattery();
            host.Run(1);
            return fault ?? FindFaultInLogs() ?? "";
        }

        private void Begin()
        {
            var stage = kind.CreateStage();
            if (stage is NBackStageInfo letters) letters.StimSet = NearTransferSet.AudioLetters;
            if (stage is LetterNumberStageInfo span) span.EnableAudio = true;
            if (stage is AvdatStageInfo { AvdatModalityType: AvdatSingleModalityType digits }) digits.StimulusType = nameof(AvdatStimulusType.Auditory);
            if (stage is SpaceRaceTutorialStageInfo tutorial) tutorial.DialogueTexts = [new() { DialogueText = "Hello, Charlie!" }];
            SweptDevice.Provide(host, stage);
            BatteryManager.RunBattery(new BatteryInfo("Tried", "", stage is PodStageInfo ? [new PodInitializationStageInfo(), stage] : [stage]));
            host.Run(2);
        }

        private string? Fail(double seconds, bool asks, Action<bool> fail)
        {
            if (!BatteryManager.IsRunning) Begin();
            if (!AwaitSound()) return "Nothing more is heard.";
            var begin = Epoch.Time;
            fail(true);
            var asked = false;
            Act(() => !(asked |= host.Shows(Question)) && false, seconds);
            fail(false);
            failures.Add((begin, Epoch.Time));
            if (asks && !asked) Info += $"{BatteryManager.IsRunning} {string.Join("|", host.Texts())}";
            return asks && !asked ? $"{Info}Nobody learns why after {seconds} s." : null;
        }

        private bool AwaitSound() => Act(() => host.PlayedWithin(0.02).AsSpan().ContainsAnyExcept(0), 60);

        private bool Act(Func<bool> until, double seconds)
        {
            for (var begun = host.Engine.Clock.Real; BatteryManager.IsRunning && host.Engine.Clock.Real - begun < seconds; host.StepFrame())
            {
                if (until()) return true;
                participant.Act();
            }
            return false;
        }

        public string Info = "";
        private string? FindFaultInLogs()
        {
            foreach (var file in Directory.EnumerateFiles(Path.Combine(Folders.Data, "Logs", "Converted"), "*", SearchOption.AllDirectories))
            {
                if (file.Contains("_BatteryLog_")) continue;
                foreach (var record in StrictJson.Parse(File.ReadAllText(file))!["data"]!.AsArray())
                {
                    Info += record!["Interruptions"] is not null ? "i" : record!["Sound"]?["Volume"] is { } v ? $"[{v}]" : ".";
                    if (record!["Interruptions"] is not null) continue;
                    double[] times = [.. FindTimes(record)];
                    if (failures.Exists(failure => times.Any(time => time < failure.To) && times.Any(time => time > failure.From + 200)))
                        return $"{Path.GetFileName(file)}: {record.ToJsonString()} | {string.Join(" ", failures)}";
                }
            }
            return null;
        }

        private IEnumerable<double> FindTimes(JsonNode? record) => record switch
        {
            JsonObject fields => fields.SelectMany(field => FindTimes(field.Value)),
            JsonArray values => values.SelectMany(FindTimes),
            JsonValue value when value.TryGetValue<double>(out var time) && time > failures[0].From - 1e7 && time < failures[0].From + 1e7 => [time],
            _ => [],
        };
    }
}
