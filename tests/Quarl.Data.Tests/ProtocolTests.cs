using System.Text.Json.Nodes;

namespace Quarl.Data.Tests;

public class ProtocolTests : TestHost, ISessionScreens
{
    private readonly List<string> shown = [];

    public ProtocolTests()
    {
        Users.Create("alice");
        PlayerData.LogIn("alice");
        ProtocolManager.Screens = this;
    }

    [Fact]
    public void A_protocol_goes_on_where_the_last_session_ended()
    {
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
        Assert.Equal(2, ProtocolManager.ElementNumber);

        // Quitting in the middle of a battery begins it anew, also after a restart.
        ProtocolManager.AbortSession();
        PlayerData.LogOut();
        PlayerData.LogIn("alice");
        Assert.True(ProtocolManager.StartSession());
        ProtocolManager.FinishElement();
        Assert.Equal(["Battery Welcome", "End"], shown[2..]);
        Assert.False(ProtocolManager.IsRunning);

        Assert.True(ProtocolManager.StartSession());
        ProtocolManager.FinishElement();
        Assert.True(ProtocolManager.StartSession());
        ProtocolManager.FinishElement();
        Assert.Equal(["Server primer", "End", "Battery Last", "End"], shown[4..]);
        Assert.False(ProtocolManager.StartSession());
    }

    [Fact]
    public void An_element_that_fails_does_not_strand_the_participant()
    {
        Begin("""[{"Type":"Script","Script":"void Run() { int[] a = new int[1]; a[2] = 1; }"},{"Type":"Battery","Battery":"Welcome"}]""");
        Assert.Equal(["Battery Welcome"], shown);
        Assert.Equal(["Element 0 of the study protocol Study failed."], Errors);
    }

    [Theory]
    [InlineData("""[{"Type":"Batery"}]""")]
    [InlineData("""[{"Type":"Battery"}]""")]
    [InlineData("""[{"Type":"Script","Script":"void Walk() { }"}]""")]
    public void A_mistake_shows_when_the_protocol_arrives(string elements)
    {
        Assert.ThrowsAny<Exception>(() => ProtocolManager.Add("Study", JsonNode.Parse(elements)!.AsArray()));
        Assert.Empty(ProtocolManager.Protocols);
    }

    void ISessionScreens.RunBattery(string batteryName) => shown.Add($"Battery {batteryName}");

    void ISessionScreens.RunServerBattery(string primerBatteryFilename) => shown.Add($"Server {primerBatteryFilename}");

    void ISessionScreens.RunBreak(string message, float timeLimit, bool autoProgress, bool preventSkip) =>
        shown.Add($"Break {message} {timeLimit} {autoProgress} {preventSkip}");

    void ISessionScreens.EndSession() => shown.Add("End");

    private static void Begin(string elements)
    {
        ProtocolManager.Add("Study", JsonNode.Parse(elements)!.AsArray());
        ProtocolManager.Assign("Study");
        Assert.True(ProtocolManager.StartSession());
    }
}
