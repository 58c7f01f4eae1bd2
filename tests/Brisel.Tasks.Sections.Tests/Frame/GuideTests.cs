/*
 * Watches the guides of two tasks, where a wrong item is looked at before the right one. The test
 * pages through the instructions until the wrong thought shows, then checks that it is gone for a
 * while before the right thought appears.
 */
using Brisel.Shell;
using Brisel.Testing;

namespace Brisel.Tasks.Sections.Tests;

public sealed class GuideTests : IDisposable
{
    private readonly TaskHost task = new(
        StageKind.Of<RUDirCorsiTaskStageInfo, RUDirCorsiPanel>(),
        StageKind.Of<RUDirCancellationTaskStageInfo, RUDirCancellationPanel>());

    public void Dispose() => task.Dispose();

    public static TheoryData<BatteryStageInfo, string, string> Thoughts => new()
    {
        { new RUDirCorsiTaskStageInfo(), "This was not first", "This was first!" },
        { new RUDirCancellationTaskStageInfo(), "This doesn't match", "This matches!" },
    };

    /// <summary>A child would believe what stands there while the hand marks the right one.</summary>
    [Theory]
    [MemberData(nameof(Thoughts))]
    public void What_is_thought_of_a_wrong_one_has_gone_before_the_hand_comes_to_the_right_one(BatteryStageInfo stage, string wrong, string right)
    {
        task.Begin(stage);
        // Pages with a "Continue" button need a press and others move on by themselves, so it
        // looks again every half second.
        while (!task.Host.Shows(wrong))
        {
            if (task.Host.Scenes.Find("Page/Bottom/Continue") is { } button) task.Host.Press(button);
            task.Host.Run(0.5);
        }
        task.Host.RunUntil(() => !task.Host.Shows(wrong));
        // Checked in the very moment the wrong text goes; one text replacing the other at once
        // would fail here.
        Assert.False(task.Host.Shows(right));
        task.Host.RunUntil(() => task.Host.Shows(right), limit: 5);
    }
}
