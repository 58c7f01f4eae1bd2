/*
 * Runs the adaptive contour task, in which each trial hides a shape among patches and a staircase
 * sets how well it hides. Play explains the shape, reckons the patch counts, creates the staircase
 * and then repeats three steps: Present builds a layout from the staircase's value, Judge turns
 * the tap into a medal, and a pause leaves time for the feedback. Present hands the trial to Judge
 * through the fields layout and Camouflage. Judge reports hits and misses to the staircase, which
 * sets the next trial's value. WriteResults sums up the scores and the threshold in the battery
 * log.
 */
using Brisel.Shell;
using Brisel.Stimuli;
using Quarl.Audio;
using Quarl.Host;
using Quarl.Mathematics;
using Quarl.Utility;

namespace Brisel.Tasks.Vision;

/// <summary>
/// Somewhere in a field of patches, some of them follow a shape. Whoever taps it quickly earns gold, and the shape becomes harder to
/// see: what the eye makes of separate pieces, and how much disorder it forgives.
/// </summary>
public sealed partial class GaborContourPanel : ContourPanel<GaborContourTaskStageInfo>
{
    /// <summary>How many patches a circle has. Every other shape has its share of that.</summary>
    private const int UsualCount = 16;

    private const int MostPatches = 600;
    private const double FadeTime = 0.5;
    /// <summary>
    /// GetHitSound climbs up to tone 21 and plays the fanfare at 22. Tone 23 goes into PingPong as
    /// 21, so the notes carry on from the top.
    /// </summary>
    private const int HighestTone = 21;

    /// <summary>
    /// The functions read the task when the record is written, so the staircase must exist by then;
    /// WriteResults sees to that. The last function under Threshold is true only if there is an
    /// estimate and something was adapted.
    /// </summary>
    private static readonly LogRecord<GaborContourPanel> Summary = new("BatteryLog", "`GaborContour`: the contour task has ended.")
    {
        { "Parameters", "The stage's settings.", task => task.StageInfo.Serialize() },
        { "Miss", "Trials without a tap on the shape in time.", task => task.scores[(int)Medal.Miss] },
        { "Bronze", "Late taps on the shape.", task => task.scores[(int)Medal.Bronze] },
        { "Silver", "Quick taps on the shape.", task => task.scores[(int)Medal.Silver] },
        { "Gold", "Very quick taps on the shape.", task => task.scores[(int)Medal.Gold] },
        {
            "Threshold",
            "Where the procedure arrived: an orientation jitter in π, a spatial jitter in cells, or a number of patches; -1 after too few trials. "
                + "Where nothing made the shape harder to see, the number means nothing.",
            task => task.staircase.ThresholdEstimate,
            task => task.staircase.ThresholdEstimate != -1 && task.StageInfo.Parameter != ContourAdaptiveParameter.None
        },
    };

    /// <summary>
    /// Indexed by Medal, from Miss at 0 to Gold at 3. A further medal needs a longer array.
    /// </summary>
    private readonly int[] scores = new int[4];
    private Contour contour = null!;
    /// <summary>
    /// Stays null until the guide is over. WriteResults tells by this whether there is anything to
    /// sum up.
    /// </summary>
    private LayeredLinearStaircase staircase = null!;
    private Moment startTime;
    private ContourLayout layout = null!;

    /// <summary>How many patches the shape has when nothing changes them.</summary>
    private int count;

    /// <summary>
    /// The count before InducerMultiplier is applied. The guide draws this many patches, and Hide
    /// gets it beside the count in Camouflage.
    /// </summary>
    private int shapeCount;
    private int distractorCount;

    /// <summary>How well the shape of this trial hides.</summary>
    internal Camouflage Camouflage { get; private set; }

    /// <summary>
    /// Bronze is left out, so a late hit doesn't move the notes up.
    /// </summary>
    private int QuickHits => scores[(int)Medal.Silver] + scores[(int)Medal.Gold];

    protected override IEnumerator<Wait?> Play()
    {
        var texts = BatteryManager.GetConfiguration<ConfigurationOptions>();
        var log = new ContourLog(StageInfo.Serialize(), ScriptContext);
        QuitButton.SetText(texts.QuitButton);
        contour = new(StageInfo.Contour);
        shapeCount = contour.TranslateRequestedCount(UsualCount);
        yield return Wait.For(Guide(
            contour, contour.Divide(shapeCount), texts.ExplanationTitle, texts.ExplanationBottom, StageInfo.AutoAdvanceGuide));

        // Where a shape usually has 16 patches, a multiplier of 1.6 gives 25.6 and so 26.
        count = (int)Math.Round(StageInfo.InducerMultiplier * shapeCount);
        distractorCount = StageInfo.EnableDistractor ? contour.Distractor.TranslateRequestedCount(UsualCount) : 0;
        // Must follow the line that sets count, because the staircase starts there when the number
        // of patches is adapted.
        staircase = CreateStaircase();
        startTime = Epoch.Time;
        var end = Time.Now + StageInfo.Duration;
        // The clock is read only between trials, so a trial that begins just before the end still
        // runs its full course.
        for (var trial = 0; Time.Now <= end && trial < StageInfo.MaxTrials && !staircase.IsDone; trial++)
        {
            yield return InOneGo(Present);
            Judge(trial, log);
            yield return Wait.Seconds(FeedbackTime);
        }

        StaticIdManager.Reset();
        Finish();
        FeedbackPlayer.PlayStream(FeedbackSounds.LevelCompleteFanfare());
        yield return Wait.Until(() => !FeedbackPlayer.IsPlaying);
    }

    protected override void WriteResults()
    {
        // Play sets startTime right after the staircase, without a wait between them, so a
        // staircase means that the start is known too.
        if (staircase is not null) LogManager.GetBatteryLog().Write("GaborContour", startTime, Summary, this);
    }

