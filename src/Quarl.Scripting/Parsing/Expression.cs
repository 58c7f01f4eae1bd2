/*
 * Reads expressions by recursive descent from a TokenCursor that all methods move forward
 * together. ParseNextExpression has CollectNext add units until a separator ends the expression,
 * and whatever is nested, such as brackets, branches, arguments and items, comes back to
 * ParseNextExpression with a list of its own. A method that reads an opening bracket also consumes
 * the closing one, but the separator that ends an expression is left for the caller to check.
 * Names are resolved during collecting, so the CompilationContext must know them by then.
 */
namespace Quarl.Scripting;

/// <summary>
/// Parses one expression at a time, in two phases: the tokens are collected into a flat list of units, where everything in
/// brackets is already a finished node, and the list is then reduced to a single node, operator by operator.
/// </summary>
public static partial class Expression
{
    private const string MisplacedInitializer =
        "Initializer Lists only function on collections. "
        + "Did you enter the wrong type, or possibly omit a semicolon at the end of the expression?";

    /// <summary>The next expression, or null if it is empty. The separator that ends it stays current.</summary>
    /// <param name="firstType">A type that a statement has already consumed before a member access.</param>
    public static IExpression? ParseNextExpression(TokenCursor tokens, CompilationContext context, TypeToken? firstType = null)
    {
        // All nesting passes through this method, so one check covers parentheses, indexes,
        // branches, arguments and items. Without it a deeply nested script could overflow the
        // stack, which .NET can't catch.
        Nesting.EnsureStack(tokens.Current);
        var units = new List<ParsingUnit>();
        // Becomes the unit to the left of the member access that follows, where
        // ReduceMemberAccessAndIndexing looks for the type of a static member.
        if (firstType is not null) units.Add(ParsingUnit.Of(firstType));
        // The loop ends only because CollectNext moves the cursor each time it returns true; a new
        // case there has to do the same.
        while (CollectNext(tokens, context, units))
        {
        }

        ReduceExpression(units, context);
        // An empty list is no error here, since a caller may allow it. More than one unit means
        // that no operator joined them, as in "a b", and the error points at the second.
        return units.Count switch
        {
            0 => null,
            1 => units[0].Expression,
            _ => throw new ScriptParsingException(units[1].FirstToken, "Failed to reduce Expression to one value."),
        };
    }

    public static IValueGetter ParseNextGetterExpression(TokenCursor tokens, CompilationContext context)
    {
        // Kept from before the parse, because the cursor has moved on by the time an error is
        // known and the message should point at the start.
        var first = tokens.Current;
        return ParseNextOptionalGetterExpression(tokens, context)
            ?? throw new ScriptParsingException(first, "Expected a Value expression, but found: ");
    }

    /// <summary>The next value, or null if no expression follows.</summary>
    public static IValueGetter? ParseNextOptionalGetterExpression(TokenCursor tokens, CompilationContext context)
    {
        var first = tokens.Current;
        // Only a missing expression gives null. One that is there but has no value, because it
        // isn't an IValueGetter, is an error even though the value is optional.
        return ParseNextExpression(tokens, context) switch
        {
            null => null,
            IValueGetter getter => getter,
            var other => throw new ScriptParsingException(first, $"Expected a Value expression, but found: {other}"),
        };
    }

    public static IExecutable ParseNextExecutableExpression(
        TokenCursor tokens, CompilationContext context, TypeToken? firstType = null)
    {
        var first = tokens.Current;
        var expression = ParseNextExpression(tokens, context, firstType);
        // An empty expression fails here too, because null isn't an IExecutable. A caller that
        // allows empty statements has to notice them before the call.
        return expression as IExecutable
            ?? throw new ScriptParsingException(first, $"Expected an executable expression, but found: {expression}");
    }

