/*
 * Turns the settings of a pod stage into one pulsed tone with silence around it. Present reads
 * frequency, cycles and level, builds the tone, and only then asks the timing adjustment for
 * padding, because that depends on the tone's length. FindFault limits the length beforehand, and
 * FindExcess checks a given level against the limits. The padding settings are in seconds, but
 * GetPadding takes and returns milliseconds.
 */
using Brisel.Stimuli;
using Brisel.Stimuli.Synthesized;
using Brisel.Stimuli.Transforms;
using Brisel.Stimuli.Transforms.Audiometry;
using Quarl.Audio;
using Quarl.Data;
using Quarl.Mathematics;
using Quarl.Parameters;

namespace Brisel.Tasks.Psychoacoustic;

/// <summary>What the oscillator of the sound box plays in a trial.</summary>
[PropertyGroupTitle("Oscillator Presentation")]
public interface IPodOscillatorPresentationType : IPropertyGroup
{
    /// <summary>dB HL.</summary>
    double PresentationLevel { get; }

    /// <summary>The tone with the values that its settings have now. One that the box can't play as it should is refused.</summary>
    OscillatorPresentation Present();
}

[PropertyChoiceTitle("Pulsed")]
public sealed class PodOscillatorPulsed : StimulusPropertyGroup, IPodOscillatorPresentationType, ILevelSetter, IVerifiedGroup
{
    [AppendSelection(typeof(FixedFrequency), typeof(Roving123Frequency), typeof(ControlledFrequency))]
    public IFrequency Frequency { get; set; } = null!;

    [AppendSelection(typeof(FixedCycleCount), typeof(RovingCycleCount), typeof(ControlledCycleCount))]
    public ICycleCount CycleCount { get; set; } = null!;

    [IntFieldDisplay("Pulse Present Time", 225, 200, 10000, "ms")]
    [FieldInfo("How long each pulse of the tone lasts. Usually 225 ms.")]
    public int PulsePresentTimeMS { get; set; }
    [DisplayInputFieldKey] public string PulsePresentTimeMSKey { get; set; } = "";

    [IntFieldDisplay("Pulse Mute Time", 225, 200, 10000, "ms")]
    [FieldInfo("How long the silence between two pulses lasts. Usually 225 ms.")]
    public int PulseMuteTimeMS { get; set; }
    [DisplayInputFieldKey] public string PulseMuteTimeMSKey { get; set; } = "";

    [AppendSelection(
        typeof(FixedAudiometricStimulusLevel), typeof(RovingAudiometricStimulusLevel), typeof(ControlledAudiometricStimulusLevel))]
    public IAudiometricStimulusLevel StimulusLevel { get; set; } = null!;

    [EnumDropdownDisplay("Presentation Channel", AudioChannel.Left, nameof(SetupMethods.AudioChannelLRBPresentationNames))]
    [FieldInfo("Which ear hears the tone.")]
    public AudioChannel PresentationChannel { get; set; }
    [DisplayInputFieldKey] public string PresentationChannelKey { get; set; } = "";

    [AppendSelection(typeof(StimulusTimingNoAdjustment), typeof(StimulustTimingPadded))]
    [PropertyGroupInfo("Whether silence belongs to the tone.")]
    public IStimulusTimingAdjustment StimulusTimingAdjustment { get; set; } = null!;

    public double PresentationLevel => StimulusLevel.GetStimulusLevel();

    public SettingsFault? FindFault()
    {
        // A roving count is taken at its upper bound, which gives its longest tone. Any other kind
        // counts as 1 cycle, so only the pulse times are checked for it.
        var most = CycleCount switch { FixedCycleCount count => count.Value, RovingCycleCount count => count.UpperBound, _ => 1 };
        // The cast comes before the product, so a large count can't overflow an int. With 225 +
        // 225 ms, 8000 cycles last exactly the one hour that still passes; 10000 last 1.25 hours
        // and are refused.
        var hours = (double)most * (PulsePresentTimeMS + PulseMuteTimeMS) / Doable.Milliseconds;
        return hours <= 1 ? null : $"The tone would last {hours:0.#} hours. Lower the \"Cycle Count\", or the \"Pulse Present Time\" and the \"Pulse Mute Time\".";
    }

