/*
 * Requires truth values on both sides when it is constructed, and notes which left value settles
 * the result. The step reads the left side first and evaluates and stores the right side only if
 * the left one has not settled it.
 */
namespace Quarl.Scripting;

/// <summary><c>&amp;=</c> and <c>|=</c> on truth values. The right side is left alone where the left side decides.</summary>
public sealed class BooleanInPlaceOperation : Statement
{
    private readonly IValue assignee;
    private readonly IValueGetter value;
    private readonly bool decisive;

    public BooleanInPlaceOperation(IValue assignee, IValueGetter value, OperatorToken operatorToken)
    {
        if (assignee.GetValueType() != typeof(bool))
        {
            throw new ScriptParsingException(
                operatorToken, $"Left Argument {assignee} of Operator {operatorToken} is not a bool: type {assignee.GetValueType().Name}");
        }
        if (value.GetValueType() != typeof(bool))
        {
            throw new ScriptParsingException(operatorToken, $"Right Argument {value} of Operator {operatorToken} is not a bool.");
        }
        this.assignee = assignee;
        this.value = value;
        // True settles an or, false settles an and. With true on the left of |=, the right side
        // never runs and nothing is stored; with false, the right value becomes the result.
        decisive = operatorToken.OperatorType == Operator.OrEquals;
    }

    public override Step BindStep()
    {
        var left = assignee.GetAs<bool>();
        var right = value.GetAs<bool>();
        var store = assignee.SetAs<bool>();
        var decided = decisive;
        return context =>
        {
            if (left(context) != decided) store(context, right(context));
            return FlowState.Nominal;
        };
    }
}
