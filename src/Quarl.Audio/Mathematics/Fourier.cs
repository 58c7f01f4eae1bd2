using System.Numerics;
using MathNet.Numerics.IntegralTransforms;
using Transform = MathNet.Numerics.IntegralTransforms.Fourier;

namespace Quarl.Mathematics;

/// <summary>Discrete Fourier transforms in place, of any length. Forward divides by the length, inverse doesn't.</summary>
public static class Fourier
{
    public static void Forward(Complex64[] samples)
    {
        var values = Array.ConvertAll(samples, value => new Complex(value.Real, value.Imaginary));
        Transform.Forward(values, FourierOptions.AsymmetricScaling);
        for (var i = 0; i < values.Length; i++) samples[i] = new(values[i].Real / values.Length, values[i].Imaginary / values.Length);
    }

    public static void Inverse(Complex64[] spectrum)
    {
        var values = Array.ConvertAll(spectrum, value => new Complex(value.Real, value.Imaginary));
        Transform.Inverse(values, FourierOptions.NoScaling);
        for (var i = 0; i < values.Length; i++) spectrum[i] = new(values[i].Real, values[i].Imaginary);
    }
}
