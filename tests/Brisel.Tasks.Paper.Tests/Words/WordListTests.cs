/*
 * Plays the showing and the recognition of the word list without a screen and checks what reaches
 * the battery log. A test hands stage infos to the shared TaskHost, moves time on by running the
 * host and pressing buttons, and reads the records once the battery is no longer running. The test
 * of the word orders needs no stage and asks WordListPicker directly. xUnit makes a new instance
 * for every case, so no case shares its host with another, and Dispose ends it.
 */
using Brisel.Shell;
using Brisel.Testing;
using Quarl.Host;

namespace Brisel.Tasks.Paper.Tests;

public sealed class WordListTests : IDisposable
{
    private readonly TaskHost task = new(
        StageKind.Of<WordListShowWordsStageInfo, ShowWordsPanel>(), StageKind.Of<WordListRecognitionStageInfo, RecognitionPanel>());

    private HeadlessHost Host => task.Host;

    public void Dispose() => task.Dispose();

    /// <param name="next">From the beginning of a word to that of the next, in milliseconds.</param>
    [Theory]
    [InlineData(1000, 500, 1500)]
    [InlineData(1000, 0, 1000)]
    public void Words_are_shown_as_long_as_the_settings_say(int shown, int blank, double next)
    {
        // The time from one beginning to the next is the sum of both settings: 1000 + 500 = 1500
        // ms. Without a blank the next word begins where the last one ends.
        task.Begin(new WordListShowWordsStageInfo { WordOrder = "Trial 2", AutoProgress = true, WordShowTime = shown, WordBlankTime = blank });
        Host.RunUntil(() => !BatteryManager.IsRunning);
        var words = TaskHost.Records("BatteryLog")[0]!["WordList"]!.AsArray();
        Assert.Equal("Ticket Cabin Butter Shore Engine Arm Queen Letter Pole Grass", string.Join(" ", words.Select(word => word!["Word"])));
        var times = words.Select(word => ((double)word!["StartTime"]!, (double)word["EndTime"]!)).ToArray();
        Assert.All(times, time => Assert.Equal(shown, time.Item2 - time.Item1, tolerance: 0.1));
        // Zipping the list with itself shifted by one pairs each word with its successor, so ten
        // words give nine pairs and the last has none to compare.
        Assert.All(times.Zip(times[1..]), pair => Assert.Equal(next, pair.Second.Item1 - pair.First.Item1, tolerance: 0.1));
    }

    [Fact]
    public void A_word_that_a_question_has_covered_is_shown_again()
    {
        task.Begin(new WordListShowWordsStageInfo { WordOrder = "Custom", Words = [new() { Word = "Moon" }] });
        // The question comes 1 s into the word and stays for 10 s. After it the word has to begin
        // again: the button is still missing 1.5 s later and is there after 2.5 s.
        Host.Run(1);
        Host.Press("Quit");
        Host.Run(10);
        Host.Press("No, go on");
        Host.Run(1.5);
        Assert.False(Host.Shows("Next Word"));
        Host.Run(1);
        Host.Press("Next Word");
        Host.RunUntil(() => !BatteryManager.IsRunning);
        var record = TaskHost.Records("BatteryLog")[0]!;
        Assert.Equal(1, (int)record["Interruptions"]!);
        // The only word is logged twice, once for the showing that was cut short and once for the
        // repetition.
        Assert.Equal(2, record["WordList"]!.AsArray().Count);
        // An entry that included the 10 s of the question would last more than 10,000 ms and fall
        // outside this range.
        Assert.All(record["WordList"]!.AsArray(), word => Assert.InRange((double)word!["EndTime"]! - (double)word["StartTime"]!, 900, 3000));
    }

