namespace Quarl.Parameters;

/// <summary>The course of a staircase: where it stands, which way it goes and where it turned.</summary>
internal sealed class StaircaseTrack
{
    private readonly List<int> turningPoints = [];

    /// <summary>The turning points, and the steps on which the staircase could go no further.</summary>
    private readonly List<int> halts = [];

    /// <summary>Where it turned by the answers, the end of the steps up included with which it may begin.</summary>
    private readonly List<int> turns = [];

    private bool hasGoneDown;

    public int Step { get; private set; }

    /// <summary>The latest step, also if it couldn't be taken; 0 before the first.</summary>
    public int LastStep { get; private set; }

    /// <summary>Turns, and steps that couldn't be taken.</summary>
    public int Reversals { get; private set; }

    /// <summary>The steps on which the staircase turned, as far as they count for the threshold.</summary>
    public IReadOnlyList<int> TurningPoints => turningPoints;

    /// <summary>Where the staircase has stayed. Unlike a mean, a few early turns don't lead it away from there.</summary>
    public int Middle => halts.Count > 0 ? halts.Order().ElementAt(halts.Count / 2) : Step;

    /// <summary>
    /// Whether the staircase is no longer on its way. It has turned, and not left its turns behind since, as it does after a lucky guess or a
    /// lapse far from the threshold.
    /// </summary>
    public bool HasArrived => turns.Count > 0 && Math.Max(turns.Min() - Step, Step - turns.Max()) <= 2 * Math.Abs(LastStep);

    /// <summary>Takes a step if the templates can follow.</summary>
    /// <param name="stepTo">Moves the templates.</param>
    /// <param name="isCounted">Whether the threshold is looked for by now.</param>
    /// <param name="countsBlock">Whether a step that can't be taken counts for it like a turn.</param>
    public bool Take(int step, Func<int, StepStatus> stepTo, bool isCounted = true, bool countsBlock = true)
    {
        if (LastStep != 0 && step > 0 != LastStep > 0)
        {
            // Steps up before the first step down only look for a level that is heard: their end is no reversal.
            if (hasGoneDown) CountReversal(isCounted, isCounted);
            turns.Add(Step);
        }

        LastStep = step;
        hasGoneDown |= step > 0;
        if (stepTo(Step + step) != StepStatus.Success)
        {
            CountReversal(isCounted, isCounted && countsBlock);
            return false;
        }

        Step += step;
        return true;
    }

    private void CountReversal(bool isCounted, bool countsForThreshold)
    {
        Reversals++;
        if (isCounted) halts.Add(Step);
        if (countsForThreshold) turningPoints.Add(Step);
    }
}

/// <summary>The rule "so many right in a row: harder; so many wrong in a row: easier".</summary>
internal sealed class ResponseRun
{
    private int correct;
    private int incorrect;

    /// <returns>1 for a step down, -1 for a step up, 0 for none.</returns>
    public int Add(bool isCorrect, int correctToStepDown, int wrongToStepUp)
    {
        (correct, incorrect) = isCorrect ? (correct + 1, 0) : (0, incorrect + 1);
        if (isCorrect) return correct >= correctToStepDown ? 1 : 0;
        return incorrect >= wrongToStepUp ? -1 : 0;
    }

    /// <summary>Which of the two comes first for somebody who is right so often: enough wrong answers in a row, or enough right ones.</summary>
    public static (double Up, double Down) FindChances(double rate, int correctToStepDown, int wrongToStepUp)
    {
        var (right, wrong) = (Math.Pow(rate, correctToStepDown - 1), Math.Pow(1 - rate, wrongToStepUp - 1));
        var down = right * (1 - wrong * (1 - rate)) / (right + wrong - right * wrong);
        return (1 - down, down);
    }

    public void Reset() => (correct, incorrect) = (0, 0);
}
