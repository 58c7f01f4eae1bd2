using Quarl.Host;

namespace Brisel.Tasks.Sections;

/// <summary>What lies behind a card game: plain gray, or a picture that people choose.</summary>
internal static class Backdrop
{
    private const float MenuWidth = 420;
    private const float PictureWidth = 1.6f;

    private static readonly Color Plain = Color.Gray(73 / 255f);

    /// <summary>Pictures are darkened, so that the cards stand out.</summary>
    private static readonly Color Shade = Color.Gray(150 / 255f);

    private static readonly string[] Names = ["Plain", "Room", "Sunset", "Sky", "Castle", "Fantasy", "Autumn"];

    private static readonly VectorPicture[] Pictures =
        Array.ConvertAll(Names[1..], name => VectorPicture.Load(typeof(Backdrop).Assembly, $"{nameof(Backdrop)}{name}"));

    /// <summary>Adds the backdrop behind everything in a window, and a menu to choose it.</summary>
    public static void AddTo(Node window, Node bar)
    {
        var backdrop = window.Add("Backdrop").Fill();
        backdrop.Order = 0;
        backdrop.Add(new Box { Tint = Plain, CatchesPointer = false });
        var picture = backdrop.Add("Picture").Add(new VectorImage { Tint = Shade, CatchesPointer = false });
        picture.Node.Add(new FitAspect { Aspect = PictureWidth, Cover = true });
        bar.DropDown(Names, chosen: 0, choice => picture.Picture = choice > 0 ? Pictures[choice - 1] : null)
            .Node.At(Align.MiddleLeft, new(MenuWidth / 2, 0), new(MenuWidth, Theme.ControlHeight));
    }
}
