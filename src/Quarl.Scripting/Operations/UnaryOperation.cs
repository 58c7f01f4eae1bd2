/*
 * Applies minus or complement to an operand. CreateUnaryOperation sends strings and types that are
 * not extended primitives to an operator method of their own, and has literals evaluated at once.
 * Other operands become a node that computes in ResultType, on which BindGetter dispatches
 * Binding.
 */
using System.Numerics;

namespace Quarl.Scripting;

/// <summary>Minus or complement of a number.</summary>
public sealed class UnaryOperation : IValueGetter
{
    private readonly IValueGetter arg;
    private readonly Operator operatorType;

    private UnaryOperation(IValueGetter arg, Operator operatorType)
    {
        this.arg = arg;
        this.operatorType = operatorType;
    }

    /// <summary>Small numbers give an <c>int</c>, and minus a <c>uint</c> a <c>long</c>: the result may be negative.</summary>
    public Type ResultType
    {
        get
        {
            // Starts from the operand's ResultType, not its value type, so nested operators keep
            // the width gained: minus a uint is a long, and minus that stays a long. The
            // complement of a uint remains a uint.
            var type = arg.ResultType;
            if (type.IsSmallIntegralType() || type == typeof(char)) return typeof(int);
            return type == typeof(uint) && operatorType == Operator.Negate ? typeof(long) : type;
        }
    }

    public OperatorToken? Quotient => arg.Quotient;

    public static IValueGetter CreateUnaryOperation(IValueGetter arg, OperatorToken token)
    {
        var type = arg.GetValueType();
        if (!type.IsExtendedPrimitive() || type == typeof(string))
        {
            var method = token.OperatorType == Operator.Negate ? "op_UnaryNegation" : "op_OnesComplement";
            return OperationUtility.CallStaticMethod(type, method, token, arg);
        }

        // The promoted type is used for literals only; a node derives its own in ResultType.
        var promoted = ParsingExtensions.GetUnaryPromotedType(token, type);
        var operation = new UnaryOperation(arg, token.OperatorType);
        return arg is LiteralToken ? operation.Evaluate(token, promoted) : operation;
    }

    /// <summary>
    /// Still the operand's type, even where ResultType is wider. GetAs accepts a request that fits
    /// either of them.
    /// </summary>
    public Type GetValueType() => arg.GetValueType();

    public Delegate BindGetter() => BuiltInTypes.DispatchNumber(ResultType, new Binding(arg, operatorType));

    public Exception Refusal(Type requested) => new ScriptRuntimeException(
        $"Tried to retrieve result of applying negation to {arg} of type {GetValueType().Name} as type {requested.Name}");

    private readonly struct Binding(IValueGetter arg, Operator operatorType) : INumberAction<Delegate>
    {
        /// <summary>
        /// INumber has no complement operator, so it is made by subtraction: 5 gives 0 - 5 - 1 =
        /// -6.
        /// </summary>
        public Delegate Run<T>() where T : struct, INumber<T>, IMinMaxValue<T>
        {
            // Reading the operand as T widens it before the sign changes: a uint 5 is read as the
            // long 5 and gives -5.
            var value = arg.GetAs<T>();

            // Two's complement: ~x is -x - 1.
            return operatorType == Operator.Negate
                ? (Getter<T>)(context => -value(context))
                : (Getter<T>)(context => T.Zero - value(context) - T.One);
        }
    }
}
