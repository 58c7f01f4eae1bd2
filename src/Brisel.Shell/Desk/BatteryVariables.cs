using Quarl.Parameters;
using Quarl.Parameters.Exceptions;
using Quarl.Scripting;

namespace Brisel.Shell;

/// <summary>The variables that stages write and read, in the order in which they are played.</summary>
internal static class BatteryVariables
{
    public static IReadOnlyList<KeyInfo> WrittenBy(IEnumerable<BatteryStageInfo> stages)
    {
        List<KeyInfo> written = [];
        Collect(stages, written, [], []);
        return written;
    }

    /// <summary>The variables that a stage reads although none before it writes them. Participants are asked for their values.</summary>
    public static Dictionary<BatteryStageInfo, IReadOnlyList<string>> FindUnwritten(IEnumerable<BatteryStageInfo> stages)
    {
        Dictionary<BatteryStageInfo, IReadOnlyList<string>> found = [];
        List<KeyInfo> written = [];
        foreach (var stage in stages)
        {
            HashSet<string> unwritten = [];
            Collect([stage], written, unwritten, []);
            if (unwritten.Count > 0) found.Add(stage, [.. unwritten]);
        }
        return found;
    }

    private static void Collect(IEnumerable<BatteryStageInfo> stages, List<KeyInfo> written, HashSet<string> unwritten, HashSet<string> seen)
    {
        foreach (var stage in stages)
        {
            InputRectificationContainer variables = new();
            try
            {
                stage.UpdateStateVarRectifier(variables);
            }
            catch (Exception failure) when (failure is ScriptParsingException or KeyEmptyException or KeyMismatchException)
            {
                // The stage's own row says what is wrong with it.
            }
            unwritten.UnionWith(variables.UnsatisfiedVariables.Where(name => name.Length > 0 && !written.Exists(variable => variable.Key == name)));
            written.AddRange(variables.ProvidedVariables.Where(variable => variable.Key.Length > 0));
            if (stage.SubBattery is { } inner && seen.Add(inner.Name)) Collect(inner.Stages, written, unwritten, seen);
        }
    }
}
