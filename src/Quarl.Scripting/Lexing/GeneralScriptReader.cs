/*
 * Holds the reading position and chooses the reader for each token. GetTokens skips whitespace and
 * calls ReadNextToken, which looks at one character with Peek and hands over to a method for
 * numbers, strings, separators, operators or words. They share index, line and lineStart, so a
 * reader serves one pass through its text. Code that may pass a line break must advance with
 * MoveTo, or later positions are wrong; elsewhere index is moved directly.
 */
using System.Collections.Frozen;

namespace Quarl.Scripting;

/// <summary>
/// Turns the text of a script into tokens, each only when it is pulled. The first character of a token decides how it is read;
/// one more character is looked at, never two.
/// </summary>
public sealed partial class GeneralScriptReader(string text)
{
    /// <summary>
    /// Keys are the lower-case names of the enumeration and are compared by exact case, so If is no
    /// keyword. The lookup by span spares a string for each word that is a keyword.
    /// </summary>
    private static readonly FrozenDictionary<string, Keyword>.AlternateLookup<ReadOnlySpan<char>> Keywords =
        Enum.GetValues<Keyword>()
            .Where(keyword => keyword != Keyword.ElseIf)
            .ToFrozenDictionary(keyword => keyword.ToString().ToLowerInvariant())
            .GetAlternateLookup<ReadOnlySpan<char>>();

    /// <summary>
    /// The next character to read.
    /// </summary>
    private int index;
    /// <summary>
    /// Counted from zero; only MoveTo changes it.
    /// </summary>
    private int line;
    /// <summary>
    /// Index of the first character of the current line, from which Position derives a column that
    /// also starts at zero.
    /// </summary>
    private int lineStart;

    private bool CanRead => index < text.Length;

    private TextPosition Position => new(line, index - lineStart);

    /// <summary>
    /// All tokens up to and including the end of the text. Whoever enumerates a second time continues where the reader stands.
    /// </summary>
    public IEnumerable<Token> GetTokens()
    {
        while (true)
        {
            SkipWhitespace();
            if (!CanRead)
            {
                // Enumerating again at the end yields another end token.
                yield return new EOFToken(Position);
                yield break;
            }

            yield return ReadNextToken();
        }
    }

    /// <summary>Where the token ends that begins at a place of a text.</summary>
    internal static int FindEnd(string text, int start)
    {
        // The new reader counts lines from zero at the given place, which does no harm because
        // only the index is returned. The start must be the first character of a token: whitespace
        // is not skipped here and would be refused by ReadWord.
        GeneralScriptReader reader = new(text) { index = start };
        reader.ReadNextToken();
        return reader.index;
    }

    /// <summary>
    /// A leading dot or minus is an operator, so -5 arrives as two tokens. Comments come out of
    /// ReadOperator, and a character that no arm knows falls to ReadWord, which rejects it.
    /// </summary>
    private Token ReadNextToken() => Peek() switch
    {
        >= '0' and <= '9' => ReadNumber(),
        '"' or '\'' => ReadString(),
        '$' => ReadInterpolatedString(),
        '(' => ReadSeparator(Separator.OpenParen),
        ')' => ReadSeparator(Separator.CloseParen),
        ',' => ReadSeparator(Separator.Comma),
        ':' => ReadSeparator(Separator.Colon),
        ';' => ReadSeparator(Separator.Semicolon),
        '[' => ReadSeparator(Separator.OpenIndexer),
        ']' => ReadSeparator(Separator.CloseIndexer),
        '{' => ReadSeparator(Separator.OpenCurlyBoi),
        '}' => ReadSeparator(Separator.CloseCurlyBoi),
        '!' or '%' or '&' or '*' or '+' or '-' or '.' or '/' or '<' or '=' or '>' or '?' or '^' or '|' or '~' => ReadOperator(),
        _ => ReadWord(),
    };

    private SeparatorToken ReadSeparator(Separator separator)
    {
        var start = Position;
        index++;
        return new SeparatorToken(start, separator);
    }

    private Token ReadWord()
    {
        var start = Position;
        var first = index;
        while (CanRead && (char.IsLetterOrDigit(text[index]) || text[index] == '_')) index++;
        var word = text.AsSpan(first, index - first);
        // Nothing was consumed, so the character that Peek saw is still at index.
        if (word.IsEmpty) throw new ScriptParsingException(start, $"Unexpected character: {text[index]}");
        // Keywords and the literal words below win over a class of the same name.
        if (Keywords.TryGetValue(word, out var keyword)) return new KeywordToken(start, keyword);
        switch (word)
        {
            case "true": return new LiteralToken<bool>(start, true);
            case "false": return new LiteralToken<bool>(start, false);
            case "NaN": return new LiteralToken<double>(start, double.NaN);
            case "null": return new NullLiteralToken(start);
            case "void": return new TypeToken(start, "void", typeof(void));
        }

        var name = word.ToString();
        // The name decides between type and identifier at reading time, so what ClassRegistrar
        // knows at that moment shapes the tokens.
        return ClassRegistrar.LookUpClass(name) is { } type ? new TypeToken(start, name, type) : new IdentifierToken(start, name);
    }

