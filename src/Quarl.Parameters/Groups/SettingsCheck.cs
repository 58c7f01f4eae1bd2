using System.Reflection;
using Quarl.Parameters.Exceptions;

namespace Quarl.Parameters;

/// <summary>Settings that have to fit each other, beyond the limits that each of them declares.</summary>
public interface IVerifiedGroup : IPropertyGroup
{
    /// <summary>What can't run as it is set, and what would be possible; null when all is well.</summary>
    string? FindFault();
}

/// <summary>Settings that run, though maybe not just as they are set: the device has its limits.</summary>
public interface IQualifiedGroup : IPropertyGroup
{
    /// <summary>What will be different here, and why; null when nothing will.</summary>
    string? FindReservation();
}

/// <summary>A setting that can't be.</summary>
/// <param name="Field">The setting, or null when several don't fit each other.</param>
public sealed record SettingsFault(IPropertyGroup Group, PropertyInfo? Field, string Message)
{
    internal ParameterizedCompositionException ToException() => new(Message, Group.GetFaultPath());
}

/// <summary>Finds the settings that would play the same tone for hours, or the loudest one, before anybody hears it.</summary>
public static class SettingsCheck
{
    /// <summary>
    /// Walks through all that a task is set to. What comes from script variables is known only once the task begins, and is
    /// checked when the variables are filled in.
    /// </summary>
    /// <exception cref="ParameterizedCompositionException">It names the first setting that can't be.</exception>
    public static void Verify(this IPropertyGroup group)
    {
        if (group.FindFaults().FirstOrDefault() is { } fault) throw fault.ToException();
    }

    /// <summary>All that <see cref="Verify"/> would refuse, for a form to mark.</summary>
    public static IEnumerable<SettingsFault> FindFaults(this IPropertyGroup group)
    {
        foreach (var field in group.GetInputFieldProperties())
        {
            if (KeyOf(group, field) == "" && group.FindRangeFault(field, "") is { } fault) yield return fault;
        }

        if (!group.TakesVariables() && group.FindFaultOfWhole() is { } misfit) yield return misfit;
        foreach (var below in group.GetAllPropertyGroups().SelectMany(FindFaults)) yield return below;
    }

    /// <summary>Whether script variables supply some of the group's own values, so that only the run will tell them.</summary>
    public static bool TakesVariables(this IPropertyGroup group) => group.GetKeyProperties().Any(key => key.GetValue(group) is string { Length: > 0 });

    /// <summary>Refuses what doesn't fit together, whatever the limits of each setting.</summary>
    internal static void CheckWhole(this IPropertyGroup group)
    {
        if (group.FindFaultOfWhole() is { } fault) throw fault.ToException();
    }

    /// <param name="variable">The script variable that the number comes from.</param>
    internal static void CheckRange(this IPropertyGroup group, PropertyInfo field, string variable)
    {
        if (group.FindRangeFault(field, variable) is { } fault) throw fault.ToException();
    }

    private static SettingsFault? FindFaultOfWhole(this IPropertyGroup group) =>
        (group as IVerifiedGroup)?.FindFault() is { } fault ? new(group, null, fault) : null;

    private static SettingsFault? FindRangeFault(this IPropertyGroup group, PropertyInfo field, string variable)
    {
        var (minimum, maximum) = group.SearchHierarchyForConcreteFieldAttribute(field.GetInputFieldName()) switch
        {
            IntFieldDisplayAttribute range => (range.Minimum, range.Maximum),
            DoubleFieldDisplayAttribute range => (range.Minimum, range.Maximum),
            _ => (double.NaN, double.NaN),
        };
        if (double.IsNaN(minimum)) return null;
        var value = Convert.ToDouble(field.GetValue(group));
        if (minimum <= value && value <= maximum) return null;

        var title = group.GetFieldDisplayAttribute(field.GetInputFieldName())!.DisplayTitle;
        var limits = maximum is int.MaxValue or double.MaxValue ? $"be at least {minimum}"
            : minimum is int.MinValue or double.MinValue ? $"be at most {maximum}"
            : $"lie between {minimum} and {maximum}";
        return new(group, field, $"{title} must {limits}, but {(variable == "" ? "it is" : $"the variable \"{variable}\" makes it")} {field.GetValue(group)}.");
    }

    private static string KeyOf(IPropertyGroup group, PropertyInfo field) =>
        group.GetMatchingKeyProperty(field)?.GetValue(group) as string ?? "";
}
