using System.Numerics;
using Quarl.Audio;
using Quarl.Parameters;
using Quarl.Parameters.Exceptions;

namespace Brisel.Stimuli;

/// <summary>
/// Builds sounds of a hearing test that nobody hears, to find what would stop participants: those of its first trial, and those to which the
/// procedure leads whoever is nearly always right, or nearly always wrong. What chance decides lies near the ends of its range.
/// </summary>
public static class Rehearsal
{
    /// <summary>Two minutes. Whoever wants more on purpose mostly knows the sound, and to rehearse it would take seconds.</summary>
    internal const int MostFrames = 120 * StimulusBase.SamplingRate;

    /// <summary>Nobody sits through more.</summary>
    private const int MostTrials = 500;

    /// <summary>After how many trials even the best slip. It decides about which steps they leave out.</summary>
    private static readonly int[] TrialsToSlip = [5, 7, 10];

    /// <summary>
    /// How far from the ends of its range a value is rehearsed that chance decides, as a part of that range. At the very ends, rounding counts.
    /// </summary>
    private const double AtEnd = 0.001;

    /// <summary>By how much of its peak a sound may differ from another one for nothing but rounding.</summary>
    private const float Rounding = 0.0001f;

    /// <summary>What keeps the test from finding anything, and what to do about it; null when all is well, or when only the run can tell.</summary>
    /// <param name="test">A copy that nobody else uses. Its recordings are there.</param>
    /// <param name="abort">Gives up before the next sound.</param>
    /// <exception cref="Exception">A sound can't be built, as in a run, which would end there.</exception>
    public static async Task<string?> FindFault(AssessmentInfo test, CancellationToken abort = default)
    {
        abort.ThrowIfCancellationRequested();
        // Scripts may do more than choose a sound.
        if (test.GetKeyInfos().Any() || test.GetAll<IBescriptedPropertyGroup>().Any()) return null;

        // Nor does it matter who is to take part.
        test.StagePrecursor = new NoStagePrecursor();
        var sounds = test.StimulusCollection;
        test = test.WithLevelRegulation(new());
        var harm = test.TaskConfiguration.HarmOfEqualSounds;
        List<(List<int> Steps, bool AreEqual)> met = [];
        var draws = FindDraws(test);
        try
        {
            foreach (var steps in FindSteps(test))
            {
                var areEqual = harm is not null;
                foreach (var draw in draws)
                {
                    abort.ThrowIfCancellationRequested();
                    var (run, renderer) = Begin(test);
                    foreach (var (template, step) in run.Templates.Zip(steps)) template.StepTo(step);
                    var built = await renderer.Rehearse(draw, harm is null ? [true] : [true, false]);
                    areEqual = areEqual && AreEqual(built[0], built[1]);
                }
                met.Add((steps, areEqual));
            }
            if (met.TrueForAll(trial => trial.AreEqual))
            {
                return $"{harm} " + (LosesLevels(sounds)
                    ? "The level regulator on the page \"Transforms\" makes all of them equally loud. Delete it there, if they are to differ in their level."
                    : AdviseOnStandards(test));
            }
            // To present all values in any order has no direction, nor has a single one.
            if (harm is null || met.Count == 1 || test.TaskConfiguration.GetAlgorithm() is ConstantStimulusAlgorithm) return null;
            var hardest = met.MaxBy(trial => trial.Steps.Sum());
            if (!met[0].AreEqual) return await FindWrongWay(test, met[0].Steps, hardest.Steps, abort);
            return hardest.AreEqual ? null
                : "The first target sounds like the standards, and those that should be harder differ from them. "
                    + "Choose another Base Value within its limits, or another value for the standards, so that the steps lead towards them.";
        }
        catch (SoundTooLongException)
        {
            return null;
        }
    }

    /// <summary>Gives up on a sound that is too long for a rehearsal. What has no end yet gets one from its transforms.</summary>
    internal static IQuarlStream Within(this IQuarlStream sound, int mostFrames) =>
        sound.ChannelSamples is not IQuarlStream.Endless and var frames && frames > mostFrames ? throw new SoundTooLongException() : sound;

    /// <summary>The whole sound, or as much as shows what is wrong with one that has no end.</summary>
    internal static IQuarlStream Shorten(IQuarlStream sound) =>
        sound.ChannelSamples == IQuarlStream.Endless ? sound.Truncate(1.0) : sound.Within(MostFrames);

    /// <summary>
    /// Where in their ranges the values lie that chance decides: all near their lower ends, all near the upper ones, and then mixed, until any three
    /// have met in each way. A gap lies outside its sound only where the sound is short, and the gap long and late.
    /// </summary>
    private static double[][] FindDraws(AssessmentInfo test)
    {
        var values = test.GetAll<IRandomizer>().Count(ChanceAt.Decides);
        var draws = Math.Max(1, BitOperations.RoundUpToPowerOf2(2 * (uint)values));
        return
        [
            .. from draw in Enumerable.Range(0, (int)draws)
               select Enumerable.Range(0, values).Select(value => IsHigh(draw, value) ? 1 - AtEnd : AtEnd).ToArray(),
        ];

        // An orthogonal array of strength 3: bit by bit, no two odd numbers make a third one.
        static bool IsHigh(int draw, int value) => BitOperations.PopCount((uint)(draw & (2 * value + 1))) % 2 == 1;
    }

