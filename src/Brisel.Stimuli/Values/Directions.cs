/*
 * Says whether a frequency goes up or down. FixedFrequencyDirection looks up its answer by whether
 * the interval is the target; the random kinds ignore that and return the direction drawn last,
 * which GetRandomValue supplies.
 */
using Quarl.Parameters;

namespace Brisel.Stimuli;

/// <summary>Where frequencies move.</summary>
public enum FrequencyDirection
{
    /// <summary>
    /// The two directions must keep the values 0 and 1, because GetRandomValue casts a drawn number
    /// to this type.
    /// </summary>
    Up = 0,
    Down = 1,
}

[PropertyGroupInfo("Whether the frequency goes up or down.")]
public interface IFrequencyDirection : IPropertyGroup
{
    FrequencyDirection GetDirection(bool target);
}

[EnumDropdownDisplay("Value", "Direction", FrequencyDirection.Up, nameof(Directions))]
[EnumDropdownDisplay("StandardValue", "Direction", FrequencyDirection.Up, nameof(Directions))]
public sealed class FixedFrequencyDirection : TargetValueStore<FrequencyDirection>, IFrequencyDirection
{
    public FrequencyDirection GetDirection(bool target) => GetValue(target);

    internal static List<ValueNamePair> Directions() => [new(FrequencyDirection.Up, "Up"), new(FrequencyDirection.Down, "Down")];
}

[PropertyChoiceTitle("Random")]
[PropertyChoiceInfo("Chance decides between up and down.")]
public abstract class DrawnFrequencyDirection : RandomizingProperty<FrequencyDirection>, IFrequencyDirection
{
    public FrequencyDirection GetDirection(bool target) => Current;

    /// <summary>
    /// Next(2) gives 0 or 1, thus Up or Down with equal chance; a third direction would never come
    /// up unless the bound rose to 3.
    /// </summary>
    public override FrequencyDirection GetRandomValue() => (FrequencyDirection)Randomizer.Next(2);
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Interval, nameof(SetupMethods.GenFreq0123))]
public sealed class RandomFrequencyDirection : DrawnFrequencyDirection;

/// <summary>For what needs the same direction throughout an interval.</summary>
[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Interval, nameof(SetupMethods.GenFreq123))]
public sealed class ReducedRandomFrequencyDirection : DrawnFrequencyDirection;
