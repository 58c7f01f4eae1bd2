/*
 * Multiplies a sound by a periodic envelope. AmplitudeModulationTransform passes the stream and
 * the chosen form of modulation to a modulator feature, which asks the form for its envelope and
 * applies it. PeriodicModulator reads the rate and leaves the shape to derived classes. Rate,
 * amplitude and period count come from small groups that are fixed, random or controlled, so the
 * envelope code need not know which. With interaural inversion the form is asked for two envelopes
 * and one duration, and these fit together only if the rate stays the same across those calls.
 */
using Quarl.Audio;
using Quarl.Audio.Envelopes;
using Quarl.Audio.Filters;
using Quarl.Audio.Synthesis;
using Quarl.Parameters;

namespace Brisel.Stimuli.Transforms;

[PropertyChoiceTitle("Amplitude Modulation")]
[PropertyChoiceInfo("Applies amplitude modulation to the underlying signal.")]
public sealed class AmplitudeModulationTransform : TransformBase
{
    [AppendSelection(typeof(NegativeCosineModulator), typeof(SineModulator), typeof(SineModulatedEnvelopeModulator))]
    public IAmplitudeModulator AmplitudeModulator { get; set; } = null!;

    [AppendSelection(typeof(StandardModulator), typeof(InterauralInversionModulator))]
    public IModulatorFeature ModulatorFeature { get; set; } = null!;

    public override IQuarlStream ApplyTransform(IQuarlStream inputStream) =>
        ModulatorFeature.ApplyModulator(inputStream, AmplitudeModulator);
}

[PropertyGroupTitle("Modulation Form")]
[PropertyGroupInfo("The base form of the modulation.")]
public interface IAmplitudeModulator : IPropertyGroup
{
    /// <summary>
    /// The shown forms build a new envelope for each call, so two streams can each have their own
    /// and read it at their own pace.
    /// </summary>
    IQuarlEnvelopeStream GetEnvelope();

    /// <summary>How many seconds so many periods take.</summary>
    double TimeToCycleCount(int cycles);
}

public abstract class PeriodicModulator : StimulusPropertyGroup, IAmplitudeModulator
{
    [AppendSelection(typeof(FixedModulationRate), typeof(RovingModulationRate), typeof(ControlledModulationRate))]
    public IModulationRate ModulationRate { get; set; } = null!;

    /// <summary>
    /// Reads the rate here, once per envelope, so that the derived classes deal with the shape
    /// alone.
    /// </summary>
    public IQuarlEnvelopeStream GetEnvelope() => GetEnvelope(ModulationRate.GetRate());

    /// <summary>
    /// The rate is a double, so the division keeps fractions: 10 cycles at 4 Hz take 2.5 seconds.
    /// The rate is read again here, and the result matches an envelope only if GetRate gave that
    /// envelope the same number.
    /// </summary>
    public double TimeToCycleCount(int cycles) => cycles / ModulationRate.GetRate();

    protected abstract IQuarlEnvelopeStream GetEnvelope(double rate);
}

[PropertyChoiceTitle("Negative Cosine")]
[PropertyChoiceInfo("Modulation shaped like 0.5 - 0.5 * Cos.  Does not cross 0 (and effectively invert phase).")]
public sealed class NegativeCosineModulator : PeriodicModulator
{
    /// <summary>
    /// A sine that starts a quarter period early is a negative cosine. The sum is therefore 0 at
    /// the start, 1 after half a period and 0 again at its end: the sound begins from silence and
    /// is never made stronger than it was.
    /// </summary>
    protected override IQuarlEnvelopeStream GetEnvelope(double rate) =>
        new EnvelopeAdder(new ConstantEnvelope(0.5), new SineWave(0.5, rate, -Math.PI / 2));
}

[PropertyChoiceTitle("Sine")]
[PropertyChoiceInfo("Modulation shaped like Sin.  Does cross 0 (and effectively inverts phase).")]
public sealed class SineModulator : PeriodicModulator
{
    protected override IQuarlEnvelopeStream GetEnvelope(double rate) => new SineWave(1, rate);
}

[PropertyChoiceTitle("Sine-Modulated Envelope")]
[PropertyChoiceInfo("Modulation shaped like 1 + A * Sin.")]
public sealed class SineModulatedEnvelopeModulator : PeriodicModulator
{
    [AppendSelection(typeof(FixedModulationAmplitude), typeof(RovingModulationAmplitude), typeof(ControlledModulationAmplitude))]
    public IModulationAmplitude ModulationAmplitude { get; set; } = null!;

