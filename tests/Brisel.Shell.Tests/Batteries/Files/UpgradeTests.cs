/*
 * Checks that batteries stored by older versions are brought to version 9 without losing what they
 * ask or measure. Two tests hand JSON straight to ApplyBatteryDataUpdates and compare the result,
 * which the method leaves in the object it was given. The other two go through files and
 * DeserializeAll, to show that the updated stages can be built and what happens to the files
 * themselves.
 */
using System.Text.Json.Nodes;

namespace Brisel.Shell.Tests;

/// <summary>
/// Each row of Stages holds the version of the battery, the stage as it was stored and the stage
/// expected after all later updates have run. A row of version 4 thus passes through every step up
/// to 9, and a new step may change what older rows should expect.
/// </summary>
public sealed class UpgradeTests : FilesHost
{
    /// <summary>Stages as older versions stored them, and what they are now.</summary>
    public static TheoryData<int, string, string> Stages => new()
    {
        { 4, """{"Type":"Break","Duration":3}""", """{"Type":"Break","Duration":3,"StageLabel":"Break"}""" },
        {
            4, """{"Type":"Input","Header":"You","Inputs":[{"Label":"Age","Key":"age"}]}""",
            """{"Type":"Input","Header":"You","StageLabel":"Input: You","Elements":[{"Key":"age","Type":"Input Value","ItemTitle":"Age"}]}"""
        },
        {
            4, """{"Type":"Instruction","Header":"Hi","Instructions":[{"Text":"One"},{"Text":"Two"}]}""",
            """{"Type":"Instruction","Header":"Hi","StageLabel":"Instructions: Hi","InstructionsText":"One\nTwo"}"""
        },
        {
            4, """{"Type":"Survey","Label":"Mood","Title":"How?","OutputKey":"mood"}""",
            """{"Type":"Likert","StageLabel":"Likert: Mood","Header":"How?","ResponseVariable":"mood"}"""
        },
        {
            4, """{"Type":"TrailMakingTask","AssessmentLabel":"A","StopOnError":true,"MaximumErrors":2}""",
            """{"Type":"TrailMakingTask","StageLabel":"Trail Making Task: A","ErrorBehavior":{"Type":"StopOnError","MaximumErrors":2}}"""
        },
        { 4, """{"Type":"WordListShowList","AssessmentLabel":"W"}""", """{"Type":"WordListShowWords","StageLabel":"W","ShowContinueArrow":false}""" },
        {
            5, """{"Type":"QuestionSingle","ConditionVariableName":"group","ConditionVariableValue":"b"}""",
            """{"Type":"QuestionSingle","Stage Precursor":{"Type":"String Comparison","ValueB":"b","RunOnEquality":true,"Keys":{"ValueA":"group"}}}"""
        },
        {
            5, """{"Type":"QuestionSingle","ConditionVariableName":" ","ConditionVariableValue":"b"}""",
            """{"Type":"QuestionSingle","ConditionVariableName":" ","ConditionVariableValue":"b"}"""
        },
        {
            6, """{"Type":"CorsiBlocks","MinSequenceLength":3,"MaxSequenceLength":7}""",
            """{"Type":"CorsiBlocks","Algorithm":{"Type":"LivesAlgorithm","MinSequenceLength":3,"MaxSequenceLength":7}}"""
        },
        {
            7, """{"Type":"Script","Script":"x = Math.Clamp(y, 0, 1); z = GeneralMath.Clamp(x, 0, 1) + MyMath.Clamped;","Parts":[{"Test":"Math.IsNaN(x)"}]}""",
            """{"Type":"Script","Script":"x = GeneralMath.Clamp(y, 0, 1); z = GeneralMath.Clamp(x, 0, 1) + MyMath.Clamped;","Parts":[{"Test":"double.IsNaN(x)"}]}"""
        },
        { 8, """{"Type":"nBackTask","StimSet":"Audio"}""", """{"Type":"nBackTask","StimSet":"AudioTones"}""" },
        { 9, """{"Type":"Avdat","Modality Type":{"Type":"DualModality"}}""", """{"Type":"Avdat","ModalityType":{"Type":"DualModality"}}""" },
    };

    /// <summary>
    /// Some rows show what must be left alone. A blank ConditionVariableName makes no precursor,
    /// GeneralMath.Clamp gets no second prefix, and MyMath.Clamped is not taken for Math.Clamp. The
    /// last row is of version 9 already, and still "Modality Type" loses its blank, so that change
    /// can't be tied to an older version number.
    /// </summary>
    [Theory]
    [MemberData(nameof(Stages))]
    public void Stages_of_older_batteries_become_those_of_today(int version, string old, string today)
    {
        JsonObject battery = new() { ["Stages"] = new JsonArray(JsonNode.Parse(old)), ["Version"] = version };
        BatterySerialization.ApplyBatteryDataUpdates(battery);
        Assert.Equal(9, (int)battery["Version"]!);
        AssertSame(today, battery["Stages"]![0]);
    }

