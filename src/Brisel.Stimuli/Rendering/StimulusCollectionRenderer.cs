using Quarl.Audio;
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
    private readonly StimulusCollection stimulusCollection;
    private readonly SoundBase[] sounds;
    private readonly ThreadLocal<Random> randomizer = new(CustomRandom.Spawn);

    /// <summary>The latest build of each interval; none before its first.</summary>
    private readonly Task<IQuarlStream>?[] intervals;

    private string? errorReport;

    /// <param name="maxStimuli">The most intervals that a trial has.</param>
    public StimulusCollectionRenderer(StimulusCollection stimulusCollection, int maxStimuli)
    {
        this.stimulusCollection = stimulusCollection;
        intervals = new Task<IQuarlStream>?[maxStimuli];
        sounds = [.. stimulusCollection.Stimuli.Select(stimulus => stimulus.ConstructSound())];
        IEnumerable<IRandomizer> drawing = [.. stimulusCollection.Task.GetAll<IRandomizer>(), .. sounds];
        foreach (var group in drawing) group.AssignRandomizer(() => randomizer.Value!);
        InitiatePhase(GenerationPhase.Task);
    }

    /// <summary>The first thing that went wrong since this was last emptied, in words for the operator.</summary>
    public string ErrorReport
    {
        get => Volatile.Read(ref errorReport) ?? "";
        set => Volatile.Write(ref errorReport, value.Length == 0 ? null : value);
    }

    public bool AllSoundsReady => Enumerable.Range(0, intervals.Length).All(SoundReady);

    /// <summary>Begins to build a trial.</summary>
    /// <param name="isTarget">For each interval, whether it is the target.</param>
    public void BuildSet(params IEnumerable<bool> isTarget)
    {
        foreach (var sound in sounds) sound.PrepareForBuilding();
        InitiatePhase(GenerationPhase.Trial);
        RebuildSubset(isTarget, 0);
    }

    /// <summary>Begins to build one interval anew.</summary>
    public void RebuildStimulus(bool target, int index) => RebuildSubset([target], index);

    /// <summary>Begins to build neighbouring intervals anew.</summary>
    public void RebuildSubset(IEnumerable<bool> isTarget, int startingIndex)
    {
        OutputSettings.Refresh();
        foreach (var target in isTarget)
        {
            var index = startingIndex++;
            // Drawn here, so that chance doesn't depend on which thread builds what.
            var seed = randomizer.Value!.Next();
            var first = index > 0 && sounds.Any(sound => sound.FollowsFirstInterval) ? intervals[0] : null;
            intervals[index] = Task.Run(async () =>
            {
                if (first is not null) await first;
                return Build(target, index, seed);
            });
        }
    }

    /// <summary>Whether an interval is built, or has failed to.</summary>
    public bool SoundReady(int index)
    {
        // In virtual time, other threads take no time at all: a run comes out the same on every machine.
        if (Time.Provider is VirtualTime && intervals[index] is { } build) Task.WaitAny(build);
        return intervals[index] is { IsCompleted: true };
    }

    public IEnumerable<IQuarlStream> GetClips()
    {
        if (!AllSoundsReady) throw new InvalidOperationException("Sounds not ready!");
        return Enumerable.Range(0, intervals.Length).Select(GetClip);
    }

    /// <summary>A finished interval. For one that couldn't be built, the reason is thrown.</summary>
    public IQuarlStream GetClip(int index) => SoundReady(index)
        ? intervals[index]!.GetAwaiter().GetResult()
        : throw new InvalidOperationException($"Sound {index} not ready!");

    /// <summary>The renderer of a stimulus, for engines that ask it what it has presented.</summary>
    public T GetRenderer<T>() where T : SoundBase =>
        sounds.OfType<T>().FirstOrDefault() ?? throw new InvalidOperationException($"{typeof(T).Name} not found!");

    private void InitiatePhase(GenerationPhase phase)
    {
        foreach (var group in stimulusCollection.Task.GetAll<StimulusPropertyGroup>()) group.InitiatePhase(phase);
    }

    private IQuarlStream Build(bool target, int index, int seed)
    {
        try
        {
            randomizer.Value = new(seed);
            InitiatePhase(GenerationPhase.Interval);
            return BuildInterval(target, index);
        }
        catch (Exception failure)
        {
            Report(failure);
            throw;
        }
    }

    private IQuarlStream BuildInterval(bool target, int index)
    {
        List<IQuarlStream> parts = [.. sounds.Where(sound => !sound.UtilizesDeferredFeature()).Select(Build).OfType<IQuarlStream>()];
        var duration = parts.Select(part => part.Duration()).DefaultIfEmpty().Max();
        foreach (var sound in sounds.Where(sound => sound.UtilizesDeferredFeature()))
        {
            sound.UpdateDeferredDuration(duration);
            if (Build(sound) is { } part) parts.Add(part);
        }

        var transforms = stimulusCollection.TransformCollection;
        var interval = transforms.ApplyTransforms(parts.AddTogether(), target).SafeStereoUpChannel();
        var clip = interval.Cache();
        FinishedSound.Check(clip, transforms.HasLevelRegulation(target) ? [interval] : parts);
        return clip.OverridePresentationConstraints(interval.GetPresentationConstraints());

        IQuarlStream? Build(SoundBase sound) => sound.BuildStream(target, index);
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
}
