/*
 * Writes the recordings to disk and reads them back, to check names, number, loudness and length
 * of the sounds. Each test gets a temporary folder of its own, which Dispose deletes with all that
 * was written. The talkers' phrases are also compared in memory, as sentences are joined from them
 * and have to fit one another sample by sample.
 */
using Quarl.Audio;

namespace Brisel.Material.Tests;

public sealed class RecordingTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory().FullName;

    /// <summary>
    /// Gives the writing methods one shape, so that they can stand in a table and be told apart by
    /// their method names.
    /// </summary>
    private delegate Task WriteModule(string folder, IProgress<float>? progress, CancellationToken abort);

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Fact]
    public async Task Each_module_holds_the_sounds_that_tasks_look_for()
    {
        var digits = Enumerable.Range(1, 9).Select(digit => $"Digit_0{digit}.wav").ToArray();
        // 26 letters and the digits 1 to 9 make 35 names, which both voices use, so that module
        // needs 70 files.
        string[] characters = [.. Enumerable.Range('A', 26).Select(letter => $"{(char)letter}.wav"), .. Enumerable.Range(1, 9).Select(digit => $"{digit}.wav")];
        (WriteModule Write, string[] Patterns)[] modules =
        [
            (Recordings.WriteEnglishDichoticSentences, [.. Enumerable.Range(1, 6).Select(number => $"DSI_{number}.wav")]),
            (Recordings.WriteSpanishDichoticSentences, [.. Enumerable.Range(1, 6).Select(number => $"DSI_SP{number}.wav")]),
            (Recordings.WriteEnglishDigits, digits),
            (Recordings.WriteSpanishDigits, digits),
            (
                Recordings.WriteLettersAndNumbers,
                [.. characters.Select(name => $"Male_Audio/{name}"), .. characters.Select(name => $"Female_Audio/{name}")]),
            (
                Recordings.WriteMemoryItems,
                [
                    .. Enumerable.Range(1, 8).SelectMany(number => new[] { $"{number}A-*.wav", $"{number}B-*.wav", $"Q{number}*.ogg" }),
                    "Story1*.ogg", "Story2*.ogg",
                ]),
        ];
        foreach (var (write, patterns) in modules)
        {
            // The English and the Spanish digits have the same file names. A folder named after
            // the writing method keeps them apart.
            var module = Path.Combine(folder, write.Method.Name);
            await write(module, null, default);
            // A pattern that matches no file or several fails here. The count below then catches
            // files that nobody looks for.
            foreach (var pattern in patterns) AssertAudible(Assert.Single(Directory.GetFiles(module, pattern)));
            Assert.Equal(patterns.Length, Directory.GetFiles(module, "*", SearchOption.AllDirectories).Length);
        }
    }

    [Fact]
    public void A_talker_says_every_sentence_under_its_own_name()
    {
        // Eight callsigns, four colors and eight numbers give 256 sentences.
        Recordings.WriteTalker("TalkerSP3", folder, default);
        Assert.Equal(8 * 4 * 8, Directory.GetFiles(Path.Combine(folder, "TalkerSP3")).Length);

        // The first callsign, the third color, the eighth number.
        Assert.True(WaveEncoding.LoadQuarlSimple(Path.Combine(folder, "TalkerSP3", "000207.wav"), out var sentence));
        var phrases = Recordings.ReadPhrases("TalkerSP3");
        // The phrases lie in one list: callsigns at 0 to 7, colors at 8 to 11, numbers at 12 to
        // 19. The file name has two digits for each part, counted from zero, so 00, 02 and 07 lead
        // to the indexes 0, 10 and 19.
        float[] expected = [.. phrases[0], .. phrases[8 + 2], .. phrases[8 + 4 + 7]];
        Assert.Equal(expected.Length, sentence.Samples.Length);
        Assert.All(expected.Zip(sentence.Samples), pair => Assert.Equal(pair.First, pair.Second, 0.0001f));
    }

    /// <summary>Or a masker would leave parts of the target free, and say by its level which one it is.</summary>
    [Fact]
    public void All_talkers_say_their_phrases_at_the_same_times_and_levels()
    {
        // Eight talkers in each of two languages, with 20 phrases each, make 320.
        var phrases = Enumerable.Range(0, 8).SelectMany(i => new[] { $"Talker{i}", $"TalkerSP{i}" }).SelectMany(Recordings.ReadPhrases).ToArray();
        Assert.Equal(2 * 8 * (8 + 4 + 8), phrases.Length);
        Assert.All(phrases, phrase =>
        {
            const int margin = Recordings.PhraseMargin;
            Assert.Equal(phrases[0].Length, phrase.Length);
            // The first sample louder than 0.005 counts as the start of speech. It may lie up to
            // 441 samples before or after the margin.
            Assert.Equal(margin, Array.FindIndex(phrase, sample => MathF.Abs(sample) > 0.005f), 441.0);
            // The margins are cut off first, as their near silence would lower the measured level.
            Assert.Equal(0.07, new SimpleAudioClip(phrase[margin..^margin], 1).GetChannelRMS()[0], 0.002);
            Assert.True(phrase.Max(MathF.Abs) < 0.9, "It is clipped.");
            // First and last sample must be almost zero, because phrases are put together without
            // a fade, and a jump between them would be heard.
            Assert.True(MathF.Abs(phrase[0]) + MathF.Abs(phrase[^1]) < 0.0001, "It clicks where it is joined.");
        });
    }

    /// <summary>
    /// Chooses the decoder by the file's ending, then asks for one channel and the level that the
    /// talkers' phrases have too. A silent or cut-off file fails by its level or its duration.
    /// </summary>
    private static void AssertAudible(string path)
    {
        // The stream is used for Ogg files; wave files are loaded by their path while it is open,
        // which works because OpenRead lets others read.
        using var file = File.OpenRead(path);
        SimpleAudioClip? sound;
        if (path.EndsWith(".ogg", StringComparison.Ordinal)) sound = OggEncoding.Read(file);
        else Assert.True(WaveEncoding.LoadQuarlSimple(path, out sound));
        Assert.Equal(1, sound.Channels);
        Assert.Equal(0.07, sound.GetChannelRMS()[0], 0.002);
        Assert.InRange(sound.Duration, 0.2, 30);
    }
}
