using System.Text.RegularExpressions;

namespace Quarl.Host;

/// <summary>
/// Texts that run from right to left, as in Hebrew and Arabic. They begin with a sign that nobody sees, or a name or a letter of another script would
/// lead to the wrong side.
/// </summary>
public static partial class RightToLeft
{
    private const char Sign = '\u200F';

    public static string Mark(string text) => Sign + Unmark(text);

    /// <summary>Whether the first letter runs so, as all of them do from Hebrew to Arabic.</summary>
    public static bool Begins(string text) => text.FirstOrDefault(char.IsLetter) is >= '\u0590' and <= '\u08FF';

    internal static bool IsMarked(string text) => text.StartsWith(Sign);

    internal static string Unmark(string text) => text.Replace($"{Sign}", "");

    /// <summary>
    /// Cuts a part of a text, which may be all of it, where a line in another language begins or ends. Such lines run from left to right, or
    /// a translation that stands below would have its full stops in front.
    /// </summary>
    internal static IEnumerable<(string Text, bool IsForeign)> Split(string text, int start, int length)
    {
        foreach (Match line in Lines().Matches(text))
        {
            var (from, to) = (Math.Max(start, line.Index), Math.Min(start + length, line.Index + line.Length));
            if (from < to) yield return (text[from..to], line.Groups["foreign"].Success);
        }
    }

    [GeneratedRegex(@"(?<foreign>^(?=.*\p{L})[^\u0590-\u08FF\n]+$)|.+|\n", RegexOptions.Multiline)]
    private static partial Regex Lines();
}
