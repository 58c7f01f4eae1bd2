namespace Quarl.Extensions;

public static class StringExtensions
{
    /// <summary>Percent-encodes a text as one part of an address.</summary>
    public static string Encode(this string str) => Uri.EscapeDataString(str);

    /// <summary>Percent-encodes the text form of a value.</summary>
    public static string Encode(this IConvertible convertible) => Encode(convertible.ToString() ?? "");

    public static string Decode(this string str) => Uri.UnescapeDataString(str);
}
