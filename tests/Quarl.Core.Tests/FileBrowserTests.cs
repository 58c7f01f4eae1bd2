/*
 * Drives the file browser as a user would, by pressing buttons and scrolling in a headless host,
 * and reads back the texts and nodes that result. Show writes the files below the data folder,
 * puts a browser on the screen and steps a frame, so it comes first in each test. xUnit makes a
 * new instance for each test, so host and flag start afresh.
 */
using Quarl.Host;
using Quarl.Utility.FileBrowser;

namespace Quarl.Core.Tests;

public sealed class FileBrowserTests : IDisposable
{
    private readonly HeadlessHost host = TestHost.Start();

    public void Dispose() => host.Dispose();

    /// <summary>
    /// Set by the browser's GoBack callback, the sign that the user has left it.
    /// </summary>
    private bool left;

    private void Show(params (string Path, string Text)[] files)
    {
        foreach (var (path, text) in files)
        {
            var full = Path.Combine(Folders.Data, path);
            Directory.CreateDirectory(Path.GetDirectoryName(full)!);
            File.WriteAllText(full, text);
        }
        host.Show(root => root.Add(new FileBrowser { GoBack = () => left = true }));
        host.StepFrame();
    }

    /// <summary>
    /// Searches the nodes anew at each call, so it reflects the folder and sort order of the
    /// moment.
    /// </summary>
    private string[] Entries => [.. host.Find("Navigation").GetAll<Button>().Select(button => button.Text)];

    [Fact]
    public void Folders_can_be_walked_through_but_not_left()
    {
        // Windows has no such names.
        var anna = OperatingSystem.IsWindows() ? "anna.txt" : "<b>anna.txt";
        Show(($"Logs/{anna}", "One & <i>two</i>"), ("Logs/b.csv", ""), ("a.JSON", "{}"));
        Assert.Equal(["Logs", "a.JSON"], Entries);
        Assert.True(host.Shows("Path: /"));
        // A file of this type is listed, but its button cannot be used.
        Assert.False(host.Find("a.JSON").GetAbove<Button>()!.Usable);

        host.Press("Logs");
        Assert.True(host.Shows("Path: /Logs/"));
        host.Press("DESC");
        Assert.Equal(["b.csv", anna], Entries);
        host.Press(anna);
        // The tags must come out as plain characters, in the content and in the name.
        Assert.Contains("One & <i>two</i>", host.Texts());
        Assert.Contains($"({anna})", host.Texts());
        host.Press("Folder above");
        // Logs lies one level below the root, so two presses are enough to show that the path
        // stops at "/".
        host.Press("Folder above");
        Assert.Contains("Path: /", host.Texts());
        host.Press("ASC");
        Assert.Equal(["Logs", "a.JSON"], Entries);
    }

    [Fact]
    public void A_long_file_is_shown_whole()
    {
        var text = string.Concat(Enumerable.Range(0, 400).Select(number => $"{number,99}\n"));
        Show(("long.txt", text));
        host.Press("long.txt");

        // Each line has 99 characters and a line break, 40000 in all, which is 16249 + 16249 +
        // 7502. The cuts fall inside lines, so joining the blocks shows that nothing is lost or
        // added there. The first label is not part of the text.
        var blocks = host.Find("File").GetAll<Label>().Skip(1).Select(label => label.Text).ToArray();
        Assert.Equal([16249, 16249, 7502], blocks.Select(block => block.Length));
        Assert.Equal(text, string.Concat(blocks));
    }

    [Fact]
    public void Of_a_long_file_only_what_is_in_sight_is_laid_out_and_nothing_jumps_on_the_way_back()
    {
        // The lines become shorter, so nobody knows how high the pieces before the last one are.
        Show(("long.txt", string.Concat(Enumerable.Range(0, 4000).Select(number => new string('x', 60 - number / 70) + "\n"))));
        host.Press("long.txt");
        var view = host.Find("File").GetAll<ScrollView>().Single();
        // The length tells the pieces of the text from the short labels around them.
        Label[] pieces = [.. view.Node.GetAll<Label>().Where(label => label.Text.Length > 1000)];
        Assert.Equal([pieces[0]], pieces.Where(piece => piece.Running));

        view.Offset = view.Range;
        host.StepFrames(3);
        Assert.Equal([pieces[^1]], pieces.Where(piece => piece.Running));
        // Scrolls up until the piece before the last is laid out. Its real height becomes known on
        // the way, and the last piece must still move by just the 100 scrolled in each frame.
        while (!pieces[^2].Running)
        {
            var place = pieces[^1].Node.WorldPosition.Y;
            view.Offset -= 100;
            host.StepFrame();
            Assert.Equal(place - 100, pieces[^1].Node.WorldPosition.Y, 0.1f);
        }
    }

    [Fact]
    public void One_press_leads_back()
    {
        Show();
        host.Press("← Back");
        Assert.True(left);
    }
}
