using System.Reflection;

namespace Quarl.Parameters;

public static partial class PropertyGroupExtensions
{
    /// <summary>The entries of a dropdown, as the method that its display names lists them.</summary>
    /// <typeparam name="T"><see cref="ValueNamePair"/> for enumerations, text for texts.</typeparam>
    /// <param name="displayOwner">The group that declares the display, when another group mirrors it.</param>
    public static IReadOnlyList<T> GetChoiceList<T>(this IPropertyGroup group, string methodName, IPropertyGroup? displayOwner = null)
    {
        var method = FindChoiceList(group.GetType(), methodName);
        var target = group;
        if (method is null && displayOwner is not null)
        {
            method = FindChoiceList(displayOwner.GetType(), methodName);
            target = displayOwner;
        }

        method ??= FindChoiceList(typeof(SetupMethods), methodName);
        return method?.Invoke(method.IsStatic ? null : target, null) is IEnumerable<T> choices
            ? [.. choices]
            : throw new InvalidOperationException($"Invalid ChoiceListMethodName: {methodName}");
    }

    internal static MethodInfo? FindChoiceList(Type? type, string methodName)
    {
        for (; type is not null; type = type.BaseType)
        {
            if (type.GetMethod(methodName, GroupType.OwnMembers | BindingFlags.Static, []) is { } method) return method;
        }

        return null;
    }
}
