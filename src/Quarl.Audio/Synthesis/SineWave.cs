using Quarl.Mathematics;

namespace Quarl.Audio.Synthesis;

/// <summary>An endless sine whose every sample has the exact phase, however long it sounds.</summary>
public sealed class SineWave : EndlessWave
{
    private readonly double amplitude;
    private readonly Phasor phasor;

    /// <summary>amplitude · sin(2π · frequency · t + initialPhase).</summary>
    public SineWave(double amplitude, double frequency, double initialPhase = 0)
        : this(Complex64.FromPolarCoordinates(amplitude, initialPhase - Math.PI / 2), frequency)
    {
    }

    /// <summary>The real part of amplitude · e^(i · 2π · frequency · t): a cosine where the amplitude is real.</summary>
    public SineWave(Complex64 amplitude, double frequency)
    {
        if (frequency == 0) throw new ArgumentException("Unable to render 0Hz Sine Wave");

        // Samples can't carry it, and would make a lower tone of it that nobody has asked for.
        if (Math.Abs(frequency) > SamplingRate / 2) amplitude = Complex64.Zero;
        this.amplitude = amplitude.Magnitude;
        phasor = new(amplitude, frequency / SamplingRate);
    }

    public SineWave(ComplexCarrierTone carrier) : this(carrier.Amplitude, carrier.Frequency)
    {
    }

    public override float ReadNextSample() => (float)phasor.Next().Real;

    public override void Reset() => phasor.Seek(0);

    public override void Seek(int position) => phasor.Seek(position);

    public override IReadOnlyList<double> GetChannelRMS() => [amplitude / Math.Sqrt(2)];
}
