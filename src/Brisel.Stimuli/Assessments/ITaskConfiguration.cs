using Quarl.Parameters;

namespace Stimuli;

/// <summary>The kinds of hearing tasks, each with an engine of its own.</summary>
public enum TaskType
{
    _3I2A = 0,
    _4I2A = 1,
    _4I2C = 2,
    CRMGrid = 3,
    CRMPipes = 4,
    SpaceRacePipes = 5,
    DigitSequence = 6,
    REABX = 7,
    DSI = 8,
    DialTask = 9,
    YesNo = 10,
    OpenInterval = 11,
    CustomSelection = 12,
    MAX = 13,
}

/// <summary>What an assessment does with its sounds. Each kind also has an interface for its engine.</summary>
[PropertyGroupTitle("Task Configuration")]
public interface ITaskConfiguration : IPropertyGroup
{
    TaskType GetTaskType();

    /// <summary>The procedure that decides what each trial presents.</summary>
    IAlgorithm GetAlgorithm();
}
