/*
 * Calls a reflected method with arguments from the script. BindGetter prepares the invoker, the
 * argument getters and the write-back once, and the delegate it returns goes through them at each
 * call; BindStep wraps that delegate and drops the result.
 */
using System.Reflection;

namespace Quarl.Scripting;

/// <summary>The call of a method of a registered type. The arguments are evaluated before the value that it belongs to.</summary>
public sealed class RegisteredMethodOperation(IValueGetter? value, MethodInfo methodInfo, InvocationArgument[] args, Token source)
    : IValueGetter, IExecutable
{
    public Type GetValueType() => methodInfo.ReturnType;

    public Delegate BindGetter()
    {
        // This runs while binding, not at each call, and does nothing when there is no current
        // Proofreader.
        Proofreader.Current?.CheckCall(methodInfo, args, source);
        MethodInvoker invoker = MethodInvoker.Create(methodInfo);
        var parameterTypes = Array.ConvertAll(methodInfo.GetParameters(), parameter => parameter.ParameterType);
        var getArgs = args.GetArgs(parameterTypes);
        var getTarget = value?.GetAs<object?>() ?? (_ => null);
        var writeBack = args.HandlePostInvocation(parameterTypes);
        return (Getter<object?>)(context =>
        {
            // The invoker puts the new values of ref and out parameters into this same array, so
            // the write-back must come after the call and read from it.
            var values = getArgs(context);
            var result = invoker.Invoke(getTarget(context), values.AsSpan());
            writeBack?.Invoke(context, values);
            return result;
        });
    }

    public Step BindStep()
    {
        var call = (Getter<object?>)BindGetter();
        return context =>
        {
            call(context);
            return FlowState.Nominal;
        };
    }

    public Exception Refusal(Type requested) => new ScriptRuntimeException(
        $"Tried to retrieve result of Method Invocation with type {methodInfo.ReturnType.Name} as type {requested.Name}");

    public override string ToString() => $"{GetType()}: From {source}.";
}
