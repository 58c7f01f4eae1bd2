/*
 * Paints one portrait as a PNG from a person, who gives colours, hair and proportions, and an
 * expression, which moves brows, lids and mouth. Paint sets up the picture and its units, and Draw
 * then lays the parts over each other from back to front, so the order of its calls decides what
 * hides what. Most shapes are SVG paths for the right half only, which OnBothSides repeats
 * mirrored at x = 0. Inside clips details to an outline. Changes to the canvas are undone by Save
 * and Restore, except for the person's width, which holds for the whole drawing.
 */
using Quarl.Host;
using SkiaSharp;

namespace Brisel.Material;

/// <summary>Draws a head and shoulders from flat shapes. The face's middle is at 0, y goes downwards.</summary>
internal sealed class Portrait(SKCanvas canvas, Person person, Expression expression)
{
    /// <summary>The picture's size and its middle in these units, and how many pixels make one.</summary>
    private const float Width = 640, Height = 740, Left = 320, Top = 318, Scale = 1.5f;

    private static readonly SKColor Paper = new(0xDF, 0xE6, 0xEA);
    private static readonly SKColor Gold = new(0xE3, 0xB4, 0x4C);
    private static readonly SKColor Frame = new(0x2E, 0x33, 0x3A);
    private static readonly SKColor White = new(0xFB, 0xFA, 0xF7);
    private static readonly SKColor Palate = new(0x5A, 0x1A, 0x20);
    private static readonly SKColor Tongue = new(0xC2, 0x5A, 0x60);

    /// <summary>
    /// The colours of skin, lips and brows are mixed from the person's own, so they suit every skin
    /// and hair without a table of their own.
    /// </summary>
    private readonly SKColor shade = Mix(person.Skin, new(0x20, 0x00, 0x00), 0.17f);
    private readonly SKColor line = Mix(person.Skin, new(0x1A, 0x06, 0x04), 0.46f);
    private readonly SKColor lips = Mix(person.Skin, new(0xB0, 0x32, 0x3C), person.Woman ? 0.55f : 0.3f);
    private readonly SKColor brows = Mix(person.HairColor, new(0x1A, 0x10, 0x0C), 0.42f);

    /// <summary>
    /// The picture has 960 by 1110 pixels. As the scale is set before the shift, Left and Top count
    /// in units: x runs from -320 to 320 and y from -318 to 422.
    /// </summary>
    public static byte[] Paint(Person person, Expression expression)
    {
        using var picture = new Picture((int)(Width * Scale), (int)(Height * Scale));
        picture.Draw(canvas =>
        {
            canvas.Scale(Scale);
            canvas.Translate(Left, Top);
            new Portrait(canvas, person, expression).Draw();
        });
        return picture.ToPng();
    }

    private void Draw()
    {
        canvas.Clear(Paper);
        // Widens or narrows everything that follows about the face's middle, shoulders and hair
        // included. It isn't restored, as nothing is drawn after this portrait.
        canvas.Scale(person.Width, 1);
        var hair = person.Hair.Cloth ? person.Clothes : person.HairColor;
        // The back of the hair comes first, so that shoulders and head cover its middle.
        Fill(Mix(hair, SKColors.Black, 0.12f), person.Hair.Back);
        DrawShoulders();
        DrawHead();
        OnBothSides(DrawEye);
        OnBothSides(_ => DrawCreases());
        DrawNose();
        // The beard must come before the mouth, because a full one also fills the place where the
        // mouth lies.
        DrawBeard();
        DrawMouth();
        using (var front = Path(person.Hair.Front))
        {
            Fill(hair, front);
            Inside(front, () => Stroke(Darker(hair), 4, person.Hair.Strands));
        }
        // Brows come after the front hair, so that a fringe can't hide what they express.
        OnBothSides(_ => DrawBrow());
        if (!person.Glasses) return;
        OnBothSides(_ => Stroke(Frame, 6, "M116 -30 h-84 q-10 0 -10 12 q2 52 44 52 q56 0 60 -50 q0 -14 -10 -14 Z M126 -16 L154 -24"));
        // The bridge is symmetric already and is drawn once, outside the mirroring.
        Stroke(Frame, 6, "M-22 -14 q22 -12 44 0");
    }

