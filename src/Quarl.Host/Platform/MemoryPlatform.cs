using SkiaSharp;

namespace Quarl.Host.Platform;

/// <summary>
/// A machine without a window, for tests: who waits for something to happen on it lets virtual time pass, and nobody
/// else waits. Whatever shall happen is told beforehand with <see cref="Send"/>.
/// </summary>
public sealed class MemoryPlatform(VirtualTime time) : IPlatform
{
    private readonly List<PlatformEvent> coming = [];

    public SKSizeI PixelSize
    {
        get;
        set
        {
            field = value;
            Send(new(PlatformEventKind.Resized, Now));
        }
    } = new(2048, 1536);

    public float DotsPerInch { get; set; } = 96;

    public float RefreshRate { get; set; }

    public bool FullScreen { get; set; }

    public string ClipboardText { get; set; } = "";

    public bool ShowFolder(string path) => false;

    public DeviceDescription Device { get; set; } = new("Test device", "Memory", "Virtual", "en", 4096, "test");

    public MemorySoundDevice Sound { get; } = new(time);

    ISoundDevice IPlatform.Sound => Sound;

    public double Now => Seconds(time.GetTimestamp());

    public Action? FrameWanted { get; set; }

    public GRContext? Graphics => null;

    public double WaitedForDisplay => 0;

    /// <summary>How often a new picture was shown.</summary>
    public int PicturesShown { get; private set; }

    /// <summary>Where text is being edited, in the window's own pixels.</summary>
    public SKRectI? EditedArea { get; private set; }

    /// <summary>Lets something happen at its time, or at once when that has passed.</summary>
    public void Send(PlatformEvent happening)
    {
        var place = coming.FindIndex(other => other.Time > happening.Time);
        coming.Insert(place < 0 ? coming.Count : place, happening);
    }

    public void CollectEvents(List<PlatformEvent> events, double until)
    {
        var end = coming.Count > 0 ? Math.Min(coming[0].Time, until) : until;
        var now = time.GetTimestamp();
        var ticks = Math.Max(now, (long)Math.Ceiling(end * time.TimestampFrequency));
        if (Seconds(ticks) < end) ticks++; // rounding must not keep anybody waiting for ever
        if (ticks > now) time.Advance(TimeSpan.FromTicks(ticks - now));

        var happened = coming.TakeWhile(happening => happening.Time <= Now).Count();
        events.AddRange(coming[..happened]);
        coming.RemoveRange(0, happened);
    }

    /// <summary>Only counts the pictures: a test that wants to see one has the engine draw it.</summary>
    public void Present(Action<SKCanvas> draw) => PicturesShown++;

    public void EditText(SKRectI? area) => EditedArea = area;

    public void Dispose() => Sound.Dispose();

    private double Seconds(long ticks) => (double)ticks / time.TimestampFrequency;
}
