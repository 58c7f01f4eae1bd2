/*
 * Drives the test procedures with written or simulated responses and checks the steps they
 * present, the thresholds they estimate and the status they end with. Track links a procedure to
 * parameters whose values are its step numbers; its Begin initializes the procedure first and then
 * registers the parameters. Answer submits written responses and returns the steps that follow,
 * while tests with a SimulatedListener submit to the procedure themselves until it is done. One
 * procedure can serve several runs, since a new Track or another Begin starts it afresh. Deadline
 * and LimitedValue stand for a test duration and for the limits of a device.
 */
using Quarl.Host;
using Quarl.Parameters.Algorithms.AdaptiveScan;
using Quarl.Parameters.Algorithms.BlockwiseStaircase;
using Quarl.Parameters.Exceptions;

namespace Quarl.Parameters.Tests;

/// <summary>Responses are written as + and -; steps are those that the procedure presents next.</summary>
public class ProcedureTests
{
    /// <summary>
    /// Five reversals have to come before the steps shrink from 3 to 1. The property makes a new
    /// group at each call, so no two staircases share one.
    /// </summary>
    private static Staircase2Stage LargeThenSmallSteps =>
        new() { Stage1Reversals = 5, Stage1StepsUp = 3, Stage1StepsDown = 3, Stage2StepsUp = 1, Stage2StepsDown = 1 };

    /// <summary>
    /// Three hits in a row add 1 to the step number, which is harder, and two misses in a row take
    /// off 2. In the first row six hits lead to step 2, where two misses turn the run: one
    /// reversal, and its step is the threshold. In the last row the miss restarts the count, so the
    /// step comes only after the three hits that follow it. Without a reversal the threshold is the
    /// step reached last.
    /// </summary>
    [Theory]
    [InlineData("+++ +++ --", "0 0 1 1 1 2 2 0", 1, 2)]
    // Misses before the first step down look for a level that is heard: no reversal.
    [InlineData("-- --", "0 -2 -2 -4", 0, -4)]
    [InlineData("++-+ ++", "0 0 0 0 0 1", 0, 1)]
    public void A_simple_staircase_steps_after_runs(string responses, string steps, int reversals, double threshold)
    {
        Track run = new(Sample.Complete<SimpleStaircaseAlgorithm>());

        Assert.Equal(steps, run.Answer(responses));
        Assert.Equal(reversals, (int)run.Procedure.GetTrialMetaData()["Reversals"]!);
        Assert.Equal(threshold, run.Threshold);
    }

    [Fact]
    public void Blocks_are_counted_and_change_nothing()
    {
        // The rule counts blocks as if they were trials: a Value of 2 ends the run after the
        // second block, even though nothing in that block was correct.
        var blocks = Sample.Complete<ListenBlockAlgorithm>(algorithm => algorithm.TerminationRule = Sample.Complete<Algorithms.SimpleStaircase.TrialCountTermination>(rule => rule.Value = 2));
        blocks.Initialize();
        // The result is the share of correct responses, here 3 of 4.
        Assert.Equal(0.75, blocks.SubmitBlockResults(4, 3));
        Assert.False(blocks.IsDone());
        blocks.SubmitBlockResults(4, 0);
        Assert.True(blocks.IsDone());
        Assert.Equal(2, (int)blocks.GetTrialMetaData()["Trial"]!);
    }

    [Fact]
    public void A_step_that_cant_be_taken_counts_as_a_reversal_each_time()
    {
        // The second miss asks for step -2, which lies beyond the easiest step 0. The run of
        // misses isn't cleared by a refused step, so the third and fourth miss ask again: 3
        // reversals from 4 responses.
        Track run = new(Sample.Complete<SimpleStaircaseAlgorithm>(), easiest: 0);

        Assert.Equal("0 0 0 0", run.Answer("----"));
        Assert.Equal(3, (int)run.Procedure.GetTrialMetaData()["Reversals"]!);
        Assert.Equal(0, run.Threshold);
    }

    [Fact]
    public void Only_turns_of_the_last_stage_count()
    {
        // One response is enough for a step in either direction, so each change between hit and
        // miss is a turn.
        Track run = new(Sample.Complete<StagedStaircaseAlgorithm>(staircase =>
        {
            (staircase.CorrectToStepDown, staircase.WrongToStepUp) = (1, 1);
            staircase.StaircaseValues = new Staircase2Stage
            {
                Stage1Reversals = 2,
                Stage1StepsUp = 3,
                Stage1StepsDown = 3,
                Stage2StepsUp = 1,
                Stage2StepsDown = 1,
            };
        }));

        // Hits lead from 0 to 6, a miss turns the run at 6 and a hit turns it at 3. These two
        // reversals end the first stage, and steps of 1 follow: turns at 6 and 5, whose mean is
        // 5.5. The turns at 6 and 3 of the first stage are left out.
        Assert.Equal("3 6 3 6 5 6", run.Answer("++-+-+"));
        Assert.Equal(5.5, run.Threshold);
        ((StagedStaircaseAlgorithm)run.Procedure).LastCorrectTrialIsReversal = true;
        // The last hit came at step 5, which is already counted as a turn, so the setting must not
        // count it twice.
        Assert.Equal(5.5, run.Threshold);
        // This hit is given at step 6 and goes on in the same direction. It is no turn, but the
        // setting now adds its step to the mean.
        Assert.Equal("7", run.Answer("+"));
        Assert.Equal((6 + 5 + 6) / 3.0, run.Threshold);
    }

