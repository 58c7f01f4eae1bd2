/*
 * Holds the wording of the task's pages and buttons as settings that a battery can change. Each
 * property starts out empty, and its default wording stands in the attribute above it.
 * RuleSwitchPanel.Play fetches the whole set once, before the first page, and builds the welcome,
 * the three practices with their remedial rounds, the assessment and the end screen from it. A
 * practice takes two groups of three texts: title, instructions and play button, once for the
 * first round and once for the remedial one.
 */
using Brisel.Shell;
using Quarl.Parameters;

namespace Brisel.Tasks.Cognitive;

public sealed partial class RuleSwitchPanel
{
    /// <summary>All that the task says. A battery may say it otherwise, or in another language.</summary>
    [PropertyChoiceTitle("Rule Switch Options", "RuleSwitchOptions")]
    [PropertyChoiceInfo("What the task says to participants, in your own words.")]
    public sealed class ConfigurationOptions : CommonPropertyGroup, IBatteryStageConfiguration
    {
        /// <summary>
        /// Written with a space, unlike the "RuleSwitch" under which RuleSwitchLog puts its summary
        /// in the battery log. The two are separate strings, and changing one leaves the other as
        /// it is.
        /// </summary>
        public string BatteryStageName => "Rule Switch";

        [StringFieldDisplay("Intro Title Field", "Rule Switch")]
        public string IntroTitleField { get; set; } = "";

        /// <summary>
        /// Play looks up this help line by the property's name, through nameof, and adds it to the
        /// welcome page. The attribute therefore has to stay on this property.
        /// </summary>
        [HelpLine("You match things by their color or by their shape. A word tells you which of them counts.")]
        [StringFieldDisplay("Intro Welcome", "Welcome to Rule Switch! Please press Continue to learn how to play.")]
        public string IntroWelcome { get; set; } = "";

        /// <summary>
        /// Set on the button once, before the welcome page, and not changed by Play afterwards.
        /// </summary>
        [StringFieldDisplay("Quit Button", "Quit")]
        public string QuitButton { get; set; } = "";

        /// <summary>
        /// Used twice: on the welcome page and, unless SkipEndScreen is on, on the end screen.
        /// </summary>
        [StringFieldDisplay("Continue Button", "Continue")]
        public string ContinueButton { get; set; } = "";

        [StringFieldDisplay("Practice Color Title", "Color Practice")]
        public string PracticeColorTitle { get; set; } = "";

        /// <summary>
        /// "The item above" relies on the layout in RuleSwitchView, where the picture stands over
        /// the row of answers. The word "item" fits the cats and dogs as well.
        /// </summary>
        [StringFieldDisplay(
            "Practice Color Instructions",
            "Tap on the button that corresponds to the color of the item above. Try to answer before the shape goes away!")]
        public string PracticeColorInstructions { get; set; } = "";

        [StringFieldDisplay("Practice Color Play Button", "Practice")]
        public string PracticeColorPlayButton { get; set; } = "";

        [StringFieldDisplay("Practice Color Remedial Title", "Color Remedial")]
        public string PracticeColorRemedialTitle { get; set; } = "";

        /// <summary>
        /// Belongs to the remedial block, which has its own list of trials, ColorRemedial, and so
        /// doesn't depend on those of the first round.
        /// </summary>
        [StringFieldDisplay(
            "Practice Color Remedial Instructions",
            "It looks like you had some wrong. Remember: tap on the button that corresponds to the color of the item above. "
            + "Try to answer before the shape goes away!")]
        public string PracticeColorRemedialInstructions { get; set; } = "";

        [StringFieldDisplay("Practice Color Remedial Play Button", "Try Again")]
        public string PracticeColorRemedialPlayButton { get; set; } = "";

        [StringFieldDisplay("Practice Shape Title", "Shape Practice")]
        public string PracticeShapeTitle { get; set; } = "";

        /// <summary>
        /// Says "now" because Play always puts the shape practice after the color practice,
        /// whatever FirstAssessment is. That setting only orders the blocks of the assessment.
        /// </summary>
        [StringFieldDisplay(
            "Practice Shape Instructions",
            "Now you should only pay attention to the shapes. Tap on the button that corresponds to the shape of the item "
            + "above. Try to answer before the shape goes away!")]
        public string PracticeShapeInstructions { get; set; } = "";

        [StringFieldDisplay("Practice Shape Play Button", "Practice")]
        public string PracticeShapePlayButton { get; set; } = "";

        [StringFieldDisplay("Practice Shape Remedial Title", "Shape Remedial")]
        public string PracticeShapeRemedialTitle { get; set; } = "";

        [StringFieldDisplay(
            "Practice Shape Remedial Instructions",
            "It looks like you had some wrong. Remember: tap on the button that corresponds to the shape of the item above. "
            + "Try to answer before the shape goes away!")]
        public string PracticeShapeRemedialInstructions { get; set; } = "";

        [StringFieldDisplay("Practice Shape Remedial Play Button", "Try Again")]
        public string PracticeShapeRemedialPlayButton { get; set; } = "";

        [StringFieldDisplay("Practice Mixed Title", "Mixed Practice")]
        public string PracticeMixedTitle { get; set; } = "";

        /// <summary>
        /// The rule's word stands in the answer row at the bottom of the screen, between the two
        /// buttons. If RuleSwitchView moves it, this text and the remedial one have to follow.
        /// </summary>
        [StringFieldDisplay(
            "Practice Mixed Instructions",
            "Now you will practice both problem types together. The bottom of the screen will tell you what kind of problem "
            + "it is, and the buttons will change accordingly. Try to answer before the shape goes away!")]
        public string PracticeMixedInstructions { get; set; } = "";

        [StringFieldDisplay("Practice Mixed Play Button", "Practice")]
        public string PracticeMixedPlayButton { get; set; } = "";

        [StringFieldDisplay("Practice Mixed Remedial Title", "Mixed Remedial")]
        public string PracticeMixedRemedialTitle { get; set; } = "";

        /// <summary>
        /// Goes with MixedRemedial, the block for those who made more errors than the one that
        /// mixed practice allows.
        /// </summary>
        [StringFieldDisplay(
            "Practice Mixed Remedial Instructions",
            "It looks like you had some wrong. Remember: the bottom of the screen will tell you what kind of problem it is, "
            + "and the buttons will change accordingly. Try to answer before the shape goes away!")]
        public string PracticeMixedRemedialInstructions { get; set; } = "";

        [StringFieldDisplay("Practice Mixed Remedial Play Button", "Try Again")]
        public string PracticeMixedRemedialPlayButton { get; set; } = "";

        /// <summary>
        /// Heads the only assessment page. It comes before the blocks with a single rule, too,
        /// since these are part of the same assessment.
        /// </summary>
        [StringFieldDisplay("Assessment Mixed Title", "Mixed Assessment")]
        public string AssessmentMixedTitle { get; set; } = "";

        [StringFieldDisplay(
            "Assessment Mixed Instructions",
            "Now you will play the mixed assessment for real! Try to answer before the shape goes away!")]
        public string AssessmentMixedInstructions { get; set; } = "";

        [StringFieldDisplay("Assessment Mixed Play Button", "Play")]
        public string AssessmentMixedPlayButton { get; set; } = "";
    }
}
