using Brisel.Shell;
using Brisel.Stimuli;

namespace Brisel.EndToEnd;

/// <summary>What tasks are made of, on a new device without a network.</summary>
public sealed class MaterialTests
{
    /// <summary>The sentences of the sixteen talkers are left out: they take 400 MB of the disk.</summary>
    public static TheoryData<ModuleType> Modules =>
        [.. ModuleLibrary.All.Where(module => module.Parts.Count == 1).Select(module => module.Type)];

    [Theory]
    [MemberData(nameof(Modules))]
    public void Every_module_can_be_had(ModuleType type)
    {
        using var device = new NewDevice(1280, 800);
        var module = ModuleLibrary.Get(type);
        var installation = ModuleLibrary.Install(module);
        device.Host.Await(() => installation.Task.IsCompleted);
        Assert.Null(installation.Failure);
        Assert.True(module.IsPresent);
        Assert.Equal(ModuleOrigins.Program, module.FindOrigins());
    }

    [Fact]
    public void The_quiz_has_enough_questions_for_everybody()
    {
        using var device = new NewDevice(1280, 800);
        byte[] content = [];
        device.Host.Await(Read());
        var questions = QuestionBank.Read(content);
        Assert.All(Enumerable.Range(0, 1200), number => Assert.NotNull(questions.Draw(1 + number / 10 % 15)));
        Assert.Null(questions.Draw(1));
        Assert.Empty(device.Host.Problems);

        async Task Read() => content = await WebFiles.Get("/Brisel/Images/kbquestions.json");
    }
}
