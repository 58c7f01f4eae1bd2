/*
 * Increments or decrements a place, as a value through BindGetter or as a statement through
 * BindStep. Numbers run in typed delegates made by Reading and Counting. For enumerations and host
 * types, the constructor prepares in change a temporary for the old value and an expression that
 * computes the new one from it. A bool passes the constructor and throws only when it is
 * evaluated.
 */
using System.Numerics;

namespace Quarl.Scripting;

/// <summary><c>++</c> and <c>--</c>. Numbers wrap in their own width.</summary>
public sealed class UnaryValueOperation : IValueGetter, IExecutable
{
    private readonly IValue arg;
    private readonly Operator operatorType;
    private readonly bool prefix;

    /// <summary>Where the value is no number: a local variable for what it was, and what that becomes.</summary>
    private readonly (IValue Before, IValueGetter After)? change;

    public UnaryValueOperation(IValue arg, OperatorToken source, bool prefix, CompilationContext context)
    {
        // The place is read and then written, so what leads to it must be evaluated once: in
        // counts[random.Next(3)]++ both must hit the same element. A SettledPlace fills its
        // temporaries during the read, hence the read has to precede the write.
        this.arg = arg.Settle(context);
        this.prefix = prefix;
        operatorType = source.OperatorType;
        var type = arg.GetValueType();
        // Leaves change null. Numbers do not need it, and BindGetter relies on null to recognize a
        // bool.
        if (type == typeof(bool) || BuiltInTypes.IsNumeric(type)) return;
        var before = new IdentifierExpression(context.PlaceTemporary(type));
        if (type.IsEnum)
        {
            // An enumeration has no increment method to call, so x++ is built as the kept old
            // value plus an int 1, and x-- as that value minus 1.
            var token = new OperatorToken(source, operatorType == Operator.Increment ? Operator.Plus : Operator.Minus);
            change = (before, BinaryNumericalOperation.CreateBinaryNumericalOperation(before, new LiteralToken<int>(source, 1), token));
        }
        else
        {
            // The name of the enumeration member completes the method name, Operator.Increment
            // giving op_Increment, so renaming that member would break the lookup. A type without
            // such a method fails here, at the operator.
            change = (before, OperationUtility.CallStaticMethod(type, "op_" + operatorType, source, before));
        }
    }

    public Type GetValueType() => arg.GetValueType();

    public Step BindStep()
    {
        // A statement drops its result, so numbers take Counting, which needs no choice between
        // old and new. Other types run the getter for its effect alone.
        if (BuiltInTypes.IsNumeric(GetValueType())) return BuiltInTypes.DispatchNumber(GetValueType(), new Counting(this));
        var run = this.GetAs<object?>();
        return context =>
        {
            run(context);
            return FlowState.Nominal;
        };
    }

    public Delegate BindGetter()
    {
        if (BuiltInTypes.IsNumeric(GetValueType())) return BuiltInTypes.DispatchNumber(GetValueType(), new Reading(this));
        // Numbers have returned above, so a null change can only mean a bool.
        if (change is not var (before, after))
        {
            return (Getter<bool>)(_ => throw new ScriptRuntimeException($"Operator {operatorType} cannot be applied to bool"));
        }
        var read = arg.GetAs<object?>();
        var keep = before.SetAs<object?>();
        var next = after.GetAs<object?>();
        var write = arg.SetAs<object?>();
        return (Getter<object?>)(context =>
        {
            var old = read(context);
            // Has to run before next, because the expression in after reads the temporary and not
            // the place. That way the place is read once.
            keep(context, old);
            var changed = next(context);
            write(context, changed);
            return prefix ? changed : old;
        });
    }

    public Exception Refusal(Type requested) => new ScriptRuntimeException(
        $"Tried to retrieve result of applying {operatorType} to {arg} of type {GetValueType().Name} as type {requested.Name}");

    /// <summary>
    /// Minus one is made as 0 - 1 so that it works for unsigned types too: in a byte it wraps to
    /// 255, and 5 + 255 wraps to 4.
    /// </summary>
    private T GetStep<T>() where T : INumber<T> => operatorType == Operator.Increment ? T.One : T.Zero - T.One;

    private readonly struct Counting(UnaryValueOperation operation) : INumberAction<Step>
    {
        public Step Run<T>() where T : struct, INumber<T>, IMinMaxValue<T>
        {
            var read = operation.arg.GetAs<T>();
            var write = operation.arg.SetAs<T>();
            var step = operation.GetStep<T>();
            return context =>
            {
                write(context, read(context) + step);
                return FlowState.Nominal;
            };
        }
    }

    private readonly struct Reading(UnaryValueOperation operation) : INumberAction<Delegate>
    {
        public Delegate Run<T>() where T : struct, INumber<T>, IMinMaxValue<T>
        {
            var read = operation.arg.GetAs<T>();
            var write = operation.arg.SetAs<T>();
            var step = operation.GetStep<T>();
            var isPrefix = operation.prefix;
            return (Getter<T>)(context =>
            {
                var before = read(context);
                // The sum stays in T and is not widened to int: a byte of 255 becomes 0.
                var after = before + step;
                write(context, after);
                // From 5, ++x gives 6 and x++ gives 5, while the place holds 6 in both cases.
                return isPrefix ? after : before;
            });
        }
    }
}
