/*
 * Covers what a host does with scripts: run several over shared globals, ask what they read,
 * compare or may misread, call their functions with arguments, and limit their time, memory and
 * disk use. A script is compiled first; PrepareScript then runs its initializers against the
 * globals and returns the context that ExecuteFunction needs. Globals outlast a context, while a
 * script's own variables belong to it. Compile, Run and FindComparisons wrap these steps, and Slow
 * is a class that scripts call to use up time or disk.
 */
using Quarl.Host;

namespace Quarl.Scripting.Tests;

/// <summary>What the app does with a script: it declares variables, and its functions are called from outside.</summary>
public class ScriptTests
{
    private readonly GlobalRuntimeContext globals = new();

    [Fact]
    public void Scripts_of_a_battery_share_their_globals()
    {
        var first = Compile("int Start() => 4; global int count = Start() + 1; int own = count * 2; int Next() { count++; own++; return own; }");
        var second = Compile("extern int count; global double level = count; double Read() => level + count;");
        // Has to come before second is prepared, whose extern count must already exist. Here count
        // becomes 4 + 1 = 5 and own 10; the call below makes them 6 and 11.
        var context = first.PrepareScript(globals);
        first.ExecuteFunction("Next", context);

        // level was set from count while second was prepared, so Read gives 6 + 6.
        Assert.Equal(12.0, second.ExecuteFunction<double>("Read", second.PrepareScript(globals)));
        Assert.Equal(12, first.ExecuteFunction<int>("Next", context));
        // A new context runs the initializers again, but count exists already and keeps its 7. So
        // own starts at 14 and Next returns 15, while the old context still has its 12.
        Assert.Equal(15, first.ExecuteFunction<int>("Next", first.PrepareScript(globals)));
        Assert.Equal("""{"count":"8","level":"6"}""", globals.Serialize().ToJsonString());
        Assert.Equal("""{"own":"12"}""", context.Serialize().ToJsonString());
        Assert.Equal([new KeyInfo(typeof(double), "level")], second.GetDeclarations());
        Assert.Equal([new KeyInfo(typeof(int), "count")], second.GetDependencies());
    }

    /// <summary>
    /// Assigning alone doesn't count as reading, nor does a name in a comment. A compound
    /// assignment does: b += c lists b, after the a that initializes it.
    /// </summary>
    [Theory]
    [InlineData("extern int a; global int b = 1; void F() { a = 2; } // a + b", "")]
    [InlineData("extern int a; global int b = a; int F(int c) { b += c; return c; }", "a b")]
    [InlineData("global int a; string F() => $\"a is {a}\";", "a")]
    public void Tells_whose_values_it_takes(string text, string globals) => Assert.Equal(globals, string.Join(" ", Compile(text).FindReadGlobals()));

    /// <summary>
    /// Given holds the texts a variable can be set to as long as they are all literals, assigned
    /// directly or from the branches of a conditional, with the initializer 'new' first. One other
    /// source makes it null: another variable, a joined text, += or passing g by ref. Reading g or
    /// passing it by value changes nothing.
    /// </summary>
    [Theory]
    [InlineData("if (g == 'x') g = 'a'; else if (n > 0) { g = n > 1 ? 'b' : n > 2 ? 'c' : 'd'; }", "new a b c d")]
    [InlineData("own = g + own.Trim(); G(g); n = g.Length;", "new")]
    [InlineData("g = g;", null)]
    [InlineData("g = 'a' + n;", null)]
    [InlineData("g = n > 1 ? 'a' : own;", null)]
    [InlineData("g += 'a';", null)]
    [InlineData("H(ref g);", null)]
    public void Tells_which_texts_a_variable_may_get(string body, string? texts)
    {
        var script = Compile($"global string g = 'new'; extern int n; string own; void F() {{ {body} }} void G(string s) {{ }} void H(ref string s) {{ }}");
        Assert.Equal(texts?.Split(' '), script.FindTexts().Given["g"]);
    }

