using System.Numerics;
using Quarl.Host;

namespace Halvard.Tovra;

/// <summary>Opens when all games were played. It shows the place to which it leads, and takes people there.</summary>
/// <param name="ending">The name of that place.</param>
internal sealed class Portal(string ending) : Component
{
    public static readonly Vector2 Size = new(408, 500);

    private static readonly Vector2 OpeningMin = new(0.2f, 0);
    private static readonly Vector2 OpeningMax = new(0.8f, 0.84f);

    private readonly Button button = new() { Interactable = false };

    /// <summary>Somebody has stepped through. That happens once.</summary>
    public event Action? Taken;

    public Wait Open(double seconds)
    {
        Node.Active = true;
        var door = Node.Get<Group>()!;
        door.Fade(1, seconds / 2);
        return Wait.For(Steps());

        IEnumerator<Wait?> Steps()
        {
            yield return door.Grow(Vector2.One, seconds).With(Ease.CubicOut);
            button.Interactable = true;
        }
    }

    protected override void OnCreated()
    {
        Node.Scale = new(0.7f, 0);
        Node.Add(new Group { Opacity = 0 });
        Node.Add(button);
        var opening = Node.Add("Opening").Anchor(OpeningMin, OpeningMax, default, default);
        opening.Add<Clip>();
        opening.AddLandscape(MapPictures.Landscape(ending));
        Node.Image(MapPictures.Portal, "Arch").Node.Fill();
        button.Click += () =>
        {
            button.Interactable = false;
            Taken?.Invoke();
        };
        Node.Active = false;
    }
}
