using System.Numerics;
using Quarl.Host;

namespace Brisel.Tasks.Vision;

/// <summary>A shape as it is drawn and turned now.</summary>
public sealed class Contour
{
    /// <summary>How finely curves are measured.</summary>
    private const int Steps = 16384;

    private readonly ContourKind kind;
    private Outline outline;
    private float angle;
    private Contour? distractor;

    public Contour(ContourClass contour)
    {
        Class = ContourKind.Choose(contour);
        kind = ContourKind.Of(Class);
        (outline, angle) = (kind.Draw(), kind.Orient());
    }

    public ContourClass Class { get; }

    public bool IsClosed => outline.IsClosed;

    public int CurveCount => outline.Curves.Length;

    /// <summary>By how much it is turned counterclockwise, in degrees from 0 to 360.</summary>
    public float Orientation => (angle % 360 + 360) % 360;

    /// <summary>The shape that can be hidden beside this one.</summary>
    public Contour Distractor
    {
        get
        {
            if (distractor is null)
            {
                distractor = new(outline.Distractor);
                TurnAway();
            }
            return distractor;
        }
    }

    /// <summary>Draws the shape anew.</summary>
    public void Regenerate()
    {
        (outline, angle) = (kind.Draw(), kind.Orient());
        distractor = null;
    }

    /// <summary>Turns the same shape another way.</summary>
    public void Reorient()
    {
        angle = kind.Reorient();
        distractor?.Reorient();
        TurnAway();
    }

    /// <summary>A point of one of its curves, which lie between -1 and 1.</summary>
    public CurvePoint At(int curve, double t)
    {
        var (place, tangent) = outline.Curves[curve](t);
        return new(place.Rotate(angle), tangent.Rotate(angle));
    }

    /// <summary>How many patches the shape needs where a circle has so many.</summary>
    public int TranslateRequestedCount(int patches) => (int)Math.Round(kind.PatchShare * patches);

    /// <summary>Half the width and height that it takes up with so many patches, in patches.</summary>
    public Vector2 GetExtents(int patches)
    {
        var (one, other) = (outline.Room, outline.Room with { Y = -outline.Room.Y });
        // Whatever is as high as wide is taken for a circle, which needs no more room when it is turned.
        if (one.X == one.Y) return patches * one;
        return patches * Vector2.Max(Vector2.Abs(one.Rotate(angle)), Vector2.Abs(other.Rotate(angle)));
    }

    /// <summary>How long the curves are together, and where they lie.</summary>
    /// <param name="middle">That of the whole. A half circle lies beside the point around which it is drawn.</param>
    /// <param name="extents">Half the width and height of the whole; at least 0.2, so that a line can be tapped.</param>
    public double Measure(out Vector2 middle, out Vector2 extents)
    {
        var (least, most, length) = (Vector2.One, -Vector2.One, 0.0);
        foreach (var (_, _, point, step) in Walk())
        {
            (least, most) = (Vector2.Min(least, point), Vector2.Max(most, point));
            length += step;
        }
        middle = (least + most) / 2;
        extents = Vector2.Max((most - least) / 2, new(0.2f));
        return length;
    }

    /// <summary>Points at even distances all along the curves. The first lies anywhere within the first distance.</summary>
    public IReadOnlyList<CurvePoint> Divide(int count)
    {
        List<CurvePoint> points = [];
        if (count <= 0) return points;
        var spacing = Measure(out _, out _) / count;
        var next = Chance.Shared.NextDouble() * spacing * 0.95;
        var length = 0.0;
        foreach (var (curve, t, _, step) in Walk())
        {
            length += step;
            if (length < next) continue;
            points.Add(At(curve, t));
            next += spacing;
            if (points.Count == count) break;
        }
        return points;
    }

    /// <summary>Points at even steps of t, as many on each curve.</summary>
    public IEnumerable<CurvePoint> Spread(int count) => Enumerable.Range(0, count).Select(i =>
    {
        var (curve, step) = Math.DivRem(i * CurveCount, count);
        return At(curve, (double)step / count);
    });

    /// <summary>Goes along all curves in small steps: the middle of each, its end, and its length.</summary>
    private IEnumerable<(int Curve, double T, Vector2 Place, double Length)> Walk()
    {
        for (var curve = 0; curve < CurveCount; curve++)
        {
            var before = At(curve, 0).Place;
            for (var i = 0; i < Steps; i++)
            {
                var place = At(curve, (i + 1.0) / Steps).Place;
                yield return (curve, (i + 0.5) / Steps, place, Vector2.Distance(before, place));
                before = place;
            }
        }
    }

    /// <summary>The half circle beside an S lies across it.</summary>
    private void TurnAway()
    {
        if (distractor is not null && Class == ContourClass.SCurve_General) distractor.angle = angle + (Chance.Shared.Next(2) == 0 ? -90 : 90);
    }
}
