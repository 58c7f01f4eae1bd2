using Quarl.Parameters;
using Quarl.Scripting;

namespace Brisel.Shell;

/// <summary>The base of panels and tasks: stages with a label, and with a condition on which they run.</summary>
/// <example>
/// A task's settings. The program lists them with the panel that plays them: see <see cref="StageKind.Of{TStage, TPanel}"/>.
/// <code>
/// [PropertyChoiceTitle("Cognitive: Digit Span", "DigitSpan")]
/// [StringFieldDisplay("StageLabel", "Stage Label", "Digit Span")]
/// public sealed class DigitSpanStageInfo : GeneralBatteryStageInfo
/// {
///     public override string DisplayStageTypeText => "Digit Span";
///
///     [IntFieldDisplay("Longest Sequence", initial: 9, minimum: 2, maximum: 20)]
///     public int LongestSequence { get; set; }
///
///     public override bool Run(BaseBatteryStageRunner runner) => runner.Show(this);
/// }
/// </code>
/// </example>
public abstract class GeneralBatteryStageInfo : BatteryStageInfo
{
    /// <remarks>Each kind declares the field's display, with its own first label.</remarks>
    [DisplayInputField]
    public string StageLabel { get; set; } = "";

    [AppendSelection(
        typeof(NoStagePrecursor), typeof(BooleanConditionalStagePrecursor),
        typeof(StringComparisonStagePrecursor), typeof(ScriptConditionalStagePrecursor))]
    [OverrideDefaultOrdering(2000)]
    [KeySearchTerminator]
    public IStagePrecursor StagePrecursor { get; set; } = null!;

    public override string DisplayText => StageLabel;

    public override string DisplayName => StageLabel;

    public override void UpdateStateVarRectifier(InputRectificationContainer rectifier)
    {
        this.ExtractVariables(rectifier);
        StagePrecursor.UpdateStateVarRectifier(rectifier);
    }

    public override bool GetShouldRun(GlobalRuntimeContext globalContext) => StagePrecursor.GetShouldRun(globalContext);

    public override bool CurrentValuesValid() => StagePrecursor.CurrentValuesValid();
}
