using Quarl.Host;

namespace Quarl.Utility;

/// <summary>Counts ids up: from 0 for people to read, or from the lowest number there is.</summary>
public sealed class IdManager(bool humanFriendlyIds = true)
{
    private int count = humanFriendlyIds ? -1 : int.MinValue;

    public int GetId() => unchecked(++count);

    /// <summary>Makes 0 the next id.</summary>
    public void Reset() => count = -1;
}

/// <summary>The ids that the visual stimuli of an app share.</summary>
public static class StaticIdManager
{
    private static readonly PerHost<IdManager> Shared = new(() => new());

    public static int GetId() => Shared.Value.GetId();

    public static void Reset() => Shared.Value.Reset();
}
