/*
 * Runs a hearing task on the screen: sentences sound, the participant presses a colour and a
 * number, and the pair is checked against the target sentence. CreateBoard has to run first,
 * because it fills the texts, the renderer and the optional detailed log that the other overrides
 * read. Pause and GetReady settle what is waited for before the sentences, Judge checks the
 * answer, and LogTrial writes it down. The nested options hold the wording, which CreateBoard
 * hands to the board and the quit button.
 */
using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Stimuli.SpatialRelease;
using Brisel.Tasks.Psychoacoustic;
using Quarl.Data;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Speech;

/// <summary>A sentence that names a colour and a number, among others that do the same. The participant presses what the target named.</summary>
public sealed class SpatialReleasePanel : SpeechPanel<CRMGrid, ColorBoard>
{
    /// <summary>
    /// The columns are functions of the panel, not stored values, so a record tells what the board,
    /// the player and the renderer hold when it is written. The two response columns go through
    /// Answer and need a trial that was answered.
    /// </summary>
    private static readonly LogRecord<SpatialReleasePanel> Trial = new("Hearing tasks", "Spatial release, after each trial:")
    {
        { "Trial", "Number of the trial, from 0.", task => task.TrialNum },
        { "TargetColor", "The colour that the target named.", task => $"{task.sentences.Target.Color}" },
        { "TargetNumber", "Its number: `_1` to `_8`.", task => $"{task.sentences.Target.Number}" },
        { "ResponseColor", "The colour that was pressed.", task => $"{task.Answer.Color}" },
        { "ResponseNumber", "The number that was pressed: `_1` to `_8`.", task => $"{task.Answer.Number}" },
        { "CorrectResponse", "Whether both are right.", task => task.IsCorrect },
        { "PresentationTime", "ms since 1970", "When the sentences began.", task => task.Player.Onset },
        { "ResponseTime", "ms since 1970", "When the answer was pressed.", task => task.Board.ResponseTime },
        { "AlgorithmMetaData", "Where the procedure stood.", task => task.Task.GetAlgorithm().GetTrialMetaData() },
        {
            "TargetInfo", "What the target said: `callsign`, `number` (as it is spoken), `color`, `talker` (0 to 3 are men, 4 to 7 women) and `language`.",
            task => task.sentences.Target.Serialize()
        },
        { "MaskerAInfo", "The same for the first masker. One that is disabled has the number 9 and the talker 8.", task => task.sentences.MaskerA.Serialize() },
        { "MaskerBInfo", "The same for the second masker.", task => task.sentences.MaskerB.Serialize() },
        { "Sound", "How the sound was made: what was drawn by chance, the calibration, and the volume of the device (1 is full).", task => task.Measurement.DescribeSound(0) },
    };

    /// <summary>
    /// Null until CreateBoard has run, like the renderer below; nothing that reads them may be
    /// called earlier.
    /// </summary>
    private ConfigurationOptions texts = null!;
    private SpatialReleaseRenderer sentences = null!;
    /// <summary>
    /// Stays null while detailed logging is switched off, hence the null checks at its uses.
    /// </summary>
    private SpatialReleaseLogManager? detailedLog;

    /// <summary>
    /// The line is looked up by the name of the property that carries the HelpLine attribute, so
    /// the attribute has to stay on GoButtonText.
    /// </summary>
    protected override string Help => texts.GetHelpLine(nameof(texts.GoButtonText));

    protected override string CorrectText => texts.FeedbackCorrectText;

    protected override string IncorrectText => texts.FeedbackIncorrectText;

    /// <summary>
    /// Throws where the board holds no answer, so it may be read only once the participant has
    /// pressed.
    /// </summary>
    private (SelectionColor Color, SelectionNumber Number) Answer => Board.Answer!.Value;

    protected override ColorBoard CreateBoard()
    {
        texts = BatteryManager.GetConfiguration<ConfigurationOptions>();
        QuitButton.SetText(texts.QuitButtonText);
        sentences = Measurement.GetStimulus<SpatialReleaseRenderer>();
        // The setting is read here only, so switching it later does nothing to a board that
        // already exists.
        if (StandardSettings.SpatialReleaseLogging.IsOn) detailedLog = new(Assessment!, ScriptContext);
        // The labels are told apart only by their place in the list: blue, red, white, green.
        // Another order would put the words on the wrong rows.
        return new(
            Room, FeedbackHeight, [texts.BlueRowLabelText, texts.RedRowLabelText, texts.WhiteRowLabelText, texts.GreenRowLabelText],
            texts.GoButtonText, Task.AutoAdvance);
    }

    /// <summary>Nothing comes before the first sentence but the press that asks for it.</summary>
    protected override IEnumerator<Wait?> Pause() => TrialNum == 0 ? Enumerable.Empty<Wait?>().GetEnumerator() : base.Pause();

    /// <summary>
    /// The first trial waits for a press even with AutoAdvance, so that no sentence surprises the
    /// participant. With AutoAdvance, trial 0 waits and trial 1 goes straight on; without it, both
    /// wait.
    /// </summary>
    protected override IEnumerator<Wait?> GetReady()
    {
        HideFeedback();
        if (TrialNum > 0 && Task.AutoAdvance) yield break;
        Board.OfferNext();
        yield return Wait.Until(() => Board.IsReady);
    }

    /// <summary>
    /// Colour and number are handed over together, and the renderer, which knows the target,
    /// compares them.
    /// </summary>
    protected override bool Judge() => sentences.VerifyTarget(Answer.Color, Answer.Number);

    protected override void LogTrial()
    {
        // The general log is written in any case; the detailed one gets the same answer and times,
        // plus the logged parameters of the assessment.
        Measurement.LogTrial(Trial, this);
        detailedLog?.LogResponse(new(
            TrialNum, Answer.Color, Answer.Number, Player.Onset, Board.ResponseTime, Assessment!.GetLoggedParameters(),
            Task.GetAlgorithm().GetTrialMetaData()));
    }

    protected override void TakeThresholds(JsonArray thresholds) => detailedLog?.LogEnd(thresholds);

    [PropertyChoiceTitle("Spatial Release Options", "SpatialReleaseOptions")]
    [PropertyChoiceInfo("What the hearing task \"CRM Grid\" says to participants, in your own words.")]
    public sealed class ConfigurationOptions : CommonPropertyGroup, IBatteryStageConfiguration
    {
        public string BatteryStageName => "Spatial Release";

        [HelpLine("Press the color and the number that you hear.")]
        [StringFieldDisplay("Go Button Text", "Go")]
        public string GoButtonText { get; set; } = "";

        [StringFieldDisplay("Quit Button Text", "Quit")]
        public string QuitButtonText { get; set; } = "";

        [StringFieldDisplay("Parameter Display Text", "Parameters")]
        [NoEffect("the parameters themselves stand there.")]
        public string ParameterDisplayText { get; set; } = "";

        [StringFieldDisplay("Feedback Correct Text", "Correct")]
        public string FeedbackCorrectText { get; set; } = "";

        [StringFieldDisplay("Feedback Incorrect Text", "Incorrect")]
        public string FeedbackIncorrectText { get; set; } = "";

        [StringFieldDisplay("Blue Row Label Text", "Blue")]
        public string BlueRowLabelText { get; set; } = "";

        [StringFieldDisplay("Red Row Label Text", "Red")]
        public string RedRowLabelText { get; set; } = "";

        [StringFieldDisplay("White Row Label Text", "White")]
        public string WhiteRowLabelText { get; set; } = "";

        [StringFieldDisplay("Green Row Label Text", "Green")]
        public string GreenRowLabelText { get; set; } = "";
    }
}
