/*
 * Turns a script's tokens into executable statements by recursive descent. ParseNextStatement is
 * the way in, also for the bodies of branches and loops: it notes the place, lets ParseStatement
 * choose by the kind of the current token, and wraps the outcome with that place. Keywords lead on
 * to the constructs they open, a leading type to a declaration or a member access, and other
 * expressions to ParseExecutable. The methods share no state but the cursor, which moves forward
 * as they read, and the compilation context, which carries the scope.
 */
namespace Quarl.Scripting;

// Each operation starts on the first token of what it reads and ends on the first token after it.
public abstract partial class Statement
{
    /// <summary>The next statement, or null for a lone semicolon or a constant, which leave nothing to run.</summary>
    public static IExecutable? ParseNextStatement(TokenCursor tokens, CompilationContext context)
    {
        // The place is read first, because parsing moves the cursor past the statement.
        var place = tokens.Current.Position;
        return ParseStatement(tokens, context) is { } statement ? new PlacedStatement(statement, place) : null;
    }

    internal static void EnsureNotVoid(Type type, Token typeToken)
    {
        if (type == typeof(void)) throw new ScriptParsingException(typeToken, "Cannot declare a member of type Void");
    }

    private static IExecutable? ParseStatement(TokenCursor tokens, CompilationContext context)
    {
        // Nested bodies come back here through recursion, so deep nesting in a script means a deep
        // call stack. The check therefore runs at each level, before going further down.
        Nesting.EnsureStack(tokens.Current);
        switch (tokens.Current)
        {
            case SeparatorToken { Separator: Separator.OpenCurlyBoi }:
                tokens.CautiousAdvance();
                var block = new Block(tokens, context);
                // A statement may be the last thing in the script, so checkEOF is off for the
                // token that ends it. Tokens in the middle of a statement are passed with the
                // default, since more has to follow.
                tokens.AssertAndAdvance(Separator.CloseCurlyBoi, checkEOF: false);
                return block;
            case SeparatorToken { Separator: Separator.Semicolon }:
                tokens.CautiousAdvance(checkEOF: false);
                return null;
            case SeparatorToken separator:
                throw new ScriptParsingException(separator, $"Statement cannot begin with a {separator.Separator}.");
            case KeywordToken keyword:
                return ParseKeywordStatement(keyword, tokens, context);
            case TypeToken type:
                return ParseTypeStatement(type, tokens, context, constDeclaration: false);
            case LiteralToken or IdentifierToken or OperatorToken:
                return ParseExecutable(tokens, context);
            default:
                throw new ScriptParsingException(tokens.Current, $"Unexpected TokenType: {tokens.Current}");
        }
    }

    private static IExecutable? ParseKeywordStatement(KeywordToken token, TokenCursor tokens, CompilationContext context)
    {
        switch (token.Keyword)
        {
            case Keyword.If:
                return ParseIf(token, tokens, context);
            case Keyword.Switch:
                return ParseSwitch(token, tokens, context);
            case Keyword.While:
                // Each loop gets a child scope marked as a loop context, shared by its head and
                // its body. If and switch hand on the context they were given, so a loop around
                // them still counts inside them.
                return ParseWhile(token, tokens, context.CreateChildScope(loopContext: true));
            case Keyword.For:
                return ParseFor(token, tokens, context.CreateChildScope(loopContext: true));
            case Keyword.ForEach:
                return ParseForEach(token, tokens, context.CreateChildScope(loopContext: true));
            case Keyword.Continue or Keyword.Break:
                tokens.CautiousAdvance();
                tokens.AssertAndAdvance(Separator.Semicolon, checkEOF: false);
                return new ControlStatement(token, context);
            case Keyword.Return:
                tokens.CautiousAdvance();
                // For a bare "return;" the optional expression is null, which ReturnStatement
                // checks as void.
                var statement = new ReturnStatement(token, Expression.ParseNextOptionalGetterExpression(tokens, context), context);
                tokens.AssertAndAdvance(Separator.Semicolon, checkEOF: false);
                return statement;
            case Keyword.Const:
                tokens.CautiousAdvance();
                return tokens.Current is TypeToken type
                    ? ParseTypeStatement(type, tokens, context, constDeclaration: true)
                    : throw new ScriptParsingException(
                        token, $"The Const keyword can only appear at the start of a declaration: {token}");
            case Keyword.Else or Keyword.ElseIf:
                // ParseIf takes the else and else-if tokens that belong to it, so one that arrives
                // here has no if before it.
                throw new ScriptParsingException(token, $"Unpaired {token.Keyword} token: {token}");
            case Keyword.Global or Keyword.Extern:
                throw new ScriptParsingException(
                    token, $"{token.Keyword} variable declarations invalid in local context.  Put them outside classes and methods.");
            default:
                throw new ScriptParsingException(token, $"A Statement cannot begin with this keyword: {token}");
        }
    }

