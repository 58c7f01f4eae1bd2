/*
 * Checks the marks that an assessment's FindFaults gives for a search against what simulated
 * listeners reach with the same settings. A test passes a delegate from Use or Blocks, which
 * installs and adjusts a procedure, to Led, which builds an assessment whose one controlled level
 * follows that procedure. FindMark then returns the message of the first fault, and Run plays
 * trials until the procedure is done or a limit is met. Tests assert that both agree, so a change
 * to a rule for marks or to a procedure can break them from either side. Run draws from the shared
 * random generator and leaves its count in trials, which the next run overwrites.
 */
using Quarl.Host;
using Quarl.Parameters.Algorithms.AdaptiveScan;
using Quarl.Parameters.Algorithms.BlockwiseStaircase;
using ReversalCountTermination = Quarl.Parameters.Algorithms.SimpleStaircase.ReversalCountTermination;
using TrialCountTermination = Quarl.Parameters.Algorithms.SimpleStaircase.TrialCountTermination;

namespace Quarl.Parameters.Tests;

/// <summary>What the desk marks can find nothing, and what it doesn't mark can: simulated listeners show both.</summary>
public sealed class SearchTests : IDisposable
{
    private readonly HeadlessHost host = new();
    /// <summary>
    /// The seed is fixed, and xUnit makes an instance of the class for each test case, so a case
    /// draws the same numbers whichever others run before it.
    /// </summary>
    private readonly Random random = new(1);

    /// <summary>How many the latest run had.</summary>
    private int trials;

    /// <summary>
    /// Holds delegates rather than assessments, so that a test can apply one search to a new
    /// assessment for each range it tries.
    /// </summary>
    public static TheoryData<string, Action<Assessment>> Searches => new()
    {
        { "simple", Use<SimpleStaircaseAlgorithm>() },
        { "simple, equal steps", Use<SimpleStaircaseAlgorithm>(staircase => staircase.StepsUp = 1) },
        { "staged", Use<StagedStaircaseAlgorithm>() },
        { "clinical", Use<ModifiedHughsonWestlakeAlgorithm>(guessRate: 0) },
        { "scan", Use<AdaptiveScanAlgorithm>() },
        { "blocks", Use<BlockwiseStaircaseAlgorithm>(blocks => blocks.TerminationRule = new BlockCountTermination { Value = 40 }) },
    };

    public void Dispose() => host.Dispose();

    /// <summary>With one step less, nobody's threshold would be found, and with one more somebody's is.</summary>
    [Theory]
    [MemberData(nameof(Searches))]
    public void A_value_needs_as_many_steps_as_the_search_takes(string name, Action<Assessment> choose)
    {
        // The steps start at 0 and have 1 dB, so the two loops go through 25 ranges, from the
        // single value 0 up to the nine values from -4 to 4.
        for (var easiest = 0; easiest >= -4; easiest--)
        {
            for (var hardest = 0; hardest <= 4; hardest++)
            {
                var assessment = Led(choose, easiest, hardest);
                var isFound = false;
                // One run that finds a threshold proves that the range suffices, so the loop stops
                // there. Only 300 runs without one count as proof that none can be found.
                for (var run = 0; run < 300 && !isFound; run++)
                {
                    // The ability is drawn evenly from the range itself: for -2 to 3, a draw of
                    // 0.5 gives an ability of 0.5.
                    isFound = Run(assessment, ability: easiest + (hardest - easiest) * random.NextDouble()) == RunStatus.Found;
                }
                // "is" binds tighter than "==", so this compares isFound with whether there is no
                // mark. It fails for a mark on a range that works as well as for a missing mark on
                // one that doesn't.
                Assert.True(isFound == FindMark(assessment) is null, $"{name}, {easiest} to {hardest}: {isFound}, {FindMark(assessment)}");
            }
        }
    }

