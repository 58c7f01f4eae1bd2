using System.Reflection;
using System.Text.Json.Serialization;
using Quarl.Host;
using Quarl.IO;

namespace Quarl.Data;

/// <summary>
/// The texts under which settings store the members of an enumeration: those that
/// <see cref="JsonStringEnumMemberNameAttribute"/> gives them, else their names.
/// </summary>
public static class SerializationManager
{
    public static string ToSerializationString<T>(this T value) where T : struct, Enum
    {
        foreach (var (text, member) in Texts<T>.Members)
            if (EqualityComparer<T>.Default.Equals(member, value)) return text;
        Log.Error($"Unknown {typeof(T).Name}: {value}");
        return "";
    }

    /// <summary>The member with exactly this text.</summary>
    /// <exception cref="ParsingException">There is none. The exception lists what there is.</exception>
    public static T Parse<T>(string text) where T : struct, Enum =>
        Texts<T>.Members.TryGetValue(text, out var member) ? member : throw new ParsingException(
            $"Failed to parse {typeof(T).Name} string: \"{text}\"",
            "Valid Values: " + string.Concat(Texts<T>.Members.Keys.Select(valid => $"\n\t{valid}")));

    private static class Texts<T> where T : struct, Enum
    {
        public static readonly OrderedDictionary<string, T> Members = new(EnumUtility.ToEnumerable<T>(ignoreMax: true)
            .Select(member => KeyValuePair.Create(TextOf(member.ToString()), member)));

        private static string TextOf(string member) =>
            typeof(T).GetField(member)!.GetCustomAttribute<JsonStringEnumMemberNameAttribute>()?.Name ?? member;
    }
}
