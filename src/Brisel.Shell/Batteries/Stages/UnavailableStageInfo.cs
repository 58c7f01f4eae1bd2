using System.Text.Json.Nodes;
using Quarl.Parameters;

namespace Brisel.Shell;

/// <summary>
/// A kind of stage whose task this version of the app doesn't have. Batteries with such stages load, keep all their settings
/// when they are saved, and go on after a word to the participant.
/// </summary>
[StringFieldDisplay("StageLabel", "Stage Label", "")]
public abstract class UnavailableStageInfo : GeneralBatteryStageInfo
{
    private JsonObject? stored;

    public override string DisplayStageTypeText => this.GetSelectionTitle();

    public override string DisplayText => StageLabel is { Length: > 0 } label ? label : DisplayStageTypeText;

    public override string DisplayName => DisplayText;

    public override bool IsTestable => false;

    public override bool UsesStandardEditor => false;

    public override JsonObject Serialize() => (JsonObject?)stored?.DeepClone() ?? base.Serialize();

    public override void Deserialize(JsonObject data)
    {
        base.Deserialize(data);
        stored = (JsonObject)data.DeepClone();
    }

    public override bool Run(BaseBatteryStageRunner runner) =>
        runner.Show("Instructions", new InstructionsStageInfo(DisplayText, "This task is not available in this version."));
}
