/*
 * Makes one ear hear a sound ahead of the other. ITDInjectorTransform settles which ear leads and
 * hands the stream to a strategy. The shifting strategies turn the delay into whole frames, then
 * cut or pad the two channels and merge them; the phase reencoder leaves the work to Fourier
 * transforms and gives each ear a delay in seconds. The opening and closing behaviors do nothing
 * themselves: they are flags that ShiftingITDStrategy reads.
 */
using Quarl.Audio;
using Quarl.Audio.Filters;
using Quarl.Audio.Synthesis;
using Quarl.Parameters;

namespace Brisel.Stimuli.Transforms;

/// <summary>Lets one ear hear the sound before the other.</summary>
[PropertyChoiceTitle("ITD Injector")]
[PropertyChoiceInfo("Applies an Interaural Time Difference to the underlying stimulus.")]
public sealed class ITDInjectorTransform : TransformBase
{
    [AppendSelection(typeof(SampleShiftITDStrategy), typeof(TimeDelayITDStrategy), typeof(PhaseReencoderITDStrategy))]
    public IITDStrategy ITDStrategy { get; set; } = null!;

    [AppendSelection(typeof(LeftLeadingEar), typeof(RightLeadingEar), typeof(RandomLeadingEar))]
    public ILeadingEar LeadingEar { get; set; } = null!;

    public override IQuarlStream ApplyTransform(IQuarlStream inputStream)
    {
        var leadingChannel = LeadingEar.Channel();
        // The strategies only ask whether the left ear leads and take anything else for the right
        // one, so other values have to be stopped here.
        return leadingChannel is AudioChannel.Left or AudioChannel.Right
            ? ITDStrategy.ApplyITD(inputStream, leadingChannel)
            : throw new ArgumentException($"Unexpected LeadingChannel: {leadingChannel}");
    }
}

[PropertyGroupTitle("ITD Strategy")]
[PropertyGroupInfo("Different methods of applying an effective Interaural Time Difference.")]
public interface IITDStrategy : IPropertyGroup
{
    /// <param name="leadingChannel">The left or the right one.</param>
    IQuarlStream ApplyITD(IQuarlStream stream, AudioChannel leadingChannel);
}

/// <summary>
/// Delays one channel by whole frames. Both fade where their own sound begins and ends: a later fade would only find the silence
/// that the delay has added.
/// </summary>
public abstract class ShiftingITDStrategy : StimulusPropertyGroup, IITDStrategy
{
    [AppendSelection(typeof(CutLeadingChannelITDOpeningBehavior), typeof(ExtendDelayedChannelITDOpeningBehavior))]
    public IITDOpeningBehavior OpeningBehavior { get; set; } = null!;

    [AppendSelection(typeof(CutDelayedChannelITDClosingBehavior), typeof(ExtendLeadingChannelITDClosingBehavior))]
    public IITDClosingBehavior ClosingBehavior { get; set; } = null!;

    [PropertyGroupTitle("Opening Window")]
    [PropertyGroupInfo(
        "Fades both channels in. Once silence has been added, a Windower can't find the beginning of the delayed channel any more. Use one "
        + "or the other, or the sound is faded twice.")]
    [AppendSelection(
        typeof(NoWindow), typeof(HammingWindow), typeof(HannWindow), typeof(BlackmanHarrisWindow), typeof(SineWindow),
        typeof(TriangularWindow), typeof(SquareWindow))]
    [OverrideDefaultOrdering(1)]
    public IWindowingFunction OpeningWindow { get; set; } = null!;

    [PropertyGroupTitle("Closing Window")]
    [PropertyGroupInfo(
        "Fades both channels out. Once silence has been added, a Windower can't find the end of the leading channel any more. Use one or "
        + "the other, or the sound is faded twice.")]
    [AppendSelection(
        typeof(NoWindow), typeof(HammingWindow), typeof(HannWindow), typeof(BlackmanHarrisWindow), typeof(SineWindow),
        typeof(TriangularWindow), typeof(SquareWindow))]
    [OverrideDefaultOrdering(1)]
    public IWindowingFunction ClosingWindow { get; set; } = null!;

