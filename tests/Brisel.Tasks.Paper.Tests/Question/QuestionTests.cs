/*
 * Answers single questions and sets of questions in windows of several shapes, and checks what is
 * shown, what scripts receive and what is logged. Sum and Habits supply the stages, Host finds and
 * presses what is on the screen, and Answers reads the log once the battery is over. Some tests
 * replace the host that each test starts with, either for another window size or to play a second
 * stage, and dispose of the old one first.
 */
using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Testing;
using Quarl.Host;

namespace Brisel.Tasks.Paper.Tests;

public sealed class QuestionTests : IDisposable
{
    /// <summary>
    /// Shared, because tests that build another host must offer it the same stages again.
    /// </summary>
    private static readonly StageKind[] Kinds =
    [
        StageKind.Of<QuestionSingleStageInfo, QuestionPanel>(), StageKind.Of<QuestionMultiStageInfo, QuestionSetPanel>(),
        StageKind.Of<ScriptStageInfo>(), StageKind.Of<ReportStageInfo>(),
    ];

    /// <summary>
    /// Not readonly, since tests swap it. Host reads this field at each use and so follows the
    /// swap, and Dispose ends whichever host came last.
    /// </summary>
    private TaskHost task = new(Kinds);

    private HeadlessHost Host => task.Host;

    /// <summary>
    /// A new object at each access, so a test may change its answers without touching those of
    /// another.
    /// </summary>
    private static QuestionSingleStageInfo Sum => new()
    {
        QuestionText = "How much is 2 + 2?",
        AnswerVariable = "sum",
        Answers = [new() { AnswerTitle = "A", AnswerText = "Three" }, new() { AnswerTitle = "B", AnswerText = "Four" }],
        AnswerCheckType = new CorrectAnswerCheckType { CorrectAnswerTitle = "B" },
    };

    /// <summary>
    /// Questions and answers stand in one list, and their order doesn't tie them together: both
    /// answers hold for "Walk", too, though it comes after them.
    /// </summary>
    private static QuestionMultiStageInfo Habits => new()
    {
        AnswersVariable = "habits",
        QuestionsAndAnswers =
        [
            new MultiQuestionStageElement { QuestionTitle = "Tea", QuestionText = "Do you drink tea?" },
            new MultiAnswerStageElement { AnswerTitle = "0", AnswerText = "Never" },
            new MultiAnswerStageElement { AnswerTitle = "1", AnswerText = "Daily" },
            new MultiQuestionStageElement { QuestionTitle = "Walk", QuestionText = "Do you take walks?" },
        ],
    };

    public void Dispose() => task.Dispose();

    [Theory]
    [InlineData("Three", "A", false)]
    [InlineData("Four", "B", true)]
    public void An_answer_is_checked_shown_for_a_while_and_handed_to_scripts(string text, string title, bool isCorrect)
    {
        var report = new ReportStageInfo { Elements = [new() { LabelText = "Sum", Key = "sum" }] };
        task.Begin(Sum, report);
        Assert.False(Host.Shows("Continue"));
        Assert.True(Host.Shows("Choose an answer to go on."));
        Host.Press(text);
        Assert.False(Host.Shows("to go on"));
        Host.Press("Continue");
        Assert.True(Host.Shows(isCorrect ? "✓" : "✗"));
        // The mark stays between 1.8 and 2.8 s: the question must still be there now, and the
        // report must follow within another second.
        Host.Run(1.8);
        Assert.True(Host.Shows("How much"));
        Host.RunUntil(() => Host.Shows("Sum"), limit: 1);
        // The script variable holds the title of the answer, "A" or "B", not its text.
        Assert.True(Host.Shows(title));
        // The report would wait for somebody to leave it. Ending the battery here lets the log be
        // read.
        BatteryManager.AbortBattery();
        var answer = Answers[0]!;
        Assert.Equal((title, text, isCorrect), ($"{answer["AnswerTitle"]}", $"{answer["AnswerText"]}", (bool)answer["IsCorrect"]!));
    }

