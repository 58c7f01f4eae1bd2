using Quarl.Host;
using Quarl.Mathematics;
using Quarl.Utility;

namespace Brisel.Shell;

/// <summary>What a participant did about something that was shown, and when. <see cref="Answers{T}"/> makes it.</summary>
public sealed class Reaction<T> where T : struct
{
    private readonly Onset onset;
    private readonly int absences = Time.Clock.Absences;

    internal Reaction(Onset onset)
    {
        this.onset = onset;
        PresentationTime = ResponseTime = onset.EpochTime();
    }

    /// <summary>When the stimulus was shown, in milliseconds since 1970.</summary>
    public Moment PresentationTime { get; }

    /// <summary>When the response came. Without one: when the time for it was up.</summary>
    public Moment ResponseTime { get; private set; }

    /// <summary>
    /// The same, had nobody been away since the stimulus. Whoever reckons from it how long something took leaves that out, as
    /// <see cref="ReactionTime"/> does.
    /// </summary>
    public Moment UndisturbedTime => PresentationTime + ReactionTime;

    /// <summary>Milliseconds from the stimulus to the response, without absences. Without one: how long it was waited for.</summary>
    public double ReactionTime { get; private set; }

    /// <summary>The first response, if there is one.</summary>
    public T? Response { get; private set; }

    /// <summary>Counts the response among the trials of each kind that it belongs to.</summary>
    public void CountIn(bool isHit, params ReadOnlySpan<TrialStats> kinds)
    {
        foreach (var kind in kinds)
        {
            if (Response is null) kind.NoResponse();
            else if (isHit) kind.Hit(ReactionTime);
            else kind.Miss(ReactionTime);
        }
    }

    /// <summary>Goes on when the stimulus has been there for so many seconds, whatever was answered meanwhile.</summary>
    public Wait After(double seconds) => onset.After(seconds);

    /// <summary>Called from the press itself, whose time it takes.</summary>
    internal void Respond(T response)
    {
        // The press may have come while the stimulus was still being drawn.
        if (Response is not null || onset.Milliseconds < 0) return;
        End(onset.Milliseconds);
        Response = response;
    }

    /// <summary>Waits for the response, at most until the stimulus is this many seconds old.</summary>
    internal Wait Within(double seconds) => Wait.Until(() =>
    {
        if (Response is not null) return true;
        if (!onset.IsOld(seconds)) return false;
        End(seconds * 1000);
        return true;
    });

    private void End(double reactionTime)
    {
        ReactionTime = reactionTime;
        ResponseTime = absences == Time.Clock.Absences ? UndisturbedTime : Epoch.Time - (onset.Milliseconds - reactionTime);
    }
}

public static class OnsetTime
{
    /// <summary>When it was, in milliseconds since 1970.</summary>
    /// <remarks>Ask for it at once: the wall clock may be set at any time.</remarks>
    public static Moment EpochTime(this Onset onset) => Epoch.Time - onset.Milliseconds;
}
