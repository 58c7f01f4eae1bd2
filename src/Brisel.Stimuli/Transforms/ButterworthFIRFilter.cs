/*
 * Convolves a sound with band-pass coefficients that are worked out anew at each call from the
 * three settings and the sampling rate of the incoming stream. The preset edges are 2000 Hz
 * divided and multiplied by the fourth root of 2.
 */
using Quarl.Audio;
using Quarl.Mathematics.FIRFilters;
using Quarl.Parameters;

namespace Brisel.Stimuli.Transforms;

/// <summary>A band-pass, at first half an octave around 2 kHz.</summary>
[PropertyChoiceTitle("Butterworth FIR Bandpass")]
[PropertyChoiceInfo("Applies an FIR butterworth bandpass filter to the signal.")]
public sealed class ButterworthFIRFilter : TransformBase
{
    [RunsWith(atLeast: 2)]
    [IntFieldDisplay("Filter Order", 510, 2, 1000000)]
    [FieldInfo("How sharply the filter cuts. Usually 510.")]
    public int FilterOrder { get; set; }
    [DisplayInputFieldKey] public string FilterOrderKey { get; set; } = "";

    [DoubleFieldDisplay("Lower Cut-Off", 1681.793, 0.01, 100000, "Hz")]
    [FieldInfo("Lower frequencies are taken away. Usually 1682 Hz.")]
    public double LowerCutOff { get; set; }
    [DisplayInputFieldKey] public string LowerCutOffKey { get; set; } = "";

    [DoubleFieldDisplay("Upper Cut-Off", 2378.414, 0.01, 100000, "Hz")]
    [FieldInfo("Higher frequencies are taken away. Usually 2378 Hz.")]
    public double UpperCutOff { get; set; }
    [DisplayInputFieldKey] public string UpperCutOffKey { get; set; } = "";

    /// <summary>
    /// The rate has to be the stream's own, or the cut-offs would no longer stand for hertz. The
    /// level is recalculated because the filter takes away part of the sound's energy.
    /// </summary>
    public override IQuarlStream ApplyTransform(IQuarlStream inputStream) => inputStream.Convolve(
        FIRButterworth.BandpassCoefficients(FilterOrder, LowerCutOff, UpperCutOff, inputStream.SamplingRate),
        TransformRMSBehavior.Recalculate);
}
