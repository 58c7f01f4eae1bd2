/*
 * Compiles single expressions without a surrounding script and compares the value, or the error,
 * with the expected text. Parse declares the entries of Variables as parameters of a function and
 * turns the text into a node; Evaluate then stores the values in a runtime context and runs that
 * node. The order matters, because the context is sized from the function and the values are
 * stored through identifiers resolved in it. Describe writes the result with its type, so that a
 * right number of the wrong type still fails.
 */
using System.Globalization;

namespace Quarl.Scripting.Tests;

/// <summary>Single expressions over a fixed set of variables. A result is written as its type and its text.</summary>
public class ExpressionTests
{
    /// <summary>
    /// The runtime type of each value is also its declared type in the expression, except for
    /// "boxed", which Parse declares as object. The values sit at edges on purpose: min, max and l
    /// can overflow, while zero and minus bring a zero divisor and a negative operand in through a
    /// variable rather than a literal. The objects are shared between test cases, so an expression
    /// that changed a, list, words or dict would affect the others.
    /// </summary>
    private static readonly Dictionary<string, object> Variables = new()
    {
        ["yes"] = true,
        ["no"] = false,
        ["b"] = (byte)200,
        ["sb"] = sbyte.MinValue,
        ["sh"] = (short)-5,
        ["us"] = ushort.MaxValue,
        ["c"] = 'A',
        ["i"] = 7,
        ["min"] = int.MinValue,
        ["max"] = int.MaxValue,
        ["zero"] = 0,
        ["minus"] = -1,
        ["u"] = 5u,
        ["l"] = long.MinValue,
        ["ul"] = 3ul,
        ["f"] = 0.1f,
        ["d"] = 7.5,
        ["m"] = 2.5m,
        ["s"] = "text",
        ["e"] = DayOfWeek.Monday,
        ["o"] = new object(),
        ["boxed"] = (object)5,
        ["a"] = new[] { 1, 2, 3 },
        ["names"] = new[] { "x", "y" },
        ["days"] = new[] { DayOfWeek.Friday },
        ["list"] = new List<double> { 1.5, 2.5 },
        ["words"] = new List<string> { "w" },
        ["dict"] = new Dictionary<string, int> { ["k"] = 4 },
        ["span"] = TimeSpan.FromSeconds(2),
    };

    /// <summary>
    /// Several results differ from C#. The operator | binds tighter than ^, so 1 | 2 ^ 3 is 3 ^ 3 =
    /// 0. Between integers ^ is exclusive or, but with a floating-point left side it is a power: 6
    /// ^ 3 is 5 and d ^ 2 is 56.25. Integer division by zero gives 0, and the remainder gives the
    /// left side. Shift counts wrap as in C#: 1 &lt;&lt; 33 shifts by 1 and gives 2. Casting 300.7
    /// to byte cuts it to 300 and wraps to 300 - 256 = 44. Complementing a uint gives a long,
    /// 4294967290 for ~5u.
    /// </summary>
    [Theory]

    // Every operator has its own level.
    [InlineData("2 * 3 + 4", "Int32 10")]
    [InlineData("10 - 2 + 3", "Int32 5")]
    [InlineData("i - 2 + 3", "Int32 2")]
    [InlineData("9 - 3 - 1", "Int32 5")]
    [InlineData("8 / 2 * 2", "Int32 2")]
    [InlineData("1 | 2 ^ 3", "Int32 0")]
    [InlineData("true || false && false", "Boolean True")]
    [InlineData("!no == no", "Boolean False")]
    [InlineData("\"a\" + 1 + 2", "String a12")]
    [InlineData("1 + 2 + \"a\"", "String 3a")]
    [InlineData("no ? 1 : yes ? 2 : 3 + i", "Int32 2")]
    [InlineData("~-i", "Int32 6")]

