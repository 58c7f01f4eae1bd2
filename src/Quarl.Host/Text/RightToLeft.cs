namespace Quarl.Host;

/// <summary>
/// Texts that run from right to left, as in Hebrew. They begin with a sign that nobody sees, or a name or a letter of another script would
/// lead to the wrong side.
/// </summary>
public static class RightToLeft
{
    private const char Sign = '\u200F';

    public static string Mark(string text) => Sign + Unmark(text);

    internal static bool IsMarked(string text) => text.StartsWith(Sign);

    internal static string Unmark(string text) => text.Replace($"{Sign}", "");
}
