using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Tasks.Sections;

/// <summary>What stands above and below the trials: how many of them are done, and the button that submits an answer.</summary>
internal static class TrialBars
{
    /// <summary>How much room is taken at the top.</summary>
    public const float ProgressHeight = BarHeight + Theme.Gap;

    /// <summary>How much room is taken at the bottom.</summary>
    public const float SubmitHeight = 220;

    private const float BarHeight = 24;

    public static ProgressBar AddProgress(this Node room)
    {
        var bar = room.ProgressBar();
        bar.Node.Anchor(new(0, 1), new(1, 1), new(0, -BarHeight), default);
        return bar;
    }

    /// <summary>Lets people change their answer until they press "Submit".</summary>
    public static Button AddSubmit<T>(this Node room, Answers<T> answers) where T : struct
    {
        var row = room.Row("Submit row", alignment: Align.Center).Anchor(default, new(1, 0), default, new(0, SubmitHeight));
        return answers.AddSubmit(row, "Submit", Key.Enter).Large();
    }
}
