/*
 * Checks the board of the pipe game without a screen: that water flows only once the route lies
 * right, and how presses turn a single cell. Boards differ from one to the next, so the first test
 * judges 300 of them together and the others look for a cell with the solution they need.
 */
using Brisel.Tests;

namespace Brisel.Tasks.Speech.Tests;

public sealed class PipeGridTests : HostedTests
{
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Water_runs_through_the_hidden_route_of_every_board_and_nowhere_else(bool turnsBack)
    {
        var lengths = new List<int>();
        var returns = 0;
        for (var board = 0; board < 300; board++)
        {
            var grid = PipeGrid.Generate(turnsBack);
            Assert.Null(grid.FindFlow());
            foreach (var cell in grid.Route) cell.State = PipeState.Correct;
            var flow = grid.FindFlow()!;
            Assert.Equal(grid.Route.ToHashSet(), flow.ToHashSet());
            lengths.Add(flow.Count);
            // Counts the steps that leave the last column to the left. Over all boards there must
            // be some if turning back is allowed and none if it is not.
            returns += flow.Zip(flow.Skip(1)).Count(step => step.First.Column == PipeGrid.Width - 1 && step.Second.Column < step.First.Column);
            Assert.DoesNotContain(grid.Cells, cell => cell.Row == 0 && !cell.IsOnRoute && cell.Solution is PipeType.LT or PipeType.RT or PipeType.TB);
        }
        Assert.InRange(lengths.Average(), 17, 22);
        Assert.InRange(lengths.Min(), 9, 12);
        Assert.Equal(turnsBack, returns > 0);
    }

    /// <summary>How a pipe lies after each press, wrong ones and then a right one.</summary>
    [Theory]
    [InlineData(PipeType.LB, "RB LB LT RT RB LB")]
    [InlineData(PipeType.LR, "TB LR TB LR TB LR")]
    public void Each_press_is_a_quarter_turn_clockwise(PipeType solution, string lies)
    {
        var grid = PipeGrid.Generate(turnsBack: true);
        var cell = grid.Cells.First(cell => cell.Solution == solution);
        Assert.Equal(PipeType.Max, cell.Shown);
        // Select presses the cell once for each expected word while Join runs through them. Four
        // quarter turns close the circle, so the fifth and sixth press repeat the first two.
        Assert.Equal(lies, string.Join(' ', lies.Split(' ').Select(_ =>
        {
            cell.Press(isRight: false);
            return cell.Shown;
        })));
    }

    /// <summary>
    /// A right answer only uncovers an unseen pipe, in the state Rotated90; one that is already
    /// seen goes straight to its place from any angle.
    /// </summary>
    [Theory]
    [InlineData(PipeState.Unrevealed, PipeState.Rotated90)]
    [InlineData(PipeState.Rotated90, PipeState.Correct)]
    [InlineData(PipeState.Rotated180, PipeState.Correct)]
    [InlineData(PipeState.Rotated270, PipeState.Correct)]
    public void A_right_answer_puts_a_pipe_into_its_place_that_can_be_seen(PipeState before, PipeState after)
    {
        var cell = PipeGrid.Generate(turnsBack: true).Cells.First(cell => cell.Solution == PipeType.LB);
        cell.State = before;
        cell.Press(isRight: true);
        Assert.Equal(after, cell.State);
    }
}
