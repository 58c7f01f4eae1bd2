using System.Reflection;
using Quarl.Parameters;

namespace Brisel.Shell;

/// <summary>The form in which a stage is chosen and set up before it joins a battery.</summary>
[PropertyGroupTitle("New Battery Stage")]
[PropertyChoiceTitle("Custom")]
public sealed class CreateNewBatteryStageInfo : CommonPropertyGroup
{
    private static readonly PropertyInfo StageChoice = typeof(CreateNewBatteryStageInfo).GetProperty(nameof(Stage))!;

    /// <remarks>The program offers the kinds: see <see cref="StageKinds.OfferNew"/>.</remarks>
    [AppendSelection]
    public BatteryStageInfo Stage { get; set; } = null!;

    public void Reset() => this.ConstructNewInternalPropertyGroup(StageChoice);

    /// <summary>Puts a copy of an existing stage into the form.</summary>
    public void PopulateFrom(BatteryStageInfo stage) => this.DeserializeInternalPropertyGroup(StageChoice, stage.Serialize());
}
