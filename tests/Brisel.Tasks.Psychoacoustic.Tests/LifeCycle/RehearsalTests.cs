/*
 * Checks that settings which would spoil a hearing test get a mark with the right advice, and that
 * sound settings get none. Create makes an assessment for a kind of task and lets an action fill
 * it. Then Rehearsals, or FindMark by way of the whole battery check, looks for a mark. Some tests
 * also follow the advice and call Measure, which plays the battery to a simulated listener, to
 * show that the mark was deserved and the remedy works. The tables hold actions, not assessments,
 * so every case starts from a new one.
 */
using System.Collections;
using Brisel.Shell;
using Brisel.Stimuli;
using Brisel.Stimuli.Synthesized;
using Brisel.Stimuli.Transforms;
using Brisel.Stimuli.Transforms.Audiometry;
using Brisel.Testing;
using Brisel.Tests;
using Quarl.Parameters;
using static Brisel.Tests.Assessments;
using TrialCountTermination = Quarl.Parameters.Algorithms.SimpleStaircase.TrialCountTermination;

namespace Brisel.Tasks.Psychoacoustic.Tests;

/// <summary>What would stop participants, or teach nothing about them, is known before anybody takes part.</summary>
public sealed class RehearsalTests : IDisposable
{
    /// <summary>
    /// Stands for a case without a mark. The tests compare with it first and then demand null,
    /// instead of looking for a sentence.
    /// </summary>
    private const string Fine = "";

    /// <summary>
    /// xUnit makes a new instance of the class for each case, so each has a host of its own, which
    /// Dispose ends.
    /// </summary>
    private readonly TaskHost task = new TaskHost().Register(
        HearingTask.Of<YesNoTask, YesNoPanel>(), HearingTask.Of<FourInterval, QAAQPanel>(), HearingTask.Of<REABX, SwipePanel>(),
        HearingTask.Of<DialTask, DialPanel>(), HearingTask.Of<CustomSelectionTask, CustomSelectionPanel>());

