using System.Text.Json.Nodes;
using Quarl.Host;
using Quarl.IO;

namespace Brisel.Shell;

/// <summary>What the app remembers about its own content on this device.</summary>
public sealed class SystemSettings
{
    private static readonly PerHost<SystemSettings> Current = new(() => new());

    private readonly List<string> hiddenBatteries = [];
    private int standardDataVersion;

    private SystemSettings() => FileReader.ReadJsonFile(
        FilePath,
        json =>
        {
            hiddenBatteries.AddRange((json["HiddenBatteries"] as JsonArray ?? []).Select(name => name.ToText()).OfType<string>());
            standardDataVersion = json["StandardDataVersion"].ToInteger();
        },
        fileNotFoundCallback: () => { },
        instead: "Batteries that were hidden show again.");

    /// <summary>The names of the batteries that the title screen leaves out.</summary>
    public static IList<string> HiddenBatteries => Current.Value.hiddenBatteries;

    /// <summary>The version of the standard batteries and assessments that were downloaded last.</summary>
    public static int StandardDataVersion
    {
        get => Current.Value.standardDataVersion;
        set => Current.Value.standardDataVersion = value;
    }

    private static string FilePath => DataManagement.PathForDataFile("System", "SystemSettings.json", create: true);

    public static void Serialize() => FileWriter.WriteJson(FilePath, () => new()
    {
        ["HiddenBatteries"] = new JsonArray([.. HiddenBatteries.Select(name => (JsonNode)name)]),
        ["StandardDataVersion"] = StandardDataVersion,
    });
}
