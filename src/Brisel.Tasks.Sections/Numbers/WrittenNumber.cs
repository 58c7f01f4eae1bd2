using System.Numerics;
using Quarl.Host;

namespace Brisel.Tasks.Sections;

/// <summary>A number as people read it: "586", or "10/15", which stays unreduced.</summary>
public readonly record struct WrittenNumber(string Text)
{
    /// <remarks>In single precision, as the logs have always had it.</remarks>
    public float Value => Parts is [var numerator, var denominator] ? float.Parse(numerator) / float.Parse(denominator) : float.Parse(Text);

    private string[] Parts => Text.Split('/');

    public override string ToString() => Text;

    /// <summary>Writes the number as large as a part of its place allows.</summary>
    internal void AddEmblem(Node place, Vector2 lowerLeft, Vector2 upperRight)
    {
        var label = place.Text(Text, size: 400, bold: true, Align.Center);
        (label.SmallestSize, label.Tint) = (20, Theme.Accent);
        label.Node.Anchor(lowerLeft, upperRight, default, default);
    }

    /// <summary>Writes the number into the middle of a node, a fraction with its bar.</summary>
    /// <param name="size">The height of the type.</param>
    public void AddTo(Node place, float size)
    {
        var column = place.Column("Number", size * 0.08f, alignment: Align.Center).Fill();
        foreach (var (number, part) in Parts.Index())
        {
            if (number > 0) column.Add("Bar").Sized(size * 1.3f, size * 0.07f).Add(new Box { Tint = Theme.Text });
            column.Text(part, Parts.Length > 1 ? size * 0.85f : size, bold: true, Align.Center);
        }
    }
}

/// <summary>Two numbers side by side.</summary>
public readonly record struct NumberPair(WrittenNumber Left, WrittenNumber Right)
{
    public bool IsLeftLarger => Left.Value > Right.Value;

    public NumberPair Mirrored => new(Right, Left);
}
