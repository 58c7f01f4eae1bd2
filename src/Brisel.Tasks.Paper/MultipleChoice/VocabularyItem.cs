using System.Text.Json;

namespace Brisel.Tasks.Paper;

/// <summary>A word with some others, of which one means about the same.</summary>
/// <param name="Correct">One of the choices.</param>
internal sealed record VocabularyItem(string Prompt, string Correct, string[] Choices)
{
    private static readonly JsonSerializerOptions Names = new(JsonSerializerDefaults.Web)
    {
        RespectRequiredConstructorParameters = true,
        AllowDuplicateProperties = false,
    };

    /// <summary>Reads a file like this: { "words": [ { "prompt": "talk", "correct": "speak", "choices": ["draw", "eat", "speak", "sleep"] } ] }</summary>
    /// <exception cref="JsonException">It is no such file.</exception>
    public static VocabularyItem[] ReadAll(byte[] json)
    {
        var words = JsonSerializer.Deserialize<WordFile>(json, Names)!.Words;
        return Array.Find(words, word => !word.Choices.Contains(word.Correct)) is { } wrong
            ? throw new JsonException($"The right answer to \"{wrong.Prompt}\" is none of its choices.")
            : words;
    }

    private sealed record WordFile(VocabularyItem[] Words);
}