    private static IExecutable? ParseTypeStatement(
        TypeToken typeToken, TokenCursor tokens, CompilationContext context, bool constDeclaration)
    {
        var type = tokens.ReadTypeAndAdvance();
        // A leading type opens either a declaration, as in "int x;", or a member access, as in
        // "string.Format(...);". Only the token after the type tells them apart. By then the
        // cursor has passed the type, so the type token is handed over separately.
        if (tokens.TestWithoutAdvancing(Operator.MemberAccess)) return ParseExecutable(tokens, context, typeToken);

        EnsureNotVoid(type, typeToken);
        var identifier = tokens.GetTokenAndAdvance<IdentifierToken>();
        // The semicolon decides the form: "int x;" ends here without an initializer, while "int x
        // = 1;" goes on to the assignment below. Anything else after the name is refused.
        if (tokens.TestAndConditionallyAdvance(Separator.Semicolon, checkEOF: false))
        {
            return constDeclaration
                ? throw new ScriptParsingException(typeToken, "const variable declared without a value.  What is the point?")
                : new DeclarationOperation(identifier, type, context);
        }

        if (!tokens.TestWithoutAdvancing(Operator.Assignment))
        {
            throw new ScriptParsingException(identifier, $"Invalid variable declaration: {typeToken} {identifier} {tokens.Current}");
        }
        tokens.CautiousAdvance();
        var initializer = Expression.ParseNextGetterExpression(tokens, context);
        tokens.AssertAndAdvance(Separator.Semicolon, checkEOF: false);
        // This may be null: a constant leaves nothing to run, and ParseNextStatement then returns
        // null as it does for a lone semicolon.
        return DeclarationOperation.CreateDeclaration(identifier, type, initializer, constDeclaration, context);
    }

    /// <summary>
    /// Reads an expression that stands as a statement, with its semicolon. A firstType is a type
    /// the cursor has already passed, with which the expression begins.
    /// </summary>
    private static IExecutable ParseExecutable(TokenCursor tokens, CompilationContext context, TypeToken? firstType = null)
    {
        var statement = Expression.ParseNextExecutableExpression(tokens, context, firstType);
        tokens.AssertAndAdvance(Separator.Semicolon, checkEOF: false);
        return statement;
    }

    private static IfStatement ParseIf(KeywordToken keyword, TokenCursor tokens, CompilationContext context)
    {
        // An else-if chain calls this method directly, without going through ParseStatement, so
        // the stack has to be checked here as well.
        Nesting.EnsureStack(tokens.Current);
        tokens.CautiousAdvance();
        var condition = ParseInParentheses(tokens, context);
        // Each branch has its own child scope. The first one must leave something to run, so "if
        // (a) ;" is refused, whereas an else branch may be null.
        var trueBlock = ParseNextStatement(tokens, context.CreateChildScope())
            ?? throw new ScriptParsingException(keyword, $"No statement returned for If block: {keyword}");
        var next = tokens.Current;
        IExecutable? falseBlock = null;
        // An else-if becomes an if statement nested in the false branch: "if (a) f(); else if (b)
        // g();" is read as if a then f, else (if b then g). The token is only tested here, because
        // the nested call advances past it itself. It gets an If keyword made at the same
        // position.
        if (tokens.TestWithoutAdvancing(Keyword.ElseIf)) falseBlock = ParseIf(new KeywordToken(next, Keyword.If), tokens, context);
        else if (tokens.TestAndConditionallyAdvance(Keyword.Else)) falseBlock = ParseNextStatement(tokens, context.CreateChildScope());
        return new IfStatement(condition, trueBlock, falseBlock, keyword);
    }

    private static WhileStatement ParseWhile(KeywordToken keyword, TokenCursor tokens, ScopeCompilationContext scope)
    {
        tokens.CautiousAdvance();
        var condition = ParseInParentheses(tokens, scope);
        // The body may be null, as in "while (a);", and the loop then only evaluates its
        // condition.
        return new WhileStatement(condition, ParseNextStatement(tokens, scope), keyword);
    }

    private static ForStatement ParseFor(KeywordToken keyword, TokenCursor tokens, ScopeCompilationContext scope)
    {
        tokens.CautiousAdvance();
        tokens.AssertAndAdvance(Separator.OpenParen);
        // The initialization is a whole statement and takes its own semicolon, so none is asserted
        // here, unlike after the condition. With "for (; ..." the lone semicolon yields null.
        var initialization = ParseNextStatement(tokens, scope);
        var condition = Expression.ParseNextGetterExpression(tokens, scope);
        tokens.AssertAndAdvance(Separator.Semicolon);
        var increment = ParseForIncrementer(tokens, scope);
        tokens.AssertAndAdvance(Separator.CloseParen);
        return new ForStatement(initialization, condition, increment, ParseNextStatement(tokens, scope), keyword);
    }