    [Fact]
    public void Whoever_has_chosen_sees_all_answers_before_they_go_on_and_then_whether_they_were_right()
    {
        var question = Sum;
        // Twelve answers are too many for the view. None has the title "B", which counts as right,
        // so whatever is chosen gets a cross.
        question.Answers = [.. Enumerable.Range(1, 12).Select(number => new AnswerStageElement { AnswerTitle = $"{number}", AnswerText = $"Answer {number}" })];
        task.Begin(question);
        Host.Press("Answer 2");
        // The first press only scrolls to the end of the list. The second one, below, hands in the
        // answer.
        Host.Press("Continue");
        Host.Run(1.5);
        Assert.True(IsInSight("Answer 12"));
        Assert.False(IsInSight("Answer 2"));
        Host.Press("Continue");
        Host.Run(0.5);
        Assert.True(IsInSight("✗"));

        bool IsInSight(string text)
        {
            // Y grows upwards, with corner 0 at the bottom and corner 2 at the top. The whole text
            // must lie within the view that scrolls it, give or take one unit for rounding.
            var node = Host.Find(text);
            var (corners, view) = (node.WorldCorners(), node.GetAbove<ScrollView>()!.Node.WorldCorners());
            return corners[0].Y >= view[0].Y - 1 && corners[2].Y <= view[2].Y + 1;
        }
    }

    /// <summary>All questions stand together where there is room. A narrow window shows them one by one.</summary>
    [Theory]
    [InlineData(1280, 800)]
    [InlineData(800, 1280)]
    public void A_set_of_questions_is_answered_in_any_window(int width, int height)
    {
        task.Dispose();
        task = new TaskHost(width, height).Register(Kinds);
        // Joins the two answers in the order of their questions. "DailyNever" in the report shows
        // that a set hands over the texts of its answers, where a single question hands over the
        // title.
        var script = new ScriptStageInfo { ScriptText = "extern List<string> habits; global string both; void Run() { both = habits[0] + habits[1]; }" };
        var habits = Habits;
        habits.GridInstructions = "Think of the last two weeks.";
        task.Begin(habits, script, new ReportStageInfo { Elements = [new() { LabelText = "Habits", Key = "both" }] });
        Assert.True(Host.Shows("Think of the last two weeks."));
        if (width > height)
        {
            // Each row has a button "0" and a button "1", so the four come as Tea 0, Tea 1, Walk
            // 0, Walk 1. Index 1 is "Daily" for tea, and index 2 is "Never" for walks.
            var buttons = Host.Scenes.GetAll<Button>().Where(button => button is { Running: true, Text: "0" or "1" }).ToArray();
            Host.Press(buttons[1].Node);
            Assert.True(Host.Shows("Answer every question to go on."));
            Host.Press(buttons[2].Node);
        }
        else
        {
            // Here the instructions have a page of their own, which this press leaves. The
            // questions follow singly, and "Continue" is missing until the one on show is
            // answered.
            Host.Press("Continue");
            Host.Run(1.5);
            Host.Press("Daily");
            Host.Press("Continue");
            Host.Run(0.5);
            Assert.False(Host.Shows("Continue"));
            Host.Press("Never");
        }
        Host.Press("Continue");
        Host.RunUntil(() => Host.Shows("Habits"));
        Assert.True(Host.Shows("DailyNever"));
        BatteryManager.AbortBattery();
        Assert.Equal(["Tea 1 Daily", "Walk 0 Never"], Answers.Select(answer => $"{answer!["QuestionTitle"]} {answer["AnswerIndex"]} {answer["AnswerText"]}"));
    }

    /// <summary>Locked devices are in the hands of participants, who have nobody to ask.</summary>
    [Fact]
    public void Sixty_long_questions_are_read_in_full_and_answered()
    {
        const string longOne = "In the last seven days, how often did you wake up during the night and find it hard to go back to sleep again?";
        var questions = Enumerable.Range(1, 60).Select(number => new MultiQuestionStageElement { QuestionText = $"{number}. {longOne}" });
        MultiAnswerStageElement[] answers = [new() { AnswerTitle = "0", AnswerText = "Never" }, new() { AnswerTitle = "1", AnswerText = "Always" }];
        task.Begin(new QuestionMultiStageInfo { QuestionsAndAnswers = [.. questions, .. answers] });
        var view = Host.Find("Grid/Rows");
        foreach (var row in Host.Find("Grid/Rows/Content").Children)
        {
            // A row whose lower edge is below that of the view isn't fully visible yet. Each press
            // has to bring it closer, and the wait lets the scrolling come to rest before the row
            // is measured.
            while (row.WorldCorners()[0].Y < view.WorldCorners()[0].Y - 1)
            {
                Host.Press("More ↓");
                Host.Run(1.5);
            }
            var question = row.GetAll<Label>().First();
            // The text must be shown at the size it asks for and fit the height of its row, so a
            // long question is neither shrunk nor cut off.
            Assert.Equal(question.Size, question.ShownSize);
            Assert.InRange(question.MeasuredSize.Y, 0, question.Node.Height + 1);
            // The names of the answers stay above the rows, however far these have been scrolled.
            Assert.True(Host.Find("Grid/Header").WorldCorners()[0].Y >= view.WorldCorners()[2].Y);
            Host.Press(row.GetAll<Button>().Last().Node);
        }
        Host.Press("Continue");
        Host.RunUntil(() => !BatteryManager.IsRunning);
        Assert.All(Answers, answer => Assert.Equal("Always", $"{answer!["AnswerText"]}"));
    }

