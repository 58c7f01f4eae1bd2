/*
 * Tests assessments as data, without playing them in a battery: how they are read, written and run
 * by a procedure, and how some parts draw their random values. Detection is the document that
 * several tests parse through Read, some after changing a type in it. The procedure test takes the
 * place of the task's panel, building sounds and handing in answers itself. Tests of random parts
 * seed them first, so that their draws repeat.
 */
using System.Text.Json.Nodes;
using Brisel.Stimuli;
using Brisel.Shell;
using Brisel.Tests;
using Quarl.Audio;
using Quarl.Parameters;
using Quarl.Parameters.Exceptions;
using Quarl.Scripting;
using static Brisel.Tests.Assessments;

namespace Brisel.Tasks.Psychoacoustic.Tests;

public class AssessmentTests : HostedTests
{
    /// <summary>A file as an editor writes it, for a tone whose level a procedure controls.</summary>
    private const string Detection = """
        {
          "Type": "Custom", "Name": "Detection", "Description": "",
          "Task Configuration": {
            "Type": "YesNoTask", "PresentationText": "", "Instructions": "Did you hear it?", "HideButtons": true, "TrialCount": "trials",
            "Intertrial Interval": { "Type": "Fixed", "Value": 700 },
            "Catch Trials": { "Type": "Off" }, "Timeout": { "Type": "Disabled" },
            "Algorithm": { "Type": "ModifiedHughsonWestlake" }
          },
          "Stimuli": {
            "Type": "Default", "Transforms": { "Type": "Default" },
            "Stimuli": [{
              "Type": "Pulsed Puretone", "ItemTitle": "Tone", "ApplyToTargetInterval": true, "ApplyToStandardInterval": false,
              "Transforms": { "Type": "Default", "Transforms": [{
                "Type": "Level Regulator", "ItemTitle": "Level", "ApplyToTargetInterval": true, "ApplyToStandardInterval": true,
                "Stimulus Level": { "Type": "Controlled" }
              }] }
            }]
          },
          "Templates": [{
            "Type": "Stimulus Level", "Threshold": "threshold",
            "Step Template": { "Type": "Linear", "BaseValue": 30, "Min": -10, "Max": 90, "DecreaseParameter": true, "BaseStepSize": 5 },
            "Path": "Stimuli.*Tone.Transforms.*Level.Stimulus Level", "Controller": "Task Configuration.Algorithm", "ControllerParameter": 0
          }],
          "Version": 4
        }
        """;

    /// <summary>
    /// Runs once before the first test of the class, so that the yes-no task is on offer by the
    /// time a test needs it.
    /// </summary>
    static AssessmentTests() => StageKinds.Offer(HearingTask.Of<YesNoTask, YesNoPanel>());

    [Fact]
    public void A_procedure_finds_the_level_that_is_just_heard()
    {
        var variables = new GlobalRuntimeContext();
        var assessment = Read(Detection).Clone();
        var renderer = assessment.StimulusCollection.ConstructSound(1);
        var task = Assert.IsAssignableFrom<IYesNoTask>(assessment.TaskConfiguration);
        var procedure = task.Algorithm;
        procedure.Initialize(0);
        // The procedure is initialized before the assessment. After this call the level that the
        // template controls stands at its base value of 30.
        assessment.InitializeAssessment();
        Assert.Equal(["Level - Stimulus Level: 30"], assessment.Templates.DescribeParameters());

        var trials = 0;
        for (; !procedure.IsDone(); trials++)
        {
            // The set is built again in each round, so that the sound has the level the procedure
            // chose after the last answer.
            renderer.BuildSet(true);
            // Levels move in steps of 5 from 30, so 40 is not heard and 45 is. That makes 45 the
            // threshold expected below, not 42.
            procedure.SubmitTrialResult(renderer.Listen(0).LevelAt(AudioChannel.Left) > 42);
        }
        // No panel counts the trials here, so the test enters the number itself. In the document
        // TrialCount is "trials", the name of the variable that receives it.
        task.TrialCount = trials;

        // PopulateOutputs does two things: it returns the thresholds for the log and it writes the
        // variables that the document names, which the next assertion reads.
        Assert.Equal(
            """[{"Parameter":"Stimulus Level","Threshold":"45","Unit":"dB SPL","Path":"Stimuli.*Tone.Transforms.*Level.Stimulus Level"}]""",
            assessment.PopulateOutputs(variables).ToJsonString());
        Assert.Equal((45.0, trials), (variables.GetRawValue("threshold"), variables.GetRawValue("trials")));
        Assert.Equal(
            "Stimuli.*Tone.Transforms.*Level.Stimulus Level", (string?)assessment.GetLoggedParameters()["Target"]![0]!["Path"]);
        assessment.Templates.Unlink();
    }