    // Numbers meet in their common type, wrap, and divide by zero without failing.
    [InlineData("c + c", "Int32 130")]
    [InlineData("b + b", "Int32 400")]
    [InlineData("u + -i", "Int64 -2")]
    [InlineData("u - 6U", "UInt32 4294967295")]
    [InlineData("ul - 4UL", "UInt64 18446744073709551615")]
    [InlineData("max + 1", "Int32 -2147483648")]
    [InlineData("f + 0.2", "Double 0.30000000149011613")]
    [InlineData("m + i", "Decimal 9.5")]
    [InlineData("i / 2", "Int32 3")]
    [InlineData("-i % 3", "Int32 -1")]
    [InlineData("i / zero", "Int32 0")]
    [InlineData("i % zero", "Int32 7")]
    [InlineData("l / minus", "Int64 -9223372036854775808")]
    [InlineData("l % minus", "Int64 0")]
    [InlineData("u / 4294967295", "UInt32 0")]
    [InlineData("d / zero", "Double Infinity")]
    [InlineData("-d % 2", "Double -1.5")]

    // Bits, shifts and powers.
    [InlineData("yes ^ yes | no", "Boolean False")]
    [InlineData("sh & 4294967295", "Int64 4294967291")]
    [InlineData("1 << i + 26", "Int32 2")]
    [InlineData("-8 >> 1", "Int32 -4")]
    [InlineData("us >> 17", "Int32 0")]
    [InlineData("i << minus", "Int32 -2147483648")]
    [InlineData("(u << 31) + 0U", "UInt32 2147483648")]
    [InlineData("6 ^ 3", "Int32 5")]
    [InlineData("d ^ 2", "Double 56.25")]
    [InlineData("2.0 ^ minus", "Double 0.5")]
    [InlineData("10F ^ 39", "Single Infinity")]

    // A sign may change the type; what does not fit the requested one wraps.
    [InlineData("-b", "Int32 -200")]
    [InlineData("-u", "Int64 -5")]
    [InlineData("-3u", "Int64 -3")]
    [InlineData("~5u", "Int64 4294967290")]
    [InlineData("~b", "Int32 -201")]
    [InlineData("-span", "TimeSpan -00:00:02")]

    // Comparisons.
    [InlineData("minus < u", "Boolean True")]
    [InlineData("f == 0.1", "Boolean False")]
    [InlineData("f > 0.1", "Boolean True")]
    [InlineData("NaN == NaN", "Boolean False")]
    [InlineData("NaN != NaN", "Boolean True")]
    [InlineData("c == 65", "Boolean True")]
    [InlineData("m < 3", "Boolean True")]
    [InlineData("s == 'te' + 'xt'", "Boolean True")]
    [InlineData("s == null", "Boolean False")]
    [InlineData("null == null", "Boolean True")]
    [InlineData("o == o", "Boolean True")]
    [InlineData("boxed == 5L", "Boolean True")]
    [InlineData("e < e", "Boolean False")]
    [InlineData("yes == no", "Boolean False")]

    // Enumerations move by small numbers.
    [InlineData("e + 1", "DayOfWeek Tuesday")]
    [InlineData("5 - e", "DayOfWeek Thursday")]

    // The common type of both branches.
    [InlineData("yes ? 1 : 2.5", "Double 1")]
    [InlineData("(yes ? 1 : 2.5) / 2", "Double 0.5")]
    [InlineData("yes ? -b : b", "Int32 -200")]
    [InlineData("yes || 1 / zero == 1", "Boolean True")]

    // Casts cut off.
    [InlineData("(int)3.7", "Int32 3")]
    [InlineData("(byte)300.7", "Byte 44")]
    [InlineData("(sbyte)b", "SByte -56")]
    [InlineData("(ulong)sh", "UInt64 18446744073709551611")]
    [InlineData("(char)65", "Char A")]
    [InlineData("(float)max", "Single 2.1474836E+09")]
    [InlineData("(int)'12'", "Int32 12")]
    [InlineData("(string)d", "String 7.5")]
    [InlineData("(int)e", "Int32 1")]
    [InlineData("(int)2.5M", "Int32 2")]
    [InlineData("(double)boxed", "Double 5")]
    [InlineData("(decimal)c", "Decimal 65")]

