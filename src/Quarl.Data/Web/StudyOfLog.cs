using System.Text.Json.Nodes;
using Quarl.IO;
using Quarl.IO.Logging;

namespace Quarl.Web;

/// <summary>For which study a file among the logs was written. The device may take part in another one by now.</summary>
internal static class StudyOfLog
{
    /// <summary>Whether a file doesn't say it itself. Trial logs do.</summary>
    public static bool IsRecording(string path) => !path.HasJsonsExtension() && !path.HasQuarlExtension();

    /// <summary>Adds the study that a trial log names, if its header can be read and nobody has named another.</summary>
    public static MigrationData Read(string path, MigrationData owner)
    {
        if (owner.Study is not null || IsRecording(path)) return owner;
        var header = ReadHeader(path);
        return owner with
        {
            Organization = owner.Organization ?? header?[LoggingKeys.Organization].ToText(), Study = header?[LoggingKeys.Study].ToText(),
        };
    }

    /// <summary>
    /// Finds out for which study recordings and pictures were made. They don't say it, but the trial logs of their battery do, whose names
    /// begin alike. Where somebody's batteries were counted anew, those of about the same time are meant.
    /// </summary>
    public static Dictionary<string, MigrationData> FindForRecordings(MigrationData owner, string[] recordings)
    {
        var logs = new[] { LogDirectories.UserStagingDirectory(owner.UserName), LogDirectories.UserPermanentDirectory(owner.UserName) }
            .SelectMany(folder => DataManagement.Files(folder))
            .Where(path => !IsRecording(path))
            .ToLookup(BatteryOf);
        return recordings.ToDictionary(path => path, path =>
        {
            var made = File.GetLastWriteTimeUtc(path);
            return logs[BatteryOf(path)]
                .OrderBy(log => (File.GetLastWriteTimeUtc(log) - made).Duration())
                .Select(TryRead)
                .FirstOrDefault(found => found.Study is not null, owner);
        });

        MigrationData TryRead(string log)
        {
            try
            {
                return Read(log, owner);
            }
            catch (Exception failure) when (FileReader.IsDiskFailure(failure))
            {
                // Batteries have more than one log, and no other file should have to wait for this one.
                return owner;
            }
        }

        string BatteryOf(string path)
        {
            var name = Path.GetFileName(path);
            var number = owner.UserName.Length + 1;
            return number < name.Length && name.IndexOf('_', number) is var end and > 0 ? name[..end] : name;
        }
    }

    private static JsonObject? ReadHeader(string path)
    {
        // A log may still be open.
        using var file = new StreamReader(File.Open(path, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete));
        return FileReader.SafeReadJsonString(file.ReadLine() ?? "") as JsonObject;
    }
}
