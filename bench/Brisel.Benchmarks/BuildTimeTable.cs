using System.Diagnostics;
using Brisel.Stimuli;
using Brisel.Stimuli.Transforms;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Benchmarks;

/// <summary>
/// How long a trial of four intervals takes to build, for every kind of stimulus as it comes, and with noise as its carrier. Participants
/// are meant to wait no longer than 50 ms, for trains of chords 200 ms, and with noise 500 ms.
/// <c>dotnet run -c Release --project bench/Brisel.Benchmarks -- stimuli</c>
/// </summary>
public static class BuildTimeTable
{
    private const int Trials = 15;

    private static readonly Type[] NoiseCarriers = [typeof(NoiseCarrierComposition), typeof(NoiseCarrierDistribution)];

    public static void Print()
    {
        using var host = StartApp();
        Console.WriteLine($"{"ms for a trial",-32}{"as it comes",12}{"with noise",12}");
        foreach (var kind in typeof(StimulusCollection).GetProperty(nameof(StimulusCollection.Stimuli))!.GetListAdditionTypes())
        {
            Console.WriteLine($"{kind.GetSelectionTitle(),-32}{Measure(kind, withNoise: false),12}{Measure(kind, withNoise: true),12}");
        }
    }

    /// <summary>Assessments know what they can hold once the app has started.</summary>
    public static HeadlessHost StartApp()
    {
        HeadlessHost host = new();
        BriselApp.Begin(host.Engine);
        host.Run(1);
        return host;
    }

    private static string Measure(Type kind, bool withNoise)
    {
        var assessment = new AssessmentInfo();
        assessment.BuildPartialPropertyGroup();
        var stimuli = assessment.StimulusCollection;
        var stimulus = (StimulusBase)PropertyGroupExtensions.Build(kind, "Measured", stimuli, stimuli.Stimuli);
        if (withNoise)
        {
            var carrier = kind.GetProperties().FirstOrDefault(property => property.PropertyType.IsAssignableTo(typeof(ICarrier)));
            if (carrier is null) return "";
            PropertyGroupExtensions.Build(NoiseCarriers.First(carrier.PropertyType.IsAssignableFrom), stimulus, carrier).BuildPartialPropertyGroup();
        }

        foreach (var transform in new[] { typeof(TruncatorTransform), typeof(WindowerTransform), typeof(LevelRegulatorTransform) })
        {
            PropertyGroupExtensions.Build(transform, transform.Name, stimulus.TransformCollection, stimulus.TransformCollection.Transforms);
        }

        var renderer = stimuli.ConstructSound();
        var times = new double[Trials];
        for (var i = 0; i < Trials; i++)
        {
            var start = Stopwatch.GetTimestamp();
            renderer.BuildSet(true, false, false, false);
            while (!renderer.AllSoundsReady) Thread.Yield();
            times[i] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            if (renderer.ErrorReport.Length > 0) return "no sound"; // recordings that aren't here
        }

        Array.Sort(times);
        return $"{times[Trials / 2]:F1}";
    }
}
