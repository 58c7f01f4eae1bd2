using Quarl.Host;

namespace Brisel.Tasks.Speech.Tests;

public sealed class RepairsTests : IDisposable
{
    private readonly HeadlessHost host = new(1280, 800);

    public void Dispose() => host.Dispose();

    /// <summary>Elsewhere, it is the tool that was pressed.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_press_on_the_right_pipe_counts_while_a_tool_works_there(bool isTarget)
    {
        (RaceScreen, Group)? made = null;
        host.Show(root => made = (new(root), root.Add<Group>()));
        var (race, runner) = made!.Value;
        var repairs = new Repairs(race, isTimed: false);
        var grid = PipeGrid.Generate(turnsBack: false);
        race.Board.Show(grid);
        race.Board.SetOpen(true);
        repairs.Target = grid.Cells[isTarget ? 9 : 10];
        runner.Run(repairs.Break(grid.Cells[9]));
        host.Run(1);
        var fault = host.Scenes.Find("Leak") ?? host.Find("Fire");
        host.PressKey(fault.Name == "Leak" ? Key.W : Key.E);
        host.Run(0.2);
        host.PressAt(fault.WorldPosition);
        Assert.Equal(isTarget ? grid.Cells[9] : null, race.Board.Answer);
    }
}