    /// <summary>
    /// Reading items, Count or IndexOf leaves the list as it is. Assigning l to other counts as a
    /// change, since other could then be used to alter the same list.
    /// </summary>
    [Theory]
    [InlineData("string x = l[0]; foreach (string s in l) x = s; x = l[l.IndexOf('a')] + l.Count;", true)]
    [InlineData("l.Add('a');", false)]
    [InlineData("l[0] = 'a';", false)]
    [InlineData("List<string> other = l;", false)]
    public void Tells_whether_a_list_stays_as_it_is(string body, bool stays) =>
        Assert.Equal(stays, Compile($"extern List<string> l; void F() {{ {body} }}").FindTexts().Given["l"] is not null);

    /// <summary>
    /// Comparisons of one variable form a group when they are == joined by || or != joined by
    /// &amp;&amp;. The second case therefore gives g:a,b,c and a separate g:d, while g == 'a'
    /// &amp;&amp; (n &gt; 1 || g == 'b') stays two groups. The script's own variables and computed
    /// texts are left out.
    /// </summary>
    [Theory]
    [InlineData("g == 'a'; 'b' != g; l[n > 1 ? 0 : 1] == 'c'", "g:a g:b l:c")]
    [InlineData("g == 'a' || n > 1 && g == 'b' || g != 'd' || ('c' == g); h == 'a' || g == 'a'", "g:a,b,c g:d h:a g:a")]
    [InlineData("g != 'a' && (h != 'b' && (g != 'c')); g != 'a' || g != 'b'", "g:a,c h:b g:a g:b")]
    [InlineData("g == 'a' && (n > 1 || g == 'b'); g == 'a' ? true || n > 1 : g == 'b'", "g:a g:b g:a g:b")]
    [InlineData("g == '' || g == 'a'; g == null; own == 'a'; g + 'a' == 'b'; 'a' == g + 'b'; g.Trim() == 'a'; g == 'a' + own; g == own", "g:a")]
    public void Tells_with_which_texts_it_compares_its_variables(string conditions, string comparisons)
    {
        var body = string.Concat(conditions.Split("; ").Select(condition => $"if ({condition}) n++; "));
        Assert.Equal(comparisons, FindComparisons(body));
    }

    /// <summary>
    /// Case labels that stand together form one group, so 'a' and 'b' are joined and 'd' is apart.
    /// The groups of the outer switch come before those of the switch nested in it, hence h:c after
    /// g:d.
    /// </summary>
    [Fact]
    public void A_switch_compares_its_variable_with_each_case() => Assert.Equal(
        "g:a,b g:d h:c g:e",
        FindComparisons("switch (g) { case 'a': case 'b': switch (h) { case 'c': n = 1; } case 'd': n = 2; default: n = 3; } if (g == 'e') n = 4;"));

