using Quarl.Parameters;
using Quarl.Utility;

namespace Brisel.Stimuli;

/// <summary>What an assessment does with its sounds. Each kind also has an interface for its engine.</summary>
[PropertyGroupTitle("Task Configuration")]
public interface ITaskConfiguration : IPropertyGroup
{
    TaskType GetTaskType();

    /// <summary>The procedure that decides what each trial presents.</summary>
    IAlgorithm GetAlgorithm();
}
