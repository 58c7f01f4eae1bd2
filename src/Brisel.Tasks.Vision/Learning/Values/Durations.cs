/*
 * Offers the lengths that the phases of a trial can be set to, in milliseconds. Each kind of phase
 * has an interface without members of its own, and sealed classes that are the choices for it.
 * These hold hardly any code: base classes supply the value, and attributes give its default,
 * limits and unit. PLTrials.ShowBriefly reads the fixation, blank and presentation lengths through
 * GetSeconds and hands them to PhaseTimes.Last, which does the waiting.
 */
using Quarl.Parameters;

namespace Brisel.Tasks.Vision;

/// <summary>
/// Adds nothing to IDuration but a type of its own, so that ShowBriefly can't be given the length
/// of another phase as its pause.
/// </summary>
[PropertyGroupTitle("Blank Duration")]
[PropertyGroupInfo("How long nothing is shown.")]
public interface IBlankDuration : IDuration;

[PropertyChoiceTitle("Disabled")]
[PropertyChoiceInfo("There is none.")]
public sealed class DisabledBlankDuration : StimulusPropertyGroup, IBlankDuration
{
    /// <summary>
    /// With 0, PhaseTimes.Last ends before it waits for a picture, and the blank takes the time of
    /// the next one that is noted. If fixation and pause are both 0, FixationTime and
    /// PresentationTime get the same number.
    /// </summary>
    public double GetValue() => 0;
}

[DoubleFieldDisplay("Value", "Duration", 100, 0, 10000, "ms")]
public sealed class FixedBlankDuration : FixedValue, IBlankDuration;

/// <summary>
/// The limits fit the radius: 100 - 15 is 85, and 100 + 15 is 115. A change to one of these numbers
/// calls for a look at the others.
/// </summary>
[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq23))]
[RovingDisplay("Duration", 100, radius: 15, lower: 85, upper: 115, minimum: 0, maximum: 10000, "ms")]
public sealed class RovingBlankDuration : RovingValue, IBlankDuration;

[ControlledDisplay("Duration", 100, lowest: 0, highest: 1000, step: 2, towards: 0, minimum: 0, maximum: 10000, "ms")]
public sealed class ControlledBlankDuration : ControlledValue, IBlankDuration;

/// <summary>How long the participant sees whether the answer was right.</summary>
[PropertyGroupTitle("Feedback Duration")]
[PropertyGroupInfo("How long participants see whether they were right.")]
public interface IFeedbackDuration : IDuration;

[PropertyChoiceTitle("Disabled")]
[PropertyChoiceInfo("There is none.")]
public sealed class DisabledFeedbackDuration : StimulusPropertyGroup, IFeedbackDuration
{
    public double GetValue() => 0;
}

[DoubleFieldDisplay("Value", "Duration", 500, 0, 10000, "ms")]
public sealed class FixedFeedbackDuration : FixedValue, IFeedbackDuration;

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq23))]
[RovingDisplay("Duration", 100, radius: 15, lower: 85, upper: 115, minimum: 0, maximum: 10000, "ms")]
public sealed class RovingFeedbackDuration : RovingValue, IFeedbackDuration;

/// <summary>How long the mark is shown that the eyes are to rest on.</summary>
[PropertyGroupTitle("Fixation Duration")]
[PropertyGroupInfo("How long the mark to look at is there alone.")]
public interface IFixationDuration : IDuration;

/// <summary>
/// At 0 the mark isn't waited for: Last ends at once, and ShowBriefly goes on to take it away.
/// </summary>
[DoubleFieldDisplay("Value", "Duration", 500, 0, 10000, "ms")]
public sealed class FixedFixationDuration : FixedValue, IFixationDuration;

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq23))]
[RovingDisplay("Duration", 1000, radius: 150, lower: 850, upper: 1150, minimum: 0, maximum: 10000, "ms")]
public sealed class RovingFixationDuration : RovingValue, IFixationDuration;

[ControlledDisplay("Duration", 500, lowest: 0, highest: 1500, step: 50, towards: 0, minimum: 0, maximum: 10000, "ms")]
public sealed class ControlledFixationDuration : ControlledValue, IFixationDuration;

/// <summary>How long the stimulus is shown: the nearest number of refreshes, and at least one.</summary>
[PropertyGroupTitle("Presentation Duration")]
[PropertyGroupInfo("How long the stimulus is shown.")]
public interface IPresentationDuration : IDuration;

/// <summary>
/// The bound is in ms like the field, hence the factor 1000. A length of 0 still gives one picture,
/// since ShowBriefly passes isSeen and Last then waits for an onset.
/// </summary>
[RunsWith(atLeast: 1000 * Doable.Glimpse, OnlyWhenTyped = true)]
[DoubleFieldDisplay("Value", "Duration", 128, 0, 10000, "ms")]
public sealed class FixedPresentationDuration : FixedValue, IPresentationDuration;

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq23))]
[RovingDisplay("Duration", 1000, radius: 150, lower: 850, upper: 1150, minimum: 0, maximum: 10000, "ms")]
public sealed class RovingPresentationDuration : RovingValue, IPresentationDuration;

[ControlledDisplay("Duration", 500, lowest: 0, highest: 1500, step: 2, towards: 0, minimum: 0, maximum: 10000, "ms")]
public sealed class ControlledPresentationDuration : ControlledValue, IControlled, IPresentationDuration
{
    /// <summary>
    /// A longer look is easier, so the hard end is the low one. IControlled stands in the class's
    /// own list so that callers through the interface get this answer.
    /// </summary>
    public bool? IsHardWhenHigh => false;
}

/// <summary>How long there is an answer to be given.</summary>
[PropertyGroupTitle("Response Window Duration")]
[PropertyGroupInfo("How long there is for an answer.")]
public interface IResponseWindowDuration : IDuration;

[RunsWith(atLeast: 1000 * Doable.Reaction)]
[DoubleFieldDisplay("Value", "Duration", 3000, 0, 10000, "ms")]
public sealed class FixedResponseWindowDuration : FixedValue, IResponseWindowDuration;

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq23))]
[RovingDisplay("Duration", 1000, radius: 150, lower: 850, upper: 1150, minimum: 0, maximum: 10000, "ms")]
public sealed class RovingResponseWindowDuration : RovingValue, IResponseWindowDuration;

[ControlledDisplay("Duration", 3000, lowest: 0, highest: 10000, step: 2, towards: 0, minimum: 0, maximum: 10000, "ms")]
public sealed class ControlledResponseWindowDuration : ControlledValue, IControlled, IResponseWindowDuration
{
    /// <summary>
    /// More time to answer is easier, so difficulty grows as the window shrinks from 3000 ms
    /// towards 0.
    /// </summary>
    public bool? IsHardWhenHigh => false;
}