    /// <summary>
    /// Scripts do + before - and * before /, unlike C#: with a = 1 and b = 2, 8 - a + b gives 8 - 3
    /// = 5 instead of 9, and with a = 50, a / 10 * 10 gives 50 / 100 = 0. FindMisreading also
    /// reports whole-number division that ends in a real number, ^ used as a power, and a Next that
    /// has a single possible result.
    /// </summary>
    [Theory]
    [InlineData("n = 8 - a + b;", "Scripts do + before -, so this is \"8 - (a + b)\". Write it so, or \"(8 - a) + b\" if you mean that.")]
    [InlineData("n = a + 8 - b\n // turned round\n + c + 8 - 3 * d;", "\"a + 8 - (b + c + 8) - 3 * d\". Write it so, or \"a + (8 - b) + c + (8 - 3 * d)\" if you mean that.")]
    [InlineData("n = l[1] - (a / 5 * 100) + (int)x;", "Scripts do * before /, so this is \"a / (5 * 100)\". Write it so, or \"a * 100 / 5\" if you mean that.")]
    [InlineData("n = a / b * 100 / 3 * (c + 1);", "so this is \"a / (b * 100) / (3 * (c + 1))\". Write it so, or \"a * 100 * (c + 1) / b / 3\" if you mean that.")]
    [InlineData("n = a / 10 * 10;", "Write it so, or \"(a / 10) * 10\" if you mean that.")]
    [InlineData("n = a % 4 / 2 * b;", "Scripts do / before %, so this is \"a % (4 / (2 * b))\". Write it so, or \"((a % 4) / 2) * b\" if you mean that.")]
    [InlineData("string s = $\"{(int)x - a + b} points\";", "\"(int)x - (a + b)\". Write it so, or \"((int)x - a) + b\" if you mean that.")]
    [InlineData("n = a + b - c; n = a * b / c; x = a - b - c; n = a - b + 0; x = a / b * 1.0; n = (a - b) + c;", null)]
    [InlineData("x = (a + b) / 2;", "Whole numbers are divided without a rest: 7 / 2 is 3. To get 3.5, write \"1.0 * (a + b) / 2\".")]
    [InlineData("if (x > 2 * (a * b / 3) + 1) n = 0;", "write \"1.0 * a * b / 3\".")]
    [InlineData("const double third = 1 / 3; x = third;", "write \"1.0 * 1 / 3\".")]
    [InlineData("x = (double)(a / 2 + 0.5m);", "write \"1.0m * a / 2\".")]
    [InlineData("List<double> means = new List<double>(); means.Add(a > 1 ? a / 2 : b);", "write \"1.0 * a / 2\".")]
    [InlineData("x = 100 / 5; x = a * 100 / 20; n = a / 2; x = n; x = a / 60 % 60; x = (int)(a / 2); x = Math.Floor(a / 2); x = a / 2.0;", null)]
    [InlineData("x = (x - 1) ^ 2 - a + b;", "Here, \"(x - 1) ^ 2\" doesn't give this power. Write \"Math.Pow((x - 1), 2)\" instead.")]
    [InlineData("x = x * x ^ 2;", "\"x ^ 2\" doesn't give this power. Write \"Math.Pow(x, 2)\" instead.")]
    [InlineData("x = x ^ 0.5;", "Write \"Math.Pow(x, 0.5)\" instead.")]
    [InlineData("n += l[a] ^ 2;", "Write \"(l[a] * l[a])\" instead.")]
    [InlineData("x = (x ^ 2) + ((x - 1) ^ a); x = 1.0 * a ^ 2; n = a ^ 1; n = a * 31 ^ b; if (a > 1 ^ b > 1) n = 0;", null)]
    [InlineData("n = r.Next(1, 2);", "\"Next(1, 2)\" is always 1, since its last number is never drawn. To get 1 or 2, write \"Next(1, 3)\".")]
    [InlineData("n = r.Next(1);", "write \"Next(2)\".")]
    [InlineData("n = r.Next(2) + r.Next(1, 3) + r.Next(a) + r.Next(a, b) + r.Next();", null)]
    public void Tells_what_comes_out_otherwise_than_it_reads(string body, string? advice)
    {
        // The types matter: a / 2 is reported when it goes to a real number, but n = a / 2 is not,
        // because n is an int. Nor is x = 100 / 5, which leaves no rest.
        const string Variables = "extern int a; extern int b; extern int c; extern int d; int n; double x; List<int> l; Random r = new Random();";
        var found = Compile($"{Variables}\nvoid F() {{ {body} }}").FindMisreading();
        // The cases give just the end of the advice, so they can skip the explanation before it.
        if (advice is null) Assert.Null(found);
        else Assert.EndsWith(advice, found?.Advice);
    }

    /// <summary>A questionnaire has many items.</summary>
    [Theory]
    [InlineData("8 - {0}", "Scripts do + before -. Put brackets wherever you mean it otherwise, as in \"(8 - a) + b\".")]
    [InlineData("({0}) / 120 * 100", "Scripts do * before /. Put brackets wherever you mean it otherwise, as in \"(a * 100) / b\".")]
    [InlineData("(int)(0.5 + ({0}) / 90)", "Whole numbers are divided without a rest: 7 / 2 is 3. To get 3.5, write \"1.0 * a / b\".")]
    public void A_long_sum_isnt_quoted(string score, string advice)
    {
        // The braces pass through two formats: four become two in the interpolated string and one
        // in string.Format, which also puts the 90 items in place of {0}.
        var text = string.Format($"extern int item; int Score() {{{{ return {score}; }}}}", string.Join(" + ", Enumerable.Repeat("item", 90)));
        Assert.Equal(advice, Compile(text).FindMisreading()?.Advice);
    }

