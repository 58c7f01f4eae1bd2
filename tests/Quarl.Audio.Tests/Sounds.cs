using Quarl.Audio.Filters;

namespace Quarl.Audio.Tests;

/// <summary>Sounds to put through filters.</summary>
internal static class Sounds
{
    /// <summary>Samples that count up, each different from the others.</summary>
    public static SimpleAudioClip Ramp(int frames, int channels = 1) =>
        new([.. Enumerable.Range(1, frames * channels).Select(i => i / 65536f)], channels);

    public static SimpleAudioClip Noise(int frames, int channels = 1, int seed = 1)
    {
        var random = new Random(seed);
        return new([.. Enumerable.Range(0, frames * channels).Select(_ => (float)(random.NextDouble() - 0.5))], channels);
    }

    /// <summary>A mono cosine.</summary>
    public static SimpleAudioClip Cosine(double frequency, int frames, double amplitude = 1) =>
        new([.. Enumerable.Range(0, frames).Select(i => (float)(amplitude * Math.Cos(2 * Math.PI * frequency * i / 44100)))], 1);

    /// <summary>The same samples, from a stream that has to read itself when it is asked for its RMS.</summary>
    public static IQuarlStream Unmeasured(this IQuarlStream stream) => new PassingFilter(stream);

    public static double RootMeanSquare(IEnumerable<float> samples) => Math.Sqrt(samples.Average(sample => (double)sample * sample));

    private sealed class PassingFilter(IQuarlStream stream) : ReshapingFilter(stream, TransformRMSBehavior.Recalculate)
    {
        public override int Read(float[] data, int offset, int count) => stream.Read(data, offset, count);
    }
}
