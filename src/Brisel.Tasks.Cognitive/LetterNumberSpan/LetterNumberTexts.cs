/*
 * Supplies the texts of the letter-number task as a group of settings nested in its panel, so that
 * a battery can replace them. The panel fetches the group at the start of `Play` and picks between
 * variants by whether the sequences are spoken and whether the assessment is shuffled. The English
 * defaults stand in the attributes, and the pieces they share are constants joined at compile
 * time. Texts may carry markup for bold and italics.
 */
using Brisel.Shell;
using Quarl.Parameters;

namespace Brisel.Tasks.Cognitive;

public sealed partial class LetterNumberSpanPanel
{
    /// <summary>All that the task says. A battery may say it otherwise, or in another language.</summary>
    [PropertyChoiceTitle("Letter Number Options", "LetterNumberOptions")]
    [PropertyChoiceInfo("What the task says to participants, in your own words.")]
    public sealed class ConfigurationOptions : CommonPropertyGroup, IBatteryStageConfiguration
    {
        /// <summary>
        /// Attribute arguments must be constant expressions, so this and the pieces below have to
        /// stay `const`; a `static readonly` string would not compile there.
        /// </summary>
        private const string Keys = "<b><i>Done</i></b>, or press <b><i>Return</i></b> on a keyboard";

        /// <summary>
        /// The order told here, digits and then letters, is the one in which `PresentAndAsk` opens
        /// the two pads. Change one only with the other.
        /// </summary>
        private const string HowToAnswer =
            "Then enter the numbers, starting with the lowest, and tap " + Keys + ".\n"
            + "After that, enter the letters in alphabetical order, and tap <b><i>Done</i></b> or press <b><i>Return</i></b> again.";

        /// <summary>
        /// Each of the two entries waits for its own "Done". Without the second one the trial does
        /// not go on.
        /// </summary>
        private const string TapAfterEach = "Remember to tap <b><i>Done</i></b> or press <b><i>Return</i></b> after the numbers, and again after the letters.";

        /// <summary>
        /// Ends with an empty line, so that whatever is joined to it starts a new paragraph.
        /// </summary>
        private const string FinalPhase = "Now begins the final phase.\n\n";

        private const string TryYourBest = "Try your best to sort the letters and numbers!";

        /// <summary>
        /// Starts in the middle of a sentence, so it fits only behind a text that ends with a
        /// comma, as in both shuffle texts.
        /// </summary>
        private const string RandomLength = "but each has a random number of characters. Some will be short and some will be long.\n\n";

        public string BatteryStageName => "Letter Number";

        /// <summary>
        /// The property itself starts empty; the default is the second argument of the attribute.
        /// The same holds for the other texts of this group.
        /// </summary>
        [StringFieldDisplay("Intro Title Field", "Letters And Numbers")]
        public string IntroTitleField { get; set; } = "";

        [MultiLineStringFieldDisplay(
            "Intro Text Field",
            "Remember and sort letters and numbers.\n\n"
            + "You will see a sequence of mixed numbers and letters, one at a time. Keep all of them in mind until the sequence is over.\n\n"
            + HowToAnswer)]
        public string IntroTextField { get; set; } = "";

        /// <summary>
        /// Used when the sequences are really spoken. If audio is on but a recording is missing,
        /// participants get the text above, so both need the same instructions apart from seeing or
        /// hearing.
        /// </summary>
        [MultiLineStringFieldDisplay(
            "Intro Text Field Audio",
            "Remember and sort letters and numbers.\n\n"
            + "You will hear a sequence of mixed numbers and letters, one at a time. Keep all of them in mind until the sequence is over.\n\n"
            + HowToAnswer)]
        public string IntroTextFieldAudio { get; set; } = "";

        [StringFieldDisplay("Intro Play Button Text", "Next")]
        public string IntroPlayButtonText { get; set; } = "";

        /// <summary>
        /// Heads the page before the repeated practice as well.
        /// </summary>
        [StringFieldDisplay("Practice Title Field", "Letters And Numbers")]
        public string PracticeTitleField { get; set; } = "";

        /// <summary>
        /// Comes up a second time, behind the remedial text, for those who made more than two
        /// mistakes, so it should read well in both places.
        /// </summary>
        [MultiLineStringFieldDisplay(
            "Practice Text Field",
            "For example, the sequence is <b>9  P  3  C</b>.\n\n"
            + "Enter the numbers as <b>39</b>, because 3 is lower than 9, and tap <b><i>Done</i></b> or press <b><i>Return</i></b>.\n"
            + "Then enter the letters as <b>CP</b>, because C comes before P in the alphabet, and tap <b><i>Done</i></b> or press "
            + "<b><i>Return</i></b>.\n\n"
            + "<i>Careful: only the last character that you entered can be deleted.</i>")]
        public string PracticeTextField { get; set; } = "";