    /// <summary>The first trial has 0 dB, which is beyond the limits, and each step 1 dB more.</summary>
    [Theory]
    [InlineData(5, 25, false)]
    [InlineData(5.2, 5.8, true)]
    public void A_start_beyond_the_limits_needs_steps_between_them(double minimum, double maximum, bool isMarked)
    {
        // From 5 to 25 there are 21 whole values to step on, and the ability of 15 is among them.
        // Between 5.2 and 5.8 there is none, as steps of 1 dB from 0 pass from 5 to 6.
        var assessment = Led(Use<SimpleStaircaseAlgorithm>(), minimum, maximum);
        Assert.Equal(isMarked, FindMark(assessment) is not null);
        Assert.Equal(isMarked, Run(assessment, ability: 15) != RunStatus.Found);
    }

    /// <summary>
    /// Each row has a name for the failure message, the search, the hardest level, which also
    /// decides the easiest one, and whether a mark is due. Most come in pairs on both sides of a
    /// border: 31 steps cover all the levels from 0 to 30, and 15 don't.
    /// </summary>
    public static TheoryData<string, Action<Assessment>, int, bool> Settings => new()
    {
        { "scans of 1", Use<AdaptiveScanAlgorithm>(scan => scan.Steps = 1), 60, true },
        { "scans of 2", Use<AdaptiveScanAlgorithm>(scan => scan.Steps = 2), 60, false },
        { "scans that stay", Use<AdaptiveScanAlgorithm>(scan => scan.MaximumSlideDistance = 0), 60, true },
        { "scans that move", Use<AdaptiveScanAlgorithm>(scan => scan.MaximumSlideDistance = 1), 60, false },
        { "scans that stay, of all steps", Use<AdaptiveScanAlgorithm>(scan => (scan.MaximumSlideDistance, scan.Steps) = (0, 31)), 30, false },
        { "scans that stay, of half the steps", Use<AdaptiveScanAlgorithm>(scan => (scan.MaximumSlideDistance, scan.Steps) = (0, 15)), 30, true },
        { "harder after 1 error or less, easier after 6 of 5", Blocks(1, 6), 60, true },
        { "easier after 5 of 5", Blocks(1, 5, guessRate: 0), 60, false },
        { "easier after 0", Blocks(1, 0), 60, true },
        { "easier after 1", Blocks(1, 1), 60, false },
        { "harder after -1", Blocks(-1, 3), 60, true },
        { "harder after 0", Blocks(0, 3), 60, false },
        { "easier after all errors", Blocks(new ErrorRateStepSpecification { StepDownErrorThreshold = 0.2, StepUpErrorThreshold = 1 }, guessRate: 0), 60, false },
        { "easier without an error", Blocks(new ErrorRateStepSpecification { StepDownErrorThreshold = 0.2, StepUpErrorThreshold = 0 }), 60, true },
    };

    /// <summary>
    /// Three abilities with 20 runs each make 60 runs. Chance moves single runs, so the test asks
    /// for fewer than 30 good ones with a mark and more than 45 without, and the gap between keeps
    /// the two outcomes apart.
    /// </summary>
    [Theory]
    [MemberData(nameof(Settings))]
    public void Settings_with_which_no_threshold_is_found_are_marked(string name, Action<Assessment> choose, int hardest, bool isMarked)
    {
        // A scan that stays begins at the easiest step.
        var assessment = Led(choose, hardest == 30 ? 0 : -20, hardest);
        // The name stands on both sides only so that a failure shows which row it was.
        Assert.Equal((name, isMarked), (name, FindMark(assessment) is not null));
        var found = 0;
        foreach (var ability in (int[])[15, 20, 29])
        {
            for (var run = 0; run < 20; run++)
            {
                var status = Run(assessment, ability, mostTrials: 5000);
                // The estimate is a step number. As Led starts at 0 dB and a step has 1 dB here,
                // it can be compared with the ability as it is.
                var threshold = ((AlgorithmBase)((DigitSequenceTask)assessment.Task).Algorithm).EstimateThresholdStep(0)!.Value;
                // An estimate beyond the hardest level counts as that level. With an ability of 29
                // and a limit of 30, an estimate of 36 is taken as 30, which is 1 dB off and good,
                // while 36 itself would be 7 off.
                if (status != RunStatus.Unfinished && Math.Abs(Math.Min(threshold, hardest) - ability) < 5) found++;
            }
        }
        Assert.True(isMarked ? found < 30 : found > 45, $"{found} of 60");
    }

