/*
 * Checks the link to a study platform: signing in, sending sessions, slots of participant data and
 * logs, and keeping what can't be sent yet. The constructor starts a server in the platform's
 * place and points the settings to it before `Initialize`, which the tests rely on. `SignIn` uses
 * the participant's code as the token too, so the `Authorization` header of a request tells in
 * whose name it went out. Tests switch `status` to make the platform refuse data, and read what
 * arrived through `Sent`.
 */
using System.Text.Json.Nodes;
using Quarl.Host;
using Quarl.IO;
using Quarl.Utility;
using Quarl.Web;

namespace Quarl.Data.Tests;

public class StudyPlatformTests : TestHost
{
    private readonly LocalServer server;
    /// <summary>
    /// Read anew for each request, so a change counts from the next one on. Signing in isn't
    /// affected and succeeds even while the rest fails.
    /// </summary>
    private int status = 200;

    public StudyPlatformTests()
    {
        server = new(request =>
        {
            // The blank in the id shows whether it is escaped when it becomes part of an address.
            if (request.Path != "/sign-in/") return new Reply(status, """{"id":"slot 7"}""");
            var code = (string)JsonNode.Parse(request.Body)!["code"]!;
            return new Reply(200, new JsonObject { ["token"] = code, ["participantTaskId"] = code }.ToJsonString());
        });
        // Nothing may be left over from another test, or the settings below would come too late
        // for it.
        Assert.Null(CorvaneIntegration.Instance);
        Administrator.LogIn();
        SettingsStore.SetSetting("CorvaneEndpoint", server.Url);
        CorvaneIntegration.Initialize();
    }

    public override void Dispose()
    {
        server.Dispose();
        base.Dispose();
    }

    [Fact]
    public void A_session_is_sent_when_it_is_over_and_kept_until_it_is_taken()
    {
        // Nobody is signed in yet, so this session belongs to nobody and leaves nothing on the
        // disk.
        CorvaneIntegration.StartSession("Unheard");
        Assert.False(Directory.Exists(Path.Combine(Root, "Corvane")));

        SignIn("task1");
        CorvaneIntegration.StartSession("TNT");
        CorvaneIntegration.AddSessionValues([new("score", 1)], [new("dpi", 96.5)]);
        // Replaces the score of 1 from above, so only 2 is in the body that is sent.
        CorvaneIntegration.ModifySessionData([new("score", 2)]);
        CorvaneIntegration.AddTrialData([new("answers", new List<int> { 1, 2 })]);
        // An empty condition keeps the measurement "default", while "hard" starts a new one for
        // the trials that follow.
        CorvaneIntegration.CheckCondition("");
        CorvaneIntegration.CheckCondition("hard");
        // A null is kept as a value, not left out.
        CorvaneIntegration.AddTrialData([new("answers", null)]);
        status = 500;
        // Starting another session ends the first, which is what sends it, and signing out ends
        // this one in turn. Both are refused, so they stay on the disk.
        CorvaneIntegration.StartSession("Next");
        CorvaneIntegration.SignOut();
        WaitUntil(() => Sent("/session/").Any(request => request.Body.Contains("Next")));

        // It is offered again whoever comes next, and never in their name.
        WaitUntil(() => !Directory.GetFiles(Path.Combine(Root, "Corvane"), "*", SearchOption.AllDirectories).Any(ReservedFiles.IsFileReserved));
        // Set only after no file is reserved, which means that no attempt is still under way that
        // could succeed before "task2" signs in.
        status = 200;
        SignIn("task2");
        // A session's file goes away when the platform has taken it, so an empty folder means that
        // both arrived.
        WaitUntil(() => Directory.GetFiles(Path.Combine(Root, "Corvane"), "*", SearchOption.AllDirectories).Length == 0);
        Assert.Equal(
            """{"gameName":"TNT","participantTaskId":"task1","sessionData":{"score":2},"clientData":{"dpi":96.5},"customData":{},"measurements":[{"name":"default","trials":[{"answers":[1,2]}]},{"name":"hard","trials":[{"answers":null}]}]}""",
            Sent("/session/").Last(request => request.Body.Contains("TNT")).Body);
        Assert.All(Sent("/session/"), request => Assert.Equal("Bearer task1", request.Headers["Authorization"]));
    }

