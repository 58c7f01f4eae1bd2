using System.Numerics;
using Quarl.Audio;
using Quarl.Parameters;
using Quarl.Parameters.Exceptions;

namespace Brisel.Stimuli;

/// <summary>
/// A hearing test whose sounds nobody hears: those of its first trial, and those to which the procedure leads whoever is nearly always right, or
/// nearly always wrong. What chance decides lies near the ends of its range.
/// </summary>
/// <param name="settings">Nobody else uses them.</param>
/// <param name="abort">Gives up before the next sound.</param>
internal sealed class RehearsedTest(AssessmentInfo settings, CancellationToken abort)
{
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

    /// <summary>What goes on for less behind another sound is no more than its ramp, in frames.</summary>
    public const int Moment = StimulusBase.SamplingRate / 50;

    private readonly List<double[]> draws = FindDraws(settings);

    /// <summary>What is rehearsed, as it is set.</summary>
    public AssessmentInfo Settings => settings;

    /// <summary>Whether there are standards that must differ from their targets.</summary>
    public bool NeedsDifference { get; } = settings.TaskConfiguration.HarmOfEqualSounds is not null;

    /// <summary>The first trial, and then the hardest and the easiest, where there are others.</summary>
    public List<RehearsedTrial> Trials { get; } = [];

    /// <summary>Where the values lay that chance decides whenever a sound got too long.</summary>
    public List<double[]> LongDraws { get; } = [];

    /// <summary>Whether a sound is so long, whatever chance decides, that somebody means it.</summary>
    public bool IsLong => draws.Count == 0;

    public bool HasEnd { get; private set; } = true;

    /// <exception cref="Exception">A sound can't be built, as in a run, which would end there.</exception>
    public async Task Play()
    {
        foreach (var steps in FindSteps())
        {
            RehearsedTrial trial = new(steps) { AreEqual = NeedsDifference, OutlastStandards = NeedsDifference };
            foreach (var draw in draws.ToArray())
            {
                try
                {
                    var built = await Build(settings, run => Lead(run, steps), draw, NeedsDifference ? [true, false] : [true]);
                    trial.AreEqual = trial.AreEqual && AreEqual(built[0], built[1]);
                    trial.OutlastStandards = trial.OutlastStandards && FindEnd(built[0]) > FindEnd(built[1]) + Moment;
                }
                catch (SoundTooLongException)
                {
                    draws.Remove(draw);
                    LongDraws.Add(draw);
                }
            }
            if (IsLong) return;
            Trials.Add(trial);
        }
    }

    /// <summary>Whether there is nothing to notice any more when what is led has a certain value.</summary>
    /// <param name="changed">Other settings than those of the test.</param>
    public async Task<bool> EqualsStandards(int place, double value, AssessmentInfo? changed = null)
    {
        try
        {
            // Other settings may leave more to chance, or less.
            var draw = changed is null ? draws[0] : FindDraws(changed)[0];
            var sounds = await Build(changed ?? settings, run => Put(run.Templates[place], value), draw, true, false);
            return AreEqual(sounds[0], sounds[1]);
        }
        catch (Exception failure) when (failure is StreamCompositionException or ParameterizedCompositionException or SoundTooLongException)
        {
            // No participant would hear that value.
            return false;
        }
    }

    /// <summary>Whether the first target and the last that was rehearsed sound alike, though the answers lead from one to the other.</summary>
    public async Task<bool> HasEqualTargets()
    {
        var (first, last) = (await BuildTarget(Trials[0]), await BuildTarget(Trials[^1]));
        return AreEqual(first, last);

        async Task<IQuarlStream> BuildTarget(RehearsedTrial trial) => (await Build(settings, run => Lead(run, trial.Steps), draws[0], true))[0];
    }

    /// <summary>The sounds that play together in an interval of the first trial.</summary>
    public async Task<List<RehearsedPart>> FindParts(bool isTarget)
    {
        var (run, renderer) = Begin(settings);
        await renderer.Rehearse(draws[0], isTarget);
        return
        [
            .. from part in renderer.RehearseParts(isTarget)
               let stimulus = settings.StimulusCollection.Stimuli[run.StimulusCollection.Stimuli.IndexOf(part.Stimulus)]
               let isEndless = part.Sound.ChannelSamples == IQuarlStream.Endless
               select new RehearsedPart(stimulus, isEndless ? 0 : FindBegin(part.Sound), isEndless ? IQuarlStream.Endless : FindEnd(part.Sound)),
        ];
    }

