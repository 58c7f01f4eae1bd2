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
    public void Every_sound_that_a_log_tells_of_was_heard_as_it_says()
    {
        ConcurrentBag<string> faults = [], heard = [];
        var kinds = SweptKind.WithEndless.Where(kind => !ForEyes.Contains(kind.Name));
        Parallel.ForEach(Partitioner.Create(kinds, EnumerablePartitionerOptions.NoBuffering), kind =>
        {
            using var device = new FailingDevice(kind);
            if (!device.HasSound) return;
            heard.Add(kind.Name);
            if (device.FindFault() is { } fault) faults.Add($"{kind.Name}: {fault}");
        });
        Assert.True(faults.IsEmpty, string.Join('\n', faults.Order()));
        Assert.Empty(BatteryContents.HearingTasks.Select(task => task.Settings.Name).Except(heard));
    }

    /// <summary>A device whose sound fails in one way after the other, each time in the middle of something to hear.</summary>
    private sealed class FailingDevice : IDisposable
    {
        private const float VolumeAtEnd = 0.6f;

        /// <summary>Milliseconds from the beginning of a failure in which somebody may still answer to what they have heard.</summary>
        private const double Reaction = 200;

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
            Begin();
            HasSound = Act(() => host.Scenes.GetAll<QuarlClipPlayer>().Any(), 10, isHasty: false) && AwaitSound();
        }

        public bool HasSound { get; }

        public void Dispose() => host.Dispose();

        public string? FindFault()
        {
            var fault = Fail(3, asks: true, fails => host.HasHeadphones = !fails)
                ?? Fail(1, asks: false, fails => host.SoundStandsStill = fails)
                ?? Fail(20, asks: true, fails => host.SoundStandsStill = fails)
                ?? Fail(3, asks: true, fails => host.SystemVolume = fails ? 0 : VolumeAtEnd);
            Act(() => false, 60);
            BatteryManager.AbortBattery();
            host.Run(1);
            return fault ?? ReadRecords().Select(FindFault).FirstOrDefault(found => found is not null);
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

        /// <param name="asks">Whether the task waits, and says why.</param>
        private string? Fail(double seconds, bool asks, Action<bool> fail)
        {
            if (!BatteryManager.IsRunning) Begin();
            if (!AwaitSound()) return "Nothing more is heard.";
            var (begin, asked) = (Epoch.Time, false);
            fail(true);
            Act(() => !(asked |= host.Shows("Nothing can be heard any more")) && false, seconds);
            fail(false);
            failures.Add((begin, Epoch.Time));
            return asks && !asked && BatteryManager.IsRunning ? $"Nobody learns within {seconds} s why there is nothing to hear." : null;
        }

        /// <summary>Whoever says all the time that they have heard something gets nothing to hear.</summary>
        private bool AwaitSound() => Act(() => host.PlayedWithin(0.02).AsSpan().ContainsAnyExcept(0), 30, isHasty: false);

        private bool Act(Func<bool> until, double seconds, bool isHasty = true)
        {
            for (var begun = host.Engine.Clock.Real; BatteryManager.IsRunning && host.Engine.Clock.Real - begun < seconds; host.StepFrame())
            {
                if (until()) return true;
                if (isHasty || !host.Scenes.GetAll<Button>().Any(button => button is { Usable: true, Node.Name: "Heard" })) participant.Act();
            }
            return false;
        }

        /// <summary>The records of the task. Some have only the battery's log.</summary>
        private static IEnumerable<JsonNode> ReadRecords() => Directory
            .EnumerateFiles(Path.Combine(Folders.Data, "Logs", "Converted"), "*", SearchOption.AllDirectories)
            .GroupBy(file => file.Contains("_BatteryLog_")).OrderBy(files => files.Key).First()
            .SelectMany(file => TaskHost.WithoutEnd(StrictJson.Parse(File.ReadAllText(file))!)).OfType<JsonNode>();

        private string? FindFault(JsonNode record)
        {
            double[] times = [.. FindTimes(record)];
            if (times.Length == 0) return null;
            var volume = times.Max() < failures[^1].From ? 1 : VolumeAtEnd;
            return record["Interruptions"] is null && failures.Exists(failure => times.Min() < failure.To && times.Max() > failure.From + Reaction)
                    ? $"Something was missing, and nobody says so: {record.ToJsonString()}"
                : record["Sound"]?["Volume"] is { } logged && (float)logged != volume ? $"The volume was {volume}: {record.ToJsonString()}"
                : null;
        }

        private IEnumerable<double> FindTimes(JsonNode? record) => record switch
        {
            JsonObject fields => fields.SelectMany(field => FindTimes(field.Value)),
            JsonArray values => values.SelectMany(FindTimes),
            JsonValue value when value.TryGetValue<double>(out var time) && Math.Abs(time - failures[0].From) < 1e7 => [time],
            _ => [],
        };
    }
}