    /// <summary>After so many answers of somebody who only guesses, the value is easier, or the search is marked.</summary>
    [Theory]
    [InlineData(1, 1, 1, 1, 0.5, true)]
    [InlineData(1, 1, 2, 1, 0.5, false)]
    [InlineData(1, 2, 2, 1, 0.5, true)]
    [InlineData(1, 2, 3, 1, 0.5, true)]
    [InlineData(1, 2, 4, 1, 0.5, false)]
    [InlineData(2, 1, 1, 1, 0.5, false)]
    [InlineData(2, 1, 1, 3, 0.5, true)]
    [InlineData(2, 1, 1, 2, 0.5, false)]
    [InlineData(2, 2, 1, 1, 0.5, true)]
    [InlineData(3, 2, 2, 1, 0.5, false)]
    [InlineData(1, 1, 1, 1, 0.25, false)]
    [InlineData(1, 2, 1, 1, 0.25, false)]
    [InlineData(1, 3, 1, 1, 0.25, true)]
    public void Guesses_make_no_staircase_harder(int right, int wrong, int up, int down, double guessRate, bool isMarked)
    {
        // Both kinds of staircase get the same numbers. With 1 right and 1 wrong answer to a step
        // and a guess rate of 0.5, steps of 1 and 1 cancel out, which is marked. With 2 steps up,
        // a trial makes it easier by half a step on average, which isn't.
        foreach (var choose in new[]
        {
            Use<SimpleStaircaseAlgorithm>(staircase =>
            {
                (staircase.CorrectToStepDown, staircase.WrongToStepUp, staircase.StepsUp, staircase.StepsDown) = (right, wrong, up, down);
                // A rule that counts reversals would end the run long before guessing has shown
                // where it leads.
                staircase.TerminationRule = new TrialCountTermination { Value = 10_000 };
            }, guessRate),
            Use<StagedStaircaseAlgorithm>(staircase =>
            {
                (staircase.CorrectToStepDown, staircase.WrongToStepUp) = (right, wrong);
                // Stage 1 takes 5 steps down for 1 up, which leads guesses the wrong way, but it
                // lasts only 2 reversals. Mark and outcome must therefore follow stage 2, which
                // has the steps under test.
                staircase.StaircaseValues = new Staircase2Stage { Stage1Reversals = 2, Stage1StepsUp = 1, Stage1StepsDown = 5, Stage2StepsUp = up, Stage2StepsDown = down };
                staircase.TerminationRule = new TrialCountTermination { Value = 10_000 };
            }, guessRate),
        })
        {
            // Steps of 0.001 dB leave 20,000 of them on either side of the start, so that the
            // limits hardly shape the outcome.
            var assessment = Led(choose, -20, 20, stepSize: 0.001);
            // Only the mark about guessing counts here. Another message, or none, gives false.
            Assert.Equal(isMarked, FindMark(assessment)?.StartsWith("Whoever only guesses") ?? false);
            // At this ability each level is far too hard, so right answers come from the guess
            // rate alone.
            Run(assessment, ability: -1_000_000, mostTrials: 10_000);
            // The border is 350 steps below the start. Where steps of 1 cancel out, 10,000 trials
            // stray by about 100 steps, or 0.1 dB, so -0.35 is rarely passed by chance. A drift of
            // half a step for each trial leads to about -5 dB.
            Assert.Equal(isMarked, assessment.GetAll<ControlledLevel>().Single().GetValue() > -0.35);
        }
    }

