/*
 * Offers the choices for how the clock limits a procedure: not at all, from below, from above or
 * both. Each choice implements `IAlgorithimTimeConstraints` and declares only the limits it sets;
 * the interface supplies the others, so a procedure can treat all choices alike.
 */
using Quarl.Parameters;

namespace Brisel.Tasks.Sections;

/// <summary>When a procedure may end, and when it has to. In seconds.</summary>
[PropertyGroupTitle("Time Constraint")]
[PropertyGroupInfo("Whether the clock has a say in when the task ends.")]
public interface IAlgorithimTimeConstraints : IPropertyGroup
{
    /// <summary>
    /// The default lets a procedure end at once. A class that doesn't declare this property has it
    /// only through the interface, not on its own type.
    /// </summary>
    double MinimumTime => 0;

    /// <summary>
    /// No elapsed time reaches infinity, so a comparison with it needs no special case for "no
    /// limit".
    /// </summary>
    double MaximumTime => double.PositiveInfinity;
}

[PropertyChoiceTitle("None")]
[PropertyChoiceInfo("Time has no influence.")]
public sealed class AlgorithmNoTimeConstraint : CommonPropertyGroup, IAlgorithimTimeConstraints;

[PropertyChoiceTitle("Minimum Time")]
[PropertyChoiceInfo("It goes on for at least so long.")]
public sealed class AlgorithmMinTimeConstraint : CommonPropertyGroup, IAlgorithimTimeConstraints
{
    [DoubleFieldDisplay("Minimum Time", initial: 180, postfix: "s")]
    [FieldInfo("Until then the task goes on, however many mistakes there are. Usually 180 s.")]
    public double MinimumTime { get; set; }
}

[PropertyChoiceTitle("Maximum Time")]
[PropertyChoiceInfo("It ends at the latest after so long.")]
public sealed class AlgorithmMaxTimeConstraint : CommonPropertyGroup, IAlgorithimTimeConstraints
{
    [DoubleFieldDisplay("Maximum Time", initial: 600, postfix: "s")]
    [FieldInfo("From then on no further sequence comes. Usually 600 s.")]
    public double MaximumTime { get; set; }
}

/// <summary>
/// With the initial values the answers decide about the end only between 180 s and 600 s.
/// </summary>
[PropertyChoiceTitle("Minimum and Maximum Time")]
[PropertyChoiceInfo("Both limits hold.")]
public sealed class AlgorithmMinMaxTimeConstraint : CommonPropertyGroup, IAlgorithimTimeConstraints
{
    [DoubleFieldDisplay("Minimum Time", initial: 180, postfix: "s")]
    [FieldInfo("Until then the task goes on, however many mistakes there are. Usually 180 s.")]
    public double MinimumTime { get; set; }

    [DoubleFieldDisplay("Maximum Time", initial: 600, postfix: "s")]
    [FieldInfo("From then on no further sequence comes. Usually 600 s.")]
    public double MaximumTime { get; set; }
}
