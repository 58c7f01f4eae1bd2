using System.Reflection;
using System.Text;

namespace Brisel.Shell;

/// <summary>Explains to researchers what the logs hold, from the records that the tasks declare.</summary>
public static class Codebook
{
    /// <summary>All kinds of records that a project declares.</summary>
    public static IEnumerable<LogRecord> RecordsIn(Assembly project) =>
        from type in project.GetTypes()
        where !type.ContainsGenericParameters
        from field in type.GetFields(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic)
        where field.FieldType.IsAssignableTo(typeof(LogRecord))
        orderby type.FullName, field.MetadataToken
        let record = (LogRecord)field.GetValue(null)!
        where record.Log.Length > 0
        select record;

    /// <summary>The records as a page in Markdown, a table for each kind.</summary>
    public static string Write(IEnumerable<LogRecord> records)
    {
        var page = new StringBuilder();
        foreach (var log in records.GroupBy(record => record.Log).OrderBy(log => log.Key, StringComparer.Ordinal))
        {
            page.Append($"\n## {log.Key}\n");
            foreach (var record in log)
            {
                page.Append($"\n{record.Meaning}\n\n| Field | Unit | Meaning |\n|---|---|---|\n");
                foreach (var field in record.Fields) page.Append($"| `{field.Name}` | {field.Unit} | {field.Meaning} |\n");
            }
        }
        return page.ToString();
    }
}
