namespace Quarl.Audio.Filters;

/// <summary>A filter that needs the whole sound at once: it is worked out before the first read and then played from memory.</summary>
public abstract class WholeSoundFilter(IQuarlStream stream, TransformRMSBehavior rmsBehavior) : ReshapingFilter(stream, rmsBehavior)
{
    /// <summary>The finished sound, interleaved.</summary>
    public float[] Samples { get; set; } = [];

    /// <summary>The next frame to be read.</summary>
    public int Position { get; set; }

    protected override void OnInitialize() => Samples = Render();

    protected abstract float[] Render();

    public override int Read(float[] data, int offset, int count)
    {
        Initialize();
        var read = Math.Min(count, Samples.Length - Position * Channels);
        Array.Copy(Samples, Position * Channels, data, offset, read);
        Position += read / Channels;
        return read;
    }

    public override void Reset() => Position = 0;

    public override void Seek(int position) => Position = Math.Clamp(position, 0, ChannelSamples);
}
