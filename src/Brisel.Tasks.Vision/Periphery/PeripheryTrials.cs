/*
 * Runs the trials of the periphery task. The constructor builds what stays for all of them: the
 * ring of places, a disc of noise for each, the patch, the letters and, if needed, a player for
 * the tone. Present then draws the values of one trial, prepares cue and tone, and leads through
 * fixation, cue, pause, blank, patch and blank, giving back a wait after each step. The drawn
 * values stay in fields, from which the solution and the log take them until the next Present
 * overwrites them.
 */
using Brisel.Shell;
using Quarl.Audio;
using Quarl.Host;

namespace Brisel.Tasks.Vision;

/// <summary>Noise in all places of a ring, and a patch in one of them.</summary>
internal sealed class PeripheryTrials : PLTrials
{
    /// <summary>
    /// Not an index: the code has to turn it into ring.Centre before it looks up a slot.
    /// </summary>
    private const int Fovea = -1;

    /// <summary>
    /// Entries without a function are times. Several bear the names that Present passes to
    /// Times.Last, so a name has to be changed in both places.
    /// </summary>
    private static readonly LogRecord<PeripheryTrials> Trial = new("Learning tasks", "Periphery task, after each trial:")
    {
        { "Trial", "Number of the trial, from 0.", trial => trial.Number },
        { "TargetPosition", "The place of the patch, from 0 and counterclockwise; -1 in the middle.", trial => trial.position },
        {
            "TargetOrientation", "0 when the patch was turned counterclockwise, so to the left of an upright centre; 1 when it was turned clockwise.",
            trial => trial.Target
        },
        {
            "ResponseOrientation", "0 for the left button, 1 for the right one, -1 without an answer.",
            trial => trial.Response ?? -1, trial => trial.Response is not null
        },
        { "Correct", "Whether the answer was right.", trial => trial.IsCorrect },
        { "SpatialFrequency", "cycles per degree", "How fine its stripes were.", trial => trial.stripes.SpatialFrequency },
        { "Contrast", "Its Michelson contrast, from 0 to 1.", trial => trial.stripes.Contrast },
        { "Noise", "The contrast of the noise.", trial => trial.stripes.Noise },
        { "Dither", "The share of its pixels that were drawn.", trial => trial.stripes.Dither },
        { "Phase", "cycles", "Where its stripes lay; 0.25 is a light one in the middle.", trial => trial.stripes.Phase },
        { "Orientation", "π", "How it leaned: 0 for upright stripes, which the settings call 0.5; more turns them counterclockwise.", trial => trial.orientation },
        { "FixationTime", "When the mark for the eyes appeared." },
        { "CueTime", "When the cue appeared. If it has a tone, that is heard some 30 ms later." },
        { "CueHiddenTime", "When it disappeared." },
        { "FixationHiddenTime", "When the mark for the eyes disappeared." },
        { "PresentationTime", "When the patch appeared." },
        { "ResponseTime", "When the answer was pressed; -1 without one." },
        { "FeedbackTime", "When the participant was told whether it was right." },
        { "Parameters", "The values that the procedure had chosen.", trial => trial.Parameters },
        { "HiddenTime", "When the patch disappeared. With `PresentationTime` it tells whether it was shown as long as it should." },
        { "GaborSize", "degrees", "How large the patch was: twice the standard deviation of its window.", trial => trial.stripes.Size },
        { "Eccentricity", "degrees", "How far from the middle the ring of places was.", trial => trial.ring.Eccentricity },
    };

    private readonly PeripheryTask task;
    private readonly SlotRing ring;
    private readonly PeripheryCircle[] places;
    private readonly NoiseZone[] noise;
    private readonly Gabor gabor;
    private readonly Label letters;
    private Stripes stripes;
    /// <summary>
    /// Kept apart from the patch because Gabor.Hide forgets what it showed, while ShowSolution
    /// needs it afterwards.
    /// </summary>
    private GaborFeatures shown;
    private int position;
    private double orientation;

