using System.Text.Json.Nodes;
using Quarl.IO;

namespace Quarl.Audio;

/// <summary>The small files in which calibrations remember what is in force.</summary>
public static class SettingsFile
{
    /// <summary>
    /// Reads a file, or writes a first one. A damaged file has been set aside by then; one that the disk failed to hand
    /// over may be fine and stays.
    /// </summary>
    /// <param name="instead">What holds when the file is damaged.</param>
    /// <returns>False when there was something that couldn't be read.</returns>
    public static bool Read(string path, Action<JsonObject> read, Func<bool> writeNew, string instead)
    {
        var existed = File.Exists(path);
        if (existed && FileReader.ReadJsonFile(path, read, instead: instead)) return true;
        if (!File.Exists(path)) writeNew();
        return !existed;
    }
}
