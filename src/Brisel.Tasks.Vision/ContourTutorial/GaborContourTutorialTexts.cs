/*
 * Adds the tutorial's wording to its panel as a nested settings class. Play fetches it once at the
 * start and passes the texts to the quit button, the guide and the closing screen.
 */
using Brisel.Shell;
using Quarl.Parameters;

namespace Brisel.Tasks.Vision;

public sealed partial class GaborContourTutorialPanel
{
    /// <summary>All that the tutorial says. A battery may say it otherwise, or in another language.</summary>
    [PropertyChoiceTitle("Countour Tutorial Options", "ContourTutorialOptions")]
    [PropertyChoiceInfo("What the task says to participants, in your own words.")]
    public sealed class ConfigurationOptions : CommonPropertyGroup, IBatteryStageConfiguration
    {
        public string BatteryStageName => "Contour";

        [StringFieldDisplay("Quit Button", "Quit")]
        public string QuitButton { get; set; } = "";

        /// <summary>
        /// Goes to the guide together with the bottom text, before the first trial.
        /// </summary>
        [StringFieldDisplay("Explanation Title", "On each screen, tap the Shape as quickly as you can.")]
        public string ExplanationTitle { get; set; } = "";

        [StringFieldDisplay("Explanation Bottom Text", "Tap the Shape now to begin.")]
        public string ExplanationBottom { get; set; } = "";

        /// <summary>
        /// Shown for two seconds after the seventh hit, but not when too many misses ended the
        /// tutorial.
        /// </summary>
        [StringFieldDisplay("End Screen Text", "Great Job!")]
        public string EndScreenText { get; set; } = "";
    }
}
