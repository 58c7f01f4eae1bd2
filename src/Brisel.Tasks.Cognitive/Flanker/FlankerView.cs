/*
 * Lays out the trial screen once and then puts up a new row of pictures for each trial.
 * ShowPictures keeps the row in a field so that HidePictures can remove it. The two have to take
 * turns, because a second ShowPictures would replace the field and leave the earlier row standing.
 */
using System.Numerics;
using Brisel.Shell;
using Quarl.DataStructures.Generic;
using Quarl.Host;
using static Brisel.Tasks.Cognitive.FlankerSetMaker;

namespace Brisel.Tasks.Cognitive;

/// <summary>What a participant sees during the trials: a row of pictures, two buttons to answer with, and a face that comments.</summary>
internal sealed class FlankerView
{
    /// <summary>
    /// How far the row can move from the centre. The area is 2 * 180 = 360 larger than the row in
    /// width and height, which leaves 180 on each side.
    /// </summary>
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
        area = upper.Add("Places").At(Align.Center, default, FlankerRow.Size + new Vector2(2 * Jitter));
        Face = new(upper);

        Answers = room.AddSideAnswers();
    }

    public Answers<Direction> Answers { get; }

    public FeedbackFace Face { get; }

    /// <summary>Shows on a page of instructions which picture counts.</summary>
    public static void AddExample(Node page, FlankerFigure figure)
    {
        // The middle picture faces right and the others left, so the example shows the case that
        // misleads.
        var row = FlankerRow.Add(page, new(TrialType.Incongruent, Direction.Right), figure);
        row.Get<Stack>()!.Padding = Margins.All(Theme.Gap);
        FlankerRow.MarkTarget(row, Theme.Accent);
    }

    public void ShowPictures(Trial trial, FlankerFigure figure)
    {
        row = FlankerRow.Add(area, trial, figure);
        // The same alignment serves as pivot and as place: with UpperLeft, the row's upper left
        // corner lies on that of the area, and the row stays inside.
        row.Pivot = usingJitter ? places.PopNext() : Align.Center;
        row.At(row.Pivot, default, FlankerRow.Size);
    }

    /// <summary>
    /// Does nothing before the first row was shown.
    /// </summary>
    public void HidePictures() => row?.Destroy();
}
