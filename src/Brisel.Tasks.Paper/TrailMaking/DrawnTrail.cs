using System.Numerics;
using Quarl.Audio;
using Quarl.Host;

namespace Brisel.Tasks.Paper;

/// <summary>A trail that a participant draws: which strokes it takes, when it helps, and when it is over. It measures and logs all of that.</summary>
internal class DrawnTrail : Trail
{
    /// <summary>In centimetres: how far from the line the pen may come down to go on with it.</summary>
    private const double MaximumContinuePathDistance = 0.67;

    /// <summary>Who takes longer than this many times their usual time seems to be lost.</summary>
    private const double LostAfter = 1.5;

    private readonly TrailMakingTaskStageInfo stage;
    private readonly TrailMakingErrorBehaviorStop? limits;
    private readonly TrailMakingTaskSummaryData summary;
    private readonly TrailMakingLog? log;
    private int errorsSinceLastCorrect;
    private int helps;
    private double? lastCorrectTime;

    /// <summary>Whether the participant has been helped, and hasn't gone back yet.</summary>
    private bool mustGoBack;

    /// <param name="log">Null for a replay.</param>
    public DrawnTrail(
        DrawingCanvas canvas, Pen pen, TrailMakingTaskStageInfo stage, CircleGrid layout, TrailMakingPanel.ConfigurationOptions texts,
        QuarlClipPlayer? player, TrailMakingTaskSummaryData summary, TrailMakingLog? log)
        : base(canvas, pen, stage, layout, texts, player)
    {
        (this.stage, this.summary, this.log) = (stage, summary, log);
        limits = stage.TrailMakingErrorBehavior as TrailMakingErrorBehaviorStop;
        if (limits is not null) limits.ErrorVariable = false;
        AddGuideLines();
    }

    /// <summary>Why the task has stopped, if it has.</summary>
    public TrailMakingStopType Stopped { get; private set; }

    /// <summary>Whether the participant may go on with the battery.</summary>
    public bool MayContinue =>
        IsComplete || Stopped != TrailMakingStopType.None
        || stage.SoftContinueTime > 0 && lastCorrectTime is { } last && PenStats.Now - last >= stage.SoftContinueTime * 1000.0;

    /// <summary>Whether the participant goes on all the same after a stop.</summary>
    public bool IsSoftStop => limits is { SoftStop: true };

    private bool CanDraw => Stopped != TrailMakingStopType.TooManyErrors || IsSoftStop;

    /// <returns>Whether the task stops in this frame.</returns>
    public bool StopIfDue()
    {
        if (Stopped != TrailMakingStopType.None || IsComplete) return false;
        Stopped = stage.TrailMakingErrorBehavior.ShouldStop(summary.TimeSinceFirstCorrectCircle / 1000, helps);
        if (Stopped == TrailMakingStopType.None) return false;
        summary.FinalCorrectCircle();
        log?.Write(Stopped == TrailMakingStopType.TimesUp ? "TimeUp" : "TooManyErrors");
        if (!CanDraw) Pen.Allowed = false;
        return true;
    }

    /// <summary>Where a stroke begins that wants to begin here: see <see cref="Pen.Begins"/>.</summary>
    public Pixel? Begin(Pixel place)
    {
        if (!CanDraw) return null;
        summary.Pen.Touch(place);
        if (LastCorrect < 0) return IsInside(0, place) ? place : null;
        if (IsInside(LastCorrect, place))
        {
            EndHelp();
            return place;
        }
        if (mustGoBack || Path.Count == 0) return null;
        var nearest = Path.MinBy(place.DistanceTo);
        return nearest.DistanceTo(place) <= Canvas.ToPixels(MaximumContinuePathDistance) ? nearest : null;
    }

    public void Draw(Pixel place)
    {
        summary.Pen.Pass(place);
        if (Path.Count > 0) summary.Draw(Path[^1].DistanceTo(place));
        Pass(place);
    }

