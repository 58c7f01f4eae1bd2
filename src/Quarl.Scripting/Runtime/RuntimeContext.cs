using System.Collections;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Quarl.Scripting;

/// <summary>
/// Variables that outlive a function call. The app reads and writes them by name; scripts hold on to the
/// <see cref="Variable"/> objects themselves.
/// </summary>
public abstract class RuntimeContext
{
    private static readonly JsonSerializerOptions Readable = new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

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

    /// <summary>
    /// The variables with their values as text, for the logs. The text of a collection is JSON, as its values may hold commas. Every call
    /// makes a new object.
    /// </summary>
    public JsonObject Serialize() => new(OwnVariables.Select(variable => KeyValuePair.Create(variable.Key, (JsonNode?)(ToJson(variable.Value) switch
    {
        JsonValue text => text.GetValue<string>(),
        var collection => collection.ToJsonString(Readable),
    }))));

    protected abstract Variable? FindVariable(string key);

    private static JsonNode ToJson(object? value) => value switch
    {
        IDictionary pairs => new JsonObject(pairs.Keys.Cast<object>().Select(key =>
            KeyValuePair.Create(ValueText.Of(key) ?? "", (JsonNode?)ToJson(pairs[key])))),
        IEnumerable items and not string => new JsonArray([.. items.Cast<object?>().Select(ToJson)]),
        _ => JsonValue.Create(ValueText.Of(value) ?? ""),
    };
}
