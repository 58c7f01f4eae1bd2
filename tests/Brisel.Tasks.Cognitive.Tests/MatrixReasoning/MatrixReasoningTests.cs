/*
 * Checks the matrix task with small problem sets written to the data folder: five practice
 * problems, two more for those who err, and three of the test. The constructor writes lists and
 * pictures before any stage begins, and the participant reads its solutions from the same lists.
 * Some tests let the participant play and compare its diary with the log; the others press single
 * buttons to check timing, double clicks and layout, often by way of BeginTest.
 */
using Brisel.Shell;
using Brisel.Testing;
using Quarl.Data;
using Quarl.Host;

namespace Brisel.Tasks.Cognitive.Tests;

public sealed class MatrixReasoningTests : IDisposable
{
    private readonly TaskHost task = new(StageKind.Of<MatrixReasoningStageInfo, MatrixReasoningPanel>());
    private readonly MatrixReasoningParticipant participant;

    /// <summary>A laboratory has put problems of its own onto the device.</summary>
    public MatrixReasoningTests()
    {
        participant = new(task.Host);
        var folder = Directory.CreateDirectory(Path.Combine(Folders.Data, "Modules", "MatrixReasoning")).FullName;
        // The lists count alternatives from 1, while participant and log count from 0: "P1,3"
        // means answer 2.
        File.WriteAllLines(Path.Combine(folder, "TutSet1.txt"), ["P1,3", "P2,1", "P3,8", "P4,2", "P5,5"]);
        File.WriteAllLines(Path.Combine(folder, "TutSet2.txt"), ["P6,4", "P7,6"]);
        File.WriteAllLines(Path.Combine(folder, "MSetA.txt"), ["A1,2", "A2,7", "A3,4"]);
        using var picture = new Picture(937, 748);
        var file = picture.ToPng();
        foreach (var name in "P1 P2 P3 P4 P5 P6 P7 A1 A2 A3".Split(' ')) File.WriteAllBytes(Path.Combine(folder, $"{name}.png"), file);
        var examples = Directory.CreateDirectory(Path.Combine(Folders.Data, "Modules", "MRTutorial")).FullName;
        for (var number = 1; number <= 4; number++) File.WriteAllBytes(Path.Combine(examples, $"MR{number}.png"), file);
    }

    public void Dispose() => task.Dispose();

