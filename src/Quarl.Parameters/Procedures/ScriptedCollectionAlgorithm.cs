/*
 * Hands each step that a participant picks to a user's script, which makes a single result of
 * them. Initialize starts the script, SubmitTrialResult passes on each pick, and
 * GetOutputStepValue asks for the result. It leads no values of its own, so SourceTitles is empty.
 */
using Quarl.Scripting;

namespace Quarl.Parameters;

[PropertyChoiceTitle("Scripted Collection")]
[PropertyChoiceInfo("A script of yours makes one result of the answers.")]
[ScriptFieldDisplay("Script", "Script", DefaultScript)]
public sealed class ScriptedCollectionAlgorithm : ScriptedProcedure, IResponseCollectionAlgorithm
{
    /// <summary>
    /// Ends after three picks and returns their mean: 2, 3 and 7 give 12 / 3 = 4.
    /// </summary>
    public const string DefaultScript = """
        const int CollectionCount = 3;

        double cumulativeValue = 0.0;
        int trialCount = 0;

        void Initialize() { }

        //Collect a step that the participant picked
        void SubmitResult(int stepValue)
        {
            trialCount++;
            cumulativeValue += stepValue;
        }

        //Return whether the task is over
        bool End()
        {
            return trialCount >= CollectionCount;
        }

        //Return the result, in steps
        double CalculateThreshold()
        {
            return cumulativeValue / trialCount;
        }
        """;

    protected override IReadOnlyList<string> SourceTitles => [];

    /// <summary>
    /// Created once and kept, so that all calls reach the same prepared script.
    /// </summary>
    private protected override GroupScript Functions { get; } = new(
        new("Initialize"),
        new("SubmitResult", null, new ArgumentData("stepValue", typeof(int))),
        new("End", typeof(bool)),
        new("CalculateThreshold", typeof(double)));

    public void Initialize() => Functions.Call("Initialize");

    public void SubmitTrialResult(int stepValue) => Functions.Call("SubmitResult", stepValue);

    /// <summary>
    /// Runs CalculateThreshold on each call; NaN marks a result that the script can't give.
    /// </summary>
    public double GetOutputStepValue() => Functions.Ask("CalculateThreshold", double.NaN);

    public override double? EstimateThresholdStep(int source) => 0;
}
