using Brisel.Shell;
using Quarl.Host;
using Quarl.Mathematics;

namespace Brisel.Tasks.Paper;

/// <summary>
/// How somebody draws a trail: what went wrong, and how straight and fast the pen went from circle to circle. It goes on through all
/// attempts at one stage.
/// </summary>
internal sealed class TrailMakingTaskSummaryData
{
    /// <summary>In place of a time or a way that can't have been so short.</summary>
    private const double ShortestTime = 0.01;

    private readonly Legs all = new();
    private readonly Legs beforeLetters = new();
    private readonly Legs beforeNumbers = new();
    private readonly StatsAccumulator rateInside = new();
    private readonly StatsAccumulator timeInside = new();
    private readonly WeightedStatsAccumulator speedBetween = new();
    private readonly WeightedStatsAccumulator speedInside = new();
    private (Pixel Place, double Time)? entered;
    private (Pixel Place, double Time)? exited;
    private double way;
    private PenMoment? first;
    private PenMoment? final;

    public TrailMakingTaskSummaryData(double dotsPerInch) => Pen = new(dotsPerInch);

    /// <remarks>The names of its fields are those by which evaluations know them.</remarks>
    public static LogRecord<TrailMakingTaskSummaryData> Fields { get; } =
        new("BatteryLog", "In a record of `TrailMakingTask`, `Summary` and `FinalSummary` hold:")
        {
            { "CorrectCount", "Circles that were reached in their turn.", data => data.CorrectCount },
            { "ResetCount", "How often the participant began anew.", data => data.ResetCount },
            { "ErrorCount", "Wrong circles that were touched.", data => data.ErrorCount },
            { "HelpCount", "How often the task helped.", data => data.HelpCount },
            { "PauseDuration", "ms", "pauses over 100 ms with the pen on the sheet", data => data.Pen.Pauses },
            { "LiftDuration", "ms", "the times from lifting the pen to each touch, until one goes on with the line", data => data.Pen.Lifts },
            { "EfficiencyBetweenCircles", "", "the straight way from one circle to the next, as a share of the actual one", data => data.all.Efficiency },
            { "IdealRateBetweenCircles", "cm/s", "the straight way, divided by the time", data => data.all.IdealRate },
            { "ActualRateBetweenCircles", "cm/s", "the actual way, divided by the time", data => data.all.ActualRate },
            { "TimeBetweenCircles", "s", "the times from leaving a circle to entering the next", data => data.all.Time },
            { "RateInsideCircles", "cm/s", "the straight way through a circle, divided by the time", data => data.rateInside },
            { "TimeInsideCircles", "s", "the times in a circle after it was reached", data => data.timeInside },
            { "EfficiencyBeforeLetters", "", "the same efficiency on the way to a letter", data => data.beforeLetters.Efficiency },
            { "IdealRateBeforeLetters", "cm/s", "the same ideal rate on the way to a letter", data => data.beforeLetters.IdealRate },
            { "ActualRateBeforeLetters", "cm/s", "the same actual rate on the way to a letter", data => data.beforeLetters.ActualRate },
            { "TimeBeforeLetters", "s", "the same times on the way to a letter", data => data.beforeLetters.Time },
            { "EfficiencyBeforeNumbers", "", "the same efficiency on the way to a number", data => data.beforeNumbers.Efficiency },
            { "IdealRateBeforeNumbers", "cm/s", "the same ideal rate on the way to a number", data => data.beforeNumbers.IdealRate },
            { "ActualRateBeforeNumbers", "cm/s", "the same actual rate on the way to a number", data => data.beforeNumbers.ActualRate },
            { "TimeBeforeNumbers", "s", "the same times on the way to a number", data => data.beforeNumbers.Time },
            { "DrawSpeed", "cm/s", "the pen's speed", data => data.Pen.Speed },
            { "DrawSpeedBetweenCircles", "cm/s", "the pen's speed outside of circles", data => data.speedBetween },
            { "DrawSpeedInsideCircles", "cm/s", "the pen's speed in circles", data => data.speedInside },
            { "TouchPressure", "", "the pressure from 0 to 1; a mouse has none", data => data.Pen.Pressure, pressure => pressure.Mean > 0 },
        };

