namespace Quarl.Parameters.Algorithms.AdaptiveScan;

/// <summary>How the steps of a scan shrink.</summary>
[PropertyGroupTitle("Narrowing Behavior")]
public interface INarrowingBehavior : IPropertyGroup
{
    int Narrow(int val);
}

[PropertyChoiceTitle("Scalar")]
[DoubleFieldDisplay("Value", "Scale", 0.5, 0, 1)]
public sealed class ScalarNarrowBehavior : SimpleValueStore<double>, INarrowingBehavior
{
    public int Narrow(int val) => (int)Math.Floor(Value * val);
}

[PropertyChoiceTitle("Difference")]
[IntFieldDisplay("Value", "Step Amount", 1, 0)]
public sealed class DifferenceNarrowBehavior : SimpleValueStore<int>, INarrowingBehavior
{
    public int Narrow(int val) => Math.Max(val - Value, 0);
}

/// <summary>What a scan presents in the place of a step that can't be reached.</summary>
[PropertyGroupTitle("Out-Of-Bounds Behavior")]
public interface IOutOfBoundsBehavior : IPropertyGroup
{
    /// <summary>A shorter scan ends the run.</summary>
    int MinimumSteps { get; }

    /// <param name="lastStep">The scan's step before.</param>
    /// <param name="step">The step that can't be reached.</param>
    /// <param name="clamp">Finds the last step that can be reached on the way from one to another.</param>
    /// <returns>The step to present, or none.</returns>
    int? Replace(int lastStep, int step, Func<int, int, int> clamp);
}

[PropertyChoiceTitle("Clamp")]
public sealed class ClampOutOfBoundsBehavior : CommonPropertyGroup, IOutOfBoundsBehavior
{
    public int MinimumSteps => 1;

    public int? Replace(int lastStep, int step, Func<int, int, int> clamp) => clamp(lastStep, step);
}

[PropertyChoiceTitle("Repeat")]
public sealed class RepeatOutOfBoundsBehavior : CommonPropertyGroup, IOutOfBoundsBehavior
{
    public int MinimumSteps => 1;

    public int? Replace(int lastStep, int step, Func<int, int, int> clamp) => lastStep;
}

[PropertyChoiceTitle("Truncate")]
[IntFieldDisplay("Value", "Minimum Steps (Or Terminate)", 1, 1)]
public sealed class TruncateOutOfBoundsBehavior : SimpleValueStore<int>, IOutOfBoundsBehavior
{
    public int MinimumSteps => Value;

    public int? Replace(int lastStep, int step, Func<int, int, int> clamp) => null;
}

/// <summary>What cuts a scan short.</summary>
[PropertyGroupTitle("Scan Termination Rule")]
public interface IScanTerminationRule : IPropertyGroup
{
    bool IsDone(int errorCount);
}

[PropertyChoiceTitle("Error Count")]
[IntFieldDisplay("Value", "Error Count", 3, 1, 10000, "errors")]
public sealed class ErrorCountScanTerminationRule : SimpleValueStore<int>, IScanTerminationRule
{
    public bool IsDone(int errorCount) => errorCount >= Value;
}

[PropertyChoiceTitle("None")]
public sealed class NoScanTerminationRule : StimulusPropertyGroup, IScanTerminationRule
{
    public bool IsDone(int errorCount) => false;
}

/// <summary>What ends the run before the steps are as small as they get.</summary>
[PropertyGroupTitle("Additional Stopping Rule")]
public interface IStoppingRule : IPropertyGroup
{
    bool IsDone(int totalScans);
}

[PropertyChoiceTitle("None")]
public sealed class NoAdditionalStoppingRule : StimulusPropertyGroup, IStoppingRule
{
    public bool IsDone(int totalScans) => false;
}

[PropertyChoiceTitle("Total Scans")]
[IntFieldDisplay("Value", "Total Scans", 4, 1, 10000, "scans")]
public sealed class TotalScansStoppingRule : SimpleValueStore<int>, IStoppingRule
{
    public bool IsDone(int totalScans) => totalScans >= Value;
}

public sealed class TestDurationStoppingRule : TestDuration, IStoppingRule
{
    public bool IsDone(int totalScans) => IsOver;
}
