/*
 * Works out how the two flankers lie and where their stripes begin, given the orientation and
 * phase of the target. Each choice returns a pair, A for the first flanker and B for the second;
 * some build on the target's value, others ignore it and read settings of their own or draw by
 * chance. Orientations are multiples of π, so 0.5 is a quarter turn, while phases are in cycles.
 * Sums of orientations aren't brought back into a range, so whoever uses them must accept values
 * such as 1.25 or less than 0.
 */
using Quarl.Parameters;

namespace Brisel.Tasks.Vision;

/// <summary>How the flankers lie. Orientations are in multiples of π.</summary>
[PropertyGroupTitle("Flanker Orientation")]
[PropertyGroupInfo("How the neighbours lean.")]
public interface IFlankerOrientation : IPropertyGroup
{
    (double A, double B) GetOrientation(double targetOrientation);
}

/// <summary>Both as the target.</summary>
[PropertyChoiceTitle("Coherent")]
[PropertyChoiceInfo("Both neighbours lean as the target does.")]
public sealed class CoherentFlankerOrientation : StimulusPropertyGroup, IFlankerOrientation
{
    public (double A, double B) GetOrientation(double targetOrientation) => (targetOrientation, targetOrientation);
}

/// <summary>Both across the target.</summary>
[PropertyChoiceTitle("Incoherent")]
[PropertyChoiceInfo("Both neighbours lean across the target.")]
public sealed class IncoherentFlankerOrientation : StimulusPropertyGroup, IFlankerOrientation
{
    /// <summary>
    /// Half of π is a right angle: a target at 0.25 gives 0.75 for both.
    /// </summary>
    public (double A, double B) GetOrientation(double targetOrientation) => (targetOrientation + 0.5, targetOrientation + 0.5);
}

/// <summary>Both from one setting, whatever the target does.</summary>
[PropertyChoiceTitle("Coupled")]
[PropertyChoiceInfo("Both neighbours have one direction.")]
public sealed class CoupledFlankerOrientation : StimulusPropertyGroup, IFlankerOrientation
{
    [AppendSelection(typeof(FixedSingleFlankerOrientation), typeof(RovingSingleFlankerOrientation))]
    public ISingleFlankerOrientation SingleFlankerOrientation { get; set; } = null!;

    /// <summary>
    /// Both reads go to the one setting, so the flankers agree as long as it keeps its value
    /// between the two calls.
    /// </summary>
    public (double A, double B) GetOrientation(double targetOrientation) =>
        (SingleFlankerOrientation.GetValue(), SingleFlankerOrientation.GetValue());
}

/// <summary>Each from a setting of its own.</summary>
[PropertyChoiceTitle("Independent")]
[PropertyChoiceInfo("Each neighbour has a direction of its own.")]
public sealed class IndependentFlankerOrientation : StimulusPropertyGroup, IFlankerOrientation
{
    /// <summary>
    /// Has a title of its own because both settings share an interface, whose title wouldn't tell
    /// the two flankers apart.
    /// </summary>
    [PropertyGroupTitle("Flanker 1 Orientation")]
    [PropertyGroupInfo("How the first neighbour leans: 0 is upright, 0.5 lies.")]
    [AppendSelection(typeof(FixedSingleFlankerOrientation), typeof(RovingSingleFlankerOrientation))]
    public ISingleFlankerOrientation SingleFlankerOrientationA { get; set; } = null!;

    [PropertyGroupTitle("Flanker 2 Orientation")]
    [PropertyGroupInfo("How the second neighbour leans: 0 is upright, 0.5 lies.")]
    [AppendSelection(typeof(FixedSingleFlankerOrientation), typeof(RovingSingleFlankerOrientation))]
    public ISingleFlankerOrientation SingleFlankerOrientationB { get; set; } = null!;

    public (double A, double B) GetOrientation(double targetOrientation) =>
        (SingleFlankerOrientationA.GetValue(), SingleFlankerOrientationB.GetValue());
}

/// <summary>
/// The names are also the labels in the dropdown, so renaming one changes what is read there.
/// </summary>
public enum DeviationStyle { Coherent, Incoherent, Independent }

/// <summary>Turned away from the target: both the same way, each the other way, or each as chance will have it.</summary>
[PropertyChoiceTitle("Deviated")]
[PropertyChoiceInfo("Deviated Flanker Orientations are specified as offsets from the target orientation")]
public sealed class DeviatedFlankerOrientation : RandomizingStimulusPropertyGroup, IFlankerOrientation
{
    [EnumDropdownDisplay("Deviation Style", DeviationStyle.Incoherent, nameof(DeviationStyleChoices))]
    [FieldInfo("Coherent: both lean the same way. Incoherent: each the other way. Independent: chance decides for each.")]
    public DeviationStyle DeviationStyle { get; set; }

