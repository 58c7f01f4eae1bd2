/*
 * Reads plain and interpolated strings. ReadString copies a simple text in one piece and otherwise
 * goes through ReadStringCharacter, which also serves the literal parts of an interpolated string.
 * ReadInterpolatedString builds a format with numbered places and, for each place, has
 * ReadInterpolationArgument pull tokens from the same reader, so both advance the shared index.
 */
using System.Text;

namespace Quarl.Scripting;

public sealed partial class GeneralScriptReader
{
    private LiteralToken<string> ReadString()
    {
        var start = Position;
        var quote = text[index++];

        // Most strings hold nothing to translate.
        var length = text.AsSpan(index).IndexOfAny([quote, '\\', '\n', '\r']);
        // The first special character must be the closing quote. A backslash or a line break
        // before it leads to the slower loop, which translates or rejects it.
        if (length >= 0 && text[index + length] == quote)
        {
            var plain = text.Substring(index, length);
            index += length + 1;
            return new LiteralToken<string>(start, plain);
        }

        var content = new StringBuilder();
        while (CanRead && !ConsumeIfNext(quote)) ReadStringCharacter(content);
        return new LiteralToken<string>(start, content.ToString());
    }

    /// <summary>Reads one character of a quoted text, or an escape.</summary>
    private void ReadStringCharacter(StringBuilder content)
    {
        var character = text[index];
        // Advances before the checks, so the position in an exception lies just after the
        // offending character.
        MoveTo(index + 1);
        if (character is '\r' or '\n') throw new ScriptParsingException(Position, $"Line ended before string terminated: {content}");
        if (character == '\\' && CanRead)
        {
            var escaped = text[index];
            MoveTo(index + 1);
            character = escaped switch
            {
                '"' or '\'' or '\\' => escaped,
                'n' => '\n',
                'r' => '\r',
                _ => throw new ScriptParsingException(Position, $"Unexpected escaped character {escaped}"),
            };
        }

        content.Append(character);
    }

    private InterpolatedString ReadInterpolatedString()
    {
        var start = Position;
        index++;
        var quote = Peek();
        // MoveTo rather than a plain increment, since the unchecked character may be a line break.
        MoveTo(index + 1);
        if (quote != '"') throw new ScriptParsingException(Position, $"Interpolated string must begin with $\". Found: {quote}");

        var format = new StringBuilder();
        var arguments = new List<IReadOnlyList<Token>>();
        while (CanRead && !ConsumeIfNext('"'))
        {
            if (text[index] != '{' || index + 1 == text.Length)
            {
                ReadStringCharacter(format);
                continue;
            }

            index++;
            if (ConsumeIfNext('{'))
            {
                // Stays doubled, because a single brace in the format opens a numbered place.
                format.Append("{{");
                continue;
            }

            // For $"a{x:F2}b" this appends {0, the argument reader takes x and hands back the
            // colon, and the loop copies F2} and b as ordinary text. The format becomes a{0:F2}b.
            format.Append('{').Append(arguments.Count);
            arguments.Add(ReadInterpolationArgument(out var end));
            format.Append(end);
        }

        return new InterpolatedString(start, format.ToString(), arguments);
    }

    /// <summary>
    /// The tokens of one expression in a text. Outside brackets of its own it ends at its closing brace, or at the colon or
    /// comma before a format or a width.
    /// </summary>
    private List<Token> ReadInterpolationArgument(out char end)
    {
        // An argument can hold another interpolated string, which leads back here through
        // ReadNextToken.
        Nesting.EnsureStack(Position);
        var tokens = new List<Token>();
        // The closers still awaited, innermost on top. The brace of the argument itself lies at
        // the bottom, so a count of 1 means outside all inner brackets.
        var closers = new Stack<Separator>([Separator.CloseCurlyBoi]);
        while (CanRead)
        {
            SkipWhitespace();
            var token = ReadNextToken();
            var separator = (token as SeparatorToken)?.Separator;
            switch (separator)
            {
                // A conditional expression therefore needs parentheses: in {a ? b : c} the colon
                // would start a format.
                case Separator.Colon or Separator.Comma when closers.Count == 1:
                    end = separator == Separator.Colon ? ':' : ',';
                    return tokens;
                case Separator.OpenParen or Separator.OpenCurlyBoi or Separator.OpenIndexer:
                    closers.Push(separator.Value.Closer());
                    break;
                case Separator.CloseParen or Separator.CloseCurlyBoi or Separator.CloseIndexer:
                    // The stack cannot be empty here, since the method returns as soon as the last
                    // closer is popped.
                    var expected = closers.Pop();
                    if (separator != expected)
                    {
                        throw new ScriptParsingException(
                            token,
                            $"Found unexpected separator in Interpolated String argument: Found {separator}. Expected {expected}.");
                    }
                    if (closers.Count == 0)
                    {
                        end = '}';
                        return tokens;
                    }

                    break;
            }

            tokens.Add(token);
        }

        throw new ScriptParsingException(Position, "Reached the end of an interpolated string in an invalid state.");
    }
}
