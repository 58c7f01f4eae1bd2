using Brisel.Stimuli;
using Brisel.Stimuli.Synthesized;
using Brisel.Stimuli.Transforms;
using Quarl.Audio;
using Quarl.Parameters;

namespace Brisel.Tests;

/// <summary>Short ways to put assessments together and to hear them.</summary>
internal static class Assessments
{
    static Assessments() => OpenChoices.Offer<AssessmentInfo>(nameof(AssessmentInfo.TaskConfiguration), typeof(Comparison));

    public static AssessmentInfo New(Action<StimulusCollection>? change = null)
    {
        var assessment = Complete<AssessmentInfo>();
        change?.Invoke(assessment.StimulusCollection);
        assessment.BuildPartialPropertyGroup();
        return assessment;
    }

    /// <summary>A group with all its parts, at their initial values.</summary>
    public static T Complete<T>(Action<T>? change = null) where T : IPropertyGroup, new()
    {
        var group = new T();
        group.BuildPartialPropertyGroup();
        change?.Invoke(group);
        return group;
    }

    /// <summary>Adds a stimulus that goes through transforms.</summary>
    public static T Add<T>(this StimulusCollection collection, string title, Action<T>? change, params TransformBase[] transforms)
        where T : StimulusBase
    {
        var stimulus = (T)PropertyGroupExtensions.Build(typeof(T), title, collection, collection.Stimuli);
        change?.Invoke(stimulus);
        stimulus.TransformCollection.Add(transforms);
        return stimulus;
    }

    /// <summary>Adds a steady tone.</summary>
    public static PulsedPuretoneStimulus AddTone(
        this StimulusCollection collection, double frequency, double milliseconds, params TransformBase[] transforms) =>
        collection.Add<PulsedPuretoneStimulus>($"Tone {collection.Stimuli.Count}", tone =>
        {
            tone.Choose<FixedFrequency>("Frequency", choice => choice.Value = frequency);
            tone.Choose<FixedCycleCount>("CycleCount", choice => choice.Value = 1);
            tone.Choose<FixedPulseStimulusDuration>("PulseDuration", choice => choice.Value = milliseconds);
        }, transforms);

    public static void Add(this TransformCollection collection, params TransformBase[] transforms)
    {
        foreach (var transform in transforms)
        {
            transform.ItemTitle = $"{collection.Transforms.Count + 1}";
            transform.SetParent(collection);
            collection.Transforms.Add(transform);
        }
    }

    /// <summary>Puts a choice into a property of its group.</summary>
    public static T Choose<T>(this IPropertyGroup group, string property, Action<T>? change = null) where T : IPropertyGroup
    {
        var choice = (T)PropertyGroupExtensions.Build(typeof(T), group, group.GetType().GetProperty(property)!);
        choice.BuildPartialPropertyGroup();
        change?.Invoke(choice);
        return choice;
    }

    /// <summary>Lets a group draw the same values in every run.</summary>
    public static void Seed(this IRandomizer group, int seed)
    {
        var random = new Random(seed);
        group.AssignRandomizer(() => random);
    }

    public static LevelRegulatorTransform Level(double level) =>
        Complete<LevelRegulatorTransform>(regulator =>
            regulator.Choose<FixedStimulusLevel>("StimulusLevel", fixedLevel => fixedLevel.Value = level));

    public static TruncatorTransform Cut(double milliseconds) => Complete<TruncatorTransform>(truncator =>
        truncator.Choose<FixedSimpleStimulusDuration>("StimulusDuration", duration => duration.Value = milliseconds));

    /// <summary>The samples of an interval, interleaved.</summary>
    public static float[] Play(this AssessmentInfo assessment, bool target = true)
    {
        var renderer = assessment.StimulusCollection.ConstructSound(1);
        renderer.BuildSet(target);
        return renderer.Listen(0);
    }

    public static float[] Listen(this StimulusCollectionRenderer renderer, int index) => renderer.GetClip(index).Cache().Samples;

    /// <summary>The RMS at one ear, as a level in dB SPL.</summary>
    public static double LevelAt(this float[] stereo, AudioChannel ear)
    {
        Normalization.GetAmplitudeFactors(0, 0, out var left, out var right);
        var power = stereo.At(ear).Average(sample => (double)sample * sample);
        return 20 * Math.Log10(Math.Sqrt(power) / (ear == AudioChannel.Left ? left : right));
    }

    public static float[] At(this float[] stereo, AudioChannel ear) => [.. stereo.Where((_, index) => index % 2 == (int)ear)];
}

/// <summary>A task in which targets are told from standards.</summary>
[PropertyChoiceTitle("Comparison")]
public sealed class Comparison : StimulusPropertyGroup, ITaskConfiguration
{
    public string LogName => "Comparison";

    public bool HasStandards => true;

    public double GuessRate => 0.5;

    public IAlgorithm GetAlgorithm() => new FixedPresentationAlgorithm();
}
