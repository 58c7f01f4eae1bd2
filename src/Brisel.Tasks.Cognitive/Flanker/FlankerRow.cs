/*
 * Builds a row of five pictures of equal size, of which the middle one counts. The Add that takes
 * a trial works out where the pictures beside it face and passes five directions to the other Add,
 * which places the pictures and names them. MarkTarget later finds the middle one by its name
 * "Target", so that name has to stay the same in both.
 */
using System.Numerics;
using Brisel.Shell;
using Quarl.Host;
using static Brisel.Tasks.Cognitive.FlankerSetMaker;

namespace Brisel.Tasks.Cognitive;

public enum FlankerFigure { Arrow, Dog, Cat }

/// <summary>The row of pictures that both flanker tasks show.</summary>
public static class FlankerRow
{
    public const float PictureSize = 250;
    private const int PicturesInRow = 5;

    /// <summary>
    /// Five pictures of 250 and the four gaps between them: 1250 plus four gaps wide, 250 high.
    /// </summary>
    public static Vector2 Size => new(PicturesInRow * PictureSize + (PicturesInRow - 1) * Theme.Gap, PictureSize);

    public static Node Add(Node parent, Trial trial, FlankerFigure figure)
    {
        // The sides face left when both comparisons agree. Congruent and Right gives true and
        // false, so Right; Incongruent and Right gives false twice, so Left.
        var beside = trial.Type == TrialType.Congruent == (trial.Direction == Direction.Left) ? Direction.Left : Direction.Right;
        return Add(parent, figure, beside, beside, trial.Direction, beside, beside);
    }

    public static Node Add(Node parent, FlankerFigure figure, params ReadOnlySpan<Direction> directions)
    {
        var row = parent.Row("Row", Theme.Gap, alignment: Align.Center).At(Align.Center, default, Size);
        foreach (var direction in directions)
        {
            // The children are counted before this picture joins them. The third picture finds 2
            // there, which is 5 / 2, and becomes the target.
            var image = row.Image(Of(figure), row.Children.Length == PicturesInRow / 2 ? "Target" : "Distractor");
            // The drawings face left as they are; a scale of -1 mirrors them to the right.
            image.Node.Sized(PictureSize, PictureSize).Scale = new(direction == Direction.Left ? 1 : -1, 1);
            if (figure == FlankerFigure.Arrow) image.Tint = Theme.Accent;
        }
        return row;
    }

    /// <summary>Marks the picture that counts.</summary>
    public static void MarkTarget(Node row, Color color) =>
        row.Find("Target")!.Add("Mark").Fill(-16)
            .Add(new Box { Tint = Color.Clear, Edge = color, EdgeWidth = 8, Corner = Theme.Corner });

    private static VectorPicture Of(FlankerFigure figure) => figure switch
    {
        FlankerFigure.Dog => Drawings.Dog,
        FlankerFigure.Cat => Drawings.Cat,
        _ => Drawings.Arrow,
    };
}