    /// <summary>
    /// Works out what each channel loses and gains, then splits, fades, pads and merges. Both
    /// channels come out equally long. With N frames and a shift of s, that is N - s if both
    /// behaviors cut, N + s if both extend, and N if one does each: extending the opening and
    /// cutting the closing gives the leading channel N frames, and the delayed one s silent frames
    /// plus N - s of sound.
    /// </summary>
    public IQuarlStream ApplyITD(IQuarlStream stream, AudioChannel leadingChannel)
    {
        // Asked only once, because a roving shift might answer differently the next time, and the
        // cuts and the silence must match.
        var shift = GetShift(stream.SamplingRate);
        var endless = stream.ChannelSamples == IQuarlStream.Endless;
        // Either way the leading channel is ahead by the shift. With 100 frames, the delayed one
        // gets 100 silent frames in front, or the leading one starts at its frame 100 while the
        // delayed one starts at 0.
        var (skipped, leadIn) = OpeningBehavior.Extends ? (0, shift) : (shift, 0);
        // The mirror image at the end, where -1 keeps all that is left. Of 44100 frames and a
        // shift of 100, the delayed channel keeps 44000, or it keeps all and the leading one gets
        // 100 silent frames. An endless stream has no end to cut or to pad, so it gets neither,
        // whatever the behavior.
        var (kept, leadOut) = ClosingBehavior.Extends || endless ? (-1, endless ? 0 : shift) : (stream.ChannelSamples - shift, 0);

        // Gives two channels in either case: a mono sound is forked so that both ears get the
        // same, while a stereo sound keeps its own left and right.
        var left = stream.Channels == 1 ? stream.Fork(out var right) : stream.Split(out right);
        // From here on the channels go by their role and not by their side, so the steps below
        // need no case for each ear.
        var (leading, delayed) = leadingChannel == AudioChannel.Left ? (left, right) : (right, left);
        (leading, delayed) = (Fade(leading, skipped, -1), Fade(delayed, 0, kept));
        // Silence counts for the level. Without any, the sound keeps the level that it had.
        if (leadOut > 0) leading = new StreamConcatenator(leading, new SilenceStream(1, leadOut));
        // Added after the fade, so that the opening window acts on the first frames of the sound
        // and not on this silence.
        if (leadIn > 0) delayed = new StreamConcatenator(new SilenceStream(1, leadIn), delayed);
        // The merge takes the left channel first, so the roles are turned back into sides. Without
        // this, a leading right ear would end up on the left.
        return leadingChannel == AudioChannel.Left ? new StreamMergeFilter(leading, delayed) : new StreamMergeFilter(delayed, leading);

        // Skips frames at the beginning and keeps as many as length says. An endless sound never
        // reaches a closing fade, so a square window of 0 frames stands in for the chosen one.
        IQuarlStream Fade(IQuarlStream channel, int skip, int length) => channel.Window(
            OpeningWindow.GetWindowingFunction(), endless ? Windowing.Function.Square : ClosingWindow.GetWindowingFunction(),
            FramesOf(OpeningWindow), endless ? 0 : FramesOf(ClosingWindow), skip, length);

        // The skirt is given in seconds: 0.01 s at 44100 Hz makes 441 frames.
        int FramesOf(IWindowingFunction window) => (int)Math.Round(window.GetWindowSkirtDuration() * stream.SamplingRate);
    }

    /// <summary>Frames.</summary>
    protected abstract int GetShift(float samplingRate);
}

[PropertyChoiceTitle("Sample Shift")]
[PropertyChoiceInfo("Adds a discrete sample offset between the channels to introduce an ITD.")]
public sealed class SampleShiftITDStrategy : ShiftingITDStrategy
{
    [PropertyGroupInfo("The magnitude of the sample shift used to create the ITD.")]
    [AppendSelection(typeof(FixedSampleShift), typeof(RovingSampleShift), typeof(ControlledSampleShift))]
    public ISampleShift SampleShift { get; set; } = null!;

    /// <summary>Kept in stored files. The injector's own leading ear is the one that counts.</summary>
    [AppendSelection(typeof(LeftLeadingEar), typeof(RightLeadingEar), typeof(RandomLeadingEar))]
    [OverrideDefaultOrdering(2)]
    public ILeadingEar LeadingEar { get; set; } = null!;

    /// <summary>
    /// Already in frames, so the rate plays no part. The same setting therefore lasts longer at a
    /// lower rate: 100 frames are 2.3 ms at 44100 Hz and 4.5 ms at 22050 Hz.
    /// </summary>
    protected override int GetShift(float samplingRate) => SampleShift.GetSampleOffset();
}

