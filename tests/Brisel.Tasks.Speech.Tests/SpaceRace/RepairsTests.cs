/*
 * Breaks two pipes of a race board in turn, drags the fitting tool onto each, and presses the same
 * spot while the tool is at work, to see that the board takes the press as an answer.
 */
using Quarl.Host;

namespace Brisel.Tasks.Speech.Tests;

public sealed class RepairsTests : IDisposable
{
    private readonly HeadlessHost host = new(1280, 800);

    public void Dispose() => host.Dispose();

    /// <summary>And the tool can be taken again afterwards.</summary>
    [Fact]
    public void A_press_on_a_pipe_is_an_answer_while_a_tool_works_there()
    {
        (RaceScreen, Group)? made = null;
        host.Show(root => made = (new(root), root.Add<Group>()));
        var (race, runner) = made!.Value;
        var repairs = new Repairs(race, isTimed: false);
        var grid = PipeGrid.Generate(turnsBack: false);
        race.Board.Show(grid);
        foreach (var cell in new[] { grid.Cells[9], grid.Cells[20] })
        {
            race.Board.SetOpen(true);
            runner.Run(repairs.Break(cell));
            host.Run(1);
            // Either fault may come up, and the one that is found decides which tool is dragged.
            var fault = host.Scenes.Find("Leak") ?? host.Find("Fire");
            var place = fault.WorldPosition;
            host.Drag(host.Find(fault.Name == "Leak" ? "Wrench" : "Extinguisher").WorldPosition, place);
            host.Run(0.2);
            host.PressAt(place);
            Assert.Equal(cell, race.Board.Answer);
            // Waits for the repair to end, so that the second round begins without a fault and
            // with its tool free.
            host.RunUntil(() => !fault.Exists);
            host.Run(0.5);
        }
    }
}
