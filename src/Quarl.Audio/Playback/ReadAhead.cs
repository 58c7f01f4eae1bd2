using Quarl.Host;

namespace Quarl.Audio;

/// <summary>
/// Reads a stream ahead of what is heard of it. Two buffers take turns: while one is heard, a thread fills the other. The
/// sound thread can't wake that thread, since waking takes a lock: so it looks for an empty buffer now and then.
/// </summary>
internal sealed class ReadAhead
{
    /// <summary>Milliseconds between two looks. A buffer lasts ten times as long at least.</summary>
    private const int Pause = 20;

    private readonly SampleBuffer[] buffers = [new(), new()];

    /// <summary>Not the slim kind: that one yields before it waits, which on a busy machine takes longer than a buffer lasts.</summary>
    private readonly ManualResetEvent halting = new(false);

    private IQuarlStream? stream;
    private Thread? reader;
    private Exception? failure;
    private int current;
    private int missingFrames;

    /// <summary>How much silence was heard because the reader fell behind, in seconds.</summary>
    public double Gap => Volatile.Read(ref missingFrames) / (double)IQuarlStream.StandardRate;

    /// <summary>Reads the first samples at once. Without a stream, there is nothing to hear.</summary>
    public void Begin(IQuarlStream? stream)
    {
        this.stream = stream;
        (current, missingFrames) = (0, 0);
        foreach (var buffer in buffers) buffer.Empty();
        if (stream is null) return;

        if (!buffers[0].Fill(stream)) return;
        halting.Reset();
        reader = Work.RunAhead("Sound reader", ReadOn);
    }

    /// <summary>Returns when nobody reads the stream any more. The sound thread must have been stopped before.</summary>
    public void Halt()
    {
        halting.Set();
        reader?.Join();
        reader = null;
    }

    /// <summary>What went wrong with the stream, told once. It isn't read any further.</summary>
    public Exception? TakeFailure() => Interlocked.Exchange(ref failure, null);

    /// <summary>
    /// The part of the sound thread, or of whoever keeps it out meanwhile. It never waits for the reader. False when the stream has ended.
    /// </summary>
    public bool Play(Span<float> output)
    {
        while (true)
        {
            var buffer = buffers[current];
            if (!buffer.IsReady)
            {
                if (reader is not null)
                {
                    missingFrames += output.Length / 2;
                    return true;
                }

                if (stream is null) return false;
                Fill(buffer);
            }

            output = output[buffer.MoveTo(output)..];
            if (output.Length == 0) return true;
            if (!buffer.IsFull) return false;
            buffer.Empty();
            current = 1 - current;
        }
    }

    private void ReadOn()
    {
        for (var next = 1; Fill(buffers[next]); next = 1 - next)
        {
            while (buffers[1 - next].IsReady)
            {
                if (halting.WaitOne(Pause)) return;
            }
        }
    }

    private bool Fill(SampleBuffer buffer)
    {
        try
        {
            return buffer.Fill(stream!);
        }
        catch (Exception failure)
        {
            this.failure = failure;
            return false;
        }
    }
}
