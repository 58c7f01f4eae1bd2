using System.Text.Json.Nodes;

namespace Quarl.Utility;

/// <summary>
/// A time stamp of a log. The device's clock may be set at any time, so what lies between two of them is told by the clock that
/// measures reaction times.
/// </summary>
/// <param name="Epoch">Milliseconds since 1970, with their fraction.</param>
/// <param name="Real">Seconds, as in <see cref="Host.Time.Real"/>.</param>
public readonly record struct Moment(double Epoch, double Real)
{
    public static implicit operator double(Moment moment) => moment.Epoch;

    public static implicit operator JsonNode(Moment moment) => moment.Epoch;

    /// <returns>Milliseconds, to the microsecond.</returns>
    public static double operator -(Moment end, Moment start) => Math.Round((end.Real - start.Real) * 1000, 3);

    public static Moment operator -(Moment moment, double milliseconds) => moment + -milliseconds;

    public static Moment operator +(Moment moment, double milliseconds) => new(moment.Epoch + milliseconds, moment.Real + milliseconds / 1000);

    public override string ToString() => $"{Epoch}";
}
