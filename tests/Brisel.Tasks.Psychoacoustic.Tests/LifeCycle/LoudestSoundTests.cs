/*
 * Puts yes/no tests before somebody who never answers, or who hears down to a known level, and
 * measures the sound itself instead of going by the settings. Search builds an assessment whose
 * levels an algorithm leads, and Fill chooses its sounds. The tests then take the place of the
 * panel: they build a set, listen to it, and hand the answer to the algorithm until it is done.
 * Calibration and the safety limit are set before the assessment is built and begun.
 */
using Brisel.Stimuli;
using Brisel.Stimuli.Synthesized;
using Brisel.Stimuli.Transforms;
using Brisel.Stimuli.Transforms.Audiometry;
using Brisel.Testing;
using Brisel.Tests;
using Quarl.Audio;
using Quarl.Data;
using Quarl.Host;
using Quarl.Parameters;
using static Brisel.Tests.Assessments;

namespace Brisel.Tasks.Psychoacoustic.Tests;

/// <summary>
/// Somebody who hears nothing, in tests whose levels go up to 120 dB: they get the loudest sound that may be played and can be, never more, and
/// the test ends by itself.
/// </summary>
public sealed class LoudestSoundTests : IDisposable
{
    /// <summary>
    /// Step returns -1 whatever the answer was, and counts its calls, so End stops the procedure
    /// after 30 of them. That lies well within the 500 trials which the test allows.
    /// </summary>
    private const string LouderEachTime = """
        int trials = 0;
        int Initialize() { return 0; }
        int Step(bool lastTrialCorrect) { trials++; return -1; }
        bool End() { return trials >= 30; }
        double CalculateThreshold() { return -30.0; }
        """;

    private readonly HeadlessHost host = new();

    /// <summary>
    /// Each of the 9 sounds meets each of the 7 procedures, which makes 63 cases. The names are
    /// keys: the test matches them for calibration, limits and expected levels, and Fill for the
    /// sounds. A name that Fill doesn't list gets a single tone in dB SPL.
    /// </summary>
    public static TheoryData<string, Type> Cases =>
        new(
            from sound in (string[])["dB SPL", "dB HL", "one ear", "two levels", "with noise", "weak headphones", "weak headphones, noise", "no limit", "a weaker ear"]
            from procedure in (Type[])
            [
                typeof(ModifiedHughsonWestlakeAlgorithm), typeof(SimpleStaircaseAlgorithm), typeof(StagedStaircaseAlgorithm),
                typeof(AdaptiveScanAlgorithm), typeof(ProgressiveAlgorithm), typeof(ConstantStimulusAlgorithm), typeof(ScriptedAlgorithm),
            ]
            select (sound, procedure));

    public void Dispose() => host.Dispose();

