/*
 * Feeds made-up sound into a headless microphone and checks that the recorded files, their times
 * and their gaps agree with what was said and when. Some tests play whole stages and read Summary
 * from the battery log, others drive a SpeechRecorder directly through Begin, End and Answer. Read
 * decodes a finished file into samples at 44,100 a second, so dividing a count by 44.1 gives
 * milliseconds to hold against the clock. Start, end and length are in milliseconds, while the
 * bounds of gaps are in seconds from the start of the recording.
 */
using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Testing;
using NVorbis;
using Quarl.Audio;
using Quarl.Data;
using Quarl.Host;
using Quarl.IO.Logging;
using Quarl.Utility;

namespace Brisel.Tasks.Paper.Tests;

public sealed class RecordingTests : IDisposable
{
    private readonly TaskHost task = new(
        StageKind.Of<WordListRecallStageInfo, RecallPanel>(), StageKind.Of<WordListInstructionsStageInfo, WordListInstructionsPanel>(),
        StageKind.Of<SubBatteryStageInfo>(), StageKind.Of<WordListPlayAudioStageInfo, VerbalQuestionPanel>());

    private HeadlessHost Host => task.Host;

    /// <summary>
    /// The summary of the first logged stage, read from the disk at each access and only there once
    /// the battery is over.
    /// </summary>
    private static JsonNode Summary => TaskHost.Records("BatteryLog")[0]!["Summary"]!;

    public void Dispose() => task.Dispose();

