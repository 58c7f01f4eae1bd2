using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Testing;
using Quarl.Audio;
using Quarl.Host;

namespace Brisel.Tasks.Paper.Tests;

public sealed class RecordingTests : IDisposable
{
    private readonly TaskHost task = new(
        StageKind.Of<WordListRecallStageInfo, RecallPanel>(), StageKind.Of<WordListInstructionsStageInfo, WordListInstructionsPanel>());

    private HeadlessHost Host => task.Host;

    private static JsonNode Summary => TaskHost.Records("BatteryLog")[0]!["Summary"]!;

    public void Dispose() => task.Dispose();

    /// <summary>When somebody began to speak is measured in the file. And people answer quickly.</summary>
    [Fact]
    public void Recordings_within_a_second_are_both_whole_and_exact_to_the_sample()
    {
        var recorder = Host.Scenes.Lasting.Root.Add<SpeechRecorder>();
        int[][] clicks = [[0, 3000, 11_111], [500, 12_345]];
        var answers = clicks.Select(said =>
        {
            Assert.True(recorder.Begin());
            var samples = new float[13_000];
            foreach (var click in said) samples[click] = 0.9f;
            Host.Say(samples);
            Host.Run(0.3);
            recorder.End();
            return recorder.Answer!;
        }).ToArray();

        Assert.True(answers[1].EndTime - answers[0].StartTime < 1000);
        Assert.All(answers.Zip(clicks), recorded =>
        {
            var sound = Read(recorded.First.FileName);
            Assert.Equal(recorded.First.EndTime - recorded.First.StartTime, sound.Length / 44.1, tolerance: 0.1);
            Assert.Equal(recorded.Second, recorded.Second.Select(click => Enumerable.Range(0, sound.Length)
                .Where(i => Math.Abs(i - click) < 200).MaxBy(i => Math.Abs(sound[i]))));
        });
    }

    /// <summary>The countdown is recorded, too. The limit stops nobody, and a question in between takes none of the time.</summary>
    [Fact]
    public void Somebody_may_finish_what_they_say()
    {
        task.Begin(new WordListRecallStageInfo { CountdownType = new Countdown(), ShowDoneButtonDelay = 2, RecallTimeLimit = 10 });
        Host.RunUntil(() => Host.Shows("2"));
        var begun = Time.Real - 1;
        Host.RunUntil(() => Host.Shows("Say the words"));
        Assert.Equal(3, Time.Real - begun, tolerance: 0.1);
        Host.RunUntil(() => Host.Shows("Continue"));
        Assert.Equal(5, Time.Real - begun, tolerance: 0.1);

        Host.Press("Quit");
        Host.Run(20);
        Host.Press("Go on");
        Host.RunUntil(() => Host.Shows("Time's up"));
        Assert.Equal(30, Time.Real - begun, tolerance: 0.2);
        Host.Run(5);
        Host.Press("Continue");
        Host.RunUntil(() => !BatteryManager.IsRunning);

        Assert.Equal(35_000, (double)Summary["RecordingLength"]!, tolerance: 300);
        Assert.Equal(35, Read($"{Summary["RecordingFilename"]}").Length / 44_100.0, tolerance: 0.3);
    }

    [Theory]
    [InlineData("Quit", "Stop", false)]
    [InlineData("Skip", "Confirm", true)]
    public void Whoever_stops_leaves_a_whole_recording_behind(string button, string answer, bool goesOn)
    {
        task.Begin(new WordListRecallStageInfo(), new WordListInstructionsStageInfo { Instructions = "What follows" });
        Host.Run(2);
        Host.Press(button);
        Host.Press(answer);
        Host.Run(1);
        Assert.Equal(goesOn, Host.Shows("What follows"));
        if (goesOn) Host.Press("Continue");
        Host.RunUntil(() => !BatteryManager.IsRunning);
        Assert.Equal((double)Summary["RecordingLength"]!, Read($"{Summary["RecordingFilename"]}").Length / 44.1, tolerance: 0.1);
        Assert.Empty(Host.Problems);
    }

    [Fact]
    public void What_the_disk_refuses_is_called_incomplete()
    {
        // Where the recording wants to be, there is a folder already.
        Directory.CreateDirectory(LogManager.GetBinaryFileWritePath("Recording", ".ogg"));
        var recorder = Host.Scenes.Lasting.Root.Add<SpeechRecorder>();
        recorder.Begin();
        Host.Run(0.1);
        recorder.End();
        Assert.False(recorder.Answer!.IsComplete);
        Assert.Contains("is incomplete", Assert.Single(Host.Problems).Message);
    }

    [Fact]
    public void Without_a_microphone_only_tasks_that_record_end_the_battery()
    {
        Host.HasMicrophone = false;
        task.Begin(new WordListInstructionsStageInfo { Instructions = "Please read this." }, new WordListRecallStageInfo());
        Host.Press("Continue");
        Host.RunUntil(() => Host.Shows("Microphone Error"));
        Host.Press("Ok");
        Host.RunUntil(() => !BatteryManager.IsRunning);
        Assert.Equal("", $"{TaskHost.Records("BatteryLog")[1]!["Summary"]!["RecordingFilename"]}");
    }

    private static float[] Read(string name)
    {
        using var file = File.OpenRead(Directory.GetFiles(Folders.Data, name, SearchOption.AllDirectories).Single());
        return OggEncoding.Read(file).Samples;
    }
}
