/*
 * Joins corners with straight lines into a path that its caller must dispose; at least one corner
 * is needed, since First throws on an empty sequence.
 */
using SkiaSharp;

namespace Halvard.Tovra.RaradovoDedaz;

internal static class Polyline
{
    public static SKPath Through(IEnumerable<SKPoint> corners, bool closed = false)
    {
        var way = new SKPathBuilder();
        way.MoveTo(corners.First());
        foreach (var corner in corners.Skip(1)) way.LineTo(corner);
        if (closed) way.Close();
        return way.Snapshot();
    }
}
