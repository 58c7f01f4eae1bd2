namespace Quarl.Scripting;

/// <summary>A fault that only showed while a script ran.</summary>
public sealed class ScriptRuntimeException(string message, Exception? cause = null) : Exception(message, cause);

/// <summary>Where in a script something went wrong, whatever kind of exception came of it.</summary>
public static class FailurePlace
{
    private const string Key = "ScriptPosition";

    /// <summary>The place of the innermost statement that failed; null when no script did.</summary>
    public static TextPosition? GetScriptPosition(this Exception failure) => failure.Data[Key] as TextPosition?;

    /// <summary>Made for exception filters: it catches nothing.</summary>
    internal static bool NotePlace(this Exception failure, TextPosition place)
    {
        if (!failure.Data.Contains(Key)) failure.Data[Key] = place;
        return false;
    }
}