    /// <summary>Collects what the current token begins. False at a separator that ends the expression.</summary>
    private static bool CollectNext(TokenCursor tokens, CompilationContext context, List<ParsingUnit> units)
    {
        var token = tokens.Current;
        switch (token)
        {
            case SeparatorToken separator:
                return CollectSeparator(separator, tokens, context, units);
            // These two operators are collected together with what belongs to them, so their cases
            // must stand before the default, which would take the bare token alone.
            case OperatorToken { OperatorType: Operator.Ternary }:
                CollectTernary(token, tokens, context, units);
                break;
            case OperatorToken { OperatorType: Operator.MemberAccess }:
                CollectMemberAccess(token, tokens, context, units);
                break;
            case LiteralToken literal:
                tokens.CautiousAdvance();
                units.Add(ParsingUnit.Of(literal, literal));
                break;
            case IdentifierToken identifier:
                // The name is consumed first, because a function call expects its opening
                // parenthesis to be the current token.
                tokens.CautiousAdvance();
                units.Add(ParsingUnit.Of(identifier, ParseIdentifier(identifier, tokens, context)));
                break;
            case KeywordToken { Keyword: Keyword.New }:
                tokens.CautiousAdvance();
                units.Add(ParsingUnit.Of(token, ParseConstruction(token, tokens, context)));
                break;
            // An expression has to be ended by a separator. At the end of the script there is
            // none, and the loop would otherwise have nothing to stop it.
            case EOFToken:
                throw new ScriptParsingException(token, $"Expression ended unexpectedly: {token}");
            default:
                // Other operators, casts and type names go into the list as bare tokens; what they
                // apply to is settled in the reduction.
                tokens.CautiousAdvance();
                units.Add(ParsingUnit.Of(token));
                break;
        }

        return true;
    }

    private static bool CollectSeparator(
        SeparatorToken token, TokenCursor tokens, CompilationContext context, List<ParsingUnit> units)
    {
        switch (token.Separator)
        {
            case Separator.OpenParen:
                tokens.CautiousAdvance();
                // The content becomes a single operand, so the outer list of (1 + 2) * 3 has three
                // units and its passes never see the plus.
                units.Add(ParsingUnit.Of(token, ParseNextExpression(tokens, context)));
                tokens.AssertAndAdvance(Separator.CloseParen);
                return true;
            case Separator.OpenIndexer:
                // ParseIndex consumes both brackets. The unit waits in the list until the
                // reduction joins it to the target on its left.
                units.Add(ParsingUnit.OfIndex(token, ParseIndex(token, tokens, context)));
                return true;
            // Initializers are read by ParseItems as part of a construction, so a curly bracket
            // that arrives here doesn't belong to one.
            case Separator.OpenCurlyBoi:
                throw new ScriptParsingException(
                    token, $"CurlyBois cannot exist in an expression.  Are you missing a semicolon?: {token}");
            case Separator.Arrow:
                throw new ScriptParsingException(token, $"Unexpected Separator: {token.Separator}");
            // Closing brackets, commas, colons and semicolons end the expression. The token isn't
            // consumed, so the caller can check that it is the one it expects.
            default:
                return false;
        }
    }

    /// <summary>The value between square brackets.</summary>
    private static IValueGetter ParseIndex(Token errorSource, TokenCursor tokens, CompilationContext context)
    {
        tokens.AssertAndAdvance(Separator.OpenIndexer);
        var index = ParseNextExpression(tokens, context);
        // An empty index gives null and is refused here as well. In a[1, 2] the expression stops
        // at the comma, and the check for the closing bracket below fails.
        if (index is not IValueGetter getter)
        {
            throw new ScriptParsingException(errorSource, $"Index operation requires value type: {index}");
        }
        tokens.AssertAndAdvance(Separator.CloseIndexer);
        return getter;
    }

    /// <summary>
    /// Collects the operator and both of its branches. The second branch takes in all that follows, so
    /// <c>c ? a : b + 1</c> has <c>b + 1</c> in it and a chain nests to the right.
    /// </summary>
    private static void CollectTernary(Token token, TokenCursor tokens, CompilationContext context, List<ParsingUnit> units)
    {
        units.Add(ParsingUnit.Of(token));
        tokens.CautiousAdvance();
        var first = tokens.Current;
        // The first branch stops at the colon, because CollectSeparator ends an expression there.
        // In c ? d ? 1 : 2 : 3 the inner operator takes the first colon and leaves the second for
        // this one.
        units.Add(ParsingUnit.Of(first, ParseNextExpression(tokens, context)));
        tokens.AssertAndAdvance(Separator.Colon);
        first = tokens.Current;
        // The separator that stops this branch also stops the outer loop, so a list holds at most
        // one ternary operator, with its two branches as the last units.
        units.Add(ParsingUnit.Of(first, ParseNextExpression(tokens, context)));
    }

