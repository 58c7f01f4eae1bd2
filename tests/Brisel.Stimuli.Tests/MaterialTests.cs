/*
 * Puts small files into the folders of modules, or hands over bytes, and checks what the task
 * libraries make of them. A new host for each test starts with empty folders, so a test has to
 * write its files before it calls a library. Single bad or missing items are skipped or replaced
 * and mostly leave a message in the host's problem list, whose order is checked too. Input of
 * which nothing can be used throws instead.
 */
using System.Text;
using Brisel.Stimuli;
using Quarl.Audio;
using Quarl.Audio.Synthesis;
using Quarl.Host;

namespace Brisel.Tests;

/// <summary>What tasks make of the files of modules.</summary>
public class MaterialTests : HostedTests
{
    [Fact]
    public void Recordings_play_at_one_level_however_they_were_made()
    {
        var path = Speak(ModuleType.Digits_SP, "Digit_03.wav", 0.5);
        var loud = DigitSequenceLibrary.GetDigitClip(3, AVDATLanguage.Spanish)!.Cache();
        // One second at 44100 Hz, with 1024 samples of silence added at either end.
        Assert.Equal(44100 + 2 * 1024, loud.ChannelSamples);
        Assert.All(loud.Samples[..1024].Concat(loud.Samples[^1024..]), sample => Assert.Equal(0, sample));
        // Leaves out the silence and another 1024 samples at each end, so that only the steady
        // middle is measured.
        Assert.Equal(0.0078125, new SimpleAudioClip(loud.Samples[2048..^2048], 1).GetChannelRMS()[0], 1e-4);

        // Somebody puts a better recording in its place while the app runs.
        File.Delete(path);
        // Fifty times softer than before, yet the next clip must have the same RMS. This fails if
        // the library keeps the old clip or stops levelling.
        Speak(ModuleType.Digits_SP, "Digit_03.wav", 0.01);
        var soft = DigitSequenceLibrary.GetDigitClip(3, AVDATLanguage.Spanish)!.Cache();
        Assert.Equal(loud.GetChannelRMS()[0], soft.GetChannelRMS()[0], 1e-5);

        Assert.Null(DigitSequenceLibrary.GetDigitClip(4, AVDATLanguage.Spanish));
        // Only the Spanish digit was recorded, so the other language has nothing to fall back on.
        Assert.Null(AVDATLibrary.GetDigitTrack(3, AVDATLanguage.English));
    }

    [Fact]
    public void Words_and_pictures_go_by_their_numbers_and_tell_their_names()
    {
        Speak(ModuleType.ACT, "7A-tree.wav", 0.1);
        Speak(ModuleType.ACT, "7B-apple.wav", 0.1);
        File.WriteAllBytes(Path.Combine(ModuleLibrary.Get(ModuleType.ACT).Location, "NewBoston05-bench.png"), new Picture(20, 10).ToPng());

        // Files are found by the number before the dash, here 7A for the cue and 7B for the
        // answer, while the whole name without its extension is passed on.
        var (cue, answer) = ACTLibrary.GetRecallWords("Set 1").First();
        Assert.Equal(("7A-tree", "7B-apple"), (cue!.FileName, answer));
        Assert.Equal(80, cue.Stream.Cache().Samples[2048..^2048].LevelAt(AudioChannel.Left), 0.1);
        Assert.Equal((null, null), ACTLibrary.GetTrainingWordPairs("Set 1").First());

        // The second picture has no file. It comes as a blank name with a picture 4 pixels wide,
        // so the sequence keeps its length.
        var pictures = ACTLibrary.GetBostonImages("ADPR", useNewImages: true).Take(2).ToArray();
        Assert.Equal([("NewBoston05-bench", 20), ("", 4)], pictures.Select(picture => (picture.FileName, picture.Picture.Width)));
        Assert.Equal(
            ["The word 1A is missing.", "The word 1B is missing.", "Boston image file does not exist: \"NewBoston08-*.png\""],
            Host.Problems.Select(problem => problem.Message));
    }

    [Fact]
    public void Faces_are_counted_up_to_the_first_gap()
    {
        var folder = Directory.CreateDirectory(Path.Combine(ModuleLibrary.Get(ModuleType.ER40).Location, "Sad")).FullName;
        foreach (var number in new[] { 1, 2, 4 }) File.WriteAllText(Path.Combine(folder, $"Sad {number}.png"), "no picture");
        // Number 3 is missing, so 4 is not reached. Counting looks at names only: the files hold
        // plain text and count all the same, though loading one gives null. A folder that doesn't
        // exist counts as 0.
        Assert.Equal(2, ER40Library.Count("Sad"));
        Assert.Equal(0, ER40Library.Count("Happy"));
        Assert.Null(ER40Library.LoadSprite("Sad", 1));
    }

