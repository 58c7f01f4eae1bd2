namespace Brisel.Tasks.Speech;

/// <summary>
/// The points for each answer, by the sentences that its color and its number come from: the right one, a disturbing one ("Mask"), or none
/// ("Rand"). "Pure" are both from the same sentence.
/// </summary>
internal sealed record ScoringRule(
    int PureCorrect,
    int PureMask,
    int MixedMask,
    int MaskNumberCorrectColor,
    int MaskColorCorrectNumber,
    int RandColorCorrectNumber,
    int RandNumberCorrectColor,
    int MaskColorRandNumber,
    int MaskNumberRandColor,
    int FullRandom)
{
    public const int Target = -1;
    public const int NoSentence = 0;

    /// <summary>Who mixes up the sentences gets less than who hears half of the right one.</summary>
    public static readonly ScoringRule Normal = new(10, 0, 0, 6, 6, 6, 6, 2, 2, 4);
    public static readonly ScoringRule NineXNine = new(10, 10, 10, 10, 10, 0, 0, 0, 0, 0);
    public static readonly ScoringRule SevenTiles = new(10, -5, 10, 10, 10, 0, 0, 0, 0, 0);
    public static readonly ScoringRule FlatOnes = new(1, 1, 1, 1, 1, 1, 1, 1, 1, 1);
    public static readonly ScoringRule DraconianPunishment = new(1, -1, -1, -1, -1, -1, -1, -1, -1, -1);

    /// <summary>What an answer brings on average, when every second one is right.</summary>
    public float Average =>
        (PureCorrect + 0.12f * (RandColorCorrectNumber + MaskColorCorrectNumber) + 0.115f * (RandNumberCorrectColor + MaskNumberCorrectColor)
            + 0.11f * (PureMask + MixedMask + FullRandom) + 0.1f * (MaskNumberRandColor + MaskColorRandNumber)) / 2;

    /// <param name="color">The sentence that the color comes from: <see cref="Target"/>, <see cref="NoSentence"/>, or the disturbing one's number.</param>
    /// <param name="number">The sentence that the number comes from, told in the same way.</param>
    public int GetScore(int color, int number) => (color, number) switch
    {
        (Target, Target) => PureCorrect,
        (Target, NoSentence) => RandNumberCorrectColor,
        (Target, _) => MaskNumberCorrectColor,
        (NoSentence, Target) => RandColorCorrectNumber,
        (_, Target) => MaskColorCorrectNumber,
        (NoSentence, NoSentence) => FullRandom,
        (NoSentence, _) => MaskNumberRandColor,
        (_, NoSentence) => MaskColorRandNumber,
        _ => color == number ? PureMask : MixedMask,
    };
}
