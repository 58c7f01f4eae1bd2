/*
 * Describes a task in which the participant tells which of two ways a striped patch leans. It adds
 * the choice of button pictures and of visual feedback to the inherited settings, and CreateTrials
 * makes the object that runs the trials with them.
 */
using Quarl.Parameters;

namespace Brisel.Tasks.Vision;

/// <summary>Which way did the patch lean?</summary>
[PropertyChoiceTitle("AB Task", "ABTask")]
[PropertyChoiceInfo("Stripes that lean one way or the other, A or B. Participants say which.")]
public sealed class ABTask : PLGaborTask
{
    public override string PresentationName => "A/B Task";

    public override ResponseType Buttons => ResponseType;

    [OverrideDefaultOrdering(Looks)]
    [EnumDropdownDisplay("Response Type", ResponseType.Gabor, nameof(ResponseTypeChoices))]
    [FieldInfo("What is on the buttons: a picture of the stimulus, a line, or words.")]
    public ResponseType ResponseType { get; set; }

    [OverrideDefaultOrdering(Looks)]
    [EnumDropdownDisplay("Visual Feedback", VisualFeedbackType.Stimulus, nameof(VisualFeedbackTypeChoices))]
    [FieldInfo("What shows whether the answer was right.")]
    public override VisualFeedbackType VisualFeedbackType { get; set; }

    /// <summary>
    /// The trials keep this very object and read their settings from it as they go.
    /// </summary>
    public override PLTrials CreateTrials(PLScreen screen) => new ABTrials(this, screen);
}
