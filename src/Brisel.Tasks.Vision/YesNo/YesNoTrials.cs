/*
 * Runs the trials of a yes/no task with striped patches: two flankers are shown in each, and the
 * target between them only when the right answer is Yes. Present draws the values of a trial into
 * the fields, then hands ShowPatches to ShowBriefly as the step that puts the patches on the
 * screen. ShowPatches and the entries of the log read those same fields, so Write has to come
 * before the next Present replaces them. Hide takes the noise and the patches away again.
 */
using System.Numerics;
using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Tasks.Vision;

/// <summary>Two patches in noise, and in half of the trials another one between them.</summary>
internal sealed class YesNoTrials : PLTrials
{
    /// <summary>
    /// These are the values of the two answers and of Target alike, so Target and Response can both
    /// be compared with Yes.
    /// </summary>
    private const int Yes = 0, No = 1;

    /// <summary>
    /// `Response` has a second function because `null == Yes` is false, just as it is for No; only
    /// the check for null tells a missing answer from a No.
    /// </summary>
    private static readonly LogRecord<YesNoTrials> Trial = new("Learning tasks", "Yes/no task, after each trial:")
    {
        { "Trial", "Number of the trial, from 0.", trial => trial.Number },
        { "Target", "Whether there was a patch between the two others.", trial => trial.Target == Yes },
        {
            "Response", "Whether the participant said so; false without an answer.",
            trial => trial.Response == Yes, trial => trial.Response is not null
        },
        { "Correct", "Whether the answer was right.", trial => trial.IsCorrect },
        { "SpatialFrequency", "cycles per degree", "How fine its stripes were.", trial => trial.stripes.SpatialFrequency },
        { "Contrast", "Its Michelson contrast, from 0 to 1.", trial => trial.stripes.Contrast },
        { "Noise", "The contrast of the noise.", trial => trial.stripes.Noise },
        { "Dither", "The share of pixels that were drawn.", trial => trial.stripes.Dither },
        { "Phase", "cycles", "Where its stripes lay; 0.25 is a light one in the middle.", trial => trial.stripes.Phase },
        { "FlankerSpatialFrequency", "cycles per degree", "How fine the others' stripes were.", trial => trial.flankerFrequency },
        { "FlankerContrast", "The others' contrast.", trial => trial.flankerContrast },
        { "FlankerSeparation", "cycles", "How far they were from the middle.", trial => trial.flankerSeparation },
        { "FlankerAOrientation", "π", "0 for upright stripes, more turns them counterclockwise.", trial => trial.orientations.A },
        { "FlankerBOrientation", "π", "That of the other.", trial => trial.orientations.B },
        { "FlankerAPhase", "cycles", "Where its stripes lay.", trial => trial.phases.A },
        { "FlankerBPhase", "cycles", "Where the other's lay.", trial => trial.phases.B },
        { "FixationTime", "When the mark for the eyes appeared." },
        { "PresentationTime", "When the patches appeared." },
        { "ResponseTime", "When the answer was pressed; -1 without one." },
        { "FeedbackTime", "When the participant was told whether it was right." },
        { "Parameters", "The values that the procedure had chosen.", trial => trial.Parameters },
        { "HiddenTime", "When the patches disappeared. With `PresentationTime` it tells whether they were shown as long as they should." },
        { "GaborSize", "degrees", "How large each patch was: twice the standard deviation of its window.", trial => trial.stripes.Size },
        { "Orientation", "π", "How the patch between the others leaned, or would have: 0 for upright stripes, more turns them counterclockwise.", trial => trial.orientation },
    };

    private readonly YesNoTask task;
    private readonly NoiseZone noise;
    private readonly Gabor target;
    private readonly Gabor flankerA;
    private readonly Gabor flankerB;
    private Stripes stripes;
    private double flankerFrequency;
    private double flankerContrast;
    /// <summary>
    /// Counted in cycles of the target's stripes, not of the flankers' own.
    /// </summary>
    private double flankerSeparation;

    /// <summary>From the patch in the middle to those beside it, in degrees.</summary>
    private double distance;

    /// <summary>
    /// In units of π, so 0.5 is a quarter turn. It is drawn without a target too, because the
    /// places and the orientations of the flankers depend on it.
    /// </summary>
    private double orientation;
    private (double A, double B) orientations;
    private (double A, double B) phases;

