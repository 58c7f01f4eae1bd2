/*
 * Clips whose samples lie in memory as whole arrays. Each class tells its base the number of
 * channels and frames on construction, and hands over the interleaved samples in Render. The frame
 * count is thus fixed before anything is rendered, and Render has to fit it.
 */
namespace Quarl.Audio;

/// <summary>Interleaved samples as they are.</summary>
public class SimpleAudioClip(float[] samples, int channels) : MemoryClip(channels, samples.Length / channels)
{
    public float[] Samples => samples;

    /// <summary>
    /// Hands out the caller's own array, not a copy, so later changes to it show here too.
    /// </summary>
    protected override float[] Render() => samples;
}

/// <summary>A stereo clip of two channels that come apart.</summary>
public sealed class InterlacingAudioClip(float[] leftSamples, float[] rightSamples) : MemoryClip(2, leftSamples.Length)
{
    protected override float[] Render()
    {
        var samples = new float[TotalSamples];
        // The left channel sets the length: a longer right one is cut off, a shorter one throws.
        for (var i = 0; i < leftSamples.Length; i++) (samples[2 * i], samples[2 * i + 1]) = (leftSamples[i], rightSamples[i]);
        return samples;
    }
}

/// <summary>A mono recording on both ears, each with a gain of its own or both at a level in dB SPL.</summary>
public sealed class NormalizedMonoClip : MemoryClip
{
    private readonly float[] monoSamples;
    private readonly Func<(double Left, double Right)> getFactors;

    public NormalizedMonoClip(float[] monoSamples, double leftFactor, double rightFactor) : this(monoSamples, () => (leftFactor, rightFactor))
    {
    }

    public NormalizedMonoClip(float[] monoSamples, double presentationLevel, bool safetyLimit = true)
        : this(monoSamples, () =>
        {
            // Runs within Render, not in the constructor, so the gains follow what holds at that
            // time.
            Normalization.GetMonoRMSScalingFactors(monoSamples, presentationLevel, out var left, out var right, safetyLimit: safetyLimit);
            return (left, right);
        })
    {
    }

    private NormalizedMonoClip(float[] monoSamples, Func<(double Left, double Right)> getFactors) : base(2, monoSamples.Length)
    {
        this.monoSamples = monoSamples;
        this.getFactors = getFactors;
    }

    protected override float[] Render()
    {
        var (left, right) = getFactors();
        var samples = new float[TotalSamples];
        // With gains 0.5 and 1, the samples 0.2, 0.4 become 0.1, 0.2, 0.2, 0.4.
        for (var i = 0; i < monoSamples.Length; i++)
        {
            (samples[2 * i], samples[2 * i + 1]) = ((float)(left * monoSamples[i]), (float)(right * monoSamples[i]));
        }

        return samples;
    }
}
