/*
 * Holds the settings of the cue that announces where the patch will appear: its kind, which may be
 * a dot, letters or a tone, how long it stays and how long the pause after it lasts. Researchers
 * choose one ICueProperties for the task. DisabledCue answers with nothing and zeros, EnabledCue
 * with kinds set directly, and ControllableCue passes the question on to a fixed or controlled
 * choice for each sense. PeripheryCue turns the answers into a dot, letters and a tone for one
 * trial, and PeripheryTrials times them. Durations are entered in milliseconds and leave here in
 * seconds.
 */
using Quarl.Parameters;

namespace Brisel.Tasks.Vision;

/// <summary>Where the dot is that announces a place: there, on the opposite side, or in the middle. Or letters name the place.</summary>
public enum VisualCueType { Congruent, Incongruent, Neutral, None, Letters }

/// <summary>From where the tone comes that announces a place, and how high it is.</summary>
public enum AuditoryCueType { Congruent, Incongruent, Neutral, None }

/// <summary>
/// The kinds and durations are asked for in each trial and may differ from one to the next.
/// CanBeHeard is asked once, when PeripheryTrials is created, so it has to be true if any later
/// trial may bring a tone.
/// </summary>
[PropertyGroupTitle("Cue")]
[PropertyGroupInfo("Customization of the Visual and Auditory cues to the target location.")]
public interface ICueProperties : IPropertyGroup
{
    VisualCueType GetVisualCueType();

    AuditoryCueType GetAuditoryCueType();

    /// <summary>Whether the cue can be a tone.</summary>
    bool CanBeHeard { get; }

    /// <summary>Whether letters are chosen for it.</summary>
    bool HasLetters { get; }

    /// <summary>In seconds.</summary>
    double GetCueDuration();

    /// <summary>In seconds: how long the cue is away before the mark for the eyes goes, too.</summary>
    double GetPostCueHiddenDuration();
}

/// <summary>
/// With None for both kinds, PeripheryCue gets no dot, empty letters and no tone.
/// </summary>
[PropertyChoiceTitle("Disabled")]
[PropertyChoiceInfo("There is none.")]
public sealed class DisabledCue : StimulusPropertyGroup, ICueProperties
{
    public VisualCueType GetVisualCueType() => VisualCueType.None;

    public AuditoryCueType GetAuditoryCueType() => AuditoryCueType.None;

    public bool CanBeHeard => false;

    public bool HasLetters => false;

    /// <summary>
    /// Zero makes Present skip the step that shows a cue, while the waits named "CueTime" and
    /// "CueHiddenTime" are still passed with no length.
    /// </summary>
    public double GetCueDuration() => 0;

    public double GetPostCueHiddenDuration() => 0;
}

/// <summary>
/// Keeps the two durations that every present cue needs and leaves the kinds to the classes derived
/// from it.
/// </summary>
public abstract class PresentCue : StimulusPropertyGroup, ICueProperties
{
    [AppendSelection(typeof(FixedCueDuration), typeof(RovingCueDuration), typeof(ControlledCueDuration))]
    public ICueDuration CueDuration { get; set; } = null!;

    /// <summary>
    /// Uses the same three choices as CueDuration, so a change to their defaults or ranges changes
    /// both. It has its own title because that of ICueDuration speaks of the cue itself.
    /// </summary>
    [PropertyGroupTitle("Cue Hidden Duration")]
    [PropertyGroupInfo("The pause between the cue and the stimulus.")]
    [AppendSelection(typeof(FixedCueDuration), typeof(RovingCueDuration), typeof(ControlledCueDuration))]
    public ICueDuration PostCueHiddenDuration { get; set; } = null!;

    public abstract VisualCueType GetVisualCueType();

    public abstract AuditoryCueType GetAuditoryCueType();

    public abstract bool CanBeHeard { get; }

    public abstract bool HasLetters { get; }

    /// <summary>
    /// GetSeconds has its body in IDuration, so it is reached through the interface type of the
    /// property: 48 ms become 0.048 s.
    /// </summary>
    public double GetCueDuration() => CueDuration.GetSeconds();

    public double GetPostCueHiddenDuration() => PostCueHiddenDuration.GetSeconds();
}

[PropertyChoiceTitle("Enabled")]
[PropertyChoiceInfo("There is one.")]
public sealed class EnabledCue : PresentCue
{
    [EnumDropdownDisplay("CueType", "Visual Cue Type", VisualCueType.Congruent, nameof(VisualCueTypeChoices))]
    [FieldInfo(Explained.VisualCue)]
    public VisualCueType VisualCueType { get; set; }

    /// <summary>
    /// The default here is None, so the cue is silent until a tone is chosen. In FixedAuditoryCue
    /// it is Congruent.
    /// </summary>
    [EnumDropdownDisplay("Auditory Cue Type", AuditoryCueType.None, nameof(AuditoryCueTypeChoices))]
    [FieldInfo(Explained.AuditoryCue)]
    public AuditoryCueType AuditoryCueType { get; set; }