    /// <summary>When somebody began to speak is measured in the file. And people answer quickly.</summary>
    [Fact]
    public void Recordings_within_a_second_are_both_whole_and_exact_to_the_sample()
    {
        // The recorder is used here without any task around it, so nothing but Begin and End sets
        // the bounds of a file.
        var recorder = Host.Scenes.Lasting.Root.Add<SpeechRecorder>();
        int[][] clicks = [[0, 3000, 11_111], [500, 12_345]];
        var answers = clicks.Select(said =>
        {
            Assert.True(recorder.Begin("A word", "Recall"));
            // 13,000 samples last 0.295 s and so fit into the 0.3 s that the host runs before the
            // end.
            var samples = new float[13_000];
            foreach (var click in said) samples[click] = 0.9f;
            Host.Say(samples);
            Host.Run(0.3);
            recorder.End();
            // The query does its work only as ToArray goes through it, which makes the two
            // recordings follow each other directly.
            return recorder.Answer!;
        }).ToArray();

        // Both have to fit into less than a second and still get a file each.
        Assert.True(answers[1].EndTime - answers[0].StartTime < 1000);
        Assert.All(answers.Zip(clicks), recorded =>
        {
            var sound = Read(recorded.First.FileName);
            Assert.Equal(recorded.First.EndTime - recorded.First.StartTime, sound.Length / 44.1, tolerance: 0.1);
            // Encoding changes the samples around a click, so the loudest within 199 on either
            // side is taken as the click. It must sit at exactly the index where it was said. The
            // clicks are far enough apart for their ranges not to meet.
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
        // The countdown starts at 3, so one second has gone by when "2" appears. All times below
        // count from its start.
        var begun = Time.Real - 1;
        Host.RunUntil(() => Host.Shows("Say the words"));
        Assert.Equal(3, Time.Real - begun, tolerance: 0.1);
        Host.RunUntil(() => Host.Shows("Continue"));
        // Three seconds of countdown and two of delay.
        Assert.Equal(5, Time.Real - begun, tolerance: 0.1);

        Host.Press("Quit");
        Host.Run(20);
        Host.Press("No, go on");
        Host.RunUntil(() => Host.Shows("Time's up"));
        // The limit of 10 s includes the countdown: 5 s are used up when the question opens, its
        // 20 s don't count, and the other 5 s follow, which makes 30.
        Assert.Equal(30, Time.Real - begun, tolerance: 0.2);
        Host.Run(5);
        Host.Press("Continue");
        Host.RunUntil(() => !BatteryManager.IsRunning);

        // The file covers the 30 s and the 5 s after the time was up. The question is part of its
        // length, so positions in the file still match the clock.
        Assert.Equal(35_000, (double)Summary["RecordingLength"]!, tolerance: 300);
        Assert.Equal(35, Read($"{Summary["RecordingFilename"]}").Length / 44_100.0, tolerance: 0.3);
    }

    [Fact]
    public void A_question_whose_recording_is_missing_is_told_and_written_down()
    {
        task.Begin(new WordListPlayAudioStageInfo());
        Host.Press("Go on without");
        Host.RunUntil(() => Host.Shows("This task has stopped"));
        Host.Run(0.5);
        Host.Press("Ok");
        Host.RunUntil(() => !BatteryManager.IsRunning);
        // Exactly one stage may be logged as failed, and its reason must name what was missing.
        Assert.Contains("Presidents", $"{TaskHost.Records("BatteryLog").Single(record => $"{record!["StageType"]}" == "Failed")!["Reason"]}");
    }

    /// <summary>The dot goes out while the participant is asked something. What is said then isn't for the task.</summary>
    [Fact]
    public void Whatever_is_said_while_the_red_dot_is_on_is_in_the_file_and_nothing_else()
    {
        task.Begin(new WordListRecallStageInfo { ShowDoneButtonDelay = 0 });
        Host.RunUntil(() => Host.Shows("Continue"));
        List<(Moment Time, bool IsSeen)> words = [];
        // Notes the time and whether the dot is visible just before speaking. The 10,000 samples
        // last 0.23 s and are over within the 0.3 s that follow, and the pause before them keeps
        // the words apart.
        void Speak()
        {
            Host.Run(0.2);
            words.Add((Epoch.Time, Host.Scenes.Find("Recording dot") is not null));
            Host.Say([.. Enumerable.Repeat(0.5f, 10_000)]);
            Host.Run(0.3);
        }

        Speak();
        Host.Press("Quit");
        Speak();
        Host.Press("No, go on");
        Speak();
        // Coming back from this leaves the recording stopped until "Go on" is pressed, so the word
        // in between must be missing from the file.
        Host.Minimise(0.2);
        Speak();
        Host.Press("Go on");
        Speak();
        Host.Press("Continue");
        Host.RunUntil(() => !BatteryManager.IsRunning);

        Assert.Equal([true, false, true, false, true], words.Select(word => word.IsSeen));
        var sound = Read($"{Summary["RecordingFilename"]}");
        var start = (double)Summary["RecordingStart"]!;
        Assert.Equal((double)Summary["RecordingLength"]!, sound.Length / 44.1, tolerance: 100);
        Assert.All(words, word =>
        {
            // A word noted 2000 ms after the start is looked for from sample 88,200 on. Only its
            // middle is compared, which leaves about 110 ms on either side for small shifts.
            var heard = sound.AsSpan((int)((word.Time - start) * 44.1), 10_000);
            Assert.Equal(word.IsSeen ? 0.5 : 0, heard[heard.Length / 2], tolerance: 0.1);
        });
        // Pauses for questions are listed as gaps, but don't make a recording incomplete. A lost
        // microphone does, as the tests below show.
        Assert.True((bool)Summary["IsComplete"]!);
        Assert.Equal(2, Summary["Gaps"]!.AsArray().Count);
    }

    [Fact]
    public void A_microphone_that_is_gone_before_and_after_a_question_leaves_one_gap()
    {
        task.Begin(new WordListRecallStageInfo { ShowDoneButtonDelay = 0 });
        Host.RunUntil(() => Host.Shows("Continue"));
        Host.Run(2);
        Host.HasMicrophone = false;
        Host.Run(1);
        Host.Press("Quit");
        Host.Run(3);
        Host.Press("No, go on");
        Host.Run(1);
        Host.HasMicrophone = true;
        Host.Run(2);
        Host.Press("Continue");
        Host.RunUntil(() => !BatteryManager.IsRunning);

        var gap = Assert.Single(Summary["Gaps"]!.AsArray())!;
        // One second without a microphone, three of the question and one more without it follow
        // each other directly and must be merged into 5 s.
        Assert.Equal(5, (double)gap[1]! - (double)gap[0]!, tolerance: 0.5);
        Assert.False((bool)Summary["IsComplete"]!);
    }

    [Theory]
    [InlineData("Quit", "Yes, quit", false)]
    [InlineData("Skip", "Confirm", true)]
    public void Whoever_stops_leaves_a_whole_recording_behind(string button, string answer, bool goesOn)
    {
        // The stage that records sits in a battery inside the battery. Skipping it goes on with
        // the outer stage that follows, and quitting ends everything.
        BatterySerialization.AddBattery(new("Words", new WordListRecallStageInfo()), replace: true);
        task.Begin(new SubBatteryStageInfo { BatteryName = "Words" }, new WordListInstructionsStageInfo { Instructions = "What follows" });
        Host.Run(2);
        Host.Press(button);
        Host.Press(answer);
        Host.Run(1);
        Assert.Equal(goesOn, Host.Shows("What follows"));
        if (goesOn) Host.Press("Continue");
        Host.RunUntil(() => !BatteryManager.IsRunning);
        Assert.Equal((double)Summary["RecordingLength"]!, Read($"{Summary["RecordingFilename"]}").Length / 44.1, tolerance: 0.1);
        // The first stage within the first stage.
        Assert.Equal("1.1", $"{TaskHost.Records("BatteryLog")[0]!["StagePlace"]}");
        Assert.Empty(Host.Problems);
    }

    /// <summary>Some systems hand over silence for an unplugged microphone, some nothing at all.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Whoever_speaks_into_an_unplugged_microphone_learns_it_and_what_follows_stands_at_its_time(bool isSilent)
    {
        Host.UnpluggedIsSilent = isSilent;
        task.Begin(new WordListRecallStageInfo { ShowDoneButtonDelay = 0 });
        Host.RunUntil(() => Host.Shows("Continue"));
        Host.Run(4);
        // Four seconds without a word are no reason for a warning while the microphone is plugged
        // in.
        Assert.False(Host.Shows("We can't hear you"));

        // Where nothing comes in, the sound server may only hang.
        var patience = isSilent ? 1.6 : 3.1;
        Host.HasMicrophone = false;
        Host.Run(patience);
        Assert.True(Host.Shows("We can't hear you"));
        // Adds up to 16.1 s without a microphone, however long the warning took. The second loss
        // makes 12 s in the same way and lasts until the end.
        Host.Run(16.1 - patience);
        Host.HasMicrophone = true;
        Host.Run(0.5);
        Assert.False(Host.Shows("We can't hear you"));
        var click = Epoch.Time;
        Host.Say([0.9f, 0.9f]);
        Host.Run(2);
        Host.HasMicrophone = false;
        Host.Run(patience);
        Assert.True(Host.Shows("We can't hear you"));
        Host.Run(12 - patience);
        Host.Press("Continue");
        Host.RunUntil(() => !BatteryManager.IsRunning);

        var sound = Read($"{Summary["RecordingFilename"]}");
        Assert.Equal((double)Summary["RecordingLength"]!, sound.Length / 44.1, tolerance: 20);
        // The click must stand where the clock says. Had the missing 16.1 s been left out of the
        // file, it would come that much too early.
        Assert.Equal(click - (double)Summary["RecordingStart"]!, Array.FindIndex(sound, sample => sample > 0.3) / 44.1, tolerance: 40);
        Assert.False((bool)Summary["IsComplete"]!);
        var gaps = Summary["Gaps"]!.AsArray().Select(gap => (double)gap![1]! - (double)gap[0]!).ToArray();
        Assert.Equal(2, gaps.Length);
        Assert.Equal(16.1, gaps[0], tolerance: 0.1);
        Assert.Equal(12, gaps[1], tolerance: 0.1);
    }

    [Fact]
    public void What_is_said_after_the_device_stood_still_stands_at_its_time()
    {
        var recorder = Host.Scenes.Lasting.Root.Add<SpeechRecorder>();
        recorder.Begin("A word", "Recall");
        Host.Run(2);
        var frame = Host.FrameSeconds;
        // The frame comes after three quarters of that.
        Host.FrameSeconds = 32;
        Host.StepFrame();
        // Back to the usual length, so that only a single frame was long.
        Host.FrameSeconds = frame;
        Host.Run(1);
        var click = Epoch.Time;
        Host.Say([0.9f, 0.9f]);
        Host.Run(1);
        recorder.End();

        var answer = recorder.Answer!;
        var sound = Read(answer.FileName);
        // The file is as long as the clock says, including what was lost, so the click after the
        // standstill keeps its place.
        Assert.Equal(answer.EndTime - answer.StartTime, sound.Length / 44.1, tolerance: 100);
        Assert.Equal(click - answer.StartTime, Array.FindIndex(sound, sample => sample > 0.3) / 44.1, tolerance: 40);
        var (start, end) = Assert.Single(answer.Gaps);
        Assert.Equal(2, start, tolerance: 0.1);
        // Of the 24 s in which no frame came, 10 s of sound are expected to be kept and 14 to be
        // lost. The gap starts after the 2 s recorded before.
        Assert.Equal(24 - 10, end - start, tolerance: 0.1);
    }

    [Fact]
    public void What_a_sound_server_still_holds_back_at_the_end_is_known_to_be_missing()
    {
        // Sound arrives at a quarter of its speed: of 8 s only 2 s are there at the end. The file
        // must still last 8 s, with a gap from 2 to 8.
        Host.MicrophonePace = 0.25;
        var recorder = Host.Scenes.Lasting.Root.Add<SpeechRecorder>();
        recorder.Begin("A word", "Recall");
        Host.Run(8);
        recorder.End();

        var answer = recorder.Answer!;
        Assert.False(answer.IsComplete);
        Assert.Equal(answer.EndTime - answer.StartTime, Read(answer.FileName).Length / 44.1, tolerance: 100);
        var (start, end) = Assert.Single(answer.Gaps);
        Assert.Equal((2, 8), (Math.Round(start), Math.Round(end)));
    }

    /// <summary>One with a noise gate may be silent for long between words, but not in one answer after the other.</summary>
    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 10)]
    public void A_microphone_that_is_muted_after_a_good_recording_is_noticed_and_no_silent_file_is_complete(bool hasGate, int limit)
    {
        var recorder = Host.Scenes.Lasting.Root.Add<SpeechRecorder>();
        recorder.Begin("A word", "Recall");
        Host.Say([.. Enumerable.Repeat(0.1f, 22_050)]);
        // The sound lasts half a second. The longer recording also takes in 2.5 s after it, and
        // perfect silence is then noticed after 1 s. Where only the sound was recorded, it takes
        // 10 s.
        Host.Run(hasGate ? 0.5 : 3);
        recorder.End();
        Assert.True(recorder.Answer!.IsComplete);

        var silent = 0;
        // 34 s of perfect silence: eight answers of 4 s, and 2 s left over for the recording after
        // them.
        Host.Say(new float[(8 * 4 + 2) * 44_100]);
        for (var answer = 0; answer < 8; answer++)
        {
            recorder.Begin("A word", "Recall");
            for (var end = silent + 4; silent < end;)
            {
                Host.Run(1);
                // The seconds of silence add up over the answers, and a new recording doesn't
                // start the count again. With a limit of 10, the warning comes in the eleventh
                // second, which is the third of the third answer.
                Assert.Equal(++silent > limit, recorder.HearsNothing);
            }
            recorder.End();
            // Also holds for the answers before the warning: silence from start to end is a gap of
            // 4 s, even while HearsNothing is still false.
            Assert.False(recorder.Answer.IsComplete);
            Assert.Equal(4, recorder.Answer.Gaps.Single().End, tolerance: 0.1);
        }

        recorder.Begin("A word", "Recall");
        Host.Run(4);
        recorder.End();
        // The left-over silence ends after 2 s, and so must the gap, though the recording goes on.
        Assert.Equal(2, recorder.Answer.Gaps.Single().End, tolerance: 0.1);
    }

