using Quarl.Host;

namespace Brisel.Tasks.Vision;

/// <summary>Light from 0, which is black, to 1, which is white. Stimuli add to the mean or take from it.</summary>
public static class Light
{
    /// <summary>Half the light of white.</summary>
    public static readonly Color Mean = ToColor(0.5);

    /// <summary>The grey that has so much light, as the screen encodes it.</summary>
    public static Color ToColor(double light) => Color.Gray(
        (float)(light <= 0.0031308 ? 12.92 * light : 1.055 * Math.Pow(light, 1 / 2.4) - 0.055));

    /// <summary>Puts everything in a node on the mean, in linear light.</summary>
    public static Node OnMeanLight(this Node node)
    {
        node.Add<LinearLight>();
        node.Add(new Box { Tint = Mean });
        return node;
    }
}
