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

    /// <summary>There are 15 pairs. Whoever always hears one of the sentences guesses among five.</summary>
    public override double GuessRate => 1.0 / (LedTracks is [not null] ? 5 : 15);

    /// <summary>The sentences that the procedure changes; null stands for whatever else it does.</summary>
    private DichoticTrack?[] LedTracks => GetParent() is not AssessmentInfo assessment ? []
        : [.. from template in assessment.Templates.Synchronize()
              where template.Controller is { Length: > 0 }
              group template by template.ControlledParameter.GetAbove<DichoticTrack>() into led
              select led.Key];
}
