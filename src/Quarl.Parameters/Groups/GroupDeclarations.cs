using System.Reflection;

namespace Quarl.Parameters;

/// <summary>
/// Finds slips in the declarations of settings that the compiler can't see. Each project that declares settings has a test that
/// asks for the faults in its own assembly and expects none.
/// </summary>
public static class GroupDeclarations
{
    public static IReadOnlyList<string> FaultsIn(Assembly assembly) =>
    [
        .. assembly.GetTypes()
            .Where(type => type.IsAssignableTo(typeof(IPropertyGroup)))
            .Where(type => type is { IsClass: true, IsAbstract: false, ContainsGenericParameters: false })
            .SelectMany(type => FaultsIn(type).Select(fault => $"{type}: {fault}")),
    ];

    public static IEnumerable<string> FaultsIn(Type type)
    {
        GroupType group = GroupType.Of(type);
        if (group.ChoiceTitle is null) yield return "has no choice title";

        string[] storedNames = [.. group.Members.SelectMany(StoredNames)];
        foreach (var name in storedNames.Where((name, index) => Array.IndexOf(storedNames, name) < index || name is "Type" or "Keys"))
        {
            yield return $"stores two members as \"{name}\"";
        }

        foreach (var member in group.Members)
        {
            var name = member.Property.Name;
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

    private static bool MissesChoices(Type owner, string method, Type result) =>
        (PropertyGroupExtensions.FindChoiceList(owner, method) ?? PropertyGroupExtensions.FindChoiceList(typeof(SetupMethods), method))
            ?.ReturnType.IsAssignableTo(result) != true;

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
