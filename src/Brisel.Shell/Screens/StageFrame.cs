using System.Numerics;
using Quarl.Host;

namespace Brisel.Shell;

public static class StageFrame
{
    /// <summary>
    /// Adds what the screens of all stages share: at the top how much of the battery is done, and the way out. The stage has
    /// the column below it.
    /// </summary>
    public static Node AddStageFrame(this Node window, Action quit, out Button quitButton, QuitWords? words = null)
    {
        var screen = window.Column("Screen", Theme.Gap, Margins.All(Theme.Edge)).Fill().Stretched();
        var top = screen.Add("Top").Sized(height: Theme.ControlHeight);
        top.Add("Progress").At(Align.Center, default, new(1000, Theme.ControlHeight)).Add<ProgressBarUI>();
        quitButton = top.Row("Quit", alignment: Align.MiddleRight).Fill().QuitButton(quit, words);
        return screen;
    }

    /// <summary>How large the column below the bar at the top is.</summary>
    public static Vector2 GetRoom(Screen screen) => screen.Size - new Vector2(2 * Theme.Edge, 2 * Theme.Edge + Theme.ControlHeight + Theme.Gap);

    /// <summary>Adds the corner in which somebody who tries a task out reads the values that its procedure has chosen.</summary>
    public static Label AddParameterDisplay(this Node window) =>
        window.Add("Parameters").Anchor(new(0, 1), new(0, 1), new(Theme.Edge, -464), new(964, -Theme.Edge))
            .Add(new Label { Size = Theme.SmallSize, Tint = Theme.Muted, Alignment = Align.UpperLeft, CatchesPointer = false });
}
