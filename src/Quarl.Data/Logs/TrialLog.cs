using System.Text.Json.Nodes;
using Quarl.Data;
using Quarl.Host;
using Quarl.Utility;
using Quarl.Web;

namespace Quarl.IO.Logging;

/// <summary>Whose log it is, and where it may go.</summary>
public sealed record TrialLogSettings(
    string ApplicationName,
    string ApplicationVersion,
    string LoggingName,
    int SessionNumber,
    string Organization,
    string Study,
    int[] FileIndices,
    bool PushToServer);

/// <summary>
/// What both formats of trial log share. Every opening starts a file of its own; while it is open, nobody else uploads or
/// moves it. Records written without buffering are safe from the end of this process as soon as the call returns.
/// </summary>
public abstract class TrialLog : IDisposable
{
    private protected readonly TrialLogSettings settings;
    private string convertedDirectory = "";
    private LogFile? file;

    private protected TrialLog(TrialLogSettings settings) => this.settings = settings;

    /// <summary>Each file index with at least three digits: "_003_012".</summary>
    public string IndexString => string.Concat(settings.FileIndices.Select(index => $"_{index:000}"));

    /// <summary>How the names of this log's files begin.</summary>
    public string FilenamePrefix => $"{settings.LoggingName}_{settings.SessionNumber:000}{IndexString}_";

    /// <summary>The name of the current file's JSON document.</summary>
    public string JsonFilename => Path.GetFileNameWithoutExtension(CurrentPath).AddJsonExtension();

    /// <inheritdoc cref="FilePath.TimeStamp"/>
    public static string TimeStamp => FilePath.TimeStamp;

    internal string CurrentPath { get; private set; } = "";

    private protected abstract string LogType { get; }

    private protected abstract string Extension { get; }

    /// <summary>The user's folder for logs that will be uploaded, or for those that won't.</summary>
    public static string PathForLogFile(string loggingName, string filename, bool pushToServer) => Path.Combine(
        pushToServer ? LogDirectories.UserStagingDirectory(loggingName) : LogDirectories.UserPermanentDirectory(loggingName),
        filename);

    public void OpenFile()
    {
        if (file is not null)
            throw new InvalidOperationException($"Must close the current file before opening a new one for \"{CurrentPath}\"");

        convertedDirectory = LogDirectories.UserConvertedDirectory(settings.LoggingName);
        CurrentPath = FreePath();
        ReservedFiles.ReserveFile(CurrentPath);
        try
        {
            file = new LogFile(CurrentPath);
        }
        catch
        {
            ReservedFiles.UnReserveFile(CurrentPath);
            throw;
        }

        OpenLogs.Add(this);
        ApplyHeaders();
    }

    public void OpenFileIfNecessary()
    {
        if (file is null)
            OpenFile();
    }

    /// <summary>Writes the header once more; opening has written it already.</summary>
    public void ApplyHeaders() => WriteLine(CreateHeader().ToJsonText(), buffered: false);

    /// <summary>
    /// Closes the file, keeps its JSON document in the user's folder and, if asked and allowed, sends it. Failures go to
    /// the host's log: the task that ends here has nothing to do with them.
    /// </summary>
    public void CloseFile(bool upload) => _ = CloseFileAsync(upload);

    /// <summary>Like <see cref="CloseFile"/>, and ends when the upload is answered.</summary>
    public async Task CloseFileAsync(bool upload)
    {
        if (file is not { } closing)
            return;

        string path = CurrentPath;
        file = null;
        OpenLogs.Remove(this);
        try
        {
            closing.Dispose();
            if (File.Exists(path))
                await FinishAsync(path, Path.Combine(convertedDirectory, JsonFilename), upload && settings.PushToServer);
        }
        catch (Exception failure)
        {
            Log.Error($"Failed to close log file {path}. Error: {failure.Message}", failure);
        }
        finally
        {
            ReservedFiles.UnReserveFile(path);
        }
    }

    /// <summary>Closes an open file without sending it.</summary>
    public void Dispose() => CloseFile(upload: false);

    private protected abstract JsonObject CreateHeader();

    /// <summary>Converts the closed file and sends it.</summary>
    private protected abstract Task FinishAsync(string path, string convertedPath, bool upload);

    private protected void Write(string text, bool buffered)
    {
        OpenFileIfNecessary();
        file!.Append(text, buffered);
    }

    private protected void WriteLine(string line, bool buffered)
    {
        Write(line, buffered: true);
        Write("\n", buffered);
    }

    private protected void Flush() => file?.Flush();

    private protected JsonObject AddRequiredFields(JsonObject header)
    {
        header[LoggingKeys.GameName] = settings.ApplicationName;
        header[LoggingKeys.Version] = settings.ApplicationVersion;
        header[LoggingKeys.UserName] = settings.LoggingName;
        header[LoggingKeys.Organization] = settings.Organization;
        header[LoggingKeys.Study] = settings.Study;
        header[LoggingKeys.Session] = settings.SessionNumber;
        header[LoggingKeys.DeviceID] = Engine.Current.Device.UniqueId;
        return header;
    }

    /// <summary>A delivered log leaves the folder of those that wait.</summary>
    private protected void Settle(string path, WebRequestResponseWithHandler answer, bool delivered)
    {
        if (!delivered || answer.HasError || answer.Result != TransportResult.Success)
        {
            Log.Error($"Failed to upload \"{path}\". Response Code: {answer.StatusCode}, Error: {answer.Error}");
            return;
        }

        string settled = PathForLogFile(settings.LoggingName, Path.GetFileName(path), pushToServer: false);
        IO.Utility.SafeMove(path, settled, deleteOnDuplicate: true);
    }

    /// <summary>
    /// The name tells the second of the opening. A second log in that second gets a copy number, also when the first has
    /// moved on to another folder: on the server both would be one file.
    /// </summary>
    private string FreePath()
    {
        string waiting = LogDirectories.UserStagingDirectory(settings.LoggingName);
        string settled = LogDirectories.UserPermanentDirectory(settings.LoggingName);
        string name = FilePath.AsComponent($"{FilenamePrefix}{LogType}_{TimeStamp}{Extension}");
        return FilePath.NextAvailable(Path.Combine(settings.PushToServer ? waiting : settled, name), IsTaken);

        bool IsTaken(string path)
        {
            string candidate = Path.GetFileName(path);
            return File.Exists(Path.Combine(waiting, candidate))
                || File.Exists(Path.Combine(settled, candidate))
                || File.Exists(Path.Combine(convertedDirectory, Path.ChangeExtension(candidate, FileExtensions.JSON)));
        }
    }
}
