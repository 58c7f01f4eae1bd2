/*
 * Builds the expression for a binary operator by finding a method with the operator's host name,
 * such as op_Addition, on the operands' types. ClassRegistrar is asked for the left type first and
 * then for the right. If neither has the method, == and != go on to EqualityComparisonOperation,
 * while other operators throw a parsing exception at the operator.
 */
namespace Quarl.Scripting;

/// <summary>Binary operators on types that are not built in: registered types may define them.</summary>
public static class OverloadedOperation
{
    public static IExpression CreateOverloadedOperator(IValueGetter arg1, IValueGetter arg2, OperatorToken token)
    {
        var left = arg1.GetValueType();
        var right = arg2.GetValueType();
        var name = GetOverloadName(token.OperatorType);
        // Both operands keep their script order even if the right type supplies the method, so its
        // first parameter still receives the left operand.
        InvocationArgument[] arguments =
            [new InvocationArgument(arg1, ArgumentType.Standard), new InvocationArgument(arg2, ArgumentType.Standard)];
        // The left type wins if both define the operator. For a DateTime minus a TimeSpan,
        // TimeSpan is asked only if DateTime gives null; for two operands of one type the second
        // lookup is skipped, as it would repeat the first.
        if ((FindOn(left) ?? (right == left ? null : FindOn(right))) is { } operation) return operation;
        return token.OperatorType is Operator.IsEqualTo or Operator.IsNotEqualTo
            ? EqualityComparisonOperation.CreateEqualityComparisonOperator(arg1, arg2, token)
            : throw new ScriptParsingException(
                token, $"No overload for operator {token.OperatorType} and types {left.FullText()} and {right.FullText()} found.");

        IExpression? FindOn(Type type) => ClassRegistrar.GetStaticMethodExpression(type, null, arguments, name, token);
    }

    /// <summary>The name under which a type defines a binary operator.</summary>
    public static string GetOverloadName(Operator operatorType) => operatorType switch
    {
        Operator.Plus => "op_Addition",
        Operator.Minus => "op_Subtraction",
        Operator.Times => "op_Multiply",
        Operator.Divide => "op_Division",
        Operator.Modulo => "op_Modulus",
        Operator.BitwiseAnd => "op_BitwiseAnd",
        Operator.BitwiseOr => "op_BitwiseOr",
        Operator.BitwiseXOr => "op_ExclusiveOr",
        Operator.BitwiseLeftShift => "op_LeftShift",
        Operator.BitwiseRightShift => "op_RightShift",
        Operator.And => "op_LogicalAnd",
        Operator.Or => "op_LogicalOr",
        Operator.IsEqualTo => "op_Equality",
        Operator.IsNotEqualTo => "op_Inequality",
        Operator.IsGreaterThan => "op_GreaterThan",
        Operator.IsGreaterThanOrEqualTo => "op_GreaterThanOrEqual",
        Operator.IsLessThan => "op_LessThan",
        Operator.IsLessThanOrEqualTo => "op_LessThanOrEqual",
        _ => "",
    };
}
