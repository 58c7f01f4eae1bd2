namespace Quarl.Parameters;

internal static class Guessing
{
    /// <summary>What a threshold is that <see cref="StepsPassed"/> gives.</summary>
    public const string ThresholdInfo = "The threshold is the first step that wasn't passed, so the border lies half a step before it.";

    /// <summary>How many of the trials the listener really heard or saw: the correct ones without the lucky ones.</summary>
    public static double TrueHits(int correct, int trials, double guessRate) => (correct - guessRate * trials) / (1 - guessRate);

    /// <summary>The area under the psychometric function, in steps, when every step had the same number of trials.</summary>
    public static double StepsPassed(int correct, int trials, double guessRate, double trialsPerStep) =>
        TrueHits(correct, trials, guessRate) / trialsPerStep;
}
