// Scripts run in real time, whatever the clock of the scenes says.
#pragma warning disable RS0030

namespace Quarl.Scripting;

/// <summary>
/// The variables that all scripts of one battery run share with each other and with the app. One thread at a time may use
/// it, and the scripts that run against it: nothing here is locked.
/// </summary>
public sealed class GlobalRuntimeContext : RuntimeContext
{
    /// <summary>To read the clock takes longer than many a pass of a loop.</summary>
    private const int ChecksPerClock = 100;

    private readonly OrderedDictionary<string, Variable> variables = [];
    private int openRuns;
    private long deadline;
    private int checksUntilClock;

    /// <summary>
    /// How long the app lets a script run before it gives it up. Scripts run between trials, on the main thread, where an
    /// endless loop would freeze the study.
    /// </summary>
    public TimeSpan TimeBudget { get; set; } = TimeSpan.FromSeconds(10);

    protected override IEnumerable<Variable> OwnVariables => variables.Values;

    /// <summary>Sets a variable, which keeps the type that it has, or declares it with the given one.</summary>
    public void AddOrSetValue(string key, Type type, object? value)
    {
        var variable = FindVariable(key);
        var declared = variable?.ValueType ?? type;
        if (!declared.AssignableOrConvertibleFromType(type) || !Variable.TryWiden(value, declared, out var fitting))
        {
            throw new ScriptRuntimeException($"Value {key} set as {type.Name} when it was {declared.Name}");
        }
        (variable ?? Add(new KeyInfo(type, key), fitting)).Value = fitting;
    }

    public object? GetRawValue(string key) =>
        (FindVariable(key) ?? throw new KeyNotFoundException($"ScriptContext dictionary did not contain key: {key}")).Value;

    public Type GetValueType(string identifier) =>
        (FindVariable(identifier)
         ?? throw new KeyNotFoundException($"Tried to get global Type of a non-existing global: {identifier}")).ValueType;

    internal Variable Add(KeyInfo keyInfo, object? value)
    {
        Variable variable = Variable.Create(keyInfo.Key, keyInfo.ValueType, value);
        variables.Add(keyInfo.Key, variable);
        return variable;
    }

    /// <summary>The variable that a script shares, or null if there is none yet. Scripts must agree on its type.</summary>
    internal Variable? Bind(KeyInfo keyInfo)
    {
        var variable = FindVariable(keyInfo.Key);
        if (variable is not null && variable.ValueType != keyInfo.ValueType)
        {
            throw new ScriptRuntimeException(
                $"Tried to access an existing global ({keyInfo.Key}) with the wrong type.  "
                + $"DeclaredType: {keyInfo.ValueType.Name}  ActualType: {variable.ValueType.Name}.");
        }
        return variable;
    }

    /// <summary>
    /// Runs a script within the time budget, or within the longer time that its caller grants. What a script makes the app
    /// run in turn shares the time of the outer run.
    /// </summary>
    internal T Run<T>(Func<T> script, TimeSpan granted = default)
    {
        if (openRuns++ == 0) deadline = Environment.TickCount64 + (long)Math.Max(TimeBudget.TotalMilliseconds, granted.TotalMilliseconds);
        try
        {
            return script();
        }
        finally
        {
            openRuns--;
        }
    }

    /// <summary>Called by every function and by every pass of a loop.</summary>
    internal void EnsureTimeLeft()
    {
        if (--checksUntilClock >= 0) return;
        checksUntilClock = ChecksPerClock;
        if (Environment.TickCount64 > deadline)
        {
            throw new ScriptRuntimeException("The script ran out of time. Does it contain an endless loop?");
        }
    }

    protected override Variable? FindVariable(string key) => variables.GetValueOrDefault(key);
}
