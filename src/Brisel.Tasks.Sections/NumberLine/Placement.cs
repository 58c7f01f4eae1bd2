using Quarl.Utility;

namespace Brisel.Tasks.Sections;

/// <summary>A number that somebody was to put on the line, and where they put it.</summary>
/// <param name="Trial">Counts the section's trials from 0.</param>
/// <param name="Answers">The parts of the line's length at which the card was dropped. None if time ran out.</param>
/// <param name="FirstClick">When the card was first taken up, in milliseconds since 1970.</param>
internal sealed record Placement(
    int Trial, WrittenNumber Number, NumberSetLabel Set, float[] Answers, double FirstClick, Moment PresentationTime, Moment ResponseTime)
{
    /// <summary>What logs have in place of an answer that wasn't given.</summary>
    private const float None = -1;

    private const float LargestErrorOfRightAnswer = 10;

    public bool IsAnswered => Answers.Length > 0;

    /// <summary>Where the number belongs, as a part of the line's length. A line of whole numbers begins with 1.</summary>
    public float Target => (Number.Value - Set.Smallest()) / (Set.Largest() - Set.Smallest());

    public float TargetValue => Target * Set.Largest();

    public float FirstAnswer => IsAnswered ? Answers[0] * Set.Largest() : None;

    public float FinalAnswer => IsAnswered ? Answers[^1] * Set.Largest() : None;

    /// <summary>How much too far to the right the answer was.</summary>
    public float Difference => IsAnswered ? FinalAnswer - TargetValue : None;

    /// <summary>In percent of the largest number.</summary>
    public float Error => IsAnswered ? Math.Abs(Difference / Set.Largest() * 100) : None;

    /// <summary>Milliseconds from the presentation to the final answer.</summary>
    public double ReactionTime { get => IsAnswered ? field : None; init; }

    public bool IsPerfect => IsAnswered && Answers[^1] == Target;

    public bool IsCorrect => IsAnswered && Error <= LargestErrorOfRightAnswer;
}
