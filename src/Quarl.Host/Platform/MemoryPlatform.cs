using SkiaSharp;

namespace Quarl.Host.Platform;

/// <summary>
/// A machine without a window, for tests: who waits for something to happen on it lets virtual time pass, and nobody
/// else waits. Whatever shall happen is told beforehand with <see cref="Send"/>.
/// </summary>
public sealed class MemoryPlatform : IPlatform, IDisplayQueue
{
    /// <summary>What follows the refresh by less counts as ready for it: times are rounded.</summary>
    private const double Rounding = 1e-6;

    private readonly VirtualTime time;
    private readonly PictureTimer timer;
    private readonly List<PlatformEvent> coming = [];
    private double refresh;
    private double lastTaken;

    public MemoryPlatform(VirtualTime time)
    {
        this.time = time;
        timer = new(this);
        Sound = new(time);
    }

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

    public DisplayDescription Display
    {
        get;
        set
        {
            field = value;
            Send(new(PlatformEventKind.Resized, Now));
        }
    } = new("Test display", 2048, 1536);

    public float RefreshRate { get; set; } = 60;

    /// <summary>How long it takes to draw the next picture, in seconds.</summary>
    public Func<double> DrawingTime { get; set; } = () => 0;

    public bool FullScreen { get; set; }

    public string ClipboardText { get; set; } = "";

    public bool ShowFolder(string path) => false;

    public DeviceDescription Device { get; set; } = new("Test device", "Memory", "Virtual", "en", 4096, "test", "", 0);

    public MemorySoundDevice Sound { get; }

    ISoundDevice IPlatform.Sound => Sound;

    public double Now => Seconds(time.GetTimestamp());

    public Action? FrameWanted { get; set; }

    public GRContext? Graphics => null;

    /// <summary>How many pictures the driver takes before the display has shown them.</summary>
    public int Queue { get; set; }

    public double WaitedForDisplay => timer.Waited;

    public double PictureShown => timer.Shown;

    public PictureTimes PictureTimes => timer.Source;

    public PressTimes PressTimes => PressTimes.Reported;

    bool IDisplayQueue.Waits => true;

    /// <summary>How often a new picture was shown.</summary>
    public int PicturesShown { get; private set; }

    /// <summary>Told with each picture: when the display takes it.</summary>
    public event Action<double>? Shown;

    /// <summary>Where text is being edited, in the window's own pixels.</summary>
    public SKRectI? EditedArea { get; private set; }

    /// <summary>What an input method still puts together. When it has to stop, it hands that over all the same, as some do.</summary>
    internal string Composed { get; set; } = "";

    /// <summary>Lets something happen at its time, or at once when that has passed.</summary>
    public void Send(PlatformEvent happening)
    {
        var place = coming.FindIndex(other => other.Time > happening.Time);
        coming.Insert(place < 0 ? coming.Count : place, happening);
    }

    public void CollectEvents(List<PlatformEvent> events, double until)
    {
        WaitUntil(coming.Count > 0 ? Math.Min(coming[0].Time, until) : until);

        var happened = coming.TakeWhile(happening => happening.Time <= Now).Count();
        events.AddRange(coming[..happened]);
        coming.RemoveRange(0, happened);
    }

    /// <summary>Waits for the display, but draws nothing: a test that wants to see a picture has the engine draw it.</summary>
    public void Present(Action<SKCanvas> draw)
    {
        WaitUntil(Now + DrawingTime());
        timer.Show(RefreshRate);
    }

    void IDisplayQueue.Swap()
    {
        var interval = 1.0 / RefreshRate;
        var earliest = Math.Max(Now, lastTaken + interval) - Rounding;
        if (refresh < earliest) refresh += Math.Ceiling((earliest - refresh) / interval) * interval;
        lastTaken = refresh;
        PicturesShown++;
        Shown?.Invoke(lastTaken);
        WaitUntil(lastTaken - Queue * interval);
    }

    void IDisplayQueue.Finish() => WaitUntil(lastTaken);

    double? IDisplayQueue.AskAge() => null;

    void IDisplayQueue.WaitUntil(double end) => WaitUntil(end);

    public void EditText(SKRectI? area)
    {
        EditedArea = area;
        if (area is not null || Composed == "") return;
        Send(new(PlatformEventKind.Text, Now) { Text = Composed });
        Composed = "";
    }

    public void Dispose() => Sound.Dispose();

    /// <summary>Lets the display's next refresh come at this time, and those after it in its rhythm.</summary>
    internal void Refresh(double at) => refresh = at;

    internal void WaitUntil(double end)
    {
        var now = time.GetTimestamp();
        var ticks = Math.Max(now, (long)Math.Ceiling(end * time.TimestampFrequency));
        if (Seconds(ticks) < end) ticks++; // rounding must not keep anybody waiting for ever
        if (ticks > now) time.Advance(TimeSpan.FromTicks(ticks - now));
    }

    private double Seconds(long ticks) => (double)ticks / time.TimestampFrequency;
}
