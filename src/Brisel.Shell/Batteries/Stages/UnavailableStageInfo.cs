using System.Text.Json.Nodes;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Shell;

/// <summary>
/// A stage whose task this version of the app doesn't have. Its battery loads, keeps all of its settings when it is saved, and
/// goes on after a word to the participant.
/// </summary>
[PropertyChoiceTitle("Unavailable")]
[StringFieldDisplay("StageLabel", "Stage Label", "")]
public sealed class UnavailableStageInfo : GeneralBatteryStageInfo
{
    private const string Content = "Stage";
    private JsonObject stored = [];

    public override string DisplayStageTypeText => stored["Type"]?.ToString() ?? "";

    public override string DisplayText => StageLabel.Length > 0 ? StageLabel : DisplayStageTypeText;

    public override string DisplayName => DisplayText;

    public override bool IsTestable => false;

    public override bool UsesStandardEditor => false;

    /// <summary>The document of a stage as one that this class reads.</summary>
    internal static JsonObject Wrap(JsonNode stage) => new() { ["Type"] = "Unavailable", [Content] = stage.DeepClone() };

    internal UnavailableStageInfo Clone()
    {
        var copy = new UnavailableStageInfo();
        copy.Deserialize(Wrap(stored));
        return copy;
    }

    public override JsonObject Serialize() => (JsonObject)stored.DeepClone();

    public override void Deserialize(JsonObject data)
    {
        stored = (JsonObject)data[Content]!.DeepClone();
        // The label and the condition are the same for all tasks.
        this.Internal_RawDeserialize(stored);
    }

    public override SettingsFault? FindFault() =>
        new($"This version doesn't have the task \"{DisplayStageTypeText}\". Participants are told so, and go on.") { LetsRun = true };

    public override bool Run(BaseBatteryStageRunner runner) => Tell(runner, DisplayText);

    /// <summary>Tells the participant that a stage can't be played, and waits for them to go on.</summary>
    internal static bool Tell(BaseBatteryStageRunner runner, string stage)
    {
        const string reason = "This task is not available in this version.";
        Log.Error($"Unimplemented BatteryStageInfo Support: {stage}");
        BatteryManager.NoteFailure(reason);
        var page = new InstructionsStageInfo(stage, reason);
        return runner.Show<StagePanel>(page.GetSelectionSerializationName(), panel => panel.BeginTask(page, runner.ScriptContext));
    }
}
