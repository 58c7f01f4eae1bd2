/*
 * Renders pairs of short clicks made from one carrier: either a click at one ear and then at the
 * other, or two clicks in succession on chosen channels. Each stimulus holds settings and makes a
 * renderer, whose BuildBuffer turns them into a width, a delay between the peaks and two channels.
 * Both renderers end in Clicks.Pair, which fetches two matching carriers, shapes each with a
 * Gaussian envelope and mixes them. The setting types store, draw or control one value each;
 * durations and delays are entered in milliseconds and leave their getters in seconds.
 */
using Quarl.Audio;
using Quarl.Audio.Envelopes;
using Quarl.Audio.Extensions;
using Quarl.Parameters;

namespace Brisel.Stimuli;

/// <summary>A click at one ear, and the same click later at the other.</summary>
[PropertyChoiceTitle("Single Dichotic Click", "SingleDichoticClick")]
[PropertyChoiceInfo("A click at one ear, and the same click later at the other.")]
public sealed class SingleClickStimulus : StimulusBase
{
    [AppendSelection(typeof(FixedSingleClickPresentation), typeof(RandomizedSingleClickPresentation))]
    public ISingleClickPresentationOptions PresentationOptions { get; set; } = null!;

    [AppendSelection(typeof(FixedClickDuration), typeof(RovingClickDuration), typeof(ControlledClickDuration))]
    public IClickDuration ClickDuration { get; set; } = null!;

    [AppendSelection(typeof(FixedInterAuralDelay), typeof(RovingInterAuralDelay), typeof(ControlledInterAuralDelay))]
    public IInterAuralDelay InterAuralDelay { get; set; } = null!;

    /// <summary>
    /// A kind added here must report a CarrierScheme that Clicks.GetCarriers has a case for, or
    /// building the sound throws.
    /// </summary>
    [AppendSelection(
        typeof(FixedSingleToneCarrierComposition), typeof(RovingSingleToneCarrierComposition), typeof(NoiseCarrierComposition),
        typeof(WhiteNoiseCarrierComposition), typeof(FixedHarmonicComplexCarrierComposition), typeof(RovingHarmonicComplexCarrierComposition))]
    public ICarrierComposition CarrierComposition { get; set; } = null!;

    /// <summary>
    /// The renderer keeps this stimulus and not a copy of its settings, so a change made here shows
    /// in the next buffer that is built.
    /// </summary>
    public override SoundBase ConstructSound() => new SingleClickRenderer(this);
}

internal sealed class SingleClickRenderer(SingleClickStimulus stimulus) : SoundBase(stimulus)
{
    protected override IQuarlStream BuildBuffer(bool target, int index)
    {
        // Read once and flipped for the second click, so both channels come from the same decision
        // of chance.
        var leading = stimulus.PresentationOptions.GetLeadingAudioChannel();
        return Clicks.Pair(
            stimulus.CarrierComposition, target, stimulus.ClickDuration.GetDuration(target), stimulus.InterAuralDelay.GetDelay(target),
            leading, leading.Flip());
    }
}

/// <summary>Two clicks, one after the end of the other.</summary>
[PropertyChoiceTitle("Sequential Clicks", "SequentialClicks")]
[PropertyChoiceInfo("Two clicks, one after the other.")]
public sealed class SequentialClicksStimulus : StimulusBase
{
    [AppendSelection(typeof(FixedDoubleClickPresentation), typeof(RandomizedDoubleClickPresentation))]
    public IDoubleClickPresentationOptions PresentationOptions { get; set; } = null!;

    [AppendSelection(typeof(FixedClickDuration), typeof(RovingClickDuration), typeof(ControlledClickDuration))]
    public IClickDuration ClickDuration { get; set; } = null!;

    [AppendSelection(typeof(FixedInterClickDelay), typeof(RovingInterClickDelay), typeof(ControlledInterClickDelay))]
    public IInterClickDelay InterClickDelay { get; set; } = null!;

