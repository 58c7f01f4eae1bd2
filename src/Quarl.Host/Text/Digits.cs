using System.Text;

namespace Quarl.Host;

/// <summary>The numbers that people type, with the digits of their own script.</summary>
public static class Digits
{
    /// <summary>Writes them as programs read them: with the digits from 0 to 9, and the signs that stand between those.</summary>
    public static string ToPlain(string text) => string.Concat(text.EnumerateRunes().Select(ToPlain));

    private static Rune ToPlain(Rune letter) => letter.Value switch
    {
        // The Arabic decimal point and comma, and the full stop of Chinese and Japanese keyboards.
        '\u066B' or '\u3002' => new('.'),
        '\u060C' => new(','),
        // Those also type all plain signs, as wide as their own letters.
        >= '\uFF01' and <= '\uFF5E' => new(letter.Value - '\uFF01' + '!'),
        _ => Rune.IsDigit(letter) ? new('0' + (int)Rune.GetNumericValue(letter)) : letter,
    };
}
