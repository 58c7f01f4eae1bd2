/*
 * Tests filters that work on spectra or on other streams' whole content: phase reencoders, the
 * phase vocoder, the band shuffle, the noise vocoder, frequency modulation and parallel
 * preparation. Most tests send in a sound whose result can be calculated, read the filter to its
 * end and compare samples, spectra or levels. Where chance is involved, a seeded Random is handed
 * over, so that a run can be repeated or its draws predicted. Unsuitable input has to be refused
 * when the filter is made, before anything is read.
 */
using Quarl.Audio.Filters;
using Quarl.Audio.Synthesis;
using Quarl.Mathematics;

namespace Quarl.Audio.Tests;

public class SpectralFilterTests
{
    /// <summary>Twenty samples of a smooth click in the middle of silence.</summary>
    private static float[] Click(double middle) => [.. Enumerable.Range(0, 6000).Select(i => i - middle)
        .Select(distance => (float)(GeneralMath.Sinc(distance / 4) * Math.Exp(-Math.Pow(distance / 40, 2))))];

    /// <summary>
    /// 13.25 samples needs a delay between samples. Click is a continuous function of its middle,
    /// so the expected samples are calculated rather than interpolated.
    /// </summary>
    [Theory]
    [InlineData(0)]
    [InlineData(20)]
    [InlineData(13.25)]
    public void An_ear_hears_a_click_as_late_as_it_was_told_to(double samples)
    {
        foreach (var delayed in (IQuarlStream[])
        [
            new SimpleAudioClip(Click(3000), 1).SinglePassPhaseReencode(samples / 44100, 0),
            new FramedPhaseReencoder(new SimpleAudioClip(Click(3000), 1), samples / 44100, 0.0),
        ])
        {
            var heard = delayed.ReadAll();
            // The left ear has the even samples and the delay; the right one was given 0 and must
            // stay in place.
            Assert.Equal(Click(3000 + samples), heard.Where((_, i) => i % 2 == 0), Near);
            Assert.Equal(Click(3000), heard.Where((_, i) => i % 2 == 1), Near);
        }

        static bool Near(float a, float b) => Math.Abs(a - b) < 3e-3;
    }

    [Fact]
    public void A_tone_that_is_delayed_frame_by_frame_stays_pure()
    {
        var delayed = new FramedPhaseReencoder(new SineWave(1, 440), 0.0007).ReadNext(20000);
        // The tone is shifted by 0.0007 s, or 30.87 samples. The first 3000 samples are left out,
        // so the start of the framing is not judged here.
        Assert.All(Enumerable.Range(3000, 17000), i =>
            Assert.Equal(Math.Sin(2 * Math.PI * 440 * (i / 44100.0 - 0.0007)), delayed[i], 1e-3));
        // 0.02 s is 882 samples, more than the framed encoder accepts.
        Assert.Throws<StreamCompositionException>(() => new FramedPhaseReencoder(new SineWave(1, 440), 0.02));
    }

    [Fact]
    public void A_single_pass_needs_the_whole_sound()
    {
        // An endless tone has no whole to transform.
        Assert.Throws<StreamCompositionException>(() => new SineWave(1, 100).SinglePassPhaseReencode(0, 0));
        Assert.Throws<StreamCompositionException>(() => new SineWave(1, 100).CarlileShuffle());
        // One delay does not fit a sound of two channels.
        Assert.Throws<StreamCompositionException>(() => new SinglePassPhaseReencoder(Sounds.Ramp(10, 2), 1));
        // A phase shift of the whole spectrum moves the sound in a circle, so a delay of all nine
        // samples brings it back to where it began.
        var once = new SinglePassPhaseReencoder(Sounds.Ramp(9), 9 / 44100.0).ReadAll();
        Assert.Equal(Sounds.Ramp(9).Samples, once, (a, b) => Math.Abs(a - b) < 1e-6);
    }

