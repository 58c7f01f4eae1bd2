using Brisel.Shell;
using Brisel.Testing;
using Quarl.Host;

namespace Brisel.Tasks.Sections.Tests;

public sealed class RUDirFlankerTests : IDisposable
{
    private readonly TaskHost task = new(StageKind.Of<RUDirFlankerTaskStageInfo, RUDirFlankerTaskModePanel>());
    private readonly RUDirFlankerParticipant participant;

    public RUDirFlankerTests() => participant = new(task.Host);

    public void Dispose() => task.Dispose();

    [Fact]
    public void Try()
    {
        task.Play(participant.Play, new RUDirFlankerTaskStageInfo());
        Assert.Fail(string.Join("\n", participant.Pages) + "\n" + string.Join("\n", participant.Diary.Take(10)) + "\n"
          + string.Join("\n", Directory.GetFiles(Path.Combine(Folders.Data, "Logs", "Converted", "Default")).Select(f => f + "\n" + new string(File.ReadAllText(f).Take(1500).ToArray())))
          + string.Join("\n", task.Host.Problems));
    }
}
