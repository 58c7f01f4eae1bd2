/*
 * Answers a short list of words in the multiple-choice stage and compares what the battery log
 * says about each answer. Begin serves the list from memory under "/words" and starts the stage,
 * the tests press choices by their text, and Describe turns the logged answers into one line to
 * compare.
 */
using System.Text;
using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Stimuli;
using Brisel.Testing;
using Quarl.Host;

namespace Brisel.Tasks.Paper.Tests;

public sealed class MultipleChoiceTests : IDisposable
{
    /// <summary>The second word has no right answer among its choices, and is left out.</summary>
    private const string Words = """
        { "words": [
          { "prompt": "begin", "correct": "start", "choices": ["eat", "start", "close"] },
          { "prompt": "cold", "correct": "icy", "choices": ["hot", "warm"] },
          { "prompt": "large", "correct": "big", "choices": ["big", "red", "old"] } ] }
        """;

    private readonly TaskHost task = new(StageKind.Of<WordListMultipleChoiceStageInfo, MultipleChoicePanel>());

    private HeadlessHost Host => task.Host;

    public void Dispose() => task.Dispose();

    /// <summary>
    /// In practice a wrong choice is logged at once and "Continue" stays away, and pressing "eat"
    /// twice counts once. Otherwise the choice may be changed freely, and only the one that stands
    /// at "Continue" is logged.
    /// </summary>
    [Theory]
    [InlineData(true, "begin eat False, begin close False, begin start True, large big True")]
    [InlineData(false, "begin start True, large red False")]
    public void Practice_goes_on_until_the_answer_is_right(bool practice, string answers)
    {
        Begin(practice);
        foreach (var choice in (string[])["eat", "eat", "close"])
        {
            Host.Press(choice);
            Assert.Equal(!practice, Host.Shows("Continue"));
        }
        foreach (var choice in (string[])["start", practice ? "big" : "red"])
        {
            Host.Press(choice);
            Host.Press("Continue");
            Host.Run(0.2);
        }
        Host.RunUntil(() => !BatteryManager.IsRunning);
        var record = TaskHost.Records("BatteryLog")[0]!;
        Assert.Equal(answers, Describe(record));
        // Both cases come to one half: two of four logged answers are right in practice, and one
        // of two without it.
        Assert.Equal(0.5, (double)record["PercentCorrect"]!);
    }

    [Fact]
    public void Whoever_is_interrupted_keeps_the_word_that_is_chosen()
    {
        Begin(practice: false);
        Host.Press("start");
        Host.Press("Continue");
        Host.Run(1);
        Host.Press("old");
        Host.Press("red");
        // The second word was never confirmed with "Continue". Its last choice, "red" and not
        // "old", must be in the log all the same.
        BatteryManager.AbortBattery();
        Assert.Equal("begin start True, large red False", Describe(TaskHost.Records("BatteryLog")[0]!));
    }

    [Fact]
    public void Without_its_words_the_battery_can_go_on()
    {
        task.Begin(new WordListMultipleChoiceStageInfo { WordsJsonURL = "/nowhere" });
        Host.Press("Go on without");
        Host.RunUntil(() => Host.Shows("Try again"));
        Host.Run(0.5);
        Host.Press("Go on without it");
        Host.RunUntil(() => !BatteryManager.IsRunning);
        // With no words there is nothing to divide by, and the share must still be a plain 0. The
        // last record is read, whatever was logged before it.
        Assert.Equal(0, (double)TaskHost.Records("BatteryLog")[^1]!["PercentCorrect"]!);
    }

    /// <summary>
    /// Gives "begin start True" for one answer. The cast to bool matters: the JSON value itself
    /// would be printed as "true" and match none of the expected texts.
    /// </summary>
    private static string Describe(JsonNode record) =>
        string.Join(", ", record["Answered"]!.AsArray().Select(answer => $"{answer!["Prompt"]} {answer["Answer"]} {(bool)answer["IsCorrect"]!}"));

    private void Begin(bool practice)
    {
        // Has to come before the stage begins, which looks up its address among these entries.
        ModuleLibrary.Initialize(new(
            new Dictionary<ModuleType, WriteModule>(), new Dictionary<string, Func<byte[]>> { ["/words"] = () => Encoding.UTF8.GetBytes(Words) }));
        task.Begin(new WordListMultipleChoiceStageInfo { WordsJsonURL = "/words", Practice = practice });
    }
}