    /// <summary>
    /// The envelope swings around 1, so the sound keeps its level on average but its peaks grow. An
    /// amplitude of 0.5 gives 0.5 to 1.5; above 1 the envelope also dips below zero, as with 2,
    /// which gives -1 to 3.
    /// </summary>
    protected override IQuarlEnvelopeStream GetEnvelope(double rate) =>
        new EnvelopeAdder(new ConstantEnvelope(1), new SineWave(ModulationAmplitude.GetAmplitude(), rate));
}

[PropertyGroupTitle("Modulation Rate")]
[PropertyGroupInfo("How often the sound swells in a second.")]
public interface IModulationRate : IPropertyGroup
{
    /// <summary>Hertz.</summary>
    double GetRate();
}

/// <summary>
/// The field accepts 0, but the attribute puts the least rate for a run at
/// SoundCheck.LowestFrequency. A rate of 0 would have TimeToCycleCount divide by zero.
/// </summary>
[DoubleFieldDisplay("Value", "Rate", 10, 0, 100000, "Hz")]
[RunsWith(atLeast: SoundCheck.LowestFrequency)]
public sealed class FixedModulationRate : SimpleValueStore<double>, IModulationRate
{
    public double GetRate() => Value;
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Interval, nameof(SetupMethods.GenFreq123))]
[RovingDisplay("Rate", 10, radius: 5, lower: 1, upper: 20, minimum: 0, maximum: 100000, "Hz")]
[DoubleFieldDisplay("RovingRadialFactor", "Rate Roving Radial Factor", 2, 1, 100000, "Hz")]
public sealed class RovingModulationRate : RandomizingDoubleProperty, IModulationRate
{
    public double GetRate() => DoubleValue;
}

[ControlledDisplay("Rate", 10, lowest: 0, highest: 10000, step: 0.5, towards: 0, minimum: 0, maximum: 100000, "Hz")]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 10, 1, 100000)]
public sealed class ControlledModulationRate : ControlledSimpleDoubleProperty, IModulationRate
{
    public double GetRate() => GetValue();

    /// <summary>
    /// The controlled range may reach down to 0, its default lowest value. Such a value is raised
    /// to LowestFrequency, so that a period keeps a finite length; higher values pass unchanged.
    /// </summary>
    protected override double FindPresentable(double value) => Math.Max(value, SoundCheck.LowestFrequency);
}

[PropertyGroupTitle("Modulation Amplitude")]
[PropertyGroupInfo("The amplitude of modulation.")]
public interface IModulationAmplitude : IPropertyGroup
{
    double GetAmplitude();
}

[DoubleFieldDisplay("Value", "Amplitude", 0.5, 0, 2)]
public sealed class FixedModulationAmplitude : SimpleValueStore<double>, IModulationAmplitude
{
    public double GetAmplitude() => Value;
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Interval, nameof(SetupMethods.GenFreq123))]
[RovingDisplay("Amplitude", 0.5, radius: 1, lower: 0, upper: 1, minimum: 0, maximum: 2)]
[DoubleFieldDisplay("RovingRadialFactor", "Amplitude Roving Radial Factor", 2, 1, 10000)]
public sealed class RovingModulationAmplitude : RandomizingDoubleProperty, IModulationAmplitude
{
    public double GetAmplitude() => DoubleValue;
}

[ControlledDisplay("Amplitude", 0.5, lowest: 0, highest: 1, step: 0.125, towards: 0, minimum: 0, maximum: 2)]
[DoubleFieldDisplay("BaseStepSize", "Base Step Size", 0.125, 0, 1)]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 10, 1, 100)]
[DoubleFieldDisplay("BaseMajorFactor", "Base Major Factor", 2, 1, 100)]
public sealed class ControlledModulationAmplitude : ControlledSimpleDoubleProperty, IModulationAmplitude
{
    public double GetAmplitude() => GetValue();
}

[PropertyGroupTitle("Modulator Feature")]
[PropertyGroupInfo("Optional modulation features.")]
public interface IModulatorFeature : IPropertyGroup
{
    IQuarlStream ApplyModulator(IQuarlStream inputStream, IAmplitudeModulator modulator);
}

[PropertyChoiceTitle("Standard Modulator")]
[PropertyChoiceInfo("Amplitude modulation with no additional features")]
public sealed class StandardModulator : StimulusPropertyGroup, IModulatorFeature
{
    /// <summary>
    /// One envelope goes over the whole stream, whatever its number of channels, so the ears are
    /// modulated alike.
    /// </summary>
    public IQuarlStream ApplyModulator(IQuarlStream inputStream, IAmplitudeModulator modulator) =>
        inputStream.ApplyEnvelope(modulator.GetEnvelope());
}

