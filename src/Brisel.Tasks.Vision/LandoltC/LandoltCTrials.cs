/*
 * Runs the trials of the ring task. The constructor sets up four answers and one hidden ring;
 * Present then draws the values of a trial into fields and shows the ring, and Hide takes it away.
 * ShowSolution and Write read the same fields afterwards, so they describe the latest trial and
 * must come after Present.
 */
using System.Numerics;
using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Tasks.Vision;

/// <summary>A ring whose gap is on one of four sides.</summary>
internal sealed class LandoltCTrials : PLTrials
{
    /// <summary>
    /// The order is part of the meaning: the index is the answer's number, the target and the gap's
    /// direction in quarter turns, counterclockwise from the right.
    /// </summary>
    private static readonly (string Name, Vector2 Side, Key Arrow, Key Letter)[] Sides =
    [
        ("Right", Vector2.UnitX, Key.Right, Key.D), ("Up", Vector2.UnitY, Key.Up, Key.W),
        ("Left", -Vector2.UnitX, Key.Left, Key.A), ("Down", -Vector2.UnitY, Key.Down, Key.S),
    ];

    private static readonly LogRecord<LandoltCTrials> Trial = new("Learning tasks", "Landolt C task, after each trial:")
    {
        { "Trial", "Number of the trial, from 0.", trial => trial.Number },
        { "Target", "Where the gap was: 0 right, 1 up, 2 left, 3 down.", trial => trial.Target },
        { "Response", "The answer, in the same way; -1 without one.", trial => trial.Response ?? -1, trial => trial.Response is not null },
        { "Correct", "Whether the answer was right.", trial => trial.IsCorrect },
        { "Size", "degrees", "The width of the ring; its gap was a fifth of that.", trial => trial.size },
        { "Contrast", "Its Weber contrast, from 0 to 1.", trial => trial.contrast },
        { "Color", "1 for a light ring, -1 for a dark one.", trial => trial.color },
        { "Orientation", "turns", "Where exactly the gap was: 0 right, 0.25 up.", trial => trial.orientation },
        { "FixationTime", "When the mark for the eyes appeared." },
        { "PresentationTime", "When the ring appeared." },
        { "ResponseTime", "When the answer was pressed; -1 without one." },
        { "FeedbackTime", "When the participant was told whether it was right." },
        { "Parameters", "The values that the procedure had chosen.", trial => trial.Parameters },
        { "HiddenTime", "When the ring disappeared. With `PresentationTime` it tells whether it was shown as long as it should." },
    };

    private readonly LandoltCTask task;
    private readonly LandoltCStim ring;
    /// <summary>
    /// In degrees, as it is logged; only Present converts it to pixels.
    /// </summary>
    private double size;
    private double contrast;
    private int color;
    private double orientation;

    public LandoltCTrials(LandoltCTask task, PLScreen screen) : base(screen)
    {
        this.task = task;
        // The buttons show rings as they are at the start.
        var light = task.Limits.GetShown(task.StimulusContrast) * task.StimulusColor.GetColor();
        // Each button gets a ring of its own that fills its width. Answer 3, for instance, has its
        // gap at 0.75 turns, which is down.
        screen.AddAnswers([.. Sides.Select((side, i) => new PLAnswer(
            i, side.Side, side.Name, place => new LandoltCStim(place).Show(place.Width, light, i / 4.0),
            place => AddArrow(place, i * 90), side.Arrow, side.Letter))]);
        ring = new(screen.Stimulus);
    }

    /// <summary>
    /// There is no yield here, so the values are drawn as soon as this is called, not when the
    /// result is first advanced.
    /// </summary>
    public override IEnumerator<Wait?> Present()
    {
        // Asked once per trial and kept, because a random scheme would give another side at a
        // second call.
        Target = task.QuadResponseScheme.GetResponse();
        size = task.Limits.GetShown(task.StimulusSize);
        contrast = task.Limits.GetShown(task.StimulusContrast);
        color = task.StimulusColor.GetColor();
        // In turns. Target 1 with a delta of 0.1 gives 0.25 + 0.05 = 0.3, a little past straight
        // up.
        orientation = Target / 4.0 + task.OrientationDelta.GetValue() / 2;
        var width = size / VisualCalibration.InForce.GetDegreesPerPixel();
        return ShowBriefly(task, task.PostFixationBlankDuration, () => ring.Show(width, contrast * color, orientation));
    }

    public override void Hide()
    {
        base.Hide();
        ring.Hide();
    }

    /// <summary>
    /// Shows the ring at full contrast and as wide as its place, so that the gap can be seen even
    /// after a trial that was too small or too faint. Colour and exact direction are those of the
    /// trial.
    /// </summary>
    public override void ShowSolution(Node place) => new LandoltCStim(place).Show(place.Width, color, orientation);

    public override void Write(GeneralBriselLog log) => log.Write(Trial, this);

    /// <summary>
    /// The half turn is added because the picture points left when unturned: the answer on the
    /// right passes 0 and is turned by 180.
    /// </summary>
    private static void AddArrow(Node place, float degrees)
    {
        var arrow = place.Image(Drawings.Arrow, "Arrow");
        arrow.Node.Fill();
        arrow.Node.Rotation = degrees + 180;
        (arrow.Tint, arrow.CatchesPointer) = (Theme.Accent, false);
    }
}
