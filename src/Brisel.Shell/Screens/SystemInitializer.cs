using Quarl.Host;

namespace Brisel.Shell;

/// <summary>One thing that must be ready before the app can be used.</summary>
public sealed record InitializationStep(string Name, Action Run);

/// <summary>Brings the app up. A step that fails is logged by its name, and the next one runs all the same.</summary>
public static class SystemInitializer
{
    /// <summary>Nobody notices that a window stands still for so long.</summary>
    private static readonly TimeSpan LongestFrame = TimeSpan.FromSeconds(0.1);

    /// <summary>Runs the steps in order. Quick ones share a frame, which takes longer than they do; after a long one the window has its turn.</summary>
    public static IEnumerator<Wait?> RunInitialization(IEnumerable<InitializationStep> steps)
    {
        var frame = Time.Provider.GetTimestamp();
        foreach (var step in steps)
        {
            try
            {
                step.Run();
            }
            catch (Exception exception)
            {
                Log.Error($"{step.Name} Failed", exception);
            }

            if (Time.Provider.GetElapsedTime(frame) < LongestFrame) continue;
            yield return null;
            frame = Time.Provider.GetTimestamp();
        }
    }
}
