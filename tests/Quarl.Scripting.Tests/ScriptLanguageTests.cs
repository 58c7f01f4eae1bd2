/*
 * Compiles short scripts, runs them and compares the result or the refusal as text. Bodies for
 * Runs and Refuses_to_compile go through the helper Run at the end, which wraps them in a script
 * with shared constants and functions; the other two tests build their own scripts. Each run
 * compiles anew and gets a fresh GlobalRuntimeContext, so no case sees what another has set. The
 * language departs from C# in places: + is done before -, so x - 1 + 1 with x = 4 gives 4 - (1 +
 * 1) = 2, and single quotes can hold a text.
 */
namespace Quarl.Scripting.Tests;

/// <summary>The whole way from text to result.</summary>
public class ScriptLanguageTests
{
    /// <summary>Bodies of a function without parameters, and the text of what it returns.</summary>
    [Theory]
    [InlineData("int x = 4; return x++ + ++x;", "10")]
    [InlineData("int x = 4; x = x - 1 + 1; return x;", "2")]
    [InlineData("byte[] a = new byte[] { b }; a[0]++; return a[0];", "0")]
    [InlineData("char c = (char)65; c++; return c;", "B")]
    [InlineData("short[] a = new short[1]; a[0]--; return a[0];", "-1")]
    [InlineData("uint y = 5U; uint z = -y; return z;", "4294967291")]
    [InlineData("uint y = 5U; long z = -y; return z;", "-5")]
    [InlineData("int[] a = new int[] { 1, 2, 3 }; int sum; foreach (int i in a) sum += i * i; return sum;", "14")]
    [InlineData("int[][] rows = new int[][2]; rows[1] = new int[] { 7 }; return rows[1][0];", "7")]
    [InlineData("List<string> l = new List<string>() { 'a', 'b' }; l.Add('c'); return l.Count + l[2];", "3c")]
    [InlineData("Dictionary<string, int> d = new Dictionary<string, int>(); d['x'] = 2; d['x'] += 3; return d['x'];", "5")]
    [InlineData("double x = 1.5; return $\"{x:F2}|{(x > 1 ? 'yes' : 'no')}|{{}}|{$\"{-x, 5}\"}\";", "1.50|yes|{}| -1.5")]
    [InlineData("double x = 0.1 + 0.2; string s = $\"{x} {x:F3} \"; s += x; return s + ' ' + x + ' ' + x.ToString() + ' ' + (string)x;", "0.3 0.300 0.3 0.3 0.3 0.3")]
    [InlineData("float x = 1F / 3; return string.Format('{0} {1}', x, -(x - x)) + -0.0;", "0.3333333 00")]
    [InlineData("int n = 0; while (true) { n++; switch (n) { case 1: continue; case 2: break; default: return n; } }", "3")]
    [InlineData("int i = 1; if (i > 1) return 'a'; else if (i == 1) return 'b'; else return 'c';", "b")]
    [InlineData("{ int i = 1; } { double i = 2.5; return i; }", "2.5")]
    [InlineData("const int k = 3; return k * K;", "6")]
    [InlineData("return Fib(15);", "610")]
    [InlineData("int p = 1; int q = 2; Swap(ref p, ref q); return p - q;", "1")]
    [InlineData("double half; Halve(3, out half); return half;", "1.5")]
    [InlineData("double whole = 3; return Pick(1) + Pick(whole) + Pick('x');", "int double object ")]
    [InlineData("return Math.Max(2, 5) + Math.PI.ToString().Length;", "21")]
    [InlineData("total += 2; total += 2; return total;", "4")]
    [InlineData("return new List<int>(new int[] { 3, 1, 2 }).IndexOf(2);", "2")]
    [InlineData("TimeSpan t = TimeSpan.FromSeconds(90); t += TimeSpan.FromSeconds(30); return t.TotalMinutes * 2;", "4")]
    [InlineData("double[] steps = new double[] { 10, 20 }; return $\"{steps.Contains(20)} {steps.IndexOf(20)} {steps.Contains(null)}\";", "True 1 False")]
    [InlineData("List<decimal> sums = new List<decimal>(); sums.Add(5); object sum = sums[0]; return sums.Contains(5) && sums.Contains(sum);", "True")]
    [InlineData("List<string> names = new List<string>() { null }; object name = 'a'; names.Add(name); return names.IndexOf(null) + names.IndexOf(name);", "1")]
    [InlineData("long l = 9007199254740993; return l.ToString() + int.Parse('۳۵') + (int)'१०';", "90071992547409933510")]
    [InlineData("decimal d = 1.50M; return d.ToString() + d.ToString('F1');", "1.501.5")]
    [InlineData("List<IEnumerable> all = new List<IEnumerable>(); all.Add('ab'); return all.Contains('ab');", "True")]
    public void Runs(string body, string expected) => Assert.Equal(expected, Run(body)?.ToString());