    [Fact]
    public void The_first_of_equal_words_says_whether_they_were_learned()
    {
        // "Moon" stands first as learned and then as not learned, and the first entry decides for
        // both. "moon" differs in its case, so it is a word of its own and was not learned. YES to
        // all three gives 3 answers, 2 correct and 1 incorrect.
        task.Begin(new WordListRecognitionStageInfo
        {
            WordOrder = "Custom",
            Words =
            [
                new RecognitionCorrectWordElement { Word = "Moon" }, new RecognitionIncorrectWordElement { Word = "Moon" },
                new RecognitionIncorrectWordElement { Word = "moon" },
            ],
        });
        for (var i = 0; i < 3; i++)
        {
            Host.Press("YES");
            // If this press counted, the next word would get a NO and the sum of three YES answers
            // below would fail. After the last word none is pressed, because no word follows.
            if (i < 2) Host.Press("NO"); // too early for the next word
            Host.Run(0.6);
        }
        Host.RunUntil(() => !BatteryManager.IsRunning);
        var summary = TaskHost.Records("BatteryLog")[0]!["Summary"]!;
        Assert.Equal((3, 2, 1), ((int)summary["NumYesAnswers"]!, (int)summary["NumCorrectYesAnswers"]!, (int)summary["NumIncorrectYesAnswers"]!));
    }

    [Theory]
    [InlineData("Word List Recognition", true)]
    [InlineData("Kennst du das Wort?", false)]
    public void Help_stands_only_below_the_words_that_need_it(string title, bool isHelped)
    {
        var texts = new ShowWordsPanel.ConfigurationOptions { RecognitionTitleText = title };
        // The stage with the texts goes first, so that its title is in force when the recognition
        // begins.
        task.Begin(new ConfigurationStageInfo { BatteryStageConfiguration = texts }, new WordListRecognitionStageInfo { WordOrder = "Standard" });
        Host.Run(0.5);
        Assert.True(Host.Shows(title));
        Assert.Equal(isHelped, Host.Shows("Was this word in the list?"));
    }

    [Fact]
    public void The_keyboard_says_whether_a_word_was_in_the_list_and_doesnt_lead_away()
    {
        task.Begin(new WordListRecognitionStageInfo { WordOrder = "Standard" });
        // The first three entries mean yes and the last two no, which gives "yyynn". Tab and Space
        // together are one answer: the first key moves to a button and the second presses it.
        Key[][] answers = [[Key.Tab, Key.Space], [Key.Left], [Key.Y], [Key.Right], [Key.N]];
        foreach (var keys in answers)
        {
            Host.Run(0.6);
            foreach (var key in keys) Host.PressKey(key);
        }
        // Quitting after five answers ends the list early, so the summary holds these five results
        // and no more.
        Host.Press("Quit");
        Host.Press("Yes, quit");
        Host.Run(0.5);
        Assert.Equal("yyynn", string.Concat(TaskHost.Records("BatteryLog")[0]!["Summary"]!["WordResults"]!.AsArray()
            .Select(answer => (bool)answer!["IsYes"]! ? 'y' : 'n')));
    }

    [Fact]
    public void The_groups_of_the_recognition_are_mixed_as_their_name_says()
    {
        string[] Words(RecognitionWordOrderType order) => [.. WordListPicker.GetRecognitionWordList(order)];
        // Sorts the words inside each group but leaves the groups where they are, so that a
        // comparison overlooks the order within a group and nothing else.
        static string[][] Sorted(IEnumerable<string[]> groups) => [.. groups.Select(group => group.Order().ToArray())];

        var standard = Words(RecognitionWordOrderType.Standard).Chunk(5).ToArray();
        Assert.Equal(10, standard.SelectMany(group => group).Count(WordListPicker.IsFixedWord));
        Assert.Equal(Sorted(standard), Sorted(Words(RecognitionWordOrderType.RandomWithinGroups).Chunk(5)));
        // Only the groups have moved here and their words have not, so ordering both sides by the
        // first word of a group brings equal groups together again.
        Assert.Equal(standard.OrderBy(group => group[0]), Words(RecognitionWordOrderType.RandomGroupOrder).Chunk(5).OrderBy(group => group[0]));
        // Both orders are mixed, so the words are sorted first. Only then is the first word of a
        // group the same on both sides and fit to order the groups by.
        Assert.Equal(
            Sorted(standard).OrderBy(group => group[0]),
            Sorted(Words(RecognitionWordOrderType.RandomGroupOrderAndWithinGroups).Chunk(5)).OrderBy(group => group[0]));
        // A full mix carries words from one group into another, which sorting within the groups
        // can't undo.
        Assert.NotEqual(Sorted(standard), Sorted(Words(RecognitionWordOrderType.RandomFull).Chunk(5)));
    }
}
