/*
 * Holds the wordings of the cancellation test as settable strings, each with a label and a wording
 * in its attribute. D2Section.Of takes an instance and hands the practice and game texts to its
 * sections by position: Letters alone, Monkeys alone, or Dogs, Monkeys and Both. That hand-over,
 * not the property name, decides whether a text is said for a missed target, a wrong tap or an
 * early wish to go on. Two texts swapped there would still compile, as nearly all those parameters
 * are strings. A section keeps the strings it was built with, so a text changed later doesn't
 * reach it.
 */
using Brisel.Shell;
using Quarl.Parameters;

namespace Brisel.Tasks.Cognitive;

public sealed partial class D2Panel
{
    /// <summary>All that the test says. A battery may say it otherwise, or in another language.</summary>
    [PropertyChoiceTitle("Cancellation Options", "CancellationOptions")]
    [PropertyChoiceInfo("What the task says to participants, in your own words.")]
    public sealed class ConfigurationOptions : CommonPropertyGroup, IBatteryStageConfiguration
    {
        /// <summary>
        /// Has no setter, so a battery can reword the texts below but not this name.
        /// </summary>
        public string BatteryStageName => "Cancellation";

        [StringFieldDisplay("Next Button", "Next")]
        public string NextButton { get; set; } = "";

        [StringFieldDisplay("Quit Button", "Quit")]
        public string QuitButton { get; set; } = "";

        /// <summary>
        /// The dog, monkey and mixed sections all take it as the button before their game, so one
        /// change rewords all three. The letters section takes LettersGameBegin instead.
        /// </summary>
        [StringFieldDisplay("Start Button", "Start")]
        public string StartButton { get; set; } = "";

        [StringFieldDisplay("Continue Button", "Continue")]
        public string ContinueButton { get; set; } = "";

        [StringFieldDisplay("Replay Button", "Replay")]
        [NoEffect("nobody can play again from the last page.")]
        public string ReplayButton { get; set; } = "";

        [StringFieldDisplay("Intro Title", "CANCELLATION")]
        public string IntroTitle { get; set; } = "";

        [StringFieldDisplay("Intro Desc (Monkey Only)", "Catch your monkeys! Tap on your monkey every time you see it in the row.")]
        public string IntroDescMonkeyOnly { get; set; } = "";

        [StringFieldDisplay("Intro Desc (Animals)", "Catch your pets! Tap on your pet every time you see it in the row.")]
        public string IntroDescPets { get; set; } = "";

        /// <summary>
        /// The letters to mark are the signs a, b and c in D2Stimulus, each a d: one mark above and
        /// one below, two above, or two below. Sign d is a d with a single mark, f a d with three,
        /// and i a p with two, so both the letter and the count matter in this wording.
        /// </summary>
        [StringFieldDisplay(
            "Intro Desc (Letters)",
            "In this game, you'll need to tap on letters to mark them. We only want to mark d letters with two marks "
            + "exactly like the ones below:")]
        public string IntroDescLetters { get; set; } = "";

        [HelpLine("Others have different ears, tails or spots.")]
        [StringFieldDisplay("Intro Dog Desc", "Your dog looks like this")]
        public string IntroDogDesc { get; set; } = "";

        [HelpLine("Others have different ears, tails or hair.")]
        [StringFieldDisplay("Intro Monkey Desc", "Your monkey looks like this")]
        public string IntroMonkeyDesc { get; set; } = "";

        /// <summary>
        /// Reached only through the last case of D2Section.Of, because the letters set and the
        /// monkeys-only set have no dogs section.
        /// </summary>
        [StringFieldDisplay("Practice Dogs Title", "Dogs Practice")]
        public string PracticeDogsTitle { get; set; } = "";

        [StringFieldDisplay("Practice Dogs Tap", "Tap all of your dogs")]
        public string PracticeDogsTap { get; set; } = "";

        [StringFieldDisplay("Practice Begin", "Begin Practice")]
        public string PracticeBegin { get; set; } = "";

        /// <summary>
        /// Shared by the dog, monkey and mixed sections as what to do after mistakes, so the
        /// wording has to suit whichever animals are looked for.
        /// </summary>
        [StringFieldDisplay("Practice Again", "Looks like you had some mistakes. Let's try that one more time!")]
        public string PracticeAgain { get; set; } = "";

