/*
 * Clamps in place just the samples that the inner stream delivered, and has its base class
 * recalculate the RMS, which clipping can change.
 */
namespace Quarl.Audio.Filters;

/// <summary>Limits every sample to ±1.</summary>
public class HardClipFilter(IQuarlStream stream) : ReshapingFilter(stream, TransformRMSBehavior.Recalculate)
{
    public override int Read(float[] data, int offset, int count)
    {
        var read = stream.Read(data, offset, count);
        foreach (ref var sample in data.AsSpan(offset, read)) sample = Math.Clamp(sample, -1, 1);
        return read;
    }
}