    /// <summary>Somebody who is always right shows whether a test ends by itself.</summary>
    [Fact]
    public void Only_a_search_that_may_never_end_needs_something_to_lead()
    {
        Check(Use<ModifiedHughsonWestlakeAlgorithm>(guessRate: 0), isMarked: true);
        Check(Use<AdaptiveScanAlgorithm>(), isMarked: true);
        Check(Use<AdaptiveScanAlgorithm>(scan => scan.StoppingRule = new TotalScansStoppingRule { Value = 4 }), isMarked: false);
        Check(Use<SimpleStaircaseAlgorithm>(), isMarked: true);
        Check(Use<SimpleStaircaseAlgorithm>(staircase => staircase.TerminationRule = new TrialCountTermination { Value = 40 }), isMarked: false);
        Check(Use<StagedStaircaseAlgorithm>(), isMarked: true);
        // The alias at the top gives the short name to the rule of the simple staircase, so that
        // of the blocks needs its namespace.
        Check(Use<BlockwiseStaircaseAlgorithm>(blocks => blocks.TerminationRule = new Algorithms.BlockwiseStaircase.ReversalCountTermination { Value = 12 }), isMarked: true);
        Check(Use<BlockwiseStaircaseAlgorithm>(), isMarked: false);
        Check(Use<ProgressiveAlgorithm>(), isMarked: false);
        Check(Use<FixedPresentationAlgorithm>(), isMarked: false);

        // Unlike Led, this makes no controlled level. Run therefore presents 0, far below the
        // ability of 1000, and without a wrong answer nothing reverses. A rule that waits for
        // reversals is still waiting after the 1000 trials of Run, while one that counts trials,
        // blocks or scans is done.
        void Check(Action<Assessment> choose, bool isMarked)
        {
            var assessment = Sample.WithTones("Tone");
            choose(assessment);
            Assert.Equal(isMarked, FindMark(assessment)?.StartsWith("Nothing gets harder or easier") ?? false);
            Run(assessment, ability: 1000);
            Assert.Equal(isMarked, !((DigitSequenceTask)assessment.Task).Algorithm.IsDone());
        }
    }

    /// <summary>The steps go from 50 dB towards 10, and somebody hears 5 dB.</summary>
    [Theory]
    [InlineData(-20, 65, false, true)]
    [InlineData(10, 65, false, true)]
    [InlineData(10.1, 65, false, false)]
    // Nobody tells a tone from another one of the same level.
    [InlineData(-20, 10, false, false)]
    [InlineData(-20, 65, true, false)]
    public void Steps_that_never_reach_their_end_need_a_limit_before_it(double minimum, double otherLevel, bool countsTrials, bool isMarked)
    {
        var assessment = Led(Use<SimpleStaircaseAlgorithm>(staircase =>
        {
            // 400 trials fit into the 1000 of the loop below, so this rule ends the run although
            // no answer is wrong.
            if (countsTrials) staircase.TerminationRule = new TrialCountTermination { Value = 400 };
        }), -20, 90);
        PropertyGroupExtensions.Build(typeof(Tone), "Other", assessment, assessment.Tones);
        assessment.BuildPartialPropertyGroup();
        ((FixedLevel)assessment.Tones[1].Level).Value = otherLevel;
        var template = (ControlledDoubleParameterTemplate)assessment.Templates.Single();
        // The distance to 10 dB halves with every 2 steps: 50, about 38.3, 30, about 24.1, 20, and
        // so on. A minimum of 10 is thus approached but not passed, while one of 10.1 is met at
        // step 18, where 40 / 2^9 leaves less than 0.1 dB.
        template.StepTemplate = new SimpleDoubleExponentialSteps
        {
            BaseValue = 50, Minimum = minimum, Maximum = 90, ConvergenceValue = 10, DecreaseParameter = true, BaseMajorFactor = 2, StepsPerMajorFactor = 2,
        };

        Assert.Equal(isMarked, FindMark(assessment) is not null);
        var procedure = ((DigitSequenceTask)assessment.Task).Algorithm;
        // Run can't be used here, as its listener finds higher values harder, and these steps get
        // harder downwards.
        procedure.Initialize(0.5);
        assessment.Templates.Initialize();
        for (var trial = 0; trial < 1000 && !procedure.IsDone(); trial++)
        {
            var level = assessment.GetAll<ControlledLevel>().Single().GetValue();
            // With the other tone at 10 dB, the listener is right while the two are more than 1 dB
            // apart, and tosses a coin once they are closer. The wrong guesses bring the reversals
            // that end the run. Otherwise each level above 5 dB is heard, and the steps stay above
            // 10.
            procedure.SubmitTrialResult(otherLevel == 10 ? level - otherLevel > 1 || random.Next(2) == 0 : level > 5);
        }
        Assert.Equal(isMarked, !procedure.IsDone());
    }

