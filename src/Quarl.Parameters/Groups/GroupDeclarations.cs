/*
 * Reads the marks of group classes through GroupType and GroupMember and words each slip as a line
 * of text, so an empty result means that none was found. The assembly overload picks the classes
 * and makes two passes: one over each class alone, one over the nested choices, whose mirrors need
 * some group to declare their field. Differing initial values can't be seen in the marks. For them
 * a group is really made, and PropertyGroupExtensions.InitializeProperty reports back through the
 * thread's overruled list meanwhile.
 */
using System.Reflection;

namespace Quarl.Parameters;

/// <summary>
/// Finds slips in the declarations of settings that the compiler can't see. Each project that declares settings has a test that
/// asks for the faults in its own assembly and expects none.
/// </summary>
public static class GroupDeclarations
{
    /// <summary>Collects what <see cref="NoteInitialValues"/> hears while a group is made.</summary>
    [ThreadStatic]
    private static List<string>? overruled;

    public static IReadOnlyList<string> FaultsIn(Assembly assembly)
    {
        // Open generic classes are left out because no instance of them can be made. Abstract ones
        // are covered through the classes that derive from them, since GroupType also collects the
        // members of base classes.
        Type[] groups =
        [
            .. assembly.GetTypes()
                .Where(type => type.IsAssignableTo(typeof(IPropertyGroup)))
                .Where(type => type is { IsClass: true, IsAbstract: false, ContainsGenericParameters: false }),
        ];
        // What this project declares are building blocks. Whoever builds with them declares the fields that they mirror.
        var held = assembly == typeof(GroupDeclarations).Assembly
            ? []
            : groups.SelectMany(type => GroupType.Of(type).Members)
                .Where(member => member.IsGroup)
                .SelectMany(member => member.Property.GetSelectionTypes())
                .Distinct();
        return
        [
            .. from type in groups from fault in FaultsIn(type) select $"{type}: {fault}",
            .. from type in held from fault in MirrorFaults(type, groups) select $"{type}: {fault}",
        ];
    }

    /// <summary>
    /// Runs lazily: nothing is checked and no group is made until the caller enumerates the result,
    /// and each enumeration makes the group anew.
    /// </summary>
    public static IEnumerable<string> FaultsIn(Type type)
    {
        GroupType group = GroupType.Of(type);
        if (group.ChoiceTitle is null) yield return "has no choice title";

        foreach (var fault in OverruledValues(type)) yield return fault;

        string[] storedNames = [.. group.Members.SelectMany(StoredNames)];
        // Reports a repeat but not the first use: of A, B, A only the last is named, as its first
        // index 0 is below its own 2. Type and Keys are reported even when used once, because
        // Internal_GetSerializedData writes these names itself and JsonObject.Add throws on a
        // second.
        foreach (var name in storedNames.Where((name, index) => Array.IndexOf(storedNames, name) < index || name is "Type" or "Keys"))
        {
            yield return $"stores two members as \"{name}\"";
        }

        foreach (var member in group.Members)
        {
            var name = member.Property.Name;
            // A key replaces the input field of the same name when the group is stored, so without
            // such a field it would replace nothing.
            if (member.Key.Length > 0 && !group.Members.Any(other => other.InputField == member.Key))
            {
                yield return $"{name} is the key of \"{member.Key}\", which is no input field";
            }
            if (member.OutputKey.Length > 0 && !group.Members.Any(other => other.OutputField == member.OutputKey))
            {
                yield return $"{name} is the key of \"{member.OutputKey}\", which is no output field";
            }
            if (member.InitializableField.Length > 0)
            {
                // This covers output keys too, since InitializableField falls back to OutputKey
                // when the property holds no input field.
                foreach (var fault in FieldFaults(type, member, group.DisplayOf(member.InitializableField))) yield return $"{name} {fault}";
            }
            if (member.IsGroup)
            {
                foreach (var fault in ChoiceFaults(member.Property.GetSelectionTypes(), member.Property.PropertyType))
                {
                    yield return $"{name} {fault}";
                }
            }
            if (member.List is { AutoSerialize: true })
            {
                foreach (var fault in ChoiceFaults(member.Property.GetListAdditionTypes(), typeof(IPropertyGroup)))
                {
                    yield return $"{name} {fault}";
                }
            }
        }
    }

    /// <summary>A property's own initial value and the declared one must not differ, or somebody relies on the wrong one.</summary>
    internal static void NoteInitialValues(PropertyInfo property, object? own, object declared)
    {
        // The default of a value type counts as no value, because it looks the same as a property
        // that sets nothing. An int that begins as 5 where 10 is declared is noted; one that
        // begins as 0 isn't, nor is a false where true is declared.
        var isNone = own is null or "" || property.PropertyType.IsValueType && own.Equals(Activator.CreateInstance(property.PropertyType));
        // The list is null except while OverruledValues makes a group, so at other times a
        // difference goes unrecorded.
        if (!isNone && !own!.Equals(declared)) overruled?.Add($"{property.Name} begins as {own} in its property, but as {declared} in its display");
    }

