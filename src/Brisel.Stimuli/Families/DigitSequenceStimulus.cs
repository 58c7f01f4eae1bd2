/*
 * Speaks a random row of digits with silence between them. For each buffer the renderer asks for a
 * count, draws the digits, keeps them in Sequence and joins their recordings. VerifyTarget
 * compares a response with that last row, so it has to be called before the next buffer is built.
 * The language comes from the task that has the digits typed, and both the recordings and the
 * module check depend on it.
 */
using Quarl.Audio;
using Quarl.Audio.Filters;
using Quarl.Parameters;

namespace Brisel.Stimuli;

/// <summary>Spoken digits, to be typed afterwards.</summary>
[PropertyChoiceTitle("Digit Sequence")]
[PropertyChoiceInfo("Spoken digits, to be remembered.")]
public sealed class DigitSequenceStimulus : StimulusBase
{
    [AppendSelection(typeof(FixedDigitCount), typeof(RovingDigitCount), typeof(ControlledDigitCount))]
    public IDigitCount DigitCount { get; set; } = null!;

    [AppendSelection(typeof(FixedInterDigitInterval), typeof(RovingInterDigitInterval))]
    public IInterDigitInterval InterDigitInterval { get; set; } = null!;

    [BoolDisplay("Minimize Duplication", true)]
    [FieldInfo("No digit comes again before all others have come.")]
    public bool MinimizeDuplication { get; set; }

    public override SoundBase ConstructSound() => new DigitSequenceRenderer(this);

    /// <summary>The task that has the digits typed; null where they are only heard.</summary>
    internal IDigitTask? Task => ((GetParent() as StimulusCollection)?.Task as AssessmentInfo)?.TaskConfiguration as IDigitTask;

    /// <summary>
    /// Task climbs from the parent collection to the configuration of its task. If any step gives
    /// null or another type, the language is English.
    /// </summary>
    internal AVDATLanguage Language => Task?.DigitLanguage ?? AVDATLanguage.English;

    public override bool GetHasRequiredModules() => DigitSequenceLibrary.GetModule(Language).IsPresent;

    public override void PopulateModuleTypes(ISet<ModuleType> moduleTypes) => moduleTypes.Add(DigitSequenceLibrary.GetModule(Language).Type);
}

/// <summary>A task that has digits typed, and so decides in which language they are spoken. In other tasks they are English.</summary>
public interface IDigitTask
{
    AVDATLanguage DigitLanguage { get; }
}

public sealed class DigitSequenceRenderer(DigitSequenceStimulus stimulus) : SoundBase(stimulus)
{
    /// <summary>0 has two names, and 7 two syllables.</summary>
    private static readonly int[] Digits = [1, 2, 3, 4, 5, 6, 8, 9];

    /// <summary>What was built last, in the order in which it is heard.</summary>
    public IReadOnlyList<int> Sequence { get; private set; } = [];

    /// <summary>
    /// Order and length both count: 3, 1 doesn't match 1, 3. Before the first buffer, only an empty
    /// response matches.
    /// </summary>
    public bool VerifyTarget(IEnumerable<int> response) => Sequence.SequenceEqual(response);

    protected override IQuarlStream BuildBuffer(bool target, int index)
    {
        var sequence = DrawDigits(stimulus.DigitCount.GetDigitCount());
        Sequence = sequence;
        return new StreamConcatenator(sequence.Select((digit, place) =>
        {
            // One missing recording fails the whole row, rather than leaving out a digit that
            // Sequence still holds.
            var clip = DigitSequenceLibrary.GetDigitClip(digit, stimulus.Language)
                ?? throw new StreamCompositionException($"The recording of the digit {digit} is missing or can't be read.");
            // Nothing follows the last digit, so three digits get two pauses and a single digit
            // gets none. The interval is asked for again at each pause.
            var pause = place == sequence.Length - 1 ? 0 : stimulus.InterDigitInterval.GetDuration();
            // Turns seconds into samples. At 44100 samples a second, a pause of 0.5 would be
            // 22050.
            return clip.Center(0, (int)Math.Round(pause * SamplingRate));
        }));
    }

