/*
 * Rebuilds a TrueType file with leaning glyphs. From cuts the file into its tables, SlantGlyphs
 * rewrites glyph data and glyph offsets together, and Assemble lays out a new file. Each glyph
 * goes to SlantOutline, which decodes packed points and writes them back unpacked, or to
 * SlantParts, which moves the parts of a composite. Output grows in a BigEndianWriter, whose
 * length supplies the new glyph offsets.
 */
using System.Buffers.Binary;

namespace Quarl.Host;

/// <summary>
/// Makes an oblique font out of an upright TrueType font that has no italic of its own. The outlines lean; widths,
/// kerning and everything else stay.
/// </summary>
internal static class SlantedFont
{
    /// <summary>How far a point moves right for each unit above the baseline: 9.4 degrees.</summary>
    private const double Slant = 0.1655;

    private const int GlyphHeader = 10;

    /// <summary>
    /// Needs a file that holds a single font with "glyf", "loca" and "head" tables; a missing one
    /// throws KeyNotFoundException.
    /// </summary>
    public static byte[] From(ReadOnlySpan<byte> font)
    {
        // Ordinal order is the order the format wants for its directory, and it lets Assemble go
        // through the tables twice in the same sequence.
        var tables = new SortedDictionary<string, byte[]>(StringComparer.Ordinal);
        for (var i = 0; i < U16(font, 4); i++)
        {
            var entry = font[(12 + 16 * i)..];
            tables[System.Text.Encoding.ASCII.GetString(entry[..4])] = font.Slice((int)U32(entry, 8), (int)U32(entry, 12)).ToArray();
        }

        (tables["glyf"], tables["loca"]) = SlantGlyphs(tables["glyf"], tables["loca"], longOffsets: U16(tables["head"], 50) == 1);
        // SlantGlyphs writes 32-bit offsets, so the format field must say 1. It is set only now
        // because the line above still reads the old format from it.
        BinaryPrimitives.WriteUInt16BigEndian(tables["head"].AsSpan(50), 1);
        return Assemble(font[..12], tables);
    }

    private static (byte[] Glyphs, byte[] Offsets) SlantGlyphs(ReadOnlySpan<byte> glyphs, ReadOnlySpan<byte> offsets, bool longOffsets)
    {
        var (newGlyphs, newOffsets) = (new BigEndianWriter(), new BigEndianWriter());
        // The table has one offset more than there are glyphs: 12 bytes of short offsets are 6
        // entries, so 5 glyphs.
        var count = offsets.Length / (longOffsets ? 4 : 2) - 1;
        for (var i = 0; i < count; i++)
        {
            // Written before the check for emptiness, so that an empty glyph keeps its number and
            // shows as two equal offsets.
            newOffsets.U32((uint)newGlyphs.Length);
            var glyph = glyphs[Offset(offsets, i)..Offset(offsets, i + 1)];
            if (glyph.Length == 0) continue;
            // The box in the header stays as it is: the renderer measures from its left edge to the origin.
            newGlyphs.Bytes(glyph[..GlyphHeader]);
            // A negative count marks a glyph made of other glyphs.
            int contours = I16(glyph, 0);
            if (contours >= 0) SlantOutline(glyph[GlyphHeader..], contours, newGlyphs);
            else SlantParts(glyph[GlyphHeader..], newGlyphs);
            newGlyphs.Align();
        }

        newOffsets.U32((uint)newGlyphs.Length);
        return (newGlyphs.ToArray(), newOffsets.ToArray());

        // Short offsets are stored halved: 150 means byte 300.
        int Offset(ReadOnlySpan<byte> table, int index) => longOffsets ? (int)U32(table, 4 * index) : 2 * U16(table, 2 * index);
    }

    /// <summary>Points are steps from one to the next; a step up now also leads right.</summary>
    private static void SlantOutline(ReadOnlySpan<byte> outline, int contours, BigEndianWriter to)
    {
        const byte OnCurve = 1, ShortX = 2, ShortY = 4, Repeat = 8, SameX = 16, SameY = 32;

        if (contours == 0) return;
        to.Bytes(outline[..(2 * contours)]);
        to.U16(0); // hints were made for the upright outline
        // The last contour's end is the index of the last point, hence one more for the count.
        var points = U16(outline, 2 * (contours - 1)) + 1;
        // Skips contour ends, the length of the hints and the hints: with 2 contours and 20 bytes
        // of hints, flags begin at 4 + 2 + 20 = 26.
        var at = 2 * contours + 2 + U16(outline, 2 * contours);

        var flags = new byte[points];
        for (var i = 0; i < points; i++)
        {
            var flag = outline[at++];
            flags[i] = flag;
            if ((flag & Repeat) == 0) continue;
            // The byte after a repeated flag counts the further copies, not the total.
            for (int times = outline[at++]; times > 0; times--) flags[++i] = flag;
        }

        // All x steps precede all y steps, and the first call leaves the position where the second
        // must start.
        var x = Coordinates(outline, ref at, flags, ShortX, SameX);
        var y = Coordinates(outline, ref at, flags, ShortY, SameY);
        // With the short, same and repeat bits gone, each point has one flag and two 16-bit steps,
        // which is what the loops below write.
        foreach (var flag in flags) to.U8((byte)(flag & OnCurve));
        var last = 0;
        for (var i = 0; i < points; i++)
        {
            // Leaning places rather than steps keeps rounding from adding up: ten steps of 3 up
            // would each lean 0, but height 30 leans 5.
            var slanted = x[i] + Lean(y[i]);
            to.I16(slanted - last);
            last = slanted;
        }

        for (var i = 0; i < points; i++) to.I16(y[i] - (i == 0 ? 0 : y[i - 1]));
    }

