using Quarl.Audio;
using Quarl.Parameters;

namespace Brisel.Stimuli;

/// <summary>Sets the level of a sound, and knows what its earphones and the limit in force make of one.</summary>
public interface ILevelSetter : IPropertyGroup
{
    /// <summary>By how many dB a level is too much; not above 0 where it can be played.</summary>
    double FindExcess(double level);
}

/// <summary>
/// A level that a procedure leads. What is louder than the limit in force, or than the headphones reach, is beyond its steps, as if the
/// researcher had set the maximum there.
/// </summary>
public abstract class ControlledLevel : ControlledSimpleDoubleProperty, IControlled, IQualifiedGroup
{
    /// <summary>No ear notices less, in dB.</summary>
    private const double Fineness = 0.125;

    /// <summary>Steps that should meet a limit may miss it by a trifle.</summary>
    private const double Rounding = 1e-6;

    /// <summary>What the sounds of this run have shown to be the most that can be played.</summary>
    private double loudest = double.PositiveInfinity;

    public virtual string Unit => "dB SPL";

    public string NameEnd(bool highest) => highest ? "loudest sound" : "softest sound";

    public sealed override bool CouldStepTo(int stepNumber, ControlledParameterTemplate template) =>
        template is not IParameterTemplate<double> levels || levels.GetValue(stepNumber) is var level && level - FindPlayable(level) < Rounding;

    public sealed override StepStatus StepTo(int stepNumber, ControlledParameterTemplate template)
    {
        var status = base.StepTo(stepNumber, template);
        Value = FindPlayable(Value);
        return status;
    }

    public sealed override double GetPartialStepValue(double stepValue, ControlledParameterTemplate template) =>
        FindPlayable(base.GetPartialStepValue(stepValue, template));

    /// <summary>What of the steps can't be played on this device, for whoever sets them; null when all can.</summary>
    public string? FindReservation()
    {
        var templates = (this.GetRoot(true) as IControlledTask)?.Templates.Synchronize();
        if ((templates?.First(template => template.ControlledParameter == this) as INumberParameterTemplate)?.FindRange() is not var (_, highest)) return null;
        var playable = FindPlayable(highest);
        return playable == highest ? null
            : $"Nothing above {playable:0.#} {Unit} will be played, though the steps go up to {highest:0.#}. "
                + (playable == Calibration.SafetyLimit ? "That is the limit in the settings." : "These headphones reach no more.");
    }

    /// <summary>Lets the loudest level that procedures lead in a task give way to a sound that has turned out too loud, for the rest of the run.</summary>
    /// <returns>Whether there is such a level.</returns>
    public static bool TrySoften(IPropertyGroup task, double excess)
    {
        if (task.GetAll<ControlledLevel>().MaxBy(level => level.Value) is not { } loudest) return false;
        loudest.Value = loudest.loudest = Math.Floor(loudest.Value - Math.Max(excess, Fineness));
        return true;
    }

    private double FindPlayable(double level)
    {
        level = Math.Min(level, loudest);
        var setter = this.GetAbove<ILevelSetter>();
        // A dB less takes a dB away from what is too much, or nearly.
        while (setter?.FindExcess(level) is > 0 and < double.PositiveInfinity and var excess)
        {
            var softer = Math.Floor((level - excess) / Fineness) * Fineness;
            level = softer < level ? softer : level - Fineness;
        }
        return level;
    }
}
