using Quarl.Parameters;

namespace Brisel.Tasks.Sections;

/// <summary>When a procedure may end, and when it has to. In seconds.</summary>
[PropertyGroupTitle("Time Constraint")]
public interface IAlgorithimTimeConstraints : IPropertyGroup
{
    double MinimumTime => 0;

    double MaximumTime => double.PositiveInfinity;
}

[PropertyChoiceTitle("None")]
public sealed class AlgorithmNoTimeConstraint : CommonPropertyGroup, IAlgorithimTimeConstraints;

[PropertyChoiceTitle("Minimum Time")]
public sealed class AlgorithmMinTimeConstraint : CommonPropertyGroup, IAlgorithimTimeConstraints
{
    [DoubleFieldDisplay("Minimum Time", initial: 180, postfix: "s")]
    public double MinimumTime { get; set; }
}

[PropertyChoiceTitle("Maximum Time")]
public sealed class AlgorithmMaxTimeConstraint : CommonPropertyGroup, IAlgorithimTimeConstraints
{
    [DoubleFieldDisplay("Maximum Time", initial: 600, postfix: "s")]
    public double MaximumTime { get; set; }
}

[PropertyChoiceTitle("Minimum and Maximum Time")]
public sealed class AlgorithmMinMaxTimeConstraint : CommonPropertyGroup, IAlgorithimTimeConstraints
{
    [DoubleFieldDisplay("Minimum Time", initial: 180, postfix: "s")]
    public double MinimumTime { get; set; }

    [DoubleFieldDisplay("Maximum Time", initial: 600, postfix: "s")]
    public double MaximumTime { get; set; }
}
