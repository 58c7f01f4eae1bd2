using Quarl.Audio;

namespace Brisel.Material;

/// <summary>
/// The recordings that tasks can be tried with, spoken by computer voices (scripts/material/voices). Each function writes those of
/// one module into an empty folder, under the names that the tasks look for.
/// </summary>
public static class Recordings
{
    private const int Talkers = 8, Callsigns = 8, Colors = 4, Numbers = 8;

    /// <summary>Samples before a phrase begins, and after it ends.</summary>
    internal const int PhraseMargin = 882;

    public static Task WriteEnglishSentences(string folder, IProgress<float>? progress, CancellationToken abort) =>
        WriteSentences("Talker", folder, progress, abort);

    public static Task WriteSpanishSentences(string folder, IProgress<float>? progress, CancellationToken abort) =>
        WriteSentences("TalkerSP", folder, progress, abort);

    public static Task WriteEnglishDichoticSentences(string folder, IProgress<float>? progress, CancellationToken abort) =>
        WriteAll("DSI/DSI English Audio/", folder, progress, abort);

    public static Task WriteSpanishDichoticSentences(string folder, IProgress<float>? progress, CancellationToken abort) =>
        WriteAll("DSI/DSI Spanish Audio/", folder, progress, abort);

    public static Task WriteEnglishDigits(string folder, IProgress<float>? progress, CancellationToken abort) =>
        WriteAll("Digits/EN/", folder, progress, abort);

    public static Task WriteSpanishDigits(string folder, IProgress<float>? progress, CancellationToken abort) =>
        WriteAll("Digits/SP/", folder, progress, abort);

    public static Task WriteLettersAndNumbers(string folder, IProgress<float>? progress, CancellationToken abort) =>
        WriteAll("LetterNumberAudio/", folder, progress, abort);

    /// <summary>Word pairs, questions and stories for the memory tasks.</summary>
    public static Task WriteMemoryItems(string folder, IProgress<float>? progress, CancellationToken abort) =>
        WriteAll("ACT/", folder, progress, abort);

    /// <summary>The lines of the guide of the games, named by the keys of their texts.</summary>
    public static Task WriteGuide(string folder, IProgress<float>? progress, CancellationToken abort) =>
        WriteAll("Guide/", folder, progress, abort);

    /// <summary>
    /// The phrases of a talker: those with a callsign, then those with a color, then those with a number. All are equally long,
    /// silence included, so any three of them make a sentence, and talkers who speak together begin each phrase together.
    /// </summary>
    internal static float[][] ReadPhrases(string talker)
    {
        var samples = Read($"Sentences/{talker}.ogg");
        float[][] phrases = [.. samples.Chunk(samples.Length / (Callsigns + Colors + Numbers))];

        // Compression blurs each word a little into the silence around it: without slopes, it would click where phrases are joined.
        foreach (var phrase in phrases) Windowing.ApplyWindow(phrase, Windowing.Function.Hann, smoothingSamples: PhraseMargin, channels: 1);
        return phrases;
    }

    /// <summary>All sentences of one talker. Two digits each name the callsign, the color and the number.</summary>
    internal static void WriteTalker(string talker, string folder, CancellationToken abort)
    {
        var phrases = ReadPhrases(talker);
        Directory.CreateDirectory(Path.Combine(folder, talker));
        Parallel.For(0, Callsigns * Colors * Numbers, new() { CancellationToken = abort }, sentence =>
        {
            var (callsign, color, number) = (sentence / Numbers / Colors, sentence / Numbers % Colors, sentence % Numbers);
            Write(
                Path.Combine(folder, talker, $"{callsign:D2}{color:D2}{number:D2}.wav"),
                [.. phrases[callsign], .. phrases[Callsigns + color], .. phrases[Callsigns + Colors + number]]);
        });
    }

    private static Task WriteSentences(string talkers, string folder, IProgress<float>? progress, CancellationToken abort) => Task.Run(() =>
    {
        for (var i = 0; i < Talkers; i++)
        {
            WriteTalker($"{talkers}{i}", folder, abort);
            progress?.Report((i + 1f) / Talkers);
        }
    }, abort);

    /// <summary>What the tasks expect as a wave file is stored as "….wav.ogg"; the rest stays compressed.</summary>
    private static Task WriteAll(string module, string folder, IProgress<float>? progress, CancellationToken abort) => Task.Run(() =>
    {
        string[] names = [.. typeof(Recordings).Assembly.GetManifestResourceNames().Where(name => name.StartsWith(module, StringComparison.Ordinal))];
        for (var i = 0; i < names.Length; i++)
        {
            abort.ThrowIfCancellationRequested();
            var path = Path.Combine(folder, names[i][module.Length..]);
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            if (path.EndsWith(".wav.ogg", StringComparison.Ordinal)) Write(path[..^".ogg".Length], Read(names[i]));
            else Copy(names[i], path);
            progress?.Report((i + 1f) / names.Length);
        }
    }, abort);

    private static Stream Open(string name) => typeof(Recordings).Assembly.GetManifestResourceStream(name)!;

    private static float[] Read(string name)
    {
        using var recording = Open(name);
        return OggEncoding.Read(recording).Samples;
    }

    private static void Copy(string name, string path)
    {
        using var recording = Open(name);
        using var file = File.Create(path);
        recording.CopyTo(file);
    }

    private static void Write(string path, float[] samples)
    {
        using var file = File.Create(path);
        WaveEncoding.Write(file, 1, IQuarlStream.StandardRate, samples);
    }
}
