using System.Text.RegularExpressions;
using Quarl.Scripting;

namespace Brisel.EndToEnd;

/// <summary>What the page for researchers says about scripts is true.</summary>
public sealed partial class ScriptPageTests : IDisposable
{
    private static readonly string Page = File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "scripts.md"));

    private readonly NewDevice device = new(1280, 800);

    public static TheoryData<string> Examples => [.. Blocks().Matches(Page).Select(match => match.Groups[1].Value)];

    public static TheoryData<string, string> Surprises
    {
        get
        {
            TheoryData<string, string> rows = [];
            foreach (Match row in Results().Matches(Page[Page.IndexOf("## Surprises")..])) rows.Add(row.Groups[1].Value, row.Groups[2].Value);
            return rows;
        }
    }

    public void Dispose() => device.Dispose();

    [Theory]
    [MemberData(nameof(Examples))]
    public void Its_examples_run(string text)
    {
        GlobalRuntimeContext battery = new();
        battery.AddOrSetValue("sleep", typeof(int), 5);
        var script = ScriptParser.LexAndParseScript(text, new FunctionSignature("Run"));
        script.ExecuteFunction<object?>("Run", script.PrepareScript(battery));
    }

    [Theory]
    [MemberData(nameof(Surprises))]
    public void Its_surprises_happen(string expression, string result)
    {
        var script = ScriptParser.LexAndParseScript($"string Run() {{ return \"\" + ({expression}); }}", new FunctionSignature("Run", typeof(string)));
        Assert.Equal(result, script.ExecuteFunction<string>("Run", script.PrepareScript(new())));
    }

    [GeneratedRegex("```\n(.*?)```", RegexOptions.Singleline)]
    private static partial Regex Blocks();

    [GeneratedRegex(@"^\| `([^`]+)` \| `([^`]+)` \|", RegexOptions.Multiline)]
    private static partial Regex Results();
}
