/*
 * Shapes the edges of interleaved sample buffers in place by multiplying them with the rising half
 * of a window. The named shortcuts and the overload that takes seconds all end in the ApplyWindow
 * that counts frames. It settles the range, takes one ramp from GetHalfWindow, and uses it
 * forwards at the start and mirrored at the end. The ramp is computed in double precision and
 * narrowed to float only for the samples. No state is kept between calls, so applying a window
 * twice to the same buffer attenuates its edges twice.
 */
using Quarl.Host;

namespace Quarl.Audio;

/// <summary>Ramps that switch a sound on and off without a click.</summary>
public static class Windowing
{
    /// <summary>
    /// MAX is a bound and no window: IsKnown accepts what lies from 0 up to it, so a new function
    /// has to stand before it.
    /// </summary>
    public enum Function { Hamming, Hann, BlackmanHarris, Sine, Linear, Square, Silence, MAX }

    /// <summary>The rising half of a window: <paramref name="sampleCount"/> points that end at (or just below) 1.</summary>
    public static float[] GetHalfWindow(Function function, int sampleCount) =>
        Array.ConvertAll(GetHalfWindow64(function, sampleCount), value => (float)value);

    /// <inheritdoc cref="GetHalfWindow"/>
    public static double[] GetHalfWindow64(Function function, int sampleCount)
    {
        // An unknown function yields a ramp of ones, which changes nothing when multiplied, and an
        // entry in the log.
        if (!IsKnown(function)) function = Function.Square;
        var window = new double[sampleCount];
        for (var i = 0; i < sampleCount; i++) window[i] = HalfWindow(function, i, sampleCount);
        return window;
    }

    /// <summary>The window at an angle: nearly 0 at 0 and at 2π, 1 at π.</summary>
    internal static double BlackmanHarrisAt(double angle) =>
        0.35875 - 0.48829 * Math.Cos(angle) + 0.14128 * Math.Cos(2 * angle) - 0.01168 * Math.Cos(3 * angle);

    private static double HalfWindow(Function function, int i, int count)
    {
        // A ramp of one point has no slope: it is the top of the window.
        if (count == 1 && function != Function.Silence) return 1;
        var angle = Math.PI * i / (count - 1);
        // At the last point the angle is π, so the cosine shapes and the line reach 1. The sine is
        // the half of a window of 2 * count points whose top lies between the middle two: with 4
        // points it ends at sin(3π/7), about 0.975.
        return function switch
        {
            Function.Hamming => 0.54 - 0.46 * Math.Cos(angle),
            Function.Hann => 0.5 - 0.5 * Math.Cos(angle),
            Function.BlackmanHarris => BlackmanHarrisAt(angle),
            Function.Sine => Math.Sin(Math.PI * i / (2 * count - 1)),
            Function.Linear => (double)i / (count - 1),
            Function.Silence => 0,
            _ => 1,
        };
    }

    private static bool IsKnown(Function function)
    {
        if (function is >= 0 and < Function.MAX) return true;
        Log.Error($"Unexpected Function: {function}");
        return false;
    }

    /// <summary>
    /// Fades interleaved samples in and out, in place. The window covers <paramref name="windowWidth"/> frames from
    /// <paramref name="startSample"/> on; -1 means from the beginning and to the end.
    /// </summary>
    public static void ApplyWindow(
        float[] samples, Function function, int startSample = -1, int windowWidth = -1, int smoothingSamples = 1000, int channels = 2)
    {
        if (!IsKnown(function) || function == Function.Square) return;
        var start = startSample == -1 ? 0 : startSample;
        // Counted in frames: 2000 samples in 2 channels with a start of 100 leave 900.
        var width = windowWidth == -1 ? samples.Length / channels - start : windowWidth;
        if (function == Function.Silence)
        {
            // The whole range is cleared here, because ramps of zeros would leave the middle
            // audible.
            samples.AsSpan(start * channels, width * channels).Clear();
            return;
        }

        // Half the width is the most a ramp may take, so that the two never overlap: 5 frames get
        // ramps of 2, and the middle one stays as it is. A single frame gets none.
        var ramp = GetHalfWindow(function, Math.Min(smoothingSamples, width / 2));
        for (var i = 0; i < ramp.Length; i++)
        {
            for (var channel = 0; channel < channels; channel++)
            {
                samples[(start + i) * channels + channel] *= ramp[i];
                // Counts back from the last frame of the range, which thus gets the lowest value,
                // ramp[0].
                samples[(start + width - 1 - i) * channels + channel] *= ramp[i];
            }
        }
    }

    /// <inheritdoc cref="ApplyWindow(float[], Function, int, int, int, int)"/>
    public static void ApplyWindow(
        float[] samples, Function function, int startSample, int windowWidth, double smoothingTime,
        double samplingRate = IQuarlStream.StandardRate, int channels = 2) =>
        ApplyWindow(samples, function, startSample, windowWidth, (int)(smoothingTime * samplingRate), channels);

    public static void Hamming(float[] samples, int startSample = -1, int windowWidth = -1, int smoothingSamples = 1000, int channels = 2) =>
        ApplyWindow(samples, Function.Hamming, startSample, windowWidth, smoothingSamples, channels);

    public static void Hann(float[] samples, int startSample = -1, int windowWidth = -1, int smoothingSamples = 1000, int channels = 2) =>
        ApplyWindow(samples, Function.Hann, startSample, windowWidth, smoothingSamples, channels);

    public static void BlackmanHarris(float[] samples, int startSample = -1, int windowWidth = -1, int smoothingSamples = 1000, int channels = 2) =>
        ApplyWindow(samples, Function.BlackmanHarris, startSample, windowWidth, smoothingSamples, channels);

    public static void Sine(float[] samples, int startSample = -1, int windowWidth = -1, int smoothingSamples = 1000, int channels = 2) =>
        ApplyWindow(samples, Function.Sine, startSample, windowWidth, smoothingSamples, channels);

    public static void Linear(float[] samples, int startSample = -1, int windowWidth = -1, int smoothingSamples = 1000, int channels = 2) =>
        ApplyWindow(samples, Function.Linear, startSample, windowWidth, smoothingSamples, channels);

    /// <summary>
    /// The 0 for smoothing has no effect, as silence is written before any ramp is made.
    /// </summary>
    public static void Silence(float[] samples, int startSample = -1, int windowWidth = -1, int channels = 2) =>
        ApplyWindow(samples, Function.Silence, startSample, windowWidth, 0, channels);
}
