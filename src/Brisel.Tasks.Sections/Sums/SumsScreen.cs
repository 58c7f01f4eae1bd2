using Brisel.Tasks.Cognitive;
using Quarl.Host;

namespace Brisel.Tasks.Sections;

/// <summary>An equation, and beside it the numbers that can be its answer.</summary>
internal sealed class SumsScreen
{
    private const float ButtonSize = 190;
    private const int Columns = 3;
    private const float ButtonsWidth = Columns * ButtonSize + (Columns - 1) * Theme.Gap;

    public SumsScreen(Node room, int leastSum, int largestSum)
    {
        var row = room.Row("Sums", Theme.Edge, alignment: Align.Center).Fill().Stretched();
        Equation = new(row.Add("Task").Sized(width: MovingEquation.Width));
        Buttons = new(row, leastSum, largestSum, Columns, new(ButtonSize));
        Buttons.Node.Sized(width: ButtonsWidth);
    }

    public MovingEquation Equation { get; }

    public NumberButtons Buttons { get; }
}
