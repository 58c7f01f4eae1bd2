using System.Text.Json.Nodes;
using Quarl.Host;

namespace Brisel.Shell;

/// <summary>What the stages of a battery need of the battery store.</summary>
public static class StoredBatteries
{
    private static readonly PerHost<Func<IReadOnlyList<BatteryInfo>>> Source = new(() => () => []);

    /// <summary>All stored batteries, in the order of lists. While a battery runs, each one stays the same object.</summary>
    public static Func<IReadOnlyList<BatteryInfo>> All
    {
        get => Source.Value;
        set => Source.Value = value;
    }

    /// <summary>Brings the document of an older battery up to date.</summary>
    public static Action<JsonObject> Upgrade { get; set; } = _ => { };

    public static IEnumerable<string> Names => All().Select(battery => battery.Name);

    public static BatteryInfo? Find(string name) => All().FirstOrDefault(battery => battery.Name == name);
}
