using System.Collections.Concurrent;
using System.Reflection;

namespace Quarl.Parameters;

/// <summary>
/// Choices that live in higher projects than the property that offers them: the kinds of a battery's stages, say.
/// The program lists them once, at its start, in the order that people see.
/// </summary>
public static class OpenChoices
{
    private static readonly ConcurrentDictionary<(Type, string), Type[]> Offered = new();

    /// <summary>Adds classes to the choices of a property, after those already there.</summary>
    /// <typeparam name="TGroup">The class that declares the property.</typeparam>
    public static void Offer<TGroup>(string property, params IEnumerable<Type> classes)
        where TGroup : IPropertyGroup
    {
        var choice = typeof(TGroup).GetProperty(property, GroupType.OwnMembers)
            ?? throw new ArgumentException($"{typeof(TGroup)} declares no property {property}.");
        var held = choice.GetGroupListAttribute() is null ? choice.PropertyType : choice.PropertyType.GetGenericArguments()[0];
        Type[] added = [.. classes];
        if (Array.Find(added, type => type.IsAbstract || !type.IsAssignableTo(held)) is { } other)
        {
            throw new ArgumentException($"{other} can't be a choice of {typeof(TGroup)}.{property}.");
        }
        Offered.AddOrUpdate((typeof(TGroup), property), [.. added.Distinct()], (_, before) => [.. before.Union(added)]);
    }

    internal static IReadOnlyList<Type> For(PropertyInfo property) =>
        Offered.GetValueOrDefault((property.DeclaringType!, property.Name), []);
}
