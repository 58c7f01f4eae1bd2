/*
 * Splits a room into a task column as wide as the moving equation and an answer column sized for
 * three buttons across, which AddButtons fills later.
 */
using Brisel.Tasks.Cognitive;
using Quarl.Host;

namespace Brisel.Tasks.Sections;

/// <summary>On the left what is to be added, on the right what answers it.</summary>
internal sealed class SumsScreen
{
    private const float ButtonSize = 190;
    private const int Columns = 3;

    public SumsScreen(Node room)
    {
        var row = room.Row("Sums", Theme.Edge, alignment: Align.Center).Fill().Stretched();
        Task = row.Add("Task").Sized(width: MovingEquation.Width);
        // Three buttons and the two gaps between them: 570 plus twice Theme.Gap.
        Answer = row.Add("Answer").Sized(width: Columns * ButtonSize + (Columns - 1) * Theme.Gap);
    }

    public Node Task { get; }

    public Node Answer { get; }

    public NumberButtons AddButtons(int leastSum, int largestSum)
    {
        var buttons = new NumberButtons(Answer, leastSum, largestSum, Columns, new(ButtonSize));
        buttons.Node.Fill();
        return buttons;
    }
}
