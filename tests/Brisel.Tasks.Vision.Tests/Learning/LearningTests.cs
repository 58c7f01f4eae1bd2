/*
 * Plays learning tasks on a test host with a scripted participant, and compares what was shown
 * with what the log says, what the editor remarks and which threshold a staircase reports. New
 * builds an assessment around one kind of task, Play runs it to its end, and TaskHost then gives
 * the records. The participant's Think decides on the key in a trial, so it is set before playing.
 * Tests of faults, limits and variables mostly build an assessment and question it without
 * playing. Calibration is static state: a test that depends on certain degrees per pixel submits
 * and pushes its values first.
 */
using Brisel.Shell;
using Brisel.Testing;
using Brisel.Tests;
using Quarl.Data;
using Quarl.Host;
using Quarl.Parameters.Algorithms.SimpleStaircase;
using Quarl.Parameters;
using Quarl.Scripting;

namespace Brisel.Tasks.Vision.Tests;

public sealed class LearningTests : IDisposable
{
    private readonly TaskHost task = new(StageKind.Of<LocalPLAssessmentStageInfo, PLPanel>());
    private readonly LearningParticipant participant;
    /// <summary>
    /// Set by the participant during Shows, and read after the last of its calls.
    /// </summary>
    private System.Numerics.Vector2 room;
    /// <summary>
    /// Numbers the assessments of a test that plays several, so that each has a log under its own
    /// name.
    /// </summary>
    private int tries;

    /// <summary>
    /// Field initialisers run before this body, so the task host is there for the participant to
    /// use.
    /// </summary>
    public LearningTests() => participant = new(task.Host);

    public void Dispose() => task.Dispose();

    [Fact]
    public void A_staircase_finds_the_contrast_that_somebody_just_sees()
    {
        // Half of what is not guessed is seen at a contrast of 0.04. One step is a tenth of a decade.
        var observer = new SimulatedListener(StepOf(0.04), 0.8, 0.5, 0.01, new(1));
        // The observer counts in steps, where more is harder: a contrast of 0.1 is 10 and one of 1
        // is 0. Its third number is the chance of guessing right, one half with two keys.
        participant.Think = trial =>
        {
            var seen = trial.Patches.Single().Features;
            // The comparison with 0 binds first. An observer who is right gets the key that fits
            // the lean of the patch, and one who is wrong gets the other.
            return observer.Respond(StepOf(seen.Contrast)) == seen.Orientation > 0 ? Key.Left : Key.Right;
        };
        Play<ABTask>(ab => Lead(ab, ab.Choose<ControlledStimulusContrast>("StimulusContrast"), 0.5, 0.001, 1));
        // Going down takes three right answers in a row, so the staircase settles where that
        // happens half of the time: at a chance of 0.5 to the power of 1/3, about 0.79 for one
        // answer. The result may be off by 0.6 of a step.
        Assert.Equal(StepOf(Threshold()), observer.StepWith(Math.Pow(0.5, 1 / 3.0)), 0.6);

        static double StepOf(double contrast) => -10 * Math.Log10(contrast);
    }

    [Fact]
    public void A_staircase_finds_the_smallest_gap_that_somebody_just_sees()
    {
        // Sitting far away makes a pixel small in degrees, so that gaps well below 0.15 degrees
        // can be drawn. Without that the display would end the search near the value to be found.
        // The values count once they are pushed, so the degrees per pixel are read after that.
        VisualCalibration.SubmitTempValues(300, 100);
        VisualCalibration.PushCalibrationValues();
        var perPixel = VisualCalibration.InForce.GetDegreesPerPixel();
        var observer = new SimulatedListener(StepOf(0.15), 0.8, 0.25, 0.01, new(1));
        // In the order of the gap's place in quarter turns: 0 is right, 0.25 up, 0.5 left and 0.75
        // down.
        var keys = new[] { Key.Right, Key.Up, Key.Left, Key.Down };
        participant.Think = trial =>
        {
            // An observer who misses the gap takes the next key, which is wrong for certain. For a
            // gap at 0.75 that is 3 + 1 = 4, which wraps around to the first key.
            var answer = (int)Math.Round(trial.Ring.Gap * 4) + (observer.Respond(StepOf(trial.Ring.Size * perPixel)) ? 0 : 1);
            return keys[answer % 4];
        };
        Play<LandoltCTask>(landolt => Lead(landolt, landolt.Choose<ControlledStimulusSize>("StimulusSize"), 1, 0.01, 2));
        Assert.Equal(StepOf(Threshold()), observer.StepWith(Math.Pow(0.5, 1 / 3.0)), 0.6);

        static double StepOf(double degrees) => -10 * Math.Log10(degrees);
    }

