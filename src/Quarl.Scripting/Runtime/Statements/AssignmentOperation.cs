/*
 * Checks the types while the script is parsed, so that a value the place can neither take nor
 * convert is reported at the operator and not during a run. The place itself then builds the step
 * that evaluates and stores the value.
 */
namespace Quarl.Scripting;

/// <summary>Plain assignment. The value is evaluated before anything of the place.</summary>
public sealed class AssignmentOperation : Statement
{
    private readonly IValue assignee;
    private readonly IValueGetter value;

    public AssignmentOperation(IValue assignee, IValueGetter value, OperatorToken source)
    {
        var assigneeType = assignee.GetValueType();
        var valueType = value.GetValueType();
        if (!assigneeType.AssignableOrConvertibleFromType(valueType))
        {
            throw new ScriptParsingException(
                source, $"Assignment operator has an incompatible type for {assigneeType.Name} variable: type {valueType.Name}");
        }
        this.assignee = assignee;
        this.value = value;
    }

    public override Step BindStep() => assignee.Assign(value);
}
