/*
 * Holds the titles, instructions and button labels of the flanker task. FlankerPanel.Play gets
 * them from the BatteryManager and passes them to its pages. The settable properties begin as
 * empty strings, while the usual wording stands in their StringFieldDisplay attributes. Some also
 * carry a help line, which Play looks up by the property's name, so a help line belongs on the
 * very property whose text it explains.
 */
using Brisel.Shell;
using Quarl.Parameters;

namespace Brisel.Tasks.Cognitive;

public sealed partial class FlankerPanel
{
    /// <summary>All that the task says. A battery may say it otherwise, or in another language.</summary>
    [PropertyChoiceTitle("Flanker Options", "FlankerOptions")]
    [PropertyChoiceInfo("What the task says to participants, in your own words.")]
    public sealed class ConfigurationOptions : CommonPropertyGroup, IBatteryStageConfiguration
    {
        /// <summary>Helps with texts that speak of arrows when there are cats and dogs.</summary>
        public const string MiddleAnimal = "Here, the animal in the middle counts.";

        /// <summary>
        /// Spelled like the title on FlankerStageInfo and the name under which FlankerLog writes.
        /// </summary>
        public string BatteryStageName => "Flanker";

        [StringFieldDisplay("Intro Title Field", "Flanker")]
        public string IntroTitleField { get; set; } = "";

        /// <summary>
        /// Play adds this help line whatever pictures are used, so it has to speak of arrows and
        /// animals alike. The other help lines are left out when arrows are shown.
        /// </summary>
        [HelpLine("Arrows or animals stand in a row. You say which way the one in the middle points.")]
        [StringFieldDisplay("Intro Welcome", "Welcome to Flanker! Please press Continue to learn how to play.")]
        public string IntroWelcome { get; set; } = "";

        [StringFieldDisplay("Quit Button", "Quit")]
        public string QuitButton { get; set; } = "";

        /// <summary>
        /// Serves both the welcome and the end screen, so other words have to suit both.
        /// </summary>
        [StringFieldDisplay("Continue Button", "Continue")]
        public string ContinueButton { get; set; } = "";

        [StringFieldDisplay("Practice Mixed Title", "Practice")]
        public string PracticeMixedTitle { get; set; } = "";

        /// <summary>
        /// Shown with cats and dogs, since the instructions below speak of an arrow.
        /// </summary>
        [HelpLine(MiddleAnimal)]
        [StringFieldDisplay(
            "Practice Mixed Instructions",
            "Tap on the button that corresponds to the direction of the middle arrow. Try to answer before the arrows go away!")]
        public string PracticeMixedInstructions { get; set; } = "";

        [StringFieldDisplay("Practice Mixed Play Button", "Practice")]
        public string PracticeMixedPlayButton { get; set; } = "";

        /// <summary>
        /// The remedial texts make up the second page that Play gives to Practise, next to the
        /// number of errors that practice permits. They have their own properties so that they can
        /// be worded differently from the first page.
        /// </summary>
        [StringFieldDisplay("Practice Mixed Remedial Title", "Practice")]
        public string PracticeMixedRemedialTitle { get; set; } = "";

        [HelpLine(MiddleAnimal)]
        [StringFieldDisplay(
            "Practice Mixed Remedial Instructions",
            "It looks like you got some wrong. Remember: tap on the button that corresponds to the direction of the middle arrow. "
            + "Try to answer before the arrows go away!")]
        public string PracticeMixedRemedialInstructions { get; set; } = "";

        [StringFieldDisplay("Practice Mixed Remedial Play Button", "Try Again")]
        public string PracticeMixedRemedialPlayButton { get; set; } = "";

        /// <summary>
        /// The usual title is empty, unlike those of the practice pages, so the instructions stand
        /// there without a heading.
        /// </summary>
        [StringFieldDisplay("Assessment Mixed Title", "")]
        public string AssessmentMixedTitle { get; set; } = "";

        [HelpLine(MiddleAnimal)]
        [StringFieldDisplay(
            "Assessment Mixed Instructions",
            "Now you will play the task for real. Remember: tap on the button that corresponds to the direction of the middle arrow. "
            + "Try to answer before the arrows go away!")]
        public string AssessmentMixedInstructions { get; set; } = "";

        /// <summary>
        /// Goes with the page after which the trials are recorded.
        /// </summary>
        [StringFieldDisplay("Assessment Mixed Play Button", "Play")]
        public string AssessmentMixedPlayButton { get; set; } = "";
    }
}
