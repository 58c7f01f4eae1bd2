namespace Quarl.Data;

public enum SettingType
{
    Boolean,
    Integer,
    Text,
}

/// <summary>Whether a setting holds for the device or goes with the user.</summary>
public enum SettingScope
{
    Device,
    User,
}

public enum SettingProtection
{
    None,

    /// <summary>Only with the administrator's access.</summary>
    Administrator,
}

/// <summary>
/// One line of the settings window, declared once by whoever reads it. Its value is kept under its name in the profile of
/// its scope.
/// </summary>
public sealed record Setting(string Name, string Title, SettingType Type, object Default)
{
    public SettingScope Scope { get; init; } = SettingScope.Device;

    public SettingProtection Protection { get; init; } = SettingProtection.None;

    public int Minimum { get; init; } = int.MinValue;

    public int Maximum { get; init; } = int.MaxValue;

    /// <summary>The heading below which it stands in the settings window.</summary>
    public string Section { get; init; } = "Tasks";

    /// <summary>One line below the title that tells what the setting does.</summary>
    public string Explanation { get; init; } = "";

    /// <summary>What is asked before a flag that keeps people from harm is changed from its preset, and what that means.</summary>
    public (string Question, string Meaning)? Warning { get; init; }

    /// <summary>Whether the settings window shows it. A setting whose part is still to come keeps its value and waits.</summary>
    public bool IsListed { get; init; } = true;

    /// <summary>What a number counts, as "ms".</summary>
    public string Unit { get; init; } = "";

    /// <summary>Where a number stands for one of several choices: their names, from 0 on.</summary>
    public IReadOnlyList<string> Choices { get; init; } = [];

    /// <summary>A key or password: never shown again once it was typed, and kept apart from what can be browsed.</summary>
    public bool IsSecret { get; init; }

    /// <summary>The value of a flag; its default where nothing that could be one is stored.</summary>
    public bool IsOn => Profile.GetBool(Name, (bool)Default);

    /// <summary>Says what is wrong with a text that somebody has typed; nothing when it can be kept.</summary>
    public Func<string, string> Check { get; init; } = _ => "";

    /// <summary>Where the value is kept.</summary>
    internal ProfileData Profile => Scope == SettingScope.Device ? PlayerData.GlobalData : PlayerData.User;

    /// <summary>The value of a number or a choice.</summary>
    public int ReadNumber() => Profile.GetInt(Name, (int)Default);

    public string ReadText() => IsSecret ? Secrets.Get(Name) : Profile.GetString(Name, (string)Default);

    /// <summary>The same setting, for the administrator alone.</summary>
    public Setting Protected => this with { Protection = SettingProtection.Administrator };

    /// <summary>The same setting, for a part that this version doesn't have.</summary>
    public Setting Unlisted => this with { IsListed = false };

    /// <summary>The same setting with its explanation.</summary>
    public Setting Explained(string explanation) => this with { Explanation = explanation };

    /// <summary>Puts settings below one heading.</summary>
    public static IEnumerable<Setting> In(string section, params IEnumerable<Setting> settings) =>
        settings.Select(setting => setting with { Section = section });

    public static Setting Flag(string name, string title, bool preset = false) => new(name, title, SettingType.Boolean, preset);

    public static Setting Number(string name, string title, int preset) => new(name, title, SettingType.Integer, preset);

    public static Setting Choice(string name, string title, params string[] choices) =>
        Number(name, title, 0) with { Choices = choices, Minimum = 0, Maximum = choices.Length - 1 };

    public static Setting Text(string name, string title, string preset = "") => new(name, title, SettingType.Text, preset);

    /// <summary>Where a server is found.</summary>
    public static Setting Address(string name, string title) => Text(name, title).Protected with { Check = ServerAddress.Check };

    public static Setting Secret(string name, string title) => Text(name, title).Protected with { IsSecret = true };
}