    [Theory, MemberData(nameof(Cases))]
    public void Whoever_hears_nothing_gets_the_loudest_sound_and_the_test_goes_on(string sound, Type procedure)
    {
        // The prefix takes in both cases with weak headphones, with the tone and with the noise.
        if (sound.StartsWith("weak")) Calibrate(70);
        if (sound == "a weaker ear") BoxedHeadphones.Calibrate();
        // Without the limit, levels above 90 dB become possible, hence the higher ranges for these
        // two cases below.
        if (sound is "no limit" or "a weaker ear") PlayerData.GlobalData.SetBool("SafetyLimit", false);
        // These two go from the first value towards softer ones, whatever the answers.
        var assessment = Search(
            sound, procedure, first: procedure == typeof(ProgressiveAlgorithm) || procedure == typeof(ConstantStimulusAlgorithm) ? 120 : 60);
        var task = (YesNoTask)assessment.TaskConfiguration;
        if (task.Algorithm is ScriptedAlgorithm scripted) scripted.Script = LouderEachTime;

        var renderer = assessment.Begin(new(), 1);
        var (trials, loudest) = (0, 0.0);
        // The cap ends the loop for a procedure that never finishes. It then leaves 500 trials,
        // which the range of 4 to 499 below rejects.
        for (; !task.Algorithm.IsDone() && trials < 500; trials++)
        {
            renderer.BuildSet(true);
            Assert.Equal("", renderer.ErrorReport);
            var heard = renderer.Listen(0);
            var level = heard.LevelAt(AudioChannel.Left);
            loudest = Math.Max(loudest, level);
            // Samples beyond 1 would be clipped, so a loud level must not be reached by
            // overdriving the output.
            Assert.True(heard.Max(Math.Abs) <= 1);
            // The log has to hold what was really played, not what the step asked for. With a
            // second sound, the level heard is no longer that of the led one, so only single
            // sounds are compared. The audiometric cases log dB HL: a tone heard at 71 dB must be
            // logged as about 90.
            if (assessment.StimulusCollection.Stimuli.Count == 1) Assert.Equal(LoggedLevel(), sound switch { "dB HL" => level + 19, "a weaker ear" => level + 1.9, _ => level }, 0.3);
            task.Algorithm.SubmitTrialResult(false);
        }

        Assert.InRange(trials, 4, 499);
        // Steps are 5 dB wide, so under a limit of 90 dB the loudest one may be 85 or 90. The
        // upper bounds leave a few tenths for the measurement.
        var (least, most) = sound switch
        {
            "dB HL" => (70.5, 71.1),
            "weak headphones" => (84, 90.3),
            "weak headphones, noise" => (84, 90.3),
            // The left ear gets 110 dB HL, as the right one can.
            "a weaker ear" => (103, 108.2),
            "no limit" => (104.9, 118.1),
            _ => (85, 90.3),
        };
        Assert.InRange(loudest, least, most);
        assessment.PopulateOutputs(new());
        if (task.Algorithm is not ScriptedAlgorithm) Assert.Equal(1, (int)task.Algorithm.GetOutcomeMetaData()["StatusCode"]!);

        // Reads the value of the trial that was built last, so it belongs after BuildSet.
        double LoggedLevel() => double.Parse($"{assessment.GetLoggedParameters()["Target"]![0]!["Value"]}");
    }

    /// <summary>An earlier result may set the start, and other headphones may reach less. 120 dB can't be played here.</summary>
    [Theory]
    [InlineData(91, typeof(ModifiedHughsonWestlakeAlgorithm))]
    [InlineData(50, typeof(ModifiedHughsonWestlakeAlgorithm))]
    [InlineData(50, typeof(SimpleStaircaseAlgorithm))]
    [InlineData(50, typeof(StagedStaircaseAlgorithm))]
    public void Whoever_hears_well_gets_their_threshold_from_a_start_that_is_too_loud(double headphones, Type procedure)
    {
        Calibrate(headphones);
        var assessment = Search("dB SPL", procedure, first: 120);
        var renderer = assessment.Begin(new(), 1);
        var algorithm = ((YesNoTask)assessment.TaskConfiguration).Algorithm;
        while (!algorithm.IsDone())
        {
            renderer.BuildSet(true);
            // Steps of 5 dB from 120 come to 25, which is heard, and 20, which isn't. The
            // threshold must therefore lie from 20 to 25.
            algorithm.SubmitTrialResult(renderer.Listen(0).LevelAt(AudioChannel.Left) >= 21);
        }
        Assert.InRange(double.Parse($"{assessment.PopulateOutputs(new())[0]!["Threshold"]}"), 20, 25);
        Assert.Equal("The threshold was found.", $"{algorithm.GetOutcomeMetaData()["Status"]}");
    }

