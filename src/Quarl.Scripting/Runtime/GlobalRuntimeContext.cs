namespace Quarl.Scripting;

/// <summary>
/// The variables that all scripts of one battery run share with each other and with the app. One thread at a time may use
/// it, and the scripts that run against it: nothing here is locked.
/// </summary>
public sealed class GlobalRuntimeContext : RuntimeContext
{
    private readonly OrderedDictionary<string, Variable> variables = [];

    /// <summary>What the app has put into variables for which nothing was measured.</summary>
    private readonly Dictionary<string, object?> substitutes = [];

    /// <summary>Those of the script that runs now.</summary>
    private RunLimits? limits;

    /// <summary>
    /// How long the app lets a script run before it gives it up. Scripts run between trials, on the main thread, where an
    /// endless loop would freeze the study.
    /// </summary>
    public TimeSpan TimeBudget { get; set; } = TimeSpan.FromSeconds(10);

    /// <summary>How many bytes of memory a script may take while it runs.</summary>
    public long MemoryBudget { get; set; } = 1 << 28;

    /// <summary>How many bytes a script may write to the disk while it runs.</summary>
    public long WritingBudget { get; set; } = 1 << 28;

    /// <summary>The variables whose value only stands where nothing was measured. A script may have given them another one since.</summary>
    public IEnumerable<string> Unmeasured =>
        from substitute in substitutes where Equals(GetRawValue(substitute.Key), substitute.Value) select substitute.Key;

    protected override IEnumerable<Variable> OwnVariables => variables.Values;

    /// <summary>Sets a variable, which keeps the type that it has, or declares it with the given one.</summary>
    /// <param name="isMeasured">False if the value only stands where there is none.</param>
    public void AddOrSetValue(string key, Type type, object? value, bool isMeasured = true)
    {
        var variable = FindVariable(key);
        var declared = variable?.ValueType ?? type;
        if (!declared.AssignableOrConvertibleFromType(type) || !Variable.TryWiden(value, declared, out var fitting))
        {
            throw new ScriptRuntimeException($"Value {key} set as {type.Name} when it was {declared.Name}");
        }
        (variable ?? Add(new KeyInfo(type, key), fitting)).Value = fitting;
        if (isMeasured) substitutes.Remove(key);
        else substitutes[key] = fitting;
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
    /// Runs a script within its budgets, or within the longer time that its caller grants. What a script makes the app run in
    /// turn shares them with the outer run.
    /// </summary>
    internal T Run<T>(Func<T> script, TimeSpan granted = default)
    {
        if (limits is not null) return script();
        using var own = limits = new(this, granted > TimeBudget ? granted : TimeBudget);
        try
        {
            return script();
        }
        finally
        {
            limits = null;
        }
    }

    /// <summary>Called by every function and by every pass of a loop.</summary>
    internal void EnsureWithinLimits() => limits?.Check();

    protected override Variable? FindVariable(string key) => variables.GetValueOrDefault(key);
}
