using System.Text.Json;
using System.Text.Json.Nodes;

namespace Quarl.Host;

/// <summary>
/// A small key-value store in the data folder. Each change is on the disk when the call returns.
/// </summary>
public sealed class Preferences
{
    private readonly string path;
    private readonly JsonObject values;
    private readonly Lock gate = new();

    public Preferences(string path)
    {
        this.path = path;
        values = Read(path);
    }

    public bool Has(string key)
    {
        lock (gate) return values.ContainsKey(key);
    }

    /// <summary>The stored value, or the fallback when there is none of this kind.</summary>
    public T Get<T>(string key, T fallback)
    {
        try
        {
            lock (gate) return values[key] is { } stored && stored.Deserialize<T>() is { } value ? value : fallback;
        }
        catch (JsonException)
        {
            return fallback;
        }
    }

    public void Set<T>(string key, T value)
    {
        // Kept as it will be read from the file, where 5 is a whole number as well as a decimal one.
        var stored = JsonNode.Parse(JsonSerializer.Serialize(value));
        Change(() => values[key] = stored);
    }

    public void Remove(string key) => Change(() => values.Remove(key));

    public void Clear() => Change(values.Clear);

    private void Change(Action change)
    {
        lock (gate)
        {
            change();
            DurableFile.Replace(path, file =>
            {
                using var writer = new Utf8JsonWriter(file, new() { Indented = true });
                values.WriteTo(writer);
            });
        }
    }

    private static JsonObject Read(string path)
    {
        if (!File.Exists(path)) return [];
        try
        {
            return StrictJson.Parse(File.ReadAllText(path)) as JsonObject ?? throw new JsonException("The file holds no object.");
        }
        catch (JsonException exception)
        {
            var aside = DurableFile.SetAside(path, "The program's own batteries and assessments are installed anew, also those that were deleted.");
            Log.Error($"The preferences could not be read. They were set aside as {Path.GetFileName(aside)}.", exception);
            return [];
        }
    }
}