    private static bool AreEqual(IQuarlStream sound, IQuarlStream other)
    {
        var (samples, others) = (sound.Cache().Samples, other.Cache().Samples);
        if (samples.Length != others.Length) return false;
        var tolerance = Rounding * samples.Select(Math.Abs).DefaultIfEmpty().Max();
        return samples.Zip(others).All(pair => Math.Abs(pair.First - pair.Second) <= tolerance);
    }

    /// <summary>Whether targets and standards have levels of their own, and another one after that.</summary>
    private static bool LosesLevels(StimulusCollection sounds) =>
        sounds.TransformCollection.Transforms.Exists(transform => transform.RegulatesLevel && transform.ShouldApply(true) && transform.ShouldApply(false))
        && sounds.Stimuli.Exists(sound => sound.TransformCollection.Transforms.Exists(transform => transform.RegulatesLevel
            && (sound.AppliesTo(true) && transform.ShouldApply(true)) != (sound.AppliesTo(false) && transform.ShouldApply(false))));

    /// <summary>How standards come to differ: in a value that can have another one there, or in what plays.</summary>
    private static string AdviseOnStandards(AssessmentInfo test)
    {
        if (!test.GetAll<MirroredStandardBehavior<double>>().Any())
        {
            return "Switch off \"Apply to Standard Interval\" in what people are to notice: a sound, or one of its transforms. "
                + "To compare it with another sound, add that for the standards alone.";
        }
        var led = test.Templates.Synchronize().FirstOrDefault(template => template.ControlledParameter.GetAll<MirroredStandardBehavior<double>>().Any());
        var value = led is null ? "one value of a sound" : $"\"{led.GetAdaptiveTemplateTitle()}\"";
        var example = led?.ControlledParameter is IGapDuration or IGapDepth ? ": 0 for no gap" : "";
        return $"If people are to notice only {value}, set its \"Standard Behavior\" to \"Fixed\", and enter another value there{example}. "
            + "If they are to notice the whole sound, switch off its \"Apply to Standard Interval\".";
    }

    /// <summary>Finds a value that gets easier on its way to the hardest step, since it leaves that of the standards behind.</summary>
    private static async Task<string?> FindWrongWay(AssessmentInfo test, List<int> first, List<int> hardest, CancellationToken abort)
    {
        foreach (var (place, template) in Begin(test).Run.Templates.Index())
        {
            // Where a limit lets nothing get harder than the first trial, an easier step shows where it leads.
            var start = first[place] == hardest[place] ? first[place] - 1 : first[place];
            var (from, to) = (template.GetThresholdValue(start), template.GetThresholdValue(hardest[place]));
            foreach (var standard in template.ControlledParameter.FindStandards().Distinct())
            {
                var isPast = from < standard && standard < to || to < standard && standard < from;
                if (!isPast && Math.Abs(to - standard) <= Math.Abs(from - standard)) continue;
                if (await EqualsStandards(test, place, standard, abort)) return AdviseOnSteps(template, from, standard, isPast);
            }
        }
        return null;
    }

    /// <summary>Whether there is nothing to notice any more when what is led has a certain value.</summary>
    private static async Task<bool> EqualsStandards(AssessmentInfo test, int place, double value, CancellationToken abort)
    {
        abort.ThrowIfCancellationRequested();
        var (run, renderer) = Begin(test);
        Put(run.Templates[place], value);
        try
        {
            var sounds = await renderer.Rehearse(FindDraws(test)[0], true, false);
            return AreEqual(sounds[0], sounds[1]);
        }
        catch (Exception failure) when (failure is StreamCompositionException or ParameterizedCompositionException)
        {
            // No participant would hear that value.
            return false;
        }
    }

    private static string AdviseOnSteps(ControlledParameterTemplate template, double first, double standard, bool isPast)
    {
        var title = template.GetAdaptiveTemplateTitle();
        var others = $"what the standards have ({$"{standard} {template.ControlledParameter.Unit}".Trim()})";
        var (direction, limit) = standard < first ? ("on", "Minimum") : ("off", "Maximum");
        var remedy = template is ControlledDoubleParameterTemplate { StepTemplate: SimpleDoubleListSteps }
            or ControlledIntParameterTemplate { StepTemplate: SimpleIntListSteps }
                ? $"List only values from {first} to {standard}."
            : isPast ? $"Set its {limit} to {standard}."
            : $"Switch \"Decrease Value On Step Down\" {direction}, and set its {limit} to {standard}.";
        return isPast ? $"\"{title}\" goes past {others}, and then it gets easier again. {remedy}"
            : $"\"{title}\" leads away from {others}, so it gets easier after right answers. {remedy}";
    }

    /// <summary>Gives what is led a value that none of its steps may have.</summary>
    private static void Put(ControlledParameterTemplate template, double value)
    {
        if (template is ControlledDoubleParameterTemplate number) number.StepTemplate = new SimpleDoubleListSteps { ValueList = $"{value}" };
        if (template is ControlledIntParameterTemplate whole) whole.StepTemplate = new SimpleIntListSteps { ValueList = $"{value}" };
        template.Initialize();
        template.StepTo(0);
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
