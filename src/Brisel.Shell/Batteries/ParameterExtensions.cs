/*
 * Gathers the variables that settings write and read into a container that a caller can carry from
 * stage to stage, where names without a provider stay listed and each name keeps one type.
 */
using Quarl.Parameters;
using Quarl.Parameters.Exceptions;
using Quarl.Scripting;

namespace Brisel.Shell;

public static class ParameterExtensions
{
    /// <summary>Enters the script variables of a settings group into the check of a battery: first what it writes, then what it reads.</summary>
    public static void ExtractVariables(this IPropertyGroup group, InputRectificationContainer rectifier)
    {
        foreach (var written in group.GetOutputKeyInfos())
        {
            // A battery's check enters stages from last to first: if the second reads "Score" and
            // the first writes it, the name is listed, then removed here.
            rectifier.UnsatisfiedVariables.Remove(written.Key);
            Register(group, written, rectifier);
        }
        foreach (var scripted in group.GetAll<IBescriptedPropertyGroup>().OrderByDescending(scripted => scripted.InitPriority))
            scripted.UpdateStateVarRectifier(rectifier);
        // Reads come after writes, so a variable that the group both reads and writes stays
        // listed: an earlier stage must provide it.
        foreach (var read in group.GetKeyInfos())
        {
            if (!rectifier.UnsatisfiedVariables.Contains(read.Key)) rectifier.UnsatisfiedVariables.Add(read.Key);
            Register(group, read, rectifier);
        }
    }

    private static void Register(IPropertyGroup group, KeyInfo variable, InputRectificationContainer rectifier)
    {
        var path = group.GetSelectionTitle();
        if (string.IsNullOrWhiteSpace(variable.Key)) throw new KeyEmptyException(path, $"Key of type {variable.ValueType.Name} was left empty.");
        // Whoever enters a name first sets its type, and any other type throws below.
        if (rectifier.TypeMapping.TryAdd(variable.Key, variable)) return;
        var known = rectifier.TypeMapping[variable.Key].ValueType;
        if (known == variable.ValueType) return;
        throw new KeyMismatchException(
            variable.Key, path, variable.ValueType, known,
            $"Key {variable.Key} of type {variable.ValueType.Name} mismatched existing key of type {known.Name}");
    }
}
