using System.Globalization;
using System.Text.Json.Nodes;
using Quarl.Data;
using Quarl.Host;

namespace Quarl.IO.Logging;

/// <summary>How bad a message is.</summary>
public enum LogType
{
    Error,
    Assert,
    Warning,
    Log,
    Exception,
}

/// <summary>The keys of an exception log.</summary>
public static class ExceptionLoggerKeys
{
    public const string AppName = "App";
    public const string AppVersion = "AppVersion";
    public const string User = "User";
    public const string ProtocolID = "ProtocolID";
    public const string SessionNumber = "SessionNumber";
    public const string DeviceID = "DeviceID";
    public const string DeviceModel = "DeviceModel";
    public const string DeviceOS = "DeviceOS";
    public const string DeviceMemory = "DeviceMemory";
    public const string DeviceGraphicsMemory = "DeviceGraphicsMemory";
    public const string Exceptions = "Exceptions";
}

/// <summary>
/// Collects what went wrong for one user, with a description of the device, in a file that is whole at every moment. Any thread may
/// push, and none of them waits for the disk. It listens to the host's log, so it never writes there itself.
/// </summary>
public sealed class ExceptionLogger
{
    /// <summary>An error that repeats with every frame would fill the disk. The first ones tell the story.</summary>
    private const int MostCharacters = 1 << 19;

    /// <summary>Some messages repeat all that was sent to a server, and would leave no room for others.</summary>
    private const int LongestMessage = 10_000;

    private readonly Lock gate = new();
    private readonly Lock writing = new();
    private readonly string currentLogPath;
    private readonly string currentUsername;
    private readonly JsonObject currentJson;
    private int characters;
    private int writeDue;

    /// <summary>A log of one session of a study.</summary>
    public ExceptionLogger(string appName, string appVersion, string loggingName, string protocolID, int sessionNumber)
        : this(loggingName, ExceptionLogFileName(loggingName, sessionNumber), new JsonObject
        {
            [ExceptionLoggerKeys.AppName] = appName,
            [ExceptionLoggerKeys.AppVersion] = appVersion,
            [ExceptionLoggerKeys.User] = loggingName,
            [ExceptionLoggerKeys.ProtocolID] = protocolID,
            [ExceptionLoggerKeys.SessionNumber] = sessionNumber,
        })
    {
    }

    public ExceptionLogger(string appName, string appVersion, string username)
        : this(username, ExceptionLogFileName(username), new JsonObject
        {
            [ExceptionLoggerKeys.AppName] = appName,
            [ExceptionLoggerKeys.AppVersion] = appVersion,
            [ExceptionLoggerKeys.User] = username,
        })
    {
    }

    private ExceptionLogger(string username, string path, JsonObject json)
    {
        currentUsername = username;
        currentLogPath = FilePath.NextAvailableFilePath(path);
        currentJson = json;
        json[ExceptionLoggerKeys.DeviceID] = Engine.Current.Device.UniqueId;
        json[ExceptionLoggerKeys.DeviceModel] = Engine.Current.Device.Model;
        json[ExceptionLoggerKeys.DeviceOS] = Engine.Current.Device.System;
        json[ExceptionLoggerKeys.DeviceMemory] = $"{Engine.Current.Device.MemoryMegabytes} MB";
        // The host doesn't know how much memory the graphics card has.
        json[ExceptionLoggerKeys.DeviceGraphicsMemory] = "0 MB";
        json[ExceptionLoggerKeys.Exceptions] = new JsonArray();
        // The file must exist at once, or a logger that begins in the same second would get the same name.
        Try(() => File.WriteAllText(currentLogPath, json.ToJsonText(indented: true)));
    }

    /// <summary>Whether somebody else is the user now.</summary>
    public bool ShouldCreateNewLogger => currentUsername != PlayerData.LoggingName;

    public static string ExceptionLogFileName(string username) => PathFor(username, username + "_Exception_");

    public static string ExceptionLogFileName(string loggingName, int sessionNumber) =>
        PathFor(loggingName, $"{loggingName}_Exception_{sessionNumber:000}_");

    public void PushException(string exceptionMessage, string stackTrace, LogType logType) =>
        Push(logType, exceptionMessage, stackTrace, source: "", description: "");

    public void PushException(Exception exception, string exceptionDescription) =>
        Push(LogType.Exception, exception.Message, exception.StackTrace, exception.Source, exceptionDescription);

    private static string PathFor(string user, string prefix) => Path.Combine(
        LogDirectories.ExceptionStagingDirectory(user),
        FilePath.AsComponent($"{prefix}{Time.UtcNow:yy_MM_dd_HH_mm_ss}").AddJsonExtension());

    private void Push(LogType type, string message, string? stackTrace, string? source, string description)
    {
        var entry = new JsonObject
        {
            ["LogType"] = type.ToString(),
            ["TimeLogged"] = Time.UtcNow.ToString("MM/dd/yyyy HH:mm:ss", CultureInfo.InvariantCulture) + " UTC",
            ["Message"] = BeginningOf(message),
            ["StackTrace"] = stackTrace ?? "",
            ["Source"] = source ?? "",
            ["Description"] = BeginningOf(description),
        };
        lock (gate)
        {
            if (characters > MostCharacters) return;
            characters += entry.ToJsonText().Length;
            currentJson[ExceptionLoggerKeys.Exceptions]!.AsArray().Add(entry);
        }

        if (Interlocked.Exchange(ref writeDue, 1) == 0) DiskWork.Run(Write);
    }

    private static string BeginningOf(string message) => message.Length > LongestMessage ? message[..LongestMessage] + "…" : message;

    private void Write()
    {
        lock (writing)
        {
            Volatile.Write(ref writeDue, 0);
            string text;
            lock (gate) text = currentJson.ToJsonText(indented: true);
            Try(() => DurableFile.Replace(currentLogPath, text));
        }
    }

    /// <summary>A failure stays silent: telling the host's log would bring it straight back here.</summary>
    private static void Try(Action write)
    {
        try
        {
            write();
        }
        catch (Exception failure) when (FileReader.IsDiskFailure(failure))
        {
            // The entry is in memory; the next one writes both.
        }
    }
}
