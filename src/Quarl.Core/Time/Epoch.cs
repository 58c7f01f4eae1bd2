namespace Quarl.Utility;

/// <summary>The time stamp of all logs: milliseconds since 1970, with their fraction.</summary>
public static class Epoch
{
    public static readonly DateTimeOffset UnixEpoch = DateTimeOffset.UnixEpoch;

    /// <summary>Now; while an input is being handled, the time at which it was made.</summary>
    public static Moment Time => new((Host.Time.UtcNow - UnixEpoch).TotalMilliseconds, Host.Time.Real);
}
