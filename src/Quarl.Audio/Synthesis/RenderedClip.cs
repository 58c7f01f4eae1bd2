using Quarl.Mathematics;

namespace Quarl.Audio.Synthesis;

/// <summary>A clip of one channel whose samples are all made ahead of the first read.</summary>
public abstract class RenderedClip(int channelSamples) : QuarlAudioClip
{
    private float[] samples = [];
    private int position;

    protected RenderedClip(double duration) : this(FramesOf(duration))
    {
    }

    public override int Channels => 1;

    public override int TotalSamples => channelSamples;

    public override int ChannelSamples => channelSamples;

    /// <summary>The frames of a duration in seconds, a part of a frame counting as a whole one.</summary>
    protected static int FramesOf(double duration) => (int)Math.Ceiling(44100 * duration);

    /// <summary>Makes the samples: <see cref="ChannelSamples"/> of them.</summary>
    protected abstract float[] Render();

    protected sealed override void _Initialize() => samples = Render();

    public override int Read(float[] data, int offset, int count)
    {
        Initialize();
        var read = Math.Min(count, samples.Length - position);
        Array.Copy(samples, position, data, offset, read);
        position += read;
        return read;
    }

    public override void Reset() => position = 0;

    public override void Seek(int position) => this.position = GeneralMath.Clamp(position, 0, ChannelSamples);
}
