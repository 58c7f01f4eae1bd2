using Brisel.Benchmarks;
using Quarl.Host;

namespace Quarl.Parameters.Tests;

public class SimulatedListenerTests
{
    [Fact]
    public void A_thousand_runs_of_each_procedure_end_near_its_target()
    {
        using HeadlessHost host = new();
        Assert.All(ProcedureTable.Procedures, entry =>
        {
            var result = entry.Measure(listeners: 1000, seed: 5);

            Assert.Equal(1000, result.Ended);
            Assert.InRange(result.Mean, result.Target - entry.Tolerance, result.Target + entry.Tolerance);
        });
    }

    /// <summary>Who never gets it right, or always, still goes home.</summary>
    [Theory]
    [InlineData(-1000)]
    [InlineData(1000)]
    public void Runs_end_for_listeners_beyond_the_range(double threshold)
    {
        SimulatedListener listener = new(threshold, 1, 0, 0, new Random(1));

        Assert.All(
            ProcedureTable.Procedures,
            entry => Assert.True(SimulatedRun.Of(entry.Create(), listener, 0, 40, mostTrials: 500).HasEnded, entry.Name));
    }

    /// <summary>A scan of few steps never holds a threshold: the next one begins before it, the one after that behind it.</summary>
    [Theory]
    [InlineData(2)]
    [InlineData(3)]
    public void Short_scans_come_to_an_end(int steps)
    {
        SimulatedListener listener = new(10.5, 0.1, 0, 0, new Random(1));
        var procedure = Sample.Complete<AdaptiveScanAlgorithm>(scan => scan.Steps = steps);

        SimulatedRun run = SimulatedRun.Of(procedure, listener, 0, 30, mostTrials: 100);

        Assert.True(run.HasEnded);
        Assert.InRange(run.Threshold, 8, 13);
    }
}