    /// <summary>Each call of <c>At</c> writes its number down, and the text ends with the numbers of the table.</summary>
    [Theory]
    [InlineData("rows[At(0)][At(1)] += At(2);", "012 14 3")]
    [InlineData("rows[At(1)][At(0)] -= rows[At(0)][At(1)]--;", "1001 11 1")]
    [InlineData("for (int i = 0; i < 2; ) Rows()[0][i++] *= 5;", "RR 510 3")]
    [InlineData("int i = 1; rows[i][--i]++; int j = --rows[i++][At(1)]; At(j + i);", "12 11 4")]
    [InlineData("string[] texts = new string[] { 'a' }; texts[At(0)] += At(1); log += texts[0];", "01a1 12 3")]
    [InlineData("List<bool> flags = new List<bool>() { true }; flags[At(0)] &= At(1) == 0; log += flags[0];", "01False 12 3")]
    [InlineData("Swap(ref rows[At(0)][At(1)], ref rows[At(1)][At(0)]);", "0110 13 2")]
    public void What_leads_to_a_place_is_evaluated_once_and_first(string body, string expected)
    {
        // In a $$ string, {{body}} is filled in while single braces belong to the script. The
        // initializer of third runs while the script is prepared and lifts rows[1][0] from 2 to 3.
        // In the first case the log reads 012, because both indexes are evaluated before the right
        // side, and 2 + 2 puts a 4 in the table: "012 14 3".
        var script = ScriptParser.LexAndParseScript($$"""
            string log = "";
            List<int[]> rows = new List<int[]>() { new int[] { 1, 2 }, new int[] { 2 } };
            int At(int number) { log += number; return number; }
            List<int[]> Rows() { log += "R"; return rows; }
            void Swap(ref int a, ref int b) { int c = a; a = b; b = c; }
            int third = rows[1][0]++;
            string Run() { {{body}} return $"{log} {rows[0][0]}{rows[0][1]} {rows[1][0]}"; }
            """);

        // PrepareScript has to come first, since it fills the log and rows that Run reads. An
        // index evaluated twice would show as a repeated digit in the log.
        Assert.Equal(expected, script.ExecuteFunction<string>("Run", script.PrepareScript(new GlobalRuntimeContext())));
    }

    /// <summary>Typed in forms, half the world's numbers have a comma.</summary>
    [Theory]
    [InlineData("7,5", 7.5)]
    [InlineData("-0,25", -0.25)]
    [InlineData("7.5", 7.5)]
    [InlineData("1,234.5", 1234.5)]
    [InlineData("1,234,567", 1234567)]
    [InlineData("۷٫۵", 7.5)]
    public void Reads_real_numbers_with_a_decimal_comma(string text, double number)
    {
        // A single comma without a point is the decimal sign here, while several commas, or a
        // comma before a point, group the digits: 7,5 is 7.5, but 1,234,567 is 1234567. All three
        // types have to agree on that.
        foreach (var type in (string[])["double", "float", "decimal"])
        {
            // Takes the text along five routes: Parse, TryParse with its out variable, a cast from
            // string, a cast from object, and a constant converted from a literal. Of the three
            // braces before type, the outer one belongs to the script's interpolated text and the
            // inner two insert the type.
            var script = ScriptParser.LexAndParseScript($$"""
                const {{type}} constant = "{{text}}";
                string Run(string text)
                {
                    {{type}} tried = 0;
                    object unknown = text;
                    {{type}}.TryParse(text, out tried);
                    return $"{{{type}}.Parse(text)} {tried} {({{type}})text} {({{type}})unknown} {constant}";
                }
                """);
            var read = script.ExecuteFunction<string>("Run", script.PrepareScript(new GlobalRuntimeContext()), text);

            // One number for each route, so "7,5" must give 7.5 five times in a row.
            Assert.Equal(string.Join(' ', Enumerable.Repeat(number, 5)), read);
        }
    }

