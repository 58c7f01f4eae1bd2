/*
 * Feeds damaged and extremely nested scripts to the compiler and accepts two outcomes: a script or
 * a ScriptParsingException. The first test changes a valid script at random through Mutate and
 * also limits the time for each text. The second repeats one construct 8,000 times on a thread
 * with a small stack and then tries to run what compiled.
 */
using System.Diagnostics;

namespace Quarl.Scripting.Tests;

/// <summary>
/// Whatever somebody types, the compiler answers: with a script or with its own exception, and soon.
/// Set FUZZ_TEXTS to try more than the first ten thousand.
/// </summary>
public class ScriptFuzzTests
{
    private const string Seed = """
        global int count = 5; extern double gain; const byte Small = 0x1F; List<double> levels = new List<double>() { 1.5, -2 };
        Dictionary<string, int[]> table = new Dictionary<string, int[]>();
        double Mean(List<double> values, ref int n, out bool ok)
        {
            double sum = 0; /* all */ n = values.Count; ok = n > 0 && !(n == 3) || false;
            foreach (double value in values) { sum += value; if (sum > 1E5) break; else if (sum < -1) continue; else sum -= 1; }
            for (int i = 0; i < 10; i++, n--) { n = n << 2 ^ i | 1 & ~n; }
            while (n % 2 != 0) { n = (int)(n / 2.5F) - -1; } // halve
            switch (n) { case 1: case 2: return 1; default: sum *= 2; }
            string text = $"{sum:F2}, {(ok ? 'a' : "b")} {{}}" + 'it\'s' + 12UL;
            int[][] rows = new int[][3]; rows[0] = new int[] { 1, 2 }; rows[0][1]++;
            return ok ? sum / values[0] : Math.Max(NaN, levels[0]);
        }
        int Twice(in int x) => x * 2;
        """;

    /// <summary>
    /// Chosen to upset a lexer or parser when dropped anywhere: halves of pairs, unfinished numbers
    /// and comments, a number too large for an int, a lone surrogate and a null character.
    /// </summary>
    private static readonly string[] Pieces =
    [
        "(", ")", "{", "}", "[", "]", ";", ",", ":", "?", ".", "=>", "=", "==", "<", ">", ">>", "-", "--", "++", "!", "~", "&", "|=", "^",
        "$\"", "\"", "'", "\\", "/*", "//", "\n", "0x", "0b1", "1E", "99999999999", "1.5M", "int", "void", "List", "List<int>", "null",
        "new", "ref", "out", "params", "return", "else", "if", "case", "const", "x", "n", "Mean", "values", "@", "\uD800", "\0", "É",
    ];

    [Fact]
    public void Every_text_compiles_or_is_refused()
    {
        // The seed has to compile unchanged. If it didn't, its damaged copies could be refused for
        // that one reason and the loop would test little.
        ScriptParser.LexAndParseScript(Seed);
        var texts = int.Parse(Environment.GetEnvironmentVariable("FUZZ_TEXTS") ?? "10000");
        for (var number = 0; number < texts; number++)
        {
            // The loop number is the seed of Random, so a text that fails comes out the same in
            // the next run.
            var text = Mutate(Seed, new Random(number));
            var time = Stopwatch.StartNew();
            try
            {
                ScriptParser.LexAndParseScript(text);
            }
            catch (ScriptParsingException)
            {
            }
            catch (Exception exception)
            {
                Assert.Fail($"{exception}\n\n{text}");
            }

            // A text takes less than a millisecond; the rest is for a busy machine.
            Assert.True(time.Elapsed < TimeSpan.FromMinutes(1), $"Took {time.Elapsed}:\n\n{text}");
        }
    }

    /// <summary>Running out of stack would end the whole process, and types that nest too deep make the runtime itself fail.</summary>
    [Theory]
    [InlineData("int F() => ", "(", "1;")]
    [InlineData("int F() => y", " + y", ";")]
    [InlineData("int F() => ", "y > 1 ? 1 : ", "1;")]
    [InlineData("string F() => ", "$\"{", "1;")]
    [InlineData("int F() { ", "{", "")]
    [InlineData("int F() { ", "if (y > 1) {} else ", "return 1; }")]
    [InlineData("int", "[]", " x;")]
    [InlineData("", "List<", "int x;")]
    [InlineData("", "a<int,", "")]
    public void No_nesting_is_too_deep(string start, string repeated, string end)
    {
        // The declaration of y goes first because several of the repeated parts read it.
        var text = "int y; " + start + string.Concat(Enumerable.Repeat(repeated, 8_000)) + end;

        Exception? fault = null;
        Exception? failure = null;

        // The usual stack would hold all of these.
        var thread = new Thread(Run, maxStackSize: 512 * 1024);
        thread.Start();
        // The thread writes fault and failure, so they may be read only after it has ended.
        thread.Join();

        Assert.True(fault is null or ScriptParsingException, fault?.ToString());
        Assert.True(failure is null or ScriptRuntimeException, failure?.ToString());

        void Run()
        {
            Script? script = null;
            // Record.Exception keeps exceptions from leaving the thread, which would end the
            // process. If compiling fails, script stays null and the call below is skipped. A text
            // that compiles without declaring F ends in a ScriptRuntimeException, which the test
            // accepts.
            fault = Record.Exception(() => script = ScriptParser.LexAndParseScript(text));
            failure = Record.Exception(() => script?.ExecuteFunction("F", script.PrepareScript(new GlobalRuntimeContext())));
        }
    }

    private static string Mutate(string text, Random random)
    {
        for (var changes = random.Next(1, 6); changes > 0; changes--)
        {
            var at = random.Next(text.Length);
            // Stays below both 12 and the rest of the text, so at + length lies inside it: with at
            // on the last character, Next(1) gives 0 and nothing is removed or copied.
            var length = random.Next(Math.Min(12, text.Length - at));
            text = random.Next(4) switch
            {
                0 => text.Remove(at, length),
                1 => text.Insert(random.Next(text.Length), text.Substring(at, length)),
                2 => text[..at],
                _ => text.Remove(at, length).Insert(at, Pieces[random.Next(Pieces.Length)]),
            };
            // Reached by the cut at position 0; an empty text has nothing left to remove or copy.
            if (text.Length == 0) return "";
        }

        return text;
    }
}
