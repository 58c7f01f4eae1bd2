using System.Runtime.CompilerServices;

namespace Quarl.Scripting;

/// <summary>
/// Counts how deep a tree nests while it is being bound, so that the few deep ones check the stack again when they run:
/// running out of it would end the whole process.
/// </summary>
internal readonly struct Nesting : IDisposable
{
    private const int CheckedEvery = 100;

    [ThreadStatic] private static int depth;

    public bool IsDeep => depth % CheckedEvery == 0;

    public static Nesting Enter()
    {
        EnsureStack();
        depth++;
        return default;
    }

    public void Dispose() => depth--;

    /// <summary>Fails while there is still room for it.</summary>
    public static void EnsureStack()
    {
        if (!RuntimeHelpers.TryEnsureSufficientExecutionStack())
        {
            throw new ScriptRuntimeException("The script nests or calls itself too deeply.");
        }
    }

    /// <summary>Fails while there is still room for it, and names the place that the compiler has reached in the script.</summary>
    public static void EnsureStack(TextPosition position)
    {
        if (!RuntimeHelpers.TryEnsureSufficientExecutionStack()) throw new ScriptParsingException(position, "The script nests too deeply.");
    }
}
