using BenchmarkDotNet.Attributes;
using Brisel.Stimuli;
using Brisel.Stimuli.Synthesized;
using Brisel.Stimuli.Transforms;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Benchmarks;

/// <summary>
/// The sounds of a trial, from the order to the last interval: pulses in noise, in four intervals of which one is the target.
/// They are wanted within 50 ms, and the order itself may hardly take time, since it comes within a frame.
/// </summary>
[MemoryDiagnoser]
public class StimulusBenchmarks
{
    private static readonly bool[] Trial = [false, false, true, false];
    private HeadlessHost host = null!;
    private StimulusCollectionRenderer renderer = null!;

    [Params("none", "white noise", "10000 tones")]
    public string Masker { get; set; } = "";

    [GlobalSetup]
    public void SetUp()
    {
        host = BuildTimeTable.StartApp();
        var assessment = new AssessmentInfo();
        assessment.BuildPartialPropertyGroup();
        var stimuli = assessment.StimulusCollection;

        Regulate(Add<PulsedPuretoneStimulus>("Tone"), 50);
        if (Masker == "white noise") Regulate(Add<WhiteNoiseStimulus>("Noise"), 40);
        if (Masker == "10000 tones")
        {
            var noise = Add<WaveformCompositionStimulus>("Noise");
            noise.SpectralComposition = new SpectralBandComposition { ComponentCount = 10000 };
            noise.BuildPartialPropertyGroup();
            Regulate(noise, 40);
        }
        renderer = stimuli.ConstructSound();

        T Add<T>(string title) where T : StimulusBase => (T)PropertyGroupExtensions.Build(typeof(T), title, stimuli, stimuli.Stimuli);
    }

    [GlobalCleanup]
    public void Close() => host.Dispose();

    [Benchmark]
    public void Build_a_trial()
    {
        renderer.BuildSet(Trial);
        while (!renderer.AllSoundsReady) Thread.Yield();
        if (renderer.ErrorReport.Length > 0) throw new InvalidOperationException(renderer.ErrorReport);
    }

    private static void Regulate(StimulusBase stimulus, double level)
    {
        var transforms = stimulus.TransformCollection;
        Add<TruncatorTransform>();
        Add<WindowerTransform>();
        ((FixedStimulusLevel)Add<LevelRegulatorTransform>().StimulusLevel).Value = level;

        T Add<T>() where T : TransformBase =>
            (T)PropertyGroupExtensions.Build(typeof(T), typeof(T).Name, transforms, transforms.Transforms);
    }
}
