using System.Reflection;
using System.Text.Json.Nodes;
using Quarl.Parameters;

namespace Brisel.Shell;

/// <summary>Where a battery lives.</summary>
public enum BatteryFolder
{
    Custom = 0,
    Standard = 1,
    User = 2,
}

/// <summary>What a participant does in one go: stages, one after another.</summary>
[PropertyGroupTitle("Battery")]
[PropertyChoiceTitle("Custom")]
public sealed class BatteryInfo : CommonPropertyGroup
{
    private const string StageArray = "Stages";
    private static readonly PropertyInfo StageList = typeof(BatteryInfo).GetProperty(nameof(Stages))!;

    public BatteryInfo()
    {
    }

    public BatteryInfo(JsonObject data, BatteryFolder folder)
    {
        Deserialize(data);
        BatteryFolder = folder;
    }

    public BatteryInfo(string name)
    {
        Name = name;
        this.BuildPartialPropertyGroup();
    }

    /// <summary>A battery with copies of the stages.</summary>
    public BatteryInfo(string name, string description, IEnumerable<BatteryStageInfo> stages) : this(name)
    {
        Description = description;
        foreach (var stage in stages) AddClone(stage);
    }

    public BatteryInfo(string name, BatteryStageInfo stage) : this(name, "", [stage])
    {
    }

    /// <summary>The battery's identity in the store.</summary>
    [StringFieldDisplay("Battery Name")]
    public string Name { get; set; } = "";

    [MultiLineStringFieldDisplay("Battery Description")]
    public string Description { get; set; } = "";

    /// <remarks>The program offers the kinds: see <see cref="StageKinds"/>.</remarks>
    [PropertyGroupList(StageArray)]
    [AppendAddition(typeof(UnavailableStageInfo))]
    public List<BatteryStageInfo> Stages { get; set; } = [];

    public int StageCount => Stages.Count;

    /// <summary>All stages but those that nobody ever plays.</summary>
    public IEnumerable<BatteryStageInfo> PlayedStages => Stages.Where(stage => !stage.IsLeftOut);

    /// <summary>The file that the battery was read from, or empty.</summary>
    public string FilePath { get; set; } = "";

    public BatteryFolder BatteryFolder { get; set; }

    /// <summary>A copy of a stage that belongs to no battery, or null for a kind that none can hold.</summary>
    public static BatteryStageInfo? CreateStageClone(BatteryStageInfo stage)
    {
        if (stage is UnavailableStageInfo unavailable) return unavailable.Clone();
        if (!StageList.GetListAdditionTypes().Contains(stage.GetType())) return null;
        var copy = stage.CloneOrphanListItem(StageList) as BatteryStageInfo;
        copy?.BuildPartialPropertyGroup();
        return copy;
    }

    /// <summary>Reads a battery. Stages of which this version knows nothing keep their places and their settings.</summary>
    public override void Deserialize(JsonObject data)
    {
        var known = StageList.GetListAdditionTypes().Select(type => type.GetSelectionSerializationName()).ToHashSet();
        if (data[StageArray] is JsonArray stages && stages.Any(IsUnknown))
        {
            data = (JsonObject)data.DeepClone();
            data[StageArray] = new JsonArray(
                [.. stages.Select(stage => IsUnknown(stage) ? UnavailableStageInfo.Wrap(stage!) : stage?.DeepClone())]);
        }
        base.Deserialize(data);

        bool IsUnknown(JsonNode? stage) => stage is JsonObject && !known.Contains(stage["Type"]?.ToString() ?? "");
    }

    public void AddClone(BatteryStageInfo stage)
    {
        var copy = CreateStageClone(stage)
            ?? throw new ArgumentException($"{stage.GetType()} can't stand in a battery: it isn't among the stage kinds.");
        copy.SetParent(this);
        Stages.Add(copy);
    }

    /// <param name="forceLocal">Puts copies of shared assessments into the new battery, so that it stands by itself.</param>
    public BatteryInfo Clone(string newName, bool forceLocal = false)
    {
        var data = Serialize();
        data["Name"] = newName.Trim();
        var copy = new BatteryInfo(data, BatteryFolder.Custom);
        if (!forceLocal) return copy;
        for (var index = 0; index < copy.StageCount; index++)
        {
            copy.Stages[index] = copy.Stages[index].ToLocal();
            copy.Stages[index].SetParent(copy);
        }
        return copy;
    }

    public List<BatteryStageInfo> GetStagesListDeepClone() => [.. Stages.Select(CreateStageClone).OfType<BatteryStageInfo>()];
}