    /// <summary>Their silence is perfect, and looks like that of an unplugged one.</summary>
    [Fact]
    public void Whoever_thinks_before_a_microphone_with_a_noise_gate_is_still_heard()
    {
        var recorder = Host.Scenes.Lasting.Root.Add<SpeechRecorder>();
        // The pause of 9 s stays below the 10 s after which silence is reported. It comes between
        // two words in one case and before the first word in the other.
        float[] word = [.. Enumerable.Repeat(0.1f, 20_000)], pause = new float[9 * 44_100];
        foreach (var said in new float[][] { [.. word, .. pause, .. word], [.. pause, .. word] })
        {
            recorder.Begin("A word", "Recall");
            Host.Say(said);
            for (var heard = 0.0; heard < said.Length / 44_100.0; heard += 0.5)
            {
                Host.Run(0.5);
                Assert.False(recorder.HearsNothing);
            }
            recorder.End();
            // A word after the silence proves that the microphone worked, so the pause must not
            // count as missing sound.
            Assert.True(recorder.Answer!.IsComplete);
        }
    }

    /// <summary>Also when the app ends before it has looked again.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void What_is_said_while_the_disk_is_full_is_written_when_there_is_room(bool ends)
    {
        // Where the recording wants to be, there is a folder.
        var obstacle = Directory.CreateDirectory(LogManager.GetBinaryFileWritePath("Recording", ".ogg"));
        var recorder = Host.Scenes.Lasting.Root.Add<SpeechRecorder>();
        recorder.Begin("A word", "Recall");
        Host.Run(2);
        Assert.True(Host.Shows("Your answers can't be saved"));
        // The recording ends while its file still can't be created, so the sound has to be kept
        // until there is room.
        recorder.End();
        Host.Run(2);

        obstacle.Delete();
        // Either the app closes its logs, which must write what is waiting, or it runs on until it
        // tries the disk again by itself.
        if (ends) OpenLogs.CloseAll();
        else Host.Run(1.5);
        Assert.True(recorder.Answer!.IsComplete);
        // Both seconds must be there, although the disk only had room after the end.
        Assert.Equal(2, Read(recorder.Answer.FileName).Length / 44_100.0, tolerance: 0.05);
    }

