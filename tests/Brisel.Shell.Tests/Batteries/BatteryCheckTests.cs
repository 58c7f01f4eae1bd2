/*
 * Checks what is found out about a battery before it is played and while somebody edits it. Some
 * tests start the battery in a shell and look at the messages on the screen or in the diary.
 * Others call BatteryCheck, BatteryVariables or BatteryWalk directly with the stages being edited
 * and the name of their battery, which stands for these stages wherever a stored battery refers to
 * it. Stored batteries provide the inner and outer levels, and the short helpers that make stages
 * come mostly from BatteryTests.
 */
using Quarl.Parameters;
using static Brisel.Shell.Tests.BatteryTests;

namespace Brisel.Shell.Tests;

public sealed class BatteryCheckTests : IDisposable
{
    private readonly TestShell shell = new();

    public void Dispose() => shell.Dispose();

    /// <summary>
    /// Pairs a part of the expected message with the stages that cause it. The last text ends
    /// before the parser's own words. Its position counts from one: in "{ int; }" on the second
    /// line, the semicolon is the sixth character.
    /// </summary>
    public static TheoryData<string, BatteryStageInfo[]> Impossible => new()
    {
        { "This battery cannot run as it has no stages.", [] },
        { "There appears to be a circular loop of subbatteries in this battery.  Execution will never end.", [Sub("There")] },
        { "You cannot run a Battery with no rendered stages.", [Script("void Run() { }")] },
        {
            "Parsing assessment stage \"Script\" failed on parameter \"score\" at \"Script\" with Error: "
            + "Variable score of type Int32 mismatched existing variable of type String.",
            [Script("global int score; void Run() { }"), Script("global string score; void Run() { }")]
        },
        {
            "The other stage that uses it is \"Increment Progress\". Declare it as \"double\" in the script, or give it another name there.",
            [Script("global int step = 1; void Run() { }"), new IncrementProgressStageInfo { IncrementByKey = "step" }]
        },
        { "The stage \"Break (-5 seconds)\" can't run. Break Duration must be at least 0, but it is -5.", [new BreakStageInfo { BreakDuration = -5 }] },
        { "Parsing assessment stage \"Script\" failed on line 2 column 6 with error: ", [Say("Hello"), Script("void Run()\n{ int; }")] },
    };

    [Theory]
    [MemberData(nameof(Impossible))]
    public void A_battery_that_cant_run_says_why(string reason, BatteryStageInfo[] stages)
    {
        // Each of the two contains the other, which closes the circle for the case that starts
        // with "There". The other cases don't refer to them.
        TestShell.Store(new BatteryInfo("There", Sub("Back")), new BatteryInfo("Back", Sub("There")));
        shell.Start(stages);
        // If the reason isn't found, the failure lists the texts that were on the screen.
        Assert.True(shell.Host.Shows(reason), string.Join("\n", shell.Host.Texts()));
        shell.Host.Run(0.3);
        shell.Host.Press("Ok");
        Assert.False(BatteryManager.IsRunning);
        // Nothing may be played before the check is through, not even the "Hello" that stands
        // ahead of the broken script in the last case.
        Assert.Empty(shell.Diary);
        Assert.DoesNotContain(shell.Host.Problems, problem => $"{problem}".Contains("Item Title"));
    }

    [Fact]
    public void What_nothing_provides_in_time_is_asked_for_with_its_type()
    {
        // Inside "Inner", "late" is read before the outer script that declares it has run, and
        // "weight" is declared by nobody as its own.
        TestShell.Store(new BatteryInfo("Inner", "", [Report("late"), Script("extern double weight; void Run() { }")]));
        // A lowered volume brings up a warning first, so the question about variables is the
        // second entry of the diary.
        shell.Host.SystemVolume = 0.5f;
        shell.Start(
            new SurveyStageInfo { ResponseVariable = "answer" },
            Report("answer"),
            Sub("Inner"),
            Script("global int late; void Run() { }"),
            new IncrementProgressStageInfo { IncrementByKey = "step" });
        Assert.StartsWith("Volume Warning: The volume is not", shell.Diary[0]);
        shell.GoOn();
        // "answer" is missing from the list because the survey writes it in time. The report names
        // no type for "late"; Int32 comes from the script that declares it too late. "step" is a
        // Double because the progress setting takes one.
        Assert.Equal("Unsatisfied Variables: Double step, Double weight, Int32 late", shell.Diary[1]);
    }

