using Quarl.Host;

namespace Brisel.Shell;

/// <summary>Where stages find other batteries by their names.</summary>
public static class StoredBatteries
{
    private static readonly PerHost<Func<IReadOnlyList<BatteryInfo>>> Source = new(() => () => []);

    /// <summary>All stored batteries, in the order of lists.</summary>
    public static Func<IReadOnlyList<BatteryInfo>> All
    {
        get => Source.Value;
        set => Source.Value = value;
    }

    public static IEnumerable<string> Names => All().Select(battery => battery.Name);

    public static BatteryInfo? Find(string name) => All().FirstOrDefault(battery => battery.Name == name);
}
