/*
 * Declares the wording that the panel fetches from the battery's configuration at the start of
 * PlayTrials. Button captions and the engagement question are shown as they stand here. The
 * instructions and the error text only decide whether the task's own texts appear, so rewording
 * them changes nothing on the screen.
 */
using Brisel.Shell;
using Quarl.Parameters;

namespace Brisel.Tasks.Psychoacoustic;

public sealed partial class OpenIntervalPanel
{
    /// <summary>What the task says besides the texts of its assessment. Where the first two are blank, the assessment's aren't shown.</summary>
    [PropertyChoiceTitle("Open Interval Options", "OpenIntervalOptions")]
    [PropertyChoiceInfo("What the task says to participants, in your own words.")]
    public sealed class ConfigurationOptions : CommonPropertyGroup, IBatteryStageConfiguration
    {
        public string BatteryStageName => "Open Interval";

        [StringFieldDisplay("Instructions Text", "Push the button when you hear the tones, even if they are very quiet.")]
        public string InstructionsText { get; set; } = "";

        /// <summary>
        /// When this is blank, the panel passes an empty text to the message, but still counts the
        /// false alarm.
        /// </summary>
        [MultiLineStringFieldDisplay(
            "Error Text",
            "Oops!  You responded when no sound was being played. "
            + "Try to be very careful and make sure you can hear the sound before you respond.")]
        public string ErrorText { get; set; } = "";

        [StringFieldDisplay("Error Confirmed Button Text", "Acknowledged")]
        public string ErrorConfirmedText { get; set; } = "";

        [StringFieldDisplay("Quit Button Text", "Quit")]
        public string QuitButtonText { get; set; } = "";

        [StringFieldDisplay("Engagement Title Text", "Are you ready to continue?")]
        public string EngagementTitleText { get; set; } = "";

        [MultiLineStringFieldDisplay("Engagement Body Text", "Press \"Yes\" if you are ready.\nPress \"No\" if you require a break.")]
        public string EngagementBodyText { get; set; } = "";

        /// <summary>
        /// Goes to the message first and so becomes button 0, which Judge takes as being ready.
        /// </summary>
        [StringFieldDisplay("Engagement Yes Button Text", "Yes")]
        public string EngagementYesButtonText { get; set; } = "";

        /// <summary>
        /// Choosing this makes Judge ask for a break, however quick the answer was.
        /// </summary>
        [StringFieldDisplay("Engagement No Button Text", "No")]
        public string EngagementNoButtonText { get; set; } = "";
    }
}
