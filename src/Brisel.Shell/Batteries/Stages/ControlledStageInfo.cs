using System.Text.Json.Nodes;
using Quarl.Host;
using Quarl.Parameters;
using Quarl.Scripting;

namespace Brisel.Shell;

/// <summary>
/// A task whose settings a procedure can drive from trial to trial. Its panel takes a <see cref="Clone"/>, fills it from the
/// battery's variables, prepares its scripts and the procedure, and then calls <see cref="Initialize"/>, for each trial
/// <see cref="PrepareTrial"/>, at the end <see cref="PopulateOutputs"/>, and unlinks the templates when its window closes.
/// </summary>
[TaskGroupTerminator]
public abstract class ControlledStageInfo : GeneralBatteryStageInfo, IControlledTask
{
    private readonly Random randomizer = new(Chance.Shared.Next());

    protected ControlledStageInfo() => Templates = new(this, GetAlgorithm);

    [PropertyGroupList("Templates", autoSerialize: false)]
    public TemplateList Templates { get; }

    public override bool UsesStandardEditor => false;

    public override JsonObject Serialize()
    {
        var data = base.Serialize();
        data["Templates"] = Templates.Serialize();
        return data;
    }

    public override void Deserialize(JsonObject data)
    {
        base.Deserialize(data);
        Templates.Deserialize(data["Templates"]);
    }

    public override SettingsFault? FindFault() => Templates.FindFault();

    public ControlledStageInfo Clone()
    {
        var copy = (ControlledStageInfo)PropertyGroupExtensions.Build(GetType());
        copy.Deserialize(Serialize());
        return copy;
    }

    /// <summary>Links the settings to what drives them, and begins the task.</summary>
    public void Initialize()
    {
        Templates.Initialize();
        this.InitializeRandomizers(() => randomizer);
        GenerationPhase.Task.Begin(this);
    }

    public void PrepareTrial() => GenerationPhase.Trial.Begin(this);

    /// <summary>Hands the results of the task to the battery's variables.</summary>
    public void PopulateOutputs(GlobalRuntimeContext globalContext) => Templates.PopulateOutputs(globalContext);

    /// <summary>The procedure of the task.</summary>
    protected abstract IAlgorithm GetAlgorithm();
}
