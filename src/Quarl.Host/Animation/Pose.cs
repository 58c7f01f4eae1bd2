namespace Quarl.Host;

/// <summary>How long a change takes, what it waits for before, in seconds, and how it spends that time.</summary>
public sealed record Pace(double Seconds = 0, double Delay = 0, Ease Ease = Ease.Linear);

/// <summary>Changes something on the screen within so many seconds: <c>seconds => rocket.Move(place, seconds)</c>.</summary>
public delegate Tween Change(double seconds);

/// <summary>What a <see cref="Sequence"/> can play, by name or in its turn.</summary>
public abstract class Act(string name)
{
    public string Name => name;

    /// <summary>Its own pace. Without one, it takes that of what holds it.</summary>
    public Pace? Pace { get; init; }

    /// <param name="player">What the steps belong to, and end with.</param>
    /// <param name="pace">The pace of whoever plays it, if they have one.</param>
    public abstract IEnumerator<Wait?> Play(Component player, Pace? pace = null);
}

/// <summary>Moves, turns, scales or colours its targets, all at once. Whoever plays it may set the pace; where nobody does, it is there at once.</summary>
public sealed class Pose(string name, params Change[] changes) : Act(name)
{
    public override IEnumerator<Wait?> Play(Component player, Pace? pace = null) => Play(changes, pace ?? Pace ?? new());

    internal static IEnumerator<Wait?> Play(IEnumerable<Change> changes, Pace pace)
    {
        if (pace.Delay > 0) yield return Wait.Seconds(pace.Delay);
        Tween[] tweens = [.. changes.Select(change => change(pace.Seconds).With(pace.Ease))];
        foreach (var tween in tweens)
        {
            if (pace.Seconds > 0) yield return tween;
            else tween.Advance(0);
        }
    }
}

/// <summary>Applies changes together, or one after another. It takes a moment unless it has a pace.</summary>
public sealed class Step(string name, params Change[] changes) : Act(name)
{
    private static readonly Pace Usual = new(0.33);

    public bool InTurn { get; init; }

    public override IEnumerator<Wait?> Play(Component player, Pace? pace = null)
    {
        foreach (var part in InTurn ? changes.Chunk(1) : [changes]) yield return Wait.For(Pose.Play(part, Pace ?? pace ?? Usual));
    }
}

/// <summary>Plays what another sequence knows by a name.</summary>
public sealed class Reference(Sequence sequence, string name) : Act(name)
{
    public override IEnumerator<Wait?> Play(Component player, Pace? pace = null) => sequence.Play(player, Name, Pace ?? pace);
}

/// <summary>A place at which a sequence waits until its owner goes on. Where all is played at once, the owner only hears of it.</summary>
public sealed class Event(string name, Func<Wait?> raise) : Act(name)
{
    public override IEnumerator<Wait?> Play(Component player, Pace? pace = null)
    {
        if (raise() is { } answer) yield return answer;
    }
}
