/*
 * Turns a FieldPatch into a node in a field. Add chooses by the patch's type between two pixel
 * programs, one for clouds and streaks and one for outlined shapes, and a Gabor for stripes and
 * blobs; it then moves the node so that its middle lies on the patch's centre. The public AddGabor
 * also works without a field and leaves the stripes in the middle of their parent. What a patch
 * lacks is null, and the choice of branch decides which of these values may be read.
 */
using Quarl.Host;

namespace Brisel.Tasks.Vision;

/// <summary>Draws the patches of a field, and what can lie between them.</summary>
internal static class FieldPictures
{
    /// <summary>A broad patch has as many stripes in sight again as the others.</summary>
    private const float Broad = 1.5f;

    /// <summary>Clouds: chance at the corners of a grid, and smooth slopes in between. Streaks are clouds that were drawn out.</summary>
    private static readonly PixelProgram Clouds = new($$"""
        uniform float size;
        uniform float angle;
        uniform float cells;
        uniform float streaks;
        uniform float2 seed;

        {{PixelProgram.Chance}}

        float cloud(float2 p) {
            float2 corner = floor(p);
            float2 f = fract(p);
            float2 s = f * f * (3 - 2 * f);
            return mix(
                mix(chance(corner, seed), chance(corner + float2(1, 0), seed), s.x),
                mix(chance(corner + float2(0, 1), seed), chance(corner + 1, seed), s.x), s.y);
        }

        half4 main(float2 place) {
            float2 d = place / size - 0.5;
            float2 p = float2(d.x * cos(angle) - d.y * sin(angle), d.x * sin(angle) + d.y * cos(angle)) * cells + 64;
            float value = streaks > 0 ? (cloud(p) + cloud(p * float2(4, 0.25))) / 2 : cloud(p);
            float light = {{FieldPatch.FullContrast / 2}} * (2 * value - 1);
            return half4(half3(light * smoothstep(0.45, 0.35, length(d))), 0);
        }
        """);

    /// <summary>
    /// The outline of a regular polygon. The direction of each pixel is folded into one sector, so
    /// that a single straight side serves for the whole shape, with corners 0.35 of the size from
    /// the middle. Four corners make sectors of 90 degrees and sides 0.35 * cos(45°), or about
    /// 0.25, away. The line is full up to 0.03 from the side and gone at 0.06.
    /// </summary>
    private static readonly PixelProgram Shapes = new($$"""
        uniform float size;
        uniform float angle;
        uniform float corners;
        uniform float polarity;

        half4 main(float2 place) {
            float2 d = place / size - 0.5;
            float part = 6.2831853 / corners;
            float side = mod(atan(-d.y, d.x) - angle, part) - part / 2;
            float away = abs(length(d) * cos(side) - 0.35 * cos(part / 2));
            return half4(half3({{FieldPatch.FullContrast / 2}} * polarity * smoothstep(0.06, 0.03, away)), 0);
        }
        """);

    /// <param name="size">How wide a patch is.</param>
    public static void Add(this Node field, FieldPatch patch, float size)
    {
        // The last branch is for the two striped types; a type whose patch has no orientation
        // would throw there. Blobs have none and so go straight to the overload that takes
        // features.
        var node = patch.Type switch
        {
            DistractorType.Noise or DistractorType.TunedNoise or DistractorType.ScratchyNoise or DistractorType.ScratchyNoise_Matched =>
                field.Add(Clouds, size, image =>
                {
                    // Orientation counts in multiples of π: 0.5 becomes a quarter turn. Plain
                    // clouds have none and stay unturned.
                    image.Set("angle", (float)((patch.Orientation ?? 0) * Math.PI));
                    image.Set("cells", (float)(patch.SpatialFrequency ?? 3));
                    // Streaky patches are recognised by their missing frequency, so giving them
                    // one would turn them into plain clouds.
                    image.Set("streaks", patch.SpatialFrequency is null ? 1 : 0);
                    // Drawn at each call, so the same patch added twice gets different clouds.
                    image.Set("seed", Chance.Shared.NextSingle(), Chance.Shared.NextSingle());
                }),
            DistractorType.Shape_All or DistractorType.Shape_A or DistractorType.Shape_B =>
                field.Add(Shapes, size, image =>
                {
                    // The constructor of the patch sets orientation and corners for just these
                    // three types, so neither is null here.
                    image.Set("angle", (float)(patch.Orientation!.Value * Math.PI));
                    image.Set("corners", patch.Corners!.Value);
                    image.Set("polarity", patch.IsPositive ? 1 : -1);
                }),
            // A blob is a patch with a single stripe.
            DistractorType.Gaussian => field.AddGabor(new(FieldPatch.FullContrast, 0, patch.IsPositive ? 0.25 : 0.75, 0), size),
            _ => field.AddGabor(patch, size, FieldPatch.FullContrast),
        };
        // Gabors come back centred in the field, so the anchor changes here. The node keeps its
        // own size, since a broad patch is larger than the size passed in.
        node.At(Align.LowerLeft, patch.Centre, node.Size);
    }

    /// <summary>Adds a patch of stripes in the middle of a node.</summary>
    public static Node AddGabor(this Node parent, FieldPatch patch, float size, double contrast)
    {
        // Size and frequency grow together, which keeps the stripes as wide as in other patches:
        // 3.75 cycles across 1.5 sizes are the same as 2.5 across one.
        var widened = patch.Type == DistractorType.BroadGabor ? Broad : 1;
        return parent.AddGabor(
            new(contrast, patch.Orientation!.Value, patch.Offset!.Value, patch.SpatialFrequency!.Value * widened), size * widened);
    }

    private static Node AddGabor(this Node parent, GaborFeatures features, float size)
    {
        var gabor = new Gabor(parent);
        gabor.Node.At(Align.Center, default, new(size));
        gabor.Show(features);
        return gabor.Node;
    }

    private static Node Add(this Node field, PixelProgram program, float size, Action<ProgrammedImage> set)
    {
        var image = field.Add($"{nameof(FieldPatch)}").Add(new ProgrammedImage { Program = program, CatchesPointer = false });
        image.Node.Size = new(size);
        // The programs divide by this to get from 0 to 1 across the patch, so it has to equal the
        // node's width.
        image.Set("size", size);
        set(image);
        return image.Node;
    }
}
