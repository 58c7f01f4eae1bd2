/*
 * Runs server-driven batteries against a local server whose replies each test queues beforehand.
 * The runner sends what was logged and gets the next battery, which the shell's panels show, until
 * a reply ends the run or something fails. Every request takes one reply from the queue, so a test
 * has to queue them in the order of the requests, before it starts the battery.
 */
using System.Text.Json.Nodes;
using Quarl.Data;
using Quarl.Data.Tests;

namespace Brisel.Shell.Tests;

public sealed class ServerBatteryTests : IDisposable
{
    private readonly TestShell shell = new();
    private readonly Queue<Reply> replies = new();
    private readonly LocalServer server;

    public ServerBatteryTests()
    {
        // Dequeue throws on an empty queue, so a request that a test didn't plan for gets no
        // prepared answer.
        server = new(_ => replies.Dequeue());
        Administrator.LogIn();
        SettingsStore.SetSetting("EC2APIEndpoint", server.Url);
    }

    public void Dispose()
    {
        shell.Dispose();
        server.Dispose();
    }

    [Fact]
    public void The_server_hears_what_was_logged_and_says_what_comes_next()
    {
        replies.Enqueue(new(body: """{"Name":"First","Stages":[{"Type":"Instruction","Header":"Hello","InstructionsText":"you"}]}"""));
        // The 204 carries no battery, which ends the run after the second request.
        replies.Enqueue(new(204));
        BatteryManager.RunBattery(context => new ServerBatteryStageRunner(context, "Primer.json"));
        shell.Host.Await(() => shell.Diary.Count > 0);
        Assert.Equal("Hello: you", shell.Diary[0]);

        LogManager.CreateGeneralLog("Answers", null, null).LogJsonObject(new() { ["Answer"] = 42 });
        BatteryManager.AdvanceBatteryStage();
        BatteryManager.AdvanceBatteryStage();
        shell.Host.Await(() => !BatteryManager.IsRunning);

        var requests = server.Requests.Select(request => JsonNode.Parse(request.Body)!).ToList();
        Assert.Equal("Primer.json", requests[0]["PrimerBatteryFilename"]!.ToString());
        // Nothing had been logged before the first request, so its runs are empty. The log written
        // during the stage travels with the second one, under the same session.
        Assert.Empty(requests[0]["Runs"]!.AsArray());
        Assert.Equal(requests[0]["SessionID"]!.ToString(), requests[1]["SessionID"]!.ToString());
        Assert.Equal("""{"Answers":[{"Answer":42}]}""", Assert.Single(requests[1]["Runs"]!.AsArray())!["Results"]!.ToJsonString());
    }

    [Fact]
    public void A_failed_exchange_tells_the_participant_and_ends_the_battery()
    {
        replies.Enqueue(new(500, "broken"));
        // Nullable, because the last assertion also fails on null and so proves that the callback
        // came.
        bool? completed = null;
        BatteryManager.RunBattery(context => new ServerBatteryStageRunner(context, "Primer.json"), end => completed = end == BatteryEnd.Complete);
        shell.Host.Await(() => shell.Diary.Count > 0);
        Assert.StartsWith("Server Communication Error: An unexpected error occurred", shell.Diary[0]);
        shell.GoOn();
        Assert.False(BatteryManager.IsRunning);
        Assert.False(completed);
    }

    /// <summary>It may be the first one, or come after others.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void A_battery_that_cannot_run_leaves_the_participant_where_they_are(int played)
    {
        // With played at 1 the server first gives a battery that works, then one whose script
        // doesn't compile; with 0 the broken one comes first.
        for (var i = 0; i < played; i++) replies.Enqueue(new(body: """{"Name":"First","Stages":[{"Type":"Instruction"}]}"""));
        replies.Enqueue(new(body: """{"Name":"Broken","Stages":[{"Type":"Script","Script":"void Run() { nonsense; }"}]}"""));
        List<BatteryEnd> ends = [];
        BatteryManager.RunBattery(context => new ServerBatteryStageRunner(context, "Primer.json"), ends.Add);
        if (played > 0)
        {
            shell.Host.Await(() => shell.Diary.Count > 0);
            BatteryManager.AdvanceBatteryStage();
        }
        shell.Host.Await(() => ModalDialog.IsShown);
        Assert.True(shell.Host.Shows("Parsing Error"));
        shell.Host.Press("Ok");
        shell.Host.Run(0.5);
        Assert.False(ModalDialog.IsShown || BatteryManager.IsRunning);
        // A single entry shows that the callback came once, although a dialog was answered in
        // between.
        Assert.Equal([BatteryEnd.Left], ends);
    }
}
