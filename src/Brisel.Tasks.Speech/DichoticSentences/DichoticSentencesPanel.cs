/*
 * Runs the trials in which two of six sentences are heard at once and two are pressed. CreateBoard
 * fetches the renderer of the sound and builds the board from the sentences in its language; Help,
 * Judge and the log then read that same renderer. Judge compares the presses with the targets and
 * keeps the tally that AdditionalResults hands out.
 */
using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Stimuli;
using Brisel.Tasks.Psychoacoustic;

namespace Brisel.Tasks.Speech;

/// <summary>Two sentences at the same time, mostly one at each ear, and the question which two of six they were.</summary>
public sealed class DichoticSentencesPanel : SpeechPanel<DSITask, SentenceBoard>
{
    /// <summary>
    /// The functions read the panel that LogTrial passes in, so the presses must still be on the
    /// board when a trial is logged; SentenceBoard.Clear drops them.
    /// </summary>
    private static readonly LogRecord<DichoticSentencesPanel> Trial = new("Hearing tasks", "Dichotic sentences, after each trial:")
    {
        { "Trial", "Number of the trial, from 0.", task => task.TrialNum },
        {
            "Targets", "The sentences that were heard, from 0 to 5 as they stand on the screen; that of the first track first.",
            task => new JsonArray(task.sentences.Targets.A, task.sentences.Targets.B)
        },
        { "Responses", "The sentences that were pressed, in their order.", task => task.Board.Presses.ToJson(press => press.Sentence) },
        { "CorrectResponse", "Whether both are right.", task => task.IsCorrect },
        { "PresentationTime", "ms since 1970", "When the sentences began.", task => task.Player.Onset },
        { "ResponseTimes", "ms since 1970", "When each of the answers was pressed.", task => task.Board.Presses.ToJson(press => press.Time) },
        { "Sound", "How the sound was made: what was drawn by chance, the calibration, and the volume of the device (1 is full).", task => task.Measurement.DescribeSound(0) },
    };

    /// <summary>
    /// Null until CreateBoard has run. Help, Judge and the log use it without a check, so none of
    /// them may come earlier.
    /// </summary>
    private DichoticSentencesRenderer sentences = null!;
    /// <summary>
    /// Hits and misses grow in Judge alone, by one in all for each call, and aren't set back here.
    /// Judging a trial twice would count it twice.
    /// </summary>
    private int hits;
    private int misses;

    protected override double? FeedbackDuration => Task.FeedbackDuration;

    /// <summary>Whoever hears Spanish reads it, too.</summary>
    protected override string Help => sentences.Language == SentenceLanguage.English
        ? "You will hear two sentences at once. Press both."
        : "Vas a oír dos frases a la vez. Pulsa las dos.";

    protected override JsonObject AdditionalResults => new() { ["Hits"] = hits, ["Misses"] = misses };

    protected override SentenceBoard CreateBoard()
    {
        sentences = Measurement.GetStimulus<DichoticSentencesRenderer>();
        // Any language but English gets the Spanish sentences, by the same test as in Help, so the
        // two agree.
        var texts = sentences.Language == SentenceLanguage.English ? Material.DichoticSentences.English : Material.DichoticSentences.Spanish;
        return new(Room, FeedbackHeight, texts, Task.MaskSentences);
    }

    protected override bool Judge()
    {
        var isCorrect = sentences.VerifyTargets(Board.Presses.Select(press => press.Sentence));
        if (isCorrect) hits++;
        else misses++;
        return isCorrect;
    }

    protected override void LogTrial() => Measurement.LogTrial(Trial, this);
}
