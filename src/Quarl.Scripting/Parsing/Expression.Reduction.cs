/*
 * Reduces the flat list that ParseNextExpression has collected to a single node, in place.
 * ReduceExpression runs its passes over the same list one after another, and the order of the
 * passes is the precedence of the language, so moving one changes what scripts mean. In a pass, a
 * Reduce method answers null for a unit that it leaves alone, or takes the neighbours it needs and
 * returns the unit that stands for them all. Chain also calls ReduceBinaryOperator and Combine, to
 * compare results for trial values.
 */
namespace Quarl.Scripting;

public static partial class Expression
{
    /// <summary>
    /// The binary operators that bind tighter than <c>!</c>, tightest first. Each has a level of its own, which is not what
    /// other languages do: <c>10 - 2 + 3</c> is 5. Stored scripts rely on it. Those that most people take from left to right stand together.
    /// </summary>
    private static readonly Operator[][] ArithmeticOperators =
    [
        [Operator.Times, Operator.Divide, Operator.Modulo], [Operator.Plus, Operator.Minus], [Operator.BitwiseLeftShift], [Operator.BitwiseRightShift],
    ];

    /// <summary>The binary operators that bind looser than <c>!</c>.</summary>
    private static readonly Operator[] LogicalOperators =
    [
        Operator.IsLessThan, Operator.IsGreaterThan, Operator.IsLessThanOrEqualTo, Operator.IsGreaterThanOrEqualTo,
        Operator.IsEqualTo, Operator.IsNotEqualTo, Operator.BitwiseAnd, Operator.BitwiseOr, Operator.BitwiseXOr,
        Operator.And, Operator.Or,
    ];

    /// <summary>Joins operators and operands, one pass over the list for each level of precedence that occurs in it.</summary>
    private static void ReduceExpression(List<ParsingUnit> units, CompilationContext context)
    {
        // One bit for each operator in the list, so that passes without work are skipped. A shift
        // of a ulong takes its count modulo 64, so the values of Operator must stay below 64 or
        // two operators would share a bit.
        ulong present = 0;
        var hasCast = false;
        foreach (var unit in units)
        {
            present |= 1UL << (int)unit.OperatorType;
            hasCast |= unit.BareToken is CastingOperationToken;
        }

        // MAX marks a unit without an operator. A lone operand or an empty list is finished here;
        // two operands side by side, as in "a b", also stay as they are, and ParseNextExpression
        // rejects them by their count.
        if (!hasCast && (present & ~(1UL << (int)Operator.MAX)) == 0) return;

        // Both kinds share a pass because they mix freely: in a.b[0].c each step needs the result
        // of the one before it as its target.
        if (Has(Operator.MemberAccess) || Has(Operator.Indexing)) Reduction.Run(units, ReduceMemberAccessAndIndexing);
        var hasSteps = Has(Operator.Increment) || Has(Operator.Decrement);
        // Postfix steps go first and claim each ++ or -- that has a modifiable value before it.
        // What is left, like the ++ in a + ++b, is taken for a prefix further down.
        if (hasSteps) Reduction.Run(units, (ref pass, unit) => ReducePostFixes(ref pass, unit, context));
        if (Has(Operator.Negate)) ReducePreOperator(Operator.Negate, units);
        if (Has(Operator.BitwiseComplement)) ReducePreOperator(Operator.BitwiseComplement, units);
        if (hasSteps) Reduction.Run(units, (ref pass, unit) => ReducePreFixes(ref pass, unit, context));
        // Casts come before all binary operators, so a cast in front of a * b converts a alone.
        if (hasCast) Reduction.Run(units, ReduceCastingOperators);
        foreach (var operators in ArithmeticOperators)
        {
            // This has to happen between the levels: tighter operators are already folded into
            // operands, while those of this level are still in the list. In 10 - 2 + 3 the plus
            // ranks before the minus but stands after it, so the chain is recorded; 10 + 2 - 3
            // isn't.
            context.ScriptContext.Chains.AddRange(Chain.FindMixed(units, operators));
            ReduceBinaryOperators(operators);
        }
        // Here ! takes in finished arithmetic but no comparison: !a + b means !(a + b), while !a
        // == b means (!a) == b.
        if (Has(Operator.Not)) ReducePreOperator(Operator.Not, units);
        ReduceBinaryOperators(LogicalOperators);
        // The condition is complete by now, as in a || b ? x : y, and an assignment that follows
        // finds the whole choice as its value.
        if (Has(Operator.Ternary)) Reduction.Run(units, ReduceTernaryOperator);
        // Runs without asking the mask, since IsAssignment covers whole ranges of operators.
        Reduction.Run(units, (ref pass, unit) => ReduceAssignmentOperators(ref pass, unit, context));

        bool Has(Operator operatorType) => (present & (1UL << (int)operatorType)) != 0;

        void ReduceBinaryOperators(Operator[] operators)
        {
            // The array's order counts, as each operator gets a full pass: Times precedes Divide,
            // so 8 / 2 * 3 becomes 8 / 6.
            foreach (var operatorType in operators)
            {
                if (Has(operatorType)) ReduceBinaryOperator(operatorType, units);
            }
        }
    }

