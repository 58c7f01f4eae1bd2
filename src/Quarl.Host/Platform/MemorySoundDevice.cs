namespace Quarl.Host.Platform;

/// <summary>
/// Plays in virtual time, 441 frames each hundredth of a second, for whoever listens, and records what the test says.
/// </summary>
public sealed class MemorySoundDevice : ISoundDevice, IDisposable
{
    private const int BuffersPerSecond = 100;

    /// <summary>What a microphone hears where nobody speaks.</summary>
    private const float Noise = 1e-6f;

    private readonly VirtualTime time;
    private readonly ITimer timer;
    private readonly float[] buffer = new float[2 * ISoundDevice.SampleRate / BuffersPerSecond];
    private readonly List<Listener> listeners = [];
    private readonly Queue<float> said = new();
    private SoundCallback? fill;
    private int heldBack;

    internal MemorySoundDevice(VirtualTime time)
    {
        this.time = time;
        var period = TimeSpan.FromSeconds(1.0 / BuffersPerSecond);
        timer = time.CreateTimer(_ => Play(), null, period, period);
    }

    public string? Name { get; set; } = "Headphones";

    public bool FindsNewDevices => true;

    public float? Volume { get; set; } = 1;

    /// <inheritdoc/>
    public double Delay { get; set; }

    /// <summary>Whether it plays nothing and asks for nothing. Afterwards it goes on where it was, so there is a hole in the sound.</summary>
    public bool StandsStill { get; set; }

    /// <summary>Whether it lives on its reserve. Afterwards it asks for all of that at once, and nobody has heard anything of it.</summary>
    public bool IsBusy { get; set; }

    /// <summary>Empty where there is none, or where the user doesn't allow any.</summary>
    public IReadOnlyList<string> Microphones { get; set; } = ["Microphone"];

    /// <summary>Whether an unplugged microphone gives zeros until it is renewed, as on some systems. On others it gives nothing.</summary>
    public bool UnpluggedIsSilent { get; set; }

    /// <summary>How much of what a microphone has heard it hands over in time. Some sound servers of Linux fall behind more and more.</summary>
    public double MicrophonePace { get; set; } = 1;

    public void Start(SoundCallback fill) => this.fill = fill;

    public void Stop()
    {
        Play();
        fill = null;
    }

    /// <summary>Keeps all that is played until it is disposed of.</summary>
    public Listener Listen()
    {
        var listener = new Listener(listener => listeners.Remove(listener));
        listeners.Add(listener);
        return listener;
    }

    /// <summary>Speaks into the microphone as soon as somebody records, one sample a frame. A quiet room follows.</summary>
    public void Say(ReadOnlySpan<float> samples)
    {
        foreach (var sample in samples) said.Enqueue(sample);
    }

    public IMicrophone? OpenMicrophone(string? name, int channels, int sampleRate) =>
        Microphones.Count > 0 && (name is null || Microphones.Contains(name)) ? new Microphone(this, channels, sampleRate) : null;

    public void Dispose() => timer.Dispose();

    private void Play()
    {
        heldBack++;
        if (IsBusy) return;
        // In its hurry, a sound server asks for a bit more than it needs, and for less the next time.
        var most = heldBack > 1 ? -1 : 0;
        for (; heldBack > most; heldBack--)
        {
            Array.Clear(buffer);
            if (!StandsStill) fill?.Invoke(buffer);
            foreach (var listener in listeners) listener.Hear(buffer);
        }
    }

    /// <summary>What was played while it listened.</summary>
    public sealed class Listener : IDisposable
    {
        private readonly Action<Listener> leave;

        /// <summary>One after the other; null for a silent one, so that hours of silence weigh nothing.</summary>
        private readonly List<float[]?> buffers = [];

        private int length;

        internal Listener(Action<Listener> leave) => this.leave = leave;

        /// <summary>How many seconds it keeps at least. Hours of sound would fill the memory.</summary>
        public double Memory { get; set; } = double.PositiveInfinity;

        /// <summary>Interleaved samples, left and right.</summary>
        public float[] Samples => Copy(buffers.Count);

        public float[] Left => Channel(0);

        public float[] Right => Channel(1);

        /// <summary>The samples of the last seconds, or of as many as there are.</summary>
        public float[] Last(double seconds) => Copy(Math.Min((int)Math.Ceiling(seconds * BuffersPerSecond), buffers.Count));

        public void Dispose() => leave(this);

        internal void Hear(ReadOnlySpan<float> buffer)
        {
            length = buffer.Length;
            buffers.Add(buffer.ContainsAnyExcept(0) ? buffer.ToArray() : null);
            var kept = Memory * BuffersPerSecond;
            if (buffers.Count > 2 * kept) buffers.RemoveRange(0, buffers.Count - (int)kept);
        }

        private float[] Copy(int last)
        {
            var samples = new float[last * length];
            for (var i = 0; i < last; i++) buffers[^(last - i)]?.CopyTo(samples, i * length);
            return samples;
        }

        private float[] Channel(int channel) => [.. Samples.Where((_, i) => i % 2 == channel)];
    }

    private sealed class Microphone(MemorySoundDevice device, int channels, int sampleRate) : IMicrophone
    {
        private readonly long opened = device.time.GetTimestamp();
        private long read;
        private bool closed;
        private bool isDead;
        private IReadOnlyList<string> known = device.Microphones;

        public int Read(Span<float> interleaved)
        {
            if (closed) return 0;
            var recorded = (long)(device.time.GetElapsedTime(opened).TotalSeconds * sampleRate * device.MicrophonePace);
            var frames = (int)Math.Min(recorded - read, interleaved.Length / channels);
            read += frames;
            if (device.Microphones.Count == 0) isDead = device.UnpluggedIsSilent;
            if (device.Microphones.Count == 0 && !isDead) return 0;
            for (var i = 0; i < frames; i++)
            {
                interleaved.Slice(i * channels, channels).Fill(isDead ? 0 : device.said.TryDequeue(out var sample) ? sample : Noise);
            }
            return frames * channels;
        }

        public bool Renew()
        {
            // Who was pulled out and put back has another place among them.
            if (ReferenceEquals(device.Microphones, known)) return false;
            known = device.Microphones;
            isDead = false;
            return true;
        }

        public void Restart()
        {
        }

        public void Dispose() => closed = true;
    }
}
