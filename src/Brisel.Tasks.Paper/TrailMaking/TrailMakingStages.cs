using Quarl.Parameters;

namespace Brisel.Tasks.Paper;

/// <summary>The settings of stages that show a trail.</summary>
public abstract class TrailMakingGridStageInfo : PaperStageInfo, IVerifiedGroup
{
    private const string FirstGrid = "Part A - SAMPLE";

    /// <summary>Which circles, by the name of their layout. Without one there is nothing to do, and the battery goes on.</summary>
    [StringDropdownDisplay("Grid Type", FirstGrid, retainMissingValues: true, nameof(GetGridTypeLabels))]
    public string GridType { get; set; } = "";

    [BoolDisplay("Mirror Horizontally", initial: false)]
    public bool MirrorHorizontal { get; set; }

    [BoolDisplay("Mirror Vertical", initial: false)]
    public bool MirrorVertical { get; set; }

    [BoolDisplay("Show Start/End Markers", initial: true)]
    public bool ShowStartEnd { get; set; }

    /// <summary>Whether an arrow points at the first circle.</summary>
    [BoolDisplay("Show Start Arrow", initial: false)]
    public bool ShowStartArrow { get; set; }

    [BoolDisplay("Play Audio Feedback", initial: false)]
    public bool PlaySound { get; set; }

    [MultiLineStringFieldDisplay("Instructions", "")]
    public string Instructions { get; set; } = "";

    public static List<string> GetGridTypeLabels() => [.. CircleGrid.Labels];

    public string? FindFault() => GridType == "" || CircleGrid.Find(GridType) is not null
        ? null
        : $"There is no trail called \"{GridType}\". There are: {string.Join(", ", CircleGrid.Labels)}.";
}

[PropertyChoiceTitle("ACT: Trail Making Demo", "TrailMakingDemonstration")]
[PropertyChoiceInfo("Participants watch how a trail is drawn.")]
[StringFieldDisplay("StageLabel", "Stage Label", "Trail Making Demonstration")]
public sealed class TrailMakingDemonstrationStageInfo : TrailMakingGridStageInfo
{
    public override string DisplayStageTypeText => "Trail Making Demo";

    /// <summary>How long the pen takes from one circle to the next.</summary>
    [IntFieldDisplay("Time Between Nodes", initial: 500, minimum: 0, postfix: "ms")]
    public int TimeBetweenNodes { get; set; }

    [IntFieldDisplay("Demo Node Count", initial: 3, minimum: 1, postfix: "nodes")]
    public int DemoNodeCount { get; set; }

    /// <summary>Whether the pen first goes to a wrong circle.</summary>
    [BoolDisplay("Demo Error", initial: false)]
    public bool DemonstrateError { get; set; }

    [BoolDisplay("Loop", initial: false)]
    public bool Loop { get; set; }
}

[PropertyChoiceTitle("ACT: Trail Making Task", "TrailMakingTask")]
[PropertyChoiceInfo("Participants connect circles in their order, as fast as they can.")]
public sealed class TrailMakingTaskStageInfo : TrailMakingGridStageInfo
{
    public override string DisplayStageTypeText => "Trail Making Task";

    /// <remarks>Kept with the battery. No clock was ever shown.</remarks>
    [BoolDisplay("Show Completion Timer", initial: true)]
    public bool ShowCompletionTime { get; set; }

    /// <summary>Whether participants can begin anew.</summary>
    [BoolDisplay("Practice Mode", initial: false)]
    public bool PracticeMode { get; set; }
    [DisplayInputFieldKey] public string PracticeModeKey { get; set; } = "";

    /// <summary>How many of the first circles are joined by dotted lines.</summary>
    [IntFieldDisplay("Demonstrate Circle Count", initial: 0)]
    public int DemonstrateCount { get; set; }
    [DisplayInputFieldKey] public string DemonstrateCountKey { get; set; } = "";

    /// <summary>Whether all dotted lines are there from the start, instead of one ahead of the pen.</summary>
    [BoolDisplay("Demonstrate All At Start", initial: false)]
    public bool DemonstrateAllAtStart { get; set; }
    [DisplayInputFieldKey] public string DemonstrateAllAtStartKey { get; set; } = "";

    /// <summary>After how many wrong circles on the way to one the task helps. With 0 it never does.</summary>
    [IntFieldDisplay("Help On Error Threshold", initial: 1, minimum: 0, postfix: "errors")]
    public int HelpOnErrorThreshold { get; set; }
    [DisplayInputFieldKey] public string HelpOnErrorThresholdKey { get; set; } = "";

    /// <summary>After how long without a new circle the participant may go on. With 0 they never may.</summary>
    [IntFieldDisplay("Soft Continue Time", initial: 30, minimum: 0, postfix: "s")]
    public int SoftContinueTime { get; set; }
    [DisplayInputFieldKey] public string SoftContinueTimeKey { get; set; } = "";

    /// <summary>From the first circle to the last, in milliseconds.</summary>
    [OutputField] public double TimeCompleted { get; private set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Time Completed Output")] public string TimeCompletedKey { get; set; } = "";

    [OutputField] public int NumberOfErrors { get; private set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Number Of Errors Output")] public string NumberOfErrorsKey { get; set; } = "";

    /// <summary>Whether the last circle was reached.</summary>
    [OutputField] public bool HasCompleted { get; private set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Has Completed Output")] public string HasCompletedKey { get; set; } = "";

    [AppendSelection(typeof(TrailMakingErrorBehaviorIgnore), typeof(TrailMakingErrorBehaviorStop))]
    public ITrailMakingErrorBehavior TrailMakingErrorBehavior { get; set; } = null!;

    public void NotifyStats(double timeCompleted, int numberOfErrors, bool hasCompleted) =>
        (TimeCompleted, NumberOfErrors, HasCompleted) = (timeCompleted, numberOfErrors, hasCompleted);
}
