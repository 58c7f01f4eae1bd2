using Quarl.Host;

namespace Quarl.Parameters;

/// <summary>Where the failures of settings' scripts are told. The program hands in its dialog.</summary>
public static class ScriptFailures
{
    private static readonly PerHost<Action<string, string>> Dialog = new(() => static (_, _) => { });

    /// <summary>Shows a header and a message.</summary>
    public static Action<string, string> Show
    {
        get => Dialog.Value;
        set => Dialog.Value = value;
    }
}
