namespace Quarl.Mathematics;

/// <summary>From numbers to bytes.</summary>
public static class ByteMath
{
    /// <summary>To the nearest byte; halves go to the even one.</summary>
    public static byte RoundClamp(double value) => (byte)Math.Clamp(Math.Round(value), 0, 255);

    /// <inheritdoc cref="RoundClamp(double)"/>
    public static byte RoundClamp(float value) => RoundClamp((double)value);

    /// <summary>Without the fraction.</summary>
    public static byte FloorClamp(double value) => (byte)Math.Clamp(Math.Truncate(value), 0, 255);

    /// <inheritdoc cref="FloorClamp(double)"/>
    public static byte FloorClamp(float value) => FloorClamp((double)value);

    /// <summary>Like <see cref="RoundClamp(double)"/>, but beginning again every 255.</summary>
    public static byte RoundRepeat(double value) => Repeat(Math.Round(value));

    /// <inheritdoc cref="RoundRepeat(double)"/>
    public static byte RoundRepeat(float value) => RoundRepeat((double)value);

    /// <summary>Like <see cref="FloorClamp(double)"/>, but beginning again every 255.</summary>
    public static byte FloorRepeat(double value) => Repeat(Math.Truncate(value));

    /// <inheritdoc cref="FloorRepeat(double)"/>
    public static byte FloorRepeat(float value) => FloorRepeat((double)value);

    private static byte Repeat(double whole) => unchecked((byte)(int)(whole % 255));
}
