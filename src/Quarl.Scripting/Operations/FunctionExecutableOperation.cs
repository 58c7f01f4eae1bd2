/*
 * Calls a script function, as a statement or for its value. Binding prepares one transfer per
 * argument into the callee's local slots, and one back for each ref or out parameter. A call then
 * creates a fresh context, fills it, runs the function, copies results back and hands over the
 * callee's context, from which the value form reads the result. The statement form ignores that
 * result.
 */
namespace Quarl.Scripting;

/// <summary>The call of a script function as a statement.</summary>
public class FunctionExecutableOperation(FunctionSignature functionSignature, InvocationArgument[] arguments) : IExecutable
{
    /// <summary>
    /// Moves one value between the two contexts. The type is hidden inside the delegate, so
    /// transfers of different types fit in one array.
    /// </summary>
    private delegate void Transfer(FunctionRuntimeContext caller, FunctionRuntimeContext callee);

    protected FunctionSignature FunctionSignature { get; } = functionSignature;

    public Step BindStep()
    {
        var call = BindCall(needsResult: false);
        return context =>
        {
            call(context);
            return FlowState.Nominal;
        };
    }

    /// <summary>The delegate that makes the call and answers the context in which it ran.</summary>
    protected Func<FunctionRuntimeContext, FunctionRuntimeContext> BindCall(bool needsResult)
    {
        var inward = new Transfer[arguments.Length];
        var backward = new List<Transfer>();
        for (var i = 0; i < arguments.Length; i++)
        {
            // Argument i belongs to parameter i and to local slot i of the callee, so parameters
            // must occupy the first slots in their declared order.
            var parameter = FunctionSignature.Arguments[i];
            inward[i] = BuiltInTypes.Dispatch(parameter.ValueType, new Passing(arguments[i], parameter.ValueType, i));
            if (parameter.ArgumentType is ArgumentType.Ref or ArgumentType.Out)
            {
                backward.Add(BuiltInTypes.Dispatch(parameter.ValueType, new Returning((IValueSetter)arguments[i].Expression, i)));
            }
        }

        Transfer[] back = [.. backward];
        ScriptFunction? function = null;
        return caller =>
        {
            caller.Cancellation.ThrowIfCancellationRequested();
            // The lookup waits for the first call and is then kept, so binding needs no script
            // context.
            function ??= caller.ScriptContext.GetFunction(FunctionSignature)!;
            var callee = function.CreateContext(caller.ScriptContext);
            // Arguments are evaluated from left to right in the caller's context, all before the
            // body starts.
            foreach (var transfer in inward) transfer(caller, callee);
            // Run answers false if no value was returned. That matters only to a caller that needs
            // a value type, which can't be null.
            if (!function.Run(callee) && needsResult)
            {
                throw new ScriptRuntimeException(
                    $"Unable to return value of type {nameof(NullLiteralToken)} as a {FunctionSignature.ReturnType.Name}");
            }
            // Copying back comes after the body, so an exception in the function leaves the
            // caller's places unwritten by these transfers.
            foreach (var transfer in back) transfer(caller, callee);
            return callee;
        };
    }

    private readonly struct Passing(InvocationArgument argument, Type parameterType, int slot) : ITypeAction<Transfer>
    {
        public Transfer Run<T>()
        {
            // A lambda in a struct can't capture the struct's constructor parameters, so the slot
            // is copied to a local first.
            var local = slot;
            if (argument.ArgumentType == ArgumentType.Out)
            {
                // An out argument is never read from the caller; the parameter starts at the
                // default of its type.
                var empty = (T)parameterType.GetDefaultValue()!;
                return (_, callee) => callee.Local(local).Set(empty);
            }

            // Ref arguments pass here too: the value is copied in and copied back later. If a
            // global holding 1 is passed and the callee sets its parameter to 5, the global stays
            // 1 until the function has returned.
            var read = ((IValueGetter)argument.Expression).GetAs<T>();
            return (caller, callee) => callee.Local(local).Set(read(caller));
        }
    }

    private readonly struct Returning(IValueSetter place, int slot) : ITypeAction<Transfer>
    {
        public Transfer Run<T>()
        {
            var local = slot;
            var write = place.SetAs<T>();
            return (caller, callee) => write(caller, callee.Local(local).Get<T>());
        }
    }
}

/// <summary>The call of a script function that returns a value.</summary>
public sealed class FunctionValueOperation(FunctionSignature functionSignature, InvocationArgument[] arguments)
    : FunctionExecutableOperation(functionSignature, arguments), IValueGetter
{
    public Type GetValueType() => FunctionSignature.ReturnType;

    public Delegate BindGetter()
    {
        var type = FunctionSignature.ReturnType;
        // A missing result is an error for a value type, while a reference type can do without
        // one.
        return BuiltInTypes.Dispatch(type, new Result(BindCall(needsResult: type.IsValueType)));
    }

    public Exception Refusal(Type requested) =>
        new ScriptRuntimeException($"Tried to retrieve result of {FunctionSignature} as type {requested.Name}");

    private readonly struct Result(Func<FunctionRuntimeContext, FunctionRuntimeContext> call) : ITypeAction<Delegate>
    {
        public Delegate Run<T>()
        {
            var run = call;
            return (Getter<T>)(context => run(context).Result.Get<T>());
        }
    }
}