    /// <summary>
    /// A hit adds 2 to the step number and a miss takes off 1 once something was heard. In the
    /// second row nothing is heard at first: the first miss goes 4 steps easier, the next two 2
    /// each, and the hit comes back by 2, from -8 to -6.
    /// </summary>
    [Theory]
    // Heard at once: down by 2, then up by 1 until one step has 2 of 3.
    [InlineData("+---+-+-+", "2 1 0 -1 1 0 2 1 3", 0, 0)]
    [InlineData("---+", "-4 -6 -8 -6", 0, 0)]
    public void The_hearing_test_descends_on_every_response(string responses, string steps, double threshold, int status)
    {
        Track run = new(Sample.Complete<ModifiedHughsonWestlakeAlgorithm>());

        Assert.Equal(steps, run.Answer(responses));
        Assert.Equal((threshold, status), (run.Threshold, ((ModifiedHughsonWestlakeAlgorithm)run.Procedure).StatusCode));
    }

    [Fact]
    public void The_hearing_test_tells_why_it_ended()
    {
        var procedure = Sample.Complete<ModifiedHughsonWestlakeAlgorithm>(test => test.EngagementMonitoring = new LapseMonitoring { Value = 8 });
        // The narrow range lets the search run into both limits: the easiest step is one away from
        // the start, the hardest 20.
        Track run = new(procedure, easiest: -1, hardest: 20);

        // The first miss would lead to -4, past the easiest step -1, so the step stays at 0. A
        // second miss there ends the test with status 1.
        Assert.Equal("0 0", run.Answer("--"));
        Assert.Equal((true, 1, 0.0), (procedure.IsDone(), procedure.StatusCode, run.Threshold));

        // Beginning again has to clear the trials and the status of the run before, as the
        // procedure is the same object.
        run.Begin();
        // Ten hits lead to step 20. Two more hits there, with no harder step left, end the test
        // with status -1.
        Assert.Equal("2 4 6 8 10 12 14 16 18 20 20 20", run.Answer("++++++++++++"));
        Assert.Equal((true, -1, 20.0), (procedure.IsDone(), procedure.StatusCode, run.Threshold));

        // A miss that still leaves half the responses is a threshold, also where no step up is left.
        run = new(procedure, easiest: 0);
        // These values are set after the Track has begun the procedure, and still hold for the
        // trials to come.
        procedure.MaxTrialsAtLimits = 1;
        (procedure.MinimumThresholdTrials, procedure.StepsDown) = (2, 1);
        // Step 0 receives a hit, a hit and at last a miss. That miss finds no easier step, but 2
        // of 3 responses there are hits, so the result is a threshold with status 0 and not status
        // 1.
        Assert.Equal("1 0 1 0 0", run.Answer("+-+--"));
        Assert.Equal((true, 0, 0.0), (procedure.IsDone(), procedure.StatusCode, run.Threshold));

        run.Begin();
        // Leaving on request ends the test at once, before a single trial, with a status of its
        // own.
        procedure.LapseAbort(breakRequested: true);
        Assert.Equal((true, 3), (procedure.IsDone(), procedure.StatusCode));
    }

    [Fact]
    public void A_scan_narrows_where_performance_falls_to_chance()
    {
        // The guess rate of 0 makes chance performance mean no hits at all.
        Track run = new(Sample.Complete<AdaptiveScanAlgorithm>(), guessRate: 0);

        // Steps of 4 are passed from 0 to 20 and missed at 24, 28 and 32. That puts the threshold
        // at 24. The next scan begins 10 below it, at 14, and goes in steps of 2, as the two hits
        // at the end show.
        Assert.Equal("4 8 12 16 20 24 28 32 14", run.Answer("++++++---"));
        Assert.Equal(24, run.Threshold);
        Assert.Equal("16 18", run.Answer("++"));
    }

    /// <summary>
    /// From 14 in steps of 4 the scan would come to 34, but 32 is the hardest step. Clamp presents
    /// 32 instead, Repeat stays at 30, the last step that fitted, and Truncate ends the scan there,
    /// so that a new one begins at 24.
    /// </summary>
    [Theory]
    [InlineData("Clamp", "18 22 26 30 32 32 32 32 32 32")]
    [InlineData("Repeat", "18 22 26 30 30 30 30 30 30 30")]
    [InlineData("Truncate", "18 22 26 30 24")]
    public void A_scan_beyond_the_range_is_mended(string behavior, string steps)
    {
        var procedure = Sample.Complete<AdaptiveScanAlgorithm>(scan =>
        {
            var property = typeof(AdaptiveScanAlgorithm).GetProperty(nameof(scan.OutOfBoundsBehavior))!;
            // The type is found by its title among the choices of the property. Build then puts a
            // new group of that type into the property, with the scan as its parent.
            PropertyGroupExtensions.Build(property.FindMatchingSelectionType(behavior)!, scan, property);
            scan.MaximumSlideDistance = 14;
        });
        Track run = new(procedure, hardest: 32, guessRate: 0);
        // The first scan, passed whole, slides 14 steps on.
        while (run.Answer("+") != "14")
        {
        }

        // One hit for each expected step, so that both sides have the same length.
        Assert.Equal(steps, run.Answer(new string('+', steps.Split(' ').Length)));
    }

