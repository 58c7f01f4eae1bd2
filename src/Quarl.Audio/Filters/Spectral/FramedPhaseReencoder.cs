using Quarl.Host;
using Quarl.Mathematics;

namespace Quarl.Audio.Filters;

/// <summary>Delays what each ear hears frame by frame, for sounds that are too long for <see cref="SinglePassPhaseReencoder"/>.</summary>
public class FramedPhaseReencoder : FrameFilter
{
    private readonly double[] window;
    private readonly Complex64[] spectrum;
    private readonly Complex64[][] phasors;

    /// <summary>Delays all channels by the same time, in seconds.</summary>
    public FramedPhaseReencoder(IQuarlStream stream, double timeShift, int frameSize = 2048, int overlapFactor = 8)
        : this(stream, [.. Enumerable.Repeat(timeShift, stream.Channels)], frameSize / overlapFactor, overlapFactor) { }

    /// <summary>Delays the sound at each ear, in seconds.</summary>
    public FramedPhaseReencoder(
        IQuarlStream stream, double leftTimeShift, double rightTimeShift, int frameSize = 2048, int overlapFactor = 8)
        : this(stream.SafeStereoUpChannel(), [leftTimeShift, rightTimeShift], frameSize / overlapFactor, overlapFactor) { }

    private FramedPhaseReencoder(IQuarlStream stream, double[] timeShifts, int step, int overlap)
        : base(stream, overlap, step, step, TransformRMSBehavior.Passthrough)
    {
        Log.Warning("FramedPhaseReencoder isn't really ready... use at your own risk.");
        // What is delayed beyond the end of a frame comes in at its beginning. So both ends are silent, for as long as the delay.
        var silent = (int)Math.Ceiling(timeShifts.Max(Math.Abs) * stream.SamplingRate / step);
        if (overlap - 2 * silent < 2) throw new StreamCompositionException("A frame must be longer to be delayed by so much.");
        window = new double[overlap * step];
        var sounding = window.AsSpan(silent * step, (overlap - 2 * silent) * step);
        for (var i = 0; i < sounding.Length; i++) sounding[i] = (1 - Math.Cos(2 * Math.PI * i / sounding.Length)) / (overlap - 2 * silent);
        spectrum = new Complex64[window.Length];
        phasors = Array.ConvertAll(timeShifts, timeShift => PhaseShift.Phasors(window.Length, timeShift * stream.SamplingRate));
    }

    protected override void Transform(float[][] frames, int number, double[][] results)
    {
        for (var channel = 0; channel < frames.Length; channel++)
        {
            for (var i = 0; i < spectrum.Length; i++) spectrum[i] = window[i] * frames[channel][i];
            Fourier.Forward(spectrum);
            for (var k = 0; k < spectrum.Length; k++) spectrum[k] *= phasors[channel][k];
            Fourier.Inverse(spectrum);
            for (var i = 0; i < spectrum.Length; i++) results[channel][i] = spectrum[i].Real;
        }
    }
}
