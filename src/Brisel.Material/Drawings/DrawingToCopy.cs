using Quarl.Host;

namespace Brisel.Material;

/// <summary>A figure of lines that people copy with a pen.</summary>
public static class DrawingToCopy
{
    public static byte[] ToPng()
    {
        using var picture = VectorPicture.Load(typeof(DrawingToCopy).Assembly, nameof(DrawingToCopy)).ToPicture(1600, 1200);
        return picture.ToPng();
    }
}