    /// <summary>The easiest value is so many steps away, and somebody perceives nothing at all.</summary>
    [Theory]
    [InlineData(0, -300, false)]
    [InlineData(0, -5000, true)]
    [InlineData(1 / 15.0, -5000, true)]
    [InlineData(0.5, -5000, false)]
    public void Whoever_only_gets_easier_trials_comes_to_an_end(double guessRate, int easiest, bool isMarked)
    {
        // With steps of 0.004 dB, 300 of them end at -1.2 dB and 5000 at -20. Within 500 trials
        // only the first can be reached.
        List<Action<Assessment>> searches = [Use<SimpleStaircaseAlgorithm>(guessRate: guessRate), Use<StagedStaircaseAlgorithm>(guessRate: guessRate), Use<AdaptiveScanAlgorithm>(guessRate: guessRate)];
        if (guessRate == 0) searches.Add(Use<ModifiedHughsonWestlakeAlgorithm>(guessRate: 0));
        foreach (var choose in searches)
        {
            var assessment = Led(choose, easiest * 0.004, 0.4, stepSize: 0.004);
            // The last sentence of a message holds the remedy. Splitting at a point with a space
            // leaves the decimal point in -0.4 alone. Without a mark both sides are null.
            Assert.Equal(isMarked ? "Set a Minimum of -0.4, or larger steps." : null, FindMark(assessment)?.Split(". ")[^1]);
            Assert.Equal(isMarked, !Ends());
            if (!isMarked) continue;
            ((SimpleDoubleLinearSteps)((ControlledDoubleParameterTemplate)assessment.Templates.Single()).StepTemplate).Minimum = -0.4;
            // The advice must hold when it is followed: the limit of -0.4 dB is 100 steps away,
            // which removes the mark and lets the same run end.
            Assert.Null(FindMark(assessment));
            Assert.True(Ends());

            // Run initializes the procedure and the templates anew, so the second call doesn't go
            // on from the first.
            bool Ends()
            {
                Run(assessment, ability: -1_000_000, mostTrials: 500);
                return ((DigitSequenceTask)assessment.Task).Algorithm.IsDone();
            }
        }
    }

    /// <summary>
    /// The number is the longest way from 0 to the hardest value, in steps, that goes without a
    /// mark. It depends on how far a search moves at a time, so a change to a procedure's step
    /// sizes may change it.
    /// </summary>
    public static TheoryData<string, Action<Assessment>, int> LongWays => new()
    {
        { "simple", Use<SimpleStaircaseAlgorithm>(), 150 },
        { "simple, large moves", Use<SimpleStaircaseAlgorithm>(staircase => (staircase.StepsDown, staircase.StepsUp) = (2, 3)), 301 },
        { "staged", Use<StagedStaircaseAlgorithm>(staircase => staircase.StaircaseValues = new Staircase2Stage
        {
            Stage1Reversals = 5, Stage1StepsUp = 3, Stage1StepsDown = 3, Stage2StepsUp = 1, Stage2StepsDown = 1,
        }), 452 },
        { "clinical", Use<ModifiedHughsonWestlakeAlgorithm>(guessRate: 0), 301 },
        { "scan", Use<AdaptiveScanAlgorithm>(), 301 },
    };

