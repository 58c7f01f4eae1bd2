using System.Text.Json.Nodes;
using Quarl.Data;
using Quarl.Host;
using Quarl.Web;

namespace Halvard.Tovra;

/// <summary>
/// What a study's database gets to know of one section of a game: who played on which device, with which settings, and every trial.
/// </summary>
internal sealed class SessionRecord
{
    /// <summary>Until it is sent, this is their name on the device.</summary>
    public const string Participant = "participantId";

    /// <summary>The place of its study in the database. Until it is sent, another study may have begun here.</summary>
    public const string Version = "databaseVersion";

    private const string Settings = "gameSettings", Details = "details", Incomplete = "Incomplete", Buttons = "actionButtonsPosition";

    /// <summary>The members of the lines that follow the first.</summary>
    private const string Trial = "trial", List = "list", End = "end";

    /// <summary>Logs say with each trial what here the list says, and give results that follow from the samples.</summary>
    private static readonly string[] OnlyInLogs = ["Condition", "meanAbsError", "NotMeasured"];

    private readonly Outbox.Entry entry = SyncBuffer.Begin(PlayerData.LoggingName);
    private readonly JsonObject settings;
    private readonly PlayField field;
    private readonly bool isPractice;

    private SessionRecord(GameTitle game, JsonObject settings, JsonNode details, PlayField field, bool isPractice, bool byTouch)
    {
        this.settings = settings;
        this.field = field;
        this.isPractice = isPractice;
        var user = User.Load();
        var screen = Engine.Current.Screen;
        var device = new JsonObject();
        DeviceData.AddTo(device);
        entry.Add(new()
        {
            ["sessionNumber"] = user.GetPlayCountForGame(game.Name) + 1,
            ["gameType"] = game.TypeName,
            [Settings] = settings.DeepClone(),
            ["deviceDPI"] = screen.DotsPerInch * screen.Scale,
            ["Key"] = settings["key"]!.DeepClone(),
            ["appId"] = Take("appId"),
            ["build"] = Take("build"),
            ["deviceModel"] = Take("deviceModel"),
            ["deviceType"] = Take("deviceType"),
            ["graphicsDeviceName"] = Take("graphicsDeviceName"),
            ["processorCount"] = Take("processorCount"),
            ["processorFrequency"] = Take("processorFrequency"),
            ["runtimePlatform"] = Take("runtimePlatform"),
            ["systemMemorySize"] = Take("systemMemorySize"),
            ["section"] = user.Section,
            ["touchScreenEnabled"] = byTouch,
            [Participant] = PlayerData.UserName,
            [Version] = SuiteDatabase.Version,
            ["ScreenHeight"] = (int)(screen.Height * screen.Scale),
            ["ScreenWidth"] = (int)(screen.Width * screen.Scale),
            ["i18n"] = Take("i18n"),
            ["OSVersion"] = Take("OSVersion"),
            [Details] = details,
            ["PracticeApproved"] = "false",
            ["timeGameplayedUtc"] = $"{Time.UtcNow.UtcDateTime:o}",
        });

        JsonNode? Take(string name) => device[name]?.DeepClone();
    }

    /// <param name="settings">The game's, as evaluations know them.</param>
    /// <param name="details">Where the trials go.</param>
    /// <returns>Null where the study has no database, or somebody only looks at a game.</returns>
    public static SessionRecord? Begin(
        GameTitle game, JsonObject settings, JsonNode details, PlayField field, bool isPractice, bool byTouch) =>
        SuiteDatabase.IsSet && !PlayerData.IsTestRun && !(MapVisit.IsPlaying && GlobalConfig.DemoMode)
            ? new(game, settings, details, field, isPractice, byTouch)
            : null;

    /// <summary>Makes one record of its lines.</summary>
    public static JsonObject Build(JsonObject first, JsonArray lines)
    {
        var session = first.DeepClone().AsObject();
        // Without another end a crash was the end.
        session["FinishStatus"] = Incomplete;
        session["is_partial"] = true;
        foreach (var line in lines)
        {
            if (line![Trial] is { } trial)
            {
                var list = line[List]!.GetValue<string>().Split('/', StringSplitOptions.RemoveEmptyEntries);
                list.Aggregate(session[Details]!, (details, name) => details[name]!).AsArray().Add(trial.DeepClone());
            }
            else
            {
                foreach (var (name, value) in line[End]!.AsObject()) session[name] = value?.DeepClone();
            }
        }

        return session;
    }

    /// <param name="record">As the log has it.</param>
    /// <param name="list">The list among several to which it belongs, as "traceOnlyStage/trace".</param>
    public void AddTrial(JsonObject record, string list)
    {
        var trial = record.DeepClone().AsObject();
        foreach (var name in OnlyInLogs) trial.Remove(name);
        if (trial["samples"] is { } samples)
        {
            trial.Remove("samples");
            trial["samples"] = samples;
        }
        entry.Add(new() { [List] = list, [Trial] = trial });
        NoteButtons();
    }

    /// <summary>Completes the record, and sends it.</summary>
    /// <param name="status">How the section ended; null when it was broken off.</param>
    /// <param name="isPracticePassed">Whether the section was a practice that has been passed.</param>
    public void Finish(string? status, bool isPracticePassed, string? fingerUsed, FrameRate frameRate)
    {
        NoteButtons();
        var device = new JsonObject();
        DeviceData.AddTo(device);
        var end = new JsonObject
        {
            [Settings] = settings.DeepClone(),
            ["FinishStatus"] = status ?? Incomplete,
            ["is_partial"] = status is null || isPractice,
            ["FPSMean"] = frameRate.Mean,
            ["FPSVariance"] = frameRate.Variance,
            ["clientTimeZone"] = device["clientTimeZone"]!.DeepClone(),
            ["clientTimeZoneOffset"] = device["clientTimeZoneOffset"]!.DeepClone(),
            ["timesFinishedGame"] = User.Load().TimesFinishedGame,
            ["sessionCompletedUtc"] = $"{Time.UtcNow.UtcDateTime:o}",
        };
        if (fingerUsed is not null) end["fingerUsed"] = fingerUsed;
        if (isPractice) end["PracticeApproved"] = isPracticePassed;
        entry.Add(new() { [End] = end });
        _ = SyncBuffer.SyncAsync(entry);
    }

    /// <summary>The last part of a game may do without them, so what was seen last counts.</summary>
    private void NoteButtons()
    {
        var buttons = field.DescribeButtons();
        if (buttons.Count > 0 || !settings.ContainsKey(Buttons)) settings[Buttons] = buttons;
    }
}
