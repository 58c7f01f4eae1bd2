/*
 * Holds the settings of the two stages that show a trail, the demonstration and the task. What
 * they share is in the abstract class, and each stage adds its own. Their panels read them through
 * `StageInfo` and write them serialized into the logs, from which a replay can restore a task. The
 * attributes give the initial values, lower limits and help texts. The task's results go the other
 * way: `TrailMakingPanel` hands them to `NotifyStats` at the end.
 */
using Quarl.Parameters;

namespace Brisel.Tasks.Paper;

/// <summary>The settings of stages that show a trail.</summary>
public abstract class TrailMakingGridStageInfo : PaperStageInfo
{
    /// <summary>
    /// Has to be one of the labels in `CircleGrid`, or a new stage would start with a grid that
    /// `FindFault` rejects.
    /// </summary>
    private const string FirstGrid = "Part A - SAMPLE";

    [StringDropdownDisplay("Grid Type", FirstGrid, retainMissingValues: true, nameof(GetGridTypeLabels))]
    [FieldInfo("Which circles are shown. Part A has numbers, Part B numbers and letters.")]
    public string GridType { get; set; } = "";

    [BoolDisplay("Mirror Horizontally", initial: false)]
    [FieldInfo("Left and right are swapped, for people who are tested again. In \"Part A v2\" and \"Part B v2\" it is top and bottom.")]
    public bool MirrorHorizontal { get; set; }

    /// <summary>
    /// With both mirrors on, the sheet is turned by half a circle, whichever of them swaps which
    /// sides.
    /// </summary>
    [BoolDisplay("Mirror Vertical", initial: false)]
    [FieldInfo("Top and bottom are swapped, for people who are tested again. In \"Part A v2\" and \"Part B v2\" it is left and right.")]
    public bool MirrorVertical { get; set; }

    [BoolDisplay("Show Start/End Markers", initial: true)]
    [FieldInfo("The first and the last circle say that they are.")]
    public bool ShowStartEnd { get; set; }

    [BoolDisplay("Show Start Arrow", initial: false)]
    [FieldInfo("An arrow points at the first circle.")]
    public bool ShowStartArrow { get; set; }

    /// <summary>
    /// Off, the panels make no player at all and give the trail null instead.
    /// </summary>
    [BoolDisplay("Play Audio Feedback", initial: false)]
    [FieldInfo("A sound says whether a circle was right.")]
    public bool PlaySound { get; set; }

    /// <summary>
    /// `Play` in both panels puts this beside the sheet before any circle is drawn.
    /// </summary>
    [MultiLineStringFieldDisplay("Instructions", "")]
    [FieldInfo("Stands beside the sheet.")]
    public string Instructions { get; set; } = "";

    /// <summary>
    /// Makes a new list on every call, so a caller can change it without touching `CircleGrid`.
    /// </summary>
    public static List<string> GetGridTypeLabels() => [.. CircleGrid.Labels];

    /// <summary>
    /// An empty name passes without being looked up; any other has to be found, and the message
    /// lists the labels to choose from. The panels look the grid up again and end at once if it
    /// isn't there.
    /// </summary>
    public override SettingsFault? FindFault() => GridType == "" || CircleGrid.Find(GridType) is not null
        ? null
        : $"There is no trail called \"{GridType}\". There are: {string.Join(", ", CircleGrid.Labels)}.";
}

[PropertyChoiceTitle("ACT: Trail Making Demo", "TrailMakingDemonstration")]
[PropertyChoiceInfo("Participants watch how a trail is drawn.")]
[FoundBy("attention, processing speed, flexibility")]
[StringFieldDisplay("StageLabel", "Stage Label", "Trail Making Demonstration")]
public sealed class TrailMakingDemonstrationStageInfo : TrailMakingGridStageInfo
{
    public override string DisplayStageTypeText => "Trail Making Demo";

    /// <summary>
    /// The demonstration also waits twice this long after the mistake and after each pass: 1 s at
    /// 500 ms. At 0 the pen jumps from centre to centre.
    /// </summary>
    [RunsWith(atMost: Doable.Milliseconds)]
    [IntFieldDisplay("Time Between Nodes", initial: 500, minimum: 0, postfix: "ms")]
    [FieldInfo("How long the pen takes from one circle to the next. Usually 500 ms.")]
    public int TimeBetweenNodes { get; set; }

    /// <summary>
    /// Counts circles, not lines: 3 circles make 2 lines, and 1 makes none. More than the trail has
    /// means all of them.
    /// </summary>
    [IntFieldDisplay("Demo Node Count", initial: 3, minimum: 1, postfix: "nodes")]
    [FieldInfo("How many circles are joined. Usually 3.")]
    public int DemoNodeCount { get; set; }

    /// <summary>
    /// Has no effect on a trail of fewer than four circles, as the pen goes from the first straight
    /// to the fourth.
    /// </summary>
    [BoolDisplay("Demo Error", initial: false)]
    [FieldInfo("The pen goes to a wrong circle first.")]
    public bool DemonstrateError { get; set; }

