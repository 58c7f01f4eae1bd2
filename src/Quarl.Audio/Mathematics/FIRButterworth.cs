namespace Quarl.Mathematics.FIRFilters;

/// <summary>Band-pass filters that delay all frequencies alike.</summary>
public static class FIRButterworth
{
    /// <summary>
    /// The impulse response of a band-pass from <paramref name="f1"/> to <paramref name="f2"/>: order + 1 taps that leave
    /// the middle of the band as loud as it was. What lies above half the sampling rate can't be heard, so a band there is silent.
    /// </summary>
    public static double[] BandpassCoefficients(int order, double f1, double f2, double samplingRate)
    {
        var (low, high) = (Math.Min(f1 / samplingRate, 0.5), Math.Min(f2 / samplingRate, 0.5));
        var taps = new double[order + 1];
        for (var i = 0; i <= order / 2; i++)
        {
            var distance = order - 2 * i;
            taps[i] = taps[order - i] = (1 - Math.Cos(2 * Math.PI * i / order))
                * (high * GeneralMath.Sinc(high * distance) - low * GeneralMath.Sinc(low * distance));
        }

        var response = Complex64.Zero;
        for (var i = 0; i <= order; i++) response += Complex64.FromPolarCoordinates(taps[i], -Math.PI * (low + high) * i);
        var gain = response.Magnitude > 0 ? 1 / response.Magnitude : 0;
        for (var i = 0; i <= order; i++) taps[i] *= gain;
        return taps;
    }
}
