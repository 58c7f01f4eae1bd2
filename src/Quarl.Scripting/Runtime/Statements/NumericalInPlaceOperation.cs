/*
 * Rewrites a compound assignment as its plain operator, with the place as left operand, and stores
 * the result back in the place. The constructor chooses between three cases: two numbers, an enum
 * that is moved by a value, and an overloaded operator for the rest. Type errors stop the parsing,
 * except those kept in the failure field, which BindStep turns into a step that throws.
 */
namespace Quarl.Scripting;

/// <summary>
/// A compound assignment such as <c>*=</c>. It computes like the operator it is named after, and then keeps what fits in the
/// place: numbers wrap in its width.
/// </summary>
public sealed class NumericalInPlaceOperation : Statement
{
    private readonly IValue assignee;
    private readonly IValueGetter operation;

    /// <summary>Some operators only turn out to be senseless when the script runs. Stored scripts may contain them.</summary>
    private readonly string? failure;

    public NumericalInPlaceOperation(IValue assignee, IValueGetter value, OperatorToken operatorToken)
    {
        this.assignee = assignee;
        var place = assignee.GetValueType();
        var given = value.GetValueType();
        // The plain operator keeps the position of the compound one. An operator without a plain
        // counterpart ends in an ArgumentException, not in a parsing error.
        var plainToken = new OperatorToken(operatorToken, GetPlainOperator(operatorToken.OperatorType));
        var isNumber = place.IsExtendedPrimitive() && given.IsExtendedPrimitive();
        // Both sides must be numbers to avoid this branch: a number on the left with some other
        // type on the right is looked up as an overload too.
        if (!isNumber && !place.IsEnum)
        {
            var method = OverloadedOperation.GetOverloadName(plainToken.OperatorType);
            operation = OperationUtility.CallStaticMethod(place, method, operatorToken, assignee, value);
            var result = operation.GetValueType();
            // An overload may return a type other than the place's, and no conversion is tried
            // then, not even one that would work.
            if (result != place)
            {
                failure = $"Result of {operatorToken.OperatorType} had wrong type. Expected {place.Name}, but got {result.Name}";
            }
            return;
        }

        // These checks come before the operation is created, so their parsing errors take
        // precedence over the failure noted below.
        if (isNumber) EnsureFits(assignee, given, operatorToken);
        else EnsureMovesEnum(place, given, operatorToken);
        operation = BinaryNumericalOperation.CreateBinaryNumericalOperation(assignee, value, plainToken);
        if (operation is BinaryNumericalOperation { IsSupported: false })
        {
            failure = $"Cannot apply operator {operatorToken} to types {place.Name} and {given.Name}";
        }
    }

    public override Step BindStep()
    {
        var message = failure;
        // Truncating matters because the result can be wider than the place: a byte of 200 plus a
        // byte of 100 gives 300, and 44 is kept. With a failure, neither side is evaluated before
        // the exception.
        return message is null ? assignee.AssignTruncated(operation) : _ => throw new ScriptRuntimeException(message);
    }

    private static void EnsureFits(IValue assignee, Type given, OperatorToken token)
    {
        var place = assignee.GetValueType();
        if (!place.AssignableOrConvertibleFromType(given))
        {
            throw new ScriptParsingException(
                token, $"Assignee {assignee} for Operator {token.OperatorType} is not a numerical value: type {place.Name}");
        }
        // The range relies on the order of the Operator members: the bitwise and shift assignments
        // must stay together between these two, since one moved outside would no longer have its
        // argument checked here.
        if (token.OperatorType is >= Operator.AndEquals and <= Operator.BitwiseRightShiftEquals && !given.IsIntegralType())
        {
            throw new ScriptParsingException(
                token, $"Operator {token.OperatorType} requires the argument be an integral type. Received {given.FullText()}.");
        }
    }

    private static void EnsureMovesEnum(Type place, Type given, OperatorToken token)
    {
        // An enum can only be moved up or down; multiplying or masking it in place is refused
        // while parsing.
        if (token.OperatorType is not (Operator.PlusEquals or Operator.MinusEquals) || !given.IsEnumCompatible())
        {
            throw new ScriptParsingException(
                token, $"Operator {token.OperatorType} cannot be applied to operands of type {place.FullText()} and {given.FullText()}.");
        }
    }

    private static Operator GetPlainOperator(Operator compound) => compound switch
    {
        Operator.PlusEquals => Operator.Plus,
        Operator.MinusEquals => Operator.Minus,
        Operator.TimesEquals => Operator.Times,
        Operator.DivideEquals => Operator.Divide,
        Operator.ModuloEquals => Operator.Modulo,
        Operator.AndEquals => Operator.BitwiseAnd,
        Operator.OrEquals => Operator.BitwiseOr,
        Operator.BitwiseXOrEquals => Operator.BitwiseXOr,
        Operator.BitwiseLeftShiftEquals => Operator.BitwiseLeftShift,
        Operator.BitwiseRightShiftEquals => Operator.BitwiseRightShift,
        _ => throw new ArgumentException($"Unexpected Operator: {compound}", nameof(compound)),
    };
}
