/*
 * Gathers the wording of the n-back as properties, each with its label and standard wording in the
 * attribute above it. The class is nested in the panel, but the game reads it too, through
 * BatteryManager.GetConfiguration, so a changed text can show up in both. Some texts carry marks
 * in braces that the calling code replaces. A mark that is left out of a text simply leaves its
 * value unsaid, while a misspelt one stays visible wherever plain replacement is used, as in the
 * game.
 */
using Brisel.Shell;
using Quarl.Parameters;

namespace Brisel.Tasks.Cognitive;

public sealed partial class NBackPanel
{
    /// <summary>All that the task says. A battery may say it otherwise, or in another language.</summary>
    /// <remarks>
    /// {R} stands for the seconds that are left, {A} and {N} for the level, {L} for "up" or "down"; in what explains a level, {0} is its
    /// number and {1} how far back that is in words.
    /// </remarks>
    [PropertyChoiceTitle("N-Back Options", "NBackOptions")]
    [PropertyChoiceInfo("What the task says to participants, in your own words.")]
    public sealed class ConfigurationOptions : CommonPropertyGroup, IBatteryStageConfiguration
    {
        public string BatteryStageName => "N-Back";

        /// <summary>
        /// The five picture texts and the five audio texts below run in parallel: the same
        /// tutorial, once for what is seen and once for what is heard. A change in one row usually
        /// calls for the same in the other.
        /// </summary>
        [StringFieldDisplay("N-Back Tutorial Image Panel Picture Text 1", "Picture 1")]
        public string NBackTutorialImagePanelPictureText1 { get; set; } = "";

        [StringFieldDisplay("N-Back Tutorial Image Panel Picture Text 2", "Picture 2")]
        public string NBackTutorialImagePanelPictureText2 { get; set; } = "";

        [StringFieldDisplay("N-Back Tutorial Image Panel Picture Text 3", "Picture 3")]
        public string NBackTutorialImagePanelPictureText3 { get; set; } = "";

        [StringFieldDisplay("N-Back Tutorial Image Panel Picture Text 4", "Picture 4")]
        public string NBackTutorialImagePanelPictureText4 { get; set; } = "";

        [StringFieldDisplay("N-Back Tutorial Image Panel Picture Text 5", "Picture 5")]
        public string NBackTutorialImagePanelPictureText5 { get; set; } = "";

        [StringFieldDisplay("N-Back Tutorial Image Panel Picture Text 1", "Audio 1")]
        public string NBackTutorialImagePanelAudioText1 { get; set; } = "";

        [StringFieldDisplay("N-Back Tutorial Image Panel Picture Text 2", "Audio 2")]
        public string NBackTutorialImagePanelAudioText2 { get; set; } = "";

        [StringFieldDisplay("N-Back Tutorial Image Panel Picture Text 3", "Audio 3")]
        public string NBackTutorialImagePanelAudioText3 { get; set; } = "";

        [StringFieldDisplay("N-Back Tutorial Image Panel Picture Text 4", "Audio 4")]
        public string NBackTutorialImagePanelAudioText4 { get; set; } = "";

        [StringFieldDisplay("N-Back Tutorial Image Panel Picture Text 5", "Audio 5")]
        public string NBackTutorialImagePanelAudioText5 { get; set; } = "";

        /// <summary>
        /// Speaks of the picture itself, as that is the button when pictures are shown. Its audio
        /// twin below speaks of the blue square, which stands in the picture's place for each
        /// sound.
        /// </summary>
        [StringFieldDisplay("N-Back Tutorial Image Panel Click Here Text", "Tap on this picture. It's a match!")]
        public string NBackTutorialImagePanelClickHereText { get; set; } = "";

        [StringFieldDisplay("N-Back Tutorial Image Panel Click Here Text", "Tap on this blue square if it's a match.")]
        public string NBackTutorialImagePanelAudioClickHereText { get; set; } = "";

        [MultiLineStringFieldDisplay(
            "N-Back Tutorial Infographic Instructions Text",
            "This screen will appear before each trial. "
            + "The top right indicator will be present during image presentations in case you forget.")]
        public string NBackTutorialInfographicInstructionsText { get; set; } = "";

        [MultiLineStringFieldDisplay("N-Back Tutorial Infographic N Level Tooltip Top Text", "This indicator will be present at all times")]
        public string NBackTutorialInfographicNLevelTooltipTopText { get; set; } = "";

        /// <summary>
        /// The 8 and the 1 are plain text and not marks: this illustrates what a break looks like
        /// and doesn't count down. If the wording of the real breaks changes, such as
        /// NBackFinishedDefaultText, this one has to be changed by hand to match.
        /// </summary>
        [MultiLineStringFieldDisplay(
            "N-Back Tutorial Infographic Status Text",
            "Press to begin\nSession Starts in 8s\nCurrent N - level: 1\n")]
        public string NBackTutorialInfographicStatusText { get; set; } = "";