    [Fact]
    public void A_session_that_died_with_the_app_is_sent_by_the_next_start()
    {
        SignIn("task1");
        CorvaneIntegration.StartSession("TNT");
        CorvaneIntegration.AddTrialData([new("answer", 1)]);
        // What the disk holds when the app dies now. Windows keeps the file itself open.
        var left = Path.Combine(Root, "Left");
        // The list is complete before the first copy is made, so the copies in "Left", which lies
        // inside the same folder, aren't copied again.
        foreach (var file in Directory.GetFiles(Root, "*", SearchOption.AllDirectories))
        {
            var copy = Path.Combine(left, Path.GetRelativePath(Root, file));
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            File.WriteAllText(copy, SharedFile.ReadAllText(file));
        }

        using var next = new HeadlessHost(dataFolder: left);
        // Nobody signs in after this start. The session goes out all the same, with the token that
        // was stored for it.
        CorvaneIntegration.Initialize();
        next.Await(() => Directory.GetFiles(Path.Combine(Root, "Corvane", "Default")).Length == 0);
        var session = Assert.Single(Sent("/session/"));
        Assert.Equal("Bearer task1", session.Headers["Authorization"]);
        // The trial arrives although the session was never ended, so it must have been written
        // when it was added.
        Assert.EndsWith("[{\"name\":\"default\",\"trials\":[{\"answer\":1}]}]}", session.Body);
        // Once the session is delivered, the token is no longer needed and has to leave the stored
        // keys.
        next.Await(() => !File.ReadAllText(Path.Combine(Root, "Keys", "services")).Contains("task1"));
    }

    [Fact]
    public void A_participant_has_one_slot_however_fast_the_data_change()
    {
        SignIn("task1");
        Corvane.AddExtraDemographicsData([new("age", 70)]);
        Corvane.SendDemographicsData();
        Corvane.AddExtraDemographicsData([new("age", 71)]);
        // The slot's id may not be known yet, as the first answer can still be on its way. The
        // second send has to wait for it, or it would create another slot.
        Corvane.SendDemographicsData();
        WaitUntil(() => server.Requests.Count == 3);
        // The first body still says 70, so each send takes the data as they are at the time of the
        // call. Skipped is the request for signing in.
        Assert.Equal(
            ["POST /memory/slot/ {\"age\":70}", "PATCH /memory/slot/slot%207/ {\"age\":71}"],
            server.Requests.Skip(1).Select(request => $"{request.Method} {request.Path} {request.Body}"));
    }

    [Fact]
    public void Logs_for_the_platform_wait_until_their_owner_signs_in()
    {
        Users.Create("bob");
        Users.Create("alice");
        PlayerData.LogIn("alice");
        // Marks alice's logs as meant for the platform, so that `MigrateUser` holds them back
        // until she is signed in there.
        PlayerData.SetJsonValue("LogRouting", new JsonObject { ["LogRouterID"] = "Corvane" });
        PlayerData.Save();
        var log = Path.Combine(LogDirectories.UserStagingDirectory("alice"), "alice_001.jsons");
        File.WriteAllText(log, "{\"user_name\":\"alice\"}\n");
        Await(LogFilesTos3.MigrateUser(new("alice", "quarl", "default"), null, "Brisel"));
        Assert.Empty(server.Requests);

        PlayerData.LogIn("bob");
        // Somebody is signed in now, but it is bob, and alice's log must not go out under his
        // token.
        SignIn("task2");
        Await(LogFilesTos3.MigrateUser(new("alice"), null, "Brisel"));
        Assert.Empty(Sent("/log/"));
        Assert.True(File.Exists(log));

        PlayerData.LogIn("alice");
        // A change of user ends the sign-in at the platform.
        Assert.False(CorvaneIntegration.IsCorvaneSignedIn);
        // Signing in sends the waiting log by itself, without another call of `MigrateUser`, and
        // the file is deleted after that.
        SignIn("task1");
        Assert.Single(Sent("/log/"));
        Assert.False(File.Exists(log));
    }

    [Fact]
    public void Nobody_takes_over_the_account_of_who_was_signing_in()
    {
        Users.Create("bob");
        // Not awaited yet, so that the user changes while the answer is still to come. The late
        // answer must then be dropped and not sign bob in as "task1".
        var signingIn = CorvaneIntegration.SignInAsync("task1", "Brisel");
        PlayerData.LogIn("bob");
        Assert.False(Await(signingIn));
        Assert.False(CorvaneIntegration.IsCorvaneSignedIn);
    }

    private void SignIn(string code)
    {
        Assert.True(Await(CorvaneIntegration.SignInAsync(code, "Brisel")));
        Assert.Equal((true, code), (CorvaneIntegration.IsCorvaneSignedIn, CorvaneGlobalVar.ParticipantTaskID));
    }

    /// <summary>
    /// Compares the whole path, with the slash at its end, so requests for a single slot don't
    /// match the path of all slots.
    /// </summary>
    private IEnumerable<Request> Sent(string path) => server.Requests.Where(request => request.Path == path);
}
