using System.Diagnostics.CodeAnalysis;
using System.Reflection;
using Quarl.Parameters.Exceptions;

namespace Quarl.Parameters;

/// <summary>Settings that have to fit each other, beyond the limits that each of them declares.</summary>
public interface IVerifiedGroup : IPropertyGroup
{
    /// <summary>What is wrong, mostly a text that also says what would be possible; null when all is well.</summary>
    SettingsFault? FindFault();
}

/// <summary>Settings of which some count only while others are switched on. What doesn't count can't be wrong.</summary>
public interface ISwitchedGroup : IPropertyGroup
{
    /// <param name="setting">The name of its property.</param>
    bool Uses(string setting);
}

/// <summary>Settings that run, though maybe not just as they are set: the device has its limits.</summary>
public interface IQualifiedGroup : IPropertyGroup
{
    /// <summary>What will be different here, and why; null when nothing will.</summary>
    string? FindReservation();
}

/// <summary>What is wrong with settings. Editors mark it, and a battery doesn't begin with it.</summary>
public sealed record SettingsFault(string Message)
{
    /// <summary>The settings in which it was found.</summary>
    public IPropertyGroup Group { get; internal init; } = null!;

    /// <summary>The setting, or null when several don't fit each other.</summary>
    public PropertyInfo? Field { get; init; }

    /// <summary>Whether the battery begins all the same, and its participants meet what is wrong.</summary>
    public bool LetsRun { get; init; }

    /// <summary>Whether the form of a stage stays open until it is mended.</summary>
    public bool HoldsForm { get; init; }

    [return: NotNullIfNotNull(nameof(message))]
    public static implicit operator SettingsFault?(string? message) => message is null ? null : new(message);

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
        if (group.FindFaults().FirstOrDefault(fault => !fault.LetsRun) is { } fault) throw fault.ToException();
    }

    /// <summary>All that is wrong, for a form to mark. <see cref="Verify"/> refuses most of it.</summary>
    public static IEnumerable<SettingsFault> FindFaults(this IPropertyGroup group)
    {
        var areInRange = true;
        foreach (var field in group.GetInputFieldProperties())
        {
            if (KeyOf(group, field) != "" || group.FindRangeFault(field, "", asForm: true) is not { } fault) continue;
            areInRange = false;
            yield return fault;
        }

        // Numbers beyond their limits may take for ever to be judged together.
        if (areInRange && !group.TakesVariables() && group.FindFaultOfWhole() is { } misfit) yield return misfit;
        foreach (var below in group.GetAllPropertyGroups().SelectMany(FindFaults)) yield return below;
    }

    /// <summary>Whether script variables supply some of the group's own values, so that only the run will tell them.</summary>
    public static bool TakesVariables(this IPropertyGroup group) => group.GetKeyProperties().Any(key => key.GetValue(group) is string { Length: > 0 });

    /// <summary>Refuses what doesn't fit together, whatever the limits of each setting.</summary>
    internal static void CheckWhole(this IPropertyGroup group)
    {
        if (group.FindFaultOfWhole() is { LetsRun: false } fault) throw fault.ToException();
    }

    /// <param name="variable">The script variable that the number comes from.</param>
    /// <param name="asForm">Whether it may only be what the field takes, too, and not all that the task can do.</param>
    internal static void CheckRange(this IPropertyGroup group, PropertyInfo field, string variable, bool asForm)
    {
        if (group.FindRangeFault(field, variable, asForm) is { } fault) throw fault.ToException();
    }

    private static SettingsFault? FindFaultOfWhole(this IPropertyGroup group)
    {
        var fault = (group as IVerifiedGroup)?.FindFault() ?? FindLackOfTrials(group);
        return fault is { Group: null } ? fault with { Group = group } : fault;
    }

    private static string? FindLackOfTrials(IPropertyGroup group)
    {
        if (group is not IPlansTrials plan || plan.CountTrials() > 0) return null;
        var titles = group.GetInputFieldProperties().Where(field => field.GetValue(group) is <= 0)
            .Select(field => $"\"{group.GetFieldDisplayAttribute(field.GetInputFieldName())!.DisplayTitle}\"");
        return $"These settings make no trial that counts. Look at {string.Join(", ", titles)}.";
    }

    private static SettingsFault? FindRangeFault(this IPropertyGroup group, PropertyInfo field, string variable, bool asForm)
    {
        if (group is ISwitchedGroup switched && !switched.Uses(field.Name)) return null;
        var (minimum, maximum) = group.SearchHierarchyForConcreteFieldAttribute(field.GetInputFieldName()) switch
        {
            IntFieldDisplayAttribute range => (range.Minimum, range.Maximum),
            DoubleFieldDisplayAttribute range => (range.Minimum, range.Maximum),
            _ => (double.NaN, double.NaN),
        };
        if (double.IsNaN(minimum)) return null;
        var value = Convert.ToDouble(field.GetValue(group));
        var doable = GroupType.Of(group).DoableOf(field);
        if (variable != "" && doable is { OnlyWhenTyped: true }) doable = null;
        var limits = asForm && !(minimum <= value && value <= maximum)
            ? maximum is int.MaxValue or double.MaxValue ? $"be at least {minimum}"
                : minimum is int.MinValue or double.MinValue ? $"be at most {maximum}"
                : $"lie between {minimum} and {maximum}"
            // Nothing is less or more than what is no number.
            : !double.IsFinite(value) ? "be a number"
            : value < doable?.AtLeast ? $"be at least {doable.AtLeast}"
            : value > doable?.AtMost ? $"be at most {doable.AtMost}"
            : null;
        if (limits is null) return null;

        var title = group.GetFieldDisplayAttribute(field.GetInputFieldName())!.DisplayTitle;
        var source = variable == "" ? "it is" : $"the variable \"{variable}\" makes it";
        return new($"{title} must {limits}, but {source} {field.GetValue(group)}.") { Group = group, Field = field };
    }

    private static string KeyOf(IPropertyGroup group, PropertyInfo field) =>
        group.GetMatchingKeyProperty(field)?.GetValue(group) as string ?? "";
}
