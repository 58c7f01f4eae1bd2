using System.Numerics;

namespace Quarl.Host;

/// <summary>
/// Moves a value from one end to the other in scaled time. It belongs to a component and ends with it; a routine can
/// wait for it by yielding it.
/// </summary>
public sealed class Tween : Wait
{
    private readonly Component owner;
    private readonly double duration;
    private readonly Action<double> step;
    private double time;
    private bool backwards;

    internal Tween(Component owner, double duration, Action<double> step)
    {
        this.owner = owner;
        this.duration = duration;
        this.step = step;
    }

    public Ease Ease { get; set; } = Ease.QuadInOut;

    /// <summary>How often the way is gone; 0 means without end.</summary>
    public int Repeats { get; set; } = 1;

    /// <summary>Whether every second repeat goes back instead of starting anew.</summary>
    public bool BackAndForth { get; set; }

    /// <summary>Seconds before the first step.</summary>
    public double Delay { get; set; }

    /// <summary>Moves by real time, whatever becomes of the scaled one.</summary>
    public bool InRealTime { get; set; }

    /// <summary>Called once, when the tween has come to its end by itself.</summary>
    public Action? Done { get; set; }

    public bool Ended { get; private set; }

    /// <summary>Turns round where the tween stands; a tween that has ended goes back.</summary>
    public Tween Reverse()
    {
        backwards = !backwards;
        if (Ended)
        {
            Ended = false;
            owner.Node.Engine?.Tweens.Add(this);
        }
        return this;
    }

    public Tween With(Ease ease)
    {
        Ease = ease;
        return this;
    }

    public Tween Then(Action done)
    {
        Done += done;
        return this;
    }

    /// <summary>Leaves the value where it is.</summary>
    public void Stop() => Ended = true;

    internal Component Owner => owner;

    internal override bool IsOver() => Ended;

    internal void Advance(double seconds)
    {
        if (!owner.Running) Ended = true;
        if (Ended) return;
        if (Delay > 0)
        {
            Delay -= seconds;
            if (Delay > 0) return;
            seconds = -Delay;
        }
        time += backwards ? -seconds : seconds;
        var end = Repeats * duration;
        if (backwards ? time <= 0 : Repeats > 0 && time >= end)
        {
            time = backwards ? 0 : end;
            Ended = true;
        }
        step(Ease.At(Share()));
        if (Ended) Done?.Invoke();
    }

    /// <summary>How much of the current way is done.</summary>
    private double Share()
    {
        if (duration <= 0) return backwards ? 0 : 1;
        var ways = time / duration;
        var way = Math.Floor(ways);
        // At its very end, the tween is still on its last way.
        if (way > 0 && Repeats > 0 && way >= Repeats) way = Repeats - 1;
        var share = ways - way;
        return BackAndForth && way % 2 == 1 ? 1 - share : share;
    }
}

internal sealed class TweenRunner
{
    private readonly List<Tween> tweens = [];

    public void Add(Tween tween)
    {
        if (!tweens.Contains(tween)) tweens.Add(tween);
    }

    public void Run(FrameClock clock)
    {
        if (tweens.Count == 0) return;
        var count = tweens.Count;
        for (var i = 0; i < count; i++)
        {
            var tween = tweens[i];
            try
            {
                tween.Advance(tween.InRealTime ? clock.UnscaledDelta : clock.Delta);
            }
            catch (Exception exception)
            {
                Log.Error($"A tween of {tween.Owner} failed and has ended.", exception);
                tween.Stop();
            }
        }
        tweens.RemoveAll(tween => tween.Ended);
    }
}

/// <summary>The things that are usually tweened.</summary>
public static class Tweens
{
    /// <summary>Calls back with the eased share of the way, from 0 to 1, in every frame.</summary>
    public static Tween Animate(this Component owner, double seconds, Action<double> step)
    {
        var tween = new Tween(owner, seconds, step);
        (owner.Node.Engine ?? throw new InvalidOperationException($"{owner} is not part of a loaded scene.")).Tweens.Add(tween);
        return tween;
    }

    public static Tween Move(this Component owner, Vector2 position, double seconds)
    {
        var from = owner.Node.Position;
        return owner.Animate(seconds, share => owner.Node.Position = Vector2.Lerp(from, position, (float)share));
    }

    public static Tween Turn(this Component owner, float degrees, double seconds)
    {
        var from = owner.Node.Rotation;
        return owner.Animate(seconds, share => owner.Node.Rotation = float.Lerp(from, degrees, (float)share));
    }

    public static Tween Grow(this Component owner, Vector2 scale, double seconds)
    {
        var from = owner.Node.Scale;
        return owner.Animate(seconds, share => owner.Node.Scale = Vector2.Lerp(from, scale, (float)share));
    }

    public static Tween Colour(this Graphic graphic, Color color, double seconds)
    {
        var from = graphic.Tint;
        return graphic.Animate(seconds, share => graphic.Tint = from.Towards(color, (float)share));
    }

    public static Tween Fade(this Group group, float opacity, double seconds)
    {
        var from = group.Opacity;
        return group.Animate(seconds, share => group.Opacity = float.Lerp(from, opacity, (float)share));
    }
}
