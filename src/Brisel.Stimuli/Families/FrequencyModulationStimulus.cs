/*
 * Builds tones whose frequencies swing around their middle, with a separate choice of swing for
 * each ear. The renderer sums the carrier once as complex samples. For each ear it then turns the
 * phase of these samples back and forth and keeps the real part, so the ears differ only in their
 * swing. The presentation group says what each ear gets, and the rate and range groups together
 * set how far and how fast the phase moves.
 */
using Quarl.Audio;
using Quarl.Audio.Synthesis;
using Quarl.Mathematics;
using Quarl.Parameters;

namespace Brisel.Stimuli;

/// <summary>Tones whose frequencies swing, differently at each ear.</summary>
[PropertyChoiceTitle("Frequency Modulation", "FM")]
[PropertyChoiceInfo("Tones whose frequencies swing, differently at each ear.")]
public sealed class FrequencyModulationStimulus : StimulusBase
{
    [AppendSelection(typeof(FixedStimulusDuration), typeof(RovingStimulusDuration), typeof(ControlledStimulusDuration))]
    public IStimulusDuration StimulusDuration { get; set; } = null!;

    [AppendSelection(typeof(OneEarFixedModulation), typeof(OneEarRandomizedModulation), typeof(BothEarsModulation))]
    public IModulationPresentation ModulationPresentation { get; set; } = null!;

    [AppendSelection(
        typeof(FixedFrequencyModulationRate), typeof(RovingFrequencyModulationRate), typeof(ControlledFrequencyModulationRate))]
    public IFrequencyModulationRate FrequencyModulationRate { get; set; } = null!;

    [AppendSelection(
        typeof(FixedFrequencyModulationRange), typeof(RovingFrequencyModulationRange), typeof(ControlledFrequencyModulationRange))]
    public IFrequencyModulationRange FrequencyModulationRange { get; set; } = null!;

    [AppendSelection(
        typeof(FixedSingleToneCarrierDistribution), typeof(RovingSingleToneCarrierDistribution), typeof(BandCarrierDistribution),
        typeof(NoiseCarrierDistribution), typeof(FixedHarmonicComplexCarrierDistribution), typeof(RovingHarmonicComplexCarrierDistribution))]
    public ICarrierDistribution CarrierDistribution { get; set; } = null!;

    public override SoundBase ConstructSound() => new FrequencyModulationRenderer(this);
}

internal sealed class FrequencyModulationRenderer(FrequencyModulationStimulus stimulus) : SoundBase(stimulus)
{
    protected override IQuarlStream BuildBuffer(bool target, int index)
    {
        // The cast drops the fraction, and the added 1 leaves at least one sample for a duration
        // of 0. At 44100 samples a second, 0.5 s would give 22051. Silence and tones use the same
        // number, so both ears are equally long.
        var frames = (int)(stimulus.StimulusDuration.GetStimulusDuration(target) * SamplingRate + 1);
        var (left, right) = stimulus.ModulationPresentation.GetBehavior();
        // In a standard interval both swings come from the standard's values, so an ear that is
        // Modulated then hears the standard swing.
        var (standard, modulated) = (Swing.Of(stimulus, target: false), Swing.Of(stimulus, target));
        // One carrier serves both ears. Summing it once for each ear could give them different
        // tones wherever the carrier is drawn by chance. Apply only reads it, so the order of the
        // ears doesn't matter.
        var carrier = BentTones.Sum(stimulus.CarrierDistribution.GetCarrierTones(target), frames);
        return new InterlacingAudioClip(Render(left), Render(right));

        // A negative Index mirrors the swing: with -10 instead of 10 the frequencies fall at the
        // moments when they would have risen, at the same rate and over the same range.
        float[] Render(FMBehavior behavior) => behavior switch
        {
            FMBehavior.Silence => new float[frames],
            FMBehavior.Reference => standard.Apply(carrier),
            FMBehavior.Modulated => modulated.Apply(carrier),
            // Standards swing the same way at both ears.
            FMBehavior.InverseModulated => (target ? modulated with { Index = -modulated.Index } : standard).Apply(carrier),
            _ => throw new ArgumentException($"Unexpected FMBehavior: {behavior}"),
        };
    }

    /// <param name="Index">How far the phase swings, in radians.</param>
    /// <param name="Rate">Hertz.</param>
    private sealed record Swing(double Index, double Rate)
    {
        /// <summary>
        /// Reads the rate and the range for a target or a standard, and turns them into a swing of
        /// the phase.
        /// </summary>
        public static Swing Of(FrequencyModulationStimulus stimulus, bool target)
        {
            var rate = stimulus.FrequencyModulationRate.GetFrequencyModulationRate(target);
            var range = stimulus.FrequencyModulationRange.GetFrequencyModulationRange(target);
            // The frequency is the slope of the phase, so dividing by the rate makes it move by
            // exactly the range. A range of 20 Hz at 2 Hz gives an index of 10 radians, and a tone
            // of 440 Hz then moves between 420 and 460 Hz. A rate of 0 means no swing. Dividing by
            // it would give infinity, and infinity times 0 in Apply isn't a number.
            return rate == 0 ? new(0, 0) : new(range / rate, rate);
        }

