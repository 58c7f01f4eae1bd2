/*
 * Builds the places for the pictures and the answer buttons once, and then only swaps and switches
 * pictures from trial to trial. The panel calls Show, waits on Answers, and calls Hide before the
 * next trial, so one picture is visible at a time. The static methods draw on pages of
 * instructions instead, and need no view.
 */
using Brisel.Shell;
using Quarl.Host;
using static Brisel.Tasks.Cognitive.DogsAndMonkeysSequenceGenerator;

namespace Brisel.Tasks.Cognitive;

/// <summary>What a participant sees during the trials: a dog or a monkey above one of two buttons.</summary>
internal sealed class DogsAndMonkeysView
{
    private const float PictureSize = 480;

    private readonly VectorImage left;
    private readonly VectorImage right;

    public DogsAndMonkeysView(Node room)
    {
        var upper = room.Add("Upper").Fill(0, SideAnswers.Height, 0, 0);
        var sides = upper.Row("Sides", Theme.Gap * 2).Fill().Stretched();
        left = AddSide("LeftPicture");
        right = AddSide("RightPicture");
        Face = new(upper);
        Answers = room.AddSideAnswers();

        VectorImage AddSide(string name)
        {
            // Each picture sits in a flexible node of its own that stays active, so hiding one
            // side doesn't move the other.
            var picture = sides.Add("Side").Flexible().Image(Drawings.DogFace, name);
            picture.Node.Size = new(PictureSize);
            picture.Node.Active = false;
            return picture;
        }
    }

    public Answers<Direction> Answers { get; }

    public FeedbackFace Face { get; }

    public static void AddBoth(Node page)
    {
        var row = page.Row("Both", Theme.Edge, Margins.All(Theme.Gap), Align.Center);
        row.Image(Drawings.DogFace, "Dog").Node.Sized(300, 300);
        row.Image(Drawings.MonkeyFace, "Monkey").Node.Sized(300, 300);
    }

    /// <summary>Shows on a page of instructions, in small, what is seen and which button is then right.</summary>
    public static void AddExample(Node page, Stim stim)
    {
        var sides = page.Row("Example", Theme.Gap, Margins.All(Theme.Gap), Align.Center);
        foreach (var side in Enum.GetValues<Direction>())
        {
            var column = sides.Column($"{side}", Theme.SmallGap, alignment: Align.UpperCenter);
            var picture = column.Image(PictureOf(stim), "Picture");
            picture.Node.Sized(180, 180);
            // Made transparent rather than left out, so the empty side keeps its height and both
            // buttons stay level.
            if (side != stim.Side) picture.Tint = Color.Clear;

            var isRight = side == stim.Answer;
            var button = column.Add("Button").Sized(420, 110);
            button.Add(new Box
            {
                Tint = isRight ? Theme.AccentSoft : Theme.Surface,
                Edge = isRight ? Theme.Accent : Theme.Border,
                EdgeWidth = isRight ? 8 : Theme.LineWidth,
                Corner = Theme.Corner,
            });
            var arrow = button.Image(Drawings.Arrow, "Arrow");
            arrow.Tint = isRight ? Theme.Text : Theme.Border;
            // The drawing points to the left; a horizontal scale of -1 mirrors it for the right.
            arrow.Node.Fill(24).Scale = new(side == Direction.Left ? 1 : -1, 1);
        }
    }

    public void Show(Stim stim)
    {
        var picture = stim.Side == Direction.Left ? left : right;
        // The place may still hold the animal of an earlier trial, so the picture is set before
        // the node becomes visible.
        picture.Picture = PictureOf(stim);
        picture.Node.Active = true;
    }

    /// <summary>
    /// Switches off both sides, so it needn't know which one was shown, and can be called when
    /// neither is.
    /// </summary>
    public void Hide() => left.Node.Active = right.Node.Active = false;

    private static VectorPicture PictureOf(Stim stim) => stim.IsTarget ? Drawings.DogFace : Drawings.MonkeyFace;
}
