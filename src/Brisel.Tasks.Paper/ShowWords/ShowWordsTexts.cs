using Brisel.Shell;
using Quarl.Parameters;

namespace Brisel.Tasks.Paper;

public sealed partial class ShowWordsPanel
{
    /// <summary>What all tasks with words say, and how their sheet lies.</summary>
    [PropertyChoiceTitle("Word List Options", "WordListOptions")]
    [PropertyChoiceInfo("What the task says to participants, in your own words.")]
    public sealed class ConfigurationOptions : CommonPropertyGroup, IBatteryStageConfiguration
    {
        public string BatteryStageName => "ACT: Word List";

        [StringFieldDisplay("Continue Button Text", "Continue")]
        public string ContinueButtonText { get; set; } = "";

        [StringFieldDisplay("Tap Arrow Text", "TAP")]
        public string TapArrowText { get; set; } = "";

        [StringFieldDisplay("Next Word Button Text", "Next Word")]
        public string NextWordButtonText { get; set; } = "";

        [StringFieldDisplay("Yes Button Text", "YES")]
        public string YesButtonText { get; set; } = "";

        [StringFieldDisplay("No Button Text", "NO")]
        public string NoButtonText { get; set; } = "";

        [StringFieldDisplay("Time's Up Text", "Time's up")]
        public string TimesUpText { get; set; } = "";

        [StringFieldDisplay("Instructions Title Text", "Instructions")]
        public string InstructionsTitleText { get; set; } = "";

        [StringFieldDisplay("Show Words Title Text", "Word List")]
        public string ShowWordsTitleText { get; set; } = "";

        [HelpLine("Was this word in the list?")]
        [StringFieldDisplay("Recognition Title Text", "Word List Recognition")]
        public string RecognitionTitleText { get; set; } = "";

        /// <summary>Shown while a recording is being read.</summary>
        [StringFieldDisplay("Initializing Story Text", "Initializing: Please wait...")]
        public string InitializingStoryText { get; set; } = "";

        [BoolDisplay("Landscape Orientation", initial: false)]
        [FieldInfo(Explained.Landscape)]
        public bool Landscape { get; set; }
    }
}