    /// <summary>Whoever is led away from what is hard for them ends at the easiest value, however well they see.</summary>
    [Theory]
    [InlineData("StimulusNoiseContrast", typeof(ControlledStimulusNoiseContrast), 0, 0.5, true)]
    [InlineData("StimulusNoiseContrast", typeof(ControlledStimulusNoiseContrast), 0.3, 0.5, true)]
    [InlineData("SpatialFrequency", typeof(ControlledSpatialFrequency), 2, 7, true)]
    [InlineData("StimulusContrast", typeof(ControlledStimulusContrast), 1, 0.4, false)]
    public void What_gets_easier_after_right_answers_is_marked(string setting, Type kind, double first, double ability, bool isHardWhenHigh)
    {
        // The same setting is tried with both directions of a step after right answers; one of
        // them leads to harder values and the other to easier ones.
        foreach (var isFalling in (bool[])[true, false])
        {
            ControlledValue value = null!;
            var assessment = New<ABTask>(ab =>
            {
                // The kind of value is known only at run time, so it is built by its type and
                // property instead of with the generic Choose.
                value = (ControlledValue)PropertyGroupExtensions.Build(kind, ab, typeof(ABTask).GetProperty(setting)!);
                ab.Choose<StagedStaircaseAlgorithm>("Algorithm", staircase => staircase.Choose<Staircase2Stage>("StaircaseValues"));
            });
            assessment.BuildPartialPropertyGroup();
            assessment.Templates.LeadFromOnlySource(value);
            var template = (ControlledDoubleParameterTemplate)assessment.Templates.Single();
            var steps = (SimpleDoubleLinearSteps)template.StepTemplate;
            (steps.DecreaseParameter, steps.BaseValue) = (isFalling, first);
            // Falling values are a mistake where high ones are hard, and rising values where low
            // ones are. Noise that falls after right answers is marked; contrast that falls is
            // not.
            var isMarked = isFalling == isHardWhenHigh;
            Assert.Equal(
                isMarked ? $"switch \"Decrease Value On Step Down\" {(isFalling ? "off" : "on")}." : null,
                assessment.FindFaults().SingleOrDefault()?.Message.Split(": ")[^1]);

            // The observer expects more to be harder. Contrast is harder when low, so it is
            // negated: an ability of 0.4 becomes -0.4, and a contrast of 0.5, as -0.5, lies on the
            // easy side of it.
            var way = isHardWhenHigh ? 1 : -1;
            var observer = new SimulatedListener(way * ability, ability / 25, 0.5, 0, new(1));
            var procedure = assessment.PLTaskConfiguration.Algorithm;
            // No display is needed: the algorithm gets its answers directly. It has to begin
            // before the first answer, and the threshold is read after the outputs were filled in.
            assessment.Begin(new());
            while (!procedure.IsDone()) procedure.SubmitTrialResult(observer.Respond(way * value.GetValue()));
            assessment.PopulateOutputs(new());
            // A marked staircase gets easier with right answers and harder with wrong ones, so it
            // drifts to the easy end of the range. The other one settles at the ability of the
            // observer.
            var easiest = isHardWhenHigh ? steps.Minimum : steps.Maximum;
            Assert.Equal(isMarked ? easiest : ability, template.Threshold, 1.5 * steps.BaseStepSize);
        }
    }

    [Fact]
    public void Harder_trials_may_give_more_time()
    {
        var assessment = New<ABTask>(ab =>
        {
            ab.Choose<ControlledStimulusContrast>("StimulusContrast");
            ab.Choose<ControlledResponseWindowDuration>("ResponseWindowDuration");
            ab.Choose<StagedStaircaseAlgorithm>("Algorithm");
        });
        // Synchronizing yields the templates for the values chosen above. Both get the same
        // controller, so one algorithm moves contrast and response window together.
        foreach (var template in assessment.Templates.Synchronize())
        {
            template.Controller = "Task Configuration.Algorithm";
            // The window grows while the contrast falls. That is allowed, since the contrast makes
            // the trials harder.
            if (template.ControlledParameter is ControlledResponseWindowDuration)
            {
                ((SimpleDoubleLinearSteps)((ControlledDoubleParameterTemplate)template).StepTemplate).DecreaseParameter = false;
            }
        }
        Assert.Empty(assessment.FindFaults());
    }

    /// <summary>At a desk, most eyes are better than the display. What it can't show is no threshold of theirs.</summary>
    [Fact]
    public void A_staircase_ends_where_the_display_does()
    {
        var keys = new[] { Key.Right, Key.Up, Key.Left, Key.Down };
        // This participant makes no mistakes, so nothing but the limit of the display or of the
        // range can stop the search.
        participant.Think = trial => keys[(int)Math.Round(trial.Ring.Gap * 4)];
        Ends<LandoltCTask, ControlledStimulusSize>("StimulusSize", "0.175 The search came to the lowest value: the threshold is there or below, or nearer to it than the steps can tell.");
        participant.Think = trial => trial.Patches.Single().Features.Orientation > 0 ? Key.Left : Key.Right;
        // Finer stripes are harder, so this search has to climb and ends at the highest value.
        Ends<ABTask, ControlledSpatialFrequency>(
            "SpatialFrequency", "10 The search came to the highest value: the threshold is there or above, or nearer to it than the steps can tell.",
            isHarderBelow: false);
        Ends<ABTask, ControlledPresentationDuration>(
            "PresentationDuration", "16 The search came to the lowest value: the threshold is there or below, or nearer to it than the steps can tell.");

        void Ends<TTask, TValue>(string property, string result, bool isHarderBelow = true) where TTask : PLTask where TValue : IControlled
        {
            var assessment = New<TTask>(task =>
            {
                task.Choose<StagedStaircaseAlgorithm>("Algorithm", staircase => staircase.Choose<Staircase2Stage>("StaircaseValues"));
                task.Choose<TValue>(property);
            });
            assessment.Name = $"Try{tries++}";
            // The template for the chosen value is there after synchronizing, and Single makes
            // sure that nothing else is led.
            var template = (ControlledDoubleParameterTemplate)assessment.Templates.Synchronize().Single();
            template.Controller = "Task Configuration.Algorithm";
            ((SimpleDoubleLinearSteps)template.StepTemplate).DecreaseParameter = isHarderBelow;
            task.Play(participant.Play, new LocalPLAssessmentStageInfo(assessment));
            // Several batteries are played in this test, so the last log is the one of this call.
            var outcome = TaskHost.Logs("BatteryLog")[^1].Single()!;
            Assert.Equal(result, $"{outcome["Thresholds"]![0]!["Threshold"]} {outcome["AdditionalData"]!["Status"]}");
        }
    }

