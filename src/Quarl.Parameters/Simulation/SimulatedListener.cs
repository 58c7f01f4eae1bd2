namespace Quarl.Parameters;

/// <summary>
/// A participant for trying procedures out. The chance of a correct response falls with the step number along a logistic
/// psychometric function, from nearly 1 down to guessing.
/// </summary>
/// <param name="Threshold">The step halfway between knowing and guessing.</param>
/// <param name="Spread">Steps over which the odds of knowing change by a factor of e.</param>
/// <param name="GuessRate">How often a guess is right.</param>
/// <param name="LapseRate">How often the listener misses what is plain to hear.</param>
public sealed record SimulatedListener(double Threshold, double Spread, double GuessRate, double LapseRate, Random Random)
{
    public double ChanceOfCorrect(double step) =>
        GuessRate + (1 - GuessRate - LapseRate) / (1 + Math.Exp((step - Threshold) / Spread));

    /// <summary>The step on which the listener is right so often.</summary>
    public double StepWith(double chanceOfCorrect) =>
        Threshold + Spread * Math.Log((1 - GuessRate - LapseRate) / (chanceOfCorrect - GuessRate) - 1);

    public bool Respond(double step) => Random.NextDouble() < ChanceOfCorrect(step);
}