    /// <summary>
    /// The same kinds as for the single click, since both stimuli render through Clicks.Pair.
    /// </summary>
    [AppendSelection(
        typeof(FixedSingleToneCarrierComposition), typeof(RovingSingleToneCarrierComposition), typeof(NoiseCarrierComposition),
        typeof(WhiteNoiseCarrierComposition), typeof(FixedHarmonicComplexCarrierComposition), typeof(RovingHarmonicComplexCarrierComposition))]
    public ICarrierComposition CarrierComposition { get; set; } = null!;

    public override SoundBase ConstructSound() => new SequentialClicksRenderer(this);
}

internal sealed class SequentialClicksRenderer(SequentialClicksStimulus stimulus) : SoundBase(stimulus)
{
    protected override IQuarlStream BuildBuffer(bool target, int index)
    {
        var (first, second) = stimulus.PresentationOptions.GetAudioChannels();
        var width = stimulus.ClickDuration.GetDuration(target);
        // Pair wants the time from peak to peak, but the setting is the silence between the
        // clicks, so one width is added. A width of 4 ms and a silence of 10 ms put the peaks 14
        // ms apart; a silence of 0 still leaves them 4 ms apart.
        return Clicks.Pair(stimulus.CarrierComposition, target, width, width + stimulus.InterClickDelay.GetDelay(target), first, second);
    }
}

/// <summary>Clicks are short pieces of a carrier under a Gaussian envelope.</summary>
internal static class Clicks
{
    /// <summary>Two clicks of the same carrier.</summary>
    /// <param name="width">Seconds of each.</param>
    /// <param name="delay">Seconds from one peak to the other.</param>
    public static IQuarlStream Pair(
        ICarrierComposition carrier, bool target, double width, double delay, AudioChannel first, AudioChannel second)
    {
        // The middle between the peaks lies on a frame, so neither ear is favoured.
        var middle = (width + delay) / 2 * StimulusBase.SamplingRate;
        var peak = width / 2 + (middle - Math.Floor(middle)) / StimulusBase.SamplingRate;
        // The second peak comes exactly one delay after the first. With a delay of 0 the two
        // coincide, and the clicks differ only in their channels.
        var (one, other) = GetCarriers(carrier, target, peak, peak + delay, width);
        // Each click is put on its channel before the mix, so two clicks on the same channel add
        // up there, while clicks at different ears stay apart.
        return Click(one, width, peak).SelectiveUpChannel(first).AddWith(Click(other, width, peak + delay).SelectiveUpChannel(second));
    }

    /// <summary>The carrier twice, each time at the same place in its wave when the peak comes, and long enough for the click around that.</summary>
    private static (IQuarlStream One, IQuarlStream Other) GetCarriers(
        ICarrierComposition carrier, bool target, double peak, double otherPeak, double width)
    {
        // Each case asks the carrier for its sound once and derives both clicks from that. Asking
        // twice could give a randomized carrier two different sounds.
        switch (carrier.CarrierScheme)
        {
            case CarrierScheme.Tone:
                var tone = carrier.GetCarrierTone(target);
                return (Aligned(peak), Aligned(otherPeak));

                // The starting phase is chosen so that the phase at the peak is a quarter turn,
                // the crest of a sine. For 250 Hz and a peak at 2 ms, the wave makes half a turn
                // until then, so it starts at minus a quarter turn. The stream runs on for one
                // width after the peak.
                IQuarlStream Aligned(double time) =>
                    carrier.GetWaveform().GetStream(tone.WithNewPhase(Math.PI / 2 - 2 * Math.PI * tone.Frequency * time), time + width);
            case CarrierScheme.ToneCollection:
                // Copied into an array because the sequence may be drawn while it is enumerated,
                // as in SpreadCarrier. Both clicks enumerate it, and without the copy each would
                // get its own strengths and phases.
                ComplexCarrierTone[] tones = [.. carrier.GetCarrierTones(target)];
                return (Shifted(peak), Shifted(otherPeak));

                // Moves the beginning of each tone to the peak, so the tones meet there with the
                // phases that they were drawn with, in both clicks alike.
                IQuarlStream Shifted(double time) => carrier.GetWaveform().GetStream(tones.Select(tone => tone.TimeShift(-time)), time + width);
            case CarrierScheme.Stream:
                // A stream can't be given a new phase, so one recording is forked and one copy is
                // moved. With peaks at 2 and 12 ms and a width of 4 ms, 16 ms are requested; the
                // first click's copy is moved by 10 ms, so that both have the same piece of noise
                // under their peaks. The length covers the later click and also the moved copy.
                var stream = carrier.GetCarrierStream(target, otherPeak + width).Fork(out var copy);
                return (stream.TimeShift(otherPeak - peak), copy);
            default:
                // Reached by a scheme that has no case above. A new scheme needs one that lines up
                // both peaks.
                throw new NotSupportedException($"Unexpected CarrierScheme: {carrier.CarrierScheme}");
        }
    }

