namespace Quarl.Audio.Filters;

/// <summary>A second-order filter of a mono sound.</summary>
public class BiQuadFilter : ReshapingFilter
{
    private readonly BiQuadCoefficients coefficients;
    private BiQuadSection section;

    public BiQuadFilter(IQuarlStream stream, double a0, double a1, double a2, double b1, double b2, TransformRMSBehavior rmsBehavior)
        : this(stream, new BiQuadCoefficients(a0, a1, a2, b1, b2), rmsBehavior) { }

    private BiQuadFilter(IQuarlStream stream, BiQuadCoefficients coefficients, TransformRMSBehavior rmsBehavior)
        : base(
            Require(1, stream, $"BiQuad Filter requires a mono input stream. Input stream has {stream.Channels} channels."),
            rmsBehavior) =>
        this.coefficients = coefficients;

    public static BiQuadFilter BandpassFilter(
        IQuarlStream stream, double centralFrequency, double qFactor = double.NaN,
        TransformRMSBehavior rmsBehavior = TransformRMSBehavior.Recalculate) =>
        new(stream, BiQuadCoefficients.BandPass(Angle(stream, centralFrequency), qFactor), rmsBehavior);

    public static BiQuadFilter HighpassFilter(
        IQuarlStream stream, double criticalFrequency, double qFactor = double.NaN,
        TransformRMSBehavior rmsBehavior = TransformRMSBehavior.Recalculate) =>
        new(stream, BiQuadCoefficients.HighPass(Angle(stream, criticalFrequency), qFactor), rmsBehavior);

    public static BiQuadFilter LowpassFilter(
        IQuarlStream stream, double criticalFrequency, double qFactor = double.NaN,
        TransformRMSBehavior rmsBehavior = TransformRMSBehavior.Recalculate) =>
        new(stream, BiQuadCoefficients.LowPass(Angle(stream, criticalFrequency), qFactor), rmsBehavior);

    public static BiQuadFilter NotchFilter(
        IQuarlStream stream, double criticalFrequency, double qFactor = double.NaN,
        TransformRMSBehavior rmsBehavior = TransformRMSBehavior.Recalculate) =>
        new(stream, BiQuadCoefficients.Notch(Angle(stream, criticalFrequency), qFactor), rmsBehavior);

    public static BiQuadFilter LowShelfFilter(
        IQuarlStream stream, double criticalFrequency, double dbGain,
        TransformRMSBehavior rmsBehavior = TransformRMSBehavior.Recalculate) =>
        new(stream, BiQuadCoefficients.LowShelf(Angle(stream, criticalFrequency), dbGain), rmsBehavior);

    public static BiQuadFilter HighShelfFilter(
        IQuarlStream stream, double criticalFrequency, double dbGain,
        TransformRMSBehavior rmsBehavior = TransformRMSBehavior.Recalculate) =>
        new(stream, BiQuadCoefficients.HighShelf(Angle(stream, criticalFrequency), dbGain), rmsBehavior);

    public float ProcessSample(float sample) => section.Process(sample, coefficients);

    public override int Read(float[] data, int offset, int count)
    {
        var read = stream.Read(data, offset, count);
        foreach (ref var sample in data.AsSpan(offset, read)) sample = section.Process(sample, coefficients);
        return read;
    }

    public override void Reset()
    {
        section = default;
        stream.Reset();
    }

    public override void Seek(int position)
    {
        section = default;
        stream.Seek(position);
    }

    private static double Angle(IQuarlStream stream, double frequency) => Math.PI * frequency / stream.SamplingRate;
}
