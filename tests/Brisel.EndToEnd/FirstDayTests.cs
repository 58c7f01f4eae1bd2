/*
 * Takes "Ada" through the tour and a second battery by presses and typing, then compares the
 * stored records with what was entered. A second device on the same data folder finally shows that
 * her progress is found again.
 */
using Brisel.Shell;
using Brisel.Tasks.Cognitive.Tests;
using Quarl.Host;

namespace Brisel.EndToEnd;

/// <summary>The whole app on a new device, from the first screen on, by what a participant presses and types.</summary>
public sealed class FirstDayTests
{
    [Theory]
    [InlineData(1280, 800)]
    [InlineData(1920, 1080)]
    public void A_new_user_takes_the_tour_and_does_a_task(int width, int height)
    {
        using var device = new NewDevice(width, height);
        var host = device.Host;
        device.Press("Start");
        host.Type("Ada");
        device.Press("Continue", "Continue");
        Assert.Equal("Flanker", MenuManager.Current);

        // One participant plays both batteries, and the diary keeps growing across them.
        var participant = new FlankerParticipant(host);
        participant.Play();
        host.Run(0.5);
        device.Press("Skip Break", "Yes");
        host.Type("Porridge");
        host.PressKey(Key.Enter);
        host.Type("7");
        device.Press("Continue", "4", "Continue");
        // Intersect keeps the order of the texts on the screen, so this checks the order of the
        // answers as well as their presence.
        Assert.Equal(["Porridge", "7", "4"], host.Texts().Intersect(["Porridge", "7", "4"]));
        device.Press("Continue");
        Assert.Equal(
            [
                """Input "A few questions" {"breakfast":"Porridge","sleep":"7"}""",
                """Survey "Alertness" 4""",
            ],
            from record in NewDevice.Records("Ada", 0, "BatteryLog")
            where $"{record["StageType"]}" is "Input" or "Survey"
            select $"{record["StageType"]} {record["Name"]!.ToJsonString()} {(record["Values"] ?? record["Response"])!.ToJsonString()}");

        device.Press("Which Way - Arrows", "Start");
        participant.Play();
        host.Run(0.5);
        Assert.True(host.Shows("Done. Thank you!"));
        // The last 64 entries of the diary belong to this second round. The log's first and last
        // records are no trials and are dropped. Seconds become milliseconds with up to three
        // decimals, so 0.45 is compared as 450.
        Assert.Equal(
            from trial in participant.Diary[^64..] select $"{trial.Target} {trial.Pressed} {trial.Seconds * 1000:0.###}",
            from record in NewDevice.Records("Ada", 1, "Flanker").Skip(1).SkipLast(1) select $"{record["Target"]} {record["Response"]} {record["ReactionTime"]}");
        Assert.Equal("Flanker", (string)Assert.Single(NewDevice.Records("Ada", 1, "BatteryLog"))["StageType"]!);
        Assert.Empty(host.Problems);

        // Only the folder is handed over, so whatever the new device knows of "Ada" comes from
        // there.
        using var nextDay = new NewDevice(width, height, Folders.Data);
        nextDay.Press("Who is taking part?");
        nextDay.Host.Type("Ada");
        nextDay.Press("Continue", "Which Way - Arrows");
        Assert.True(nextDay.Host.Shows("Done. Thank you!"));
    }
}
