using System.Numerics;
using Brisel.Shell;
using Quarl.DataStructures.Generic;
using Quarl.Host;
using static Brisel.Tasks.Cognitive.FlankerSetMaker;

namespace Brisel.Tasks.Cognitive;

internal enum FlankerFigure { Arrow, Dog, Cat }

/// <summary>What a participant sees during the trials: a row of pictures, two buttons to answer with, and a face that comments.</summary>
internal sealed class FlankerView
{
    private const int PicturesInRow = 5;
    private const float PictureSize = 250;
    private const float Jitter = 180;

    private readonly DepletableBag<Vector2> places = new(
        [
            Align.UpperLeft, Align.UpperCenter, Align.UpperRight, Align.MiddleLeft, Align.Center, Align.MiddleRight,
            Align.LowerLeft, Align.LowerCenter, Align.LowerRight,
        ],
        autoRefill: true);

    private readonly bool usingJitter;
    private readonly Node area;
    private Node? row;

    public FlankerView(Node room, bool usingJitter)
    {
        this.usingJitter = usingJitter;
        var upper = room.Add("Pictures").Fill(0, SideAnswers.Height, 0, 0);
        area = upper.Add("Places").At(Align.Center, default, RowSize + new Vector2(2 * Jitter));
        Face = new(upper);

        Answers = room.AddSideAnswers();
    }

    public Answers<Direction> Answers { get; }

    public FeedbackFace Face { get; }

    private static Vector2 RowSize => new(PicturesInRow * PictureSize + (PicturesInRow - 1) * Theme.Gap, PictureSize);

    /// <summary>Shows on a page of instructions which picture counts.</summary>
    public static void AddExample(Node page, FlankerFigure figure)
    {
        var row = AddRow(page, new(TrialType.Incongruent, Direction.Right), figure);
        row.Get<Stack>()!.Padding = Margins.All(Theme.Gap);
        row.Find("Target")!.Add("Mark").Fill(-16)
            .Add(new Box { Tint = Color.Clear, Edge = Theme.Accent, EdgeWidth = 8, Corner = Theme.Corner });
    }

    public void ShowPictures(Trial trial, FlankerFigure figure)
    {
        row = AddRow(area, trial, figure);
        row.Pivot = usingJitter ? places.PopNext() : Align.Center;
        row.At(row.Pivot, default, RowSize);
    }

    public void HidePictures() => row?.Destroy();

    private static Node AddRow(Node parent, Trial trial, FlankerFigure figure)
    {
        var row = parent.Row("Row", Theme.Gap, alignment: Align.Center);
        for (var i = 0; i < PicturesInRow; i++)
        {
            var isTarget = i == PicturesInRow / 2;
            var facesLeft = trial.Direction == Direction.Left == (isTarget || trial.Type == TrialType.Congruent);
            var image = row.Image(Of(figure), isTarget ? "Target" : "Distractor");
            image.Node.Sized(PictureSize, PictureSize).Scale = new(facesLeft ? 1 : -1, 1);
            if (figure == FlankerFigure.Arrow) image.Tint = Theme.Accent;
        }
        return row;
    }

    private static VectorPicture Of(FlankerFigure figure) => figure switch
    {
        FlankerFigure.Dog => Drawings.Dog,
        FlankerFigure.Cat => Drawings.Cat,
        _ => Drawings.Arrow,
    };
}