    [Theory]
    [InlineData("extern int gone;", "Extern Variable does not already exist: gone")]
    [InlineData("global double gain;", "Tried to access an existing global (gain) with the wrong type.  DeclaredType: Double  ActualType: Single.")]
    [InlineData("int F() => b; int a = F(); int b;", "Variable b was requested but never declared.")]
    public void Cannot_be_prepared(string text, string message)
    {
        globals.AddOrSetValue("gain", typeof(float), 1f);

        // These texts compile and fail afterwards, since Throws wants exactly the runtime
        // exception. In the last one, a is initialized through F, which reads b before its
        // declaration has been reached.
        Assert.Equal(message, Assert.Throws<ScriptRuntimeException>(() => Compile(text).PrepareScript(globals)).Message);
    }

    [Theory]
    [InlineData("return 1;", 0, "Token not valid for global context: return.")]
    [InlineData("void x;", 0, "Cannot declare a member of type Void")]
    [InlineData("int x = 2.5;", 4, "Incompatible type in declaration.  Expected type Int32, Received Double")]
    [InlineData("int x = y; int y;", 8, "Unidentified Identifier: y on line 0")]
    [InlineData("extern int x = 1;", 11, "Invalid declaration.  Extern declarations cannot have initializations.")]
    [InlineData("int x; const int y = x;", 7, "The value of Const declarations must be constant")]
    [InlineData("void F(params int x) {}", 18, "params argument must be an array. Instead found: System.Int32")]
    [InlineData("void F() return;", 9, "Functions must begin with a CurlyBoi or written Expression-Bodied.  Found: return")]
    [InlineData("void F() { return 1; }", 11, "Unable to return value.  Expected type Void, received type Int32.")]
    [InlineData("int F() { return; }", 10, "Unable to return value.  Expected type Int32, received type Void.")]
    public void Cannot_be_compiled(string text, int column, string message) => Assert.Equal(
        $"Script parsing exception on Line 0, Column {column}: {message}",
        Assert.Throws<ScriptParsingException>(() => Compile(text)).Message);

    /// <summary>
    /// A signature with just a name stands for void Run(). Functions of that name with other
    /// parameters or another return type are listed in the message but not accepted.
    /// </summary>
    [Theory]
    [InlineData("", "Line 0, Column 0: Expected Function not found: Void Run()")]
    [InlineData("void Run(int x) {}", "Line 0, Column 0: Expected Function: Void Run()  Found Function: Void Run(Int32 x)")]
    [InlineData(
        "void Run(ref int x) {} int Run() => 1;",
        "Line 0, Column 0: Expected Function: Void Run()  Found Functions: [Void Run(Int32 ref x), Int32 Run()]")]
    public void Must_declare_what_the_app_will_call(string text, string message) => Assert.Equal(
        $"Script parsing exception on {message}",
        Assert.Throws<ScriptParsingException>(() => Compile(text, new FunctionSignature("Run"))).Message);

    /// <summary>
    /// A top-level const turns 2.5 into the int 2, whereas a plain int x = 2.5 is refused.
    /// </summary>
    [Fact]
    public void A_top_level_constant_converts_its_value() =>
        Assert.Equal(2, Run<int>("const int limit = 2.5; int F() => limit;", "F"));

    /// <summary>
    /// The run-time type of the argument picks the overload. A short reaches F(in short x), which
    /// answers 'long'; G has another name, and the F with two parameters doesn't fit one argument.
    /// null can't be an int or a short, so object is left.
    /// </summary>
    [Theory]
    [InlineData(1, "int")]
    [InlineData((short)1, "long")]
    [InlineData("a", "object")]
    [InlineData(null, "object")]
    public void A_call_from_outside_finds_its_overload(object? argument, string expected) => Assert.Equal(
        expected,
        Run<string>("string F(int x) => 'int'; string F(long x, int y) => 'two'; string F(object x) => 'object';"
                    + "string G(short x) => 'long'; string F(in short x) => 'long';", "F", argument));

