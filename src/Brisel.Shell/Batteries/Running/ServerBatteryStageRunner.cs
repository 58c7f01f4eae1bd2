using System.Text.Json.Nodes;
using Quarl.Data;
using Quarl.Host;
using Quarl.Scripting;
using Quarl.Web;

namespace Brisel.Shell;

/// <summary>Runs what a study's server decides after each few stages, from all that was logged until then.</summary>
public sealed class ServerBatteryStageRunner : BaseBatteryStageRunner
{
    private readonly Guid session = Guid.NewGuid();
    private readonly string primerBatteryFilename;
    private readonly List<SwitchboardBatteryRun> runs = [];
    private readonly Queue<BatteryStageInfo> received = new();
    private readonly int monitor;
    private Dictionary<string, List<JsonObject>> logs = [];
    private bool failed;

    /// <param name="primerBatteryFilename">The battery with which the server begins.</param>
    public ServerBatteryStageRunner(GlobalRuntimeContext scriptContext, string primerBatteryFilename) : base(scriptContext)
    {
        this.primerBatteryFilename = primerBatteryFilename;
        monitor = LogManager.RegisterLogMonitor(ReceiveLogData);
    }

    public override void Cleanup()
    {
        base.Cleanup();
        LogManager.UnregisterLogMonitor(monitor);
    }

    protected override async Task<BatteryStageInfo?> AdvanceToNextStage()
    {
        if (failed)
        {
            // The study protocol must not count this element as done, so that the participant gets it again the next time.
            BatteryManager.AbortBattery();
            return null;
        }
        if (received.Count == 0 && await Receive() is { } error)
        {
            failed = true;
            var (header, body) = Fault.Describe(
                "Server Communication Error", error, "The study's server gives no next task. What you have done is kept.");
            return new InstructionsStageInfo(header, body);
        }
        if (!received.TryDequeue(out var stage)) return null;
        logs = [];
        runs.Add(new(stage.Serialize(), logs));
        return stage;
    }

    /// <summary>Takes the next stages from the server. There are none left when none come.</summary>
    /// <returns>What went wrong, or null.</returns>
    private async Task<string?> Receive()
    {
        var answer = await AskServer();
        if (answer.HasError) return answer.ErrorMessage;
        if (IsOver || answer.Value is not { Count: > 0 } data) return null;
        try
        {
            BatterySerialization.ApplyBatteryDataUpdates(data);
            var battery = new BatteryInfo(data, BatteryFolder.User);
            if (battery.StageCount == 0) return null;
            if (!BatteryCheck.PreprocessAndVerifyBattery(battery, out var before))
            {
                // A dialog has said why. The participant gets this element again the next time.
                BatteryManager.AbortFailedBattery("The server sent a battery that can't run.");
                return null;
            }
            foreach (var stage in before.Concat(battery.Stages)) received.Enqueue(stage);
            return null;
        }
        catch (Exception failure)
        {
            Log.Error("The server sent a battery that can't be read.", failure);
            return "The server sent a battery that this version can't read.";
        }
    }

    private async Task<WebResponse<JsonObject>> AskServer()
    {
        // Nothing is written to this log. The server wants to know how the logs of this session are named.
        var log = new GeneralBriselLog("FakeMLLog");
        SimpleOverlayUI.Show("Please wait while we prepare your next task...", delayBeforeShowing: 0.5);
        try
        {
            return await AWSServer.GetModelBatteryAsync(
                PlayerData.UserName, study: "", session, log.FilenamePrefix, serverCode: "", primerBatteryFilename, log.Headers, runs,
                progressReporter: null, mlModel: "nn", modelConfig: 1);
        }
        finally
        {
            SimpleOverlayUI.Hide();
        }
    }

    private void ReceiveLogData(string logName, JsonObject record)
    {
        if (!logs.TryGetValue(logName, out var records)) logs.Add(logName, records = []);
        records.Add((JsonObject)record.DeepClone());
    }
}