    [Fact]
    public void No_setting_of_any_task_has_a_step_that_would_be_shown_as_another()
    {
        // Goes through the settings of all tasks by reflection, so that a kind of task or value
        // added later is tested without a change here.
        var assessment = New<ABTask>(_ => { });
        var configuration = typeof(PLAssessmentInfo).GetProperty(nameof(PLAssessmentInfo.PLTaskConfiguration))!;
        (Type Task, System.Reflection.PropertyInfo Property, Type Choice)[] settings =
        [
            .. from task in configuration.GetSelectionTypes()
               from property in task.GetProperties()
               from choice in property.GetSelectionTypes()
               where choice.IsAssignableTo(typeof(ControlledSimpleDoubleProperty))
               select (task, property, choice),
        ];
        // Assert.All is content with an empty list. The range makes sure that the search found the
        // settings.
        Assert.InRange(settings.Length, 30, 100);
        Assert.All(settings, setting =>
        {
            // Building a task puts it into the same assessment in place of the one before, which
            // is why a single template is found below.
            var task = (PLTask)PropertyGroupExtensions.Build(setting.Task, assessment, configuration);
            task.BuildPartialPropertyGroup();
            var value = PropertyGroupExtensions.Build(setting.Choice, task, setting.Property);
            var template = (ControlledDoubleParameterTemplate)assessment.Templates.Synchronize().Single();
            // The seven values reach from far too small to far too large for most settings. Those
            // that the template would step to have to come back from the limits unchanged.
            template.Choose<SimpleDoubleListSteps>("StepTemplate", steps => steps.ValueList = "0.001 0.1 0.9 3 9 30 5000");
            template.Initialize();
            foreach (var shown in Enumerable.Range(0, 7).Where(template.CouldStepTo).Select(template.GetValue)) Assert.Equal(shown, task.Limits.GetShown(value, shown));
        });
    }

    [Fact]
    public void What_is_written_down_is_what_was_shown_and_answered()
    {
        // Left and A mean yes and D means no. The null lets one trial pass without an answer.
        Queue<Key?> keys = new([Key.Left, Key.D, null, Key.A]);
        List<LearningParticipant.Sight[]> seen = [];
        participant.Think = trial =>
        {
            // Copied, because the participant clears its list after the answer.
            seen.Add([.. trial.Patches]);
            return keys.Dequeue();
        };
        Play<YesNoTask>(yesNo =>
        {
            Count(yesNo, 4);
            yesNo.Choose<FixedSpatialFrequency>("SpatialFrequency", frequency => frequency.Value = 3);
            yesNo.Choose<AngleGaborSize>("GaborSize", size => size.Value = 1);
            yesNo.Choose<FixedFlankerSeparation>("FlankerSeparation", separation => separation.Value = 4);
        });
        var trials = TaskHost.Records("Try");
        Assert.Equal(
            "Trial Target Response Correct SpatialFrequency Contrast Noise Dither Phase FlankerSpatialFrequency FlankerContrast FlankerSeparation "
            + "FlankerAOrientation FlankerBOrientation FlankerAPhase FlankerBPhase FixationTime PresentationTime ResponseTime FeedbackTime "
            + "Parameters HiddenTime GaborSize Orientation",
            string.Join(' ', trials[0]!.AsObject().Select(field => field.Key)));
        // Two flankers are there in all trials, so a third patch is the target.
        Assert.Equal(seen.Select(patches => patches.Length == 3), trials.Select(trial => (bool)trial!["Target"]!));
        // The trial without an answer is written down as a no.
        Assert.Equal([true, false, false, true], trials.Select(trial => (bool)trial!["Response"]!));
        // A null equals neither true nor false here, so the trial without an answer counts as
        // wrong whether or not there was a target.
        Assert.Equal(
            [.. seen.Zip([true, false, (bool?)null, true], (patches, answer) => patches.Length == 3 == answer)],
            trials.Select(trial => (bool)trial!["Correct"]!));
        Assert.All(trials, trial => Assert.Equal(600, Between(trial!, "FixationTime", "PresentationTime"), 0.01));
        // That is 8 refreshes at 60 Hz, about 133.3 ms.
        Assert.All(trials, trial => Assert.Equal(8000 / 60.0, Between(trial!, "PresentationTime", "HiddenTime"), 0.01));
        // A response time of -1 stands for no answer, which happened once.
        Assert.Equal([-1], trials.Select(trial => (double)trial!["ResponseTime"]!).Where(time => time < 0));
        // The flankers lean as the target does.
        Assert.Equal(seen.Select(patches => patches[0].Features.Orientation), trials.Select(trial => (double)trial!["Orientation"]!));

        var calibration = VisualCalibration.InForce;
        Assert.All(seen, patches =>
        {
            // The standard deviation of a patch is an eighth of it, and half of its stated size.
            Assert.All(patches, patch => Assert.Equal(1, patch.Size / 4 * calibration.GetDegreesPerPixel(), 0.001));
            // A patch of stated size 1 is 4 degrees wide, so at 3 cycles per degree it holds 12.
            Assert.All(patches, patch => Assert.Equal(3 * 4, patch.Features.Cycles, 0.001));
            var flankers = patches.Where(patch => patch.Name == "Flanker").ToArray();
            // The places count from the middle, so flankers on opposite sides at the same distance
            // add up to zero.
            Assert.Equal(default, flankers[0].Place + flankers[1].Place);
            // The separation is set in cycles: 4 cycles at 3 per degree are 1.33 degrees.
            Assert.Equal(4 / 3.0, flankers[0].Place.Length() * calibration.GetDegreesPerPixel(), 0.001);
        });
        var header = TaskHost.Records("BatteryLog").Single()!;
        Assert.Equal("PLAssessment Try Yes/No Task", $"{header["StageType"]} {header["Name"]} {header["TaskType"]}");
        Assert.Empty(task.Host.Problems);
    }

