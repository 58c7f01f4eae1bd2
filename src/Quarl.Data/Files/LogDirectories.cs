namespace Quarl.IO;

/// <summary>The folders of trial logs and exception logs, one below each for every user. All of them exist when asked for.</summary>
public static class LogDirectories
{
    public const string LogsDirectory = "Logs";
    public const string S3StagingDirectory = "Staging";
    public const string S3PermanentDirectory = "Permanent";
    public const string S3ConvertedDirectory = "Converted";
    public const string ErrorLogsDirectory = "ErrorLogs";
    public const string ExceptionsDirectory = "Exceptions";

    public static string StagingDirectory => DataManagement.PathForDataSubDirectory(LogsDirectory, S3StagingDirectory);

    public static string PermanentDirectory => DataManagement.PathForDataSubDirectory(LogsDirectory, S3PermanentDirectory);

    public static string ConvertedDirectory => DataManagement.PathForDataSubDirectory(LogsDirectory, S3ConvertedDirectory);

    public static string ErrorLogDirectory => DataManagement.PathForDataSubDirectory(LogsDirectory, ErrorLogsDirectory);

    public static string ExceptionDirectory => DataManagement.PathForDataSubDirectory(ExceptionsDirectory);

    /// <summary>Logs that wait for their upload.</summary>
    public static string UserStagingDirectory(string user) => SafeCombine(StagingDirectory, user);

    /// <summary>Logs that were delivered, or that are never to be.</summary>
    public static string UserPermanentDirectory(string user) => SafeCombine(PermanentDirectory, user);

    /// <summary>A JSON document of every closed log.</summary>
    public static string UserConvertedDirectory(string user) => SafeCombine(ConvertedDirectory, user);

    /// <summary>Logs that could not be converted.</summary>
    public static string UserErrorLogDirectory(string user) => SafeCombine(ErrorLogDirectory, user);

    public static string ExceptionStagingDirectory(string user) =>
        SafeCombine(Path.Combine(ExceptionDirectory, S3StagingDirectory), user);

    public static string ExceptionPermanentDirectory(string user) =>
        SafeCombine(Path.Combine(ExceptionDirectory, S3PermanentDirectory), user);

    /// <summary>The user's folder below <paramref name="directory"/>; no name leads out of it.</summary>
    public static string SafeCombine(string directory, string user) =>
        Directory.CreateDirectory(FilePath.ForName(directory, user)).FullName;
}
