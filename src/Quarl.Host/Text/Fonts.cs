using System.Reflection.Metadata;
using System.Reflection.PortableExecutable;
using SkiaSharp;
using Topten.RichTextKit;

namespace Quarl.Host;

/// <summary>
/// The typefaces of every text on the screen. They come with the program, so text looks the same on every machine,
/// also on one that has no fonts. What they lack, such as Arabic and emoji, the system's fonts supply.
/// </summary>
public static class Fonts
{
    public const int Regular = 400;
    public const int Medium = 500;
    public const int SemiBold = 600;
    public const int Bold = 700;

    /// <summary>How far italic letters lean: 9.4 degrees to the right. The fonts have no italics of their own.</summary>
    internal const float Slant = -0.1655f;

    private static readonly (int Weight, Lazy<SKTypeface> Typeface)[] Faces =
        [Face(Regular, "Regular"), Face(Medium, "Medium"), Face(SemiBold, "SemiBold"), Face(Bold, "Bold")];

    /// <summary>Fonts for other writing, by the range of their characters.</summary>
    private static readonly (int First, int Last, Lazy<SKTypeface> Regular, Lazy<SKTypeface> Bold)[] Others =
    [
        (0x0590, 0x05FF, Other("NotoSansHebrew-Regular"), Other("NotoSansHebrew-Bold")),
        (0x2E80, 0xFFEF, Other("NotoSansSC-Regular"), Other("NotoSansSC-Bold")),
    ];

    static Fonts() => FontFallback.CharacterMatcher = new Fallback();

    /// <summary>Gives the text library these typefaces, whatever family a style names.</summary>
    internal static FontMapper Mapper { get; } = new InterMapper();

    /// <summary>The typeface whose weight is nearest.</summary>
    public static SKTypeface Typeface(int weight) => Faces.MinBy(face => Math.Abs(face.Weight - weight)).Typeface.Value;

    private static Lazy<SKTypeface> Other(string name) =>
        new(() => SKTypeface.FromStream(typeof(Fonts).Assembly.GetManifestResourceStream(name)!));

    private static (int Weight, Lazy<SKTypeface> Typeface) Face(int weight, string name) => (
        weight,
        new(() => SKTypeface.FromData(SKData.CreateCopy(FontFile(name)))
            ?? throw new InvalidDataException("The program's own font can't be read.")));

    /// <summary>Finds a font file in the library that carries it: a list of names, offsets and sizes, then the files.</summary>
    private static unsafe ReadOnlySpan<byte> FontFile(string name)
    {
        // An embedded resource lies in memory for as long as the program runs.
        var library = (UnmanagedMemoryStream)typeof(Fonts).Assembly.GetManifestResourceStream("Inter")!;
        using var image = new PEReader(library.PositionPointer, (int)library.Length);
        var metadata = image.GetMetadataReader();
        var resource = metadata.GetManifestResource(metadata.ManifestResources.First());
        var section = image.GetSectionData(image.PEHeaders.CorHeader!.ResourcesDirectory.RelativeVirtualAddress).GetReader();
        section.Offset = (int)resource.Offset;

        var size = section.ReadInt32();
        var start = section.CurrentPointer;
        using var index = new BinaryReader(new UnmanagedMemoryStream(start, size));
        var files = sizeof(int) + index.ReadInt32();
        _ = index.ReadInt32(); // the version of the list
        for (var left = index.ReadInt32(); left > 0; left--)
        {
            var (path, offset, length) = (index.ReadString(), index.ReadInt32(), index.ReadInt32());
            if (path.EndsWith($"/Inter-{name}.ttf", StringComparison.Ordinal)) return new(start + files + offset, length);
        }

        throw new InvalidDataException($"The fonts that came with the program lack Inter {name}.");
    }

    private sealed class Fallback : ICharacterMatcher
    {
        private readonly SystemFonts system = new();

        public SKTypeface? MatchCharacter(string familyName, int weight, int width, SKFontStyleSlant slant, string[] bcp47, int character)
        {
            foreach (var (first, last, regular, bold) in Others)
            {
                if (character < first || character > last) continue;
                var typeface = (weight > Medium ? bold : regular).Value;
                using var letters = new SKFont(typeface);
                if (letters.ContainsGlyph(character)) return typeface;
            }
            return system.MatchCharacter(familyName, weight, width, slant, bcp47, character);
        }
    }

    private sealed class InterMapper : FontMapper
    {
        public override SKTypeface TypefaceFromStyle(IStyle style, bool ignoreFontVariants) => Typeface(style.FontWeight);
    }
}
