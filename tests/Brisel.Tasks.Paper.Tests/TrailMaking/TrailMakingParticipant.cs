using System.Numerics;
using Quarl.Host;

namespace Brisel.Tasks.Paper.Tests;

/// <summary>A hand that draws on a trail's sheet with the mouse, and remembers what it did.</summary>
public sealed class TrailMakingParticipant(HeadlessHost host)
{
    /// <summary>Centimetres... in pixels of the sheet for each frame.</summary>
    private const float Speed = 40;

    private Vector2 hand;

    public Vector2 Place(int circle)
    {
        var corners = host.Find("Canvas").Children.Where(node => node.Name == "Circle").ElementAt(circle).WorldCorners();
        return (corners[0] + corners[2]) / 2;
    }

    /// <summary>Puts the pen down on a circle.</summary>
    public void Touch(int circle)
    {
        host.PointerDown(hand = Place(circle));
        host.StepFrame();
    }

    public void DrawTo(params IEnumerable<int> circles)
    {
        foreach (var circle in circles) DrawTo(Place(circle));
    }

    public void DrawTo(Vector2 place)
    {
        var from = hand;
        var frames = (int)MathF.Ceiling(Vector2.Distance(from, place) / Speed);
        for (var i = 1; i <= frames; i++)
        {
            host.PointerMove(hand = Vector2.Lerp(from, place, (float)i / frames));
            host.StepFrame();
        }
    }

    public void Lift()
    {
        host.PointerUp(hand);
        host.StepFrame();
    }
}
