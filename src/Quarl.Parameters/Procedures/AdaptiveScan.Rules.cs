namespace Quarl.Parameters.Algorithms.AdaptiveScan;

/// <summary>How the steps of a scan shrink.</summary>
[PropertyGroupTitle("Narrowing Behavior")]
[PropertyGroupInfo("How the steps shrink from scan to scan.")]
public interface INarrowingBehavior : IPropertyGroup
{
    int Narrow(int val);
}

[PropertyChoiceTitle("Scalar")]
[PropertyChoiceInfo("By a factor.")]
[DoubleFieldDisplay("Value", "Scale", 0.5, 0, 1)]
public sealed class ScalarNarrowBehavior : SimpleValueStore<double>, INarrowingBehavior
{
    public int Narrow(int val) => (int)Math.Floor(Value * val);
}

[PropertyChoiceTitle("Difference")]
[PropertyChoiceInfo("By a number of steps.")]
[IntFieldDisplay("Value", "Step Amount", 1, 0)]
public sealed class DifferenceNarrowBehavior : SimpleValueStore<int>, INarrowingBehavior
{
    public int Narrow(int val) => Math.Max(val - Value, 0);
}

/// <summary>What a scan presents in the place of a step that can't be reached.</summary>
[PropertyGroupTitle("Out-Of-Bounds Behavior")]
[PropertyGroupInfo("What is presented in the place of a step that can't be reached.")]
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
[PropertyChoiceInfo("The nearest step that can be reached.")]
public sealed class ClampOutOfBoundsBehavior : CommonPropertyGroup, IOutOfBoundsBehavior
{
    public int MinimumSteps => 1;

    public int? Replace(int lastStep, int step, Func<int, int, int> clamp) => clamp(lastStep, step);
}

[PropertyChoiceTitle("Repeat")]
[PropertyChoiceInfo("The last step once more.")]
public sealed class RepeatOutOfBoundsBehavior : CommonPropertyGroup, IOutOfBoundsBehavior
{
    public int MinimumSteps => 1;

    public int? Replace(int lastStep, int step, Func<int, int, int> clamp) => lastStep;
}

[PropertyChoiceTitle("Truncate")]
[PropertyChoiceInfo("The scan ends there.")]
[IntFieldDisplay("Value", "Minimum Steps (Or Terminate)", 1, 1)]
public sealed class TruncateOutOfBoundsBehavior : SimpleValueStore<int>, IOutOfBoundsBehavior
{
    public int MinimumSteps => Value;

    public int? Replace(int lastStep, int step, Func<int, int, int> clamp) => null;
}

/// <summary>What cuts a scan short.</summary>
[PropertyGroupTitle("Scan Termination Rule")]
[PropertyGroupInfo("What cuts a scan short.")]
public interface IScanTerminationRule : IPropertyGroup
{
    bool IsDone(int errorCount);
}

[PropertyChoiceTitle("Error Count")]
[PropertyChoiceInfo("So many errors.")]
[IntFieldDisplay("Value", "Error Count", 3, 1, 10000, "errors")]
public sealed class ErrorCountScanTerminationRule : SimpleValueStore<int>, IScanTerminationRule
{
    public bool IsDone(int errorCount) => errorCount >= Value;
}

[PropertyChoiceTitle("None")]
[PropertyChoiceInfo("Nothing.")]
public sealed class NoScanTerminationRule : StimulusPropertyGroup, IScanTerminationRule
{
    public bool IsDone(int errorCount) => false;
}

/// <summary>What ends the run before the steps are as small as they get.</summary>
[PropertyGroupTitle("Additional Stopping Rule")]
[PropertyGroupInfo("What ends the run before the steps are as small as they get.")]
public interface IStoppingRule : IPropertyGroup
{
    bool IsDone(int totalScans);
}

[PropertyChoiceTitle("None")]
[PropertyChoiceInfo("Nothing.")]
public sealed class NoAdditionalStoppingRule : StimulusPropertyGroup, IStoppingRule
{
    public bool IsDone(int totalScans) => false;
}

[PropertyChoiceTitle("Total Scans")]
[PropertyChoiceInfo("So many scans.")]
[IntFieldDisplay("Value", "Total Scans", 4, 1, 10000, "scans")]
public sealed class TotalScansStoppingRule : SimpleValueStore<int>, IStoppingRule
{
    public bool IsDone(int totalScans) => totalScans >= Value;
}

public sealed class TestDurationStoppingRule : TestDuration, IStoppingRule
{
    public bool IsDone(int totalScans) => IsOver;
}
