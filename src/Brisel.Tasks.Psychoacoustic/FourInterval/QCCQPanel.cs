/*
 * Sets up the four-interval panel for answers with a direction, so that a choice is a sound
 * together with up or down. The course of a trial comes from `FourIntervalPanel`; this class
 * supplies the question, the text to quit and a log record with one more column.
 */
using Brisel.Shell;
using Quarl.Parameters;

namespace Brisel.Tasks.Psychoacoustic;

/// <summary>Four sounds, and the question which of the two in the middle was another, and whether it went up or down.</summary>
public sealed class QCCQPanel : FourIntervalPanel
{
    /// <summary>
    /// The added column reads `Answer` from the panel that `LogTrial` passes, so a row makes sense
    /// only once the trial is answered. As targets go up, `Down` marks a wrong answer even for the
    /// right sound.
    /// </summary>
    private static readonly LogRecord<FourIntervalPanel> Record =
        new("Hearing tasks", "Four intervals with directions, after each trial. Targets always go up.")
        {
            Trial,
            { "ResponseDirection", "`Up` or `Down`, as it was answered.", task => task.Answer.IsUp ? "Up" : "Down" },
        };

    protected override bool AsksDirection => true;

    protected override string GetQuitButtonText() => BatteryManager.GetConfiguration<ConfigurationOptions>().QuitButtonText;

    protected override void LogTrial() => Measurement.LogTrial(Record, this);

    [PropertyChoiceTitle("QCCQ Options", "QCCQOptions")]
    [PropertyChoiceInfo("What the hearing task \"Four Interval Discrimination\" says to participants, in your own words.")]
    public sealed class ConfigurationOptions : CommonPropertyGroup, IBatteryStageConfiguration
    {
        public string BatteryStageName => "QCCQ";

        [StringFieldDisplay("Parameter Display Text", "Parameters")]
        [NoEffect("the parameters themselves stand there.")]
        public string ParameterDisplayText { get; set; } = "";

        [StringFieldDisplay("Quit Button Text", "Quit")]
        public string QuitButtonText { get; set; } = "";
    }
}
