/*
 * Checks the store that holds the variables of scripts by name. A name keeps the type of its first
 * declaration, and later values are converted to it or refused. xUnit builds a new instance of the
 * class for each test, so each one starts with an empty context and declares what it needs first.
 */
namespace Quarl.Scripting.Tests;

/// <summary>The variables that the app shares with scripts.</summary>
public class RuntimeContextTests
{
    private readonly GlobalRuntimeContext context = new();

    [Fact]
    public void A_variable_keeps_the_type_it_was_declared_with()
    {
        context.AddOrSetValue("gain", typeof(double), 2.5);
        // The type passed here doesn't redeclare gain: the int 3 widens to the stored double, and
        // so does the float below.
        context.AddOrSetValue("gain", typeof(int), 3);
        Assert.Equal(3.0, context.GetRawValue("gain"));

        context.SetExistingValue("gain", 4f);
        Assert.Equal(4.0, context.GetExistingValue<double>("gain"));
        Assert.Equal(typeof(double), context.GetValueType("gain"));
    }

    [Fact]
    public void What_does_not_fit_is_refused_and_changes_nothing()
    {
        context.AddOrSetValue("count", typeof(int), 3);

        AssertFails("Value count set as String when it was Int32", () => context.AddOrSetValue("count", typeof(string), "4"));
        AssertFails("Value count set as Double when it's Int32", () => context.SetExistingValue("count", 4.0));
        AssertFails("Value count set as NullLiteralToken when it's Int32", () => context.SetExistingValue("count", null));
        AssertFails("Value count retrieved as String when it's Int32", () => context.GetExistingValue<string>("count"));
        AssertFails("Variable level was requested but never declared.", () => context.GetExistingValue<int>("level"));
        AssertFails("Variable level was set but never declared.", () => context.SetExistingValue("level", 1));
        // Still 3 after the refused writes. Reading an int as double widens it, while reading it
        // as string was refused above.
        Assert.Equal(3.0, context.GetExistingValue<double>("count"));
        Assert.False(context.VariableExists("level"));

        static void AssertFails(string message, Action action) =>
            Assert.Equal(message, Assert.Throws<ScriptRuntimeException>(action).Message);
    }

    /// <summary>Trial logs hold this image; its numbers have always had 15 and 7 digits.</summary>
    [Fact]
    public void The_logs_see_every_variable_as_text()
    {
        context.AddOrSetValue("ok", typeof(bool), true);
        // In full this is 0.30000000000000004; 15 digits round it to 0.3.
        context.AddOrSetValue("sum", typeof(double), 0.1 + 0.2);
        context.AddOrSetValue("third", typeof(float), 1f / 3);
        context.AddOrSetValue("small", typeof(double), 0.00001);
        context.AddOrSetValue("big", typeof(double), 1e15);
        context.AddOrSetValue("day", typeof(DayOfWeek), DayOfWeek.Friday);
        context.AddOrSetValue("name", typeof(string), null);
        context.AddOrSetValue("answers", typeof(List<string>), new List<string> { "Yes, often", "Señor" });
        context.AddOrSetValue("scores", typeof(Dictionary<string, int[]>), new Dictionary<string, int[]> { ["a"] = [1, 2] });

        // GetValue<string> would throw on a number or array node, so lists and dictionaries must
        // also arrive as strings, with JSON inside.
        Assert.Equal(
            """ok=True, sum=0.3, third=0.3333333, small=1E-05, big=1E+15, day=Friday, name=, answers=["Yes, often","Señor"], scores={"a":["1","2"]}""",
            string.Join(", ", context.Serialize().Select(member => $"{member.Key}={member.Value!.GetValue<string>()}")));
    }
}