    /// <summary>The hardest value is as many steps of 0.1 dB away as can be without a mark, and then one more.</summary>
    [Theory]
    [MemberData(nameof(LongWays))]
    public void Small_steps_that_lead_far_are_marked_and_larger_ones_find_each_threshold_sooner(string name, Action<Assessment> choose, int steps)
    {
        Assert.Equal((name, null), (name, FindMark(Led(choose, -10, steps * 0.1, stepSize: 0.1))));
        // For 150 steps this gives 15.1 dB, where 15 dB has just passed without a mark.
        var hardest = (steps + 1) * 0.1;
        var assessment = Led(choose, -10, hardest, stepSize: 0.1);
        // Cuts the number out of a text such as: Set a "Step Size" of 0.4, or more. The wording of
        // the message is thus part of what the test relies on.
        var advised = double.Parse(FindMark(assessment)!.Split("Set a \"Step Size\" of ")[1].Split(',')[0]);
        Run(assessment, 0.9 * hardest);
        // Kept aside, because the runs below overwrite the field.
        var trialsBefore = trials;

        assessment = Led(choose, -10, hardest, advised);
        Assert.Null(FindMark(assessment));
        foreach (var share in (double[])[0.9, 0.5, 0.2])
        {
            Assert.Equal(RunStatus.Found, Run(assessment, share * hardest));
            Assert.InRange(trials, 1, trialsBefore / 2);
            // Steps begin at 0 dB, so the step number times the advised size is the level.
            var threshold = advised * ((AlgorithmBase)((DigitSequenceTask)assessment.Task).Algorithm).EstimateThresholdStep(0)!.Value;
            // The last argument is a tolerance: the estimate may be off by a tenth of the hardest
            // value, which is 1.51 dB of 15.1.
            Assert.Equal(share, threshold / hardest, 0.1);
        }
    }

    /// <summary>Neither goes any farther than the other can.</summary>
    [Fact]
    public void Of_two_values_that_are_led_together_the_shorter_way_counts()
    {
        // Alone, this level has 600 steps to go from 0 to 60 dB, four times what the simple
        // staircase may have without a mark.
        var assessment = Led(Use<SimpleStaircaseAlgorithm>(), -10, 60, stepSize: 0.1);
        Assert.NotNull(FindMark(assessment));
        PropertyGroupExtensions.Build(typeof(Tone), "Other", assessment, assessment.Tones);
        PropertyGroupExtensions.Build(typeof(ControlledLevel), assessment.Tones[1], typeof(Tone).GetProperty(nameof(Tone.Level))!);
        // The new level gets a template of its own, which keeps its default steps of 2 dB
        // downwards. From 20 dB to the minimum of -20 these are only 20 steps, and the same
        // controller leads both.
        var other = (ControlledDoubleParameterTemplate)assessment.Templates.Synchronize()[1];
        (other.Controller, ((SimpleDoubleLinearSteps)other.StepTemplate).BaseValue) = (assessment.Templates[0].Controller, 20);
        Assert.Null(FindMark(assessment));
    }

