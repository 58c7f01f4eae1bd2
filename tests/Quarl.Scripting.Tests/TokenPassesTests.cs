/*
 * Checks the token stream that ScriptParser.ReadTokens produces, before any statement is built
 * from it. Accepted text is compared by joining the tokens up to the EOFToken into one string, so
 * both the token boundaries and their order count. Refused text is compared by the full exception
 * message, position included.
 */
namespace Quarl.Scripting.Tests;

public class TokenPassesTests
{
    /// <summary>
    /// The bar shows where tokens end: else if is one token, while else followed by a brace stays
    /// separate. Casts get a prefix because their own text is just the type name. An interpolated
    /// string becomes a System.String.Format call with placeholders numbered from 0, and a nested
    /// one is expanded again inside the argument array, restarting at {0}.
    /// </summary>
    [Theory]
    [InlineData("else /* x */ if", "else if")]
    [InlineData("else {}", "else|{|}")]
    [InlineData("int[][] a = new int[3];", "System.Int32[][]|a|=|new|System.Int32|[|3|]|;")]
    [InlineData("(int[])x", "cast System.Int32[]|x")]
    [InlineData("f((double)x, (y))", "f|(|cast System.Double|x|,|(|y|)|)")]
    [InlineData("a < b && c > (d)", "a|<|b|&&|c|>|(|d|)")]
    [InlineData("a < int.MaxValue", "a|<|System.Int32|.|MaxValue")]
    [InlineData("Foo<int, string>(x)", "Foo<Int32,String>|(|x|)")]
    [InlineData("Foo<List<int> >(x)", "Foo<List`1>|(|x|)")]
    [InlineData("$\"a{b}{$\"{c}\"}\"", "System.String|.|Format|(|a{0}{1}|,|new|System.Object[]|{|b|,|System.String|.|Format|(|{0}|,|new|System.Object[]|{|c|}|)|}|)")]
    public void Normalises_the_stream(string text, string expected) => Assert.Equal(expected, string.Join("|", ScriptParser.ReadTokens(text)
        .TakeWhile(token => token is not EOFToken)
        .Select(token => token is CastingOperationToken ? $"cast {token}" : token.ToString())));

    /// <summary>A sign is written as ~ here, since both kinds of minus have the same text.</summary>
    [Theory]
    [InlineData("a - -b", "a - ~ b")]
    [InlineData("f(x) - v[0] - 1 ", "f ( x ) - v [ 0 ] - 1")]
    [InlineData("f(-a, -b)", "f ( ~ a , ~ b )")]
    [InlineData("return -1 ", "return ~ 1")]
    [InlineData("a[-1]", "a [ ~ 1 ]")]
    [InlineData("c ? -1 : -2 ", "c ? ~ 1 : ~ 2")]
    [InlineData("{-a; -b", "{ ~ a ; ~ b")]
    public void Tells_the_sign_from_the_subtraction(string text, string expected) => Assert.Equal(
        expected,
        string.Join(" ", ScriptParser.ReadTokens(text).TakeWhile(token => token is not EOFToken)
            .Select(token => token is OperatorToken { OperatorType: Operator.Negate } ? "~" : token.ToString())));

    [Theory]
    [InlineData("{ ( }", "Line 0, Column 4: Unexpected separator CloseCurlyBoi.  Expected separator: CloseParen")]
    [InlineData("]", "Line 0, Column 0: Unmatched CloseParen: CloseIndexer")]
    [InlineData("List<int, int> x", "Line 0, Column 0: Type List takes 1 generic arguments, but found 2.")]
    [InlineData("List<void> x", "Line 0, Column 0: Type List can't hold items of type Void.")]
    public void Refuses_what_can_not_be_joined(string text, string message)
    {
        // Reading and type building both sit inside the lambda, so an exception from either one is
        // caught.
        var exception = Assert.Throws<ScriptParsingException>(() =>
        {
            // Walks the whole stream and builds the type of each TypeToken, which brings wrong
            // generic arguments to light; other tokens are only read.
            foreach (var token in ScriptParser.ReadTokens(text)) (token as TypeToken)?.BuildType();
        });

        Assert.Equal("Script parsing exception on " + message, exception.Message);
    }
}
