using System.Reflection;
using Brisel.Shell;
using Quarl.Parameters;

namespace Brisel.EndToEnd;

/// <summary>A number somewhere in the settings of a stage, and a value for it that somebody may type by mistake.</summary>
/// <param name="Title">What the form calls it.</param>
internal sealed record SweptSetting(string Title, double Value, Func<BatteryStageInfo> CreateStage)
{
    /// <summary>All that the declarations of a kind of stage have, with every choice inside it. Pairs of bounds also come the other way round.</summary>
    public static IEnumerable<SweptSetting> Of(Type kind) => Below(() => NewStage(kind), stage => stage, []);

    public static BatteryStageInfo NewStage(Type kind)
    {
        var stage = (BatteryStageInfo)Activator.CreateInstance(kind)!;
        stage.BuildPartialPropertyGroup();
        return stage;
    }

    public override string ToString() => $"\"{Title}\" = {Value}";

    private static IEnumerable<SweptSetting> Below(Func<BatteryStageInfo> create, Func<BatteryStageInfo, IPropertyGroup> find, HashSet<PropertyInfo> known)
    {
        var group = find(create());
        PropertyInfo[] fields = [.. group.GetInputFieldProperties().Where(known.Add)];
        foreach (var lower in fields)
        {
            var name = lower.Name.Replace("Min", "Max").Replace("Lower", "Upper");
            if (name == lower.Name || Array.Find(fields, field => field.Name == name && field.PropertyType == lower.PropertyType) is not { } upper) continue;
            yield return new($"{group.GetFieldDisplayAttribute(upper.GetInputFieldName())?.DisplayTitle}", Convert.ToDouble(lower.GetValue(group)), () =>
            {
                var stage = create();
                var settings = find(stage);
                var (least, most) = (lower.GetValue(settings), upper.GetValue(settings));
                lower.SetValue(settings, most);
                upper.SetValue(settings, least);
                return stage;
            });
        }

        foreach (var property in fields)
        {
            var title = group.GetFieldDisplayAttribute(property.GetInputFieldName())?.DisplayTitle ?? "";
            foreach (var value in ValuesOf(group, property))
            {
                yield return new(title, value, () =>
                {
                    var stage = create();
                    property.SetValue(find(stage), Convert.ChangeType(value, property.PropertyType));
                    return stage;
                });
            }
        }

        foreach (var (property, choice) in group.GetPropertyGroupProperties().SelectMany(property => property.GetSelectionTypes(), (property, choice) => (property, choice)))
        {
            var inside = Below(
                () =>
                {
                    var stage = create();
                    PropertyGroupExtensions.Build(choice, find(stage), property).BuildPartialPropertyGroup();
                    return stage;
                },
                stage => (IPropertyGroup)property.GetValue(find(stage))!, known);
            foreach (var setting in inside) yield return setting;
        }
    }

    private static IEnumerable<double> ValuesOf(IPropertyGroup group, PropertyInfo property)
    {
        var (minimum, maximum, largest) = group.SearchHierarchyForConcreteFieldAttribute(property.GetInputFieldName()) switch
        {
            IntFieldDisplayAttribute number => (number.Minimum, number.Maximum, int.MaxValue),
            DoubleFieldDisplayAttribute number => (number.Minimum, number.Maximum, double.MaxValue),
            _ => (double.NaN, double.NaN, double.NaN),
        };
        if (double.IsNaN(minimum)) return [];
        var doable = property.GetCustomAttribute<RunsWithAttribute>();
        double[] values = [0, 1, -1, minimum, maximum, largest, Math.Max(minimum, doable?.AtLeast ?? minimum), Math.Min(maximum, doable?.AtMost ?? maximum)];
        // The field itself takes no others.
        return values.Distinct().Where(value => minimum <= value && value <= maximum);
    }
}
