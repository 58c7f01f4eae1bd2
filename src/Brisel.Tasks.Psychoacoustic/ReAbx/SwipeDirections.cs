/*
 * Decides to which side targets are swiped, either by a fixed choice or by chance between two
 * opposite sides. The task asks through GetTargetSwipeDirection, and the random kind answers with
 * its current value or, if the phase is Interval, with a new draw.
 */
using Quarl.Parameters;

namespace Brisel.Tasks.Psychoacoustic;

/// <summary>The way that a swipe goes.</summary>
public enum SwipeTargetDirection
{
    Right = 0,
    Left = 1,
    Up = 2,
    Down = 3,
    /// <summary>
    /// The number of directions, not a direction. Directions counts from 0 up to it, and SwipeView
    /// sizes its array of places by it and uses the values as indexes, so they have to stay without
    /// gaps.
    /// </summary>
    MAX = 4,
}

public enum SwipeOrientation
{
    UpDown = 0,
    LeftRight = 1,
}

/// <summary>The way in which targets are swiped; standards go the other way.</summary>
[PropertyGroupTitle("Target Swipe Direction")]
[PropertyGroupInfo("The way in which targets are swiped. Standards go the other way.")]
public interface ISwipeTargetDirection : IPropertyGroup
{
    SwipeTargetDirection GetTargetSwipeDirection();
}

[PropertyChoiceTitle("Fixed")]
[PropertyChoiceInfo("Always the same way.")]
public sealed class FixedSwipeDirection : StimulusPropertyGroup, ISwipeTargetDirection
{
    [EnumDropdownDisplay("Target Direction", SwipeTargetDirection.Right, nameof(Directions))]
    [FieldInfo("Which way targets are swiped.")]
    public SwipeTargetDirection TargetDirection { get; set; }

    public SwipeTargetDirection GetTargetSwipeDirection() => TargetDirection;

    private static IEnumerable<ValueNamePair> Directions() =>
        Enumerable.Range(0, (int)SwipeTargetDirection.MAX).Select(value => new ValueNamePair(value, $"{(SwipeTargetDirection)value}"));
}

[PropertyChoiceTitle("Random")]
[PropertyChoiceInfo("Chance decides which way.")]
[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Task, nameof(SetupMethods.GenFreqBlock123))]
public sealed class RandomSwipeDirection : RandomizingProperty<SwipeTargetDirection>, ISwipeTargetDirection
{
    [EnumDropdownDisplay("Orientation", SwipeOrientation.LeftRight, nameof(Orientations))]
    [FieldInfo("Between which two ways chance decides.")]
    public SwipeOrientation Orientation { get; set; }

    // The panel asks once for each interval, on its own thread.
    public SwipeTargetDirection GetTargetSwipeDirection() => GenerationFrequency == GenerationPhase.Interval ? GetRandomValue() : Current;

    public override SwipeTargetDirection GetRandomValue()
    {
        // NextDouble gives values from 0 up to, but not including, 1, so both sides are equally
        // likely: 0.2 leads to Up or Left, 0.7 to Down or Right.
        var isFirst = Randomizer.NextDouble() < 0.5;
        return Orientation == SwipeOrientation.UpDown
            ? isFirst ? SwipeTargetDirection.Up : SwipeTargetDirection.Down
            : isFirst ? SwipeTargetDirection.Left : SwipeTargetDirection.Right;
    }

    private static List<ValueNamePair> Orientations() =>
        [new(SwipeOrientation.LeftRight, "Left/Right"), new(SwipeOrientation.UpDown, "Up/Down")];
}
