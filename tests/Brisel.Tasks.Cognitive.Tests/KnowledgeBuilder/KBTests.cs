/*
 * Plays the quiz from start to end with nine made-up questions and compares the participant's
 * diary and pages with the logs. The constructor hands the same bytes to the module library, which
 * serves them under Address, and to the participant, so both know the same questions. Each test
 * sets trials, rounds and knowledge, lets the participant play and then reads the records. The
 * test framework makes a new instance for each test, so no host or diary is shared.
 */
using System.Text;
using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Stimuli;
using Brisel.Testing;

namespace Brisel.Tasks.Cognitive.Tests;

public sealed class KBTests : IDisposable
{
    private const string Address = "/questions.json";

    private readonly TaskHost task = new(StageKind.Of<KBStageInfo, KBPanel>());
    private readonly KBParticipant participant;

    /// <summary>Nine questions in three levels.</summary>
    public KBTests()
    {
        var questions = Enumerable.Range(0, 9).Select(number => (JsonNode)new JsonObject
        {
            // Numbers 0 to 2 are level 1, 3 to 5 level 2 and 6 to 8 level 3, and "b" is right
            // throughout. As no two questions have the same text, the participant never needs to
            // compare pictures, which the empty "picture number" would not allow.
            ["question"] = $"What is {number} + 1?", ["topic"] = "Numbers", ["TopicID"] = number * 3, ["level"] = number / 3 + 1,
            ["a"] = $"{number}", ["b"] = $"{number + 1}", ["c"] = $"{number + 2}", ["d"] = $"{number + 3}", ["correct"] = "b",
            ["facts"] = number % 2 == 0 ? "One more makes the next number." : "", ["picture number"] = "",
        });
        var file = Encoding.UTF8.GetBytes(new JsonArray([.. questions]).ToJsonString());
        ModuleLibrary.Initialize(new(new Dictionary<ModuleType, WriteModule>(), new Dictionary<string, Func<byte[]>> { [Address] = () => file }));
        var pictures = Directory.CreateDirectory(ModuleLibrary.Get(ModuleType.KnowledgeBuilder).Location).FullName;
        File.WriteAllBytes(Path.Combine(pictures, "pic0001.jpg"), []);
        participant = new(task.Host, file);
    }

    public void Dispose() => task.Dispose();

    [Fact]
    public void The_level_follows_the_answers_and_the_log_holds_them()
    {
        // One entry for each of the 2 × 4 questions; a ninth would make Dequeue throw. Two right
        // answers lead from level 1 to 2, and one of two keeps it there. The third round finds one
        // question left in level 2 and borrows the last of level 1. Two errors then lead down to
        // level 1, but only level 3 has questions left.
        Queue<bool> knowledge = new([true, true, true, false, false, false, true, false]);
        participant.Knows = knowledge.Dequeue;
        task.Play(participant.Play, new KBStageInfo { Trials = 2, Rounds = 4, QuestionsJsonURL = Address });
        // The levels have three questions each. When there is none left, those nearby help out.
        Assert.Equal([1, 1, 2, 2, 2, 1, 3, 3], participant.Diary.Select(answer => answer.Level));
        Assert.Equal(
            ["Round 1 of 4", "100% Correct", "Round 2 of 4", "50% Correct", "Round 3 of 4", "0% Correct", "Round 4 of 4"],
            participant.Pages[1..^1].Select(page => page.Split(" | ")[0]));
        Assert.Contains("You will remain on the same difficulty level.", participant.Pages[4]);

        Assert.Equal(
            participant.Diary.Select((answer, i) => $"{i / 2 + 1} {i % 2} {answer.Answer} {answer.IsRight} {answer.Seconds:0.0}"),
            TaskHost.Records("KnowledgeBuilder").Skip(1).SkipLast(1).Select(record =>
                $"{record!["Round"]} {record["Trial"]} {record["Response"]} {record["IsCorrect"]!.GetValue<bool>()} "
                + $"{record["ReactionTime"]!.GetValue<double>() / 1000:0.0}"));
        var summary = TaskHost.Records("BatteryLog").Single()!;
        // The last level is 1 although the last questions came from level 3: borrowed questions do
        // not change the level.
        Assert.Equal("2 1 4 4", $"{summary["HighestLevel"]} {summary["LastLevel"]} {summary["TotalHits"]} {summary["TotalMisses"]}");
        Assert.Empty(task.Host.Problems);
    }

    /// <summary>
    /// All answers are right, so each round of one question could lead up. That happens twice, from
    /// 1 to 2 and from 2 to 3, and the other rounds stay at 3.
    /// </summary>
    [Fact]
    public void Nobody_climbs_beyond_the_questions()
    {
        task.Play(participant.Play, new KBStageInfo { Trials = 1, Rounds = 8, QuestionsJsonURL = Address });
        var summary = TaskHost.Records("BatteryLog").Single()!;
        Assert.Equal("3 3", $"{summary["HighestLevel"]} {summary["LastLevel"]}");
        Assert.Equal(2, participant.Pages.Count(page => page.Contains("You will go up a difficulty level.")));
    }

    /// <summary>
    /// The first interruption comes when question one is already answered, so neither it nor
    /// question two is marked. The second comes once "Correct!" has gone and question three is up,
    /// and marks only that one.
    /// </summary>
    [Fact]
    public void A_question_that_came_after_the_interruption_has_no_mark()
    {
        task.Begin(new KBStageInfo { Trials = 3, Rounds = 1, QuestionsJsonURL = Address });
        participant.PlayUntil(() => participant.Diary.Count == 1);
        AskToStop();
        participant.PlayUntil(() => participant.Diary.Count == 2);
        participant.PlayUntil(() => !task.Host.Shows("Correct!"));
        AskToStop();
        participant.Play();
        Assert.Equal(["", "", "1"], TaskHost.Records("KnowledgeBuilder").Skip(1).SkipLast(1).Select(record => $"{record!["Interruptions"]}"));

        void AskToStop()
        {
            task.Host.Press("Quit");
            task.Host.Run(5);
            task.Host.Press("No, go on");
        }
    }

    [Fact]
    public void It_ends_when_no_question_is_left()
    {
        task.Play(participant.Play, new KBStageInfo { QuestionsJsonURL = Address });
        // Questions are told apart by reference, which works because the file is parsed once. Nine
        // different ones and nine hits, with every answer right, mean that none came twice.
        Assert.Equal(9, participant.Diary.DistinctBy(answer => answer.Question).Count());
        Assert.Equal("9", $"{TaskHost.Records("BatteryLog").Single()!["TotalHits"]}");
    }
}
