/*
 * Provides the small settings tree that the tests work on: an assessment with one task, a list of
 * tones and the templates that depend on the task's algorithm. Attributes declare titles, initial
 * values, limits and the types that may fill each part. Sample builds such groups with their parts
 * in place, so tests get an object they can change at once instead of one whose parts are null.
 */
namespace Quarl.Parameters.Tests;

public enum Language { English, Spanish }

[PropertyGroupTitle("Task Configuration")]
public interface ITaskSettings : IPropertyGroup;

[PropertyGroupTitle("Intertrial Interval")]
[DoubleFieldDisplay("Value", "Intertrial Interval", 1000, 0, 10000, "ms")]
public sealed class FixedInterval : SimpleValueStore<double>;

[PropertyChoiceTitle("Digit Sequence")]
public sealed class DigitSequenceTask : StimulusPropertyGroup, ITaskSettings
{
    [BoolDisplay("Display Feedback", true)]
    public bool DisplayFeedback { get; set; }

    [BoolDisplay("Interruptable", "Interruptible", false)]
    public bool Interruptible { get; set; }
    [DisplayInputFieldKey] public string InterruptibleKey { get; set; } = "";

    /// <summary>
    /// Null until the group is built, as are the other parts marked with AppendSelection; a bare
    /// constructor call leaves them unset.
    /// </summary>
    [AppendSelection(typeof(FixedInterval))]
    public FixedInterval IntertrialInterval { get; set; } = null!;

    /// <summary>
    /// The first type listed is what a freshly built task holds. Tests cast to
    /// SimpleStaircaseAlgorithm on that ground, so changing the order breaks them.
    /// </summary>
    [AppendSelection(typeof(SimpleStaircaseAlgorithm), typeof(StagedStaircaseAlgorithm), typeof(AdaptiveScanAlgorithm), typeof(ConstantStimulusAlgorithm))]
    public IBinaryOutcomeAlgorithm Algorithm { get; set; } = null!;

    [EnumDropdownDisplay("Language", Language.English, nameof(Languages))]
    public Language DigitLanguage { get; set; }

    /// <summary>
    /// Named in the attribute above because attribute arguments must be constants and can't hold a
    /// list.
    /// </summary>
    private static List<ValueNamePair> Languages() => [new(Language.English, "English"), new(Language.Spanish, "Spanish")];
}

[PropertyGroupTitle("Level")]
public interface ILevel : IPropertyGroup;

[PropertyChoiceTitle("Fixed")]
[DoubleFieldDisplay("Value", "Level", 65, 0, 90, "dB")]
public sealed class FixedLevel : SimpleValueStore<double>, ILevel;

/// <summary>
/// Min and Max start at the outer limits, -20 and 90, so at first they narrow nothing.
/// </summary>
[DoubleFieldDisplay("BaseValue", "Base Level", 50, -20, 90, "dB")]
[DoubleFieldDisplay("BaseStepSize", "Step Size", 2, 0, 50, "dB")]
[DoubleFieldDisplay("Min", "Minimum Level", -20, -20, 90, "dB")]
[DoubleFieldDisplay("Max", "Maximum Level", 90, -20, 90, "dB")]
[DoubleFieldDisplay("ConvergenceValue", "Convergence Level", 0, -20, 90, "dB")]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 10, 1, 200)]
[DoubleFieldDisplay("BaseMajorFactor", "Major Factor", 2, 1, 200)]
public sealed class ControlledLevel : ControlledSimpleDoubleProperty, ILevel;

[PropertyChoiceTitle("Tone")]
public sealed class Tone : StimulusPropertyGroup
{
    [PropertyGroupItemTitle("ItemTitle")]
    public string ItemTitle { get; set; } = "";

    /// <summary>
    /// FixedLevel comes first and is therefore the initial choice, which tests rely on when they
    /// cast a new tone's level.
    /// </summary>
    [AppendSelection(typeof(FixedLevel), typeof(ControlledLevel))]
    public ILevel Level { get; set; } = null!;
}

[TaskGroupTerminator]
[PropertyGroupTitle("Assessment")]
[PropertyChoiceTitle("Custom")]
public sealed class Assessment : CommonPropertyGroup, IVerifiedGroup, IControlledTask
{
    /// <summary>
    /// The algorithm is passed as a function because Task is still null while the constructor runs.
    /// Looking it up on demand also follows a later change of algorithm, but the cast requires the
    /// task to be a DigitSequenceTask.
    /// </summary>
    public Assessment() => Templates = new(this, () => ((DigitSequenceTask)Task).Algorithm);

    [StringFieldDisplay("Assessment Name")]
    public string Name { get; set; } = "";

    [AppendSelection(typeof(DigitSequenceTask))]
    public ITaskSettings Task { get; set; } = null!;

    [PropertyGroupList("Tones")]
    [AppendAddition(typeof(Tone))]
    public List<Tone> Tones { get; set; } = [];

    [PropertyGroupList("Templates", autoSerialize: false)]
    public TemplateList Templates { get; }

    public double GuessRate { get; set; } = 0.5;

    /// <summary>
    /// Adds no check of its own: the assessment is at fault when its templates are.
    /// </summary>
    public SettingsFault? FindFault() => Templates.FindFault();
}

internal static class Sample
{
    /// <summary>A group with all its parts, at their initial values.</summary>
    public static T Complete<T>(Action<T>? change = null) where T : IPropertyGroup, new()
    {
        T group = new();
        group.BuildPartialPropertyGroup();
        // Runs after the parts are built, so the change can reach into them and its values aren't
        // overwritten by the initial ones.
        change?.Invoke(group);
        return group;
    }

    public static Assessment WithTones(params string[] titles)
    {
        var assessment = Complete<Assessment>();
        // Each title yields one tone in the assessment's own list, so Tones[0] belongs to the
        // first title.
        foreach (var title in titles) PropertyGroupExtensions.Build(typeof(Tone), title, assessment, assessment.Tones);
        return assessment;
    }
}