    [Fact]
    public void Files_keep_their_form()
    {
        var stored = Read(Detection).Serialize();
        // The order of the members is part of the form. "Testing Features" and "Stage Precursor"
        // are written although the document has neither, and its "Version" is not among the
        // members written.
        Assert.Equal(
            ["Type", "Name", "Description", "Task Configuration", "Testing Features", "Stimuli", "Stage Precursor", "Templates"],
            stored.Select(member => member.Key));
        // DeepEquals overlooks the order of members, so this checks only that nothing is lost or
        // changed when a stored file is read and stored again.
        Assert.True(JsonNode.DeepEquals(stored, Read(stored.ToJsonString()).Serialize()));
        Assert.Equal(
            """{"Type":"Default","DisplayParams":false,"DisplayFeedback":true,"NoTransition":false}""",
            stored["Testing Features"]!.ToJsonString());
        // An assessment without templates still writes an empty list, while one without stimuli
        // leaves their list out.
        Assert.Equal("[]", New().Serialize()["Templates"]!.ToJsonString());
        Assert.Equal("""{"Type":"Default","Transforms":{"Type":"Default"}}""", New().Serialize()["Stimuli"]!.ToJsonString());
    }

    /// <summary>What this version doesn't have, in each place of an assessment.</summary>
    [Theory]
    [InlineData("\"Pulsed Puretone\"", "Glide", "Glide")]
    [InlineData("\"Level Regulator\"", "Echo", "Echo")]
    [InlineData("\"Level Regulator\"", "", "a part without a type")]
    [InlineData("\"Controlled\"", "Telepathic", "Telepathic")]
    [InlineData("\"YesNoTask\"", "Telepathy", "Telepathy")]
    [InlineData("\"Linear\"", "Quadratic", "Quadratic")]
    public void Kinds_of_another_version_are_kept_but_never_left_out_of_a_run(string known, string other, string named)
    {
        // The quotes belong to the search text, so a whole value is replaced and not a piece of a
        // longer one.
        var document = Detection.Replace(known, $"\"{other}\"");
        var assessment = Read(document);

        var stored = assessment.Serialize();

        Assert.Contains($"\"{other}\"", stored.ToJsonString());
        Assert.Equal("Stimuli.*Tone.Transforms.*Level.Stimulus Level", (string?)stored["Templates"]![0]!["Path"]);
        // The unknown kind survives reading and storing, and the refusal comes when the sound is
        // constructed. That holds even where the unknown part is the task or the step template and
        // not a stimulus. An empty type has no name to give, so the message describes it.
        var refusal = Assert.Throws<ParameterizedCompositionException>(() => assessment.StimulusCollection.ConstructSound());
        Assert.Equal($"Not available in this version: {named}", refusal.Message);
    }

    [Fact]
    public void Catch_trials_come_after_a_few_others()
    {
        var task = Complete<YesNoTask>();
        ((CatchTrialsOn)task.CatchTrialScheme).Seed(1);
        // In 200 draws each number from 4 to 8 has to turn up and no other may.
        Assert.Equal([4, 5, 6, 7, 8], Enumerable.Range(0, 200).Select(_ => task.CatchTrialScheme.GetNextCatchTrial()).Distinct().Order());
    }

    [Theory]
    [InlineData(IntervalDistribution.Linear, 6)]
    [InlineData(IntervalDistribution.Exponential, 4.47)]
    public void Open_intervals_wait_for_an_unforeseeable_time(IntervalDistribution distribution, double median)
    {
        var task = Complete<OpenIntervalTask>();
        var interval = (RovingPreStimulusInterval)task.PreStimulusInterval;
        interval.IntervalDistribution = distribution;
        interval.Seed(1);

        // Sorting an odd number of waits puts the median exactly at index 1000, with 1000 on
        // either side, and the shortest and longest at the ends.
        double[] waits = [.. Enumerable.Range(0, 2001).Select(_ => interval.GetDuration()).Order()];

        Assert.InRange(waits[0], 2, 2.1);
        Assert.InRange(waits[^1], 9.9, 10);
        // Between 2 and 10 s an even spread has its middle at (2 + 10) / 2 = 6. The exponential
        // one has it at the root of 2 * 10, about 4.47, so short waits are more frequent.
        Assert.Equal(median, waits[1000], 0.3);
    }

    [Fact]
    public void A_block_of_swipes_has_one_direction()
    {
        var task = Complete<REABX>();
        // Both names stand for the same object, so the direction chosen on the task further down
        // is seen through the interface.
        IREABXTask asked = task;
        Assert.Equal((0.25, 0.5, 5, SwipeTargetDirection.Right), (
            asked.InterStimulusInterval, asked.MinimumStimulusInterval, asked.TargetsPerBlock, asked.SwipeTargetDirection));

        var direction = task.Choose<RandomSwipeDirection>("SwipeDirection", random => random.Orientation = SwipeOrientation.UpDown);
        direction.Seed(1);
        var drawn = Enumerable.Range(0, 50).Select(_ =>
        {
            direction.InitiatePhase(GenerationPhase.Task);
            // Reads the direction twice on purpose. It may change when a phase is initiated but
            // not from one reading to the next, or a block would ask for two directions.
            return (asked.SwipeTargetDirection, asked.SwipeTargetDirection);
        }).ToArray();
        Assert.All(drawn, pair => Assert.Equal(pair.Item1, pair.Item2));
        // Over 50 phases both directions of UpDown have to appear, and neither Left nor Right.
        Assert.Equal([SwipeTargetDirection.Up, SwipeTargetDirection.Down], drawn.Select(pair => pair.Item1).Distinct().Order());
    }

    private static AssessmentInfo Read(string document) => new(JsonNode.Parse(document)!.AsObject(), standard: true);
}
