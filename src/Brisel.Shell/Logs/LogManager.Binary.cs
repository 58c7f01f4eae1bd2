using Quarl.Data;
using Quarl.Host;
using Quarl.IO;
using Quarl.IO.Logging;
using Quarl.Web;

namespace Brisel.Shell;

public static partial class LogManager
{
    /// <summary>A free path for a picture or recording that belongs to the running stage.</summary>
    /// <param name="logIndex">Its number among the files of the stage.</param>
    public static string GetBinaryFileWritePath(int logIndex, string fileShortDesc, string fileExtension)
    {
        var extension = string.IsNullOrWhiteSpace(fileExtension) ? ".dat" : "." + fileExtension.TrimStart('.');
        var name = $"{PlayerData.LoggingName}_{SettingsMenu.BatteryNumber:000}_{SettingsMenu.RunNumber:000}_{logIndex:000}"
            + $"_{fileShortDesc}_{FilePath.TimeStamp}{extension}";
        return TrialLog.FreePathForLogFile(PlayerData.LoggingName, name, QuarlScience.PushLogs);
    }

    /// <summary>Files a picture or recording with the logs. The upload of waiting logs sends it along.</summary>
    /// <returns>The path of the file.</returns>
    public static string LogBinaryFile(byte[] binaryData, int logIndex, string fileShortDesc, string fileExtension)
    {
        var path = GetBinaryFileWritePath(logIndex, fileShortDesc, fileExtension);
        DurableFile.Replace(path, file => file.Write(binaryData));
        return path;
    }

    /// <summary>Files a picture or recording under the name of a path, and sends it at once if the study wants logs to be sent.</summary>
    public static void LogBinaryFile(byte[] binaryData, string filePath)
    {
        var name = Path.GetFileName(filePath);
        var settled = TrialLog.PathForLogFile(PlayerData.LoggingName, name, pushToServer: false);
        if (!QuarlScience.PushLogs)
        {
            DurableFile.Replace(settled, file => file.Write(binaryData));
            return;
        }

        DurableFile.Replace(filePath, file => file.Write(binaryData));
        AWSServer.PostBinaryToAWS(name, QuarlScience.Organization, QuarlScience.Study, ApplicationData.Name, binaryData, answer =>
        {
            // The server has the file now, so the next upload leaves it out.
            if (!answer.HasError && AWSServer.IsLogUploadSuccess(answer.StatusCode))
            {
                Utility.SafeMove(filePath, settled, deleteOnDuplicate: true);
            }
        });
    }
}