    // Elements and construction.
    [InlineData("a[i - 5]", "Int32 3")]
    [InlineData("names[1] + words[0]", "String yw")]
    [InlineData("days[0]", "DayOfWeek Friday")]
    [InlineData("list[0] + 1", "Double 2.5")]
    [InlineData("dict['k'] * 2", "Int32 8")]
    [InlineData("new int[3] { 5 }", "Int32[] 5 0 0")]
    [InlineData("new double[] { 1, 2.5 }", "Double[] 1 2.5")]
    [InlineData("new int[][3]", "Int32[][]   ")]
    [InlineData("new Stack<int>() { 1, 2 }", "Stack`1 2 1")]
    [InlineData("new List<double>(4) { i }", "List`1 7")]
    [InlineData("new Dictionary<string, int>()", "Dictionary`2 ")]
    [InlineData("new DepletableList<int>() { 1, 2 }", "DepletableList`1 1 2")]
    [InlineData("new DepletableBag<int>() { 1, 1, 2 }.DepleteAllValue(1)", "Boolean True")]
    [InlineData("new DepletableList<int>() { 1, 1, 2 }.ReplenishAllValue(1)", "Boolean False")]
    [InlineData("new RingBuffer<string>(2) { s, s + s }[0]", "String texttext")]
    public void Evaluates(string expression, string expected) => Assert.Equal(expected, Describe(Evaluate(expression)));

    /// <summary>
    /// The number is the zero-based column of the token that is blamed: for a binary operator with
    /// unsuitable operands that is the operator itself, so "ul + i" reports 3. Assignments cannot
    /// be chained or used as operands, and an initializer list takes neither a trailing comma nor a
    /// type without parentheses. Dividing 1.0M by 0M fails here, during compilation, although
    /// integer division by zero yields a value. Shifting by a double is refused here too, whereas
    /// shifting by a long ends in a ScriptRuntimeException.
    /// </summary>
    [Theory]

    // What does not reduce to one value.
    [InlineData("", 0, "Expected a Value expression, but found: ")]
    [InlineData("i i", 2, "Failed to reduce Expression to one value.")]
    [InlineData(".x", 0, "Expression began with a MemberAccess operator: .")]
    [InlineData("* 2", 0, "Expression began with a Times operator: *")]
    [InlineData("i = 1 +", 6, "Expression ended with a Plus operator: +")]
    [InlineData("i = [1]", 2, "Unexpected token before Indexing operator: =")]
    [InlineData("i + return", 4, "Unexpected token after Plus operator: return")]
    [InlineData("i = zero = 1", 0, "Expression before Assignment operator must be modifiable: i")]
    [InlineData("(i = 1) + 2", 0, "Unexpected token before Plus operator: (")]
    [InlineData("-(int)d", 2, "Unable to parse PreOperator Negate: Following value is not value not retrievable: System.Int32")]
    [InlineData("!!yes", 1, "Unable to parse PreOperator Not: Following value is not value not retrievable: !")]
    [InlineData("(int)-3.7", 5, "Unable to parse CastingOperation System.Int32: Following value is not value not retrievable: -")]
    [InlineData("++1", 0, "Operator Increment could not be resolved as a Post-Fix or a Pre-Fix.  It can only be attached to a modifiable value: ++")]
    [InlineData("i {", 2, "CurlyBois cannot exist in an expression.  Are you missing a semicolon?: {")]
    [InlineData("a[]", 1, "Index operation requires value type: ")]
    [InlineData("i.f<int>", 1, "Unexpected GenericArguments in member context: MemberAccess")]
    [InlineData("nobody + 1", 0, "Unidentified Identifier: nobody on line 0")]
    [InlineData("o.nothing", 1, "Type \"Object\" has no registered member \"nothing\"")]

