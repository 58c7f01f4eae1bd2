/*
 * Turns a battery, an assessment, a report or a stage into a flat sequence of SummaryLine values
 * and leaves the drawing to the caller. Each overload of Of puts a header first; batteries and
 * sub-batteries go on in ContentOf, assessments and batteries share Describe. A stage without an
 * arm of its own is read by reflection: OfSettings walks its shown properties and OfMember calls
 * OfSettings again for nested groups, so they come out depth first. The results of Of are built at
 * once, so a summary does not follow later edits.
 */
using System.Collections;
using System.Reflection;
using Brisel.Shell;
using Brisel.Stimuli;
using Quarl.Parameters;
using Quarl.Reports;
using static Brisel.Laboratory.SummaryLine;

namespace Brisel.Laboratory;

/// <summary>Says in a few lines what a battery, an assessment, a report or a stage holds.</summary>
internal static class Summaries
{
    /// <summary>
    /// Whether a battery is hidden is looked up by its name in the system settings, not on the
    /// battery itself.
    /// </summary>
    public static IEnumerable<SummaryLine> Of(BatteryInfo battery) =>
        [Header(SystemSettings.HiddenBatteries.Contains(battery.Name) ? "(HIDDEN) Battery:" : "Battery:", battery.Name), .. ContentOf(battery)];

    /// <summary>
    /// The caller has to say whether the assessment is shared; it only changes the label of the
    /// header.
    /// </summary>
    public static IEnumerable<SummaryLine> Of(AssessmentInfo assessment, bool shared) =>
    [
        Header(shared ? "Shared Assessment:" : "Local Assessment:", assessment.Name),
        .. Describe(assessment.Description),
        SubHeader("Task Configuration:", assessment.TaskConfiguration.GetSelectionTitle()),
        SubHeader("Stimuli:"),
        .. assessment.StimulusCollection.Stimuli.Select(stimulus => Line(stimulus.GetSelectionTitle() + ":", stimulus.ItemTitle)),
    ];

    /// <summary>
    /// The separators and the AM/PM mark of the date come from the current culture; in the
    /// invariant one, 14:05 shows as 02:05 PM.
    /// </summary>
    public static IEnumerable<SummaryLine> Of(ReportElement report) =>
    [
        Header("Report:", report.fileName),
        SubHeader("Subject:", report.userName),
        SubHeader("Battery:", report.batteryName),
        SubHeader("Date:", report.startTime.ToString("MM/dd/yyyy hh:mm tt")),
        SubHeader("Report Elements:"),
        .. report.data.Select(entry => Line(entry.Key + ":", entry.Value)),
    ];

    /// <summary>
    /// The arms are tried from the top. A shared assessment that cannot be found still gets a
    /// header with its name, while a local stage without an assessment falls through to the last
    /// arm and is described by its settings.
    /// </summary>
    public static IEnumerable<SummaryLine> Of(BatteryStageInfo stage) => stage switch
    {
        SubBatteryStageInfo => [Header("SubBattery:", stage.DisplayName), .. ContentOf(stage.SubBattery)],
        ConditionalSubBatteryStageInfo conditional =>
        [
            Header("Conditional SubBattery:", stage.DisplayName),
            .. ContentOf(stage.SubBattery),
            SubHeader("Script:"),
            Line(conditional.ScriptText),
        ],
        SharedAssessmentStageInfo shared =>
            shared.GetAssessment() is { } assessment ? Of(assessment, shared: true) : [Header("Missing Assessment:", shared.AssessmentName)],
        LocalAssessmentStageInfo { AssessmentInfo: { } assessment } => Of(assessment, shared: false),
        _ =>
        [
            Header(stage.GetSelectionTitle() + ":", stage.DisplayName),
            .. stage.GetType().DescribeChoice() is { Length: > 0 } info ? [Line(info)] : Array.Empty<SummaryLine>(),
            .. OfSettings(stage),
        ],
    };

