using Quarl.Parameters.Exceptions;
using Quarl.Scripting;

namespace Quarl.Parameters;

/// <summary>
/// The check of a battery's variables. It runs backwards: whoever uses variables first takes off the list what it provides,
/// then puts on what it reads, so at the end the list holds what nothing provides in time.
/// </summary>
public sealed class InputRectificationContainer
{
    public List<string> UnsatisfiedVariables { get; } = [];

    /// <summary>What each variable was first used as.</summary>
    public Dictionary<string, KeyInfo> TypeMapping { get; } = [];

    /// <summary>Enters the variables of a script: those it declares are provided, those it declares as extern are read.</summary>
    public void Register(Script script)
    {
        foreach (KeyInfo provided in script.GetDeclarations())
        {
            UnsatisfiedVariables.Remove(provided.Key);
            RegisterType(provided);
        }

        foreach (KeyInfo read in script.GetDependencies())
        {
            if (!UnsatisfiedVariables.Contains(read.Key))
                UnsatisfiedVariables.Add(read.Key);
            RegisterType(read);
        }
    }

    private void RegisterType(KeyInfo variable)
    {
        if (TypeMapping.TryAdd(variable.Key, variable) || TypeMapping[variable.Key].ValueType == variable.ValueType)
            return;
        Type known = TypeMapping[variable.Key].ValueType;
        throw new KeyMismatchException(
            variable.Key, "Script", variable.ValueType, known,
            $"Variable {variable.Key} of type {variable.ValueType.Name} mismatched existing variable of type {known.Name}");
    }
}
