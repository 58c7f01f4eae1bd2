using Quarl.Host;

namespace Brisel.Tasks.Speech;

/// <summary>The look of the games: bright things on a dark table.</summary>
internal static class GameTable
{
    public static readonly Color Face = Color.Rgb(0x14202B), Soft = Color.Rgb(0xA9BBCB), Gold = Color.Rgb(0xFFD166);

    private static readonly Color Raised = Color.Rgb(0x3B5166), Sunken = Color.Rgb(0x1F2F3D), Faint = Color.Rgb(0x5C7388);

    /// <summary>A large button that doesn't shine while it can't be pressed.</summary>
    public static Button TableButton(this Node parent, string text, Action click, bool isMain = false)
    {
        var button = parent.Button(text, click, isMain ? ButtonStyle.Primary : ButtonStyle.Normal).Large();
        button.Colors = ControlColors.Of(isMain ? Color.Rgb(0x1A8CBB) : Raised) with { Disabled = Sunken };
        button.TextColors = new(Color.White, Color.White, Color.White, Faint);
        ((Box)button.Face!).Edge = Color.Clear;
        return button;
    }
}
