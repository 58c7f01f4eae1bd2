/*
 * Checks what people are told while the app can't write its files, and that it recovers without
 * help once it can. The tests put a folder where a file should go, or a file where a folder should
 * go, so that saving fails. They then look at the messages, try to close the window, remove the
 * obstacles and let time pass until the app has saved by itself and agrees to quit.
 */
using Brisel.Shell;
using Quarl.Host;
using Quarl.Reports;

namespace Brisel.EndToEnd;

public sealed class FullDiskTests
{
    [Fact]
    public void Nobody_begins_or_is_thanked_and_the_window_asks_until_all_is_saved()
    {
        using var device = new NewDevice(1280, 800);
        BatterySerialization.AddBattery(new BatteryInfo("A greeting", "", [new InstructionsStageInfo("Hello", "Let us begin.")]), replace: true);
        device.Press("Settings", "← Back", "More ↓", "A greeting", "Start");
        device.Host.Type("1001");

        // Whatever wants to be written finds something else in its place.
        string[] folders = ["room.new", "SaveData/1002.json"];
        // An empty file takes the name of the folder for this participant's logs. It has to be
        // there before Continue is pressed.
        var log = Path.Combine(Folders.Data, "Logs", "Permanent", "1001");
        Directory.CreateDirectory(Path.GetDirectoryName(log)!);
        File.WriteAllText(log, "");
        device.Press("Continue");
        foreach (var folder in folders) Directory.CreateDirectory(Path.Combine(Folders.Data, folder));
        Assert.True(device.Host.Shows("Your answers can't be saved"));
        device.Press("Ok", "Continue");
        Assert.True(device.Host.Shows("Please leave this app open"));
        Assert.False(device.Host.Shows("Thank you"));
        Assert.False(device.Host.Find("Start").GetAbove<Button>()!.Usable);

        // The folder SaveData/1002.json is in the way of this new participant's file, so signing
        // in fails as well.
        device.Press("Change");
        device.Host.Type("1002");
        device.Press("Continue");
        Assert.True(device.Host.Shows("The disk of this device is full"));
        device.Press("Ok", "← Back");
        device.Host.CloseWindow();
        device.Press("Leave it open");
        Assert.False(device.Host.Engine.Quitting);

        File.Delete(log);
        foreach (var folder in folders) Directory.Delete(Path.Combine(Folders.Data, folder));
        // Nobody presses anything here: the app has to try again by itself within these three
        // seconds.
        device.Host.Run(3);
        Assert.True(device.Host.Shows("✓ Done. Thank you!"));
        Assert.False(device.Host.Shows("The disk"));
        Assert.Single(Directory.GetFiles(Path.Combine(Folders.Data, "Logs", "Converted", "1001"), "*BatteryLog*"));
        device.Host.CloseWindow();
        Assert.True(device.Host.Engine.Quitting);
    }

    [Fact]
    public void Where_there_is_room_people_learn_that_a_table_may_be_open_elsewhere()
    {
        using var device = new NewDevice(1280, 800);
        var table = new DataFile("visits");
        table.AddValue("Name", "1001");
        // Stands in for a spreadsheet that keeps the table to itself.
        var obstacle = Directory.CreateDirectory(Path.Combine(DataFile.DataFileDirectory, table.Filename));
        // The folder has the table's own file name, so this save can't succeed. Nothing blocks
        // room.new as in the test above, and the message about the disk mustn't appear.
        table.Save();
        device.Host.Run(2);
        const string advice = "If a table of this study is open in another program, please close it there.";
        Assert.True(device.Host.Shows(advice));
        device.Look();
        device.Host.CloseWindow();
        device.Host.Run(0.5);
        // Once the window is asked to close, the advice is on the screen a second time.
        Assert.Equal(2, device.Host.Texts().Count(text => text.Contains(advice)));
        Assert.False(device.Host.Shows("The disk"));
        device.Look();
        device.Press("Leave it open");

        obstacle.Delete();
        device.Host.Run(3);
        Assert.False(device.Host.Shows(advice));
        device.Host.CloseWindow();
        Assert.True(device.Host.Engine.Quitting);
    }
}
