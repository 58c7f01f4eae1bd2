namespace Brisel.Tasks.Paper;

/// <summary>A time stamp of the log, with what durations are measured by.</summary>
/// <param name="Epoch">Milliseconds since 1970.</param>
/// <param name="Played">Milliseconds that stand still while the task does.</param>
internal readonly record struct PenMoment(double Epoch, double Played)
{
    public static PenMoment Now => new(Quarl.Utility.Epoch.Time, PenStats.Now);

    /// <returns>Milliseconds, to the microsecond, without the time in which the task waited.</returns>
    public static double operator -(PenMoment end, PenMoment start) => Math.Round(end.Played - start.Played, 3);
}
