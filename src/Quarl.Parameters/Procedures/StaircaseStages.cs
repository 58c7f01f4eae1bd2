/*
 * Holds the step sizes and lengths of the stages of a staircase that has one, two or three of
 * them. Each concrete class keeps its values in separate input fields and lists them in Stages;
 * the base class answers the interface's questions by using the StaircaseStage as an index into
 * that array. The staircase asks GetStageLimit which stage is the last and GetReversals when the
 * earlier ones end, so the order of the array is the order of the run.
 */
using Quarl.Host;

namespace Quarl.Parameters;

/// <summary>
/// The numbers are indexes into Stages, and the algorithm moves on with ++, so they have to stay
/// consecutive from 0.
/// </summary>
public enum StaircaseStage
{
    Stage1 = 0,
    Stage2 = 1,
    Stage3 = 2,
}

/// <summary>The step sizes of a staged staircase, and when each stage ends.</summary>
[PropertyGroupTitle("Stages")]
[PropertyGroupInfo("The step sizes, from large to small, and when each stage ends.")]
public interface IStaircaseStage : IPropertyGroup
{
    /// <summary>The reversals that end a stage; 0 for the last.</summary>
    int GetReversals(StaircaseStage stage);

    int GetStepsUp(StaircaseStage stage);

    int GetStepsDown(StaircaseStage stage);

    /// <summary>Index of the last stage.</summary>
    int GetStageLimit();
}

public abstract class StaircaseStages : StimulusPropertyGroup, IStaircaseStage
{
    /// <summary>
    /// Built from the fields at each access, so a changed setting shows at the next lookup. The
    /// last entry has 0 reversals, since no stage follows it.
    /// </summary>
    protected abstract Stage[] Stages { get; }

    public int GetReversals(StaircaseStage stage) => Get(stage).Reversals;

    public int GetStepsUp(StaircaseStage stage) => Get(stage).StepsUp;

    public int GetStepsDown(StaircaseStage stage) => Get(stage).StepsDown;

    /// <summary>
    /// An index, not a count: two stages give 1, which the algorithm casts to Stage2.
    /// </summary>
    public int GetStageLimit() => Stages.Length - 1;

    private Stage Get(StaircaseStage stage)
    {
        if (stage is < StaircaseStage.Stage1 or > StaircaseStage.Stage3) Log.Error($"Unexpected StaircaseStage: {stage}");
        // A stage that this choice lacks, such as Stage3 of two, gives a Stage of zeros without a
        // log entry, as the check above knows only the bounds of the enumeration. A step size of 0
        // would mean that no step is taken; GetStage avoids this by stopping at GetStageLimit.
        return Stages.ElementAtOrDefault((int)stage);
    }

    /// <summary>
    /// As a struct it has a default of zeros instead of null, on which Get relies for a missing
    /// index.
    /// </summary>
    protected readonly record struct Stage(int Reversals, int StepsUp, int StepsDown);
}

/// <summary>
/// The second title is the "Type" in stored JSON, so changing it would part stored settings from
/// this class; the first is only shown.
/// </summary>
[PropertyChoiceTitle("1 Stage", "1Stage")]
[PropertyChoiceInfo("All steps have one size.")]
public sealed class Staircase1Stage : StaircaseStages
{
    /// <summary>
    /// BigSteps is declared on StagedStaircaseAlgorithm and gives this field its initial 3 and its
    /// limits of 1 and 10000. A new name there has to be repeated in each mirror.
    /// </summary>
    [FieldMirrorDisplay("BigSteps", "Stage 1 Steps Up")]
    [FieldInfo("How many steps it goes towards easy after mistakes, in this stage. Usually 3.")]
    public int Stage1StepsUp { get; set; }
    [DisplayInputFieldKey] public string Stage1StepsUpKey { get; set; } = "";

    [FieldMirrorDisplay("BigSteps", "Stage 1 Steps Down")]
    [FieldInfo("How many steps it goes towards hard after right answers, in this stage. Usually 3.")]
    public int Stage1StepsDown { get; set; }
    [DisplayInputFieldKey] public string Stage1StepsDownKey { get; set; } = "";

    protected override Stage[] Stages => [new(0, Stage1StepsUp, Stage1StepsDown)];
}

[PropertyChoiceTitle("2 Stages", "2Stages")]
[PropertyChoiceInfo("Large steps, then small ones.")]
public sealed class Staircase2Stage : StaircaseStages
{
    [FieldMirrorDisplay("Reversals", "Stage 1 Reversals")]
    [FieldInfo("After so many turning points the next stage begins. Usually 5.")]
    public int Stage1Reversals { get; set; }
    [DisplayInputFieldKey] public string Stage1ReversalsKey { get; set; } = "";

    [FieldMirrorDisplay("BigSteps", "Stage 1 Steps Up")]
    [FieldInfo("How many steps it goes towards easy after mistakes, in this stage. Usually 3.")]
    public int Stage1StepsUp { get; set; }
    [DisplayInputFieldKey] public string Stage1StepsUpKey { get; set; } = "";

