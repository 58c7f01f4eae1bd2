/*
 * Turns the values of settings fields into JSON and back. IsSupported says which property types
 * take part; TryRead doesn't check that itself. Reading goes through the node's text, so 5 and "5"
 * give the same number.
 */
using System.Reflection;
using System.Text.Json;
using System.Text.Json.Nodes;
using Quarl.Host;

namespace Quarl.Parameters;

/// <summary>The values of input fields as JSON.</summary>
internal static class FieldJson
{
    public static bool IsSupported(PropertyInfo property)
    {
        var type = property.PropertyType;
        if (type.IsEnum || type == typeof(string) || type == typeof(bool)
            || type == typeof(int) || type == typeof(long) || type == typeof(float) || type == typeof(double))
        {
            return true;
        }
        Log.Error($"Unsupported datatype ({type.Name}) for variable {property.Name}");
        return false;
    }

    /// <summary>
    /// Enums are stored by name, so renaming a member makes stored values unreadable.
    /// </summary>
    public static JsonNode? Write(object? value) => value switch
    {
        // JSON has no word for these; null reads back as the initial value.
        double and (double.NaN or double.PositiveInfinity or double.NegativeInfinity) => null,
        float and (float.NaN or float.PositiveInfinity or float.NegativeInfinity) => null,
        Enum member => member.ToString(),
        _ => JsonSerializer.SerializeToNode(value),
    };

    /// <summary>Reads a value of a type, also where it is written as a text.</summary>
    public static bool TryRead(JsonNode? node, Type type, out object? value)
    {
        var text = node?.ToString();
        if (type == typeof(string))
        {
            // A missing node succeeds with null here; for the other types it fails.
            value = text;
            return true;
        }

        // A long is parsed as such first, since a double would round 9007199254740993; "1e3" fails
        // there and goes on as a double.
        value = type.IsEnum ? Enum.TryParse(type, text, out var member) ? member : null
            : type == typeof(bool) ? bool.TryParse(text, out var flag) ? flag : null
            : type == typeof(long) && long.TryParse(text, out var whole) ? whole
            : double.TryParse(text, out var number) ? Narrowed(number, type)
            : null;
        return value is not null;
    }

    /// <summary>
    /// Numbers out of range stop at the type's limit: 1e12 becomes int.MaxValue. Without the cast
    /// to object, all branches would widen to double and lose their own type.
    /// </summary>
    private static object Narrowed(double number, Type type) =>
        type == typeof(int) ? int.CreateSaturating(number)
        : type == typeof(long) ? long.CreateSaturating(number)
        : type == typeof(float) ? (object)(float)number
        : number;
}
