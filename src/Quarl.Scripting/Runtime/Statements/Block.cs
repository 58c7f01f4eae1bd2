namespace Quarl.Scripting;

/// <summary>Statements that run one after the other: those between braces, or of one section of a <c>switch</c>.</summary>
public sealed class Block : Statement
{
    private readonly List<IExecutable> statements = [];

    /// <summary>Reads statements up to the brace, the label or the end that closes the block, which stays current.</summary>
    public Block(TokenCursor tokens, CompilationContext compilationContext)
    {
        var scope = compilationContext.CreateChildScope();
        while (!IsAtEnd(tokens))
        {
            if (ParseNextStatement(tokens, scope) is { } statement) statements.Add(statement);
        }
    }

    public override Step BindStep() => statements.GetStep();

    private static bool IsAtEnd(TokenCursor tokens) => tokens.Current
        is EOFToken
        or SeparatorToken { Separator: Separator.CloseCurlyBoi }
        or KeywordToken { Keyword: Keyword.Case or Keyword.Default };
}