    [Theory]
    [InlineData(0.5)]
    [InlineData(0.8)]
    [InlineData(1)]
    [InlineData(2)]
    public void Speech_speeds_up_at_its_own_pitch_and_level(double speed)
    {
        const double frequency = 3333;
        var tone = Sounds.Cosine(frequency, 44100).PhaseVocode(speed);
        var samples = tone.ReadAll();
        Assert.Equal(tone.ChannelSamples, samples.Length);
        // Speed 2 leaves about 22050 samples and speed 0.5 makes about 88200. The margin is there
        // because the length need not be an exact quotient.
        Assert.Equal(44100 / speed, samples.Length, 500.0);
        // The ends, where the sound starts and stops, are cut off before pitch and level are
        // measured.
        var inside = samples[4096..^4096];
        // The shortest case keeps roughly 13900 samples, so its bins are about 3.2 Hz apart and
        // the nearest one is within the 3 Hz allowed.
        Assert.Equal(frequency, new Spectrum(inside).Peak(50, 20000), 3.0);
        Assert.Equal(Math.Sqrt(0.5), Sounds.RootMeanSquare(inside), 0.01);

        var noise = Sounds.Noise(44100);
        var level = Sounds.RootMeanSquare(noise.PhaseVocode(speed).ReadAll()) / Sounds.RootMeanSquare(noise.Samples);
        // Noise may lose up to 2.5 dB, but may hardly gain.
        Assert.InRange(20 * Math.Log10(level), -2.5, 0.1);

        // A short sound stays one, at its time.
        var burst = noise.Window(Windowing.Function.Hann, 600).Truncate(2000).Center(1.0).PhaseVocode(speed).ReadAll();
        // The burst sits in the middle of its second, and stays in the middle of the output at any
        // tested speed. At 0.5 its 2000 samples become about 4000, still within 3000 of the middle
        // on either side.
        var middle = burst.Length / 2;
        var away = burst.Index().Where(sample => Math.Abs(sample.Index - middle) > 3000).Sum(sample => Math.Pow(sample.Item, 2));
        Assert.True(away < 1e-3 * burst.Sum(sample => Math.Pow(sample, 2)));

        if (speed == 1)
        {
            // At speed 1 the samples must come back as they were. A new clip is made because noise
            // has already been used above.
            Assert.Equal(noise.Samples, new SimpleAudioClip(noise.Samples, 1).PhaseVocode(1).ReadAll(), (a, b) => Math.Abs(a - b) < 1e-5);
        }
    }

    [Fact]
    public void Speeds_out_of_reach_are_refused()
    {
        // The factory call itself has to throw; nothing is read.
        foreach (var speed in (double[])[0, -1, double.NaN, 1000])
        {
            Assert.Throws<StreamCompositionException>(() => Sounds.Ramp(9).PhaseVocode(speed));
        }
    }

    [Fact]
    public void Each_band_is_shuffled_by_a_time_of_its_own()
    {
        // One second holds whole cycles of 200 and 3000 Hz, so a shift that wraps round at the end
        // leaves no seam.
        const int frames = 44100;
        var (low, high) = (Sounds.Cosine(200, frames, 0.5), Sounds.Cosine(3000, frames, 0.25));
        var random = new Random(7);
        // These repeat the filter's own draws from the same seed, one for each band in order. The
        // four edges make three bands, and the middle one, from 1000 to 1000 Hz, is empty but
        // still uses up a draw.
        var shifts = (random.NextDouble(), random.NextDouble(), random.NextDouble());
        var shuffled = low.AddWith(high).CarlileShuffle([100, 1000, 1000, 10000], randomizer: new(7)).ReadAll();
        for (var i = 0; i < frames; i += 100)
        {
            // 200 Hz lies in the first band and 3000 Hz in the third, hence Item1 and Item3. A
            // shift moves the sound earlier.
            var expected = 0.5 * Math.Cos(2 * Math.PI * 200 * (i / 44100.0 + shifts.Item1))
                + 0.25 * Math.Cos(2 * Math.PI * 3000 * (i / 44100.0 + shifts.Item3));
            Assert.Equal(expected, shuffled[i], 1e-5);
        }
    }

    [Fact]
    public void Vocoded_speech_keeps_the_rhythm_of_each_band()
    {
        // A low tone in the first half, a high one in the second.
        var tones = new StreamConcatenator(Sounds.Cosine(300, 10000, 0.5), Sounds.Cosine(6000, 10000, 0.5));
        var samples = tones.NoiseVocode(100, 10000, 8, 1024, randomizer: new(1)).ReadAll();
        Assert.Equal(20000, samples.Length);
        // A thousand samples are left out at both ends of each half, so that frames of 1024 which
        // reach across the change of tone count for little.
        var (first, second) = (new Spectrum(samples[1000..9000]), new Spectrum(samples[11000..19000]));
        // The upper limit also fails a half with no power at all, whose level would be minus
        // infinity.
        Assert.InRange(first.Level(200, 310) - second.Level(200, 310), 40, 200);
        Assert.InRange(second.Level(5700, 9000) - first.Level(5700, 9000), 40, 200);

        // The first run read the tones to their end, so they must be rewound before the same seed
        // can give the same samples.
        tones.Reset();
        Assert.Equal(samples, tones.NoiseVocode(100, 10000, 8, 1024, randomizer: new(1)).ReadAll());
    }

