/*
 * Checks how templates link controlled levels to a procedure, give them values, report thresholds
 * and survive storage. WithControlledTones builds an assessment with one controlled level for each
 * title, and TemplateOf returns the template of one of them. Templates.Initialize makes the links
 * and sets the first values, after which each answer submitted to the procedure moves the levels
 * it leads. PopulateOutputs and GetThresholds then pass on the results, the former into variables
 * under each template's ThresholdKey.
 */
using Quarl.Parameters.Exceptions;
using Quarl.Scripting;

namespace Quarl.Parameters.Tests;

public class TemplateTests
{
    private const string Procedure = "Task Configuration.Algorithm";
    private readonly GlobalRuntimeContext variables = new();

    [Fact]
    public void A_procedure_leads_the_parameters_that_are_linked_to_it()
    {
        var assessment = WithControlledTones("Led", "Free");
        var led = TemplateOf(assessment, 0);
        (led.Controller, led.ThresholdKey) = (Procedure, "threshold");
        TemplateOf(assessment, 1).ThresholdKey = "free";
        var staircase = ((DigitSequenceTask)assessment.Task).Algorithm;

        staircase.Initialize(0.5);
        assessment.Templates.Initialize();
        // Six right answers bring two steps down of 2 dB each, from 50 to 46. The second tone has
        // no controller and stays at 50.
        for (var trial = 0; trial < 6; trial++) staircase.SubmitTrialResult(true);

        Assert.Equal(
            """{"Target":[{"Title":"Level","Path":"*Led.Level","Value":"46"},{"Title":"Level","Path":"*Free.Level","Value":"50"}]}""",
            assessment.Templates.GetLoggedParameters().ToJsonString());

        assessment.Templates.PopulateOutputs(variables);
        // The free level is written out as well, with the value it had throughout.
        Assert.Equal((46.0, 50.0), (variables.GetRawValue("threshold"), variables.GetRawValue("free")));
        Assert.Equal("""{"Parameter":"Level","Threshold":"46","Unit":"dB","Path":"*Led.Level"}""", assessment.Templates.GetThresholds()[0]!.ToJsonString());
    }

    /// <summary>
    /// The second row has a base value of 95, above the default maximum of 90. Without a controller
    /// the parameter rests at step 0, which then can't be reached, so it is refused. A led one is
    /// held at the limit instead.
    /// </summary>
    [Theory]
    [InlineData("Elsewhere", 50, "Template linked to non-existing controller: Elsewhere")]
    [InlineData("", 95, "Non-linked Template linked unable to be set to step 0")]
    public void A_composition_that_cant_run_names_the_parameter(string controller, double baseValue, string message)
    {
        var assessment = WithControlledTones("High");
        var template = TemplateOf(assessment, 0);
        template.Controller = controller;
        ((SimpleDoubleLinearSteps)template.StepTemplate).BaseValue = baseValue;

        var refusal = Assert.Throws<ParameterizedCompositionException>(assessment.Templates.Initialize);

        Assert.Equal((message, "*High.Level"), (refusal.Message, refusal.Source));
    }

    [Fact]
    public void Templates_are_stored_with_their_parameters_and_kept_without_them()
    {
        var assessment = WithControlledTones("High", "Low");
        TemplateOf(assessment, 1).Controller = Procedure;
        var stored = assessment.Templates.Serialize();
        Assert.Equal(
            """
            {"Type":"Level","Step Template":{"Type":"Linear","BaseValue":50,"Min":-20,"Max":90,"DecreaseParameter":true,"BaseStepSize":2},"Path":"*Low.Level","Controller":"Task Configuration.Algorithm","ControllerParameter":0}
            """,
            stored[1]!.ToJsonString());

        // The same task without its first tone, as after a change of version.
        var other = WithControlledTones("Low");
        other.Templates.Deserialize(stored);

        // A template whose parameter is missing isn't among those in use, but Serialize still
        // writes it, after the others. Its settings are thus there again if the tone comes back.
        Assert.Equal(Procedure, Assert.Single(other.Templates).Controller);
        Assert.Equal(["*Low.Level", "*High.Level"], other.Templates.Serialize().Select(document => (string?)document!["Path"]));
    }

