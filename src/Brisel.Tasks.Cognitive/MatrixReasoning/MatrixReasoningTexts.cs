/*
 * Collects the wording of the matrix task, which the panel fetches once at the start of Play and
 * reads from there on. The properties themselves start empty; the usual wording stands in the
 * attributes, so a new text needs both. Some texts hold a placeholder, {N} or {S}, that the panel
 * replaces just before showing them. Several name a button, a number or a time that is fixed
 * elsewhere, and these have to be changed together.
 */
using Brisel.Shell;
using Quarl.Parameters;

namespace Brisel.Tasks.Cognitive;

public sealed partial class MatrixReasoningPanel
{
    /// <summary>All that the task says. A battery may say it otherwise, or in another language.</summary>
    [PropertyChoiceTitle("Matrix Reasoning Options", "MatrixReasoningOptions")]
    [PropertyChoiceInfo("What the task says to participants, in your own words.")]
    public sealed class ConfigurationOptions : CommonPropertyGroup, IBatteryStageConfiguration
    {
        public string BatteryStageName => "Matrix Reasoning";

        [StringFieldDisplay("Begin Button", "Begin")]
        public string BeginButton { get; set; } = "";

        /// <summary>
        /// Used on the instructions and examples, after each practice solution, and on all test
        /// problems but the last.
        /// </summary>
        [StringFieldDisplay("Next Button", "Next")]
        public string NextButton { get; set; } = "";

        [StringFieldDisplay("Previous Button", "Previous")]
        public string PreviousButton { get; set; } = "";

        [StringFieldDisplay("Begin Practice Button", "Begin Practice")]
        public string BeginPracticeButton { get; set; } = "";

        [StringFieldDisplay("Begin Test Button", "Begin Test")]
        public string BeginTestButton { get; set; } = "";

        [StringFieldDisplay("Continue Button", "Continue")]
        public string ContinueButton { get; set; } = "";

        /// <summary>
        /// Serves as the button on practice problems and on the last test problem, and also as the
        /// title and the confirming button of the dialog.
        /// </summary>
        [StringFieldDisplay("Submit Button", "Submit")]
        public string SubmitButton { get; set; } = "";

        /// <summary>
        /// Closes the dialog without making the answers final; the test goes on if time is left.
        /// </summary>
        [StringFieldDisplay("Cancel Button", "Cancel")]
        public string CancelButton { get; set; } = "";

        /// <summary>
        /// Heads the instructions, the examples and the pages before practice and test alike.
        /// </summary>
        [StringFieldDisplay("Instructions Title", "Instructions")]
        public string InstructionsTitle { get; set; } = "";

        /// <summary>
        /// Plain text, not worked out from the panel's Duration of 600 seconds; if one changes, so
        /// must the other.
        /// </summary>
        [StringFieldDisplay("Estimated Time", "Time: 10 Minutes")]
        public string EstimatedTime { get; set; } = "";

        [StringFieldDisplay("Finished Title", "Congratulations!")]
        public string FinishedTitle { get; set; } = "";

        /// <summary>
        /// {S} becomes the task's name with its bold and colour tags. A wording without {S} is
        /// shown as it is, without the name.
        /// </summary>
        [StringFieldDisplay("Finished Finished", "You are finished with the {S}.")]
        public string FinishedText { get; set; } = "";

        /// <summary>
        /// The panel adds a colon and the number, as in "Hits: 12", so the label should have no
        /// colon. The same holds for the two below.
        /// </summary>
        [StringFieldDisplay("Stats Hits", "Hits")]
        public string StatsHits { get; set; } = "";

        [StringFieldDisplay("Stats Misses", "Misses")]
        public string StatsMisses { get; set; } = "";

        [StringFieldDisplay("Stats No Response", "No Response")]
        public string StatsNoResponse { get; set; } = "";

        [MultiLineStringFieldDisplay(
            "Submit Confirmation",
            "Are you sure you want to submit all of your answers?\n\nThis can not be undone.")]
        public string SubmitConfirmation { get; set; } = "";

        /// <summary>
        /// The three lines become paragraphs of one page; one that is left empty is skipped.
        /// </summary>
        [StringFieldDisplay("Instructions Line 1", "The following task consists of several sets of problems.")]
        public string InstructionsLine1 { get; set; } = "";

        [StringFieldDisplay("Instructions Line 2", "You will solve a few practice problems before starting the test.")]
        public string InstructionsLine2 { get; set; } = "";

        /// <summary>
        /// Names the next button and the number of examples. Neither follows by itself if
        /// NextButton or the panel's loop over two examples changes.
        /// </summary>
        [StringFieldDisplay("Instructions Line 3", "Tap <b><i>Next</i></b> to see 2 examples.")]
        public string InstructionsLine3 { get; set; } = "";

        /// <summary>
        /// {N} becomes 1 or 2. Both pages of an example have the same title.
        /// </summary>
        [StringFieldDisplay("Example Title", "Example {N}")]
        public string ExampleTitle { get; set; } = "";

        /// <summary>
        /// Stands with the second text on the first page of both examples, so it must suit either
        /// picture.
        /// </summary>
        [MultiLineStringFieldDisplay(
            "Example Text 1",
            "Each problem consists of 9 boxes on the left.\nOne box is empty.\nLook across the rows and columns to find a "
            + "pattern.")]
        public string ExampleText1 { get; set; } = "";

        [MultiLineStringFieldDisplay(
            "Example Text 2",
            "There are 8 possible\nanswers on the right.\n\nYou will be asked to\nselect the one that\nlogically completes "
            + "the\npattern on the left.")]
        public string ExampleText2 { get; set; } = "";

