namespace Quarl.Parameters;

/// <summary>One run of a procedure with a simulated listener, on parameters whose value is their step number.</summary>
/// <param name="HasEnded">False when the procedure would have gone on.</param>
/// <param name="Threshold">The procedure's estimate for its first source.</param>
public sealed record SimulatedRun(bool HasEnded, int Trials, double Threshold)
{
    /// <param name="easiest">The lowest step that can be presented.</param>
    /// <param name="hardest">The highest step that can be presented.</param>
    /// <param name="mostTrials">Where to give up.</param>
    public static SimulatedRun Of(
        IBinaryOutcomeAlgorithm procedure, SimulatedListener listener, int easiest, int hardest, int mostTrials = 10_000)
    {
        var source = (AlgorithmBase)procedure;
        SteppedValue[] values = [.. Enumerable.Range(0, source.GetSourceCount()).Select(_ => new SteppedValue())];
        procedure.Initialize(listener.GuessRate);
        source.RegisterControlledParameters(values.Select((value, index) => value.CreateTemplate(index, easiest, hardest)));

        var trials = 0;
        bool hasEnded;
        while (!(hasEnded = procedure.IsDone()) && trials < mostTrials)
        {
            // What several sources make harder adds up.
            procedure.SubmitTrialResult(listener.Respond(values.Sum(value => value.GetValue())));
            trials++;
        }

        source.CleanupLinks();
        return new(hasEnded, trials, source.EstimateThresholdStep(0) ?? double.NaN);
    }

    private sealed class SteppedValue : ControlledSimpleDoubleProperty
    {
        public ControlledDoubleParameterTemplate CreateTemplate(int source, int easiest, int hardest) => new(this)
        {
            ControllerParameter = source,
            StepTemplate = new SimpleDoubleLinearSteps
            {
                Minimum = easiest,
                Maximum = hardest,
                BaseStepSize = 1,
                DecreaseParameter = false,
            },
        };
    }
}
