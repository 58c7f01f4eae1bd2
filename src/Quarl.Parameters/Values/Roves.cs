/*
 * Describes ranges and draws one number from them with the generator that the caller passes in.
 * Radial roves derive their bounds from a centre, by a radius or a factor; range roves have the
 * bounds as settings and report them when they are reversed. Linear roves spread evenly over the
 * values, exponential ones evenly over their logarithm. No rove remembers what it drew;
 * RandomizingProperty does that.
 */
namespace Quarl.Parameters;

/// <summary>How a roving number is drawn.</summary>
[PropertyGroupTitle("Roving Behavior")]
[PropertyGroupInfo("From which range the value is drawn, and how.")]
public interface IRovingDoubleBehavior : IPropertyGroup
{
    double LowerBound { get; }

    double UpperBound { get; }

    /// <summary>
    /// The generator comes with each call, so the sequence of draws belongs to the caller.
    /// </summary>
    double GetRandomValue(Random randomizer);
}

/// <inheritdoc cref="IRovingDoubleBehavior"/>
[PropertyGroupTitle("Roving Behavior")]
[PropertyGroupInfo("From which range the value is drawn, and how.")]
public interface IRovingIntBehavior : IPropertyGroup
{
    int LowerBound { get; }

    int UpperBound { get; }

    int GetRandomValue(Random randomizer);
}

/// <summary>
/// Holds the settings only. Subclasses compute the bounds, since T has no arithmetic here.
/// </summary>
public abstract class RadialRove<T> : StimulusPropertyGroup
{
    [FieldMirrorDisplay("CentralValue", "Central Value")]
    [FieldInfo("The middle of the range.")]
    public T CentralValue { get; set; } = default!;
    [DisplayInputFieldKey] public string CentralValueKey { get; set; } = "";

    [FieldMirrorDisplay("RovingRadius", "Roving Radius")]
    [FieldInfo("How far below and above the middle the range goes.")]
    public T RovingRadius { get; set; } = default!;
    [DisplayInputFieldKey] public string RovingRadiusKey { get; set; } = "";
}

/// <summary>
/// The bound properties here also fulfil the interfaces of the sealed subclasses, which add only
/// the draw. T must be comparable for the check in FindFault.
/// </summary>
public abstract class RangeRove<T> : StimulusPropertyGroup, IVerifiedGroup
    where T : IComparable<T>
{
    [FieldMirrorDisplay("LowerBound", "Lower Bound")]
    [FieldInfo("The lowest value that can be drawn.")]
    public T LowerBound { get; set; } = default!;
    [DisplayInputFieldKey] public string LowerBoundKey { get; set; } = "";

    [FieldMirrorDisplay("UpperBound", "Upper Bound")]
    [FieldInfo("The highest value that can be drawn.")]
    public T UpperBound { get; set; } = default!;
    [DisplayInputFieldKey] public string UpperBoundKey { get; set; } = "";

    /// <summary>
    /// Equal bounds pass and make the value constant. It is virtual because ExponentialRangeRove
    /// adds a rule of its own after this one.
    /// </summary>
    public virtual SettingsFault? FindFault() =>
        LowerBound.CompareTo(UpperBound) > 0 ? $"The lower bound, {LowerBound}, lies above the upper bound, {UpperBound}." : null;
}

[PropertyChoiceTitle("Linear Radial Rove")]
[PropertyChoiceInfo("Anywhere around a centre.")]
public sealed class LinearRadialRove : RadialRove<double>, IRovingDoubleBehavior
{
    /// <summary>
    /// Computed at each read, so it follows a changed centre or radius at once.
    /// </summary>
    public double LowerBound => CentralValue - RovingRadius;

    public double UpperBound => CentralValue + RovingRadius;

    /// <summary>
    /// NextDouble lies from 0 up to but not including 1, so the bracket runs from -1 to just under
    /// 1. With centre 10 and radius 2, a draw of 0.25 gives 10 + 2 * -0.5 = 9.
    /// </summary>
    public double GetRandomValue(Random randomizer) => CentralValue + RovingRadius * (2 * randomizer.NextDouble() - 1);
}

[PropertyChoiceTitle("Linear Range Rove")]
[PropertyChoiceInfo("Anywhere between two bounds.")]
public sealed class LinearRangeRove : RangeRove<double>, IRovingDoubleBehavior
{
    /// <summary>
    /// From 4 to 8, a draw of 0.25 gives 4 + 4 * 0.25 = 5. Equal bounds give that bound.
    /// </summary>
    public double GetRandomValue(Random randomizer) => LowerBound + (UpperBound - LowerBound) * randomizer.NextDouble();
}