    /// <summary>
    /// The peak time counts from the start of the carrier. Both carriers start at 0, so the later
    /// click is late only because its envelope peaks later, and its carrier has to be longer.
    /// </summary>
    private static IQuarlStream Click(IQuarlStream carrier, double width, double peak) =>
        carrier.ApplyEnvelope(new GaussianEnvelope(gaussianWidth: width, peakTime: peak));
}

[PropertyGroupTitle("Leading Channel")]
[PropertyGroupInfo("The ear that hears the click first.")]
public interface ISingleClickPresentationOptions : IPropertyGroup
{
    AudioChannel GetLeadingAudioChannel();
}

[EnumDropdownDisplay("Value", "Leading Channel", AudioChannel.Left, nameof(SetupMethods.AudioChannelLRPresentationNames))]
public sealed class FixedSingleClickPresentation : SimpleValueStore<AudioChannel>, ISingleClickPresentationOptions
{
    public AudioChannel GetLeadingAudioChannel() => Value;
}

[PropertyChoiceTitle("Randomized")]
[PropertyChoiceInfo("Chance decides anew.")]
[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq123))]
public sealed class RandomizedSingleClickPresentation : RandomizingProperty<AudioChannel>, ISingleClickPresentationOptions
{
    public AudioChannel GetLeadingAudioChannel() => Current;

    /// <summary>
    /// Next(2) gives 0 or 1, which is cast straight to the enum. The draw therefore depends on
    /// which channels have these two numbers, and renumbering AudioChannel would change it.
    /// </summary>
    public override AudioChannel GetRandomValue() => (AudioChannel)Randomizer.Next(2);
}

/// <summary>Where the second click is heard.</summary>
public enum FollowingChannelBehavior
{
    Same = 0,
    Opposite = 1,
    Both = 2,
}

[PropertyGroupTitle("Channel Options")]
[PropertyGroupInfo("Which ear hears which of the clicks.")]
public interface IDoubleClickPresentationOptions : IPropertyGroup
{
    (AudioChannel First, AudioChannel Second) GetAudioChannels();

    /// <summary>
    /// Works out the second channel from the first, so the relation holds even when the first is
    /// drawn by chance. Same, and any value that isn't listed, repeats the first channel; with Left
    /// and Both, the second click is heard at both ears.
    /// </summary>
    internal static (AudioChannel First, AudioChannel Second) Follow(AudioChannel first, FollowingChannelBehavior following) =>
        (first, following switch
        {
            FollowingChannelBehavior.Both => AudioChannel.Both,
            FollowingChannelBehavior.Opposite => first.Flip(),
            _ => first,
        });

    /// <summary>
    /// The label of each choice is the name of the enum member, so renaming a member changes what
    /// the operator reads.
    /// </summary>
    internal static IEnumerable<ValueNamePair> FollowingChannels() =>
        Enum.GetValues<FollowingChannelBehavior>().Select(behavior => new ValueNamePair(behavior, $"{behavior}"));
}

[PropertyChoiceTitle("Fixed Channels")]
[PropertyChoiceInfo("The clicks always come to the same ears.")]
public sealed class FixedDoubleClickPresentation : StimulusPropertyGroup, IDoubleClickPresentationOptions
{
    [EnumDropdownDisplay("Leading Click Channel", AudioChannel.Left, nameof(SetupMethods.AudioChannelLRBPresentationNames))]
    [FieldInfo("Which ear hears the first click.")]
    public AudioChannel LeadingChannel { get; set; }