    /// <summary>While somebody edits, each stage says what is wrong with it, whether or not the battery can begin.</summary>
    [Fact]
    public void Each_stage_is_marked_with_what_is_wrong_about_it()
    {
        // "Around" leads back to "Edited", the very battery that is being edited, so placing it
        // there makes a circle.
        TestShell.Store(new BatteryInfo("Edited", Say("Before")), new BatteryInfo("Around", Sub("Edited")), new BatteryInfo("Inner", new BreakStageInfo { BreakDuration = -5 }));
        BatteryStageInfo[] stages =
        [
            Script("global int score; void Run() { }"), Say("Hello"), Script("global string score; void Run() { }"),
            Sub("Around"), Sub("Inner"), Sub("Lost"), new SharedAssessmentStageInfo { AssessmentName = "Lost" },
        ];
        foreach (var stage in stages) stage.BuildPartialPropertyGroup();

        var faults = BatteryCheck.FindFaults("Edited", stages);
        // Stages are compared by their place in the array, sorted, so the order of the dictionary
        // doesn't matter. Place 1, the plain instructions, has no fault.
        Assert.Equal([0, 2, 3, 4, 5, 6], faults.Keys.Select(stage => Array.IndexOf(stages, stage)).Order());
        // Both sides of the conflict are marked, each pointing to the other.
        Assert.All([stages[0], stages[2]], stage => Assert.Contains("\"score\" is of another type in the stage \"Script\".", faults[stage].Message));
        Assert.Contains("never end", faults[stages[3]].Message);
        Assert.Contains("In \"Inner\": ", faults[stages[4]].Message);
        // Conflicting types, the circle and the negative break at places 0, 2, 3 and 4 keep the
        // battery from starting. The missing battery and assessment at 5 and 6 are reported but
        // let it run.
        Assert.Equal([false, false, false, false, true, true], faults.OrderBy(fault => Array.IndexOf(stages, fault.Key)).Select(fault => fault.Value.LetsRun));
    }

    [Fact]
    public void A_script_is_told_how_it_has_to_declare_what_a_setting_takes()
    {
        // The progress stage reads a double and can't change that, so both stages get the same
        // advice, which is to change the script.
        const string advice = "Declare it as \"double\" in the script, or give it another name there.";
        BatteryStageInfo[] stages = [Script("global int step = 1; void Run() { }"), new IncrementProgressStageInfo { IncrementByKey = "step" }];
        foreach (var stage in stages) stage.BuildPartialPropertyGroup();
        Assert.Equal([advice, advice], BatteryCheck.FindFaults("Edited", stages).Values.Select(fault => fault.Message[^advice.Length..]));
    }

    /// <summary>Whoever switches a stage off mostly hasn't finished it.</summary>
    [Fact]
    public void A_stage_that_nobody_plays_keeps_nobody_away()
    {
        TestShell.Store(new BatteryInfo("There", Sub("Back")), new BatteryInfo("Back", Sub("There")));
        var off = new BooleanConditionalStagePrecursor { RunStage = false };
        // The first three would each stop or question a battery if they were played: a negative
        // break, a circle and a variable that nobody writes. The fourth never runs, as "abc" and
        // "ABC" differ by case.
        BatteryStageInfo[] stages =
        [
            When(new BreakStageInfo { BreakDuration = -5 }, off), When(Sub("There"), off), When(Report("nothing"), off),
            When(Say("Never"), new StringComparisonStagePrecursor { ValueA = "abc", ValueB = "ABC" }), Say("Hello"),
        ];
        Assert.Equal(["Say: Hello"], shell.Play(stages));
        foreach (var stage in stages) stage.BuildPartialPropertyGroup();
        var faults = BatteryCheck.FindFaults("Edited", stages);
        // The report at place 2 gets no mark, since nobody will ask for its variable. The others
        // are marked, but with faults that let the battery run.
        Assert.Equal([0, 1, 3], faults.Keys.Select(stage => Array.IndexOf(stages, stage)).Order());
        Assert.All(faults.Values, fault => Assert.True(fault.LetsRun));
    }