    [Theory]
    [InlineData("dB SPL", 90, 91, null)]
    [InlineData("dB SPL", 100, 91, "Nothing above 90 dB SPL will be played, though the steps go up to 100. That is the limit in the settings.")]
    [InlineData("dB HL", 100, 91, "Nothing above 90 dB HL will be played, though the steps go up to 100. That is the limit in the settings.")]
    [InlineData("dB SPL", 90, 55, "Nothing above 82 dB SPL will be played, though the steps go up to 90. These headphones reach no more.")]
    public void The_desk_says_what_wont_be_played_and_the_battery_begins_all_the_same(string sound, double highest, double headphones, string? reservation)
    {
        Calibrate(headphones);
        var assessment = New(sounds => Fill(sounds, sound));
        assessment.Choose<YesNoTask>("TaskConfiguration");
        var template = (ControlledDoubleParameterTemplate)assessment.Templates.Synchronize().Single();
        template.Controller = "Task Configuration.Algorithm";
        ((SimpleDoubleLinearSteps)template.StepTemplate).Maximum = highest;
        Assert.Equal(reservation, ((IQualifiedGroup)template.StepTemplate).FindReservation());
        // A reservation is no fault: in all four cases the assessment may begin.
        Assert.Empty(assessment.FindFaults());
    }

    /// <summary>A search in steps of 5 dB, from 120 dB down to 0.</summary>
    private static AssessmentInfo Search(string sound, Type procedure, double first)
    {
        var assessment = New(sounds => Fill(sounds, sound));
        var task = assessment.Choose<YesNoTask>("TaskConfiguration");
        // The procedure is known only as a Type here, so it is built through the property instead
        // of a generic Choose.
        PropertyGroupExtensions.Build(procedure, task, typeof(YesNoTask).GetProperty("Algorithm")!);
        assessment.BuildPartialPropertyGroup();
        // "two levels" has two templates. Both follow the same algorithm, so the two tones rise
        // together.
        foreach (var template in assessment.Templates.Synchronize().Cast<ControlledDoubleParameterTemplate>())
        {
            template.Controller = "Task Configuration.Algorithm";
            var steps = (SimpleDoubleLinearSteps)template.StepTemplate;
            (steps.BaseValue, steps.BaseStepSize, steps.Minimum, steps.Maximum) = (first, 5, 0, 120);
        }
        return assessment;
    }

    /// <summary>
    /// Gives both ears the same level. The results are pushed only after the calibration is
    /// finished.
    /// </summary>
    private static void Calibrate(double level)
    {
        Calibration.FinishCalibration(level, level);
        Calibration.PushCalibrationResults();
    }

    private static void Fill(StimulusCollection sounds, string kind)
    {
        var level = Complete<LevelRegulatorTransform>();
        level.Choose<ControlledStimulusLevel>("StimulusLevel");
        switch (kind)
        {
            case "dB HL" or "a weaker ear":
                sounds.AddTone(1000, 300, Complete<AudiometricLevelRegulatorTransform>(regulator =>
                    regulator.Choose<ControlledAudiometricStimulusLevel>("StimulusLevel")));
                break;
            // The test listens to the left channel, so the left ear has to be the one that leads,
            // and the other stays silent.
            case "one ear":
                sounds.AddTone(1000, 300, Complete<LevelRegulatorTransform>(regulator => regulator.Choose<DichoticStimulusLevel>("StimulusLevel", ears =>
                {
                    ears.Choose<LeftLeadingEar>("LouderEar");
                    ears.Choose<ControlledLouderEarLevel>("LouderEarLevel");
                    ears.Choose<DisabledSofterEarLevel>("SofterEarLevel");
                })));
                break;
            case "weak headphones, noise":
                sounds.Add<WhiteNoiseStimulus>("Noise", null, Cut(300), level);
                break;
            case "with noise":
                sounds.AddTone(1000, 300, level);
                // A noise of 88 dB and a tone of 90 dB would add up to about 92 dB, more than the
                // 90.3 that the test accepts.
                sounds.Add<WhiteNoiseStimulus>("Noise", null, Cut(300), Level(88));
                break;
            default:
                sounds.AddTone(1000, 300, level);
                break;
        }
        // Two tones of 90 dB each would come to about 93 dB together, so here the sum has to be
        // kept down, not only each tone.
        if (kind != "two levels") return;
        var other = Complete<LevelRegulatorTransform>();
        other.Choose<ControlledStimulusLevel>("StimulusLevel");
        sounds.AddTone(1500, 300, other);
    }
}
