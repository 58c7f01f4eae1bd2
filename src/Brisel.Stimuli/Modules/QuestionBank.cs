using System.Globalization;
using System.Text.Json;
using System.Text.Json.Nodes;
using Quarl.Host;

namespace Brisel.Stimuli;

/// <param name="TopicID">Chooses the topic's colour.</param>
/// <param name="Picture">The number of a picture in the <see cref="KnowledgeBuilderLibrary"/>, if there is one.</param>
/// <param name="Correct">Which of the answers is right, from 0.</param>
/// <param name="Facts">What one learns after the answer.</param>
public sealed record QuizQuestion(string Text, string Topic, int TopicID, int? Picture, IReadOnlyList<string> Answers, int Correct, string Facts);

/// <summary>The questions of the quiz by their levels. Each is asked once.</summary>
public sealed class QuestionBank
{
    private readonly Dictionary<int, List<QuizQuestion>> levels = [];

    /// <summary>The hardest level that the file has questions for.</summary>
    public int HighestLevel => levels.Keys.Max();

    /// <summary>Reads a question file: a list of objects. One that can't be read is left out.</summary>
    /// <exception cref="InvalidDataException">No question can be read.</exception>
    public static QuestionBank Read(byte[] file)
    {
        var questions = new QuestionBank();
        foreach (var entry in Parse(file))
        {
            if (entry is JsonObject json && Read(json) is var (level, question))
            {
                if (!questions.levels.TryGetValue(level, out var others)) questions.levels.Add(level, others = []);
                others.Add(question);
            }
            else
            {
                Log.Warning($"A question of the quiz can't be read: {entry?.ToJsonString()}");
            }
        }

        return questions.levels.Count > 0 ? questions : throw new InvalidDataException("The file holds no questions.");
    }

    /// <summary>
    /// Takes any question of a level. When all of them were asked, the nearest level that still has some helps out, the easier one first.
    /// </summary>
    /// <returns>Null when no question is left at all.</returns>
    public QuizQuestion? Draw(int level)
    {
        var nearest = levels.Where(entry => entry.Value.Count > 0).OrderBy(entry => Math.Abs(entry.Key - level)).ThenBy(entry => entry.Key)
            .Select(entry => entry.Value).FirstOrDefault();
        if (nearest is null) return null;
        var index = Chance.Shared.Next(nearest.Count);
        var question = nearest[index];
        nearest.RemoveAt(index);
        return question;
    }

    private static JsonArray Parse(byte[] file)
    {
        try
        {
            return StrictJson.Parse(file) as JsonArray ?? throw new InvalidDataException("The file holds no list of questions.");
        }
        catch (JsonException failure)
        {
            throw new InvalidDataException("The file is damaged, or no question file.", failure);
        }
    }

    private static (int Level, QuizQuestion Question)? Read(JsonObject json)
    {
        string?[] answers = [.. "abcd".Select(letter => json[$"{letter}"].ToText())];
        // A question without a clear right answer is left out: a guess could call a wrong one right.
        var correct = json["correct"].ToText() is [var letter] ? "abcd".IndexOf(char.ToLowerInvariant(letter)) : -1;
        if (json["question"].ToText() is not { Length: > 0 } text || answers.Any(string.IsNullOrEmpty) || correct < 0) return null;
        if (ReadWhole(json["level"]) is not { } level) return null;
        return (level, new(
            text, json["topic"].ToText() ?? "", json["TopicID"].ToInteger(), ReadWhole(json["picture number"]), answers!, correct,
            json["facts"].ToText() ?? ""));
    }

    /// <summary>Some programs write whole numbers with a decimal point, as 1.0.</summary>
    private static int? ReadWhole(JsonNode? json) =>
        double.TryParse(json.ToText(), CultureInfo.InvariantCulture, out var number) && number == (int)number ? (int)number : null;
}
