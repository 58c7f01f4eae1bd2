/*
 * Evaluates the logical operators on two bool operands. CreateBinaryBoolOperator is the way in: it
 * checks both operand types while the script is parsed, then passes the node through Fold, so the
 * caller may only rely on getting an IValueGetter. BindGetter later turns the node into a
 * delegate.
 */
namespace Quarl.Scripting;

/// <summary><c>&amp;&amp;</c> and <c>||</c>. The right side is evaluated only when the left does not decide.</summary>
public sealed class BinaryBoolOperation : IValueGetter
{
    private readonly IValueGetter arg1;
    private readonly IValueGetter arg2;
    private readonly Operator operatorType;

    private BinaryBoolOperation(IValueGetter arg1, IValueGetter arg2, Operator operatorType)
    {
        this.arg1 = arg1;
        this.arg2 = arg2;
        this.operatorType = operatorType;
    }

    public static IValueGetter CreateBinaryBoolOperator(IValueGetter arg1, IValueGetter arg2, OperatorToken token)
    {
        EnsureBool("Left", arg1);
        EnsureBool("Right", arg2);
        return new BinaryBoolOperation(arg1, arg2, token.OperatorType).Fold(token, arg1, arg2);

        void EnsureBool(string side, IValueGetter arg)
        {
            if (arg.GetValueType() != typeof(bool))
            {
                throw new ScriptParsingException(
                    token, $"{side} side of operator {token.OperatorType} not of expected type bool: {arg.GetValueType().Name}");
            }
        }
    }

    public Type GetValueType() => typeof(bool);

    public Delegate BindGetter()
    {
        // Both operands are bound once, outside the lambdas; an evaluation only calls the
        // delegates.
        var left = arg1.GetAs<bool>();
        var right = arg2.GetAs<bool>();
        // Everything but And is treated as Or, so the factory must be given one of these two
        // operators.
        return operatorType == Operator.And
            ? (Getter<bool>)(context => left(context) && right(context))
            : (Getter<bool>)(context => left(context) || right(context));
    }

    /// <summary>
    /// Builds the exception and leaves throwing it to the caller.
    /// </summary>
    public Exception Refusal(Type requested) =>
        new ScriptRuntimeException($"Tried to retrieve result of applying {operatorType} as type {requested.Name}");
}