    private static void CollectMemberAccess(Token token, TokenCursor tokens, CompilationContext context, List<ParsingUnit> units)
    {
        tokens.CautiousAdvance();
        var name = tokens.GetIdentifierAndAdvance();
        // Null means a field or property, while an empty array means a call without arguments, as
        // in a.b(). The two must stay distinct. The member itself is looked up in the reduction,
        // when the target's type is known.
        var arguments = tokens.TestWithoutAdvancing(Separator.OpenParen) ? ParseArguments(tokens, context) : null;
        // Type arguments are accepted only on a call: a.b<int>() passes, a.b<int> doesn't.
        if (arguments is null && name.GenericArguments is not null)
        {
            throw new ScriptParsingException(token, $"Unexpected GenericArguments in member context: {Operator.MemberAccess}");
        }
        units.Add(ParsingUnit.Of(token, new MemberAccess(name.Identifier, arguments, name.GenericArguments)));
    }

    /// <summary>
    /// Handles only names that stand on their own; those after a dot are read by
    /// CollectMemberAccess, so a member may share its name with a variable. A constant turns into
    /// its value here and keeps its Quotient. A function's name must be followed by parentheses,
    /// since ParseArguments insists on them.
    /// </summary>
    private static IExpression ParseIdentifier(IdentifierToken identifier, TokenCursor tokens, CompilationContext context)
    {
        var name = identifier.Identifier;
        if (context.FindConstant(name) is { } constant) return new ConstantToken(identifier, constant.Value, constant.ValueType) { Quotient = constant.Quotient };
        if (context.FindVariable(name) is { } variable) return new IdentifierExpression(variable);
        if (context.ScriptContext.HasExistingFunction(name)) return ParseFunctionCall(identifier, tokens, context);
        throw new ScriptParsingException(identifier, first => $"Unidentified Identifier: {name} on line {identifier.Position.Line + first}");
    }

    /// <summary>What follows <c>new</c>.</summary>
    private static IValueGetter ParseConstruction(Token source, TokenCursor tokens, CompilationContext context)
    {
        // Kept because MakeArray needs the token if a count follows, and the cursor has left it by
        // then.
        var typeToken = tokens.Current as TypeToken;
        var type = tokens.ReadTypeAndAdvance();
        var hasCount = tokens.TestWithoutAdvancing(Separator.OpenIndexer);
        if (hasCount || type.IsArray)
        {
            // In new int[3] the type read is int and the array type is made from it. In new int[]
            // { 1, 2 } the type is already an array and there is no count. Count and items may
            // each be null.
            var arrayType = hasCount ? typeToken!.MakeArray().Type : type;
            var count = hasCount ? ParseIndex(tokens.Current, tokens, context) : null;
            return new ConstructArrayExpression(arrayType, count, ParseInitializer(arrayType), source);
        }

        // Parentheses are required even before an initializer, because ParseArguments fails
        // without them.
        var arguments = ParseArguments(tokens, context);
        // Empty curly brackets give an empty array, not null, and so still count as an
        // initializer.
        return ParseInitializer(type) is { } items
            ? new ConstructInitializedCollectionExpression(type, arguments, items)
            : new ConstructObjectExpression(type, arguments);

        IValueGetter[]? ParseInitializer(Type collectionType)
        {
            if (!tokens.TestWithoutAdvancing(Separator.OpenCurlyBoi)) return null;
            // The type is checked before any item is read, so the error points at the new keyword
            // and not at an item.
            var itemType = collectionType.GetInitializerItemType() ?? throw new ScriptParsingException(source, MisplacedInitializer);
            return ParseItems(tokens, itemType, context);
        }
    }

