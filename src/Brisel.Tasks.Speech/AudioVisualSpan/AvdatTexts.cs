/*
 * Holds the words for the buttons and turns the texts of the eighteen keys into two strings,
 * Numbers and Letters. Their order is the order of the pad: AvdatPanel draws sequences from them,
 * cuts them into keyboard rows of three and finds the spoken digit by the character or, failing
 * that, by its place. This works because FindFault demands a character of its own for each key, so
 * that both strings are nine long.
 */
using Brisel.Shell;
using Quarl.Parameters;

namespace Brisel.Tasks.Speech;

public sealed partial class AvdatPanel
{
    /// <summary>What stands on the buttons. The first character of a key is what it types, and what is shown and written down.</summary>
    [PropertyChoiceTitle("AVDAT Options", "AVDATOptions")]
    [PropertyChoiceInfo("What the audio-visual span says to participants, in your own words.")]
    public sealed class ConfigurationOptions : CommonPropertyGroup, IBatteryStageConfiguration, IVerifiedGroup
    {
        public string BatteryStageName => "AVDAT";

        [StringFieldDisplay("Delete Button Text", "Delete")]
        public string DeleteButtonText { get; set; } = "";

        /// <summary>
        /// AvdatPanel fetches the help line by the name of this property and shows it with the cue.
        /// </summary>
        [HelpLine("Remember what comes. Then type it in the same order.")]
        [StringFieldDisplay("Submit Button Text", "Submit")]
        public string SubmitButtonText { get; set; } = "";

        /// <summary>
        /// Play sets it first, so that it stands on the button while the levels are awaited.
        /// </summary>
        [StringFieldDisplay("Quit Button Text", "Quit")]
        public string QuitButtonText { get; set; } = "";

        [StringFieldDisplay("Display Text", "A")]
        [NoEffect("the sequence stands there.")]
        public string DisplayText { get; set; } = "";

        [StringFieldDisplay("Input Text", "1IL")]
        [NoEffect("the answer stands there.")]
        public string InputText { get; set; } = "";

        /// <summary>
        /// A digit here decides what is spoken: `4` on this key is heard as four. Any other
        /// character is heard as one, the key's place.
        /// </summary>
        [StringFieldDisplay("Number Button Text 1", "1")]
        public string NumberButtonText1 { get; set; } = "";

        [StringFieldDisplay("Number Button Text 2", "2")]
        public string NumberButtonText2 { get; set; } = "";

        [StringFieldDisplay("Number Button Text 3", "3")]
        public string NumberButtonText3 { get; set; } = "";

        [StringFieldDisplay("Number Button Text 4", "4")]
        public string NumberButtonText4 { get; set; } = "";

        [StringFieldDisplay("Number Button Text 5", "5")]
        public string NumberButtonText5 { get; set; } = "";

        [StringFieldDisplay("Number Button Text 6", "6")]
        public string NumberButtonText6 { get; set; } = "";

        [StringFieldDisplay("Number Button Text 7", "7")]
        public string NumberButtonText7 { get; set; } = "";

        [StringFieldDisplay("Number Button Text 8", "8")]
        public string NumberButtonText8 { get; set; } = "";

        [StringFieldDisplay("Number Button Text 9", "9")]
        public string NumberButtonText9 { get; set; } = "";

        /// <summary>
        /// Shares a keyboard row with number keys, so its character must differ from the numbers as
        /// well as from the other letters.
        /// </summary>
        [StringFieldDisplay("Letter Button Text 1", "A")]
        public string LetterButtonText1 { get; set; } = "";

        [StringFieldDisplay("Letter Button Text 2", "C")]
        public string LetterButtonText2 { get; set; } = "";

        [StringFieldDisplay("Letter Button Text 3", "E")]
        public string LetterButtonText3 { get; set; } = "";

        [StringFieldDisplay("Letter Button Text 4", "F")]
        public string LetterButtonText4 { get; set; } = "";

        [StringFieldDisplay("Letter Button Text 5", "H")]
        public string LetterButtonText5 { get; set; } = "";

        [StringFieldDisplay("Letter Button Text 6", "I")]
        public string LetterButtonText6 { get; set; } = "";

        [StringFieldDisplay("Letter Button Text 7", "L")]
        public string LetterButtonText7 { get; set; } = "";

        [StringFieldDisplay("Letter Button Text 8", "O")]
        public string LetterButtonText8 { get; set; } = "";

        [StringFieldDisplay("Letter Button Text 9", "R")]
        public string LetterButtonText9 { get; set; } = "";

        /// <summary>The digits that are heard, in the order of the pad.</summary>
        public string Numbers => Characters(
            NumberButtonText1, NumberButtonText2, NumberButtonText3, NumberButtonText4, NumberButtonText5, NumberButtonText6,
            NumberButtonText7, NumberButtonText8, NumberButtonText9);

        /// <summary>The letters that are seen, in the order of the pad.</summary>
        public string Letters => Characters(
            LetterButtonText1, LetterButtonText2, LetterButtonText3, LetterButtonText4, LetterButtonText5, LetterButtonText6,
            LetterButtonText7, LetterButtonText8, LetterButtonText9);

        /// <summary>
        /// Nine and nine make 18. An empty text adds no character and a repeated one isn't counted
        /// twice, so either gives 17. Case matters: `a` and `A` are two characters.
        /// </summary>
        public SettingsFault? FindFault() => (Numbers + Letters).Distinct().Count() < 18
            ? "Each key needs a text that begins with a character of its own."
            : null;

        /// <summary>
        /// Leading blanks are skipped: ` Add` gives `A`. Blank text gives nothing rather than an
        /// error, which shortens the string; FindFault notices that.
        /// </summary>
        private static string Characters(params IEnumerable<string> texts) => string.Concat(texts.SelectMany(text => text.Trim().Take(1)));
    }
}
