namespace Quarl.Audio.Filters;

/// <summary>A filter that makes its sound from blocks that overlap and add up.</summary>
public abstract class OverlapAddFilter : ReshapingFilter
{
    private readonly float[] sums;
    private int next;
    private int finished;

    /// <param name="stream">The source.</param>
    /// <param name="blockSize">How many samples, over all channels, a block reaches.</param>
    /// <param name="rmsBehavior">What to answer when asked for the RMS.</param>
    private protected OverlapAddFilter(IQuarlStream stream, int blockSize, TransformRMSBehavior rmsBehavior) : base(stream, rmsBehavior) =>
        sums = new float[blockSize];

    public override int Read(float[] data, int offset, int count)
    {
        Initialize();
        var delivered = 0;
        while (delivered < count)
        {
            if (next == finished)
            {
                MoveOn(finished);
                finished = AddBlock(sums);
                if (finished == 0) break;
            }

            var read = Math.Min(count - delivered, finished - next);
            Array.Copy(sums, next, data, offset + delivered, read);
            next += read;
            delivered += read;
        }

        return delivered;
    }

    public override void Reset()
    {
        Forget();
        stream.Reset();
    }

    public override void Seek(int position)
    {
        Forget();
        stream.Seek(position);
    }

    /// <summary>
    /// Adds the next block, and returns how many samples at the start of the sums no later block will change: none at the end.
    /// </summary>
    protected abstract int AddBlock(float[] sums);

    /// <summary>Drops samples from the start of the sums.</summary>
    protected void MoveOn(int count)
    {
        Array.Copy(sums, count, sums, 0, sums.Length - count);
        Array.Clear(sums, sums.Length - count, count);
        next = 0;
    }

    /// <summary>Forgets all that was heard.</summary>
    protected virtual void Forget()
    {
        Array.Clear(sums);
        next = finished = 0;
    }
}
