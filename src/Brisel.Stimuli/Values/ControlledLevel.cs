using Quarl.Audio;
using Quarl.Parameters;

namespace Brisel.Stimuli;

/// <summary>Sets the level of a sound, and knows what its earphones and the limit in force make of one.</summary>
public interface ILevelSetter : IPropertyGroup
{
    /// <summary>By how many dB a level is too much; not above 0 where it can be played.</summary>
    double FindExcess(double level);
}

/// <summary>A level that a procedure leads, up to the limit in force and to what the headphones reach.</summary>
public abstract class ControlledLevel : ControlledSimpleDoubleProperty, IControlled, IQualifiedGroup
{
    /// <summary>No ear notices less, in dB.</summary>
    private const double Fineness = 0.125;

    /// <summary>What the sounds of this run have shown to be the most that can be played.</summary>
    private double loudest = double.PositiveInfinity;

    public virtual string Unit => "dB SPL";

    /// <summary>Good ears hear 0 dB, too.</summary>
    public bool IsNothing(double value) => false;

    public string NameEnd(bool highest) => highest ? "loudest sound" : "softest sound";

    /// <summary>What of the steps can't be played on this device, for whoever sets them; null when all can.</summary>
    public string? FindReservation()
    {
        var templates = (this.GetRoot(true) as IControlledTask)?.Templates.Synchronize();
        if ((templates?.First(template => template.ControlledParameter == this) as INumberParameterTemplate)?.FindRange() is not var (_, highest)) return null;
        var playable = FindPresentable(highest);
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

    protected sealed override double FindPresentable(double level)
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
