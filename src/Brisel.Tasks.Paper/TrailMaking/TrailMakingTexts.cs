/*
 * Holds the wording of the trail making task, together with one switch for the colour of the line.
 * The options are nested in the partial panel class, and there is no logic here: the attributes
 * carry the titles, hints and default wording, while the properties take what a battery sets. Two
 * hints quote whole instructions, one for a trail of numbers and one for numbers and letters in
 * turn.
 */
using Brisel.Shell;
using Quarl.Parameters;

namespace Brisel.Tasks.Paper;

public sealed partial class TrailMakingPanel
{
    /// <summary>All that the trails say. A battery may say it otherwise, or in another language.</summary>
    [PropertyChoiceTitle("Trail Making Options", "TrailMakingOptions")]
    [PropertyChoiceInfo("What the task says to participants, in your own words.")]
    public sealed class ConfigurationOptions : CommonPropertyGroup, IBatteryStageConfiguration
    {
        /// <summary>
        /// Fixed in code: it has neither a setter nor a display attribute, unlike the texts below.
        /// </summary>
        public string BatteryStageName => "ACT: Trail Making";

        /// <summary>
        /// The default wording stands in the attribute, and the initializer only keeps the property
        /// from starting as null.
        /// </summary>
        [StringFieldDisplay("Continue Button Text", "Continue")]
        public string ContinueButtonText { get; set; } = "";

        [StringFieldDisplay("Restart Button Text", "Restart")]
        public string RestartButtonText { get; set; } = "";

        /// <summary>Marks the first circle.</summary>
        [HelpLine("Start at 1. Draw a line to 2, then to 3, and so on to the last circle.")]
        [StringFieldDisplay("Begin Text", "Begin")]
        public string BeginText { get; set; } = "";

        [StringFieldDisplay("End Text", "End")]
        public string EndText { get; set; } = "";

        /// <summary>
        /// The default wording is kind on purpose of tone only: it doesn't mention errors to the
        /// participant.
        /// </summary>
        [StringFieldDisplay("Too Many Errors Text", "That's fine")]
        public string TooManyErrorsText { get; set; } = "";

        [StringFieldDisplay("Time's Up Text", "Time's up")]
        public string TimesUpText { get; set; } = "";

        [StringFieldDisplay("Complete Text", "Complete")]
        public string CompleteText { get; set; } = "";

        /// <summary>Says where to go on after help.</summary>
        [HelpLine("Go on from this circle.")]
        [StringFieldDisplay("Restart Arrow Text", "Restart")]
        public string RestartArrowText { get; set; } = "";

        [StringFieldDisplay("Tap Arrow Text", "TAP")]
        public string TapArrowText { get; set; } = "";

        [StringFieldDisplay("Instructions Title Text", "Instructions")]
        public string InstructionsTitleText { get; set; } = "";

        /// <summary>The letters that participants see in place of A to Z. Logs keep A to Z.</summary>
        [HelpLine("Start at 1. Draw a line to A, then to 2, to B, and so on to the last circle.")]
        [StringFieldDisplay("Alphabet", "ABCDEFGHIJKLMNOPQRSTUVWXYZ")]
        public string Alphabet { get; set; } = "";

        /// <summary>
        /// The property has no initializer, so a bare instance holds false; the true stands only in
        /// the attribute.
        /// </summary>
        [BoolDisplay("Separate Drawing Color", initial: true)]
        [FieldInfo("A line is darker while it is drawn, and turns grey at the next circle.")]
        public bool UseDrawingColor { get; set; }
    }
}