    private Token ReadOperator()
    {
        var start = Position;
        var first = text[index++];
        // These three come before the switch, whose arms would take the first character alone as
        // an assignment or a division.
        if (first == '=' && ConsumeIfNext('>')) return new SeparatorToken(start, Separator.Arrow);
        if (first == '/' && ConsumeIfNext('*')) return new BlockCommentToken(start, ReadBlockComment());
        if (first == '/' && ConsumeIfNext('/')) return new InlineCommentToken(start, ReadInlineComment());
        // ConsumeIfNext advances only on a match, so a failed test leaves the character for the
        // next one. For >>= the guard takes the second >, then the arm takes the equals sign. The
        // doubled arms must stand before the single ones. A lone minus stays ambiguous, as nothing
        // here tells negation from subtraction.
        return new OperatorToken(start, first switch
        {
            '!' => ConsumeIfNext('=') ? Operator.IsNotEqualTo : Operator.Not,
            '%' => ConsumeIfNext('=') ? Operator.ModuloEquals : Operator.Modulo,
            '&' => ConsumeIfNext('=') ? Operator.AndEquals : ConsumeIfNext('&') ? Operator.And : Operator.BitwiseAnd,
            '*' => ConsumeIfNext('=') ? Operator.TimesEquals : Operator.Times,
            '+' => ConsumeIfNext('=') ? Operator.PlusEquals : ConsumeIfNext('+') ? Operator.Increment : Operator.Plus,
            '-' => ConsumeIfNext('=') ? Operator.MinusEquals : ConsumeIfNext('-') ? Operator.Decrement : Operator.AmbiguousMinus,
            '.' => Operator.MemberAccess,
            '/' => ConsumeIfNext('=') ? Operator.DivideEquals : Operator.Divide,
            '<' when ConsumeIfNext('<') => ConsumeIfNext('=') ? Operator.BitwiseLeftShiftEquals : Operator.BitwiseLeftShift,
            '<' => ConsumeIfNext('=') ? Operator.IsLessThanOrEqualTo : Operator.IsLessThan,
            '=' => ConsumeIfNext('=') ? Operator.IsEqualTo : Operator.Assignment,
            '>' when ConsumeIfNext('>') => ConsumeIfNext('=') ? Operator.BitwiseRightShiftEquals : Operator.BitwiseRightShift,
            '>' => ConsumeIfNext('=') ? Operator.IsGreaterThanOrEqualTo : Operator.IsGreaterThan,
            '?' => Operator.Ternary,
            '^' => ConsumeIfNext('=') ? Operator.BitwiseXOrEquals : Operator.BitwiseXOr,
            '|' => ConsumeIfNext('=') ? Operator.OrEquals : ConsumeIfNext('|') ? Operator.Or : Operator.BitwiseOr,
            _ => Operator.BitwiseComplement,
        });
    }

    /// <summary>The text up to the closing marker. A comment that nobody closed ends with the script.</summary>
    private string ReadBlockComment()
    {
        var first = index;
        var end = text.IndexOf("*/", first, StringComparison.Ordinal);
        MoveTo(end < 0 ? text.Length : end + 2);
        return text[first..(end < 0 ? text.Length : end)];
    }

    private string ReadInlineComment()
    {
        var first = index;
        var length = text.AsSpan(first).IndexOfAny('\r', '\n');
        // Stops before the line break and leaves it to SkipWhitespace, which counts it.
        index = length < 0 ? text.Length : first + length;
        return text[first..index];
    }

    private void SkipWhitespace()
    {
        var next = index;
        while (next < text.Length && char.IsWhiteSpace(text[next])) next++;
        MoveTo(next);
    }

    /// <summary>Steps over text that may hold line breaks.</summary>
    private void MoveTo(int next)
    {
        for (; index < next; index++)
        {
            // Only the line feed counts, so a carriage return with line feed is one line break.
            if (text[index] != '\n') continue;
            line++;
            lineStart = index + 1;
        }
    }

    private char Peek() => CanRead
        ? text[index]
        : throw new ScriptParsingException(
            Position with { Column = Position.Column + 1 }, "Tried to Peek past the end of the script");

    /// <summary>
    /// Does not count lines, so it must not be asked for a line break.
    /// </summary>
    private bool ConsumeIfNext(char character)
    {
        if (!CanRead || text[index] != character) return false;
        index++;
        return true;
    }
}
