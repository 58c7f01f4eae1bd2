using System.Numerics;
using Quarl.Host;

namespace Brisel.Tasks.Paper.Tests;

/// <summary>A hand that joins the circles on a sheet with the mouse, and remembers which it has touched.</summary>
public sealed class TrailMakingParticipant(HeadlessHost host)
{
    /// <summary>In virtual pixels for each frame.</summary>
    public float Speed { get; init; } = 15;

    private const float Radius = 30;

    private Vector2 hand;

    /// <summary>The labels of the circles that the pen came into.</summary>
    public List<string> Diary { get; } = [];

    private Node[] Circles => [.. host.Find("Canvas").Children.Where(node => node.Name == "Circle")];

    public void Touch(int circle)
    {
        Remember(circle);
        hand = PlaceOf(circle);
        host.PointerDown(hand);
        host.StepFrame();
    }

    public void DrawTo(params IEnumerable<int> circles)
    {
        foreach (var circle in circles)
        {
            DrawTo(PlaceOf(circle));
            Remember(circle);
        }
    }

    public void DrawTo(Vector2 place)
    {
        var from = hand;
        var frames = (int)MathF.Ceiling(Vector2.Distance(from, place) / Speed);
        for (var i = 1; i <= frames; i++)
        {
            hand = Vector2.Lerp(from, place, (float)i / frames);
            host.PointerMove(hand);
            host.StepFrame();
        }
    }

    public void Lift()
    {
        host.PointerUp(hand);
        host.StepFrame();
    }

    /// <summary>Draws to a wrong circle, with no other on the way, and lifts the pen.</summary>
    public void Err(int lastCorrect)
    {
        var wrong = Enumerable.Range(0, Circles.Length).First(circle =>
            Math.Abs(circle - lastCorrect) > 1
            && Enumerable.Range(0, Circles.Length).All(other => other == circle || other == lastCorrect || !IsBetween(lastCorrect, circle, other)));
        DrawTo(wrong);
        Lift();
    }

    private void Remember(int circle) => Diary.Add(Circles[circle].GetAll<IText>().First().Text);

    private bool IsBetween(int from, int to, int other)
    {
        var (start, end, point) = (PlaceOf(from), PlaceOf(to), PlaceOf(other));
        var share = Math.Clamp(Vector2.Dot(point - start, end - start) / Vector2.DistanceSquared(start, end), 0, 1);
        return Vector2.Distance(Vector2.Lerp(start, end, share), point) < 1.5 * Radius;
    }

    public Vector2 PlaceOf(int circle)
    {
        var corners = Circles[circle].WorldCorners();
        return (corners[0] + corners[2]) / 2;
    }
}
