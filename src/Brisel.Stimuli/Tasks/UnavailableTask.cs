using System.Text.Json.Nodes;
using Quarl.Parameters;
using Quarl.Utility;

namespace Brisel.Stimuli;

/// <summary>
/// A task that this version of the app doesn't have. Its settings are kept as they are. A task that joins takes the place of
/// its class here.
/// </summary>
public abstract class UnavailableTask(TaskType type) : StimulusPropertyGroup, ITaskConfiguration
{
    private JsonObject? stored;

    public virtual bool HasStandards => false;

    public double GuessRate => 0.5;

    public TaskType GetTaskType() => type;

    // It never runs: the assessment's templates need it to be read and written.
    public IAlgorithm GetAlgorithm() => new FixedPresentationAlgorithm();

    public override JsonObject Serialize() => (JsonObject?)stored?.DeepClone() ?? base.Serialize();

    public override void Deserialize(JsonObject data) => stored = (JsonObject)data.DeepClone();
}

[PropertyChoiceTitle("Four Interval")]
public sealed class FourInterval() : UnavailableTask(TaskType._4I2A)
{
    public override bool HasStandards => true;
}

[PropertyChoiceTitle("CRM Grid")]
public sealed class CRMGrid() : UnavailableTask(TaskType.CRMGrid);

[PropertyChoiceTitle("CRM Pipes")]
public sealed class CRMPipes() : UnavailableTask(TaskType.CRMPipes);

[PropertyChoiceTitle("Duvuz Uded Pipes")]
public sealed class SpaceRacePipes() : UnavailableTask(TaskType.SpaceRacePipes);

[PropertyChoiceTitle("Dichotic Sentences")]
public sealed class DSITask() : UnavailableTask(TaskType.DSI);

[PropertyChoiceTitle("Digit Sequence")]
public sealed class DigitSequenceTask() : UnavailableTask(TaskType.DigitSequence);

[PropertyChoiceTitle("Dial")]
public sealed class DialTask() : UnavailableTask(TaskType.DialTask);

[PropertyChoiceTitle("Custom Selection Task", "CustomSelectionTask")]
public sealed class CustomSelectionTask() : UnavailableTask(TaskType.CustomSelection);
