using Quarl.Parameters;

namespace Brisel.Tasks.Vision;

/// <summary>How long nothing is shown.</summary>
[PropertyGroupTitle("Blank Duration")]
public interface IBlankDuration : IDuration;

[PropertyChoiceTitle("Disabled")]
[PropertyChoiceInfo("There is none.")]
public sealed class DisabledBlankDuration : StimulusPropertyGroup, IBlankDuration
{
    public double GetValue() => 0;
}

[DoubleFieldDisplay("Value", "Duration", 100, 0, 10000, "ms")]
public sealed class FixedBlankDuration : FixedValue, IBlankDuration;

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq23))]
[DoubleFieldDisplay("CentralValue", "Duration Central Value", 100, 0, 10000, "ms")]
[DoubleFieldDisplay("RovingRadius", "Duration Roving Radius", 15, 0, 10000, "ms")]
[DoubleFieldDisplay("RovingRadialFactor", "Duration Roving Radial Factor", 2, 1, 100000)]
[DoubleFieldDisplay("LowerBound", "Duration Lower Bound", 85, 0, 10000, "ms")]
[DoubleFieldDisplay("UpperBound", "Duration Upper Bound", 115, 0, 10000, "ms")]
public sealed class RovingBlankDuration : RovingValue, IBlankDuration;

[DoubleFieldDisplay("BaseValue", "Base Duration", 100, 0, 10000, "ms")]
[DoubleFieldDisplay("Min", "Minimum Duration", 0, 0, 10000, "ms")]
[DoubleFieldDisplay("Max", "Maximum Duration", 1000, 0, 10000, "ms")]
[DoubleFieldDisplay("BaseStepSize", "Base Step Size", 2, 0, 10000, "ms")]
[DoubleFieldDisplay("BaseMajorFactor", "Base Major Factor", 2, 1, 100000)]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 10, 1, 10000)]
[DoubleFieldDisplay("ConvergenceValue", "Convergence Duration", 0, 0, 10000, "ms")]
public sealed class ControlledBlankDuration : ControlledSimpleDoubleProperty, IBlankDuration;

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
[DoubleFieldDisplay("CentralValue", "Duration Central Value", 100, 0, 10000, "ms")]
[DoubleFieldDisplay("RovingRadius", "Duration Roving Radius", 15, 0, 10000, "ms")]
[DoubleFieldDisplay("RovingRadialFactor", "Duration Roving Radial Factor", 2, 1, 100000)]
[DoubleFieldDisplay("LowerBound", "Duration Lower Bound", 85, 0, 10000, "ms")]
[DoubleFieldDisplay("UpperBound", "Duration Upper Bound", 115, 0, 10000, "ms")]
public sealed class RovingFeedbackDuration : RovingValue, IFeedbackDuration;

/// <summary>How long the mark is shown that the eyes are to rest on.</summary>
[PropertyGroupTitle("Fixation Duration")]
[PropertyGroupInfo("How long the mark to look at is there alone.")]
public interface IFixationDuration : IDuration;

[DoubleFieldDisplay("Value", "Duration", 500, 0, 10000, "ms")]
public sealed class FixedFixationDuration : FixedValue, IFixationDuration;

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq23))]
[DoubleFieldDisplay("CentralValue", "Duration Central Value", 1000, 0, 10000, "ms")]
[DoubleFieldDisplay("RovingRadius", "Duration Roving Radius", 150, 0, 10000, "ms")]
[DoubleFieldDisplay("RovingRadialFactor", "Duration Roving Radial Factor", 2, 1, 100000)]
[DoubleFieldDisplay("LowerBound", "Duration Lower Bound", 850, 0, 10000, "ms")]
[DoubleFieldDisplay("UpperBound", "Duration Upper Bound", 1150, 0, 10000, "ms")]
public sealed class RovingFixationDuration : RovingValue, IFixationDuration;

