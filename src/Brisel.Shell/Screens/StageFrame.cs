using Quarl.Host;

namespace Brisel.Shell;

public static class StageFrame
{
    /// <summary>
    /// Adds what the screens of all stages share: at the top how much of the battery is done, and the way out. The stage has
    /// the column below it.
    /// </summary>
    public static Node AddStageFrame(this Node window, Action quit, out Button quitButton)
    {
        var screen = window.Column("Screen", Theme.Gap, Margins.All(Theme.Edge)).Fill().Stretched();
        var top = screen.Add("Top").Sized(height: Theme.ControlHeight);
        top.Add("Progress").At(Align.Center, default, new(1000, Theme.ControlHeight)).Add<ProgressBarUI>();
        quitButton = top.Row("Quit", alignment: Align.MiddleRight).Fill().QuitButton(quit);
        return screen;
    }
}
