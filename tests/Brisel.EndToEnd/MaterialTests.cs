/*
 * Checks that what tasks are made of can be had on a device that was just set up. Each test opens
 * its own NewDevice, starts an installation, a battery or a read on it, lets the host run until
 * that is done, and then asserts on modules, logs, questions or the diary of a simulated
 * participant. The device has to come first, since its constructor begins the app.
 */
using Brisel.Material;
using Brisel.Shell;
using Brisel.Stimuli;
using Brisel.Tasks.Cognitive;
using Brisel.Tasks.Cognitive.Tests;
using Quarl.Host;

namespace Brisel.EndToEnd;

/// <summary>What tasks are made of, on a new device without a network.</summary>
public sealed class MaterialTests
{
    /// <summary>The sentences of the sixteen talkers are left out: they take 400 MB of the disk.</summary>
    public static TheoryData<ModuleType> Modules =>
        [.. ModuleLibrary.All.Where(module => module.Parts.Count < 8).Select(module => module.Type)];

    [Theory]
    [MemberData(nameof(Modules))]
    public void Every_module_can_be_had(ModuleType type)
    {
        using var device = new NewDevice(1280, 800);
        var module = ModuleLibrary.Get(type);
        var installation = ModuleLibrary.Install(module);
        device.Host.Await(() => installation.Task.IsCompleted);
        // Failure and presence are asked after the task is completed, as before that neither would
        // tell how the installation ended.
        Assert.Null(installation.Failure);
        Assert.True(module.IsPresent);
        Assert.Equal(ModuleOrigins.Program, module.FindOrigins());
    }

    [Fact]
    public void The_matrix_task_needs_nothing_from_elsewhere()
    {
        using var device = new NewDevice(1280, 800);
        BatteryManager.RunBattery(new BatteryInfo("Tried", new MatrixReasoningStageInfo()));
        var participant = new MatrixReasoningParticipant(device.Host);
        device.Host.Run(0.5);
        participant.Play();
        // The logs are read below, so the battery has to be over first, not just the participant's
        // play.
        device.Host.RunUntil(() => !BatteryManager.IsRunning);
        var log = Directory.GetFiles(Folders.Data, "*_MatrixReasoningLog_*", SearchOption.AllDirectories)[0];
        Assert.Contains("Made up by computer", File.ReadAllText(log));
        // Battery 0 of Default is the first on this device. Single also demands that its log holds
        // one record.
        Assert.Equal(24, (int)NewDevice.Records("Default", 0, "BatteryLog").Single()["Hits"]!);
        Assert.Empty(device.Host.Problems);
    }

    [Fact]
    public void The_quiz_has_enough_questions_for_everybody()
    {
        using var device = new NewDevice(1280, 800);
        byte[] content = [];
        // Read fills the captured array, which stays empty until this wait is over, so the bank
        // can't be read earlier.
        device.Host.Await(Read());
        var questions = QuestionBank.Read(content);
        // Ten draws in a row go to one level, and after level 15 comes level 1 again: number 149
        // asks for level 15, number 150 for level 1. 1200 draws are eight such rounds, or 80
        // questions of each level.
        Assert.All(Enumerable.Range(0, 1200), number => Assert.NotNull(questions.Draw(1 + number / 10 % 15)));
        // The 81st draw from level 1 gives null, so a question that was drawn doesn't come back.
        Assert.Null(questions.Draw(1));
        Assert.Empty(device.Host.Problems);

        async Task Read() => content = await WebFiles.Get("/Brisel/Images/kbquestions.json");
    }

    /// <summary>Whoever knows everything climbs a level each round, and whoever knows nothing stays on the first.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Nobody_meets_a_question_of_the_quiz_twice(bool knowsAll)
    {
        using var device = new NewDevice(1280, 800);
        var participant = new KBParticipant(device.Host, QuizQuestions.ToJson()) { Knows = () => knowsAll };
        BatteryManager.RunBattery(new BatteryInfo("Tried", new KBStageInfo()));
        device.Host.Run(0.5);
        device.Host.Await(() => MenuManager.Current == "KB Task");
        device.Host.Run(0.5);
        participant.Play();
        // Rounds have ten answers: with knowsAll, answers 0 to 9 are on level 1, 10 to 19 on level
        // 2, and 140 to 149 on level 15.
        Assert.Equal(Enumerable.Range(0, 150).Select(number => knowsAll ? number / 10 + 1 : 1), participant.Diary.Select(answer => answer.Level));
        Assert.Equal(150, participant.Diary.DistinctBy(answer => answer.Question).Count());
        Assert.Empty(device.Host.Problems);
    }
}