    private void DrawShoulders()
    {
        OnBothSides(_ => Fill(person.Clothes, "M0 500 L0 252 L84 252 C104 272 140 282 190 298 C290 330 326 380 330 500 Z"));
        // The opening continues the neck's outline from (90, 258) to the middle and so decides how
        // much skin is seen. The edge is the seam stroked along it, or for a shirt the line down
        // the front.
        var (opening, edge) = person.Collar switch
        {
            Collar.Round => ("C79 297 40 316 0 316", "M90 258 C79 297 40 316 0 316"),
            Collar.Pointed => ("L0 376", "M90 258 L0 376"),
            _ => ("L0 330", "M0 330 L0 500"),
        };
        OnBothSides(_ =>
        {
            Fill(person.Skin, $"M0 130 L68 130 C66 200 70 236 90 258 {opening} Z");
            // The chin's shadow on the neck. Its side is exactly the first half of the neck's
            // curve above, split at (70.75, 212), so a change to that curve must be repeated here.
            // The head, drawn later, covers all down to 208 at the middle.
            Fill(shade, "M0 130 L68 130 C67 165 67.5 191.5 70.75 212 C48 234 24 242 0 242 Z");
            Stroke(Darker(person.Clothes), 8, edge);
            if (person.Collar != Collar.Shirt) return;
            Fill(Mix(person.Clothes, SKColors.White, 0.35f), "M82 240 C98 254 110 268 114 284 L62 356 L0 326 Z");
        });
    }

    private void DrawHead()
    {
        using var head = OutlineHead();
        OnBothSides(_ =>
        {
            // Ears come before the head, which then covers their inner edge.
            Fill(person.Skin, "M146 -20 C184 -40 186 44 146 58 Z");
            Stroke(shade, 5, "M154 -6 C170 -8 168 24 154 34");
            if (person.Earrings) Circle(Gold, 158, 66, 8);
        });
        Fill(person.Skin, head);
        Inside(head, () =>
        {
            // Shade on the right side alone, so it stands outside OnBothSides. It reaches beyond
            // the head and relies on the clip.
            Fill(shade.WithAlpha(110), "M160 -230 L160 230 L0 230 C90 190 118 90 122 10 C124 -90 110 -170 60 -230 Z");
            OnBothSides(_ => Fill(lips.WithAlpha((byte)(person.Woman ? 60 : 34)), "M50 62 a34 24 0 1 0 68 0 a34 24 0 1 0 -68 0 Z"));
        });
    }

    private SKPath OutlineHead()
    {
        var jaw = person.Jaw;
        // The jaw's point has its handles at 28 to either side, nearly on one straight line, so
        // that cheek and chin join without a corner. A jaw of 104 gives (132, 90), (104, 136) and
        // (76, 180).
        return Path(
            $"M0 -215 C95 -215 152 -150 152 -40 C152 40 {jaw + 28} 90 {jaw} 136 C{jaw - 28} 180 42 208 0 208 " +
            $"C-42 208 {28 - jaw} 180 {-jaw} 136 C{-jaw - 28} 90 -152 40 -152 -40 C-152 -150 -95 -215 0 -215 Z");
    }

    private void DrawEye(int side)
    {
        // The factors make up for the curve's sag: lids of 17 and 15 put the handles at -25.5 and
        // -24, and the curve's middle then lies at about -18.
        var (inner, outer) = expression.Lid;
        // A curve stays below its handles.
        var lid = $"M32 4 C38 {-inner * 1.5f} 88 {-outer * 1.6f} 106 -2";
        // Runs along the upper lid and back along the lower one. The iris is clipped to this
        // shape, so that a lowered lid covers part of it.
        using var opening = Path($"{lid} C92 {expression.LowerLid * 1.35f} 50 {expression.LowerLid * 1.5f} 32 4 Z");
        Fill(White, opening);
        Inside(opening, () =>
        {
            var y = expression.Gaze - 3;
            Circle(person.Eyes, 69, y, 15.5f);
            // Taking the side off moves the gleam to the left in both eyes: to x = 64 in the right
            // one, and in the mirrored one to 74, which is -74 in the picture.
            Circle(new(0x17, 0x12, 0x10), 69, y, 7.5f);
            // The light comes from one side.
            Circle(White, 69 - side * 5, y - 5, 3.6f);
        });
        var lashes = Mix(line, SKColors.Black, 0.55f);
        // The lid's path is open, so this strokes the upper edge alone.
        Stroke(lashes, person.Woman ? 7 : 5, lid);
        if (person.Woman) Stroke(lashes, 4, "M104 -3 L116 -11");
        // The fold above the eye is reckoned from the same lid heights and therefore moves with
        // the lid.
        Stroke(
            line.WithAlpha(110), 3, $"M36 {-inner * 1.1f - 10} C52 {-inner * 1.25f - 13} 88 {-outer * 1.3f - 13} 106 {-outer * 0.5f - 8}");
    }

