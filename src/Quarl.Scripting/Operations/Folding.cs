namespace Quarl.Scripting;

internal static class Folding
{
    /// <summary>
    /// The value of a node whose operands are all literals, or else the node itself. A script that can only fail there
    /// fails when it is compiled.
    /// </summary>
    public static IValueGetter Fold(this IValueGetter node, Token source, params ReadOnlySpan<IValueGetter> operands)
    {
        foreach (var operand in operands)
        {
            if (operand is not LiteralToken) return node;
        }

        return node.Evaluate(source, node.GetValueType());
    }

    /// <summary>Evaluates a node that reads no variables.</summary>
    public static ConstantToken Evaluate(this IValueGetter node, Token source, Type type)
    {
        CompileTime.EnsureLeft(source);
        try
        {
            return new ConstantToken(source, node.GetBoxed(type)(null!), type) { Quotient = node.Quotient };
        }
        catch (Exception exception) when (exception is not ScriptParsingException)
        {
            throw new ScriptParsingException(source, exception.Message, exception);
        }
    }
}