    /// <summary>
    /// The dropdown above refers to this method by name, and so do the others that have such a
    /// list.
    /// </summary>
    public static List<ValueNamePair> VisualCueTypeChoices() => CueTypes.Visual();

    public static List<ValueNamePair> AuditoryCueTypeChoices() => CueTypes.Auditory();

    public override VisualCueType GetVisualCueType() => VisualCueType;

    public override AuditoryCueType GetAuditoryCueType() => AuditoryCueType;

    public override bool CanBeHeard => AuditoryCueType != AuditoryCueType.None;

    public override bool HasLetters => VisualCueType == VisualCueType.Letters;
}

/// <summary>
/// The two senses are set apart from each other, so a procedure can lead the tone while the dot
/// stays fixed, or the other way round.
/// </summary>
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

    /// <summary>
    /// Only a fixed None rules a tone out. A controlled cue counts as audible even if it now stands
    /// at 3, which is None, because the player has to exist before later values are known.
    /// </summary>
    public override bool CanBeHeard => AuditoryCue is not FixedAuditoryCue { AuditoryCueType: AuditoryCueType.None };

    /// <summary>
    /// Looks at the choice and not at the value of a trial: it is true for a fixed cue set to
    /// Letters and false for a controlled one. FindFault relies on it before it checks the places.
    /// </summary>
    public override bool HasLetters => VisualCue is FixedVisualCue { VisualCueType: VisualCueType.Letters };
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
    [FieldInfo(Explained.VisualCue)]
    public VisualCueType VisualCueType { get; set; }

    public static List<ValueNamePair> VisualCueTypeChoices() => CueTypes.Visual();

    public VisualCueType GetCueType() => VisualCueType;
}

/// <summary>
/// With the defaults the value moves between 0 and 1, so between Congruent and Incongruent. Neutral
/// comes in when the maximum is raised to 2.
/// </summary>
[PropertyChoiceInfo("Control the display of visual cues:\n0) Congruent\n1) Incongruent\n2) Neutral\n3) None\n +4) Letters")]
[IntFieldDisplay("BaseValue", "Base Value", 0, 0, 3)]
[IntFieldDisplay("BaseStepSize", "Step Size", 1, 0, 3)]
[IntFieldDisplay("Min", "Minimum", 0, 0, 3)]
[IntFieldDisplay("Max", "Maximum", 1, 0, 3)]
public sealed class ControlledVisualCue : ControlledSimpleIntProperty, IVisualCue
{
    /// <summary>
    /// The number is the place of the member in VisualCueType, so 2 gives Neutral. Reordering that
    /// enum would change what existing settings mean. The cast checks nothing.
    /// </summary>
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
    [FieldInfo(Explained.AuditoryCue)]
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
    /// <summary>
    /// Depends on the order of AuditoryCueType in the same way: 0 is Congruent and 3 is None.
    /// </summary>
    public AuditoryCueType GetCueType() => (AuditoryCueType)GetValue();
}

/// <summary>How long a cue is there, or away.</summary>
[PropertyGroupTitle("Cue Duration")]
[PropertyGroupInfo("How long the cue stays.")]
public interface ICueDuration : IDuration;

[DoubleFieldDisplay("Value", "Duration", 48, 0, 10000, "ms")]
public sealed class FixedCueDuration : FixedValue, ICueDuration;

/// <summary>
/// The default bounds are the centre minus and plus the radius: 48 - 32 = 16 and 48 + 32 = 80. If
/// the lower bound is set to 0, RovingValue may draw evenly between the bounds instead of by a
/// factor.
/// </summary>
[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq23))]
[RovingDisplay("Duration", 48, radius: 32, lower: 16, upper: 80, minimum: 0, maximum: 10000, "ms")]
public sealed class RovingCueDuration : RovingValue, ICueDuration;

/// <summary>
/// ControlledValue passes the procedure's number through the limits of the display before it is
/// used, if the task can be found. A value of 0 gives a trial without a cue.
/// </summary>
[ControlledDisplay("Duration", 48, lowest: 0, highest: 1000, step: 16, towards: 0, minimum: 0, maximum: 10000, "ms")]
public sealed class ControlledCueDuration : ControlledValue, ICueDuration;

/// <summary>
/// Shared by EnabledCue and the fixed cues, so that both offer the same kinds.
/// </summary>
internal static class CueTypes
{
    /// <summary>
    /// Written out because the order differs from the enum: Letters comes before None here. Each
    /// name carries its value, so the order of the list changes nothing but the display. A new kind
    /// has to be added by hand.
    /// </summary>
    public static List<ValueNamePair> Visual() =>
    [
        new(VisualCueType.Congruent, "Congruent"), new(VisualCueType.Incongruent, "Incongruent"), new(VisualCueType.Neutral, "Neutral"),
        new(VisualCueType.Letters, "Letters"), new(VisualCueType.None, "None"),
    ];

    /// <summary>
    /// Follows the enum, so a new kind appears by itself, with its name in the code as its label.
    /// </summary>
    public static List<ValueNamePair> Auditory() =>
        [.. Enum.GetValues<AuditoryCueType>().Select(type => new ValueNamePair(type, $"{type}"))];
}
