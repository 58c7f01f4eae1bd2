namespace Quarl.Host;

/// <summary>
/// Texts that run from right to left, as in Hebrew. They begin with a sign that nobody sees, or a name or a letter of another script would
/// lead to the wrong side.
/// </summary>
public static class RightToLeft
{
    private const char Sign = '\u200F';

    public static string Mark(string text) => Sign + Unmark(text);

    /// <summary>Whether the first letter is a Hebrew one.</summary>
    public static bool Begins(string text) => text.FirstOrDefault(char.IsLetter) is >= '\u0590' and <= '\u05FF';

    internal static bool IsMarked(string text) => text.StartsWith(Sign);

    internal static string Unmark(string text) => text.Replace($"{Sign}", "");
}
