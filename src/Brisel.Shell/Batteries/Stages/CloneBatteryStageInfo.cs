/*
 * Makes a new stage by cloning one from the battery in the editor or from a stored battery. The
 * two dropdowns depend on each other: BatteryName selects the list, and BatteryStageIndex is a
 * position in it. Stages resolves the list for the dropdown, the check and the submission alike.
 */
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Shell;

/// <summary>Adds a copy of a stage that stands in some battery.</summary>
[PropertyChoiceTitle("Clone Battery Stage")]
[PropertyChoiceInfo("Adds a copy of a stage from this battery or another one.")]
[FoundBy("duplicate")]
public sealed class CloneBatteryStageInfo : CreationStageInfo
{
    /// <summary>The name that stands for the battery in the editor.</summary>
    public const string CurrentBatteryLabel = "<Current Battery>";

    /// <summary>
    /// The outer function makes the first value, a delegate that returns null. Stages can therefore
    /// call it before the editor has set one.
    /// </summary>
    private static readonly PerHost<Func<IEnumerable<BatteryStageInfo>?>> Edited = new(() => () => null);

    /// <summary>The stages of the battery in the editor, or null while there is none. The editor sets it.</summary>
    public static Func<IEnumerable<BatteryStageInfo>?> GetCurrentStageList
    {
        get => Edited.Value;
        set => Edited.Value = value;
    }

    /// <summary>
    /// The refresh on change is needed because the choices for BatteryStageIndex come from the
    /// battery named here.
    /// </summary>
    [StringDropdownDisplay("Battery", "", retainMissingValues: false, nameof(GetBatteriesList), forceRefreshOnChange: true)]
    [FieldInfo("The battery that has the stage to copy.")]
    public string BatteryName { get; set; } = "";

    [EnumDropdownDisplay("Battery Stage", 0, nameof(GetBatteryStagesList))]
    [FieldInfo("The stage to copy.")]
    public int BatteryStageIndex { get; set; }

    public static IEnumerable<string> GetBatteriesList() => BatterySerialization.GetBatteryNames().Prepend(CurrentBatteryLabel);

    /// <summary>
    /// Both placeholders carry -1, which is no position in a list, so choosing one leads to no
    /// stage. Null means that the battery wasn't found or none is in the editor; an empty list
    /// means that it has no stages.
    /// </summary>
    public IEnumerable<ValueNamePair> GetBatteryStagesList() => Stages() switch
    {
        null => [new(-1, "Invalid")],
        { Count: 0 } => [new(-1, "None")],
        var stages => stages.Select((stage, index) => new ValueNamePair(index, stage.DisplayText)),
    };

    /// <summary>
    /// ElementAtOrDefault returns null for -1 or an index past the end, for example 5 in a list of
    /// three, so a stale index gives null and no exception.
    /// </summary>
    public BatteryStageInfo? GetBatteryStageInfo() =>
        Stages()?.ElementAtOrDefault(BatteryStageIndex) is { } stage ? BatteryInfo.CreateStageClone(stage) : null;

    public override SettingsFault? FindFault() => GetBatteryStageInfo() is null ? "There is no such stage to copy." : null;

    /// <summary>
    /// FindFault reports a fault on the same test, a null from GetBatteryStageInfo, so there is a
    /// message whenever the throw is reached.
    /// </summary>
    public override BatteryStageInfo SubmitNewBatteryStage() =>
        GetBatteryStageInfo() ?? throw new SubmitNewBatteryStageException(FindFault()!.Message);

    private List<BatteryStageInfo>? Stages() =>
        BatteryName == CurrentBatteryLabel ? GetCurrentStageList()?.ToList() : BatterySerialization.GetBattery(BatteryName)?.Stages;
}
