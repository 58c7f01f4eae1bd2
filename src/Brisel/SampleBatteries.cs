using Quarl.IO;

namespace Brisel;

/// <summary>The batteries that come with the program, so that there is something to play on a new device.</summary>
public static class SampleBatteries
{
    private const string Folder = "StandardBatteries";

    private static readonly string[] Files = ["Welcome", "HearingCheck", "Arrows", "CatsAndDogs"];

    /// <summary>Puts them among the standard batteries of a new device. From then on they can be changed and deleted like any other.</summary>
    public static void Install()
    {
        if (DataManagement.DataDirectoryExists(Folder)) return;
        foreach (var name in Files)
        {
            using var sample = typeof(SampleBatteries).Assembly.GetManifestResourceStream($"{name}.json")!;
            using var file = File.Create(DataManagement.PathForDataFile(Folder, $"{name}.json", create: true));
            sample.CopyTo(file);
        }
    }
}
