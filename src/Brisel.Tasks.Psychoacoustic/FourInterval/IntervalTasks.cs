/*
 * Holds what can be set for the two tasks with four intervals, and hands it to their panels
 * through `IIntervalTaskParameters`. `IntervalTask` stores the durations in milliseconds, as they
 * are edited, and its explicit interface members turn them into seconds. The same name therefore
 * gives 250 on the class and 0.25 through the interface. The two sealed tasks add the choice of
 * algorithm and the guess rate that fits their number of answers.
 */
using Brisel.Stimuli;
using Quarl.Parameters;

namespace Brisel.Tasks.Psychoacoustic;

/// <summary>How the buttons of a task with four intervals look.</summary>
public enum IntervalStyle
{
    /// <summary>
    /// Being 0, this is also what an unset field of this type holds.
    /// </summary>
    Sterile = 0,
    Cartoon = 1,
    Stylish = 2,
}

/// <summary>What the panels with four intervals ask of their task. Durations are in seconds.</summary>
public interface IIntervalTaskParameters
{
    IntervalStyle IntervalStyle { get; }

    /// <summary>The pause between two sounds of a trial.</summary>
    double InterStimulusInterval { get; }

    /// <summary>Shorter sounds lie in the middle of as much silence as they lack.</summary>
    double MinimumStimulusInterval { get; }

    /// <summary>
    /// `IntervalTask` asks for a new duration at each read, so whoever needs the same value twice
    /// should keep it.
    /// </summary>
    double InterTrialInterval { get; }

    double FeedbackDuration { get; }

    IBinaryOutcomeAlgorithm GetAlgorithm();
}

/// <summary>Four sounds, of which the second or the third is another than the rest.</summary>
public abstract class IntervalTask(string logName) : StimulusPropertyGroup, ITaskConfiguration, IIntervalTaskParameters
{
    [DoubleFieldDisplay("InterstimInterval", "Interstimulus Interval", 250, 0, 10000, "ms")]
    [FieldInfo("The silence between two sounds of a trial. Usually 250 ms.")]
    public double InterStimulusInterval { get; set; }

    /// <summary>
    /// With 500 ms, a sound of 300 ms lacks 200 ms and gets 100 ms of silence on either side; one
    /// of 600 ms stays as it is.
    /// </summary>
    [DoubleFieldDisplay("MinStimInterval", "Minimum Stimulus Interval", 500, 0, 10000, "ms")]
    [FieldInfo("Sounds that are shorter lie in the middle of silence, so that each lasts at least so long. Usually 500 ms.")]
    public double MinimumStimulusInterval { get; set; }

    [DoubleFieldDisplay("Feedback Duration", 250, 0, 10000, "ms")]
    [FieldInfo("How long people see whether they were right, where \"Display Feedback\" is on. Usually 250 ms.")]
    public double FeedbackDuration { get; set; }

    /// <summary>
    /// Null until a choice is set, and reading `InterTrialInterval` before that fails.
    /// </summary>
    [AppendSelection(typeof(FixedIntertrialInterval), typeof(RovingIntertrialInterval))]
    [OverrideDefaultOrdering(1)]
    public IIntertrialInterval IntertrialInterval { get; set; } = null!;

    /// <summary>
    /// Only `FourInterval` lets people choose; a task that doesn't override this has the plain
    /// buttons.
    /// </summary>
    public virtual IntervalStyle IntervalStyle => IntervalStyle.Sterile;

    public bool HasStandards => true;

    /// <summary>
    /// The share of right answers that somebody reaches who hears no difference: one divided by the
    /// number of possible answers.
    /// </summary>
    public abstract double GuessRate { get; }

    public string LogName => logName;

    /// <summary>
    /// Explicit, so that the public property of the same name can stay in milliseconds.
    /// </summary>
    double IIntervalTaskParameters.InterStimulusInterval => InterStimulusInterval / 1000;

    double IIntervalTaskParameters.MinimumStimulusInterval => MinimumStimulusInterval / 1000;

    double IIntervalTaskParameters.FeedbackDuration => FeedbackDuration / 1000;

    /// <summary>
    /// Not divided, unlike its neighbours: `GetDuration` has to give seconds already.
    /// </summary>
    double IIntervalTaskParameters.InterTrialInterval => IntertrialInterval.GetDuration();

    public abstract IBinaryOutcomeAlgorithm GetAlgorithm();

    /// <summary>
    /// The same algorithm under its wider type. It is explicit because C# doesn't allow two methods
    /// that differ only in what they return.
    /// </summary>
    IAlgorithm ITaskConfiguration.GetAlgorithm() => GetAlgorithm();
}

/// <summary>Which of the two was another?</summary>
[PropertyChoiceTitle("Four Interval")]
[PropertyChoiceInfo("Four sounds, of which the second or the third is different. Which one?")]
[FoundBy("forced choice, 2AFC")]
public sealed class FourInterval() : IntervalTask("4I2AFC")
{
    /// <summary>
    /// `Styles` is found by its name, so it has to remain a member of this class.
    /// </summary>
    [EnumDropdownDisplay("Style", IntervalStyle.Sterile, nameof(Styles))]
    [FieldInfo("How the buttons look: plain, as singing frogs, or as dark glass.")]
    public IntervalStyle Style { get; set; }

    [AppendSelection(
        typeof(SimpleStaircaseAlgorithm), typeof(StagedStaircaseAlgorithm), typeof(FixedPresentationAlgorithm),
        typeof(ProgressiveAlgorithm), typeof(ConstantStimulusAlgorithm), typeof(AdaptiveScanAlgorithm), typeof(ScriptedAlgorithm))]
    [OverrideDefaultOrdering(2)]
    public IBinaryOutcomeAlgorithm Algorithm { get; set; } = null!;

    public override IntervalStyle IntervalStyle => Style;

    /// <summary>
    /// Two sounds can be chosen, so 1 / 2.
    /// </summary>
    public override double GuessRate => 0.5;

    public override IBinaryOutcomeAlgorithm GetAlgorithm() => Algorithm;

    /// <summary>
    /// Built from the enum, so a new style appears in the list by itself, under its name in the
    /// code.
    /// </summary>
    private static IEnumerable<ValueNamePair> Styles() => Enum.GetValues<IntervalStyle>().Select(style => new ValueNamePair(style, $"{style}"));
}

/// <summary>Which of the two was another, and did it go up or down?</summary>
[PropertyChoiceTitle("Four Interval Discrimination")]
[PropertyChoiceInfo("Which of four sounds differs, and is it up or down? Only \"up\" is right: let the target be higher or louder. Whoever notices this guesses one of two.")]
[FoundBy("forced choice")]
public sealed class FourIntervalChoice() : IntervalTask("4I2CFC")
{
    [AppendSelection(
        typeof(FixedPresentationAlgorithm), typeof(SimpleStaircaseAlgorithm), typeof(StagedStaircaseAlgorithm),
        typeof(ProgressiveAlgorithm), typeof(ConstantStimulusAlgorithm), typeof(AdaptiveScanAlgorithm), typeof(ScriptedAlgorithm))]
    [OverrideDefaultOrdering(2)]
    public IBinaryOutcomeAlgorithm Algorithm { get; set; } = null!;

    /// <summary>
    /// Two sounds times two directions make four answers, so 1 / 4.
    /// </summary>
    public override double GuessRate => 0.25;

    public override IBinaryOutcomeAlgorithm GetAlgorithm() => Algorithm;
}
