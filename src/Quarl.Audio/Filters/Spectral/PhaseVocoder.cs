using Quarl.Mathematics;

namespace Quarl.Audio.Filters;

/// <summary>
/// Plays a sound faster or slower at the same pitch: overlapping frames are laid out closer together or farther apart. A
/// frequency would then meet itself out of step, so it gets the turns that it lacks. What surrounds a peak of the spectrum
/// turns with it, which keeps clicks sharp; and all channels turn alike, which keeps a sound where it is around the head.
/// </summary>
public class PhaseVocoder : FrameFilter
{
    private const int FrameSize = 4096;
    private const int Overlap = 32;
    private const int Step = FrameSize / Overlap;
    private const int Bins = FrameSize / 2;

    private readonly double[] window = new double[FrameSize];
    private readonly double gain;

    /// <summary>By how much more a frequency turns in the result than it does in the source; below 0 when it turns less.</summary>
    private readonly double stretch;

    private readonly double[] power = new double[Bins];
    private readonly Complex64[] result = new Complex64[FrameSize];
    private Complex64[][] spectra;
    private Complex64[][] spectraBefore;

    /// <summary>What to multiply each frequency with. Twice the positive frequencies say as much as all.</summary>
    private Complex64[] phasors = new Complex64[Bins];
    private Complex64[] phasorsBefore = new Complex64[Bins];

    /// <param name="stream">The source.</param>
    /// <param name="speed">Above 1, the sound gets shorter.</param>
    /// <param name="rmsBehavior">What to answer when asked for the RMS.</param>
    public PhaseVocoder(IQuarlStream stream, double speed, TransformRMSBehavior rmsBehavior = TransformRMSBehavior.Passthrough)
        : this(stream, OutputStep(speed), rmsBehavior) { }

    private PhaseVocoder(IQuarlStream stream, int outputStep, TransformRMSBehavior rmsBehavior)
        : base(stream, Overlap, Step, outputStep, rmsBehavior)
    {
        stretch = (double)outputStep / Step - 1;
        for (var i = 0; i < FrameSize; i++) window[i] = 0.5 - 0.5 * Math.Cos(2 * Math.PI * i / FrameSize);
        gain = outputStep / window.Sum(value => value * value);
        Array.Fill(phasors, 2);
        spectra = MakeSpectra();
        spectraBefore = MakeSpectra();
    }

    protected override void Transform(float[][] frames, int number, double[][] results)
    {
        (spectra, spectraBefore) = (spectraBefore, spectra);
        for (var channel = 0; channel < frames.Length; channel++)
        {
            for (var i = 0; i < FrameSize; i++) spectra[channel][i] = window[i] * frames[channel][i];
            Fourier.Forward(spectra[channel]);
        }

        if (stretch != 0) Turn();
        for (var channel = 0; channel < frames.Length; channel++)
        {
            Array.Clear(result);
            for (var k = 1; k < Bins; k++) result[k] = spectra[channel][k] * phasors[k];
            (result[0], result[Bins]) = (spectra[channel][0], spectra[channel][Bins]);
            Fourier.Inverse(result);
            for (var i = 0; i < FrameSize; i++) results[channel][i] = gain * window[i] * result[i].Real;
        }
    }

    protected override void Forget()
    {
        base.Forget();
        Array.Fill(phasors, 2);
        foreach (var spectrum in spectra) Array.Clear(spectrum);
    }

    private Complex64[][] MakeSpectra() => [.. Enumerable.Range(0, Channels).Select(_ => new Complex64[FrameSize])];

    private void Turn()
    {
        (phasors, phasorsBefore) = (phasorsBefore, phasors);
        Array.Clear(power);
        foreach (var spectrum in spectra)
        {
            for (var k = 0; k < Bins; k++) power[k] += spectrum[k].MagnitudeSquared;
        }

        for (var start = 0; start < Bins;)
        {
            // Up to a peak, and down to the next valley.
            var peak = start;
            while (peak < Bins - 1 && power[peak + 1] > power[peak]) peak++;
            var end = peak + 1;
            while (end < Bins && power[end] <= power[end - 1]) end++;

            Array.Fill(phasors, phasorsBefore[peak].Rotation(stretch * Advance(peak)), start, end - start);
            start = end;
        }
    }

    /// <summary>How far a frequency near a bin has turned since the frame before, in radians.</summary>
    private double Advance(int bin)
    {
        var turned = Complex64.Zero;
        for (var channel = 0; channel < spectra.Length; channel++)
        {
            turned += spectra[channel][bin] * spectraBefore[channel][bin].Conjugate();
        }

        // The phase doesn't show whole turns, but the bin's frequency tells how many there were.
        var expected = 2 * Math.PI * bin * Step / FrameSize;
        return expected + Math.IEEERemainder(turned.Phase - expected, 2 * Math.PI);
    }

    private static int OutputStep(double speed)
    {
        // Frames that lie farther apart than a quarter of their length no longer add up to a steady sound.
        var step = (int)(FrameSize / speed) / Overlap;
        return speed > 0 && step is > 0 and <= FrameSize / 4
            ? step
            : throw new StreamCompositionException($"Cannot play a sound at {speed} times its speed.");
    }
}