    public YesNoTrials(YesNoTask task, PLScreen screen) : base(screen)
    {
        this.task = task;
        // The type of response changes only the words; the values, sides and keys of the answers
        // stay the same.
        var (yes, no) = task.ResponseType == YesNoResponseType.YesNo ? ("Yes", "No") : ("Present", "Absent");
        screen.AddAnswers(
            new PLAnswer(Yes, -Vector2.UnitX, yes, null, null, Key.Left, Key.A),
            new PLAnswer(No, Vector2.UnitX, no, null, null, Key.Right, Key.D));
        noise = new(screen.Stimulus);
        noise.Node.Fill();
        target = new(screen.Stimulus, "Target");
        flankerA = new(screen.Stimulus, "Flanker");
        flankerB = new(screen.Stimulus, "Flanker");
    }

    /// <summary>
    /// There is no `yield` here, so the values are drawn as soon as this is called, not when the
    /// enumerator takes its first step.
    /// </summary>
    public override IEnumerator<Wait?> Present()
    {
        Target = task.ResponseScheme.GetResponse() ? Yes : No;
        stripes = Stripes.Draw(task);
        var delta = task.Orientations.GetOrientationDelta();
        // Leans to either side of the center with equal chance: a center of 0.5 and a delta of 0.1
        // give 0.6 or 0.4.
        orientation = task.Orientations.GetOrientationCenter() + (Chance.Shared.Next(2) == 0 ? delta : -delta);
        orientations = task.FlankerOrientation.GetOrientation(orientation);
        flankerContrast = task.Limits.GetShown(task.FlankerContrast, task.FlankerContrast.GetContrast(stripes.Contrast));
        flankerFrequency = task.FlankerSpatialFrequency.GetSpatialFrequency(stripes.SpatialFrequency);
        var asked = task.FlankerSeparation.GetDegrees(stripes.SpatialFrequency);
        distance = task.Limits.GetShown(task.FlankerSeparation, asked);
        // A distance that the limits have shortened is turned back into cycles, so that the log
        // tells what was shown: 3 degrees asked, 2 shown, at 4 cycles per degree, make 8 cycles.
        // Otherwise the task's own value is kept.
        flankerSeparation = distance < asked ? distance * stripes.SpatialFrequency : task.FlankerSeparation.GetValue();
        phases = task.FlankerPhase.GetPhases(stripes.Phase);
        // Uses the same contrast that ShowPatches passes to noise.Show later, so the two calls
        // must go on agreeing.
        noise.Prepare(stripes.Noise);
        return ShowBriefly(task, task.PostFixationBlankDuration, ShowPatches);
    }

    public override void Hide()
    {
        base.Hide();
        noise.Hide();
        // The target is hidden whether or not this trial showed it.
        foreach (var gabor in new[] { target, flankerA, flankerB }) gabor.Hide();
    }

    public override void Write(GeneralBriselLog log) => log.Write(Trial, this);

    private void ShowPatches()
    {
        // From degrees to pixels: 2 degrees at 0.02 degrees per pixel are 100 pixels.
        var away = (float)(distance / VisualCalibration.InForce.GetDegreesPerPixel());
        var (sin, cos) = MathF.SinCos((float)(orientation * Math.PI));
        // The flankers take over everything else from the target's stripes, such as their size.
        // Phase and orientation differ between the two and are set below.
        var flankers = stripes with { Contrast = flankerContrast, SpatialFrequency = flankerFrequency };
        noise.Show(stripes.Noise);
        // The flankers lie at opposite points on a line that turns with the target. With `away` at
        // 100, an orientation of 0 puts this one at (100, 0) and the other at (-100, 0); 0.5 puts
        // them at (0, -100) and (0, 100).
        Show(flankerA, new(away * cos, -away * sin), (flankers with { Phase = phases.A }).Turned(orientations.A));
        Show(flankerB, new(-away * cos, away * sin), (flankers with { Phase = phases.B }).Turned(orientations.B));
        // Only here does a trial with a target differ on the screen from one without.
        if (Target == Yes) Show(target, default, stripes.Turned(orientation));

        void Show(Gabor gabor, Vector2 place, GaborFeatures features)
        {
            gabor.Node.At(Align.Center, place, new(stripes.Width));
            gabor.Show(features);
        }
    }
}
