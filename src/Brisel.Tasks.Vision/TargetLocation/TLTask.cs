/*
 * Holds the settings of a task in which one T must be found in a ring of similar two-bar figures,
 * and judges whether they fit the display. CreateTrials passes the task itself to the trials,
 * which read durations, offset, rotation and mask from it while a trial runs. GetOffset drops the
 * sign of the offset, since the trials choose the side of each stem. LeastOffset is 0 if flipped
 * distractors are turned by less than 90 degrees or by a variable, and 0.01 otherwise; the check
 * of the fixed offset relies on it.
 */
using Quarl.Parameters;

namespace Brisel.Tasks.Vision;

/// <summary>What covers the figures after their time.</summary>
public enum MaskerConfiguration { Box, Overlayed, None }

/// <summary>Which colour had the T? It stands among figures that look much like it, for a moment.</summary>
[PropertyChoiceTitle("TL Task", "TLTask")]
[PropertyChoiceInfo("A T stands among figures that look much like it, for a moment. Participants say which colour it had.")]
public sealed class TLTask : PLTask, IRingTask
{
    public override string PresentationName => "TL Task";

    public override ResponseType Buttons => ResponseType;

    [OverrideDefaultOrdering(Looks)]
    [EnumDropdownDisplay("Response Type", ResponseType.Gabor, nameof(TLResponseTypeChoices))]
    [FieldInfo("What is on the buttons: a picture of the stimulus, a line, or words.")]
    public ResponseType ResponseType { get; set; }

    [OverrideDefaultOrdering(Looks)]
    [EnumDropdownDisplay("Visual Feedback", VisualFeedbackType.Stimulus, nameof(VisualFeedbackTypeChoices))]
    [FieldInfo("What shows whether the answer was right.")]
    public override VisualFeedbackType VisualFeedbackType { get; set; }

    /// <summary>
    /// At least one place is needed to run, though the field itself goes down to 0: the trials put
    /// the T at an index of their figures, and an empty ring would have none.
    /// </summary>
    [OverrideDefaultOrdering(Places)]
    [RunsWith(atLeast: 1)]
    [IntFieldDisplay("Peripheral Target Locations", 8, 0, 8, "slots")]
    [FieldInfo("How many figures stand around the middle. Usually 8.")]
    public int PeripheralTargetLocations { get; set; }

    [OverrideDefaultOrdering(Places)]
    [BoolDisplay("Show Stimulus Circles", true)]
    [FieldInfo("Circles show where they appear.")]
    public bool ShowStimulusCircles { get; set; }

    [OverrideDefaultOrdering(TimesBefore)]
    [PropertyGroupTitle("Initial Fixation Duration")]
    [PropertyGroupInfo("How long the mark to look at is there alone.")]
    [AppendSelection(typeof(FixedFixationDuration), typeof(RovingFixationDuration), typeof(ControlledFixationDuration))]
    public override IFixationDuration FixationDuration { get; set; } = null!;

    /// <summary>
    /// At 0 seconds no mask is drawn, whatever MaskerConfiguration says.
    /// </summary>
    [OverrideDefaultOrdering(TimesDuring)]
    [PropertyGroupTitle("Mask Duration")]
    [PropertyGroupInfo("How long the picture that covers the stimulus stays.")]
    [AppendSelection(typeof(FixedBlankDuration), typeof(DisabledBlankDuration), typeof(RovingBlankDuration), typeof(ControlledBlankDuration))]
    public IBlankDuration MaskDuration { get; set; } = null!;

    [OverrideDefaultOrdering(TimesDuring)]
    [PropertyGroupTitle("Post-Mask Blank")]
    [PropertyGroupInfo("The empty time after the mask.")]
    [AppendSelection(typeof(FixedBlankDuration), typeof(DisabledBlankDuration), typeof(RovingBlankDuration), typeof(ControlledBlankDuration))]
    public IBlankDuration PostMaskBlankDuration { get; set; } = null!;

