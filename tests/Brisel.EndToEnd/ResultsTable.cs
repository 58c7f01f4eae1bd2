using System.Text.Json;

namespace Brisel.EndToEnd;

/// <summary>The table that researchers make of their logs, with the program that docs/logs-to-table.md shows.</summary>
internal static class ResultsTable
{
    /// <param name="folder">Where the logs lie, or their copies.</param>
    /// <param name="file">What the table is called.</param>
    /// <returns>The cells of each row, by the names of their columns.</returns>
    public static Dictionary<string, string>[] Make(string folder, string battery, string file, out string said, bool decimalComma = false)
    {
        said = Ask(folder, battery, decimalComma);
        File.WriteAllText(
            Path.Combine(folder, "read.py"),
            $"import csv, json\nprint(json.dumps(list(csv.DictReader(open('{file}', encoding='utf-8-sig'), delimiter='{(decimalComma ? ';' : ',')}'))))");
        return JsonSerializer.Deserialize<Dictionary<string, string>[]>(Run(folder, "read.py"))!;
    }

    /// <returns>What the program says.</returns>
    public static string Ask(string folder, string battery, bool decimalComma = false)
    {
        var program = FirstStudyTests.GetCode("logs-to-table.md")[0].Replace("\"Two voices\"", $"\"{battery}\"");
        if (decimalComma) program = program.Replace("decimal_comma = False", "decimal_comma = True");
        File.WriteAllText(Path.Combine(folder, "table.py"), program);
        return Run(folder, "table.py");
    }

    private static string Run(string folder, string program)
    {
        using var python = Python.Start(folder, program);
        var faults = python.StandardError.ReadToEndAsync();
        var said = python.StandardOutput.ReadToEnd();
        Assert.Equal("", faults.Result);
        return said;
    }
}
