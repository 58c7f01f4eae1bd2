/*
 * Opens a page of instructions in a small and a large window, measures its sheet and the bounce of
 * its arrow, and then leaves by the button to find the stage in the battery log.
 */
using Brisel.Shell;
using Brisel.Testing;

namespace Brisel.Tasks.Paper.Tests;

public sealed class PaperPanelTests
{
    /// <summary>Old people who have never used a computer do these tasks, too.</summary>
    [Theory]
    [InlineData(1024, 768)]
    [InlineData(1920, 1080)]
    public void APageIsReadOnASheetOfLetterPaper_AndAnArrowBouncesAboveItsButton(int width, int height)
    {
        using var task = new TaskHost(width, height).Register(StageKind.Of<TrailMakingInstructionsStageInfo, TrailMakingInstructionsPanel>());
        var host = task.Host;
        task.Begin(new TrailMakingInstructionsStageInfo { Instructions = "Join the circles.", ShowContinueArrow = true });

        var sheet = host.Find("Sheet").Size;
        Assert.Equal(8.5 / 11, sheet.X / sheet.Y, 4);
        // More than either window is high, 768 or 1080.
        Assert.True(sheet.Y > 1200);
        Assert.True(host.Shows("Join the circles."));

        var arrow = host.Find("Bouncing");
        var heights = new List<float>();
        // Samples the arrow once a frame and compares the extremes. A frame may miss the exact top
        // or bottom, hence a range for the height of the bounce.
        for (var i = 0; i < 60; i++)
        {
            heights.Add(arrow.Position.Y);
            host.StepFrame();
        }
        Assert.InRange(heights.Max() - heights.Min(), 70, 75);

        host.Press("Continue");
        host.RunUntil(() => !BatteryManager.IsRunning);
        Assert.Equal("TrailMakingInstructions", (string?)TaskHost.Records("BatteryLog")[0]!["StageType"]);
    }
}