    /// <summary>The steps go from 0 dB to 60, and each has 0.1 dB. Another tone may be the standard.</summary>
    [Theory]
    [InlineData(15, null)]
    [InlineData(20, "0.4")]
    [InlineData(70, "2")]
    [InlineData(0, null)]
    public void Nothing_is_harder_than_what_the_standards_have(double standard, string? advised)
    {
        // A standard at 15 dB lies 150 steps away, just what LongWays allows this search, and one
        // at 20 dB lies 200 away. One at 70 is beyond the maximum, so the 60 dB of the range
        // remain.
        var assessment = Led(Use<SimpleStaircaseAlgorithm>(), -10, 60, stepSize: 0.1);
        PropertyGroupExtensions.Build(typeof(Tone), "Other", assessment, assessment.Tones);
        assessment.BuildPartialPropertyGroup();
        ((FixedLevel)assessment.Tones[1].Level).Value = standard;
        Assert.Equal(advised is null ? null : $"Set a \"Step Size\" of {advised}, or more.", FindMark(assessment)?.Split(". ")[^1]);
    }

    /// <summary>Of the two stages, the first one takes steps of 3, and ends after 5 reversals.</summary>
    [Theory]
    [InlineData(5, 0, "\"Total Reversal Count\" of 12")]
    [InlineData(6, 0, null)]
    [InlineData(0, 17, "\"Trial Count\" of 54")]
    [InlineData(0, 54, null)]
    public void A_staged_staircase_needs_its_last_stage(int reversals, int trials, string? remedy)
    {
        // Set by the delegate while Led runs, so that the estimates can be read from the same
        // staircase below.
        var staircase = (StagedStaircaseAlgorithm?)null;
        var assessment = Led(Use<StagedStaircaseAlgorithm>(staged =>
        {
            staircase = staged;
            staged.StaircaseValues = new Staircase2Stage { Stage1Reversals = 5, Stage1StepsUp = 3, Stage1StepsDown = 3, Stage2StepsUp = 1, Stage2StepsDown = 1 };
            // A row fills only one of the two counts, and a 0 selects the other rule.
            staged.TerminationRule = reversals > 0 ? new ReversalCountTermination { Value = reversals } : new TrialCountTermination { Value = trials };
        }), -20, 60);
        Assert.Equal(remedy is null ? null : $"Set a {remedy} or more.", FindMark(assessment)?.Split(". ")[^1]);

        var fine = 0;
        for (var run = 0; run < 50; run++)
        {
            Run(assessment, ability: 20);
            // From step 0, steps of 3 reach only multiples of 3, so any other estimate shows that
            // stage 2 took part.
            if (staircase!.EstimateThresholdStep(0) % 3 != 0) fine++;
        }
        // One such run of 50 is enough without a mark. With a mark there must be none.
        Assert.Equal(remedy is null, fine > 0);
    }

    /// <summary>A block has 5 steps. What lies beyond the limits would come as another value.</summary>
    [Theory]
    [InlineData(3, true)]
    [InlineData(4, false)]
    public void A_block_value_needs_a_step_for_each_trial(int hardest, bool isMarked)
    {
        var assessment = Led(Blocks(1, 3), 0, hardest);
        // Counted from 0, so this level follows the second value that the procedure leads.
        assessment.Templates.Single().ControllerParameter = 1;
        Assert.Equal(isMarked, FindMark(assessment) is not null);
        var procedure = ((DigitSequenceTask)assessment.Task).Algorithm;
        procedure.Initialize(0.5);
        assessment.Templates.Initialize();
        HashSet<double> presented = [];
        for (var trial = 0; trial < 5; trial++)
        {
            presented.Add(assessment.GetAll<ControlledLevel>().Single().GetValue());
            procedure.SubmitTrialResult(true);
        }
        // From 0 to 3 dB there are only four values for five trials, so one comes twice and the
        // set stays smaller. Up to 4 dB, each trial has its own.
        Assert.Equal(isMarked, presented.Count < 5);
    }

    /// <summary>
    /// Builds the procedure into the task first and then fills in the parts it still lacks, so that
    /// change finds complete settings and has the last word. The guess rate belongs to the
    /// assessment, where both the check and Run find it.
    /// </summary>
    private static Action<Assessment> Use<T>(Action<T>? change = null, double guessRate = 0.5) where T : IBinaryOutcomeAlgorithm => assessment =>
    {
        var procedure = (T)PropertyGroupExtensions.Build(typeof(T), assessment.Task, typeof(DigitSequenceTask).GetProperty(nameof(DigitSequenceTask.Algorithm))!);
        assessment.BuildPartialPropertyGroup();
        change?.Invoke(procedure);
        assessment.GuessRate = guessRate;
    };