    /// <summary>The logs tell it only at the end of the stage.</summary>
    [Fact]
    public void After_a_crash_a_recording_says_itself_what_it_belongs_to()
    {
        task.Begin(new WordListRecallStageInfo { StageLabel = "First words" });
        Host.Run(3);
        // The battery is still running, as it would be at a crash. The file must already be on the
        // disk by now, and readable with its tags.
        using var file = new VorbisReader(Directory.GetFiles(Folders.Data, "*.ogg", SearchOption.AllDirectories).Single());
        var comments = file.Tags;
        Assert.Equal(["Recording", "First words", PlayerData.LoggingName], [comments.Title, comments.Album, comments.Artist]);
        Assert.Equal(Time.UtcNow.DateTime, DateTimeOffset.Parse(comments.GetTagSingle("DATE")).UtcDateTime, TimeSpan.FromSeconds(5));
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
        // The stage that couldn't record is still logged, after the instructions, and names no
        // file. A missing value would pass as well, since null is printed as an empty text.
        Assert.Equal("", $"{TaskHost.Records("BatteryLog")[1]!["Summary"]!["RecordingFilename"]}");
    }

    /// <summary>
    /// Looks for the file in all folders below the data folder and throws unless exactly one has
    /// that name, so a lost recording or a name used twice fails the test here.
    /// </summary>
    private static float[] Read(string name)
    {
        using var file = File.OpenRead(Directory.GetFiles(Folders.Data, name, SearchOption.AllDirectories).Single());
        return OggEncoding.Read(file).Samples;
    }
}