    private static ParsingUnit? ReduceMemberAccessAndIndexing(ref Reduction pass, ParsingUnit unit)
    {
        if (unit.OperatorType is not (Operator.MemberAccess or Operator.Indexing)) return null;
        var target = pass.TakeLast(unit);
        // A unit without a Member is an index. A target without a value is accepted only if it is
        // a bare type with a member after it, which makes the access static; an index on a type
        // ends in the error.
        var access = (target.AsValueGetter, unit.Member) switch
        {
            ({ } value, null) => new IndexerOperation(value, unit.Index!, target.FirstToken),
            ({ } value, { } member) => MemberManagement.HandleMemberExpression(value, member, unit.FirstToken),
            (null, { } member) when target.BareToken is TypeToken type =>
                MemberManagement.HandleStaticExpression(type.BuildType(), member, unit.FirstToken),
            _ => throw UnexpectedToken("before", unit, target),
        };
        return ParsingUnit.Of(target.FirstToken, access);
    }

    /// <summary>
    /// Null leaves the step in the list for ReducePreFixes, so a missing target is no error yet.
    /// </summary>
    private static ParsingUnit? ReducePostFixes(ref Reduction pass, ParsingUnit unit, CompilationContext context) =>
        IsStep(unit) && pass.TryTakeLastValue() is { } target
            ? ParsingUnit.Of(target.FirstToken, new UnaryValueOperation(target.AsValue!, (OperatorToken)unit.FirstToken, prefix: false, context))
            : null;

    private static ParsingUnit? ReducePreFixes(ref Reduction pass, ParsingUnit unit, CompilationContext context)
    {
        if (!IsStep(unit)) return null;
        // No later pass handles steps, so one without a modifiable value after it has to fail
        // here. The same error covers a missing operand and one that can't be assigned to.
        var value = pass.TryTakeNext()?.AsValue ?? throw new ScriptParsingException(
            unit.FirstToken,
            $"Operator {unit.OperatorType} could not be resolved as a Post-Fix or a Pre-Fix.  "
            + $"It can only be attached to a modifiable value: {unit.FirstToken}");
        return ParsingUnit.Of(unit.FirstToken, new UnaryValueOperation(value, (OperatorToken)unit.FirstToken, prefix: true, context));
    }

    /// <summary>
    /// Serves Negate, BitwiseComplement and Not, one operator for each call, because they stand at
    /// different levels. The result starts at the operator's token, where later errors will point.
    /// </summary>
    private static void ReducePreOperator(Operator operatorType, List<ParsingUnit> units) => Reduction.Run(units, (ref pass, unit) =>
    {
        if (unit.OperatorType != operatorType) return null;
        var token = (OperatorToken)unit.FirstToken;
        var value = pass.TakeOperand(unit, $"PreOperator {operatorType}");
        return ParsingUnit.Of(token, operatorType == Operator.Not
            ? NotOperation.CreateNotOperation(value, token)
            : UnaryOperation.CreateUnaryOperation(value, token));
    });

    /// <summary>
    /// Casts are known by their token, not by an OperatorType, which is why ReduceExpression looks
    /// for them apart from the mask.
    /// </summary>
    private static ParsingUnit? ReduceCastingOperators(ref Reduction pass, ParsingUnit unit) =>
        unit.BareToken is CastingOperationToken cast
            ? ParsingUnit.Of(cast, new CastOperation(pass.TakeOperand(unit, $"CastingOperation {cast}"), cast.Type))
            : null;

    /// <summary>
    /// Chain.Matters runs this on trial values and takes a ScriptParsingException to mean that
    /// there is no result, so failures have to keep that type.
    /// </summary>
    internal static void ReduceBinaryOperator(Operator operatorType, List<ParsingUnit> units) => Reduction.Run(units, (ref pass, unit) =>
    {
        if (unit.OperatorType != operatorType) return null;
        var left = pass.TakeLast(unit);
        var right = pass.TakeNext(unit);
        return ParsingUnit.Of(left.FirstToken, Combine(
            left.AsValueGetter ?? throw UnexpectedToken("before", unit, left),
            right.AsValueGetter ?? throw UnexpectedToken("after", unit, right),
            (OperatorToken)unit.FirstToken));
    });

