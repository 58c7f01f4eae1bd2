/*
 * Describes the task to the settings and to the runner: its attributes and properties say what can
 * be chosen, and CreateTrials hands the whole object to LandoltCTrials, which reads the chosen
 * values anew for each trial. The property groups start as null and have to be filled in before
 * trials are created.
 */
using Quarl.Parameters;

namespace Brisel.Tasks.Vision;

/// <summary>On which side is the gap of the ring? How small it may be tells how sharp the eyes are.</summary>
[PropertyChoiceTitle("Landolt C Task", "LandoltCTask")]
[PropertyChoiceInfo("A ring with a gap. Participants say where the gap is.")]
public sealed class LandoltCTask : PLTask
{
    public override string PresentationName => "Landolt C Task";

    /// <summary>
    /// One of four sides is right, so blind guessing succeeds in 1 of 4 trials.
    /// </summary>
    public override double GuessRate => 0.25;

    public override bool HasAnswersAllAround => true;

    /// <summary>
    /// Passes the participant-facing choice below on to the base class.
    /// </summary>
    public override ResponseType Buttons => ResponseType;

    /// <summary>
    /// The value Gabor stands for a picture of the stimulus, which in this task is a ring.
    /// </summary>
    [OverrideDefaultOrdering(Looks)]
    [EnumDropdownDisplay("Response Type", ResponseType.Gabor, nameof(LandoltCResponseTypeChoices))]
    [FieldInfo("What is on the buttons: a picture of the stimulus, a line, or words.")]
    public ResponseType ResponseType { get; set; }

    [OverrideDefaultOrdering(Looks)]
    [EnumDropdownDisplay("Visual Feedback", VisualFeedbackType.Stimulus, nameof(VisualFeedbackTypeChoices))]
    [FieldInfo("What shows whether the answer was right.")]
    public override VisualFeedbackType VisualFeedbackType { get; set; }

    [OverrideDefaultOrdering(TimesBefore)]
    [PropertyGroupTitle("Post-Fixation Blank")]
    [PropertyGroupInfo("The empty time after the mark.")]
    [AppendSelection(typeof(FixedBlankDuration), typeof(DisabledBlankDuration), typeof(RovingBlankDuration), typeof(ControlledBlankDuration))]
    public IBlankDuration PostFixationBlankDuration { get; set; } = null!;

    [AppendSelection(typeof(FixedStimulusSize), typeof(RovingStimulusSize), typeof(ControlledStimulusSize))]
    public IStimulusSize StimulusSize { get; set; } = null!;

    [AppendSelection(typeof(FixedStimulusContrast), typeof(RovingStimulusContrast), typeof(ControlledStimulusContrast))]
    public IStimulusContrast StimulusContrast { get; set; } = null!;

    [AppendSelection(typeof(FixedStimulusColor), typeof(RandomizedStimulusColor))]
    public IStimulusColor StimulusColor { get; set; } = null!;

    /// <summary>
    /// Counted in half turns, as the trials halve it before adding it to the side: 0.1 turns the
    /// gap by 0.05 turns, or 18 degrees.
    /// </summary>
    [AppendSelection(typeof(NoOrientationDelta), typeof(RovingOrientationDelta))]
    public IOrientationDelta OrientationDelta { get; set; } = null!;

    [AppendSelection(typeof(RandomQuadResponseScheme), typeof(ControlledQuadResponseScheme))]
    public IQuadResponseScheme QuadResponseScheme { get; set; } = null!;

    public override PLTrials CreateTrials(PLScreen screen) => new LandoltCTrials(this, screen);

    /// <summary>
    /// Relabels the shared response types for this task; a type left out here is not offered in the
    /// dropdown.
    /// </summary>
    public static List<ValueNamePair> LandoltCResponseTypeChoices() =>
        [new(ResponseType.Gabor, "Landolt C"), new(ResponseType.Line, "Line"), new(ResponseType.Text, "Text")];
}