    /// <summary>
    /// Chooses range and step by what is adapted. Jitter starts at 0, where it is easiest, and
    /// grows. The number of patches starts at count and gets harder downwards: 26 may vary from 1
    /// to 39. Orientation jitter runs from 0 to 1 in units of π, so its base step of 1/90 is 2
    /// degrees. None shares that last case: its staircase still gets results and can end the task,
    /// but Present ignores its value.
    /// </summary>
    private LayeredLinearStaircase CreateStaircase()
    {
        (bool, float, float, float, float, int) settings = StageInfo.Parameter switch
        {
            ContourAdaptiveParameter.SpatialJitter => (true, 0, 0, 100, 1, 2),
            // A shape without patches can't be found.
            ContourAdaptiveParameter.Count => (false, Math.Max(1, count), 1, Math.Max(1, MathF.Round(1.5f * count)), 1, 1),
            _ => (true, 0, 0, 1, 1 / 90f, 4),
        };
        // Four floats stand side by side here, so two swapped values would still compile.
        var (largerIsHarder, start, min, max, stepSize, initialSteps) = settings;
        return new()
        {
            LargerIsHarder = largerIsHarder,
            Value = start,
            Min = min,
            Max = max,
            BaseStepSize = stepSize,
            InitialStepCount = initialSteps,
            FinalReversals = StageInfo.ReversalCount,
            MaxTrialCount = StageInfo.MaxTrials,
        };
    }

    private IEnumerator<Wait?> Present()
    {
        // The shape has to change before Hide reads it. This happens in the first trial too, so
        // the first hidden shape may already differ from the one in the guide.
        if (StageInfo.Regeneration == ContourRegeneration.Orientation) contour.Reorient();
        if (StageInfo.Regeneration == ContourRegeneration.Contour) contour.Regenerate();
        Camouflage = StageInfo.Parameter switch
        {
            ContourAdaptiveParameter.OrientationJitter => new(count, OrientationJitter: staircase.Value),
            ContourAdaptiveParameter.SpatialJitter => new(count, SpatialJitter: staircase.Value),
            ContourAdaptiveParameter.Count => new((int)staircase.Value),
            _ => new(count),
        };
        layout = ContourLayout.Hide(
            contour, CreateGrid(), Camouflage, shapeCount, distractorCount, MostPatches, StageInfo.DistractorType);
        // The usual times of 0.5, 2.5, 3 and 4 s add up to a limit of 10 s.
        return Present(layout, FadeTime, StageInfo.FadeInTime + StageInfo.GoldTime + StageInfo.SilverTime + StageInfo.MissTime);
    }

    private void Judge(int trial, ContourLog log)
    {
        // The shape is tested first, so a tap where both bounds overlap counts as a hit.
        var interaction = Tap is not { } tap ? ContourInteraction.TimedOut
            : layout.TargetBounds.Contains(tap.Place) ? ContourInteraction.Target
            : layout.Distractor.Count > 0 && layout.DistractorBounds.Contains(tap.Place) ? ContourInteraction.Distractor
            : ContourInteraction.Field;
        // The interaction is Target only if there was a tap, so Tap has a value where it is read.
        var medal = interaction == ContourInteraction.Target ? GetMedal(Tap!.Value.Time - TrialBegan) : Medal.Miss;
        // Chosen before the score goes up, so QuickHits covers earlier trials only: after three
        // quick hits the next one plays tone 2.
        var sound = medal == Medal.Miss
            ? FeedbackSounds.FeedbackChord(major: false, QuickHits - 1, NoteProgression.Scale, 0, 3)
            : GetHitSound(QuickHits - 1);
        scores[(int)medal]++;
        log.LogTrial(new()
        {
            Number = trial,
            Shape = contour.Class,
            Layout = layout,
            Camouflage = Camouflage,
            Orientation = contour.Orientation,
            Perimeter = ContourLog.GetPerimeter(contour, Camouflage.Count),
            Interaction = interaction,
            Tap = Tap,
            Medal = medal,
            PresentationTime = PresentationTime,
            EndTime = EndTime,
            Contrast = Field.Contrast,
            Distractor = layout.Distractor.Count > 0
                ? ContourLog.DescribeDistractor(contour.Distractor, layout.DistractorBounds, distractorCount)
                : [],
        });

        // Whoever needed long neither fails nor has shown that it could be harder.
        if (medal != Medal.Bronze) staircase.SubmitResult(medal != Medal.Miss);
        Field.ShowFeedback(Tap, medal);
        FeedbackPlayer.PlayStream(sound);
    }

    /// <summary>
    /// Both limits are inclusive. With the usual times gold lasts until 3 s and silver until 6 s.
    /// Judge asks only about taps on the shape, so a miss never gets here.
    /// </summary>
    private Medal GetMedal(double seconds)
    {
        var gold = StageInfo.FadeInTime + StageInfo.GoldTime;
        return seconds <= gold ? Medal.Gold : seconds <= gold + StageInfo.SilverTime ? Medal.Silver : Medal.Bronze;
    }

    /// <summary>Notes that climb with the hits; at the top a fanfare, and then down and up again.</summary>
    private static IQuarlStream GetHitSound(int tone) => tone switch
    {
        <= HighestTone => FeedbackSounds.HarmonicComplex(tone, NoteProgression.Scale, 0, 3, 0.2),
        HighestTone + 1 => FeedbackSounds.MaxScoreFanfare(),
        _ => FeedbackSounds.HarmonicComplex(GeneralMath.PingPong(tone - 2, HighestTone), NoteProgression.Scale, 0, 3, 0.2),
    };
}
