/*
 * Runs the same random samples through the same random filter with Quarl's stream and with the
 * NWaves block convolver. Quarl reads interleaved stereo block by block, while NWaves takes the
 * two channels one after the other as separate signals. Both convolvers are made in the setup, so
 * the benchmarks reset them before use and time only the filtering.
 */
using BenchmarkDotNet.Attributes;
using NWaves.Filters.Base;
using NWaves.Operations.Convolution;
using NWaves.Signals;
using Quarl.Audio;

namespace Brisel.Benchmarks;

/// <summary>Ten seconds of stereo through a short and a long filter. Both sides have prepared theirs.</summary>
[MemoryDiagnoser]
public class FilterBenchmarks
{
    private const int Frames = 441_000;

    private readonly float[] block = new float[22050];
    private IQuarlStream convolved = null!;
    private OlaBlockConvolver peer = null!;
    private DiscreteSignal[] channels = [];

    [Params(300, 44100)]
    public int Taps { get; set; }

    [GlobalSetup]
    public void Prepare()
    {
        var random = new Random(1);
        var filter = new double[Taps];
        // Dividing by the number of taps keeps the sum of their sizes at 0.5 or less, so samples
        // within ±0.5 come out within ±0.25 at either length.
        for (var i = 0; i < Taps; i++) filter[i] = (random.NextDouble() - 0.5) / Taps;
        var samples = new float[2 * Frames];
        for (var i = 0; i < samples.Length; i++) samples[i] = (float)random.NextDouble() - 0.5f;

        convolved = new SimpleAudioClip(samples, 2).Convolve(filter);
        convolved.Initialize();

        // The peer is at its best with transforms of these sizes.
        peer = new OlaBlockConvolver(filter, Taps == 300 ? 2048 : 131072);
        // Even indices hold the first channel and odd ones the second.
        channels = [.. Enumerable.Range(0, 2).Select(channel => new DiscreteSignal(44100, samples.Where((_, i) => i % 2 == channel)))];
    }

    [Benchmark]
    public int Brisel()
    {
        convolved.Reset();
        var frames = 0;
        while (convolved.Read(block, 0, block.Length) is > 0 and var read) frames += read / 2;
        return frames;
    }

    [Benchmark(Baseline = true)]
    public int NWaves()
    {
        var frames = 0;
        foreach (var channel in channels)
        {
            // Clears what the channel before has left in the convolver, which would otherwise run
            // into this one.
            peer.Reset();
            frames += peer.ApplyTo(channel, FilteringMethod.Auto).Length;
        }

        return frames;
    }
}
