namespace Quarl.Host;

/// <summary>
/// Lets presses below its node count as answers, which people give fast. Only what nobody can have seen yet takes no press that goes on
/// with a double-click: see <see cref="Press.IsTooEarlyFor"/>. And what comes when this ends, on whatever page or window, takes no press
/// at all for a moment: people who answer fast still answer when there is something else to read.
/// </summary>
public sealed class QuickPresses : Component
{
    private bool isComment;

    /// <summary>Whether presses on a node are answers.</summary>
    internal static bool Reach(Node node) => node.GetAbove<QuickPresses>() is { Running: true };

    /// <summary>Waits while people read what is shown below such a node.</summary>
    /// <param name="isComment">Whether it follows a single answer and not a series of trials, so that they are sooner with it.</param>
    public static Wait Without(Node page, Wait wait, bool isComment = true)
    {
        return Wait.For(Steps());

        IEnumerator<Wait?> Steps()
        {
            var presses = page.GetAbove<QuickPresses>()!;
            presses.isComment = isComment;
            presses.Enabled = false;
            try
            {
                yield return wait;
            }
            finally
            {
                presses.Enabled = true;
                presses.isComment = false;
            }
        }
    }

    /// <summary>Something is asked here. An answer may come too late, even if it is the first.</summary>
    public void Expect() => Engine.Input.Haste.Answering = true;

    /// <summary>What was pressed before, or typed into a field, is no answer.</summary>
    protected override void OnEnabled() => Engine.Input.Haste.Answering = false;

    /// <summary>Nobody is in the rhythm of trials after a single answer, nor after a button that leads on.</summary>
    protected override void OnDisabled() => Engine.Input.Haste.Begin(inRhythm: !isComment && !Engine.Input.Presses.Last.IsUsedUp);
}

/// <summary>The moment after <see cref="QuickPresses"/>, in which controls wait until somebody who answered fast has noticed.</summary>
internal sealed class Haste
{
    /// <summary>After so many seconds without a press, the next one is meant for what is there.</summary>
    private const double Pause = 1;

    /// <summary>A trial takes longer than that. So whoever is in its rhythm presses only after so many seconds, and finds nothing to press.</summary>
    private const double Rhythm = 2;

    /// <summary>Whoever still presses after so many seconds doesn't mean what was there before. Nobody is locked out.</summary>
    private const double Longest = 5;

    private double end = double.NegativeInfinity;
    private double latestEnd;

    /// <summary>Whether the last press was an answer, or one was asked for since.</summary>
    public bool Answering { get; set; }

    public bool Lasts => Time.Real < end;

    /// <param name="inRhythm">Whether somebody has answered one trial after the other.</param>
    public void Begin(bool inRhythm)
    {
        if (!Answering) return;
        Answering = false;
        (end, latestEnd) = (Time.Real + (inRhythm ? Rhythm : Pause), Time.Real + Longest);
    }

    /// <summary>Somebody has pressed what is no answer, and so on purpose.</summary>
    public void End() => (Answering, end) = (false, double.NegativeInfinity);

    /// <summary>A key or a pointer went down.</summary>
    public void Press(in Press press)
    {
        // The rest of a double-click means what its first press has meant.
        Answering |= !press.IsDoubleClick;
        if (Lasts) end = Math.Clamp(Time.Real + Pause, end, latestEnd);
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
