/*
 * Two sets of timings for sound work. The first sends the same random complex numbers through
 * three Fourier libraries; its setup fills one array for Quarl's transform and one that MathNet
 * and FftFlat share, and the benchmarks then transform these in place, so one call's output is the
 * next call's input. The second builds a two-second trial from noise and a tone, and times
 * building with reading against reading alone.
 */
using System.Numerics;
using BenchmarkDotNet.Attributes;
using FftFlat;
using MathNet.Numerics.IntegralTransforms;
using Quarl.Audio;
using Quarl.Audio.Envelopes;
using Quarl.Audio.Synthesis;
using Quarl.Mathematics;
using Fourier = Quarl.Mathematics.Fourier;
using MathNetFourier = MathNet.Numerics.IntegralTransforms.Fourier;

namespace Brisel.Benchmarks;

/// <summary>Spectra of the lengths that sounds have, forward and back again, on one core.</summary>
[MemoryDiagnoser]
public class TransformBenchmarks
{
    private Complex64[] ours = [];
    private Complex[] theirs = [];
    /// <summary>
    /// Stays null for the lengths 1000 and 44100, and the benchmark that needs it then throws
    /// instead of reporting a time.
    /// </summary>
    private FastFourierTransform? flat;

    [Params(1000, 1024, 44100, 65536)]
    public int Length { get; set; }

    [GlobalSetup]
    public void Setup()
    {
        // MathNet may otherwise spread its work over several cores, which would make the
        // comparison uneven.
        MathNet.Numerics.Control.UseSingleThread();
        var random = new Random(1);
        ours = new Complex64[Length];
        theirs = new Complex[Length];
        for (var i = 0; i < Length; i++)
        {
            theirs[i] = new(random.NextDouble() - 0.5, random.NextDouble() - 0.5);
            ours[i] = new(theirs[i].Real, theirs[i].Imaginary);
        }

        // It knows powers of two only.
        if (BitOperations.IsPow2(Length)) flat = new(Length);
    }

    [Benchmark(Baseline = true)]
    public void Brisel()
    {
        Fourier.Forward(ours);
        Fourier.Inverse(ours);
    }

    [Benchmark]
    public void MathNet_Numerics()
    {
        // With this option the forward pass is unscaled and the inverse divides by Length, so the
        // pair gives back its input but for rounding and the numbers don't grow from call to call.
        MathNetFourier.Forward(theirs, FourierOptions.AsymmetricScaling);
        MathNetFourier.Inverse(theirs, FourierOptions.AsymmetricScaling);
    }

    [Benchmark]
    public void FftFlat()
    {
        if (flat is null) throw new NotSupportedException();
        flat.Forward(theirs);
        flat.Inverse(theirs);
    }
}

/// <summary>Two seconds of a typical trial: filtered noise and a modulated tone, windowed, levelled, mixed and placed.</summary>
[MemoryDiagnoser]
public class TrialBenchmarks
{
    private readonly float[] block = new float[22050];
    private readonly double[] bandPass = Quarl.Mathematics.FIRFilters.FIRButterworth.BandpassCoefficients(300, 500, 4000, 44100);
    private IQuarlStream prepared = new PerpetualSilence();

    [GlobalSetup]
    public void Setup()
    {
        prepared = Compose();
        prepared.Initialize();
        Play(prepared);
    }

    /// <summary>To be 100 times faster than real time, this may take 20 ms.</summary>
    [Benchmark]
    public void Compose_and_read()
    {
        using var sound = Compose();
        Play(sound);
    }

    [Benchmark]
    public void Read_again() => Play(prepared);

    private IQuarlStream Compose()
    {
        var noise = new ContinuousWhiteNoiseStream(new Random(1)).Truncate(2.0).Convolve(bandPass).Truncate(2.0).Window().Normalize(60);
        var tone = new SineWave(1, 1000).ApplyEnvelope(new EnvelopeAdder(new ConstantEnvelope(1), new SineWave(0.5, 8)))
            .Truncate(1.0).Window().Center(2).Normalize(65);
        return noise.AddWith(tone);
    }

    private void Play(IQuarlStream sound)
    {
        // The last reading left the sound at its end, so without this a second pass would have
        // nothing to read.
        sound.Reset();
        while (sound.Read(block, 0, block.Length) > 0) { }
    }
}