    public PeripheryTrials(PeripheryTask task, PLScreen screen) : base(screen)
    {
        this.task = task;
        screen.AddLeaningAnswers(task.Orientations);
        ring = new(screen, task);
        // The centre comes last, so the slots keep their numbers. With 8 slots it has index 8
        // here, though its position is -1.
        places = task.IncludeFovealStimuli ? [.. ring.Slots, ring.Centre] : [.. ring.Slots];
        foreach (var place in places) place.CircleVisible = task.ShowStimulusCircles;
        // Each place gets noise, not just the one with the patch, so the noise doesn't give the
        // place away.
        noise = [.. places.Select(place =>
        {
            var zone = new NoiseZone(place.Zone, isRound: true);
            zone.Node.Fill(4);
            return zone;
        })];
        gabor = new(screen.Stimulus, "Target");
        letters = screen.Stimulus.Add("Letters").At(Align.Center, default, new(300)).Add(new Label { Size = Theme.TitleSize, Bold = true, Alignment = Align.Center });
        // Present relies on this: a tone exists only for a kind other than None, and for such a
        // kind CanBeHeard is true.
        if (task.CueProperties.CanBeHeard) CuePlayer = screen.Stimulus.Add<QuarlClipPlayer>();
    }

    public override QuarlClipPlayer? CuePlayer { get; }

    public override IEnumerator<Wait?> Present()
    {
        // Comes before the place of the patch is read and before the cue takes its dot from the
        // ring.
        ring.Arrange();
        // 0 stands for counterclockwise and the left button, 1 for clockwise and the right one.
        Target = task.ResponseScheme.GetResponse() ? 0 : 1;
        position = task.StimulusPosition.GetPosition(task.IncludeFovealStimuli ? Fovea : 0, ring.Slots.Count);
        stripes = Stripes.Draw(task);
        var (centre, delta) = (task.Orientations.GetOrientationCenter(), task.Orientations.GetOrientationDelta());
        // More turns counterclockwise, so target 0 gets the sum. With a centre of 0 and a delta of
        // 0.05 the patch leans by 0.05 π, or 9 degrees, to the left.
        orientation = Target == 0 ? centre + delta : centre - delta;
        var place = position == Fovea ? ring.Centre : ring.Slots[position];
        // Has to come before gabor.Show, which takes the size of the stripes from the width of the
        // node.
        gabor.Node.At(Align.Center, place.Zone.Position, new(stripes.Width));
        shown = stripes.Turned(orientation);
        // Done anew in each trial, because a trial without noise switches the zones off and a
        // later one may need them again.
        foreach (var zone in noise) zone.Prepare(stripes.Noise);
        // Reads the kinds and the duration once, so that dot, letters and tone of a trial agree
        // and last equally long.
        var cue = new PeripheryCue(task, ring, position);
        var tone = cue.CreateTone();

        Screen.Fixation = task.FixationType;
        yield return Times.Last("FixationTime", task.FixationDuration.GetSeconds());
        if (cue.Seconds > 0)
        {
            if (cue.Dot is { } dot) dot.DotVisible = true;
            letters.Text = cue.Letters;
            // The letters stand in the middle, where the eyes rest, so the mark makes way for
            // them. It stays when the text is empty, as with a dot, and returns once the cue is
            // gone.
            if (letters.Text != "") Screen.Fixation = FixationType.None;
            if (tone is not null) CuePlayer!.PlayStream(tone);
        }
        yield return Times.Last("CueTime", cue.Seconds);
        HideCue();
        Screen.Fixation = task.FixationType;
        yield return Times.Last("CueHiddenTime", task.CueProperties.GetPostCueHiddenDuration());
        Screen.Fixation = FixationType.None;
        yield return Times.Last("FixationHiddenTime", task.PostFixationBlankDuration.GetSeconds());
        // No wait lies between noise and patch, so both are set for the same picture. Each zone
        // draws new grains here.
        foreach (var zone in noise) zone.Show(stripes.Noise);
        gabor.Show(shown);
        yield return Times.Last("PresentationTime", task.PresentationDuration.GetSeconds(), isSeen: true);
        Hide();
        yield return Times.Last("HiddenTime", task.PostPresentationBlankDuration.GetSeconds());
    }

    public override void Hide()
    {
        // Clears the cue as well, so that nothing of it stays if a trial ends early. Calling it
        // again does no harm.
        base.Hide();
        HideCue();
        foreach (var zone in noise) zone.Hide();
        gabor.Hide();
    }

    public override void ShowSolution(Node place) => place.ShowSolution(shown);

    public override void Write(GeneralBriselLog log) => log.Write(Trial, this);

    private void HideCue()
    {
        // Goes through the whole ring and not through places, which lacks the centre when foveal
        // stimuli are off. A neutral cue uses that dot all the same.
        foreach (var slot in ring.Slots.Append(ring.Centre)) slot.DotVisible = false;
        letters.Text = "";
    }
}