    [Theory]
    [InlineData("None", null, "Unable to find function None for external invocation.")]
    [InlineData("Text", 1, "Unable to find function Text for external invocation.")]
    [InlineData("Twin", 1, "Multiple functions named Twin matched the argument list [System.Int32]")]
    [InlineData("Nothing", 1, "Unable to return value of type NullLiteralToken as a Int32")]
    [InlineData("Lazy", 1, "Unable to return value of type NullLiteralToken as a Int32")]
    [InlineData("Real", 1, "Unable to return value of type Double as a Int32")]
    public void A_call_from_outside_fails(string function, object? argument, string message)
    {
        // Lazy ends without a return, and the 5 that Full gave inside it must not pass for its
        // result. Both Twins take an int loosely, so neither wins. Real returns a double, which
        // isn't narrowed to the int asked for.
        const string Text = "string Text(string s) => s; void Twin(long x) {} void Twin(double x) {} void Nothing(int x) { return; }"
                            + "int Lazy(int x) { Nothing(Full()); } int Full() => 5; double Real(int x) => x;";

        Assert.Equal(message, Assert.Throws<ScriptRuntimeException>(() => Run<int>(Text, function, argument)).Message);
    }

    [Fact]
    public void Arguments_by_reference_return_in_the_array()
    {
        var script = Compile("bool F(ref int a, out decimal b, double c) { a *= 2; b += 1.5M; return c == 3; }");
        var id = script.GetFunctionSignatures("F").Single().Id;
        object?[] arguments = [4, null, 3];

        Assert.True(script.ExecuteFunction<bool>(id, script.PrepareScript(globals), arguments));
        // a comes back as 4 * 2 and b as 0 + 1.5. c is passed by value, so its slot still holds
        // the int 3 although F compared it as a double.
        Assert.Equal([8, 1.5m, 3], arguments);
    }

    /// <summary>Either would take the whole app along.</summary>
    [Theory]
    [InlineData("void F() { while (true) ; }", "The script ran out of time. Does it contain an endless loop?")]
    [InlineData("void F() { for (; true; ) G(); } void G() {}", "The script ran out of time. Does it contain an endless loop?")]
    [InlineData("int F() { foreach (int i in new int[1]) while (true) ; } int x = F();", "The script ran out of time. Does it contain an endless loop?")]
    [InlineData("int F() => F() + 1;", "The script nests or calls itself too deeply.", 10_000)]
    public void Endless_scripts_are_stopped(string text, string message, int budget = 50)
    {
        // The budget covers initializers too: in the third case, int x = F() loops while the
        // script is prepared. The recursive case gets 10 seconds so that its depth ends it and not
        // the clock.
        globals.TimeBudget = TimeSpan.FromMilliseconds(budget);

        Assert.Equal(message, Assert.Throws<ScriptRuntimeException>(() => Run<object>(text, "F")).Message);
        // Being stopped must not spoil the globals: given more time, they serve the next script.
        globals.TimeBudget = TimeSpan.FromMinutes(1);
        Assert.Equal(1, Run<int>("int F() => 1;", "F"));
    }

    [Theory]
    [InlineData("void F() { List<double[]> all = new List<double[]>(); while (true) all.Add(new double[100000]); }", "The script takes too much memory. Does it fill a list or a text in an endless loop?")]
    [InlineData("void F() { string text = \"more\"; while (true) text += text; }", "The script takes too much memory. Does it fill a list or a text in an endless loop?")]
    [InlineData("void F() { while (true) Slow.Save(); }", "The script writes too much to the disk. Does it save in an endless loop?")]
    [InlineData("void F() { for (int i = 0; i < 3000; i++) { double[] x = new double[100000]; } }", null)]
    public void A_script_that_takes_the_memory_or_the_disk_of_all_others_is_stopped(string text, string? message)
    {
        // The minute keeps the clock from ending the script first. An array of 100,000 doubles
        // takes 800,000 bytes, so about 125 of them kept in a list reach the 100 MB. The last case
        // makes 3,000, or 2.4 GB in all, yet passes because it drops each one before the next.
        ClassRegistrar.TryRegisterClass(typeof(Slow));
        (globals.MemoryBudget, globals.WritingBudget, globals.TimeBudget) = (100_000_000, 1_000_000, TimeSpan.FromMinutes(1));
        Assert.Equal(message, Record.Exception(() => Run<object>(text, "F"))?.Message);
    }

