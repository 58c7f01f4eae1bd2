/*
 * Checks which types and members a script can reach through ClassRegistrar, and what happens when
 * it asks for others. The static constructor registers the nested sample types before a test runs,
 * and the tests share those registrations, since ClassRegistrar is used through static calls.
 * Tests with script text pass a body to Run, which compiles it as a function and executes it, so
 * an exception may come from either step.
 */
namespace Quarl.Scripting.Tests;

public class ClassRegistrarTests
{
    static ClassRegistrarTests()
    {
        ClassRegistrar.TryRegisterClass<Host>(limited: false);
        // Narrow is a static class, which C# does not accept as a type argument, so it goes in as
        // a Type. Scripts know it as Limited, while error messages still say Narrow.
        ClassRegistrar.TryRegisterClass(typeof(Narrow), "Limited");
        ClassRegistrar.TryRegisterClass<Adapter>();
        ClassRegistrar.TryRegisterClass<Colour>();
    }

    [Fact]
    public void The_first_to_claim_a_name_keeps_it()
    {
        // Host is already registered under its own name, so a second name is refused and "Other"
        // stays unknown. Guid fails for the opposite reason: the name "int" is taken. "Int" finds
        // nothing because case counts.
        Assert.False(ClassRegistrar.TryRegisterClass<Host>("Other"));
        Assert.False(ClassRegistrar.TryRegisterClass<Guid>("int"));
        Assert.Null(ClassRegistrar.LookUpClass("Other"));
        Assert.Null(ClassRegistrar.LookUpClass("Int"));
        Assert.Equal(typeof(List<>), ClassRegistrar.LookUpClass("List"));
        Assert.Equal(typeof(System.Collections.IList), ClassRegistrar.LookUpClass("IList"));
    }

    [Theory]
    [InlineData(typeof(double), "double")]
    [InlineData(typeof(List<string>), "List<string>")]
    [InlineData(typeof(Dictionary<string, List<int>>), "Dictionary<string, List<int> >")]
    [InlineData(typeof(int[]), "int[]")]
    public void Names_a_type_as_scripts_write_it(Type type, string name)
    {
        Assert.Equal(name, ClassRegistrar.NameOf(type));
        // Declaring a variable proves that the name can be read back as a type. The space in
        // "List<int> >" keeps the closing brackets from forming the shift operator >>.
        Assert.Null(Run<object?>($"{name} value; return null;"));
    }

    /// <summary>
    /// Overloads are chosen by widening: 1F goes to double because float does not widen to long,
    /// while 'a' is a string and Colour.Red an enumeration value, so both fall to object. Heir
    /// returns a Child, which the static constructor does not register, yet Name is found on it.
    /// </summary>
    [Theory]
    [InlineData("Host.Pick(1)", "long")]
    [InlineData("Host.Pick(1F)", "double")]
    [InlineData("Host.Pick('a')", "object")]
    [InlineData("Host.Pick(Colour.Red)", "object")]
    [InlineData("Host.Of<int>(3)", "Int32 3")]
    [InlineData("Host.Limit * 2", "14")]
    [InlineData("new Host().Name + new Host().Length", "host4")]
    [InlineData("new List<int>() { 1, 2 }.Count", "2")]
    [InlineData("new DepletableList<int>().AutoRefill", "False")]
    [InlineData("(5.0).ToString('F2')", "5.00")]
    [InlineData("double.IsNaN(NaN)", "True")]
    [InlineData("Colour.Red", "Red")]
    [InlineData("Limited.Open()", "open")]
    [InlineData("Adapter.Greet()", "hello")]
    [InlineData("Host.Heir().Name", "host")]
    public void Finds_members(string expression, string expected) =>
        Assert.Equal(expected, Run<object>($"return {expression};").ToString());

