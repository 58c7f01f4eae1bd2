using System.Text;
using Quarl.Data;
using Quarl.Host;
using Quarl.IO;
using Quarl.Scripting;

namespace Quarl.Reports;

/// <summary>
/// A table of named fields and numbered records that scripts fill and read, kept as delimited text. Values are written
/// as they are: one that holds a delimiter splits when the file is read back.
/// </summary>
[ScriptingAccess]
public class DataFile
{
    private const string AnonFieldName = "AnonField";

    /// <summary>Those that are left out are empty, and take room: a participant's number in place of a record's could fill the memory.</summary>
    private const int MostRecords = 1_000_000;

    public readonly List<string> fieldNames = [];
    public readonly Dictionary<string, List<string>> values = [];

    /// <summary>What stands in the file above fields whose heading was taken already, as an empty one is soon. Here they have a name of their own.</summary>
    private readonly Dictionary<string, string> headings = [];

    private string filepath = "";

    /// <summary>Whoever tries a study out reads its tables, and writes into copies.</summary>
    private static string CopyDirectory => Path.Combine(DataFileDirectory, "TestRun");

    public DataFile() : this(TimeStamp)
    {
    }

    public DataFile(string filename) : this(filename, null, ",", "\n", append: true)
    {
    }

    /// <param name="filename">The file's name, in which "%T" stands for the time.</param>
    /// <param name="fieldNames">Fields to add to those of the file.</param>
    /// <param name="fieldDelimiter">Separates the fields of a record.</param>
    /// <param name="recordDelimiter">Ends a record.</param>
    /// <param name="append">Begins with what an existing file of that name holds.</param>
    public DataFile(string filename, IEnumerable<string>? fieldNames, string fieldDelimiter, string recordDelimiter, bool append)
    {
        if (string.IsNullOrEmpty(fieldDelimiter))
        {
            throw new ArgumentException("fieldDelimiter cannot be empty or null", nameof(fieldDelimiter));
        }
        if (string.IsNullOrEmpty(recordDelimiter))
        {
            throw new ArgumentException("recordDelimiter cannot be empty or null", nameof(recordDelimiter));
        }
        if (fieldDelimiter == recordDelimiter)
        {
            throw new ArgumentException("recordDelimiter cannot be equal to the fieldDelimiter", nameof(recordDelimiter));
        }

        FieldDelimiter = fieldDelimiter;
        RecordDelimiter = recordDelimiter;
        UpdateFileName(filename);
        if (append && (SpreadsheetFile.Read(filepath) ?? SpreadsheetFile.Read(Path.Combine(DataFileDirectory, Filename))) is { } text) Load(text);
        foreach (var name in fieldNames ?? [])
        {
            if (!values.ContainsKey(name)) Add(name);
        }
    }

    public static string DataFileDirectory => DataManagement.PathForDataDirectory("DataFiles", create: true);

    /// <inheritdoc cref="FilePath.TimeStamp"/>
    public static string TimeStamp => FilePath.TimeStamp;

    public string Filename { get; private set; } = "";

    public string FieldDelimiter { get; }

    public string RecordDelimiter { get; }

    public int TotalRecordCount { get; private set; }

    /// <summary>The record, counted from 0, that values are written to and read from.</summary>
    public int CurrentRecordNumber { get; private set; }

    public int FieldCount => fieldNames.Count;

    public static string PrepareFileName(string filename)
    {
        var name = FilePath.SanitizeForFilename(filename.Replace("%T", TimeStamp), "NewDataFile");
        return name.EndsWith(FileExtensions.CSV, StringComparison.OrdinalIgnoreCase) ? name : name.AddCsvExtension();
    }

    /// <summary>Gives the table another file to be saved in, without reading that file.</summary>
    public void UpdateFileName(string filename)
    {
        Filename = PrepareFileName(filename);
        filepath = Path.Combine(PlayerData.IsTestRun ? CopyDirectory : DataFileDirectory, Filename);
    }

    public string? GetFieldName(int fieldNum) => HasField(fieldNum) ? fieldNames[fieldNum] : null;

    public bool AddField(string fieldName) => AddFields([fieldName]);

    /// <summary>Adds all the fields, or none when one is taken or holds a delimiter.</summary>
    public bool AddFields(IEnumerable<string> fieldNames)
    {
        string[] names = [.. fieldNames];
        if (names.Any(name => name.Contains(FieldDelimiter) || name.Contains(RecordDelimiter) || values.ContainsKey(name))) return false;

        foreach (var name in names) Add(name);
        return true;
    }

    public bool RemoveField(string fieldName)
    {
        headings.Remove(fieldName);
        return values.Remove(fieldName) && fieldNames.Remove(fieldName);
    }

    /// <summary>Removes all the fields, or none when one isn't there.</summary>
    public bool RemoveFields(IEnumerable<string> fieldNames)
    {
        string[] names = [.. fieldNames];
        if (!names.All(values.ContainsKey)) return false;

        foreach (var name in names) RemoveField(name);
        return true;
    }

