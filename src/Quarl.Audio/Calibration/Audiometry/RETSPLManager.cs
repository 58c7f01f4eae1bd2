/*
 * Keeps the reference tables in a dictionary keyed by headphone name, and in JSON files that
 * follow those names. DeserializeAll empties the dictionary, then passes each file to
 * DeserializeFile, which settles name clashes and moves misnamed files. AddRETSPL takes in a new
 * or replaced table, choosing its path before WriteRETSPL uses it.
 */
using Quarl.Host;
using Quarl.IO;

namespace Quarl.Audio.Audiometry;

/// <summary>The reference thresholds of all known models of headphones, one file for each.</summary>
public static class RETSPLManager
{
    private const string RetsplDir = "RETSPLs";

    private static readonly PerHost<Dictionary<string, TransducerProfile>> Current = new(() => []);

    public static IReadOnlyCollection<string> GetRETSPLNames() => Current.Value.Keys;

    public static TransducerProfile? GetRETSPL(string name) => Current.Value.GetValueOrDefault(name);

    /// <summary>Reads all tables. That of the DD450 is made if there is none.</summary>
    public static void DeserializeAll()
    {
        Current.Value.Clear();
        // The sort reads every file through IsOriginal before the first one is loaded, so no file
        // has been moved yet when the order is settled.
        foreach (var path in DataManagement.GetDataFiles(RetsplDir, "*.json").OrderByDescending(IsOriginal)) DeserializeFile(path);
        if (GetRETSPL("DD450") is null) CreateDD450();
    }

    /// <summary>Reads a table, and names its file after the headphones.</summary>
    public static void DeserializeFile(string filePath) => FileReader.ReadJsonFile(filePath, json =>
    {
        var retspl = new TransducerProfile(json) { FilePath = filePath };
        if (GetRETSPL(retspl.Name) is not null)
        {
            // Takes the first free number: with "X" and "X (1)" loaded, another "X" becomes "X
            // (2)". The name inside the file stays "X" until the table is written again.
            var free = Enumerable.Range(1, int.MaxValue).Select(number => $"{retspl.Name} ({number})").First(name => GetRETSPL(name) is null);
            Log.Error($"RETSPL named {retspl.Name} already loaded.  Moving to {free}.");
            retspl.Name = free;
        }

        var desired = GetDesiredFilePath(retspl);
        // Where the desired path is taken, the file stays put and the profile keeps its present
        // path, so no other table is overwritten.
        if (filePath != desired && !File.Exists(desired))
        {
            Log.Warning($"RETSPL Name/Path Mismatch, corrected: \"{filePath}\" to \"{desired}\"");
            File.Move(filePath, desired);
            retspl.FilePath = desired;
        }

        Current.Value.Add(retspl.Name, retspl);
    }, instead: "What was entered for these headphones is lost.");

    /// <summary>Keeps a table. One of the same name is replaced only if asked to.</summary>
    public static SaveDataResult AddRETSPL(TransducerProfile retspl, bool replace = false)
    {
        var known = GetRETSPL(retspl.Name);
        // Nothing has changed yet, so the caller can ask the user and call again with replace set.
        if (known is not null && !replace) return SaveDataResult.OverwriteQuery;
        // A replacement keeps the known file. A new table can't simply take its desired path,
        // because different names may be sanitized to the same file name.
        retspl.FilePath = known?.FilePath ?? FilePath.NextAvailableFilePath(GetDesiredFilePath(retspl));
        Current.Value[retspl.Name] = retspl;
        WriteRETSPL(retspl);
        return known is null ? SaveDataResult.SavedNew : SaveDataResult.Overwritten;
    }

    public static void WriteRETSPL(TransducerProfile retspl) => FileWriter.WriteJson(retspl.FilePath, retspl.Serialize);

    public static string GetDesiredFilePath(TransducerProfile retspl) =>
        DataManagement.PathForDataFile(RetsplDir, FilePath.SanitizeForFilename(retspl.Name, ' ', "retspl").AddJsonExtension(), create: true);

    /// <summary>
    /// Interpolation needs ascending frequencies. At 1000 Hz, 60 dB HL becomes 65.5 dB SPL; below
    /// 125 Hz the 30.5 holds on.
    /// </summary>
    public static void CreateDD450() => AddRETSPL(new("DD450",
        new(125, 30.5), new(160, 26), new(200, 22), new(250, 18), new(315, 15.5), new(400, 13.5), new(500, 11), new(630, 8),
        new(750, 6), new(800, 6), new(1000, 5.5), new(1250, 6), new(1500, 5.5), new(1600, 5.5), new(2000, 4.5), new(2500, 3),
        new(3000, 2.5), new(3150, 4), new(4000, 9.5), new(5000, 14), new(6000, 17), new(6300, 17.5), new(8000, 17.5), new(9000, 19),
        new(10000, 22), new(11200, 23), new(12500, 27.5), new(14000, 35), new(16000, 56)));

    /// <summary>Whether a file is named after its headphones. Copies of it aren't, and must not take their name first.</summary>
    private static bool IsOriginal(string path)
    {
        // Stays false if the file can't be read, which sorts it behind the originals.
        var isOriginal = false;
        FileReader.ReadJsonFile(
            path,
            json => isOriginal = path.Equals(GetDesiredFilePath(new(json)), StringComparison.OrdinalIgnoreCase),
            overrideExceptionHandling: (_, _) => { });
        return isOriginal;
    }
}
