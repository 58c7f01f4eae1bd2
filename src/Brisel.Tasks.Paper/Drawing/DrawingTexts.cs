/*
 * Holds the wording and measures for drawing tasks. DrawingTaskPanel fetches them as Play starts
 * and keeps them in Texts. The continue text, arrow text and orientation go straight into LayOut,
 * the button texts are used while Draw builds the tools, and the two sizes become pixels each time
 * TakePen switches between pen and eraser. The class is nested in DrawingCopyPanel, yet the base
 * panel reads it for whatever task derives from it.
 */
using Brisel.Shell;
using Quarl.Parameters;

namespace Brisel.Tasks.Paper;

public sealed partial class DrawingCopyPanel
{
    /// <summary>What the drawing tasks say, how the sheet lies and how thick lines are.</summary>
    [PropertyChoiceTitle("Drawing Options", "DrawingOptions")]
    [PropertyChoiceInfo("What the task says to participants, in your own words.")]
    public sealed class ConfigurationOptions : CommonPropertyGroup, IBatteryStageConfiguration
    {
        public string BatteryStageName => "ACT: Drawing";

        [StringFieldDisplay("Continue Button Text", "Continue")]
        public string ContinueButtonText { get; set; } = "";

        /// <summary>
        /// Seen only in stages with ShowContinueArrow on, since OfferToContinue points the arrow
        /// only then.
        /// </summary>
        [StringFieldDisplay("Tap Arrow Text", "TAP")]
        public string TapArrowText { get; set; } = "";

        /// <summary>
        /// Pressing this button only opens a question; the sheet keeps its drawing until that is
        /// confirmed.
        /// </summary>
        [StringFieldDisplay("Clear Button Text", "Clear")]
        public string ClearButtonText { get; set; } = "";

        /// <summary>
        /// Used together with DrawButtonText, and only where the stage has AllowErase on; otherwise
        /// the pair of buttons isn't built.
        /// </summary>
        [StringFieldDisplay("Erase Button Text", "Erase")]
        public string EraseButtonText { get; set; } = "";

        [StringFieldDisplay("Draw Button Text", "Draw")]
        public string DrawButtonText { get; set; } = "";

        [StringFieldDisplay("Choose Hand Title", "Drawing")]
        public string ChooseHandTitle { get; set; } = "";

        [StringFieldDisplay("Choose Hand Instructions", "Which hand do you draw with?")]
        public string ChooseHandInstructions { get; set; } = "";

        [StringFieldDisplay("Left Hand Button Text", "Left")]
        public string LeftHandButtonText { get; set; } = "";

        [StringFieldDisplay("Right Hand Button Text", "Right")]
        public string RightHandButtonText { get; set; } = "";

        [StringFieldDisplay("Submit Button Text", "Submit")]
        public string SubmitButtonText { get; set; } = "";

        /// <summary>
        /// Confirming also forgets the first stroke, so a ContinueButtonDelay of a second or more
        /// counts anew from the next one.
        /// </summary>
        [StringFieldDisplay("Clear Drawing Confirm Button Text", "Clear")]
        public string ClearDrawingConfirmText { get; set; } = "";

        [StringFieldDisplay("Clear Drawing Cancel Button Text", "Cancel")]
        public string ClearDrawingCancelText { get; set; } = "";

        [StringFieldDisplay("Instructions Title Text", "Instructions")]
        public string InstructionsTitleText { get; set; } = "";

        [HelpLine("Draw the same in the empty half.")]
        [StringFieldDisplay("Copy Title Text", "Copy Drawing")]
        public string CopyTitleText { get; set; } = "";

        [StringFieldDisplay("Recall Title Text", "Recall Drawings")]
        public string RecallTitleText { get; set; } = "";

        [BoolDisplay("Landscape Orientation", initial: false)]
        [FieldInfo(Explained.Landscape)]
        public bool Landscape { get; set; }

        [DoubleFieldDisplay("Pen Size", initial: 0.05, minimum: 0, postfix: "cm")]
        [FieldInfo("Half of a line's breadth. Usually 0.05 cm.")]
        public double PenSize { get; set; }

        /// <summary>
        /// The eraser is the same pen in white with this radius: 0.125 covers a band 0.25 cm broad.
        /// </summary>
        [DoubleFieldDisplay("Eraser Size", initial: 0.125, minimum: 0, postfix: "cm")]
        [FieldInfo("Half of the breadth that is rubbed out. Usually 0.125 cm.")]
        public double EraserSize { get; set; }
    }
}