/// <summary>Log-uniform, from the centre divided by the factor to the centre times the factor.</summary>
[PropertyChoiceTitle("Exponential Radial Rove")]
[PropertyChoiceInfo("Around a centre, as far down as up in octaves.")]
public sealed class ExponentialRadialRove : StimulusPropertyGroup, IRovingDoubleBehavior
{
    [FieldMirrorDisplay("CentralValue", "Central Value")]
    [FieldInfo("The middle of the range.")]
    public double CentralValue { get; set; }
    [DisplayInputFieldKey] public string CentralValueKey { get; set; } = "";

    /// <summary>
    /// The factor divides in LowerBound and is the base of the power in GetRandomValue, so it has
    /// to be above 0.
    /// </summary>
    [RunsWith(atLeast: 0.0001)]
    [FieldMirrorDisplay("RovingRadialFactor", "Roving Radial Factor")]
    [FieldInfo("The range goes from the middle divided by this to the middle times this. 2 is an octave each way.")]
    public double RovingRadialFactor { get; set; }
    [DisplayInputFieldKey] public string RovingRadialFactorKey { get; set; } = "";

    public double LowerBound => CentralValue / RovingRadialFactor;

    public double UpperBound => CentralValue * RovingRadialFactor;

    /// <summary>
    /// Starts at the lower bound and climbs by up to the factor squared, which is the whole range.
    /// With centre 1000 and factor 2 the lower bound is 500: a draw of 0 gives 500, 0.5 gives 500 *
    /// 2 = 1000, and draws near 1 approach 2000.
    /// </summary>
    public double GetRandomValue(Random randomizer) => LowerBound * Math.Pow(RovingRadialFactor, 2 * randomizer.NextDouble());
}

/// <summary>Log-uniform between the bounds.</summary>
[PropertyChoiceTitle("Exponential Range Rove")]
[PropertyChoiceInfo("Between two bounds, with each octave as likely as any other.")]
public sealed class ExponentialRangeRove : RangeRove<double>, IRovingDoubleBehavior
{
    /// <summary>Infinitely many octaves lie above 0.</summary>
    public override SettingsFault? FindFault() => base.FindFault()
        ?? (LowerBound <= 0 && UpperBound >= 0 ? $"Nothing can be drawn exponentially between {LowerBound} and {UpperBound}. The lower bound must be above 0." : null);

    /// <summary>
    /// The ratio of the bounds must be positive. From 500 to 2000 it is 4, and a draw of 0.5 gives
    /// 500 * 2 = 1000. Two negative bounds work as well: from -8 to -2 the same draw gives -8 * 0.5
    /// = -4, which is why FindFault lets them pass.
    /// </summary>
    public double GetRandomValue(Random randomizer) => LowerBound * Math.Pow(UpperBound / LowerBound, randomizer.NextDouble());
}

/// <summary>Every whole number within the radius is as likely as any other, both ends included.</summary>
[PropertyChoiceTitle("Linear Radial Rove")]
[PropertyChoiceInfo("Anywhere around a centre.")]
public sealed class RadialIntRove : RadialRove<int>, IRovingIntBehavior
{
    public int LowerBound => CentralValue - RovingRadius;

    public int UpperBound => CentralValue + RovingRadius;

    /// <summary>
    /// NextInt64 leaves out its upper limit, hence the 1: centre 10 and radius 2 draw from 8 up to
    /// but not including 13. The L makes the sum a long, so an upper bound of int.MaxValue does not
    /// wrap round.
    /// </summary>
    public int GetRandomValue(Random randomizer) => (int)randomizer.NextInt64(LowerBound, UpperBound + 1L);
}

/// <summary>Every whole number between the bounds is as likely as any other, both ends included.</summary>
[PropertyChoiceTitle("Linear Range Rove")]
[PropertyChoiceInfo("Anywhere between two bounds.")]
public sealed class RangeIntRove : RangeRove<int>, IRovingIntBehavior
{
    /// <summary>
    /// The same limit plus 1 in long as in RadialIntRove. Equal bounds of 5 ask for 5 up to but not
    /// including 6, and so give 5.
    /// </summary>
    public int GetRandomValue(Random randomizer) => (int)randomizer.NextInt64(LowerBound, UpperBound + 1L);
}