        /// <summary>
        /// The letters section takes this in place of PracticeAgain, which leaves room to repeat
        /// the rule about the two marks.
        /// </summary>
        [StringFieldDisplay(
            "Practice Again (Letters)",
            "Looks like you had some mistakes. Let's try that one more time! Remember, we only want to tap on the d "
            + "letters with two marks.")]
        public string PracticeAgainLetters { get; set; } = "";

        /// <summary>
        /// D2Trial bears this out: it only adds to its set of marked places and has no way to take
        /// one out.
        /// </summary>
        [StringFieldDisplay("Practice Erase Marked Message", "Your selections are permanent. You cannot change your mind.")]
        public string PracticeEraseMarkedMessage { get; set; } = "";

        /// <summary>
        /// Follows the rule in D2Trial.Mark, which logs a tap to the left of the last mark but
        /// doesn't mark it. After a mark at place 5, a tap at place 3 changes nothing in the row,
        /// while one at place 6 counts.
        /// </summary>
        [StringFieldDisplay("Practice Erase Message", "You cannot go back.")]
        public string PracticeEraseMessage { get; set; } = "";

        /// <summary>
        /// The monkey texts serve two sets, the one with monkeys only and the one with dogs,
        /// monkeys and both. Their wording shouldn't assume that dogs came before.
        /// </summary>
        [StringFieldDisplay("Practice Monkeys Title", "Monkeys Practice")]
        public string PracticeMonkeysTitle { get; set; } = "";

        [StringFieldDisplay("Practice Monkeys Tap", "Tap all of your monkeys")]
        public string PracticeMonkeysTap { get; set; } = "";

        [StringFieldDisplay("Practice Dogs & Monkeys Title", "Dogs and Monkeys Practice")]
        public string PracticeDogsMonkeysTitle { get; set; } = "";

        [StringFieldDisplay("Practice Dogs & Monkeys Tap", "Tap all of your dogs and monkeys")]
        public string PracticeDogsMonkeysTap { get; set; } = "";

        [StringFieldDisplay("Practice Letters Title", "Letters Practice")]
        public string PracticeLettersTitle { get; set; } = "";

        [StringFieldDisplay("Practice Letters Tap", "Tap all the d letters with two marks")]
        public string PracticeLettersTap { get; set; } = "";

        /// <summary>
        /// Said when a dog was passed over. In the row 02304302 the dogs to tap stand at places 0,
        /// 3 and 6; whoever marks 3 first can no longer mark 0, which is why the text asks for them
        /// in order.
        /// </summary>
        [StringFieldDisplay("Practice Wrong Dog", "You missed a dog. Select each of your dogs in order because you cannot go back.")]
        public string PracticeWrongDog { get; set; } = "";

        [StringFieldDisplay(
            "Practice Wrong Monkey",
            "You missed a monkey. Select each of your monkeys in order because you cannot go back.")]
        public string PracticeWrongMonkey { get; set; } = "";

        /// <summary>
        /// One text covers both kinds, as a section holds a single message for a missed target. In
        /// the row 35072611 that may be the dog at place 2 or a monkey at place 6 or 7.
        /// </summary>
        [StringFieldDisplay(
            "Practice Wrong Mixed",
            "You missed a dog or monkey. Select each of your dogs or monkeys in order because you cannot go back.")]
        public string PracticeWrongMixed { get; set; } = "";

        /// <summary>
        /// Fills the same role for letters as PracticeWrongDog does for dogs: it is said when a
        /// target was passed over, not when a wrong letter was tapped.
        /// </summary>
        [StringFieldDisplay("Practice Wrong Letter", "Only tap the d letters with two marks.")]
        public string PracticeWrongLetter { get; set; } = "";

        /// <summary>
        /// Despite its name, this is no instruction given beforehand. The section uses it as the
        /// answer to a tap on something that isn't a target, and the three texts after it do the
        /// same for their sections.
        /// </summary>
        [StringFieldDisplay("Practice Dogs Instruction", "Only tap your dogs.")]
        public string PracticeDogsInstruction { get; set; } = "";

        [StringFieldDisplay("Practice Monkeys Instruction", "Only tap your monkeys.")]
        public string PracticeMonkeysInstruction { get; set; } = "";

        [StringFieldDisplay("Practice Mixed Instruction", "Only tap your dogs and monkeys.")]
        public string PracticeMixedInstruction { get; set; } = "";

        [StringFieldDisplay("Practice Letters Instruction", "Only tap the d letters with two marks.")]
        public string PracticeLettersInstruction { get; set; } = "";

