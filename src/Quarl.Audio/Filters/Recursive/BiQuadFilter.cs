/*
 * Passes each sample in place through one BiQuadSection with fixed coefficients; Reset and Seek
 * clear its memory as they move the source.
 */
namespace Quarl.Audio.Filters;

/// <summary>A second-order filter of a mono sound.</summary>
internal sealed class BiQuadFilter(IQuarlStream input, BiQuadCoefficients coefficients, TransformRMSBehavior rmsBehavior) : ReshapingFilter(
    Require(1, input, $"BiQuad Filter requires a mono input stream. Input stream has {input.Channels} channels."), rmsBehavior)
{
    /// <summary>
    /// Must not be readonly: Process changes the struct, and on a readonly field it would change a
    /// copy and lose the memory.
    /// </summary>
    private BiQuadSection section;

    public override int Read(float[] data, int offset, int count)
    {
        var read = stream.Read(data, offset, count);
        foreach (ref var sample in data.AsSpan(offset, read)) sample = section.Process(sample, coefficients);
        return read;
    }

    public override void Reset()
    {
        section = default;
        stream.Reset();
    }

    public override void Seek(int position)
    {
        // What follows a seek is filtered as if silence came before it.
        section = default;
        stream.Seek(position);
    }
}
