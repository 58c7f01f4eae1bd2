using Brisel.Stimuli;
using Quarl.Parameters;

namespace Brisel.Tasks.Speech;

/// <summary>Two of six sentences are said at the same time. Which ones?</summary>
[PropertyChoiceTitle("Dichotic Sentences")]
[PropertyChoiceInfo("Participants hear two sentences at once, and pick their words.")]
public sealed class DSITask() : PacedSpeechTask("DSI", typeof(DichoticSentencesStimulus))
{
    [DoubleFieldDisplay("Feedback Duration", 1, 0, 100, "s")]
    [FieldInfo("How long people see whether they were right. Usually 1 s.")]
    public double FeedbackDuration { get; set; }

    [BoolDisplay("Mask Sentences During Playback", false)]
    [OverrideDefaultOrdering(2)]
    [FieldInfo("The written sentences are hidden while the spoken ones play.")]
    public bool MaskSentences { get; set; }

    /// <summary>There are 15 pairs.</summary>
    public override double GuessRate => 1.0 / 15;
}
