/*
 * Lets a user's script move several values at once by right and wrong answers. Initialize takes
 * the first steps from the script, FinishInitialization applies them, and SubmitTrialResult turns
 * each list that Step returns into new steps. The list currentSteps holds where each value stands,
 * and the querier handed to the script reads that same list. The script must be parsed before
 * Initialize runs, because parsing decides which form of the script's Initialize is called.
 */
using Quarl.Scripting;

namespace Quarl.Parameters;

/// <summary>What a script that steps several parameters may ask before it does.</summary>
[ScriptingAccess]
public interface IMultiParamScriptedAlgorithmQuerier
{
    int GetParamCount();

    /// <summary>
    /// The parameter counts from 0, in the order of the lists that the script returns; stepNumber
    /// is the step itself, not a distance.
    /// </summary>
    bool CouldStepTo(int parameter, int stepNumber);

    bool CouldStepBy(int parameter, int steps);
}

[PropertyChoiceTitle("MultiParam Scripted")]
[PropertyChoiceInfo(
    "A script of yours moves several values. The ready-made one takes half of the answers for guesses. For tasks without guessing, let its "
    + "CalculateThreshold add 1.0 * correctCount for each value.")]
[ScriptFieldDisplay("Script", "Script", DefaultScript)]
public sealed class MultiParamScriptedAlgorithm : ScriptedProcedure, IBinaryOutcomeAlgorithm
{
    /// <summary>
    /// Returns new steps rather than distances, so it fits the default Absolute scheme. Each value
    /// goes up by 1 per trial while that step can be reached, and 10 trials end the run. With 8 of
    /// 10 right, the threshold is 2 * (8 - 5) = 6; with 5 or fewer right it is clamped to 0.
    /// </summary>
    public const string DefaultScript = """
        int trialCount = 0;
        int correctCount = 0;
        IMultiParamScriptedAlgorithmQuerier querier;
        List<int> steps = new List<int>();

        //Return the first step of each parameter
        List<int> Initialize(IMultiParamScriptedAlgorithmQuerier algorithmQuerier)
        {
            querier = algorithmQuerier;
            for (int i = 0; i < querier.GetParamCount(); i++)
            {
                steps.Add(0);
            }

            return steps;
        }

        //Return the next step of each parameter
        List<int> Step(bool lastTrialCorrect)
        {
            trialCount++;
            if (lastTrialCorrect)
            {
                correctCount++;
            }

            for (int i = 0; i < steps.Count; i++)
            {
                if (querier.CouldStepTo(i, steps[i] + 1))
                {
                    steps[i] = steps[i] + 1;
                }
            }

            return steps;
        }

        //Return whether the task is over
        bool End()
        {
            return trialCount >= 10;
        }

        //Return the threshold of each parameter, in steps
        List<double> CalculateThreshold()
        {
            List<double> thresholds = new List<double>();
            for (int i = 0; i < steps.Count; i++)
            {
                thresholds.Add(Math.Clamp(2.0 * (correctCount - 0.5 * trialCount), 0.0, 1.0 * trialCount));
            }

            return thresholds;
        }
        """;

    /// <summary>
    /// The first two signatures are the current and the older form of Initialize, and
    /// SteppingScript tells them apart by this order. A script needs just one of them.
    /// </summary>
    private readonly SteppingScript functions = new(
        new("Initialize", typeof(List<int>), new ArgumentData("algorithmQuerier", typeof(IMultiParamScriptedAlgorithmQuerier))),
        new("Initialize", typeof(List<int>), new ArgumentData("paramCount", typeof(int))),
        new("Step", typeof(List<int>), new ArgumentData("lastTrialCorrect", typeof(bool))),
        new("End", typeof(bool)),
        new("CalculateThreshold", typeof(List<double>)));

    /// <summary>
    /// Holds at least ParameterCount entries once Initialize is through, so loops over the sources
    /// can index it without a check.
    /// </summary>
    private List<int> currentSteps = [];
    private List<double>? thresholds;

