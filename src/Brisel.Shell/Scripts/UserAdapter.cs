using System.Collections;
using System.Text.Json;
using System.Text.Json.Nodes;
using Quarl.Data;
using Quarl.Reports;
using Quarl.Scripting;

namespace Brisel.Shell;

/// <summary>What scripts keep about the current user from one battery to the next, and the report of the running one.</summary>
[ScriptingAccess]
public sealed class UserAdapter
{
    private static readonly Dictionary<string, Type> ItemTypes = new()
    {
        ["double"] = typeof(double),
        ["int"] = typeof(int),
        ["bool"] = typeof(bool),
        ["string"] = typeof(string),
    };

    /// <summary>
    /// What the program keeps about a participant under names that scripts like as well, as for a group. What scripts keep there lies
    /// beside it. A participant's "ElementNumber" isn't among them: studies set it to hold people to one session a day.
    /// </summary>
    private static readonly string[] OwnKeys = [ProtocolManager.ProtocolKey, RunCounter.BatteryNumberKey, RunCounter.RunNumberKey];

    /// <summary>The report of the running battery, by the name that stored scripts ask for.</summary>
#pragma warning disable IDE1006 // Stored scripts know this name.
    public static ReportElement? currentReport => BatteryManager.CurrentReport;
#pragma warning restore IDE1006

    public static string GetUserName() => PlayerData.UserName;

    public static bool HasData(string key) => PlayerData.HasKey(ToRead(key));

    public static void ClearData(string key) => PlayerData.RemoveKey(ToWrite(key));

    public static bool GetBool(string key) => GetBool(key, false);

    public static bool GetBool(string key, bool defaultValue) => PlayerData.GetBool(ToRead(key), defaultValue);

    public static int GetInt(string key) => GetInt(key, 0);

    public static int GetInt(string key, int defaultValue) => PlayerData.GetInt(ToRead(key), defaultValue);

    public static string GetString(string key) => GetString(key, "");

    public static string GetString(string key, string defaultValue) => PlayerData.GetString(ToRead(key), defaultValue);

    public static double GetDouble(string key) => GetDouble(key, 0);

    public static double GetDouble(string key, double defaultValue) => PlayerData.GetDouble(ToRead(key), defaultValue);

    public static List<T>? GetList<T>(string key) => GetList<T>(key, null);

    /// <summary>A new list with what <see cref="SetList"/> stored, which must have held the same type.</summary>
    public static List<T>? GetList<T>(string key, List<T>? defaultValue)
    {
        if (PlayerData.GetJsonValue(ToRead(key), null) is not JsonObject stored) return defaultValue;
        if (!stored.ContainsKey("ItemType") || stored["Items"] is not JsonArray items)
        {
            throw new ScriptRuntimeException($"List Serialization missing elements: {stored.ToJsonString()}");
        }
        var typeName = stored["ItemType"].ToText() ?? "";
        if (!ItemTypes.TryGetValue(typeName, out var type))
        {
            throw new ScriptRuntimeException($"Container item type not recognized by deserialization: {typeName}");
        }
        if (typeof(T) != type)
        {
            throw new ScriptRuntimeException($"List Serialization type mismatch. Requested {typeof(T).Name} but received {type.Name}");
        }
        return [.. items.Select(item => (T)Read(item, type))];
    }

    public static void SetBool(string key, bool value) => PlayerData.SetBool(ToWrite(key), value);

    public static void SetInt(string key, int value) => PlayerData.SetInt(ToWrite(key), value);

    public static void SetString(string key, string value) => PlayerData.SetString(ToWrite(key), value);

    public static void SetDouble(string key, double value) => PlayerData.SetDouble(ToWrite(key), value);

    /// <summary>Stores the numbers, truth values or texts of a list.</summary>
    public static void SetList(string key, IList list)
    {
        var items = new JsonArray([.. list.Cast<object?>().Select(Write)]);
        var type = list.GetType();
        if (!type.IsGenericType) throw new ScriptRuntimeException($"Container was not generic type: {type.Name}");
        var itemType = type.GetGenericArguments()[0];
        var typeName = ItemTypes.FirstOrDefault(known => known.Value == itemType).Key
            ?? throw new ScriptRuntimeException($"Container item type not supported by serialization: {itemType.Name}");
        PlayerData.SetJsonValue(ToWrite(key), new JsonObject { ["ItemType"] = typeName, ["Items"] = items });
    }

    public static void Save() => PlayerData.Save();

    /// <summary>Sets an entry in the report of the running battery.</summary>
    public static void AddToReport(string key, string value) => BatteryManager.CurrentReport?.AddData(key, value);

    /// <summary>
    /// Settings that go with a user are kept among the same values. Those that take an administrator, as to lift the limit of what is
    /// played into somebody's ears, aren't up to a battery.
    /// </summary>
    private static string ToWrite(string key) =>
        SettingsStore.Settings.Any(setting => setting.Name == key && setting.Protection == SettingProtection.Administrator)
            ? throw new ScriptRuntimeException($"Scripts can't change the setting {key}.")
            : OwnKeys.Contains(key) ? $"{key} of scripts" : key;

    /// <summary>Scripts that have kept nothing under such a name read what the program has there.</summary>
    private static string ToRead(string key) => OwnKeys.Contains(key) && PlayerData.HasKey(ToWrite(key)) ? ToWrite(key) : key;

    private static JsonNode Write(object? item) => item switch
    {
        // JSON has no number for what is none. As a text it keeps its place in the list.
        double number => double.IsFinite(number) ? JsonValue.Create(number) : JsonValue.Create($"{number}"),
        int number => JsonValue.Create(number),
        bool truth => JsonValue.Create(truth),
        string text => JsonValue.Create(text),
        _ => throw new ScriptRuntimeException($"Unable to serialize item of type: {item?.GetType().Name ?? "null"}"),
    };

    private static object Read(JsonNode? item, Type type) =>
        type == typeof(double) ? item.ToNumber()
        : type == typeof(int) ? item.ToInteger()
        : type == typeof(bool) ? item?.GetValueKind() == JsonValueKind.True
        : item.ToText() ?? "";
}