[DoubleFieldDisplay("BaseValue", "Base Duration", 500, 0, 10000, "ms")]
[DoubleFieldDisplay("Min", "Minimum Duration", 0, 0, 10000, "ms")]
[DoubleFieldDisplay("Max", "Maximum Duration", 1500, 0, 10000, "ms")]
[DoubleFieldDisplay("BaseStepSize", "Base Step Size", 50, 0, 10000, "ms")]
[DoubleFieldDisplay("BaseMajorFactor", "Base Major Factor", 2, 1, 100000)]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 10, 1, 10000)]
[DoubleFieldDisplay("ConvergenceValue", "Convergence Duration", 0, 0, 10000, "ms")]
public sealed class ControlledFixationDuration : ControlledSimpleDoubleProperty, IFixationDuration;

/// <summary>How long the stimulus is shown: the nearest number of refreshes, and at least one.</summary>
[PropertyGroupTitle("Presentation Duration")]
[PropertyGroupInfo("How long the stimulus is shown.")]
public interface IPresentationDuration : IDuration;

[DoubleFieldDisplay("Value", "Duration", 128, 0, 10000, "ms")]
public sealed class FixedPresentationDuration : FixedValue, IPresentationDuration;

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq23))]
[DoubleFieldDisplay("CentralValue", "Duration Central Value", 1000, 0, 10000, "ms")]
[DoubleFieldDisplay("RovingRadius", "Duration Roving Radius", 150, 0, 10000, "ms")]
[DoubleFieldDisplay("RovingRadialFactor", "Duration Roving Radial Factor", 2, 1, 100000)]
[DoubleFieldDisplay("LowerBound", "Duration Lower Bound", 850, 0, 10000, "ms")]
[DoubleFieldDisplay("UpperBound", "Duration Upper Bound", 1150, 0, 10000, "ms")]
public sealed class RovingPresentationDuration : RovingValue, IPresentationDuration;

[DoubleFieldDisplay("BaseValue", "Base Duration", 500, 0, 10000, "ms")]
[DoubleFieldDisplay("Min", "Minimum Duration", 0, 0, 10000, "ms")]
[DoubleFieldDisplay("Max", "Maximum Duration", 1500, 0, 10000, "ms")]
[DoubleFieldDisplay("BaseStepSize", "Base Step Size", 2, 0, 10000, "ms")]
[DoubleFieldDisplay("BaseMajorFactor", "Base Major Factor", 2, 1, 100000)]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 10, 1, 10000)]
[DoubleFieldDisplay("ConvergenceValue", "Convergence Duration", 0, 0, 10000, "ms")]
public sealed class ControlledPresentationDuration : ControlledSimpleDoubleProperty, IPresentationDuration;

/// <summary>How long there is an answer to be given.</summary>
[PropertyGroupTitle("Response Window Duration")]
[PropertyGroupInfo("How long there is for an answer.")]
public interface IResponseWindowDuration : IDuration;

[DoubleFieldDisplay("Value", "Duration", 3000, 0, 10000, "ms")]
public sealed class FixedResponseWindowDuration : FixedValue, IResponseWindowDuration;

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq23))]
[DoubleFieldDisplay("CentralValue", "Duration Central Value", 1000, 0, 10000, "ms")]
[DoubleFieldDisplay("RovingRadius", "Duration Roving Radius", 150, 0, 10000, "ms")]
[DoubleFieldDisplay("RovingRadialFactor", "Duration Roving Radial Factor", 2, 1, 100000)]
[DoubleFieldDisplay("LowerBound", "Duration Lower Bound", 850, 0, 10000, "ms")]
[DoubleFieldDisplay("UpperBound", "Duration Upper Bound", 1150, 0, 10000, "ms")]
public sealed class RovingResponseWindowDuration : RovingValue, IResponseWindowDuration;

[DoubleFieldDisplay("BaseValue", "Base Duration", 3000, 0, 10000, "ms")]
[DoubleFieldDisplay("Min", "Minimum Duration", 0, 0, 10000, "ms")]
[DoubleFieldDisplay("Max", "Maximum Duration", 10000, 0, 10000, "ms")]
[DoubleFieldDisplay("BaseStepSize", "Base Step Size", 2, 0, 10000, "ms")]
[DoubleFieldDisplay("BaseMajorFactor", "Base Major Factor", 2, 1, 100000)]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 10, 1, 10000)]
[DoubleFieldDisplay("ConvergenceValue", "Convergence Duration", 0, 0, 10000, "ms")]
public sealed class ControlledResponseWindowDuration : ControlledSimpleDoubleProperty, IResponseWindowDuration;
