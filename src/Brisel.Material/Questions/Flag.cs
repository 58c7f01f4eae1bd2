/*
 * Draws flags from plain coloured outlines and turns each into a JPEG for the quiz. The list of
 * flags is built once, by helpers that turn colours and measures into SVG path data for stripes,
 * crosses, discs and stars. ToJpeg then paints a flag's shapes one over the other on a grey
 * ground. The outlines share one system of coordinates, 300 by 200 with y growing downwards. A
 * flag's position in the list also gives the number of its picture, which ties the pictures to the
 * questions.
 */
using Quarl.Host;
using SkiaSharp;

namespace Brisel.Material;

/// <summary>A flag that plain shapes can show.</summary>
/// <param name="Level">How few people know it, from 1 to 15.</param>
/// <param name="Shapes">Their colours and outlines, from the hindmost, on a cloth of 300 by 200.</param>
internal sealed record Flag(string Country, int Level, params (string Color, string Outline)[] Shapes)
{
    /// <summary>
    /// Units of the outlines, not pixels. Many outlines, the cloth and the stripes among them,
    /// spell out 300 and 200 themselves, so a change here alone would make them disagree with the
    /// size of the picture.
    /// </summary>
    private const int Width = 300, Height = 200, Margin = 20;
    /// <summary>
    /// The first shape of flags that aren't built on stripes; stripes cover the whole field by
    /// themselves.
    /// </summary>
    private const string Cloth = "M0 0 H300 V200 H0 Z";

