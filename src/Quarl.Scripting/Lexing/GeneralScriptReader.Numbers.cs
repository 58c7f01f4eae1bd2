/*
 * Reads number literals and picks the type of the token from their form. ReadNumber first scans
 * the characters, then tries hexadecimal, the suffixes F and M, real, binary and whole numbers in
 * that order. ReadBits converts hexadecimal and binary digits, and text that fits no form ends in
 * the exception that Unreadable builds.
 */
using System.Globalization;

namespace Quarl.Scripting;

public sealed partial class GeneralScriptReader
{
    private LiteralToken ReadNumber()
    {
        var start = Position;
        var first = index;
        while (CanRead && IsNumberCharacter(text[index])) index++;
        // Hexadecimal comes first because its digits include E and F, which would otherwise pass
        // for an exponent or a suffix. For 0xFF the first scan stops after 0x and the second takes
        // FF.
        var isHex = StartsWith("0x");
        while (isHex && CanRead && (char.IsAsciiHexDigit(text[index]) || text[index] == '_')) index++;
        if (isHex) return ReadBits(start, text[first..index], "hex", radix: 16, digitBits: 4);

        var digits = text.AsSpan(first, index - first);
        var format = NumberFormatInfo.InvariantInfo;
        var isReal = digits.IndexOfAny('.', 'e', 'E') >= 0;
        var suffix = char.ToUpperInvariant(Peek());
        if (suffix is 'F' or 'M')
        {
            index++;
            if (suffix == 'F' && float.TryParse(digits, NumberStyles.Float, format, out var single))
            {
                return new LiteralToken<float>(start, single);
            }
            if (suffix == 'M' && decimal.TryParse(digits, NumberStyles.Float, format, out var exact))
            {
                return new LiteralToken<decimal>(start, exact);
            }
            throw Unreadable(start, digits.ToString());
        }

        if (isReal)
        {
            return double.TryParse(digits, NumberStyles.Float, format, out var real)
                ? new LiteralToken<double>(start, real)
                : throw Unreadable(start, digits.ToString());
        }

        if (StartsWith("0b")) return ReadBits(start, digits.ToString(), "binary", radix: 2, digitBits: 1);

        // The suffixes may come in either order: 5LU is complete after these two lines, while 5UL
        // needs the next one for its L.
        var isLong = ConsumeEither('l', 'L');
        var isUnsigned = ConsumeEither('u', 'U');
        isLong |= isUnsigned && ConsumeEither('l', 'L');

        // The smallest type that the suffixes allow and that holds the number.
        if (!isLong && !isUnsigned && int.TryParse(digits, NumberStyles.None, format, out var integer))
        {
            return new LiteralToken<int>(start, integer);
        }
        // 3000000000 is too large for int and becomes uint; 5000000000 fails here too and becomes
        // long, or ulong if written with U.
        if (!isLong && uint.TryParse(digits, NumberStyles.None, format, out var unsigned)) return new LiteralToken<uint>(start, unsigned);
        if (!isUnsigned && long.TryParse(digits, NumberStyles.None, format, out var large)) return new LiteralToken<long>(start, large);
        if (ulong.TryParse(digits, NumberStyles.None, format, out var huge)) return new LiteralToken<ulong>(start, huge);
        // A number beyond ulong, such as 20000000000000000000, becomes a double only if it has no
        // suffix.
        if (!isLong && !isUnsigned && double.TryParse(digits, NumberStyles.Float, format, out var beyond))
        {
            return new LiteralToken<double>(start, beyond);
        }
        throw Unreadable(start, digits.ToString());

        bool StartsWith(string prefix) => text.AsSpan(first, index - first).StartsWith(prefix, StringComparison.OrdinalIgnoreCase);
    }

    /// <summary>Binary and hexadecimal digits are the bits of an <c>int</c>, or of a <c>long</c> if there are more of them.</summary>
    private static LiteralToken ReadBits(TextPosition start, string written, string kind, int radix, int digitBits)
    {
        var digits = written[2..].Replace("_", "");
        // Written digits count, leading zeros included: 0xFFFFFFFF has 32 bits and gives the int
        // -1, while 0x0FFFFFFFF has 36 and gives the long 4294967295.
        var bits = digits.Length * digitBits;
        if (bits > 64) throw new ScriptParsingException(start, $"Unable to convert {kind} string to a number. Too large: {written}");
        try
        {
            return bits > 32
                ? new LiteralToken<long>(start, Convert.ToInt64(digits, radix))
                : new LiteralToken<int>(start, Convert.ToInt32(digits, radix));
        }
        catch (Exception exception) when (exception is FormatException or ArgumentException)
        {
            // Reached when a digit does not belong to the radix, as in 0b12, or when no digit
            // follows the prefix.
            throw Unreadable(start, written);
        }
    }

    private bool ConsumeEither(char lower, char upper) => ConsumeIfNext(lower) || ConsumeIfNext(upper);

    private static bool IsNumberCharacter(char character) =>
        char.IsNumber(character) || character is '.' or '_' or 'b' or 'B' or 'e' or 'E' or 'x' or 'X';

    private static ScriptParsingException Unreadable(TextPosition start, string written) =>
        new(start, $"Unable to parse Number: {written}");
}
