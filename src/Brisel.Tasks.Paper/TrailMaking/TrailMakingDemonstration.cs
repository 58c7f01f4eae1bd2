/*
 * Shows participants how to draw a trail by moving a pen that nobody holds. `Play` lays out the
 * page and starts the nested routine `Demonstrate`, which makes a `Trail` and passes lists of
 * circle indices to `Draw`; the pen's `Passed` event then tells the trail where the pen has been.
 * Meanwhile the loop in `Play` steps the trail and refreshes the help text until the participant
 * is done. The field `trail` is shared by these routines and replaced on every pass, so code that
 * outlives a pass must read the field and not keep the object.
 */
using System.Numerics;
using Brisel.Shell;
using Quarl.Audio;
using Quarl.Host;
using Quarl.Utility;

namespace Brisel.Tasks.Paper;

/// <summary>Shows how a trail is begun: a pen draws by itself from circle to circle.</summary>
public sealed class TrailMakingDemonstrationPanel : PaperPanel<TrailMakingDemonstrationStageInfo>
{
    /// <summary>Which circle the pen touches by mistake.</summary>
    private const int WrongCircle = 3;

    /// <summary>
    /// The lambdas run when the record is written, after the loop in `Play`, so `endTime` is that
    /// of the last finished pass and `trail` is the last one made.
    /// </summary>
    private static readonly LogRecord<TrailMakingDemonstrationPanel> Record =
        new("BatteryLog", "`TrailMakingDemonstration`: it was shown how a trail is drawn.")
        {
            { "DemoEndTime", "ms since 1970", "When the pen had drawn everything, the last time.", panel => panel.endTime },
            { "Parameters", "The stage's settings.", panel => panel.StageInfo.Serialize() },
            { "CircleInfo", "The size of the sheet and where its circles lie.", panel => panel.trail.Describe() },
        };

    private Trail trail = null!;
    private Pen pen = null!;
    private double endTime;

    /// <summary>
    /// In seconds, to match `Time.Now` and `Wait.Seconds`. Dividing by 1000.0 keeps the fraction:
    /// 250 ms gives 0.25, where whole numbers would give 0.
    /// </summary>
    private double TimeBetweenNodes => StageInfo.TimeBetweenNodes / 1000.0;

    protected override IEnumerator<Wait?> Play()
    {
        // An unknown grid ends the stage here, before anything is laid out or logged.
        if (CircleGrid.Find(StageInfo.GridType) is not { } layout) yield break;
        var startTime = Epoch.Time;
        var texts = BatteryManager.GetConfiguration<TrailMakingPanel.ConfigurationOptions>();
        LayOut(texts.ContinueButtonText, texts.TapArrowText);
        Title.SetText(layout.Label);
        Instructions.SetText(StageInfo.Instructions);
        var player = StageInfo.PlaySound ? Node.Add<QuarlClipPlayer>() : null;
        pen = Pen.AddTo(Sheet);
        pen.Canvas.Prepare();
        // Attached once, though the trail changes: the lambda looks up the field at each call and
        // so reaches the trail of the current pass.
        pen.Passed += place => trail.Pass(place);
        var help = Tools.Text("", Theme.ReadingSize);

        // The loop below uses `trail` at once, so `Run` has to bring `Demonstrate` as far as its
        // first yield before it returns.
        var demonstration = Run(Demonstrate());
        while (!IsDone)
        {
            trail.Step();
            help.SetText(trail.Help);
            // If it has failed, so does the task.
            yield return demonstration.Ended ? demonstration : null;
        }
        // With `Loop` on, the routine would not end by itself and the pen would go on drawing.
        demonstration.Stop();
        LogManager.GetBatteryLog().Write("TrailMakingDemonstration", startTime, Record, this);

        IEnumerator<Wait?> Demonstrate()
        {
            do
            {
                trail = new(pen.Canvas, pen, StageInfo, layout, texts, player);
                // The wrong circle has index 3, so a trail needs at least four circles for the
                // mistake to be shown.
                if (StageInfo.DemonstrateError && trail.Count > WrongCircle)
                {
                    yield return Draw([0, WrongCircle]);
                    yield return Wait.Seconds(2 * TimeBetweenNodes);
                }
                // The smaller number wins, so a count above the trail's length joins all its
                // circles. A count of 3 gives 0, 1, 2; a count of 1 gives a single circle, for
                // which `Draw` draws nothing.
                yield return Draw([.. Enumerable.Range(0, Math.Min(trail.Count, StageInfo.DemoNodeCount))]);
                endTime = Epoch.Time;
                OfferToContinue();
                yield return Wait.Seconds(2 * TimeBetweenNodes);
            }
            while (StageInfo.Loop);
        }
    }

    /// <summary>Draws a line through some circles, in time however slow the frames are.</summary>
    private Wait Draw(int[] circles)
    {
        return Wait.For(Steps());

        IEnumerator<Wait?> Steps()
        {
            if (circles.Length < 2) yield break;
            var start = Time.Now;
            pen.PutDown(trail.CentreOf(circles[0]));
            trail.EndHelp();
            for (var i = 1; i < circles.Length; i++)
            {
                var (from, to) = (trail.CentreOf(circles[i - 1]), trail.CentreOf(circles[i]));
                // Circle i is due at a time counted from the start, so late frames don't add up.
                // At 0.5 s per circle, circle 2 is due after 1 s; after 0.75 s the factor is 0.75
                // / 0.5 - 1 = 0.5, halfway from circle 1. At 0 s the loop is skipped, and with it
                // the division.
                while (Time.Now < start + i * TimeBetweenNodes)
                {
                    pen.Move(Vector2.Lerp(from, to, (float)((Time.Now - start) / TimeBetweenNodes - (i - 1))));
                    yield return null;
                }
                // Ends each stretch exactly on the circle's centre, even if a slow frame has
                // skipped the loop above altogether.
                pen.Move(to);
            }
            pen.Lift();
            // `Lifted` isn't connected to the trail in this panel, so the trail is told directly.
            trail.Lift(default);
        }
    }
}
