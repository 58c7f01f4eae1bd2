using Quarl.Parameters;

namespace Brisel.Tasks.Vision;

/// <summary>Where the dot is that announces a place: there, on the opposite side, or in the middle. Or letters name the place.</summary>
public enum VisualCueType { Congruent, Incongruent, Neutral, None, Letters }

/// <summary>From where the tone comes that announces a place, and how high it is.</summary>
public enum AuditoryCueType { Congruent, Incongruent, Neutral, None }

[PropertyGroupTitle("Cue")]
[PropertyGroupInfo("Customization of the Visual and Auditory cues to the target location.")]
public interface ICueProperties : IPropertyGroup
{
    VisualCueType GetVisualCueType();

    AuditoryCueType GetAuditoryCueType();

    /// <summary>In seconds.</summary>
    double GetCueDuration();

    /// <summary>In seconds: how long the cue is away before the mark for the eyes goes, too.</summary>
    double GetPostCueHiddenDuration();
}

[PropertyChoiceTitle("Disabled")]
[PropertyChoiceInfo("There is none.")]
public sealed class DisabledCue : StimulusPropertyGroup, ICueProperties
{
    public VisualCueType GetVisualCueType() => VisualCueType.None;

    public AuditoryCueType GetAuditoryCueType() => AuditoryCueType.None;

    public double GetCueDuration() => 0;

    public double GetPostCueHiddenDuration() => 0;
}

public abstract class PresentCue : StimulusPropertyGroup, ICueProperties
{
    [AppendSelection(typeof(FixedCueDuration), typeof(RovingCueDuration), typeof(ControlledCueDuration))]
    public ICueDuration CueDuration { get; set; } = null!;

    [PropertyGroupTitle("Cue Hidden Duration")]
    [PropertyGroupInfo("The pause between the cue and the stimulus.")]
    [AppendSelection(typeof(FixedCueDuration), typeof(RovingCueDuration), typeof(ControlledCueDuration))]
    public ICueDuration PostCueHiddenDuration { get; set; } = null!;

    public abstract VisualCueType GetVisualCueType();

    public abstract AuditoryCueType GetAuditoryCueType();

    public double GetCueDuration() => CueDuration.GetSeconds();

    public double GetPostCueHiddenDuration() => PostCueHiddenDuration.GetSeconds();
}

[PropertyChoiceTitle("Enabled")]
[PropertyChoiceInfo("There is one.")]
public sealed class EnabledCue : PresentCue
{
    [EnumDropdownDisplay("CueType", "Visual Cue Type", VisualCueType.Congruent, nameof(VisualCueTypeChoices))]
    public VisualCueType VisualCueType { get; set; }

    [EnumDropdownDisplay("Auditory Cue Type", AuditoryCueType.None, nameof(AuditoryCueTypeChoices))]
    public AuditoryCueType AuditoryCueType { get; set; }

    public static List<ValueNamePair> VisualCueTypeChoices() => CueTypes.Visual();

    public static List<ValueNamePair> AuditoryCueTypeChoices() => CueTypes.Auditory();

    public override VisualCueType GetVisualCueType() => VisualCueType;

    public override AuditoryCueType GetAuditoryCueType() => AuditoryCueType;
}

[PropertyChoiceTitle("Controllable")]
[PropertyChoiceInfo("The procedure can change the kind of cue from trial to trial.")]
public sealed class ControllableCue : PresentCue
{
    [AppendSelection(typeof(FixedVisualCue), typeof(ControlledVisualCue))]
    public IVisualCue VisualCue { get; set; } = null!;

    [AppendSelection(typeof(FixedAuditoryCue), typeof(ControlledAuditoryCue))]
    public IAuditoryCue AuditoryCue { get; set; } = null!;

    public override VisualCueType GetVisualCueType() => VisualCue.GetCueType();

    public override AuditoryCueType GetAuditoryCueType() => AuditoryCue.GetCueType();
}

[PropertyGroupTitle("Visual Cue")]
[PropertyGroupInfo("Customization of the Visual Cue")]
public interface IVisualCue : IPropertyGroup
{
    VisualCueType GetCueType();
}

[PropertyChoiceTitle("Fixed")]
[PropertyChoiceInfo("Fixed Visual Cue")]
public sealed class FixedVisualCue : StimulusPropertyGroup, IVisualCue
{
    [EnumDropdownDisplay("Visual Cue Type", VisualCueType.Congruent, nameof(VisualCueTypeChoices))]
    public VisualCueType VisualCueType { get; set; }

    public static List<ValueNamePair> VisualCueTypeChoices() => CueTypes.Visual();

