using System.Collections.Concurrent;
using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Tasks.Paper;
using Quarl.Data;
using Quarl.Host;
using Quarl.IO.Logging;

namespace Brisel.EndToEnd;

/// <summary>
/// Interrupts each kind of stage in the middle. What was done must be kept, whoever ends the stage, nothing may count that nobody
/// could see, and the next person must get none of it.
/// </summary>
public sealed class InterruptionTests
{
    [Fact]
    public void Each_stage_keeps_what_was_done_and_times_no_absence()
    {
        ConcurrentBag<string> faults = [];
        Parallel.ForEach(Partitioner.Create(SweptKind.Wanted.ToArray(), EnumerablePartitionerOptions.NoBuffering), kind =>
        {
            using var stage = new InterruptedStage(kind);
            foreach (var fault in stage.FindFaults()) faults.Add($"{kind.Name}: {fault}");
        });
        Assert.True(faults.IsEmpty, string.Join('\n', faults.Order()));
    }

    [Theory]
    [InlineData("crash", "Questionnaire")]
    [InlineData("system", "Questionnaire End")]
    [InlineData("password", "Questionnaire End")]
    public void Answers_survive_on_a_locked_device(string way, string records)
    {
        using var device = Lock();
        Begin(device, new QuestionMultiStageInfo
        {
            GridLayout = false,
            QuestionsAndAnswers =
            [
                new MultiQuestionStageElement { QuestionText = "Do you drink tea?" },
                new MultiQuestionStageElement { QuestionText = "Do you take walks?" },
                new MultiAnswerStageElement { AnswerText = "Never" }, new MultiAnswerStageElement { AnswerText = "Daily" },
            ],
        });
        device.Press("Daily", "Continue");
        if (way == "system")
        {
            device.Host.Terminate();
            Assert.True(device.Host.Engine.Quitting);
            BriselApp.End();
        }
        if (way == "password")
        {
            device.Host.CloseWindow();
            device.Host.Type("secret");
            device.Press("Confirm");
        }

        var log = Assert.Single(Directory.GetFiles(Path.Combine(Folders.Data, "Logs"), "*_BatteryLog_*.jsons", SearchOption.AllDirectories));
        JsonNode[] written = [.. JsonLogger.ConvertJsonLinesFile(log)["data"]!.AsArray().OfType<JsonNode>()];
        Assert.Equal(records, string.Join(' ', written.Select(record => $"{record["StageType"]}")));
        var answers = written[0]["Answers"]!.AsArray().Select(answer => $"{answer!["AnswerText"]}");
        Assert.Equal(["true", "Daily", "n/a"], answers.Prepend($"{written[0]["IsInterrupted"]}"));
    }

    /// <summary>The dialog comes back after each answer, and the headphones may be broken for good.</summary>
    [Fact]
    public void The_password_ends_a_task_whose_headphones_are_gone()
    {
        using var device = Lock();
        Begin(device, SweptKind.All.Single(kind => kind.Name == "YesNoTask").CreateStage());
        device.Press("Continue");
        device.Host.HasHeadphones = false;
        device.Host.Run(1);
        device.Press("Ok");
        Assert.True(device.Host.Shows("Nothing can be heard any more"));
        device.Host.CloseWindow();
        device.Host.CloseWindow();
        device.Press("Ok", "Cancel", "Ok");
        Assert.True(device.Host.Shows("Nothing can be heard any more"));
        device.Host.CloseWindow();
        device.Press("Ok");
        device.Host.Type("secret");
        device.Press("Confirm");
        Assert.False(BatteryManager.IsRunning || ModalDialog.IsShown);
    }

    private static NewDevice Lock()
    {
        var device = new NewDevice(1280, 800);
        Administrator.LogIn();
        Administrator.SetPassword("secret");
        Administrator.Lock();
        return device;
    }

    private static void Begin(NewDevice device, BatteryStageInfo stage)
    {
        BatteryManager.RunBattery(new BatteryInfo("Tried", stage));
        device.Host.Run(1);
    }
}
