using System.Text.Json;

namespace Brisel.EndToEnd;

/// <summary>The table that researchers make of their logs, with the program that docs/logs-to-table.md shows.</summary>
internal static class ResultsTable
{
    /// <param name="folder">Where the logs lie, or their copies.</param>
    /// <returns>The cells of each row, by the names of their columns.</returns>
    public static Dictionary<string, string>[] Make(string folder, string battery, out string said)
    {
        File.WriteAllText(Path.Combine(folder, "table.py"), FirstStudyTests.GetCode("logs-to-table.md")[0].Replace("\"Two voices\"", $"\"{battery}\""));
        File.WriteAllText(Path.Combine(folder, "read.py"), "import csv, json\nprint(json.dumps(list(csv.DictReader(open('table.csv', encoding='utf-8-sig')))))");
        said = Run(folder, "table.py");
        return JsonSerializer.Deserialize<Dictionary<string, string>[]>(Run(folder, "read.py"))!;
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
