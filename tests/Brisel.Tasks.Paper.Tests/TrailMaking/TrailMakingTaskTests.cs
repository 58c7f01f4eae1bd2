using Brisel.Shell;
using Brisel.Testing;
using Quarl.Host;

namespace Brisel.Tasks.Paper.Tests;

public sealed class TrailMakingTaskTests
{
    [Fact]
    public void Try()
    {
        using var task = new TaskHost(StageKind.Of<TrailMakingTaskStageInfo, TrailMakingTaskEngine>(), StageKind.Of<TrailMakingDemonstrationStageInfo, TrailMakingDemonstrationPanel>());
        var host = task.Host;
        task.Begin(new TrailMakingTaskStageInfo { GridType = "Part B", DemonstrateCount = 3, PracticeMode = true, ShowStartArrow = true, Instructions = "Join the circles: 1, A, 2, B and so on." });
        var hand = new TrailMakingParticipant(host);
        host.Run(0.3);
        host.SavePicture("/tmp/pp/pics/trail0.png");
        hand.Touch(0);
        hand.DrawTo(1, 2, 3, 4);
        hand.DrawTo(20);
        host.SavePicture("/tmp/pp/pics/trail1.png");
        hand.Lift();
        host.Run(1);
        host.SavePicture("/tmp/pp/pics/trail2.png");
        hand.Touch(4);
        hand.DrawTo(5, 6, 7);
        host.Run(1);
        host.SavePicture("/tmp/pp/pics/trail3.png");
        File.WriteAllLines("/tmp/pp/problems", host.Problems.Select(p => p.Message + p.Exception));
        foreach (var f in Directory.GetFiles(Folders.Data, "*", SearchOption.AllDirectories)) File.AppendAllText("/tmp/pp/problems", f + "\n");
    }
}
