using Quarl.Host;

namespace Brisel.Tasks.Vision;

/// <summary>Noise that adds to the light: each grain, two virtual pixels wide, has any value between plus and minus the contrast.</summary>
public sealed class NoiseZone : Component
{
    private static readonly PixelProgram Program = new($$"""
        uniform float contrast;
        uniform float2 middle;
        uniform float reach;
        uniform float2 seed;

        {{PixelProgram.Chance}}

        half4 main(float2 place) {
            float light = 0.5 * contrast * (2 * chance(floor(place / 2), seed) - 1);
            return half4(half3(distance(place, middle) < reach ? light : 0), 0);
        }
        """);

    private readonly ProgrammedImage image;
    private readonly bool isRound;

    /// <summary>Adds a zone without noise to a node.</summary>
    /// <param name="isRound">A disc, as wide as the node, in place of the whole node.</param>
    public NoiseZone(Node parent, bool isRound = false)
    {
        this.isRound = isRound;
        parent.Add("Noise").Add(this);
        image = Node.Add(new ProgrammedImage { Program = Program, CatchesPointer = false });
        Hide();
    }

    /// <summary>
    /// Gets ready for a trial. One with noise has it in all its pictures, so that the one that shows it takes no longer to draw than the
    /// others. One without has it in none, since it takes longer than a patch.
    /// </summary>
    public void Prepare(double contrast) => Node.Active = contrast > 0;

    /// <summary>Shows noise that nobody has seen before.</summary>
    public void Show(double contrast)
    {
        image.Set("contrast", (float)contrast);
        image.Set("middle", Node.Width / 2, Node.Height / 2);
        image.Set("reach", isRound ? Node.Width / 2 : Node.Width + Node.Height);
        image.Set("seed", Chance.Shared.NextSingle(), Chance.Shared.NextSingle());
    }

    /// <inheritdoc cref="Gabor.Hide"/>
    public void Hide() => Show(0);
}
