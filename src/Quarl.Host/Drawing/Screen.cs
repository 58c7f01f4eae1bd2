using System.Numerics;
using Quarl.Host.Platform;
using SkiaSharp;

namespace Quarl.Host;

/// <summary>
/// The virtual tablet on which every screen is laid out: 1536 pixels high and as wide as the window's shape makes it, or, in a
/// window narrower than 4:3, 2048 wide and as high as that makes it. It is scaled as a whole, and drawn at the window's own
/// resolution.
/// </summary>
public sealed class Screen
{
    internal const float LeastHeight = 1536;
    internal const float LeastWidth = LeastHeight * 4 / 3;

    private float toldDotsPerInch = 96;

    /// <summary>Width and height in virtual pixels.</summary>
    public Vector2 Size { get; private set; } = new(LeastWidth, LeastHeight);

    public float Width => Size.X;

    public float Height => Size.Y;

    /// <summary>Virtual pixels per inch of the real screen.</summary>
    public float DotsPerInch => (MeasuredDotsPerInch ?? toldDotsPerInch) / Scale;

    /// <summary>The window's own pixels per inch, where somebody has measured them. Systems mostly say 96, whatever they are.</summary>
    public float? MeasuredDotsPerInch { get; set; }

    /// <summary>Raised after the size, the number of dots per inch or the display has changed.</summary>
    public event Action? Resized;

    /// <summary>Window pixels per virtual pixel.</summary>
    public float Scale { get; private set; } = 1;

    /// <summary>The display that the window is on.</summary>
    public DisplayDescription Display { get; private set; } = new("", 0, 0);

    /// <summary>What the screen would be if the window filled its display.</summary>
    public Screen GetFullScreen()
    {
        var screen = new Screen { MeasuredDotsPerInch = MeasuredDotsPerInch };
        screen.Fit(new(Display.Width, Display.Height), toldDotsPerInch, Display);
        return screen;
    }

    internal bool Fit(SKSizeI window, float dotsPerInch, DisplayDescription display)
    {
        if (window.Width <= 0 || window.Height <= 0) return false;
        var before = (Size, DotsPerInch, Display);
        Scale = Math.Min(window.Height / LeastHeight, window.Width / LeastWidth);
        Size = new(Math.Max(window.Width / Scale, LeastWidth), Math.Max(window.Height / Scale, LeastHeight));
        toldDotsPerInch = dotsPerInch > 0 ? dotsPerInch : 96;
        Display = display;
        return (Size, DotsPerInch, Display) != before;
    }

    internal void TellResized() => Resized?.Invoke();

    /// <summary>A window's point, y downwards, as a point of the virtual screen, y upwards.</summary>
    internal Vector2 FromWindow(SKPoint point) => new(point.X / Scale, Height - point.Y / Scale);

    internal SKPoint ToWindow(Vector2 point) => new(point.X * Scale, (Height - point.Y) * Scale);

    /// <summary>From the virtual screen to the window's pixels.</summary>
    internal Matrix3x2 ToWindowMatrix() => new(Scale, 0, 0, -Scale, 0, Height * Scale);
}
