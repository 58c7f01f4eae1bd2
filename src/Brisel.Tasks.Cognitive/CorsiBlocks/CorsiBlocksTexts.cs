/*
 * Keeps the wording of Corsi blocks as settings, with the usual text in the attribute of each
 * property. Play fetches the whole set once and keeps it in texts, from where the panel's pages,
 * titles and buttons take it. Words in braces are placeholders: Introduce replaces {ORDER} and
 * {ForwardOrReverse}, and Fill replaces {NAME}, {ACTION}, {CorsiTaskName} and {ANIMAL}. Texts that
 * don't pass through these methods would show such a placeholder as it is written.
 */
using Brisel.Shell;
using Quarl.Parameters;

namespace Brisel.Tasks.Cognitive;

public sealed partial class NeoCorsiBlocksPanel
{
    /// <summary>All that the task says. A battery may say it otherwise, or in another language.</summary>
    [PropertyChoiceTitle("Corsi Options", "CorsiOptions")]
    [PropertyChoiceInfo("What the task says to participants, in your own words.")]
    public sealed class ConfigurationOptions : CommonPropertyGroup, IBatteryStageConfiguration
    {
        public string BatteryStageName => "Corsi";

        /// <summary>
        /// Comes onto the button with the first tap, when AllowDone also makes it pressable.
        /// </summary>
        [StringFieldDisplay("Done Button", "Done")]
        public string DoneButton { get; set; } = "";

        /// <summary>
        /// Stands on the done button while the sequence is being shown.
        /// </summary>
        [StringFieldDisplay("Watch Button", "Watch")]
        public string WatchButton { get; set; } = "";

        /// <summary>
        /// Stands on the done button until something is tapped. The sequencing task puts the select
        /// text there instead.
        /// </summary>
        [StringFieldDisplay("Your Turn Button", "Your Turn")]
        public string YourTurnButton { get; set; } = "";

        /// <summary>
        /// Not a button: Introduce writes it into the small muted label in the corner during
        /// practice, where the assessment has ExplanationAssessment.
        /// </summary>
        [StringFieldDisplay("Practice Button", "Practice")]
        public string PracticeButton { get; set; } = "";

        /// <remarks>The button says how long it still takes. Stored batteries keep the setting.</remarks>
        [StringFieldDisplay("Start Button", "Start")]
        public string StartButton { get; set; } = "";

        /// <summary>
        /// Stands on the button of an explanation while that can't be pressed yet. ReadyButton then
        /// takes its place.
        /// </summary>
        [StringFieldDisplay("Loading Button", "Loading...")]
        public string LoadingButton { get; set; } = "";

        [StringFieldDisplay("Ready Button", "Ready")]
        public string ReadyButton { get; set; } = "";

        /// <summary>
        /// Handed to the sorting step of the complex task.
        /// </summary>
        [StringFieldDisplay("Drag Button", "Drag")]
        public string DragButton { get; set; } = "";

        [StringFieldDisplay("Continue Button", "Continue")]
        public string ContinueButton { get; set; } = "";

        [StringFieldDisplay("Quit Button", "Quit")]
        public string QuitButton { get; set; } = "";

        /// <summary>
        /// The sequencing task swaps this for the clear text of the animal asked for, and the end
        /// of the trial brings it back.
        /// </summary>
        [StringFieldDisplay("Clear Button", "Clear")]
        public string ClearButton { get; set; } = "";

        [StringFieldDisplay("Stimulus Name: Blocks", "Blocks")]
        public string StimulusNameBlocks { get; set; } = "";

        /// <summary>
        /// Only fills {ANIMAL}, since no stimulus type shows monkeys alone.
        /// </summary>
        [StringFieldDisplay("Stimulus Name: Monkeys", "Monkeys")]
        public string StimulusNameMonkeys { get; set; } = "";

        /// <summary>
        /// Fills {NAME} when only gophers are shown, and {ANIMAL} when they come with dogs.
        /// </summary>
        [StringFieldDisplay("Stimulus Name: Gophers", "Gophers")]
        public string StimulusNameGophers { get; set; } = "";

        [StringFieldDisplay("Stimulus Name: Dogs and Monkeys", "Dogs and Monkeys")]
        public string StimulusNameDogsMonkeys { get; set; } = "";

        [StringFieldDisplay("Stimulus Name: Dogs and Gophers", "Dogs and Gophers")]
        public string StimulusNameDogsGophers { get; set; } = "";

        /// <summary>
        /// Fills {ACTION} for all animals; blocks use StimulusActionChangeColor. It stands inside a
        /// sentence, hence the small letter.
        /// </summary>
        [StringFieldDisplay("Stimulus Action: Appear", "appear")]
        public string StimulusActionAppear { get; set; } = "";

        [StringFieldDisplay("Stimulus Action: Change Color", "change color")]
        public string StimulusActionChangeColor { get; set; } = "";

        /// <summary>
        /// The select texts serve as title and as done button while one kind of animal is asked
        /// for. They skip Fill, so each animal needs its own.
        /// </summary>
        [StringFieldDisplay("Select Gophers", "Select Gophers")]
        public string SelectGophers { get; set; } = "";

        [StringFieldDisplay("Clear Gophers", "Clear Gophers")]
        public string ClearGophers { get; set; } = "";

        [StringFieldDisplay("Select Monkeys", "Select Monkeys")]
        public string SelectMonkeys { get; set; } = "";

