using Quarl.Host;

namespace Quarl.Utility;

/// <summary>The kinds of auditory tasks, by the numbers that stored files hold.</summary>
public enum TaskType
{
    _3I2A,
    _4I2A,
    _4I2C,
    CRMGrid,
    CRMPipes,
    SpaceRacePipes,
    DigitSequence,
    REABX,
    DSI,
    DialTask,
    YesNo,
    OpenInterval,
    CustomSelection,
    MAX,
}

public static class EnumExtensions
{
    /// <summary>The name that the logs give to a task.</summary>
    public static string ToPresentationName(this TaskType taskType)
    {
        switch (taskType)
        {
            case TaskType._3I2A: return "3I2AFC";
            case TaskType._4I2A: return "4I2AFC";
            case TaskType._4I2C: return "4I2CFC";
            case TaskType.DialTask: return "Dial";
            case TaskType.CRMGrid or TaskType.CRMPipes or TaskType.DigitSequence or TaskType.REABX or TaskType.DSI
                or TaskType.YesNo or TaskType.OpenInterval or TaskType.CustomSelection:
                return taskType.ToString();
            default:
                Log.Error($"Unexpected TaskType: {taskType}");
                return "";
        }
    }
}
