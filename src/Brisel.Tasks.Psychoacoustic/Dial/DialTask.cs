/*
 * Connects the dial with the parameters of the sound that it controls.
 * RegisterControlledParameters takes in the templates and puts the sound on a first step; after
 * that the panel moves it with SetStepValue and reads HeardStep to learn where it is. At the end
 * SetOutputStepValue keeps the result, and PopulateScriptContext passes it to the templates, so it
 * has to be called after that. CleanupLinks lets go of the templates.
 */
using Brisel.Stimuli;
using Quarl.Parameters;
using Quarl.Parameters.Exceptions;
using Quarl.Scripting;

namespace Brisel.Tasks.Psychoacoustic;

/// <summary>What the dial panel asks of its task.</summary>
public interface IDialTaskParameters : IResponseCollectionTask
{
    string TitleText { get; }

    string IncreaseText { get; }

    string DecreaseText { get; }

    /// <summary>Whether the dial turns without an end, and its steps go up and back down.</summary>
    bool MaskBounds { get; }

    /// <summary>
    /// In full turns. The dial multiplies it by 360, so 0.05 makes each step 18 degrees wide.
    /// </summary>
    double RotationsPerStep { get; }

    /// <summary>
    /// The number of steps, which count from 0: a range of 10 has the steps 0 to 9.
    /// </summary>
    int StepRange { get; }

    /// <summary>Where the dial stands at the beginning of a trial.</summary>
    int InitialStepValue { get; }

    /// <summary>The step that the sound has.</summary>
    int HeardStep { get; }

    /// <summary>Moves the sound to a step. Where it can't follow, it stays as it was.</summary>
    StepStatus SetStepValue(int stepNumber);
}

/// <summary>A sound is heard again and again, and the participant turns a dial until it is right.</summary>
[PropertyChoiceTitle("Dial")]
[PropertyChoiceInfo("A sound comes again and again, and the participant turns a dial until it is right.")]
public sealed class DialTask : StimulusPropertyGroup, ITaskConfiguration, IDialTaskParameters, IControlSource
{
    /// <summary>
    /// A set, so a template that is registered twice is still moved and finalized once.
    /// </summary>
    private readonly HashSet<ControlledParameterTemplate> controlledParameters = [];
    private double outputStepValue;

    [StringFieldDisplay("TitleText", "Title", "")]
    [FieldInfo("The question, above the dial.")]
    public string TitleText { get; set; } = "";

    [StringFieldDisplay("IncreaseText", "Step Up Label", "")]
    [FieldInfo("What turning to the right does: \"louder\", say.")]
    public string IncreaseText { get; set; } = "";

    [StringFieldDisplay("DecreaseText", "Step Down Label", "")]
    [FieldInfo("What turning to the left does: \"softer\", say.")]
    public string DecreaseText { get; set; } = "";

    /// <summary>
    /// With a range of 4, a steady turn to the right from step 0 gives 0, 1, 2, 3, 2, 1, 0 and so
    /// on: neither end comes twice in a row.
    /// </summary>
    [BoolDisplay("Mask Bounds", false)]
    [FieldInfo("On: the dial turns without an end, and the sound goes up and back down again. So nobody can feel where it ends.")]
    public bool MaskBounds { get; set; }

    [DoubleFieldDisplay("InterTrial Duration", 500, 0, 100000, "ms")]
    [FieldInfo(Explained.TrialPause)]
    public double InterTrialDuration { get; set; }

    [AppendSelection(typeof(FixedInterStimulusDuration), typeof(RovingInterStimulusDuration))]
    public IInterStimulusDuration InterStimulusDuration { get; set; } = null!;

    [IntFieldDisplay("Step Range", 10, 1, 10000, "steps")]
    [FieldInfo("How many different sounds the dial can be turned to. Usually 10.")]
    public int StepRange { get; set; }
    [DisplayInputFieldKey] public string StepRangeKey { get; set; } = "";

    [DoubleFieldDisplay("Rotations Per Step", 0.05, 0.000125, 1)]
    [FieldInfo("How far the dial turns for the next sound. 0.05 is a twentieth of a full turn.")]
    public double RotationsPerStep { get; set; }
    [DisplayInputFieldKey] public string RotationsPerStepKey { get; set; } = "";

    [AppendSelection(typeof(FixedStepValue), typeof(RovingStepValue))]
    public IStepValue InitialStepValue { get; set; } = null!;

    [AppendSelection(typeof(FixedCollectionAlgorithm), typeof(ExpandingCollectionAlgorithm), typeof(ScriptedCollectionAlgorithm))]
    [OverrideDefaultOrdering(1)]
    public IResponseCollectionAlgorithm Algorithm { get; set; } = null!;

