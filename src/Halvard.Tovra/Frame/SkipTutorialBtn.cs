using Quarl.Host;

namespace Halvard.Tovra;

/// <summary>Leaves out the rest of a tutorial. It lies beside the button that leads on.</summary>
internal sealed class SkipTutorialBtn : Component
{
    /// <summary>Leaves the page that is shown.</summary>
    public required Action Skip { get; init; }

    public Button Button { get; private set; } = null!;

    public bool IsSkipped { get; private set; }

    public void Show() => (Button.Node.Active, IsSkipped) = (true, false);

    public void Hide() => Button.Node.Active = false;

    protected override void OnCreated()
    {
        var corner = Node.Row("Skip", padding: Margins.All(Theme.Edge), alignment: Align.LowerRight).Fill();
        Button = corner.Button(GameTexts.Say("Games_SkipTutorial"), () =>
        {
            IsSkipped = true;
            Skip();
        });
        Button.Node.Sized(height: Theme.LargeControlHeight);
    }
}
