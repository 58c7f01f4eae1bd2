/*
 * Runs short statement bodies through the script parser and interpreter: Run wraps each in a
 * script function, parses it and executes it. Accepted bodies are judged by the text of the
 * returned value, refused ones by exception type and exact message, so rewording an error breaks
 * its row. The rows also pin where scripts differ from C#. A chosen case does not run on into the
 * next, integer division by zero gives 0, and ^= is a power on double (2 and 10 give 1024) but
 * exclusive or on int (6 and 3 give 5). Compound assignment wraps to the variable's type, so byte
 * 250 plus 10 gives 4.
 */
namespace Quarl.Scripting.Tests;

/// <summary>Statements as they stand in a function body.</summary>
public class StatementTests
{
    /// <summary>Bodies of a function without parameters, and the text of what it returns.</summary>
    [Theory]

    // Loops and what leads out of them.
    [InlineData("int n = 0; int m = 9; for (; n < 3; n++, m--) ; return n * 10 + m;", "36")]
    [InlineData("int n = 0; for (int i = 0; i < 5; i++) { if (i == 2) continue; if (i == 4) break; n++; } return n;", "3")]
    [InlineData("int n = 0; for (int i = 0; i < 3; i++) { int fresh; fresh += i; n += fresh; } return n;", "3")]
    [InlineData("int n = 0; for (int i = 0; i < 2; i++) n++; for (int i = 0; i < 2; i++) n++; return n;", "4")]
    [InlineData("string s; foreach (char c in 'abc') { if (c == 98) continue; s += c; } return s;", "ac")]
    [InlineData("double sum; foreach (double d in new List<int>() { 1, 2 }) sum += d / 2; return sum;", "1.5")]
    [InlineData("foreach (object o in new object[] { 1, 'a', null }) if (o == null) return 'null'; return '';", "null")]
    [InlineData("foreach (int i in new int[0]) return 1; return 2;", "2")]
    [InlineData("return Depth(2);", "001101")]

    // Switches.
    [InlineData("int a = 0; switch (1) { case 1: a = 1; case 2: a = 2; } return a;", "1")]
    [InlineData("int a = 0; switch (2) { case 1: case 2: a = 1; default: a = 2; } return a;", "1")]
    [InlineData("int a = 0; switch (3) { default: case 1: a = 1; } return a;", "1")]
    [InlineData("int a = 5; switch (3) { case 1: a = 1; } return a;", "5")]
    [InlineData("switch ('b') { case 'a': return 1; case 'b': return 2; } return 3;", "2")]
    [InlineData("int n; for (int i = 0; i < 3; i++) { switch (i) { case 1: break; case 2: continue; } n += i; } return n;", "1")]
    [InlineData("object o = 1.0; switch (o) { case 1: return 'int'; case 1.0: return 'double'; } return '';", "double")]

    // Declarations and assignments.
    [InlineData("byte small = 255; sbyte least = 127; return small + least;", "382")]
    [InlineData("const byte small = 200; const double half = 1; return half / 2 + small;", "200.5")]
    [InlineData("TimeSpan none; return none;", "00:00:00")]
    [InlineData("decimal none; return none + 1;", "1")]
    [InlineData("IEnumerable items = new List<int>() { 1 }; object o = items; return o == items;", "True")]
    [InlineData("bool ok = false; ok &= Fail(); ok = true; ok |= Fail(); ok &= false; return ok;", "False")]
    [InlineData("string s; s += 5; s += 'a'; string none; s += none; return s;", "5a")]
    public void Runs(string body, string expected) => Assert.Equal(expected, Run(body)?.ToString());