    [Theory]
    [InlineData("int x = 1; { int x = 2; }", "Line 12, Column 17: Variable x already defined in context, on line 12 column 4.")]
    [InlineData("int K;", "Line 12, Column 4: Variable K already defined in context as Constant, on line 0 column 10.")]
    [InlineData("int Fib;", "Line 12, Column 4: Variable Fib already defined in context as function.")]
    [InlineData("break;", "Line 12, Column 0: Unable to use control keyword Break here.  No Loop present in parent contexts.")]
    [InlineData("Swap(1, 2);", "Line 12, Column 0: Failure to identify function of name Swap and expected argument types [Int32, Int32]")]
    [InlineData("Swap(ref 1, 2);", "Line 12, Column 9: Ref Function Arguments must be settable and gettable: 1")]
    [InlineData("Fib(params 1);", "Line 12, Column 4: Keyword params is just used for method declaration: params")]
    [InlineData("Fib(,);", "Line 12, Column 4: Standard Function Arguments must be gettable values: ")]
    [InlineData("short s = 1; Twin(s);", "Line 12, Column 13: Ambiguous function invocation. Argument type list [s] exactly matches no function and loosely matches 2 functions.")]
    [InlineData("Twin(1);", "Line 12, Column 0: Ambiguous function invocation. Argument type list [1] exactly matches 2 functions.")]
    [InlineData("int x = Halve(1, out x);", "Line 12, Column 21: Unidentified Identifier: x on line 12")]
    [InlineData("return 5.Nope;", "Line 12, Column 9: Unidentified Identifier: Nope on line 12")]
    [InlineData("return 'a'.Nope;", "Line 12, Column 10: Type \"String\" has no registered member \"Nope\"")]
    [InlineData("return $\"{true ? 1 : 2}\";", "Line 12, Column 7: Expected Colon but found: }")]
    [InlineData("if (true) int x = 1; x = 2;", "Line 12, Column 21: Unidentified Identifier: x on line 12")]
    [InlineData("List<string> l; return l.Contains(5);", "Line 12, Column 24: Type List<string> can't hold items of type int.")]
    [InlineData("List<int> l; l.Add(2.5);", "Line 12, Column 14: Type List<int> can't hold items of type double.")]
    [InlineData("List<int> l; l.Insert(0, 'a');", "Line 12, Column 14: Type List<int> can't hold items of type string.")]
    [InlineData("string[] a; return a.IndexOf(5);", "Line 12, Column 20: Type string[] can't hold items of type int.")]
    public void Refuses_to_compile(string body, string message)
    {
        // Throws accepts just this exact type, so a body that compiled and failed while running
        // with a ScriptRuntimeException would not pass.
        var exception = Assert.Throws<ScriptParsingException>(() => Run(body));

        Assert.Equal("Script parsing exception on " + message, exception.Message);
    }

    /// <summary>
    /// Returns what the script's own Run gives, boxed, and Runs compares its ToString. Whole
    /// numbers wrap on overflow: a byte of 255 becomes 0 after ++, and -5 put into a uint becomes
    /// 4294967291. A break in a switch leaves the switch alone, so the loop around it goes on from
    /// 2 and returns 3.
    /// </summary>
    private static object? Run(string body)
    {
        // The two Twins differ in their return type alone, which doesn't tell overloads apart:
        // Twin(1) matches both exactly, and a short fits both loosely. For Pick, the variable
        // whole is declared as double, so it takes the double overload although it was set from 3.
        // total has no initializer and starts at 0, hence 4 after adding 2 twice.
        var script = ScriptParser.LexAndParseScript($$"""
            const int K = 2; const byte b = 255; int total;
            int Fib(int n) => n < 2 ? n : Fib(n - 1) + Fib(n - 2);
            void Swap(ref int a, ref int b2) { int c = a; a = b2; b2 = c; }
            void Halve(double whole, out double half) { half = whole / 2; }
            string Pick(int x) => "int ";
            string Pick(double x) => "double ";
            string Pick(object x) => "object ";
            int Twin(int x) => 1;
            double Twin(int x) => 2;

            object Run()
            {
            {{body}}
            }
            """);
        // The return type object lets one wrapper serve bodies that return numbers, text or bool.
        return script.ExecuteFunction<object?>("Run", script.PrepareScript(new GlobalRuntimeContext()));
    }
}
