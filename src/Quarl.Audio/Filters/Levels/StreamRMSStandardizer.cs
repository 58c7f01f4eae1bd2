/*
 * Multiplies a mono stream by the single gain that ScalingFactors.For finds for the wanted RMS,
 * and reports that RMS without measuring the output.
 */
namespace Quarl.Audio.Filters;

/// <summary>Scales a mono sound to an RMS.</summary>
public class StreamRMSStandardizer(IQuarlStream source, double rms)
    : GainFilter(Require(1, source, "StreamRMSStandardizer inner stream must have only one channel."), 1)
{
    /// <summary>
    /// An RMS has no sign, so a target of -0.01 is reported as 0.01.
    /// </summary>
    public override IReadOnlyList<double> GetChannelRMS() => [Math.Abs(rms)];

    protected override float[] FindGains()
    {
        // An endless stream can't be read through to measure it, so it has to know its own RMS;
        // NaN says it doesn't.
        if (stream.ChannelSamples == IQuarlStream.Endless && double.IsNaN(stream.GetChannelRMS()[0]))
        {
            throw new StreamCompositionException("Unable to scale infinite stream with unknowable RMS.");
        }

        return [(float)ScalingFactors.For(stream, rms)];
    }
}
