/*
 * Runs the span task for digits heard and letters seen, with a simulated listener who can repeat
 * five items. The constructor writes the recordings, teaches the listener the digits and hands
 * over the skill. Begin then starts a stage, and the listener's Play works through AvdatSkill.Act,
 * which collects letters, recognizes the sounds and types the answer. The tests compare the
 * listener's diary and the skill's notes with the trial log and the results of the battery.
 */
using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Stimuli;
using Brisel.Testing;
using Brisel.Tests;
using Quarl.Audio;
using Quarl.Host;
using Quarl.Parameters;
using Quarl.Parameters.Exceptions;

namespace Brisel.Tasks.Speech.Tests;

public sealed class AvdatTests : IDisposable
{
    private const string Log = "AvdatTaskEvents";

    /// <summary>With which each recording begins, in seconds.</summary>
    private const double SilenceBefore = 1024 / 44100.0;

    private readonly TaskHost task = new(StageKind.Of<AvdatStageInfo, AvdatPanel>());
    private readonly Listener listener;
    private readonly AvdatSkill skill;

    public AvdatTests()
    {
        var digits = new Vocabulary<char>();
        for (var digit = 1; digit <= 9; digit++)
        {
            // Each recording is written before the library is asked for its track. Two digits
            // number the files, so 7 is Digit_07.wav.
            Recordings.Record(Path.Combine(Recordings.FolderOf(ModuleType.AVDAT_EN), $"Digit_{digit:D2}.wav"));
            digits.Learn((char)('0' + digit), AVDATLibrary.GetDigitTrack(digit, AVDATLanguage.English)!);
        }
        Recordings.Record(Path.Combine(Recordings.FolderOf(ModuleType.AVDAT_SP), "Digit_01.wav"));
        listener = new(Host) { Headphones = Listener.UsualHeadphones };
        skill = new(digits) { Span = 5 };
        listener.Learn(skill);
    }

    private HeadlessHost Host => task.Host;

    /// <summary>
    /// Reads the log anew at each use, so it holds only the trials written up to then.
    /// </summary>
    private static JsonNode[] Trials => [.. TaskHost.Records(Log).Where(record => $"{record!["Event"]}" == "Trial")!];

    /// <summary>
    /// Single fails unless the battery has left exactly one summary.
    /// </summary>
    private static JsonNode Results => TaskHost.Records("BatteryLog").Single()!["Results"]!;

    public void Dispose() => task.Dispose();

    [Fact]
    public void A_run_finds_how_many_items_somebody_can_repeat()
    {
        Begin(dual: true);
        listener.Play(() => !BatteryManager.IsRunning);
        Host.Run(0.5);

        // A span of five lets lengths 3, 4 and 5 succeed and 6 fail, so the longest correct length
        // is 5 and the longest presented is 6.
        Assert.Equal("5 6", $"{Results["Total"]!["CorrectLength"]} {Results["Total"]!["PresentedLength"]}");
        Assert.Equal(["Total", "AuditoryUncued", "AuditoryCued", "VisualUncued", "VisualCued"], Results.AsObject().Select(value => value.Key));
        // Four lengths of twelve trials, of which the last is too long.
        Assert.Equal("36 12", $"{Results["Total"]!["Hits"]} {Results["Total"]!["Misses"]}");
        Assert.Equal(listener.Diary.Select(trial => trial.Answer), Trials.Select(trial => $"{trial["Input"]}"));
        Assert.Equal(skill.Distractors, Trials.Select(trial => $"{trial["DistractorSequence"]}"));

        // Every second one digit, to the sample, and at the same moment a letter.
        Assert.All(listener.Diary, trial => Assert.All(
            trial.Sounds.Zip(trial.Sounds.Skip(1)), pair => Assert.Equal(1, pair.Second.Begin - pair.First.Begin, 1.5 / 44100)));
        // A letter comes about 23 ms before the sound of its digit begins, which is the silence at
        // the start of the recording. Adding it must leave about zero.
        Assert.All(skill.Delays, delay => Assert.Equal(0, delay + SilenceBefore, 0.005));
        Assert.All(
            listener.Diary.SelectMany(trial => trial.Sounds), sound => Assert.Equal(65, skill.Digits.Recognize(sound, AudioChannel.Right)!.Level, 0.1));
    }

    [Fact]
    public void A_sequence_that_was_interrupted_isnt_shown_again()
    {
        Begin(dual: false);
        // Interrupts as soon as the first letter is visible, so that this letter can be compared
        // with the start of the sequence that comes after the break.
        Host.RunUntil(() => AvdatSkill.ItemIn(Host).Length == 1);
        var first = AvdatSkill.ItemIn(Host);
        Host.Press("Quit");
        Host.Run(5);
        Host.Press("No, go on");
        Host.Run(0.5);
        Assert.Equal("", AvdatSkill.ItemIn(Host));
        listener.Play(() => listener.Diary.Count == 1);
        BatteryManager.AbortBattery();
        Host.Run(0.5);
        Assert.NotEqual(first, $"{Trials[0]["ExpectedSequence"]}"[..1]);
        // The break is counted with the new sequence, and doesn't spoil its answer.
        Assert.Equal("1 true", $"{Trials[0]["Interruptions"]} {Trials[0]["Correct"]}");
    }