    [Fact]
    public void Assessments_keep_their_procedure_and_its_templates()
    {
        // Two things trade places here: the algorithm moves into the task configuration, and its
        // templates move out to the assessment. Each template must then name its controller by
        // path. The slot becomes a number counted from zero, so "Dimension_3" turns into 2, and
        // CartoonVersion becomes the style "Cartoon".
        var old = """
            {"Algorithm":{"Type":"Staircase","Templates":[{"Path":"P","AlgorithmSlot":"Dimension_3"}]},
             "Task Configuration":{"Type":"Four Interval","CartoonVersion":true}}
            """;
        var today = """
            {"Templates":[{"Path":"P","Controller":"Task Configuration.Algorithm","ControllerParameter":2}],
             "Task Configuration":{"Type":"Four Interval","Algorithm":{"Type":"Staircase"},"Style":"Cartoon"}}
            """;
        // There is no Version at all, and such a battery must be updated like an old one.
        JsonObject battery = new() { ["Stages"] = new JsonArray(new JsonObject { ["Type"] = "LocalAssessment", ["Assessment"] = JsonNode.Parse(old) }) };
        BatterySerialization.ApplyBatteryDataUpdates(battery);
        AssertSame(today, battery["Stages"]![0]!["Assessment"]);
    }

    [Fact]
    public void An_older_battery_still_asks_what_it_asked()
    {
        // Comparing JSON can't tell whether the classes of today understand the result, so this
        // battery is read from a file and its stages are built.
        Put("Batteries/Old.json", """
            {"Name":"Old","Version":4,"Stages":[
                {"Type":"Instruction","Header":"Hi","Instructions":[{"Text":"One"}]},
                {"Type":"Survey","Label":"Mood","Title":"How?","OutputKey":"mood"},
                {"Type":"Input","Header":"You","Inputs":[{"Label":"Age","Key":"age"}]}]}
            """);
        BatterySerialization.DeserializeAll();
        var stages = BatterySerialization.GetBattery("Old")!.Stages;
        Assert.Equal("One", Assert.IsType<InstructionsStageInfo>(stages[0]).InstructionsText);
        var survey = Assert.IsType<SurveyStageInfo>(stages[1]);
        Assert.Equal(("How?", "mood"), (survey.HeaderText, survey.ResponseVariable));
        var element = Assert.Single(Assert.IsType<InputStageInfo>(stages[2]).Elements);
        Assert.Equal(("Age", "age"), (element.LabelText, element.Key));
        Assert.Empty(Problems);
    }

    [Fact]
    public void An_older_file_is_written_back_and_one_that_can_not_be_brought_up_to_date_is_set_aside()
    {
        // Without a Version the file counts as old, and it must be on disk with version 9 after
        // the reading.
        Put("Batteries/Old.json", """{"Name":"Old","Stages":[{"Type":"Break"}]}""");
        // An update meets this unknown type during the reading itself, so the battery is set aside
        // without being asked for. Its file must still say version 4, not bear the number of an
        // update that failed.
        Put("Batteries/Odd.json", """{"Name":"Odd","Stages":[{"Type":"Juggling"}],"Version":4}""");
        // The three blanks are a marker. Writing the file anew would lose them, so finding them
        // later proves that a current file is left untouched.
        Put("Batteries/New.json", """{"Name":"New",   "Stages":[],"Version":9}""");
        BatterySerialization.DeserializeAll();
        Assert.Equal(["New", "Old"], BatterySerialization.GetBatteryNames());
        Assert.Equal(9, (int)Read("Batteries/Old.json")["Version"]!);
        Assert.Contains("   ", File.ReadAllText(PathOf("Batteries/New.json")));
        Assert.Equal(4, (int)Read("ErrorBatteries/Odd.json")["Version"]!);
        Assert.Contains("Unknown Element: Juggling", File.ReadAllText(PathOf("ErrorBatteries/Odd.json_error.txt")));
    }

    /// <summary>
    /// DeepEquals ignores the order of members in an object but not the order of items in an array,
    /// so an update may add its members anywhere.
    /// </summary>
    private static void AssertSame(string expected, JsonNode? actual) =>
        Assert.True(JsonNode.DeepEquals(JsonNode.Parse(expected), actual), $"Expected {JsonNode.Parse(expected)}\nbut found {actual}");
}
