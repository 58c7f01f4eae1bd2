namespace Quarl.Parameters;

/// <summary>Where the failures of settings' scripts are told. The program shows them in its dialog.</summary>
public static class ScriptFailures
{
    /// <summary>Raised with a header and a message, on the thread that ran the script.</summary>
    public static event Action<string, string>? Reported;

    internal static void Report(string header, string message) => Reported?.Invoke(header, message);
}
