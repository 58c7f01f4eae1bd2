using System.Numerics;
using Quarl.Host;

namespace Brisel.Tasks.Vision;

/// <summary>A ring with a gap. Its line and the gap are a fifth of it wide.</summary>
public sealed class LandoltCStim : Component
{
    /// <summary>How many times wider than its gap the ring is.</summary>
    public const double GapsAcross = 5;

    /// <summary>The edge is a display pixel wide, so that the smallest rings keep their light, too.</summary>
    private static readonly PixelProgram Program = new("""
        uniform float size;
        uniform float pixel;
        uniform float light;
        uniform float angle;

        half4 main(float2 place) {
            float2 d = place - 0.5 * size - pixel;
            float2 p = float2(d.x * cos(angle) - d.y * sin(angle), d.x * sin(angle) + d.y * cos(angle));
            float ring = abs(length(p) - 0.4 * size) - 0.1 * size;
            float gap = max(abs(p.y) - 0.1 * size, -p.x);
            return half4(half3(light * clamp(0.5 - max(ring, -gap) / pixel, 0, 1)), 0);
        }
        """);

    private readonly ProgrammedImage image;

    /// <summary>Adds a hidden ring to the middle of a node.</summary>
    public LandoltCStim(Node parent)
    {
        parent.Add("Ring").At(Align.Center, default, default).Add(this);
        image = Node.Add(new ProgrammedImage { Program = Program, CatchesPointer = false });
        Hide();
    }

    /// <summary>What is seen: the width in virtual pixels, the gap's direction in turns, and how far the light is from the mean.</summary>
    public (double Size, double Orientation, double Contrast) Shown { get; private set; }

    /// <param name="size">In virtual pixels.</param>
    /// <param name="contrast">From -1, which is black, to 1, which is white.</param>
    /// <param name="orientation">Where the gap is, in turns: 0 right, 0.25 up, 0.5 left.</param>
    public void Show(double size, double contrast, double orientation)
    {
        Shown = (size, orientation, contrast);
        var pixel = 1 / Engine.Current.Screen.Scale;
        Node.Size = new((float)size + 2 * pixel);
        PlaceOnPixels(pixel, gap: size / GapsAcross / pixel);
        image.Set("size", (float)size);
        image.Set("pixel", pixel);
        image.Set("light", (float)contrast / 2);
        image.Set("angle", (float)(orientation * 2 * Math.PI));
    }

    /// <inheritdoc cref="Gabor.Hide"/>
    public void Hide() => Show(Shown.Size, 0, 0);

    /// <summary>
    /// Moves the middle to where the display's pixels lie alike on all four sides of it, so that the gap is as open in each direction: onto
    /// a pixel if the gap is an odd number of them wide, and else between them.
    /// </summary>
    private void PlaceOnPixels(float pixel, double gap)
    {
        Node.Position = default;
        var onPixel = new Vector2(Math.Round(gap) % 2 == 1 ? 0.5f : 0);
        Node.WorldPosition = (Vector2.Round(Node.WorldPosition / pixel - onPixel) + onPixel) * pixel;
    }
}
