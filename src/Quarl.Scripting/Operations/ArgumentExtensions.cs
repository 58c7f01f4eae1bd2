namespace Quarl.Scripting;

/// <summary>Hands arguments to members of host types, which take them boxed in an array.</summary>
public static class ArgumentExtensions
{
    /// <summary>
    /// The delegate that evaluates the arguments, each at the type of its parameter. An <c>out</c> argument hands in the
    /// default value of its place.
    /// </summary>
    public static Getter<object?[]> GetArgs(this InvocationArgument[] arguments, IReadOnlyList<Type> parameterTypes)
    {
        var getters = new Getter<object?>[arguments.Length];
        for (var i = 0; i < getters.Length; i++) getters[i] = GetArg(arguments[i], parameterTypes[i]);
        return context =>
        {
            var values = getters.Length == 0 ? [] : new object?[getters.Length];
            for (var i = 0; i < values.Length; i++) values[i] = getters[i](context);
            return values;
        };
    }

    /// <summary>The delegate that writes <c>ref</c> and <c>out</c> arguments back after the call, or null if there are none.</summary>
    public static Setter<object?[]>? HandlePostInvocation(
        this InvocationArgument[] arguments, IReadOnlyList<Type> parameterTypes)
    {
        var setters = new List<(int Index, Setter<object?> Set)>();
        for (var i = 0; i < arguments.Length; i++)
        {
            if (arguments[i].ArgumentType is ArgumentType.Ref or ArgumentType.Out)
            {
                setters.Add((i, ((IValueSetter)arguments[i].Expression).SetBoxed(ValueTypeOf(parameterTypes[i]))));
            }
        }

        if (setters.Count == 0) return null;
        return (context, values) =>
        {
            foreach (var (index, set) in setters) set(context, values[index]);
        };
    }

    /// <summary>The argument types by which an overload is chosen; <c>ref</c> and <c>out</c> arguments count by reference.</summary>
    public static Type[] GetEffectiveTypes(this InvocationArgument[] arguments) => Array.ConvertAll(
        arguments,
        argument => argument.ArgumentType is ArgumentType.Ref or ArgumentType.Out
            ? argument.GetValueType().MakeByRefType()
            : argument.GetValueType());

    private static Getter<object?> GetArg(InvocationArgument argument, Type parameterType)
    {
        if (argument.ArgumentType == ArgumentType.Out)
        {
            var type = argument.GetValueType();
            return _ => type.GetDefaultValue();
        }

        return ((IValueGetter)argument.Expression).GetBoxed(ValueTypeOf(parameterType));
    }

    private static Type ValueTypeOf(Type parameterType) =>
        parameterType.IsByRef ? parameterType.GetElementType()! : parameterType;
}
