using SDL;
using static SDL.SDL3;

namespace Quarl.Host.Platform;

/// <summary>
/// Keeps a stream filled whose device takes its samples at the last moment, as on Windows. What lies in the stream is heard also while a busy
/// machine lets the program wait.
/// </summary>
internal sealed unsafe class SoundReserve : IDisposable
{
    private readonly SDL_AudioStream* stream;
    private readonly int samples;
    private readonly Action<int> fill;
    private readonly Thread thread;
    private volatile bool ended;

    /// <param name="samples">How many the stream should hold, of all channels together.</param>
    /// <param name="fill">Puts so many samples into the stream.</param>
    public SoundReserve(SDL_AudioStream* stream, int samples, Action<int> fill)
    {
        this.stream = stream;
        (this.samples, this.fill) = (samples, fill);
        thread = new(Keep) { IsBackground = true, Name = "Sound", Priority = ThreadPriority.Highest };
        thread.Start();
    }

    public void Dispose()
    {
        ended = true;
        thread.Join();
    }

    private void Keep()
    {
        while (!ended)
        {
            var missing = samples - SDL_GetAudioStreamQueued(stream) / sizeof(float);
            if (missing > 0) fill(missing);
            SDL_Delay(1);
        }
    }
}