        [MultiLineStringFieldDisplay("N-Back Tutorial Infographic N Level Tooltip Left Text", "Tells you the N for the current level")]
        public string NBackTutorialInfographicNLevelTooltipLeftText { get; set; } = "";

        /// <summary>
        /// Also a fixed number. It illustrates the level indicator, which NBackView writes as
        /// "N-Level = 1" without asking for any text here.
        /// </summary>
        [MultiLineStringFieldDisplay("N-Back Tutorial Infographic Current NBack Text", "nBack Level: 1")]
        public string NBackTutorialInfographicCurrentNBackText { get; set; } = "";

        /// <summary>
        /// The game puts this on the button of its closing page and fetches the help line by the
        /// name of this property, through nameof. The help line belongs to this property and must
        /// stay on it.
        /// </summary>
        [HelpLine("You have finished. This button leads on.")]
        [StringFieldDisplay("N-Back Exit Button Text", "Quit")]
        public string NBackExitButtonText { get; set; } = "";

        /// <summary>
        /// The game hands this to its view once, when the view is made.
        /// </summary>
        [StringFieldDisplay("N-Back Pause Button Text", "Pause")]
        public string NBackPauseButtonText { get; set; } = "";

        /// <summary>
        /// The game uses this to lead on from the page that explains a new level.
        /// </summary>
        [StringFieldDisplay("N-Back Next Slide Button Text", "Next")]
        public string NBackNextSlideButtonText { get; set; } = "";

        /// <summary>
        /// In the game, {L} becomes the word for up or down and {N} the new level: after a rise
        /// from 2 to 3 the banner reads "Level Up", then "N-Level = 3". The marks are matched
        /// exactly, so {n} would stay as it is.
        /// </summary>
        [MultiLineStringFieldDisplay("N-Back Finished Button Text", "Level {L}\nN-Level = {N}")]
        public string NBackFinishedButtonText { get; set; } = "";

        /// <summary>
        /// Replaces {L} in NBackFinishedButtonText, so it has to fit into that sentence, above all
        /// in another language. The same goes for the word for down. When the level stays the same,
        /// the game uses neither.
        /// </summary>
        [StringFieldDisplay("N-Back Finished Button Text Up", "Up")]
        public string NBackFinishedButtonTextUp { get; set; } = "";

        [StringFieldDisplay("N-Back Finished Button Text Down", "Down")]
        public string NBackFinishedButtonTextDown { get; set; } = "";

        /// <summary>
        /// {1} has to be a phrase that fits before "before it". With level 2 and "two positions" it
        /// reads "Try 2-back" and "represented two positions before it". The tags make parts bold
        /// and need their closing halves.
        /// </summary>
        [MultiLineStringFieldDisplay(
            "N-Back Visual Tutorial Text",
            "Try <b>{0}-back</b>. "
            + "Tap on the picture each time the current picture is exactly the same as the one <b>represented {1} before it</b>. "
            + "Otherwise, you don't have to respond.")]
        public string NBackVisualTutorialText { get; set; } = "";

        /// <summary>
        /// The first string differs from the name of the property and stands apart from the label.
        /// Renaming the property changes neither of them. The text takes {0} and {1} in the same
        /// way as the visual one.
        /// </summary>
        [MultiLineStringFieldDisplay(
            "NBackAudioTutorialTextv2", "N-Back Audio Tutorial Text",
            "Try <b>{0}-back</b>. "
            + "Tap on the blue square each time the current sound is exactly the same as the one <b>represented {1} before it</b>. "
            + "Otherwise, you don't have to respond.")]
        public string NBackAudioTutorialText { get; set; } = "";

        [StringFieldDisplay("N-Back Level One Name Text", "Level 1 - Slide 1")]
        public string NBackLevelOneNameText { get; set; } = "";

        [StringFieldDisplay("N-Back Level One Title Text", "N-BACK")]
        public string NBackLevelOneTitleText { get; set; } = "";

        /// <summary>
        /// Tones and letters have an opening sentence each, but share NBackAudioLevelOneInfoText2,
        /// which for that reason speaks of an "audio cue" and names neither.
        /// </summary>
        [StringFieldDisplay("N-Back Audio Level One Info Text 1", " In this task, you will hear a series of different tones.")]
        public string NBackAudioLevelOneInfoText1 { get; set; } = "";

        [StringFieldDisplay("N-Back Audio Letter Level One Info Text 1", " In this task, you will hear a series of different letters.")]
        public string NBackAudioLetterLevelOneInfoText1 { get; set; } = "";

        [MultiLineStringFieldDisplay(
            "NBackAudioLevelOneInfoText2v2", "N-Back Audio Level One Info Text 2",
            "Your goal is to tap the blue square when the current audio cue matches the one previously played.\n"
            + "Be sure to respond as quickly and accurately as possible!\n")]
        public string NBackAudioLevelOneInfoText2 { get; set; } = "";

