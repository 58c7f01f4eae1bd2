using System.Numerics;

namespace Quarl.Scripting;

/// <summary><c>++</c> and <c>--</c>. Numbers wrap in their own width.</summary>
public sealed class UnaryValueOperation : IValueGetter, IExecutable
{
    private readonly IValue arg;
    private readonly Operator operatorType;
    private readonly bool prefix;

    /// <summary>The changed value where it is no number.</summary>
    private readonly IValueGetter? changed;

    public UnaryValueOperation(IValue arg, OperatorToken source, bool prefix)
    {
        this.arg = arg;
        this.prefix = prefix;
        operatorType = source.OperatorType;
        var type = arg.GetValueType();
        if (type.IsEnum)
        {
            var token = new OperatorToken(source, operatorType == Operator.Increment ? Operator.Plus : Operator.Minus);
            changed = BinaryNumericalOperation.CreateBinaryNumericalOperation(arg, new LiteralToken<int>(source, 1), token);
        }
        else if (!type.IsExtendedPrimitive() || type == typeof(string))
        {
            changed = OperationUtility.CallStaticMethod(type, "op_" + operatorType, source, arg);
        }
    }

    public Type GetValueType() => arg.GetValueType();

    public Step BindStep()
    {
        var type = arg.GetValueType();
        if (changed is not null) return arg.Assign(changed);
        if (type == typeof(bool)) return _ => throw new ScriptRuntimeException($"Operator {operatorType} cannot be applied to bool");
        return BuiltInTypes.DispatchNumber(type, new Counting(arg, operatorType == Operator.Increment));
    }

    public Delegate BindGetter() => BuiltInTypes.Dispatch(arg.GetValueType(), new Reading(arg, BindStep(), prefix));

    public Exception Refusal(Type requested) => new ScriptRuntimeException(
        $"Tried to retrieve result of applying {operatorType} to {arg} of type {GetValueType().Name} as type {requested.Name}");

    private readonly struct Counting(IValue arg, bool up) : INumberAction<Step>
    {
        public Step Run<T>() where T : struct, INumber<T>, IMinMaxValue<T>
        {
            var read = arg.GetAs<T>();
            var write = arg.SetAs<T>();
            var step = up ? T.One : T.Zero - T.One;
            return context =>
            {
                write(context, read(context) + step);
                return FlowState.Nominal;
            };
        }
    }

    private readonly struct Reading(IValue arg, Step step, bool prefix) : ITypeAction<Delegate>
    {
        public Delegate Run<T>()
        {
            var read = arg.GetAs<T>();
            var modify = step;
            if (prefix)
            {
                return (Getter<T>)(context =>
                {
                    modify(context);
                    return read(context);
                });
            }

            return (Getter<T>)(context =>
            {
                var before = read(context);
                modify(context);
                return before;
            });
        }
    }
}
