/*
 * Shows a figure on one half of the sheet and leaves the other half for the copy. Prepare first
 * finds out the writing hand if the layout depends on it, then loads the figure, and ShowFigure
 * divides the sheet. ShowFigure also sets the place that FindPlaceToDraw hands back, so there is
 * none before it has run.
 */
using System.Numerics;
using Brisel.Shell;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Paper;

/// <summary>The participant copies a figure. It shows how well somebody sees shapes, and can build them.</summary>
public sealed partial class DrawingCopyPanel : DrawingTaskPanel<DrawingCopyStageInfo>
{
    /// <summary>
    /// Stays null if the custom picture could not be fetched, because ShowFigure is then skipped.
    /// </summary>
    private Node? place;

    protected override string Help => Texts.GetHelpLine(nameof(Texts.CopyTitleText));

    protected override IEnumerator<Wait?> Prepare()
    {
        // Comes before ShowFigure, which reads the hand to choose the sides. Upright the halves
        // lie above each other, so the hand doesn't matter. The title is set afterwards since the
        // question uses the same one.
        if (Texts.Landscape && !WritingHand.IsKnown) yield return Wait.For(AskForHand());
        Title.SetText(Texts.CopyTitleText);
        if (StageInfo.IsCustomURL)
        {
            var file = new FetchedFile<Picture>(StageInfo.CustomURL, Picture.Decode);
            yield return Wait.For(file.Fetch(Node));
            if (file.Content is { } picture) ShowFigure(figure => figure.Image(picture, "Figure").Node);
        }
        else
        {
            var drawing = VectorPicture.Load(typeof(DrawingCopyPanel).Assembly, StageInfo.ExampleDrawing);
            ShowFigure(figure => figure.Image(drawing, "Figure").Node);
        }
    }

    protected override Node? FindPlaceToDraw() => place;

    private IEnumerator<Wait?> AskForHand()
    {
        Title.SetText(Texts.ChooseHandTitle);
        Instructions.SetText(Texts.ChooseHandInstructions);
        var row = Tools.Row("Hands").Stretched();
        var (left, right) = (row.Button(Texts.LeftHandButtonText), row.Button(Texts.RightHandButtonText));
        left.Click += () => Choose(true);
        right.Click += () => Choose(false);
        left.Node.Flexible();
        right.Node.Flexible();
        // Both buttons work until then, so a choice can be changed and the last one counts.
        yield return Wait.Until(() => IsDone);
        OfferToContinue(false);
        row.Destroy();

        void Choose(bool isLeft)
        {
            left.SetButtonState(isLeft);
            right.SetButtonState(!isLeft);
            WritingHand.IsLeft = isLeft;
            OfferToContinue();
        }
    }

    /// <summary>Puts the figure on one half of the sheet, where the hand that draws isn't. The other half is for the copy.</summary>
    private void ShowFigure(Func<Node, Node> addTo)
    {
        const float separator = 10;
        var (figure, line) = (Sheet.Add("Figure"), Sheet.Add("Separator"));
        place = Sheet.Add("Copy");
        // The upper right corner of the first half and the lower left corner of the second. In
        // landscape the first half runs from (0, 0) to (0.5, 1), the left one; upright it runs
        // from (0, 0) to (1, 0.5), the lower one.
        var (first, second) = Texts.Landscape ? (new Vector2(0.5f, 1), new Vector2(0.5f, 0)) : (new Vector2(1, 0.5f), new Vector2(0, 0.5f));
        // The hand must not cover the figure. Upright, the figure lies above.
        var isFigureFirst = Texts.Landscape && !WritingHand.IsLeft;
        (isFigureFirst ? figure : place).Anchor(Vector2.Zero, first, default, default);
        (isFigureFirst ? place : figure).Anchor(second, Vector2.One, default, default);
        var breadth = (Texts.Landscape ? Vector2.UnitX : Vector2.UnitY) * separator / 2;
        // Between these corners the line has no breadth: in landscape both have x = 0.5. The
        // offsets of -5 and 5 give it its 10.
        line.Anchor(second, first, -breadth, breadth);
        line.Add(new Box { Tint = Theme.Border });

        var picture = addTo(figure).Fill(Theme.Edge);
        picture.Rotation = (float)StageInfo.RotationAngle;
        picture.Scale = new(StageInfo.MirrorHorizontal ? -1 : 1, StageInfo.MirrorVertical ? -1 : 1);
    }
}