        /// <summary>
        /// This caption and the next are used on all four example pages.
        /// </summary>
        [StringFieldDisplay("Example Image Text 1", "Problem")]
        public string ExampleImageText1 { get; set; } = "";

        [StringFieldDisplay("Example Image Text 2", "Answer Alternatives")]
        public string ExampleImageText2 { get; set; } = "";

        /// <summary>
        /// Stands alone on the second page of each example, with pictures 2 and 4.
        /// </summary>
        [MultiLineStringFieldDisplay(
            "Example Text 3",
            "The correct answer is\nindicated by a green\nbox.\n\nThis object matches the\nrow and column pattern\nin shape, "
            + "color, and size.")]
        public string ExampleText3 { get; set; } = "";

        /// <summary>
        /// Opens the first practice; the second opens with the text below instead. Practice 3 to 5
        /// follow in both cases.
        /// </summary>
        [StringFieldDisplay("Practice 1", "You will now do the practice portion of the task.")]
        public string PracticeText1 { get; set; } = "";

        /// <summary>
        /// Shown when the first practice had more errors than TutorialAllowedErrors, which may be a
        /// single one if that is 0.
        /// </summary>
        [StringFieldDisplay("Practice 2", "Looks like there were a few errors.  Go ahead and try again.")]
        public string PracticeText2 { get; set; } = "";

        [StringFieldDisplay("Practice 3", "Select the appropriate answer and tap next to go to the next problem.")]
        public string PracticeText3 { get; set; } = "";

        [StringFieldDisplay("Practice 4", "During practice, you will receive feedback indicating if your answer is correct.")]
        public string PracticeText4 { get; set; } = "";

        [StringFieldDisplay("Practice 5", "Press <b><i>Submit</i></b> at the end of the practice set.")]
        public string PracticeText5 { get; set; } = "";

        [StringFieldDisplay("Assessment 1", "You will now do the real test.")]
        public string AssessmentText1 { get; set; } = "";

        /// <summary>
        /// {N} becomes the number of problems in the chosen form. The 10 minutes are written out
        /// and must match the panel's Duration.
        /// </summary>
        [StringFieldDisplay("Assessment 2", "You have 10 minutes to solve {N} problems.")]
        public string AssessmentText2 { get; set; } = "";

        [StringFieldDisplay("Assessment 3", "Your remaining time will be shown in the top-left corner.")]
        public string AssessmentText3 { get; set; } = "";

        [StringFieldDisplay("Assessment 4", "Solve the problems in the presented order.")]
        public string AssessmentText4 { get; set; } = "";

        /// <summary>
        /// Holds because LeadOn accepts a problem without a choice, and Show brings back the
        /// earlier choice when somebody returns.
        /// </summary>
        [StringFieldDisplay("Assessment 5", "You may skip and revisit the problems, if time permits.")]
        public string AssessmentText5 { get; set; } = "";

        /// <summary>
        /// Names the submit button in its usual wording; a battery that renames SubmitButton has to
        /// change this too.
        /// </summary>
        [StringFieldDisplay("Assessment 6", "When you are done, press <b><i>Submit</i></b>.")]
        public string AssessmentText6 { get; set; } = "";

        /// <summary>
        /// Explanations 1 to 6 belong to the problems of a practice by position: this one goes with
        /// the first problem of TutSet1.txt and of TutSet2.txt alike. Reordering a list, or giving
        /// the two different rules, would make the texts wrong.
        /// </summary>
        [MultiLineStringFieldDisplay(
            "Explanation 1",
            "There are 3 different sizes of a shape in each row and column.\nThe correct answer is marked with a green "
            + "square.")]
        public string ExplanationText1 { get; set; } = "";

        /// <summary>
        /// Shown after a right answer as well as after a wrong or missing one.
        /// </summary>
        [MultiLineStringFieldDisplay(
            "Explanation 2",
            "Each row consists of 1 type of shape with 3 different shades.  Each column consists of 3 different shapes with "
            + "3 different shades.\nThe correct answer is marked with a green square.")]
        public string ExplanationText2 { get; set; } = "";

        [MultiLineStringFieldDisplay(
            "Explanation 3",
            "This problem is different.  The row on the bottom contains all of the shapes from the rows above.  The last "
            + "column (on the far right) contains all of the shapes from the columns to the left.\nThe correct answer is "
            + "marked with a green square.")]
        public string ExplanationText3 { get; set; } = "";

        [MultiLineStringFieldDisplay(
            "Explanation 4",
            "Each row contains 3 different shapes of the same color with 3 different orientations.  Each column contains 3 "
            + "different shapes of 3 different colors that all have the same orientation.\nThe correct answer is marked with a "
            + "green square.")]
        public string ExplanationText4 { get; set; } = "";

        [MultiLineStringFieldDisplay(
            "Explanation 5",
            "Each row contains a shape of a specific color.  There are 3 different orientations of that shape in each row "
            + "and column.  The size decreases from left to right and from top to bottom.\nThe correct answer is marked with a "
            + "green square.")]
        public string ExplanationText5 { get; set; } = "";

        /// <summary>
        /// Goes with the sixth problem. Further problems in a list would still show their solution,
        /// but with an empty explanation.
        /// </summary>
        [MultiLineStringFieldDisplay(
            "Explanation 6",
            "There are 3 different shapes with 3 different shades in each row and column.  The shapes are rotated clockwise "
            + "from left to right.\nThe correct answer is marked with a green square.")]
        public string ExplanationText6 { get; set; } = "";
    }
}