    [Fact]
    public void The_log_tells_how_a_patch_leaned_whose_direction_roves()
    {
        // Think is asked once in a trial, so this list has the order of the log.
        List<double> seen = [];
        participant.Think = trial =>
        {
            seen.Add(trial.Patches.Single().Features.Orientation);
            return Key.Left;
        };
        Play<ABTask>(ab =>
        {
            Count(ab, 3);
            ab.Choose<CustomOrientations>("Orientations").Choose<RovingOrientationCenter>("OrientationCenter");
        });
        Assert.Equal(seen, TaskHost.Records("Try").Select(trial => (double)trial!["Orientation"]!));
    }

    /// <summary>Around an oblique centre, both patches lean to the same side of upright.</summary>
    [Theory]
    [InlineData(0.5)]
    [InlineData(0.75)]
    [InlineData(0)]
    [InlineData(0.25, true)]
    public void Whoever_presses_the_picture_that_looks_like_the_patch_is_right(double centre, bool isDrawn = false)
    {
        participant.Think = trial =>
        {
            var seen = trial.Patches.Single().Features.Orientation;
            // The pictures on the buttons are either lines or patches. GetLean brings both to half
            // turns, dividing the rotation of a line by 180.
            var pictures = task.Host.Find("Answers").Children.Select(button => GetLean(button.Find("Place")!)).ToArray();
            // Leans are compared around the half turn: 0.95 and 0.05 differ by 0.1 and not by 0.9.
            return Differ(seen, pictures[0]) < Differ(seen, pictures[1]) ? Key.Left : Key.Right;
        };
        Play<PeripheryTask>(Turn);
        Play<ABTask>(ab =>
        {
            Turn(ab);
            ab.ResponseType = ResponseType.Line;
        });
        // Both assessments are called "Try", so the logs of both are joined here.
        Assert.All(TaskHost.Logs("Try").SelectMany(trials => trials), trial => Assert.True((bool)trial!["Correct"]!));

        void Turn(PLTask task)
        {
            Count(task, 6);
            var stripes = task.Choose<CustomOrientations>("Orientations");
            stripes.Choose<FixedOrientationDelta>("OrientationDelta", delta => delta.Value = 0.1);
            stripes.Choose<FixedOrientationCenter>("OrientationCenter", always => always.Value = centre);
            if (!isDrawn) return;
            // Replaces the fixed centre by one drawn within 0.05 of it, so the pictures have to
            // follow the value that was drawn.
            stripes.Choose<RovingOrientationCenter>("OrientationCenter", drawn => drawn.GenerationFrequency = GenerationPhase.Task)
                .Choose<LinearRadialRove>("RovingBehavior", range => (range.CentralValue, range.RovingRadius) = (centre, 0.05));
        }

        static double GetLean(Node picture) => picture.Find("Line")?.Rotation / 180 ?? picture.GetAll<Gabor>().Single().Shown!.Value.Orientation;

        // Stripes look the same after half a turn.
        static double Differ(double one, double other) => Math.Abs(Math.IEEERemainder(one - other, 1));
    }