    [EnumDropdownDisplay("Following Click Channel", FollowingChannelBehavior.Same, nameof(FollowingChannels))]
    [FieldInfo("Which ear hears the second click.")]
    public FollowingChannelBehavior FollowingChannel { get; set; }

    public (AudioChannel First, AudioChannel Second) GetAudioChannels() =>
        IDoubleClickPresentationOptions.Follow(LeadingChannel, FollowingChannel);

    /// <summary>
    /// The dropdown attribute refers to this method by name only, and nameof needs a member of this
    /// class, as static members of an interface aren't inherited. It looks uncalled, but must stay.
    /// </summary>
    private static IEnumerable<ValueNamePair> FollowingChannels() => IDoubleClickPresentationOptions.FollowingChannels();
}

[PropertyChoiceTitle("Randomized Leading Channel")]
[PropertyChoiceInfo("Chance decides which ear comes first.")]
[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq123))]
public sealed class RandomizedDoubleClickPresentation : RandomizingProperty<AudioChannel>, IDoubleClickPresentationOptions
{
    [EnumDropdownDisplay("Following Click Channel", FollowingChannelBehavior.Same, nameof(FollowingChannels))]
    [FieldInfo("Which ear hears the second click.")]
    public FollowingChannelBehavior FollowingChannel { get; set; }

    /// <summary>
    /// Chance decides only the first channel. The second is worked out from it on each call, so
    /// Opposite stays opposite whichever ear leads.
    /// </summary>
    public (AudioChannel First, AudioChannel Second) GetAudioChannels() => IDoubleClickPresentationOptions.Follow(Current, FollowingChannel);

    public override AudioChannel GetRandomValue() => (AudioChannel)Randomizer.Next(2);

    /// <summary>
    /// Needed by name for the dropdown, as in FixedDoubleClickPresentation.
    /// </summary>
    private static IEnumerable<ValueNamePair> FollowingChannels() => IDoubleClickPresentationOptions.FollowingChannels();
}

/// <summary>People enter milliseconds.</summary>
[PropertyGroupTitle("Click Duration", "ClickDuration")]
[PropertyGroupInfo("How long a click lasts.")]
public interface IClickDuration : IPropertyGroup
{
    /// <summary>Seconds.</summary>
    double GetDuration(bool target);
}

[DoubleFieldDisplay("Value", "Click Duration", 4, 0, 10000, "ms")]
[DoubleFieldDisplay("StandardValue", "Standard Click Duration", 4, 0, 10000, "ms")]
public sealed class FixedClickDuration : SimpleDoubleValueStore, IClickDuration, IVerifiedGroup
{
    /// <summary>
    /// Takes the value for this kind of interval and turns milliseconds into seconds: 4 becomes
    /// 0.004.
    /// </summary>
    public double GetDuration(bool target) => GetValue(target) * 0.001;

    /// <summary>
    /// A length of 0 is reported only when this is the sole stimulus of the collection, is heard in
    /// the target and takes no script variables. Beside other sounds, a click of no length is
    /// accepted.
    /// </summary>
    public SettingsFault? FindFault() => this.FindEmptiness("Click Duration", Value);
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq0123))]
[RovingDisplay("Click Duration", 4, radius: 2, lower: 2, upper: 6, minimum: 0, maximum: 10000, "ms")]
public sealed class RovingClickDuration : RandomizingDoubleProperty, IClickDuration
{
    /// <summary>
    /// GetDrawnDuration throws when the draw is below 0 ms or above ten minutes, so a wide rove
    /// stops the build instead of being cut to fit.
    /// </summary>
    public double GetDuration(bool target) => this.GetDrawnDuration() * 0.001;
}

[ControlledDisplay("Click Duration", 4, lowest: 0, highest: 20, step: 2, towards: 0, minimum: 0, maximum: 10000, "ms", Standard = 4)]
[DoubleFieldDisplay("BaseMajorFactor", "Base Major Factor", 2, 1, 100)]
public sealed class ControlledClickDuration : ControlledTargetDuration, IClickDuration
{
    public double GetDuration(bool target) => GetValue(target) * 0.001;
}

