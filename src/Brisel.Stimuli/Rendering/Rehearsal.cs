using Quarl.Audio;
using Quarl.Parameters;

namespace Brisel.Stimuli;

/// <summary>
/// Builds sounds of a hearing test that nobody hears, to find what would stop participants: those of its first trial, and those to which the
/// procedure leads whoever is nearly always right, or nearly always wrong. Each time all that chance decides lies near one end of its range.
/// </summary>
public static class Rehearsal
{
    /// <summary>Two minutes. Whoever wants more on purpose mostly knows the sound, and to rehearse it would take seconds.</summary>
    internal const int MostFrames = 120 * StimulusBase.SamplingRate;

    /// <summary>Nobody sits through more.</summary>
    private const int MostTrials = 500;

    /// <summary>After how many trials even the best slip. It decides about which steps they leave out.</summary>
    private static readonly int[] TrialsToSlip = [5, 7, 10];

    private static readonly double[] EndsOfChance = [0.02, 0.98];

    /// <summary>What keeps the test from finding anything, and what to do about it; null when all is well, or when only the run can tell.</summary>
    /// <param name="test">A copy that nobody else uses. Its recordings are there.</param>
    /// <exception cref="Exception">A sound can't be built, as in a run, which would end there.</exception>
    public static async Task<string?> FindFault(AssessmentInfo test)
    {
        // Scripts may do more than choose a sound.
        if (test.GetKeyInfos().Any() || test.GetAll<IBescriptedPropertyGroup>().Any()) return null;

        // Nor does it matter who is to take part.
        test.StagePrecursor = new NoStagePrecursor();
        test = test.WithLevelRegulation(new());
        var harm = test.TaskConfiguration.HarmOfEqualSounds;
        List<(int Step, bool AreEqual)> met = [];
        var places = test.GetAll<RandomizingStimulusPropertyGroup>().Any() ? EndsOfChance : EndsOfChance[..1];
        foreach (var steps in FindSteps(test))
        {
            var areEqual = harm is not null;
            foreach (var place in places)
            {
                try
                {
                    var (run, renderer) = Begin(test);
                    foreach (var (template, step) in run.Templates.Zip(steps)) template.StepTo(step);
                    var sounds = await renderer.Rehearse(place, harm is null ? [true] : [true, false]);
                    areEqual = areEqual && sounds[0].Cache().Samples.AsSpan().SequenceEqual(sounds[1].Cache().Samples);
                }
                catch (SoundTooLongException)
                {
                    return null;
                }
            }
            met.Add((steps.Sum(), areEqual));
        }
        return met.TrueForAll(sounds => sounds.AreEqual) ? $"{harm} {AdviseOnStandards(test)}"
            // To present all values in any order has no direction.
            : met[0].AreEqual && met.Exists(sounds => sounds.Step > met[0].Step && !sounds.AreEqual) && test.TaskConfiguration.GetAlgorithm() is not ConstantStimulusAlgorithm
                ? "The first target sounds like the standards, and those that should be harder differ from them. "
                    + "Choose another Base Value, or another value for the standards, so that the steps lead towards them."
            : null;
    }

    /// <summary>Gives up on a sound that is too long for a rehearsal. What has no end yet gets one from its transforms.</summary>
    internal static IQuarlStream Within(this IQuarlStream sound, int mostFrames) =>
        sound.ChannelSamples is not IQuarlStream.Endless and var frames && frames > mostFrames ? throw new SoundTooLongException() : sound;

    /// <summary>The whole sound, or as much as shows what is wrong with one that has no end.</summary>
    internal static IQuarlStream Shorten(IQuarlStream sound) =>
        sound.ChannelSamples == IQuarlStream.Endless ? sound.Truncate(1.0) : sound.Within(MostFrames);

    /// <summary>How standards come to differ: in what plays, or in the value that the procedure leads, where they can have another one.</summary>
    private static string AdviseOnStandards(AssessmentInfo test)
    {
        var led = test.Templates.Synchronize().FirstOrDefault(template => template.ControlledParameter.GetAll<MirroredStandardBehavior<double>>().Any());
        return "Switch off \"Apply to Standard Interval\" in what people are to notice: a sound, or one of its transforms. "
            + (led is null ? "To compare it with another sound, add that for the standards alone."
                : $"If they are to notice only \"{led.GetAdaptiveTemplateTitle()}\", set its \"Standard Behavior\" to \"Fixed\" instead, with another value.");
    }

    private static (AssessmentInfo Run, StimulusCollectionRenderer Renderer) Begin(AssessmentInfo test)
    {
        var run = test.Clone();
        return (run, run.Begin(new(), soundsInTrial: 2));
    }

    /// <summary>The steps of all that is led: those of the first trial, the hardest and the easiest.</summary>
    private static IEnumerable<List<int>> FindSteps(AssessmentInfo test)
    {
        var first = StepsOf(Begin(test).Run);
        if (first.Count == 0 || test.TaskConfiguration.GetAlgorithm() is not IBinaryOutcomeAlgorithm) return [first];
        List<int>[] met = [first, .. TrialsToSlip.SelectMany(trials => Lead(test, true, trials)), .. TrialsToSlip.SelectMany(trials => Lead(test, false, trials))];
        return [first, .. new[] { met.MaxBy(Enumerable.Sum)!, met.MinBy(Enumerable.Sum)! }.Where(steps => !steps.SequenceEqual(first))];
    }

    /// <summary>The steps that somebody meets in a whole run.</summary>
    private static IEnumerable<List<int>> Lead(AssessmentInfo test, bool isGood, int trialsToSlip)
    {
        var (run, _) = Begin(test);
        var procedure = (IBinaryOutcomeAlgorithm)run.TaskConfiguration.GetAlgorithm();
        for (var trial = 1; trial < MostTrials; trial++)
        {
            procedure.SubmitTrialResult(trial % trialsToSlip == 0 ? !isGood : isGood);
            if (procedure.IsDone()) yield break;
            yield return StepsOf(run);
        }
    }

    private static List<int> StepsOf(AssessmentInfo run) => run.Templates.ConvertAll(template => template.Step);

    private sealed class SoundTooLongException : Exception;
}
