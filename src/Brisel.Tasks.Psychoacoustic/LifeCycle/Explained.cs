/*
 * Keeps help texts in one place, so that settings which mean the same are explained alike. They
 * are constants because attributes such as `FieldInfo` on `DetectionTask` accept nothing else. The
 * numbers in them are only words: changing one here changes no default, so text and default must
 * be kept in step by hand.
 */
namespace Brisel.Tasks.Psychoacoustic;

/// <summary>What the settings do that assessments share with the stages of the sound box.</summary>
internal static class Explained
{
    public const string TrialCount = "How many trials there were.";
    public const string AverageResponseTime = "How long answers took on average, in ms. -1 without any.";
    public const string FalseAlarmCount = "How often people answered without having heard anything.";
    public const string PresentationText = "Stands on the screen while the sound plays.";
    public const string ResponseText = "The question after the sound. Without any text: \"Did you hear the sound?\"";
    public const string HideButtons = "On: the buttons are there only while they can be pressed.";
    public const string OpenInstructions = "Stands on the screen all the time.";
    public const string ResponseTimeInterval = "A press counts for the sound until so long after its beginning. Usually 3000 ms.";
    public const string OpenFeedback = "How long the button lights up when it is pressed. Usually 750 ms.";
    public const string SelectionInstructions = "The question. Without a text: \"Which answer fits the sound?\"";
    public const string Answer = "One of the answers. Without a text there is no such button.";
    public const string TrialPause = "The pause before each trial. Usually 500 ms.";
    /// <summary>
    /// In ms, while `RepeatingPanel` counts its pauses in seconds: 250 here is 0.25 there.
    /// </summary>
    public const string RepetitionPause = "The pause before the sound comes again. Usually 250 ms.";
    /// <summary>
    /// With a mean, answers 2, 3 and 4 give 3. A silent run of `RepeatingPanel` hands over NaN
    /// instead.
    /// </summary>
    public const string AverageResponse = "The answers as numbers from 1 to 4, made into one result by the algorithm. Mostly it is their mean.";
    public const string WarningText = "Said to people who answer without having heard anything.";
    /// <summary>
    /// In seconds, unlike the pauses above.
    /// </summary>
    public const string MessageTime = "So long the text stays before people can go on. Usually 6 s.";
    /// <summary>
    /// With 3, the fourth such answer is the first to be remarked on.
    /// </summary>
    public const string FalseAlarmsForgiven = "So many such answers pass without a word. Usually 3.";
}
