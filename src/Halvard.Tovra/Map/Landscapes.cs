using Quarl.Host;

namespace Halvard.Tovra;

internal static class Landscapes
{
    /// <summary>Fills a node with the middle of a landscape. What lies beyond shows as well, unless the node is clipped.</summary>
    public static VectorImage AddLandscape(this Node node, VectorPicture picture)
    {
        var image = node.Image(picture, "Landscape");
        image.Node.Add(new FitAspect { Aspect = picture.Size.Width / picture.Size.Height, Cover = true });
        return image;
    }
}