    [Fact]
    public void Constant_stimuli_present_each_combination_equally_often()
    {
        var procedure = Sample.Complete<ConstantStimulusAlgorithm>(constant =>
        {
            constant.StimDimensions = new ConstantStim2Dim { Dim1Steps = 5, Dim2Steps = 4 };
            constant.Tracks = 3;
        });
        Track run = new(procedure);
        List<(int, int)> presented = [];
        // The step is noted before its response is submitted, because submitting moves on to the
        // next trial. The count is therefore 1 at the first response, and each fourth response is
        // a miss.
        for (; !procedure.IsDone(); procedure.SubmitTrialResult(presented.Count % 4 != 0)) presented.Add((run.Steps[0], run.Steps[1]));

        // The 5 by 4 combinations in 3 tracks take 60 trials, and the run has two such rounds.
        // Within the first one each combination comes 3 times.
        Assert.Equal(120, presented.Count);
        Assert.All(presented.Take(60).CountBy(set => set), set => Assert.Equal(3, set.Value));
        // Each step of the first dimension has 120 / 5 = 24 trials, and each of the second 120 / 4
        // = 30. With a guess rate of 0.5, a share of 0.75 correct means that half the steps were
        // really heard: 2.5 of 5 and 2 of 4.
        Assert.Equal([24L, 30L], new[] { 0, 1 }.Select(procedure.GetOrthogonalCount));
        // 90 of 120 correct, half of the rest by luck.
        Assert.Equal([2.5, 2.0], new[] { 0, 1 }.Select(source => procedure.EstimateThresholdStep(source)!.Value));

        // These dimensions have about 10 to the power of 16 combinations, far beyond an int. The
        // procedure must refuse them before it plans any trials.
        procedure.StimDimensions = new ConstantStim4Dim { Dim1Steps = 9999, Dim2Steps = 9999, Dim3Steps = 9999, Dim4Steps = 9999 };
        Assert.Throws<ParameterizedCompositionException>(() => procedure.Initialize(0.5));
    }

    [Fact]
    public void Constant_stimuli_refuse_steps_that_a_parameter_lacks()
    {
        var assessment = Sample.WithTones("Tone");
        // Both choices are built in place, with parent and property, since FindFault has to get
        // from the algorithm to the level that it leads. BuildPartialPropertyGroup then fills the
        // rest, and only after that is there a controlled parameter to link to its source.
        var constant = (ConstantStimulusAlgorithm)PropertyGroupExtensions.Build(
            typeof(ConstantStimulusAlgorithm), assessment.Task, typeof(DigitSequenceTask).GetProperty("Algorithm")!);
        PropertyGroupExtensions.Build(typeof(ControlledLevel), assessment.Tones[0], typeof(Tone).GetProperty("Level")!);
        assessment.BuildPartialPropertyGroup();
        assessment.Templates.LeadFromOnlySource(assessment.GetAll<IControlled>().Single());

        // The level goes from 50 dB down to -20 in steps of 2 dB.
        constant.StimDimensions = new ConstantStim1Dim { Dim1Steps = 36 };
        // The way of 70 dB in steps of 2 dB gives 35 steps and the value at the start, so 36
        // values are just enough.
        Assert.Null(constant.FindFault());
        constant.StimDimensions = new ConstantStim1Dim { Dim1Steps = 40 };
        Assert.Contains("\"Tone - Level\" has a value for 36 of the 40 steps of Dimension 1.", constant.FindFault()!.Message);

        // What a variable supplies is known only once the run begins.
        assessment.GetAll<SimpleDoubleLinearSteps>().Single().MinimumKey = "lowest";
        Assert.Null(constant.FindFault());
        constant.Initialize(0.5);
        Assert.Throws<ParameterizedCompositionException>(assessment.Templates.Initialize);
    }

    /// <summary>
    /// A scale of 1 never makes the steps smaller, so a stop at the smallest step is never reached.
    /// With 0.9 that step is reached, but it ends the test only while NarrowingTermination is on.
    /// In the last row both ways are closed, and the rule on the total number of scans ends the
    /// test instead.
    /// </summary>
    [Theory]
    [InlineData(1, true, false, "a \"Scale\" of 1")]
    [InlineData(0.9, false, false, "\"Stop At Max Narrowing\" is off")]
    [InlineData(0.9, true, false, null)]
    [InlineData(1, false, true, null)]
    public void A_scan_that_nothing_ends_is_refused(double scale, bool stopsAtLast, bool stopsAnyway, string? reason)
    {
        var scan = Sample.Complete<AdaptiveScanAlgorithm>(scan =>
        {
            scan.NarrowingBehavior = new ScalarNarrowBehavior { Value = scale };
            scan.NarrowingTermination = stopsAtLast;
            if (stopsAnyway) scan.StoppingRule = new TotalScansStoppingRule();
        });
        if (reason is null) Assert.Null(scan.FindFault());
        else Assert.Contains($"The test never ends, since {reason}", scan.FindFault()!.Message);
    }

