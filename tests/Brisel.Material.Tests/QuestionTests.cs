/*
 * Checks the quiz questions and vocabulary words as a reader of their JSON gets them. The quiz is
 * parsed once into a static array, which the tests share and don't change. How fact tables are
 * read and how wrong answers are chosen is checked on small tables written here, whose facts are
 * known.
 */
using System.Text.Json.Nodes;

namespace Brisel.Material;

public class QuestionTests
{
    private static readonly JsonObject[] Quiz = [.. JsonNode.Parse(QuizQuestions.ToJson())!.AsArray().Select(entry => entry!.AsObject())];

    [Fact]
    public void Easy_questions_are_many()
    {
        // GroupBy keeps the order of its source, so within a level the numbers must also rise in
        // the order of the output. Level 1 needs 10 * (16 - 1) = 150 questions, level 15 needs 10.
        var levels = Quiz.GroupBy(question => (int)question["level"]!).OrderBy(level => level.Key).ToArray();
        Assert.Equal(Enumerable.Range(1, 15), levels.Select(level => level.Key));
        Assert.All(levels, level =>
            Assert.Equal(Enumerable.Range(1, 10 * (16 - level.Key)), level.Select(question => (int)question["per level"]!)));
    }

    /// <summary>
    /// The same wording may return with another picture, so both are compared as a pair.
    /// </summary>
    [Fact]
    public void No_question_comes_twice() =>
        Assert.Distinct(Quiz.Select(question => (Text(question, "question"), question["picture number"]!.ToJsonString())));

    [Fact]
    public void Each_question_has_four_answers_and_names_one()
    {
        string[] letters = ["a", "b", "c", "d"];
        Assert.All(Quiz, question =>
        {
            Assert.Distinct(letters.Select(letter => Text(question, letter)), StringComparer.OrdinalIgnoreCase);
            Assert.Contains(Text(question, "correct"), letters);
            Assert.All(["question", "topic", "facts", .. letters], key => Assert.NotEmpty(Text(question, key)));
            Assert.InRange((int)question["TopicID"]!, 0, 18);
        });
    }

    [Fact]
    public void No_wrong_answer_is_right_as_well()
    {
        // A lion has two things here and a mane two owners. If "a mane" is the answer for the
        // lion, "a tail" must not be offered as wrong, as "A lion has a tail." is a fact too.
        var table = FactTable.Read(
            """
            Nature | What does a {0} have? | What has {1}? | A {0} has {1}.
            1 lion = a mane; lion = a tail; horse = a mane; fish = fins; snail = a house; duck = a beak; bee = a sting
            """).Single();
        var truths = table.Facts.Select(fact => string.Format(table.Statement, fact.Parts)).ToArray();
        // Fixed seeds give twenty different draws that a failing run can repeat.
        foreach (var question in Enumerable.Range(0, 20).SelectMany(seed => table.Ask(new Random(seed))))
        {
            Assert.Equal(3, question.Wrong.Distinct().Count());
            Assert.Empty(question.Wrong.Select(wrong => question.Remark.Replace(question.Answer, wrong)).Intersect(truths));
        }
    }

    [Fact]
    public void Tables_may_come_from_any_system()
    {
        const string Tables = "Sea | {0}? | | {0}.\n1 a = b\n\nAir | {0}? | | {0}.\n2 c = d";
        string[] Read(string text) => [.. FactTable.Read(text).Select(table => $"{table.Topic} {table.Statement} {table.Facts.Single().Parts[1]}")];
        Assert.Equal(["Sea {0}. b", "Air {0}. d"], Read(Tables));
        Assert.Equal(Read(Tables), Read(Tables.Replace("\n", "\r\n")));
    }

    [Fact]
    public void The_letter_of_the_right_answer_is_named()
    {
        // Single also fails if the question is missing or comes twice. The value of "correct" is a
        // letter, which is then the key of the answer.
        var question = Quiz.Single(question => Text(question, "question") == "What is the capital of France?");
        Assert.Equal("Paris", Text(question, Text(question, "correct")));
    }

    [Fact]
    public void Each_word_has_four_choices_and_one_meaning()
    {
        var words = JsonNode.Parse(VocabularyWords.ToJson())!["words"]!.AsArray().Select(word => word!.AsObject()).ToArray();
        Assert.Distinct(words.Select(word => Text(word, "prompt")));
        Assert.All(words, word =>
        {
            var choices = word["choices"]!.AsArray().Select(choice => (string)choice!).ToArray();
            Assert.Equal(4, choices.Length);
            // With the prompt appended, a word that is offered as its own meaning fails as well.
            Assert.Distinct(choices.Append(Text(word, "prompt")));
            Assert.Contains(Text(word, "correct"), choices);
        });
    }

    /// <summary>
    /// A missing key gives null, while a value that isn't a string throws.
    /// </summary>
    private static string Text(JsonObject entry, string key) => (string)entry[key]!;
}
