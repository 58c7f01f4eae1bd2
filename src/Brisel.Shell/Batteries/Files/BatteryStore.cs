/*
 * Fits the general document store to batteries: it says in which directory each folder lies,
 * builds a battery from its JSON, and finds another name for one whose own is taken. The base
 * class calls these members while it reads, saves and compares documents. The user's name decides
 * only where the user folder lies.
 */
using System.Text.Json.Nodes;
using Quarl.Host;
using Quarl.IO;

namespace Brisel.Shell;

/// <param name="userName">Whose batteries <see cref="BatteryFolder.User"/> holds.</param>
internal sealed class BatteryStore(string userName = "") : DocumentStore<BatteryInfo>("Battery", BatteryUpgrades.All)
{
    private const string StandardBatteryDir = "StandardBatteries";
    private const string CustomBatteryDir = "Batteries";
    private const string UserBatteryDir = "UserBatteries";

    public string UserName => userName;

    public override string DirectoryOf(BatteryFolder folder) => folder switch
    {
        BatteryFolder.Standard => StandardBatteryDir,
        BatteryFolder.User when userName == "" => throw new InvalidOperationException("Without a name, this would be the folder of all users."),
        BatteryFolder.User => FilePath.ForName(DataManagement.PathForDataDirectory(UserBatteryDir), userName),
        _ => CustomBatteryDir,
    };

    protected override BatteryInfo Create(JsonObject data, Place place) => new(data, place.Folder) { FilePath = place.FilePath };

    protected override Place GetPlace(BatteryInfo battery) => new(battery.Name, battery.BatteryFolder, battery.FilePath);

    protected override string FindOtherName(Place place)
    {
        // Finds a name instead of returning null, so a copy is kept: with "Part" and "Part (1)"
        // loaded, another "Part" becomes "Part (2)".
        var name = Enumerable.Range(1, int.MaxValue).Select(number => $"{place.Name} ({number})").First(name => !Contains(name));
        Log.Error($"Battery named {place.Name} already loaded.  Moving to {name}.");
        return name;
    }
}