    [Fact]
    public void A_blockwise_staircase_steps_between_blocks()
    {
        // A block has 2 steps in 2 tracks, hence 4 trials. One error or none makes the next block
        // harder, three or more make it easier, and two leave it as it is.
        var procedure = Sample.Complete<BlockwiseStaircaseAlgorithm>(blocks =>
        {
            (blocks.BlockSteps, blocks.BlockTracks, blocks.ShuffleBlockTrials) = (2, 2, false);
            blocks.StepSpecification = new ErrorCountStepSpecification { StepDownErrorCount = 1, StepUpErrorCount = 3 };
        });
        Track run = new(procedure);

        // The blocks have 1, 2 and 3 errors: the first leads from 0 to 1, the second stays there,
        // and the third goes 2 steps easier, to -1. The step changes with the fourth response of a
        // block and not within it.
        Assert.Equal("0 0 0 1 1 1 1 1 1 1 1 -1", run.Answer("+++- ++-- ---+"));
        // Source 1 is the step within the block. Without shuffling a block presents 0 0 1 1; as
        // the step is read after each response, the list starts with the second trial and ends
        // with the first of the next block. Four hits here bring the total to 3 + 2 + 1 + 4 = 10.
        Assert.Equal([0, 1, 1, 0], Enumerable.Range(0, 4).Select(_ => { run.Answer("+"); return run.Steps[1]; }));
        Assert.Equal(0, procedure.EstimateThresholdStep(0));
        // 10 of 16 correct on two steps.
        Assert.Equal((10 - 8) / (0.5 * 8), procedure.EstimateThresholdStep(1));
    }

    [Fact]
    public void A_block_comes_as_near_to_each_step_as_the_device_can()
    {
        // Steps 3 and 4 ask for the values 3 and 4, but the device ends at 2.5 and gives that for
        // both.
        Assert.Equal([0, 1, 2, 2.5, 2.5], Present(new SimpleDoubleLinearSteps { Maximum = 10, BaseStepSize = 1, DecreaseParameter = false }));
        ScriptedDoubleSteps script = new()
        {
            Script = """
                List<double> values = new List<double>() { 0.5, 1.5, 9.0 };
                void Initialize() { }
                double GetValue(int stepNumber) { return values[stepNumber]; }
                bool CouldStepTo(int stepNumber) { return stepNumber >= 0 && stepNumber < 3; }
                double CalculateThreshold(double stepValue) { return stepValue; }
                """,
        };
        script.Initialize(new());
        // The script offers 9.0 for step 2, which the device cuts to 2.5. It refuses steps 3 and
        // 4, and the value stays where it was.
        Assert.Equal([0.5, 1.5, 2.5, 2.5, 2.5], Present(script));

        static double[] Present(ISimpleDoubleStepTemplate steps)
        {
            LimitedValue value = new(0, 2.5);
            // Source 1 leads the value through the block; source 0, the staircase between the
            // blocks, has no parameter in this test.
            ControlledDoubleParameterTemplate template = new(value) { ControllerParameter = 1 };
            template.StepTemplate = steps;
            // Assigning the template doesn't replace this call: the steps are wired by hand here,
            // so their parent has to be set before Initialize.
            steps.SetParent(template);
            template.Initialize();
            var blocks = Sample.Complete<BlockwiseStaircaseAlgorithm>(blocks => blocks.ShuffleBlockTrials = false);
            blocks.Initialize(0.5);
            blocks.RegisterControlledParameters([template]);
            return [.. Enumerable.Range(0, 5).Select(_ =>
            {
                // The value must be read before the response, which already sets the value of the
                // next trial.
                var presented = value.GetValue();
                blocks.SubmitTrialResult(true);
                return presented;
            })];
        }
    }

    /// <summary>A game may be over before its search. Somebody hears the first 5 of 10 steps.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(7)]
    [InlineData(13)]
    [InlineData(20)]
    public void Constant_stimuli_reckon_with_the_trials_that_came(int trials)
    {
        using HeadlessHost host = new();
        var constant = Sample.Complete<ConstantStimulusAlgorithm>();
        // With the threshold at 4.5 and a small spread, steps 0 to 4 are heard and the later ones
        // are guessed at 1 in 32.
        SimulatedListener listener = new(4.5, Spread: 0.1, GuessRate: 1 / 32.0, LapseRate: 0, Chance.Shared);
        // The query is lazy, so the 1000 runs take place inside Average. A run that is cut short
        // has met a random part of the steps and scatters; the mean alone is held to 5, within
        // 0.2. Without any trial the estimate is 0.
        var thresholds = Enumerable.Range(0, 1000).Select(_ =>
        {
            Track run = new(constant, guessRate: listener.GuessRate);
            for (var trial = 0; trial < trials; trial++) constant.SubmitTrialResult(listener.Respond(run.Steps[0]));
            return run.Threshold;
        });
        Assert.Equal(trials == 0 ? 0 : 5, thresholds.Average(), 0.2);
    }