[PropertyChoiceTitle("Time Delay (Sample Shift)")]
[PropertyChoiceInfo(
    "Adds a discrete sample offset between the channels to introduce an ITD.  The delay is specified in terms of time, but it is still a "
    + "discrete sample shift.  Thus you cannot perform a shift less than the duration of a sample, though the system will allow you to "
    + "\"request\" it.")]
public sealed class TimeDelayITDStrategy : ShiftingITDStrategy
{
    [AppendSelection(typeof(FixedSmallTimeDelay), typeof(RovingSmallTimeDelay), typeof(ControlledSmallTimeDelay))]
    public ITimeDelay TimeDelay { get; set; } = null!;

    /// <summary>
    /// Rounds to the nearest frame, so the delay that is heard can differ from the one requested.
    /// At 44100 Hz, 50 μs is 2.205 frames and becomes 2, or 45 μs; 10 μs is 0.441 frames and
    /// becomes 0, no delay at all.
    /// </summary>
    protected override int GetShift(float samplingRate) => (int)Math.Round(TimeDelay.GetDelay() * samplingRate);
}

[PropertyGroupTitle("Opening Behavior")]
[PropertyGroupInfo("How the ITD Injector handles the onset of the adjusted stimulus.")]
public interface IITDOpeningBehavior : IPropertyGroup
{
    /// <summary>Whether the channels begin one after the other.</summary>
    bool Extends { get; }
}

[PropertyChoiceTitle("Cut Leading Channel")]
[PropertyChoiceInfo("Eliminates the extra samples at the beginning of the leading channel, preventing ITD in envelope onset.")]
public sealed class CutLeadingChannelITDOpeningBehavior : StimulusPropertyGroup, IITDOpeningBehavior
{
    /// <summary>
    /// The leading channel loses its first frames, as many as the shift, and no silence is added:
    /// both ears start together, and only the waveform within is offset.
    /// </summary>
    public bool Extends => false;
}

[PropertyChoiceTitle("Extend Delayed Channel")]
[PropertyChoiceInfo("Prepends silent samples to the beginning of the delayed channel, allowing ITD in envelope onset.")]
public sealed class ExtendDelayedChannelITDOpeningBehavior : StimulusPropertyGroup, IITDOpeningBehavior
{
    /// <summary>
    /// No sound is lost at the beginning: silence holds back the delayed channel, so its onset and
    /// its opening fade come later too.
    /// </summary>
    public bool Extends => true;
}

[PropertyGroupTitle("Closing Behavior")]
[PropertyGroupInfo("How the ITD Injector handles the ending of the adjusted stimulus.")]
public interface IITDClosingBehavior : IPropertyGroup
{
    /// <summary>Whether the channels end one after the other.</summary>
    bool Extends { get; }
}

[PropertyChoiceTitle("Cut Delayed Channel")]
[PropertyChoiceInfo("Eliminates the extra samples at the end of the delayed channel, preventing ITD in envelope end.")]
public sealed class CutDelayedChannelITDClosingBehavior : StimulusPropertyGroup, IITDClosingBehavior
{
    /// <summary>
    /// The delayed channel loses its last frames, as many as the shift, so both ears fade out
    /// together. An endless sound loses nothing.
    /// </summary>
    public bool Extends => false;
}

[PropertyChoiceTitle("Extend Leading Channel")]
[PropertyChoiceInfo("Appends silent samples to the end of the leading channel, allowing ITD in envelope end.")]
public sealed class ExtendLeadingChannelITDClosingBehavior : StimulusPropertyGroup, IITDClosingBehavior
{
    /// <summary>
    /// The delayed channel plays to its end, and silence fills up the leading one so that both last
    /// equally long. An endless sound gets no silence.
    /// </summary>
    public bool Extends => true;
}

/// <summary>Delays one channel through the phases of its spectrum, also by parts of a frame.</summary>
[PropertyChoiceTitle("Phase Reencoder")]
[PropertyChoiceInfo(
    "Rotates all frequency phases in the frequency domain by taking an FFT, adjusting the phase of each frequency in accordance with the "
    + "requested delay, and then taking an IFFT.")]
public sealed class PhaseReencoderITDStrategy : StimulusPropertyGroup, IITDStrategy
{
    [AppendSelection(typeof(SingleFFTStrategy), typeof(FrameFFTStrategy))]
    public IPhaseReencoderStrategy PhaseReencoderStrategy { get; set; } = null!;