        /// <summary>The frequencies begin at their middle, and rise first.</summary>
        public float[] Apply(Complex64[] carrier)
        {
            var samples = new float[carrier.Length];
            for (var i = 0; i < samples.Length; i++)
            {
                // The phase starts at 0, so the first sample of the carrier is unchanged. With an
                // index of 10 and a rate of 2 Hz it reaches 20 radians after 0.25 s and is back at
                // 0 after 0.5 s. The slope is zero at both points, which is where the frequencies
                // pass their middle.
                var phase = Index * (1 - Math.Cos(2 * Math.PI * Rate * i / SamplingRate));
                // Turning a complex sample shifts all tones in it by the same number of hertz, not
                // by the same ratio. With a range of 20 Hz, tones of 200 and 400 Hz both move by
                // 20 Hz up and down.
                samples[i] = (float)carrier[i].Rotation(phase).Real;
            }
            return samples;
        }
    }
}

/// <summary>What an ear hears.</summary>
public enum FMBehavior
{
    Silence = 0,

    /// <summary>The standard in every interval.</summary>
    Reference = 1,

    /// <summary>
    /// The swing of the interval's own values: those of the target in a target, and those of the
    /// standard in a standard.
    /// </summary>
    Modulated = 2,

    /// <summary>The frequencies fall while those of the other ear rise.</summary>
    InverseModulated = 3,
}

public enum FMBothEarsModulation
{
    Diotic = 0,
    Inverted = 1,
}

public enum FMOtherEar
{
    Reference = 0,
    Silence = 1,
}

[PropertyGroupTitle("Modulation Presentation")]
[PropertyGroupInfo("Which ears hear the frequencies swing.")]
public interface IModulationPresentation : IPropertyGroup
{
    (FMBehavior Left, FMBehavior Right) GetBehavior();

    /// <summary>
    /// Only Left and Silence are tested for. Any other channel puts the swing at the right ear, and
    /// any other choice for the other ear gives it the reference. Left with Silence returns
    /// (Modulated, Silence).
    /// </summary>
    internal static (FMBehavior Left, FMBehavior Right) OneEar(AudioChannel modulated, FMOtherEar otherEar)
    {
        var other = otherEar == FMOtherEar.Silence ? FMBehavior.Silence : FMBehavior.Reference;
        return modulated == AudioChannel.Left ? (FMBehavior.Modulated, other) : (other, FMBehavior.Modulated);
    }

    internal static List<ValueNamePair> OtherEars() => [new(FMOtherEar.Reference, "Reference"), new(FMOtherEar.Silence, "Silence")];
}

[PropertyChoiceTitle("Fixed Lateralization")]
[PropertyChoiceInfo("One ear hears the swing, always the same.")]
public sealed class OneEarFixedModulation : StimulusPropertyGroup, IModulationPresentation
{
    [EnumDropdownDisplay("ModulationLateralization", "Modulation Lateralization", AudioChannel.Left, nameof(Ears))]
    [FieldInfo("Which ear hears the swing.")]
    public AudioChannel TargetChannel { get; set; }

    [EnumDropdownDisplay("Contralateral", "Contralateral Presentation", FMOtherEar.Reference, nameof(OtherEars))]
    [FieldInfo("What the other ear hears: the tone without a swing, or nothing.")]
    public FMOtherEar OtherEar { get; set; }

    public (FMBehavior Left, FMBehavior Right) GetBehavior() => IModulationPresentation.OneEar(TargetChannel, OtherEar);

    /// <summary>
    /// Offers only the first two channel names, because OneEar gives the swing to one ear and would
    /// treat a third choice as the right one.
    /// </summary>
    private static IEnumerable<ValueNamePair> Ears() => SetupMethods.AudioChannelPresentationNames().Take(2);

    private static List<ValueNamePair> OtherEars() => IModulationPresentation.OtherEars();
}

[PropertyChoiceTitle("Randomized Lateralization")]
[PropertyChoiceInfo("One ear hears the swing, and chance decides which.")]
[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq123))]
public sealed class OneEarRandomizedModulation : RandomizingProperty<AudioChannel>, IModulationPresentation
{
    [EnumDropdownDisplay("Contralateral", "Contralateral Presentation", FMOtherEar.Reference, nameof(OtherEars))]
    [FieldInfo("What the other ear hears: the tone without a swing, or nothing.")]
    public FMOtherEar OtherEar { get; set; }

    /// <summary>
    /// Current holds the drawn ear, which can change as often as the generation frequency says. The
    /// choice for the other ear is fixed.
    /// </summary>
    public (FMBehavior Left, FMBehavior Right) GetBehavior() => IModulationPresentation.OneEar(Current, OtherEar);

    /// <summary>
    /// Draws 0 or 1 with equal chance. The cast relies on these being the numbers of the two single
    /// ears in AudioChannel.
    /// </summary>
    public override AudioChannel GetRandomValue() => (AudioChannel)Randomizer.Next(2);

    private static List<ValueNamePair> OtherEars() => IModulationPresentation.OtherEars();
}

