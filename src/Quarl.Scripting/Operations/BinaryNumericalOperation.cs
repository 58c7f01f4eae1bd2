/*
 * Builds and evaluates operators on numbers, enumeration values and pairs of bool. The factory
 * finds the promoted type, creates the node, rejects some operand types with a parsing exception
 * and passes the rest through Fold. The constructor fixes the operation type, and BindGetter uses
 * it to choose among the binding methods for enumerations, bool, bits, powers and arithmetic.
 * Separately, Quotient searches a tree of such nodes for a whole-number division that may lose a
 * remainder.
 */
using System.Numerics;

namespace Quarl.Scripting;

/// <summary>
/// Arithmetic, bitwise and shift operators on numbers and enumeration values. The operation is done in the common type of
/// the two operands, which is known when the node is built.
/// </summary>
public sealed class BinaryNumericalOperation : IValueGetter
{
    private readonly IValueGetter arg1;
    private readonly IValueGetter arg2;
    private readonly Operator operatorType;
    /// <summary>
    /// The type reported by GetValueType and named in Refusal. It can differ from operationType,
    /// which is derived from the ResultType of the operands.
    /// </summary>
    private readonly Type valueType;
    private readonly OperatorToken source;

    /// <summary>Null if the operator does not take these types, which only fails when the node is evaluated.</summary>
    private readonly Type? operationType;

    private BinaryNumericalOperation(IValueGetter arg1, IValueGetter arg2, Type promotedType, OperatorToken source)
    {
        this.arg1 = arg1;
        this.arg2 = arg2;
        this.source = source;
        operatorType = source.OperatorType;
        // Uses ResultType of the operands, whereas the promoted type passed in comes from their
        // GetValueType.
        operationType = GetOperationType(operatorType, arg1.ResultType, arg2.ResultType);
        valueType = operationType == typeof(bool) ? operationType : promotedType;
    }

    public Type ResultType => operationType ?? valueType;

    public OperatorToken? Quotient
    {
        // Gives the token of the first such division, this node before its operands and left
        // before right. The search goes down only through the operators from Plus to Divide, a
        // range that depends on the order in which Operator declares them.
        get
        {
            Nesting.EnsureStack();
            if (operatorType == Operator.Divide && ResultType.IsIntegralType() && LeavesRest()) return source;
            return operatorType is >= Operator.Plus and <= Operator.Divide ? arg1.Quotient ?? arg2.Quotient : null;
        }
    }

    /// <summary>Whether the operator takes operands of these types at all.</summary>
    internal bool IsSupported => operationType is not null;

    private bool IsShift => operatorType is Operator.BitwiseLeftShift or Operator.BitwiseRightShift;

    public static IValueGetter CreateBinaryNumericalOperation(IValueGetter arg1, IValueGetter arg2, OperatorToken token)
    {
        var left = arg1.GetValueType();
        var right = arg2.GetValueType();
        var promoted = ParsingExtensions.GetBinaryPromotedType(token, left, right);
        var operation = new BinaryNumericalOperation(arg1, arg2, promoted, token);
        if (left.IsEnum || right.IsEnum)
        {
            EnsureMovesEnum(left, right, token);
        }
        else if (operation.IsShift && !right.IsIntegralType() && !(arg1 is LiteralToken && arg2 is LiteralToken))
        {
            // Two literals escape this check; for them GetOperationType alone decides whether the
            // shift is supported.
            throw new ScriptParsingException(
                token, $"Operator {token.OperatorType} requires the second argument be an integral type. Received {right.FullText()}.");
        }
        return operation.Fold(token, arg1, arg2);
    }

    public Type GetValueType() => valueType;

    public Delegate BindGetter()
    {
        if (operationType is null)
        {
            var message = $"Cannot apply operator {operatorType.Symbol()} to types {arg1.ResultType.Name} and {arg2.ResultType.Name}";
            // The failure waits inside the delegate: binding succeeds and each call throws.
            return (Getter<object?>)(_ => throw new ScriptRuntimeException(message));
        }

        // Enumerations and bool must be handled before the range test below. A bool & would
        // otherwise enter the switch, match none of its integer types and be bound as a power.
        if (operationType.IsEnum) return BindEnum(operationType);
        if (operationType == typeof(bool)) return BindBool();
        // Relies on Operator declaring the bitwise and shift operators in one unbroken run.
        if (operatorType is >= Operator.BitwiseAnd and <= Operator.BitwiseRightShift)
        {
            return Type.GetTypeCode(operationType) switch
            {
                TypeCode.Int32 => BindBits<int>(),
                TypeCode.UInt32 => BindBits<uint>(),
                TypeCode.Int64 => BindBits<long>(),
                TypeCode.UInt64 => BindBits<ulong>(),
                _ => BindPower(),
            };
        }

        // Turns the type known only at run time into the type argument of Run, so the arithmetic
        // itself works on unboxed values.
        return BuiltInTypes.DispatchNumber(operationType, new Arithmetic(arg1, arg2, operatorType));
    }