    /// <summary>
    /// A wrong choice is 7 - answer, which stays within 0 to 7 and can never equal the answer, as 7
    /// is odd. For the last test problem, answer 3 turns into 4.
    /// </summary>
    [Fact]
    public void The_log_holds_what_the_participant_did()
    {
        // One practice problem and the last of the test are answered wrongly, the second of the test not at all.
        participant.Think = (isPractice, problem, answer) => (isPractice, problem) switch
        {
            (true, 1) or (false, 2) => 7 - answer,
            (false, 1) => -1,
            _ => answer,
        };
        task.Play(participant.Play, new MatrixReasoningStageInfo { ShowEndingScore = true });

        var records = TaskHost.Records("MatrixReasoningLog");
        // Each of the five practice problems takes a choice, a press to submit it and one to leave
        // the solution; the wrong one also takes a press on the solution. The test has three
        // presses of "On", two choices, as one problem is left out, and "Submit": 22 in all.
        Assert.Equal(5 * 3 + 1 + 3 + 2 + 1, participant.Diary.Count);
        Assert.Equal(
            participant.Diary.Select(press => $"{press.Stage} {press.Problem} {press.Choice} {press.Answer} {press.Way}"),
            records.Select(record => string.Join(' ', record!.AsObject().TakeWhile(value => value.Key != "Time").Select(value => value.Value))));
        Assert.All(records.Zip(participant.Diary), pair => Assert.Equal(pair.Second.Time, pair.First!["Time"]!.GetValue<double>(), 50.0));

        var summary = TaskHost.Records("BatteryLog").Single()!.AsObject();
        Assert.Equal(
            """MatrixReasoning {"ProblemSet":"MSetA.txt","Hits":1,"Misses":1,"NoResponses":1}""",
            $"{summary["StageType"]} {{{string.Join(',', TaskHost.OwnFields(summary).Select(value => $"\"{value.Key}\":{value.Value!.ToJsonString()}"))}}}");
        Assert.EndsWith("Hits: 1\nMisses: 1\nNo Response: 1 | Continue", participant.Pages[^1]);
        Assert.Contains("to solve 3 problems", participant.Pages[^2]);
        Assert.Empty(task.Host.Problems);
    }

    /// <summary>
    /// Up to three errors in the five practice problems are let pass; a fourth brings the second
    /// set of two, which makes seven.
    /// </summary>
    [Theory]
    [InlineData(3, 5)]
    [InlineData(4, 7)]
    public void Whoever_errs_too_often_practises_once_more(int errors, int practised)
    {
        // The count falls by one with each practice problem, so the first ones go without a
        // choice. Problems of the test do not touch it, since the left side of && is already
        // false.
        participant.Think = (isPractice, problem, answer) => isPractice && errors-- > 0 ? -1 : answer;
        task.Play(participant.Play, new MatrixReasoningStageInfo());
        // "On" is pressed twice for each practice problem, once with the choice and once with the
        // solution.
        Assert.Equal(practised, participant.Diary.Count(press => press is { Stage: "Practice", Way: 1 }) / 2);
        Assert.Equal(3, TaskHost.Records("BatteryLog").Single()!["Hits"]!.GetValue<int>());
    }

    [Fact]
    public void A_choice_can_be_taken_back_but_not_by_a_double_click()
    {
        BeginTest();
        task.Host.Press("Alternative 5");
        task.Host.PressAfter(0.1, "Alternative 5");
        task.Host.Run(1);
        task.Host.Press("On");
        task.Host.PressAfter(0.1, "On");
        task.Host.Run(1);
        Assert.True(task.Host.Shows("2/3"));
        task.Host.Press("Back");
        task.Host.Run(1);
        task.Host.Press("Alternative 5");
        BatteryManager.AbortBattery();
        task.Host.Run(1);
        // Neither quick second press has an entry: the mark on alternative 5 stays, and "On" leads
        // only one problem further. "Back" is logged as -1 from problem 1, which has no choice.
        // The press after a full second takes the mark away, so the choice is -1 again.
        Assert.Equal(
            ["0 4 0", "0 4 1", "1 -1 -1", "0 -1 0"],
            TaskHost.Records("MatrixReasoningLog").Select(record => $"{record!["ProblemNumber"]} {record["CurrentResponse"]} {record["NavDirection"]}"));
    }

    [Fact]
    public void Ten_minutes_go_on_behind_the_question_whether_to_submit_but_not_behind_the_one_whether_to_stop()
    {
        Administrator.Unlock();
        BeginTest();
        task.Host.Run(100);
        // 100 seconds and the tenth from BeginTest leave 499.9 of 600, shown as 08:19. The 1000
        // seconds behind the question whether to stop would use up the whole time if they counted.
        Assert.True(task.Host.Shows("08:19"));
        task.Host.Press("Quit");
        task.Host.Run(1000);
        task.Host.Press("No, go on");
        task.Host.Run(1);
        Assert.True(task.Host.Shows("08:18"));

        for (var i = 0; i < 3; i++)
        {
            task.Host.Press("On");
            task.Host.Run(1);
        }
        Assert.True(task.Host.Shows("Are you sure"));
        // About 496 seconds are left here. After 494 the question is still there, and 3 more pass
        // the end, which must close it without a press.
        task.Host.Run(494);
        Assert.True(task.Host.Shows("Are you sure"));
        task.Host.Run(3);
        Assert.False(task.Host.Shows("Are you sure"));
        task.Host.Press("Continue");
        task.Host.RunUntil(() => !BatteryManager.IsRunning);
        Assert.Equal(3, TaskHost.Records("BatteryLog").Single()!["NoResponses"]!.GetValue<int>());
        Assert.Equal(4, TaskHost.Records("MatrixReasoningLog").Count);
    }

    /// <summary>The second of two quick presses may come before the next page.</summary>
    [Fact]
    public void No_answer_can_be_pressed_before_there_is_a_problem()
    {
        task.Begin(new MatrixReasoningStageInfo { ShowTutorial = false });
        task.Host.Run(2);
        // Taken before the first press, because the button may be gone afterwards. The mean of two
        // opposite corners is its middle, and the check follows the release with no Run in
        // between.
        var corners = task.Host.Find("Begin").WorldCorners();
        var middle = (corners[0] + corners[2]) / 2;
        task.Host.PointerDown(middle, task.Host.Pointer);
        task.Host.PointerUp(middle, task.Host.Pointer);
        Assert.DoesNotContain(task.Host.Scenes.GetAll<Button>(), button => button.Running && button.Node.Name == "Alternative 1");
    }

    /// <summary>Most languages need more letters than English.</summary>
    [Fact]
    public void An_explanation_that_is_half_as_long_again_is_shown_whole()
    {
        MatrixReasoningPanel.ConfigurationOptions texts = new();
        texts.ExplanationText1 = texts.ExplanationText4 + texts.ExplanationText4[..(texts.ExplanationText4.Length / 2)];
        // The configuration has to come before the matrix stage, so that its texts are in place
        // when the pages are built.
        task.Begin(new ConfigurationStageInfo { BatteryStageConfiguration = texts }, new MatrixReasoningStageInfo());
        foreach (var button in "Begin,Next,Next,Next,Next,Next,Begin Practice,Alternative 1,On".Split(','))
        {
            task.Host.Run(30);
            task.Host.Press(button);
        }
        task.Host.Run(1);
        var explanation = task.Host.Scenes.GetAll<Label>().Single(label => label.Text == texts.ExplanationText1);
        // A size clearly above the smallest one means that the text was not shrunk to its limit,
        // beyond which it might no longer fit.
        Assert.True(explanation.ShownSize > explanation.SmallestSize + 0.5f);
    }

    /// <summary>
    /// Leads to the first problem of the test with 0.1 seconds gone. The first press of "Begin
    /// Test" comes too early and must leave the page as it is; only the one a second later leads
    /// on.
    /// </summary>
    private void BeginTest()
    {
        task.Begin(new MatrixReasoningStageInfo { ShowTutorial = false });
        task.Host.Press("Begin");
        task.Host.Run(0.5);
        // Nobody should miss this page.
        task.Host.Press("Begin Test");
        Assert.True(task.Host.Shows("real test"));
        task.Host.Run(1);
        task.Host.Press("Begin Test");
        task.Host.Run(0.1);
    }
}
