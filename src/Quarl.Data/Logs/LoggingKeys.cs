namespace Quarl.IO.Logging;

/// <summary>The keys of a trial log's header, the same in both formats.</summary>
public static class LoggingKeys
{
    public const string GameName = "game_name";
    public const string Version = "version";
    public const string UserName = "user_name";
    public const string Organization = "organization";
    public const string Study = "study";
    public const string Session = "session_number";
    public const string DeviceID = "device_id";
    public const string Delimiter = "delimiter";
    public const string DefaultColumn = "default";
    public const string ColumnMapping = "column_mapping";
    public const string ValueMapping = "value_mapping";
    public const string AdditionalHeaders = "additional_headers";

    /// <summary>Stands only in documents of damaged logs.</summary>
    public const string UnreadableLines = "unreadable_lines";
}
