namespace Quarl.Audio.Synthesis;

/// <summary>An endless sum of many tones, made frame by frame.</summary>
public sealed class ContinuousFrequencyDomainToneComposer : EndlessStream
{
    private readonly ComplexCarrierTone[] carrierTones;
    private readonly ToneSum sum;

    /// <summary>The samples of one step.</summary>
    private readonly float[] step;

    /// <summary>The sample that comes next, and the step that is at hand.</summary>
    private long position;
    private long stepAtHand = -1;

    /// <param name="carrierTones">The tones, which are copied.</param>
    /// <param name="frameSize">The length of each transform.</param>
    /// <param name="overlapFactor">How many times longer a frame is than the step of samples that is taken from its middle.</param>
    public ContinuousFrequencyDomainToneComposer(IEnumerable<ComplexCarrierTone> carrierTones, int frameSize = 2048, int overlapFactor = 8)
    {
        this.carrierTones = ToneSum.Audible(carrierTones);
        step = new float[Math.Max(1, frameSize / overlapFactor)];
        sum = new(step.Length, frameSize);
    }

    public override int Read(float[] data, int offset, int count)
    {
        for (var read = 0; read < count;)
        {
            var (wanted, first) = Math.DivRem(position, step.Length);
            if (wanted != stepAtHand)
            {
                sum.Render(carrierTones, step, wanted * step.Length / (double)SamplingRate);
                stepAtHand = wanted;
            }

            var part = (int)Math.Min(count - read, step.Length - first);
            Array.Copy(step, first, data, offset + read, part);
            position += part;
            read += part;
        }

        return count;
    }

    public override void Reset() => position = 0;

    public override void Seek(int position) => this.position = position;

    public override IReadOnlyList<double> GetChannelRMS() => [carrierTones.RootMeanSquare()];
}