    /// <summary>A form has any type. What a battery reads as a number, another one may ask for as a word.</summary>
    [Fact]
    public void A_form_takes_what_its_own_battery_reads()
    {
        InputStageInfo form = new("You", "");
        // The form itself asks for a string. That holds when it is played alone, but gives way to
        // the int that a later script of the same run reads.
        form.AddElement(new("Group", typeof(string), "group"));
        TestShell.Store(new BatteryInfo("Form", form));
        shell.Start(Sub("Form"), Script("extern int group; void Run() { }"));
        // The first run has to end before the second starts. The second also shows that the stored
        // form wasn't changed by the first.
        BatteryManager.AbortBattery();
        shell.Start(Sub("Form"));
        Assert.Equal(["You: Int32 group", "You: String group"], shell.Diary);
    }

    [Fact]
    public void An_inner_battery_finds_what_those_around_it_write_before()
    {
        TestShell.Store(
            new BatteryInfo("Inner", Say("Hello")),
            new BatteryInfo("Middle", "", [Script("global int age; void Run() { }"), Sub("Inner")]),
            new BatteryInfo("Outer", "", [Script("global string lang; void Run() { }"), Sub("Middle"), Script("global int late; void Run() { }")]));
        // These stages take the place of what is stored as "Inner", so the stored "Hello" plays no
        // part.
        BatteryStageInfo[] edited = [Report("lang", "age", "late")];
        edited[0].BuildPartialPropertyGroup();

        var variables = new BatteryVariables("Inner", edited);
        // "lang" is written in "Outer" before "Middle" begins, and "age" in "Middle" before
        // "Inner". The outermost comes first. "late" follows after "Middle" and so comes too late
        // for the report.
        Assert.Equal(["lang", "age"], variables.Written.Select(variable => variable.Key));
        Assert.Equal(["late"], Assert.Single(variables.Unwritten).Value);
    }

    /// <summary>What a loop waits for may come from inside it.</summary>
    [Fact]
    public void Scripts_compare_texts_after_those_that_they_can_meet()
    {
        TestShell.Store(new BatteryInfo("Inner", "", [Script("extern string mood; void Run() { mood = 'tired'; }")]));
        BatteryStageInfo[] stages =
        [
            Script("global string mood = 'fine'; void Run() { }"),
            When(Say("Go on"), new ScriptConditionalStagePrecursor { ScriptText = "extern string mood; bool RunStage() => mood == 'fine' || mood == 'well';" }),
            Loop("Inner", "extern string mood; bool RunBattery() => mood != 'tired';"),
            Script("extern string mood; void Run() { mood += '!'; }"),
        ];
        // The condition on the texts applies to both kinds of use. Null means that the text can't
        // be foretold and is kept as "?", while an empty list is dropped.
        var uses = from use in BatteryWalk.FindUses("Edited", stages)
                   where use.Kind is UseKind.MayChange or UseKind.ComparesInScript && use.Texts?.Any() != false
                   select $"{use.Kind} {string.Join("/", use.Texts ?? ["?"])}";
        // "tired" is set inside the loop and is listed before the loop's own comparison. What "+="
        // makes of a text isn't known beforehand, hence the last "?".
        Assert.Equal(["MayChange fine", "ComparesInScript fine/well", "MayChange tired", "ComparesInScript tired", "MayChange ?"], uses);
    }

    private static SubBatteryStageInfo Sub(string battery) => new() { BatteryName = battery };
}