    [Fact]
    public void What_the_display_cannot_show_is_said_where_it_is_set_and_written_down_as_it_was_shown()
    {
        // The square for the stimulus is 19.96 degrees wide, and 13.26 with answers above and below it.
        Shows<YesNoTask, FixedSpatialFrequency>("SpatialFrequency", "SpatialFrequency", 10.99, stripes => stripes.Value = 1000);
        // A cycle is wider than the screen here. The flankers stay on it.
        Shows<YesNoTask, FixedSpatialFrequency>("SpatialFrequency", "FlankerSeparation", 0.00998, stripes => stripes.Value = 0.001, isSaid: false);
        // Half of 19.96: a flanker can be that far from the middle.
        Shows<YesNoTask, FixedFlankerSeparation>("FlankerSeparation", "FlankerSeparation", 9.98, separation => separation.Value = 10);
        // A patch is four times as wide as its stated size, so a quarter of 19.96 is the most that
        // fits.
        Shows<ABTask, AngleGaborSize>("GaborSize", "GaborSize", 4.99, size => size.Value = 30);
        Shows<ABTask, CycleGaborSize>("GaborSize", "GaborSize", 4.99, size => size.Value = 30);
        // Asks for whatever is the largest, so the same limit applies but there is nothing to
        // remark on.
        Shows<ABTask, MaximumGaborSize>("GaborSize", "GaborSize", 4.99, isSaid: false);
        Shows<PeripheryTask, AnglePeripheralEccentricity>("PeripheralEccentricity", "Eccentricity", 7.37, size => size.Value = 30);
        Shows<PeripheryTask, AngleGaborSize>("GaborSize", "GaborSize", 0.625, size => size.Value = 2);
        Shows<LandoltCTask, FixedStimulusSize>("StimulusSize", "Size", 13.26, size => size.Value = 1000);
        Shows<LandoltCTask, FixedStimulusSize>("StimulusSize", "Size", 0.1516, size => size.Value = 0);
        // The size that is set from the start fits and is shown as it is, without a remark.
        Shows<LandoltCTask, FixedStimulusSize>("StimulusSize", "Size", 0.5, isSaid: false);
        // The room that the last of these trials really had is the one that the limits are
        // reckoned from.
        Assert.Equal(StageFrame.GetRoom(task.Host.Engine.Screen), room);
    }

    [Fact]
    public void The_largest_size_that_the_editor_names_can_be_shown()
    {
        AngleGaborSize size = null!;
        New<ABTask>(ab => size = ab.Choose<AngleGaborSize>("GaborSize"));
        // The limit changes with the distance. A limit that was rounded up for the text would
        // itself be too large at some of them.
        for (var distance = 50; distance < 60; distance++)
        {
            VisualCalibration.SubmitTempValues(distance, 96);
            VisualCalibration.PushCalibrationValues();
            // The size has to be too large first, since the limit is read from the remark about
            // it.
            size.Value = 30;
            size.Value = FindMost(size);
            Assert.Null(((IShownSetting)size).FindReservation());
        }
    }

    [Fact]
    public void The_T_has_the_colour_that_is_asked_for_wherever_it_stands()
    {
        // The answer is the same in all trials, so whether it is right depends on the colour of
        // the T alone.
        participant.Think = _ => Key.Left;
        Play<TLTask>(tl => Count(tl, 12));
        var trials = TaskHost.Records("Try");
        Assert.Equal(12, trials.Count);
        Assert.All(trials, trial =>
        {
            var figures = trial!["Stimuli"]!.AsArray();
            var target = figures[(int)trial["TargetPosition"]!]!;
            // The T is the figure with an offset of 0. Response 0 belongs to colour 1, and
            // response 1 to colour 0.
            Assert.Equal((1 - (int)trial["TargetResponse"]!, 0), ((int)target["Color"]!, (int)target["Offset"]!));
            Assert.Equal(4, figures.Count(figure => (int)figure!["Color"]! == 1));
            // These are the figures other than the T; their offset sets them apart from it.
            Assert.Equal(7, figures.Count(figure => (double)figure!["Offset"]! == 0.75));
            Assert.Equal((int)trial["TargetResponse"]! == 0, (bool)trial["Correct"]!);
            Assert.True((double)trial["HiddenTime"]! < (double)trial["MaskTime"]! && (double)trial["MaskTime"]! < (double)trial["MaskHiddenTime"]!);
        });
    }

    [Fact]
    public void A_ring_with_a_single_place_works()
    {
        var tl = New<TLTask>(tl =>
        {
            Count(tl, 3);
            tl.PeripheralTargetLocations = 1;
        });
        task.Begin(new LocalPLAssessmentStageInfo(tl));
        participant.Play();
        // With one place the first figure is the T, so its colour has to fit the response.
        Assert.All(TaskHost.Records("Try"), trial => Assert.Equal(1 - (int)trial!["TargetResponse"]!, (int)trial["Stimuli"]![0]!["Color"]!));
    }

    [Fact]
    public void A_cue_announces_the_opposite_place_if_it_is_to_mislead()
    {
        List<(int Dot, int Patch)> seen = [];
        participant.Think = trial => trial.Patches.Single().Features.Orientation > 0 ? Key.Left : Key.Right;
        var assessment = New<PeripheryTask>(periphery =>
        {
            Count(periphery, 10);
            periphery.Choose<EnabledCue>("CueProperties", cue => cue.VisualCueType = VisualCueType.Incongruent);
        });
        task.Begin(new LocalPLAssessmentStageInfo(assessment));
        // The dot is remembered from the moment it is seen until the patch of the same trial
        // appears.
        int? dot = null;
        participant.PlayUntil(() =>
        {
            var slots = task.Host.Find("Stimulus").Children.Where(child => child.Name == "Slot").ToList();
            if (slots.FindIndex(slot => slot.Find("Dot") is not null) is >= 0 and var lit) dot = lit;
            if (dot is { } announced && participant.Patches is [var patch])
            {
                seen.Add((announced, slots.FindIndex(slot => slot.Position == patch.Place)));
                // Forgotten once it is paired, so that the same patch is not counted again the
                // next time this is asked.
                dot = null;
            }
            // Nine pairs are enough, and the condition is met before the ten trials are over.
            return seen.Count == 9;
        });
        // There are eight places, so the opposite one is four further on: a patch at 6 has its dot
        // at 2.
        Assert.All(seen, trial => Assert.Equal((trial.Patch + 4) % 8, trial.Dot));
    }