    /// <summary>
    /// Each row has a part of the expected sentence, the kind of task, and what fills the
    /// assessment. Many flaws stand beside a close setting without them, which shows what makes the
    /// difference. A tone in both intervals makes catch trials sound like the others, for example,
    /// and the next row only takes it out of the standard interval. A noise of 300 ms ends before a
    /// tone of 500 ms and is marked, but one of 500 ms is not.
    /// </summary>
    public static TheoryData<string, Type, Action<AssessmentInfo>> Tests => new()
    {
        { "Catch trials play the same sound", typeof(YesNoTask), test => AddTone(test) },
        { Fine, typeof(YesNoTask), test => AddTone(test).ApplyToStandardInterval = false },
        { Fine, typeof(YesNoTask), test => WithoutCatchTrials(AddTone(test)) },
        { Fine, typeof(YesNoTask), test => AddTone(test, Complete<AudiometricLevelRegulatorTransform>()).ApplyToStandardInterval = false },
        { "people can only guess", typeof(FourInterval), test => AddTone(test) },
        { "people can only guess", typeof(REABX), test => AddNoise(test) },
        {
            "If people are to notice only \"Noise - Gap Duration\", set its \"Standard Behavior\" to \"Fixed\", and enter another value there: 0 for no gap. If",
            typeof(FourInterval), test => AddGap(test)
        },
        { Fine, typeof(FourInterval), test => AddGap(test).Choose<SplitStandardBehavior<double>>("StandardBehavior", standard => standard.StandardValue = 0) },

        { "Delete it there", typeof(FourInterval), test => AddTwo(test, tone => tone.TransformCollection.Add(Level(tone.ApplyToTargetInterval ? 53 : 60)), Level(55)) },
        { Fine, typeof(FourInterval), test => AddTwo(test, tone => tone.TransformCollection.Add(Level(tone.ApplyToTargetInterval ? 53 : 60))) },
        { Fine, typeof(FourInterval), test => AddTwo(test, tone => tone.Choose<Roving123Frequency>("Frequency")) },
        { Fine, typeof(FourInterval), test => AddTwo(test, tone => tone.TransformCollection.Add(Complete<ChannelMaskTransform>(mask => mask.Choose<RandomLeadingEar>("PassEar")))) },

        { "level regulator of its own", typeof(YesNoTask), test => AddToNoise<GlideStimulus>(test) },
        { "level regulator of its own", typeof(YesNoTask), test => AddToNoise<SingleClickStimulus>(test) },
        { "level regulator of its own", typeof(YesNoTask), test => AddToNoise<FrequencyModulationStimulus>(test) },
        { "level regulator of its own", typeof(YesNoTask), test => AddToNoise<PulsedPuretoneStimulus>(test, Complete<ChannelMaskTransform>()) },
        { Fine, typeof(YesNoTask), test => AddToNoise<GlideStimulus>(test, Level(50)).GetAbove<StimulusCollection>()!.Stimuli[0].TransformCollection.Add(Level(40)) },
        { Fine, typeof(YesNoTask), test => AddToNoise<PulsedPuretoneStimulus>(test, Complete<ChannelMaskTransform>(), Level(50))
            .GetAbove<StimulusCollection>()!.Stimuli[0].TransformCollection.Add(Level(40)) },

        { "\"Other\" goes on when \"Noise\" has ended", typeof(YesNoTask), test => AddToneToNoise(test, noise: 300) },
        { Fine, typeof(YesNoTask), test => AddToneToNoise(test, noise: 500) },
        { Fine, typeof(YesNoTask), test => AddToneToNoise(test, noise: 300, Complete<PadderTransform>(padder => padder.Choose<PadByStrategy>("PaddingStrategy"))) },

        { "\"Noise\" has no end, so it plays for ten seconds each time. Add a \"Truncator\" to its transforms.", typeof(YesNoTask), test => AddToneToNoise(test, noise: null) },
        { "\"Noise\" has no end", typeof(DialTask), test => test.StimulusCollection.Add<WhiteNoiseStimulus>("Noise", null, Level(50)) },
        { Fine, typeof(CustomSelectionTask), test =>
        {
            ((CustomSelectionTask)test.TaskConfiguration).Button1Text = "Loud";
            // With this task, a noise without an end gets no mark, though the same noise does in a
            // DialTask.
            test.StimulusCollection.Add<WhiteNoiseStimulus>("Noise", null, Level(50));
        } },
        {
            "or a \"Deferred Truncator\"", typeof(YesNoTask),
            test => AddToneToNoise(test, noise: null).GetAbove<StimulusCollection>()!.Stimuli.ForEach(sound => sound.ApplyToStandardInterval = false)
        },
        { "Draw \"Tone 0 - Duty Cycle\" from a narrower range.", typeof(YesNoTask), test => AddRovingTones(test).ApplyToStandardInterval = false },
        { "people can only guess", typeof(FourInterval), test => AddRovingTones(test) },

        { "A duration of -9.9 ms was drawn", typeof(YesNoTask), test => Draw(test, new LinearRadialRove { CentralValue = 40, RovingRadius = 50 }) },
        { "more than 10 minutes", typeof(YesNoTask), test => Draw(test, new ExponentialRadialRove { CentralValue = 10_000, RovingRadialFactor = 100_000 }) },
        { "The gap lies outside the sound", typeof(YesNoTask), test => DrawGap(test, shortest: 100, longestGap: 2) },
        { "The gap lies outside the sound", typeof(YesNoTask), test => DrawGap(test, shortest: 200, longestGap: 40) },
        { Fine, typeof(YesNoTask), test => DrawGap(test, shortest: 200, longestGap: 2) },
        { Fine, typeof(FourInterval), test => AddTone(test).Choose<FixedCycleCount>("CycleCount", count => count.Value = 10_000) },
        { "people can only guess", typeof(FourInterval), test => test.StimulusCollection.Add<WhiteNoiseStimulus>("Endless", null) },
        { "the time that it has to fill longer", typeof(YesNoTask), test => AddTone(test, Complete<PadderTransform>(padder =>
            padder.Choose<PadToStrategy>("PaddingStrategy").Choose<FixedSimpleStimulusDuration>("StimulusDuration", duration => duration.Value = 100))) },
        { "Choose a \"Truncator\"", typeof(YesNoTask), test => AddTone(test, Complete<DeferredTruncatorTransform>()) },
        { "Add a sound", typeof(YesNoTask), _ => { } },
    };

    public void Dispose() => task.Dispose();

    [Theory]
    [MemberData(nameof(Tests))]
    public void The_desk_says_what_participants_would_meet(string sentence, Type kind, Action<AssessmentInfo> fill)
    {
        var test = Create(kind, fill);
        // No case here connects a parameter with the algorithm, so one that goes by right and
        // wrong answers gives way to fixed presentations.
        if (test.TaskConfiguration.GetAlgorithm() is IBinaryOutcomeAlgorithm) test.TaskConfiguration.Choose<FixedPresentationAlgorithm>("Algorithm");
        var mark = FindMark(test);
        // Looking for marks builds sounds, and that must not leave problems in the host, whatever
        // the settings are.
        Assert.Empty(task.Host.Problems);
        if (sentence == Fine) Assert.Null(mark);
        else Assert.Contains(sentence, mark!.Message);
        // A mark here is advice: none of them may keep the battery from running.
        Assert.True(mark?.LetsRun ?? true);
    }

    /// <summary>The targets have gaps of 4 ms, and then shorter ones.</summary>
    [Theory]
    [InlineData(0, false)]
    [InlineData(4, true)]
    public void Harder_targets_are_more_like_the_standards(double standardGap, bool isMarked)
    {
        var test = Create(typeof(FourInterval), test =>
        {
            var gap = AddGap(test);
            gap.Choose<SplitStandardBehavior<double>>("StandardBehavior", standard => standard.StandardValue = standardGap);
            test.Templates.LeadFromOnlySource(gap);
        });
        // With a standard of 0 ms, the gaps of 4 ms and less come closer to it step by step. With
        // a standard of 4 ms, the first target equals it, so nobody could tell them apart. No
        // fault at all counts as unmarked.
        Assert.Equal(isMarked, Rehearsals.FindFault(new LocalAssessmentStageInfo(test))?.Message.StartsWith("The first target") ?? false);
    }