    [Fact]
    public void A_progressive_run_ignores_the_responses()
    {
        Track run = new(Sample.Complete<ProgressiveAlgorithm>());

        // Ten steps get two trials each. The steps are read after the responses, so 0 appears once
        // and the last response already leads to 10. As all 10 steps were passed, 10 is also the
        // threshold.
        Assert.Equal("0 1 1 2 2 3 3 4 4 5 5 6 6 7 7 8 8 9 9 10", run.Answer(new string('+', 20)));
        Assert.True(run.Procedure.IsDone());
        Assert.Equal(10, run.Threshold);
    }

    [Fact]
    public void Collections_average_the_picks()
    {
        var collection = Sample.Complete<ExpandingCollectionAlgorithm>();
        // Two picks that lie 2 apart are enough, and their mean is the result.
        Assert.Equal(6, Pick(collection, 5, 7));
        Assert.Equal((true, false), (collection.IsDone(), collection.Expanded));
        // Picks that lie 3 apart leave the collection open. With two more it is done, and the mean
        // is taken over all four: 26 / 4 = 6.5.
        Pick(collection, 5, 8);
        Assert.False(collection.IsDone());
        Assert.Equal(6.5, Pick(collection, 5, 8, 6, 7));
        Assert.Equal((true, true), (collection.IsDone(), collection.Expanded));

        // A count of 0 is passed before the first pick.
        Assert.True(new FixedCollectionAlgorithm { Trials = 0 }.IsDone());

        static double Pick(IResponseCollectionAlgorithm collection, params int[] picks)
        {
            // The same collection serves three times, so the picks of the time before have to be
            // cleared, or they would enter the mean.
            collection.Initialize();
            Array.ForEach(picks, collection.SubmitTrialResult);
            return collection.GetOutputStepValue();
        }
    }

    [Fact]
    public void Only_sources_that_exist_have_names()
    {
        Assert.Equal("Block Parameter", new BlockwiseStaircaseAlgorithm().GetSourcePathDisplayName(1));
        Assert.Equal(
            "Unexpected Source index: 0",
            Assert.Throws<ParameterizedCompositionException>(() => new FixedPresentationAlgorithm().GetSourcePathDisplayName(0)).Message);
    }

    /// <summary>There are ten steps towards easy, and thirty towards hard.</summary>
    [Theory]
    [InlineData(-100.0, RunStatus.AtEasiest, "Even the highest value was too hard: the threshold is there or above.")]
    [InlineData(10.0, RunStatus.Found, "The threshold was found.")]
    [InlineData(100.0, RunStatus.AtHardest, "The search came to the lowest value: the threshold is there or below, or nearer to it than the steps can tell.")]
    public void Every_search_tells_whether_the_threshold_may_lie_beyond_its_steps(double ability, RunStatus status, string text)
    {
        using HeadlessHost host = new();
        // The cast gives the list its element type, since the procedures share an interface but
        // not a class.
        foreach (var procedure in (IBinaryOutcomeAlgorithm[])
        [
            Sample.Complete<SimpleStaircaseAlgorithm>(), Sample.Complete<StagedStaircaseAlgorithm>(), Sample.Complete<AdaptiveScanAlgorithm>(),
            Sample.Complete<ProgressiveAlgorithm>(progressive => progressive.Steps = 20),
            Sample.Complete<ConstantStimulusAlgorithm>(constant => constant.StimDimensions = new ConstantStim1Dim { Dim1Steps = 20 }),
            Sample.Complete<BlockwiseStaircaseAlgorithm>(blocks => blocks.TerminationRule = new BlockCountTermination { Value = 60 }),
        ])
        {
            // A sentence of 32 is guessed now and then.
            SimulatedListener listener = new(ability, Spread: 0.5, GuessRate: 1 / 32.0, LapseRate: 0, new Random(1));
            // The values fall as the steps get harder, from 10 at step -10 to -30 at step 30. The
            // listener is asked about the step number, so the loop turns the sign back. This is
            // also why the texts call the easiest end the highest value.
            Track run = new(procedure, easiest: -10, hardest: 30, listener.GuessRate, isFalling: true);
            while (!procedure.IsDone()) procedure.SubmitTrialResult(listener.Respond(-run.Steps[0]));
            var outcome = procedure.GetOutcomeMetaData();
            Assert.Equal($"{(int)status} {text}", $"{outcome["StatusCode"]} {outcome["Status"]}");
        }
    }

