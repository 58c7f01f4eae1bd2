/*
 * Takes the examples and the table of expressions out of scripts.md with regular expressions and
 * runs them through ScriptParser, so that the page can't drift away from what scripts do. The last
 * test goes the other way: it collects by reflection what ClassRegistrar offers and looks for
 * those names on the page. A change to the layout of the page can therefore change what is tested.
 */
using System.Reflection;
using System.Text.RegularExpressions;
using Quarl.Scripting;

namespace Brisel.EndToEnd;

/// <summary>What the page for researchers says about scripts is true.</summary>
public sealed partial class ScriptPageTests : IDisposable
{
    /// <summary>
    /// Static, because the rows of the theories are made from it before there is an instance.
    /// </summary>
    private static readonly string Page = File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "scripts.md"));

    /// <summary>
    /// Begins the app before each test, as xUnit makes a new instance for each.
    /// </summary>
    private readonly NewDevice device = new(1280, 800);

    public static TheoryData<string> Examples => [.. Blocks().Matches(Page).Select(match => match.Groups[1].Value)];

    public static TheoryData<string, string> Expressions
    {
        get
        {
            TheoryData<string, string> rows = [];
            foreach (Match row in Results().Matches(Page)) rows.Add(row.Groups[1].Value, row.Groups[2].Value);
            return rows;
        }
    }

    public void Dispose() => device.Dispose();

    [Theory]
    [MemberData(nameof(Examples))]
    public void Its_examples_run(string text)
    {
        // PrepareScript hands these variables to the example, as a battery would.
        GlobalRuntimeContext battery = new();
        battery.AddOrSetValue("sleep", typeof(int), 5);
        battery.AddOrSetValue("answers", typeof(List<string>), new List<string> { "Often", "Never" });
        var script = ScriptParser.LexAndParseScript(text, new FunctionSignature("Run"));
        Assert.Null(script.FindMisreading());
        script.ExecuteFunction<object?>("Run", script.PrepareScript(battery));
    }

    [Theory]
    [MemberData(nameof(Expressions))]
    public void Its_expressions_give_what_it_says(string expression, string result)
    {
        // Joining to an empty text makes the value comparable with the page's cell. The brackets
        // keep the expression whole: as in C#, 1 + 2 would otherwise be joined to 12 instead of
        // giving 3.
        var script = ScriptParser.LexAndParseScript($"string Run() {{ return \"\" + ({expression}); }}", new FunctionSignature("Run", typeof(string)));
        Assert.Equal(result, script.ExecuteFunction<string>("Run", script.PrepareScript(new())));
    }

    /// <summary>Of the types of C#, the page has the names only.</summary>
    [Fact]
    public void It_lists_all_that_scripts_can_call()
    {
        var types = ClassRegistrar.Names.Select(name => (Name: name, Type: ClassRegistrar.LookUpClass(name)!)).ToArray();
        // Inherited members, indexers, accessors and operators don't count, nor do names that end
        // in Enumerator.
        var members =
            from type in types
            where !type.Type.Namespace!.StartsWith("System")
            from member in type.Type.GetMembers(BindingFlags.Public | BindingFlags.Static | BindingFlags.Instance | BindingFlags.DeclaredOnly)
            where member is PropertyInfo { Name: not "Item" } or FieldInfo or MethodInfo { IsSpecialName: false }
            where !member.Name.EndsWith("Enumerator")
            select member.Name;
        // Names count where they stand in inline code: `Foo.Bar()` gives Foo and Bar, while a name
        // in plain text is still missing.
        var code = Code().Matches(Page).SelectMany(match => Words().Matches(match.Value)).Select(word => word.Value).ToHashSet();
        // Compared with an empty list, so that a failure names what the page lacks.
        Assert.Equal([], types.Select(type => type.Name).Concat(members).Distinct().Where(name => !code.Contains(name)));
    }

    /// <summary>
    /// Singleline lets the dot run over line ends, and the lazy match stops at the next fence
    /// instead of the last one.
    /// </summary>
    [GeneratedRegex("```\n(.*?)```", RegexOptions.Singleline)]
    private static partial Regex Blocks();

    /// <summary>
    /// Takes table rows whose first two cells are wholly code, which leaves out the heading and the
    /// line below it.
    /// </summary>
    [GeneratedRegex(@"^\| `([^`]+)` \| `([^`]+)` \|", RegexOptions.Multiline)]
    private static partial Regex Results();

    [GeneratedRegex("`[^`\n]+`")]
    private static partial Regex Code();

    [GeneratedRegex(@"\w+")]
    private static partial Regex Words();
}