    /// <summary>The standards have 1000 Hz and 60 dB. Good ears notice each step away from them.</summary>
    [Theory]
    [InlineData(true, 1100, 200, 8000, true, "Set its Minimum to 1000.")]
    [InlineData(true, 900, 200, 1200, false, "Set its Maximum to 1000.")]
    [InlineData(true, 900, 200, 8000, true, "Set its Maximum to 1000, and switch \"Decrease Value On Step Down\" off.")]
    [InlineData(false, 70, -20, 90, true, "Set its Minimum to 60.")]
    [InlineData(false, 70, -20, 90, false, "Set its Minimum to 60, and switch \"Decrease Value On Step Down\" on.")]
    [InlineData(false, 50, 50, 60, true, "Set its Maximum to 60, and switch \"Decrease Value On Step Down\" off.")]
    public void Steps_that_leave_the_standards_behind_are_marked(bool isFrequency, double first, double lowest, double highest, bool isFalling, string remedy)
    {
        var standard = isFrequency ? 1000 : 60;
        var test = CreateLed(isFrequency, standard);
        var steps = EvenSteps(test);
        (steps.BaseValue, steps.Minimum, steps.Maximum, steps.DecreaseParameter) = (first, lowest, highest, isFalling);

        Assert.EndsWith(remedy, Rehearsals.FindFault(new LocalAssessmentStageInfo(test))!.Message);
        // The mark must be deserved: with these steps, even good ears don't get a threshold near
        // the standard.
        Assert.False(IsFound());

        // Does what the remedy says: the limit moves to the standard on the far side from the
        // first step, and the steps turn towards it. In the first case they start at 1100 Hz, and
        // the Minimum goes from 200 to 1000, so no step can pass the standard.
        if (first > standard) steps.Minimum = standard;
        else steps.Maximum = standard;
        steps.DecreaseParameter = first > standard;
        Assert.Null(Rehearsals.FindFault(new LocalAssessmentStageInfo(test)));
        Assert.True(IsFound());

        // This listener notices 1 dB and 5 Hz. A threshold counts as found within four times that:
        // 4 dB or 20 Hz.
        bool IsFound() => Math.Abs(Measure(test, (1, 5)) - standard) <= (isFrequency ? 20 : 4);
    }

    /// <summary>
    /// Somebody has changed the standards alone. Who then does what the mark says, word for word, measures good ears as well as others. The steps get
    /// smaller towards a value.
    /// </summary>
    [Theory]
    [InlineData(true, 500, 540)]
    [InlineData(true, 2000, 2160)]
    [InlineData(true, 1080, 1170)]
    [InlineData(false, 40, 48)]
    [InlineData(false, 65, 73)]
    public void Other_standards_need_other_steps(bool isFrequency, double standard, double begin)
    {
        var test = CreateLed(isFrequency, standard);
        // The steps still belong to standards of 1000 Hz or 60 dB, while the assessment has
        // others. From 1080 Hz towards 1000 the difference is 80 at first, 40 after two steps and
        // 20 after four, so it never leads to a standard of 500.
        var steps = isFrequency ? ChooseHalves(test, 1080, 1000.1, 1300, convergence: 1000) : ChooseHalves(test, 68, 60.1, 72, convergence: 60);
        Assert.EndsWith(
            $"Set its Convergence Value and its Minimum to {standard}. Its Base Value must be higher, and easy to tell from that, and its Maximum higher still.",
            Rehearsals.FindFault(new LocalAssessmentStageInfo(test))!.Message);

        (steps.ConvergenceValue, steps.Minimum, steps.BaseValue, steps.Maximum) = (standard, standard, begin, begin + 10);
        Assert.Null(Rehearsals.FindFault(new LocalAssessmentStageInfo(test)));
        // The first listener notices 1 dB or 5 Hz, the second 4 dB or 20 Hz. Measure leaves the
        // assessment as it was, so both meet the same steps.
        var (good, others) = (Measure(test, (1, 5)) - standard, Measure(test, (4, 20)) - standard);
        // Each threshold may be from half to twice what the listener notices: 2.5 to 10 Hz for
        // somebody who notices 5, and 0.5 to 2 dB for somebody who notices 1.
        Assert.InRange(good, isFrequency ? 2.5 : 0.5, isFrequency ? 10 : 2);
        Assert.InRange(others, isFrequency ? 10 : 2, isFrequency ? 40 : 8);
    }