    /// <summary>A start may come from an earlier result, or go beyond what the headphones reach.</summary>
    [Theory]
    [InlineData(10, 60, 35, RunStatus.Found)]
    [InlineData(15, 60, 20, RunStatus.Found)]
    [InlineData(10, 60, 100, RunStatus.AtHardest)]
    [InlineData(10, 60, -100, RunStatus.AtEasiest)]
    [InlineData(-60, -10, -35, RunStatus.Found)]
    [InlineData(-60, -10, 100, RunStatus.AtHardest)]
    [InlineData(-60, -10, -100, RunStatus.AtEasiest)]
    public void A_search_that_begins_beyond_what_can_be_presented_comes_back(int easiest, int hardest, double ability, RunStatus status)
    {
        using HeadlessHost host = new();
        // Both ranges leave out step 0, where these searches begin: one lies wholly on the harder
        // side, the other wholly on the easier side.
        foreach (var procedure in (IBinaryOutcomeAlgorithm[])
        [
            Sample.Complete<SimpleStaircaseAlgorithm>(), Sample.Complete<StagedStaircaseAlgorithm>(), Sample.Complete<AdaptiveScanAlgorithm>(),
            Sample.Complete<ModifiedHughsonWestlakeAlgorithm>(),
            Sample.Complete<BlockwiseStaircaseAlgorithm>(blocks => blocks.TerminationRule = new BlockCountTermination { Value = 60 }),
        ])
        {
            // A new generator with the same seed for each procedure keeps its run the same,
            // whatever stands before it in the list.
            SimulatedListener listener = new(ability, Spread: 0.5, GuessRate: 1 / 32.0, LapseRate: 0, new Random(1));
            Track run = new(procedure, easiest, hardest, listener.GuessRate);
            while (!procedure.IsDone()) procedure.SubmitTrialResult(listener.Respond(run.Steps[0]));
            Assert.Equal((int)status, (int)procedure.GetOutcomeMetaData()["StatusCode"]!);
            // An estimate may lie past the limit that stopped it, so both sides are cut to the
            // range first. An ability of 100 with 60 as the hardest step thus compares 60 with 60,
            // within a tolerance of 1 step.
            Assert.Equal(Math.Clamp(ability, easiest, hardest), Math.Clamp(run.Threshold, easiest, hardest), 1.0);
        }
    }

    /// <summary>Most of these runs end on the way to a threshold that lies far from their first step.</summary>
    [Theory]
    [InlineData(5)]
    [InlineData(10)]
    [InlineData(20)]
    [InlineData(40)]
    public void A_threshold_is_found_only_when_the_search_was_done(int trials)
    {
        using HeadlessHost host = new();
        // One rule object is shared by the staircases and the scan. That works because the
        // procedures run one after the other and each run sets TrialsLeft anew.
        Deadline deadline = new();
        Assert.All((IBinaryOutcomeAlgorithm[])
        [
            Sample.Complete<SimpleStaircaseAlgorithm>(staircase => staircase.TerminationRule = deadline),
            Sample.Complete<StagedStaircaseAlgorithm>(staircase => (staircase.TerminationRule, staircase.StaircaseValues) = (deadline, LargeThenSmallSteps)),
            Sample.Complete<BlockwiseStaircaseAlgorithm>(staircase => staircase.TerminationRule = deadline),
            Sample.Complete<AdaptiveScanAlgorithm>(scan => scan.StoppingRule = deadline),
            Sample.Complete<ModifiedHughsonWestlakeAlgorithm>(),
            Sample.Complete<ProgressiveAlgorithm>(progressive => (progressive.Tracks, progressive.Steps) = (1, trials)),
            Sample.Complete<ConstantStimulusAlgorithm>(constant => (constant.Repetitions, constant.StimDimensions) = (1, new ConstantStim1Dim { Dim1Steps = trials })),
        ], procedure =>
        {
            // Both counts go over the 400 runs of one procedure, 100 for each of the four
            // abilities.
            var (found, wrong) = (0, 0);
            foreach (var ability in (int[])[-30, -10, 10, 30])
            {
                SimulatedListener listener = new(ability, Spread: 1, GuessRate: 0, LapseRate: 0, Chance.Shared);
                for (var run = 0; run < 100; run++)
                {
                    Track track = new(procedure, guessRate: 0);
                    // The loop itself counts the trials down, so the rule inside a procedure sees
                    // the same number. Procedures without this rule are cut off by the first part
                    // of the condition.
                    for (deadline.TrialsLeft = trials; deadline.TrialsLeft > 0 && !procedure.IsDone(); deadline.TrialsLeft--)
                    {
                        procedure.SubmitTrialResult(listener.Respond(track.Steps[0]));
                    }
                    // Other states make no claim about a threshold, so they count neither as found
                    // nor as wrong.
                    if ((int)procedure.GetOutcomeMetaData()["StatusCode"]! != (int)RunStatus.Found) continue;
                    found++;
                    if (Math.Abs(track.Threshold - ability) > 4) wrong++;
                }
            }
            // Of 200 thresholds found, 10 may be more than 4 steps off. A procedure that finds
            // none passes, since it has claimed nothing.
            Assert.True(wrong <= 0.05 * found, $"{wrong} of {found} thresholds are wrong.");
        });
    }