/// <summary>People enter milliseconds.</summary>
[PropertyGroupTitle("InterAural Time Delay")]
[PropertyGroupInfo("How much later the second ear hears the click.")]
public interface IInterAuralDelay : IPropertyGroup
{
    /// <summary>Seconds.</summary>
    double GetDelay(bool target);
}

[DoubleFieldDisplay("Value", "ITD", 0, 0, 10000, "ms")]
[DoubleFieldDisplay("StandardValue", "Standard ITD", 0, 0, 10000, "ms")]
public sealed class FixedInterAuralDelay : SimpleDoubleValueStore, IInterAuralDelay
{
    /// <summary>
    /// With 0, the default for target and standard, both ears hear the click at the same moment.
    /// </summary>
    public double GetDelay(bool target) => GetValue(target) * 0.001;
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq123))]
[RovingDisplay("ITD", 10, radius: 10, lower: 0, upper: 20, minimum: 0, maximum: 10000, "ms")]
public sealed class RovingInterAuralDelay : RandomizingDoubleProperty, IInterAuralDelay
{
    /// <summary>
    /// Unlike a click duration, a draw below 0 isn't refused but counts as 0: a draw of -3 ms makes
    /// the clicks coincide. A negative delay would swap the ears and contradict the leading
    /// channel.
    /// </summary>
    public double GetDelay(bool target) => Math.Max(0, DoubleValue) * 0.001;
}

[ControlledDisplay("ITD", 20, lowest: 0, highest: 100, step: 2, towards: 0, minimum: 0, maximum: 10000, "ms", Standard = 0)]
[DoubleFieldDisplay("BaseMajorFactor", "Base Major Factor", 2, 1, 10000)]
public sealed class ControlledInterAuralDelay : ControlledDoubleProperty, IInterAuralDelay
{
    /// <summary>
    /// The standard value is 0 by default, so the clicks of a standard coincide while the procedure
    /// varies the delay of the target.
    /// </summary>
    public double GetDelay(bool target) => GetValue(target) * 0.001;
}

/// <summary>The silence between two clicks. People enter milliseconds.</summary>
[PropertyGroupTitle("InterClick Delay")]
[PropertyGroupInfo("The silence between the two clicks.")]
public interface IInterClickDelay : IPropertyGroup
{
    /// <summary>Seconds.</summary>
    double GetDelay(bool target);
}

[DoubleFieldDisplay("Value", "InterClick Delay", 0, 0, 10000, "ms")]
[DoubleFieldDisplay("StandardValue", "Standard InterClick Delay", 0, 0, 10000, "ms")]
public sealed class FixedInterClickDelay : SimpleDoubleValueStore, IInterClickDelay
{
    /// <summary>
    /// Doesn't include the click itself; SequentialClicksRenderer adds the width.
    /// </summary>
    public double GetDelay(bool target) => GetValue(target) * 0.001;
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq123))]
[RovingDisplay("InterClick Delay", 10, radius: 10, lower: 0, upper: 20, minimum: 0, maximum: 10000, "ms")]
public sealed class RovingInterClickDelay : RandomizingDoubleProperty, IInterClickDelay
{
    /// <summary>
    /// A draw below 0 counts as 0, so the second click never starts before the first has run its
    /// width.
    /// </summary>
    public double GetDelay(bool target) => Math.Max(0, DoubleValue) * 0.001;
}

[ControlledDisplay("InterClick Delay", 20, lowest: 0, highest: 100, step: 2, towards: 0, minimum: 0, maximum: 10000, "ms", Standard = 0)]
[DoubleFieldDisplay("BaseMajorFactor", "Base Major Factor", 2, 1, 10000)]
public sealed class ControlledInterClickDelay : ControlledDoubleProperty, IInterClickDelay
{
    /// <summary>
    /// The default standard of 0 means no silence, not one click: the peaks are still one width
    /// apart.
    /// </summary>
    public double GetDelay(bool target) => GetValue(target) * 0.001;
}