    /// <summary>Somebody has changed the standards, and moved all but the Convergence Value with them.</summary>
    [Theory]
    [InlineData(false, 40, 48, 52, "Set its Convergence Value and its Minimum to 40. Its Base Value must be higher, and easy to tell from that, and its Maximum higher still.")]
    [InlineData(true, 500, 540, 650, "Set its Convergence Value to what the standards have.")]
    [InlineData(true, 2000, 2160, 8000, "Set its Convergence Value and its Minimum to 2000. Its Base Value must be higher, and easy to tell from that, and its Maximum higher still.")]
    public void Steps_that_still_lead_to_earlier_standards_are_marked(bool isFrequency, double standard, double begin, double highest, string remedy)
    {
        var test = CreateLed(isFrequency, standard);
        ((SimpleStaircaseAlgorithm)test.TaskConfiguration.GetAlgorithm()).StepsUp = 1;
        // The first step and the limits fit the new standard, but the convergence value is still
        // 1000 Hz or 60 dB, so the steps head for the wrong place.
        var steps = ChooseHalves(test, begin, standard + 0.1, highest, convergence: isFrequency ? 1000 : 60);
        Assert.EndsWith(remedy, FindMark(test)?.Message);
        // Here is the harm: the two listeners differ by 15 Hz or 3 dB in what they notice, yet
        // their thresholds come out nearly the same, so the test tells nothing about them.
        Assert.InRange(Measure(test, (4, 20)) - Measure(test, (1, 5)), 0, isFrequency ? 1 : 2);

        // This value alone is put right. That must be enough to clear the mark and to set the two
        // listeners apart.
        steps.ConvergenceValue = standard;
        Assert.Null(FindMark(test));
        Assert.InRange(Measure(test, (4, 20)) - Measure(test, (1, 5)), isFrequency ? 10 : 2, isFrequency ? 40 : 8);
    }

    /// <summary>
    /// Each row has the expected remedy, the number of trials, and the choice of steps. Four trials
    /// excuse steps that stay away from 1000 Hz, but not a convergence value of 1040, which leads
    /// elsewhere. With 40 steps to a factor of 2, the 80 Hz between 1080 and 1000 have only halved
    /// after 40 steps, so the mark asks for faster ones. With a convergence value of 0, the
    /// frequency itself shrinks: at 10 steps to a factor of 2, it gets from 1400 to 1000 Hz in
    /// about five.
    /// </summary>
    public static TheoryData<string, int, Action<AssessmentInfo>> Runs => new()
    {
        { Fine, 4, test => ChooseHalves(test, 1080, 1000.1, 1300, convergence: 1000) },
        { Fine, 4, test => (EvenSteps(test).BaseValue, EvenSteps(test).Minimum) = (1080, 1000) },
        { Fine, 4, test => test.Templates.Single().Choose<SimpleDoubleListSteps>("StepTemplate").ValueList = "1100, 1070, 1050, 1035, 1025, 1017" },
        { "Set its Convergence Value and its Minimum to 1000.", 4, test => ChooseHalves(test, 1080, 1000.1, 1300, convergence: 1040) },
        { "\"Steps To Major Factor\" at 2.2 or less, and set its Minimum to 1000.", 40, test => ChooseHalves(test, 1080, 1000.1, 1300, convergence: 1000).StepsPerMajorFactor = 40 },
        {
            "a \"Major Factor\" of 2 and \"Steps To Major Factor\" at 2.2 or less, and set its Minimum to 1000.", 40,
            test => ChooseHalves(test, 1080, 1000.1, 1300, convergence: 1000).BaseMajorFactor = 1.1
        },
        { "Set its Minimum to 1000. Its Base Value must be higher,", 40, test => ChooseHalves(test, 1080, 1050, 1300, convergence: 1000) },
        {
            "Its Base Value must be higher, and just easy to tell from that, and its Maximum higher still.", 40,
            test => (EvenSteps(test).BaseValue, EvenSteps(test).Minimum, EvenSteps(test).Maximum, EvenSteps(test).BaseStepSize) = (1130, 1000, 1100, 5)
        },
        { "A good Step Size is a tenth", 80, test => EvenSteps(test).BaseValue = 1210 },
        {
            "Switch \"Decrease Value On Step Down\" on. Set its Minimum to 1000. Its Base Value must be higher,", 40,
            test => (EvenSteps(test).BaseValue, EvenSteps(test).BaseStepSize, EvenSteps(test).DecreaseParameter) = (1100, 2, false)
        },
        { Fine, 40, test => ChooseHalves(test, 1400, 1000, 2000, convergence: 0).StepsPerMajorFactor = 10 },
        { Fine, 40, test => ChooseHalves(test, 1002, 1002, 1300, convergence: 0).StepsPerMajorFactor = 10 },
        { "Give it smaller steps, or wider limits.", 40, test => ChooseHalves(test, 1000, 400, 1000, convergence: 0).StepsPerMajorFactor = 1 },
    };

    /// <summary>The standards have 1000 Hz. In a few trials, no steps lead near them, and nobody looks for a threshold.</summary>
    [Theory]
    [MemberData(nameof(Runs))]
    public void Steps_need_to_come_near_the_standards_only_where_there_is_time_for_it(string remedy, int trials, Action<AssessmentInfo> choose)
    {
        var test = CreateLed(isFrequency: true, standard: 1000);
        ((IPropertyGroup)test.TaskConfiguration.GetAlgorithm()).Choose<TrialCountTermination>("TerminationRule").Value = trials;
        // Runs on an assessment that already has its linear steps and its number of trials, so a
        // row changes only what it is about.
        choose(test);
        if (remedy == Fine) Assert.Null(FindMark(test));
        else Assert.Contains(remedy, FindMark(test)?.Message);
    }

