using Quarl.Utility;
using System.Text.Json.Nodes;
using Brisel.Stimuli;
using Quarl.Host;
using Quarl.IO;
using Quarl.IO.Logging;
using Quarl.Parameters;
using Quarl.Scripting;

namespace Brisel.Shell;

/// <summary>Keeps the logs of the running battery, and tells whoever watches them what is written there.</summary>
public static partial class LogManager
{
    private static readonly PerHost<State> Current = new(() => new());

    private static readonly LogRecord<Outcome> Results = new()
    {
        { "Thresholds", "What each controlled parameter arrived at: its name, the value as text (`NaN`: nothing was measured), the value's `Unit`, and the `Path` to it in the settings, by which two of the same name are told apart. What it was compared with, as the other tones of \"Louder or not\", stands only in `Assessment`, in the header of the task's log.", outcome => outcome.Thresholds.DeepClone() },
        { "ScriptContext", "The battery's variables and their values.", outcome => outcome.Variables?.Serialize() ?? new JsonObject() },
        { "AdditionalData", "What the task has to add. `StatusCode` and `Status` tell how the search for a threshold ended. `Automated`: the program gave the answers itself, to try the task out.", outcome => outcome.AdditionalData?.DeepClone() ?? new JsonObject() },
    };

    private static readonly LogRecord<Outcome> Assessment = new("BatteryLog", "`LocalAssessment`: a hearing task has ended.")
    {
        { "Name", "The assessment's name.", outcome => outcome.Name },
        Results,
    };

    private static readonly LogRecord<Outcome> Controlled =
        new("BatteryLog", "`PLAssessment` and `Controlled`: a task whose settings a procedure drove has ended.")
        {
            { "Name", "The stage's name.", outcome => outcome.Name },
            { "TaskType", "What kind of task it was.", outcome => outcome.TaskType },
            Results,
        };

    /// <summary>A trial log for a task that begins now.</summary>
    public static GeneralBriselLog CreateGeneralLog(
        string logName, JsonObject? parameters, JsonObject? scriptContext, JsonObject? additionalHeaders = null) =>
        Open(
            logName,
            new() { ["Parameters"] = parameters?.DeepClone(), ["ScriptContext"] = scriptContext?.DeepClone() },
            additionalHeaders);

    /// <summary>A trial log for an assessment that begins now.</summary>
    /// <param name="taskType">The presentation name of the kind of task.</param>
    public static GeneralBriselLog CreateNewAssessmentLogFile(
        string name, string taskType, JsonObject assessment, JsonObject? scriptContext, JsonObject? additionalHeaders = null) =>
        Open(
            name,
            new() { ["TaskType"] = taskType, ["Assessment"] = assessment.DeepClone(), ["ScriptContext"] = scriptContext?.DeepClone() },
            additionalHeaders);

    /// <summary>The log of the running battery.</summary>
    public static BatteryLog GetBatteryLog() => Current.Value.Battery ??= new();

    public static void LogAssessment(
        string name, Moment startTime, JsonArray thresholds, GlobalRuntimeContext? variables, JsonObject? additionalData) =>
        Write("LocalAssessment", startTime, Assessment, new(name, "", thresholds, variables, additionalData));

    public static void LogPLAssessment(
        string name, string taskType, Moment startTime, JsonArray thresholds, GlobalRuntimeContext? variables, JsonObject? additionalData) =>
        Write("PLAssessment", startTime, Controlled, new(name, taskType, thresholds, variables, additionalData));

    /// <summary>The outcome of a task whose settings were driven by a procedure.</summary>
    public static void LogControlled(ControlledStageInfo stageInfo, Moment startTime, GlobalRuntimeContext? variables, JsonObject? additionalData) =>
        Write("Controlled", startTime, Controlled, new(
            stageInfo.DisplayName, stageInfo.GetSelectionSerializationName(), stageInfo.Templates.GetThresholds(), variables, additionalData));

    /// <summary>Each participant has to learn it when their answers can't be saved.</summary>
    internal static void WatchDisk() => Current.Value.ToldOfDisk = false;

    /// <summary>Closes and sends the logs of a battery that has ended.</summary>
    public static void ClearBatteryLogs()
    {
        var state = Current.Value;
        state.Battery?.CloseFile(upload: true);
        state.Battery = null;
        foreach (var log in state.General) log.CloseFile(upload: true);
        state.General.Clear();
    }

