/*
 * Checks that an assessment with impossible settings is refused before it runs, with a message and
 * the place of the setting. Controlled builds a valid assessment with one led level, a row of
 * Impossible spoils one setting through Template or Use, and Verify must then throw. Settings that
 * come from a variable can't be judged by Verify, so InitializeParameters judges them once the
 * variable has a value.
 */
using Quarl.Parameters.Exceptions;
using Quarl.Scripting;

namespace Quarl.Parameters.Tests;

/// <summary>Each of these would play the same tone for hours, or crash in the middle of a run.</summary>
public class SettingsCheckTests
{
    /// <summary>
    /// The path by which a template names the task's procedure as its controller, and also the
    /// place reported for that procedure's own faults.
    /// </summary>
    private const string Procedure = "Task Configuration.Algorithm";

    /// <summary>
    /// Each row has the message, the place and the change that causes them. The place is empty
    /// where the link to a controller is at fault, the path of the parameter where its steps are,
    /// and that of the procedure for its own settings. A ControllerParameter of 1 is "number 2" in
    /// the message, as the setting counts from 0.
    /// </summary>
    public static TheoryData<string, string, Action<Assessment>> Impossible => new()
    {
        {
            "\"High - Level\" is to change from trial to trial, but nothing leads it. Choose its controller, or a fixed value.", "",
            assessment => Template(assessment).Controller = ""
        },
        { "\"High - Level\" is led by Elsewhere, which isn't there.", "", assessment => Template(assessment).Controller = "Elsewhere" },
        {
            "\"High - Level\" is led by number 2 of a procedure that leads 1.", "",
            assessment => Template(assessment).ControllerParameter = 1
        },
        {
            "With a step size of 0 the value never changes.", "*High.Level",
            assessment => ((SimpleDoubleLinearSteps)Template(assessment).StepTemplate).BaseStepSize = 0
        },
        {
            "The minimum, 70, lies above the maximum, 10.", "*High.Level",
            assessment =>
            {
                // Both limits change together, so that the range is reversed and not merely
                // narrow.
                var steps = (SimpleDoubleLinearSteps)Template(assessment).StepTemplate;
                (steps.Minimum, steps.Maximum) = (70, 10);
            }
        },
        {
            "Base Value must lie between -20 and 90, but it is 900.", "*High.Level",
            assessment => ((SimpleDoubleLinearSteps)Template(assessment).StepTemplate).BaseValue = 900
        },
        {
            "The Major Factor must be above 0 and other than 1, or the value never changes. It is 1.", "*High.Level",
            assessment => Use<SimpleDoubleExponentialSteps>(assessment, steps => steps.BaseMajorFactor = 1)
        },
        {
            "The Base Value and the Convergence Value must differ.", "*High.Level",
            assessment => Use<SimpleDoubleExponentialSteps>(assessment, steps => steps.ConvergenceValue = 50)
        },
        {
            "A list of steps needs at least one value.", "*High.Level",
            assessment => Use<SimpleDoubleListSteps>(assessment, steps => steps.ValueList = " ,")
        },
        {
            "\"two\" is no value for a step. Numbers stand with commas or spaces between them.", "*High.Level",
            assessment => Use<SimpleDoubleListSteps>(assessment, steps => steps.ValueList = "1, two")
        },
        {
            "Correct Responses To Step Down must lie between 1 and 10000, but it is 0.", Procedure,
            assessment => ((SimpleStaircaseAlgorithm)((DigitSequenceTask)assessment.Task).Algorithm).CorrectToStepDown = 0
        },
    };

    [Theory]
    [MemberData(nameof(Impossible))]
    public void What_cant_run_is_refused_by_name(string message, string place, Action<Assessment> change)
    {
        var assessment = Controlled();
        // Must pass before the change, or the refusal below could come from something else.
        assessment.Verify();

        change(assessment);

        var refusal = Assert.Throws<ParameterizedCompositionException>(assessment.Verify);
        // Compared as one pair, so that a failure shows both message and place.
        Assert.Equal((message, place), (refusal.Message, refusal.Source));
    }

    [Fact]
    public void What_a_variable_will_say_is_judged_when_it_is_known()
    {
        // The step size is 0, which Verify refuses when it stands alone, but the key says that the
        // variable "size" will replace it. So Verify passes, the value 0 is refused on
        // initializing, and 4 is accepted by the same assessment.
        var assessment = Controlled();
        var steps = (SimpleDoubleLinearSteps)Template(assessment).StepTemplate;
        (steps.BaseStepSize, steps.BaseStepSizeKey) = (0, "size");
        GlobalRuntimeContext variables = new();
        variables.AddOrSetValue("size", typeof(double), 0.0);

        assessment.Verify();
        Assert.Throws<ParameterizedCompositionException>(() => assessment.InitializeParameters(variables));

        variables.AddOrSetValue("size", typeof(double), 4.0);
        assessment.InitializeParameters(variables);
    }

    private static Assessment Controlled()
    {
        var assessment = Sample.WithTones("High");
        PropertyGroupExtensions.Build(typeof(ControlledLevel), assessment.Tones[0], typeof(Tone).GetProperty(nameof(Tone.Level))!);
        Template(assessment).Controller = Procedure;
        return assessment;
    }

    /// <summary>
    /// Synchronize returns the templates in the order of the parameters, and there is only one
    /// here. The rows change what it returns and Verify sees it, so it hands out the assessment's
    /// own template and no copy.
    /// </summary>
    private static ControlledDoubleParameterTemplate Template(Assessment assessment) =>
        (ControlledDoubleParameterTemplate)assessment.Templates.Synchronize()[0];

    /// <summary>
    /// Puts steps of another kind into the template before changing them, as the default ones are
    /// linear.
    /// </summary>
    private static void Use<TSteps>(Assessment assessment, Action<TSteps> change)
    {
        var template = Template(assessment);
        change((TSteps)PropertyGroupExtensions.Build(
            typeof(TSteps), template, typeof(ControlledDoubleParameterTemplate).GetProperty(nameof(template.StepTemplate))!));
    }
}
