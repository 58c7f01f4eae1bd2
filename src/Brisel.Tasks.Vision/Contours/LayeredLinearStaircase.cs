namespace Brisel.Tasks.Vision;

/// <summary>
/// Makes something harder after four good answers and easier after each bad one: first in large steps, and after three reversals in
/// single ones. Whoever has found their way keeps descending with each good answer until the first bad one. An answer that would push
/// past a limit counts as a reversal, but not a bad one before the first step down: people miss the first trials while they learn what
/// to do, and would have no large steps left.
/// </summary>
public sealed class LayeredLinearStaircase
{
    private const int CorrectToStepDown = 4;
    private const int InitialReversals = 3;
    private const int ReversalsForEstimate = 3;
    private const int RecentCount = 6;

    private readonly List<float> reversalValues = [];
    private readonly Queue<float> recentValues = [];
    private int trialCount;
    private int correctSinceStep;
    private int reversalCount;
    private int earlyMisses;
    private bool isStreaking;

    /// <summary>Whether the last step made it harder; null before there was one.</summary>
    private bool? lastDown;

    public required bool LargerIsHarder { get; init; }

    public required float Min { get; init; }

    public required float Max { get; init; }

    public required float BaseStepSize { get; init; }

    /// <summary>How many base steps a large step is.</summary>
    public required int InitialStepCount { get; init; }

    /// <summary>How many reversals after the large steps end the run.</summary>
    public required int FinalReversals { get; init; }

    public required int MaxTrialCount { get; init; }

    /// <summary>What the next trial should have.</summary>
    public required float Value { get; set; }

    /// <summary>Whether the run is over. Whoever misses as often at the easiest value as others reverse will never find it harder.</summary>
    public bool IsDone => Math.Max(reversalCount, earlyMisses) - InitialReversals >= FinalReversals || trialCount >= MaxTrialCount;

    /// <summary>The average of the turning points or, while there are too few, of the last values; -1 without either.</summary>
    public float ThresholdEstimate =>
        reversalValues.Count >= ReversalsForEstimate ? reversalValues.Average()
        : recentValues.Count == RecentCount ? recentValues.Average()
        : -1;

    private bool IsInitial => reversalCount < InitialReversals;

    public void SubmitResult(bool correct)
    {
        trialCount++;
        isStreaking &= correct;
        var limit = correct == LargerIsHarder ? Max : Min;
        if (Value == limit)
        {
            correctSinceStep = 0;
            if (correct || lastDown is not null)
            {
                Reverse();
                lastDown = correct;
            }
            else
            {
                earlyMisses++;
            }
        }
        else if (!correct || ++correctSinceStep >= CorrectToStepDown || isStreaking && IsInitial)
        {
            isStreaking = correct;
            Step(down: correct, limit);
        }

        if (recentValues.Count == RecentCount) recentValues.Dequeue();
        recentValues.Enqueue(Value);
    }

    private void Step(bool down, float limit)
    {
        if (lastDown == !down) Reverse();
        // Steps up before the first one down have no direction yet: the run merely began too hard.
        if (down || lastDown is not null) lastDown = down;
        correctSinceStep = 0;
        var size = BaseStepSize * (IsInitial ? InitialStepCount : 1);
        Value = limit > Value ? Math.Min(limit, Value + size) : Math.Max(limit, Value - size);
    }

    private void Reverse()
    {
        if (++reversalCount > InitialReversals) reversalValues.Add(Value);
    }
}
