using Quarl.Parameters;

namespace Brisel.Tasks.Paper;

[PropertyChoiceTitle("ACT: Drawing Instructions", "DrawingInstructions")]
[PropertyChoiceInfo("Participants read what they are to draw.")]
public sealed class DrawingInstructionsStageInfo : DrawingBaseStageInfo
{
    public override string DisplayStageTypeText => "Drawing Instructions";
}

/// <summary>A figure is shown, and the participant draws it beside or below it.</summary>
[PropertyChoiceTitle("ACT: Drawing Copy", "DrawingCopy")]
[PropertyChoiceInfo("Participants copy a drawing with finger, pen or mouse.")]
[StringFieldDisplay("StageLabel", "Stage Label", "Drawing Copy Task")]
[IntFieldDisplay("TimeLimit", "Time Limit", initial: 120, minimum: 0, postfix: "s")]
public sealed class DrawingCopyStageInfo : DrawingTaskStageInfo, IVerifiedGroup
{
    private const string FirstFigure = "Circle";
    private const string CustomFigure = "Custom URL";

    public override string DisplayStageTypeText => "Drawing Copy";

    [StringDropdownDisplay("Example Drawing", FirstFigure, retainMissingValues: true, nameof(GetExampleDrawings))]
    public string ExampleDrawing { get; set; } = "";

    /// <summary>The address of a figure of one's own.</summary>
    [StringFieldDisplay("Custom URL", "")]
    public string CustomURL { get; set; } = "";

    [BoolDisplay("Mirror Horizontally", initial: false)]
    public bool MirrorHorizontal { get; set; }

    [BoolDisplay("Mirror Vertical", initial: false)]
    public bool MirrorVertical { get; set; }

    /// <summary>Turns the figure counterclockwise.</summary>
    [DoubleFieldDisplay("Rotation Angle", initial: 0, minimum: 0, maximum: 360, postfix: "degrees")]
    public double RotationAngle { get; set; }

    public bool IsCustomURL => ExampleDrawing == CustomFigure && !string.IsNullOrWhiteSpace(CustomURL);

    public static List<string> GetExampleDrawings() => ["Circle", "Diamond", "Rectangles", "Cube", "Pentagons", CustomFigure];

    public override IEnumerable<string> DirectDownloadURLs() => IsCustomURL ? [CustomURL] : [];

    public string? FindFault() =>
        IsCustomURL || ExampleDrawing != CustomFigure && GetExampleDrawings().Contains(ExampleDrawing) ? null
        : ExampleDrawing == CustomFigure ? "The address of the figure is missing."
        : $"There is no figure called \"{ExampleDrawing}\". There are: {string.Join(", ", GetExampleDrawings())}.";
}

/// <summary>The participant draws what they remember, or anything.</summary>
[PropertyChoiceTitle("ACT: Drawing Freehand Task", "DrawingFreehandTask")]
[PropertyChoiceInfo("Participants draw from memory or imagination.")]
[StringFieldDisplay("StageLabel", "Stage Label", "Drawing Freehand Task")]
[IntFieldDisplay("TimeLimit", "Time Limit", initial: 600, minimum: 0, postfix: "s")]
public sealed class DrawingFreehandStageInfo : DrawingTaskStageInfo
{
    public override string DisplayStageTypeText => "Drawing Freehand";

    /// <summary>Whether the participant can hand in one drawing after the other.</summary>
    [BoolDisplay("Submit Multiple Drawings", initial: true)]
    public bool SubmitMultiple { get; set; }
}

public abstract class DrawingTaskStageInfo : DrawingBaseStageInfo
{
    /// <summary>After how many seconds the stage ends by itself. With 0 it never does.</summary>
    [DisplayInputField]
    public int TimeLimit { get; set; }
}

public abstract class DrawingBaseStageInfo : PaperStageInfo
{
    [MultiLineStringFieldDisplay("Instructions", "")]
    public string Instructions { get; set; } = "";

    [BoolDisplay("Allow Erasing", initial: false)]
    public bool AllowErase { get; set; }

    /// <summary>From the first stroke on, how long it takes until the participant can finish.</summary>
    [IntFieldDisplay("Continue Button Delay", initial: 10, minimum: 0, postfix: "s")]
    public int ContinueButtonDelay { get; set; }
}
