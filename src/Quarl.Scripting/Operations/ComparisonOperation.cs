/*
 * Turns two operands and an ordering operator into a node that yields bool. The factory refuses
 * unsuitable static types and folds the node to a constant when both operands are literals.
 * Otherwise binding looks at the types the operands really deliver, picks one common number type
 * and returns a delegate made for it. Enumerations take a detour through their numbers, and pairs
 * left over bind to a delegate that throws.
 */
using System.Numerics;

namespace Quarl.Scripting;

/// <summary>The ordering operators.</summary>
public sealed class ComparisonOperation : IValueGetter
{
    private readonly IValueGetter arg1;
    private readonly IValueGetter arg2;
    private readonly Operator operatorType;

    private ComparisonOperation(IValueGetter arg1, IValueGetter arg2, Operator operatorType)
    {
        this.arg1 = arg1;
        this.arg2 = arg2;
        this.operatorType = operatorType;
    }

    public static IValueGetter CreateComparisonOperation(IValueGetter arg1, IValueGetter arg2, OperatorToken token)
    {
        // Refuses pairs without a common type, such as ulong and int.
        ParsingExtensions.GetBinaryPromotedType(token, arg1.GetValueType(), arg2.GetValueType());
        return new ComparisonOperation(arg1, arg2, token.OperatorType).Fold(token, arg1, arg2);
    }

    public Type GetValueType() => typeof(bool);

    public Delegate BindGetter()
    {
        // ResultType counts here, not the static type: minus a byte holding 1 is statically a byte
        // but delivers the int -1.
        var left = arg1.ResultType;
        var right = arg2.ResultType;
        if (BuiltInTypes.IsNumeric(left) && BuiltInTypes.IsNumeric(right)
            && ParsingExtensions.GetBinaryPromotedType(left, right) is { } promoted)
        {
            return BuiltInTypes.DispatchNumber(promoted, new Comparing(arg1, arg2, operatorType));
        }

        if (left.IsEnum && left == right)
        {
            // Both sides now deliver int, so this second binding ends in the numeric branch above.
            return new ComparisonOperation(EnumNumber.Of(arg1), EnumNumber.Of(arg2), operatorType).BindGetter();
        }
        var message = left == typeof(string) || right == typeof(string)
            ? OperationUtility.DescribeMissing(left, OverloadedOperation.GetOverloadName(operatorType), left, right)
            : $"Cannot apply operator {operatorType.Symbol()} to types {left.Name} and {right.Name}";
        // Binding succeeds and the error waits until the comparison is evaluated; when both
        // operands are literals, Fold evaluates at once and reports it as a parsing error.
        return (Getter<bool>)(_ => throw new ScriptRuntimeException(message));
    }

    public Exception Refusal(Type requested) =>
        new ScriptRuntimeException($"Tried to retrieve result of applying {operatorType} as type {requested.Name}");

    private readonly struct Comparing(IValueGetter arg1, IValueGetter arg2, Operator operatorType) : INumberAction<Delegate>
    {
        public Delegate Run<T>() where T : struct, INumber<T>, IMinMaxValue<T>
        {
            var left = arg1.GetAs<T>();
            var right = arg2.GetAs<T>();
            // Each operator has its own comparison because none is the negation of another for
            // real numbers: with NaN on either side all four are false.
            return operatorType switch
            {
                Operator.IsGreaterThan => (Getter<bool>)(context => left(context) > right(context)),
                Operator.IsGreaterThanOrEqualTo => (Getter<bool>)(context => left(context) >= right(context)),
                Operator.IsLessThan => (Getter<bool>)(context => left(context) < right(context)),
                _ => (Getter<bool>)(context => left(context) <= right(context)),
            };
        }
    }
}