    /// <summary>
    /// Reads the comma-separated increments up to the closing parenthesis, which stays for the
    /// caller. They carry no semicolon, so ParseExecutable can't be used. "i++" comes back as it
    /// is, "i++, j--" as one MultiStatement of two, and an empty place as null.
    /// </summary>
    private static IExecutable? ParseForIncrementer(TokenCursor tokens, CompilationContext context)
    {
        if (tokens.TestWithoutAdvancing(Separator.CloseParen)) return null;
        var statements = new List<IExecutable>();
        do
        {
            statements.Add(Expression.ParseNextExecutableExpression(tokens, context));
        }
        while (tokens.TestAndConditionallyAdvance(Separator.Comma));
        return statements.Count == 1 ? statements[0] : new MultiStatement(statements);
    }

    private static ForEachStatement ParseForEach(KeywordToken keyword, TokenCursor tokens, ScopeCompilationContext scope)
    {
        tokens.CautiousAdvance();
        tokens.AssertAndAdvance(Separator.OpenParen);
        var typeToken = tokens.Current;
        var type = tokens.ReadTypeAndAdvance();
        EnsureNotVoid(type, typeToken);
        var identifier = tokens.GetTokenAndAdvance<IdentifierToken>();
        // The declaration is built on the loop's scope before the identifier expression and the
        // body, which refer to the variable by name.
        var declaration = new DeclarationOperation(identifier, type, scope);
        tokens.AssertAndAdvance(Keyword.In);
        var container = Expression.ParseNextGetterExpression(tokens, scope);
        tokens.AssertAndAdvance(Separator.CloseParen);
        return new ForEachStatement(
            declaration, new IdentifierExpression(identifier, scope), container, ParseNextStatement(tokens, scope), keyword);
    }

    private static SwitchStatement ParseSwitch(KeywordToken keyword, TokenCursor tokens, CompilationContext context)
    {
        tokens.CautiousAdvance();
        var value = ParseInParentheses(tokens, context);
        tokens.AssertAndAdvance(Separator.OpenCurlyBoi);
        var sections = new Dictionary<object, Block>();
        Block? defaultBlock = null;
        // At least one section is needed: for "switch (x) { }" ParseLabels meets the closing
        // bracket without having read a label, and throws.
        do
        {
            var labels = ParseLabels(tokens, value.GetValueType(), defaultBlock is not null, out var isDefault);
            var block = new Block(tokens, context);
            // Labels that stand together share one block: "case 1: case 2:" stores the same block
            // under 1 and 2. A label already present, from this section or an earlier one, makes
            // TryAdd fail.
            foreach (var label in labels)
            {
                if (!sections.TryAdd(label, block))
                {
                    throw new ScriptParsingException(
                        tokens.Current, $"Multiple instances of case {label} found in switch statement.");
                }
            }

            // Set only after the section is read, so ParseLabels learns of a default in earlier
            // sections through hasDefault and finds a second one in the same section through its
            // own isDefault.
            if (isDefault) defaultBlock = block;
        }
        while (!tokens.TestAndConditionallyAdvance(Separator.CloseCurlyBoi, checkEOF: false));
        return new SwitchStatement(value, defaultBlock, sections);
    }

    /// <summary>The labels before one section of a <c>switch</c>.</summary>
    private static List<object> ParseLabels(TokenCursor tokens, Type switchType, bool hasDefault, out bool isDefault)
    {
        var labels = new List<object>();
        isDefault = false;
        while (true)
        {
            if (tokens.TestAndConditionallyAdvance(Keyword.Case))
            {
                var literal = tokens.GetTokenAndAdvance<LiteralToken>();
                tokens.AssertAndAdvance(Separator.Colon);
                // Labels are not widened: an int literal is refused for a long value, because long
                // is not assignable from int. Null is refused too, as it can't be a dictionary
                // key.
                if (literal.Value is null || !switchType.IsAssignableFrom(literal.ValueType))
                {
                    throw new ScriptParsingException(
                        tokens.Current,
                        $"Unable to assign switch case value {literal} of type {literal.ValueType.FullText()} "
                        + $"to switch value type {switchType.FullText()}");
                }
                labels.Add(literal.Value);
            }
            else if (tokens.TestAndConditionallyAdvance(Keyword.Default))
            {
                tokens.AssertAndAdvance(Separator.Colon);
                if (hasDefault || isDefault)
                {
                    throw new ScriptParsingException(tokens.Current, "Multiple instances of default found for switch statement.");
                }
                isDefault = true;
            }
            else if (isDefault || labels.Count > 0)
            {
                return labels;
            }
            else
            {
                throw new ScriptParsingException(tokens.Current, "Entered Switch condition body without condition labels.");
            }
        }
    }

    private static IValueGetter ParseInParentheses(TokenCursor tokens, CompilationContext context)
    {
        tokens.AssertAndAdvance(Separator.OpenParen);
        var value = Expression.ParseNextGetterExpression(tokens, context);
        tokens.AssertAndAdvance(Separator.CloseParen);
        return value;
    }
}
