using Quarl.Data;
using Quarl.IO;

namespace Brisel.Shell;

/// <summary>A plain text file for people to read. Nothing is buffered: it tells the truth even after a crash.</summary>
public sealed class LocalLogger
{
    private readonly string path;

    public LocalLogger(string directory, string fileName)
    {
        path = FilePath.NextAvailableFilePath(
            Path.Combine(DataManagement.PathForDataSubDirectory(directory), $"{FilePath.AsComponent(fileName)}_{FilePath.TimeStamp}.txt"));
        PushLines([
            $"{ApplicationData.Name} {ApplicationData.Version}, user {PlayerData.UserName}, "
            + $"session {RunCounter.BatteryNumber}, run {RunCounter.RunNumber}",
            "",
        ]);
    }

    public void PushLine(string line) => PushLines([line]);

    public void PushLines(IEnumerable<string> lines) => File.AppendAllLines(path, lines);
}
