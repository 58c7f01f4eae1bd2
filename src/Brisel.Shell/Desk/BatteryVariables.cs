using Quarl.Parameters;
using Quarl.Parameters.Exceptions;
using Quarl.Scripting;

namespace Brisel.Shell;

/// <summary>The variables that stages write, for those after them.</summary>
internal static class BatteryVariables
{
    public static IReadOnlyList<KeyInfo> WrittenBy(IEnumerable<BatteryStageInfo> stages)
    {
        List<KeyInfo> found = [];
        Collect(stages, found, []);
        return found;
    }

    private static void Collect(IEnumerable<BatteryStageInfo> stages, List<KeyInfo> found, HashSet<string> seen)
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
            found.AddRange(variables.ProvidedVariables.Where(variable => variable.Key.Length > 0));
            if (stage.SubBattery is { } inner && seen.Add(inner.Name)) Collect(inner.Stages, found, seen);
        }
    }
}
