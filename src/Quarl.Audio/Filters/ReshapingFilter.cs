namespace Quarl.Audio.Filters;

/// <summary>
/// A filter that can change how loud its source is. Its RMS is either measured or, for sounds that were levelled before
/// they were filtered, that of the source.
/// </summary>
public abstract class ReshapingFilter(IQuarlStream stream, TransformRMSBehavior rmsBehavior) : SimpleQuarlFilter(stream)
{
    private IReadOnlyList<double>? channelRMS;

    public override IReadOnlyList<double> GetChannelRMS()
    {
        if (channelRMS is null)
        {
            channelRMS = rmsBehavior switch
            {
                TransformRMSBehavior.Recalculate => this.CalculateRMS(),
                TransformRMSBehavior.Passthrough => base.GetChannelRMS(),
                _ => throw new InvalidOperationException($"Unexpected rmsBehavior: {rmsBehavior}"),
            };
            if (channelRMS.Any(double.IsNaN))
            {
                // An endless source can't tell, but a finite part of it can, and a loop is as loud as what it repeats.
                channelRMS = ChannelSamples == IQuarlStream.Endless ? ForEachChannel(stream.CalculateRMS()) : this.CalculateRMS();
            }

            SeekAgain();
        }

        return channelRMS;
    }

    /// <summary>Returns the source to where this filter stands in it: asking for an RMS may have moved it.</summary>
    protected virtual void SeekAgain() { }
}
