using Quarl.Host;

namespace Brisel.Shell.Tests;

public sealed class WindowTests : IDisposable
{
    private readonly HeadlessHost host = new();
    private readonly List<string> diary = [];

    private sealed class Panel(string name, List<string> diary) : ModePanel
    {
        public override void FocusAcquired() => diary.Add($"{name} has the focus");

        public override void FocusLost() => diary.Add($"{name} has lost it");

        public void Begin(string what) => diary.Add($"{name} begins {what}");
    }

    public WindowTests()
    {
        foreach (var name in new[] { "Menu", "Task" }) host.Scenes.Register(name, root => root.Add(new Panel(name, diary)));
    }

    public void Dispose() => host.Dispose();

    [Fact]
    public void A_new_window_gets_the_focus_and_then_what_it_is_opened_for()
    {
        MenuManager.Show("Menu");
        MenuManager.Show<Panel>("Task", panel => panel.Begin("a trial"));
        host.Run(0.2);
        Assert.Equal(["Menu has the focus", "Menu has lost it", "Task has the focus", "Task begins a trial"], diary);
        Assert.Equal(["Task"], host.Scenes.Loaded.Select(scene => scene.Name));
    }

    [Fact]
    public void A_kept_window_comes_back_as_it_was()
    {
        MenuManager.Show("Menu");
        host.Run(0.1);
        var menu = host.Scenes.Active;
        MenuManager.PushCurrentWindowState();
        MenuManager.Show("Task");
        MenuManager.Show("Task");
        host.Run(0.1);
        Assert.False(menu!.Root.Active);
        diary.Clear();
        MenuManager.PopWindowState();
        MenuManager.PopWindowState();
        host.Run(0.1);
        Assert.Equal([menu], host.Scenes.Loaded);
        Assert.True(menu.Root.Active);
        Assert.Equal(["Task has lost it", "Menu has the focus"], diary);
    }

    [Fact]
    public void A_window_that_was_left_while_it_appeared_comes_back_whole()
    {
        var presses = 0;
        host.Scenes.Register("Button", root =>
        {
            root.Add(new Panel("Button", diary));
            root.Centered(600).Button("Go on", () => presses++);
        });
        MenuManager.Show("Button");
        host.Run(0.1);
        MenuManager.PushCurrentWindowState();
        MenuManager.Show("Task");
        host.Run(0.5);
        MenuManager.PopWindowState();

        // What it comes back in place of is gone at once.
        Assert.Equal(["Button"], host.Scenes.Loaded.Where(scene => scene.Root.Active).Select(scene => scene.Name));
        host.Run(0.5);
        Assert.Equal(1, host.Scenes.Active!.Root.Get<Group>()!.Opacity);
        host.Press("Go on");
        Assert.Equal(1, presses);
    }

    [Fact]
    public void A_double_click_within_one_frame_opens_one_window()
    {
        host.Scenes.Register("Door", root =>
        {
            root.Add(new Panel("Door", diary));
            root.Centered(600).Button("Open", () =>
            {
                MenuManager.PushCurrentWindowState();
                MenuManager.Show("Task");
            });
        });
        MenuManager.Show("Door");
        host.Run(0.5);
        for (var press = 0; press < 2; press++)
        {
            host.PointerDown(host.Engine.Screen.Size / 2);
            host.PointerUp(host.Engine.Screen.Size / 2);
        }
        host.Run(0.5);
        Assert.Equal(["Door", "Task"], host.Scenes.Loaded.Select(scene => scene.Name));
        MenuManager.PopWindowState();
        host.Run(0.5);
        Assert.Equal("Door", MenuManager.Current);
        host.Press("Open");
        host.Run(0.5);
        Assert.Equal("Task", MenuManager.Current);
    }

    [Fact]
    public void A_press_meant_for_the_last_window_does_nothing_in_the_next()
    {
        var presses = 0;
        host.Scenes.Register("Button", root =>
        {
            root.Add(new Panel("Button", diary));
            root.Centered(600).Button("Go on", () => presses++);
        });
        MenuManager.Show("Button");
        host.Run(0.05);
        host.PressAt(host.Engine.Screen.Size / 2);
        Assert.Equal(0, presses);
        host.Run(0.3);
        host.Press("Go on");
        Assert.Equal(1, presses);
    }
}
