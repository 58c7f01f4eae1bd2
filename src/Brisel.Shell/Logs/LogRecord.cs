using System.Collections;
using System.Text.Json.Nodes;

namespace Brisel.Shell;

/// <summary>One value of a record, as researchers read it.</summary>
/// <param name="Unit">Empty where there is none.</param>
/// <param name="MayBeMissing">Whether its record says when the value only stands where there is none.</param>
public sealed record LogField(string Name, string Unit, string Meaning, bool MayBeMissing);

/// <summary>
/// A kind of record in a log: each of its fields with what it means. What is declared here is what is written, and
/// <see cref="Codebook"/> makes the researchers' page from it.
/// </summary>
public abstract class LogRecord(string log, string meaning)
{
    /// <summary>The name of the last field, in records that have numbers which mean nothing.</summary>
    private const string NotMeasured = "NotMeasured";

    private protected readonly List<LogField> fields = [];

    /// <summary>The name of the log that holds such records.</summary>
    public string Log => log;

    /// <summary>When such a record is written.</summary>
    public string Meaning => meaning;

    public IReadOnlyList<LogField> Fields => fields;

    /// <summary>Goes on with the fields of another record. They replace those whose names they have.</summary>
    internal static void Append(JsonObject record, JsonObject more)
    {
        string[] unmeasured = [.. FindUnmeasured(record), .. FindUnmeasured(more)];
        foreach (var (name, value) in more) record[name] = value?.DeepClone();
        MarkUnmeasured(record, unmeasured);
    }

    /// <summary>Says which numbers of a record only stand where nothing was measured.</summary>
    internal static void MarkUnmeasured(JsonObject record, IReadOnlyCollection<string> names)
    {
        record.Remove(NotMeasured);
        if (names.Count > 0) record[NotMeasured] = new JsonArray([.. names]);
    }

    private static IEnumerable<string> FindUnmeasured(JsonObject record) =>
        record[NotMeasured]?.AsArray().Select(name => name!.GetValue<string>()) ?? [];
}

/// <typeparam name="T">What the values are taken from.</typeparam>
/// <example>
/// <code>
/// private static readonly LogRecord&lt;Answer&gt; Trial = new("DigitSpan", "Written after each sequence.")
/// {
///     { "Length", "digits", "How many digits were shown.", answer => answer.Digits.Length },
///     { "IsCorrect", "Whether all of them came back in their order.", answer => answer.IsCorrect },
///     { "ReactionTime", "ms", "When the first digit came; 0 without any.", answer => answer.Time, answer => answer.Digits.Length > 0 },
/// };
/// </code>
/// </example>
public sealed class LogRecord<T> : LogRecord, IEnumerable
{
    private readonly List<(Func<T, JsonNode?> Read, Func<T, bool>? IsMeasured)> values = [];

    /// <param name="log">The name of the log that holds such records.</param>
    /// <param name="meaning">When such a record is written.</param>
    public LogRecord(string log, string meaning) : base(log, meaning)
    {
    }

    /// <summary>Fields that several kinds of records have in common.</summary>
    public LogRecord() : base("", "")
    {
    }

    /// <inheritdoc cref="Add(string, string, string, Func{T, JsonNode?}, Func{T, bool}?)"/>
    public void Add(string name, string meaning, Func<T, JsonNode?> value, Func<T, bool>? isMeasured = null) =>
        Add(name, "", meaning, value, isMeasured);

    /// <param name="isMeasured">
    /// Whether the value is one. A number that only stands where there is none, as an average of nothing, looks like a result, so the record
    /// says which are none.
    /// </param>
    public void Add(string name, string unit, string meaning, Func<T, JsonNode?> value, Func<T, bool>? isMeasured = null)
    {
        fields.Add(new(name, unit, meaning, isMeasured is not null));
        values.Add((value, isMeasured));
    }

    /// <summary>Goes on with all fields of another kind.</summary>
    public void Add(LogRecord<T> others)
    {
        fields.AddRange(others.fields);
        values.AddRange(others.values);
    }

    public JsonObject Of(T source)
    {
        var record = new JsonObject();
        for (var i = 0; i < values.Count; i++) record[Fields[i].Name] = values[i].Read(source);
        MarkUnmeasured(record, [.. fields.Where((_, i) => values[i].IsMeasured?.Invoke(source) == false).Select(field => field.Name)]);
        return record;
    }

    /// <summary>A record that ends with fields of another kind.</summary>
    public JsonObject Of<TMore>(T source, LogRecord<TMore> more, TMore moreSource)
    {
        var record = Of(source);
        Append(record, more.Of(moreSource));
        return record;
    }

    IEnumerator IEnumerable.GetEnumerator() => Fields.GetEnumerator();
}