    /// <summary>
    /// A block with at most "down" errors makes the next one harder, and one with at least "up"
    /// errors makes it easier.
    /// </summary>
    private static Action<Assessment> Blocks(int down, int up, double guessRate = 0.5) =>
        Blocks(new ErrorCountStepSpecification { StepDownErrorCount = down, StepUpErrorCount = up }, guessRate);

    /// <summary>
    /// 60 blocks of 5 trials are 300 trials, which fits into the 1000 that Run allows by default.
    /// </summary>
    private static Action<Assessment> Blocks(IStepSpecification specification, double guessRate = 0.5) => Use<BlockwiseStaircaseAlgorithm>(
        blocks => (blocks.StepSpecification, blocks.TerminationRule) = (specification, new BlockCountTermination { Value = 60 }), guessRate);

    /// <summary>
    /// The controlled level must be there before Synchronize, which returns a template for it. As
    /// the steps start at 0 and go upwards, a higher step is a higher and harder level, and step n
    /// has n times stepSize, within the limits.
    /// </summary>
    private static Assessment Led(Action<Assessment> choose, double easiest, double hardest, double stepSize = 1)
    {
        var assessment = Sample.WithTones("Tone");
        PropertyGroupExtensions.Build(typeof(ControlledLevel), assessment.Tones[0], typeof(Tone).GetProperty(nameof(Tone.Level))!);
        choose(assessment);
        var template = (ControlledDoubleParameterTemplate)assessment.Templates.Synchronize()[0];
        template.Controller = "Task Configuration.Algorithm";
        var steps = (SimpleDoubleLinearSteps)template.StepTemplate;
        (steps.BaseValue, steps.BaseStepSize, steps.DecreaseParameter, steps.Minimum, steps.Maximum) = (0, stepSize, false, easiest, hardest);
        return assessment;
    }

    /// <summary>
    /// Returns null without a fault. A fault that doesn't let the assessment run fails the test at
    /// once, as the searches here are all meant to run.
    /// </summary>
    private static string? FindMark(Assessment assessment)
    {
        var fault = assessment.FindFaults().FirstOrDefault();
        Assert.True(fault?.LetsRun ?? true, fault?.Message);
        return fault?.Message;
    }

    /// <summary>
    /// The parts are initialized first, and then each trial reads the level, asks the listener and
    /// submits the answer, which sets the level of the next trial. Stopping at mostTrials isn't an
    /// error: tests look at IsDone or the status afterwards.
    /// </summary>
    private RunStatus Run(Assessment assessment, double ability, int mostTrials = 1000)
    {
        var procedure = ((DigitSequenceTask)assessment.Task).Algorithm;
        SimulatedListener listener = new(ability, Spread: 0.5, assessment.GuessRate, LapseRate: 0, random);
        procedure.Initialize(assessment.GuessRate);
        assessment.Templates.Initialize();
        // Counts in the field rather than in a local variable, so that tests can read the number
        // after the run.
        for (trials = 0; trials < mostTrials && !procedure.IsDone(); trials++)
        {
            // Without a controlled level the listener gets 0.
            procedure.SubmitTrialResult(listener.Respond(assessment.GetAll<ControlledLevel>().FirstOrDefault()?.GetValue() ?? 0));
        }
        // A procedure that reports no status code counts as unfinished.
        var status = (int?)procedure.GetOutcomeMetaData()["StatusCode"];
        // Tests run one assessment many times, and each run links its templates again through
        // Initialize.
        assessment.Templates.Unlink();
        return (RunStatus)(status ?? (int)RunStatus.Unfinished);
    }
}
