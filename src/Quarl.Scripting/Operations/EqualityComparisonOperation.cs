/*
 * Compares two operands for equality and yields bool, with inequality as the negated result. The
 * factory checks the static types and folds literals. Binding chooses a typed comparison if both
 * sides deliver numbers with a common type or both deliver bool; all other pairs are read as
 * objects and sorted out by their runtime types on each evaluation. Numbers found that way are
 * sent back through the typed path, so boxed and unboxed numbers follow the same rule.
 */
using System.Numerics;

namespace Quarl.Scripting;

/// <summary>
/// <c>==</c> and <c>!=</c>. Numbers are equal in their common type, texts by content, objects by what they say themselves.
/// </summary>
public sealed class EqualityComparisonOperation : IValueGetter
{
    private readonly IValueGetter arg1;
    private readonly IValueGetter arg2;
    private readonly Operator operatorType;

    private EqualityComparisonOperation(IValueGetter arg1, IValueGetter arg2, Operator operatorType)
    {
        this.arg1 = arg1;
        this.arg2 = arg2;
        this.operatorType = operatorType;
    }

    public static IValueGetter CreateEqualityComparisonOperator(IValueGetter arg1, IValueGetter arg2, OperatorToken token)
    {
        var left = arg1.GetValueType();
        var right = arg2.GetValueType();
        // One direction is enough: the pair is refused only if neither type can be assigned or
        // converted from the other.
        if (!left.AssignableOrConvertibleFromType(right) && !right.AssignableOrConvertibleFromType(left))
        {
            throw new ScriptParsingException(
                token, $"Incompatible Types for {token.OperatorType} operator: {left.Name} and {right.Name}");
        }
        return new EqualityComparisonOperation(arg1, arg2, token.OperatorType).Fold(token, arg1, arg2);
    }

    public Type GetValueType() => typeof(bool);

    public Delegate BindGetter()
    {
        var equals = BindEquality();
        // Negating is right for NaN as well: NaN == NaN is false, so NaN != NaN is true.
        return operatorType == Operator.IsEqualTo ? equals : (Getter<bool>)(context => !equals(context));
    }

    public Exception Refusal(Type requested) => new ScriptRuntimeException(
        $"Return value of {operatorType} is a boolean, but it was accessed as {requested.Name}");

    private Getter<bool> BindEquality()
    {
        var left = arg1.ResultType;
        var right = arg2.ResultType;
        if (BuiltInTypes.IsNumeric(left) && BuiltInTypes.IsNumeric(right)
            && ParsingExtensions.GetBinaryPromotedType(left, right) is { } promoted)
        {
            return BuiltInTypes.DispatchNumber(promoted, new Comparing(arg1, arg2));
        }

        if (left == typeof(bool) && right == typeof(bool))
        {
            var first = arg1.GetAs<bool>();
            var second = arg2.GetAs<bool>();
            return context => first(context) == second(context);
        }

        var firstObject = arg1.GetAs<object?>();
        var secondObject = arg2.GetAs<object?>();
        return context => AreEqual(firstObject(context), secondObject(context));
    }

    /// <summary>Compares values whose types only show now.</summary>
    private bool AreEqual(object? left, object? right)
    {
        // With at least one side null, this reference comparison is true only when both are.
        if (left is null || right is null) return left == right;
        var leftType = left.GetType();
        var rightType = right.GetType();
        // Equal number types are kept out because Equals differs from the operator:
        // double.NaN.Equals(double.NaN) is true, while == says false.
        if (leftType == rightType && !BuiltInTypes.IsNumeric(leftType)) return left.Equals(right);
        if (BuiltInTypes.IsNumeric(leftType) && BuiltInTypes.IsNumeric(rightType)
            && ParsingExtensions.GetBinaryPromotedType(leftType, rightType) is not null)
        {
            // A boxed int 1 and a boxed long 1 are not equal by Equals, but here both become long
            // and match. Both constants are numbers with a common type, so BindEquality takes its
            // numeric branch and can't come back here. The operator is fixed to equality because
            // BindGetter does the negation.
            var comparison = new EqualityComparisonOperation(
                new ConstantToken(default, left, leftType), new ConstantToken(default, right, rightType), Operator.IsEqualTo);
            return comparison.BindEquality()(null!);
        }

        // What gets here has no common type, such as a bool and a number or two different
        // enumerations. If only one side is simple, the left value's own Equals decides below.
        if (IsSimple(leftType) && IsSimple(rightType))
        {
            throw new ScriptRuntimeException(
                $"Cannot apply operator {operatorType.Symbol()} to types {leftType.Name} and {rightType.Name}");
        }
        return left.Equals(right);

        static bool IsSimple(Type type) => type == typeof(bool) || type.IsEnum || BuiltInTypes.IsNumeric(type);
    }

    private readonly struct Comparing(IValueGetter arg1, IValueGetter arg2) : INumberAction<Getter<bool>>
    {
        public Getter<bool> Run<T>() where T : struct, INumber<T>, IMinMaxValue<T>
        {
            var left = arg1.GetAs<T>();
            var right = arg2.GetAs<T>();
            return context => left(context) == right(context);
        }
    }
}
