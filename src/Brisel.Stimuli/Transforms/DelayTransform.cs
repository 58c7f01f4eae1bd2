/*
 * Makes a whole sound start later, by frames or by seconds. DelayTransform hands the stream to its
 * strategy, which asks its shift or delay for an amount once per call and passes it on negated.
 * The sources of these amounts, whether fixed, roving or controlled, also serve the ITD
 * strategies, so a change to them alters interaural delays too.
 */
using Quarl.Audio;
using Quarl.Parameters;

namespace Brisel.Stimuli.Transforms;

[PropertyChoiceTitle("Delay")]
[PropertyChoiceInfo("Applies a delay underlying stimulus.")]
public sealed class DelayTransform : TransformBase
{
    [AppendSelection(typeof(SampleShiftDelayStrategy), typeof(TimeShiftDelayStrategy))]
    public IDelayStrategy DelayStrategy { get; set; } = null!;

    public override IQuarlStream ApplyTransform(IQuarlStream inputStream) => DelayStrategy.ApplyDelay(inputStream);
}

[PropertyGroupTitle("Delay Strategy")]
[PropertyGroupInfo("Different methods of applying a stimulus delay.")]
public interface IDelayStrategy : IPropertyGroup
{
    IQuarlStream ApplyDelay(IQuarlStream stream);
}

[PropertyChoiceTitle("Sample Shift")]
[PropertyChoiceInfo("Adds a discrete sample offset to underlying stream.")]
public sealed class SampleShiftDelayStrategy : StimulusPropertyGroup, IDelayStrategy
{
    [PropertyGroupInfo("The magnitude of the sample shift used to create the Delay.")]
    [AppendSelection(typeof(FixedSampleShift), typeof(RovingSampleShift), typeof(ControlledSampleShift))]
    public ISampleShift SampleShift { get; set; } = null!;

    /// <summary>
    /// The sign is turned because a positive shift would move the sound forward in time: a delay of
    /// 100 frames becomes a shift of -100.
    /// </summary>
    public IQuarlStream ApplyDelay(IQuarlStream stream) => stream.SampleShift(-SampleShift.GetSampleOffset());
}

[PropertyChoiceTitle("Time Delay (Sample Shift)")]
[PropertyChoiceInfo(
    "Adds a discrete sample offset to the underlying stimulus.  The delay is specified in terms of time, but it is still a discrete sample "
    + "shift.  Thus you cannot perform a shift less than the duration of a sample, though the system will allow you to \"request\" it.")]
public sealed class TimeShiftDelayStrategy : StimulusPropertyGroup, IDelayStrategy
{
    [AppendSelection(typeof(FixedSmallTimeDelay), typeof(RovingSmallTimeDelay), typeof(ControlledSmallTimeDelay))]
    public ITimeDelay TimeDelay { get; set; } = null!;

    /// <summary>
    /// Seconds, negated for the same reason as in SampleShiftDelayStrategy. The preset 50 μs is 2.2
    /// frames at 44100 Hz, which a shift by whole frames can only approximate.
    /// </summary>
    public IQuarlStream ApplyDelay(IQuarlStream stream) => stream.TimeShift(-TimeDelay.GetDelay());
}

/// <summary>A delay in frames.</summary>
[PropertyGroupTitle("Sample Shift")]
[PropertyGroupInfo("A delay in samples. One of them lasts 1/44100 of a second.")]
public interface ISampleShift : IPropertyGroup
{
    /// <summary>
    /// Zero or more is expected: ShiftingITDStrategy uses the number as a count of frames to cut or
    /// to fill with silence.
    /// </summary>
    int GetSampleOffset();
}

/// <summary>
/// At 44100 Hz the preset of 100 frames lasts 2.3 ms, and the largest entry one second.
/// </summary>
[IntFieldDisplay("Value", "Shift", 100, 0, 44100, "samples")]
public sealed class FixedSampleShift : SimpleValueStore<int>, ISampleShift
{
    public int GetSampleOffset() => Value;
}

/// <summary>
/// The presets describe the same range twice: 75 with a radius of 25 reaches from 50 to 100, just
/// as the two bounds do.
/// </summary>
[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Interval, nameof(SetupMethods.GenFreq0123))]
[RovingIntDisplay("Shift", 75, radius: 25, lower: 50, upper: 100, minimum: 0, maximum: 44100, "samples")]
public sealed class RovingSampleShift : RandomizingIntProperty, ISampleShift
{
    // A wide rove reaches below 0, where the other ear would lead.
    public int GetSampleOffset() => Math.Clamp(IntValue, 0, 44100);
}

[IntFieldDisplay("BaseValue", "Base Shift", 50, 0, 44100, "samples")]
[IntFieldDisplay("Min", "Minimum Shift", 0, 0, 44100, "samples")]
[IntFieldDisplay("Max", "Maximum Shift", 10000, 0, 44100, "samples")]
[IntFieldDisplay("BaseStepSize", "Base Step Size", 1, 0, 44100, "samples")]
public sealed class ControlledSampleShift : ControlledSimpleIntProperty, ISampleShift
{
    public int GetSampleOffset() => GetValue();
}

/// <summary>A delay that people enter in microseconds.</summary>
[PropertyGroupTitle("Time Delay")]
[PropertyGroupInfo("The magnitude of the time delay.")]
public interface ITimeDelay : IPropertyGroup
{
    /// <summary>Seconds.</summary>
    double GetDelay();
}

[DoubleFieldDisplay("Value", "Delay", 50, 0, 10000000, "μs")]
public sealed class FixedSmallTimeDelay : SimpleValueStore<double>, ITimeDelay
{
    /// <summary>
    /// Entered in microseconds but handed out in seconds, as ITimeDelay demands: 50 becomes
    /// 0.00005.
    /// </summary>
    public double GetDelay() => Value * 1e-6;
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Interval, nameof(SetupMethods.GenFreq0123))]
[RovingDisplay("Delay", 75, radius: 25, lower: 1, upper: 100, minimum: 0, maximum: 10000000, "μs")]
[DoubleFieldDisplay("RovingRadialFactor", "Delay Roving Radial Factor", 2, 1, 10000000)]
public sealed class RovingSmallTimeDelay : RandomizingDoubleProperty, ITimeDelay
{
    /// <summary>
    /// A draw below 0 counts as no delay, so that the delayed ear can't become the leading one: -5
    /// μs gives 0, 75 μs gives 0.000075 s. The limit is applied before the conversion, though the
    /// order makes no difference at 0.
    /// </summary>
    public double GetDelay() => Math.Max(0, DoubleValue) * 1e-6;
}

[ControlledDisplay("Delay", 50, lowest: 0, highest: 100, step: 2, towards: 0, minimum: 0, maximum: 10000000, "μs")]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 10, 1, 10000000)]
[DoubleFieldDisplay("BaseMajorFactor", "Base Major Factor", 2, 1, 10000000)]
public sealed class ControlledSmallTimeDelay : ControlledSimpleDoubleProperty, ITimeDelay
{
    /// <summary>
    /// The value is tracked in microseconds and converted only here, so bounds and steps stay in
    /// the unit that people enter: a step of 2 changes the result by 0.000002 s.
    /// </summary>
    public double GetDelay() => GetValue() * 1e-6;
}
