using Quarl.Host;

namespace Brisel.Tasks.Speech.Tests;

public sealed class ChiefTests : IDisposable
{
    private readonly HeadlessHost host = new(1280, 800);

    public void Dispose() => host.Dispose();

    /// <summary>Pipes break while the race goes on, so a player may leave advice about them unread until the boost.</summary>
    [Fact]
    public void What_comes_later_can_be_read_to_its_end()
    {
        (Chief, Group)? made = null;
        host.Show(root => made = (new(root), root.Add<Group>()));
        var (chief, runner) = made!.Value;
        var advice = runner.Run(chief.Tell("Take the wrench."));
        var news = runner.Run(chief.Tell("The boost is ready.", "Turn the pipes."));
        host.StepFrame();
        Assert.True(advice.Ended);
        host.Press("Next");
        Assert.True(host.Shows("Turn the pipes."));
        host.Press("Next");
        Assert.True(news.Ended);
        Assert.False(host.Shows("Next"));
    }
}
