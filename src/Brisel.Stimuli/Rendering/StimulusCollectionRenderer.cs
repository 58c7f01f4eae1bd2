using System.Text.Json.Nodes;
using Quarl.Audio;
using Quarl.Audio.Audiometry;
using Quarl.Host;
using Quarl.Mathematics;
using Quarl.Parameters;
using Quarl.Parameters.Exceptions;

namespace Brisel.Stimuli;

/// <summary>
/// Builds the sounds of a task's trials: all intervals of a trial at the same time, each on a worker thread and whole, so that
/// playing them only reads memory.
/// </summary>
public sealed class StimulusCollectionRenderer
{
    /// <summary>To how much of what is too loud a softer level must lead, or it has nothing to do with it.</summary>
    private const double LeastHelp = 0.99;

    private readonly StimulusCollection stimulusCollection;
    private readonly SoundBase[] sounds;
    private readonly ThreadLocal<Random> randomizer = new(CustomRandom.Spawn);

    /// <summary>The latest build of each interval; none before its first.</summary>
    private readonly Task<Interval>?[] intervals;

    private string? errorReport;
    private bool isRehearsal;

    /// <param name="maxStimuli">The most intervals that a trial has.</param>
    public StimulusCollectionRenderer(StimulusCollection stimulusCollection, int maxStimuli)
    {
        this.stimulusCollection = stimulusCollection;
        intervals = new Task<Interval>?[maxStimuli];
        sounds = [.. stimulusCollection.Stimuli.Select(stimulus => stimulus.ConstructSound())];
        IEnumerable<IRandomizer> drawing = [.. stimulusCollection.Task.GetAll<IRandomizer>(), .. sounds];
        foreach (var group in drawing) group.AssignRandomizer(() => randomizer.Value!);
        GenerationPhase.Task.Begin(stimulusCollection.Task);
    }

    /// <summary>The first thing that went wrong since this was last emptied, in words for the operator.</summary>
    public string ErrorReport
    {
        get => Volatile.Read(ref errorReport) ?? "";
        set => Volatile.Write(ref errorReport, value.Length == 0 ? null : value);
    }

    /// <summary>Whether something in a rehearsal would have gone on for ever.</summary>
    internal bool IsRehearsedWithoutEnd { get; private set; }

    public bool AllSoundsReady => Enumerable.Range(0, intervals.Length).All(SoundReady);

    /// <summary>Begins to build a trial.</summary>
    /// <param name="isTarget">For each interval, whether it is the target.</param>
    public void BuildSet(params IEnumerable<bool> isTarget) => BuildSet(_ => true, isTarget);

    /// <summary>
    /// Begins to build a trial anew that has come to nothing. Chance draws again, but the files that a script has named stay: the next ones
    /// belong to the next trial.
    /// </summary>
    /// <param name="isTarget">For each interval, whether it is the target.</param>
    public void RebuildSet(params IEnumerable<bool> isTarget) => BuildSet(group => group is not ScriptedImportScheme, isTarget);

    /// <summary>Begins to build one interval anew.</summary>
    public void RebuildStimulus(bool target, int index) => RebuildSubset([target], index);

    /// <summary>Begins to build neighbouring intervals anew.</summary>
    public void RebuildSubset(IEnumerable<bool> isTarget, int startingIndex)
    {
        OutputSettings.Refresh();
        // Drawn here, so that chance doesn't depend on which thread builds what.
        Order[] orders = [.. isTarget.Select((target, place) => new Order(target, startingIndex + place, randomizer.Value!.Next()))];
        var first = startingIndex > 0 ? intervals[0] : null;
        var set = Work.Run(async () =>
        {
            var builds = await BuildPlayable(orders, first);
            // Sounds that wait for the first one fail with it.
            foreach (var failure in FailuresOf(builds).Distinct()) Report(failure);
            return builds;
        });
        foreach (var (place, order) in orders.Index()) intervals[order.Index] = Work.Run(async () => await (await set)[place]);
    }

    /// <summary>
    /// Builds the sounds of a trial for nobody to hear. Chance decides the same in all of them, so that only the settings make them differ. Where a
    /// sound can't be built, the reason is thrown.
    /// </summary>
    /// <param name="draw">Where in its range each value lies that chance decides (<see cref="ChanceAt.Decides"/>), from 0 to 1.</param>
    /// <param name="isTarget">For each sound, whether it is the target.</param>
    internal async Task<IQuarlStream[]> Rehearse(double[] draw, params bool[] isTarget)
    {
        OutputSettings.Refresh();
        isRehearsal = true;
        AudiometricCalibration.GoUnheard();
        foreach (var (value, place) in stimulusCollection.Task.GetAll<IRandomizer>().Where(ChanceAt.Decides).Zip(draw))
        {
            var chance = new ChanceAt(place);
            value.AssignRandomizer(() => chance);
        }
        GenerationPhase.Task.Begin(stimulusCollection.Task);
        foreach (var sound in sounds)
        {
            sound.MostFrames = RehearsedLength.MostFrames;
            sound.PrepareForBuilding();
        }
        GenerationPhase.Trial.Begin(stimulusCollection.Task);
        var builds = await BuildPlayable([.. isTarget.Select((target, index) => new Order(target, index, Seed: 1))], first: null);
        return [.. builds.Select(build => build.GetAwaiter().GetResult().Clip)];
    }