    [EnumDropdownDisplay("Step Scheme", StepScheme.Absolute, nameof(GetStepSchemeChoiceList))]
    [FieldInfo("Whether the script returns how many steps to go (Relative), or the new step itself (Absolute).")]
    public StepScheme StepScheme { get; set; }

    [EnumDropdownDisplay("Parameter Count", 1, nameof(GetParamCountChoiceList))]
    [FieldInfo("How many values the script moves.")]
    public int ParameterCount { get; set; }

    protected override IReadOnlyList<string> SourceTitles =>
        [.. Enumerable.Range(0, ParameterCount).Select(index => $"Scripted Parameter {index}")];

    private protected override GroupScript Functions => functions;

    public static List<ValueNamePair> GetStepSchemeChoiceList() => ScriptedAlgorithmExtensions.Choices();

    public static List<ValueNamePair> GetParamCountChoiceList() =>
        [new(1, "1 Parameter"), new(2, "2 Parameters"), new(3, "3 Parameters"), new(4, "4 Parameters")];

    /// <summary>
    /// The script's first numbers are steps in themselves, whatever the StepScheme. A missing or
    /// short list is filled up with 0: for three parameters, [4] becomes [4, 0, 0].
    /// </summary>
    public void Initialize(double taskGuessRate)
    {
        // Nothing to step from yet: the steps of the run before must not answer the script's questions.
        currentSteps = [];
        object argument = functions.TakesQuerier ? new AlgorithmQuerier(this) : ParameterCount;
        // A copy: the script may go on working with its own list.
        currentSteps = [.. functions.Demand<List<int>?>("Initialize", argument) ?? []];
        while (currentSteps.Count < ParameterCount) currentSteps.Add(0);
    }

    public void SubmitTrialResult(bool correct)
    {
        // No list means that nothing moves. A short list leaves the remaining values where they
        // are, and entries beyond ParameterCount are ignored.
        var answers = functions.Demand<List<int>?>("Step", correct) ?? [];
        for (var source = 0; source < Math.Min(ParameterCount, answers.Count); source++)
        {
            // From step 3, an answer of 2 leads to step 5 when Relative, and to step 2 when
            // Absolute.
            var step = StepScheme.From(currentSteps[source], answers[source]);
            if (step == currentSteps[source]) continue;
            currentSteps[source] = step;
            SetStepValue(source, step, forceStep: true);
        }
    }

    /// <summary>
    /// Asks for the thresholds before the base fills the context, so that EstimateThresholdStep
    /// already has this run's numbers by then.
    /// </summary>
    public override void PopulateScriptContext(GlobalRuntimeContext scriptContext)
    {
        thresholds = functions.Ask<List<double>?>("CalculateThreshold", null);
        base.PopulateScriptContext(scriptContext);
    }

    /// <summary>
    /// Reads the stored list and doesn't run the script. NaN stands for no list at all; a source
    /// beyond the end of a shorter list gets 0.
    /// </summary>
    public override double? EstimateThresholdStep(int source) => thresholds is null ? double.NaN : thresholds.ElementAtOrDefault(source);

    /// <summary>
    /// Must come after Initialize, which fills the list. Unlike SubmitTrialResult, it also sets the
    /// values that stand at 0.
    /// </summary>
    protected override void FinishInitialization()
    {
        for (var source = 0; source < ParameterCount; source++) SetStepValue(source, currentSteps[source], forceStep: true);
    }

    private sealed class AlgorithmQuerier(MultiParamScriptedAlgorithm algorithm) : IMultiParamScriptedAlgorithmQuerier
    {
        public int GetParamCount() => algorithm.ParameterCount;

        public bool CouldStepTo(int parameter, int stepNumber) => algorithm.CouldStepTo(parameter, stepNumber);

        /// <summary>
        /// Turns a distance into a step: from 3, a distance of -2 asks about step 1. While the
        /// script's Step runs, this still counts from the steps before its answer.
        /// </summary>
        public bool CouldStepBy(int parameter, int steps) => algorithm.CouldStepTo(parameter, algorithm.currentSteps[parameter] + steps);
    }
}
