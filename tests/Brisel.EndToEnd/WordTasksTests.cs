/*
 * Runs batteries of word tasks on a simulated device and checks that the logs agree with what
 * really happened there. A test installs the ACT module, waits until that is done, starts a
 * battery, drives the host and reads the "BatteryLog" records last. In the first test a
 * WordsParticipant plays nine stages, and its Diary and Heard are the truth against which the
 * records, the timestamps and the sound files are held. The other two run a single recall stage
 * and disturb it by hand, by pulling out devices or minimising, and then look at the order and
 * completeness of the logged entries.
 */
using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Stimuli;
using Brisel.Tasks.Paper;
using Brisel.Tasks.Paper.Tests;
using NVorbis;
using Quarl.Audio;
using Quarl.Host;

namespace Brisel.EndToEnd;

public sealed class WordTasksTests
{
    [Fact]
    public void The_logs_say_what_a_participant_saw_heard_and_said()
    {
        using var device = new NewDevice(1280, 800);
        var host = device.Host;
        var installation = ModuleLibrary.Install(ModuleLibrary.Get(ModuleType.ACT));
        // The installation is a task that goes on while the host runs, so the battery has to wait
        // for its end.
        host.Await(() => installation.Task.IsCompleted);

        BatteryManager.RunBattery(new BatteryInfo(
            "Words", "",
            [
                new WordListInstructionsStageInfo { Instructions = "Please learn the words." },
                new WordListShowWordsStageInfo { WordOrder = "Random" },
                new WordListRecallStageInfo { CountdownType = new Countdown() },
                new WordListPlayAudioStageInfo { AudioType = new ACTStoryAudioType(), MinimumRecordingTime = 5 },
                new WordListWordPairStageInfo { TimeBetweenWordsMS = 2000 },
                new WordListWordPairRecallStageInfo { PlaybackSilenceTime = 1000 },
                new WordListRecognitionStageInfo { WordOrder = "Fully Random" },
                new WordListBostonImagesStageInfo { ImageSet = "R21" },
                new WordListMultipleChoiceStageInfo(),
            ]));
        host.Run(0.5);
        var participant = new WordsParticipant(host);
        participant.Play();
        host.Run(1);
        Assert.Empty(host.Problems);

        // ToDictionary throws on a repeated key, so this also requires that no two stages log the
        // same StageType. Nine stages then make nine records.
        var records = NewDevice.Records("Default", 0, "BatteryLog").ToDictionary(record => $"{record["StageType"]}");
        Assert.Equal(9, records.Count);
        Assert.Contains("Computer voice", $"{records["VerbalQuestion"]["Material"]}");

        // The words come in random order, and Assert.Equal compares sequences item by item, so the
        // log must hold the order of this very run, not just the right words.
        Assert.Equal(participant.Diary["WordListShowWords"], Texts(records["WordListShowWords"]["WordList"], "Word"));

        var recognition = records["WordListRecognition"]["Summary"]!;
        // A logged word is turned into the form of a diary note, such as "word YES", so that
        // order, word and answer are compared at once.
        Assert.Equal(participant.Diary["WordListRecognition"], recognition["WordResults"]!.AsArray().Select(word => $"{word!["Word"]} {((bool)word["IsYes"]! ? "YES" : "NO")}"));
        Assert.Equal((10, 10, 0), ((int)recognition["NumCorrectYesAnswers"]!, (int)recognition["NumCorrectNoAnswers"]!, (int)recognition["NumIncorrectAnswers"]!));
        // Index 1 is the second word. Its answer must be logged 700 after its display, give or
        // take 20.
        Assert.Equal(700, (double)recognition["WordResults"]![1]!["AnswerTime"]! - (double)recognition["WordResults"]![1]!["DisplayTime"]!, tolerance: 20);

        Assert.Equal(participant.Diary["MultipleChoiceWords"], records["WordListMultipleChoice"]["Answered"]!.AsArray().Select(answer => $"{answer!["Prompt"]} {answer["Answer"]}"));

        var trained = records["WordPairTraining"]["WordPairs"]!.AsArray();
        // Each pair is flattened to its first and then its second word, which is the order of
        // hearing. A word logged at 5000 may be heard from 4980 to 5120.
        AssertHeard(participant.Heard["ACTWordPairTraining"], trained.SelectMany(pair => new[] { pair!["Word1Timestamp"], pair["Word2Timestamp"] }));
        // An undisturbed recall logs two entries for a pair: the word that is played, with its
        // StartTime, then the answer, with ExpectedWord and Name. Chunks of two keep them
        // together, and an additional "Play" would shift all that follow.
        var asked = records["WordPairRecall"]["Recordings"]!.AsArray().Chunk(2).ToArray();
        AssertHeard(participant.Heard["ACTWordPairRecall"], asked.Select(pair => pair[0]!["StartTime"]));
        // Recall may ask in another order than training, so the expected answer is looked up by
        // the first word of its pair.
        var learned = trained.ToDictionary(pair => $"{pair!["Word1"]}", pair => $"{pair!["Word2"]}");
        Assert.All(asked, pair => Assert.Equal(learned[$"{pair[0]!["Word"]}"], $"{pair[1]!["ExpectedWord"]}"));

        AssertSaid(participant.Diary["Recording"], [$"{records["Recording"]["Summary"]!["RecordingFilename"]}"]);
        AssertSaid(participant.Diary["ACTVerbalQuestion"], [$"{records["VerbalQuestion"]["RecordingName"]}"]);
        AssertSaid(participant.Diary["ACTWordPairRecall"], asked.Select(pair => $"{pair[1]!["Name"]}"));
        AssertSaid(participant.Diary["ACTBostonNaming"], Texts(records["ImagesRecall"]["Recordings"], "RecordingName"));
        // Assert.All passes on an empty list, so the count is settled before the files are looked
        // at.
        Assert.Equal(21, records["ImagesRecall"]["Recordings"]!.AsArray().Count);
        Assert.All(records["ImagesRecall"]["Recordings"]!.AsArray(), recording =>
        {
            // The image's name must also stand in the sound file itself, as its title tag, and
            // agree with the log's entry for that file.
            using var file = new VorbisReader(Path.Combine(LogFolder, $"{recording!["RecordingName"]}"));
            Assert.Equal($"{recording["Image"]}", file.Tags.Title);
        });
    }

