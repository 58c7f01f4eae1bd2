using System.Text.RegularExpressions;

namespace Quarl.Localization;

/// <summary>
/// A table of texts: a row for each key, a column for each language. Cells with commas stand in double quotes; a quote
/// within a text is written with a backslash.
/// </summary>
public sealed partial class CSVLoader(string csvFile)
{
    /// <summary>The tables that are built in.</summary>
    public static IEnumerable<string> Files => typeof(CSVLoader).Assembly.GetManifestResourceNames()
        .Where(name => name.Contains("Localization", StringComparison.Ordinal));

    public static CSVLoader LoadCSV(string filepath)
    {
        using var reader = new StreamReader(typeof(CSVLoader).Assembly.GetManifestResourceStream(filepath)
            ?? throw new FileNotFoundException("There is no such built-in table of texts.", filepath));
        return new CSVLoader(reader.ReadToEnd());
    }

    /// <summary>
    /// Adds the texts of the first column whose heading contains <paramref name="attributeId"/>. Keys that the dictionary
    /// knows keep their texts.
    /// </summary>
    public void GetDictionaryValues(string attributeId, Dictionary<string, string> dict)
    {
        var lines = csvFile.Split('\n');
        var column = Array.FindIndex(lines[0].Split(','), heading => heading.Contains(attributeId, StringComparison.Ordinal));
        if (column < 0) return;
        foreach (var line in lines)
        {
            var fields = Separator.Split(line.TrimEnd('\r'));
            if (column < fields.Length) dict.TryAdd(Clean(fields[0]), Clean(fields[column]));
        }
    }

    private static string Clean(string field) => Surroundings.Replace(field, "");

    /// <summary>A comma with an even number of quotes behind it.</summary>
    [GeneratedRegex("""
        ,(?=(?:[^"]*"[^"]*")*[^"]*\z)
        """)]
    private static partial Regex Separator { get; }

    /// <summary>Blanks and quotes in front of a text, and quotes behind it that aren't its own.</summary>
    [GeneratedRegex("""
        ^[ "]+|(?<!\\)"+\z
        """)]
    private static partial Regex Surroundings { get; }
}