    /// <summary>A place, a compound assignment to it, and what then stands there.</summary>
    [Theory]
    [InlineData("int x = 7", "x -= -3", "10")]
    [InlineData("int x = 7", "x /= 0", "0")]
    [InlineData("int x = 7", "x %= 0", "7")]
    [InlineData("int x = -2147483647", "x -= 2", "2147483647")]
    [InlineData("int x = 1", "x <<= 33", "2")]
    [InlineData("int x = -8", "x >>= 1", "-4")]
    [InlineData("int x = 6", "x ^= 3", "5")]
    [InlineData("byte x = 250; byte y = 10", "x += y", "4")]
    [InlineData("sbyte x = -128; sbyte y = -1", "x /= y", "-128")]
    [InlineData("ushort x = 65535; byte y = 4", "x >>= y", "4095")]
    [InlineData("long x = 1", "x <<= 33", "8589934592")]
    [InlineData("uint x = 6U; uint y = 3U", "x &= y", "2")]
    [InlineData("uint x = 6U; uint y = 3U", "x -= -y", "9")]
    [InlineData("float x = 1", "x /= 3", "0.33333334")]
    [InlineData("double x = 1", "x /= 0", "Infinity")]
    [InlineData("double x = 2", "x ^= 10", "1024")]
    [InlineData("decimal x = 1", "x *= 3", "3")]
    [InlineData("DateTime x; TimeSpan day = TimeSpan.FromDays(1)", "x += day", "01/02/0001 00:00:00")]
    [InlineData("List<double> x = new List<double>() { 1.5 }", "x[0] *= 2", "3", "x[0]")]
    public void Assigns_in_place(string declaration, string assignment, string expected, string place = "x") =>
        Assert.Equal(expected, Run($"{declaration}; {assignment}; return {place};")?.ToString());

    /// <summary>
    /// Bodies refused with a parsing error, the zero-based column reported, and the message that
    /// follows the position. The column may mark the statement instead of the bad token: a
    /// non-boolean if condition is reported at the if, column 0, but an empty for condition at its
    /// second semicolon, column 6. Initialisers and later assignments follow different rules: byte
    /// b = 256 fails on range, while b = 200 fails on type, since the literal is an Int32 even
    /// though 200 would fit. A break inside a case compiles only when a loop encloses the switch.
    /// </summary>
    [Theory]
    [InlineData("if (true) ;", 0, "No statement returned for If block: if")]
    [InlineData("if (1) return 1;", 0, "Condition of if statement is not a boolean value: type Int32")]
    [InlineData("while (1) ;", 0, "ContinueExpression of while statement is not a boolean value: type Int32")]
    [InlineData("for (;;) ;", 6, "Expected a Value expression, but found: ")]
    [InlineData("else return 1;", 0, "Unpaired Else token: else")]
    [InlineData("if (true) return 1; else if (true) int x = 1; else x = 2;", 51, "Unidentified Identifier: x on line 1")]
    [InlineData(": ;", 0, "Statement cannot begin with a Colon.")]
    [InlineData("global int x;", 0, "Global variable declarations invalid in local context.  Put them outside classes and methods.")]
    [InlineData("case 1: ;", 0, "A Statement cannot begin with this keyword: case")]
    [InlineData("int a, b;", 4, "Invalid variable declaration: System.Int32 a ,")]
    [InlineData("int a = 1, b = 2;", 9, "Expected Semicolon but found: ,")]
    [InlineData("void x;", 0, "Cannot declare a member of type Void")]
    [InlineData("byte b = 256;", 5, "Value 256 is out of range for b of type Byte")]
    [InlineData("byte b; b = 200;", 10, "Assignment operator has an incompatible type for Byte variable: type Int32")]
    [InlineData("int x = 1.5;", 4, "Incompatible type in declaration.  Expected type Int32, Received Double")]
    [InlineData("const int x;", 6, "const variable declared without a value.  What is the point?")]
    [InlineData("int n; const int m = n;", 17, "Constants cannot be initialized with non-constant values.")]
    [InlineData("const x = 1;", 0, "The Const keyword can only appear at the start of a declaration: const")]
    [InlineData("switch (1) { }", 13, "Entered Switch condition body without condition labels.")]
    [InlineData("switch (1) { case 1: case 1: ; }", 31, "Multiple instances of case 1 found in switch statement.")]
    [InlineData("switch (1) { default: ; default: ; }", 33, "Multiple instances of default found for switch statement.")]
    [InlineData("long l; switch (l) { case 1: ; }", 29, "Unable to assign switch case value 1 of type System.Int32 to switch value type System.Int64")]
    [InlineData("switch (1) { case -1: ; }", 18, "Expected LiteralToken but found: -")]
    [InlineData("switch (1) { case 1: break; }", 21, "Unable to use control keyword Break here.  No Loop present in parent contexts.")]
    [InlineData("foreach (int i in 5) ;", 0, "Collection of ForEach statement is not an Enumerable collection: Int32")]
    [InlineData("foreach (string s in new List<int>()) ;", 0, "Collection items of type (Int32) not assignable to declared item type: String")]
    [InlineData("int x; x += 2.5;", 9, "Assignee x for Operator PlusEquals is not a numerical value: type Int32")]
    [InlineData("double x; x <<= 2.5;", 12, "Operator BitwiseLeftShiftEquals requires the argument be an integral type. Received System.Double.")]
    [InlineData("bool x; x &= 1;", 10, "Right Argument 1 of Operator &= is not a bool.")]
    [InlineData("TimeSpan x; x *= x;", 14, "Type TimeSpan has no static method overload for op_Multiply which takes types TimeSpan, TimeSpan")]
    public void Refuses_to_compile(string body, int column, string message)
    {
        // Assert.Throws accepts this exact type only, so a body that parses and then fails with
        // ScriptRuntimeException does not pass here.
        var exception = Assert.Throws<ScriptParsingException>(() => Run(body));

        // The line is fixed at 1 because lines count from 0 and Run puts the body on the second
        // line of the script. That holds only while every row is a single line; the column then
        // equals the index into the row's text, as in "byte b = 256;", where 5 is the position of
        // b.
        Assert.Equal($"Script parsing exception on Line 1, Column {column}: {message}", exception.Message);
    }

