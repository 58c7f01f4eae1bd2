/*
 * Calls a public static operator method of a host type through reflection. Create picks the
 * overload from the operands' static types and keeps it with the operands. BindGetter then
 * prepares an invoker and a getter per parameter, which the returned delegate runs on each
 * evaluation. Create and DescribeMissing share Find, so the choice and the failure text rest on
 * one lookup.
 */
using System.Reflection;

namespace Quarl.Scripting;

/// <summary>An operator that a host type defines itself, such as the minus before a time span.</summary>
public sealed class OperatorMethodOperation : IValueGetter
{
    private readonly MethodInfo method;
    /// <summary>
    /// In parameter order: the operand at index 1 feeds the method's second parameter.
    /// </summary>
    private readonly IValueGetter[] operands;

    private OperatorMethodOperation(MethodInfo method, IValueGetter[] operands)
    {
        this.method = method;
        this.operands = operands;
    }

    /// <summary>Fails at the operator if the type has no such method for these operands.</summary>
    public static OperatorMethodOperation Create(Type hostType, string methodName, Token source, params IValueGetter[] operands)
    {
        Type[] types = Array.ConvertAll(operands, operand => operand.GetValueType());
        return Find(hostType, methodName, types, out string failure) is { } method
            ? new OperatorMethodOperation(method, operands)
            : throw new ScriptParsingException(source, failure);
    }

    /// <summary>Why a host type offers no such method for these operands.</summary>
    public static string DescribeMissing(Type hostType, string methodName, params Type[] types)
    {
        // The method found is ignored and the text always tells of a failure, so it makes sense
        // only after a lookup has found nothing.
        Find(hostType, methodName, types, out string failure);
        return failure;
    }

    public Type GetValueType() => method.ReturnType;

    public Delegate BindGetter()
    {
        MethodInvoker invoker = MethodInvoker.Create(method);
        // Each operand is requested at its parameter's type, not its own: an int given to a double
        // parameter is widened before it is boxed, as the invoker needs.
        Getter<object?>[] getters =
            [.. method.GetParameters().Select((parameter, index) => operands[index].GetBoxed(parameter.ParameterType))];
        return (Getter<object?>)(context =>
        {
            // Getters run from index 0 upwards, so operands are evaluated left to right. Each run
            // fills a new array, which keeps recursive evaluations apart.
            object?[] values = Array.ConvertAll(getters, getter => getter(context));
            return invoker.Invoke(null, values.AsSpan());
        });
    }

    public Exception Refusal(Type requested) =>
        new ScriptRuntimeException($"Tried to retrieve result of {method.Name} as type {requested.Name}");

    private static MethodInfo? Find(Type hostType, string methodName, Type[] types, out string failure)
    {
        const BindingFlags Flags = BindingFlags.Public | BindingFlags.Static | BindingFlags.FlattenHierarchy;
        // The default binder also accepts arguments that need widening, and null comes back if no
        // overload fits.
        MethodInfo? method = hostType.GetMethod(methodName, Flags, types);
        failure = hostType.GetMember(methodName, MemberTypes.Method, Flags).Length == 0
            ? $"Type {hostType.Name} has no static method {methodName}"
            : $"Type {hostType.Name} has no static method overload for {methodName} which takes types "
              + string.Join(", ", types.Select(type => type.Name));
        return method;
    }
}
