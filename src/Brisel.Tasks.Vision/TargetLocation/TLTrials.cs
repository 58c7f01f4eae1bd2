/*
 * Runs the trials of the T task and logs each one. The constructor sets up the answers and one
 * empty node per place of the ring; Present then has the figures chosen, shows them and the masks
 * in timed steps, and cleans up. Draw fills figures, position and Target before any figure is
 * seen, and ShowSolution and the log read them afterwards, so they must stay untouched until the
 * next trial. White is answer 0 but colour 1, and black is answer 1 but colour 0, hence the
 * subtractions from 1.
 */
using System.Numerics;
using System.Text.Json.Nodes;
using Brisel.Shell;
using Quarl.DataStructures.Generic;
using Quarl.Host;

namespace Brisel.Tasks.Vision;

/// <summary>A ring of figures, one of which is a T; and then something that covers them.</summary>
internal sealed class TLTrials : PLTrials
{
    /// <summary>
    /// Entries such as FixationTime that have no getter carry the names that Present passes to
    /// Times.Last, so such a name must be changed in both places.
    /// </summary>
    private static readonly LogRecord<TLTrials> Trial = new("Learning tasks", "TL task, after each trial:")
    {
        { "Trial", "Number of the trial, from 0.", trial => trial.Number },
        { "TargetPosition", "The place of the T, from 0 and counterclockwise.", trial => trial.position },
        { "TargetResponse", "0 when the T was white, 1 when it was black.", trial => trial.Target },
        { "Response", "The answer, in the same way; -1 without one.", trial => trial.Response ?? -1, trial => trial.Response is not null },
        { "Correct", "Whether the answer was right.", trial => trial.IsCorrect },
        { "FixationTime", "When the mark for the eyes appeared." },
        { "PresentationTime", "When the figures appeared." },
        { "HiddenTime", "When they disappeared." },
        { "MaskTime", "When the masks appeared." },
        { "MaskHiddenTime", "When they disappeared." },
        { "ResponseTime", "When the answer was pressed; -1 without one." },
        { "FeedbackTime", "When the participant was told whether it was right." },
        {
            "Stimuli", "For each place its figure: where the stem was (\"Offset\", 0 for a T), by how many degrees it was turned, and its colour (1 white, 0 black).",
            trial => new JsonArray([.. trial.figures.Select(figure => new JsonObject
            {
                ["Offset"] = figure.Offset, ["Rotation"] = figure.Rotation, ["Color"] = figure.Color,
            })])
        },
        { "Parameters", "The values that the procedure had chosen.", trial => trial.Parameters },
        { "Eccentricity", "degrees", "How far from the middle the ring of places was.", trial => trial.ring.Eccentricity },
        { "LineThickness", "pixels", "How thick the lines of the figures were.", trial => TLStimulus.GetBarWidth(trial.task.LineThickness, trial.ring.FigureSize) },
    };

    private readonly TLTask task;
    private readonly SlotRing ring;
    private readonly Node[] places;
    /// <summary>
    /// Holds 0 to 3 in turn, one for each place: 8 places give each number twice, 6 give 0, 1, 2,
    /// 3, 0, 1.
    /// </summary>
    private readonly DepletableBag<int> modifiers;
    private TLFigure[] figures = [];
    private int position;

    public TLTrials(TLTask task, PLScreen screen) : base(screen)
    {
        this.task = task;
        screen.AddAnswers(Create(0, -Vector2.UnitX, "White", Key.Left, Key.A), Create(1, Vector2.UnitX, "Black", Key.Right, Key.D));
        ring = new(screen, task);
        places = [.. ring.Slots.Select(slot => slot.Zone.Add("Figures").At(Align.Center, default, default))];
        modifiers = new(Enumerable.Range(0, places.Length).Select(i => i % 4), autoRefill: false);

        PLAnswer Create(int answer, Vector2 side, string text, params Key[] keys) => new(
            answer, side, text, place => place.DrawFigure(new(0, 0, 1 - answer), task.LineThickness),
            place =>
            {
                var arrow = place.Image(Drawings.Arrow, "Arrow");
                // The scale is 1 for the answer on the left and -1 for the one on the right, which
                // mirrors the arrow.
                arrow.Node.Fill().Scale = new(-side.X, 1);
                (arrow.Tint, arrow.CatchesPointer) = (Theme.Accent, false);
            },
            keys);
    }

