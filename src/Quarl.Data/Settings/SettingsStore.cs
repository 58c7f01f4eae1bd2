using System.Collections.Immutable;
using Quarl.Host;

namespace Quarl.Data;

/// <summary>All settings, in the order in which the settings window lists them, and their values.</summary>
public static class SettingsStore
{
    private static readonly PerHost<ImmutableList<Setting>> Declared = new(() => [.. StandardSettings.All, .. ServerSettings.All]);

    public static IReadOnlyList<Setting> Settings => Declared.Value;

    /// <summary>Finds out at the start whether what the settings are kept in was damaged.</summary>
    public static void Initialize() => Secrets.Initialize();

    /// <summary>Adds settings to the list. Declaring the same one again changes nothing.</summary>
    public static void Declare(params IEnumerable<Setting> declared)
    {
        foreach (var setting in declared)
        {
            if (Declared.Value.Find(other => other.Name == setting.Name) is not { } same) Declared.Value = Declared.Value.Add(setting);
            else if (!ReferenceEquals(same, setting)) throw new ArgumentException($"There are two settings named {setting.Name}.");
        }
    }

    public static void SetSetting(string key, bool value) => Change(key, SettingType.Boolean, (profile, _) => profile.SetBool(key, value));

    public static void SetSetting(string key, int value) => Change(
        key, SettingType.Integer, (profile, setting) => profile.SetInt(key, Math.Clamp(value, setting.Minimum, setting.Maximum)));

    /// <summary>Addresses and keys are mostly copied from messages, which brings blanks along.</summary>
    public static void SetSetting(string key, string value) => Change(key, SettingType.Text, (profile, setting) =>
    {
        value = value.Trim();
        if (setting.IsSecret) Secrets.Set(key, value);
        else profile.SetString(key, value);
    });

    private static void Change(string key, SettingType type, Action<ProfileData, Setting> change)
    {
        if (Find(key, type) is not { } setting) return;
        if (setting.Protection == SettingProtection.Administrator) Administrator.DemandAccess();

        change(setting.Profile, setting);
        setting.Profile.Serialize();
    }

    private static Setting? Find(string key, SettingType type)
    {
        var setting = Declared.Value.Find(setting => setting.Name == key);
        if (setting is null) Log.Error($"Requested a setting that doesn't exist: {key}");
        else if (setting.Type != type) Log.Error($"Used the wrong SettingType for setting.\tExpected: {setting.Type}\tReceived: {type}");
        return setting?.Type == type ? setting : null;
    }
}