    [Fact]
    public void A_loop_of_slow_passes_is_stopped_in_time_too()
    {
        ClassRegistrar.TryRegisterClass(typeof(Slow));
        globals.TimeBudget = TimeSpan.FromMilliseconds(10);
        Assert.Throws<ScriptRuntimeException>(() => Run<object>("void F() { while (true) Slow.Pass(); }", "F"));
        // Each pass sleeps for 100 ms, ten times the budget. A clock read once in 1,000 passes
        // would let this run for 100 seconds, so the bound demands frequent checks. Zero is
        // allowed, as the script may be stopped before its first pass.
        Assert.InRange(Slow.Passes, 0, 50);
    }

    [Fact]
    public void A_script_that_takes_too_long_to_read_is_given_up()
    {
        var text = $"string s = {string.Join('+', Enumerable.Repeat("'more and more'", 200_000))};";
        // The text is valid but far too long to read in 0.2 seconds. Compile gets no globals, so
        // the limit is an argument instead of a TimeBudget.
        var fault = Assert.Throws<ScriptParsingException>(() => ScriptParser.Compile(text, TimeSpan.FromSeconds(0.2)));
        Assert.Contains("The script takes too long to read.", fault.Message);
    }

    [Fact]
    public async Task A_caller_may_limit_the_time()
    {
        // i counts up from 0, so -1 is out of reach within the limits used here, while 3 ends the
        // loop after three passes.
        const string Text = "int F(int passes) { int n; for (int i = 0; i != passes; i++) n++; return n; }";
        var script = Compile(Text);
        var context = script.PrepareScript(globals);
        using var caller = new CancellationTokenSource();

        // A limit given by the caller ends in an OperationCanceledException, unlike a spent
        // TimeBudget. The async calls are checked with ThrowsAnyAsync, which also takes derived
        // types such as TaskCanceledException.
        Assert.Throws<OperationCanceledException>(() => script.ExecuteFunction<int>("F", 20, context, -1));
        await Assert.ThrowsAnyAsync<OperationCanceledException>(() => script.ExecuteFunctionAsync("F", 20, context, -1));
        // The context of the two stopped calls is used again and must still work.
        Assert.Equal(3, await script.ExecuteFunctionAsync<int>("F", 10_000, context, 3));

        var endless = script.ExecuteFunctionAsync("F", 10_000, caller.Token, context, -1);
        // Stops the call through its token, well before the limit of 10,000 could.
        caller.Cancel();
        await Assert.ThrowsAnyAsync<OperationCanceledException>(() => endless);
    }

    private static string FindComparisons(string body)
    {
        var found = Compile($"extern string g; extern string h; extern List<string> l; extern int n; string own; void F() {{ {body} }}").FindTexts().Compared;
        // Writes one entry for each group in the order found, such as "g:a,b" for g compared with
        // 'a' and 'b'.
        return string.Join(" ", found.Select(comparison => $"{comparison.Variable}:{string.Join(",", comparison.Texts)}"));
    }

    private static Script Compile(string text, params FunctionSignature[] expected) => ScriptParser.LexAndParseScript(text, expected);

    /// <summary>
    /// Makes a new context on the test's shared globals, so budgets set there beforehand apply,
    /// while the script's own variables don't carry over to the next call.
    /// </summary>
    private T Run<T>(string text, string function, params object?[] arguments)
    {
        var script = Compile(text);
        return script.ExecuteFunction<T>(function, script.PrepareScript(globals), arguments);
    }

    [ScriptingAccess]
    public static class Slow
    {
        /// <summary>
        /// Static and not reset, so it counts over the whole test run.
        /// </summary>
        public static int Passes { get; private set; }

        public static void Pass()
        {
            Passes++;
            Thread.Sleep(100);
        }

        public static void Save()
        {
            var path = Path.GetTempFileName();
            DurableFile.Replace(path, new string('x', 100_000));
            // Deleting gives nothing back to the budget: no file stays behind, yet 100,000
            // characters a pass, at one byte each, use up the 1,000,000 after about ten passes.
            File.Delete(path);
        }
    }
}