[PropertyChoiceTitle("Binaural")]
[PropertyChoiceInfo("Both ears hear the swing.")]
public sealed class BothEarsModulation : StimulusPropertyGroup, IModulationPresentation
{
    [EnumDropdownDisplay("FMBothBehavior", "Binaural Presentation", FMBothEarsModulation.Inverted, nameof(Behaviors))]
    [FieldInfo("Diotic: both ears hear the same. Inverted: one goes up while the other goes down.")]
    public FMBothEarsModulation Behavior { get; set; }

    /// <summary>
    /// The left ear always gets the plain swing, and only the right one is inverted. In a standard
    /// interval the renderer gives both ears the same swing, even for Inverted.
    /// </summary>
    public (FMBehavior Left, FMBehavior Right) GetBehavior() =>
        (FMBehavior.Modulated, Behavior == FMBothEarsModulation.Diotic ? FMBehavior.Modulated : FMBehavior.InverseModulated);

    private static List<ValueNamePair> Behaviors() =>
        [new(FMBothEarsModulation.Inverted, "Inverted"), new(FMBothEarsModulation.Diotic, "Diotic")];
}

[PropertyGroupTitle("Frequency Modulation Rate", "FMRate")]
[PropertyGroupInfo("How often the frequencies swing in a second.")]
public interface IFrequencyModulationRate : IPropertyGroup
{
    /// <summary>Hertz.</summary>
    double GetFrequencyModulationRate(bool target);
}

[DoubleFieldDisplay("Value", "Modulation Rate", 2, 0, 100000, "Hz")]
[DoubleFieldDisplay("StandardValue", "Standard Modulation Rate", 2, 0, 100000, "Hz")]
public sealed class FixedFrequencyModulationRate : SimpleDoubleValueStore, IFrequencyModulationRate
{
    /// <summary>
    /// The rate doesn't change how far the frequencies go. With a range of 20 Hz, going from 2 to 4
    /// Hz halves the index from 10 to 5, and the tones still move by 20 Hz.
    /// </summary>
    public double GetFrequencyModulationRate(bool target) => GetValue(target);
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Interval, nameof(SetupMethods.GenFreq123))]
[RovingDisplay("Modulation Rate", 2, radius: 1, lower: 1, upper: 4, minimum: 0, maximum: 100000, "Hz")]
public sealed class RovingFrequencyModulationRate : RandomizingDoubleProperty, IFrequencyModulationRate
{
    /// <summary>
    /// Gives the same rate for target and standard, so the reference and the modulated swing of an
    /// interval move at the same speed.
    /// </summary>
    public double GetFrequencyModulationRate(bool target) => DoubleValue;
}

/// <summary>
/// With a standard of 0, Swing.Of returns no swing at all, and the standard is a steady tone
/// whatever its range is.
/// </summary>
[ControlledDisplay("Modulation Rate", 2, lowest: 0, highest: 10000, step: 2, towards: 0, minimum: 0, maximum: 100000, "Hz", Standard = 0)]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 10, 1, 100000)]
public sealed class ControlledFrequencyModulationRate : ControlledDoubleProperty, IFrequencyModulationRate
{
    public double GetFrequencyModulationRate(bool target) => GetValue(target);
}

/// <summary>How far the frequencies go up and down.</summary>
[PropertyGroupTitle("Frequency Modulation Range", "FMRange")]
[PropertyGroupInfo("How far the frequencies go up and down.")]
public interface IFrequencyModulationRange : IPropertyGroup
{
    /// <summary>Hertz.</summary>
    double GetFrequencyModulationRange(bool target);
}

[DoubleFieldDisplay("Value", "Modulation Range", 20, 0, 100000, "Hz")]
[DoubleFieldDisplay("StandardValue", "Standard Modulation Range", 20, 0, 100000, "Hz")]
public sealed class FixedFrequencyModulationRange : SimpleDoubleValueStore, IFrequencyModulationRange
{
    public double GetFrequencyModulationRange(bool target) => GetValue(target);
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Interval, nameof(SetupMethods.GenFreq123))]
[RovingDisplay("Modulation Range", 20, radius: 10, lower: 10, upper: 40, minimum: 0, maximum: 100000, "Hz")]
public sealed class RovingFrequencyModulationRange : RandomizingDoubleProperty, IFrequencyModulationRange
{
    /// <summary>
    /// Doesn't tell target from standard, so a roving range alone sets neither of them apart.
    /// </summary>
    public double GetFrequencyModulationRange(bool target) => DoubleValue;
}

/// <summary>
/// A standard of 0 gives an index of 0 at any rate, so its phase never moves and the tone stays
/// steady.
/// </summary>
[ControlledDisplay("Modulation Range", 20, lowest: 0, highest: 10000, step: 2, towards: 0, minimum: 0, maximum: 100000, "Hz", Standard = 0)]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 10, 1, 100000)]
public sealed class ControlledFrequencyModulationRange : ControlledDoubleProperty, IFrequencyModulationRange
{
    public double GetFrequencyModulationRange(bool target) => GetValue(target);
}