    /// <summary>The patch has to appear where the letters say, or the editor tells which places fit them.</summary>
    [Theory]
    [InlineData(2, 0.25, false)]
    [InlineData(2, -1.75, false)]
    [InlineData(2, 0, true)]
    [InlineData(2, -0.75, true)]
    [InlineData(8, 0, true)]
    [InlineData(8, 0.25, true)]
    [InlineData(0, 0, false)]
    public void Letters_that_name_other_places_are_marked_and_run(int places, double angle, bool isMarked)
    {
        // With two places, 0.25 and -1.75 fit the letters: they lie 2 apart, which is a full turn.
        // -0.75 is 1 away from 0.25, half a turn, and is marked. Without places around the middle
        // there is nothing to mark.
        var periphery = Assessments.Complete<PeripheryTask>(task =>
        {
            (task.PeripheralTargetLocations, task.FirstSlotAngle, task.IncludeFovealStimuli) = (places, angle, true);
            task.Choose<ControllableCue>("CueProperties").Choose<FixedVisualCue>("VisualCue", cue => cue.VisualCueType = VisualCueType.Letters);
        });
        Assert.Equal(isMarked, periphery.FindFault() is { LetsRun: true });
        // The same letters in the other kind of cue have to give the same verdict, and a cue left
        // as it is built gives no fault.
        periphery.Choose<EnabledCue>("CueProperties", cue => cue.VisualCueType = VisualCueType.Letters);
        Assert.Equal(isMarked, periphery.FindFault() is { LetsRun: true });
        periphery.Choose<EnabledCue>("CueProperties");
        Assert.Null(periphery.FindFault());
    }

    [Fact]
    public void An_exponential_range_that_begins_at_0_is_a_linear_one()
    {
        // An exponential range can't start from 0, as no factor leads away from it. The draws then
        // have to average 100, the middle of 0 to 200.
        var duration = new RovingBlankDuration { GenerationFrequency = GenerationPhase.Instance };
        duration.Choose<ExponentialRangeRove>("RovingBehavior", range => (range.LowerBound, range.UpperBound) = (0, 200));
        duration.Seed(1);
        // The mean of 2000 even draws from this range strays by about 1.3, so 5 is a wide margin,
        // and the seed makes the draws repeatable.
        Assert.Equal(100, Enumerable.Range(0, 2000).Average(_ => duration.GetValue()), 5.0);
    }

    [Fact]
    public void A_roving_contrast_never_leaves_what_can_be_shown()
    {
        Play<ABTask>(ab =>
        {
            Count(ab, 12);
            var contrast = ab.Choose<RovingStimulusContrast>("StimulusContrast");
            // The range reaches from 0.4 to 1.4, beyond the full contrast of 1.
            contrast.Choose<LinearRadialRove>("RovingBehavior", range => (range.CentralValue, range.RovingRadius) = (0.9, 0.5));
            Assert.Contains("At most 1 can be shown.", ((IShownSetting)contrast).FindReservation());
        });
        double[] contrasts = [.. TaskHost.Records("Try").Select(trial => (double)trial!["Contrast"]!)];
        Assert.All(contrasts, contrast => Assert.InRange(contrast, 0.4, 1));
        // A value of exactly 1 shows that a draw above the limit was cut down to it and written
        // down as shown.
        Assert.Contains(1, contrasts);
    }

    [Theory]
    [InlineData(0, false)]
    [InlineData(0.2, true)]
    public void Noise_takes_drawing_time_only_in_trials_that_have_some(double contrast, bool isDrawn)
    {
        participant.Think = _ =>
        {
            // Looked at while the trial waits for its answer. A zone that exists but does not run
            // takes no part in this.
            Assert.Equal(isDrawn, task.Host.Scenes.GetAll<NoiseZone>().Any(zone => zone.Running));
            return Key.Left;
        };
        Play<PeripheryTask>(periphery =>
        {
            Count(periphery, 1);
            periphery.Choose<FixedStimulusNoiseContrast>("StimulusNoiseContrast", noise => noise.Value = contrast);
        });
    }

    [Fact]
    public void A_window_that_changes_in_the_middle_of_a_trial_changes_no_size()
    {
        List<double> distances = [];
        participant.Think = trial =>
        {
            distances.Add(trial.Patches.Single().Place.Length() * VisualCalibration.InForce.GetDegreesPerPixel());
            // The window changes in the second trial, so the third has to be laid out for the new
            // size.
            if (distances.Count == 2) task.Host.Resize(1800, 900);
            return Key.Left;
        };
        Play<PeripheryTask>(periphery => Count(periphery, 3));
        Assert.All(distances, distance => Assert.Equal(5, distance, 0.01));
        // The field is missing from a trial without interruptions, which counts as 0 here. The
        // resized trial has one.
        Assert.Equal([0, 1, 0], TaskHost.Records("Try").Select(trial => (int?)trial!["Interruptions"] ?? 0));
    }

