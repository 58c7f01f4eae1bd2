using Quarl.Host;

namespace Quarl.Data;

/// <summary>What the device remembers of the study platform.</summary>
public static class CorvaneGlobalVar
{
    internal const string NoTask = "-";
    private const string TaskKey = "corvaneParticipantTaskId";

    /// <summary>The task that the platform gave the participant who signed in last.</summary>
    public static string ParticipantTaskID
    {
        get => Engine.Current.Preferences.Get(TaskKey, NoTask);
        internal set => Engine.Current.Preferences.Set(TaskKey, value);
    }
}
