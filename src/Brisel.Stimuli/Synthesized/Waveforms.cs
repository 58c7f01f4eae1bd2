/*
 * Turns tones into a stream in a chosen waveform. A sine wave leaves the summing to a
 * compositional technique, or plays a lone tone directly, while the two-part waves make a wave for
 * a tone and add these up in a WaveSum. TwoPartWaveform holds what square and triangle share: it
 * asks for the duty cycle and passes it to GetWave, which the derived classes fill in. The length
 * in seconds reaches only the compositional technique; the other waveforms take no account of it.
 */
using Quarl.Audio;
using Quarl.Audio.Synthesis;
using Quarl.Parameters;

namespace Brisel.Stimuli.Synthesized;

[PropertyGroupTitle("Waveform")]
[PropertyGroupInfo("The waveform of the components.")]
public interface IWaveform : IPropertyGroup
{
    /// <summary>The sum of the components, each in this waveform.</summary>
    /// <inheritdoc cref="ICompositionalTechnique.GetStream(IEnumerable{ComplexCarrierTone}, double)"/>
    IQuarlStream GetStream(IEnumerable<ComplexCarrierTone> components, double seconds = 0);

    /// <inheritdoc cref="ICompositionalTechnique.GetStream(IEnumerable{ComplexCarrierTone}, double)"/>
    IQuarlStream GetStream(ComplexCarrierTone component, double seconds = 0);
}

[PropertyChoiceTitle("Sine Wave")]
[PropertyChoiceInfo("A pure tone.")]
public sealed class SineWaveform : StimulusPropertyGroup, IWaveform
{
    [AppendSelection(typeof(FrequencyDomainSingle), typeof(AdditiveSynthesisTechnique), typeof(FrequencyDomainContinuous))]
    public ICompositionalTechnique CompositionalTechnique { get; set; } = null!;

    public IQuarlStream GetStream(IEnumerable<ComplexCarrierTone> components, double seconds = 0) =>
        CompositionalTechnique.GetStream(components, seconds);

    public IQuarlStream GetStream(ComplexCarrierTone component, double seconds = 0) => CompositionalTechnique.GetStream(component, seconds);
}

/// <summary>For sounds of one component.</summary>
[PropertyChoiceTitle("Sine Wave", "SingleSineWave")]
[PropertyChoiceInfo("A pure tone.")]
public sealed class SingleSineWaveform : StimulusPropertyGroup, IWaveform
{
    /// <summary>
    /// Takes the first component and leaves out any others; an empty sequence makes First throw.
    /// </summary>
    public IQuarlStream GetStream(IEnumerable<ComplexCarrierTone> components, double seconds = 0) => GetStream(components.First());

    public IQuarlStream GetStream(ComplexCarrierTone component, double seconds = 0) => component.ToWaveStream();
}

/// <summary>A waveform whose period has two parts.</summary>
public abstract class TwoPartWaveform : StimulusPropertyGroup, IWaveform
{
    [AppendSelection(typeof(FixedDutyCycle), typeof(RovingDutyCycle), typeof(ControlledSimpleDutyCycle))]
    public IDutyCycle DutyCycle { get; set; } = null!;

    /// <summary>
    /// The duty cycle is asked for once per component, so a source that varies from call to call
    /// can give the components different ones. Select is lazy: the waves are made when WaveSum goes
    /// through them.
    /// </summary>
    public IQuarlStream GetStream(IEnumerable<ComplexCarrierTone> components, double seconds = 0) =>
        new WaveSum(components.Select(component => GetWave(component, DutyCycle.GetDutyCycle())));

    public IQuarlStream GetStream(ComplexCarrierTone component, double seconds = 0) => GetWave(component, DutyCycle.GetDutyCycle());

    /// <summary>
    /// Receives the duty cycle as a number already read, so a derived class need not ask DutyCycle
    /// again.
    /// </summary>
    protected abstract TwoPartWave GetWave(ComplexCarrierTone component, double dutyCycle);
}

[PropertyChoiceTitle("Square Wave")]
[PropertyChoiceInfo("A bright, hollow sound: the wave is either high or low.")]
public sealed class SquareWaveform : TwoPartWaveform
{
    [DoubleFieldDisplay("First Amplitude", 1, -2, 2)]
    [FieldInfo("How high the wave is in its first part. Usually 1.")]
    public double FirstAmplitude { get; set; }

    /// <summary>
    /// Independent of the first amplitude: with 1 and 0 the wave is not centred on zero, as it is
    /// with 1 and -1 and parts of equal length.
    /// </summary>
    [DoubleFieldDisplay("Second Amplitude", -1, -2, 2)]
    [FieldInfo("How high the wave is in its second part. Usually -1.")]
    public double SecondAmplitude { get; set; }

    protected override TwoPartWave GetWave(ComplexCarrierTone component, double dutyCycle) =>
        new SquareWave(FirstAmplitude, SecondAmplitude, component, dutyCycle);
}

[PropertyChoiceTitle("Triangle Wave")]
[PropertyChoiceInfo("A soft, hollow sound: the wave rises and falls evenly.")]
public sealed class TriangleWaveform : TwoPartWaveform
{
    protected override TwoPartWave GetWave(ComplexCarrierTone component, double dutyCycle) => new TriangleWave(component, dutyCycle);
}
