using Quarl.Host;

namespace Brisel.Stimuli;

/// <summary>The pictures that go with the questions of the quiz. There are thousands, so each is read when it is shown.</summary>
public static class KnowledgeBuilderLibrary
{
    /// <returns>The picture, or null when there is none with this number that can be read.</returns>
    public static Picture? LoadSprite(int number) => Read(ModuleLibrary.Get(ModuleType.KnowledgeBuilder).Find($"pic{number:D4}.jpg"));

    internal static Picture? Read(string? path)
    {
        if (path is null) return null;
        try
        {
            return Picture.Load(path);
        }
        catch (Exception failure) when (failure is InvalidDataException or IOException or UnauthorizedAccessException)
        {
            Log.Error($"{path} can't be shown.", failure);
            return null;
        }
    }
}

/// <summary>Faces that show an emotion.</summary>
public static class ER40Library
{
    private const int MostOfOneEmotion = 12;

    /// <summary>How many faces there are of an emotion: they are numbered from 1 without a gap.</summary>
    /// <param name="emotion">"Happy", "Sad", "Angry", "Fearful" or "Neutral".</param>
    public static int Count(string emotion) =>
        Enumerable.Range(1, MostOfOneEmotion).TakeWhile(number => Find(emotion, number) is not null).Count();

    /// <inheritdoc cref="KnowledgeBuilderLibrary.LoadSprite"/>
    public static Picture? LoadSprite(string emotion, int number) => KnowledgeBuilderLibrary.Read(Find(emotion, number));

    private static string? Find(string emotion, int number) => ModuleLibrary.Get(ModuleType.ER40).Find($"{emotion}/{emotion} {number}.png");
}
