using System.Text.Json.Nodes;
using Brisel.Testing;
using Quarl.Host;

namespace Brisel.EndToEnd;

/// <summary>The whole app on a new device, or started again on an old one, and somebody in front of it who presses what is there to be pressed.</summary>
/// <remarks>With PICTURES set to a folder, every screen on the way is saved there.</remarks>
public sealed class NewDevice : IDisposable
{
    private static readonly string? Album = Environment.GetEnvironmentVariable("PICTURES");
    private int pictures;

    public NewDevice(int width, int height, string? dataFolder = null)
    {
        Host = new(width, height, dataFolder: dataFolder);
        BothWays.Watch(Host);
        BriselApp.Begin(Host.Engine);
        Host.Run(1);
    }

    public HeadlessHost Host { get; }

    /// <summary>What was pressed, and all texts that stood around it or came then.</summary>
    public HashSet<string> Seen { get; } = [];

    public void Dispose() => Host.Dispose();

    public void Press(params string[] texts)
    {
        foreach (var text in texts)
        {
            Look();
            Seen.Add(text);
            var node = Host.Find(text);
            node.GetAbove<ScrollView>()?.Show(node);
            Host.StepFrame();
            Host.Press(text);
            Host.Run(0.5);
        }
        Look();
    }

    /// <summary>Takes in what is on the screen. Whoever waits for something after a press says so here, since it may come early or late.</summary>
    public void Look()
    {
        Seen.UnionWith(Host.Texts());
        if (Album is null) return;
        var test = TestContext.Current.TestClass!.TestClassSimpleName;
        Host.SavePicture(Path.Combine(Album, $"{test}-{Host.Engine.Screen.Size.X:0}-{pictures++:00}.png"));
    }

    /// <summary>What the log of a battery says, battery by battery from 0.</summary>
    public static JsonNode[] Records(string user, int battery, string log)
    {
        var file = Assert.Single(Directory.GetFiles(Path.Combine(Folders.Data, "Logs", "Converted", user), $"{user}_{battery:000}*_{log}_*"));
        return [.. TaskHost.WithoutEnd(JsonNode.Parse(File.ReadAllText(file))!).OfType<JsonNode>()];
    }
}
