/*
 * Finds a typeface for a character: through Skia's font manager outside Linux, through the
 * fontconfig library on it. There MatchCharacter answers from a cache or lets Match search, first
 * among emoji fonts and then among sans ones. Both caches are used only under the lock.
 */
using System.Runtime.InteropServices;
using SkiaSharp;
using Topten.RichTextKit;

namespace Quarl.Host;

/// <summary>Finds among the system's fonts what our own lack, for names in any script and with emoji.</summary>
internal sealed partial class SystemFonts : ICharacterMatcher
{
    private const string FontConfig = "libfontconfig.so.1";
    private const int MatchPattern = 0;

    /// <summary>
    /// Tried once, so that a Linux without the library yields null rather than an exception at the
    /// first import.
    /// </summary>
    private static readonly bool HasFontConfig = OperatingSystem.IsLinux() && NativeLibrary.TryLoad(FontConfig, out _);

    private readonly Lock gate = new();
    /// <summary>
    /// Keeps null answers too, so a character that no font has is searched for only once per weight
    /// class.
    /// </summary>
    private readonly Dictionary<(int Character, bool Bold), SKTypeface?> known = [];
    /// <summary>
    /// One font file serves many characters, so its typeface is shared between answers and must not
    /// be disposed by whoever gets it.
    /// </summary>
    private readonly Dictionary<(string File, int Index), SKTypeface?> loaded = [];

    /// <summary>Null when no font of the system has the character.</summary>
    public SKTypeface? MatchCharacter(
        string familyName, int weight, int width, SKFontStyleSlant slant, string[] bcp47, int character)
    {
        // Our Skia knows the fonts of other systems, but on Linux none.
        if (!OperatingSystem.IsLinux()) return SKFontManager.Default.MatchCharacter(familyName, weight, width, slant, bcp47, character);
        if (!HasFontConfig) return null;
        lock (gate)
        {
            // On Linux only the character and this flag count; family, width, slant and languages
            // are ignored.
            var bold = weight > Fonts.Medium;
            return known.TryGetValue((character, bold), out var typeface)
                ? typeface
                : known[(character, bold)] = Match("emoji", character, bold) ?? Match("sans", character, bold);
        }
    }

    private SKTypeface? Match(string family, int character, bool bold)
    {
        // The character goes in as hexadecimal: a bold U+1F600 asks for
        // "emoji:charset=1f600:bold".
        var pattern = FcNameParse($"{family}:charset={character:x}{(bold ? ":bold" : "")}");
        // Half of an emoji is no character.
        if (pattern == 0) return null;
        // Fontconfig expects both substitutions before a match. The 0 stands for its current
        // configuration.
        FcConfigSubstitute(0, pattern, MatchPattern);
        FcDefaultSubstitute(pattern);
        var font = FcFontMatch(0, pattern, out _);
        // Freed before the check, so that a failed match doesn't leak it.
        FcPatternDestroy(pattern);
        if (font == 0) return null;
        _ = FcPatternGetString(font, "file", 0, out var path);
        _ = FcPatternGetInteger(font, "index", 0, out var index);
        // The path lies in memory that belongs to the font pattern, so it must be copied before
        // the pattern is destroyed.
        var file = Marshal.PtrToStringUTF8(path) ?? "";
        FcPatternDestroy(font);
        if (!loaded.TryGetValue((file, index), out var typeface)) loaded[(file, index)] = typeface = SKTypeface.FromFile(file, index);
        // The nearest match may be a font without the character.
        using var letters = new SKFont(typeface);
        return typeface is not null && letters.ContainsGlyph(character) ? typeface : null;
    }

    [LibraryImport(FontConfig, StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint FcNameParse(string name);

    [LibraryImport(FontConfig)]
    private static partial int FcConfigSubstitute(nint configuration, nint pattern, int kind);

    [LibraryImport(FontConfig)]
    private static partial void FcDefaultSubstitute(nint pattern);

    [LibraryImport(FontConfig)]
    private static partial nint FcFontMatch(nint configuration, nint pattern, out int result);

    [LibraryImport(FontConfig, StringMarshalling = StringMarshalling.Utf8)]
    private static partial int FcPatternGetString(nint pattern, string name, int number, out nint value);

    [LibraryImport(FontConfig, StringMarshalling = StringMarshalling.Utf8)]
    private static partial int FcPatternGetInteger(nint pattern, string name, int number, out int value);

    [LibraryImport(FontConfig)]
    private static partial void FcPatternDestroy(nint pattern);
}
