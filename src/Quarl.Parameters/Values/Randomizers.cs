/*
 * Keeps randomly drawn settings and decides when they are drawn anew. AssignRandomizer must supply
 * the generator first; then InitiatePhase draws through GetRandomValue and stores the result in
 * Current, whose place depends on GenerationFrequency. With Instance nothing is stored, and each
 * read of Current draws. The double and int classes leave the drawing itself to their
 * RovingBehavior.
 */
using Quarl.Host;
using Quarl.Parameters.Exceptions;

namespace Quarl.Parameters;

/// <summary>A group that draws at random, from the one generator of its stage.</summary>
public interface IRandomizer
{
    /// <summary>
    /// Takes a function instead of a generator, so the generator is looked up at the moment of each
    /// draw.
    /// </summary>
    void AssignRandomizer(Func<Random> randomizerGetter);
}

[PropertyChoiceTitle("Random")]
[PropertyChoiceInfo("Chance decides anew.")]
public abstract class RandomizingStimulusPropertyGroup : StimulusPropertyGroup, IRandomizer
{
    /// <summary>
    /// Null until AssignRandomizer has run; Randomizer throws in that case.
    /// </summary>
    private Func<Random>? getter;

    /// <summary>
    /// What chance has decided for the interval that this thread is building, for the log. Nothing where it decided anew for each of many
    /// components.
    /// </summary>
    public virtual IReadOnlyList<string> DrawnValues => [];

    protected Random Randomizer =>
        getter?.Invoke() ?? throw new InvalidOperationException($"{GetType()} draws before its stage gave it a generator.");

    public void AssignRandomizer(Func<Random> randomizerGetter) => getter = randomizerGetter;
}

/// <summary>A number that is drawn anew at a chosen moment of the task.</summary>
[PropertyChoiceTitle("Roving")]
[PropertyChoiceInfo("The value is drawn anew from a range.")]
public abstract class RandomizingProperty<T> : RandomizingStimulusPropertyGroup
    where T : struct
{
    /// <summary>
    /// With more draws than this in the list, DrawnValues reports none of them instead of a part.
    /// </summary>
    private const int MostTold = 16;

    // Intervals are built side by side, each on its own thread.
    private readonly ThreadLocal<T> ofInterval = new();
    /// <summary>
    /// What this thread has drawn with Instance since the list was last cleared. It exists for
    /// DrawnValues alone.
    /// </summary>
    private readonly ThreadLocal<List<T>> ofInstances = new(() => []);
    private T ofTrial;

    [DisplayInputField]
    [FieldInfo("When a new value is drawn. Interval: for each sound, repetitions included. Instance: for each part of a sound.")]
    public GenerationPhase GenerationFrequency { get; set; }

    /// <summary>
    /// With Instance the list is read and not Current, since reading Current would draw one more
    /// value and disturb the sequence.
    /// </summary>
    public override IReadOnlyList<string> DrawnValues => GenerationFrequency != GenerationPhase.Instance ? [$"{Current}"]
        : ofInstances.Value!.Count <= MostTold ? ofInstances.Value.ConvertAll(value => $"{value}")
        : [];

    protected T Current
    {
        // With Instance a read has a side effect: it advances the generator and lengthens the
        // list. Callers that need one value twice must keep it in a local.
        get
        {
            switch (GenerationFrequency)
            {
                case GenerationPhase.Instance:
                    var drawn = GetRandomValue();
                    ofInstances.Value!.Add(drawn);
                    return drawn;
                case GenerationPhase.Interval:
                    // Belongs to the reading thread, so InitiatePhase for the interval has to run
                    // on the same thread that later reads the value.
                    return ofInterval.Value;
                case GenerationPhase.Trial or GenerationPhase.Task:
                    return ofTrial;
                default:
                    Log.Error($"Unexpected GenerationPhase: {GenerationFrequency}");
                    return ofTrial;
            }
        }

        set
        {
            switch (GenerationFrequency)
            {
                case GenerationPhase.Instance:
                    // An assigned value is dropped, because the next read draws its own.
                    break;
                case GenerationPhase.Interval:
                    ofInterval.Value = value;
                    break;
                case GenerationPhase.Trial or GenerationPhase.Task:
                    ofTrial = value;
                    break;
                default:
                    Log.Error($"Unexpected GenerationPhase: {GenerationFrequency}");
                    ofTrial = value;
                    break;
            }
        }
    }

    public override void InitiatePhase(GenerationPhase phase)
    {
        switch (phase)
        {
            case GenerationPhase.Instance:
                break;
            case GenerationPhase.Interval or GenerationPhase.Trial:
                // Both phases start a new list, but only on the thread that makes this call.
                ofInstances.Value!.Clear();
                // Draws only at the chosen moment. With Trial, a starting interval leaves ofTrial
                // alone, so the repetitions within a trial share one value.
                if (phase == GenerationFrequency) Current = GetRandomValue();
                break;
            case GenerationPhase.Task:
                // The start of the task draws whatever the chosen moment is, so Trial and Task
                // have a value from the outset. With Instance the setter drops it, though the
                // generator has moved on.
                Current = GetRandomValue();
                break;
            default:
                Log.Error($"Unexpected GenerationPhase value: {phase}");
                break;
        }
    }

    public abstract T GetRandomValue();
}

public abstract class RandomizingDoubleProperty : RandomizingProperty<double>
{
    [AppendSelection(typeof(LinearRadialRove), typeof(LinearRangeRove), typeof(ExponentialRadialRove), typeof(ExponentialRangeRove))]
    public virtual IRovingDoubleBehavior RovingBehavior { get; set; } = null!;

    public double DoubleValue
    {
        // Current is read once into a local, as a second read could draw another number. NaN
        // arises in an exponential rove that spans 0: from 0 to 10 the ratio is infinite, and 0
        // times infinity is NaN.
        get => Current is var drawn && !double.IsNaN(drawn)
            ? drawn
            : throw new ParameterizedCompositionException(
                $"Nothing can be drawn exponentially between {LowerBound} and {UpperBound}.", this.GetGroupPath(false));
        set => Current = value;
    }

    public double LowerBound => RovingBehavior.LowerBound;

    public double UpperBound => RovingBehavior.UpperBound;

    public override double GetRandomValue() => RovingBehavior.GetRandomValue(Randomizer);
}

public abstract class RandomizingLinearDoubleProperty : RandomizingDoubleProperty
{
    /// <summary>
    /// Overrides the property only to offer the linear roves; drawing and bounds still go through
    /// the base class.
    /// </summary>
    [AppendSelection(typeof(LinearRadialRove), typeof(LinearRangeRove))]
    public override IRovingDoubleBehavior RovingBehavior { get; set; } = null!;
}

public abstract class RandomizingIntProperty : RandomizingProperty<int>
{
    [AppendSelection(typeof(RadialIntRove), typeof(RangeIntRove))]
    public IRovingIntBehavior RovingBehavior { get; set; } = null!;

    /// <summary>
    /// Needs no check like DoubleValue's, since an int cannot be NaN.
    /// </summary>
    public int IntValue { get => Current; set => Current = value; }

    public int LowerBound => RovingBehavior.LowerBound;

    public int UpperBound => RovingBehavior.UpperBound;

    public override int GetRandomValue() => RovingBehavior.GetRandomValue(Randomizer);
}
