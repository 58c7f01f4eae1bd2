/*
 * Runs the trail making task with a pen in the participant's hand. `Play` connects the pen's
 * callbacks to a `DrawnTrail`, which is given the summary and the log to work with. Then, frame by
 * frame, it steps the trail, asks whether it must stop, and refreshes help, verdict and the offer
 * to continue. `Restart` puts a new trail in the place of the old one but keeps summary and log,
 * so one log covers all attempts. At the end the stage gets the totals, and `WriteResults` closes
 * the log.
 */
using Brisel.Shell;
using Quarl.Audio;
using Quarl.Host;
using Quarl.Parameters;
using SkiaSharp;

namespace Brisel.Tasks.Paper;

/// <summary>
/// Numbered circles lie all over a sheet, and the participant joins them in their order; in part B, numbers and letters in turns. How
/// long that takes tells how well somebody can search and plan, and keep two orders in mind.
/// </summary>
public sealed partial class TrailMakingPanel : PaperPanel<TrailMakingTaskStageInfo>
{
    private ConfigurationOptions texts = null!;
    private Pen pen = null!;
    private DrawnTrail trail = null!;
    private TrailMakingTaskSummaryData summary = null!;
    private TrailMakingLog log = null!;
    /// <summary>
    /// Numbers the pictures, so that one from a soft stop and the one at the end get different
    /// paths.
    /// </summary>
    private int screenshots;

    /// <summary>
    /// The time limit comes before completion, unlike in `Reason`. Somebody stopped at 180 s who
    /// still finishes at 200 s goes on seeing the text for time's up, while the log says
    /// `LastCircle`.
    /// </summary>
    private string Verdict => trail switch
    {
        { Stopped: TrailMakingStopType.TimesUp } => texts.TimesUpText,
        { IsComplete: true } => texts.CompleteText,
        { Stopped: TrailMakingStopType.TooManyErrors } => texts.TooManyErrorsText,
        _ => "",
    };

    /// <summary>
    /// Completion comes first, so a trail finished after a stop counts as drawn to its end. What is
    /// neither complete nor stopped was left by the participant.
    /// </summary>
    private TrailEnd Reason => trail switch
    {
        { IsComplete: true } => TrailEnd.LastCircle,
        { Stopped: TrailMakingStopType.TimesUp } => TrailEnd.TimeUp,
        { Stopped: TrailMakingStopType.TooManyErrors } => TrailEnd.TooManyErrors,
        _ => TrailEnd.Participant,
    };

    protected override IEnumerator<Wait?> Play()
    {
        if (CircleGrid.Find(StageInfo.GridType) is not { } layout) yield break;
        texts = BatteryManager.GetConfiguration<ConfigurationOptions>();
        LayOut(texts.ContinueButtonText, texts.TapArrowText);
        Title.SetText(layout.Label);
        ShowInstructions(StageInfo.Instructions, texts.GetHelpLine(layout.HasLetters ? nameof(texts.Alphabet) : nameof(texts.BeginText)));

        pen = Pen.AddTo(Sheet);
        pen.Canvas.Prepare();
        var player = StageInfo.PlaySound ? Node.Add<QuarlClipPlayer>() : null;
        if (StageInfo.PracticeMode) Tools.Button(texts.RestartButtonText, Restart).TakesDoubleClickAsOne = true;
        var help = Tools.Text("", Theme.ReadingSize);
        var verdict = Tools.Text("", Theme.TitleSize, bold: true);

        // Made once, outside `Begin`: a restart resets this object and doesn't replace it, so
        // `Play`, the trail and the log keep sharing it.
        summary = new(pen.Canvas.DotsPerInch);
        log = new(StageInfo, ScriptContext);
        Begin();
        // Needs the trail that `Begin` has just made, and comes before the pen is connected, so
        // that `Start` is the first event.
        log.Begin(trail.Describe());
        pen.Begins = place => trail.Begin(place);
        pen.Passed += place => trail.Draw(place);
        pen.Lifted += place => trail.Lift(place);
        pen.Sampled += (act, place, pressure) => trail.Sample(act, place, pressure);

        while (!IsDone)
        {
            // `log.Write` is handed over so that the pause gets into the event log; without it the
            // replay would sit through the waiting time.
            if (Paused) yield return Interruption(pen, log.Write);
            trail.Step();
            // `StopIfDue` must be called on every frame for its own effect; the second test only
            // picks out soft stops. The summary is copied then, before further drawing changes it.
            if (trail.StopIfDue() && trail.IsSoftStop)
            {
                log.SaveIntermediateSummary(summary);
                // Not awaited, so the participant can draw on while the picture is packed.
                _ = SaveScreenshot();
            }
            help.SetText(trail.Help);
            verdict.SetText(Verdict);
            OfferToContinue(trail.MayContinue);
            yield return null;
        }

        // No stroke may change the summary once the totals are handed over.
        pen.Allowed = false;
        StageInfo.NotifyStats(summary.TotalDrawTime, summary.ErrorCount, trail.IsComplete);
        Finish();
        yield return SaveScreenshot();

        void Begin()
        {
            trail = new(pen.Canvas, pen, StageInfo, layout, texts, player, summary, log);
            pen.Allowed = true;
        }

        // The pen is forbidden until `Begin` allows it again. `Restart` is logged before the new
        // trail can write anything, because the replay switches trails at that record.
        void Restart()
        {
            pen.Allowed = false;
            log.Write("Restart");
            summary.Reset();
            Begin();
        }
    }

    /// <summary>
    /// There is no log if `Play` ended at an unknown grid.
    /// </summary>
    protected override void WriteResults() => log?.End(summary, Reason);

    /// <summary>Keeps a picture of the whole screen. Another thread packs it, so that nobody's pen stops.</summary>
    private async Task SaveScreenshot()
    {
        // Picture and number are both taken before the first await, so the picture shows this very
        // moment and overlapping calls don't share a path.
        using var picture = Engine.TakePicture();
        var path = LogManager.GetBinaryFileWritePath(screenshots++, "Screenshot", ".png");
        LogManager.LogBinaryFile(await Work.Run(() =>
        {
            // The bytes are copied out, since the encoded data is disposed when this lambda
            // returns.
            using var file = picture.Encode(SKEncodedImageFormat.Png, 100);
            return file.ToArray();
        }), path);
    }
}