    [AppendSelection(typeof(FixedOrientationDelta), typeof(RovingOrientationDelta), typeof(ControlledOrientationDelta))]
    public IOrientationDelta OrientationDelta { get; set; } = null!;

    public static List<ValueNamePair> DeviationStyleChoices() =>
        [.. Enum.GetValues<DeviationStyle>().Select(style => new ValueNamePair(style, $"{style}"))];

    /// <summary>
    /// Adds the delta on the side that was drawn. With a target at 0.25, a delta of 0.1 and side 1,
    /// Coherent gives 0.35 twice and Incoherent gives 0.35 and 0.15.
    /// </summary>
    public (double A, double B) GetOrientation(double targetOrientation)
    {
        var side = DrawSide();
        // Only Independent draws a second time, and chance may still give it the same side.
        // Incoherent has no arm of its own but falls to the last one.
        var otherSide = DeviationStyle switch
        {
            DeviationStyle.Coherent => side,
            DeviationStyle.Independent => DrawSide(),
            _ => -side,
        };
        return (targetOrientation + side * OrientationDelta.GetValue(), targetOrientation + otherSide * OrientationDelta.GetValue());
    }

    /// <summary>
    /// Either side is about as likely, and 0 can't come out, so a delta is never lost.
    /// </summary>
    private int DrawSide() => Randomizer.NextDouble() <= 0.5 ? 1 : -1;
}

/// <summary>That of one flanker, in multiples of π.</summary>
[PropertyGroupTitle("Flanker Orientation")]
[PropertyGroupInfo("How the neighbours lean: 0 is upright, 0.5 lies. More turns them counterclockwise.")]
public interface ISingleFlankerOrientation : IVisualValue;

[DoubleFieldDisplay("Value", "Orientatation", 0.5, 0, 2, "π")]
public sealed class FixedSingleFlankerOrientation : FixedValue, ISingleFlankerOrientation;

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq023))]
[RovingDisplay("Orientatation", 0.5, radius: 0.25, lower: 0.25, upper: 0.75, minimum: 0, maximum: 2, "π")]
public sealed class RovingSingleFlankerOrientation : RovingValue, ISingleFlankerOrientation;

/// <summary>Where the flankers' stripes lie within their windows, in cycles.</summary>
[PropertyGroupTitle("Flanker Phase")]
[PropertyGroupInfo("Where the stripes of the neighbours begin.")]
public interface IFlankerPhase : IPropertyGroup
{
    (double A, double B) GetPhases(double targetPhase);
}

[PropertyChoiceTitle("Matched")]
[PropertyChoiceInfo("The same as the target.")]
public sealed class MatchedFlankerPhase : RandomizingStimulusPropertyGroup, IFlankerPhase
{
    [BoolDisplay("Randomize Polarity", false)]
    [OverrideDefaultOrdering(2)]
    [FieldInfo(Explained.Polarity)]
    public bool RandomizePolarity { get; set; }

    /// <summary>
    /// Each flanker gets a call of its own, so what chance does to one phase isn't carried over to
    /// the other.
    /// </summary>
    public (double A, double B) GetPhases(double targetPhase) =>
        (Polarity.Shift(targetPhase, RandomizePolarity, Randomizer), Polarity.Shift(targetPhase, RandomizePolarity, Randomizer));
}

[PropertyChoiceTitle("Independent")]
[PropertyChoiceInfo("Drawn anew, whatever the target has.")]
public sealed class IndependentFlankerPhase : RandomizingStimulusPropertyGroup, IFlankerPhase
{
    [BoolDisplay("Couple Flankers", true)]
    [FieldInfo("Both others have their stripes in the same place.")]
    public bool Coupled { get; set; }

    /// <summary>
    /// Matters only while the flankers are coupled, since two phases drawn separately don't go
    /// through Polarity.Shift.
    /// </summary>
    [BoolDisplay("Randomize Polarity", false)]
    [OverrideDefaultOrdering(2)]
    [FieldInfo(Explained.Polarity)]
    public bool RandomizePolarity { get; set; }

    public (double A, double B) GetPhases(double targetPhase)
    {
        var phase = Randomizer.NextDouble();
        // A keeps the phase as it was drawn, anywhere within one cycle. B starts from the same
        // phase when coupled, and otherwise takes a second draw.
        return (phase, Coupled ? Polarity.Shift(phase, RandomizePolarity, Randomizer) : Randomizer.NextDouble());
    }
}
