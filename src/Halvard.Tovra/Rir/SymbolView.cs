using Brisel.Shell;
using Quarl.Host;

namespace Halvard.Tovra.Rir;

/// <summary>A rocket that rises, or the same one falling: two symbols that are equally large and bright.</summary>
internal sealed class SymbolView
{
    private const float Size = 420;

    private static readonly Color Bright = Color.Rgb(0xFFE27A);

    private readonly VectorImage rocket;

    public SymbolView(PlayField field, Key key)
    {
        rocket = field.Board.Image(Pictures.Rocket, "Symbol");
        rocket.Node.Size = new(Size);
        rocket.Tint = Bright;
        rocket.Node.Active = false;
        Answers = field.Board.Add<Answers<bool>>();
        Button = field.AddAnswer(Answers, "Rises", true, key);
        PlayField.AddPicture(Button, Pictures.Rocket, Theme.Muted);
    }

    /// <summary>One answer only: it rises.</summary>
    public Answers<bool> Answers { get; }

    public Button Button { get; }

    public void Show(bool rises)
    {
        rocket.Node.Rotation = rises ? 0 : 180;
        rocket.Node.Active = true;
    }

    public void Hide() => rocket.Node.Active = false;
}