    /// <summary>
    /// Going one way without a turn is no arrival, whether by hits or by misses. Two misses after
    /// nine hits turn the run, and that counts as found. Fifteen hits after them leave that place
    /// behind, and the result is open again.
    /// </summary>
    [Theory]
    [InlineData("+++ +++ +++", RunStatus.Unfinished)]
    [InlineData("+++ +++ +++ --", RunStatus.Found)]
    // A lapse far from the threshold makes a turn, too.
    [InlineData("+++ +++ +++ -- +++ +++ +++ +++ +++", RunStatus.Unfinished)]
    [InlineData("-- -- --", RunStatus.Unfinished)]
    [InlineData("-- -- -- +++", RunStatus.Found)]
    public void A_staircase_has_arrived_where_it_turns_and_stays(string responses, RunStatus status)
    {
        // A Deadline left at 0 says at once that the time is over, so the status depends on the
        // course of the steps alone.
        foreach (var staircase in (IBinaryOutcomeAlgorithm[])
        [
            Sample.Complete<SimpleStaircaseAlgorithm>(staircase => staircase.TerminationRule = new Deadline()),
            // Its steps are still large, but they lead to the same place.
            Sample.Complete<StagedStaircaseAlgorithm>(staircase => (staircase.TerminationRule, staircase.StaircaseValues) = (new Deadline(), LargeThenSmallSteps)),
        ])
        {
            // Answer doesn't ask whether the run is done, so the whole row is submitted in spite
            // of the rule.
            new Track(staircase).Answer(responses);
            Assert.Equal((int)status, (int)staircase.GetOutcomeMetaData()["StatusCode"]!);
        }
    }

    /// <summary>Of 20 steps, the device presents 5 to 14. Whoever has their threshold near a limit passes some of the trials there.</summary>
    [Theory]
    [InlineData(4, RunStatus.AtEasiest)]
    [InlineData(6, RunStatus.Found)]
    [InlineData(13, RunStatus.Found)]
    [InlineData(15, RunStatus.AtHardest)]
    public void Planned_trials_tell_the_limit_of_the_device_from_a_threshold(double ability, RunStatus status)
    {
        using HeadlessHost host = new();
        foreach (var procedure in (IBinaryOutcomeAlgorithm[])
        [
            Sample.Complete<ProgressiveAlgorithm>(progressive => progressive.Steps = 20),
            Sample.Complete<ConstantStimulusAlgorithm>(constant => constant.StimDimensions = new ConstantStim1Dim { Dim1Steps = 20 }),
        ])
        {
            // The guess rate of 0 means that hits at the easiest value come from the spread of the
            // listener and not from luck.
            SimulatedListener listener = new(ability, Spread: 0.5, GuessRate: 0, LapseRate: 0, Chance.Shared);
            // Steps below 5 are presented as 5 and steps above 14 as 14. Steps of the Track reads
            // the presented value, so the listener responds to what the device gives and not to
            // the planned step.
            Track run = new(procedure, guessRate: 0, value: new LimitedValue(5, 14));
            while (!procedure.IsDone()) procedure.SubmitTrialResult(listener.Respond(run.Steps[0]));
            Assert.Equal((int)status, (int)procedure.GetOutcomeMetaData()["StatusCode"]!);
        }
    }

    [Fact]
    public void A_staircase_that_stays_at_its_easiest_step_has_found_nothing()
    {
        // The first miss leads from 0 to -3, the easiest step, and later misses there are refused
        // but count as reversals, which brings the small steps of the second stage. The one row of
        // three hits near the end leads to -2, and the next miss leads back.
        var staircase = Sample.Complete<StagedStaircaseAlgorithm>(staged =>
        {
            staged.WrongToStepUp = 1;
            staged.StaircaseValues = LargeThenSmallSteps;
        });
        // Somebody guesses. The only turn is a step away from the easiest one.
        Assert.EndsWith("-3 -2 -3 -3 -3 -3", new Track(staircase, easiest: -3).Answer("--+--+-+-++-+---+++--+-"));
        Assert.Equal((true, 1), (staircase.IsDone(), (int)staircase.GetOutcomeMetaData()["StatusCode"]!));
    }

    [Fact]
    public void Equal_trials_have_no_threshold_to_tell_of()
    {
        var progressive = Sample.Complete<ProgressiveAlgorithm>();
        // No parameter follows the steps, so all trials are alike and there is nothing that a
        // status could describe.
        progressive.RegisterControlledParameters([]);
        progressive.Initialize(0.5);
        while (!progressive.IsDone()) progressive.SubmitTrialResult(false);
        Assert.Empty(progressive.GetOutcomeMetaData());
    }