    /// <summary>As it comes, a gap gets deeper from trial to trial, and a standard without one has the highest value.</summary>
    [Fact]
    public void Nobody_is_told_to_set_what_no_field_takes()
    {
        // The standard behavior is chosen but its value is left alone, because the case is about
        // the settings as they come.
        var test = Create(typeof(FourInterval), test =>
        {
            var depth = test.StimulusCollection.Add<GapDetectionStimulus>("Noise", null).Choose<ControlledLinearGapDepth>("GapDepth");
            depth.Choose<SplitStandardBehavior<double>>("StandardBehavior");
            test.Templates.LeadFromOnlySource(depth);
        });
        Assert.Contains(
            "Switch \"Decrease Value On Step Down\" off. Set its Maximum to 1. Its Base Value must be lower,",
            Rehearsals.FindFault(new LocalAssessmentStageInfo(test))!.Message);
        // A list has no direction and no limits to set, so the advice must now speak of its values
        // instead of naming those fields.
        test.Templates.Single().Choose<SimpleDoubleListSteps>("StepTemplate").ValueList = "0.6, 0.5, 0.4, 0.3";
        Assert.Contains("List only values below 1:", Rehearsals.FindFault(new LocalAssessmentStageInfo(test))!.Message);
    }

    /// <summary>
    /// Each change is made to two tones whose only difference is the level: the target at place 0,
    /// led from 70 dB down to 60, and the standard at place 1 with 60 dB. A difference that stays
    /// the same in all trials gives the target away and is marked. One that is drawn, or a mere
    /// title, is not.
    /// </summary>
    public static TheoryData<string, Action<AssessmentInfo>> Changes => new()
    {
        {
            "\"Tone 0\" and \"Tone 1\" also differ in \"Frequency\", so people can go by that. Give both the same.",
            test => Standard(test).Choose<FixedFrequency>("Frequency", frequency => frequency.Value = 2000)
        },
        { "also differ in \"Cycle Count\" and \"Pulse Duration\"", test =>
        {
            // Two differences at once, since the sentence has to name both of them.
            Standard(test).Choose<FixedCycleCount>("CycleCount", count => count.Value = 3);
            Standard(test).Choose<FixedPulseStimulusDuration>("PulseDuration", duration => duration.Value = 100);
        } },
        { Fine, test => Standard(test).Choose<Roving123Frequency>("Frequency") },
        { Fine, test => Standard(test, 0).Choose<Roving123Frequency>("Frequency") },
        { "also differ in \"Windower\"", test => Standard(test).TransformCollection.Add(Complete<WindowerTransform>()) },
        { Fine, test => Standard(test).ItemTitle = "Softer" },
        { "Choose another Base Value", test =>
        {
            // The target goes, and the former standard moves to place 0 and plays in both
            // intervals. Only the led modulation, which the standard interval doesn't get, can
            // then tell them apart. It starts at an amplitude of 0, where there is nothing to
            // hear, so the first target equals the standard.
            test.StimulusCollection.Stimuli.RemoveAt(0);
            Standard(test, 0).ApplyToTargetInterval = true;
            var modulation = Complete<AmplitudeModulationTransform>(modulation => modulation.ApplyToStandardInterval = false);
            Standard(test, 0).TransformCollection.Add(modulation);
            test.Templates.LeadFromOnlySource(modulation.Choose<SineModulatedEnvelopeModulator>("AmplitudeModulator").Choose<ControlledModulationAmplitude>("ModulationAmplitude"));
            // Single holds because the led level went away with the target that was removed, which
            // leaves the modulation as the one led parameter.
            var steps = (SimpleDoubleLinearSteps)((ControlledDoubleParameterTemplate)test.Templates.Synchronize().Single()).StepTemplate;
            (steps.BaseValue, steps.DecreaseParameter) = (0, false);
        } },
        { "\"Noise - Gap Duration\" differs, but can't be heard.", test =>
        {
            // Starts over with one noise whose gap duration is led. The duration does differ from
            // the standard's 0 ms, but with the depth fixed at 0 the mark says that nobody can
            // hear it.
            test.StimulusCollection.Stimuli.Clear();
            var gap = AddGap(test);
            gap.Choose<SplitStandardBehavior<double>>("StandardBehavior", standard => standard.StandardValue = 0);
            Standard(test, 0).Choose<FixedLinearGapDepth>("GapDepth", depth => depth.Value = 0);
            test.Templates.LeadFromOnlySource(gap);
        } },
        { Fine, test =>
        {
            Standard(test).Choose<FixedFrequency>("Frequency", frequency => frequency.Value = 2000);
            // Now the level of the standards is a led one as well, and the fixed difference in
            // frequency no longer gets a mark.
            test.Templates.LeadFromOnlySource(Standard(test).TransformCollection.Transforms[0].Choose<ControlledStimulusLevel>("StimulusLevel"));
        } },
        { "Set its Minimum to 60. Its Base Value must be higher, and easy to tell", test => ChooseHalves(test, 50, 60, 90, convergence: 60) },
        { Fine, test => EvenSteps(test).BaseValue = 60.5 },
        { Fine, test => EvenSteps(test).BaseValue = 58 },
        { Fine, test =>
        {
            // The first target has exactly the 60 dB of the standards. As long as both tones have
            // a roving frequency, that is accepted.
            EvenSteps(test).BaseValue = 60;
            foreach (var sound in test.StimulusCollection.Stimuli) sound.Choose<Roving123Frequency>("Frequency");
        } },
        { "comes after \"1\", which the answers lead", test => test.StimulusCollection.Stimuli[0].TransformCollection.Add(Complete<AudiometricLevelRegulatorTransform>()) },
        { Fine, test => test.StimulusCollection.Stimuli[0].TransformCollection.Transforms.Reverse() },
    };