    /// <summary>A headset that is pulled out takes both with it. Nobody loses a word by that, and nothing is recorded that isn't for the task.</summary>
    [Fact]
    public void Whoever_speaks_and_listens_is_asked_for_headphones_and_microphone_and_goes_on()
    {
        using var device = new NewDevice(1280, 800);
        var host = device.Host;
        var installation = ModuleLibrary.Install(ModuleLibrary.Get(ModuleType.ACT));
        host.Await(() => installation.Task.IsCompleted);

        host.HasHeadphones = false;
        BatteryManager.RunBattery(new BatteryInfo("Words", "", [new WordListWordPairRecallStageInfo()]));
        host.RunUntil(() => host.Shows("Nothing can be heard yet"));
        // Half a second passes with the notice open, so that a recording begun too early would
        // show its dot.
        host.Run(0.5);
        Assert.Null(host.Scenes.Find("Recording dot"));
        host.HasHeadphones = true;
        host.Press("Ok");

        host.RunUntil(() => host.Shows("Say the word"));
        Assert.NotNull(host.Scenes.Find("Recording dot"));
        // Both go while the answer is being recorded, which cuts that recording off.
        host.HasHeadphones = host.HasMicrophone = false;
        host.RunUntil(() => host.Shows("Could not access the microphone"));
        host.HasHeadphones = host.HasMicrophone = true;
        host.Press("Ok");
        // No more keys are pressed from here, so the stage has to reach its end by itself.
        host.RunUntil(() => !BatteryManager.IsRunning);

        var recordings = NewDevice.Records("Default", 0, "BatteryLog").Single()["Recordings"]!.AsArray().Where(entry => $"{entry!["Type"]}" == "Record");
        // The recording that was cut off stays in the log as incomplete, and seven complete ones
        // follow it.
        Assert.Equal([false, .. Enumerable.Repeat(true, 7)], recordings.Select(entry => (bool)entry!["IsComplete"]!));
    }

    /// <summary>Nobody can say what belongs to a word that they have forgotten.</summary>
    [Fact]
    public void Whoever_is_interrupted_before_they_answer_hears_the_word_again()
    {
        using var device = new NewDevice(1280, 800);
        var host = device.Host;
        var installation = ModuleLibrary.Install(ModuleLibrary.Get(ModuleType.ACT));
        host.Await(() => installation.Task.IsCompleted);
        BatteryManager.RunBattery(new BatteryInfo("Words", "", [new WordListWordPairRecallStageInfo()]));
        host.RunUntil(() => host.Shows("Say the word"));
        host.Minimise(20);
        host.PressKey(Key.Enter);
        host.RunUntil(() => !BatteryManager.IsRunning);
        var entries = NewDevice.Records("Default", 0, "BatteryLog").Single()["Recordings"]!.AsArray();
        // Without the interruption, "Play" and "Record" would alternate from the start. The second
        // "Play" is the repeated word, as the next line confirms, and the interrupted attempt
        // leaves no "Record" between them.
        Assert.Equal(["Play", "Play", "Record", "Play", "Record"], entries.Take(5).Select(entry => $"{entry!["Type"]}"));
        Assert.Equal($"{entries[0]!["Word"]}", $"{entries[1]!["Word"]}");
    }

    private static string LogFolder => Path.Combine(Folders.Data, "Logs", "Permanent", "Default");

    /// <summary>
    /// A missing list throws and so fails the test, while a missing field becomes an empty text.
    /// </summary>
    private static IEnumerable<string> Texts(JsonNode? entries, string field) => entries!.AsArray().Select(entry => $"{entry![field]}");

    /// <summary>Spoken words begin softly, so they are heard a little later.</summary>
    private static void AssertHeard(List<double> heard, IEnumerable<JsonNode?> logged) =>
        Assert.All(heard.Zip(logged.Select(time => (double)time!), (ear, log) => ear - log), late => Assert.InRange(late, -20, 120));

    /// <summary>
    /// Compares recordings by their content. The participant speaks in clicks, and their number
    /// tells which recording a file holds, so files that were swapped or cut short don't match the
    /// diary. Notes that don't end with "clicks" are left out, and the files must come in the
    /// diary's order.
    /// </summary>
    private static void AssertSaid(List<string> diary, IEnumerable<string> files)
    {
        Assert.Equal(diary.Where(note => note.EndsWith("clicks")), files.Select(file =>
        {
            // A file that the log names but that doesn't exist throws here.
            using var recording = File.OpenRead(Path.Combine(LogFolder, file));
            return $"{WordsParticipant.CountClicks(OggEncoding.Read(recording).Samples)} clicks";
        }));
    }
}
