/*
 * Sets up the four-interval panel for answers without a direction: the participant only picks one
 * of the two middle sounds. The course of a trial comes from `FourIntervalPanel`; this class
 * supplies the question, the text to quit and the log record.
 */
using Brisel.Shell;
using Quarl.Parameters;

namespace Brisel.Tasks.Psychoacoustic;

/// <summary>Four sounds, and the question which of the two in the middle was another.</summary>
public sealed class QAAQPanel : FourIntervalPanel
{
    /// <summary>
    /// Static, so it can hold no trial's values; `LogTrial` passes the panel they are read from.
    /// </summary>
    private static readonly LogRecord<FourIntervalPanel> Record = new("Hearing tasks", "Four intervals, after each trial:") { Trial };

    protected override bool AsksDirection => false;

    /// <summary>
    /// Looked up at each call, not kept.
    /// </summary>
    protected override string GetQuitButtonText() => BatteryManager.GetConfiguration<ConfigurationOptions>().QuitButtonText;

    protected override void LogTrial() => Measurement.LogTrial(Record, this);

    [PropertyChoiceTitle("QAAQ Options", "QAAQOptions")]
    [PropertyChoiceInfo("What the hearing task \"Four Interval\" says to participants, in your own words.")]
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
