using System.Reflection;
using Quarl.Host;
using Quarl.Scripting;

namespace Quarl.Parameters;

public static partial class PropertyGroupExtensions
{
    /// <summary>Fills every field whose key names a script variable, here and below.</summary>
    public static void InitializeParameters(this IPropertyGroup group, GlobalRuntimeContext context)
    {
        foreach (var keyProperty in group.GetKeyProperties())
        {
            if (keyProperty.GetValue(group) is not string { Length: > 0 } key) continue;
            var fieldName = keyProperty.GetKeyFieldName();
            var field = group.GetMatchingInputFieldProperty(fieldName)
                ?? throw new InvalidOperationException($"Unable to find matching parameter: {fieldName}");

            object? value = null;
            if (context.VariableExists(key)) value = context.GetRawValue(key);
            else Log.Warning($"State dictionary did not contain key: \"{key}\". Using default value.");

            // Reflection widens numbers, refuses every other type, and turns nothing into the type's zero.
            field.SetValue(group, value);
            group.CheckRange(field, key, asForm: group.IsOfProcedure());
        }

        group.CheckWhole();
        foreach (var child in group.GetAllPropertyGroups()) child.InitializeParameters(context);
    }

    /// <summary>Hands every output field whose key names a script variable to that variable, here and below.</summary>
    public static void PopulateScriptContextOutputs(this IPropertyGroup group, GlobalRuntimeContext context)
    {
        foreach (var (field, key) in Outputs(group))
        {
            var value = field.GetValue(group);
            context.AddOrSetValue(key, field.PropertyType, value, IsMeasured(group, field, value));
        }
        foreach (var child in group.GetAllPropertyGroups()) child.PopulateScriptContextOutputs(context);
    }

    /// <summary>
    /// What the output fields hold, here and below, whether it goes to a variable or not, and whether it is more than what stands where nothing
    /// was measured.
    /// </summary>
    public static IEnumerable<(string Name, object? Value, bool IsMeasured)> GetOutputs(this IPropertyGroup group) =>
        group.GetAll<IPropertyGroup>().SelectMany(owner => owner.GetOutputFieldProperties().Select(field =>
        {
            var value = field.GetValue(owner);
            return (field.GetOutputFieldName(), value, IsMeasured(owner, field, value));
        }));

    /// <summary>Gives everything that draws at random the task's one generator. Any thread may draw from it.</summary>
    public static void InitializeRandomizers(this IPropertyGroup group, Func<Random> randomizerGetter)
    {
        foreach (var randomizer in group.GetAll<IRandomizer>()) randomizer.AssignRandomizer(() => new SharedRandom(randomizerGetter()));
    }

    /// <summary>Prepares every script of the task, the procedures' first.</summary>
    public static void InitializeScripts(this IPropertyGroup group, GlobalRuntimeContext context)
    {
        foreach (var scripted in group.GetAll<IBescriptedPropertyGroup>().OrderBy(scripted => scripted.InitPriority))
        {
            scripted.Initialize(context);
        }
    }

    /// <summary>The script variables that the group reads.</summary>
    public static IEnumerable<KeyInfo> GetKeyInfos(this IPropertyGroup group)
    {
        foreach (var keyProperty in group.GetKeyProperties())
        {
            if (keyProperty.GetValue(group) is not string { Length: > 0 } key) continue;
            var field = group.GetMatchingInputFieldProperty(keyProperty.GetKeyFieldName())
                ?? throw new InvalidOperationException($"Unable to find Property field matching Key: {key}");
            yield return new(field.PropertyType, key);
        }

        foreach (var child in group.GetAllPropertyGroups(AllowsKeySearch))
        {
            foreach (var below in child.GetKeyInfos()) yield return below;
        }
    }

    /// <summary>The script variables that the group writes.</summary>
    public static IEnumerable<KeyInfo> GetOutputKeyInfos(this IPropertyGroup group)
    {
        foreach (var (field, key) in Outputs(group)) yield return new(field.PropertyType, key);
        foreach (var child in group.GetAllPropertyGroups(AllowsKeySearch))
        {
            foreach (var below in child.GetOutputKeyInfos()) yield return below;
        }
    }

    /// <summary>Enters the script variables of a stage's settings into the check of its battery.</summary>
    public static void ExtractVariables(this IPropertyGroup group, InputRectificationContainer rectifier)
    {
        var path = group.GetSelectionTitle();
        foreach (var written in group.GetOutputKeyInfos()) rectifier.Provide(Named(written), "Key", path);
        foreach (var scripted in
            group.GetAll<IBescriptedPropertyGroup>().OrderByDescending(scripted => scripted.InitPriority))
        {
            scripted.UpdateStateVarRectifier(rectifier);
        }
        foreach (var read in group.GetKeyInfos()) rectifier.Require(Named(read), "Key", path);

        KeyInfo Named(KeyInfo variable) => string.IsNullOrWhiteSpace(variable.Key)
            ? throw new KeyEmptyException(path, $"Key of type {variable.ValueType.Name} was left empty.")
            : variable;
    }

    private static bool IsMeasured(IPropertyGroup group, PropertyInfo field, object? value) => value switch
    {
        double.NaN => false,
        -1 or -1.0 when !field.GetCustomAttribute<OutputFieldAttribute>()!.MayBeNegative => false,
        _ => group is not ControlledParameterTemplate { IsMeasured: false },
    };

    private static IEnumerable<(PropertyInfo Field, string Key)> Outputs(IPropertyGroup group)
    {
        foreach (var keyProperty in group.GetOutputKeyProperties())
        {
            if (keyProperty.GetValue(group) is not string { Length: > 0 } key) continue;
            var fieldName = keyProperty.GetOutputKeyFieldName();
            yield return (
                group.GetMatchingOutputFieldProperty(fieldName)
                    ?? throw new InvalidOperationException($"Unable to find Property field matching fieldName: {fieldName}"),
                key);
        }
    }

    /// <summary>
    /// The form keeps entered numbers within their limits; a variable can hold anything. A procedure that steps by 0, or by a
    /// number that a failed estimate left behind, would never end or test the wrong thing.
    /// </summary>
    private static bool IsOfProcedure(this IPropertyGroup group)
    {
        var above = group;
        while (above is not (null or IAlgorithm or ISimpleDoubleStepTemplate or ISimpleIntStepTemplate)) above = above.GetParent();
        return above is not null;
    }
}
