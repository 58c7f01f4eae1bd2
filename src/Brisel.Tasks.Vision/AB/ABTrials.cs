/*
 * Draws, shows and logs the trials of the two-way leaning task. Present chooses the side, draws
 * the stripes and returns the timed showing; Hide clears the patch and its noise. The fields
 * `stripes` and `shown` outlive the showing, because ShowSolution and the log columns read them
 * afterwards, until the next Present replaces them.
 */
using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Tasks.Vision;

/// <summary>A patch in noise, which leans one way or the other.</summary>
internal sealed class ABTrials : PLTrials
{
    private static readonly LogRecord<ABTrials> Trial = new("Learning tasks", "A/B task, after each trial:")
    {
        { "Trial", "Number of the trial, from 0.", trial => trial.Number },
        {
            "Target", "0 when the patch was turned counterclockwise, so to the left of an upright centre; 1 when it was turned clockwise.",
            trial => trial.Target
        },
        {
            "Response", "0 for the left button, 1 for the right one, -1 without an answer.",
            trial => trial.Response ?? -1, trial => trial.Response is not null
        },
        { "Correct", "Whether the answer was right.", trial => trial.IsCorrect },
        { "SpatialFrequency", "cycles per degree", "How fine its stripes were.", trial => trial.stripes.SpatialFrequency },
        { "Contrast", "Its Michelson contrast, from 0 to 1.", trial => trial.stripes.Contrast },
        { "Noise", "The contrast of the noise.", trial => trial.stripes.Noise },
        { "Dither", "The share of its pixels that were drawn.", trial => trial.stripes.Dither },
        { "Phase", "cycles", "Where its stripes lay; 0.25 is a light one in the middle.", trial => trial.stripes.Phase },
        { "FixationTime", "When the mark for the eyes appeared." },
        { "PresentationTime", "When the patch appeared." },
        { "ResponseTime", "When the answer was pressed; -1 without one." },
        { "FeedbackTime", "When the participant was told whether it was right." },
        { "Parameters", "The values that the procedure had chosen.", trial => trial.Parameters },
        { "HiddenTime", "When the patch disappeared. With `PresentationTime` it tells whether it was shown as long as it should." },
        { "GaborSize", "degrees", "How large the patch was: twice the standard deviation of its window.", trial => trial.stripes.Size },
        { "Orientation", "π", "How it leaned: 0 for upright stripes, which the settings call 0.5; more turns them counterclockwise.", trial => trial.shown.Orientation },
    };

    private readonly ABTask task;
    private readonly NoiseZone noise;
    private readonly Gabor gabor;
    /// <summary>
    /// What was drawn for the current trial, before it was turned; the log takes contrast, noise,
    /// size and phase from it.
    /// </summary>
    private Stripes stripes;
    private GaborFeatures shown;

    public ABTrials(ABTask task, PLScreen screen) : base(screen)
    {
        this.task = task;
        screen.AddLeaningAnswers(task.Orientations);
        noise = new(screen.Stimulus);
        noise.Node.Fill();
        gabor = new(screen.Stimulus, "Target");
    }

    public override IEnumerator<Wait?> Present()
    {
        // The side is settled first, since the turn below depends on it: true from the scheme
        // gives 0, false gives 1.
        Target = task.ResponseScheme.GetResponse() ? 0 : 1;
        stripes = Stripes.Draw(task);
        var (centre, delta) = (task.Orientations.GetOrientationCenter(), task.Orientations.GetOrientationDelta());
        // The stripes are drawn anew for each trial and bring their own width, so the square is
        // sized again each time.
        gabor.Node.At(Align.Center, default, new(stripes.Width));
        // A larger value leans further counterclockwise. With a centre of 0.5 and a delta of 0.05,
        // target 0 gets 0.55 and target 1 gets 0.45; swapping the signs would turn every judgement
        // round.
        shown = stripes.Turned(Target == 0 ? centre + delta : centre - delta);
        // Done ahead of the callback, with the same contrast that Show gets there, so that this
        // work doesn't fall into the moment of the showing.
        noise.Prepare(stripes.Noise);

        // Present has no yield of its own: all of the above runs as soon as it is called, and only
        // the showing is spread over time.
        return ShowBriefly(task, task.PostFixationBlankDuration, () =>
        {
            noise.Show(stripes.Noise);
            gabor.Show(shown);
        });
    }

    public override void Hide()
    {
        base.Hide();
        noise.Hide();
        gabor.Hide();
    }

    public override void ShowSolution(Node place) => place.ShowSolution(shown);

    public override void Write(GeneralBriselLog log) => log.Write(Trial, this);
}