    /// <summary>The answers lead the level of the target.</summary>
    [Theory]
    [MemberData(nameof(Changes))]
    public void People_go_by_nothing_but_what_is_led(string sentence, Action<AssessmentInfo> change)
    {
        var test = CreateLed(isFrequency: false, standard: 60);
        (EvenSteps(test).BaseValue, EvenSteps(test).Minimum) = (70, 60);
        // Comes after the first step and the Minimum are set, so a row can replace them.
        change(test);
        var mark = Rehearsals.FindFault(new LocalAssessmentStageInfo(test))?.Message;
        if (sentence == Fine) Assert.Null(mark);
        else Assert.Contains(sentence, mark);
    }

    /// <summary>Whoever hears well comes to its last step, and whoever hears badly to its first.</summary>
    [Fact]
    public void Whatever_a_procedure_can_lead_can_be_played_to_both_ends_as_it_comes()
    {
        // Types that were visited already. Choices can contain choices, so this also keeps the
        // walk below from visiting a type twice and ends it.
        HashSet<Type> known = [];
        foreach (var sound in typeof(StimulusCollection).GetProperty(nameof(StimulusCollection.Stimuli))!.GetListAdditionTypes())
        {
            // Passes functions instead of an assessment, because each choice further down needs a
            // fresh one, and a way to find the same place in it.
            Visit(() => Create(typeof(YesNoTask), test => Build(sound, test.StimulusCollection, test.StimulusCollection.Stimuli)), test => test.StimulusCollection.Stimuli[0]);
        }
        foreach (var kind in typeof(TransformCollection).GetProperty(nameof(TransformCollection.Transforms))!.GetListAdditionTypes())
        {
            Visit(() => Create(typeof(YesNoTask), test =>
            {
                var transforms = AddTone(test).TransformCollection;
                Build(kind, transforms, transforms.Transforms);
            }), test => test.StimulusCollection.Stimuli[0].TransformCollection.Transforms[0]);
        }
        // Proves that the walk gets down to choices within choices. If it found nothing, it would
        // have nothing to check, and the test would pass without meaning.
        Assert.Contains(typeof(ControlledModulationRate), known);

        // Looks at one group, then at everything that can be chosen in its properties. "create"
        // makes an assessment that contains the group, and "find" leads to it. Each level down
        // wraps both, so the path grows by one property at a time.
        void Visit(Func<AssessmentInfo> create, Func<AssessmentInfo, IPropertyGroup> find)
        {
            var test = create();
            var group = find(test);
            if (!known.Add(group.GetType())) return;
            // A sound that also played in the standard interval would get the mark about catch
            // trials, which isn't what is looked for here.
            test.StimulusCollection.Stimuli[0].ApplyToStandardInterval = false;
            // Only what a procedure can lead is checked, but the walk goes on below other groups
            // too. The type stands on both sides so that a failure names it.
            if (group is IControlled) Assert.Equal((group.GetType(), null), (group.GetType(), Rehearsals.FindFault(new LocalAssessmentStageInfo(test))?.Message));
            foreach (var property in group.GetPropertyGroupProperties())
            {
                foreach (var choice in property.GetSelectionTypes())
                {
                    Visit(() =>
                    {
                        var changed = create();
                        // The parent has to be found anew in this assessment, since the group from
                        // the outer call belongs to another one.
                        var chosen = PropertyGroupExtensions.Build(choice, find(changed), property);
                        chosen.BuildPartialPropertyGroup();
                        // A controlled parameter needs a leader before it can be rehearsed; other
                        // choices are only passed through.
                        if (chosen is IControlled parameter) changed.Templates.LeadFromOnlySource(parameter);
                        return changed;
                    }, changed => (IPropertyGroup)property.GetValue(find(changed))!);
                }
            }
        }

        static void Build(Type kind, IPropertyGroup parent, IList list) => PropertyGroupExtensions.Build(kind, "Tried", parent, list);
    }

    /// <summary>A battery that has begun has all of the device.</summary>
    [Fact]
    public void No_sound_is_built_any_more_when_nobody_waits_for_it()
    {
        // This task is no regular choice, so it is offered for the property before Create builds
        // it there.
        OpenChoices.Offer<AssessmentInfo>(nameof(AssessmentInfo.TaskConfiguration), typeof(AbandonedTask));
        var test = Create(typeof(AbandonedTask), test => AddTone(test).Choose<Roving123Frequency>("Frequency"));
        // The token is cancelled from within, when the rehearsal asks for the guess rate the
        // second time. Await has to pass the cancellation on, not return a result.
        Assert.Throws<OperationCanceledException>(() => task.Host.Await(Rehearsal.FindFault(test, AbandonedTask.Abort.Token)));
        // A third request would mean that work went on after the cancellation.
        Assert.Equal(2, AbandonedTask.Begun);
    }

