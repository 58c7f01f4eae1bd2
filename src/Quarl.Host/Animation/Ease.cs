namespace Quarl.Host;

/// <summary>How a tween spends its time between the start and the end.</summary>
public enum Ease
{
    Linear,
    SineIn, SineOut, SineInOut,
    QuadIn, QuadOut, QuadInOut,
    CubicIn, CubicOut, CubicInOut,
    QuartIn, QuartOut, QuartInOut,
    QuintIn, QuintOut, QuintInOut,
    ExpoIn, ExpoOut, ExpoInOut,
    CircIn, CircOut, CircInOut,
    BackIn, BackOut, BackInOut,
    ElasticIn, ElasticOut, ElasticInOut,
    BounceIn, BounceOut, BounceInOut,
}

public static class Eases
{
    /// <summary>The share of the way that is done at a share of the time. Some eases leave the range from 0 to 1 on the way.</summary>
    public static double At(this Ease ease, double time)
    {
        if (ease == Ease.Linear) return time;
        var (curve, form) = Math.DivRem((int)ease - 1, 3);
        return form switch
        {
            0 => In(curve, time),
            1 => 1 - In(curve, 1 - time),
            _ => time < 0.5 ? In(curve, 2 * time) / 2 : 1 - In(curve, 2 - 2 * time) / 2,
        };
    }

    // Every curve is told by its slow start; the other two forms mirror it.
    private static double In(int curve, double t) => curve switch
    {
        0 => 1 - Math.Cos(t * Math.PI / 2),
        1 => t * t,
        2 => t * t * t,
        3 => t * t * t * t,
        4 => t * t * t * t * t,
        5 => t <= 0 ? 0 : Math.Pow(2, 10 * (t - 1)),
        6 => 1 - Math.Sqrt(1 - t * t),
        7 => t * t * (2.70158 * t - 1.70158),
        8 => t is <= 0 or >= 1 ? t : -Math.Pow(2, 10 * (t - 1)) * Math.Sin((t - 1.075) * 2 * Math.PI / 0.3),
        _ => 1 - Bounce(1 - t),
    };

    private static double Bounce(double t)
    {
        const double steep = 7.5625, width = 2.75;
        return t switch
        {
            < 1 / width => steep * t * t,
            < 2 / width => steep * (t - 1.5 / width) * (t - 1.5 / width) + 0.75,
            < 2.5 / width => steep * (t - 2.25 / width) * (t - 2.25 / width) + 0.9375,
            _ => steep * (t - 2.625 / width) * (t - 2.625 / width) + 0.984375,
        };
    }
}
