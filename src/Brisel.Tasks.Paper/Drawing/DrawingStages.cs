/*
 * Holds the settings of three drawing stages: a page of instructions, copying a figure, and
 * drawing freely. What they share sits in DrawingBaseStageInfo, and DrawingTaskStageInfo adds the
 * time limit for the two in which people draw. Attributes on a class describe inherited settings,
 * so the same TimeLimit starts at 120 s for copying and at 600 s for free drawing. The panels read
 * these values, and FindFault checks the choice of figure.
 */
using Brisel.Shell;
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
[FoundBy("figure copy, visuoconstruction")]
[StringFieldDisplay("StageLabel", "Stage Label", "Drawing Copy Task")]
[IntFieldDisplay("TimeLimit", "Time Limit", initial: 120, minimum: 0, postfix: "s")]
public sealed class DrawingCopyStageInfo : DrawingTaskStageInfo
{
    private const string FirstFigure = "Circle";
    /// <summary>
    /// An entry of the dropdown that stands for no built-in drawing. Settings hold this very text,
    /// so with another wording saved ones would no longer count as custom.
    /// </summary>
    private const string CustomFigure = "Custom URL";

    public override string DisplayStageTypeText => "Drawing Copy";

    [StringDropdownDisplay("Example Drawing", FirstFigure, retainMissingValues: true, nameof(GetExampleDrawings))]
    [FieldInfo("What people copy. \"Custom URL\" takes a picture of your own.")]
    public string ExampleDrawing { get; set; } = "";

    [StringFieldDisplay("Custom URL", "")]
    [FieldInfo("The picture, on the study's server. " + WebFiles.FetchedOnce)]
    public string CustomURL { get; set; } = "";

    [BoolDisplay("Mirror Horizontally", initial: false)]
    [FieldInfo("Left and right of the figure are swapped.")]
    public bool MirrorHorizontal { get; set; }

    /// <summary>
    /// Mirrored both ways, a figure looks as if it were turned by 180 degrees.
    /// </summary>
    [BoolDisplay("Mirror Vertical", initial: false)]
    [FieldInfo("Top and bottom of the figure are swapped.")]
    public bool MirrorVertical { get; set; }

    [DoubleFieldDisplay("Rotation Angle", initial: 0, minimum: 0, maximum: 360, postfix: "degrees")]
    [FieldInfo("How far the figure is turned to the left. Usually 0.")]
    public double RotationAngle { get; set; }

    /// <summary>
    /// Needs both the choice and an address. An address left over after somebody went back to
    /// "Cube" is ignored.
    /// </summary>
    public bool IsCustomURL => ExampleDrawing == CustomFigure && !string.IsNullOrWhiteSpace(CustomURL);

    /// <summary>
    /// All but the last are passed to VectorPicture.Load as names of drawings in this assembly, so
    /// a new name needs a drawing there.
    /// </summary>
    public static List<string> GetExampleDrawings() => ["Circle", "Diamond", "Rectangles", "Cube", "Pentagons", CustomFigure];

    /// <summary>
    /// Follows IsCustomURL, so an address that isn't used is not listed for download.
    /// </summary>
    public override IEnumerable<string> DirectDownloadURLs() => IsCustomURL ? [CustomURL] : [];

    /// <summary>
    /// A custom figure with an address passes, and so does a built-in name, compared with case:
    /// "Cube" does, "cube" doesn't. The custom choice without an address gets its own message,
    /// which is why it is kept out of the lookup although the list contains it. An empty name ends
    /// in the last message.
    /// </summary>
    public override SettingsFault? FindFault() =>
        IsCustomURL || ExampleDrawing != CustomFigure && GetExampleDrawings().Contains(ExampleDrawing) ? null
        : ExampleDrawing == CustomFigure ? "The address of the figure is missing."
        : $"There is no figure called \"{ExampleDrawing}\". There are: {string.Join(", ", GetExampleDrawings())}.";
}

/// <summary>The participant draws what they remember, or anything.</summary>
[PropertyChoiceTitle("ACT: Drawing Freehand Task", "DrawingFreehandTask")]
[PropertyChoiceInfo("Participants draw from memory or imagination.")]
[FoundBy("recall, figure")]
[StringFieldDisplay("StageLabel", "Stage Label", "Drawing Freehand Task")]
[IntFieldDisplay("TimeLimit", "Time Limit", initial: 600, minimum: 0, postfix: "s")]
public sealed class DrawingFreehandStageInfo : DrawingTaskStageInfo
{
    public override string DisplayStageTypeText => "Drawing Freehand";

    /// <summary>
    /// Also shapes the panel: without it there is neither a submit button nor a column of previews.
    /// </summary>
    [BoolDisplay("Submit Multiple Drawings", initial: true)]
    [FieldInfo("People can hand in one drawing after the other.")]
    public bool SubmitMultiple { get; set; }
}

/// <summary>
/// DrawingLog takes this type, so one log serves both copying and free drawing.
/// </summary>
public abstract class DrawingTaskStageInfo : DrawingBaseStageInfo
{
    [DisplayInputField]
    [FieldInfo("After this time the drawing ends by itself. 0: never.")]
    public int TimeLimit { get; set; }
}

public abstract class DrawingBaseStageInfo : PaperStageInfo
{
    [MultiLineStringFieldDisplay("Instructions", "")]
    [FieldInfo("Stands beside the sheet.")]
    public string Instructions { get; set; } = "";

    [BoolDisplay("Allow Erasing", initial: false)]
    [FieldInfo("People can rub out what they have drawn.")]
    public bool AllowErase { get; set; }

    [RunsWith(atMost: Doable.Seconds)]
    [IntFieldDisplay("Continue Button Delay", initial: 10, minimum: 0, postfix: "s")]
    [FieldInfo("So long after the first stroke people can finish. Usually 10 s.")]
    public int ContinueButtonDelay { get; set; }
}
