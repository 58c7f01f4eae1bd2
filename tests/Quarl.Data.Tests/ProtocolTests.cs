/*
 * Checks how a study protocol is parsed, run, resumed and stored in a user's profile. The test
 * class itself plays the screens: ProtocolManager calls it to show a battery, a break, an end or a
 * failure, and it notes each call as a text. Nothing finishes by itself, so a test calls
 * FinishElement where a participant would complete an element. Progress belongs to the user who is
 * logged in, which is why the constructor logs one in before any protocol is assigned.
 */
using System.Text.Json.Nodes;
using Quarl.Host;

namespace Quarl.Data.Tests;

public class ProtocolTests : TestHost, ISessionScreens
{
    private readonly List<string> shown = [];

    public ProtocolTests()
    {
        Users.Create("alice");
        PlayerData.LogIn("alice");
        // The manager is static and keeps its screens, so each test must install its own instance.
        ProtocolManager.Screens = this;
    }

    [Fact]
    public void A_protocol_goes_on_where_the_last_session_ended()
    {
        // Elements count from zero. Scripts and a ScriptedEnd that returns false show nothing and
        // lead straight on to the next element, while End, or a ScriptedEnd that returns true,
        // closes the session and leaves the rest for the next one.
        Begin("""
            [{"Type":"Message","Message":"Hello","TimeLimit":2.5,"PreventSkip":true},
             {"Type":"Script","Script":"void Run() { int a = 1; }"},
             {"Type":"Battery","Battery":"Welcome"},
             {"Type":"ScriptedEnd","Script":"bool EndSession() { return false; }"},
             {"Type":"End"},
             {"Type":"MatML","PrimerBatteryFilename":"primer"},
             {"Type":"ScriptedEnd","Script":"bool EndSession() { return true; }"},
             {"Type":"Battery","Battery":"Last"}]
            """);
        ProtocolManager.FinishElement();
        Assert.Equal(["Break Hello 2.5 False True", "Battery Welcome"], shown);
        // Finishing the message ran the script at 1 as well, so the session now waits at 2, the
        // battery.
        Assert.Equal(2, ProtocolManager.ElementNumber);

        // Quitting in the middle of a battery begins it anew, also after a restart.
        ProtocolManager.AbortSession();
        PlayerData.LogOut();
        PlayerData.LogIn("alice");
        Assert.True(ProtocolManager.StartSession());
        ProtocolManager.FinishElement();
        // Welcome appears a second time because its element was never finished. Finishing it
        // passes the ScriptedEnd at 3 and stops at the End at 4.
        Assert.Equal(["Battery Welcome", "End"], shown[2..]);
        Assert.False(ProtocolManager.IsRunning);

        Assert.True(ProtocolManager.StartSession());
        ProtocolManager.FinishElement();
        Assert.True(ProtocolManager.StartSession());
        ProtocolManager.FinishElement();
        // The third session runs element 5 and ends at 6, and the fourth runs 7 and ends because
        // the list does. After that there is nothing to start.
        Assert.Equal(["Server primer", "End", "Battery Last", "End"], shown[4..]);
        Assert.False(ProtocolManager.StartSession());
    }

    [Fact]
    public void A_script_that_fails_is_passed_over_but_what_should_be_played_waits()
    {
        Begin("""
            [{"Type":"Script","Script":"void Run() { int[] a = new int[1]; a[2] = 1; }"},
             {"Type":"Battery","Battery":"Lost"},
             {"Type":"Battery","Battery":"Welcome"}]
            """);
        // Begin has already started one session, so this is the second try. Both count as started,
        // and both stop at the lost battery.
        Assert.True(ProtocolManager.StartSession());
        Assert.Equal(["Failure It is lost.", "Failure It is lost."], shown);
        // The failing script at 0 was passed and only logged, but the position stays at 1: Welcome
        // isn't reached, so no battery is skipped unnoticed.
        Assert.Equal((1, false), (ProtocolManager.ElementNumber, ProtocolManager.IsRunning));
        Assert.Equal("Element 0 of the study protocol Study failed.", Errors.First());
    }

    /// <summary>Profiles of running studies have these names, and so have their scripts.</summary>
    [Fact]
    public void Progress_is_found_in_the_profile_of_an_earlier_version()
    {
        ProtocolManager.Add("Memory", [new JsonObject { ["Type"] = "End" }]);
        // The file must exist before the login, which reads the progress from it.
        File.WriteAllText(Path.Combine(Folders.Data, "SaveData", "bob.json"), """
            {"UserName":"bob","LoggingName":"bob","UserData":{"Protocol":"Memory","ElementNumber":3,"BatteryNumber":7,"RunNumber":2}}
            """);
        PlayerData.LogIn("bob");
        Assert.Equal(
            ("Memory", 3, 7, 2), (ProtocolManager.Protocol, ProtocolManager.ElementNumber, RunCounter.BatteryNumber, RunCounter.RunNumber));

        ProtocolManager.MoveTo(0);
        RunCounter.BatteryNumber++;
        RunCounter.RunNumber = 0;
        PlayerData.Save();
        // Compared as text, so the keys, their order and a run number of zero must all be written
        // just so.
        Assert.Equal(
            """{"Protocol":"Memory","ElementNumber":0,"BatteryNumber":8,"RunNumber":0}""",
            JsonNode.Parse(File.ReadAllText(Path.Combine(Folders.Data, "SaveData", "bob.json")))!["UserData"]!.ToJsonString());
    }

    /// <summary>
    /// An unknown type, a battery without a name and a script without Run all fail in Add, before a
    /// participant could meet them, and the protocol isn't registered.
    /// </summary>
    [Theory]
    [InlineData("""[{"Type":"Batery"}]""")]
    [InlineData("""[{"Type":"Battery"}]""")]
    [InlineData("""[{"Type":"Script","Script":"void Walk() { }"}]""")]
    public void A_mistake_shows_when_the_protocol_arrives(string elements)
    {
        Assert.ThrowsAny<Exception>(() => ProtocolManager.Add("Study", JsonNode.Parse(elements)!.AsArray()));
        Assert.Empty(ProtocolManager.Protocols);
    }

    void ISessionScreens.RunBattery(string batteryName)
    {
        // Stands for a battery that can't be loaded. It throws before anything is noted, so only
        // the failure appears in the list.
        if (batteryName == "Lost") throw new InvalidOperationException("It is lost.");
        shown.Add($"Battery {batteryName}");
    }

    void ISessionScreens.RunServerBattery(string primerBatteryFilename) => shown.Add($"Server {primerBatteryFilename}");

    void ISessionScreens.RunBreak(string message, float timeLimit, bool autoProgress, bool preventSkip) =>
        shown.Add($"Break {message} {timeLimit} {autoProgress} {preventSkip}");

    void ISessionScreens.EndSession() => shown.Add("End");

    void ISessionScreens.ShowFailure(string reason) => shown.Add($"Failure {reason}");

    /// <summary>
    /// Registers the protocol, assigns it to the user logged in and starts it, so the first
    /// elements have already run when this returns.
    /// </summary>
    private static void Begin(string elements)
    {
        ProtocolManager.Add("Study", JsonNode.Parse(elements)!.AsArray());
        ProtocolManager.Assign("Study");
        Assert.True(ProtocolManager.StartSession());
    }
}
