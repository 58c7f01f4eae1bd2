/*
 * Changes the number of frames in interleaved samples. Both array versions of Resample work out
 * the new frame count and leave the rest to Interpolate, which they give the step between output
 * frames, measured in source frames, and a way to turn a double back into a sample. FactorUpscaler
 * goes its own way and only spreads the frames out.
 */
using System.Numerics;

namespace Quarl.Audio;

/// <summary>Sample-rate conversion along straight lines between the frames of interleaved samples.</summary>
public static class LinearInterpolation
{
    public static float[] Resample(float[] samples, double oldSamplingRate, double newSamplingRate, int channels)
    {
        // Rounds down, while the version for shorts rounds up: 100 frames from 44100 to 48000 Hz
        // make 108.8, so 108 here and 109 there.
        var frames = (int)Math.Floor(newSamplingRate / oldSamplingRate * (samples.Length / channels));
        return Interpolate(samples, frames, oldSamplingRate / newSamplingRate, channels, value => (float)value);
    }

    /// <summary>Left and right channel apart.</summary>
    public static (float[], float[]) Resample((float[], float[]) samples, double oldSamplingRate, double newSamplingRate, int channels) =>
        (Resample(samples.Item1, oldSamplingRate, newSamplingRate, 1), Resample(samples.Item2, oldSamplingRate, newSamplingRate, 1));

    public static short[] Resample(short[] samples, double oldSamplingRate, double newSamplingRate, int channels)
    {
        var frames = (int)Math.Ceiling(newSamplingRate / oldSamplingRate * (samples.Length / channels));
        // The value lies between two existing samples, so the rounded one still fits a short.
        return Interpolate(samples, frames, oldSamplingRate / newSamplingRate, channels, value => (short)Math.Round(value));
    }

    /// <summary>Puts silent frames between the frames, so that there are <paramref name="factor"/> times as many.</summary>
    public static float[] FactorUpscaler(float[] samples, int factor, int channels)
    {
        // Frame n moves to frame n * factor; the new array's zeros are the silence between. The
        // length must be a multiple of channels, or the last copy throws.
        var result = new float[samples.Length * factor];
        for (var i = 0; i < samples.Length; i += channels) Array.Copy(samples, i, result, i * factor, channels);
        return result;
    }

    private static T[] Interpolate<T>(T[] samples, int frames, double step, int channels, Func<double, T> round) where T : INumber<T>
    {
        var result = new T[frames * channels];
        var last = samples.Length / channels - 1;
        for (var frame = 0; frame < frames; frame++)
        {
            var time = frame * step;
            var before = Math.Min((int)time, last);
            // Behind the last source frame both neighbours are that frame. Their weights still add
            // up to 1, so its value is held.
            var after = Math.Min(before + 1, last);
            for (var channel = 0; channel < channels; channel++)
            {
                var from = double.CreateChecked(samples[before * channels + channel]);
                var to = double.CreateChecked(samples[after * channels + channel]);
                // The nearer frame weighs more: at time 2.25, frame 2 counts 0.75 and frame 3
                // counts 0.25.
                result[frame * channels + channel] = round((before + 1 - time) * from + (time - before) * to);
            }
        }

        return result;
    }
}
