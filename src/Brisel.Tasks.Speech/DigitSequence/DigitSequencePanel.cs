/*
 * Runs the trials in which digits are heard and typed back in order. CreateBoard loads the wording
 * and the renderer of the digits, and gives the board a way to ask how many digits there are.
 * Judge hands the typed answer to the renderer, and LogTrial records the answer along with each
 * input that led to it. The wording comes from the nested options, which a battery can carry.
 */
using Brisel.Shell;
using Brisel.Stimuli;
using Brisel.Tasks.Psychoacoustic;
using Quarl.Parameters;

namespace Brisel.Tasks.Speech;

/// <summary>Digits are heard, and typed in their order.</summary>
public sealed class DigitSequencePanel : SpeechPanel<DigitSequenceTask, DigitBoard>
{
    /// <summary>
    /// AllInputs and InputTimes come from the same list, so their entries match by position, while
    /// Responses can be shorter. If three digits are heard and 4, 7, Delete, 2, 9 are pressed,
    /// AllInputs is 4, 7, -1, 2, 9 and Responses is 4, 2, 9.
    /// </summary>
    private static readonly LogRecord<DigitSequencePanel> Trial = new("Hearing tasks", "Digit sequence, after each trial:")
    {
        { "Trial", "Number of the trial, from 0.", task => task.TrialNum },
        { "Targets", "The digits that were heard.", task => task.digits.Sequence.ToJson(digit => digit) },
        { "Responses", "The digits of the answer.", task => task.Board.Answer.ToJson(digit => digit) },
        {
            "AllInputs", "Each digit that was pressed, also those that had no place left, and -1 for each \"Delete\".",
            task => task.Board.Presses.ToJson(press => press.Input)
        },
        { "CorrectResponse", "Whether all digits are there and in order.", task => task.IsCorrect },
        { "PresentationTime", "ms since 1970", "When the sound began.", task => task.Player.Onset },
        { "InputTimes", "ms since 1970", "When each of `AllInputs` was pressed.", task => task.Board.Presses.ToJson(press => press.Time) },
        { "Sound", "How the sound was made: what was drawn by chance, the calibration, and the volume of the device (1 is full).", task => task.Measurement.DescribeSound(0) },
    };

    /// <summary>
    /// Both fields are null until CreateBoard has run; the help, the feedback texts, Judge and the
    /// log rely on them.
    /// </summary>
    private ConfigurationOptions texts = null!;
    private DigitSequenceRenderer digits = null!;

    /// <summary>
    /// Asks by the name of SubmitButtonText because the help line is attached to that property, in
    /// its HelpLine attribute.
    /// </summary>
    protected override string Help => texts.GetHelpLine(nameof(texts.SubmitButtonText));

    protected override string CorrectText => texts.FeedbackCorrectText;

    protected override string IncorrectText => texts.FeedbackIncorrectText;

    protected override DigitBoard CreateBoard()
    {
        texts = BatteryManager.GetConfiguration<ConfigurationOptions>();
        QuitButton.SetText(texts.QuitButtonText);
        digits = Measurement.GetStimulus<DigitSequenceRenderer>();
        // The count is read through the field each time the board asks, so it follows the
        // renderer's current sequence from trial to trial.
        return new(Room, FeedbackHeight, texts.SubmitButtonText, () => digits.Sequence.Count);
    }

    protected override bool Judge() => digits.VerifyTarget(Board.Answer);

    protected override void LogTrial() => Measurement.LogTrial(Trial, this);

    /// <summary>
    /// The feedback texts are read from here whenever the panel is asked for them. Those of the two
    /// buttons are read once, in CreateBoard, so a later change wouldn't reach the buttons.
    /// </summary>
    [PropertyChoiceTitle("Digit Sequence Options", "DigitSequenceOptions")]
    [PropertyChoiceInfo("What the task says to participants, in your own words.")]
    public sealed class ConfigurationOptions : CommonPropertyGroup, IBatteryStageConfiguration
    {
        public string BatteryStageName => "Digit Sequence";

        [StringFieldDisplay("Parameter Display Text", "Parameters")]
        [NoEffect("the parameters themselves stand there.")]
        public string ParameterDisplayText { get; set; } = "";

        [StringFieldDisplay("Feedback Correct Text", "Correct")]
        public string FeedbackCorrectText { get; set; } = "";

        [StringFieldDisplay("Feedback Incorrect Text", "Incorrect")]
        public string FeedbackIncorrectText { get; set; } = "";

        [HelpLine("Listen to the numbers. Then type them in the same order.")]
        [StringFieldDisplay("Submit Button Text", "Submit")]
        public string SubmitButtonText { get; set; } = "";

        [StringFieldDisplay("Quit Button Text", "Quit")]
        public string QuitButtonText { get; set; } = "";
    }
}
