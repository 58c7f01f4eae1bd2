using Quarl.Host;
using Quarl.Utility;

namespace Brisel.Shell;

/// <summary>
/// What a participant does about something that has just been shown, and when. Make it after a <see cref="Wait.EndOfFrame"/>:
/// by then the stimulus is on the screen, and its time begins.
/// </summary>
public sealed class Reaction<T> where T : struct
{
    /// <summary>In milliseconds. The frame that is nearest to a deadline is the one that was meant.</summary>
    private const double HalfFrame = 8;

    // The wall clock may be set at any time, so it tells only when the stimulus was shown. What follows is measured.
    private readonly double onset = Time.Real;

    /// <summary>When the stimulus was shown, in milliseconds since 1970.</summary>
    public double PresentationTime { get; } = Epoch.Time;

    public double ResponseTime => PresentationTime + ReactionTime;

    /// <summary>Milliseconds from the stimulus to the response. Without one: how long it was waited for.</summary>
    public double ReactionTime { get; private set; }

    /// <summary>The first response, if there is one.</summary>
    public T? Response { get; private set; }

    /// <summary>To the microsecond: what lies below comes from the arithmetic.</summary>
    private double SinceOnset => Math.Round((Time.Real - onset) * 1000, 3);

    /// <summary>Call it from the press itself, whose time it takes.</summary>
    public void Respond(T response)
    {
        // The press may have come while the stimulus was still being drawn.
        if (Response is not null || SinceOnset < 0) return;
        ReactionTime = SinceOnset;
        Response = response;
    }

    /// <summary>Waits for the response, at most until the stimulus is this many seconds old.</summary>
    public Wait Within(double seconds) => Wait.Until(() =>
    {
        if (Response is not null) return true;
        ReactionTime = SinceOnset;
        return ReactionTime >= seconds * 1000 - HalfFrame;
    });
}
