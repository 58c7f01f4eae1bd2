/*
 * Accepts only a text as the place, while the value may have any type and is turned into text by
 * ConcatenateOperator. The step reads, joins and stores in that order.
 */
namespace Quarl.Scripting;

/// <summary>Appends a value of any type to a text. A text that was never assigned counts as empty.</summary>
public sealed class PlusEqualsOperation : Statement
{
    private readonly IValue assignee;
    private readonly IValueGetter value;

    public PlusEqualsOperation(IValue assignee, IValueGetter value, OperatorToken source)
    {
        if (assignee.GetValueType() != typeof(string))
        {
            throw new ScriptParsingException(
                source,
                $"Assignee {assignee} for Operator {source} is not a numerical value or string: type {assignee.GetValueType().Name}");
        }
        this.assignee = assignee;
        this.value = value;
    }

    public override Step BindStep()
    {
        var before = assignee.GetAs<string?>();
        var appended = ConcatenateOperator.GetText(value);
        var store = assignee.SetAs<string>();
        // Null is accepted only from a value declared as string; from any other type it stops the
        // script before anything is stored.
        var mayBeNull = value.GetValueType() == typeof(string);
        return context =>
        {
            // The old text is read before the value is evaluated. If the place holds "a" and the
            // value sets it to "b" but returns "c", the result is "ac".
            var text = before(context);
            var addition = appended(context);
            if (addition is null && !mayBeNull) throw new ScriptRuntimeException("Only text can be appended, but the value is null.");
            store(context, ConcatenateOperator.Join(text, addition));
            return FlowState.Nominal;
        };
    }
}