    /// <summary>The sounds of a rehearsed interval, each by itself.</summary>
    internal IEnumerable<(StimulusBase Stimulus, IQuarlStream Sound)> RehearseParts(bool target)
    {
        AudiometricCalibration.GoUnheard();
        GenerationPhase.Interval.Begin(stimulusCollection.Task);
        return BuildParts(target, 0).Select(part => (part.Source.Stimulus, part.Sound));
    }

    /// <summary>Whether an interval is built, or has failed to.</summary>
    public bool SoundReady(int index) => intervals[index] is { IsCompleted: true };

    public IEnumerable<IQuarlStream> GetClips()
    {
        if (!AllSoundsReady) throw new InvalidOperationException("Sounds not ready!");
        return Enumerable.Range(0, intervals.Length).Select(GetClip);
    }

    /// <summary>A finished interval. For one that couldn't be built, the reason is thrown.</summary>
    public IQuarlStream GetClip(int index) => GetInterval(index).Clip;

    /// <summary>What was up to chance in a finished interval, and the calibration that its level rests on, for the log.</summary>
    public JsonObject GetRecord(int index)
    {
        var record = (JsonObject)GetInterval(index).Record.DeepClone();
        record["Calibration"] = DescribeCalibration();
        return record;
    }

    /// <summary>The renderer of a stimulus, for panels that ask it what it has presented.</summary>
    public T GetRenderer<T>() where T : SoundBase =>
        sounds.OfType<T>().FirstOrDefault() ?? throw new InvalidOperationException($"{typeof(T).Name} not found!");

    /// <param name="choosesAnew">Whether something hears that a trial begins.</param>
    private void BuildSet(Func<StimulusPropertyGroup, bool> choosesAnew, IEnumerable<bool> isTarget)
    {
        foreach (var sound in sounds) sound.PrepareForBuilding();
        foreach (var group in stimulusCollection.Task.GetAll<StimulusPropertyGroup>().Where(choosesAnew)) group.InitiatePhase(GenerationPhase.Trial);
        RebuildSubset(isTarget, 0);
    }

    private Interval GetInterval(int index) => SoundReady(index)
        ? intervals[index]!.GetAwaiter().GetResult()
        : throw new InvalidOperationException($"Sound {index} not ready!");

    /// <summary>
    /// Builds intervals that belong together. Where they turn out louder than can be played, the levels that a procedure leads give way, as far
    /// as that helps: whoever hears badly gets the loudest sound that there is, and not the end of the battery.
    /// </summary>
    /// <param name="first">The first interval of the trial, if it isn't among them.</param>
    private async Task<Task<Interval>[]> BuildPlayable(Order[] orders, Task<Interval>? first)
    {
        for (var lastExcess = double.PositiveInfinity; ;)
        {
            var builds = new Task<Interval>[orders.Length];
            for (var i = 0; i < orders.Length; i++)
            {
                var (order, before) = (orders[i], orders[i].Index > 0 && sounds.Any(sound => sound.FollowsFirstInterval) ? first ?? builds[0] : null);
                builds[i] = Task.Run(async () =>
                {
                    if (before is not null) await before;
                    return Build(order);
                });
            }

            await Task.WhenAll((IEnumerable<Task>)builds).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
            var excess = FailuresOf(builds).OfType<StreamCompositionException>().Select(failure => failure.Excess).DefaultIfEmpty().Max();
            if (!(excess > 0 && excess < LeastHelp * lastExcess && ControlledLevel.TrySoften(stimulusCollection.Task, excess))) return builds;
            lastExcess = excess;
        }
    }

    private static IEnumerable<Exception> FailuresOf(Task<Interval>[] builds) => builds.Select(build => build.Exception?.InnerException).OfType<Exception>();

    private Interval Build(Order order)
    {
        randomizer.Value = new(order.Seed);
        GenerationPhase.Interval.Begin(stimulusCollection.Task);
        return new(BuildInterval(order.IsTarget, order.Index), Describe(order.Seed));
    }

