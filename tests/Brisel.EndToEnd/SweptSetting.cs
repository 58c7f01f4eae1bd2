using System.Collections;
using System.Reflection;
using Brisel.Shell;
using Quarl.Parameters;

namespace Brisel.EndToEnd;

/// <summary>A number somewhere in the settings of a stage, and a value for it that somebody may type by mistake.</summary>
/// <param name="Group">The class that declares it.</param>
/// <param name="Title">What the form calls it.</param>
internal sealed record SweptSetting(string Group, string Title, double Value, Func<BatteryStageInfo> CreateStage)
{
    /// <summary>The variable from which a number comes that was left blank in a form: it is 0.</summary>
    public const string BlankVariable = "blank";

    private bool IsBlank { get; init; }

    /// <summary>
    /// All that the declarations of a kind have, with every choice inside it. Pairs of bounds also come the other way round.
    /// </summary>
    /// <param name="known">The groups that were swept before. What kinds share is swept with the first that has it.</param>
    public static IEnumerable<SweptSetting> Of(SweptKind kind, HashSet<Type> known) =>
        Below(new(kind.CreateStage, kind.FindSettings), known).Where(setting => !setting.IsBlank);

    /// <summary>Each number of a kind, with every choice inside it, as one that was left blank.</summary>
    public static IEnumerable<SweptSetting> BlankOf(SweptKind kind) =>
        Below(new(kind.CreateStage, kind.FindSettings), []).Where(setting => setting.IsBlank);

    public override string ToString() => $"{Group}, \"{Title}\" = {(IsBlank ? "blank" : Value)}";

    private static IEnumerable<SweptSetting> Below(Place place, HashSet<Type> known)
    {
        var settings = place.Find(place.Create());
        if (!known.Add(settings.GetType())) return [];
        PropertyInfo[] numbers = [.. settings.GetInputFieldProperties().Where(field => ValuesOf(settings, field).Any())];
        return
        [
            .. from lower in numbers
               let name = lower.Name.Replace("Min", "Max").Replace("Lower", "Upper")
               where name != lower.Name
               from upper in numbers
               where upper.Name == name && upper.PropertyType == lower.PropertyType
               select new SweptSetting(settings.GetType().Name, TitleOf(upper), Convert.ToDouble(lower.GetValue(settings)), () => place.Change(owner =>
               {
                   var (least, most) = (lower.GetValue(owner), upper.GetValue(owner));
                   lower.SetValue(owner, most);
                   upper.SetValue(owner, least);
               })),
            .. from number in numbers
               from value in ValuesOf(settings, number)
               select new SweptSetting(settings.GetType().Name, TitleOf(number), value, () => place.Change(owner =>
                   number.SetValue(owner, Convert.ChangeType(value, number.PropertyType)))),
            .. from number in numbers
               let key = settings.GetMatchingKeyProperty(number)
               where key is not null
               select new SweptSetting(settings.GetType().Name, TitleOf(number), 0, () => place.Change(owner => key.SetValue(owner, BlankVariable)))
               {
                   IsBlank = true,
               },
            .. place.Inside().SelectMany(inside => Below(inside, known)),
        ];

        string TitleOf(PropertyInfo field) => settings.GetFieldDisplayAttribute(field.GetInputFieldName())!.DisplayTitle;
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
        var doable = property.GetCustomAttribute<RunsWithAttribute>() ?? group.GetType().GetCustomAttribute<RunsWithAttribute>();
        double[] values = [0, 1, -1, minimum, maximum, largest, Math.Max(minimum, doable?.AtLeast ?? minimum), Math.Min(maximum, doable?.AtMost ?? maximum)];
        // The field itself takes no others.
        return values.Distinct().Where(value => minimum <= value && value <= maximum);
    }

    /// <summary>Where a group lies in a stage, and how to come to a stage that has it.</summary>
    private sealed record Place(Func<BatteryStageInfo> Create, Func<BatteryStageInfo, IPropertyGroup> Find)
    {
        public BatteryStageInfo Change(Action<IPropertyGroup> change)
        {
            var stage = Create();
            change(Find(stage));
            return stage;
        }

        /// <summary>Each choice that the group has, each element that its lists can have, and what leads it from trial to trial.</summary>
        public IEnumerable<Place> Inside()
        {
            var group = Find(Create());
            foreach (var property in group.GetPropertyGroupProperties())
            {
                foreach (var choice in property.GetSelectionTypes())
                {
                    yield return new(() => Change(owner => Choose(choice, owner, property)), stage => (IPropertyGroup)property.GetValue(Find(stage))!);
                }
            }
            foreach (var property in group.GetPropertyGroupListProperties())
            {
                foreach (var kind in property.GetListAdditionTypes())
                {
                    yield return new(() => Change(owner => Add(kind, owner, ListOf(owner, property))), stage => (IPropertyGroup)ListOf(Find(stage), property)[0]!);
                }
            }
            if (group is IControlled) yield return new(Create, stage => TemplateOf((IControlled)Find(stage)));
        }

        private static IList ListOf(IPropertyGroup owner, PropertyInfo property) => (IList)property.GetValue(owner)!;

        private static void Add(Type kind, IPropertyGroup owner, IList list)
        {
            list.Clear();
            PropertyGroupExtensions.Build(kind, "Added", owner, list);
        }

        private static void Choose(Type choice, IPropertyGroup owner, PropertyInfo property)
        {
            var chosen = PropertyGroupExtensions.Build(choice, owner, property);
            chosen.BuildPartialPropertyGroup();
            SweptKind.Shorten(chosen);
            if (chosen is IControlled parameter) TaskOf(parameter).Templates.LeadFromOnlySource(parameter);
        }

        private static ControlledParameterTemplate TemplateOf(IControlled parameter) =>
            TaskOf(parameter).Templates.Synchronize().First(template => template.ControlledParameter == parameter);

        private static IControlledTask TaskOf(IPropertyGroup group) => group as IControlledTask ?? TaskOf(group.GetParent()!);
    }
}
