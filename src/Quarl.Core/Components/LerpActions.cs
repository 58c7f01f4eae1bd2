using System.Numerics;
using Quarl.Host;

namespace Quarl.Core;

/// <summary>
/// Fades an image from one opacity to another. NaN stands for the opacity that it has at the start, and for the complement
/// of that at the end.
/// </summary>
public sealed class FadeImageAlpha(float initialAlpha = float.NaN, float finalAlpha = float.NaN) : ILerpAction<Graphic>
{
    private float initialAlpha = initialAlpha;
    private float finalAlpha = finalAlpha;
    private Graphic image = null!;
    private Color imageColor;

    public void Initialize(Graphic target)
    {
        image = target;
        imageColor = target.Tint;
        if (float.IsNaN(initialAlpha)) initialAlpha = imageColor.A;
        else image.Tint = imageColor.WithAlpha(initialAlpha);
        if (float.IsNaN(finalAlpha)) finalAlpha = 1 - initialAlpha;
    }

    public void CallAction(float t) => image.Tint = imageColor.WithAlpha(float.Lerp(initialAlpha, finalAlpha, Math.Clamp(t, 0, 1)));
}

/// <summary>Moves an object in a straight line, in layout units a second.</summary>
public sealed class ContinuousTranslation(Vector2 velocity) : IContinuousAction<Node>
{
    private Node target = null!;
    private Vector2 initialPosition;
    private double startTime;

    public void Initialize(Node target, double time)
    {
        this.target = target;
        initialPosition = target.LocalPosition;
        startTime = time;
    }

    public void CallAction(double time) => target.LocalPosition = initialPosition + velocity * (float)(time - startTime);
}
