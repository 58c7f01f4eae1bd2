using System.Text.Json.Nodes;
using Brisel.Tasks.Cognitive.Tests;
using Quarl.Host;

namespace Brisel.EndToEnd;

/// <summary>The whole app on a new device, from the first screen on, by what a participant presses and types.</summary>
/// <remarks>With PICTURES set to a folder, every screen on the way is saved there.</remarks>
public sealed class FirstDayTests
{
    private HeadlessHost host = null!;
    private int pictures;

    [Theory]
    [InlineData(1280, 800)]
    [InlineData(1920, 1080)]
    public void A_new_user_takes_the_tour_and_does_a_task(int width, int height)
    {
        using (host = new(width, height))
        {
            BriselApp.Begin(host.Engine);
            host.Run(1);
            Press("Start");
            host.Type("Ada");
            Press("Continue");
            Assert.True(host.Shows("Welcome!"));

            Press("Continue");
            host.Type("Porridge");
            host.PressKey(Key.Enter);
            host.Type("7");
            Press("Continue", "4", "Continue", "Skip Break", "Yes");
            Assert.Equal(["Porridge", "7", "4"], host.Texts().Intersect(["Porridge", "7", "4"]));
            Press("Continue");
            Assert.Equal(
                [
                    """Input "A few questions" {"breakfast":"Porridge","sleep":"7"}""",
                    """Survey "Alertness" 4""",
                ],
                from record in Records("BatteryLog", 0)
                select $"{record["StageType"]} {record["Name"]!.ToJsonString()} {(record["Values"] ?? record["Response"])!.ToJsonString()}");

            Press("Which Way - Arrows", "Start");
            var participant = new FlankerParticipant(host);
            participant.Play();
            host.Run(0.5);
            Assert.True(host.Shows("Start"));
            Assert.Equal(
                from trial in participant.Diary[^64..] select $"{trial.Target} {trial.Pressed} {trial.Seconds * 1000:0.###}",
                from record in Records("Flanker", 1).Skip(1).SkipLast(1) select $"{record["Target"]} {record["Response"]} {record["ReactionTime"]}");
            Assert.Equal("Flanker", (string)Assert.Single(Records("BatteryLog", 1))["StageType"]!);
            Assert.Empty(host.Problems);
        }
    }

    private void Press(params string[] texts)
    {
        foreach (var text in texts)
        {
            SavePicture();
            host.Press(text);
            host.Run(0.5);
        }
        SavePicture();
    }

    private void SavePicture()
    {
        if (Environment.GetEnvironmentVariable("PICTURES") is { } folder)
            host.SavePicture(Path.Combine(folder, $"{host.Engine.Screen.Size.X:0}-{pictures++:00}.png"));
    }

    /// <summary>What Ada's log of a battery says, battery by battery from 0.</summary>
    private static IEnumerable<JsonNode> Records(string log, int battery)
    {
        var file = Assert.Single(Directory.GetFiles(Path.Combine(Folders.Data, "Logs", "Converted", "Ada"), $"Ada_{battery:000}*_{log}_*"));
        return JsonNode.Parse(File.ReadAllText(file))!["data"]!.AsArray().OfType<JsonNode>();
    }
}
