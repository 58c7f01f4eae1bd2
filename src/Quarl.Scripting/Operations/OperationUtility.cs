using System.Reflection;

namespace Quarl.Scripting;

/// <summary>Operators that host types define themselves, such as the minus before a time span.</summary>
internal static class OperationUtility
{
    private const BindingFlags PublicStatic = BindingFlags.Public | BindingFlags.Static | BindingFlags.FlattenHierarchy;

    /// <summary>The call of an operator's method. Fails at the operator if the type has none for these operands.</summary>
    public static IValueGetter CallStaticMethod(Type hostType, string methodName, Token source, params IValueGetter[] operands)
    {
        var types = Array.ConvertAll(operands, operand => operand.GetValueType());
        var method = hostType.GetMethod(methodName, PublicStatic, types)
            ?? throw new ScriptParsingException(source, DescribeMissing(hostType, methodName, types));
        var arguments = Array.ConvertAll(operands, operand => new InvocationArgument(operand, ArgumentType.Standard));
        return new RegisteredMethodOperation(null, method, arguments, source);
    }

    /// <summary>Why a type offers no method for arguments of these types.</summary>
    public static string DescribeMissing(Type hostType, string methodName, params Type[] types) =>
        hostType.GetMember(methodName, MemberTypes.Method, PublicStatic).Length == 0
            ? $"Type {hostType.Name} has no static method {methodName}"
            : $"Type {hostType.Name} has no static method overload for {methodName} which takes types "
              + string.Join(", ", types.Select(type => type.Name));
}
