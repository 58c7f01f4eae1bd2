namespace Brisel.Tasks.Sections;

/// <summary>A number that somebody was to put on the line, and where they put it.</summary>
/// <param name="Trial">Counts the section's trials from 0.</param>
/// <param name="Answers">The parts of the line's length at which the card was dropped. None if time ran out.</param>
/// <param name="FirstClick">When the card was first taken up, in milliseconds since 1970.</param>
internal sealed record Placement(
    int Trial, WrittenNumber Number, NumberSetLabel Set, float[] Answers, double FirstClick, double PresentationTime, double ResponseTime)
{
    private const float LargestErrorOfRightAnswer = 10;

    public bool IsAnswered => Answers.Length > 0;

    /// <summary>Where the number belongs, as a part of the line's length. A line of whole numbers begins with 1.</summary>
    public float Target => TargetOf(Number, Set);

    public float TargetValue => Target * Set.Largest();

    public float FirstAnswer => Answers[0] * Set.Largest();

    public float FinalAnswer => Answers[^1] * Set.Largest();

    /// <summary>How much too far to the right the answer was.</summary>
    public float Difference => FinalAnswer - TargetValue;

    /// <summary>In percent of the largest number.</summary>
    public float Error => Math.Abs(Difference / Set.Largest() * 100);

    public bool IsPerfect => IsAnswered && Answers[^1] == Target;

    public bool IsCorrect => IsAnswered && Error <= LargestErrorOfRightAnswer;

    public static float TargetOf(WrittenNumber number, NumberSetLabel set) =>
        set == NumberSetLabel.WholeNumbers ? (number.Value - 1) / (set.Largest() - 1) : number.Value;
}