    public VisualCueType GetCueType() => VisualCueType;
}

[PropertyChoiceInfo("Control the display of visual cues:\n0) Congruent\n1) Incongruent\n2) Neutral\n3) None\n +4) Letters")]
[IntFieldDisplay("BaseValue", "Base Value", 0, 0, 3)]
[IntFieldDisplay("BaseStepSize", "Step Size", 1, 0, 3)]
[IntFieldDisplay("Min", "Minimum", 0, 0, 3)]
[IntFieldDisplay("Max", "Maximum", 1, 0, 3)]
public sealed class ControlledVisualCue : ControlledSimpleIntProperty, IVisualCue
{
    public VisualCueType GetCueType() => (VisualCueType)GetValue();
}

[PropertyGroupTitle("Auditory Cue")]
[PropertyGroupInfo("Customization of the Auditory Cue")]
public interface IAuditoryCue : IPropertyGroup
{
    AuditoryCueType GetCueType();
}

[PropertyChoiceTitle("Fixed")]
[PropertyChoiceInfo("Fixed Auditory Cue")]
public sealed class FixedAuditoryCue : StimulusPropertyGroup, IAuditoryCue
{
    [EnumDropdownDisplay("Auditory Cue Type", AuditoryCueType.Congruent, nameof(AuditoryCueTypeChoices))]
    public AuditoryCueType AuditoryCueType { get; set; }

    public static List<ValueNamePair> AuditoryCueTypeChoices() => CueTypes.Auditory();

    public AuditoryCueType GetCueType() => AuditoryCueType;
}

[PropertyChoiceInfo("Control the auditory cues:\n0) Congruent\n1) Incongruent\n2) Neutral\n3) None")]
[IntFieldDisplay("BaseValue", "Base Value", 0, 0, 3)]
[IntFieldDisplay("BaseStepSize", "Step Size", 1, 0, 3)]
[IntFieldDisplay("Min", "Minimum", 0, 0, 3)]
[IntFieldDisplay("Max", "Maximum", 1, 0, 3)]
public sealed class ControlledAuditoryCue : ControlledSimpleIntProperty, IAuditoryCue
{
    public AuditoryCueType GetCueType() => (AuditoryCueType)GetValue();
}

/// <summary>How long a cue is there, or away.</summary>
[PropertyGroupTitle("Cue Duration")]
[PropertyGroupInfo("How long the cue stays.")]
public interface ICueDuration : IDuration;

[DoubleFieldDisplay("Value", "Duration", 48, 0, 10000, "ms")]
public sealed class FixedCueDuration : FixedValue, ICueDuration;

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq23))]
[DoubleFieldDisplay("CentralValue", "Duration Central Value", 48, 0, 10000, "ms")]
[DoubleFieldDisplay("RovingRadius", "Duration Roving Radius", 32, 0, 10000, "ms")]
[DoubleFieldDisplay("RovingRadialFactor", "Duration Roving Radial Factor", 2, 1, 100000)]
[DoubleFieldDisplay("LowerBound", "Duration Lower Bound", 16, 0, 10000, "ms")]
[DoubleFieldDisplay("UpperBound", "Duration Upper Bound", 80, 0, 10000, "ms")]
public sealed class RovingCueDuration : RovingValue, ICueDuration;

[DoubleFieldDisplay("BaseValue", "Base Duration", 48, 0, 10000, "ms")]
[DoubleFieldDisplay("Min", "Minimum Duration", 0, 0, 10000, "ms")]
[DoubleFieldDisplay("Max", "Maximum Duration", 1000, 0, 10000, "ms")]
[DoubleFieldDisplay("BaseStepSize", "Base Step Size", 16, 0, 10000, "ms")]
[DoubleFieldDisplay("BaseMajorFactor", "Base Major Factor", 2, 1, 100000)]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 10, 1, 10000)]
[DoubleFieldDisplay("ConvergenceValue", "Convergence Duration", 0, 0, 10000, "ms")]
public sealed class ControlledCueDuration : ControlledSimpleDoubleProperty, ICueDuration;

internal static class CueTypes
{
    public static List<ValueNamePair> Visual() =>
    [
        new(VisualCueType.Congruent, "Congruent"), new(VisualCueType.Incongruent, "Incongruent"), new(VisualCueType.Neutral, "Neutral"),
        new(VisualCueType.Letters, "Letters"), new(VisualCueType.None, "None"),
    ];

    public static List<ValueNamePair> Auditory() =>
        [.. Enum.GetValues<AuditoryCueType>().Select(type => new ValueNamePair(type, $"{type}"))];
}
