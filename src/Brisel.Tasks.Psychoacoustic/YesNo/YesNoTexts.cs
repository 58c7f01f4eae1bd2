/*
 * Holds the wording that YesNoPanel uses beyond the texts of the single task: the quit button, the
 * button on error messages, and the question whether people are ready. PlayTrials fetches these
 * options once, before the first trial, and builds its messages from them.
 */
using Brisel.Shell;
using Quarl.Parameters;

namespace Brisel.Tasks.Psychoacoustic;

public sealed partial class YesNoPanel
{
    /// <summary>What the task says besides the texts of its assessment.</summary>
    [PropertyChoiceTitle("Yes/No Options", "YesNoOptions")]
    [PropertyChoiceInfo("What the task says to participants, in your own words.")]
    public sealed class ConfigurationOptions : CommonPropertyGroup, IBatteryStageConfiguration
    {
        /// <summary>
        /// The same string that YesNoTask passes to its base class.
        /// </summary>
        public string BatteryStageName => "YesNo";

        [StringFieldDisplay("Quit Button Text", "Quit")]
        public string QuitButtonText { get; set; } = "";

        /// <summary>
        /// Stands on the message for false alarms as well as on the one for timeouts.
        /// </summary>
        [StringFieldDisplay("Error Confirmed Button Text", "Acknowledged")]
        public string ErrorConfirmedText { get; set; } = "";

        [StringFieldDisplay("Engagement Title Text", "Are you ready to continue?")]
        public string EngagementTitleText { get; set; } = "";

        /// <summary>
        /// Names the two buttons in plain words, so it has to be changed along with their texts
        /// below.
        /// </summary>
        [MultiLineStringFieldDisplay("Engagement Body Text", "Press \"Yes\" if you are ready.\nPress \"No\" if you require a break.")]
        public string EngagementBodyText { get; set; } = "";

        [StringFieldDisplay("Engagement Yes Button Text", "Yes")]
        public string EngagementYesButtonText { get; set; } = "";

        [StringFieldDisplay("Engagement No Button Text", "No")]
        public string EngagementNoButtonText { get; set; } = "";
    }
}
