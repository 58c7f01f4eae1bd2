using Quarl.Host;

namespace Quarl.Utility;

/// <summary>
/// Sets how often the screen is drawn. Whoever needs a pace asks for it and gives it back with the token; the fastest
/// that is asked for holds.
/// </summary>
public sealed class FramerateManager : Component
{
    public enum ApplicationRunSpeed { Realtime, Interactive, Idle }

    private static readonly PerHost<FramerateManager> Newest = new(Create);

    /// <summary>Tokens are never used twice, not even by another manager.</summary>
    private static int nextToken = -1;

    private readonly Dictionary<int, int> tokenFpsValuePairs = [];

    /// <summary>Tokens up to this one are void, and giving them back is no mistake.</summary>
    private int ignoreToken = Volatile.Read(ref nextToken);

    /// <summary>The pace when nobody asks for any.</summary>
    public ApplicationRunSpeed defaultRunSpeed = ApplicationRunSpeed.Interactive;

    /// <summary>The manager created last, or a new one that outlives the scenes.</summary>
    public static FramerateManager Instance => Newest.Value.Exists ? Newest.Value : Create();

    public int RequestRunSpeed(ApplicationRunSpeed speed)
    {
        var token = Interlocked.Increment(ref nextToken);
        tokenFpsValuePairs.Add(token, FramesPerSecond(speed));
        UpdateFrameRate();
        return token;
    }

    public void ReleaseRunSpeed(int token)
    {
        if (token >= 0 && token <= ignoreToken) return;
        if (!tokenFpsValuePairs.Remove(token))
        {
            Log.Error($"Tried to remove nonexistent framerate request token: {token} from the requests.");
        }
        UpdateFrameRate();
    }

    public void ReleaseAllRunSpeedRequests()
    {
        if (tokenFpsValuePairs.Count > 0) ignoreToken = tokenFpsValuePairs.Keys.Max();
        tokenFpsValuePairs.Clear();
        UpdateFrameRate();
    }

    public void UpdateFrameRate()
    {
        if (Newest.Value == this) Engine.TargetFrameRate = tokenFpsValuePairs.Values.DefaultIfEmpty(FramesPerSecond(defaultRunSpeed)).Max();
    }

    protected override void OnCreated()
    {
        Newest.Value = this;
        UpdateFrameRate();
    }

    private static FramerateManager Create() => Engine.Current.Scenes.Lasting.Root.Add("Frame rate").Add<FramerateManager>();

    private static int FramesPerSecond(ApplicationRunSpeed speed) => speed switch
    {
        ApplicationRunSpeed.Realtime => 60,
        ApplicationRunSpeed.Interactive => 30,
        ApplicationRunSpeed.Idle => 15,
        _ => throw new ArgumentOutOfRangeException(nameof(speed), speed, null),
    };
}

/// <summary>Asks for the fastest pace as long as it exists.</summary>
public sealed class FramerateAdjuster : Component
{
    private FramerateManager? manager;
    private int framerateChangeRequestToken;

    protected override void OnCreated()
    {
        manager = FramerateManager.Instance;
        framerateChangeRequestToken = manager.RequestRunSpeed(FramerateManager.ApplicationRunSpeed.Realtime);
    }

    protected override void OnDestroyed()
    {
        if (manager is { Exists: true }) manager.ReleaseRunSpeed(framerateChangeRequestToken);
    }
}