        [StringFieldDisplay("Practice Continue Instruction", "If you finish before the time limit, click the green arrow to continue.")]
        public string PracticeContinueInstruction { get; set; } = "";

        /// <summary>
        /// Said to whoever wants to go on while targets are left. It differs from PracticeWrongDog,
        /// which is for a dog already passed over, and each section has its own pair.
        /// </summary>
        [StringFieldDisplay("Practice Dogs Continue", "Select all of your dogs before you continue!")]
        public string PracticeDogsContinue { get; set; } = "";

        [StringFieldDisplay("Practice Monkeys Continue", "Select all of your monkeys before you continue!")]
        public string PracticeMonkeysContinue { get; set; } = "";

        [StringFieldDisplay("Practice Mixed Continue", "Select all of your dogs and monkeys before you continue!")]
        public string PracticeMixedContinue { get; set; } = "";

        [StringFieldDisplay("Practice Letters Continue", "Select all d letters with two marks before you continue!")]
        public string PracticeLettersContinue { get; set; } = "";

        [StringFieldDisplay("Dogs Game Title", "Dogs Game")]
        public string DogsGameTitle { get; set; } = "";

        [StringFieldDisplay("Dogs Game Instructions", "Tap all your dogs fast! Don't let the time run out...")]
        public string DogsGameInstructions { get; set; } = "";

        [StringFieldDisplay("Monkeys Game Title", "Monkeys Game")]
        public string MonkeysGameTitle { get; set; } = "";

        [StringFieldDisplay("Monkeys Game Instructions", "Tap all your monkeys fast! Don't let the time run out...")]
        public string MonkeysGameInstructions { get; set; } = "";

        [StringFieldDisplay("Dogs & Monkeys Game Title", "Dogs and Monkeys Game")]
        public string DogsMonkeysGameTitle { get; set; } = "";

        [StringFieldDisplay("Dogs & Monkeys Game Instructions", "Tap all your pets fast! Don't let the time run out...")]
        public string DogsMonkeysGameInstructions { get; set; } = "";

        [StringFieldDisplay("Letters Game Title", "Letters Assessment")]
        public string LettersGameTitle { get; set; } = "";

        /// <summary>
        /// Tells participants two things they must know before it counts: marks are final, as
        /// D2Trial keeps them, and wrong taps are no longer pointed out. Keep it in step with how
        /// the assessment behaves.
        /// </summary>
        [StringFieldDisplay(
            "Letters Game Instructions",
            "Now try to tap all the d letters with two marks that you can within a time limit. And remember: once you tap "
            + "a letter, you can't go back! You will also no longer be shown which taps were incorrect.")]
        public string LettersGameInstructions { get; set; } = "";

        [StringFieldDisplay("Letters Game Begin", "Begin Assessment")]
        public string LettersGameBegin { get; set; } = "";

        [StringFieldDisplay("Stats Title", "Congratulations!")]
        public string StatsTitle { get; set; } = "";

        /// <summary>
        /// The wording uses {S} for the perfect rows and {T} for the number of rows. A translation
        /// has to keep these placeholders as they are, braces included.
        /// </summary>
        [MultiLineStringFieldDisplay(
            "Stats Description", "You are finished with CANCELLATION! \nYou got {S} rows perfect out of {T}.")]
        public string StatsDesc { get; set; } = "";

        [StringFieldDisplay("Stats Title Hidden", "Congratulations!")]
        [NoEffect("\"Stats Title\" stays there.")]
        public string StatsTitleHidden { get; set; } = "";

        /// <summary>
        /// The placeholders differ from those of StatsDesc: here {T} stands beside the total
        /// performance, not the number of rows, and the perfect rows are {P}. Text copied from one
        /// to the other would therefore show the wrong figure.
        /// </summary>
        [MultiLineStringFieldDisplay(
            "Stats Description Hidden",
            "You are finished with CANCELLATION! \nConcentration Performance: {C}\nTotal Performance: {T}\n"
            + "Total Perfect Rows: {P}")]
        [FieldInfo("For the examiner: press the lower left corner of the last page five times.")]
        public string StatsDescHidden { get; set; } = "";

        [StringFieldDisplay("Stats Description No Score", "Congratulations, you are finished with CANCELLATION! ")]
        public string StatsDescNoScore { get; set; } = "";
    }
}
