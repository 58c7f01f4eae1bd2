/*
 * Holds the settings of the digit task and works out the chance of a right guess from the
 * assessment it belongs to. GuessRate looks through the parent's stimuli by way of HasOneDigit, so
 * it follows changes there without being stored.
 */
using Brisel.Stimuli;
using Quarl.Parameters;

namespace Brisel.Tasks.Speech;

/// <summary>Digits are heard, and typed afterwards.</summary>
[PropertyChoiceTitle("Digit Sequence")]
[PropertyChoiceInfo("Participants hear digits, and type them from memory.")]
public sealed class DigitSequenceTask() : PacedSpeechTask("DigitSequence", typeof(DigitSequenceStimulus)), IDigitTask
{
    /// <summary>Stored assessments have it. The assessment's testing features decide.</summary>
    [BoolDisplay("Display Feedback", true)]
    [NoEffect("\"Display Feedback\" under \"Testing Features\" decides.")]
    public bool DisplayFeedback { get; set; }

    [BoolDisplay("Interruptable", "Interruptible", false)]
    [FieldInfo("People can type while there are still digits to hear.")]
    public bool Interruptible { get; set; }

    [EnumDropdownDisplay("Language", AVDATLanguage.English, nameof(GetDigitLanguages))]
    [OverrideDefaultOrdering(4)]
    [FieldInfo("In which language the digits are said.")]
    public AVDATLanguage DigitLanguage { get; set; }

    /// <summary>There are 336 orders of three out of eight digits.</summary>
    public override double GuessRate => HasOneDigit ? 1.0 / 8 : 1.0 / 336;

    /// <summary>
    /// Looks at the first digit stimulus alone. Without a parent assessment, without such a
    /// stimulus, or with a count that isn't fixed at 1, this is false and GuessRate is 1/336, from
    /// 8 × 7 × 6 orders.
    /// </summary>
    private bool HasOneDigit => (GetParent() as AssessmentInfo)?.StimulusCollection.Stimuli.OfType<DigitSequenceStimulus>().FirstOrDefault()
        is { DigitCount: FixedDigitCount { Value: 1 } };

    protected override bool IsInterruptible => Interruptible;

    /// <summary>
    /// The dropdown of DigitLanguage refers to this method by name, and its list sets which
    /// languages can be chosen there.
    /// </summary>
    public static List<ValueNamePair> GetDigitLanguages() => [new(AVDATLanguage.English, "English"), new(AVDATLanguage.Spanish, "Spanish")];
}
