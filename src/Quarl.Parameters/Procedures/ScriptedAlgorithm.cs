/*
 * Lets a user's script move a single value by right and wrong answers. Initialize gets the first
 * step from the script, FinishInitialization applies it, and SubmitTrialResult asks for the next
 * one after each answer. The field currentStep links these calls and also answers the script's
 * CouldStepBy. The threshold is asked for in PopulateScriptContext and only read afterwards.
 */
using Quarl.Scripting;

namespace Quarl.Parameters;

/// <summary>What a script may ask before it steps.</summary>
[ScriptingAccess]
public interface IScriptedAlgorithmQuerier
{
    bool CouldStepTo(int stepNumber);

    bool CouldStepBy(int steps);
}

[PropertyChoiceTitle("Scripted")]
[PropertyChoiceInfo(
    "A script of yours decides about each step. The ready-made one takes half of the answers for guesses. For tasks without guessing, such as "
    + "yes/no, let its CalculateThreshold \"return 1.0 * correctCount;\".")]
[ScriptFieldDisplay("Script", "Script", DefaultScript)]
public sealed class ScriptedAlgorithm : ScriptedProcedure, IBinaryOutcomeAlgorithm
{
    /// <summary>
    /// Returns distances, which fits the default Relative scheme. It goes up by 1 per answer and
    /// ends after 10 trials, or as soon as no further step can be reached. With 7 of 10 right, the
    /// threshold is 2 * (7 - 5) = 4.
    /// </summary>
    public const string DefaultScript = """
        int trialCount = 0;
        int correctCount = 0;
        IScriptedAlgorithmQuerier querier;
        bool outOfSteps = false;

        //Return the first step
        int Initialize(IScriptedAlgorithmQuerier algorithmQuerier)
        {
            querier = algorithmQuerier;
            return 0;
        }

        //Return the next step
        int Step(bool lastTrialCorrect)
        {
            trialCount++;
            if (lastTrialCorrect)
            {
                correctCount++;
            }

            if (!querier.CouldStepBy(1))
            {
                outOfSteps = true;
                return 0;
            }

            return 1;
        }

        //Return whether the task is over
        bool End()
        {
            return outOfSteps || trialCount >= 10;
        }

        //Return the threshold, in steps
        double CalculateThreshold()
        {
            return Math.Clamp(2.0 * (correctCount - 0.5 * trialCount), 0.0, 1.0 * trialCount);
        }
        """;

    /// <summary>
    /// The current form of Initialize comes first, then the older one without arguments;
    /// SteppingScript accepts a script that has either.
    /// </summary>
    private readonly SteppingScript functions = new(
        new("Initialize", typeof(int), new ArgumentData("algorithmQuerier", typeof(IScriptedAlgorithmQuerier))),
        new("Initialize", typeof(int)),
        new("Step", typeof(int), new ArgumentData("lastTrialCorrect", typeof(bool))),
        new("End", typeof(bool)),
        new("CalculateThreshold", typeof(double)));

    private int currentStep;
    private double threshold = double.NaN;

    [EnumDropdownDisplay("Step Scheme", StepScheme.Relative, nameof(GetStepSchemeChoiceList))]
    [FieldInfo("Whether the script returns how many steps to go (Relative), or the new step itself (Absolute).")]
    public StepScheme StepScheme { get; set; }

    protected override IReadOnlyList<string> SourceTitles => ["Scripted Parameter"];

    private protected override GroupScript Functions => functions;

    public static List<ValueNamePair> GetStepSchemeChoiceList() => ScriptedAlgorithmExtensions.Choices();

    public void Initialize(double taskGuessRate)
    {
        // Cleared before the call, since the script may already ask CouldStepBy in its Initialize,
        // and that must not count from the last run's step.
        currentStep = 0;
        currentStep = functions.TakesQuerier ? functions.Demand<int>("Initialize", new AlgorithmQuerier(this)) : functions.Demand<int>("Initialize");
    }

    public void SubmitTrialResult(bool correct)
    {
        // From step 3, an answer of 1 leads to step 4 when Relative, and to step 1 when Absolute.
        // An answer that leads to the current step ends here, without setting the value again.
        var step = StepScheme.From(currentStep, functions.Demand<int>("Step", correct));
        if (step == currentStep) return;
        currentStep = step;
        SetStepValue(0, step, forceStep: true);
    }

    /// <summary>
    /// The threshold is stored before the base fills the context, so that EstimateThresholdStep
    /// doesn't give it an earlier run's number.
    /// </summary>
    public override void PopulateScriptContext(GlobalRuntimeContext scriptContext)
    {
        // A step 0 would look measured.
        threshold = functions.Ask("CalculateThreshold", double.NaN);
        base.PopulateScriptContext(scriptContext);
    }

    public override double? EstimateThresholdStep(int source) => threshold;

    protected override void FinishInitialization() => SetStepValue(0, currentStep, forceStep: true);

    private sealed class AlgorithmQuerier(ScriptedAlgorithm algorithm) : IScriptedAlgorithmQuerier
    {
        public bool CouldStepTo(int stepNumber) => algorithm.CouldStepTo(0, stepNumber);

        /// <summary>
        /// Counts from the step before the script's pending answer, as currentStep changes only
        /// after Step has returned.
        /// </summary>
        public bool CouldStepBy(int steps) => algorithm.CouldStepTo(0, algorithm.currentStep + steps);
    }
}
