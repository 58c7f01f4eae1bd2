using Quarl.Host.Platform;

namespace Quarl.Host;

/// <summary>
/// Sums what its players give, sample by sample, and changes nothing: no limiter, no gain, no enhancement. Levels are
/// the business of whoever makes the samples.
/// </summary>
public sealed class SoundOutput
{
    public const int SampleRate = ISoundDevice.SampleRate;
    private const int ChunkFrames = 1024;

    private readonly ISoundDevice device;
    private readonly float[] scratch = new float[ChunkFrames * 2];
    private readonly Ambience surroundings = Ambience.Current;
    private SoundPlayer[] players = [];
    private bool volumeUnknownSaid;

    internal SoundOutput(ISoundDevice device)
    {
        this.device = device;
        device.Start(Fill);
    }

    /// <summary>False when there is nothing to hear the sound with.</summary>
    public bool Present => device.Present;

    /// <summary>
    /// The system's own volume, to the percent in which people set it: 0 when muted, 1 when full and where the system doesn't
    /// tell, more where it amplifies beyond that.
    /// </summary>
    public float DeviceVolume
    {
        get
        {
            if (device.Volume is { } volume) return MathF.Round(volume, 2);
            if (!volumeUnknownSaid) Log.Info("This system doesn't tell its sound volume; it is taken to be at its full value.");
            volumeUnknownSaid = true;
            return 1;
        }
    }

    /// <summary>
    /// Begins to ask for interleaved stereo samples. The callback runs on the sound thread and finds a buffer of zeros;
    /// it must neither allocate nor lock nor log.
    /// </summary>
    public SoundPlayer Play(SoundCallback fill)
    {
        var player = new SoundPlayer(this, fill);
        Change(now => [.. now, player]);
        return player;
    }

    internal void Remove(SoundPlayer player) => Change(now => Array.FindAll(now, other => other != player));

    /// <summary>Logs what went wrong on the sound thread, which must not do so itself.</summary>
    internal void ReportFailures()
    {
        foreach (var player in players)
        {
            if (player.Failure is not { } failure) continue;
            Log.Error("A sound has ended because its source failed.", failure);
            player.Dispose();
        }
    }

    internal void Stop() => device.Stop();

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
        var playing = Volatile.Read(ref players);
        while (output.Length > 0)
        {
            var chunk = output[..Math.Min(output.Length, scratch.Length)];
            foreach (var player in playing)
            {
                if (player.Failure is not null || player.Paused) continue;
                var own = scratch.AsSpan(0, chunk.Length);
                own.Clear();
                player.Fill(own);
                for (var i = 0; i < own.Length; i++) chunk[i] += own[i];
            }
            output = output[chunk.Length..];
        }
    }
}

/// <summary>One of the sounds that play together.</summary>
public sealed class SoundPlayer : IDisposable
{
    private readonly SoundOutput output;
    private readonly SoundCallback fill;

    internal SoundPlayer(SoundOutput output, SoundCallback fill)
    {
        this.output = output;
        this.fill = fill;
    }

    /// <summary>While true, the callback isn't asked and nothing is heard.</summary>
    public bool Paused { get; set; }

    internal Exception? Failure { get; private set; }

    /// <summary>Ends the sound. The callback may be running a last time on the sound thread.</summary>
    public void Dispose() => output.Remove(this);

    internal void Fill(Span<float> interleaved)
    {
        try
        {
            fill(interleaved);
        }
        catch (Exception exception)
        {
            interleaved.Clear();
            Failure = exception;
        }
    }
}
