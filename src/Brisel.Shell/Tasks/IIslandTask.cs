using Quarl.Host;

namespace Brisel.Shell;

/// <summary>The settings of a task that people can also choose themselves, from its island in the hub.</summary>
public interface IIslandTask
{
    /// <summary>What participants know the task by.</summary>
    string TaskTitle { get; }

    /// <summary>Draws what the task is about into a square on the island.</summary>
    void AddEmblem(Node island);

    /// <summary>Makes the settings those with which the hub begins the task. They differ from those of a new stage.</summary>
    void SetForHub()
    {
    }
}
