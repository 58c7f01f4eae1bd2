/*
 * Tests the basic waveforms, their sum and silence, at 44100 samples a second. Expected samples
 * come from formulas or from counting through a period, at the start and after distant seeks.
 * Streams keep a reading position, so tests that compare two readings need separate instances, a
 * Seek or a Reset. The Waves property supplies the streams for the tests of RMS and repositioning.
 */
using Quarl.Audio.Synthesis;
using Quarl.Mathematics;

namespace Quarl.Audio.Tests;

public class WaveTests
{
    [Theory]
    [InlineData(441)]
    [InlineData(1000)]
    [InlineData(0.5)]
    [InlineData(15000.3)]
    public void A_sine_has_the_exact_phase_at_every_sample(double frequency)
    {
        var wave = new SineWave(0.8, frequency, 0.3);
        foreach (var start in (int[])[0, 441, 1_000_003])
        {
            wave.Seek(start);
            var samples = wave.ReadNext(5000);
            // Only the fraction of a turn enters the sine, so the expected value stays precise
            // after a million samples.
            Assert.All(samples.Index(), sample => Assert.Equal(
                0.8 * Math.Sin(2 * Math.PI * (frequency * (start + sample.Index) / 44100 % 1) + 0.3), sample.Item, 1e-7));
        }
    }

    [Fact]
    public void A_complex_amplitude_means_a_cosine()
    {
        // A real amplitude of 1 starts at the crest. The imaginary unit shifts the cosine by a
        // quarter turn, so that wave starts at 0 and falls.
        Assert.Equal(1, new SineWave(Complex64.One, 1000).ReadNextSample(), 1e-7f);
        var falling = new SineWave(new ComplexCarrierTone(1000, Complex64.ImaginaryOne));
        Assert.Equal(0, falling.ReadNextSample(), 1e-7f);
        Assert.True(falling.ReadNextSample() < 0);
    }

    [Fact]
    public void A_sine_that_samples_cannot_carry_is_silent_and_no_other_tone()
    {
        // 30000 Hz is above half the sample rate and would otherwise be heard as 44100 - 30000 =
        // 14100 Hz.
        var tooHigh = new SineWave(1, 30000);
        Assert.Equal(0, tooHigh.GetChannelRMS()[0]);
        Assert.All(tooHigh.ReadNext(100), sample => Assert.Equal(0, sample));
    }

    [Fact]
    public void Waves_of_no_period_are_refused()
    {
        Assert.Throws<ArgumentException>(() => new SineWave(1, 0));
        Assert.Throws<StreamCompositionException>(() => new SquareWave(1, 0));
        // At 50000 Hz a period would last 0.88 samples, less than one.
        Assert.Throws<StreamCompositionException>(() => new SawtoothWave(1, 50000));
    }

    [Fact]
    public void Waves_keep_their_shape_over_periods_that_are_no_whole_number_of_samples()
    {
        // 44.1 samples a period: 22.05 up, 22.05 down, and on from 0.9.
        Assert.Equal([.. Enumerable.Repeat(1f, 23), .. Enumerable.Repeat(-1f, 22), .. Enumerable.Repeat(1f, 22), -1f], new SquareWave(1, 1000).ReadNext(68));

        // Rises from -1 to 1 within 22.05 samples, hence 2 / 22.05 a sample. Sample 45 is at 0.9
        // of the next rise, and a phase of π starts at the peak.
        var triangle = new TriangleWave(1, 1000).ReadNext(46);
        Assert.Equal(-1, triangle[0]);
        Assert.Equal(2 * 22 / 22.05 - 1, triangle[22], 1e-6);
        Assert.Equal(2 * 0.9 / 22.05 - 1, triangle[45], 1e-6);
        Assert.Equal(1, new TriangleWave(1, 1000, Math.PI).ReadNextSample(), 1e-6f);

        // A period of 100 samples rises by 2 / 100 each time and drops back to -1 at sample 100.
        Assert.Equal([-1, -0.98f], new SawtoothWave(1, 441).ReadNext(2));
        Assert.Equal(-1, new SawtoothWave(1, 441).ReadNext(101)[100], 1e-6f);
    }

