using Quarl.Host;

namespace Quarl.Audio;

/// <summary>
/// One sound that goes through the Pod, until the box is muted after it. No two are equal, even if the same player has both.
/// </summary>
internal class PodUse(PodGate gate, Action giveWay)
{
    private volatile bool over;
    private Task? closing;
    private double closingSince;

    /// <summary>Whether the sound is over, so that the box is to be muted.</summary>
    public bool IsOver => over;

    protected PodGate Gate => gate;

    /// <summary>Ends it, because another one needs the box.</summary>
    public void GiveWay() => giveWay();

    /// <summary>Ends it. The sound thread may say so.</summary>
    public virtual void End() => over = true;

    /// <summary>Runs in each frame, until it tells that nothing of the sound is left and the box is muted.</summary>
    public virtual bool Advance()
    {
        if (!over) return false;
        if (CloseAsync().IsCompleted) return true;
        if (Time.Real > closingSince + 1)
        {
            Log.Error("Still waiting for muting task.");
            closingSince = Time.Real;
        }
        return false;
    }

    /// <summary>Mutes the box, unless somebody else still plays.</summary>
    public Task CloseAsync()
    {
        if (closing is null) (closingSince, closing) = (Time.Real, gate.CloseAsync(this));
        return closing;
    }

    /// <summary>From now on the box belongs to others.</summary>
    public virtual void Leave()
    {
        if (closing?.Exception is { } failure) Log.Error("The Pod could not be muted.", failure);
    }
}