    private void DrawBrow()
    {
        var x = 30 - expression.Frown;
        var thickness = person.Woman ? 11 : 16;
        // Smaller is higher: an inner end of 28 comes down to -18, and one of -38 goes up to -84.
        // A frown of 14 moves the start from 30 to 16, nearer to the nose.
        var inner = expression.Brow.Inner - 46;
        var middle = expression.Brow.Middle - 70;
        Fill(
            brows,
            $"M{x} {inner} Q{x + 44} {middle} 118 {expression.Brow.Outer - 42} " +
            $"Q{x + 44} {middle + thickness * 1.5f} {x + 2} {inner + thickness} Q{x - 5} {inner + thickness / 2} {x} {inner} Z");
    }

    private void DrawCreases()
    {
        var faint = line.WithAlpha(120);
        switch (expression.Creases)
        {
            case Creases.Cheeks:
                Stroke(faint, 4, "M46 74 C66 84 84 96 92 116");
                Stroke(faint, 3, "M44 24 C60 32 84 30 98 20 M118 4 L132 -2 M118 12 L131 14");
                break;
            case Creases.Frown:
                Stroke(line.WithAlpha(170), 4, "M9 -62 C13 -48 11 -36 8 -26");
                Stroke(faint, 4, "M36 70 C54 80 62 92 66 106");
                break;
            case Creases.Forehead:
                Stroke(faint, 4, "M2 -115 C20 -119 40 -116 58 -110 M2 -131 C16 -134 30 -132 42 -128");
                break;
        }
        // Raised cheeks have already drawn a line under the eye, and a second one would run across
        // it.
        if (person.Age != Age.Young && expression.Creases != Creases.Cheeks) Stroke(faint, 3, "M42 25 C56 34 78 34 92 26");
        if (person.Age != Age.Old) return;
        Stroke(faint, 3, "M1.5 -147 C30 -151 60 -145 80 -137 M116 10 L130 8 M116 18 L128 24");
        // Cheeks and Frown bring their own fold from nose to mouth, so age adds one for the other
        // two cases alone.
        if (expression.Creases is Creases.None or Creases.Forehead) Stroke(faint, 3, "M40 72 C58 84 68 100 70 118");
    }

    private void DrawNose()
    {
        canvas.Save();
        // Scaling about x = 0 keeps the nose in the middle. Without the Restore below, beard and
        // mouth would be widened too.
        canvas.Scale(person.Nose, 1);
        Fill(shade, "M4 -20 C10 10 14 36 32 58 C34 78 14 82 0 82 C-12 82 -26 80 -28 70 C-10 74 4 72 8 60 C6 30 2 0 4 -20 Z");
        Stroke(line, 4, "M-20 74 C-14 68 -8 74 0 78 C8 74 14 68 20 74");
        canvas.Restore();
    }

    private void DrawBeard()
    {
        var jaw = person.Jaw;
        // Half a beard that goes 8 beyond the jaw and 20 below the chin. Stubble is clipped to the
        // head, while the full beard keeps this overhang.
        var beard =
            $"M0 88 C40 84 70 100 100 96 C130 84 146 50 152 -10 C158 70 {jaw + 24} 120 {jaw + 8} 146 C{jaw - 20} 200 50 228 0 228 Z";
        using var head = OutlineHead();
        switch (person.Beard)
        {
            case Beard.Stubble:
                Inside(head, () => OnBothSides(_ => Fill(brows.WithAlpha(60), beard)));
                break;
            case Beard.Moustache:
                // A smile lifts its ends.
                var end = 126 + Math.Min(0, expression.Corners);
                OnBothSides(_ => Fill(brows, $"M0 90 C18 84 52 {end - 30} 66 {end} C44 {end - 8} 20 112 0 112 Z"));
                break;
            case Beard.Full:
                OnBothSides(_ => Fill(brows, beard));
                break;
        }
    }