    public bool AddValue(string fieldName, string value)
    {
        EnsureRoom(CurrentRecordNumber);
        if (!values.ContainsKey(fieldName) && !AddField(fieldName)) return false;

        var field = values[fieldName];
        Pad(field, CurrentRecordNumber);
        if (field.Count == CurrentRecordNumber) field.Add(value);
        else field[CurrentRecordNumber] = value;
        TotalRecordCount = Math.Max(TotalRecordCount, CurrentRecordNumber + 1);
        return true;
    }

    public bool AddValue(int fieldNum, string value) => HasField(fieldNum) && AddValue(fieldNames[fieldNum], value);

    public string GetValue(string fieldName) =>
        values.TryGetValue(fieldName, out var field) ? ValueOf(field, CurrentRecordNumber) : "";

    public string GetValue(int fieldNum) => HasField(fieldNum) ? GetValue(fieldNames[fieldNum]) : "";

    public void SetRecordNumber(int recordNumber)
    {
        EnsureRoom(recordNumber);
        CurrentRecordNumber = recordNumber;
    }

    public void NextRecord() => CurrentRecordNumber++;

    /// <summary>
    /// Writes the table to its file. One that another program keeps to itself is written as soon as that lets go; whoever opens the table until
    /// then gets it as it was saved. What somebody changes in the file meanwhile is kept beside it.
    /// </summary>
    public void Save()
    {
        EnsureRoom(TotalRecordCount);
        var text = new StringBuilder()
            .AppendJoin(FieldDelimiter, fieldNames.Select(name => headings.GetValueOrDefault(name, name))).Append(RecordDelimiter);
        for (var record = 0; record < TotalRecordCount; record++)
        {
            text.AppendJoin(FieldDelimiter, fieldNames.Select(name => ValueOf(values[name], record))).Append(RecordDelimiter);
        }
        try
        {
            SpreadsheetFile.Save(filepath, $"{text}");
        }
        catch (PathTooLongException failure)
        {
            throw new ScriptRuntimeException($"The name of this table is too long for a file: {Filename}", failure);
        }
    }

    /// <summary>The next test run begins with the study's tables again.</summary>
    internal static void ForgetCopies()
    {
        SpreadsheetFile.ForgetWaiting(CopyDirectory);
        if (!Directory.Exists(CopyDirectory)) return;
        try
        {
            Directory.Delete(CopyDirectory, recursive: true);
        }
        catch (Exception failure) when (FileReader.IsDiskFailure(failure))
        {
            Log.Warning($"The tables of the last test run are still there: {failure.Message}");
        }
    }

    private void Load(string text)
    {
        // Spreadsheets end lines as Windows does, or as old Macs did.
        if (RecordDelimiter == "\n") text = text.Replace("\r\n", "\n").Replace('\r', '\n');
        var records = text.Split(RecordDelimiter, StringSplitOptions.RemoveEmptyEntries);
        var header = records.FirstOrDefault()?.Split(FieldDelimiter) ?? [];
        var anonymous = header
            .Where(name => name.StartsWith(AnonFieldName))
            .Select(name => int.TryParse(name.AsSpan(AnonFieldName.Length), out var number) ? number : 0)
            .DefaultIfEmpty().Max();
        foreach (var heading in header)
        {
            if (!values.ContainsKey(heading))
            {
                Add(heading);
                continue;
            }
            Add($"{AnonFieldName}{++anonymous}");
            headings[fieldNames[^1]] = heading;
        }
        for (var record = 0; record < records.Length - 1; record++)
        {
            var cells = records[record + 1].Split(FieldDelimiter);
            while (FieldCount < cells.Length) Add($"{AnonFieldName}{++anonymous}");
            for (var field = 0; field < cells.Length; field++)
            {
                var column = values[fieldNames[field]];
                Pad(column, record);
                column.Add(cells[field]);
            }
        }

        CurrentRecordNumber = TotalRecordCount = Math.Max(records.Length - 1, 0);
    }

    private void Add(string fieldName)
    {
        values.Add(fieldName, []);
        fieldNames.Add(fieldName);
    }

    /// <summary>Scripts can write the numbers of records themselves, too.</summary>
    private void EnsureRoom(int record)
    {
        if (record < MostRecords || values.Values.Any(field => record <= field.Count)) return;
        throw new ScriptRuntimeException($"{record} is no record number: a data file holds at most {MostRecords} records.");
    }

    private bool HasField(int fieldNum) => fieldNum >= 0 && fieldNum < FieldCount;

    private static string ValueOf(List<string> field, int record) => record >= 0 && record < field.Count ? field[record] : "";

    private static void Pad(List<string> field, int length)
    {
        while (field.Count < length) field.Add("");
    }
}