[PropertyChoiceTitle("Interaural Inversion")]
[PropertyChoiceInfo("Amplitude modulation which interaurally flips sign after a specified number of cycles")]
public sealed class InterauralInversionModulator : StimulusPropertyGroup, IModulatorFeature
{
    [AppendSelection(typeof(FixedPreInversionPeriods), typeof(RovingPreInversionPeriods), typeof(ControlledPreInversionPeriods))]
    public IPreInversionPeriods PreInversionPeriods { get; set; } = null!;

    [PropertyGroupTitle("Inverted Ear")]
    [PropertyGroupInfo("The ear whose modulation is turned around.")]
    [AppendSelection(typeof(LeftLeadingEar), typeof(RightLeadingEar), typeof(ReducedRandomLeadingEar))]
    public ILeadingEar InvertedEar { get; set; } = null!;

    public IQuarlStream ApplyModulator(IQuarlStream inputStream, IAmplitudeModulator modulator)
    {
        // The steps below know a left and a right ear and no more, so wider streams are refused
        // before anything is forked or split.
        if (inputStream.Channels > 2) throw this.Refuse("Cannot handle 3+ channel streams");
        // A mono stream is forked, which gives both ears the same sound. A stereo stream is split,
        // so that each ear keeps its own channel.
        var left = inputStream.Channels == 1 ? inputStream.Fork(out var right) : inputStream.Split(out right);
        // The other ear gets an envelope from a second call and not this one, because the two are
        // read by separate streams.
        var steady = modulator.GetEnvelope();
        // The factor is 1 for the chosen number of periods and -1 from then on, without an end.
        // With 10 periods at 10 Hz the sign turns after 1 second. Counting whole periods puts the
        // turn where the sine and the negative cosine are at zero, so there the envelope doesn't
        // jump.
        var inverted = new EnvelopeMultiplier(
            new EnvelopeConcatenator(
                new ConstantEnvelope(1, modulator.TimeToCycleCount(PreInversionPeriods.GetPeriodCount())), new ConstantEnvelope(-1)),
            modulator.GetEnvelope());
        // The inverted envelope goes to the chosen ear and the steady one to the other. Left is
        // the first argument in both cases: swapping the streams instead of the envelopes would
        // swap the ears of a stereo sound.
        return InvertedEar.Channel() == AudioChannel.Left
            ? new StreamMergeFilter(left.ApplyEnvelope(inverted), right.ApplyEnvelope(steady))
            : new StreamMergeFilter(left.ApplyEnvelope(steady), right.ApplyEnvelope(inverted));
    }
}

[PropertyGroupTitle("Pre-Inversion Periods")]
[PropertyGroupInfo("The number of full modulator periods prior to interaural inversion.")]
public interface IPreInversionPeriods : IPropertyGroup
{
    int GetPeriodCount();
}

[IntFieldDisplay("Value", "Cycles", 10, 0, 100000, "cycles")]
public sealed class FixedPreInversionPeriods : SimpleValueStore<int>, IPreInversionPeriods
{
    public int GetPeriodCount() => Value;
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Interval, nameof(SetupMethods.GenFreq123))]
[RovingIntDisplay("Cycles", 10, radius: 5, lower: 5, upper: 15, minimum: 0, maximum: 100000, "cycles")]
public sealed class RovingPreInversionPeriods : RandomizingIntProperty, IPreInversionPeriods
{
    /// <summary>
    /// A random draw can fall below zero where the centre is small and the radius large. A draw of
    /// -2 counts as 0, since a negative count would give the envelope a negative duration.
    /// </summary>
    public int GetPeriodCount() => Math.Max(0, IntValue);
}

[IntFieldDisplay("BaseValue", "Base Cycles", 10, 0, 100000, "cycles")]
[IntFieldDisplay("Min", "Minimum Cycles", 0, 0, 100000, "cycles")]
[IntFieldDisplay("Max", "Maximum Cycles", 1000, 0, 100000, "cycles")]
[IntFieldDisplay("BaseStepSize", "Base Step Size", 1, 0, 100000, "cycles")]
public sealed class ControlledPreInversionPeriods : ControlledSimpleIntProperty, IPreInversionPeriods
{
    public int GetPeriodCount() => GetValue();
}