    /// <summary>Hands over the name of the log and the record whenever a task has logged something.</summary>
    /// <returns>The number under which the callback can be removed.</returns>
    public static int RegisterLogMonitor(Action<string, JsonObject> callback)
    {
        var state = Current.Value;
        state.Monitors.Add(state.NextMonitor, callback);
        return state.NextMonitor++;
    }

    public static void UnregisterLogMonitor(int id) => Current.Value.Monitors.Remove(id);

    /// <summary>
    /// Writes a record of a task. What the disk doesn't take the logger keeps, so the task goes on: if it stopped in the middle of
    /// a trial, the same answer could be given and written again. But the people in front of it must know.
    /// </summary>
    internal static void Write(JsonLogger logger, JsonObject record) => Write(() =>
    {
        if (BatteryManager.Visit is { IsDraft: true }) logger.WriteDraft(record);
        else logger.WriteJsonObject(record);
    });

    internal static void Write(Action write)
    {
        try
        {
            write();
            Current.Value.ToldOfDisk = false;
        }
        catch (Exception failure) when (FileReader.IsDiskFailure(failure))
        {
            TellOfDisk(failure);
        }
    }

    /// <remarks>What the task has to add is a result, also where a variable without one has the same name.</remarks>
    private static void Write(string stageType, Moment startTime, LogRecord<Outcome> kind, Outcome outcome) => GetBatteryLog().Write(
        stageType, startTime, kind, outcome,
        [.. (outcome.Variables?.Unmeasured ?? []).Where(variable => outcome.AdditionalData?.ContainsKey(variable) != true)]);

    private static void TellOfDisk(Exception failure)
    {
        var state = Current.Value;
        if (state.ToldOfDisk) return;
        state.ToldOfDisk = true;
        Log.Error("A trial log can't be written.", failure);
        ModalDialog.ShowSimpleModal(
            ModalDialog.Mode.Accept, "Your answers can't be saved",
            "The disk of this device is full, or can't be reached. Please tell the person who looks after this study before you go on, "
            + "and leave this app open: what you have done so far is saved as soon as there is room.");
    }

    internal static void ReportLog(string logName, JsonObject record)
    {
        foreach (var monitor in Current.Value.Monitors.Values.ToArray()) monitor(logName, record);
    }

    private static GeneralBriselLog Open(string name, JsonObject headers, JsonObject? additionalHeaders)
    {
        // The header has all settings of the task, also those that old batteries only carry along.
        if (BatteryManager.CurrentStage?.GetNamesWithoutEffect().ToArray() is [_, ..] unused) headers["WithoutEffect"] = new JsonArray([.. unused]);
        if (DescribeOwnMaterial() is { Count: > 0 } material) headers["Material"] = material;
        var display = Engine.Current.Display;
        headers["PictureTimes"] = $"{display.Times}";
        headers["PictureTimesError"] = Math.Round(display.TimesError * 1000, 1);
        headers["PressTimes"] = $"{Engine.Current.PressTimes}";
        headers["SoundDevice"] = Engine.Current.Sound.DeviceName;
        foreach (var (key, value) in additionalHeaders ?? []) headers[key] = value?.DeepClone();
        var log = new GeneralBriselLog(name, headers);
        Current.Value.General.Add(log);
        return log;
    }

    /// <summary>What the running task plays or shows that was made by computer. Nobody should take its results for research.</summary>
    internal static JsonObject DescribeOwnMaterial()
    {
        var types = new HashSet<ModuleType>();
        BatteryManager.CurrentStage?.PopulateModuleTypes(types);
        return new(ModuleLibrary.All
            .Where(module => types.Contains(module.Type) && module.FindOrigins().HasFlag(ModuleOrigins.Program))
            .Select(module => KeyValuePair.Create($"{module.Type}", (JsonNode?)module.OwnMaterial)));
    }

    private sealed record Outcome(
        string Name, string TaskType, JsonArray Thresholds, GlobalRuntimeContext? Variables, JsonObject? AdditionalData);

    private sealed class State
    {
        public BatteryLog? Battery { get; set; }

        public List<GeneralBriselLog> General { get; } = [];

        public OrderedDictionary<int, Action<string, JsonObject>> Monitors { get; } = [];

        public int NextMonitor { get; set; }

        /// <summary>Whether somebody has learned that the disk takes no records.</summary>
        public bool ToldOfDisk { get; set; }

        public bool KeepsExceptions { get; set; }

        public ExceptionLogger? Exceptions { get; set; }
    }
}