    /// <summary>
    /// Type arguments are not inferred, so Of(3) fails where Of&lt;int&gt;(3) works. Either(1, 2)
    /// fits both overloads equally well, with one exact and one widened argument each. Count
    /// belongs to ICollection, so it is not found on IList, and GetType is not found on Adapter
    /// because only object declares it.
    /// </summary>
    [Theory]
    [InlineData("return Host.Pick(null, 1);", "Type \"Host\" has no registered static method \"Pick\"")]
    [InlineData("return Host.Text(null);", "Type \"Host\" has no registered static method \"Text\"")]
    [InlineData("return Host.Of(3);", "Type \"Host\" has no registered static method \"Of\"")]
    [InlineData("return Host.Either(1, 2);", "Ambiguous match found.")]
    [InlineData("return Math.Sqrt(Colour.Red);", "Type \"Math\" has no registered static method \"Sqrt\"")]
    [InlineData("TimeSpan t; t *= Colour.Red;", "no static method overload for op_Multiply which takes types TimeSpan, Colour")]
    [InlineData("return Limited.Shut();", "Type \"Narrow\" has no registered static method \"Shut\"")]
    [InlineData("return new Adapter().GetType();", "Type \"Adapter\" has no registered method \"GetType\"")]
    [InlineData("return 'a'.AsSpan();", "Type \"String\" has no registered method \"AsSpan\"")]
    [InlineData("IList l; return l.Count;", "Type \"IList\" has no registered member \"Count\"")]
    [InlineData("return Colour.Blue;", "does not have a Blue value. Valid values: {Red, Green}")]
    [InlineData("Host h; h.Length = 3;", "Expression before Assignment operator must be modifiable: h")]
    [InlineData("Host h; h.Name;", "Expected an executable expression, but found: ")]
    public void Refuses_what_is_not_registered(string body, string message) =>
        Assert.Contains(message, Assert.Throws<ScriptParsingException>(() => Run<object>(body)).Message);

    [Fact]
    public void Writes_members_and_arguments()
    {
        Assert.Equal("ab5", Run<string>("Host h = new Host(); h.Name = 'a'; h.Name += 'b'; h.Field = 4; h.Field++; return h.Name + h.Field;"));
        // A compound assignment must evaluate its index once. The first all[i++] adds 3 to element
        // 0 and leaves i at 1, element 1 then counts to 1, and all[i--] turns its "a" into "ab",
        // which gives host3ab1.
        Assert.Equal("host3ab1", Run<string>(
            "Host[] all = new Host[] { new Host(), new Host() }; all[1].Name = 'a'; int i = 0; all[i++].Field += 3; all[i].Field++; "
            + "all[i--].Name += 'b'; return all[0].Name + all[0].Field + all[1].Name + all[1].Field;"));
        // Change sets y to 2 + 2 = 4 and then leaves x at 3, so 7 shows that both arguments were
        // written back.
        Assert.Equal(7, Run<int>("int x = 2; int y; Host.Change(ref x, out y); return x + y;"));
    }

    /// <summary>
    /// The messages must match exactly, so an exception thrown by host code has to arrive without a
    /// wrapper around it.
    /// </summary>
    [Theory]
    [InlineData("Host h; return h.Name;", "Non-static method requires a target.")]
    [InlineData("Host.Limit = 3;", "Cannot set a constant field.")]
    [InlineData("Host.Fail();", "from the host")]
    public void Fails_like_the_host_does(string body, string message) =>
        Assert.Equal(message, Assert.ThrowsAny<Exception>(() => Run<object>(body)).Message);

    private static T Run<T>(string body)
    {
        var script = ScriptParser.LexAndParseScript($"object Run() {{ {body} }}");
        return script.ExecuteFunction<T>("Run", script.PrepareScript(new GlobalRuntimeContext()));
    }

    public enum Colour
    {
        Red, Green,
    }

    public class Host
    {
        public const int Limit = 7;

        public int Field;

        /// <summary>
        /// Scripts assign this property although its setter is private.
        /// </summary>
        public string Name { get; private set; } = "host";

        public int Length => Name.Length;

        public static string Pick(long value) => "long";

        public static string Pick(double value) => "double";

        public static string Pick(object value) => "object";

        public static string Text(string value) => value;

        public static string Of<T>(T value) => $"{typeof(T).Name} {value}";

        public static string Either(int left, long right) => "";

        public static string Either(long left, int right) => "";

        public static void Change(ref int changed, out int made) => made = changed++ + 2;

        public static Child Heir() => new();

        public static void Fail() => throw new InvalidOperationException("from the host");
    }

    public class Child : Host;

    [ScriptingAccess]
    public class Adapter
    {
        public static string Greet() => "hello";
    }

    public static class Narrow
    {
        [ScriptingAccess]
        public static string Open() => "open";

        public static string Shut() => "shut";
    }
}