    /// <summary>
    /// The order matters: QuizQuestions numbers files and questions by position, from 1. A flag
    /// inserted in the middle renumbers those after it, so pictures and questions must then be
    /// written anew together. Names have a small "the" where "This is the flag of …" needs it;
    /// Capitalize raises it in the choices.
    /// </summary>
    public static Flag[] All { get; } =
    [
        new("France", 1, Upright("0055A4 FFFFFF EF4135")),
        new("Germany", 1, Lying("000000 DD0000 FFCE00")),
        new("Japan", 1, ("FFFFFF", Cloth), ("BC002D", Disc(150, 100, 60))),
        new("the United States", 1, [
            .. Lying("B22234 FFFFFF B22234 FFFFFF B22234 FFFFFF B22234 FFFFFF B22234 FFFFFF B22234 FFFFFF B22234"),
            ("3C3B6E", "M0 0 H120 V107.7 H0 Z"),
            ("FFFFFF", string.Concat(
                from row in Enumerable.Range(1, 9)
                from column in Enumerable.Range(1, 11)
                where (row + column) % 2 == 0
                select Star(column * 10, row * 10.77, 4.4))),
        ]),
        new("Italy", 2, Upright("008C45 F4F9FF CD212A")),
        new("Switzerland", 2, ("DA291C", Cloth), ("FFFFFF", "M130 40 H170 V80 H210 V120 H170 V160 H130 V120 H90 V80 H130 Z")),
        new("Sweden", 2, ("006AA7", Cloth), ("FECC02", Cross(40))),
        new("China", 2, ("EE1C25", Cloth), ("FFFF00", Star(50, 50, 30)
            + Star(100, 20, 10, 23) + Star(120, 40, 10, 46) + Star(120, 70, 10, 0) + Star(100, 90, 10, 21))),
        new("Ireland", 3, Upright("169B62 FFFFFF FF883E")),
        new("Denmark", 3, ("C8102E", Cloth), ("FFFFFF", Cross(28))),
        new("the Netherlands", 3, Lying("AD1D25 FFFFFF 1E4785")),
        new("Belgium", 3, Upright("000000 FDDA24 EF3340")),
        new("Russia", 3, Lying("FFFFFF 0039A6 D52B1E")),
        new("Finland", 3, ("FFFFFF", Cloth), ("002F6C", Cross(48))),
        new("Ukraine", 3, Lying("0057B7 FFDD00")),
        new("Israel", 3, ("FFFFFF", Cloth), ("0038B8", "M0 22 H300 V50 H0 Z M0 150 H300 V178 H0 Z "
            + "M150 62 L183 119 H117 Z M150 74 L127.4 113 H172.6 Z M150 138 L117 81 H183 Z M150 126 L172.6 87 H127.4 Z")),
        new("Poland", 4, Lying("FFFFFF DC143C")),
        new("Norway", 4, ("BA0C2F", Cloth), ("FFFFFF", Cross(48)), ("00205B", Cross(24))),
        new("Austria", 4, Lying("C8102E FFFFFF C8102E")),
        new("Turkey", 4, ("E30A17", Cloth), ("FFFFFF", Disc(105, 100, 50)), ("E30A17", Disc(117, 100, 40)),
            ("FFFFFF", Star(174, 100, 25, -18))),
        new("Vietnam", 4, ("DA251D", Cloth), ("FFFF00", Star(150, 100, 60))),
        new("Jamaica", 4, ("009B3A", Cloth), ("000000", "M0 0 L150 100 L0 200 Z M300 0 L150 100 L300 200 Z"),
            ("FED100", "M0 0 H28 L300 181 V200 H272 L0 19 Z"), ("FED100", "M300 0 H272 L0 181 V200 H28 L300 19 Z")),
        new("Iceland", 5, ("02529C", Cloth), ("FFFFFF", Cross(44)), ("DC1E35", Cross(22))),
        new("Cuba", 5, [
            .. Lying("002A8F FFFFFF 002A8F FFFFFF 002A8F"), ("CF142B", "M0 0 L173 100 L0 200 Z"), ("FFFFFF", Star(58, 100, 33)),
        ]),
        new("Czechia", 5, [.. Lying("FFFFFF D7141A"), ("11457E", "M0 0 L150 100 L0 200 Z")]),
        new("Hungary", 5, Lying("CD2A3E FFFFFF 436F4D")),
        new("Colombia", 5, ("FCD116", Cloth), ("003893", "M0 100 H300 V150 H0 Z"), ("CE1126", "M0 150 H300 V200 H0 Z")),
        new("Nigeria", 5, Upright("008751 FFFFFF 008751")),
        new("Chile", 6, [.. Lying("FFFFFF D52B1E"), ("0039A6", "M0 0 H100 V100 H0 Z"), ("FFFFFF", Star(50, 50, 25))]),
        new("Thailand", 6, ("A51931", Cloth), ("F4F5F8", "M0 33.3 H300 V166.7 H0 Z"), ("2D2A4A", "M0 66.7 H300 V133.3 H0 Z")),
        new("Romania", 6, Upright("002B7F FCD116 CE1126")),
        new("Bulgaria", 6, Lying("FFFFFF 00966E D62612")),
        new("Bangladesh", 7, ("006A4E", Cloth), ("F42A41", Disc(135, 100, 66))),
        new("Estonia", 7, Lying("0072CE 000000 FFFFFF")),
        new("Lithuania", 7, Lying("FDB913 006A44 C1272D")),
        new("Somalia", 8, ("4189DD", Cloth), ("FFFFFF", Star(150, 100, 55))),
        new("Ghana", 8, [.. Lying("CE1126 FCD116 006B3F"), ("000000", Star(150, 100, 33))]),
        new("Senegal", 9, [.. Upright("00853F FDEF42 E31B23"), ("00853F", Star(150, 100, 33))]),
        new("Armenia", 9, Lying("D90012 0033A0 F2A800")),
        new("Laos", 10, ("CE1126", Cloth), ("002868", "M0 50 H300 V150 H0 Z"), ("FFFFFF", Disc(150, 100, 40))),
        new("Botswana", 10, ("75AADB", Cloth), ("FFFFFF", "M0 75 H300 V125 H0 Z"), ("000000", "M0 83.3 H300 V116.7 H0 Z")),
        new("Madagascar", 11, [.. Lying("FC3D32 007E3A"), ("FFFFFF", "M0 0 H100 V200 H0 Z")]),
        new("Gabon", 12, Lying("009E60 FCD116 3A75C4")),
        new("Mauritius", 13, Lying("EA2839 1A206D FFD500 00A551")),
        new("Palau", 14, ("4AADD6", Cloth), ("FFDE00", Disc(131, 100, 60))),
    ];