    // What the operators refuse.
    [InlineData("ul + i", 3, "Cannot perform a binary operation on values of types System.UInt64 and System.Int32")]
    [InlineData("~1.5", 0, "Cannot perform unary operation BitwiseComplement on a value of type System.Double")]
    [InlineData("-e", 0, "Type DayOfWeek has no static method op_UnaryNegation")]
    [InlineData("e * 2", 2, "Operator Times cannot be applied to operands of type System.DayOfWeek and System.Int32.")]
    [InlineData("i << d", 2, "Operator BitwiseLeftShift requires the second argument be an integral type. Received System.Double.")]
    [InlineData("!1", 0, "Argument of Operator ! is not boolean: type Int32.")]
    [InlineData("1 && yes", 2, "Left side of operator And not of expected type bool: Int32")]
    [InlineData("1 ? i : i", 2, "Condition of Ternary Operator must be a boolean value: type Int32.")]
    [InlineData("yes ? 1 : s", 4, "Incompatible argments in Ternary operator: Int32 vs String")]
    [InlineData("i == s", 2, "Incompatible Types for IsEqualTo operator: Int32 and String")]
    [InlineData("o < o", 2, "No overload for operator IsLessThan and types System.Object and System.Object found.")]
    [InlineData("1.0M / 0M", 5, "Attempted to divide by zero.")]

    // Indexing and construction.
    [InlineData("5[0]", 0, "Indexer used on non-Indexable type: type Int32")]
    [InlineData("a['x']", 0, "Indexer value must be of type Int32: type String")]
    [InlineData("s[0]", 0, "Failed to get indexGetter for type: type String")]
    [InlineData("new int[]", 0, "Array construction requires either an element number or an initializer")]
    [InlineData("new int[] { 1, 'x' }", 15, "Initializer List Argument must be of appropriate value type: Expected: Int32, Found: String")]
    [InlineData("new List<int>() { 1, }", 21, "Expected a Value expression, but found: ")]
    [InlineData("new Random() { 1 }", 0, "Initializer Lists only function on collections. Did you enter the wrong type, or possibly omit a semicolon at the end of the expression?")]
    [InlineData("new List<int> { 1 }", 14, "Expected OpenParen but found: {")]
    [InlineData("new void[1]", 4, "Type void can't hold items of type Void.")]
    public void Refuses_to_compile(string expression, int column, string message)
    {
        // Assert.Throws wants this exact type, so an expression that compiles and fails later with
        // a ScriptRuntimeException does not pass.
        var exception = Assert.Throws<ScriptParsingException>(() => Evaluate(expression));

        // The whole message is compared, position included, so a change in which token gets blamed
        // breaks the test even if the wording stays.
        Assert.Equal($"Script parsing exception on Line 0, Column {column}: {message}", exception.Message);
    }

    /// <summary>
    /// These expressions end in a ScriptRuntimeException instead of a parsing error. A long passes
    /// as an integral shift count, but no shift takes it. In "~us &lt; 1UL" the complement of a
    /// ushort is an int, which has no common type with ulong. "boxed == e" names Int32, so the
    /// value inside the object is what gets compared. In the last case the size is 7 - 6 = 1, too
    /// small for two elements.
    /// </summary>
    [Theory]
    [InlineData("yes + no", "Cannot apply operator + to types Boolean and Boolean")]
    [InlineData("i << l", "Cannot apply operator << to types Int32 and Int64")]
    [InlineData("d ^ d", "Cannot apply operator ^ to types Double and Double")]
    [InlineData("d & i", "Cannot apply operator & to types Double and Int32")]
    [InlineData("yes < no", "Cannot apply operator < to types Boolean and Boolean")]
    [InlineData("~us < 1UL", "Cannot apply operator < to types Int32 and UInt64")]
    [InlineData("s < s", "Type String has no static method op_LessThan")]
    [InlineData("boxed == e", "Cannot apply operator == to types Int32 and DayOfWeek")]
    [InlineData("(int)yes", "Cannot cast from System.Boolean to System.Int32")]
    [InlineData("(bool)i", "Cannot cast from System.Int32 to System.Boolean")]
    [InlineData("new List<double>(a, 2)", "Type List`1 has no constructor which takes types Int32[], Int32")]
    [InlineData("new int[i - 6] { 1, 2 }", "Constructed an array with a count of 1 but an initializer list of 2 elements")]
    public void Fails_when_it_runs(string expression, string message) =>
        Assert.Equal(message, Assert.Throws<ScriptRuntimeException>(() => Evaluate(expression)).Message);

