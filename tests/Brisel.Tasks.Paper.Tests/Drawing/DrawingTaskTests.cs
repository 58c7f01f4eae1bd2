using System.Numerics;
using Brisel.Shell;
using Brisel.Testing;
using Quarl.Data;
using Quarl.Host;

namespace Brisel.Tasks.Paper.Tests;

public sealed class DrawingTaskTests : IDisposable
{
    private readonly TaskHost task = new(
        StageKind.Of<DrawingInstructionsStageInfo, DrawingInstructionsPanel>(),
        StageKind.Of<DrawingCopyStageInfo, DrawingCopyPanel>(),
        StageKind.Of<DrawingFreehandStageInfo, DrawingFreehandPanel>());

    private HeadlessHost Host => task.Host;

    public void Dispose() => task.Dispose();

    [Fact]
    public void Try()
    {
        foreach (var figure in DrawingCopyStageInfo.GetExampleDrawings().SkipLast(1))
        {
            task.Begin(new DrawingCopyStageInfo { ExampleDrawing = figure, AllowErase = true, ContinueButtonDelay = 0, Instructions = "Please copy the figure in the space below it." });
            Host.Run(0.5);
            Draw((0.2f, 0.2f), (0.6f, 0.7f), (0.8f, 0.3f));
            Host.Press("Erase");
            Draw((0.3f, 0.2f), (0.5f, 0.7f));
            Host.SavePicture($"/tmp/pp/pics/copy-{figure}.png");
            Host.Press("Continue");
            Host.RunUntil(() => !BatteryManager.IsRunning);
        }
        PlayerData.SetBool("LeftHanded", false);
        task.Begin(
            new ConfigurationStageInfo { BatteryStageConfiguration = new DrawingCopyPanel.ConfigurationOptions { Landscape = true } },
            new DrawingCopyStageInfo { ExampleDrawing = "Cube", AllowErase = true, ContinueButtonDelay = 0, Instructions = "Please copy the figure in the space below it." });
        Host.Run(0.5);
        Host.SavePicture($"/tmp/pp/pics/copy-landscape.png");
        Host.Press("Clear");
        Host.SavePicture($"/tmp/pp/pics/copy-clear.png");
        Host.Press("Cancel");
        Host.Press("Continue");
        Host.RunUntil(() => !BatteryManager.IsRunning);
        task.Begin(new DrawingFreehandStageInfo { ContinueButtonDelay = 0, ShowContinueArrow = true, AllowErase = true, Instructions = "Draw all the figures that you remember." });
        for (var i = 0; i < 3; i++)
        {
            Draw((0.2f, 0.2f), (0.6f, 0.7f + 0.1f * i), (0.8f, 0.3f));
            if (i < 2) Host.Press("Submit");
        }
        Host.SavePicture($"/tmp/pp/pics/free.png");
        Host.Press("Continue");
        Host.RunUntil(() => !BatteryManager.IsRunning);
        File.WriteAllLines("/tmp/pp/problems", Host.Problems.Select(p => p.Message + p.Exception));
    }

    private void Draw(params (float X, float Y)[] points)
    {
        var corners = Host.Find("Canvas").WorldCorners();
        var places = points.Select(point => corners[0] + new Vector2(point.X, point.Y) * (corners[2] - corners[0])).ToArray();
        Host.PointerDown(places[0]);
        Host.StepFrame();
        for (var i = 1; i < places.Length; i++)
        {
            for (var step = 1; step <= 20; step++)
            {
                Host.PointerMove(Vector2.Lerp(places[i - 1], places[i], step / 20f));
                Host.StepFrame();
            }
        }
        Host.PointerUp(places[^1]);
        Host.StepFrame();
    }
}
