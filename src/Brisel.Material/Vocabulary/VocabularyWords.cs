using System.Text;
using System.Text.Json.Nodes;

namespace Brisel.Material;

/// <summary>Words from common to rare, each with four others, of which one means about the same.</summary>
public static class VocabularyWords
{
    /// <summary>The same words and places every time.</summary>
    public static byte[] ToJson()
    {
        var chance = new Random(1);
        var words = new JsonArray();
        foreach (var line in MaterialFiles.ReadLines("Words.txt"))
        {
            var parts = line.Split(" = ");
            var choices = parts[1..];
            chance.Shuffle(choices);
            words.Add(new JsonObject
            {
                ["prompt"] = parts[0],
                ["correct"] = parts[1],
                ["choices"] = new JsonArray([.. choices.Select(choice => JsonValue.Create(choice))]),
            });
        }
        return Encoding.UTF8.GetBytes(new JsonObject { ["words"] = words }.ToJsonString());
    }
}