    public PenStats Pen { get; }

    public int CorrectCount { get; set; }

    public int ErrorCount { get; set; }

    public int HelpCount { get; set; }

    public int ResetCount { get; private set; }

    /// <summary>When the first circle was reached, in milliseconds since 1970; 0 before.</summary>
    public double StartDrawTime => first?.Epoch ?? 0;

    /// <summary>When the last circle was reached, or the task stopped; 0 before.</summary>
    public double EndDrawTime => final?.Epoch ?? 0;

    /// <summary>From the one to the other, in milliseconds; 0 when one is missing.</summary>
    public double TotalDrawTime => first is { } from && final is { } to ? to - from : 0;

    public double TimeSinceFirstCorrectCircle => first is { } from ? PenStats.Now - from.Played : 0;

    public double TimeSinceLatestCorrectCircle => exited is { } from ? PenStats.Now - from.Time : 0;

    /// <summary>In seconds; 0 as long as nobody can tell.</summary>
    public double AverageTimeBetweenCorrectCircles => all.Time.Count >= 2 ? all.Time.Mean : 0;

    public void FirstCorrectCircle() => first = PenMoment.Now;

    public void FinalCorrectCircle() => final = PenMoment.Now;

    /// <summary>The participant begins anew. What they did so far still counts, but no time runs on.</summary>
    public void Reset()
    {
        ResetCount++;
        (first, final, entered, exited, way) = (null, null, null, null, 0);
        Pen.BeginAnew();
    }

    /// <summary>The pen has moved on from one pixel of its line to another.</summary>
    public void Draw(double pixels) => way += pixels;

    public void Enter(Pixel place, bool isLetter)
    {
        entered = (place, PenStats.Now);
        if (exited is not { } exit) return;
        var ideal = Pen.ToCentimeters(LengthOfLine(place, exit.Place));
        var actual = Pen.ToCentimeters(way > 0 ? way : 1);
        var time = Seconds(exit.Time, PenStats.Now);
        all.Append(ideal, actual, time);
        (isLetter ? beforeLetters : beforeNumbers).Append(ideal, actual, time);
    }

    /// <summary>The pen is outside of all circles. Only the first time after a right one counts.</summary>
    public void Exit(Pixel place)
    {
        if (entered is not { } entry) return;
        (entered, exited) = (null, (place, PenStats.Now));
        way = 0;
        var time = Seconds(entry.Time, PenStats.Now);
        timeInside.Append(time);
        rateInside.Append(Pen.ToCentimeters(entry.Place.DistanceTo(place)) / time);
    }

    public void Sample(PenAct act, Pixel place, float pressure, bool isInCircle)
    {
        var (speed, seconds) = Pen.Sample(act, place, pressure);
        (isInCircle ? speedInside : speedBetween).Append(speed, seconds);
    }

    private static double Seconds(double from, double to)
    {
        if (to > from) return (to - from) / 1000;
        Log.Error($"A trail took {to - from} ms from one circle to the next, which can't be. {ShortestTime} s are taken instead.");
        return ShortestTime;
    }

    /// <summary>The length of a straight line as the pen's own way is measured: from pixel to pixel.</summary>
    private static double LengthOfLine(Pixel from, Pixel to)
    {
        var (length, last) = (0.0, from);
        BezierCurves.PlotLine(from.X, from.Y, to.X, to.Y, (x, y) =>
        {
            length += last.DistanceTo(new(x, y));
            last = new(x, y);
        });
        return length;
    }

    /// <summary>The ways from circle to circle.</summary>
    private sealed class Legs
    {
        public StatsAccumulator Efficiency { get; } = new();

        public StatsAccumulator IdealRate { get; } = new();

        public StatsAccumulator ActualRate { get; } = new();

        public StatsAccumulator Time { get; } = new();

        public void Append(double ideal, double actual, double time)
        {
            Efficiency.Append(ideal / actual);
            Time.Append(time);
            IdealRate.Append(ideal / time);
            ActualRate.Append(actual / time);
        }
    }
}