    public byte[] ToJpeg()
    {
        // Pixels per unit: (300 + 2 * 20) * 4 by (200 + 2 * 20) * 4 makes 1360 by 960.
        const int Scale = 4;
        using var picture = new Picture((Width + 2 * Margin) * Scale, (Height + 2 * Margin) * Scale);
        using var paint = new SKPaint { IsAntialias = true };
        picture.Draw(canvas =>
        {
            // White flags need something to stand out from.
            canvas.Clear(new(0xC9, 0xD1, 0xD7));
            // Scaling comes first, so that the margin counts in units of the cloth: its corner 0 0
            // lands on pixel 80 80. The other way round, it would land on 20 20.
            canvas.Scale(Scale);
            canvas.Translate(Margin, Margin);
            foreach (var (color, outline) in Shapes)
            {
                // Filling depends on the direction of the outlines. Where they run the same way,
                // as the two bars of a cross do, their overlap stays filled; where an inner one
                // runs the other way, as in the triangles of Israel's flag, it cuts a hole.
                using var path = SKPath.ParseSvgPathData(outline);
                paint.Color = SKColor.Parse(color);
                canvas.DrawPath(path, paint);
            }
        });
        return picture.ToJpeg();
    }

    /// <summary>
    /// From left to right: three colours give stripes from 0 to 100, 100 to 200 and 200 to 300.
    /// </summary>
    private static (string, string)[] Upright(string colors) => Stripes(colors, Width, (from, to) => $"M{from} 0 H{to} V200 H{from} Z");

    /// <summary>
    /// From the top down: thirteen colours give stripes 200 / 13 = 15.38 high, so the seventh ends
    /// at 107.7, as does the blue field of the United States.
    /// </summary>
    private static (string, string)[] Lying(string colors) => Stripes(colors, Height, (from, to) => $"M0 {from} H300 V{to} H0 Z");

    private static (string, string)[] Stripes(string colors, double length, Func<double, double, string> outline)
    {
        var list = colors.Split(' ');
        // A stripe's end and the next one's beginning come from the same calculation, so they meet
        // without a gap.
        return [.. list.Select((color, index) => (color, outline(index * length / list.Length, (index + 1) * length / list.Length)))];
    }

    /// <summary>A cross whose upright stands nearer to the mast.</summary>
    private static string Cross(double width) =>
        $"M0 {100 - width / 2} H300 V{100 + width / 2} H0 Z M{108 - width / 2} 0 H{108 + width / 2} V200 H{108 - width / 2} Z";

    /// <summary>
    /// Two half circles, because an SVG arc that ends where it begins draws nothing. Disc(150, 100,
    /// 60) goes from 90 100 to 210 100 and back.
    /// </summary>
    private static string Disc(double x, double y, double radius) =>
        $"M{x - radius} {y} a{radius} {radius} 0 1 0 {2 * radius} 0 a{radius} {radius} 0 1 0 {-2 * radius} 0 Z";

    /// <param name="turn">By how many degrees it is turned to the right.</param>
    private static string Star(double x, double y, double radius, double turn = 0)
    {
        // Tips and notches take turns, 36 degrees apart. Star(150, 100, 60) begins with the tip
        // 150 40, then the notch 163.47 81.46.
        var corners = Enumerable.Range(0, 10).Select(corner =>
        {
            // Angles count clockwise from the top, hence the sine for x and the cosine,
            // subtracted, for y.
            var (sine, cosine) = double.SinCos(double.DegreesToRadians(turn + 36 * corner));
            // At 0.382 of the radius, the notches lie on the straight lines between tips, as in a
            // regular five-pointed star.
            var reach = corner % 2 == 0 ? radius : radius * 0.382;
            return $"{x + reach * sine:0.##} {y - reach * cosine:0.##}";
        });
        return $"M{string.Join(" L", corners)} Z";
    }
}