    public bool HasStandards => false;

    public double GuessRate => 0;

    public string LogName => "Dial";

    /// <summary>
    /// Changes only in StepTo, so a refused step leaves it alone. DialPanel records this one and
    /// not the step of the dial, which may have gone where the sound couldn't follow.
    /// </summary>
    public int HeardStep { get; private set; }

    double IResponseCollectionTask.InterTrialDuration => InterTrialDuration / 1000;

    /// <summary>
    /// Passed on without a division by 1000, unlike the pause between trials: the chosen object has
    /// to answer in seconds.
    /// </summary>
    double IResponseCollectionTask.InterStimulusDuration => InterStimulusDuration.GetDuration();

    /// <summary>
    /// Not limited to StepRange here. TaskDial brings a value that is too high back into its range.
    /// </summary>
    int IDialTaskParameters.InitialStepValue => InitialStepValue.GetStepValue();

    public IResponseCollectionAlgorithm GetAlgorithm() => Algorithm;

    IAlgorithm ITaskConfiguration.GetAlgorithm() => Algorithm;

    public void SetOutputStepValue(double value) => outputStepValue = value;

    /// <summary>
    /// Every template is asked before any is moved, so a refusal can't leave some of them on the
    /// new step and others on the old one.
    /// </summary>
    public StepStatus SetStepValue(int stepNumber) => CouldStepTo(stepNumber) ? StepTo(stepNumber) : StepStatus.OutOfBounds;

    public int GetSourceCount() => 1;

    public string GetSourcePathDisplayName(int index) => index == 0
        ? "Dial Parameter"
        : throw new ParameterizedCompositionException($"Unexpected Source index: {index}", this.GetGroupPath(false));

    public void RegisterControlledParameters(IEnumerable<ControlledParameterTemplate> controlledTemplates)
    {
        controlledParameters.UnionWith(controlledTemplates);
        // Some values end before the dial does, and some are too loud to be played. The sound must have one of its own from the start.
        var first = Math.Min(InitialStepValue.GetStepValue(), StepRange - 1);
        // Steps are tried by their distance from the wanted one. The sort is stable, so of two
        // that are equally near the lower comes first: with a range of 5 and a wanted step of 3
        // the order is 3, 2, 4, 1, 0. If none can be reached, DefaultIfEmpty brings back the
        // wanted step, and StepTo goes there unchecked.
        StepTo(Enumerable.Range(0, StepRange).OrderBy(step => Math.Abs(step - first)).Where(CouldStepTo).DefaultIfEmpty(first).First());
    }

    public void CleanupLinks() => controlledParameters.Clear();

    public void PopulateScriptContext(GlobalRuntimeContext scriptContext)
    {
        foreach (var template in controlledParameters)
        {
            // The result has to reach the template before it writes its outputs, or they would not
            // reflect it.
            template.FinalizeParameters(outputStepValue);
            template.PopulateScriptContextOutputs(scriptContext);
        }
    }

    private StepStatus StepTo(int step)
    {
        HeardStep = step;
        // Visits all templates, even after one reports a problem, and joins their states with OR,
        // so that the caller sees each flag that was raised.
        return controlledParameters.Aggregate(StepStatus.Success, (status, template) => status | template.StepTo(step));
    }

    /// <summary>
    /// The range is checked first, so templates aren't asked about steps above it. Without
    /// templates, All is true and the range alone decides.
    /// </summary>
    private bool CouldStepTo(int step) => step < StepRange && controlledParameters.All(template => template.CouldStepTo(step));
}

/// <summary>
/// Lets the task read its first step without knowing whether it is fixed or drawn by chance. Both
/// kinds allow values up to 10000 whatever the range of the dial is, so the reader has to limit
/// them.
/// </summary>
[PropertyGroupTitle("Initial Step Value")]
[PropertyGroupInfo("Where the dial stands at first.")]
public interface IStepValue : IPropertyGroup
{
    int GetStepValue();
}

[IntFieldDisplay("Value", "Initial Step", 0, 0, 10000)]
public sealed class FixedStepValue : SimpleValueStore<int>, IStepValue
{
    public int GetStepValue() => Value;
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq23))]
[RovingIntDisplay("Initial Step", 5, radius: 3, lower: 0, upper: 10, minimum: 1, maximum: 10000)]
[IntFieldDisplay("LowerBound", "Initial Step Lower Bound", 0, 0, 10000)]
[IntFieldDisplay("UpperBound", "Initial Step Upper Bound", 10, 0, 10000)]
public sealed class RovingStepValue : RandomizingIntProperty, IStepValue
{
    public int GetStepValue() => IntValue;
}