    [Fact]
    public void Matrices_are_cut_from_their_pictures()
    {
        var folder = Directory.CreateDirectory(Path.Combine(ModuleLibrary.Get(ModuleType.MatrixReasoning).Location, "MatrixReasoning")).FullName;
        // Two entries remain: A.001 with answer 3 and A.003 with 8, which become 2 and 7 as
        // answers count from 0. A third field is allowed, a repeated name keeps its first answer,
        // and the blank line ends the list, so A.004 is neither counted nor reported.
        File.WriteAllLines(Path.Combine(folder, "MSetA.txt"), ["A.001,3", "A.002", "A.001,4", "A.003,8,hard", "", "A.004,1"]);
        File.WriteAllLines(Path.Combine(folder, "MSetB.txt"), ["B.001,?"]);
        // Just large enough for the last part, which starts at (759, 570) and is 178 pixels wide
        // and high.
        using var picture = new Picture(937, 748);
        picture.Write(pixels =>
        {
            for (var i = 0; i < 937 * 748; i++)
            {
                var (x, y) = (i % 937, i / 937);
                // Each pixel carries its own position: red and green hold the low bytes of x and
                // y, blue the rest of x in its lower four bits and of y in its upper four. At
                // (759, 570) that is 247, 58 and 2 + 16 * 2 = 34, from which Place gets back 247 +
                // 2 * 256 and 58 + 2 * 256.
                new[] { (byte)x, (byte)y, (byte)(x / 256 + 16 * (y / 256)), byte.MaxValue }.CopyTo(pixels[(4 * i)..]);
            }
        });
        File.WriteAllBytes(Path.Combine(folder, "A.001.png"), picture.ToPng());

        var problems = MatrixLibrary.Load("MSetA.txt");
        Assert.Equal((2, 2, 7), (problems.Count, problems.GetAnswer(0), problems.GetAnswer(1)));
        Assert.Equal(
            [
                (0, 0), (190, 0), (380, 0), (0, 190), (190, 190), (380, 190), (0, 380), (190, 380), (380, 380),
                (570, 0), (759, 0), (570, 190), (759, 190), (570, 380), (759, 380), (570, 570), (759, 570),
            ],
            problems.LoadPictures(0).Select(part => (Place(part[0, 0]), Place(part[177, 177]))).Select(corners =>
            {
                // The opposite corner lies 177 pixels further both ways, so a part is neither
                // scaled nor turned.
                Assert.Equal((corners.Item1.X + 177, corners.Item1.Y + 177), corners.Item2);
                return corners.Item1;
            }));
        // A.003 is in the list but has no picture file, which gives no parts and a message instead
        // of an exception.
        Assert.Empty(problems.LoadPictures(1));
        Assert.Equal(
            ["Invalid Line: A.002", "Asset listed twice: A.001", "Skipping assetname: A.003"], Host.Problems.Select(problem => problem.Message));
        Assert.Throws<InvalidDataException>(() => MatrixLibrary.Load("MSetB.txt"));

        static (int X, int Y) Place(Color color)
        {
            var pixel = color.ToBytes();
            return (pixel.Red + pixel.Blue % 16 * 256, pixel.Green + pixel.Blue / 16 * 256);
        }
    }

    [Fact]
    public void Of_a_recording_with_two_channels_the_mean_is_heard()
    {
        float[] spoken = [.. Enumerable.Range(0, 44100).Select(i => 0.2f * MathF.Sin(0.05f * i))];
        var (one, two) = (Path.Combine(Folders.Data, "One.wav"), Path.Combine(Folders.Data, "Two.wav"));
        WaveEncoding.SaveFile(one, 1, 44100, spoken);
        // The channels have 1.5 and 0.5 times the samples, so their mean is the mono recording
        // again.
        WaveEncoding.SaveFile(two, 2, 44100, [.. spoken.SelectMany(sample => new[] { 1.5f * sample, 0.5f * sample })]);
        Assert.Equal(Brisel.Stimuli.Recording.Load(one)!.Cache().Samples, Brisel.Stimuli.Recording.Load(two)!.Cache().Samples, (a, b) => Math.Abs(a - b) < 1e-5);
    }

    [Fact]
    public void What_cant_be_read_costs_that_question_not_the_quiz()
    {
        // Some editors put a mark before the text, and a decimal point into whole numbers.
        var questions = QuestionBank.Read(Encoding.UTF8.GetBytes(
            $$"""
            {{'\uFEFF'}}[
                {{Question("one", "1.0", "\"b\"", "12.0")}}, {{Question("two", "\"2\"", "\"D\"", "\"\"")}},
                {{Question("no level", "\"high\"", "\"a\"", "1")}}, {{Question("no answer", "1", "\"x\"", "1")}}, {{Question("", "1", "\"a\"", "1")}},
                {"question": "no choices", "level": 1, "correct": "a"}, null, 7
            ]
            """));
        // Refused are the level "high", the answer "x", the empty text, the entry without choices,
        // null and 7. The first two questions pass although their numbers come as 1.0, "2" and
        // 12.0.
        Assert.Equal(6, Host.Problems.Count);

        // Answers become indices, "b" 1 and "D" 3, and an empty picture number becomes null. A
        // question is drawn only once, so the third draw finds none.
        var first = questions.Draw(1)!;
        Assert.Equal(("one", 1, 12, 3), (first.Text, first.Correct, first.Picture, first.TopicID));
        // The level has no other question.
        var second = questions.Draw(1)!;
        Assert.Equal(("two", 3, null), (second.Text, second.Correct, second.Picture));
        Assert.Null(questions.Draw(1));

        foreach (var file in new[] { "", "{}", "[]", "[{" }) Assert.Throws<InvalidDataException>(() => QuestionBank.Read(Encoding.UTF8.GetBytes(file)));

        // Level, answer and picture go in as raw JSON, so a caller chooses between number and
        // string and brings the quotes along.
        static string Question(string text, string level, string correct, string picture) =>
            $$"""{"question":"{{text}}","topic":"t","TopicID":3,"a":"1","b":"2","c":3,"d":"4","correct":{{correct}},"level":{{level}},"facts":"f","picture number":{{picture}}}""";
    }

    /// <summary>
    /// Writes one second of a 440 Hz tone as a module's recording, making the folder first since a
    /// new device has none. The path is returned so that a test can replace the file.
    /// </summary>
    private static string Speak(ModuleType type, string file, double amplitude)
    {
        var path = Path.Combine(Directory.CreateDirectory(ModuleLibrary.Get(type).Location).FullName, file);
        WaveEncoding.SaveStream(path, new SineWave(amplitude, 440).Truncate(1.0));
        return path;
    }
}
