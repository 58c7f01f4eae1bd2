using Quarl.Audio;
using Quarl.Mathematics;
using Quarl.Parameters;

namespace Brisel.Stimuli;

/// <summary>Renders one stimulus, on whichever threads its intervals are built.</summary>
public abstract class SoundBase(StimulusBase stimulus) : IRandomizer
{
    protected const int SamplingRate = StimulusBase.SamplingRate;

    private readonly ThreadLocal<Random> ownRandomizer = new(CustomRandom.Spawn);
    private Func<Random>? randomizer;

    internal StimulusBase Stimulus => stimulus;

    /// <summary>The generator of the calling thread.</summary>
    protected Random Randomizer => randomizer?.Invoke() ?? ownRandomizer.Value!;

    /// <summary>Lets the sound draw from the generators of its task.</summary>
    public void AssignRandomizer(Func<Random> randomizerGetter) => randomizer = randomizerGetter;

    /// <summary>Longer sounds are given up in a <see cref="Rehearsal"/>. Those for participants may have any length.</summary>
    internal int MostFrames { get; set; } = IQuarlStream.Endless;

    /// <summary>Whether the first interval of a trial has to be built before the others.</summary>
    public virtual bool FollowsFirstInterval => false;

    /// <summary>Called once for each trial, before any of its intervals is built.</summary>
    public virtual void PrepareForBuilding()
    {
    }

    /// <summary>The stimulus as an interval presents it, or nothing where it doesn't belong.</summary>
    /// <param name="index">The interval's place in the trial.</param>
    public IQuarlStream? BuildStream(bool target, int index)
    {
        if (!stimulus.AppliesTo(target)) return null;
        var sound = stimulus.TransformCollection.ApplyTransforms(BuildBuffer(target, index)?.Within(MostFrames), target)?.Within(MostFrames);

        // Participants would be asked about silence, and their answers would show a hearing loss.
        return sound is { ChannelSamples: > 0 } && sound.GetChannelRMS().All(rms => rms == 0)
            ? throw new StreamCompositionException(
                $"There is nothing to hear in the stimulus \"{stimulus.ItemTitle}\". Are its frequencies between 0 and {SamplingRate / 2} Hz?")
            : sound;
    }

    public bool UtilizesDeferredFeature() => stimulus.TransformCollection.UtilizesDeferredFeature();

    /// <inheritdoc cref="Transforms.TransformCollection.UpdateDeferredDuration"/>
    public void UpdateDeferredDuration(double duration) => stimulus.TransformCollection.UpdateDeferredDuration(duration);

    /// <summary>The stimulus before its transforms.</summary>
    protected abstract IQuarlStream? BuildBuffer(bool target, int index);
}