    private void DrawMouth()
    {
        const float Middle = 128;
        var half = expression.Mouth;
        // Handles close to the corners make the open mouth nearly rectangular, and those further
        // in make it round.
        var bend = half * (expression.Stretched ? 0.94f : 0.55f);
        var corner = Middle + expression.Corners;
        var upper = Middle + expression.UpperLip;
        var lower = Middle + expression.LowerLip;
        // Runs from the left corner to the right one, and Below runs back, so that the two joined
        // make a closed outline.
        var above = $"C{-bend} {upper} {-half * 0.2f} {upper} 0 {upper} C{half * 0.2f} {upper} {bend} {upper} {half} {corner}";
        string Below(float y) => $"C{bend} {y} {half * 0.3f} {y} 0 {y} C{-half * 0.3f} {y} {-bend} {y} {-half} {corner}";
        Fill(
            lips,
            $"M{-half} {corner} C{-half * 0.6f} {upper - 8} {-half * 0.3f} {upper - 16} {-half * 0.12f} {upper - 13} L0 {upper - 9} " +
            $"L{half * 0.12f} {upper - 13} C{half * 0.3f} {upper - 16} {half * 0.6f} {upper - 8} {half} {corner} {Below(lower + 16)} Z");
        // Equal lips mean a closed mouth, which is a line without teeth or tongue. Both sums start
        // from the same Middle, so equal values in the expression compare as equal here.
        if (upper == lower)
        {
            Stroke(Mix(line, SKColors.Black, 0.3f), 5, $"M{-half} {corner} {above}");
            return;
        }
        using var opening = Path($"M{-half} {corner} {above} {Below(lower)} Z");
        Fill(Palate, opening);
        Inside(opening, () =>
        {
            // The tongue's middle lies on the lower lip, so the clip leaves its upper part. Teeth
            // come later and cover it where they meet.
            Fill(Tongue, $"M-40 {lower} a40 14 0 1 0 80 0 a40 14 0 1 0 -80 0 Z");
            Fill(White, $"M-100 {upper - 90} L100 {upper - 90} L100 {upper + 14} C40 {upper + 20} -40 {upper + 20} -100 {upper + 14} Z");
            if (!expression.Stretched) return;
            Fill(White, $"M-100 {lower - 10} C-40 {lower - 15} 40 {lower - 15} 100 {lower - 10} L100 {lower + 60} L-100 {lower + 60} Z");
        });
    }

    /// <summary>Draws on the right side, and mirrored on the left one.</summary>
    /// <param name="draw">Gets 1 for the right and -1 for the left.</param>
    private void OnBothSides(Action<int> draw)
    {
        foreach (var side in (ReadOnlySpan<int>)[1, -1])
        {
            // Each side gets its own Save, as the mirroring would otherwise add up. What mustn't
            // be mirrored, such as light, has to make up for it with the side it is given.
            canvas.Save();
            canvas.Scale(side, 1);
            draw(side);
            canvas.Restore();
        }
    }

    private void Inside(SKPath outline, Action draw)
    {
        // The clip is set under the matrix that holds now, so a whole outline can be clipped first
        // and mirrored halves drawn within it. The action must undo its own changes to the canvas.
        canvas.Save();
        canvas.ClipPath(outline, SKClipOperation.Intersect, antialias: true);
        draw();
        canvas.Restore();
    }

    private void Fill(SKColor color, string outline)
    {
        using var path = Path(outline);
        Fill(color, path);
    }

    /// <summary>
    /// The path stays the caller's, who may go on to clip with it and has to dispose of it.
    /// </summary>
    private void Fill(SKColor color, SKPath path)
    {
        using var paint = new SKPaint { IsAntialias = true, Color = color };
        canvas.DrawPath(path, paint);
    }

    private void Stroke(SKColor color, float width, string course)
    {
        using var path = Path(course);
        using var paint = new SKPaint
        {
            IsAntialias = true,
            Color = color,
            IsStroke = true,
            StrokeWidth = width,
            StrokeCap = SKStrokeCap.Round,
            StrokeJoin = SKStrokeJoin.Round,
        };
        canvas.DrawPath(path, paint);
    }

    private void Circle(SKColor color, float x, float y, float radius)
    {
        using var paint = new SKPaint { IsAntialias = true, Color = color };
        canvas.DrawCircle(x, y, radius, paint);
    }

    private static SKPath Path(string description) => SKPath.ParseSvgPathData(description);

    private static SKColor Darker(SKColor color) => Mix(color, new(0x14, 0x10, 0x18), 0.25f);

    /// <summary>
    /// A share of 0 gives the first colour and 1 the second. Fractions are cut off: a red of 247
    /// mixed with 32 at 0.17 is 210.45 and becomes 210. The result is opaque, whatever alpha the
    /// colours had.
    /// </summary>
    private static SKColor Mix(SKColor from, SKColor to, float share) => new(
        (byte)(from.Red + (to.Red - from.Red) * share),
        (byte)(from.Green + (to.Green - from.Green) * share),
        (byte)(from.Blue + (to.Blue - from.Blue) * share));
}