    /// <summary>A long introduction is read before the questions, and names that are too wide for their columns stand upright.</summary>
    [Theory]
    [InlineData(1024, 300, false)]
    [InlineData(1024, 600, true)]
    [InlineData(1366, 480, false)]
    public void A_long_introduction_leaves_room_for_the_questions(int width, int letters, bool hasPage)
    {
        task.Dispose();
        task = new TaskHost(width, 768).Register(Kinds);
        // "How was it?" and the space after it are 12 characters, so 300 letters make 25 repeats
        // and 600 make 50.
        var introduction = string.Join(' ', Enumerable.Repeat("How was it?", letters / 12));
        string[] answers = ["Strongly disagree", "Disagree", "Somewhat disagree", "Neither agree nor disagree", "Somewhat agree", "Agree", "Strongly agree"];
        task.Begin(new QuestionMultiStageInfo
        {
            GridInstructions = introduction,
            QuestionsAndAnswers =
            [
                .. Enumerable.Range(1, 10).Select(number => new MultiQuestionStageElement { QuestionText = $"{number}. I slept well." }),
                .. answers.Select(answer => new MultiAnswerStageElement { AnswerTitle = answer, AnswerText = answer }),
            ],
        });
        Assert.True(Host.Shows(introduction));
        // Only the longest introduction gets a page before the questions. In the other cases the
        // questions are there already, and "Continue" is missing because none is answered.
        Assert.Equal(hasPage, Host.Shows("Continue"));
        if (hasPage) Host.Press("Continue");
        Host.Run(1.5);
        Assert.Equal(!hasPage, Host.Shows(introduction));

        var view = Host.Find("Grid/Rows");
        Node[] rows = [.. Host.Find("Grid/Rows/Content").Children];
        // Before anything is scrolled, at least two rows must lie wholly above the lower edge of
        // the view.
        Assert.True(rows.Count(row => row.WorldCorners()[0].Y > view.WorldCorners()[0].Y) >= 2);
        Assert.All(Host.Find("Grid").GetAll<Label>().Where(label => answers.Contains(label.Text)), label =>
        {
            // The least width a name can do with must fit its column, and its measured height must
            // fit the space it has.
            Assert.InRange(label.Wish(Axis.X)!.Value.Minimum, 0, label.Node.Width);
            Assert.InRange(label.MeasuredSize.Y, 0, label.Node.Height + 1);
        });
        foreach (var row in rows)
        {
            // Scrolls straight to the row instead of pressing a button for it. The frame after it
            // lets the new position take effect before the press.
            view.Get<ScrollView>()!.Show(row);
            Host.StepFrame();
            Host.Press(row.GetAll<Button>().Last().Node);
        }
        Host.Press("Continue");
        Host.RunUntil(() => !BatteryManager.IsRunning);
        Assert.All(Answers, answer => Assert.Equal("Strongly agree", $"{answer!["AnswerText"]}"));
    }

    /// <summary>
    /// Each question still gets an entry, with index -1 and the text "n/a": one for the single
    /// question, two for the set. Answers reads the first record of the log, so each stage is
    /// played in a host of its own.
    /// </summary>
    [Fact]
    public void Whoever_quits_without_an_answer_has_given_none()
    {
        foreach (var (stage, questions) in ((BatteryStageInfo, int)[])[(Sum, 1), (Habits, 2)])
        {
            task.Dispose();
            task = new(Kinds);
            task.Begin(stage);
            Host.Press("Quit");
            Host.Press("Yes, quit");
            Host.RunUntil(() => !BatteryManager.IsRunning);
            Assert.Equal(Enumerable.Repeat("-1 n/a", questions), Answers.Select(answer => $"{answer!["AnswerIndex"]} {answer["AnswerText"]}"));
        }
    }

    /// <summary>
    /// Reads the log anew at each access. In all batteries here the stage with the questions comes
    /// first, so its record is number 0.
    /// </summary>
    private static JsonArray Answers => TaskHost.Records("BatteryLog")[0]!["Answers"]!.AsArray();
}
