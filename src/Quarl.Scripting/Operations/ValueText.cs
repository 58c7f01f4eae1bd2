using System.Globalization;
using Quarl.Host;

namespace Quarl.Scripting;

/// <summary>
/// The text of values, wherever a script or a log makes text of them. Real numbers have no more digits than they had in earlier
/// versions, because participants read what stored scripts write: 0.1 + 0.2 is "0.3".
/// </summary>
public static class ValueText
{
    private static readonly Formatter Provider = new();

    /// <summary>Null for a value without a text.</summary>
    public static string? Of(object? value) => value switch
    {
        double number => ToString(number),
        float number => ToString(number),
        null => null,
        _ => Convert.ToString(value, CultureInfo.InvariantCulture),
    };

    public static string ToString(double value) => value == 0 ? "0" : value.ToString("G15", CultureInfo.InvariantCulture);

    public static string ToString(float value) => value == 0 ? "0" : value.ToString("G7", CultureInfo.InvariantCulture);

    /// <summary>
    /// What scripts read when they make a number of a text, which somebody may have typed. Half the world writes the decimal point as a comma,
    /// which the host takes for a separator of thousands: "7,5" would be 75.
    /// </summary>
    public static string? AsNumber(string? text)
    {
        if (text is null) return null;
        text = Digits.ToPlain(text);
        return !text.Contains('.') && text.Count(c => c == ',') == 1 ? text.Replace(',', '.') : text;
    }

    /// <summary>The host's conversion, but for numbers that somebody may have typed.</summary>
    public static object? ConvertTo(Type type, object? value) =>
        Convert.ChangeType(IsNumber(type) && value is string text ? AsNumber(text) : value, type, CultureInfo.InvariantCulture);

    /// <summary>Whether a type is one of numbers, and not of letters.</summary>
    internal static bool IsNumber(Type type) => BuiltInTypes.IsNumeric(type) && type != typeof(char);

    // Scripts call these in the place of string.Format, and their calls know no params.
    public static string Format(string format, object? value) => Format(format, [value]);

    public static string Format(string format, object? first, object? second) => Format(format, [first, second]);

    public static string Format(string format, object? first, object? second, object? third) => Format(format, [first, second, third]);

    public static string Format(string format, object?[] values) => string.Format(Provider, format, values);

    private sealed class Formatter : IFormatProvider, ICustomFormatter
    {
        public object? GetFormat(Type? formatType) =>
            formatType == typeof(ICustomFormatter) ? this : CultureInfo.InvariantCulture.GetFormat(formatType);

        /// <summary>Null leaves a value to its own formatting.</summary>
        public string Format(string? format, object? value, IFormatProvider? provider) =>
            string.IsNullOrEmpty(format) && value is double or float ? Of(value)! : null!;
    }
}
