namespace Quarl.Host;

/// <summary>The running host's clock, for any code.</summary>
public static class Time
{
    /// <inheritdoc cref="FrameClock.Now"/>
    public static double Now => Clock.Now;

    /// <inheritdoc cref="FrameClock.Delta"/>
    public static double Delta => Clock.Delta;

    /// <inheritdoc cref="FrameClock.UnscaledDelta"/>
    public static double UnscaledDelta => Clock.UnscaledDelta;

    /// <inheritdoc cref="FrameClock.FixedStep"/>
    public static double FixedStep => FrameClock.FixedStep;

    /// <inheritdoc cref="FrameClock.FixedNow"/>
    public static double FixedNow => Clock.FixedNow;

    /// <inheritdoc cref="FrameClock.Frame"/>
    public static long Frame => Clock.Frame;

    /// <inheritdoc cref="FrameClock.Scale"/>
    public static double Scale
    {
        get => Clock.Scale;
        set => Clock.Scale = value;
    }

    /// <inheritdoc cref="FrameClock.Real"/>
    public static double Real => Clock.Real;

    /// <inheritdoc cref="FrameClock.Played"/>
    public static double Played => Clock.Played;

    /// <inheritdoc cref="FrameClock.UtcNow"/>
    public static DateTimeOffset UtcNow => Clock.UtcNow;

    /// <summary>The wall clock in milliseconds since 1970.</summary>
    public static long EpochMilliseconds => UtcNow.ToUnixTimeMilliseconds();

    /// <inheritdoc cref="FrameClock.Provider"/>
    public static TimeProvider Provider => Clock.Provider;

    public static FrameClock Clock => Ambience.Current.Clock;
}
