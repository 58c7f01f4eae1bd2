/*
 * Runs the scripted groups with their default scripts and with faulty ones. Initialize(variables)
 * comes first in every test, and a script that lacks a required function is refused there.
 * Procedures then get simulated or hand-fed trial results, and PopulateScriptContext precedes the
 * reading of a threshold estimate. The tests fix what happens at the edges: steps out of range, a
 * threshold of NaN, and scripts that fail while running.
 */
using Quarl.Scripting;

namespace Quarl.Parameters.Tests;

public class ScriptedGroupTests
{
    private readonly GlobalRuntimeContext variables = new();

    [Fact]
    public void The_default_step_scripts_refuse_steps_beyond_their_range()
    {
        ScriptedDoubleSteps reals = new();
        ScriptedIntSteps whole = new();
        reals.Initialize(variables);
        whole.Initialize(variables);

        // Step 12 lies beyond the end, so GetValue holds it at 10, whereas CouldStepTo below
        // answers false for 11. Callers that need to know whether a step exists must ask
        // CouldStepTo.
        Assert.Equal((4.0, 10.0, 2.5), (reals.GetValue(4), reals.GetValue(12), reals.GetPartialValue(2.5)));
        Assert.Equal((4, 10, 2.5), (whole.GetValue(4), whole.GetValue(12), whole.GetPartialValue(2.5)));
        Assert.Equal([false, true, true, false], new[] { -1, 0, 10, 11 }.Select(reals.CouldStepTo));
        Assert.Equal([false, true, true, false], new[] { -1, 0, 10, 11 }.Select(whole.CouldStepTo));
    }

    /// <summary>
    /// Hard.wav is step 2, so 1.7 giving Medium.wav shows that the threshold is not rounded to the
    /// nearest step. 4.2 is held at the last entry, and NaN, which names no step, gives an empty
    /// text.
    /// </summary>
    [Theory]
    [InlineData(1.7, "Medium.wav")]
    [InlineData(4.2, "Impossible.wav")]
    [InlineData(double.NaN, "")]
    public void The_default_text_script_stays_inside_its_list(double threshold, string output)
    {
        ControlledStringParameterTemplate template = new(new ControlledSound());
        template.Initialize(variables);
        template.Initialize();

        Assert.Equal((StepStatus.Success, "Hard.wav"), (template.StepTo(2), template.ControlledParameter.GetValueString()));
        Assert.Equal((false, "Impossible.wav"), (template.CouldStepTo(9), template.GetValue(9)));
        // Must come before the estimate is read, since it hands over the threshold that the text
        // is looked up from.
        template.FinalizeParameters(threshold);
        Assert.Equal(output, template.GetThresholdEstimate());
    }

    [Fact]
    public void A_failing_script_ends_what_needs_its_answer_and_is_reported_once_elsewhere()
    {
        List<(string, string)> reports = [];
        // Collects the reports in a list, so the test can count them and see which failure was
        // shown.
        ScriptFailures.Show = (header, message) => reports.Add((header, message));
        ScriptedAlgorithm procedure = new()
        {
            Script = """
                List<int> none = new List<int>();
                int Initialize() { return 3; }
                int Step(bool lastTrialCorrect) { return none[7]; }
                bool End() { return none[7] > 0; }
                double CalculateThreshold() { return none[7]; }
                """,
        };

        procedure.Initialize(variables);
        procedure.Initialize(0.5);
        procedure.RegisterControlledParameters([]);
        // The caller can't go on without a next step, so this failure is thrown and not reported.
        var failure = Assert.Throws<ScriptRuntimeException>(() => procedure.SubmitTrialResult(true));
        Assert.StartsWith("Error: \"Step\" failed on line 3 with error: ", failure.Message);
        Assert.Empty(reports);

        // A failing End counts as done, which keeps a run from going on for ever.
        // CalculateThreshold then fails too and leaves NaN, but the single report is still the one
        // about End.
        Assert.True(procedure.IsDone());
        procedure.PopulateScriptContext(variables);
        Assert.Equal(double.NaN, procedure.EstimateThresholdStep(0));
        Assert.StartsWith("Error: \"End\" failed on line 4 with error: ", Assert.Single(reports).Item2);
    }

