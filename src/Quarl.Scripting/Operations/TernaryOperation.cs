/*
 * Evaluates a condition and then one of two values. The constructor settles two types: valueType,
 * which both branches share and callers see, and ResultType, in which the value is computed and
 * which may be wider. BindGetter dispatches on ResultType, so that Choice can bind both branches
 * to the same T.
 */
namespace Quarl.Scripting;

/// <summary><c>condition ? first : second</c>. Only the branch that the condition chooses is evaluated.</summary>
public sealed class TernaryOperation : IValueGetter
{
    private readonly IValueGetter condition;
    private readonly IValueGetter arg1;
    private readonly IValueGetter arg2;
    private readonly Type valueType;

    public TernaryOperation(IValueGetter condition, IValueGetter arg1, IValueGetter arg2, Token source)
    {
        if (condition.GetValueType() != typeof(bool))
        {
            throw new ScriptParsingException(
                source, $"Condition of Ternary Operator must be a boolean value: type {condition.GetValueType().Name}.");
        }
        this.condition = condition;
        this.arg1 = arg1;
        this.arg2 = arg2;
        valueType = CommonType(arg1.GetValueType(), arg2.GetValueType(), source);
        // A branch may compute in a wider type than it reports: minus a uint variable reports uint
        // but yields a long. In that case the branches' result types are promoted together, and
        // valueType serves if they have no common promotion.
        var isWidened = arg1.ResultType != arg1.GetValueType() || arg2.ResultType != arg2.GetValueType();
        ResultType = isWidened && BuiltInTypes.IsNumeric(valueType)
            ? ParsingExtensions.GetBinaryPromotedType(arg1.ResultType, arg2.ResultType) ?? valueType
            : valueType;
    }

    public Type ResultType { get; }

    public OperatorToken? Quotient => arg1.Quotient ?? arg2.Quotient;

    public Type GetValueType() => valueType;

    public Delegate BindGetter() => BuiltInTypes.Dispatch(ResultType, new Choice(condition, arg1, arg2));

    public Exception Refusal(Type requested) => new ScriptRuntimeException(
        $"Tried to implicitly cast the results of {this} to type {requested.Name} instead of argument type {valueType.Name}");

    /// <summary>
    /// Assignability is tried first, in both directions, so string and object give object whichever
    /// comes first, and two bytes stay byte. Only numbers of which neither type is assignable to
    /// the other are promoted; other pairs fail at the source token.
    /// </summary>
    private static Type CommonType(Type first, Type second, Token source)
    {
        if (first.IsAssignableFrom(second)) return first;
        if (second.IsAssignableFrom(first)) return second;
        if (!BuiltInTypes.IsNumeric(first) || !BuiltInTypes.IsNumeric(second))
        {
            throw new ScriptParsingException(source, $"Incompatible argments in Ternary operator: {first.Name} vs {second.Name}");
        }
        return ParsingExtensions.GetBinaryPromotedType(source, first, second);
    }

    private readonly struct Choice(IValueGetter condition, IValueGetter arg1, IValueGetter arg2) : ITypeAction<Delegate>
    {
        public Delegate Run<T>()
        {
            var choose = condition.GetAs<bool>();
            // Both branches are bound although one will run, so a branch that cannot be read as T
            // fails here and not when it is first chosen.
            var first = arg1.GetAs<T>();
            var second = arg2.GetAs<T>();
            return (Getter<T>)(context => choose(context) ? first(context) : second(context));
        }
    }
}