    /// <summary>The items between curly brackets.</summary>
    private static IValueGetter[] ParseItems(TokenCursor tokens, Type itemType, CompilationContext context)
    {
        tokens.AssertAndAdvance(Separator.OpenCurlyBoi);
        var items = new List<IValueGetter>();
        // Empty brackets have to be caught first, since the loop demands a value. For the same
        // reason a comma before the closing bracket is an error: { 1, } asks for a second item and
        // finds none.
        if (!tokens.TestWithoutAdvancing(Separator.CloseCurlyBoi))
        {
            do
            {
                var first = tokens.Current;
                var item = ParseNextGetterExpression(tokens, context);
                // The type is only checked here. The item is added as it was read, without a
                // conversion.
                if (!itemType.AssignableOrConvertibleFromType(item.GetValueType()))
                {
                    throw new ScriptParsingException(
                        first,
                        "Initializer List Argument must be of appropriate value type: "
                        + $"Expected: {itemType.Name}, Found: {item.GetValueType().Name}");
                }
                items.Add(item);
            }
            while (tokens.TestAndConditionallyAdvance(Separator.Comma));
        }

        tokens.AssertAndAdvance(Separator.CloseCurlyBoi);
        return [.. items];
    }

    /// <summary>The arguments of a call, parentheses included.</summary>
    private static InvocationArgument[] ParseArguments(TokenCursor tokens, CompilationContext context)
    {
        tokens.AssertAndAdvance(Separator.OpenParen);
        if (tokens.TestAndConditionallyAdvance(Separator.CloseParen)) return [];
        var arguments = new List<InvocationArgument>();
        do
        {
            // Two positions are kept: this one for a misplaced keyword, and the one after
            // GetArgumentType for an unsuitable expression.
            var keyword = tokens.Current;
            var kind = tokens.GetArgumentType();
            if (kind == ArgumentType.Params)
            {
                throw new ScriptParsingException(keyword, $"Keyword params is just used for method declaration: {keyword}");
            }
            var first = tokens.Current;
            var expression = ParseNextExpression(tokens, context);
            // The kind decides what the expression must be able to do: ref needs reading and
            // writing, out only writing, and a plain argument only reading. A missing expression
            // matches none of them, so f(1, ) fails here and null never gets past this check.
            var demand = kind switch
            {
                ArgumentType.Ref => expression is IValue ? null : "settable and gettable",
                ArgumentType.Out => expression is IValueSetter ? null : "settable values",
                _ => expression is IValueGetter ? null : "gettable values",
            };
            if (demand is not null) throw new ScriptParsingException(first, $"{kind} Function Arguments must be {demand}: {expression}");
            // A ref argument is read and written through one target, so it is settled as in a
            // compound assignment. The cast holds because the check above demanded an IValue.
            if (kind == ArgumentType.Ref) expression = ((IValue)expression!).Settle(context);
            arguments.Add(new InvocationArgument(expression!, kind));
        }
        while (tokens.TestAndConditionallyAdvance(Separator.Comma));
        tokens.AssertAndAdvance(Separator.CloseParen);
        return [.. arguments];
    }

    /// <summary>The call of a script function whose name has been read.</summary>
    private static FunctionExecutableOperation ParseFunctionCall(
        IdentifierToken identifier, TokenCursor tokens, CompilationContext context)
    {
        // The arguments come first because their types choose the overload. A single exact match
        // wins over any number of looser ones, and an ambiguous call already throws inside
        // GetMatchingFunctionSignature, so null means that nothing fits.
        var arguments = ParseArguments(tokens, context);
        var signature = context.ScriptContext.GetMatchingFunctionSignature(identifier, arguments)
            ?? throw new ScriptParsingException(
                identifier,
                $"Failure to identify function of name {identifier.Identifier} and expected argument types ["
                + string.Join(", ", arguments.Select(argument => argument.GetValueType().Name)) + "]");
        // A void function gets the node without a value; one that returns something gets the node
        // that can be used inside a larger expression.
        return signature.ReturnType == typeof(void)
            ? new FunctionExecutableOperation(signature, arguments)
            : new FunctionValueOperation(signature, arguments);
    }
}