    /// <summary>
    /// A function with the right name but other parameters is quoted next to the expected one; with
    /// no such function the message says only what was expected. EndsWith is used because other
    /// text comes before this part.
    /// </summary>
    [Theory]
    [InlineData("int Initialize(double x) { return 0; }", "Expected Function: Int32 Initialize(IScriptedAlgorithmQuerier algorithmQuerier)  Found Function: Int32 Initialize(Double x)")]
    [InlineData("", "Expected Function not found: Int32 Initialize(IScriptedAlgorithmQuerier algorithmQuerier)")]
    public void A_script_without_a_start_is_refused(string start, string message)
    {
        ScriptedAlgorithm procedure = new()
        {
            Script = start + " int Step(bool c) { return 1; } bool End() { return true; } double CalculateThreshold() { return 0.0; }",
        };

        Assert.EndsWith(message, Assert.Throws<ScriptParsingException>(() => procedure.Initialize(variables)).Message);
    }

    [Fact]
    public void The_default_procedures_run()
    {
        // A threshold of 1000 lies far above the steps used, and with no guesses or lapses every
        // answer is right.
        SimulatedListener always = new(1000, 1, 0, 0, new Random(1));
        ScriptedAlgorithm single = new();
        MultiParamScriptedAlgorithm several = new() { ParameterCount = 3 };
        ScriptedCollectionAlgorithm collection = new();
        single.Initialize(variables);
        several.Initialize(variables);
        collection.Initialize(variables);

        Assert.Equal(10, SimulatedRun.Of(single, always, 0, 20).Trials);
        Assert.Equal(10, SimulatedRun.Of(several, always, 0, 20).Trials);
        single.PopulateScriptContext(variables);
        several.PopulateScriptContext(variables);
        // Three parameters give the sources 0 to 2 an estimate; source 3 is past the last one and
        // gets 0. With 10 of 10 right the default formula gives 2 * (10 - 5) = 10.
        Assert.Equal([10.0, 10.0, 10.0, 0.0], new[] { 0, 1, 2, 3 }.Select(source => several.EstimateThresholdStep(source)!.Value));
        Assert.Equal(10.0, single.EstimateThresholdStep(0));

        collection.Initialize();
        // The default collection script is done after these three results and returns their mean,
        // 18 / 3 = 6.
        Array.ForEach([4, 5, 9], collection.SubmitTrialResult);
        Assert.Equal((true, 6.0), (collection.IsDone(), collection.GetOutputStepValue()));
    }

    /// <summary>As the line says that explains the procedure.</summary>
    [Fact]
    public void The_default_script_fits_tasks_without_guessing_after_one_change()
    {
        const string guessing = "return Math.Clamp(2.0 * (correctCount - 0.5 * trialCount), 0.0, 1.0 * trialCount);";
        // Replace does nothing when it finds no match, so this makes sure the line is really
        // there; otherwise the test would run the unchanged script.
        Assert.Contains(guessing, ScriptedAlgorithm.DefaultScript);
        ScriptedAlgorithm procedure = new() { Script = ScriptedAlgorithm.DefaultScript.Replace(guessing, "return 1.0 * correctCount;") };
        procedure.Initialize(variables);
        // This listener never guesses. Were 5 of 10 answers right, the default formula would give
        // 2 * (5 - 5) = 0, while the plain count gives 5, within the 0.5 allowed around 4.5.
        SimulatedRun.Of(procedure, new(4.5, 0.01, GuessRate: 0, LapseRate: 0, new Random(1)), 0, 20);
        procedure.PopulateScriptContext(variables);
        Assert.Equal(4.5, procedure.EstimateThresholdStep(0)!.Value, 0.5);
    }

    private sealed class ControlledSound : ControlledStringProperty;
}
