using System.Text.Json.Nodes;
using Brisel.Shell;

namespace Brisel;

/// <summary>The batteries that come with the program, so that there is something to play on a new device.</summary>
public static class SampleBatteries
{
    private static readonly string[] Files = ["Welcome", "Arrows", "CatsAndDogs"];

    public static void Offer()
    {
        BatteryInfo[] samples = [.. Files.Select(Load)];
        StoredBatteries.All = () => samples;
    }

    private static BatteryInfo Load(string name)
    {
        using var file = typeof(SampleBatteries).Assembly.GetManifestResourceStream($"{name}.json")!;
        return new(JsonNode.Parse(file)!.AsObject(), BatteryFolder.Standard);
    }
}