    public override void Lift(Pixel place)
    {
        summary.Pen.Lift(place);
        if (IsComplete) Pen.Allowed = false;
        base.Lift(place);
    }

    public void Sample(PenAct act, Pixel place, float pressure)
    {
        summary.Sample(act, place, pressure, FindCircle(place) >= 0);
        log?.Sample(act, place, pressure);
    }

    public override void EndHelp()
    {
        (mustGoBack, errorsSinceLastCorrect) = (false, 0);
        base.EndHelp();
    }

    protected override bool IsForgiven(Pixel place) => limits is { SafeArea: true } && IsOnTheWay(place);

    protected override void OnEntered(int circle, Pixel place)
    {
        var isNext = circle == LastCorrect + 1;
        log?.Enter(LabelOf(circle), place, isNext);
        if (!isNext) return;
        summary.Enter(place, IsLetter(circle));
        summary.CorrectCount++;
    }

    protected override void OnLeft(int circle, Pixel place) => log?.Exit(LabelOf(circle), place);

    protected override void OnOutside(Pixel place)
    {
        summary.Exit(place);
        if (IsComplete) Pen.Allowed = false;
    }

    protected override void OnReached(int circle)
    {
        (errorsSinceLastCorrect, lastCorrectTime) = (0, PenStats.Now);
        if (circle == 0) summary.FirstCorrectCircle();
        else AddGuideLines();
        if (IsComplete) summary.FinalCorrectCircle();
    }

    protected override void OnError()
    {
        summary.ErrorCount++;
        if (LastCorrect < 0) return;
        errorsSinceLastCorrect++;
        if (!NeedsHelp()) return;

        ShowError();
        summary.HelpCount++;
        log?.Write("ErrorHelp");
        (mustGoBack, errorsSinceLastCorrect) = (true, 0);
        helps++;
        // After the last help the next frame ends the task, so there is nowhere to go back to. Once the time is up, nothing ends it any more.
        var isLast = Stopped == TrailMakingStopType.None && stage.TrailMakingErrorBehavior.ShouldStop(0, helps) == TrailMakingStopType.TooManyErrors;
        if (!isLast || IsSoftStop) PointToLastCorrect();
    }

    protected virtual bool NeedsHelp()
    {
        if (stage.HelpOnErrorThreshold < 1 || errorsSinceLastCorrect < stage.HelpOnErrorThreshold) return false;
        var isLost = summary.TimeSinceLatestCorrectCircle / 1000 >= LostAfter * summary.AverageTimeBetweenCorrectCircles;
        return limits is not { SafeTimer: true } || isLost;
    }

    /// <summary>Joins the first circles by dotted lines: each pair when the pen comes to it, or all from the start.</summary>
    private void AddGuideLines()
    {
        var next = Math.Max(LastCorrect, 0);
        if (next >= stage.DemonstrateCount || next > 0 && stage.DemonstrateAllAtStart) return;
        AddGuideLine(next);
        if (!stage.DemonstrateAllAtStart) return;
        for (var i = 1; i + 1 < Math.Min(stage.DemonstrateCount, Count); i++) AddGuideLine(i);
    }

    private void AddGuideLine(int from)
    {
        if (from + 1 >= Count) return;
        var (start, end) = (CentreOf(from), CentreOf(from + 1));
        var length = Vector2.Distance(start, end);
        var dash = Math.Max(1, Canvas.Width / 50f - 2 * Pen.Radius);
        var period = dash + 2 * Pen.Radius + Canvas.Width / 150f;
        for (var at = 0f; at < length; at += period)
        {
            var line = Canvas.Draw(Vector2.Lerp(start, end, at / length), Color.Gray(0.5f), Pen.Radius);
            line.Add(Vector2.Lerp(start, end, Math.Min(1, (at + dash) / length)));
            Canvas.Settle([line]);
        }
    }
}