    /// <summary>Somebody leaves its editor while its first sound is built. Before that, it has only been asked for its first step.</summary>
    [PropertyChoiceTitle("Abandoned")]
    public sealed class AbandonedTask : StimulusPropertyGroup, ITaskConfiguration
    {
        private readonly FixedPresentationAlgorithm algorithm = new();

        public static CancellationTokenSource Abort { get; } = new();

        /// <summary>
        /// Static, like Abort, because the rehearsal and not the test works with the instance. The
        /// count is never reset and the token stays cancelled, so only one test may use this type.
        /// </summary>
        public static int Begun { get; private set; }

        public string LogName => "Abandoned";

        public bool HasStandards => true;

        public double GuessRate
        {
            get
            {
                // Reading this property has an effect: the second reading cancels the rehearsal
                // that is asking, yet still returns a rate, so the caller has to notice the token
                // by itself.
                if (++Begun == 2) Abort.Cancel();
                return 0.5;
            }
        }

        /// <summary>
        /// Returns the same instance each time, so whatever state the algorithm has lasts from one
        /// call to the next.
        /// </summary>
        public IAlgorithm GetAlgorithm() => algorithm;
    }

    private static AssessmentInfo Create(Type kind, Action<AssessmentInfo> fill)
    {
        var test = new AssessmentInfo { Name = "Tried" };
        PropertyGroupExtensions.Build(kind, test, typeof(AssessmentInfo).GetProperty(nameof(AssessmentInfo.TaskConfiguration))!);
        test.BuildPartialPropertyGroup();
        // Comes last, as some actions change the task configuration, which has to be there by
        // then.
        fill(test);
        return test;
    }

    /// <summary>A target whose frequency or level the answers lead, and standards.</summary>
    private static AssessmentInfo CreateLed(bool isFrequency, double standard) => Create(typeof(FourInterval), test => AddTwo(test, tone =>
    {
        // Both tones get a regulator, so nothing but the led parameter sets them apart. If the
        // frequency is led, both have 60 dB. If the level is led, this is the standard's level,
        // and the target's is replaced below.
        var regulator = Level(isFrequency ? 60 : standard);
        tone.TransformCollection.Add(regulator);
        if (isFrequency) tone.Choose<FixedFrequency>("Frequency", frequency => frequency.Value = standard);
        // The standards are complete here. Only the target goes on to have its fixed frequency or
        // level replaced by a led one.
        if (!tone.ApplyToTargetInterval) return;
        test.Templates.LeadFromOnlySource(isFrequency ? tone.Choose<ControlledFrequency>("Frequency") : regulator.Choose<ControlledStimulusLevel>("StimulusLevel"));
    }));

    /// <summary>The difference from a value halves with every second step.</summary>
    private static SimpleDoubleExponentialSteps ChooseHalves(AssessmentInfo test, double begin, double lowest, double highest, double convergence) =>
        test.Templates.Single().Choose<SimpleDoubleExponentialSteps>("StepTemplate", steps =>
        {
            (steps.BaseValue, steps.Minimum, steps.Maximum, steps.ConvergenceValue) = (begin, lowest, highest, convergence);
            (steps.DecreaseParameter, steps.BaseMajorFactor, steps.StepsPerMajorFactor) = (true, 2, 2);
        });

    /// <summary>
    /// Works only while the template has linear steps, as CreateLed leaves it. Once ChooseHalves or
    /// a list has replaced them, the cast throws.
    /// </summary>
    private static SimpleDoubleLinearSteps EvenSteps(AssessmentInfo test) =>
        (SimpleDoubleLinearSteps)((ControlledDoubleParameterTemplate)test.Templates.Single()).StepTemplate;

    /// <summary>
    /// AddTwo adds the target first, so the standard is at place 1 unless a case has removed
    /// sounds.
    /// </summary>
    private static StimulusBase Standard(AssessmentInfo test, int place = 1) => test.StimulusCollection.Stimuli[place];

    private static SettingsFault? FindMark(AssessmentInfo test)
    {
        // The stage is also the key under which its fault is looked up, so the same instance has
        // to serve for both. A stage without a fault gives null.
        LocalAssessmentStageInfo stage = new(test);
        return BatteryCheck.FindFaults("Mine", [stage]).GetValueOrDefault(stage);
    }

    /// <summary>The threshold of somebody who tells apart what differs by so many dB and Hz.</summary>
    private double Measure(AssessmentInfo test, (double Level, double Frequency) noticeable)
    {
        Listener listener = new(task.Host) { Headphones = Listener.UsualHeadphones, JustNoticeable = noticeable };
        // Plays a copy, so a test can go on changing its own assessment and measure it again.
        task.Begin(test.Clone());
        listener.Play(() => !BatteryManager.IsRunning);
        task.Host.Run(0.5);
        // A test may measure several times, and every run writes a log of its own, so the last one
        // belongs to this run. Host.Run has given it half a second to be finished.
        var outcome = TaskHost.Logs("BatteryLog")[^1].Single()!;
        return double.Parse($"{outcome["Thresholds"]![0]!["Threshold"]}");
    }

