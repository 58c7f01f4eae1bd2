using Quarl.Host.Platform;
using SkiaSharp;

namespace Quarl.Host;

/// <summary>A machine without a window: what happens is put in by hand, pictures are drawn only when somebody asks.</summary>
internal sealed class MemoryPlatform(VirtualTime time, SKSizeI size) : IPlatform
{
    private readonly long started = time.GetTimestamp();
    private readonly Queue<PlatformEvent> happenings = new();

    public SKSizeI PixelSize { get; private set; } = size;

    public float DotsPerInch => 96;

    public float RefreshRate => 0;

    public bool FullScreen { get; set; }

    public string ClipboardText { get; set; } = "";

    public DeviceDescription Device { get; } = new("Memory", "None", Environment.OSVersion.VersionString, "en", 1024, "memory");

    public MemorySound Sound { get; } = new();

    ISoundDevice IPlatform.Sound => Sound;

    public double Now => time.GetElapsedTime(started).TotalSeconds;

    public GRContext? Graphics => null;

    public void CollectEvents(List<PlatformEvent> events, double until)
    {
        while (happenings.TryDequeue(out var happening)) events.Add(happening);
    }

    public void Present(Action<SKCanvas> draw)
    {
    }

    public void EditText(SKRectI? area)
    {
    }

    public void Happen(PlatformEvent happening) => happenings.Enqueue(happening);

    public void Resize(SKSizeI newSize)
    {
        PixelSize = newSize;
        Happen(new(PlatformEventKind.Resized, Now));
    }

    public void Dispose()
    {
    }
}

/// <summary>A sound device that plays into memory, exactly as much as virtual time asks for.</summary>
internal sealed class MemorySound : ISoundDevice
{
    private SoundCallback? fill;
    private double owed;

    public List<float> Played { get; } = [];

    /// <summary>What the microphone hears, interleaved, at whatever rate it is opened with; silence after its end.</summary>
    public Func<int, float> Ear { get; set; } = _ => 0;

    public bool Present => true;

    public float? Volume => 1;

    public IReadOnlyList<string> Microphones { get; set; } = ["Microphone"];

    public void Start(SoundCallback callback) => fill = callback;

    public void Stop() => fill = null;

    public IMicrophone? OpenMicrophone(string? name, int channels, int sampleRate)
    {
        if (name is null ? Microphones.Count == 0 : !Microphones.Contains(name)) return null;
        var microphone = new MemoryMicrophone(this, channels * sampleRate);
        open.Add(microphone);
        return microphone;
    }

    private readonly List<MemoryMicrophone> open = [];

    public void Advance(double seconds)
    {
        owed += seconds * ISoundDevice.SampleRate;
        // The sum of many short frames may fall a hair short of a whole sample.
        var frames = (int)(owed + 1e-6);
        owed -= frames;
        var buffer = new float[frames * 2];
        fill?.Invoke(buffer);
        Played.AddRange(buffer);
        foreach (var microphone in open) microphone.Owed += seconds * microphone.SamplesPerSecond;
    }

    private sealed class MemoryMicrophone(MemorySound sound, int samplesPerSecond) : IMicrophone
    {
        private int taken;

        public int SamplesPerSecond => samplesPerSecond;

        public double Owed { get; set; }

        public int Read(Span<float> interleaved)
        {
            var count = Math.Min(interleaved.Length, (int)(Owed + 1e-6) - taken);
            for (var i = 0; i < count; i++) interleaved[i] = sound.Ear(taken + i);
            taken += count;
            return count;
        }

        public void Dispose() => sound.open.Remove(this);
    }
}
