using Quarl.Host;

namespace Brisel.Tasks.Vision;

/// <summary>What a patch of stripes looks like.</summary>
/// <param name="Contrast">From 0 to 1: how far the light goes up and down, as a share of the mean.</param>
/// <param name="Orientation">In multiples of π: 0 for upright stripes, more turns them counterclockwise.</param>
/// <param name="Phase">In cycles: 0 for no difference in the middle, 0.25 for the brightest stripe there.</param>
/// <param name="Cycles">Stripes across the whole patch. Its ends are too faint to be seen.</param>
/// <param name="Dither">The share of its pixels that are drawn.</param>
public readonly record struct GaborFeatures(double Contrast, double Orientation, double Phase, double Cycles, double Dither = 1);

/// <summary>
/// A patch of stripes: a sine under a bell-shaped window whose standard deviation is an eighth of the patch. It adds to the light
/// that is there, so patches and noise that overlap both stay.
/// </summary>
public sealed class Gabor : Component
{
    /// <summary>How many times wider the patch is than it is said to be, which is two standard deviations.</summary>
    public const double WidthInSizes = 4;

    private static readonly PixelProgram Program = new($$"""
        uniform float size;
        uniform float contrast;
        uniform float2 cycles;
        uniform float phase;
        uniform float dither;
        uniform float2 seed;

        {{PixelProgram.Chance}}

        half4 main(float2 place) {
            float2 d = place / size - 0.5;
            float light = 0.5 * contrast * sin(6.2831853 * (dot(d, cycles) + phase)) * exp(-32 * dot(d, d));
            if (dither < 1 && chance(floor(place), seed) >= dither) light = 0;
            return half4(half3(light), 0);
        }
        """);

    /// <summary>What is left free at each side, as a share of the patch: contrast falls below a thousandth there.</summary>
    private const float Margin = 0.035f;

    private readonly ProgrammedImage image;

    /// <summary>Adds a hidden patch to a node.</summary>
    public Gabor(Node parent, string name = "Gabor")
    {
        parent.Add(name).Add(this);
        image = Node.Add(new ProgrammedImage { Program = Program, CatchesPointer = false });
        Hide();
    }

    /// <summary>What is seen; nothing while the patch is hidden.</summary>
    public GaborFeatures? Shown { get; private set; }

    /// <summary>How strong the shown patch is. A hidden one stays hidden.</summary>
    public double Contrast
    {
        get => Shown?.Contrast ?? 0;
        set
        {
            if (Shown is { } shown) Show(shown with { Contrast = value });
        }
    }

    /// <summary>Shows the patch, as large as its node is now.</summary>
    public void Show(GaborFeatures features)
    {
        Set(features);
        Shown = features;
    }

    /// <summary>
    /// Leaves the patch on the screen with no contrast. So the picture that shows it again takes no longer to draw than the one before.
    /// </summary>
    public void Hide()
    {
        Set(new(0, 0, 0, 0));
        Shown = null;
    }

    /// <summary>
    /// Turns the node and not the stripes in it, so that patches which follow each other have the same numbers and are drawn in one go.
    /// Grains stay upright: turned ones would tell how the stripes lie.
    /// </summary>
    private void Set(in GaborFeatures features)
    {
        var isGrainy = features.Dither < 1;
        Node.Rotation = isGrainy ? 0 : (float)(180 * features.Orientation);
        var (sin, cos) = isGrainy ? Math.SinCos(features.Orientation * Math.PI) : (0, 1);
        image.Margin = Margin * Node.Width;
        image.Set("size", Math.Max(1, Node.Width));
        image.Set("contrast", (float)features.Contrast);
        image.Set("cycles", (float)(features.Cycles * cos), (float)(-features.Cycles * sin));
        image.Set("phase", (float)features.Phase);
        image.Set("dither", (float)features.Dither);
        image.Set("seed", isGrainy ? [Chance.Shared.NextSingle(), Chance.Shared.NextSingle()] : [0, 0]);
    }
}