    public Exception Refusal(Type requested) => new ScriptRuntimeException(
        $"Return value of {operatorType} is {valueType.FullText()}, but it was accessed as {requested.Name}");

    /// <summary>An enumeration value can be moved by a small number, and that is all.</summary>
    private static void EnsureMovesEnum(Type left, Type right, OperatorToken token)
    {
        // With an enumeration on both sides this is the right one, which then has to pass the same
        // test as a number.
        var other = left.IsEnum ? right : left;
        if (token.OperatorType is not (Operator.Plus or Operator.Minus) || !other.IsEnumCompatible())
        {
            throw new ScriptParsingException(
                token, $"Operator {token.OperatorType} cannot be applied to operands of type {left.FullText()} and {right.FullText()}.");
        }
    }

    /// <summary>
    /// Decides from the operand types alone and returns null for an unsupported pair. The order
    /// matters: enumerations and bool are settled before the numeric test.
    /// </summary>
    private static Type? GetOperationType(Operator operatorType, Type left, Type right)
    {
        if (left.IsEnum || right.IsEnum) return left.IsEnum ? left : right;
        var isBitwise = operatorType is Operator.BitwiseAnd or Operator.BitwiseOr or Operator.BitwiseXOr;
        if (left == typeof(bool) && right == typeof(bool) && isBitwise) return typeof(bool);
        if (!BuiltInTypes.IsNumeric(left) || !BuiltInTypes.IsNumeric(right)) return null;
        if (operatorType is Operator.BitwiseLeftShift or Operator.BitwiseRightShift)
        {
            // The left operand alone sets the type of a shift, so a wider count does not widen the
            // result.
            return right.IsEnumCompatible() && IsWhole(left) ? ParsingExtensions.GetBinaryPromotedType(left, left) : null;
        }
        // The left operand chooses the meaning of ^: 2.0 ^ 3 is a power and gives 8.0, while 2 ^ 3
        // goes on to the next line and gives the bitwise result 1. Since a power needs a whole
        // exponent and bits need two whole operands, 2.0 ^ 0.5 and 2 ^ 2.0 both return null.
        if (operatorType == Operator.BitwiseXOr && (left == typeof(float) || left == typeof(double))) return IsWhole(right) ? left : null;
        return isBitwise && !(IsWhole(left) && IsWhole(right)) ? null : ParsingExtensions.GetBinaryPromotedType(left, right);

        static bool IsWhole(Type type) => type.IsIntegralType() || type == typeof(char);
    }

    /// <summary>A whole number by which a value can always be divided.</summary>
    private static BigInteger FactorOf(IValueGetter value)
    {
        Nesting.EnsureStack();
        // A product multiplies the factors and a sum keeps what both sides share: 6 * x + 4 has
        // the factors 6 and 4, so 2 is certain. An unknown value counts as 1, which promises
        // nothing. BigInteger keeps the product from overflowing.
        return value switch
        {
            LiteralToken { Value: { } number } literal when literal.ValueType.IsIntegralType() => BigInteger.Parse($"{number}"),
            BinaryNumericalOperation { operatorType: Operator.Times } product => FactorOf(product.arg1) * FactorOf(product.arg2),
            BinaryNumericalOperation { operatorType: Operator.Plus or Operator.Minus } sum =>
                BigInteger.GreatestCommonDivisor(FactorOf(sum.arg1), FactorOf(sum.arg2)),
            _ => 1,
        };
    }

    /// <summary>
    /// True unless the division is shown to come out even. (6 * x + 4) / 2 has the factor 2 and 2 %
    /// 2 is 0, so it leaves none; divided by 4, 2 % 4 is 2 and it may. A divisor that is zero or no
    /// literal counts as leaving a rest.
    /// </summary>
    private bool LeavesRest() => arg2 is not LiteralToken || FactorOf(arg2) is not { IsZero: false } divisor || FactorOf(arg1) % divisor != 0;