    public override IEnumerator<Wait?> Present()
    {
        ring.Arrange();
        foreach (var place in places) place.Size = new(ring.FigureSize);
        // Only chooses the figures; they are drawn into the places once the fixation time is over.
        Draw();
        Screen.Fixation = task.FixationType;
        yield return Times.Last("FixationTime", task.FixationDuration.GetSeconds());
        foreach (var (place, figure) in places.Zip(figures)) place.DrawFigure(figure, task.LineThickness);
        ring.CirclesVisible = task.ShowStimulusCircles;
        yield return Times.Last("PresentationTime", task.PresentationDuration.GetSeconds(), isSeen: true);
        // Takes away the figures alone, so the circles stay visible until Hide.
        Clear();
        yield return Times.Last("HiddenTime", task.PostPresentationBlankDuration.GetSeconds());
        // Read once, so that the value that decides about the mask is also the one waited for.
        var maskSeconds = task.MaskDuration.GetSeconds();
        if (maskSeconds > 0) ShowMasks();
        yield return Times.Last("MaskTime", maskSeconds);
        Hide();
        yield return Times.Last("MaskHiddenTime", task.PostMaskBlankDuration.GetSeconds());
    }

    public override void Hide()
    {
        base.Hide();
        Clear();
        ring.CirclesVisible = false;
    }

    public override void ShowSolution(Node place) => place.DrawFigure(figures[position], task.LineThickness);

    public override void Write(GeneralBriselLog log) => log.Write(Trial, this);

    private void Clear()
    {
        foreach (var place in places) place.DestroyChildren();
    }

    private void ShowMasks()
    {
        foreach (var place in places)
        {
            if (task.MaskerConfiguration == MaskerConfiguration.Box) place.DrawBoxMask(task.LineThickness);
            if (task.MaskerConfiguration == MaskerConfiguration.Overlayed) place.DrawOverlayedMask(task);
        }
    }

    /// <summary>Draws as many white figures as black ones, and with them as many stems on the left as on the right.</summary>
    private void Draw()
    {
        var random = Chance.Shared;
        Target = task.ResponseScheme.GetResponse() ? 0 : 1;
        var (color, side) = (random.Next(2), random.Next(2) == 0 ? 1 : -1);
        // The bag doesn't refill itself, and each trial takes one number per place, so it must be
        // reset here.
        modifiers.Reset();
        figures = [.. places.Select(_ =>
        {
            var modifier = modifiers.PopNext();
            // Over the numbers 0 to 3 each pairing of colour and side comes once. With colour 1,
            // side 1 and offset 0.5 they give white at 0.5, black at -0.5, white at -0.5 and black
            // at 0.5. An odd number of places leaves the colours uneven by one.
            var (flipsOffset, flipsColor) = (modifier is 1 or 2, modifier is 1 or 3);
            var offset = task.GetOffset() * side * (flipsOffset ? -1 : 1);
            return new TLFigure(
                task.TOffset.RandomizedBias ? offset : Math.Abs(offset), Turn() + (task.TRotation.DistractorsFlipped ? 180 : 0),
                flipsColor ? 1 - color : color);
        })];

        // Starts at a random place and goes round to the first figure that already has the wanted
        // colour, so that putting the T there doesn't upset the balance of colours.
        position = random.Next(figures.Length);
        var wanted = 1 - Target;
        for (var i = 0; i < figures.Length && figures[position].Color != wanted; i++) position = (position + 1) % figures.Length;
        // Where there is a single figure, it takes the colour that is asked for.
        figures[position] = new(0, Turn(), wanted);

        // Spreads evenly over the extent to both sides: with 180 degrees, a draw of 0.25 gives 90
        // and one of 0.75 gives -90.
        double Turn() => (1 - 2 * random.NextDouble()) * task.TRotation.GetRotation();
    }
}
