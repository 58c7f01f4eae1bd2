/*
 * Compares compiling and running one program, written once in the Quarl script language and once
 * in JavaScript for Jint. The constructor prepares both sides, so the two run benchmarks measure
 * just the call of Run, while the two compile benchmarks start from the text at each call. The
 * context and the engine live as long as the instance, and calls of Run share them. The comparison
 * holds only while both texts do the same work and both calls pass the same number of passes.
 */
using BenchmarkDotNet.Attributes;
using Jint;
using Quarl.Scripting;

namespace Brisel.Benchmarks;

/// <summary>
/// The script language beside a JavaScript interpreter, on the same program: an adaptive procedure as studies script them.
/// </summary>
[MemoryDiagnoser]
public class ScriptBenchmarks
{
    /// <summary>
    /// Compile measures this whole text, but the benchmarks execute only Run, and Weigh through it.
    /// In the procedure, three hits take the level from 60 to 52; a miss then counts the first
    /// reversal, halves the step to 4 and raises the level to 56. The next reversal makes the step
    /// 2, where it stays, since it is halved only while above SmallStep. IsDone stops at 8
    /// reversals or 64 trials, so history doesn't wrap before then.
    /// </summary>
    private const string ScriptText = """
        // An adaptive procedure: the level falls after three hits in a row and rises after each miss.
        const int Reversals = 8;
        const double SmallStep = 2.0;
        double level = 60.0;
        double step = 8.0;
        int hits = 0;
        int reversals = 0;
        int direction = 0;
        double[] history = new double[64];
        int trials = 0;

        double Clamp(double value, double low, double high)
        {
            if (value < low)
            {
                return low;
            }
            if (value > high)
            {
                return high;
            }
            return value;
        }

        void Turn(int to)
        {
            if (direction != 0 && direction != to)
            {
                reversals++;
                if (step > SmallStep)
                {
                    step = step / 2;
                }
            }
            direction = to;
        }

        double Next(bool correct)
        {
            history[trials % 64] = level;
            trials++;
            if (correct)
            {
                hits++;
                if (hits == 3)
                {
                    hits = 0;
                    Turn(-1);
                    level = Clamp(level - step, 0.0, 90.0);
                }
            }
            else
            {
                hits = 0;
                Turn(1);
                level = Clamp(level + step, 0.0, 90.0);
            }
            return level;
        }

        bool IsDone()
        {
            return reversals >= Reversals || trials >= 64;
        }

        double Threshold()
        {
            double sum = 0;
            int count = 0;
            for (int i = 0; i < 64; i++)
            {
                if (i < trials && history[i] > 0.0)
                {
                    sum += history[i];
                    count++;
                }
            }
            if (count == 0)
            {
                return NaN;
            }
            return sum / count;
        }

        double Weigh(double value, int i)
        {
            return value * 0.5 + i % 7;
        }

        double Run(int passes)
        {
            double total = 0;
            for (int i = 0; i < passes; i++)
            {
                history[i % 64] = Weigh(history[(i + 1) % 64], i);
                total = total + history[i % 64] - 1;
            }
            return total;
        }
        """;

    /// <summary>
    /// Mirrors ScriptText function by function, so a change to one belongs in the other. The array
    /// is filled with zeros because unfilled slots are undefined: the first pass of Run reads
    /// history[1] before anything is written there, and the total would become NaN. Starting from
    /// zeros, the first three passes store 0, 1 and 2 and bring the total to -1, -1 and 0. Halving
    /// in Weigh keeps the stored values below 12, however many passes follow.
    /// </summary>
    private const string JavaScript = """
        // An adaptive procedure: the level falls after three hits in a row and rises after each miss.
        const Reversals = 8;
        const SmallStep = 2.0;
        let level = 60.0;
        let step = 8.0;
        let hits = 0;
        let reversals = 0;
        let direction = 0;
        let history = new Array(64).fill(0);
        let trials = 0;

        function Clamp(value, low, high)
        {
            if (value < low)
            {
                return low;
            }
            if (value > high)
            {
                return high;
            }
            return value;
        }

        function Turn(to)
        {
            if (direction != 0 && direction != to)
            {
                reversals++;
                if (step > SmallStep)
                {
                    step = step / 2;
                }
            }
            direction = to;
        }

        function Next(correct)
        {
            history[trials % 64] = level;
            trials++;
            if (correct)
            {
                hits++;
                if (hits == 3)
                {
                    hits = 0;
                    Turn(-1);
                    level = Clamp(level - step, 0.0, 90.0);
                }
            }
            else
            {
                hits = 0;
                Turn(1);
                level = Clamp(level + step, 0.0, 90.0);
            }
            return level;
        }

        function IsDone()
        {
            return reversals >= Reversals || trials >= 64;
        }

        function Threshold()
        {
            let sum = 0;
            let count = 0;
            for (let i = 0; i < 64; i++)
            {
                if (i < trials && history[i] > 0.0)
                {
                    sum += history[i];
                    count++;
                }
            }
            if (count == 0)
            {
                return NaN;
            }
            return sum / count;
        }

        function Weigh(value, i)
        {
            return value * 0.5 + i % 7;
        }

        function Run(passes)
        {
            let total = 0;
            for (let i = 0; i < passes; i++)
            {
                history[i % 64] = Weigh(history[(i + 1) % 64], i);
                total = total + history[i % 64] - 1;
            }
            return total;
        }
        """;

    private readonly Script script;
    /// <summary>
    /// Handed to each call of Run, so preparing the script is no part of what Run measures.
    /// </summary>
    private readonly ScriptRuntimeContext context;
    /// <summary>
    /// Keeps the JavaScript globals between calls: each RunWithJint begins with the history that
    /// the last one left, which changes the numbers but not the amount of work.
    /// </summary>
    private readonly Engine engine = new();

    /// <summary>
    /// BenchmarkDotNet creates the instance before it measures, so nothing in here counts towards a
    /// result.
    /// </summary>
    public ScriptBenchmarks()
    {
        script = ScriptParser.LexAndParseScript(ScriptText);
        context = script.PrepareScript(new GlobalRuntimeContext());
        // Executing the text declares its functions and globals in the engine; without it, Invoke
        // would find no Run.
        engine.Execute(JavaScript);
    }

    /// <summary>
    /// The result is returned so that the work can't be optimised away as unused.
    /// </summary>
    [Benchmark]
    public Script Compile() => ScriptParser.LexAndParseScript(ScriptText);

    /// <summary>
    /// Static, so it needs no engine: it parses and prepares the text without executing it, as the
    /// counterpart of Compile.
    /// </summary>
    [Benchmark]
    public object CompileWithJint() => Engine.PrepareScript(JavaScript);

    /// <summary>A million passes, each with arithmetic, array access and a function call.</summary>
    [Benchmark]
    public double Run() => script.ExecuteFunction<double>("Run", context, 1_000_000);

    /// <summary>
    /// The count must equal the one in Run above. AsNumber unwraps the JavaScript value into a
    /// double, and throws if it is no number.
    /// </summary>
    [Benchmark]
    public double RunWithJint() => engine.Invoke("Run", 1_000_000).AsNumber();
}
