namespace Quarl.Host;

/// <summary>Somebody who reads what a scroll view shows: how far down they have seen it, and what comes next for them.</summary>
internal sealed class Reader(ScrollView view)
{
    /// <summary>As much of a long text holds its last whole line, wherever it is cut.</summary>
    private const float LastLine = 2.5f * Theme.SmallestReadingSize;

    /// <summary>The last part of the content that was in sight, and how much of it. Other parts may change their height meanwhile.</summary>
    private (Node? Part, float Share) seen;

    /// <summary>How far down that is now.</summary>
    private float Seen => seen.Part is { Exists: true } part ? TopOf(part) + seen.Share * part.Height : 0;

    private IEnumerable<Node> Parts => view.Content.Children.Where(part => part.Active);

    /// <summary>Takes in what is in sight now.</summary>
    public void Look()
    {
        var end = view.EndInSight;
        if (end <= Seen || Parts.LastOrDefault(part => TopOf(part) <= end + 1) is not { } part) return;
        seen = (part, Math.Clamp((end - TopOf(part)) / Math.Max(1, part.Height), 0, 1));
    }

    /// <summary>Nobody has seen anything of what the view shows from now on.</summary>
    public void Forget() => seen = default;

    /// <summary>Whether all of a node within the content has been in sight, be it at different times.</summary>
    public bool HasSeen(Node node)
    {
        view.Node.Engine?.Arrange();
        Look();
        return view.EndOf(node) <= Seen + 1;
    }

    /// <summary>How far down they go on reading; null if they have seen everything.</summary>
    public float? FindNext()
    {
        if (Parts.FirstOrDefault(part => !HasSeen(part)) is not { } next) return null;
        // What is short comes whole. Of a long text, the last line that could be read stands at the top.
        var isShort = next.Height < view.Node.Height / 2 - 1.5f * ScrollFade.Depth;
        return isShort ? TopOf(next) : Math.Max(TopOf(next), Seen - LastLine);
    }

    private float TopOf(Node part) => view.EndOf(part) - part.Height;
}
