using System.Numerics;

namespace Quarl.Host;

/// <summary>People press twice, by pointer or by key, and mean what was there at first. This tells which presses belong together.</summary>
internal sealed class Presses(Screen screen)
{
    /// <summary>Presses are one double-click when they follow each other within so many seconds and inches.</summary>
    private const double DoubleClickSeconds = 0.5;
    private const float DoubleClickReach = 0.3f;

    /// <summary>After so many seconds a further press begins anew, however fast the presses follow each other.</summary>
    private const double LongestDoubleClick = 1;

    /// <summary>Some people take so many seconds to press twice.</summary>
    private const double SlowDoubleClick = 0.8;

    /// <summary>The press that came last.</summary>
    public Press Last { get; private set; } = new(double.NegativeInfinity, double.NegativeInfinity);

    /// <summary>When a question or the like went that had covered everything. What lies behind it is there anew since then.</summary>
    public double Uncovered { get; set; } = double.NegativeInfinity;

    /// <summary>What a press would be now: at a place on the virtual screen, or by a key.</summary>
    public Press Next(Vector2 place, Key key = Key.None)
    {
        var now = Time.Real;
        var isSame = !Last.HasScrolled && key == Last.Key && Vector2.Distance(place, Last.Place) <= DoubleClickReach * screen.DotsPerInch;
        var isDoubleClick = isSame && now - Last.Time <= DoubleClickSeconds && now - Last.First <= LongestDoubleClick;
        var next = new Press(now, now) { Place = place, Key = key };
        if (!isDoubleClick && !(isSame && now - Last.First <= SlowDoubleClick)) return next;
        return next with { First = Last.First, IsDoubleClick = isDoubleClick, IsUsedUp = isDoubleClick && Last.IsUsedUp, IsInVain = Last.IsInVain };
    }

    public Press Begin(Vector2 place) => Last = Next(place);

    public Press Begin(Key key) => Last = Next(default, key);

    /// <summary>Something else was done. The next press is meant for what is there.</summary>
    public void Part() => Last = new(double.NegativeInfinity, double.NegativeInfinity);

    /// <summary>A press has only moved a page, or stopped it. Whoever presses there again begins anew, however soon.</summary>
    public void Scroll(in Press press)
    {
        // Another finger may have pressed since then.
        if (Last.Time == press.First) Last = Last with { HasScrolled = true };
    }

    /// <summary>The button that was used last, and what it said then. Null when something else is asked since.</summary>
    public (Button Button, string Text)? Used { get; set; }

    /// <summary>The last press has used a button.</summary>
    public void Use(Button button)
    {
        Used = (button, button.Text);
        // The rest of a double-click may mean nothing to anybody.
        Last = Last with { IsUsedUp = button.TakesDoubleClickAsOne };
    }

    /// <summary>Whether a press means what was there before a node, or before something went that had covered it.</summary>
    /// <param name="since">When the node came up, or began to mean something else.</param>
    public bool IsTooEarly(in Press press, Node node, double since) =>
        press.IsTooEarlyFor(Math.Max(since, Uncovered), isAnswer: QuickPresses.Reach(node));

    /// <summary>The last press has reached nothing. What comes now comes by itself.</summary>
    public void Miss()
    {
        if (Last.First == Last.Time) Last = Last with { IsInVain = true };
    }
}

/// <summary>A pointer or a key that went down.</summary>
/// <param name="Time">When, on the clock of <see cref="Host.Time.Real"/>.</param>
/// <param name="First">When the first press was that this one repeats; the same time if it repeats none.</param>
internal readonly record struct Press(double Time, double First)
{
    /// <summary>In seconds. Nobody answers sooner what they have just seen.</summary>
    private const double Glance = 0.3;

    public Vector2 Place { get; init; }

    public Key Key { get; init; }

    /// <summary>Whether it follows so fast that it may be the second half of a double-click.</summary>
    public bool IsDoubleClick { get; init; }

    /// <summary>Whether the first one has used what takes a double-click for one press.</summary>
    public bool IsUsedUp { get; init; }

    /// <summary>Whether it has only moved a page, or stopped it.</summary>
    public bool HasScrolled { get; init; }

    /// <summary>Whether the first one has reached nothing.</summary>
    public bool IsInVain { get; init; }

    /// <summary>
    /// Whether it isn't meant for what has come up since the first press. While the program is busy, a press waits, and what it finds then
    /// may be younger than itself.
    /// </summary>
    /// <param name="since">When that came up.</param>
    /// <param name="isAnswer">Whether people answer fast there, so that only what they can't have seen yet takes no press.</param>
    public bool IsTooEarlyFor(double since, bool isAnswer) => Time < since
        || First < Time && First <= since && (isAnswer ? IsDoubleClick && Time - since < Glance : IsDoubleClick || !IsInVain);
}
