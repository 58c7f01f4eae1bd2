using System.Numerics;
using Quarl.Host;

namespace Brisel.Tasks.Vision.Tests;

public sealed class RingTests
{
    /// <summary>Where one gap was more open than the others, the test would measure directions in place of eyes.</summary>
    [Fact]
    public void A_ring_looks_the_same_in_each_direction_at_every_size()
    {
        const int height = 400;
        using var host = new HeadlessHost(640, height);
        LandoltCStim ring = null!;
        host.Show(root => ring = new(root.Add("Room").At(Align.Center, new(1.3f, 2.9f), new(900)).OnMeanLight()));
        var scale = host.Engine.Screen.Scale;
        for (var size = 5f; size < 50; size *= 1.12f)
        {
            var upright = Look(size, 0);
            Assert.InRange(upright.Max(), 240, 255);
            for (var side = 1; side < 4; side++)
            {
                // The screen's own noise is a step up or down.
                Assert.All(Look(size, side).Zip(upright), pixel => Assert.InRange(pixel.First - pixel.Second, -2, 2));
            }
        }

        // The pixels around the middle, turned back.
        int[] Look(float size, int side)
        {
            ring.Show(size / scale, 1, side / 4.0);
            host.StepFrame();
            using var picture = host.Picture();
            var middle = ring.Node.WorldPosition * scale;
            var first = new Vector2(MathF.Floor(middle.X) + 0.5f) - new Vector2(middle.X);
            var reach = (int)size;
            return
            [
                .. from x in Enumerable.Range(-reach, 2 * reach)
                   from y in Enumerable.Range(-reach, 2 * reach)
                   let place = middle + Vector2.Transform(first + new Vector2(x, y), Matrix3x2.CreateRotation(side * MathF.PI / 2))
                   select (int)picture.GetPixel((int)place.X, (int)(height - place.Y)).Red,
            ];
        }
    }
}