    /// <summary>The steps that somebody meets in a whole run who never slips.</summary>
    public IEnumerable<List<int>> FindStepsOfTheBest() => Lead(true, int.MaxValue);

    public AssessmentInfo BeginRun() => Begin(settings).Run;

    private (AssessmentInfo Run, StimulusCollectionRenderer Renderer) Begin(AssessmentInfo test)
    {
        abort.ThrowIfCancellationRequested();
        var run = test.Clone();
        return (run, run.Begin(new(), soundsInTrial: 2));
    }

    private async Task<IQuarlStream[]> Build(AssessmentInfo test, Action<AssessmentInfo> lead, double[] draw, params bool[] isTarget)
    {
        var (run, renderer) = Begin(test);
        lead(run);
        var sounds = await renderer.Rehearse(draw, isTarget);
        if (renderer.IsRehearsedWithoutEnd) HasEnd = false;
        return sounds;
    }

    /// <summary>
    /// Where in their ranges the values lie that chance decides: all near their lower ends, all near the upper ones, and then mixed, until any three
    /// have met in each way. A gap lies outside its sound only where the sound is short, and the gap long and late.
    /// </summary>
    private static List<double[]> FindDraws(AssessmentInfo test)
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

    /// <summary>The frame with which the silence before a sound ends.</summary>
    private static int FindBegin(IQuarlStream sound) => Math.Max(0, sound.Cache().Samples.AsSpan().IndexOfAnyExcept(0)) / sound.Channels;

    /// <summary>The frame with which the silence behind a sound begins.</summary>
    private static int FindEnd(IQuarlStream sound) => (sound.Cache().Samples.AsSpan().LastIndexOfAnyExcept(0) + 1) / sound.Channels;

    /// <summary>Gives what is led a value that none of its steps may have.</summary>
    private static void Put(ControlledParameterTemplate template, double value)
    {
        if (template is ControlledDoubleParameterTemplate number) number.StepTemplate = new SimpleDoubleListSteps { ValueList = $"{value}" };
        if (template is ControlledIntParameterTemplate whole) whole.StepTemplate = new SimpleIntListSteps { ValueList = $"{value}" };
        template.Initialize();
        template.StepTo(0);
    }

    /// <summary>The steps of all that is led: those of the first trial, the hardest and the easiest.</summary>
    private IEnumerable<List<int>> FindSteps()
    {
        var first = StepsOf(BeginRun());
        if (first.Count == 0 || settings.TaskConfiguration.GetAlgorithm() is not IBinaryOutcomeAlgorithm) return [first];
        List<int>[] met = [first, .. TrialsToSlip.SelectMany(trials => Lead(true, trials)), .. TrialsToSlip.SelectMany(trials => Lead(false, trials))];
        return [first, .. new[] { met.MaxBy(Enumerable.Sum)!, met.MinBy(Enumerable.Sum)! }.Where(steps => !steps.SequenceEqual(first))];
    }

    /// <summary>The steps that somebody meets in a whole run.</summary>
    private IEnumerable<List<int>> Lead(bool isGood, int trialsToSlip)
    {
        var run = BeginRun();
        var procedure = (IBinaryOutcomeAlgorithm)run.TaskConfiguration.GetAlgorithm();
        for (var trial = 1; trial < MostTrials; trial++)
        {
            procedure.SubmitTrialResult(trial % trialsToSlip == 0 ? !isGood : isGood);
            if (procedure.IsDone()) yield break;
            yield return StepsOf(run);
        }
    }

    private static void Lead(AssessmentInfo run, List<int> steps)
    {
        foreach (var (template, step) in run.Templates.Zip(steps)) template.StepTo(step);
    }

    private static List<int> StepsOf(AssessmentInfo run) => run.Templates.ConvertAll(template => template.Step);
}

/// <param name="Steps">Those of all that is led.</param>
internal sealed record RehearsedTrial(List<int> Steps)
{
    /// <summary>Whether target and standard sound alike, whatever chance decides.</summary>
    public bool AreEqual { get; set; }

    /// <summary>Whether the target is always heard for longer than the standard.</summary>
    public bool OutlastStandards { get; set; }
}

/// <summary>One of the sounds that play together, and when it can be heard, in frames.</summary>
internal readonly record struct RehearsedPart(StimulusBase Stimulus, int Begin, int End);