    /// <summary>
    /// Works through a side effect: a constructor that initializes its properties reaches
    /// NoteInitialValues on this same thread, which fills the list. A class without a public
    /// parameterless constructor gives no faults here.
    /// </summary>
    private static List<string> OverruledValues(Type type)
    {
        if (type.GetConstructor(Type.EmptyTypes) is not { } constructor) return [];
        overruled = [];
        constructor.Invoke(null);
        var found = overruled;
        overruled = null;
        return found;
    }

    /// <summary>A mirrored field belongs to a group that holds this one, at whatever height, so its project knows the field.</summary>
    private static IEnumerable<string> MirrorFaults(Type type, Type[] groups) =>
        from member in GroupType.Of(type).Members
        from mirror in member.Displays.OfType<FieldMirrorDisplayAttribute>()
        where !groups.Any(holder => GroupType.Of(holder).DisplayOf(mirror.MirroredFieldName) is not (null or FieldMirrorDisplayAttribute))
        select $"{member.Property.Name} mirrors \"{mirror.MirroredFieldName}\", which no group declares";

    /// <summary>
    /// Lists the names that a member takes up at the top level of the group's document. Key isn't
    /// among them, as it is stored inside the Keys object under the name of the field that it
    /// replaces.
    /// </summary>
    private static IEnumerable<string> StoredNames(GroupMember member)
    {
        if (member.InitializableField.Length > 0) yield return member.InitializableField;
        if (member.ItemTitle is not null) yield return member.ItemTitle;
        if (member.IsGroup) yield return member.Property.GetGroupSerializationName();
        if (member.List is { AutoSerialize: true }) yield return member.List.FieldName;
    }

    private static IEnumerable<string> FieldFaults(Type owner, GroupMember member, FieldDisplayAttribute? display)
    {
        var type = member.Property.PropertyType;
        switch (display)
        {
            case null:
                yield return "has no display";
                break;
            // The range is negated as a whole, so that a NaN in the real numbers is reported too:
            // comparisons with NaN are false. The limits themselves are allowed.
            case NumberDisplayAttribute<int> number when !(number.Minimum <= number.Initial && number.Initial <= number.Maximum):
            case NumberDisplayAttribute<double> real when !(real.Minimum <= real.Initial && real.Initial <= real.Maximum):
                yield return "begins outside its limits";
                break;
            case EnumDropdownDisplayAttribute dropdown
                when MissesChoices(owner, dropdown.ChoiceListMethodName, typeof(IEnumerable<ValueNamePair>)):
            case StringDropdownDisplayAttribute texts when MissesChoices(owner, texts.ChoiceListMethodName, typeof(IEnumerable<string>)):
                yield return "names no method that lists its choices";
                break;
        }

        // The second type in a pair is one that a declared value can be converted to, such as long
        // from an int. A missing display falls to the last arm and fits, so display isn't null
        // where the fault is worded.
        var fits = display switch
        {
            BoolDisplayAttribute => type == typeof(bool),
            IntFieldDisplayAttribute => type == typeof(int) || type == typeof(long),
            DoubleFieldDisplayAttribute => type == typeof(double) || type == typeof(float),
            EnumDropdownDisplayAttribute => type.IsEnum || type == typeof(int),
            TextDisplayAttribute => type == typeof(string),
            _ => true,
        };
        if (!fits) yield return $"is a {type.Name} shown by a {display!.GetType().Name}";
    }

    /// <summary>
    /// Searches the class with its bases, then SetupMethods, as GetChoiceList does without a
    /// display owner. A missing method gives null, which differs from true, so it counts like a
    /// wrong return type.
    /// </summary>
    private static bool MissesChoices(Type owner, string method, Type result) =>
        (PropertyGroupExtensions.FindChoiceList(owner, method) ?? PropertyGroupExtensions.FindChoiceList(typeof(SetupMethods), method))
            ?.ReturnType.IsAssignableTo(result) != true;

    /// <summary>
    /// Two choices with one stored name can't both be read back, since FindType takes the first
    /// match. A choice that the property can't hold is reported for that alone, and its name isn't
    /// entered for the comparison.
    /// </summary>
    private static IEnumerable<string> ChoiceFaults(IEnumerable<Type> choices, Type held)
    {
        HashSet<string> names = [];
        foreach (var choice in choices)
        {
            if (!choice.IsAssignableTo(held) || choice.IsAbstract)
            {
                yield return $"can't hold its choice {choice.Name}";
            }
            else if (!names.Add(choice.GetSelectionSerializationName()))
            {
                yield return $"has two choices stored as \"{choice.GetSelectionSerializationName()}\"";
            }
        }
    }
}