    private static PulsedPuretoneStimulus AddTone(AssessmentInfo test, params TransformBase[] transforms) =>
        test.StimulusCollection.AddTone(1000, 300, transforms);

    private static WhiteNoiseStimulus AddNoise(AssessmentInfo test, double milliseconds = 300) =>
        test.StimulusCollection.Add<WhiteNoiseStimulus>("Noise", null, Cut(milliseconds));

    private static ControlledGapDuration AddGap(AssessmentInfo test) =>
        test.StimulusCollection.Add<GapDetectionStimulus>("Noise", null).Choose<ControlledGapDuration>("GapDuration");

    /// <summary>A tone for the target, and another one for the standards.</summary>
    private static void AddTwo(AssessmentInfo test, Action<PulsedPuretoneStimulus> change, params TransformBase[] ofBoth)
    {
        // The order matters: Standard expects the target at place 0 and the standard at place 1.
        foreach (var isTarget in (bool[])[true, false])
        {
            var tone = AddTone(test);
            (tone.ApplyToTargetInterval, tone.ApplyToStandardInterval) = (isTarget, !isTarget);
            // Called only after the intervals are set, because the actions ask
            // ApplyToTargetInterval to tell the two tones apart.
            change(tone);
        }
        // These go to the collection as a whole, behind the tones' own transforms. A common
        // regulator here would level out what the tones' own ones had set apart, and that is the
        // case marked with "Delete it there".
        test.StimulusCollection.TransformCollection.Add(ofBoth);
    }

    private static PulsedPuretoneStimulus AddRovingTones(AssessmentInfo test)
    {
        var tones = AddTone(test);
        // Three cycles, so that there is a duty cycle between pulses to draw.
        tones.Choose<FixedCycleCount>("CycleCount", count => count.Value = 3);
        tones.Choose<RovingDutyCycle123>("DutyCycle");
        return tones;
    }

    /// <summary>A tone of 500 ms with a noise in it. The catch trials have only the noise.</summary>
    private static StimulusBase AddToneToNoise(AssessmentInfo test, double? noise, params TransformBase[] transforms)
    {
        // Without a duration, the noise gets no truncator and so has no end.
        test.StimulusCollection.Add<WhiteNoiseStimulus>("Noise", null, noise is { } milliseconds ? [Cut(milliseconds), Level(50)] : [Level(50)]);
        var tone = test.StimulusCollection.AddTone(1000, 500, [Level(40), .. transforms]);
        (tone.ItemTitle, tone.ApplyToStandardInterval) = ("Other", false);
        // Callers get the tone, and reach the noise through the collection above it.
        return tone;
    }

    private static T AddToNoise<T>(AssessmentInfo test, params TransformBase[] transforms) where T : StimulusBase
    {
        // Five seconds are meant to outlast the other sound, so the noise doesn't end first, which
        // has a mark of its own.
        AddNoise(test, 5000);
        return test.StimulusCollection.Add<T>("Other", sound => sound.ApplyToStandardInterval = false, transforms);
    }

    private static void Draw(AssessmentInfo test, IRovingDoubleBehavior range)
    {
        var duration = AddTone(test).Choose<RovingPulseDuration>("PulseDuration");
        // The range is assigned directly instead of being chosen, so its parent has to be set by
        // hand. A center of 40 ms with a radius of 50 reaches from -10 to 90 ms, which allows the
        // -9.9 ms in the table.
        duration.RovingBehavior = range;
        range.SetParent(duration);
    }

    /// <summary>A gap up to 90 ms behind the middle of a sound of up to 400 ms.</summary>
    private static void DrawGap(AssessmentInfo test, double shortest, double longestGap)
    {
        // A sound of 200 ms has its middle at 100, so a gap may be placed at up to 190 ms. One of
        // 2 ms still fits, and one of 40 ms runs past the end. In a sound of 100 ms, the middle is
        // at 50, and a place 90 ms behind it is already outside.
        var sound = test.StimulusCollection.Add<GapDetectionStimulus>("Noise", sound => sound.ApplyToStandardInterval = false);
        sound.Choose<RovingStimulusDuration>("StimulusDuration", drawn => drawn.RovingBehavior = Between(shortest, 400));
        sound.Choose<RovingGapDuration>("GapDuration", drawn => drawn.RovingBehavior = Between(1, longestGap));
        sound.Choose<RovingGapPosition>("GapPosition", drawn => drawn.RovingBehavior = Between(0, 90));

        static LinearRangeRove Between(double lowest, double highest) => new() { LowerBound = lowest, UpperBound = highest };
    }

    private static StimulusBase WithoutCatchTrials(StimulusBase sound)
    {
        // The task is found by going up from the sound, so the sound must have been added to an
        // assessment before.
        sound.GetAbove<AssessmentInfo>()!.TaskConfiguration.Choose<CatchTrialsOff>("CatchTrialScheme");
        return sound;
    }
}