    [Fact]
    public void Whoever_leaves_has_no_threshold_unless_it_was_found_before()
    {
        var staircase = Sample.Complete<SimpleStaircaseAlgorithm>();
        Track run = new(staircase);
        // Two steps harder and one turn: the rule for the end isn't met yet, so the run counts as
        // unfinished.
        run.Answer("+++ +++ --");
        Assert.Equal(5, (int)staircase.GetOutcomeMetaData()["StatusCode"]!);
        // An unfinished run still passes its estimate on as measured. Breaking off is what
        // withdraws it.
        Assert.True(run.IsMeasured);
        staircase.BreakOff();
        Assert.Equal(4, (int)staircase.GetOutcomeMetaData()["StatusCode"]!);
        Assert.False(run.IsMeasured);

        // The same procedure starts over, which also has to clear the mark of having been broken
        // off.
        run.Begin();
        while (!staircase.IsDone()) run.Answer("+++ --");
        // The search was over before this call, so its result stands: status 0, and the parameter
        // stays measured.
        staircase.BreakOff();
        Assert.Equal(0, (int)staircase.GetOutcomeMetaData()["StatusCode"]!);
        Assert.True(run.IsMeasured);
    }

    /// <summary>A test duration that is over after so many trials.</summary>
    private sealed class Deadline : StimulusPropertyGroup, ITerminationRule, Algorithms.SimpleStaircase.ITerminationRule, Algorithms.AdaptiveScan.IStoppingRule
    {
        /// <summary>
        /// Starts at 0, which means that the time is over. A test that wants trials first has to
        /// set it before each run.
        /// </summary>
        public int TrialsLeft { get; set; }

        /// <summary>
        /// The three methods serve rules with different parameters. They ignore the counts they are
        /// given and look at TrialsLeft alone.
        /// </summary>
        public bool IsDone(int trials, int blocks, int reversals) => TrialsLeft <= 0;

        public bool IsDone(int trials, int reversals) => TrialsLeft <= 0;

        public bool IsDone(int totalScans) => TrialsLeft <= 0;
    }

    private sealed class LimitedValue(double lowest, double highest) : ControlledSimpleDoubleProperty
    {
        /// <summary>
        /// Gives the nearest value within the limits: with 0 to 2.5, a request for 9 yields 2.5.
        /// </summary>
        protected override double FindPresentable(double value) => Math.Clamp(value, lowest, highest);
    }

    /// <summary>A procedure whose sources each lead one parameter with the step number as its value.</summary>
    private sealed class Track
    {
        private readonly double guessRate;
        /// <summary>
        /// The index is the number of the source, here as in templates.
        /// </summary>
        private readonly ControlledSimpleDoubleProperty[] values;
        private readonly ControlledParameterTemplate[] templates;

        /// <param name="isFalling">Whether the values are the negative step numbers.</param>
        /// <param name="value">What the first source leads.</param>
        public Track(
            IBinaryOutcomeAlgorithm procedure, int easiest = -1000, int hardest = 1000, double guessRate = 0.5, bool isFalling = false,
            ControlledSimpleDoubleProperty? value = null)
        {
            Procedure = procedure;
            this.guessRate = guessRate;
            // A value given by the caller takes the place of source 0 only; further sources get a
            // ControlledLevel of their own.
            values = [.. Enumerable.Range(0, ((IControlSource)procedure).GetSourceCount()).Select(source => source == 0 && value is not null ? value : new ControlledLevel())];
            // A step size of 1 makes the value equal to the step number. When falling, the limits
            // change places and signs: steps -10 to 30 become the values 10 down to -30.
            templates = [.. values.Select((value, index) => new ControlledDoubleParameterTemplate(value)
            {
                ControllerParameter = index,
                StepTemplate = new SimpleDoubleLinearSteps
                {
                    Minimum = isFalling ? -hardest : easiest, Maximum = isFalling ? -easiest : hardest, BaseStepSize = 1, DecreaseParameter = isFalling,
                },
            })];
            Begin();
        }

        public IBinaryOutcomeAlgorithm Procedure { get; }

        /// <summary>
        /// Reads what is presented now, one number per source. The cast cuts off fractions, so
        /// limits given to a Track should be whole numbers.
        /// </summary>
        public int[] Steps => [.. values.Select(value => (int)value.GetValue())];

        /// <summary>
        /// Looks at source 0 alone, and throws if the procedure has no estimate for it.
        /// </summary>
        public double Threshold => ((AlgorithmBase)Procedure).EstimateThresholdStep(0)!.Value;

        public bool IsMeasured
        {
            // The context is thrown away. The call is made for what it does to the templates, and
            // has to come before IsMeasured is read.
            get
            {
                ((IControlSource)Procedure).PopulateScriptContext(new());
                return templates[0].IsMeasured;
            }
        }

        public void Begin()
        {
            // The procedure gets its guess rate and a fresh state first; the parameters are
            // registered after that and take their values from the new run.
            Procedure.Initialize(guessRate);
            ((IControlSource)Procedure).RegisterControlledParameters(templates);
        }

        /// <summary>
        /// Spaces only group the responses for the reader. The step is read after each response, so
        /// the result has one entry per response and leaves out the step of the first trial.
        /// </summary>
        public string Answer(string responses) => string.Join(' ', responses.Where(response => response != ' ').Select(response =>
        {
            Procedure.SubmitTrialResult(response == '+');
            return Steps[0];
        }));
    }
}