    /// <summary>In narrow bands and wide ones, long frames and short ones.</summary>
    [Theory]
    [InlineData(300, 1024, 4)]
    [InlineData(300, 16384, 4)]
    [InlineData(6000, 1024, 2)]
    [InlineData(6000, 16384, 4)]
    public void Vocoded_speech_is_as_loud_as_it_was(double frequency, int fftSize, int overlapRatio)
    {
        var sound = Sounds.Cosine(frequency, 120_000, 0.5);
        var vocoded = sound.NoiseVocode(100, 10000, 16, fftSize, overlapRatio, randomizer: new(1)).ReadAll();
        Assert.Equal(0, 20 * Math.Log10(Sounds.RootMeanSquare(vocoded) / Sounds.RootMeanSquare(sound.Samples)), 1.5);
        // An overlap ratio larger than the frame itself is refused.
        Assert.Throws<StreamCompositionException>(() => sound.NoiseVocode(fftSize: 256, overlapRatio: 512));
    }

    [Fact]
    public void A_modulated_tone_has_the_side_bands_of_its_modulation()
    {
        // A swing of 100 Hz, a hundred times a second: the tone and its side bands are Bessel's functions of 1.
        var modulated = new SineWave(1, 4000).FrequencyModulation(100, 100).ReadNext(45100)[1000..];
        // After the first 1000 samples 44100 are left, so a bin's index is its frequency in Hz.
        // Fourier.Forward must divide by the length for twice a bin's magnitude to be an
        // amplitude.
        var spectrum = Array.ConvertAll(modulated, sample => (Complex64)sample);
        Fourier.Forward(spectrum);
        foreach (var (distance, expected) in ((int, double)[])[(0, 0.7652), (100, 0.4401), (200, 0.1149)])
        {
            Assert.Equal(expected, 2 * spectrum[4000 + distance].Magnitude, 0.01);
            Assert.Equal(expected, 2 * spectrum[4000 - distance].Magnitude, 0.01);
        }

        Assert.Throws<StreamCompositionException>(() => new SineWave(1, 4000).FrequencyModulation(0, 100));
    }

    [Fact]
    public async Task A_stream_is_prepared_elsewhere_and_then_read_from_where_it_should_be()
    {
        // Both asking for the RMS and reading, even no samples, must wait until the preparation is
        // over.
        foreach (var ask in (Action<IQuarlStream>[])[stream => stream.GetChannelRMS(), stream => stream.ReadNext(0)])
        {
            using var gate = new ManualResetEventSlim();
            var slow = new SlowFilter(Sounds.Ramp(1000), gate);
            var stream = slow.ParallelInitialize();
            stream.Initialize();
            // A second call must not start a second preparation, as the count at the end shows.
            stream.Initialize();
            // The seek comes while the preparation is held up. It must still hold afterwards,
            // though the preparation reads the same source.
            stream.Seek(100);
            // Asked on another thread, because the request blocks until the gate opens; awaiting
            // it before gate.Set() would hang the test.
            var asked = Task.Run(() => ask(stream));
            await Task.Delay(20);
            Assert.False(asked.IsCompleted);

            gate.Set();
            await asked;
            Assert.Equal(Sounds.Ramp(1000).Samples[100..105], stream.ReadNext(5));
            Assert.Equal(1, slow.Preparations);
        }
    }

    /// <summary>
    /// Holds its preparation until the gate is set, then reads the source through for its RMS,
    /// which disturbs the position that the wrapper has to restore.
    /// </summary>
    private sealed class SlowFilter(IQuarlStream stream, ManualResetEventSlim gate) : SimpleQuarlFilter(stream)
    {
        public int Preparations { get; private set; }

        protected override void OnInitialize()
        {
            gate.Wait();
            stream.CalculateRMS();
            Preparations++;
        }

        public override int Read(float[] data, int offset, int count) => stream.Read(data, offset, count);
    }
}
