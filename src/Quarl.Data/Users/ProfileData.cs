using System.Text.Json;
using System.Text.Json.Nodes;
using Quarl.Host;
using Quarl.IO;

namespace Quarl.Data;

/// <summary>
/// What the app remembers under one name, in a file of its own: a participant's progress, or the device's settings.
/// Changes stay in memory until <see cref="Serialize"/>.
/// </summary>
public abstract class ProfileData(string userName, string loggingName)
{
    internal const string Folder = "SaveData";

    private readonly KeptFile file = new(
        IO.FilePath.ForName(DataManagement.PathForDataDirectory(Folder, create: true), userName, FileExtensions.JSON));
    private JsonObject userData = [];
    private JsonObject? savedData;
    private bool isCopy;

    public string UserName { get; } = userName;

    /// <summary>The name under which this user's logs, folders and uploads are filed.</summary>
    public string LoggingName { get; private set; } = loggingName;

    /// <summary>What whoever looks after the device reads when nothing of a damaged profile can be saved.</summary>
    internal string Loss { get; init; } = $"What was kept for {userName} is lost.";

    internal string FilePath => file.FullName;

    /// <inheritdoc cref="KeptFile.IsUnread"/>
    internal bool IsUnread => file.IsUnread;

    /// <summary>Whether there is a file, or was one until just now, of which no version can be read.</summary>
    internal bool IsLost { get; private set; }

    /// <summary>Whether the disk hasn't taken what should be saved by now.</summary>
    internal bool IsHeldUp { get; private set; }

    public bool HasKey(string key) => userData.ContainsKey(key);

    public void RemoveKey(string key) => userData.Remove(key);

    /// <summary>The stored truth value; a whole number counts as true unless it is 0.</summary>
    public bool GetBool(string key, bool defaultReturn) => userData[key]?.GetValueKind() switch
    {
        JsonValueKind.True => true,
        JsonValueKind.False => false,
        _ => Number(key) is { } number && double.IsInteger(number) ? number != 0 : defaultReturn,
    };

    public int GetInt(string key, int defaultReturn) =>
        Number(key) is { } number && number == (int)number ? (int)number : defaultReturn;

    public double GetDouble(string key, double defaultReturn) => Number(key) ?? defaultReturn;

    public string GetString(string key, string defaultReturn) =>
        userData[key]?.GetValueKind() == JsonValueKind.String ? userData[key].ToText()! : defaultReturn;

    public JsonNode? GetJsonValue(string key, JsonNode? defaultReturn) =>
        userData.TryGetPropertyValue(key, out var value) ? value : defaultReturn;

    public void SetBool(string key, bool value) => Set(key, value, "Bool");

    public void SetInt(string key, int value) => Set(key, value, "Int");

    /// <summary>What is no number, as the threshold of a test without sound, leaves the stored value as it was.</summary>
    public void SetDouble(string key, double value)
    {
        if (double.IsFinite(value)) Set(key, value, "Number");
    }

    public void SetString(string key, string value) => Set(key, value, "String");

    public void SetJsonValue(string key, JsonNode? value) => userData[key] = value?.Parent is null ? value : value.DeepClone();

    /// <summary>Writes the profile to its file, unless that holds the same already: tasks save after every stage.</summary>
    public void Serialize()
    {
        if (isCopy) return;
        if (string.IsNullOrWhiteSpace(UserName))
        {
            Log.Error("Tried to serialize out a profile with a blank username.");
            return;
        }

        if (IsUnread) ReadAgain();
        IsHeldUp = false;
        if (JsonNode.DeepEquals(userData, savedData) && file.Exists) return;

        var written = file.Write(() => new()
        {
            ["UserName"] = UserName, ["LoggingName"] = LoggingName, ["UserData"] = userData.DeepClone(),
        });
        IsHeldUp = !written;
        if (written) savedData = userData.DeepClone().AsObject();
    }

    /// <summary>Reads the profile from its file. False when there is none, or none that can be read.</summary>
    public bool Deserialize()
    {
        var existed = file.Exists;
        var read = file.Read(json =>
        {
            userData = json["UserData"]?.DeepClone() as JsonObject
                ?? throw new ParsingException("The profile holds no user data.", "Give it an object under \"UserData\".");
            savedData = userData.DeepClone().AsObject();
            LoggingName = json["LoggingName"].ToText() ?? LoggingName;
        }, Loss);
        IsLost = existed && !read;
        return read;
    }

    /// <summary>
    /// When the disk failed us on reading, the file may hold a participant's whole progress, or the study's server, and we
    /// only what is new since. Mostly another program had the file open for a moment.
    /// </summary>
    private void ReadAgain()
    {
        var changes = userData;
        if (!Deserialize()) return;
        foreach (var (key, value) in changes) userData[key] = value?.DeepClone();
    }

    /// <summary>Makes this profile a copy, which is never saved.</summary>
    private protected void TakeFrom(ProfileData other) => (userData, isCopy) = (other.userData.DeepClone().AsObject(), true);

    private double? Number(string key) => userData[key]?.GetValueKind() == JsonValueKind.Number ? userData[key].ToNumber() : null;

    private void Set(string key, JsonNode value, string type)
    {
        if (userData[key] is { } old && KindOf(old) != KindOf(value))
        {
            var message = $"PlayerData \"{key}\" Datatype changed from {KindOf(old)} to {type}";
            if (type == "Bool" && Number(key) is { } number && double.IsInteger(number)) Log.Warning(message);
            else Log.Error(message);
        }

        userData[key] = value;
    }

    private static string KindOf(JsonNode value) => value.GetValueKind() switch
    {
        JsonValueKind.True or JsonValueKind.False => "Boolean",
        var kind => kind.ToString(),
    };
}

/// <summary>A participant's profile.</summary>
public sealed class UserData(string userName, string loggingName) : ProfileData(userName, loggingName)
{
    /// <summary>What this profile keeps where only the owner of the device's account can read it; empty if nothing.</summary>
    public string GetSecret(string key) => Secrets.Get(SecretKey(key, UserName));

    public void SetSecret(string key, string value) => Secrets.Set(SecretKey(key, UserName), value);

    /// <summary>A copy of the profile under other names, to be changed and thrown away.</summary>
    internal UserData Copy(string userName, string loggingName)
    {
        var copy = new UserData(userName, loggingName);
        copy.TakeFrom(this);
        return copy;
    }

    internal static string SecretKey(string key, string userName) => $"{key} {userName}";
}

/// <summary>What holds for the device, whoever uses it.</summary>
public sealed class GlobalData : ProfileData
{
    internal const string Name = "Global";
    private const string IsLockedKey = "IsLocked";

    public GlobalData() : base(Name, Name) =>
        Loss = "The settings of this device begin anew: no logs are uploaded, and new ones name no study.";

    /// <summary>
    /// A locked device is in a participant's hands: nothing on it leads out of a task. Until somebody has decided, it is locked.
    /// </summary>
    public bool IsLocked
    {
        get => GetBool(IsLockedKey, true);
        set => SetBool(IsLockedKey, value);
    }
}