        /// <summary>
        /// The panel joins this directly to the front of the practice text and adds nothing between
        /// them. The line breaks at the end keep the two apart, and a replacement needs them too.
        /// </summary>
        [MultiLineStringFieldDisplay("Practice Remedial Text Field", "It looks like there were a couple errors.  Go ahead and try it again.\n\n")]
        public string PracticeRemedialTextField { get; set; } = "";

        [StringFieldDisplay("Practice Play Button Text", "Practice")]
        public string PracticePlayButtonText { get; set; } = "";

        [StringFieldDisplay("Calibration Title Field", "Letters And Numbers")]
        public string CalibrationTitleField { get; set; } = "";

        /// <summary>
        /// The promise of longer sequences holds because the calibration adds one character after
        /// every two trials.
        /// </summary>
        [MultiLineStringFieldDisplay(
            "Calibration Text Field",
            "Well done!  That is the end of the practice.\n\n"
            + "The next phase tests your limits. The trials look like those of the practice, but the sequences get longer and longer. "
            + "Everybody makes mistakes at some point. Enter as much as you remember, and go on.\n\n" + TapAfterEach)]
        public string CalibrationTextField { get; set; } = "";

        [MultiLineStringFieldDisplay(
            "Calibration Text Field Audio",
            "Well done!  That is the end of the practice.\n\n"
            + "The next phase tests your limits. The trials sound like those of the practice, but the sequences get longer and longer. "
            + "Everybody makes mistakes at some point. Enter as much as you remember, and go on.\n\n" + TapAfterEach)]
        public string CalibrationTextFieldAudio { get; set; } = "";

        [StringFieldDisplay("Calibration Play Button Text", "Start")]
        public string CalibrationPlayButtonText { get; set; } = "";

        [StringFieldDisplay("Assessment Title Field", "Letters And Numbers")]
        public string AssessmentTitleField { get; set; } = "";

        /// <summary>
        /// Shown only when `ShuffleTest` is off. The lengths then rise in order, three sequences of
        /// each, so the text says nothing of random lengths.
        /// </summary>
        [MultiLineStringFieldDisplay("Assessment Text Field", FinalPhase + "The trials look like the ones you have just completed.\n\n" + TryYourBest)]
        public string AssessmentTextField { get; set; } = "";

        [MultiLineStringFieldDisplay("Assessment Text Field Audio", FinalPhase + "The trials sound like the ones you have just completed.\n\n" + TryYourBest)]
        public string AssessmentTextFieldAudio { get; set; } = "";

        /// <summary>
        /// The usual text for shown sequences, as `ShuffleTest` is on by default. What is random is
        /// the order: each of the four lengths still comes three times.
        /// </summary>
        [MultiLineStringFieldDisplay(
            "Assessment Shuffle Text Field", FinalPhase + "The trials look like the ones you have just completed, " + RandomLength + TryYourBest)]
        public string AssessmentShuffleTextField { get; set; } = "";

        [MultiLineStringFieldDisplay(
            "Assessment Shuffle Text Field Audio",
            FinalPhase + "The trials sound like the ones you have just completed, " + RandomLength + TryYourBest)]
        public string AssessmentShuffleTextFieldAudio { get; set; } = "";

        [StringFieldDisplay("Assessment Play Button Text", "Start")]
        public string AssessmentPlayButtonText { get; set; } = "";

        /// <summary>
        /// Set on the quit button as `Play` begins, so it is there during the task. The button of
        /// the last page has its own text.
        /// </summary>
        [StringFieldDisplay("Quit Button Text", "Quit")]
        public string QuitButtonText { get; set; } = "";

        /// <summary>
        /// Shown also when the score is hidden, since only the text below it is then left empty.
        /// </summary>
        [StringFieldDisplay("Finish Title Field", "Congratulations!")]
        public string FinishTitleField { get; set; } = "";

        /// <summary>
        /// The panel replaces the marks by plain, case-sensitive text replacement: 7 right answers
        /// give "Hits: 7" and "Misses: 5". A mark that is left out is simply not shown, and `{N}`
        /// becomes 0.
        /// </summary>
        [MultiLineStringFieldDisplay("Finish Text Field", "Hits: {H}\n\nMisses: {M}\nNo Response: {N}")]
        public string FinishTextField { get; set; } = "";

        [StringFieldDisplay("Finish Play Button Text", "Replay Full")]
        [NoEffect("nobody can play again from the last page.")]
        public string FinishPlayButtonText { get; set; } = "";

        [StringFieldDisplay("Finish Quit Button Text", "Continue")]
        public string FinishQuitButtonText { get; set; } = "";
    }
}
