/*
 * Pins the JSON form of settings groups: what Serialize writes and what Deserialize makes of
 * complete, partial, unknown or unreadable documents. Read makes a group with its constructor and
 * fills it from a document; where a test needs default parts as well, it calls
 * BuildPartialPropertyGroup next. Whole documents are compared as text, so the order of the
 * properties counts as well as their values. What the classes don't know is kept beside the
 * defaults and written back until the setting changes or Templates.Initialize starts a run.
 */
using System.Text.Json.Nodes;

namespace Quarl.Parameters.Tests;

public class GroupJsonTests
{
    [Fact]
    public void A_group_is_stored_with_its_parts()
    {
        var expected = JsonNode.Parse("""
            {
              "Type": "Digit Sequence",
              "DisplayFeedback": true,
              "Interruptable": false,
              "DigitLanguage": "English",
              "Intertrial Interval": { "Type": "Fixed", "Value": 1000 },
              "Algorithm": {
                "Type": "Simple Staircase",
                "CorrectToStepDown": 3,
                "WrongToStepUp": 2,
                "StepsUp": 2,
                "StepsDown": 1,
                "Termination Rule": { "Type": "Total Reversal Count", "Value": 12 }
              }
            }
            """)!;

        Assert.Equal(expected.ToJsonString(), Sample.Complete<DigitSequenceTask>().Serialize().ToJsonString());
    }

    [Fact]
    public void What_a_variable_supplies_is_stored_as_its_name()
    {
        var task = Sample.Complete<DigitSequenceTask>(task => task.InterruptibleKey = "mayPause");

        var stored = task.Serialize();

        // A field led by a variable loses its own entry. The name of the variable goes under
        // "Keys" instead, by the stored name of the field, "Interruptable", not by the name of the
        // property.
        Assert.False(stored.ContainsKey("Interruptable"));
        Assert.Equal("""{"Interruptable":"mayPause"}""", stored["Keys"]!.ToJsonString());
        Assert.Equal("mayPause", Read<DigitSequenceTask>(stored).InterruptibleKey);
    }

    [Fact]
    public void Reading_restores_every_choice_and_value()
    {
        var assessment = Sample.WithTones("High", "Low");
        // A letter beyond ASCII, quotes and a line break have to survive the escaping in both
        // directions.
        assessment.Name = "Ä \"quoted\"\nname";
        var task = (DigitSequenceTask)assessment.Task;
        task.DigitLanguage = Language.Spanish;
        task.IntertrialInterval.Value = 0.1;
        task.Algorithm = Sample.Complete<AdaptiveScanAlgorithm>(
            scan => scan.OutOfBoundsBehavior = new Algorithms.AdaptiveScan.TruncateOutOfBoundsBehavior { Value = 4 });

        var stored = assessment.Serialize().ToJsonString();

        Assert.Equal(stored, Read<Assessment>(stored).Serialize().ToJsonString());
    }

    /// <summary>A battery of a newer version, opened and saved here, goes back whole.</summary>
    [Fact]
    public void What_isnt_known_is_written_back()
    {
        // The unknown tones stand before and after the known one, so the comparison also proves
        // that they keep their places in the list.
        const string stored = """
            {
              "Type": "Custom",
              "Name": "From tomorrow",
              "Task Configuration": { "Type": "Thought Reading", "Depth": [1, 2] },
              "Tones": [
                { "Type": "Odour", "ItemTitle": "Rose", "Notes": {} },
                { "Type": "Tone", "ItemTitle": "High", "Level": { "Type": "Fixed", "Value": 40, "Colour": "red" }, "Mood": {} },
                { "Type": "Odour", "ItemTitle": "Lily" }
              ]
            }
            """;

        var assessment = Read<Assessment>(stored);
        // Building puts a default DigitSequenceTask where the unknown task was. Serialize must
        // still write the stored task, since nobody has chosen the default.
        assessment.BuildPartialPropertyGroup();

        Assert.Equal("High", Assert.Single(assessment.Tones).ItemTitle);
        Assert.Equal(JsonNode.Parse(stored)!.ToJsonString(), assessment.Serialize().ToJsonString());

        ((DigitSequenceTask)assessment.Task).DisplayFeedback = false;
        // One changed value turns the default task into a choice, and from then on it replaces the
        // stored one.
        Assert.Equal("Digit Sequence", (string?)assessment.Serialize()["Task Configuration"]!["Type"]);
    }

