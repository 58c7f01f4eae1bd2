/*
 * Plays a sine tone as a row of pulses with silence between them. The stimulus holds the settings
 * and creates the renderer, which builds one ramped pulse and one gap and then strings these two
 * together, either for a set number of pulses or in an endless loop. The duty cycle does not
 * change the pulse, only the length of the gap.
 */
using Brisel.Stimuli.Transforms;
using Quarl.Audio;
using Quarl.Audio.Filters;
using Quarl.Audio.Synthesis;
using Quarl.Parameters;

namespace Brisel.Stimuli.Synthesized;

[PropertyChoiceTitle("Pulsed Puretone")]
[PropertyChoiceInfo("A customizable pulsed puretone.")]
[FoundBy("pure tone, sine wave, beep")]
public sealed class PulsedPuretoneStimulus : StimulusBase, IVerifiedGroup
{
    [AppendSelection(typeof(FixedFrequency), typeof(Roving123Frequency), typeof(ControlledFrequency))]
    public IFrequency Frequency { get; set; } = null!;

    [AppendSelection(typeof(FixedCycleCount), typeof(RovingCycleCount), typeof(ControlledCycleCount), typeof(UnboundedCycleCount))]
    public ICycleCount CycleCount { get; set; } = null!;

    [AppendSelection(typeof(FixedDutyCycle), typeof(RovingDutyCycle123), typeof(ControlledSimpleDutyCycle))]
    public IDutyCycle DutyCycle { get; set; } = null!;

    [AppendSelection(typeof(FixedPulseStimulusDuration), typeof(RovingPulseDuration), typeof(ControlledPulseDuration))]
    public IPulseDuration PulseDuration { get; set; } = null!;

    [PropertyGroupTitle("Pulse Ramp")]
    [PropertyGroupInfo("The windowing function applied to each pulse of the stimulus.")]
    [AppendSelection(
        typeof(NoWindow), typeof(HammingWindow), typeof(HannWindow), typeof(BlackmanHarrisWindow), typeof(SineWindow),
        typeof(TriangularWindow), typeof(SquareWindow))]
    public IWindowingFunction PulseRamp { get; set; } = null!;

    public override SoundBase ConstructSound() => new PulsedPuretoneRenderer(this);

    /// <summary>
    /// The frequency is read only when it is known. Otherwise the result is null, as it is when
    /// there is no fault.
    /// </summary>
    public SettingsFault? FindFault() => Frequency.IsKnown() ? SoundCheck.FindSilence([Frequency.GetFrequency()], Frequency) : null;
}

internal sealed class PulsedPuretoneRenderer(PulsedPuretoneStimulus stimulus) : SoundBase(stimulus)
{
    protected override IQuarlStream BuildBuffer(bool target, int index)
    {
        var dutyCycle = stimulus.DutyCycle.GetDutyCycle();
        var duration = stimulus.PulseDuration.GetPulseDuration();
        // The duty cycle is pulse / (pulse + gap), solved here for the gap: a pulse of 0.25
        // seconds at 0.2 gives 0.8 * 0.25 / 0.2 = 1 second. At 1 the gap has no frames. A duty
        // cycle of 0 can't be a divisor and takes a gap of one frame.
        var gapFrames = dutyCycle == 0 ? 1 : (int)Math.Round((1 - dutyCycle) * duration / dutyCycle * SamplingRate);
        var rampFrames = (int)Math.Round(SamplingRate * stimulus.PulseRamp.GetWindowSkirtDuration());

        // Cut first and ramped afterwards, so that the ramps lie at the ends of the pulse. The
        // finished pulse is cached, as the same object is used for each repetition below.
        IQuarlStream pulse = new SineWave(1, stimulus.Frequency.GetFrequency())
            .Truncate(duration).Window(stimulus.PulseRamp.GetWindowingFunction(), rampFrames).Cache();
        var gap = new SilenceStream(1, gapFrames);
        // Must come before the count is read: an unbounded count is -1, which would make parts -3,
        // and Enumerable.Range throws on that. The gap at the end separates the last pulse from
        // the first of the next round.
        if (!stimulus.CycleCount.GetCyclesBounded()) return new StreamConcatenator(pulse, gap).Loop();
        // Gaps lie only between pulses, so n pulses need n - 1 gaps: 5 pulses make 9 parts. Even
        // parts are pulses, so the sound begins and ends with one.
        var parts = 2 * stimulus.CycleCount.GetCycleCount() - 1;
        return new StreamConcatenator(Enumerable.Range(0, parts).Select(part => part % 2 == 0 ? pulse : gap));
    }
}