    /// <summary>Waves of whole and of broken periods, of fewer than two samples, and without one of their parts.</summary>
    [Fact]
    public void A_sum_of_waves_has_each_as_it_is_alone()
    {
        (double Frequency, double Duty)[] kinds = [(441, 0.5), (1000, 0.3), (0.7, 0.5), (15000.3, 0.5), (30000, 0.1), (100, 0), (250, 1)];
        // Makes new waves at each call, because reading moves them on. The sum and the waves read
        // singly must not share instances.
        TwoPartWave[] Make() =>
        [
            .. kinds.Select(kind => new SquareWave(1, -0.5, kind.Frequency, 1, kind.Duty)),
            .. kinds.Select(kind => new TriangleWave(0.5, kind.Frequency, 2, kind.Duty)),
        ];
        var sum = new WaveSum(Make());

        foreach (var start in (int[])[0, 1_000_003])
        {
            var waves = Make();
            foreach (var wave in waves) wave.Seek(start);
            sum.Seek(start);
            // Assert.All visits the samples in order, and each visit reads one sample from each
            // wave. This keeps the single waves in step with the sum.
            Assert.All(sum.ReadNext(5000), sample => Assert.Equal(waves.Sum(wave => wave.ReadNextSample()), sample, 1e-5));
        }
    }

    public static TheoryData<IQuarlStream> Waves =>
    [
        new SineWave(0.5, 1000), new SquareWave(1, -0.5, 100, 0, 0.25), new TriangleWave(0.7, 300, 1, 0.3), new SawtoothWave(0.9, 441),
        new SquareWave(0.3, 0.1, new ComplexCarrierTone(250, new(0, 2))), new ContinuousWhiteNoiseStream(0.2, new Random(1)),
        new WaveSum([new SquareWave(0.5, 100), new TriangleWave(0.5, 300)]),
    ];

    [Theory]
    [MemberData(nameof(Waves))]
    public void Waves_report_the_RMS_that_they_have(IQuarlStream wave)
    {
        // Ten seconds hold a whole number of periods of every wave listed, so no broken period
        // distorts the measured RMS.
        var samples = wave.ReadNext(441_000);
        Assert.Equal(wave.GetChannelRMS()[0], Math.Sqrt(samples.Average(sample => (double)sample * sample)), 1e-3);
        Assert.Equal(IQuarlStream.Endless, wave.ChannelSamples);
    }

    [Theory]
    [MemberData(nameof(Waves))]
    public void Waves_can_be_taken_up_anywhere(IQuarlStream wave)
    {
        // Noise leaves here, so nothing is checked about its Seek or Reset.
        if (wave is ContinuousWhiteNoiseStream) return;
        var whole = wave.ReadNext(2000);
        wave.Seek(1234);
        // 1234 + 766 = 2000, so both stretches end together. After a seek small rounding
        // differences are allowed; after Reset the samples must be identical.
        Assert.All(whole[1234..].Zip(wave.ReadNext(766)), pair => Assert.Equal(pair.First, pair.Second, 1e-5f));
        wave.Reset();
        Assert.Equal(whole, wave.ReadNext(2000));
    }

    [Fact]
    public void Silence_ends_where_it_should()
    {
        var silence = new SilenceStream(2, 1000);
        // Two channels of 1000 samples make 2000 in all: three blocks of 512, then the remaining
        // 464, then nothing.
        Assert.Equal([512, 512, 512, 464, 0], Enumerable.Range(0, 5).Select(_ => silence.ReadNext(512).Length));
        Assert.Equal([0, 0], silence.GetChannelRMS());

        var pause = new SilenceStream(1, 2);
        for (var i = 0; i < 2; i++) pause.ReadNextSample();
        Assert.False(pause.HasMoreSamples());
    }
}
