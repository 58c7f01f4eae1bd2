using Quarl.Host.Platform;

namespace Quarl.Host;

/// <summary>
/// Sums what its players give, sample by sample, and changes nothing: no limiter, no gain, no enhancement. Levels are
/// the business of whoever makes the samples, and of a box that somebody puts behind.
/// </summary>
public sealed class SoundOutput
{
    public const int SampleRate = ISoundDevice.SampleRate;
    private const int ChunkFrames = 4096;

    /// <summary>Seconds after which a device that asks for nothing stands still. It has less in reserve.</summary>
    public const double ShortestStandstill = 0.25;

    /// <summary>Seconds after which a device that stands still is as good as none.</summary>
    private const double Patience = 2;

    /// <summary>Five milliseconds of a fade: a wave that is cut in its middle ends with a click.</summary>
    private static readonly float[] Fade =
        [.. Enumerable.Range(1, SampleRate / 200).Select(i => 0.5f + 0.5f * MathF.Cos(MathF.PI * i / (SampleRate / 200)))];

    private readonly ISoundDevice device;
    private readonly float[] scratch = new float[ChunkFrames * 2];
    private readonly Ambience surroundings = Ambience.Current;
    private SoundPlayer[] players = [];
    private volatile SoundCallback? behind;
    private volatile bool stopping;

    /// <summary>The sound thread's own: everything has faded away.</summary>
    private bool silent;

    /// <summary>When the device asked for samples last, on the clock of <see cref="FrameClock.Running"/>.</summary>
    private double lastRequest;
    private bool volumeUnknownSaid;

    internal SoundOutput(ISoundDevice device)
    {
        this.device = device;
        lastRequest = surroundings.Clock.Running;
        device.Start(Fill);
    }

    /// <summary>
    /// What lies between the mix and the headphones, as a box of software: it gets the mix on the sound thread, and puts in its place what
    /// shall be heard.
    /// </summary>
    public SoundCallback? Behind
    {
        get => behind;
        set => behind = value;
    }

    /// <summary>How many frames a sound needs to fade away.</summary>
    public static int FadeFrames => Fade.Length;

    /// <summary>
    /// What the sound is heard with now, as the system calls it; null when there is nothing. Where headphones are unplugged, most systems go
    /// on with another device.
    /// </summary>
    public string? DeviceName => Standstill > Patience ? null : device.Name;

    /// <summary>False when there is nothing to hear the sound with.</summary>
    public bool Present => DeviceName is not null;

    /// <inheritdoc cref="ISoundDevice.FindsNewDevices"/>
    public bool FindsNewDevices => device.FindsNewDevices;

    /// <summary>For how many seconds the device has played nothing; 0 while it goes on.</summary>
    public double Standstill =>
        surroundings.Clock.Running - Volatile.Read(ref lastRequest) is > ShortestStandstill and var seconds ? seconds : 0;

    /// <summary>Only for what is called on the sound thread.</summary>
    public SoundFlow Flow { get; } = new();

    /// <summary>
    /// The system's own volume, to the percent in which people set it: 0 when muted, 1 when full and where the system doesn't
    /// tell, more where it amplifies beyond that.
    /// </summary>
    public float DeviceVolume
    {
        get
        {
            if (device.Volume is { } volume) return MathF.Round(volume, 2);
            if (!volumeUnknownSaid && Present) Log.Info("This system doesn't tell its sound volume; it is taken to be at its full value.");
            volumeUnknownSaid |= Present;
            return 1;
        }
    }

    /// <summary>The volume at which sounds are heard: also 0 when there is nothing to hear them with.</summary>
    public float HeardVolume => Present ? DeviceVolume : 0;

    /// <summary>
    /// Begins to ask for interleaved stereo samples. The callback runs on the sound thread and finds a buffer of zeros;
    /// it must neither allocate nor log, nor wait for longer than microseconds.
    /// </summary>
    public SoundPlayer Play(SoundCallback fill)
    {
        var player = new SoundPlayer(fill);
        Change(now => [.. now, player]);
        return player;
    }

    /// <summary>Lets interleaved stereo samples fade away from their first frame on. Silence follows.</summary>
    public static void FadeOut(Span<float> interleaved)
    {
        for (var i = 0; i < interleaved.Length; i++) interleaved[i] *= i / 2 < Fade.Length ? Fade[i / 2] : 0;
    }

    /// <summary>Lets go of players that have ended, and logs what went wrong on the sound thread, which must do neither itself.</summary>
    internal void RemoveEnded()
    {
        foreach (var player in players)
        {
            if (!player.Ended) continue;
            if (player.Failure is { } failure) Log.Error("A sound has ended because its source failed.", failure);
            Change(now => Array.FindAll(now, other => other != player));
        }
    }

    /// <summary>Lets everything fade away.</summary>
    internal void Stop()
    {
        stopping = true;
        device.Stop();
    }

    private void Change(Func<SoundPlayer[], SoundPlayer[]> change)
    {
        SoundPlayer[] before;
        do before = players;
        while (Interlocked.CompareExchange(ref players, change(before), before) != before);
    }

    private void Fill(Span<float> output)
    {
        // The system's own thread belongs to no host, and who is told there that a sound has ended may ask for the time.
        surroundings.Enter();
        var now = surroundings.Clock.Running;
        Volatile.Write(ref lastRequest, now);
        if (silent) return;
        Flow.Begin(now, device.Delay);
        silent = stopping;
        var playing = Volatile.Read(ref players);
        for (var rest = output; rest.Length > 0;)
        {
            var chunk = rest[..Math.Min(rest.Length, scratch.Length)];
            foreach (var player in playing)
            {
                if (player.Ended) continue;
                var own = scratch.AsSpan(0, chunk.Length);
                own.Clear();
                player.Fill(own);
                for (var i = 0; i < own.Length; i++) chunk[i] += own[i];
            }
            Flow.Take(chunk.Length / 2);
            rest = rest[chunk.Length..];
        }
        behind?.Invoke(output);
        if (silent) FadeOut(output);
    }
}

/// <summary>One of the sounds that play together.</summary>
public sealed class SoundPlayer : IDisposable
{
    private readonly SoundCallback fill;
    private volatile bool ending;
    private volatile bool ended;

    internal SoundPlayer(SoundCallback fill) => this.fill = fill;

    /// <summary>Whether the callback won't be asked any more.</summary>
    internal bool Ended => ended;

    internal Exception? Failure { get; private set; }

    /// <summary>Ends the sound. The callback is asked a last time on the sound thread, for what fades away.</summary>
    public void Dispose() => ending = true;

    internal void Fill(Span<float> interleaved)
    {
        var last = ending;
        try
        {
            fill(interleaved);
            if (last) SoundOutput.FadeOut(interleaved);
        }
        catch (Exception exception)
        {
            interleaved.Clear();
            Failure = exception;
            last = true;
        }

        ended = last;
    }
}
