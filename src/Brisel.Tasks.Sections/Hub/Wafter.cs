using System.Numerics;
using Quarl.Host;

namespace Brisel.Tasks.Sections;

/// <summary>Lets its node float gently around the place where it began.</summary>
internal sealed class Wafter : Component
{
    /// <summary>How far the node gets from there.</summary>
    public static readonly Vector2 Reach = new(15, 30);

    /// <summary>Half swings in a second.</summary>
    private static readonly Vector2 Speed = new(0.25f, 0.5f);

    private Vector2 start;
    private double time;

    /// <summary>How many seconds of the motion are over at the start, so that not everything floats in step.</summary>
    public double Ahead { get; init; }

    protected override void OnStarted() => (start, time) = (Node.Position, Ahead);

    protected override void OnFrame()
    {
        time += Time.Delta;
        Node.Position = start + Reach * new Vector2(Swing(Speed.X), Swing(Speed.Y));
    }

    private float Swing(float speed) => (float)Math.Sin(Math.PI * time * speed);
}
