using Quarl.Host;

namespace Brisel.Testing;

/// <summary>Somebody who does a task: they read its pages, look at the screen in between, and press what is there to be pressed.</summary>
/// <param name="window">The name of the task's window.</param>
public abstract class Participant(HeadlessHost host, string window)
{
    /// <summary>How long a page is read, in seconds.</summary>
    private const double ReadingTime = 2;

    /// <summary>The pages of text that were read.</summary>
    public List<string> Pages { get; } = [];

    protected HeadlessHost Host => host;

    /// <summary>Plays until the task has gone. One that takes longer than an hour has stopped.</summary>
    public void Play() => PlayUntil(() => false);

    /// <summary>Plays until something is so, or the task has gone.</summary>
    public void PlayUntil(Func<bool> enough) => host.RunUntil(() => enough() || !GoOn(), limit: 3600);

    /// <summary>Does what there is to do. Nothing, while nothing asks for it.</summary>
    protected abstract void Act(Node task);

    private bool GoOn()
    {
        if (host.Scenes.Get(window) is not { } task) return false;
        if (task.Root.Get<Group>() is { Touchable: false }) return true; // it still appears
        if (task.Root.Find("Page") is { } page) Read(page);
        else Act(task.Root);
        return true;
    }

    private void Read(Node page)
    {
        if (page.GetAll<ScrollView>().Any(view => view.Range > 0)) throw new InvalidOperationException("This page must be scrolled to be read.");
        Pages.Add(string.Join(" | ", page.GetAll<IText>().Select(text => text.Text)));
        host.Run(ReadingTime);
        var button = page.Find("Bottom/Continue")!;
        host.RunUntil(() => button.Get<Button>()!.Usable);
        host.Press(button);
    }
}
