using System.Text.Json;
using System.Text.Json.Nodes;
using Quarl.Host;

namespace Brisel.Tasks.Paper;

/// <summary>A word with some others, of which one means about the same.</summary>
/// <param name="Correct">One of the choices.</param>
internal sealed record VocabularyItem(string Prompt, string Correct, string[] Choices)
{
    private static readonly JsonSerializerOptions Names = new(JsonSerializerDefaults.Web)
    {
        RespectRequiredConstructorParameters = true,
    };

    /// <summary>Reads a file like this: { "words": [ { "prompt": "talk", "correct": "speak", "choices": ["draw", "eat", "speak", "sleep"] } ] }</summary>
    /// <remarks>A word that nobody could answer is left out.</remarks>
    /// <exception cref="JsonException">It is no such file.</exception>
    public static VocabularyItem[] ReadAll(byte[] json)
    {
        VocabularyItem[] words = [.. StrictJson.Parse(json).Deserialize<WordFile>(Names)!.Words.Select(Read).OfType<VocabularyItem>()];
        return words.Length > 0 ? words : throw new JsonException("The file has no word that could be asked.");
    }

    private static VocabularyItem? Read(JsonNode? json)
    {
        try
        {
            if (json.Deserialize<VocabularyItem>(Names) is { } word && word.Choices.Contains(word.Correct)) return word;
            Log.Warning($"A word is left out, since its right answer is none of its choices: {json?.ToJsonString()}");
        }
        catch (JsonException failure)
        {
            Log.Warning($"A word is left out, since it can't be read: {failure.Message}");
        }
        return null;
    }

    private sealed record WordFile(JsonNode?[] Words);
}
