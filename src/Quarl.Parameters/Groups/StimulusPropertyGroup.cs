namespace Quarl.Parameters;

/// <summary>When a value that is drawn at random is drawn anew.</summary>
public enum GenerationPhase
{
    /// <summary>At every reading.</summary>
    Instance = 0,

    /// <summary>For each presentation interval.</summary>
    Interval = 1,

    Trial = 2,
    Task = 3,
    MAX = 4,
}

/// <summary>The base of groups on the stimulus side, which hear when a task, a trial or an interval begins.</summary>
[PropertyChoiceTitle("")]
public abstract class StimulusPropertyGroup : CommonPropertyGroup
{
    public virtual void InitiatePhase(GenerationPhase phase)
    {
    }
}

public static class GenerationPhases
{
    /// <summary>Tells all groups of a task that a phase begins.</summary>
    public static void Begin(this GenerationPhase phase, IPropertyGroup task)
    {
        foreach (var group in task.GetAll<StimulusPropertyGroup>()) group.InitiatePhase(phase);
    }
}