    /// <summary>
    /// Stages are listed by type and name without going into their own sub-batteries, so there is
    /// one line for each stage however deep the nesting.
    /// </summary>
    private static IEnumerable<SummaryLine> ContentOf(BatteryInfo? battery) => battery is null
        ? [SubHeader("<Battery Missing>")]
        :
        [
            .. Describe(battery.Description),
            SubHeader("Stages:"),
            .. battery.Stages.Select(stage => Line(stage.DisplayStageTypeText + ":", stage.DisplayName)),
        ];

    private static IEnumerable<SummaryLine> Describe(string description) =>
        [SubHeader("Description:"), Line(description.Length > 0 ? description : "<empty>")];

    private static IEnumerable<SummaryLine> OfSettings(IPropertyGroup group) =>
        FormView.GetShownProperties(group).SelectMany(property => OfMember(group, property));

    private static IEnumerable<SummaryLine> OfMember(IPropertyGroup group, PropertyInfo property)
    {
        // The first kind that fits decides: a plain field, then a list of groups, then a single
        // nested group.
        if (property.GetInitializableFieldName() is { Length: > 0 } field)
        {
            // A field without a display attribute leaves no line.
            return group.GetFieldDisplayAttribute(field) is { } display ? OfField(group, property, display) : [];
        }
        if (property.GetGroupListAttribute() is { } list)
        {
            // The last Prepend puts the list's heading before everything else, and the inner one
            // puts each element's title before its settings. A null list counts as empty, so its
            // heading stands alone.
            return ((IList?)property.GetValue(group) ?? Array.Empty<IPropertyGroup>()).Cast<IPropertyGroup>()
                .SelectMany(element => OfSettings(element).Prepend(Line(element.GetSelectionTitle() + ":", element.GetItemTitle())))
                .Prepend(SubHeader(list.FieldName));
        }
        return property.GetValue(group) is not IPropertyGroup nested ? []
            : [SubHeader(property.GetGroupTitle() + ":", nested.GetSelectionTitle()), .. OfSettings(nested)];
    }

    private static IEnumerable<SummaryLine> OfField(IPropertyGroup group, PropertyInfo property, FieldDisplayAttribute display)
    {
        var value = property.GetValue(group)?.ToString() ?? "";
        // Here the property holds the name of a variable, not a value.
        var isVariable = property.GetOutputKeyFieldName().Length > 0 || property.IsDefined(typeof(VariableNameAttribute));
        // A key that is filled in wins over the field's own value: with 60 in the field and
        // "level" as key, the line shows {level}.
        if (!isVariable && group.GetMatchingKeyProperty(property)?.GetValue(group) is string { Length: > 0 } key) (value, isVariable) = (key, true);
        if (isVariable) return value.Length > 0 ? [Line(display.DisplayTitle + ":", $"{{{value}}}")] : [];
        // Trim takes away the space that is left when the unit or the value is empty: "60" without
        // a unit stays "60".
        return display switch
        {
            ScriptFieldDisplayAttribute or MultiLineStringFieldDisplayAttribute => [SubHeader(display.DisplayTitle + ":"), Line(value)],
            EnumDropdownDisplayAttribute dropDown => [Line(display.DisplayTitle + ":", NameOf(group, property, dropDown))],
            _ => [Line(display.DisplayTitle + ":", $"{value} {UnitOf(group, property)}".Trim())],
        };
    }

    private static string NameOf(IPropertyGroup group, PropertyInfo property, EnumDropdownDisplayAttribute display)
    {
        var value = Convert.ToInt32(property.GetValue(group));
        // Among choices with equal values the first gives the name; a value that no choice has is
        // shown as its number.
        return group.GetChoiceList<ValueNamePair>(display.ChoiceListMethodName).FirstOrDefault(choice => choice.Value == value).Name ?? $"{value}";
    }

    private static string UnitOf(IPropertyGroup group, PropertyInfo property) =>
        group.SearchHierarchyForConcreteFieldAttribute(property.GetInputFieldName())?.Postfix ?? "";
}
