namespace Quarl.Audio.Envelopes;

/// <summary>
/// A bell that is 1 at its peak and exactly 0 where it is cut, <c>sigmaFloor</c> standard deviations to either side;
/// 0 outside. All times are in seconds.
/// </summary>
public sealed class GaussianEnvelope : QuarlEnvelopeStream
{
    private readonly double peak;
    private readonly int start;
    private readonly int end;
    private readonly double decay;
    private readonly double floor;

    /// <summary>Ends where the bell ends. Without a time, the peak stands in the middle of the bell's width.</summary>
    public GaussianEnvelope(double gaussianWidth, double peakTime = double.NaN, double sigmaFloor = 3)
        : this(EndOf(gaussianWidth, PeakOr(gaussianWidth / 2, peakTime)), gaussianWidth, PeakOr(gaussianWidth / 2, peakTime), sigmaFloor)
    {
    }

    /// <summary>Lasts as long as it is told. Without a time, the peak stands in the middle.</summary>
    public GaussianEnvelope(double totalDuration, double gaussianWidth, double peakTime = double.NaN, double sigmaFloor = 3)
        : this(SamplesOf(totalDuration), gaussianWidth, PeakOr(totalDuration / 2, peakTime), sigmaFloor)
    {
    }

    private GaussianEnvelope(int samples, double width, double peakTime, double sigmaFloor) : base(samples)
    {
        peak = peakTime * SamplingRate;
        start = (int)Math.Floor((peakTime - width / 2) * SamplingRate);
        end = EndOf(width, peakTime);
        decay = -2 * sigmaFloor * sigmaFloor / (width * width * SamplingRate * SamplingRate);
        floor = Math.Exp(-sigmaFloor * sigmaFloor / 2);
    }

    protected override double ValueAt(int position)
    {
        if (position < start || position >= end) return 0;
        var distance = position - peak;

        // The first and the last sample may lie a fraction outside the cut.
        return Math.Max(0, Math.Exp(decay * distance * distance) - floor) / (1 - floor);
    }

    private static double PeakOr(double middle, double peakTime) => double.IsNaN(peakTime) ? middle : peakTime;

    private static int EndOf(double width, double peakTime) =>
        (int)Math.Ceiling(peakTime * IQuarlStream.StandardRate + IQuarlStream.StandardRate * width / 2);
}
