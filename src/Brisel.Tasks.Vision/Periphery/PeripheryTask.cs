/*
 * Describes a task in which a patch of stripes appears at one of several places around the middle,
 * or in the middle itself, and participants say which way it leans. PeripheryTask holds the
 * settings, checks in FindFault whether they leave a place for the patch and fit the letters of
 * the cue, and creates the PeripheryTrials that run with them. In each trial an IStimulusPosition
 * picks the place, by chance or as a procedure asks. Places count from 0, and -1 stands for the
 * middle.
 */
using Quarl.Parameters;

namespace Brisel.Tasks.Vision;

/// <summary>Which way did the patch lean, somewhere beside the point on which the eyes rest? A cue may have announced where.</summary>
[PropertyChoiceTitle("Periphery Task", "PeripheryTask")]
[PropertyChoiceInfo("A patch of stripes appears beside the point at which participants look. They say which way it leans.")]
public sealed class PeripheryTask : PLGaborTask, IVerifiedGroup, IRingTask
{
    public override string PresentationName => "Periphery Task";

    public override ResponseType Buttons => ResponseType;

    [OverrideDefaultOrdering(Looks)]
    [EnumDropdownDisplay("Response Type", ResponseType.Gabor, nameof(ResponseTypeChoices))]
    [FieldInfo("What is on the buttons: a picture of the stimulus, a line, or words.")]
    public ResponseType ResponseType { get; set; }

    [OverrideDefaultOrdering(Looks)]
    [EnumDropdownDisplay("Visual Feedback", VisualFeedbackType.Stimulus, nameof(VisualFeedbackTypeChoices))]
    [FieldInfo("What shows whether the answer was right.")]
    public override VisualFeedbackType VisualFeedbackType { get; set; }

    [OverrideDefaultOrdering(Places)]
    [IntFieldDisplay("Peripheral Target Locations", 8, 0, 8, "slots")]
    [FieldInfo("At how many places around the middle the patch can appear. Usually 8.")]
    public int PeripheralTargetLocations { get; set; }

    /// <summary>
    /// Adds -1 to the places that can be picked and one more disc of noise in the middle. With 8
    /// places around it there are then 9. A congruent or incongruent cue for the middle is the dot
    /// in the centre in both cases.
    /// </summary>
    [OverrideDefaultOrdering(Places)]
    [BoolDisplay("Include Foveal Stimuli", false)]
    [FieldInfo("It can appear in the middle, too.")]
    public bool IncludeFovealStimuli { get; set; }

    /// <summary>
    /// Concerns the circles alone: noise and the dots of the cue appear without them.
    /// </summary>
    [OverrideDefaultOrdering(Places)]
    [BoolDisplay("Show Stimulus Circles", true)]
    [FieldInfo("Circles show where it can appear.")]
    public bool ShowStimulusCircles { get; set; }

    [OverrideDefaultOrdering(TimesBefore)]
    [PropertyGroupTitle("Initial Fixation Duration")]
    [PropertyGroupInfo("How long the mark to look at is there alone.")]
    [AppendSelection(typeof(FixedFixationDuration), typeof(RovingFixationDuration), typeof(ControlledFixationDuration))]
    public override IFixationDuration FixationDuration { get; set; } = null!;

    [OverrideDefaultOrdering(TimesBefore + 1)]
    [AppendSelection(typeof(DisabledCue), typeof(EnabledCue), typeof(ControllableCue))]
    public ICueProperties CueProperties { get; set; } = null!;

    [AppendSelection(typeof(AnglePeripheralEccentricity), typeof(MaximumPeripheralEccentricity))]
    public IPeripheralEccentricity PeripheralEccentricity { get; set; } = null!;

    [OverrideDefaultOrdering(901)]
    [AppendSelection(typeof(RandomStimulusPosition), typeof(ControlledStimulusPosition))]
    public IStimulusPosition StimulusPosition { get; set; } = null!;

    /// <summary>
    /// Counted in multiples of π, so 0.25 turns the ring by 45 degrees.
    /// </summary>
    [OverrideDefaultOrdering(902)]
    [DoubleFieldDisplay("First Slot Angle", 0, -2, 2, "π")]
    [FieldInfo("How far the ring of places is turned. 1 is half a turn. Usually 0.")]
    public double FirstSlotAngle { get; set; }

    /// <summary>Whether the places around the middle are the two that letters name: the upper right and the lower left.</summary>
    private bool HasLetteredPlaces => PeripheralTargetLocations == 2 && FirstSlotAngle is 0.25 or -1.75;

    public override PLTrials CreateTrials(PLScreen screen) => new PeripheryTrials(this, screen);

    public SettingsFault? FindFault()
    {
        // No place around the middle is allowed as long as the middle counts. GetPosition then
        // gets -1 and 0 and can give only -1. Letters need no check in that case, since "CT" names
        // the middle.
        if (PeripheralTargetLocations == 0)
        {
            return IncludeFovealStimuli ? null : "There is no place for the patch. Raise \"Peripheral Target Locations\", or include foveal stimuli.";
        }
        // PeripheryCue writes "UR" for place 0 and "LL" for place 1. That is true for two places
        // with the first at 45 degrees: 0.25 π, or -1.75 π, which is a full turn less. Both
        // numbers are exact as doubles, so they can be compared directly.
        if (!CueProperties.HasLetters || HasLetteredPlaces) return null;
        // Unlike the fault above, this one sets LetsRun.
        return new(
            "Around the middle, letters name two places only: the upper right and the lower left. Set \"Peripheral Target Locations\" to 2 and "
            + "\"First Slot Angle\" to 0.25 (or -1.75), or choose another \"Visual Cue Type\".") { LetsRun = true };
    }
}

[PropertyGroupTitle("Stimulus Position")]
[PropertyGroupInfo("Control the placement of the stimulus")]
public interface IStimulusPosition : IPropertyGroup
{
    /// <summary>A place from the first one to the one before the end.</summary>
    int GetPosition(int first, int end);
}

[PropertyChoiceInfo("Randomly placed stimuli among the available positions")]
public sealed class RandomStimulusPosition : RandomizingStimulusPropertyGroup, IStimulusPosition
{
    /// <summary>
    /// The end is left out: from -1 and 8 come -1 to 7. There has to be at least one place, which
    /// FindFault sees to.
    /// </summary>
    public int GetPosition(int first, int end) => Randomizer.Next(first, end);
}

[PropertyChoiceInfo("Explicitly placed stimuli, counter-clockwise from the first, with -1 corresponding to foveal (when enabled)")]
[IntFieldDisplay("BaseValue", "Base Value", 0, -1, 1000)]
[IntFieldDisplay("BaseStepSize", "Step Size", 1, 0, 1000)]
[IntFieldDisplay("Min", "Minimum", -1, -1, 1000)]
[IntFieldDisplay("Max", "Maximum", 7, -1, 1000)]
public sealed class ControlledStimulusPosition : ControlledSimpleIntProperty, IStimulusPosition
{
    /// <summary>
    /// Pulls the procedure's number into the places that exist. With 8 places and no middle, -1
    /// becomes 0 and 1000 becomes 7. If end were not above first, Clamp would throw.
    /// </summary>
    public int GetPosition(int first, int end) => Math.Clamp(GetValue(), first, end - 1);
}
