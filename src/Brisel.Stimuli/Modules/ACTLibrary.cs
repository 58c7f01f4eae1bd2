using Quarl.Audio;
using Quarl.Host;
using SkiaSharp;

namespace Brisel.Stimuli;

/// <summary>The words, questions, stories and pictures of the memory tests, and the orders in which they come.</summary>
public static class ACTLibrary
{
    /// <summary>In dB SPL.</summary>
    private const double Level = 80;

    private static readonly int[][] TrainingOrders =
        [[0, 1, 2, 3, 4, 5, 6, 7], [4, 7, 5, 6, 3, 0, 2, 1], [1, 2, 3, 4, 7, 6, 5, 0], [4, 0, 3, 7, 1, 2, 5, 6]];

    private static readonly int[][] RecallOrders =
        [[6, 5, 4, 1, 7, 0, 3, 2], [7, 1, 0, 3, 4, 2, 6, 5], [5, 6, 1, 0, 2, 3, 4, 7], [4, 0, 3, 7, 1, 2, 5, 6]];

    private static readonly int[][] BostonSets =
    [
        [4, 7, 11, 12, 13, 17, 19, 20, 21, 22],
        [0, 1, 2, 3, 5, 6, 8, 9, 10, 12, 14, 15, 16, 18, 21],
        [.. Enumerable.Range(0, 23).Except([4, 7])],
        [.. Enumerable.Range(0, 23)],
    ];

    /// <summary>A recorded word, with the name of its file: what it says follows the dash.</summary>
    public sealed record Word(string FileName, IQuarlStream Stream);

    /// <summary>A picture to name, with the name of its file: what it shows follows the dash.</summary>
    public sealed record NamedPicture(string FileName, Picture Picture);

    public static IReadOnlyList<string> QuestionNames { get; } =
        ["Presidents", "Panama", "Labor Day", "King", "Clothes", "Envelope", "Borrow", "Movies"];

    public static IReadOnlyList<string> StoryNames { get; } = ["Helen Carter", "Martin Brooks"];

    public static IReadOnlyList<string> WordPairOrderNames { get; } = ["Set 1", "Set 2", "Set 3", "Recall Delayed"];

    public static IReadOnlyList<string> BostonSetNames { get; } = ["ADPR", "CERAD", "R21", "All"];

    private static Module Module => ModuleLibrary.Get(ModuleType.ACT);

    /// <summary>Reads a question on another thread; null when it is missing.</summary>
    public static Task<IQuarlStream?> GetQuestionTrack(string name) => GetTrack("Q", IndexOf(name, QuestionNames, "question"));

    /// <summary>Reads a story on another thread; null when it is missing.</summary>
    public static Task<IQuarlStream?> GetStoryTrack(string name) => GetTrack("Story", IndexOf(name, StoryNames, "story"));

    /// <summary>The pairs to learn, each read when its turn comes. A missing word is null.</summary>
    public static IEnumerable<(Word? Cue, Word? Answer)> GetTrainingWordPairs(string order) =>
        TrainingOrders[IndexOf(order, WordPairOrderNames, "word pair order")].Select(pair => (GetWord(pair, 'A'), GetWord(pair, 'B')));

    /// <summary>The first words of the pairs, each read when its turn comes, with the file names of the words that belong to them.</summary>
    public static IEnumerable<(Word? Cue, string? Answer)> GetRecallWords(string order) =>
        RecallOrders[IndexOf(order, WordPairOrderNames, "word pair order")]
            .Select(pair => (GetWord(pair, 'A'), Path.GetFileNameWithoutExtension(FindWord(pair, 'B'))));

    /// <summary>The pictures of a set, each read when its turn comes. In the place of a missing one comes a red square.</summary>
    public static IEnumerable<NamedPicture> GetBostonImages(string set, bool useNewImages) =>
        BostonSets[IndexOf(set, BostonSetNames, "Boston set")].Select(picture => GetPicture($"{(useNewImages ? "New" : "")}Boston{picture + 1:00}-*.png"));

    /// <summary>What a file says or shows: its name after the dash, or the whole name if it has none.</summary>
    public static string GetContent(string fileName) => fileName[(fileName.IndexOf('-') + 1)..];

    private static Task<IQuarlStream?> GetTrack(string kind, int index) => Work.Run<IQuarlStream?>(() =>
    {
        var path = Module.Find($"{kind}{index + 1}*.ogg");
        if (path is null) Log.Error($"Ogg file does not exist with prefix: {kind}{index + 1}");
        return Recording.Load(path) is { } sound ? FinishedSound.AtLevel(sound, Level) : null;
    });

    private static Word? GetWord(int pair, char letter)
    {
        if (FindWord(pair, letter) is { } path && Recording.Load(path) is { } stream)
            return new(Path.GetFileNameWithoutExtension(path), FinishedSound.AtLevel(stream, Level));
        Log.Error($"The word {pair + 1}{letter} is missing.");
        return null;
    }

    private static string? FindWord(int pair, char letter) => Module.Find($"{pair + 1}{letter}-*.wav");

    private static NamedPicture GetPicture(string pattern)
    {
        var path = Module.Find(pattern);
        if (KnowledgeBuilderLibrary.Read(path) is { } picture) return new(Path.GetFileNameWithoutExtension(path)!, picture);
        Log.Error($"Boston image file does not exist: \"{pattern}\"");
        var square = new Picture(4, 4);
        square.Draw(canvas => canvas.Clear(SKColors.Red));
        return new("", square);
    }

    private static int IndexOf(string name, IReadOnlyList<string> names, string kind)
    {
        var index = names.ToList().IndexOf(name);
        if (index < 0) Log.Error($"Unknown {kind} name: {name}");
        return Math.Max(0, index);
    }
}