    [FieldMirrorDisplay("BigSteps", "Stage 1 Steps Down")]
    [FieldInfo("How many steps it goes towards hard after right answers, in this stage. Usually 3.")]
    public int Stage1StepsDown { get; set; }
    [DisplayInputFieldKey] public string Stage1StepsDownKey { get; set; } = "";

    /// <summary>
    /// Mirrors Steps instead of BigSteps, so it starts at 1 and the second stage is finer from the
    /// outset.
    /// </summary>
    [FieldMirrorDisplay("Steps", "Stage 2 Steps Up")]
    [FieldInfo("How many steps it goes towards easy after mistakes, in this stage. Usually 1.")]
    public int Stage2StepsUp { get; set; }
    [DisplayInputFieldKey] public string Stage2StepsUpKey { get; set; } = "";

    [FieldMirrorDisplay("Steps", "Stage 2 Steps Down")]
    [FieldInfo("How many steps it goes towards hard after right answers, in this stage. Usually 1.")]
    public int Stage2StepsDown { get; set; }
    [DisplayInputFieldKey] public string Stage2StepsDownKey { get; set; } = "";

    /// <summary>
    /// With the initial values this is (5, 3, 3) and (0, 1, 1): steps of 3 up to and including the
    /// one that makes the fifth reversal, then steps of 1.
    /// </summary>
    protected override Stage[] Stages => [new(Stage1Reversals, Stage1StepsUp, Stage1StepsDown), new(0, Stage2StepsUp, Stage2StepsDown)];
}

[PropertyChoiceTitle("3 Stages", "3Stages")]
[PropertyChoiceInfo("Three sizes of steps.")]
public sealed class Staircase3Stage : StaircaseStages
{
    [FieldMirrorDisplay("Reversals", "Stage 1 Reversals")]
    [FieldInfo("After so many turning points the next stage begins. Usually 5.")]
    public int Stage1Reversals { get; set; }
    [DisplayInputFieldKey] public string Stage1ReversalsKey { get; set; } = "";

    [FieldMirrorDisplay("BigSteps", "Stage 1 Steps Up")]
    [FieldInfo("How many steps it goes towards easy after mistakes, in this stage. Usually 3.")]
    public int Stage1StepsUp { get; set; }
    [DisplayInputFieldKey] public string Stage1StepsUpKey { get; set; } = "";

    [FieldMirrorDisplay("BigSteps", "Stage 1 Steps Down")]
    [FieldInfo("How many steps it goes towards hard after right answers, in this stage. Usually 3.")]
    public int Stage1StepsDown { get; set; }
    [DisplayInputFieldKey] public string Stage1StepsDownKey { get; set; } = "";

    /// <summary>
    /// Counted from the end of stage 1, not from the start of the test: with 5 and 5 the last stage
    /// begins after 10 reversals.
    /// </summary>
    [FieldMirrorDisplay("Reversals", "Stage 2 Reversals")]
    [FieldInfo("After so many turning points the next stage begins. Usually 5.")]
    public int Stage2Reversals { get; set; }
    [DisplayInputFieldKey] public string Stage2ReversalsKey { get; set; } = "";

    [FieldMirrorDisplay("Steps", "Stage 2 Steps Up")]
    [FieldInfo("How many steps it goes towards easy after mistakes, in this stage. Usually 1.")]
    public int Stage2StepsUp { get; set; }
    [DisplayInputFieldKey] public string Stage2StepsUpKey { get; set; } = "";

    [FieldMirrorDisplay("Steps", "Stage 2 Steps Down")]
    [FieldInfo("How many steps it goes towards hard after right answers, in this stage. Usually 1.")]
    public int Stage2StepsDown { get; set; }
    [DisplayInputFieldKey] public string Stage2StepsDownKey { get; set; } = "";

    /// <summary>
    /// Starts at the same 1 as stage 2, so there are three different sizes only after one of the
    /// two is changed.
    /// </summary>
    [FieldMirrorDisplay("Steps", "Stage 3 Steps Up")]
    [FieldInfo("How many steps it goes towards easy after mistakes, in this stage. Usually 1.")]
    public int Stage3StepsUp { get; set; }
    [DisplayInputFieldKey] public string Stage3StepsUpKey { get; set; } = "";

    [FieldMirrorDisplay("Steps", "Stage 3 Steps Down")]
    [FieldInfo("How many steps it goes towards hard after right answers, in this stage. Usually 1.")]
    public int Stage3StepsDown { get; set; }
    [DisplayInputFieldKey] public string Stage3StepsDownKey { get; set; } = "";

    protected override Stage[] Stages =>
    [
        new(Stage1Reversals, Stage1StepsUp, Stage1StepsDown),
        new(Stage2Reversals, Stage2StepsUp, Stage2StepsDown),
        new(0, Stage3StepsUp, Stage3StepsDown),
    ];
}
