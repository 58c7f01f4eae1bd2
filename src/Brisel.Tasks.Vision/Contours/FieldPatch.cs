using System.Numerics;
using Quarl.Host;
using Quarl.Utility;

namespace Brisel.Tasks.Vision;

/// <summary>One of the patches of a field, or something else in its place. What it doesn't have is null.</summary>
public sealed record FieldPatch
{
    /// <summary>What all patches have once they have faded in.</summary>
    public const double FullContrast = 0.75;

    private const double StripeFrequency = 2.5;
    private const double CloudFrequency = 3;

    private static readonly int[] FewCorners = [3, 4, 5];

    /// <summary>The last is as good as round.</summary>
    private static readonly int[] ManyCorners = [6, 8, 40];

    /// <param name="type">One kind, no mixture.</param>
    /// <param name="centre">From the lower left of the field.</param>
    /// <param name="orientation">That of the stripes; any, unless they lie on a contour.</param>
    public FieldPatch(Vector2 centre, DistractorType type = DistractorType.Gabor, double? orientation = null)
    {
        (Centre, Type) = (centre, type);
        var anyWay = 2 * Chance.Shared.NextDouble();
        switch (type)
        {
            case DistractorType.Gabor or DistractorType.BroadGabor:
                (Orientation, Offset, SpatialFrequency) = (orientation ?? anyWay, IsPositive ? 0 : 0.5, StripeFrequency);
                break;
            case DistractorType.ScratchyNoise or DistractorType.ScratchyNoise_Matched:
                Orientation = anyWay;
                break;
            case DistractorType.Noise or DistractorType.TunedNoise:
                SpatialFrequency = type == DistractorType.Noise ? CloudFrequency : StripeFrequency;
                break;
            case DistractorType.Shape_All or DistractorType.Shape_A or DistractorType.Shape_B:
                int[] shapes = type switch
                {
                    DistractorType.Shape_A => FewCorners,
                    DistractorType.Shape_B => ManyCorners,
                    _ => [.. FewCorners, .. ManyCorners],
                };
                (Orientation, Corners) = (anyWay, shapes[Chance.Shared.Next(shapes.Length)]);
                break;
        }
    }

    public int Id { get; } = StaticIdManager.GetId();

    public DistractorType Type { get; }

    public Vector2 Centre { get; }

    /// <summary>In multiples of π, counterclockwise.</summary>
    public double? Orientation { get; }

    /// <summary>In cycles.</summary>
    public double? Offset { get; }

    /// <summary>Across the patch.</summary>
    public double? SpatialFrequency { get; }

    /// <summary>How many corners a shape has.</summary>
    public int? Corners { get; }

    /// <summary>Whether a blob or a shape is lighter than the mean.</summary>
    public bool IsPositive { get; } = Chance.Shared.Next(2) == 0;
}