    [Fact]
    public void A_value_that_isnt_known_is_written_back_until_somebody_changes_it()
    {
        var task = Read<DigitSequenceTask>("""
            { "Type": "Digit Sequence", "DigitLanguage": "Klingon", "Keys": { "Interruptable": "pause", "Mood": "mood" } }
            """);
        Assert.Equal("""Klingon {"Interruptable":"pause","Mood":"mood"}""", GetStored());

        task.DigitLanguage = Language.Spanish;
        // An empty key takes away the entry of this field alone; "Mood", which belongs to no field
        // here, stays.
        task.InterruptibleKey = "";
        Assert.Equal("""Spanish {"Mood":"mood"}""", GetStored());

        string GetStored() => $"{task.Serialize()["DigitLanguage"]} {task.Serialize()["Keys"]!.ToJsonString()}";
    }

    [Fact]
    public void The_log_of_a_run_tells_what_runs()
    {
        var assessment = Read<Assessment>("""
            { "Type": "Custom", "Tones": [ { "Type": "Odour", "ItemTitle": "Rose" } ],
              "Task Configuration": { "Type": "Digit Sequence", "Algorithm": { "Type": "Oracle" } } }
            """);
        assessment.BuildPartialPropertyGroup();
        Assert.Equal("Oracle", (string?)assessment.Serialize()["Task Configuration"]!["Algorithm"]!["Type"]);

        // From here on the document has to tell what really runs: the default algorithm takes the
        // place of "Oracle", and the tone that couldn't be read is no longer written.
        assessment.Templates.Initialize();

        var logged = assessment.Serialize();
        Assert.Equal("Simple Staircase", (string?)logged["Task Configuration"]!["Algorithm"]!["Type"]);
        Assert.False(logged.ContainsKey("Tones"));
    }

    [Fact]
    public void Unreadable_values_leave_the_field_as_it_was()
    {
        using LogCapture log = new();

        var task = Read<DigitSequenceTask>("""
            { "Type": "Digit Sequence", "DigitLanguage": "Klingon", "DisplayFeedback": "false", "Interruptable": true,
              "Intertrial Interval": { "Type": "Fixed", "Value": null },
              "Algorithm": { "Type": "Simple Staircase", "StepsUp": 2.9, "StepsDown": 1e300 } }
            """);

        Assert.Equal(Language.English, task.DigitLanguage);
        // The default is true, so false proves that the text "false" was read as a value. Likewise
        // 1e300 doesn't fail below, but ends at int.MaxValue.
        Assert.False(task.DisplayFeedback);
        Assert.True(task.Interruptible);
        Assert.Equal(1000, task.IntertrialInterval.Value);
        var staircase = (SimpleStaircaseAlgorithm)task.Algorithm;
        Assert.Equal((2, int.MaxValue), (staircase.StepsUp, staircase.StepsDown));
        Assert.Equal(2, log.Messages.Count(message => message.StartsWith("Unable to read")));
    }

    [Fact]
    public void A_document_without_type_or_titles_is_read_as_far_as_it_goes()
    {
        using LogCapture log = new();

        var assessment = Read<Assessment>("""{ "Name": "Old", "Tones": [ { "Type": "Tone" } ] }""");

        Assert.Equal("Old", assessment.Name);
        // A tone without a title gets a new Guid as one, because paths name list items by their
        // titles.
        Assert.True(Guid.TryParse(assessment.Tones[0].ItemTitle, out _));
        Assert.Contains("Type data not present!", log.Messages);
        Assert.Contains("No Item Title Found with key: ItemTitle.  Creating Guid.", log.Messages);
    }

    [Fact]
    public void A_copied_element_belongs_to_nobody()
    {
        var assessment = Sample.WithTones("High");

        // The copy is deep: it has a Level of its own, so changing the copy leaves the first tone
        // alone.
        var copy = (Tone)assessment.Tones[0].CloneOrphanListItem(typeof(Assessment).GetProperty("Tones")!)!;

        Assert.Null(copy.GetParent());
        Assert.Equal("High", copy.ItemTitle);
        Assert.NotSame(assessment.Tones[0].Level, copy.Level);
    }

    private static T Read<T>(string document) where T : IPropertyGroup, new() => Read<T>((JsonObject)JsonNode.Parse(document)!);

    private static T Read<T>(JsonObject document) where T : IPropertyGroup, new()
    {
        T group = new();
        group.Deserialize(document);
        return group;
    }
}
