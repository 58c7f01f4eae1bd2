using Quarl.Host;
using Quarl.Mathematics;

namespace Brisel.Tasks.Paper;

/// <summary>How somebody draws: where they pause, how long they lift the pen, how fast it moves, and how hard it presses.</summary>
internal sealed class PenStats
{
    /// <summary>In pixels. A pen that stays within them, to each side, rests.</summary>
    private const int PauseDistance = 5;

    /// <summary>In milliseconds. Whoever rests for less didn't pause.</summary>
    private const double PauseMinDuration = 100;

    private readonly double centimeters;
    private Pixel restsAt;
    private double restsSince;
    private double? liftedAt;
    private (Pixel Place, double Time)? lastSample;

    /// <param name="dotsPerInch">Of the canvas.</param>
    public PenStats(double dotsPerInch) => centimeters = 2.54 / dotsPerInch;

    /// <summary>In milliseconds, like the lifts.</summary>
    public StatsAccumulator Pauses { get; } = new();

    public StatsAccumulator Lifts { get; } = new();

    /// <summary>In cm/s.</summary>
    public WeightedStatsAccumulator Speed { get; } = new();

    public WeightedStatsAccumulator Pressure { get; } = new();

    /// <summary>Milliseconds in which the task went on. While somebody is asked whether to stop, they stand still.</summary>
    public static double Now => Time.Played * 1000;

    public double ToCentimeters(double pixels) => pixels * centimeters;

    /// <summary>The pen has come down. As long as it draws nothing there, it is lifted all the same.</summary>
    public void Touch(Pixel place)
    {
        (restsAt, restsSince) = (place, Now);
        if (liftedAt is { } lifted) Lifts.Append(Now - lifted);
    }

    /// <summary>Forgets when the pen was lifted: what follows is no part of what came before.</summary>
    public void BeginAnew() => liftedAt = null;

    public void Pass(Pixel place)
    {
        liftedAt = null;
        if (Math.Abs(place.X - restsAt.X) <= PauseDistance && Math.Abs(place.Y - restsAt.Y) <= PauseDistance) return;
        if (Now - restsSince > PauseMinDuration) Pauses.Append(Now - restsSince);
        (restsAt, restsSince) = (place, Now);
    }

    public void Lift(Pixel place)
    {
        Pass(place);
        liftedAt = Now;
    }

    /// <summary>Takes one sample of a stroke.</summary>
    /// <returns>The speed since the last one in cm/s, and for how many seconds it held.</returns>
    public (double Speed, double Seconds) Sample(PenAct act, Pixel place, float pressure)
    {
        var (last, now) = (lastSample, Now);
        lastSample = act == PenAct.Up ? null : (place, now);
        if (act != PenAct.Drag || last is not { } before || now <= before.Time) return default;
        var seconds = (now - before.Time) / 1000;
        var speed = ToCentimeters(place.DistanceTo(before.Place)) / seconds;
        Speed.Append(speed, seconds);
        Pressure.Append(pressure, seconds);
        return (speed, seconds);
    }
}