    /// <summary>A parameter without a value would be presented as 0 dB, or 0 Hz.</summary>
    [Theory]
    [InlineData(0, 95, "90")]
    [InlineData(3, 50, "50")]
    public void A_led_parameter_has_a_value_from_the_start(int source, double baseValue, string value)
    {
        // A base value of 95 is held at the maximum of 90. Source 3 is more than the staircase
        // leads, yet the level still begins at its base value and isn't left empty. The procedure
        // itself isn't initialized here.
        var assessment = WithControlledTones("High");
        var template = TemplateOf(assessment, 0);
        (template.Controller, template.ControllerParameter) = (Procedure, source);
        ((SimpleDoubleLinearSteps)template.StepTemplate).BaseValue = baseValue;

        assessment.Templates.Initialize();

        Assert.Equal(value, template.ControlledParameter.GetValueString());
    }

    /// <summary>The procedure before it has led the parameter, and the link has stayed.</summary>
    [Theory]
    [InlineData(Procedure)]
    [InlineData("Elsewhere")]
    public void A_procedure_that_leads_nothing_plays_each_value_as_it_begins(string controller)
    {
        var assessment = WithControlledTones("High");
        var template = TemplateOf(assessment, 0);
        (template.Controller, template.ThresholdKey) = (controller, "level");
        // Replaces the staircase after the link is set, so the controller names either a procedure
        // that leads nothing or none at all. Neither is a fault here.
        PropertyGroupExtensions.Build(
            typeof(FixedPresentationAlgorithm), assessment.Task, typeof(DigitSequenceTask).GetProperty(nameof(DigitSequenceTask.Algorithm))!);

        Assert.Empty(assessment.FindFaults());
        assessment.Templates.Initialize();
        Assert.Equal("50", template.ControlledParameter.GetValueString());
        assessment.Templates.PopulateOutputs(variables);
        Assert.Equal(50.0, variables.GetRawValue("level"));
        // The variable gets the value that was played, but as nothing was searched for, the
        // threshold is reported as NaN.
        Assert.Equal("NaN", (string?)assessment.Templates.GetThresholds()[0]!["Threshold"]);
    }

    [Fact]
    public void A_value_that_nothing_leads_stops_only_a_search_without_any_other()
    {
        var assessment = WithControlledTones("High", "Low");
        // With nothing led at all, the staircase has no value to move, and the one fault keeps the
        // assessment from running. Once the second level is led, the first still gets a fault, but
        // one that lets it run.
        Assert.False(Assert.Single(assessment.FindFaults()).LetsRun);
        TemplateOf(assessment, 1).Controller = Procedure;
        Assert.True(Assert.Single(assessment.FindFaults()).LetsRun);
    }

    [Fact]
    public void Parameters_of_elements_with_one_title_keep_their_own_templates()
    {
        // Tones with one title give their levels the same path, so the path alone can't tell the
        // stored templates apart, and their order must decide. Only the second is linked, so a
        // mix-up would show.
        var assessment = WithControlledTones("Tone", "Tone");
        TemplateOf(assessment, 1).Controller = Procedure;

        var copy = WithControlledTones("Tone", "Tone");
        copy.Templates.Deserialize(assessment.Templates.Serialize());

        Assert.Equal(["", Procedure], copy.Templates.Synchronize().Select(template => template.Controller ?? ""));
    }

    private static Assessment WithControlledTones(params string[] titles)
    {
        var assessment = Sample.WithTones(titles);
        foreach (var tone in assessment.Tones)
        {
            PropertyGroupExtensions.Build(typeof(ControlledLevel), tone, typeof(Tone).GetProperty(nameof(Tone.Level))!);
        }
        return assessment;
    }

    /// <summary>
    /// Synchronizes on each call, so that levels built since the last one have their templates. The
    /// index follows the order of the tones.
    /// </summary>
    private static ControlledDoubleParameterTemplate TemplateOf(Assessment assessment, int parameter) =>
        (ControlledDoubleParameterTemplate)assessment.Templates.Synchronize()[parameter];
}
