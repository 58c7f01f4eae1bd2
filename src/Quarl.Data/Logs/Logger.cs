using System.Text.Json.Nodes;
using Quarl.Host;

namespace Quarl.IO.Logging;

/// <summary>
/// The older trial log: a header that explains the columns, then one line of delimited cells for each record.
/// <see cref="QuarlToJson"/> reads it.
/// </summary>
public abstract class Logger : TrialLog
{
    private readonly string delimiter;

    protected Logger(
        string applicationName,
        string applicationVersion,
        string loggingName,
        string? organization,
        string? study,
        int sessionNumber,
        int[]? fileIndices,
        bool pushToServer,
        string delimiter)
        : base(new(
            applicationName,
            applicationVersion,
            loggingName,
            sessionNumber,
            string.IsNullOrEmpty(organization) ? "quarl" : organization,
            string.IsNullOrEmpty(study) ? "default" : study,
            fileIndices ?? [],
            pushToServer)) => this.delimiter = delimiter;

    /// <summary>The kind of log, as it stands in the file's name.</summary>
    protected abstract string Name { get; }

    private protected sealed override string LogType => Name;

    private protected sealed override string Extension => FileExtensions.QUARL;

    /// <summary>A JSON value as a cell that converts back into the same value.</summary>
    public static string JsonValueToString(JsonNode? value) => QuarlToJson.JsonMark + value.ToJsonText();

    public static string GetExceptionFileName() =>
        Path.Combine(LogDirectories.ExceptionDirectory, $"Exception_{TimeStamp}").AddQuarlExtension();

    /// <summary>Writes one record.</summary>
    public void PushLine(params IConvertible?[] strings) => WriteLine(DelimiterLine(strings), buffered: false);

    public void PushLineBuffered(params IConvertible?[] strings) => WriteLine(DelimiterLine(strings), buffered: true);

    /// <summary>Writes the text alone: whatever comes next continues its line.</summary>
    public void PushString(string str) => Write(str, buffered: false);

    public void FlushBuffer() => Flush();

    public string DelimiterLine(params IConvertible?[] strings) => string.Join(delimiter, strings.Select(ConvertToQuarlString));

    protected virtual JsonObject ConstructAdditionalHeaders() => [];

    /// <summary>Maps a line's first cell, or "default", to the labels of its columns.</summary>
    protected abstract JsonObject ConstructColumnMapping();

    /// <summary>Maps a column's label to an object that maps its cells' texts to the values they stand for.</summary>
    protected abstract JsonObject ConstructValueMapping();

    private protected sealed override JsonObject CreateHeader()
    {
        var header = AddRequiredFields(new()
        {
            [LoggingKeys.AdditionalHeaders] = ConstructAdditionalHeaders(),
            [LoggingKeys.ColumnMapping] = ConstructColumnMapping(),
            [LoggingKeys.ValueMapping] = ConstructValueMapping(),
        });
        header[LoggingKeys.Delimiter] = delimiter;
        return header;
    }

    private static string ConvertToQuarlString(IConvertible? value)
    {
        switch (value?.GetTypeCode() ?? TypeCode.Empty)
        {
            case TypeCode.String or TypeCode.Char:
                return Quote(value!.ToString()!);
            case TypeCode.Boolean or TypeCode.DateTime or TypeCode.Empty or TypeCode.Object or TypeCode.DBNull:
            case >= TypeCode.SByte and <= TypeCode.Decimal:
                return value?.ToString() ?? "";
            case var code:
                Log.Error($"Unexpected Typecode: {code}");
                return value!.ToString() ?? "";
        }
    }

    /// <summary>
    /// Plain text has no way to hold a delimiter, and a line end in it would begin another record. JSON can write both.
    /// </summary>
    private static string Quote(string text)
    {
        if (text.Contains('\n') || text.Contains('\r')) text = JsonValueToString(text);
        var isJson = text.StartsWith(QuarlToJson.JsonMark, StringComparison.Ordinal);
        return $"\"{text.Replace("|", isJson ? @"\u007C" : "(pipe)")}\"";
    }
}