    /// <summary>
    /// Participants can go on after the first full pass either way; the panel stops the repetition
    /// when they do.
    /// </summary>
    [BoolDisplay("Loop", initial: false)]
    [FieldInfo("It begins again until participants go on.")]
    public bool Loop { get; set; }
}

[PropertyChoiceTitle("ACT: Trail Making Task", "TrailMakingTask")]
[PropertyChoiceInfo("Participants connect circles in their order, as fast as they can.")]
[FoundBy("attention, processing speed, set shifting, cognitive flexibility, executive functions, connect the dots")]
public sealed class TrailMakingTaskStageInfo : TrailMakingGridStageInfo
{
    public override string DisplayStageTypeText => "Trail Making Task";

    /// <remarks>Kept with the battery. No clock was ever shown.</remarks>
    [BoolDisplay("Show Completion Timer", initial: true)]
    [NoEffect("no clock is shown.")]
    public bool ShowCompletionTime { get; set; }

    /// <summary>
    /// Adds the button that calls `Restart` in `TrailMakingPanel`. Errors and times then begin
    /// afresh, but the event log keeps the earlier attempts.
    /// </summary>
    [BoolDisplay("Practice Mode", initial: false)]
    [FieldInfo("Participants can begin anew.")]
    public bool PracticeMode { get; set; }
    [DisplayInputFieldKey] public string PracticeModeKey { get; set; } = "";

    [IntFieldDisplay("Demonstrate Circle Count", initial: 0)]
    [FieldInfo("From so many of the first circles a dotted line leads to the next. Usually 0.")]
    public int DemonstrateCount { get; set; }
    [DisplayInputFieldKey] public string DemonstrateCountKey { get; set; } = "";

    [BoolDisplay("Demonstrate All At Start", initial: false)]
    [FieldInfo("On: all dotted lines are there from the start, one fewer than above. Off: each appears when its circle is reached.")]
    public bool DemonstrateAllAtStart { get; set; }
    [DisplayInputFieldKey] public string DemonstrateAllAtStartKey { get; set; } = "";

    /// <summary>
    /// Wrong circles in a row count here, while `MaximumErrors` counts how often people had to go
    /// back. With 2 here and a maximum of 5, it takes at least ten wrong circles until the task
    /// stops.
    /// </summary>
    [IntFieldDisplay("Help On Error Threshold", initial: 1, minimum: 0, postfix: "errors")]
    [FieldInfo("After so many wrong circles in a row people have to go back to the last right one, and an arrow points at it. 0: never. Usually 1.")]
    public int HelpOnErrorThreshold { get; set; }
    [DisplayInputFieldKey] public string HelpOnErrorThresholdKey { get; set; } = "";

    /// <summary>
    /// In seconds, unlike the drawing times, which are in milliseconds. The panel asks the trail on
    /// every frame whether participants may go on.
    /// </summary>
    [IntFieldDisplay("Soft Continue Time", initial: 30, minimum: 0, postfix: "s")]
    [FieldInfo("After so long without a new circle people may give up, once they have reached the first. 0: never. Usually 30 s.")]
    public int SoftContinueTime { get; set; }
    [DisplayInputFieldKey] public string SoftContinueTimeKey { get; set; } = "";

    /// <summary>From the first circle to the last, in milliseconds.</summary>
    [OutputField] public double TimeCompleted { get; private set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Time Completed Output")]
    [FieldInfo("How long it took from the first circle to the last, or until the task was stopped, in ms. 0 if people gave up.")]
    public string TimeCompletedKey { get; set; } = "";

    /// <summary>
    /// Comes from the summary's count of errors, not from its count of helps, so it can be higher
    /// than the number that `MaximumErrors` is compared with.
    /// </summary>
    [OutputField] public int NumberOfErrors { get; private set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Number Of Errors Output")]
    [FieldInfo("How many wrong circles were touched.")]
    public string NumberOfErrorsKey { get; set; } = "";

    /// <summary>Whether the last circle was reached.</summary>
    [OutputField] public bool HasCompleted { get; private set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Has Completed Output")]
    [FieldInfo("Whether the last circle was reached.")]
    public string HasCompletedKey { get; set; } = "";

    /// <summary>
    /// A new kind of behaviour has to be added to this list to be offered as a choice. The property
    /// is null until one has been set, so a stage made in code needs one before its trail is drawn.
    /// </summary>
    [AppendSelection(typeof(TrailMakingErrorBehaviorIgnore), typeof(TrailMakingErrorBehaviorStop))]
    public ITrailMakingErrorBehavior TrailMakingErrorBehavior { get; set; } = null!;

    /// <summary>
    /// Sets the three results together, since their setters are private. `TrailMakingPanel` calls
    /// it once, after the pen has been forbidden; until then they keep their initial values.
    /// </summary>
    public void NotifyStats(double timeCompleted, int numberOfErrors, bool hasCompleted) =>
        (TimeCompleted, NumberOfErrors, HasCompleted) = (timeCompleted, numberOfErrors, hasCompleted);
}
