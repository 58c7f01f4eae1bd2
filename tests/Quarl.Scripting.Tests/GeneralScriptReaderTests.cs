/*
 * Checks how GeneralScriptReader cuts text into tokens: their kinds and values, the parts of
 * interpolated strings, their positions and the errors for malformed text. The tests of plain
 * tokens and of errors go through Describe, which reads the text to its end and writes the tokens
 * on one line; the others look at the token objects directly.
 */
namespace Quarl.Scripting.Tests;

public class GeneralScriptReaderTests
{
    /// <summary>
    /// A decimal literal takes the first of int, uint, long and ulong that holds it, then double.
    /// Hexadecimal digits fill an int first, so 0xFFFF_FFFF is -1 and only a ninth digit makes a
    /// long. A binary literal takes no suffix, which leaves L as an identifier, and "5." already
    /// reads as a double. The newline is added because a number at the very end of the text makes
    /// the reader peek too far.
    /// </summary>
    [Theory]
    [InlineData("12", "Int32 12")]
    [InlineData("4294967295", "UInt32 4294967295")]
    [InlineData("4294967296", "Int64 4294967296")]
    [InlineData("18446744073709551615", "UInt64 18446744073709551615")]
    [InlineData("18446744073709551616", "Double 1.84467440737096E+19")]
    [InlineData("12u", "UInt32 12")]
    [InlineData("4294967296U", "UInt64 4294967296")]
    [InlineData("12L", "Int64 12")]
    [InlineData("12Lu", "UInt64 12")]
    [InlineData("12UL", "UInt64 12")]
    [InlineData("1.5", "Double 1.5")]
    [InlineData("1E5", "Double 100000")]
    [InlineData("12F", "Single 12")]
    [InlineData("1.5m", "Decimal 1.5")]
    [InlineData("0x1F", "Int32 31")]
    [InlineData("0xFFFF_FFFF", "Int32 -1")]
    [InlineData("0x1_0000_0000", "Int64 4294967296")]
    [InlineData("0b1010", "Int32 10")]
    [InlineData("0b11L", "Int32 3, IdentifierToken L")]
    [InlineData("5.ToString", "Double 5, IdentifierToken ToString")]
    [InlineData("\"a\\\"b\\n\"", "String a\"b\n")]
    [InlineData("'it''s'", "String it, String s")]
    [InlineData("true NaN null", "Boolean True, Double NaN, NullLiteralToken Quarl.Scripting.NullLiteralToken")]
    [InlineData("int Int void", "TypeToken System.Int32, IdentifierToken Int, TypeToken System.Void")]
    [InlineData("foreach (x in y)", "KeywordToken foreach, SeparatorToken (, IdentifierToken x, KeywordToken in, IdentifierToken y, SeparatorToken )")]
    [InlineData("x<<=2", "IdentifierToken x, OperatorToken <<=, Int32 2")]
    [InlineData("a=>b=-1", "IdentifierToken a, SeparatorToken =>, IdentifierToken b, OperatorToken =, OperatorToken -, Int32 1")]
    [InlineData("&&=!==??", "OperatorToken &&, OperatorToken =, OperatorToken !=, OperatorToken =, OperatorToken ?, OperatorToken ?")]
    [InlineData("a/*b*//c//d", "IdentifierToken a, BlockCommentToken /*b*/, OperatorToken /, IdentifierToken c, InlineCommentToken //d")]
    public void Reads_tokens(string text, string expected) => Assert.Equal(expected, Describe(text + "\n"));

    /// <summary>
    /// Arguments are replaced by their index, while format and alignment stay in the format string.
    /// A comma or colon inside parentheses belongs to the expression, so a ternary needs them.
    /// </summary>
    [Theory]
    [InlineData("$\"x={a:F2} y={b}\"", "x={0:F2} y={1}", "a", "b")]
    [InlineData("$\"a{{b}}{c}\"", "a{{b}}{0}", "c")]
    [InlineData("$\"{f(a, b)}{a, 5}\"", "{0}{1, 5}", "f(a,b)", "a")]
    [InlineData("$\"{(c ? a : b)}\"", "{0}", "(c?a:b)")]
    public void Reads_text_with_expressions(string text, string format, params string[] arguments)
    {
        var token = (InterpolatedString)new GeneralScriptReader(text).GetTokens().First();

        Assert.Equal(format, token.FormatString);
        // Each argument is a run of tokens; joining their texts drops the spaces, so f(a, b)
        // becomes f(a,b).
        Assert.Equal(arguments, token.Arguments.Select(argument => string.Concat(argument)));
    }

    /// <summary>
    /// Lines and columns count from zero. A malformed number is reported where it begins, but a bad
    /// escape just after its letter: the t stands in column 4 and the error says 5. An exponent
    /// takes no sign, so 1E-5 stops at 1E.
    /// </summary>
    [Theory]
    [InlineData("12", 0, 3, "Tried to Peek past the end of the script")]
    [InlineData("1E-5", 0, 0, "Unable to parse Number: 1E")]
    [InlineData("1_000;", 0, 0, "Unable to parse Number: 1_000")]
    [InlineData("0b12 ", 0, 0, "Unable to parse Number: 0b12")]
    [InlineData("0x;", 0, 0, "Unable to parse Number: 0x")]
    [InlineData("0x12345678123456789;", 0, 0, "Unable to convert hex string to a number. Too large: 0x12345678123456789")]
    [InlineData("\n \"a\\tb\"", 1, 5, "Unexpected escaped character t")]
    [InlineData("\"ab\ncd\"", 1, 0, "Line ended before string terminated: ab")]
    [InlineData("$'a'", 0, 2, "Interpolated string must begin with $\". Found: '")]
    [InlineData("$\"{)}\"", 0, 3, "Found unexpected separator in Interpolated String argument: Found CloseParen. Expected CloseCurlyBoi.")]
    [InlineData("$\"{a", 0, 4, "Reached the end of an interpolated string in an invalid state.")]
    [InlineData("a @b", 0, 2, "Unexpected character: @")]
    public void Reports_what_is_no_token(string text, int line, int column, string message)
    {
        var exception = Assert.Throws<ScriptParsingException>(() => Describe(text));

        Assert.Equal($"Script parsing exception on Line {line}, Column {column}: {message}", exception.Message);
    }

    [Fact]
    public void Knows_where_each_token_begins()
    {
        TextPosition[] positions = [.. new GeneralScriptReader("/*\n*/ a\r\n  'b'\n").GetTokens().Select(token => token.Position)];

        // A carriage return with a line feed counts as one line break, and the last position
        // belongs to the end-of-file token.
        Assert.Equal([new(0, 0), new(1, 3), new(2, 2), new(3, 0)], positions);
    }

    /// <summary>
    /// Literals are named by the type of their value, so 12 and 12L can be told apart.
    /// </summary>
    private static string Describe(string text) => string.Join(", ", new GeneralScriptReader(text).GetTokens()
        .Where(token => token is not EOFToken)
        .Select(token => $"{(token is LiteralToken literal ? literal.ValueType.Name : token.GetType().Name)} {token}"));
}