    [AppendSelection(typeof(AnglePeripheralEccentricity), typeof(MaximumPeripheralEccentricity))]
    public IPeripheralEccentricity PeripheralEccentricity { get; set; } = null!;

    /// <summary>
    /// Drawn at no more than half the width of a figure: 40 pixels stay 40 on a figure of 100, but
    /// become 30 on one of 60.
    /// </summary>
    [DoubleFieldDisplay("Line Thickness", 40, 0, 1000, "pixels")]
    [FieldInfo("How thick the lines of the figures are. Usually 40 pixels.")]
    public double LineThickness { get; set; }

    [AppendSelection(typeof(FixedTOffset), typeof(RovingTOffset), typeof(ControlledTOffset))]
    public ITOffset TOffset { get; set; } = null!;

    [AppendSelection(typeof(FixedRotationExtent), typeof(NoRotation))]
    public ITRotation TRotation { get; set; } = null!;

    /// <summary>
    /// A response of true makes the T white, which is answer 0; false makes it black, answer 1.
    /// </summary>
    [PropertyGroupInfo("Which answer is right in a trial: whether the T is white or black.")]
    [AppendSelection(typeof(RandomResponseScheme), typeof(ControlledResponseScheme))]
    public IResponseScheme ResponseScheme { get; set; } = null!;

    [DoubleFieldDisplay("First Slot Angle", 0, -2, 2, "π")]
    [FieldInfo("How far the ring of figures is turned. 1 is half a turn. Usually 0.")]
    public double FirstSlotAngle { get; set; }

    /// <summary>
    /// With None nothing is drawn, but the mask's duration is still waited out, so the timing of a
    /// trial stays the same.
    /// </summary>
    [EnumDropdownDisplay("Masker Configuration", MaskerConfiguration.Box, nameof(MaskerConfigurationChoices))]
    [FieldInfo("What covers the figures after their time.")]
    public MaskerConfiguration MaskerConfiguration { get; set; }

    /// <summary>With less than that, each figure is a T. Where the others stand on their heads, people see all the same which one is meant.</summary>
    public double LeastOffset =>
        TRotation is { DistractorsFlipped: true } rotation && (rotation.TakesVariables() || rotation.GetRotation() < 90) ? 0 : 0.01;

    /// <summary>How far the stems are from the middle, as far as it can be shown. A variable may name either side: chance decides which it is.</summary>
    public double GetOffset() => Limits.GetShown(TOffset, Math.Abs(TOffset.GetValue()));

    public override PLTrials CreateTrials(PLScreen screen) => new TLTrials(this, screen);

    /// <summary>
    /// Adds a note to those of the base class when the planned figures are too small for the lines
    /// that were asked for. As a lazy iterator it works nothing out until the notes are read.
    /// </summary>
    protected override IEnumerable<string> FindReservations()
    {
        foreach (var reservation in base.FindReservations()) yield return reservation;
        // The eccentricity is in degrees and the figure size needs pixels, hence the division: 10
        // degrees at 0.02 degrees per pixel are 500 pixels.
        var figure = SlotRing.GetFigureSize((float)(PlannedLimits.GetShown(PeripheralEccentricity) / PlannedLimits.DegreesPerPixel));
        var shown = TLStimulus.GetBarWidth(LineThickness, figure);
        if (shown < LineThickness) yield return $"The figures are {figure:0} pixels wide on this display, so their lines are {shown:0} pixels thick at most.";
    }

    /// <summary>
    /// The labels are given by hand, as two of them differ from the enum's names: Gabor reads as
    /// Stimulus, and Line as Arrow, which is what the trials draw for it.
    /// </summary>
    public static List<ValueNamePair> TLResponseTypeChoices() =>
        [new(ResponseType.Gabor, "Stimulus"), new(ResponseType.Text, "Text"), new(ResponseType.Line, "Arrow")];

    public static List<ValueNamePair> MaskerConfigurationChoices() => Names<MaskerConfiguration>();
}