        [StringFieldDisplay("N-Back Visual Level One Info Text 1", "You will see a series of pictures appearing one after another.")]
        public string NBackVisualLevelOneInfoText1 { get; set; } = "";

        [MultiLineStringFieldDisplay(
            "N-Back Visual Level One Info Text 2",
            "Your goal is to tap on the pictures only when they match the previously presented pictures.\n"
            + "Since the presentation rate is fast, make sure you respond before the next picture appears.")]
        public string NBackVisualLevelOneInfoText2 { get; set; } = "";

        [StringFieldDisplay("N-Back Level One Slide Two Text", "Level 1 - Slide 2")]
        [NoEffect("this slide has no name.")]
        public string NBackLevelOneSlideTwoText { get; set; } = "";

        [StringFieldDisplay("N-Back Level One Slide Three Name Text", "Level 1 - Slide 3")]
        public string NBackLevelOneSlideThreeNameText { get; set; } = "";

        [StringFieldDisplay("N-Back Level One Slide Three Title Text", "1-BACK")]
        public string NBackLevelOneSlideThreeTitleText { get; set; } = "";

        /// <summary>
        /// Shaped to fill {1}: "represented immediately before it". The phrases for the second and
        /// third level follow the same pattern, so a translation has to bring all three into line
        /// with the sentence around them.
        /// </summary>
        [StringFieldDisplay("N-Back Level One Slide Three Info Text 1", "immediately")]
        public string NBackLevelOneSlideThreeInfoText1 { get; set; } = "";

        [StringFieldDisplay("N-Back Level Two Name Text", "Level 2 - Slide 1")]
        public string NBackLevelTwoNameText { get; set; } = "";

        [StringFieldDisplay("N-Back Level Two Title Text", "2-BACK")]
        public string NBackLevelTwoTitleText { get; set; } = "";

        [StringFieldDisplay("N-Back Level Two Info Text 1", "two positions")]
        public string NBackLevelTwoInfoText1 { get; set; } = "";

        [StringFieldDisplay("N-Back Level Three Name Text", "Level 3 - Slide 1")]
        public string NBackLevelThreeNameText { get; set; } = "";

        [StringFieldDisplay("N-Back Level Three Title Text", "3-BACK")]
        public string NBackLevelThreeTitleText { get; set; } = "";

        [StringFieldDisplay("N-Back Level Three Info Text 1", "three positions")]
        public string NBackLevelThreeInfoText1 { get; set; } = "";

        /// <summary>
        /// Prepares for levels that have no slide texts of their own here: names, titles and
        /// phrases are given for the first three only.
        /// </summary>
        [StringFieldDisplay("N-Back Level Three Info Text 2", "The same logic applies in later levels, when N is 4, 5, 6 or more")]
        public string NBackLevelThreeInfoText2 { get; set; } = "";

        /// <summary>
        /// The text for a break between blocks. {R} changes as the seconds run down, while {A} is
        /// the level. The next three have the same marks and differ in what they announce: a first
        /// block, a practice or any other block.
        /// </summary>
        [MultiLineStringFieldDisplay("N-Back Finished Text", "Press to Continue\nBreak ends in {R}s\nCurrent N-level: {A}\n")]
        public string NBackFinishedText { get; set; } = "";

        [MultiLineStringFieldDisplay("N-Back Finished First Run Text", "Press to Begin\nBlock starts in {R}s\nCurrent N-level: {A}\n")]
        public string NBackFinishedFirstRunText { get; set; } = "";

        [MultiLineStringFieldDisplay(
            "N-Back Finished Tutorial Text",
            "Press to Start Practice\nPractice Starts in {R}s\nCurrent N-level: {A}\n")]
        public string NBackFinishedTutorialText { get; set; } = "";

        [MultiLineStringFieldDisplay("N-Back Finished Default Text", "Press to Begin\nBlock Starts in {R}s\nCurrent N-level: {A}\n")]
        public string NBackFinishedDefaultText { get; set; } = "";

        /// <summary>
        /// Here {A} is the highest level and not the current one. The game fills it with the
        /// highest level that was played, even if the player had fallen back by the end.
        /// </summary>
        [MultiLineStringFieldDisplay(
            "N-Back Finished Session Text",
            "Congratulations,\nYou've completed the N-Back Task.\nHighest N-level: {A}")]
        public string NBackFinishedSessionText { get; set; } = "";

        /// <summary>
        /// Has no {A}, so it tells no level. The game closes with the text above in any case.
        /// </summary>
        [MultiLineStringFieldDisplay("N-Back Finished Session Text No Score", "Congratulations,\nYou've completed the N-Back Task.\n")]
        public string NBackFinishedSessionTextNoScore { get; set; } = "";
    }
}
