using System.Text.Json.Nodes;

namespace Quarl.Scripting;

/// <summary>
/// Variables that outlive a function call. The app reads and writes them by name; scripts hold on to the
/// <see cref="Variable"/> objects themselves.
/// </summary>
public abstract class RuntimeContext
{
    /// <summary>The variables that were declared here, in the order of declaration.</summary>
    protected abstract IEnumerable<Variable> OwnVariables { get; }

    public bool VariableExists(string key) => FindVariable(key) is not null;

    public T GetExistingValue<T>(string key)
    {
        var variable = FindVariable(key) ?? throw new ScriptRuntimeException($"Variable {key} was requested but never declared.");
        return typeof(T).AssignableOrConvertibleFromType(variable.ValueType)
            && Variable.TryWiden(variable.Value, typeof(T), out var value)
            ? (T)value!
            : throw new ScriptRuntimeException($"Value {key} retrieved as {typeof(T).Name} when it's {variable.ValueType.Name}");
    }

    public void SetExistingValue(string key, object? value)
    {
        var variable = FindVariable(key) ?? throw new ScriptRuntimeException($"Variable {key} was set but never declared.");
        if (!variable.TrySet(value))
        {
            throw new ScriptRuntimeException(
                $"Value {key} set as {Variable.TypeOf(value).Name} when it's {variable.ValueType.Name}");
        }
    }

    /// <summary>The variables with their values as text, for the logs. Every call makes a new object.</summary>
    public JsonObject Serialize() =>
        new(OwnVariables.Select(variable => KeyValuePair.Create(variable.Key, (JsonNode?)(ValueText.Of(variable.Value) ?? ""))));

    protected abstract Variable? FindVariable(string key);
}