    /// <summary>
    /// Chooses the operation by the operand types first and the operator second. Chain.Matters
    /// casts the result to IValueGetter and compares it when it is a LiteralToken.
    /// </summary>
    internal static IExpression Combine(IValueGetter left, IValueGetter right, OperatorToken token)
    {
        var leftType = left.GetValueType();
        var rightType = right.GetValueType();
        // One operand of another type is enough to go to the overloads. This precedes the string
        // case, so a string plus such an object isn't concatenated here.
        if (!IsBuiltIn(leftType) || !IsBuiltIn(rightType)) return OverloadedOperation.CreateOverloadedOperator(left, right, token);
        switch (token.OperatorType)
        {
            case Operator.Plus when leftType == typeof(string) || rightType == typeof(string):
                return ConcatenateOperator.CreateConcatenateOperator(left, right);
            case Operator.IsEqualTo or Operator.IsNotEqualTo:
                return EqualityComparisonOperation.CreateEqualityComparisonOperator(left, right, token);
            // The range relies on the four comparisons standing together in the Operator enum; a
            // member put between them would land here too.
            case >= Operator.IsGreaterThan and <= Operator.IsLessThanOrEqualTo:
                return ComparisonOperation.CreateComparisonOperation(left, right, token);
            case Operator.And or Operator.Or:
                return BinaryBoolOperation.CreateBinaryBoolOperator(left, right, token);
            default:
                return BinaryNumericalOperation.CreateBinaryNumericalOperation(left, right, token);
        }

        static bool IsBuiltIn(Type type) => type.IsExtendedPrimitive() || type.IsEnum;
    }

    private static ParsingUnit? ReduceTernaryOperator(ref Reduction pass, ParsingUnit unit)
    {
        if (unit.OperatorType != Operator.Ternary) return null;

        // The collecting phase has put both branches behind the operator.
        var condition = pass.TakeLast(unit);
        // The order of these two calls tells the branches apart: the nearer unit is the value for
        // true.
        var first = pass.TakeNext(unit);
        var second = pass.TakeNext(unit);
        return ParsingUnit.Of(condition.FirstToken, new TernaryOperation(
            condition.AsValueGetter ?? throw UnexpectedToken("before", unit, condition),
            first.AsValueGetter ?? throw UnexpectedToken("after", unit, first),
            second.AsValueGetter ?? throw new ScriptParsingException(
                first.FirstToken, $"Unexpected token for second arguemnt of {unit.OperatorType} operator: {second.FirstToken}"),
            unit.FirstToken));
    }

    private static ParsingUnit? ReduceAssignmentOperators(ref Reduction pass, ParsingUnit unit, CompilationContext context)
    {
        if (!IsAssignment(unit.OperatorType)) return null;
        var left = pass.TakeLast(unit);
        var right = pass.TakeNext(unit);
        // The left side must be an IValue, which can be read and written, while the right side
        // only has to give a value.
        var assignee = left.AsValue ?? throw new ScriptParsingException(
            left.FirstToken, $"Expression before {unit.OperatorType} operator must be modifiable: {left.FirstToken}");
        var value = right.AsValueGetter ?? throw new ScriptParsingException(
            right.FirstToken, $"Expression after {unit.OperatorType} operator must have a value: {right.FirstToken}");
        // A compound assignment such as a[i] += 1 uses its target twice, to read and to write, so
        // the target is settled first. A plain assignment only writes it.
        if (unit.OperatorType != Operator.Assignment) assignee = assignee.Settle(context);
        return ParsingUnit.Of(left.FirstToken, Assign(assignee, value, (OperatorToken)unit.FirstToken));
    }

    /// <summary>
    /// The type of the target decides, not that of the value: PlusEquals on a string appends
    /// whatever follows. What no earlier case takes, such as AndEquals on a whole number, is
    /// numerical.
    /// </summary>
    private static Statement Assign(IValue assignee, IValueGetter value, OperatorToken token) => token.OperatorType switch
    {
        Operator.Assignment => new AssignmentOperation(assignee, value, token),
        Operator.PlusEquals when assignee.GetValueType() == typeof(string) => new PlusEqualsOperation(assignee, value, token),
        Operator.AndEquals or Operator.OrEquals when assignee.GetValueType() == typeof(bool) =>
            new BooleanInPlaceOperation(assignee, value, token),
        _ => new NumericalInPlaceOperation(assignee, value, token),
    };

    private static bool IsStep(ParsingUnit unit) => unit.OperatorType is Operator.Increment or Operator.Decrement;

    /// <summary>
    /// Both ranges depend on the order of the Operator enum. A new operator declared inside one of
    /// them is treated as an assignment, and a new assignment outside them is never reduced.
    /// </summary>
    private static bool IsAssignment(Operator operatorType) => operatorType is Operator.Assignment
        or (>= Operator.PlusEquals and <= Operator.ModuloEquals)
        or (>= Operator.AndEquals and <= Operator.BitwiseRightShiftEquals);

    /// <summary>
    /// Returns the exception instead of throwing it, so that callers can use it in a throw
    /// expression after ??. It points at the operand, not at the operator.
    /// </summary>
    private static ScriptParsingException UnexpectedToken(string place, ParsingUnit operatorUnit, ParsingUnit unit) =>
        new(unit.FirstToken, $"Unexpected token {place} {operatorUnit.OperatorType} operator: {unit.FirstToken}");
}