    [AppendSelection(typeof(FixedSmallTimeDelay), typeof(RovingSmallTimeDelay), typeof(ControlledSmallTimeDelay))]
    public ITimeDelay TimeDelay { get; set; } = null!;

    public IQuarlStream ApplyITD(IQuarlStream stream, AudioChannel leadingChannel)
    {
        var delay = TimeDelay.GetDelay();
        // Both ways put the same time between the ears; they differ in which ear stays where it
        // was. With 50 μs, either the delayed ear moves by 0.00005 s and the leading one by 0, or
        // the leading one by -0.00005 s and the delayed one by 0.
        var (leading, delayed) = PhaseReencoderStrategy.ShiftDelay ? (0.0, delay) : (-delay, 0.0);
        // Shift expects its delays by side, left before right, so the roles are swapped if the
        // right ear leads.
        return leadingChannel == AudioChannel.Left
            ? PhaseReencoderStrategy.Shift(stream, leading, delayed)
            : PhaseReencoderStrategy.Shift(stream, delayed, leading);
    }
}

[PropertyGroupTitle("Reencoder Strategy")]
[PropertyGroupInfo("Different methods of accomplishing the Phase Reencoding.")]
public interface IPhaseReencoderStrategy : IPropertyGroup
{
    /// <summary>Whether one ear is delayed, rather than the other one early.</summary>
    bool ShiftDelay { get; }

    /// <summary>Delays what each ear hears, by seconds.</summary>
    IQuarlStream Shift(IQuarlStream stream, double left, double right);
}

[PropertyChoiceTitle("Single FFT")]
[PropertyChoiceInfo("Take a single Fourier Transfer of the duration of the entire stimulus.  Slow, but more accurate.")]
public sealed class SingleFFTStrategy : StimulusPropertyGroup, IPhaseReencoderStrategy
{
    [BoolDisplay("Apply Time Shift As Delay", true)]
    [FieldInfo(Explained.ShiftDelay)]
    public bool ShiftDelay { get; set; }

    /// <summary>
    /// One transform spans the whole sound, so this way presupposes a sound that ends.
    /// </summary>
    public IQuarlStream Shift(IQuarlStream stream, double left, double right) => stream.SinglePassPhaseReencode(left, right);
}

[PropertyChoiceTitle("Frame-based FFTs", "Frame")]
[PropertyChoiceInfo("Works through the sound in short pieces. Quick, but less accurate.")]
public sealed class FrameFFTStrategy : StimulusPropertyGroup, IPhaseReencoderStrategy, IVerifiedGroup
{
    [IntFieldDisplay("Frame Size", 2048, 1, 65536, "samples per FFT")]
    [FieldInfo("How long the pieces are that the sound is cut into. Usually 2048 samples: 46 ms.")]
    public int FrameSize { get; set; }
    [DisplayInputFieldKey] public string FrameSizeKey { get; set; } = "";

    [RunsWith(atLeast: 4)]
    [IntFieldDisplay("Overlap Factor", 8, 1, 1024, "steps per full frame")]
    [FieldInfo("How many of these pieces overlap at a time. Usually 8.")]
    public int OverlapFactor { get; set; }
    [DisplayInputFieldKey] public string OverlapFactorKey { get; set; } = "";

    [BoolDisplay("Apply Time Shift As Delay", true)]
    [FieldInfo(Explained.ShiftDelay)]
    public bool ShiftDelay { get; set; }

    /// <summary>
    /// Both sizes are passed on as entered, without the rounding to powers of two that the noise
    /// vocoder does.
    /// </summary>
    public IQuarlStream Shift(IQuarlStream stream, double left, double right) =>
        new FramedPhaseReencoder(stream, left, right, FrameSize, OverlapFactor);

    /// <summary>
    /// Pieces begin FrameSize / OverlapFactor frames apart, 256 with the presets of 2048 and 8. If
    /// the factor were larger than the size, that step would be less than one frame. Equal values
    /// pass, with a step of 1; null means that there is no fault.
    /// </summary>
    public SettingsFault? FindFault() => FrameSize < OverlapFactor
        ? $"The Frame Size, {FrameSize}, must be at least as large as the Overlap Factor, {OverlapFactor}."
        : null;
}
