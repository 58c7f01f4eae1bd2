namespace Quarl.Host;

/// <summary>The one look of all screens: calm colours, generous spacing, type that can be read at arm's length.</summary>
public static class Theme
{
    public static readonly Color Background = Color.Rgb(0xF3F5F7);
    public static readonly Color Surface = Color.Rgb(0xFFFFFF);
    public static readonly Color Sunken = Color.Rgb(0xE8ECF0);
    public static readonly Color Border = Color.Rgb(0xCBD3DB);

    /// <summary>For the edges that say where one can type or switch: weak eyes need a contrast of 3 to 1.</summary>
    public static readonly Color Outline = Color.Rgb(0x7C8997);
    public static readonly Color Text = Color.Rgb(0x1E2A35);
    public static readonly Color Muted = Color.Rgb(0x5C6B7A);
    public static readonly Color Accent = Color.Rgb(0x1F6F8B);
    public static readonly Color AccentSoft = Color.Rgb(0xDCEBF1);
    public static readonly Color OnAccent = Color.White;
    public static readonly Color Danger = Color.Rgb(0xB3382C);
    public static readonly Color Success = Color.Rgb(0x2F7D4F);
    public static readonly Color Shade = Color.Rgb(0x101820).WithAlpha(0.45f);

    // Sizes in virtual pixels: the screen is 1536 of them high.
    public const float TextSize = 44;
    public const float SmallSize = 36;
    public const float HeadingSize = 60;

    /// <summary>For what participants read before they do something. A child and somebody without their glasses must read it, too.</summary>
    public const float ReadingSize = 70;
    public const float ReadingHeadingSize = 80;

    /// <summary>Long texts are smaller, as far as this, before anybody has to scroll.</summary>
    public const float SmallestReadingSize = 52;
    public const float TitleSize = 88;
    public const float Edge = 64;
    public const float Gap = 32;
    public const float SmallGap = 16;
    public const float Corner = 20;
    public const float ControlHeight = 112;
    public const float LargeControlHeight = 152;
    public const float LineWidth = 3;

    /// <summary>Of a page to read: all that the narrowest screen has.</summary>
    public const float PageWidth = Screen.LeastWidth - 2 * Edge;
}
