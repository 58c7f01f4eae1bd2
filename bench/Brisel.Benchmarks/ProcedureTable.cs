using Quarl.Parameters;
using Blockwise = Quarl.Parameters.Algorithms.BlockwiseStaircase;
using Staircase = Quarl.Parameters.Algorithms.SimpleStaircase;

namespace Brisel.Benchmarks;

/// <summary>
/// How well each procedure finds the threshold of a simulated listener, and at what price in trials.
/// <c>dotnet run -c Release --project bench/Brisel.Benchmarks -- procedures</c>
/// </summary>
public static class ProcedureTable
{
    private const double Threshold = 20;
    private const double Spread = 2;

    public static IReadOnlyList<Entry> Procedures { get; } =
    [
        // Where the rule steps down as often as up: p^3 = 1/2, and p^2 = 1/2.
        new("Simple Staircase, 3 down 1 up", 0.794, () => Transformed(3, reversals: 12)) { Tolerance = 2.5 },
        new("  the same, 60 reversals", 0.794, () => Transformed(3, reversals: 60)),
        new("Simple Staircase, 2 down 1 up", 0.707, () => Transformed(2, reversals: 12)) { Tolerance = 2.5 },
        new("  the same, 60 reversals", 0.707, () => Transformed(2, reversals: 60)),
        // Its default steps up are twice as long and come after two misses in a row, so the balance lies lower.
        new("Simple Staircase, as it comes", 0.687, New<SimpleStaircaseAlgorithm>),
        new("Staged Staircase, 3 down 1 up", 0.794, () =>
        {
            var procedure = New<StagedStaircaseAlgorithm>();
            procedure.WrongToStepUp = 1;
            procedure.StaircaseValues = new Staircase2Stage
            {
                Stage1Reversals = 4, Stage1StepsUp = 3, Stage1StepsDown = 3, Stage2StepsUp = 1, Stage2StepsDown = 1,
            };
            return procedure;
        }),
        new("Modified Hughson-Westlake", 0.5, New<ModifiedHughsonWestlakeAlgorithm>) { GuessRate = 0 },
        new("Adaptive Scan", 0.75, New<AdaptiveScanAlgorithm>) { CountsSteps = true },
        new("Progressive", 0.75, () =>
        {
            var procedure = New<ProgressiveAlgorithm>();
            procedure.Steps = 40;
            return procedure;
        }) { CountsSteps = true },
        new("Method of Constant Stimulus", 0.75, () =>
        {
            var procedure = New<ConstantStimulusAlgorithm>();
            ((ConstantStim1Dim)procedure.StimDimensions).Dim1Steps = 40;
            return procedure;
        }) { CountsSteps = true },
        // One step down for at most 1 error in 5 trials balances two steps up for at least 3.
        new("Blockwise Staircase, 5 trials a block", 0.659, () =>
        {
            var procedure = New<BlockwiseStaircaseAlgorithm>();
            (procedure.BlockSteps, procedure.BlockTracks) = (1, 5);
            procedure.TerminationRule = new Blockwise.ReversalCountTermination();
            return procedure;
        }),
    ];

    public static void Print()
    {
        Console.WriteLine($"1000 listeners each; logistic function, threshold {Threshold}, spread {Spread}, lapse rate 0.01; in steps");
        Console.WriteLine($"{"",-40}{"% correct",10}{"target",8}{"mean",8}{"bias",8}{"spread",8}{"trials",8}");
        foreach (var procedure in Procedures)
        {
            var result = procedure.Measure(listeners: 1000, seed: 1);
            Console.WriteLine(
                $"{procedure.Name,-40}{procedure.TargetCorrect * 100,10:F1}{result.Target,8:F2}{result.Mean,8:F2}"
                + $"{result.Mean - result.Target,8:F2}{result.Spread,8:F2}{result.Trials,8:F1}");
        }
    }

    private static SimpleStaircaseAlgorithm Transformed(int down, int reversals)
    {
        var procedure = New<SimpleStaircaseAlgorithm>();
        (procedure.CorrectToStepDown, procedure.WrongToStepUp, procedure.StepsUp) = (down, 1, 1);
        procedure.TerminationRule = new Staircase.ReversalCountTermination { Value = reversals };
        return procedure;
    }

    private static T New<T>() where T : IPropertyGroup, new()
    {
        var procedure = new T();
        procedure.BuildPartialPropertyGroup();
        return procedure;
    }

    /// <param name="TargetCorrect">The performance that the procedure looks for.</param>
    public sealed record Entry(string Name, double TargetCorrect, Func<IBinaryOutcomeAlgorithm> Create)
    {
        public double GuessRate { get; init; } = 0.5;

        /// <summary>The estimate is a number of steps passed, and steps are numbered from 0: it lies half a step further.</summary>
        public bool CountsSteps { get; init; }

        /// <summary>How far the mean may lie from the target. A short staircase still feels the turns on its way there.</summary>
        public double Tolerance { get; init; } = 1;

        public Result Measure(int listeners, int seed)
        {
            var listener = new SimulatedListener(Threshold, Spread, GuessRate, LapseRate: 0.01, new Random(seed));
            var runs = Enumerable.Range(0, listeners).Select(_ => SimulatedRun.Of(Create(), listener, -20, 60)).ToArray();
            var mean = runs.Average(run => run.Threshold);
            return new(
                listener.StepWith(TargetCorrect) + (CountsSteps ? 0.5 : 0),
                mean,
                Math.Sqrt(runs.Average(run => Math.Pow(run.Threshold - mean, 2))),
                runs.Average(run => run.Trials),
                runs.Count(run => run.HasEnded));
        }
    }

    public sealed record Result(double Target, double Mean, double Spread, double Trials, int Ended);
}
