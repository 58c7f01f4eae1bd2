using Quarl.Parameters.Exceptions;
using Quarl.Scripting;

namespace Quarl.Parameters;

/// <summary>
/// The check of a battery's variables. It runs backwards: whoever uses variables first takes off the list what it provides,
/// then puts on what it reads, so at the end the list holds what nothing provides in time.
/// </summary>
public sealed class InputRectificationContainer
{
    private readonly List<Script> scripts = [];

    public List<string> UnsatisfiedVariables { get; } = [];

    /// <summary>The variables that are written anywhere.</summary>
    public List<KeyInfo> ProvidedVariables { get; } = [];

    /// <summary>Those of them that get a result, and not only what a script gives them.</summary>
    public HashSet<string> Results { get; } = [];

    /// <summary>
    /// Those that scripts name. A script fails without a variable that it reads. One that it provides keeps the value that it has.
    /// </summary>
    public HashSet<string> ScriptVariables { get; } = [];

    /// <summary>Those of them whose values scripts take. Others are only made there, or set anew.</summary>
    public HashSet<string> ReadInScripts { get; } = [];

    /// <summary>All texts that scripts may give to each of their variables; null where nobody can know.</summary>
    public Dictionary<string, IEnumerable<string>?> GivenInScripts { get; } = [];

    /// <summary>The texts with which scripts compare variables. Where one comparison has several, it is enough if one of them fits.</summary>
    public List<(string Variable, IEnumerable<string> Texts)> ComparedInScripts { get; } = [];

    /// <summary>What each variable was first used as.</summary>
    public Dictionary<string, KeyInfo> TypeMapping { get; } = [];

    /// <summary>Enters the variables of a script: those it declares are provided, those it declares as extern are read.</summary>
    public void Register(Script script)
    {
        scripts.Add(script);
        ScriptVariables.UnionWith(script.GetDeclarations().Concat(script.GetDependencies()).Select(variable => variable.Key));
        ReadInScripts.UnionWith(script.FindReadGlobals());
        var found = script.FindTexts();
        foreach (var (variable, texts) in found.Given)
        {
            GivenInScripts[variable] = texts is null ? null : GivenInScripts.GetValueOrDefault(variable, [])?.Union(texts);
        }
        ComparedInScripts.AddRange(found.Compared.Select(comparison => (comparison.Variable, comparison.Texts.AsEnumerable())));
        foreach (var made in script.GetDeclarations())
        {
            AddProvided(made);
            RegisterType(made, "Variable", "Script");
        }
        foreach (var read in script.GetDependencies()) Require(read, "Variable", "Script");
    }

    /// <summary>What comes out otherwise than it reads in the first of the scripts that have something like that.</summary>
    public Misreading? FindMisreading() => scripts.Select(script => script.FindMisreading()).FirstOrDefault(found => found is not null);

    /// <summary>Enters a variable that is written, whatever its type.</summary>
    public void Provide(KeyInfo variable)
    {
        Results.Add(variable.Key);
        AddProvided(variable);
    }

    /// <param name="word">What the message calls a variable that is used with two types.</param>
    /// <param name="path">Where the user finds what names the variable.</param>
    internal void Provide(KeyInfo variable, string word, string path)
    {
        Provide(variable);
        RegisterType(variable, word, path);
    }

    internal void Require(KeyInfo variable, string word, string path)
    {
        if (!UnsatisfiedVariables.Contains(variable.Key)) UnsatisfiedVariables.Add(variable.Key);
        RegisterType(variable, word, path);
    }

    private void AddProvided(KeyInfo variable)
    {
        UnsatisfiedVariables.Remove(variable.Key);
        ProvidedVariables.Add(variable);
    }

    private void RegisterType(KeyInfo variable, string word, string path)
    {
        if (TypeMapping.TryAdd(variable.Key, variable) || TypeMapping[variable.Key].ValueType == variable.ValueType) return;
        var known = TypeMapping[variable.Key].ValueType;
        throw new KeyMismatchException(
            variable.Key, path,
            $"{word} {variable.Key} of type {variable.ValueType.Name} mismatched existing {word.ToLowerInvariant()} of type {known.Name}");
    }
}
