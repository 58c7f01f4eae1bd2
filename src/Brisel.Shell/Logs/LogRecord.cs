using System.Collections;
using System.Text.Json.Nodes;

namespace Brisel.Shell;

/// <summary>One value of a record, as researchers read it.</summary>
/// <param name="Unit">Empty where there is none.</param>
public sealed record LogField(string Name, string Unit, string Meaning);

/// <summary>
/// A kind of record in a log: each of its fields with what it means. What is declared here is what is written, and
/// <see cref="Codebook"/> makes the researchers' page from it.
/// </summary>
public abstract class LogRecord(string log, string meaning)
{
    private protected readonly List<LogField> fields = [];

    /// <summary>The name of the log that holds such records.</summary>
    public string Log => log;

    /// <summary>When such a record is written.</summary>
    public string Meaning => meaning;

    public IReadOnlyList<LogField> Fields => fields;
}

/// <typeparam name="T">What the values are taken from.</typeparam>
/// <example>
/// <code>
/// private static readonly LogRecord&lt;Answer&gt; Trial = new("DigitSpan", "Written after each sequence.")
/// {
///     { "Length", "digits", "How many digits were shown.", answer => answer.Digits.Length },
///     { "IsCorrect", "Whether all of them came back in their order.", answer => answer.IsCorrect },
/// };
/// </code>
/// </example>
public sealed class LogRecord<T> : LogRecord, IEnumerable
{
    private readonly List<Func<T, JsonNode?>> values = [];

    /// <param name="log">The name of the log that holds such records.</param>
    /// <param name="meaning">When such a record is written.</param>
    public LogRecord(string log, string meaning) : base(log, meaning)
    {
    }

    /// <summary>Fields that several kinds of records have in common.</summary>
    public LogRecord() : base("", "")
    {
    }

    public void Add(string name, string meaning, Func<T, JsonNode?> value) => Add(name, "", meaning, value);

    public void Add(string name, string unit, string meaning, Func<T, JsonNode?> value)
    {
        fields.Add(new(name, unit, meaning));
        values.Add(value);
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
        for (var i = 0; i < values.Count; i++) record[Fields[i].Name] = values[i](source);
        return record;
    }

    IEnumerator IEnumerable.GetEnumerator() => Fields.GetEnumerator();
}
