using System.Text.Json.Nodes;
using Quarl.Parameters;

namespace Brisel.Stimuli;

/// <summary>
/// A task that this version of the app doesn't have. Its settings are kept as they are. A task that joins takes the place of
/// its class here.
/// </summary>
public abstract class UnavailableTask(string logName) : StimulusPropertyGroup, ITaskConfiguration
{
    private JsonObject? stored;

    public string LogName => logName;

    public bool HasStandards => false;

    public double GuessRate => 0.5;

    // It never runs: the assessment's templates need it to be read and written.
    public IAlgorithm GetAlgorithm() => new FixedPresentationAlgorithm();

    public override JsonObject Serialize() => (JsonObject?)stored?.DeepClone() ?? base.Serialize();

    public override void Deserialize(JsonObject data) => stored = (JsonObject)data.DeepClone();
}

[PropertyChoiceTitle("Duvuz Uded Pipes")]
public sealed class SpaceRacePipes() : UnavailableTask("SpaceRacePipes");
