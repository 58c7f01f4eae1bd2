/*
 * Breaks the sound of tasks in one way after the other, and checks that participants are told and
 * that the logs own up to it. A FailingDevice is made for each kind of stage outside ForEyes, and
 * its constructor starts the stage and finds out whether anything is heard. FindFault then goes
 * through the failures, notes when they began and ended, ends the battery, and holds these times
 * against those in the written records. Act drives all of this: it steps frames while a
 * participant answers, until a condition holds, the time is up or the battery is over.
 */
using System.Collections.Concurrent;
using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Tasks.Cognitive;
using Brisel.Tasks.Psychoacoustic;
using Brisel.Tasks.Speech;
using Brisel.Tasks.Vision;
using Brisel.Testing;
using Quarl.Audio;
using Quarl.Data;
using Quarl.Host;
using Quarl.Parameters;
using Quarl.Utility;

namespace Brisel.EndToEnd;

/// <summary>Nobody counts as deaf, or as forgetful, who couldn't hear what was played.</summary>
public sealed class LostSoundTests
{
    /// <summary>Their sounds only say how somebody does, or are music.</summary>
    private static readonly string[] ForEyes =
        ["GaborContourTask", "GaborContourTutorial", "RaradovoDedazTask", "RizUruRezeTask", "UFOTask"];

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
        // A hearing task that played nothing was left out above without a fault, so it has to be
        // missed here.
        Assert.Empty(BatteryContents.HearingTasks.Select(task => task.Settings.Name).Except(heard));
    }

    /// <summary>A device whose sound fails in one way after the other, each time in the middle of something to hear.</summary>
    private sealed class FailingDevice : IDisposable
    {
        /// <summary>
        /// The system volume after the last failure. It differs from the 1 before, so that a
        /// record's volume shows whether the change was noticed.
        /// </summary>
        private const float VolumeAtEnd = 0.6f;

        /// <summary>What people read then.</summary>
        private const string Silence = "Nothing can be heard any more";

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
            // A stage without a clip player is given up after 10 s; one that has a player gets 30
            // s more to be heard.
            HasSound = Act(() => host.Scenes.GetAll<QuarlClipPlayer>().Any(), 10, isHasty: false) && AwaitSound();
        }

        public bool HasSound { get; }

        public void Dispose() => host.Dispose();

        public string? FindFault()
        {
            // The next step runs just when the one before gave null, so the first fault ends the
            // chain. The step with volume 0 has to stay last, because records after the last
            // failure are expected to tell of VolumeAtEnd.
            var fault = BeginInSilence()
                ?? Fail(3, Silence, fails => host.HasHeadphones = !fails)
                ?? Fail(1, "", fails => host.SoundStandsStill = fails)
                ?? Fail(20, Silence, fails => host.SoundStandsStill = fails)
                ?? Fail(3, "Please turn the volume down", fails => host.SystemVolume = fails ? 1.5f : 1)
                ?? Fail(3, Silence, fails => host.SystemVolume = fails ? 0 : VolumeAtEnd);
            // Goes on for up to 60 s, so that there can be records from after the last failure.
            Act(() => false, 60);
            BatteryManager.AbortBattery();
            host.Run(1);
            // Records are read just when no step found a fault. By then failures has five entries,
            // so its first and last can be used.
            return fault ?? ReadRecords().Select(FindFault).FirstOrDefault(found => found is not null);
        }

        private void Begin()
        {
            var stage = kind.CreateStage();
            if (stage is NBackStageInfo letters) letters.StimSet = NearTransferSet.AudioLetters;
            if (stage is LetterNumberStageInfo span) span.EnableAudio = true;
            if (stage is AvdatStageInfo { AvdatModalityType: AvdatSingleModalityType digits }) digits.StimulusType = nameof(AvdatStimulusType.Auditory);
            if (stage is LocalPLAssessmentStageInfo learning) AddTone(learning.PLAssessmentInfo);
            if (stage is SpaceRaceTutorialStageInfo tutorial) tutorial.DialogueTexts = [new() { DialogueText = "Hello, Charlie!" }];
            SweptDevice.Provide(host, stage);
            BatteryManager.RunBattery(new BatteryInfo("Tried", "", stage is PodStageInfo ? [new PodInitializationStageInfo(), stage] : [stage]));
            host.Run(2);
        }

        /// <summary>A tone announces where there will be something to see.</summary>
        private static void AddTone(PLAssessmentInfo assessment)
        {
            var task = Choose<PeripheryTask>(assessment, nameof(assessment.PLTaskConfiguration));
            task.AuditoryFeedbackType = AuditoryFeedbackType.None;
            var cue = Choose<EnabledCue>(task, nameof(task.CueProperties));
            cue.AuditoryCueType = AuditoryCueType.Congruent;
            Choose<FixedCueDuration>(cue, nameof(cue.CueDuration)).Value = 500;
        }

        private static T Choose<T>(IPropertyGroup group, string property) where T : IPropertyGroup
        {
            var choice = (T)PropertyGroupExtensions.Build(typeof(T), group, group.GetType().GetProperty(property)!);
            choice.BuildPartialPropertyGroup();
            return choice;
        }

        /// <summary>Begins anew without headphones. Nobody gets on without them.</summary>
        private string? BeginInSilence()
        {
            // The constructor left a battery running. It has to end, and the headphones have to
            // go, before Begin, so that the new battery starts in silence.
            BatteryManager.AbortBattery();
            host.Run(1);
            host.HasHeadphones = false;
            Begin();
            var isAsked = Act(() => host.Shows("Nothing can be heard yet"), 60);
            // For up to 5 s more the participant presses on. Sound with no dialog in front means
            // that they got past the question.
            var isPassed = Act(() => !ModalDialog.IsShown && host.PlayedWithin(0.1).AsSpan().ContainsAnyExcept(0), 5);
            host.HasHeadphones = true;
            return isAsked && !isPassed ? null : "It begins without anything to hear it with.";
        }

        /// <param name="says">What the task says while it waits; nothing when it goes on.</param>
        private string? Fail(double seconds, string says, Action<bool> fail)
        {
            // The battery may have come to its end since the last failure.
            if (!BatteryManager.IsRunning) Begin();
            if (!AwaitSound()) return "Nothing more is heard.";
            var (begin, asked) = (Epoch.Time, false);
            fail(true);
            // The condition is false whatever is shown, so Act goes on for the whole time, while
            // asked stays true once the text has appeared.
            Act(() => !(asked |= says != "" && host.Shows(says)) && false, seconds);
            fail(false);
            failures.Add((begin, Epoch.Time));
            // If the battery ended during the failure, a missing text is no fault.
            return says != "" && !asked && BatteryManager.IsRunning ? $"Nobody reads within {seconds} s: \"{says}\"." : null;
        }

        /// <summary>Whoever says all the time that they have heard something gets nothing to hear.</summary>
        private bool AwaitSound() => Act(() => host.PlayedWithin(0.02).AsSpan().ContainsAnyExcept(0), 30, isHasty: false);

        /// <summary>
        /// True if the condition held while the battery was running, false when the time or the
        /// battery ran out first. If not hasty, the participant keeps still while a usable "Heard"
        /// button is there.
        /// </summary>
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

        /// <summary>
        /// Judges a record by its earliest and latest time. If these overlap a failure, it needs
        /// "Interruptions". With a failure from 1000 to 4000, a record from 500 to 1150 can do
        /// without, as 1150 isn't beyond 1200, but one from 500 to 1300 can't. A logged volume must
        /// be 1 if the record ended before the last failure began, and 0.6 otherwise.
        /// </summary>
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

        /// <summary>
        /// Goes down through objects and arrays. A number counts as a time if it is less than 1e7
        /// ms, about 2.8 hours, from the beginning of the first failure; text, null and other
        /// numbers give nothing.
        /// </summary>
        private IEnumerable<double> FindTimes(JsonNode? record) => record switch
        {
            JsonObject fields => fields.SelectMany(field => FindTimes(field.Value)),
            JsonArray values => values.SelectMany(FindTimes),
            JsonValue value when value.TryGetValue<double>(out var time) && Math.Abs(time - failures[0].From) < 1e7 => [time],
            _ => [],
        };
    }
}