    private Getter<object?> BindEnum(Type type)
    {
        // Both sides are read as int, so the number may stand on either side. Enum.ToObject does
        // not check that the result is a declared member.
        var left = EnumNumber.Of(arg1).GetAs<int>();
        var right = EnumNumber.Of(arg2).GetAs<int>();
        return operatorType == Operator.Plus
            ? context => Enum.ToObject(type, left(context) + right(context))
            : context => Enum.ToObject(type, left(context) - right(context));
    }

    /// <summary>
    /// Evaluates both sides every time, unlike the operators of BinaryBoolOperation.
    /// </summary>
    private Getter<bool> BindBool()
    {
        var left = arg1.GetAs<bool>();
        var right = arg2.GetAs<bool>();
        return operatorType switch
        {
            Operator.BitwiseAnd => context => left(context) & right(context),
            Operator.BitwiseOr => context => left(context) | right(context),
            _ => context => left(context) ^ right(context),
        };
    }

    private Getter<T> BindBits<T>() where T : IBinaryInteger<T>, IShiftOperators<T, int, T>
    {
        var left = arg1.GetAs<T>();
        if (IsShift)
        {
            // The count is read as int whatever T is, as the shift operators demand. Only its low
            // bits count: for an int, 1 << 33 shifts by 1 and gives 2.
            var count = arg2.GetAs<int>();
            return operatorType == Operator.BitwiseLeftShift
                ? context => left(context) << count(context)
                : context => left(context) >> count(context);
        }

        var right = arg2.GetAs<T>();
        return operatorType switch
        {
            Operator.BitwiseAnd => context => left(context) & right(context),
            Operator.BitwiseOr => context => left(context) | right(context),
            _ => context => left(context) ^ right(context),
        };
    }

    /// <summary>With a real number on its left, <c>^</c> raises to a power.</summary>
    private Delegate BindPower()
    {
        // Computed in double even for a float, which is narrowed only at the end: 2.5f ^ 2 gives
        // 6.25f.
        var left = arg1.GetAs<double>();
        var right = arg2.GetAs<double>();
        return operationType == typeof(float)
            ? (Getter<float>)(context => (float)Math.Pow(left(context), right(context)))
            : (Getter<double>)(context => Math.Pow(left(context), right(context)));
    }

    private readonly struct Arithmetic(IValueGetter arg1, IValueGetter arg2, Operator operatorType) : INumberAction<Delegate>
    {
        public Delegate Run<T>() where T : struct, INumber<T>, IMinMaxValue<T>
        {
            // Both operands are converted to T before the operation, so 7 / 2 in int is 3 and 7 /
            // 2.0 in double is 3.5.
            var left = arg1.GetAs<T>();
            var right = arg2.GetAs<T>();
            return operatorType switch
            {
                Operator.Plus => (Getter<T>)(context => left(context) + right(context)),
                Operator.Minus => (Getter<T>)(context => left(context) - right(context)),
                Operator.Times => (Getter<T>)(context => left(context) * right(context)),
                Operator.Divide => (Getter<T>)(context => Divide(left(context), right(context))),
                _ => (Getter<T>)(context => Remainder(left(context), right(context))),
            };
        }

        /// <summary>Whole numbers never fail: divided by zero they are 0, and the smallest over -1 is itself.</summary>
        private static T Divide<T>(T left, T right) where T : INumber<T>, IMinMaxValue<T>
        {
            // Real numbers keep the rules of their type: double and float yield infinity or NaN on
            // division by zero, decimal throws.
            if (!IsWhole<T>()) return left / right;
            if (right == T.Zero) return T.Zero;
            // Adding one tests for -1 without writing it, since unsigned types have no such value.
            // Their largest value also wraps to zero, but the left side is then 0 and returning it
            // is correct. Without the test, int.MinValue / -1 would throw.
            return left == T.MinValue && right + T.One == T.Zero ? left : left / right;
        }

        /// <summary>The remainder by zero is the dividend.</summary>
        private static T Remainder<T>(T left, T right) where T : INumber<T>, IMinMaxValue<T>
        {
            if (!IsWhole<T>()) return left % right;
            if (right == T.Zero) return left;
            // The same pair would throw for a remainder too; its mathematical result is 0.
            return right + T.One == T.Zero && left == T.MinValue ? T.Zero : left % right;
        }

        private static bool IsWhole<T>() => typeof(T) != typeof(double) && typeof(T) != typeof(float) && typeof(T) != typeof(decimal);
    }
}
