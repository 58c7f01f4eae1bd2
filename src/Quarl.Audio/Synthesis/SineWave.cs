using Quarl.Mathematics;

namespace Quarl.Audio.Synthesis;

/// <summary>An endless sine whose every sample has the exact phase, however long it sounds.</summary>
public sealed class SineWave : EndlessWave
{
    /// <summary>Samples after which the turning pointer is set anew, before its rounding errors could be heard.</summary>
    private const int RenewalInterval = 256;

    private readonly Complex64 amplitude;
    private readonly double frequency;
    private readonly Complex64 turn;
    private Complex64 pointer;
    private long position;

    /// <summary>amplitude · sin(2π · frequency · t + initialPhase).</summary>
    public SineWave(double amplitude, double frequency, double initialPhase = 0)
        : this(Complex64.FromPolarCoordinates(amplitude, initialPhase - Math.PI / 2), frequency)
    {
    }

    /// <summary>The real part of amplitude · e^(i · 2π · frequency · t): a cosine where the amplitude is real.</summary>
    public SineWave(Complex64 amplitude, double frequency)
    {
        if (frequency == 0) throw new ArgumentException("Unable to render 0Hz Sine Wave");
        this.amplitude = amplitude;
        this.frequency = frequency;
        turn = Complex64.FromPolarCoordinates(1, 2 * Math.PI * frequency / SamplingRate);
    }

    public SineWave(ComplexCarrierTone carrier) : this(carrier.amplitude, carrier.frequency)
    {
    }

    public override float ReadNextSample()
    {
        if (position % RenewalInterval == 0) SetPointer();
        var value = (float)pointer.Real;
        pointer *= turn;
        position++;
        return value;
    }

    public override void Reset() => position = 0;

    public override void Seek(int position)
    {
        // From the last renewal on, as reading does, so that every road to a sample gives the same sample.
        var steps = GeneralMath.Mod(position, RenewalInterval);
        this.position = position - steps;
        SetPointer();
        for (var i = 0; i < steps; i++) pointer *= turn;
        this.position = position;
    }

    private void SetPointer() => pointer = amplitude.Rotation(2 * Math.PI * (frequency * position / SamplingRate % 1));

    public override IReadOnlyList<double> GetChannelRMS() => [amplitude.Magnitude / Math.Sqrt(2)];
}
