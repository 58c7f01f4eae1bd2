using Quarl.Data;
using Quarl.Host;
using Quarl.IO;
using Quarl.IO.Logging;
using Quarl.Utility;
using Quarl.Web;

namespace Brisel.Shell;

public static partial class LogManager
{
    /// <summary>A free path for a picture or recording that belongs to the running stage.</summary>
    /// <param name="logIndex">Its number among the files of the stage.</param>
    public static string GetBinaryFileWritePath(int logIndex, string fileShortDesc, string fileExtension) =>
        GetBinaryFileWritePath($"{logIndex:000}_{fileShortDesc}", fileExtension);

    /// <summary>A free path for a file that its name alone tells from the others of the stage.</summary>
    public static string GetBinaryFileWritePath(string fileShortDesc, string fileExtension)
    {
        var extension = string.IsNullOrWhiteSpace(fileExtension) ? ".dat" : "." + fileExtension.TrimStart('.');
        var name = $"{PlayerData.LoggingName}_{RunCounter.BatteryNumber:000}_{RunCounter.RunNumber:000}"
            + $"_{fileShortDesc}_{FilePath.TimeStamp}{extension}";
        return TrialLog.FreePathForLogFile(PlayerData.LoggingName, name, QuarlScience.PushLogs);
    }

    /// <summary>Files a picture or recording under the name of a path, and sends it at once if the study wants logs to be sent.</summary>
    public static async void LogBinaryFile(byte[] binaryData, string filePath)
    {
        if (!QuarlScience.PushLogs)
        {
            await SaveAsync(binaryData, TrialLog.PathForLogFile(PlayerData.LoggingName, Path.GetFileName(filePath), pushToServer: false));
            return;
        }

        await SendBinaryFile(SaveAsync(binaryData, filePath), filePath);
    }

    /// <summary>Sends a file as soon as it is written, if the study wants logs to be sent.</summary>
    /// <param name="written">The writing, under a path from <see cref="GetBinaryFileWritePath(string, string)"/>. It mustn't fail.</param>
    public static async Task SendBinaryFile(Task written, string filePath)
    {
        if (!QuarlScience.PushLogs) return;
        var owner = new MigrationData(PlayerData.LoggingName, QuarlScience.Organization, QuarlScience.Study);
        await written;
        await LogFilesTos3.SendFile(owner, filePath, ApplicationData.Name);
    }

    /// <summary>
    /// Writes a file on another thread, so that no frame waits for the disk. What that doesn't take is tried again until there is room,
    /// and the screen says so.
    /// </summary>
    /// <param name="write">Can be called many times. It keeps what it couldn't write.</param>
    public static Task Save(Action write) => DiskWork.Write(write, TellOfDisk);

    private static async Task SaveAsync(byte[] data, string path)
    {
        ReservedFiles.ReserveFile(path);
        await Save(() => DurableFile.Replace(path, file => file.Write(data)));
        ReservedFiles.UnReserveFile(path);
    }
}
