/*
 * Checks the exchange of values between settings and script variables in both directions. A field
 * with a companion key property takes its value from the variable of that name when
 * InitializeParameters runs, and output fields write theirs back through
 * PopulateScriptContextOutputs. Further tests cover limits on what a variable may bring, results
 * that were not measured, and the check for variables that are read before a script provides them.
 * xUnit creates the class anew for each test, so the variables start out empty.
 */
using Quarl.Parameters.Exceptions;
using Quarl.Scripting;

namespace Quarl.Parameters.Tests;

public class ScriptVariableTests
{
    private readonly GlobalRuntimeContext variables = new();

    [Fact]
    public void Keyed_fields_take_the_variables_values()
    {
        var task = Sample.Complete<DigitSequenceTask>();
        task.IntertrialInterval.ValueKey = "pause";
        task.InterruptibleKey = "missing";
        task.Interruptible = true;
        // An int is put where the field holds a double, so this also shows that the number is
        // converted.
        variables.AddOrSetValue("pause", typeof(int), 250);
        using LogCapture log = new();

        task.InitializeParameters(variables);

        Assert.Equal(250, task.IntertrialInterval.Value);
        // The missing variable resets the field to false; the true set above is not kept.
        Assert.False(task.Interruptible);
        Assert.Equal("State dictionary did not contain key: \"missing\". Using default value.", Assert.Single(log.Messages));

        // Once the variable exists its type counts: a double can't fill a bool, and that throws
        // where a missing key is merely logged.
        variables.AddOrSetValue("missing", typeof(double), 0.5);
        Assert.Throws<ArgumentException>(() => task.InitializeParameters(variables));
    }

    [Theory]
    [InlineData(0, "Steps Up must lie between 1 and 10000, but the variable \"step\" makes it 0.")]
    [InlineData(3, null)]
    public void A_procedure_refuses_steps_out_of_range(int step, string? message)
    {
        var task = Sample.Complete<DigitSequenceTask>(task => ((SimpleStaircaseAlgorithm)task.Algorithm).StepsUpKey = "step");
        variables.AddOrSetValue("step", typeof(int), step);

        var refusal = Record.Exception(() => task.InitializeParameters(variables));

        Assert.Equal(message, refusal?.Message);
        // Source names the property that holds the failing part, so a reader can tell which group
        // the message is about.
        if (refusal is not null) Assert.Equal("Algorithm", Assert.IsType<ParameterizedCompositionException>(refusal).Source);
    }

    /// <summary>Whatever the field takes, a variable may bring all that the task can do.</summary>
    [Theory]
    [InlineData(30, null)]
    [InlineData(0, null)]
    [InlineData(61, "Pause must be at most 60, but the variable \"pause\" makes it 61.")]
    public void A_task_refuses_what_it_cant_do(int pause, string? message)
    {
        // The field itself accepts 1 to 1000, but a variable is measured against RunsWith alone.
        // Hence 0 passes although it lies below the field's minimum, and 61 fails although the
        // field would take it.
        variables.AddOrSetValue("pause", typeof(int), pause);
        Assert.Equal(message, Record.Exception(() => new Rest().InitializeParameters(variables))?.Message);
    }

    [Fact]
    public void Variables_say_which_of_them_hold_no_result_until_they_get_one()
    {
        new Findings().PopulateScriptContextOutputs(variables);
        // Span is -1 and Time is NaN, which both count as no result. Level is -1 as well but is
        // left out, because its attribute allows negative values.
        Assert.Equal(["span", "time"], variables.Unmeasured);

        // Setting the variable gives it a result only for now: the next call writes Span's -1 over
        // the 4, so "span" is listed again, while Time now brings 250.
        variables.SetExistingValue("span", 4);
        new Findings { Time = 250 }.PopulateScriptContextOutputs(variables);
        Assert.Equal(["span"], variables.Unmeasured);
    }

    [Fact]
    public void A_check_lists_what_is_read_before_it_is_provided()
    {
        var assessment = Sample.WithTones("High");
        ((FixedLevel)assessment.Tones[0].Level).ValueKey = "level";
        Assert.Equal(new KeyInfo(typeof(double), "level"), Assert.Single(assessment.GetKeyInfos()));

        InputRectificationContainer check = new();
        // Backwards: the later script first.
        check.Register(ScriptParser.LexAndParseScript("extern int count; extern int level; global double gain = 1.0;"));
        // Registered second but running first, this script provides the count that the later one
        // reads. Nothing provides "level", so that name remains; "gain" is declared by its own
        // script and is not missing.
        check.Register(ScriptParser.LexAndParseScript("global int count = 3;"));

        Assert.Equal(["level"], check.UnsatisfiedVariables);
        // The name is already known as an int, so a declaration as double is refused at
        // registration.
        var clash = Assert.Throws<KeyMismatchException>(() => check.Register(ScriptParser.LexAndParseScript("global double count = 1.0;")));
        Assert.Equal("Variable count of type Double mismatched existing variable of type Int32", clash.Message);
    }

    private sealed class Rest : CommonPropertyGroup
    {
        [RunsWith(atMost: 60)]
        [IntFieldDisplay("Pause", 5, minimum: 1, maximum: 1000)]
        public int Pause { get; set; }
        [DisplayInputFieldKey] public string PauseKey { get; set; } = "pause";
    }

    /// <summary>What somebody leaves who has done nothing.</summary>
    private sealed class Findings : CommonPropertyGroup
    {
        [OutputField] public int Span => -1;
        [DisplayOutputFieldKey, StringFieldDisplay("Span")]
        public string SpanKey { get; set; } = "span";

        [OutputField] public double Time { get; init; } = double.NaN;
        [DisplayOutputFieldKey, StringFieldDisplay("Time")]
        public string TimeKey { get; set; } = "time";

        [OutputField(MayBeNegative = true)] public double Level => -1;
        [DisplayOutputFieldKey, StringFieldDisplay("Level")]
        public string LevelKey { get; set; } = "level";
    }
}