    [Fact]
    public void An_answer_that_comes_too_late_is_a_miss()
    {
        // With all lengths at 1 the run can't move to another length, and ends after three trials.
        Begin(dual: false, stage => (stage.StartingLength, stage.MinimumLength, stage.MaximumLength) = (1, 1, 1));
        Host.RunUntil(() => Host.Scenes.GetAll<Button>().Any(button => button.Text == "Submit"));
        // At 5.7 s the button is still there and 0.2 s later it is gone, so the time for an answer
        // ends between 5.7 and 5.9 s.
        Host.Run(5.7);
        Assert.True(Host.Shows("Submit"));
        Host.Run(0.2);
        Assert.False(Host.Shows("Submit"));
        listener.Play(() => !BatteryManager.IsRunning);
        Host.Run(0.5);
        Assert.Equal(["true ", "false A", "false A"], Trials.Select(trial => $"{trial["Timeout"]} {($"{trial["Input"]}" == "" ? "" : "A")}"));
        Assert.Equal("2 1", $"{Results["Total"]!["Hits"]} {Results["Total"]!["Misses"]}");

        // Without a key there is no time from key to key, and none that counts.
        var noTimes = Trials[0]["NotMeasured"]!.AsArray().Select(name => $"{name}");
        Assert.Equal(3, noTimes.Count(name => name.StartsWith("PerItemProcessingTime")));
        // The first trial timed out without a key, so the mean in the last record must come from
        // the other trials alone.
        Assert.Equal(Trials[1..].Average(trial => (double)trial["PerItemProcessingTimeMedian"]!), (double)Trials[^1]["PerItemProcessingTimeMean"]!, 1.0);
    }

    [Fact]
    public void Lengths_that_contradict_each_other_are_found_before_the_battery()
    {
        var stage = Assessments.Complete<AvdatStageInfo>();
        stage.Verify();
        // Above the maximum length of the stage as completed, which Verify accepted just before.
        // The message must name the value.
        stage.StartingLength = 8;
        Assert.Contains("8", Assert.Throws<ParameterizedCompositionException>(stage.Verify).Message);
    }

    [Fact]
    public void Without_a_recording_the_battery_goes_on()
    {
        // Deleted after the constructor has written it and before the stage begins, so that the
        // stage meets the gap itself. Once the message is confirmed, the battery must come to its
        // end.
        File.Delete(Path.Combine(Recordings.FolderOf(ModuleType.AVDAT_EN), "Digit_07.wav"));
        Begin(dual: true);
        Host.Await(() => Host.Shows("digit 7"));
        Host.Press("Ok");
        Host.Run(0.5);
        Assert.False(BatteryManager.IsRunning);
    }

    /// <summary>
    /// The change comes last, so a test can override the lengths 3 to 9 that are set here.
    /// </summary>
    private void Begin(bool dual, Action<AvdatStageInfo>? change = null)
    {
        var stage = Assessments.Complete<AvdatStageInfo>();
        if (dual) stage.Choose<AvdatDualModalityType>("AvdatModalityType");
        (stage.MinimumLength, stage.MaximumLength) = (3, 9);
        change?.Invoke(stage);
        task.Begin(stage);
    }

    /// <summary>Reads the letters, hears the digits, and types those that are asked for.</summary>
    private sealed class AvdatSkill(Vocabulary<char> digits) : Skill
    {
        /// <summary>
        /// The letters of the current sequence with the real time of their appearance, emptied
        /// after each answer.
        /// </summary>
        private readonly List<(char Letter, double Time)> seen = [];
        private string shown = "";

        public Vocabulary<char> Digits => digits;

        /// <summary>Of longer sequences the first items are lost.</summary>
        public int Span { get; init; }

        /// <summary>What was heard or seen beside what was asked for.</summary>
        public List<string> Distractors { get; } = [];

        /// <summary>How long after the digits the letters came, in seconds.</summary>
        public List<double> Delays { get; } = [];

        public static string ItemIn(HeadlessHost host) => host.Scenes.Find("Room/Item")?.Get<Label>()?.Text ?? "";

        /// <summary>
        /// Has to be called all through the sequence, since letters are gathered while nothing can
        /// be answered yet. It returns true only after an answer was submitted.
        /// </summary>
        public override bool Act()
        {
            var item = ItemIn(Host);
            // An item stays for many calls and counts once, when the text changes. Blanks are
            // remembered too, so the same letter after a blank counts again.
            if (item != shown && item.Length > 0) seen.Add((item[0], Host.Engine.Clock.Real));
            shown = item;
            var asksForDigits = IsOffered("1");
            if (!asksForDigits && !IsOffered("A")) return false;

            var sounds = Listener.Recall(0.2);
            var heard = string.Concat(sounds.Select(sound => digits.Recognize(sound, AudioChannel.Left)!.Word));
            var letters = string.Concat(seen.Select(letter => letter.Letter));
            // Pairs the first sound with the first letter and so on. It must come before seen is
            // emptied.
            Delays.AddRange(sounds.Zip(seen, (sound, letter) => letter.Time - sound.Begin));
            Distractors.Add(asksForDigits ? letters : heard);
            seen.Clear();

            var asked = asksForDigits ? heard : letters;
            // With a span of 5, ABCDEF is answered as BCDEF, which makes each sequence of six a
            // miss.
            var answer = asked.Length > Span ? asked[^Span..] : asked;
            var seconds = Listener.Think();
            Host.Run(seconds);
            foreach (var key in answer) Host.Press($"{key}");
            Host.Press("Submit");
            Listener.Remember(sounds, answer, seconds);
            return true;
        }
    }
}