    private IQuarlStream BuildInterval(bool target, int index)
    {
        if (!stimulusCollection.Stimuli.Exists(stimulus => stimulus.AppliesTo(true) || stimulus.AppliesTo(false)))
        {
            throw new StreamCompositionException("This assessment has no stimulus that is ever heard.");
        }

        var built = BuildParts(target, index);
        var parts = built.ConvertAll(part => part.Sound);
        var transforms = stimulusCollection.TransformCollection;
        var interval = transforms.ApplyTransforms(parts.AddTogether(), target).SafeStereoUpChannel();
        if (isRehearsal)
        {
            if (interval.ChannelSamples == IQuarlStream.Endless) IsRehearsedWithoutEnd = true;
            interval = interval.Shorten();
        }
        var clip = interval.Cache();
        // Silence that is meant, as in a catch trial, has no stimuli at all.
        if (target && parts.Count > 0 && !clip.Samples.AsSpan().ContainsAnyExcept(0))
        {
            var hasLength = built.Exists(part => !part.Source.UtilizesDeferredFeature() && part.Sound.Duration() > 0);
            throw new StreamCompositionException("There is nothing to hear in the target. " + (hasLength || !sounds.Any(sound => sound.UtilizesDeferredFeature())
                ? "Do its stimuli have a length, and its files a sound?"
                : "A \"Deferred Truncator\" cuts a sound to the length of the others, and there are none. Choose a \"Truncator\"."));
        }

        var finished = clip.OverridePresentationConstraints(interval.GetPresentationConstraints());
        // A regulator takes its sounds for unlike ones. Equal tones have up to 3 dB more, which only the samples tell.
        FinishedSound.Check(clip, !transforms.HasLevelRegulation(target) ? parts : parts.Count > 1 ? [finished] : [interval]);
        if (!stimulusCollection.HasLevelRegulation(target))
        {
            throw new StreamCompositionException("The sound has no known level. Add a level regulator that applies to all of it.");
        }

        return finished;
    }

    /// <summary>The sounds that play together in an interval. Those that are as long as the others come last.</summary>
    private List<(SoundBase Source, IQuarlStream Sound)> BuildParts(bool target, int index)
    {
        List<(SoundBase, IQuarlStream Sound)> parts = [];
        foreach (var source in sounds.Where(source => !source.UtilizesDeferredFeature())) Add(source);
        var duration = parts.Select(part => part.Sound.Duration()).DefaultIfEmpty().Max();
        foreach (var source in sounds.Where(source => source.UtilizesDeferredFeature()))
        {
            source.UpdateDeferredDuration(duration);
            Add(source);
        }
        return parts;

        void Add(SoundBase source)
        {
            if (source.BuildStream(target, index) is { } sound) parts.Add((source, sound));
        }
    }

    private JsonObject Describe(int seed) => new()
    {
        // Brings back all that was drawn while the interval was built, noise included.
        ["Seed"] = seed,
        ["Drawn"] = new JsonArray(
        [
            .. from drawn in stimulusCollection.GetAll<RandomizingStimulusPropertyGroup>()
               where drawn.DrawnValues.Count > 0
               select new JsonObject
               {
                   ["Title"] = drawn.GetGroupAttribute()?.Title,
                   ["Path"] = drawn.GetGroupPath(true),
                   ["Value"] = string.Join(' ', drawn.DrawnValues),
               },
        ]),
    };

    /// <summary>Not while a sound is built: headphones may be connected between that and the moment when it is heard.</summary>
    private static JsonObject DescribeCalibration()
    {
        var (left, right) = Calibration.InForce;
        var calibration = new JsonObject
        {
            ["LeftLevel"] = left,
            ["RightLevel"] = right,
            ["Calibrated"] = Calibration.IsCalibrated,
            ["HearingLevels"] = AudiometricCalibration.GetCustomCalibration()?.CalibrationDate.ToString("O") ?? "Nominal",
        };
        if (AudiometricCalibration.OtherDevice is { } device) calibration["HearingLevelsDevice"] = device;
        return calibration;
    }

    private void Report(Exception failure)
    {
        var report = failure switch
        {
            ParameterizedCompositionException => $"{failure.Message} ({failure.Source})",
            StreamCompositionException => failure.Message,
            _ => $"An unknown error occurred.  Message: {failure.Message}",
        };
        Interlocked.CompareExchange(ref errorReport, report, null);
        if (failure is not (ParameterizedCompositionException or StreamCompositionException))
        {
            Log.Error($"Failed to build sound of type {nameof(StimulusCollectionRenderer)}", failure);
        }
    }

    private readonly record struct Order(bool IsTarget, int Index, int Seed);

    private sealed record Interval(IQuarlStream Clip, JsonObject Record);
}