    private int[] DrawDigits(int count)
    {
        // Each digit is drawn independently here, so the same one can come several times even in a
        // short row.
        if (!stimulus.MinimizeDuplication) return Randomizer.GetItems(Digits, count);
        var drawn = new List<int>();
        // Adds whole shuffled sets of the eight digits until the count is reached, and cuts the
        // last set short. A count of 20 takes 8, 8 and 4, so four digits come three times and four
        // come twice. Up to 8 digits, none is repeated.
        while (drawn.Count < count)
        {
            int[] all = [.. Digits];
            Randomizer.Shuffle(all);
            drawn.AddRange(all.Take(count - drawn.Count));
        }
        int[] sequence = [.. drawn];
        Randomizer.Shuffle(sequence);
        return sequence;
    }
}

[PropertyGroupTitle("Digit Count")]
[PropertyGroupInfo("How many digits are spoken.")]
public interface IDigitCount : IPropertyGroup
{
    int GetDigitCount();
}

[RunsWith(atLeast: 1)]
[IntFieldDisplay("Value", "Digit Count", 3, 1, 20, "digits")]
public sealed class FixedDigitCount : SimpleValueStore<int>, IDigitCount
{
    public int GetDigitCount() => Value;
}

/// <summary>
/// Holds the random number to the range that people can enter: a drawn -2 becomes 1, and 23 becomes
/// 20.
/// </summary>
[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq23))]
[RovingIntDisplay("Digit Count", 3, radius: 1, lower: 2, upper: 4, minimum: 1, maximum: 20, "digits")]
public sealed class RovingDigitCount : RandomizingIntProperty, IDigitCount
{
    // A wide rove reaches silence.
    public int GetDigitCount() => Math.Clamp(IntValue, 1, 20);
}

[IntFieldDisplay("BaseValue", "Base Digit Count", 3, 1, 20, "digits")]
[IntFieldDisplay("Min", "Minimum Digit Count", 1, 1, 20, "digits")]
[IntFieldDisplay("Max", "Maximum Digit Count", 20, 1, 20, "digits")]
[IntFieldDisplay("BaseStepSize", "Base Step Size", 1, 1, 20, "digits")]
public sealed class ControlledDigitCount : ControlledSimpleIntProperty, IControlled, IDigitCount
{
    /// <summary>
    /// More digits are harder only where they have to be typed. Without such a task, or outside a
    /// digit stimulus, the direction is unknown and null.
    /// </summary>
    public bool? IsHardWhenHigh => this.GetAbove<DigitSequenceStimulus>()?.Task is null ? null : true;

    public int GetDigitCount() => GetValue();
}

/// <summary>The silence between two digits. People enter milliseconds.</summary>
[PropertyGroupTitle("InterDigit Interval Duration")]
[PropertyGroupInfo("The silence between two digits.")]
public interface IInterDigitInterval : IPropertyGroup
{
    /// <summary>Seconds.</summary>
    double GetDuration();
}

[DoubleFieldDisplay("Value", "Duration", 500, 0, 10000, "ms")]
public sealed class FixedInterDigitInterval : SimpleValueStore<double>, IInterDigitInterval
{
    public double GetDuration() => Value * 0.001;
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq023))]
[RovingDisplay("Duration", 500, radius: 200, lower: 300, upper: 700, minimum: 0, maximum: 10000, "ms")]
public sealed class RovingInterDigitInterval : RandomizingDoubleProperty, IInterDigitInterval
{
    /// <summary>
    /// A wide rove can fall below zero, and a pause can't be negative: -100 ms becomes 0, while 300
    /// ms becomes 0.3 s.
    /// </summary>
    public double GetDuration() => Math.Max(0, DoubleValue) * 0.001;
}