    /// <summary>
    /// Adds up the steps to absolute places. A step is one unsigned byte with its sign in the flag,
    /// a signed word, or absent when the place repeats.
    /// </summary>
    private static int[] Coordinates(ReadOnlySpan<byte> outline, ref int at, byte[] flags, byte isShort, byte isSame)
    {
        var places = new int[flags.Length];
        var place = 0;
        for (var i = 0; i < flags.Length; i++)
        {
            var same = (flags[i] & isSame) != 0;
            if ((flags[i] & isShort) != 0)
            {
                place += same ? outline[at] : -outline[at]; // here "same" means positive
                at++;
            }
            else if (!same)
            {
                place += I16(outline, at);
                at += 2;
            }

            places[i] = place;
        }

        return places;
    }

    /// <summary>A glyph made of others, such as é: each part is slanted already, so only its place leans.</summary>
    private static void SlantParts(ReadOnlySpan<byte> parts, BigEndianWriter to)
    {
        const int Words = 1, Offsets = 2, Scale = 8, More = 32, ScaleXY = 64, Matrix = 128, Hints = 256;

        int at = 0, flags;
        do
        {
            flags = U16(parts, at);
            var words = (flags & Words) != 0;
            int first = words ? I16(parts, at + 4) : (sbyte)parts[at + 4];
            int second = words ? I16(parts, at + 6) : (sbyte)parts[at + 5];
            if ((flags & Offsets) == 0) throw new NotSupportedException("This font joins glyphs at points.");

            // Offsets become words because leaning can outgrow a byte: 120 right and 100 up gives
            // 137. The hints flag goes because the hints after the last part aren't copied.
            to.U16((flags | Words) & ~Hints);
            to.U16(U16(parts, at + 2));
            to.I16(first + Lean(second));
            to.I16(second);
            at += words ? 8 : 6;

            // One scale, two scales or a 2×2 matrix, at two bytes a number, copied unchanged.
            var scales = (flags & Scale) != 0 ? 2 : (flags & ScaleXY) != 0 ? 4 : (flags & Matrix) != 0 ? 8 : 0;
            to.Bytes(parts.Slice(at, scales));
            at += scales;
        }
        while ((flags & More) != 0);
    }

    private static byte[] Assemble(ReadOnlySpan<byte> header, SortedDictionary<string, byte[]> tables)
    {
        var file = new BigEndianWriter();
        file.Bytes(header);
        var offset = (uint)(header.Length + 16 * tables.Count);
        foreach (var (name, table) in tables)
        {
            file.Bytes(System.Text.Encoding.ASCII.GetBytes(name));
            file.U32(0); // nobody checks the sum
            file.U32(offset);
            file.U32((uint)table.Length);
            // Rounds up as Align does below, 13 to 16, while the directory keeps the true length.
            // Both must agree or later offsets point wrong.
            offset += (uint)(table.Length + 3) & ~3u;
        }

        foreach (var table in tables.Values)
        {
            file.Bytes(table);
            file.Align();
        }

        return file.ToArray();
    }

    /// <summary>
    /// Depths below the baseline lean left: -200 gives -33.
    /// </summary>
    private static int Lean(int height) => (int)Math.Round(height * Slant);

    private static ushort U16(ReadOnlySpan<byte> data, int at) => BinaryPrimitives.ReadUInt16BigEndian(data[at..]);

    private static short I16(ReadOnlySpan<byte> data, int at) => BinaryPrimitives.ReadInt16BigEndian(data[at..]);

    private static uint U32(ReadOnlySpan<byte> data, int at) => BinaryPrimitives.ReadUInt32BigEndian(data[at..]);

    private sealed class BigEndianWriter
    {
        private readonly List<byte> bytes = new(500_000);

        public int Length => bytes.Count;

        public void U8(byte value) => bytes.Add(value);

        public void U16(int value) => Bytes([(byte)(value >> 8), (byte)value]);

        /// <summary>
        /// Throws OverflowException when a leaning point no longer fits 16 bits, instead of
        /// wrapping it to the far side.
        /// </summary>
        public void I16(int value) => U16(checked((short)value));

        public void U32(uint value) => Bytes([(byte)(value >> 24), (byte)(value >> 16), (byte)(value >> 8), (byte)value]);

        public void Bytes(ReadOnlySpan<byte> values) => bytes.AddRange(values);

        public void Align()
        {
            while (bytes.Count % 4 != 0) bytes.Add(0);
        }

        public byte[] ToArray() => [.. bytes];
    }
}
