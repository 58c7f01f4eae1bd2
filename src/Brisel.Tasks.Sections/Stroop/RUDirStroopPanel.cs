/*
 * Sets up the comparison of two groups of animals: texts, examples, trial lists, and how a trial
 * is drawn and recorded. Compare turns a StroopTrial into two functions that each fill a card,
 * plus the right side. Record writes the choice and counts it under its congruency, and Summarize
 * writes those counts out.
 */
using Brisel.Tasks.Cognitive;
using Quarl.Host;

namespace Brisel.Tasks.Sections;

/// <summary>Which side has more animals, however large they are?</summary>
public sealed class RUDirStroopPanel : RUDirComparisonPanel<RUDirStroopTaskStageInfo, StroopTrial>
{
    private const int PracticeTrials = 3;

    protected override string Subtitle => "Tap on the side with more animals";

    protected override string Instructions => "Pick the side with more animals.";

    protected override string Reminder => "Remember, tap on the side with more animals.";

    /// <summary>
    /// First 4 small against 3 large animals, then 3 small against 4 large ones, so the larger
    /// animals are wrong once and right once.
    /// </summary>
    protected override IReadOnlyList<Comparison> Examples =>
    [
        new(Small(0, 2, 4, 5), Large(1, 2, 4), Direction.Left),
        new(Small(1, 3, 4), Large(1, 3, 4, 5), Direction.Right),
    ];

    /// <summary>
    /// Never longer than the assessment: with 20 trials set it has 3, with 2 set it has 2.
    /// </summary>
    protected override IReadOnlyList<StroopTrial> CreatePractice() =>
        StroopTrial.CreateList(Math.Min(PracticeTrials, StageInfo.NumberOfTrialsPerCondition));

    protected override IReadOnlyList<StroopTrial> CreateAssessment() => StroopTrial.CreateList(StageInfo.NumberOfTrialsPerCondition);

    protected override Comparison Show(StroopTrial trial) => Compare(trial);

    internal static Comparison Compare(StroopTrial trial) => new(
        card => AnimalPanel.AddTo(card, trial.Left, trial.LeftSize == StimulusSize.Large),
        card => AnimalPanel.AddTo(card, trial.Right, trial.RightSize == StimulusSize.Large),
        trial.More);

    protected override void Record(Choice<StroopTrial> choice, RUDirAccumulator counts)
    {
        SectionLog.Write(StroopLog.Trial, choice);
        counts.Count(choice, StroopLog.IsSwitch(choice), $"{choice.Trial.Congruency}");
    }

    protected override void Summarize(RUDirAccumulator counts) => SectionLog.Summarize("NumericalStroop", StroopLog.Summary, counts);

    private static Action<Node> Small(params int[] places) => card => AnimalPanel.AddTo(card, isLarge: false, places);

    private static Action<Node> Large(params int[] places) => card => AnimalPanel.AddTo(card, isLarge: true, places);
}
