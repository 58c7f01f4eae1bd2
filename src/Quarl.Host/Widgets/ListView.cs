namespace Quarl.Host;

/// <summary>Rows of one height, any number of them: only those in sight exist.</summary>
public sealed class ListView : Component
{
    private readonly Dictionary<int, Node> rows = [];
    private int count;

    public required ScrollView View { get; init; }

    /// <summary>Fills the node of a row, which has its size already.</summary>
    public required Action<Node, int> Build { get; init; }

    public float RowHeight { get; init; } = Theme.ControlHeight;

    public float Spacing { get; init; } = Theme.SmallGap;

    public int Count
    {
        get => count;
        set
        {
            Change(ref count, value);
            Rebuild();
        }
    }

    /// <summary>Builds all rows in sight anew.</summary>
    public void Rebuild()
    {
        foreach (var row in rows.Values) row.Destroy();
        rows.Clear();
        Node.Height = Math.Max(0, count * (RowHeight + Spacing) - Spacing);
    }

    /// <summary>Scrolls until a row is in sight.</summary>
    public void Show(int row)
    {
        Node.Engine?.Arrange();
        var (top, room) = (row * (RowHeight + Spacing), View.Node.Height);
        // In the middle, so that one sees what stands around it, too.
        if (top < View.Offset || top + RowHeight > View.Offset + room) View.Offset = top + (RowHeight - room) / 2;
    }

    protected override void OnStarted()
    {
        // Rows that came a frame later would flicker.
        Engine.Arrange();
        BuildRowsInSight();
    }

    protected override void OnLateFrame() => BuildRowsInSight();

    private void BuildRowsInSight()
    {
        var step = RowHeight + Spacing;
        var first = Math.Max(0, (int)((View.Offset + Spacing) / step));
        var end = Math.Min(count, (int)MathF.Ceiling((View.Offset + View.Node.Height) / step));
        foreach (var (index, row) in rows)
        {
            if (index >= first && index < end) continue;
            row.Destroy();
            rows.Remove(index);
        }

        for (var index = first; index < end; index++)
        {
            if (rows.ContainsKey(index)) continue;
            var top = -index * step;
            var row = rows[index] = Node.Add($"Row {index + 1}").Anchor(new(0, 1), new(1, 1), new(0, top - RowHeight), new(0, top));
            Build(row, index);
        }
    }
}
