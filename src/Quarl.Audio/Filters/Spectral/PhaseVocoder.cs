namespace Quarl.Audio.Filters;

/// <summary>
/// Plays a sound faster or slower at the same pitch: overlapping frames are laid out closer together or farther apart, each
/// in phase with the others.
/// </summary>
public class PhaseVocoder : FrameFilter
{
    private const int FrameSize = 4096;
    private const int Overlap = 32;
    private const int Step = FrameSize / Overlap;

    private readonly double[] window = SteadyWindow(Overlap, Step);
    private readonly int shift;

    /// <param name="stream">The source.</param>
    /// <param name="speed">Above 1, the sound gets shorter.</param>
    /// <param name="rmsBehavior">What to answer when asked for the RMS.</param>
    public PhaseVocoder(IQuarlStream stream, double speed, TransformRMSBehavior rmsBehavior = TransformRMSBehavior.Passthrough)
        : this(stream, OutputStep(speed), rmsBehavior) { }

    private PhaseVocoder(IQuarlStream stream, int outputStep, TransformRMSBehavior rmsBehavior)
        : base(stream, Overlap, Step, outputStep, rmsBehavior) => shift = outputStep - Step;

    /// <summary>
    /// A frame that is moved in time keeps in phase when each of its frequencies turns by what it would have turned in that
    /// time. For the frequencies of a frame's spectrum that is the same as going round the frame, so it takes no spectrum.
    /// </summary>
    protected override void Transform(float[] frame, int channel, int number, double[] result)
    {
        var turn = (long)number * shift;
        for (var i = 0; i < result.Length; i++)
        {
            var source = (int)(turn + i & FrameSize - 1);
            result[i] = window[source] * frame[source];
        }
    }

    private static int OutputStep(double speed)
    {
        var step = (int)(FrameSize / speed) / Overlap;
        return speed > 0 && step is > 0 and <= FrameSize
            ? step
            : throw new StreamCompositionException($"Cannot play a sound at {speed} times its speed.");
    }
}
