namespace Quarl.Host;

/// <summary>
/// Lets every press below its node count, as in a task, where people answer fast. Elsewhere a <see cref="Button"/> that is new
/// takes no press that goes on with a double-click. And what comes when this ends, on whatever page or window, takes no press at all
/// for a moment: people who answer fast still answer when there is something else to read.
/// </summary>
public sealed class QuickPresses : Component
{
    /// <summary>Whether presses on a node are answers.</summary>
    internal static bool Reach(Node node) => node.GetAbove<QuickPresses>() is { Running: true };

    /// <summary>Waits while people read what is shown below such a node.</summary>
    public static Wait Without(Node page, Wait wait)
    {
        return Wait.For(Steps());

        IEnumerator<Wait?> Steps()
        {
            var presses = page.GetAbove<QuickPresses>()!;
            presses.Enabled = false;
            try
            {
                yield return wait;
            }
            finally
            {
                presses.Enabled = true;
            }
        }
    }

    /// <summary>Something is asked here. An answer may come too late, even if it is the first.</summary>
    public void Expect() => Engine.Input.Haste.Answering = true;

    protected override void OnDisabled() => Engine.Input.Haste.Begin();
}

/// <summary>The moment after <see cref="QuickPresses"/>, in which controls wait until somebody who answered fast has noticed.</summary>
internal sealed class Haste
{
    /// <summary>After so many seconds without a press, the next one is meant for what is there.</summary>
    private const double Pause = 1;

    /// <summary>Whoever still presses after so many seconds doesn't mean what was there before. Nobody is locked out.</summary>
    private const double Longest = 5;

    private double end = double.NegativeInfinity;
    private double latestEnd;

    /// <summary>Whether the last press was an answer, or one was asked for since.</summary>
    public bool Answering { get; set; }

    public bool Lasts => Time.Real < end;

    public void Begin()
    {
        if (!Answering) return;
        Answering = false;
        (end, latestEnd) = (Time.Real + Pause, Time.Real + Longest);
    }

    /// <summary>Somebody has pressed what is no answer, and so on purpose.</summary>
    public void End() => (Answering, end) = (false, double.NegativeInfinity);

    /// <summary>A key or a pointer went down.</summary>
    /// <param name="goesOn">Whether that belongs to a double-click, and means what its first press has meant.</param>
    public void Press(bool goesOn = false)
    {
        Answering |= !goesOn;
        if (Lasts) end = Math.Min(Time.Real + Pause, latestEnd);
    }

    /// <summary>Whether a control waits. What only shows how something looks, and can't be pressed anyway, doesn't.</summary>
    public bool HoldsBack(Node node)
    {
        if (!Lasts) return false;
        for (var above = node; above.Parent is not null; above = above.Parent)
            if (above.Get<Group>() is { Touchable: false } || above.Get<QuickPresses>() is { Running: true }) return false;
        return true;
    }
}
