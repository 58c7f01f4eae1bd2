/*
 * Builds a page under the field that shows the same shape as patches and as a drawn outline, which
 * fade in and out in turn. The constructor lays both into centred nodes of the same size, and
 * hands their groups to Alternation, which sets the opacities in each frame. ContourImage draws
 * the curves. ContourPanel.Guide compares taps with Bounds and calls Close to remove the page.
 */
using System.Numerics;
using Quarl.Host;
using SkiaSharp;

namespace Brisel.Tasks.Vision;

/// <summary>The page that says what to look for: the outline of the shape and its patches appear in turn.</summary>
internal sealed class ContourGuide
{
    private const float Size = 760;
    private const double PatchContrast = 0.5;

    private readonly Node page;

    public ContourGuide(Node field, Contour contour, IEnumerable<CurvePoint> points, float patchSize, string title, string bottom)
    {
        page = field.Add("Guide").Fill();
        page.Add("Title").Anchor(new(0, 1), Vector2.One, new(Theme.Edge, -340), new(-Theme.Edge, -Theme.Edge)).Add(TextOf(title));
        page.Add("Bottom").Anchor(Vector2.Zero, new(1, 0), new(Theme.Edge, Theme.Edge), new(-Theme.Edge, 340)).Add(TextOf(bottom));

        var patches = page.Add("Patches").At(Align.Center, default, new(Size));
        foreach (var point in points)
        {
            var patch = new FieldPatch(default, orientation: ContourLayout.GetOrientation(point.Tangent));
            // Places run from -1 to 1 over the square, so (1, 0) lies 380 to the right of its
            // middle. PointAt must keep the same scale, or the outline won't lie on the patches.
            patches.AddGabor(patch, patchSize, PatchContrast).Position = point.Place * Size / 2;
        }
        var outline = page.Add("Outline").At(Align.Center, default, new(Size)).Add(new ContourImage { Contour = contour, CatchesPointer = false });
        page.Add(new Alternation { One = patches.Add<Group>(), Other = outline.Node.Add<Group>() });
        Bounds = new(field.Size / 2, new(Size / 2));
    }

    /// <summary>Where a tap begins the task.</summary>
    public Bounds Bounds { get; }

    public void Close() => page.Destroy();

    private static Label TextOf(string text) => new() { Text = text, Size = Theme.HeadingSize, SmallestSize = 40, Bold = true, Alignment = Align.Center };

    /// <summary>Lets two things come and go, one while the other is away.</summary>
    private sealed class Alternation : Component
    {
        private const double Period = 3;

        /// <summary>
        /// Counting from the start makes the cycle begin with Other fully visible.
        /// </summary>
        private double began;

        public required Group One { get; init; }

        public required Group Other { get; init; }

        protected override void OnStarted() => began = Time.Now;

        protected override void OnFrame()
        {
            // Rises from 0 to 1 in 1.5 seconds and is back at 0 after 3. The two opacities add up
            // to 1.
            One.Opacity = (float)(0.5 - 0.5 * Math.Cos(2 * Math.PI * (Time.Now - began) / Period));
            Other.Opacity = 1 - One.Opacity;
        }
    }

    /// <summary>The outline of a shape, as large as its node.</summary>
    private sealed class ContourImage : Graphic
    {
        private const int Steps = 128;

        private readonly SKPaint paint = new() { IsAntialias = true, IsStroke = true, StrokeWidth = 6, StrokeCap = SKStrokeCap.Round };

        public required Contour Contour { get; init; }

        protected override void Draw(SKCanvas canvas, SKSize size, float opacity)
        {
            paint.ColorF = Color.Black.WithAlpha(opacity);
            using var path = new SKPathBuilder();
            for (var curve = 0; curve < Contour.CurveCount; curve++)
            {
                // Steps + 1 points take in both ends of the curve, t = 0 and t = 1.
                path.AddPoly([.. Enumerable.Range(0, Steps + 1).Select(i => PointAt(curve, (double)i / Steps))], Contour.IsClosed);
            }
            using var lines = path.Detach();
            canvas.DrawPath(lines, paint);

            SKPoint PointAt(int curve, double t)
            {
                var place = Contour.At(curve, t).Place;
                // The canvas counts y downwards, hence the minus: (0, 1) becomes the middle of the
                // upper edge.
                return new((1 + place.X) * size.Width / 2, (1 - place.Y) * size.Height / 2);
            }
        }
    }
}
