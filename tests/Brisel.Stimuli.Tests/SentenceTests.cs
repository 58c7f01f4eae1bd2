/*
 * Checks which callsign, color, number and talker the target and two maskers of a spatial release
 * stimulus choose, without playing a sound. Most tests first replace a selection on a track, then
 * call Speak, which hands out the random source, starts a trial and returns the sentences in the
 * order target, masker A, masker B. The tests rely on that order when they index the result. The
 * one on parallel building leaves the stimulus aside and works on a number selection alone.
 */
using Brisel.Stimuli;
using Brisel.Stimuli.SpatialRelease;
using Quarl.Parameters;
using static Brisel.Tests.Assessments;

namespace Brisel.Tests;

/// <summary>Who says what among others. No recordings are needed for that.</summary>
public class SentenceTests : HostedTests
{
    /// <summary>
    /// xUnit makes a new instance of the class for each test, so each one begins with the same seed
    /// and an unchanged stimulus.
    /// </summary>
    private readonly Random random = new(1);
    private readonly SpatialReleaseStimulus speech = Complete<SpatialReleaseStimulus>();

    private TargetCRMTrack Target => (TargetCRMTrack)speech.TargetProperties;

    private MaskingTrack MaskerA => (MaskingTrack)speech.MaskingTrackA;

    /// <summary>
    /// The cast throws once DisabledMaskingTrack is chosen for track B. Speak therefore reads that
    /// track with "as" and leaves its sentence out.
    /// </summary>
    private MaskingTrack MaskerB => (MaskingTrack)speech.MaskingTrackB;

    [Fact]
    public void All_say_something_else_and_the_target_never_the_same_twice()
    {
        Target.Choose<RandomCallsign>("CallsignSelection");
        // Silence stands in for a trial before the first, so that the loop needs no special case.
        // Numbers are not compared with the trial before, so the target may repeat one.
        var before = SpatialReleaseTrackInfo.Silence;
        for (var trial = 0; trial < 100; trial++)
        {
            var said = Speak();
            Assert.Distinct(said.Select(sentence => sentence.Callsign));
            Assert.Distinct(said.Select(sentence => sentence.Color));
            Assert.Distinct(said.Select(sentence => sentence.Number));
            Assert.Distinct(said.Select(sentence => sentence.Talker));
            Assert.NotEqual(before.Callsign, said[0].Callsign);
            Assert.NotEqual(before.Color, said[0].Color);
            Assert.NotEqual(before.Talker, said[0].Talker);
            before = said[0];
        }
    }

    [Fact]
    public void Where_exclusions_leave_nobody_somebody_speaks_all_the_same()
    {
        Target.Choose<FixedTalker>("TalkerSelection", talker => talker.Talker = Talker._6);
        // With one talker fixed and only green left, the three voices cannot differ. They must
        // then share both instead of failing or waiting for a free choice.
        var color = Target.Choose<CustomRandomColorSelection>("ColorSelection");
        (color.Blue, color.Red, color.White) = (false, false, false);
        for (var trial = 0; trial < 3; trial++)
        {
            Assert.All(Speak(), sentence => Assert.Equal((Talker._6, SelectionColor.Green), (sentence.Talker, sentence.Color)));
        }
        Assert.Null(color.FindFault());
        color.Green = false;
        Assert.NotNull(color.FindFault());
    }

    [Fact]
    public void All_intervals_of_a_trial_say_the_same_also_when_they_are_built_side_by_side()
    {
        var numbers = Complete<CustomRandomSimpleNumberSelection>();
        numbers.AssignRandomizer(() =>
        {
            // The pause keeps the first thread inside its choice while the others arrive. Without
            // it they might run one after another, and a race would go unnoticed.
            Thread.Sleep(2);
            return Random.Shared;
        });
        for (var trial = 0; trial < 10; trial++)
        {
            numbers.InitiatePhase(GenerationPhase.Trial);
            var said = new SelectionNumber[3];
            Thread[] builders = [.. said.Select((_, i) => new Thread(() => said[i] = numbers.Choose()))];
            foreach (var builder in builders) builder.Start();
            foreach (var builder in builders) builder.Join();
            Assert.Single(said.Distinct());
        }
    }

    [Fact]
    public void Maskers_can_keep_their_words_or_repeat_those_of_the_target()
    {
        // Speak starts only the Trial phase, so a number that is generated per Task stays the same
        // through all 60 trials.
        MaskerA.Choose<RandomMaskerNumber>("NumberSelection", number => number.GenerationFrequency = GenerationPhase.Task);
        MaskerB.Choose<MatchTarget<SelectionNumber>>("NumberSelection");
        // ToArray matters here: each call of Speak starts a new trial, so a lazy query would give
        // other sentences to each assertion.
        var said = Enumerable.Range(0, 60).Select(_ => Speak()).ToArray();
        Assert.Single(said.Select(trial => trial[1].Number).Distinct());
        Assert.All(said, trial => Assert.Equal(trial[0].Number, trial[2].Number));
        Assert.Equal(8, said.Select(trial => trial[0].Number).Distinct().Count());
    }

    [Fact]
    public void All_languages_that_are_spoken_are_asked_for_before_a_battery()
    {
        speech.Choose<DisabledMaskingTrack>("MaskingTrackB");
        Assert.Equal([ModuleType.CoordinateResponse_EN], Modules());
        // The target goes on speaking English, so the Spanish module is added to the English one
        // and does not replace it.
        MaskerA.Choose<CustomRandomMaskerTalker>("TalkerSelection", talker => talker.TalkerLanguage = TalkerLanguage.Spanish);
        Assert.Equal([ModuleType.CoordinateResponse_EN, ModuleType.CoordinateResponse_SP], Modules());
        var masker = Speak()[1];
        Assert.Equal((TalkerLanguage.Spanish, true), (masker.Language, masker.Serialize()["callsign"]!.ToString() is not "Charlie" and not "Baron"));
        Assert.Equal(
            """{"callsign":"None","number":9,"color":"MAX","talker":8,"language":"None"}""", SpatialReleaseTrackInfo.Silence.Serialize().ToJsonString());

        SortedSet<ModuleType> Modules()
        {
            var modules = new SortedSet<ModuleType>();
            speech.PopulateModuleTypes(modules);
            return modules;
        }
    }

    /// <summary>What the target and the maskers say in the next trial.</summary>
    private SpatialReleaseTrackInfo[] Speak()
    {
        // Random sources are handed out before the phase starts, so that whatever is drawn from
        // then on comes from the seeded one.
        foreach (var group in speech.GetAll<IRandomizer>()) group.AssignRandomizer(() => random);
        foreach (var group in speech.GetAll<StimulusPropertyGroup>()) group.InitiatePhase(GenerationPhase.Trial);
        var rival = speech.MaskingTrackB as MaskingTrack;
        return
        [
            Target.ChooseSentence(), MaskerA.ChooseSentence(Target, rival),
            .. rival is null ? [] : new[] { rival.ChooseSentence(Target, MaskerA) },
        ];
    }
}