    /// <summary>Callers name the type they want, and are refused before anything is evaluated.</summary>
    [Theory]
    [InlineData("1.5", "Script parsing exception on Line 0, Column 0: Tried to use a Double literal as Int32")]
    [InlineData("d", "Unable to implicitly cast identifier d of type Double to type Int32")]
    [InlineData("d + i++", "Return value of Plus is System.Double, but it was accessed as Int32")]
    [InlineData("yes && no", "Tried to retrieve result of applying And as type Int32")]
    [InlineData("new int[1]", "Tried to retrieve result of object construction of type Int32[] as type Int32")]
    public void Refuses_types_that_the_value_does_not_widen_to(string expression, string message) =>
        Assert.Equal(message, Assert.ThrowsAny<Exception>(() => Parse(expression, out _).GetAs<int>()).Message);

    /// <summary>
    /// Strings are kept out of the second arm because they are sequences of characters and would
    /// come out as "t e x t". Null items join as empty text, so three empty rows of new int[][3]
    /// leave three spaces: one after the type name and two separators. The last arm uses the
    /// invariant culture, so 7.5 keeps its point on a machine with other settings.
    /// </summary>
    private static string Describe(object? value) => value switch
    {
        null => "null",
        System.Collections.IEnumerable items and not string => $"{value.GetType().Name} {string.Join(" ", items.Cast<object?>())}",
        _ => $"{value.GetType().Name} {Convert.ToString(value, CultureInfo.InvariantCulture)}",
    };

    /// <summary>
    /// Stops before anything runs and hands back the function as well, since Evaluate needs it to
    /// place the values. The test for unsuitable result types uses only this half: it asks the node
    /// for an int and never supplies a context.
    /// </summary>
    private static IValueGetter Parse(string text, out FunctionCompilationContext function)
    {
        // Declaring "boxed" as object hides its Int32 from the compiler, so a comparison or cast
        // on it has to look at the value itself.
        ArgumentData[] parameters =
            [.. Variables.Select(pair => new ArgumentData(pair.Key, pair.Key == "boxed" ? typeof(object) : pair.Value.GetType()))];
        function = new ScriptCompilationContext().CreateFunction(new FunctionSignature("Run", typeof(object), parameters));
        // The added semicolon gives the parser a token at which the expression ends. With empty
        // text it is the only real token, which is why that case reports column 0.
        return Expression.ParseNextGetterExpression(new TokenCursor(ScriptParser.ReadTokens(text + ";")), function);
    }

    /// <summary>
    /// Compilation errors leave from the first line, before a context exists; the remaining steps
    /// are reached only with a node that parsed.
    /// </summary>
    private static object? Evaluate(string text)
    {
        var node = Parse(text, out var function);
        // LocalCount comes from the same function the expression was parsed in, so the context has
        // room for its variables.
        var context = new FunctionRuntimeContext(null!, function.LocalCount);
        foreach (var (name, value) in Variables)
        {
            // Looks the name up as the parser does, so the value lands where the parsed expression
            // will read it. The token has no place in a text, hence the default position.
            var place = new IdentifierExpression(new IdentifierToken(default, name), function);
            // The setter is requested for the declared type, which for "boxed" differs from the
            // type of the value.
            place.SetBoxed(place.GetValueType())(context, value);
        }

        // GetAs returns a delegate, and calling it does the evaluation, so the variables must be
        // stored by now. Asking for object lets one path serve results of different types.
        return node.GetAs<object?>()(context);
    }
}