    /// <summary>
    /// Takes the level from the caller instead of StimulusLevel, and leaves out the pulses, which
    /// play no part in this check.
    /// </summary>
    public double FindExcess(double level) =>
        new OscillatorPresentation.Builder(Frequency.GetFrequency()).FindExcess(PresentationChannel, level, StandardSettings.LimitsLevel);

    public OscillatorPresentation Present()
    {
        var tone = new OscillatorPresentation.Builder(Frequency.GetFrequency())
            .Pulse(PulsePresentTimeMS, PulseMuteTimeMS, CycleCount.GetCycleCount())
            .LevelHL(PresentationChannel, PresentationLevel, StandardSettings.LimitsLevel)
            .Build();
        // Padding needs the length of the finished tone, so it can't be part of the chain above;
        // the copy made here differs only in its silence.
        var (leading, trailing) = StimulusTimingAdjustment.GetPadding(tone.DurationMS);
        return tone with { LeadMS = leading, TrailMS = trailing };
    }
}

/// <summary>Silence around the pulses.</summary>
[PropertyGroupTitle("Stimulus Timing Adjustment")]
public interface IStimulusTimingAdjustment : IPropertyGroup
{
    /// <param name="stimulusDuration">Of the pulses, in ms.</param>
    /// <returns>ms.</returns>
    (double Leading, double Trailing) GetPadding(double stimulusDuration);
}

[PropertyChoiceTitle("No Adjustment")]
[PropertyChoiceInfo("The tone begins at once, and nothing follows it.")]
public sealed class StimulusTimingNoAdjustment : StimulusPropertyGroup, IStimulusTimingAdjustment
{
    public (double Leading, double Trailing) GetPadding(double stimulusDuration) => (0, 0);
}

/// <summary>The pulses lie in the middle when there is more time than they and the silence need.</summary>
[PropertyChoiceTitle("Padded")]
[PropertyChoiceInfo("Silence lies before and after the tone.")]
public sealed class StimulustTimingPadded : StimulusPropertyGroup, IStimulusTimingAdjustment
{
    [PropertyGroupTitle("Leading Padding Duration")]
    [AppendSelection(
        typeof(FixedPaddingDuration), typeof(DisabledPaddingDuration), typeof(RovingPaddingDuration), typeof(ControlledPaddingDuration))]
    public IPaddingDuration LeadingPaddingDuration { get; set; } = null!;

    [PropertyGroupTitle("Trailing Padding Duration")]
    [AppendSelection(
        typeof(FixedPaddingDuration), typeof(DisabledPaddingDuration), typeof(RovingPaddingDuration), typeof(ControlledPaddingDuration))]
    public IPaddingDuration TrailingPaddingDuration { get; set; } = null!;

    /// <summary>
    /// The time for silence and pulses together. It can only lengthen the silence, never cut the
    /// pulses.
    /// </summary>
    [AppendSelection(typeof(FixedSimpleStimulusDuration), typeof(RovingStimulusDuration), typeof(ControlledSimpleStimulusDuration))]
    public IStimulusDuration StimulusDuration { get; set; } = null!;

    public (double Leading, double Trailing) GetPadding(double stimulusDuration)
    {
        // Each duration is fetched once and kept, because a roving one may differ at the next
        // call, and the same value has to serve for the spare time and for the result.
        var leading = Conversion.SecondsToMS(LeadingPaddingDuration.GetDuration());
        var trailing = Conversion.SecondsToMS(TrailingPaddingDuration.GetDuration());
        // With 100 ms before, 2025 ms of pulses, 300 ms after and 3000 ms in all, 575 ms are
        // spare; each side gets 287.5, which makes 387.5 and 587.5. With 2000 ms in all the
        // difference is negative, so spare is 0 and the whole lasts 2425 ms.
        var spare = Math.Max(0, Conversion.SecondsToMS(StimulusDuration.GetStimulusDuration(true)) - leading - stimulusDuration - trailing);
        return (leading + spare / 2, trailing + spare / 2);
    }
}
