using Quarl.Host;

namespace Brisel.Shell;

/// <summary>One thing that must be ready before the app can be used.</summary>
public sealed record InitializationStep(string Name, Action Run);

/// <summary>Brings the app up. A step that fails is logged by its name, and the next one runs all the same.</summary>
public static class SystemInitializer
{
    /// <summary>Runs the steps in order, with a frame after each, so that the window stays alive.</summary>
    public static IEnumerator<Wait?> RunInitialization(IEnumerable<InitializationStep> steps)
    {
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
            yield return null;
        }
    }
}
