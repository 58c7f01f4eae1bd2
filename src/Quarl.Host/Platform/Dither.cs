namespace Quarl.Host.Platform;

/// <summary>
/// Noise for devices of 16 bits, which round the softest tones to silence. With it, they are heard at their own levels. Each sample gets a
/// random part of a step, less what the one before was given: so most of the noise lies where ears hear least.
/// </summary>
internal sealed class Dither
{
    private const float Step = 1f / 32768;

    private readonly Random random = new(1);
    private readonly float[] before = new float[2];

    /// <param name="samples">Interleaved, for both ears. Each has a noise of its own.</param>
    public void AddTo(Span<float> samples)
    {
        for (var i = 0; i < samples.Length; i++)
        {
            var part = random.NextSingle() * Step;
            samples[i] += part - before[i % 2];
            before[i % 2] = part;
        }
    }
}