    [Fact]
    public void Patches_that_cover_the_one_to_be_seen_are_marked_until_they_are_moved_or_smaller()
    {
        var assessment = New<YesNoTask>(_ => { });
        var yesNo = (YesNoTask)assessment.PLTaskConfiguration;
        var stage = new LocalPLAssessmentStageInfo(assessment);
        // Faults are kept by stage; a stage without one is missing from the result, which is why
        // the later checks expect it to be empty.
        var fault = BatteryCheck.FindFaults("", [stage])[stage];
        Assert.True(fault.LetsRun);
        Assert.Contains("Set a \"Flanker Separation\" of 5 or more, or a \"Gabor Size\" of 1° or less.", fault.Message);

        yesNo.Choose<AngleGaborSize>("GaborSize", size => size.Value = 1);
        Assert.Empty(BatteryCheck.FindFaults("", [stage]));
        // Brings the large patches back, so that the separation alone has to remove the fault.
        yesNo.Choose<MaximumGaborSize>("GaborSize");
        yesNo.Choose<FixedFlankerSeparation>("FlankerSeparation", separation => separation.Value = 5);
        Assert.Empty(BatteryCheck.FindFaults("", [stage]));

        // Fine stripes would have to be farther away than can be set.
        yesNo.Choose<FixedSpatialFrequency>("SpatialFrequency", frequency => frequency.Value = 4);
        // Five cycles at 4 per degree are 1.25 degrees, and that is the largest size at which the
        // patches stay apart.
        Assert.Contains("Set a \"Gabor Size\" of 1.25° or less.", BatteryCheck.FindFaults("", [stage])[stage].Message);
    }

    [Fact]
    public void What_nobody_could_tell_apart_is_said_before_anybody_has_to()
    {
        const string alike = "Both answers look alike.";
        // Without a turn from the centre, both answers are the same picture.
        Assert.StartsWith(alike, FindFault<PeripheryTask>(Turn(0)));
        // Half a unit to either side makes the two 1 apart. That is half a turn, after which
        // stripes look the same.
        Assert.StartsWith(alike, FindFault<ABTask>(Turn(0.5)));
        Assert.Equal("", FindFault<ABTask>(Turn(0.1)));
        // There they say whether there was anything.
        Assert.DoesNotContain(alike, FindFault<YesNoTask>(Turn(0)));
        Assert.Contains("Offset must be at least 0.01", FindFault<TLTask>(ShowOnlyT));
        // The others stand on their heads.
        Assert.Equal("", FindFault<TLTask>(figures =>
        {
            ShowOnlyT(figures);
            figures.Choose<NoRotation>("TRotation");
        }));

        static void ShowOnlyT(PLTask figures) => figures.Choose<FixedTOffset>("TOffset", offset => offset.Value = 0);

        // An action for any PLTask can stand in for one of a certain kind, so the same change
        // serves three tasks.
        static Action<PLTask> Turn(double delta) => task => task.Choose<CustomOrientations>("Orientations", stripes =>
            stripes.Choose<FixedOrientationDelta>("OrientationDelta", value => value.Value = delta));

        // Gives an empty text if there is no fault, so that the absence of one can be compared
        // like a message.
        static string FindFault<T>(Action<T> change) where T : PLTask =>
            BatteryCheck.FindFaults("", [new LocalPLAssessmentStageInfo(New(change))]).Values.SingleOrDefault()?.Message ?? "";
    }

    /// <summary>A running study may have such values, as the 0 of whoever has skipped a stage.</summary>
    [Theory]
    [InlineData("PresentationDuration", typeof(FixedPresentationDuration), 0, null)]
    [InlineData("PresentationDuration", typeof(FixedPresentationDuration), double.NaN, "Duration must be a number, but the variable \"found\" makes it NaN.")]
    [InlineData("ResponseWindowDuration", typeof(FixedResponseWindowDuration), 0, "Duration must be at least 100, but the variable \"found\" makes it 0.")]
    [InlineData("TOffset", typeof(FixedTOffset), -0.5, null)]
    [InlineData("TOffset", typeof(FixedTOffset), 0, "Offset must be at least 0.01, but it is 0: each figure would be a T.")]
    public void A_variable_ends_a_task_only_where_nobody_could_answer(string setting, Type kind, double value, string? refusal)
    {
        // The value is tied to a variable, so it is known when the parameters are initialised and
        // not while editing.
        var assessment = New<TLTask>(figures =>
            ((FixedValue)PropertyGroupExtensions.Build(kind, figures, typeof(TLTask).GetProperty(setting)!)).ValueKey = "found");
        assessment.BuildPartialPropertyGroup();
        var variables = new GlobalRuntimeContext();
        variables.AddOrSetValue("found", typeof(double), value);
        // No exception gives null, which is what the cases that may run expect as their refusal.
        Assert.Equal(refusal, Record.Exception(() => assessment.InitializeParameters(variables))?.Message);
        // The sign of an offset is dropped: -0.5 is used as 0.5.
        if (setting == "TOffset" && refusal is null) Assert.Equal(0.5, ((TLTask)assessment.PLTaskConfiguration).GetOffset());
    }

    [Fact]
    public void Editors_reckon_with_the_window_that_a_battery_will_have()
    {
        IShownSetting? size = null;
        var landolt = (PLTask)New<LandoltCTask>(landolt => size = landolt.Choose<FixedStimulusSize>("StimulusSize", size => size.Value = 100))
            .PLTaskConfiguration;
        // Taken before the window shrinks, as the limit in full screen.
        var inFullScreen = landolt.Limits.GetShown(size!, 100);
        task.Host.Resize(640, 480);
        // Batteries run in full screen unless that is switched off, so the small window of the
        // editor must not lower the limit.
        Assert.Equal(inFullScreen, FindMost(size!), 0.01);
        Administrator.LogIn();
        SettingsStore.SetSetting("EnableFullscreenInBatteries", false);
        Assert.Equal(landolt.Limits.GetShown(size!, 100), FindMost(size!), 0.01);
        // Makes sure that the two limits differ, as the comparison above would otherwise prove
        // nothing.
        Assert.True(landolt.Limits.GetShown(size!, 100) < inFullScreen);
    }

