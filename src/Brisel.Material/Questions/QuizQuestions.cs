/*
 * Turns tables of facts into one JSON array of quiz questions, and draws the flags that some of
 * them refer to. ToJson lets each table ask its questions, sorts them by level and writes each
 * with shuffled choices. WritePictures runs separately, but both number the flags by their place
 * in Flag.All, so their results belong together.
 */
using System.Text;
using System.Text.Json.Nodes;

namespace Brisel.Material;

/// <summary>Questions of general knowledge in fifteen levels, and the pictures that some of them show.</summary>
public static class QuizQuestions
{
    /// <summary>The topics, each with the number of its colour.</summary>
    private static readonly Dictionary<string, int> Colors = new()
    {
        ["Geography"] = 0, ["History"] = 9, ["Science"] = 11, ["Nature"] = 13, ["Vocabulary"] = 7, ["Everyday life"] = 8, ["Numbers"] = 10,
        ["The body"] = 1, ["Food"] = 2, ["Myths"] = 6, ["Books"] = 17, ["Music"] = 15, ["Art"] = 4,
    };

    /// <summary>The same questions every time: 150 of the first level, ten fewer of each that follows.</summary>
    public static byte[] ToJson()
    {
        // Shared by all steps: grouping first collects all questions, which draws their wrong
        // answers, and only then are choices shuffled. One more fact can therefore change
        // questions of other tables too.
        var chance = new Random(1);
        var questions =
            from question in ReadTables().SelectMany(table => table.Ask(chance))
            group question by question.Level into level
            orderby level.Key
            from entry in level.Index()
            select Write(entry.Item, entry.Index + 1, chance);
        return Encoding.UTF8.GetBytes(new JsonArray([.. questions]).ToJsonString());
    }

    public static Task WritePictures(string folder, IProgress<float>? progress, CancellationToken abort) => PictureFiles.Write(
        folder, [.. Flag.All.Select((flag, index) => ($"pic{index + 1:D4}.jpg", (Func<byte[]>)flag.ToJpeg))], progress, abort);

    private static IEnumerable<FactTable> ReadTables()
    {
        // The index keeps the facts apart: FindWrongAnswers takes those with the same first part
        // to share their answers, so with one text for all flags no wrong country would be left.
        var flags = Flag.All.Select((flag, index) => new Fact(flag.Level, [$"{index}", flag.Country], index + 1));
        return [
            .. FactTable.Read(MaterialFiles.ReadText("Facts.txt")),
            new("Geography", "Which country has this flag?", "", "This is the flag of {1}.", [.. flags]),
        ];
    }

    /// <summary>
    /// Needs three wrong answers and a topic that has a colour; otherwise it throws.
    /// </summary>
    private static JsonObject Write(Question question, int number, Random chance)
    {
        string[] choices = [question.Answer, .. question.Wrong];
        chance.Shuffle(choices);
        return new()
        {
            ["question"] = Capitalize(question.Text),
            ["topic"] = question.Topic,
            ["TopicID"] = Colors[question.Topic],
            ["a"] = Capitalize(choices[0]),
            ["b"] = Capitalize(choices[1]),
            ["c"] = Capitalize(choices[2]),
            ["d"] = Capitalize(choices[3]),
            ["correct"] = "abcd"[choices.IndexOf(question.Answer)].ToString(),
            ["level"] = question.Level,
            ["facts"] = Capitalize(question.Remark),
            ["picture number"] = question.Picture is { } picture ? picture : "",
            ["per level"] = number,
        };
    }

    /// <summary>Begins a sentence with a capital, also within quotation marks.</summary>
    private static string Capitalize(string sentence)
    {
        // Stops at digits too, so "7 days" stays as it is. There must be a letter or digit, or the
        // slice below throws.
        var first = sentence.TakeWhile(letter => !char.IsLetterOrDigit(letter)).Count();
        return string.Concat(sentence.AsSpan(0, first), sentence[first..(first + 1)].ToUpperInvariant(), sentence.AsSpan(first + 1));
    }
}
