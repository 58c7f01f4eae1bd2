using Quarl.Mathematics;

namespace Quarl.Audio;

/// <summary>
/// Between frequencies and the bins of a spectrum, in which bin k of N stands for k · rate / N. Sounds are written as
/// their positive frequencies alone: the real part of the inverse transform is then the sound.
/// </summary>
public static class FrequencyDomain
{
    /// <summary>The place of a frequency, as a fractional bin.</summary>
    public static double GetComplexFrequencySample(int bufferSize, double frequency) =>
        GetComplexFrequencySample(bufferSize, frequency, IQuarlStream.StandardRate);

    /// <inheritdoc cref="GetComplexFrequencySample(int, double)"/>
    public static double GetComplexFrequencySample(int bufferSize, double frequency, double samplingRate) =>
        bufferSize * frequency / samplingRate;

    /// <summary>The bin at or just below a frequency.</summary>
    public static int GetComplexFrequencyBin(int bufferSize, double frequency) => (int)GetComplexFrequencySample(bufferSize, frequency);

    /// <summary>How far a frequency lies beyond its bin, in bins.</summary>
    public static double GetComplexNormalizedDeviation(int bufferSize, double frequency) =>
        GetComplexFrequencySample(bufferSize, frequency) - GetComplexFrequencyBin(bufferSize, frequency);

    /// <summary>The frequency of a bin.</summary>
    public static double GetComplexSampleFrequency(int bufferSize, int sample) =>
        GetComplexSampleFrequency(bufferSize, sample, IQuarlStream.StandardRate);

    /// <inheritdoc cref="GetComplexSampleFrequency(int, int)"/>
    public static double GetComplexSampleFrequency(int bufferSize, int sample, double samplingRate) => sample * samplingRate / bufferSize;

    /// <summary>Adds a tone to a spectrum.</summary>
    public static void Populate(Complex64[] buffer, ComplexCarrierTone carrierTone, double amplitudeFactor = 1, int sideFreqCount = 20) =>
        Populate(buffer, carrierTone.Frequency, carrierTone.Amplitude * amplitudeFactor, sideFreqCount);

    /// <summary>
    /// Adds a tone to a spectrum, √N times its amplitude. A tone between two bins is the sum of the tones of all bins
    /// around it, of which the nearest are enough.
    /// </summary>
    public static void Populate(Complex64[] buffer, double frequency, Complex64 amplitude, int sideFreqCount = 20)
    {
        var bin = GetComplexFrequencyBin(buffer.Length, frequency);
        var last = buffer.Length / 2;
        if (bin < 1 || bin > last) return;

        var scaled = amplitude * Math.Sqrt(buffer.Length);
        var deviation = GetComplexNormalizedDeviation(buffer.Length, frequency);
        if (deviation == 0)
        {
            buffer[bin] += scaled;
            return;
        }

        var spread = scaled.Rotation(Math.PI * deviation) * (Math.Sin(Math.PI * deviation) / Math.PI);
        for (var k = Math.Max(1, bin - sideFreqCount); k <= Math.Min(last, bin + sideFreqCount); k++)
        {
            buffer[k] += spread * (1 / (deviation - (k - bin)));
        }
    }
}
