using SkiaSharp;

namespace Quarl.Host;

/// <summary>A colour as the screen encodes it, with parts from 0 to 1 and straight alpha.</summary>
public readonly record struct Color(float R, float G, float B, float A = 1)
{
    public static readonly Color Clear = new(0, 0, 0, 0);
    public static readonly Color Black = new(0, 0, 0);
    public static readonly Color White = new(1, 1, 1);

    /// <summary>A colour from 0xRRGGBB.</summary>
    public static Color Rgb(uint value) => new((value >> 16 & 255) / 255f, (value >> 8 & 255) / 255f, (value & 255) / 255f);

    public static Color Gray(float level) => new(level, level, level);

    public Color WithAlpha(float alpha) => this with { A = alpha };

    /// <summary>The colour with an opacity on top of its own.</summary>
    public Color Faded(float opacity) => this with { A = A * opacity };

    /// <summary>The colour a fraction of the way towards another.</summary>
    public Color Towards(Color other, float fraction) => new(
        float.Lerp(R, other.R, fraction), float.Lerp(G, other.G, fraction),
        float.Lerp(B, other.B, fraction), float.Lerp(A, other.A, fraction));

    public static Color operator *(Color one, Color other) => new(one.R * other.R, one.G * other.G, one.B * other.B, one.A * other.A);

    public static implicit operator SKColorF(Color color) => new(color.R, color.G, color.B, color.A);

    public static Color FromBytes(SKColor color) => new(color.Red / 255f, color.Green / 255f, color.Blue / 255f, color.Alpha / 255f);

    public SKColor ToBytes() => new(Byte(R), Byte(G), Byte(B), Byte(A));

    private static byte Byte(float part) => (byte)MathF.Round(Math.Clamp(part, 0, 1) * 255);
}
