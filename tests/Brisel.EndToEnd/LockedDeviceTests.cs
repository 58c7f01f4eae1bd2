using Brisel.Shell;
using Quarl.Data;
using Quarl.Host;

namespace Brisel.EndToEnd;

/// <summary>A device in the hands of participants, after an operator has locked it and started it again.</summary>
public sealed class LockedDeviceTests : IDisposable
{
    private readonly NewDevice before = new(1280, 800);
    private readonly NewDevice device;

    public LockedDeviceTests()
    {
        Users.Create("Ben");
        before.Press("Lock");
        Answer(before, "secret");
        Answer(before, "secret");
        device = new(1280, 800, Folders.Data);
    }

    public void Dispose()
    {
        device.Dispose();
        before.Dispose();
    }

    [Fact]
    public void A_participant_finds_no_way_out_and_nothing_of_others()
    {
        Assert.DoesNotContain(device.Host.Texts(), text => text is "Unlock" or "Files");
        device.Press("Settings");
        foreach (var (way, from) in new[] { ("Locked for participants", "General"), ("Open them", "General"), ("Open it", "Sound verification") })
        {
            device.Press(from, way);
            Answer(device, "guess");
            device.Press("Ok");
            Assert.Equal((true, false), (PlayerData.GlobalData.IsLocked, Administrator.HasAccess));
        }

        device.Press("← Back", "Which Way - Arrows", "Start");
        device.Host.Type("Be");
        Assert.False(device.Host.Shows("Ben"));
        device.Press("Continue");
        device.Host.CloseWindow();
        device.Host.PressKey(Key.Escape);
        device.Host.CloseWindow();
        Answer(device, "guess");
        device.Press("Ok");
        Assert.False(device.Host.Shows("Quit"));
        Assert.True(BatteryManager.IsRunning);
        Assert.False(device.Host.Engine.Quitting);
    }

    [Fact]
    public void The_operator_tries_a_battery_and_comes_back_to_the_desk()
    {
        Assert.False(device.Host.Shows("Build batteries"));
        device.Press("Settings", "Open them");
        Answer(device, "secret");
        device.Press("← Back", "Build batteries", "Which Way - Arrows", "Test");
        Assert.Equal("Flanker", MenuManager.Current);
        device.Press("Quit", "Stop");
        Assert.Equal("Manage", MenuManager.Current);
        Assert.False(device.Host.Find("Buttons/Edit").Get<Button>()!.Usable);

        Administrator.Unlock("secret");
        using var nextDay = new NewDevice(1280, 800, Folders.Data);
        nextDay.Press("Build batteries");
        Answer(nextDay, "guess");
        nextDay.Press("Ok", "Build batteries");
        Answer(nextDay, "secret");
        Assert.Equal("Manage", MenuManager.Current);
    }

    [Fact]
    public void The_operator_gets_everywhere_and_leaves_nothing_open()
    {
        device.Press("Settings", "Open them");
        Answer(device, "secret");
        device.Press("← Back");
        Assert.True(device.Host.Shows("Files"));

        device.Press("Which Way - Arrows", "Start");
        device.Host.Type("Ada");
        device.Press("Continue");
        Assert.False(Administrator.HasAccess);
        device.Host.CloseWindow();
        Answer(device, "secret");
        Assert.Equal(("Title", false, false), (MenuManager.Current, Administrator.HasAccess, device.Host.Engine.Quitting));

        // The next participant isn't recorded as Ada.
        device.Press("Start");
        device.Host.Type("Mia");
        device.Press("Continue");
        Assert.Equal(("Flanker", "Mia"), (MenuManager.Current, PlayerData.UserName));
    }

    private static void Answer(NewDevice device, string password)
    {
        device.Host.Type(password);
        device.Press("Confirm");
    }
}