    [Fact]
    public void The_log_tells_a_calibrated_display_from_one_that_is_taken_for_granted()
    {
        Assert.Contains("Sizes in degrees are guesses", New<ABTask>(_ => { }).PLTaskConfiguration.FindReservation());
        Play<ABTask>(ab => Count(ab, 1));
        Assert.False((bool)TaskHost.Headers("Try")["Calibrated"]!);
        VisualCalibration.SubmitTempValues(57, 100);
        VisualCalibration.PushCalibrationValues();
        Assert.Null(New<ABTask>(_ => { }).PLTaskConfiguration.FindReservation());
        // A calibration holds for one display. On another one the remark comes back and names the
        // display that was measured.
        task.Host.MoveToDisplay("Projector", 1920, 1080);
        Assert.Contains("the display that was calibrated (Test display, 1280 × 800 pixels)", New<ABTask>(_ => { }).PLTaskConfiguration.FindReservation());
    }

    /// <summary>Plays a trial with a setting, and compares what the log says with what is to be shown, and the editor's remark with both.</summary>
    private void Shows<TTask, TSetting>(string property, string field, double shown, Action<TSetting>? change = null, bool isSaid = true)
        where TTask : PLTask
        where TSetting : IShownSetting
    {
        IShownSetting? setting = null;
        var assessment = New<TTask>(task =>
        {
            Count(task, 1);
            setting = task.Choose(property, change);
        });
        assessment.Name = $"Try{tries++}";
        // Asked before the trial is played, as an editor would.
        Assert.Equal(isSaid, setting!.FindReservation() is not null);
        participant.Think = trial =>
        {
            Assert.All(trial.Patches, patch => Assert.InRange(patch.Place.Length() + patch.Size / 2, 0, 2 * 1264));
            room = task.Host.Find("Room").Size;
            return Key.Left;
        };
        task.Play(participant.Play, new LocalPLAssessmentStageInfo(assessment));
        // The result may be off by one percent of the expected value.
        Assert.Equal(shown, (double)TaskHost.Records(assessment.Name).Single()![field]!, shown / 100);
    }

    /// <summary>The limit that the editor names: "At most 5 degrees can be shown".</summary>
    private static double FindMost(IShownSetting setting) => double.Parse(setting.FindReservation()!.Split(' ')[2]);

    private static double Between(System.Text.Json.Nodes.JsonNode trial, string from, string to) => (double)trial[to]! - (double)trial[from]!;

    private static void Count(PLTask task, int trials) =>
        task.Choose<FixedPresentationAlgorithm>("Algorithm", algorithm => algorithm.Trials = trials);

    /// <summary>
    /// The change runs before this returns, so callers may keep a setting from inside it and use it
    /// right after. The default groups are built first, and the chosen task then takes its place
    /// among them.
    /// </summary>
    private static PLAssessmentInfo New<T>(Action<T> change) where T : PLTask
    {
        var assessment = new PLAssessmentInfo { Name = "Try" };
        assessment.BuildPartialPropertyGroup();
        assessment.Choose("PLTaskConfiguration", change);
        return assessment;
    }

    /// <summary>
    /// Returns when the participant has played to the end, so the log can be read next.
    /// </summary>
    private void Play<T>(Action<T> change) where T : PLTask => task.Play(participant.Play, new LocalPLAssessmentStageInfo(New(change)));

    /// <summary>Lets a staircase drive a value in steps of a tenth of a decade: down after three right answers, up after a wrong one.</summary>
    private static void Lead(PLTask task, IControlled value, double start, double least, double most)
    {
        // Call this while the task belongs to its assessment, as inside the change given to Play:
        // the template is looked up through the parent. The value has to be chosen already, or
        // there is no template for it.
        task.Choose<SimpleStaircaseAlgorithm>("Algorithm", staircase =>
        {
            (staircase.CorrectToStepDown, staircase.WrongToStepUp, staircase.StepsUp) = (3, 1, 1);
            // The search ends after 600 trials, whatever its turns.
            staircase.Choose<TrialCountTermination>("TerminationRule", rule => rule.Value = 600);
        });
        var assessment = (PLAssessmentInfo)task.GetParent()!;
        var template = (ControlledDoubleParameterTemplate)assessment.Templates.Synchronize().Single(template => template.ControlledParameter == value);
        template.Controller = "Task Configuration.Algorithm";
        // Ten steps make a factor of 10, so one step multiplies or divides by about 1.26.
        template.Choose<SimpleDoubleExponentialSteps>("StepTemplate", steps =>
            (steps.BaseValue, steps.Minimum, steps.Maximum, steps.BaseMajorFactor, steps.StepsPerMajorFactor) = (start, least, most, 10, 10));
    }

    /// <summary>
    /// Expects one battery with a threshold. It goes through text, so it may be logged as a number
    /// or as a string.
    /// </summary>
    private static double Threshold() => double.Parse($"{TaskHost.Records("BatteryLog").Single()!["Thresholds"]![0]!["Threshold"]}");
}
