/*
 * Gives the length of a stimulus in seconds from a fixed, roving or controlled setting in
 * milliseconds. Some kinds tell the target from the standards; the simple and the roving ones
 * ignore that argument. Lengths that a procedure leads are kept from falling below
 * SoundCheck.ShortestDuration, as their steps head towards 0.
 */
using Quarl.Parameters;

namespace Brisel.Stimuli;

/// <summary>How long a stimulus sounds. People enter milliseconds.</summary>
[PropertyGroupTitle("Stimulus Duration")]
[PropertyGroupInfo("How long the sound lasts.")]
public interface IStimulusDuration : IPropertyGroup
{
    /// <summary>Seconds.</summary>
    double GetStimulusDuration(bool target);
}

[DoubleFieldDisplay("Value", "Duration", 1000, 0, 10000, "ms")]
[DoubleFieldDisplay("StandardValue", "Standard Duration", 1000, 0, 10000, "ms")]
public sealed class FixedStimulusDuration : SimpleDoubleValueStore, IStimulusDuration, IVerifiedGroup
{
    public double GetStimulusDuration(bool target) => GetValue(target) / 1000;

    public SettingsFault? FindFault() => this.FindEmptiness("Duration", Value);
}

[DoubleFieldDisplay("Value", "Duration", 1000, 0, 10000, "ms")]
public sealed class FixedSimpleStimulusDuration : SimpleValueStore<double>, IStimulusDuration, IVerifiedGroup
{
    public double GetStimulusDuration(bool target) => Value / 1000;

    /// <summary>
    /// The field accepts 0, so a stimulus without length has to be looked for here; the check gets
    /// milliseconds, before any conversion.
    /// </summary>
    public SettingsFault? FindFault() => this.FindEmptiness("Duration", Value);
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq123))]
[RovingDisplay("Duration", 1000, radius: 500, lower: 500, upper: 1500, minimum: 0, maximum: 10000, "ms")]
public sealed class RovingStimulusDuration : RandomizingDoubleProperty, IStimulusDuration
{
    public double GetStimulusDuration(bool target) => this.GetDrawnDuration() / 1000;
}

/// <summary>
/// The standards start with 500 ms, as the target does, and GetValue picks the one asked for.
/// </summary>
[ControlledDisplay("Duration", 500, lowest: 0, highest: 1500, step: 2, towards: 0, minimum: 0, maximum: 10000, "ms", Standard = 500)]
public sealed class ControlledStimulusDuration : ControlledTargetDuration, IStimulusDuration
{
    public double GetStimulusDuration(bool target) => GetValue(target) / 1000;
}

[ControlledDisplay("Duration", 500, lowest: 0, highest: 1500, step: 2, towards: 0, minimum: 0, maximum: 10000, "ms")]
public sealed class ControlledSimpleStimulusDuration : ControlledSimpleDoubleProperty, IStimulusDuration
{
    public double GetStimulusDuration(bool target) => GetValue() / 1000;

    /// <summary>
    /// Raises a value that is too short instead of refusing it: if the shortest were 20 ms, a step
    /// to 12 would play 20.
    /// </summary>
    protected override double FindPresentable(double value) => Math.Max(value, SoundCheck.ShortestDuration);
}

/// <summary>A length that a procedure leads, and that the standards may have another one of. What is too short to be heard is beyond its steps.</summary>
public abstract class ControlledTargetDuration : ControlledDoubleProperty
{
    /// <summary>
    /// Only a template with values of type double can be compared with the shortest length; for
    /// another kind the answer is true. A step exactly at the shortest length still counts as
    /// possible.
    /// </summary>
    public sealed override bool CouldStepTo(int stepNumber, ControlledParameterTemplate template) =>
        template is not IParameterTemplate<double> values || values.GetValue(stepNumber) >= SoundCheck.ShortestDuration;

    public sealed override StepStatus StepTo(int stepNumber, ControlledParameterTemplate template)
    {
        // The base goes first, since the floor below has to act on the Value that this step
        // leaves.
        var status = base.StepTo(stepNumber, template);
        Value = Math.Max(Value, SoundCheck.ShortestDuration);
        // The status is that of the base, from before the floor, so raising Value doesn't change
        // what the procedure is told.
        return status;
    }

    /// <summary>
    /// Applies the same floor to a value for a partial step, so that it can't lie below what StepTo
    /// would set.
    /// </summary>
    public sealed override double GetPartialStepValue(double stepValue, ControlledParameterTemplate template) =>
        Math.Max(base.GetPartialStepValue(stepValue, template), SoundCheck.ShortestDuration);
}