        [StringFieldDisplay("Clear Monkeys", "Clear Monkeys")]
        public string ClearMonkeys { get; set; } = "";

        [StringFieldDisplay("Select Dogs", "Select Dogs")]
        public string SelectDogs { get; set; } = "";

        [StringFieldDisplay("Clear Dogs", "Clear Dogs")]
        public string ClearDogs { get; set; } = "";

        [StringFieldDisplay("Task Name: Simple Corsi", "Simple Corsi")]
        public string TaskNameSimpleCorsi { get; set; } = "";

        [StringFieldDisplay("Task Name: Complex Corsi", "Complex Corsi")]
        public string TaskNameComplexCorsi { get; set; } = "";

        [StringFieldDisplay("Task Name: Sequencing Corsi", "Sequencing Corsi")]
        public string TaskNameSequencingCorsi { get; set; } = "";

        [StringFieldDisplay("Explanation: Assessment", "Assessment")]
        public string ExplanationAssessment { get; set; } = "";

        /// <summary>
        /// Fills {ForwardOrReverse} in reverse stages. Forward stages put nothing there.
        /// </summary>
        [StringFieldDisplay("Explanation: Name Reverse", "Reverse")]
        public string ExplanationNameReverse { get; set; } = "";

        /// <summary>
        /// Fills {ORDER} in the forward stages, in the middle of a sentence.
        /// </summary>
        [StringFieldDisplay("Explanation: Order Same", "same")]
        public string ExplanationOrderSame { get; set; } = "";

        [StringFieldDisplay("Explanation: Order Reverse", "reverse")]
        public string ExplanationOrderReverse { get; set; } = "";

        [MultiLineStringFieldDisplay(
            "Explanation: Complex Desc",
            "You will also have to perform a sorting task after the {NAME} {ACTION}. Drag the <color=#A66B00>monkey</color> to the "
            + "<color=#A66B00>banana</color> or the <color=#B3382C>dog</color> to the <color=#B3382C>bone</color>. Make sure you get this right at least "
            + "85% of the time or you may have to retake the assessment.")]
        public string ExplanationComplexDesc { get; set; } = "";

        /// <summary>
        /// The steps must stay in the order in which PlayTrial asks: the other animal first, the
        /// dogs second.
        /// </summary>
        [MultiLineStringFieldDisplay(
            "Explanation: Sequencing Desc",
            "The selection process will be split.\n Step 1: Select only the locations of the <b>{ANIMAL}</b> in the sequence first, then hit "
            + "submit.\n Step 2: Select the locations of the <b>dogs</b> in the order they appeared in the sequence and hit submit again.")]
        public string ExplanationSequencingDesc { get; set; } = "";

        /// <summary>
        /// For the reverse practice of the complex task this becomes "Reverse Complex Corsi
        /// Practice", for the forward one "Complex Corsi Practice".
        /// </summary>
        [StringFieldDisplay("Practice Title", "{ForwardOrReverse} {CorsiTaskName} Practice")]
        public string PracticeTitle { get; set; } = "";

        /// <summary>
        /// Also used before an assessment. With blocks it begins "You will see a sequence of Blocks
        /// that change color".
        /// </summary>
        [MultiLineStringFieldDisplay(
            "Practice Desc",
            "You will see a sequence of {NAME} that {ACTION}. Watch closely, and after the sequence is finished, you should tap on the {NAME} in "
            + "the <b>{ORDER}</b> order they {ACTION}.")]
        public string PracticeDesc { get; set; } = "";

        /// <summary>
        /// Put in front of the whole description when a practice is repeated, not shown in its
        /// place.
        /// </summary>
        [StringFieldDisplay("Practice Again", "It looks like there were a couple errors. Go ahead and try it again.")]
        public string PracticeAgain { get; set; } = "";

        [StringFieldDisplay("Assessment Title", "{ForwardOrReverse} {CorsiTaskName} Assessment")]
        public string AssessmentTitle { get; set; } = "";

        /// <summary>
        /// Only seen with ShowScore. Without it the last page has an empty title and just
        /// EndScreenDesc.
        /// </summary>
        [StringFieldDisplay("End Screen Title", "You're Done!")]
        public string EndScreenTitle { get; set; } = "";

        [StringFieldDisplay("End Screen Desc", "You are finished with the {CorsiTaskName} task.")]
        public string EndScreenDesc { get; set; } = "";

        /// <summary>
        /// ShowScore adds the colon and the number to this and to EndScreenSpanLevel, so neither
        /// should bring its own.
        /// </summary>
        [StringFieldDisplay("End Screen Accuracy", "Accuracy")]
        public string EndScreenAccuracy { get; set; } = "";

        [StringFieldDisplay("End Screen Span Level", "Span Level")]
        public string EndScreenSpanLevel { get; set; } = "";

        [StringFieldDisplay("Watch Stimulus Desc", "Watch {NAME}")]
        public string WatchStimulusDesc { get; set; } = "";

        /// <summary>
        /// Title while the places are tapped. The sequencing task replaces it by the select text of
        /// the animal.
        /// </summary>
        [StringFieldDisplay("Your Turn Stimulus Desc", "Select {NAME}")]
        public string YourTurnStimulusDesc { get; set; } = "";

        /// <summary>
        /// Title that is put back whenever a trial ends, also when it is broken off.
        /// </summary>
        [StringFieldDisplay("Corsi Blocks Title", "Corsi Blocks")]
        public string CorsiBlocksTitle { get; set; } = "";
    }
}
