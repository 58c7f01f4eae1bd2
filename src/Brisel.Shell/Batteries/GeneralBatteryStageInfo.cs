using Quarl.Parameters;

namespace Brisel.Shell;

/// <summary>The base of panels and tasks: stages with a label, and with a condition on which they run.</summary>
/// <example>
/// A task's settings. The program lists them with the panel that plays them: see <see cref="StageKind.Of{TStage, TPanel}"/>.
/// <code>
/// [PropertyChoiceTitle("Digit Span", "DigitSpan")]
/// [PropertyChoiceInfo("Participants see digits, and type them in the same order.")]
/// public sealed class DigitSpanStageInfo : GeneralBatteryStageInfo
/// {
///     [IntFieldDisplay("Longest Sequence", initial: 9, minimum: 2, maximum: 20)]
///     [FieldInfo("How many digits come at most. Usually 9.")]
///     public int LongestSequence { get; set; }
/// }
/// </code>
/// </example>
public abstract class GeneralBatteryStageInfo : BatteryStageInfo
{
    protected GeneralBatteryStageInfo()
    {
        if (StageLabel == "") StageLabel = DisplayStageTypeText;
    }

    /// <remarks>A kind whose label begins otherwise than with its name declares the field's display anew.</remarks>
    [StringFieldDisplay("Stage Label")]
    [FieldInfo("What the battery and its logs call this stage.")]
    public string StageLabel { get; set; } = "";

    [AppendSelection(
        typeof(NoStagePrecursor), typeof(BooleanConditionalStagePrecursor),
        typeof(StringComparisonStagePrecursor), typeof(ScriptConditionalStagePrecursor))]
    [OverrideDefaultOrdering(2000)]
    [KeySearchTerminator]
    public IStagePrecursor StagePrecursor { get; set; } = null!;

    public override string DisplayStageTypeText => this.GetSelectionTitle();

    public override string DisplayText => StageLabel;

    public override string DisplayName => StageLabel;

    public sealed override string TypedName => StageLabel;

    public sealed override IStagePrecursor Condition => StagePrecursor;

    public override void UpdateStateVarRectifier(InputRectificationContainer rectifier)
    {
        this.ExtractVariables(rectifier);
        StagePrecursor.UpdateStateVarRectifier(rectifier);
    }

    public override bool Run(BaseBatteryStageRunner runner) => runner.Show(this);
}
