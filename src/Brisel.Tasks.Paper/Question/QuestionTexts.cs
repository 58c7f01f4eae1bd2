using Brisel.Shell;
using Quarl.Parameters;

namespace Brisel.Tasks.Paper;

public sealed partial class QuestionPanel
{
    /// <summary>What questions and question sets say, and how their sheet lies.</summary>
    [PropertyChoiceTitle("Question Options", "QuestionOptions")]
    [PropertyChoiceInfo("What the task says to participants, in your own words.")]
    public sealed class ConfigurationOptions : CommonPropertyGroup, IBatteryStageConfiguration
    {
        public string BatteryStageName => "Question";

        [HelpLine("Choose an answer to go on.")]
        [StringFieldDisplay("Continue Button Text", "Continue")]
        public string ContinueButtonText { get; set; } = "";

        /// <summary>Stands where the button will be.</summary>
        public string WaitingText => this.GetHelpLine(nameof(ContinueButtonText));

        [StringFieldDisplay("Tap Arrow Text", "TAP")]
        public string TapArrowText { get; set; } = "";

        [BoolDisplay("Landscape Orientation", initial: false)]
        [FieldInfo(Explained.Landscape)]
        public bool Landscape { get; set; }
    }
}