    /// <summary>
    /// Bodies that end in ScriptRuntimeException, whose message is compared whole and carries no
    /// line or column. Small differences decide which of the two exceptions appears: x &lt;&lt;=
    /// 2.5 on a double is a parsing error, while x &lt;&lt;= y on two longs fails here. Likewise an
    /// unassigned string variable can be appended in Runs and adds nothing, but the literal null is
    /// rejected.
    /// </summary>
    [Theory]
    [InlineData("for (continue; true; ) ;", "Unexpected FlowState: LoopContinue")]
    [InlineData("bool x; x -= true;", "Cannot apply operator -= to types Boolean and Boolean")]
    [InlineData("long x; long y; x <<= y;", "Cannot apply operator <<= to types Int64 and Int64")]
    [InlineData("decimal x; x &= 1;", "Cannot apply operator &= to types Decimal and Int32")]
    [InlineData("DateTime x; x -= x;", "Result of MinusEquals had wrong type. Expected DateTime, but got TimeSpan")]
    [InlineData("string s; s += null;", "Only text can be appended, but the value is null.")]
    [InlineData("string s; switch (s) { default: ; }", "The value of a switch statement is null.")]
    public void Fails_while_running(string body, string message) =>
        Assert.Equal(message, Assert.Throws<ScriptRuntimeException>(() => Run(body)).Message);

    /// <summary>
    /// Returns the script's result boxed, or null if the script returns null, which is why callers
    /// use ?.ToString(). Parsing and runtime exceptions pass through untouched for the tests to
    /// inspect. Expected texts such as 1.5 and 01/02/0001 00:00:00 are in invariant culture format,
    /// whereas ToString() follows the current culture.
    /// </summary>
    private static object? Run(string body)
    {
        // Helpers the rows can call. Fail indexes an array that was given no value, so evaluating
        // the right side of &= or |= needlessly is meant to surface as an error; the returned
        // value could not reveal it, since that row ends in False either way. Depth checks that
        // recursive calls keep their own i and text: Depth(0) adds nothing, Depth(1) gives 01, and
        // Depth(2) joins 0, 01, 1 and 01 into 001101.
        const string Others = """
            bool Fail()
            {
                int[] none;
                return none[0] == 0;
            }
            string Depth(int level)
            {
                string text;
                for (int i = 0; i < 2 && level > 0; i++) text += i + Depth(level - 1);
                return text;
            }
            """;
        // The line break before the body makes columns start at 0 there, and the helpers come last
        // so that they do not shift the reported line. Moving either changes the positions
        // Refuses_to_compile expects.
        var script = ScriptParser.LexAndParseScript($"object Run() {{\n{body}\n}}\n{Others}");
        // The function is looked up by the name written in the wrapper above, so the two must
        // match. Each call prepares its script with a new global context, so rows do not share
        // one. The object return type lets one wrapper serve rows that return numbers, text, dates
        // or booleans.
        return script.ExecuteFunction<object?>("Run", script.PrepareScript(new GlobalRuntimeContext()));
    }
}
