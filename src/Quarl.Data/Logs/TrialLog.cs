using System.Text;
using System.Text.Json.Nodes;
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
/// moves it. Records written without buffering are safe from the end of this process as soon as the call returns. When it
/// throws instead, because the disk is full or gone, the record is kept in memory and written as soon as possible: whoever
/// writes it again has it twice.
/// </summary>
public abstract class TrialLog : IDisposable
{
    private protected readonly TrialLogSettings settings;

    /// <summary>What was written while no file could be opened.</summary>
    private readonly StringBuilder unplaced = new();
    private bool isPlacing;
    private string currentPath = "";
    private LogFile? file;

    private protected TrialLog(TrialLogSettings settings) => this.settings = settings;

    /// <summary>Each file index with at least three digits: "_003_012".</summary>
    public string IndexString => string.Concat(settings.FileIndices.Select(index => $"_{index:000}"));

    /// <summary>How the names of this log's files begin.</summary>
    public string FilenamePrefix => $"{settings.LoggingName}_{settings.SessionNumber:000}{IndexString}_";

    /// <summary>The name of the current file's JSON document.</summary>
    public string JsonFilename => Path.GetFileNameWithoutExtension(currentPath).AddJsonExtension();

    /// <inheritdoc cref="FilePath.TimeStamp"/>
    public static string TimeStamp => FilePath.TimeStamp;

    private protected abstract string LogType { get; }

    private protected abstract string Extension { get; }

    /// <summary>The user's folder for logs that will be uploaded, or for those that won't.</summary>
    public static string PathForLogFile(string loggingName, string filename, bool pushToServer) => Path.Combine(
        pushToServer ? LogDirectories.UserStagingDirectory(loggingName) : LogDirectories.UserPermanentDirectory(loggingName),
        filename);

    /// <summary>
    /// Where a new log goes. It gets a copy number where another log has its name already, also when that has moved on
    /// to another folder: on the server both would be one file.
    /// </summary>
    public static string FreePathForLogFile(string loggingName, string filename, bool pushToServer)
    {
        string[] folders =
        [
            LogDirectories.UserStagingDirectory(loggingName),
            LogDirectories.UserPermanentDirectory(loggingName),
            LogDirectories.UserConvertedDirectory(loggingName),
        ];
        return FilePath.NextAvailable(PathForLogFile(loggingName, FilePath.AsComponent(filename), pushToServer), path =>
        {
            // Both formats of trial log become JSON documents.
            string[] extensions = path.HasJsonsExtension() || path.HasQuarlExtension()
                ? [FileExtensions.JSONS, FileExtensions.QUARL, FileExtensions.JSON]
                : [Path.GetExtension(path)];
            var name = Path.GetFileNameWithoutExtension(path);
            return folders.Any(folder => extensions.Any(extension => IsTaken(Path.Combine(folder, name + extension))));
        });
    }

    /// <summary>A reserved file may be about to be written.</summary>
    private static bool IsTaken(string path) => File.Exists(path) || ReservedFiles.IsFileReserved(path);

    /// <summary>Begins a new file with its header and with what has waited for a file.</summary>
    public void OpenFile()
    {
        if (file is not null)
        {
            throw new InvalidOperationException($"Must close the current file before opening a new one for \"{currentPath}\"");
        }

        OpenLogs.Add(this);
        var header = CreateHeader().ToJsonText();
        currentPath = FreePath();
        ReservedFiles.ReserveFile(currentPath);
        try
        {
            file = new LogFile(currentPath);
        }
        catch
        {
            ReservedFiles.UnReserveFile(currentPath);
            throw;
        }

        var beginning = $"{header}\n{unplaced}";
        unplaced.Clear();
        file.Append(beginning, buffered: false);
    }

    public void OpenFileIfNecessary()
    {
        if (file is null) OpenFile();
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
        if (TryEnd() is { } refusal)
        {
            Log.Error($"The {LogType} log of {settings.LoggingName} stays open until the disk takes all of it. Error: {refusal.Message}");
            do await Task.Delay(DiskWork.Patience, Time.Provider);
            while (TryEnd() is not null);
        }

        // There may be none, or another call has closed it while this one waited.
        if (file is not { } ended) return;
        var path = currentPath;
        file = null;
        OpenLogs.Remove(this);
        var send = upload && settings.PushToServer;
        try
        {
            await DiskWork.Run(() =>
            {
                try
                {
                    ended.Close();
                    // For a log that is sent, the upload makes the document.
                    if (!send && File.Exists(path)) LogDocument.Keep(settings.LoggingName, path);
                }
                finally
                {
                    ReservedFiles.UnReserveFile(path);
                }
            });
        }
        catch (Exception failure)
        {
            Log.Error($"Failed to convert log file {path}. Error: {failure.Message}");
        }

        if (send) await LogFilesTos3.SendFile(new(settings.LoggingName, settings.Organization, settings.Study), path, settings.ApplicationName);
    }

    /// <summary>Closes an open file without sending it.</summary>
    public void Dispose() => CloseFile(upload: false);

    /// <summary>Whether the system has all that was written. What it has refused is offered to it again.</summary>
    internal bool TryFlush() => Try(() => file?.Flush()) is null;

    private protected abstract JsonObject CreateHeader();

    private protected void Write(string text, bool buffered)
    {
        if (file is { } open)
        {
            open.Append(text, buffered);
            return;
        }

        unplaced.Append(text);
        try
        {
            OpenFile();
        }
        catch
        {
            _ = PlaceAsync();
            throw;
        }
    }

    /// <summary>Looks for a file again and again, for what no other record may follow.</summary>
    private async Task PlaceAsync()
    {
        if (isPlacing) return;
        isPlacing = true;
        do await Task.Delay(DiskWork.Patience, Time.Provider);
        while (!TryFlush());
        isPlacing = false;
    }

    /// <inheritdoc cref="LogFile.WriteDraft"/>
    private protected void WriteDraftLine(string line)
    {
        OpenFileIfNecessary();
        file!.WriteDraft(line + "\n");
    }

    private protected void WriteLine(string line, bool buffered) => Write(line + "\n", buffered);

    private protected void Flush() => file?.Flush();

    private Exception? TryEnd() => Try(() => file?.End());

    /// <summary>Does something with the file, which is opened first if text has waited for it.</summary>
    /// <returns>Why the disk doesn't let it.</returns>
    private Exception? Try(Action work)
    {
        try
        {
            if (unplaced.Length > 0) OpenFileIfNecessary();
            work();
            return null;
        }
        catch (Exception failure)
        {
            return failure;
        }
    }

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

    /// <summary>
    /// The name tells the second of the opening. It may hold the title of an assessment, which can be longer than any file's name.
    /// </summary>
    private string FreePath() => FreePathForLogFile(
        settings.LoggingName, $"{FilePath.Shorten(FilenamePrefix + LogType)}_{TimeStamp}{Extension}", settings.PushToServer);
}
