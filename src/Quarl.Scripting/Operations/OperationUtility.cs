using System.Reflection;

namespace Quarl.Scripting;

/// <summary>Finds methods of host types, such as the operators that they define themselves.</summary>
internal static class OperationUtility
{
    private const BindingFlags PublicStatic = BindingFlags.Public | BindingFlags.Static | BindingFlags.FlattenHierarchy;

    /// <summary>The call of an operator's method. Fails at the operator if the type has none for these operands.</summary>
    public static IValueGetter CallStaticMethod(Type hostType, string methodName, Token source, params IValueGetter[] operands)
    {
        var types = Array.ConvertAll(operands, operand => operand.GetValueType());
        var methods = hostType.GetMember(methodName, MemberTypes.Method, PublicStatic).Cast<MethodInfo>();
        var method = SelectMethod(methods, types)
            ?? throw new ScriptParsingException(source, DescribeMissing(hostType, methodName, types));
        var arguments = Array.ConvertAll(operands, operand => new InvocationArgument(operand, ArgumentType.Standard));
        return new RegisteredMethodOperation(null, method, arguments, source);
    }

    /// <summary>The overload that takes arguments of these types best, or null if none takes them.</summary>
    public static MethodInfo? SelectMethod(IEnumerable<MethodInfo> methods, Type[] types)
    {
        // The host would choose a method that takes numbers for an enumeration value, which only a cast makes a number here.
        MethodBase[] candidates =
        [
            .. from method in methods
               where !method.GetParameters().Zip(types).Any(pair => pair.First.ParameterType.IsPrimitive && pair.Second.IsEnum)
               select method,
        ];
        return candidates.Length == 0
            ? null
            : (MethodInfo?)Type.DefaultBinder.SelectMethod(BindingFlags.Default, candidates, types, null);
    }

    /// <summary>Why a type offers no method for arguments of these types.</summary>
    public static string DescribeMissing(Type hostType, string methodName, params Type[] types) =>
        hostType.GetMember(methodName, MemberTypes.Method, PublicStatic).Length == 0
            ? $"Type {hostType.Name} has no static method {methodName}"
            : $"Type {hostType.Name} has no static method overload for {methodName} which takes types "
              + string.Join(", ", types.Select(type => type.Name));
}
