using System.Numerics;
using System.Runtime.InteropServices;
using Quarl.Mathematics;

namespace Quarl.Audio.Filters;

/// <summary>Fades the first and the last frames of a sound; what lies between stays as it is.</summary>
/// <param name="length">Of the whole sound, in frames.</param>
internal sealed class Ramps(double[] opening, double[] closing, int length)
{
    private readonly int startClosing = length - closing.Length;

    /// <summary>The same ramp at both ends, shorter where the sound has no room for it.</summary>
    public static Ramps Symmetric(Windowing.Function function, int smoothingSamples, int length)
    {
        var ramp = Windowing.GetHalfWindow64(function, Math.Min(smoothingSamples, length / 2));
        return new(ramp, ramp, length);
    }

    /// <summary>Fades samples that begin at a frame of the sound.</summary>
    public void Apply(int position, Span<float> samples, int channels) => Apply<float>(position, samples, channels);

    /// <inheritdoc cref="Apply(int, Span{float}, int)"/>
    public void Apply(int position, Span<Complex64> samples) => Apply(position, MemoryMarshal.Cast<Complex64, double>(samples), 2);

    private void Apply<T>(int position, Span<T> values, int width) where T : INumber<T>
    {
        var end = position + values.Length / width;
        for (var frame = position; frame < Math.Min(end, opening.Length); frame++) Scale(values, frame, opening[frame]);
        for (var frame = Math.Max(position, startClosing); frame < end; frame++) Scale(values, frame, closing[length - 1 - frame]);

        void Scale(Span<T> values, int frame, double gain)
        {
            foreach (ref var value in values.Slice((frame - position) * width, width)) value *= T.CreateTruncating(gain);
        }
    }
}
