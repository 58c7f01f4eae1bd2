/*
 * Runs the tutorial: after a guide, the same shape is shown at a fixed, easy setting until it has
 * been found often enough or missed too often in a row. Present builds the layout and waits for a
 * tap, and Judge compares the tap with that layout, logs the trial and gives feedback. There is no
 * staircase, so nothing gets harder. Play ends with a closing screen only if the last trial was a
 * hit.
 */
using Brisel.Shell;
using Brisel.Stimuli;
using Quarl.Host;
using Quarl.Utility;

namespace Brisel.Tasks.Vision;

/// <summary>Teaches the contour task with shapes that are easy to see, until seven of them have been found.</summary>
public sealed partial class GaborContourTutorialPanel : ContourPanel<GaborContourTutorialStageInfo>
{
    private const int PatchCount = 26;
    /// <summary>
    /// Includes the patches of the shape, so 300 - 26 = 274 attempts are left for the field around
    /// it.
    /// </summary>
    private const int MostPatches = 300;
    private const int TotalCorrectTrials = 7;

    /// <summary>Whoever misses so often in a row doesn't see the shape. On a locked device they would have no way out.</summary>
    private const int MostMisses = 20;

    // In seconds.
    private const double ResponseTime = 20;
    private const double EndScreenTime = 2;

    private ContourLog log = null!;
    private Contour contour = null!;
    private ContourLayout layout = null!;
    /// <summary>
    /// Counts all hits, not only those in a row. It ends the loop and also picks the note for the
    /// next sound.
    /// </summary>
    private int correctCount;

    protected override IEnumerator<Wait?> Play()
    {
        var texts = BatteryManager.GetConfiguration<ConfigurationOptions>();
        log = new(StageInfo.Serialize(), ScriptContext);
        QuitButton.SetText(texts.QuitButton);
        contour = new(StageInfo.Contour);
        yield return Wait.For(Guide(
            contour, contour.Spread(PatchCount), texts.ExplanationTitle, texts.ExplanationBottom, StageInfo.AutoAdvanceGuide));

        // Misses in a row: a hit sets them back to 0, while correctCount keeps what has been
        // earned.
        var misses = 0;
        for (var trial = 0; correctCount < TotalCorrectTrials && misses < MostMisses; trial++)
        {
            yield return InOneGo(Present);
            misses = Judge(trial) ? 0 : misses + 1;
            yield return Wait.Seconds(FeedbackTime);
        }

        Field.Clear();
        StaticIdManager.Reset();
        // The seventh hit leaves misses at 0, so anything above 0 means that the loop gave up.
        // Then Finish isn't called, and there is no praise or fanfare.
        if (misses > 0) yield break;
        Finish();
        Room.Add("End").Fill().Add(new Label { Text = texts.EndScreenText, Size = 160, Bold = true, Alignment = Align.Center });
        FeedbackPlayer.PlayStream(FeedbackSounds.LevelCompleteFanfare());
        yield return Wait.Seconds(EndScreenTime);
    }

    /// <summary>
    /// Contour is neither turned nor redrawn between trials; only the layout is new.
    /// </summary>
    private IEnumerator<Wait?> Present()
    {
        layout = ContourLayout.Show(contour, CreateGrid(), PatchCount, fieldAttempts: MostPatches - PatchCount);
        return Present(layout, StageInfo.FadeInTime, ResponseTime);
    }

    /// <returns>Whether the shape was found.</returns>
    private bool Judge(int trial)
    {
        // No tap within the time counts as a miss, just like a tap beside the shape. The log and
        // the sound still tell the two apart.
        var isHit = Tap is { } tap && layout.TargetBounds.Contains(tap.Place);
        var medal = isHit ? Medal.Gold : Medal.Miss;
        log.LogTrial(new()
        {
            Number = trial,
            Shape = contour.Class,
            Layout = layout,
            Camouflage = new(PatchCount),
            Perimeter = GaborGrid.PatchCells * PatchCount,
            Interaction = Tap is null ? ContourInteraction.TimedOut : isHit ? ContourInteraction.Target : ContourInteraction.Field,
            Tap = Tap,
            Medal = medal,
            PresentationTime = PresentationTime,
            EndTime = EndTime,
            Contrast = Field.Contrast,
            FieldName = "Distractor",
        });
        Field.ShowFeedback(Tap, medal);
        // Comes before correctCount goes up, so the first hit plays note 0 and the seventh note 6.
        FeedbackPlayer.PlayStream(
            isHit ? FeedbackSounds.HarmonicComplex(correctCount, NoteProgression.Arpeggio, 1, 2, 0.2)
            : Tap is null ? FeedbackSounds.FeedbackChord(major: false, correctCount, NoteProgression.Scale, 0, 3)
            : FeedbackSounds.FeedbackChord(major: false, correctCount, NoteProgression.Arpeggio, 0, 2));
        if (isHit) correctCount++;
        return isHit;
    }
}
