/*
 * Checks streams of complex samples, and the sounds made from them, against values worked out by
 * formula for 44100 samples per second. A stream keeps its position: Next reads on from where the
 * last read ended and Seek moves it, so the order of reads within a test matters. Where only real
 * values are of interest, the stream is turned into an ordinary one or the real parts are taken.
 */
using Quarl.Audio.AnalyticStreams;
using Quarl.Audio.Synthesis;
using Quarl.Mathematics;

namespace Quarl.Audio.Tests;

public class AnalyticStreamTests
{
    private static Complex64[] Next(IAnalyticStream stream, int count)
    {
        var samples = new Complex64[count];
        // Read can deliver less than was asked for. The array is cut to what came, so its length
        // shows where a stream ended.
        return samples[..stream.Read(samples, 0, count)];
    }

    [Theory]
    [InlineData(441)]
    [InlineData(1000)]
    [InlineData(30000)]
    public void A_wave_keeps_its_exact_phase_for_hours(double frequency)
    {
        var wave = new AnalyticWave(2, frequency, 0.5).FrequencyShift(123.4);
        foreach (var position in (int[])[0, 44, 100_000_000])
        {
            wave.Seek(position);
            foreach (var (i, sample) in Next(wave, 1000).Index())
            {
                // Whole cycles are dropped before the angle is formed, which keeps the expected
                // phase precise at position 100,000,000, about 38 minutes in.
                var expected = Complex64.FromPolarCoordinates(2, 0.5 + 2 * Math.PI * ((frequency + 123.4) * (position + i) / 44100 % 1));
                Assert.Equal(0, (sample - expected).Magnitude, 1e-6);
            }
        }
    }

    [Fact]
    public void A_sound_gets_its_envelope_and_its_phase()
    {
        // A tone whose amplitude swings between 0.5 and 1.5.
        static double Envelope(int i) => 1 + 0.5 * Math.Sin(2 * Math.PI * 20 * i / 44100);
        var samples = Enumerable.Range(0, 10000).Select(i => (float)(Envelope(i) * Math.Sin(2 * Math.PI * 1000 * i / 44100)));
        var sound = new SimpleAudioClip([.. samples], 1);
        var envelope = sound.ToAnalyticStream().ToEnvelopeStream().ReadAll();
        // The envelope lags 64 samples behind the sound, and its first 128 samples are left out.
        for (var i = 128; i < 10000; i++) Assert.Equal(1, envelope[i] / Envelope(i - 64), 0.06);

        var tone = Next(new SineWave(1, 1000).ToAnalyticStream(), 44100 + 128)[128..];
        // The phase of b times the conjugate of a is the angle from one sample to the next, about
        // 0.1425 at 1000 Hz.
        var turn = tone.Zip(tone.Skip(1), (a, b) => (b * a.Conjugate()).Phase).Average();
        Assert.Equal(2 * Math.PI * 1000 / 44100, turn, 1e-5);
    }

    [Fact]
    public void A_noise_repeats_itself_at_its_level()
    {
        var noise = new AnalyticNoiseStream(0.1, 100, 5000, 500, AnalyticNoiseStream.AmplitudeDistribution.White, new(3));
        var samples = noise.ToQuarlStream().ReadNext(16384);
        Assert.Equal(samples[..8192], samples[8192..]);
        Assert.Equal(0.1, Sounds.RootMeanSquare(samples[..8192]), 1e-6);
        var spectrum = new Spectrum(samples);
        Assert.Equal(spectrum.Level(500, 2000), spectrum.Level(2000, 4500), 2.0);
        Assert.InRange(spectrum.Level(200, 4500) - spectrum.Level(6000, 20000), 20, 200);
    }

    [Fact]
    public void A_stream_lies_where_it_was_put_and_fades_at_both_ends()
    {
        var ones = new AnalyticWave(1, 0, 0);
        // 9.9 samples become 9, with ramps of 0, 0.5, 1 at both ends. The squares add up to 5 + 2
        // * 0.25 = 5.5, hence the RMS below.
        var windowed = ones.Window(9.9 / 44100, Windowing.Function.Linear, 3);
        Assert.Equal([0, 0.5f, 1, 1, 1, 1, 1, 0.5f, 0], windowed.ToQuarlStream().ReadAll());
        Assert.Equal(Math.Sqrt(5.5 / 9), windowed.CalculateRMS(), 1e-9);
        Assert.Equal([0, 0, 0, 0.5f, 1, 1, 1, 1, 1, 0.5f, 0, 0], windowed.Center(12 / 44100.0).ToQuarlStream().ReadAll());
        Assert.Equal([0, 0.5f, 1], Next(windowed.Center(5, 0), 8)[5..].Select(sample => (float)sample.Real));
    }

    [Fact]
    public void A_note_rises_is_held_and_fades()
    {
        var note = new AnalyticWave(1, 0, 0).ADSR(0.01, 0.1, 0.5, 1, 0.2);
        var levels = Array.ConvertAll(Next(note, 20000), sample => sample.Real);
        // The attack takes 441 samples and rises by equal factors, so it passes 1e-3 half-way to
        // 1. The decay ends 4410 samples later at 0.5, which then sinks with a time constant of
        // one second.
        Assert.Equal(1e-3, levels[220], 2e-5);
        Assert.Equal(1, levels[440], 1e-9);
        Assert.Equal(0.5, levels[4850], 1e-9);
        Assert.Equal(0.5 * Math.Exp(-10000 / 44100.0), levels[14850], 1e-9);

        foreach (var position in (int[])[0, 220, 441, 3000, 10000])
        {
            note.Seek(position);
            Assert.Equal(levels.Skip(position).Take(500), Next(note, 500).Select(sample => sample.Real), (a, b) => Math.Abs(a - b) < 1e-9);
        }

        ((IADSR)note).TriggerRelease();
        Assert.Equal(levels[10499] * Math.Exp(-882 / 8820.0), Next(note, 882)[^1].Real, 1e-9);
        ((IADSR)note).TriggerRelease(true);
        ((IADSR)note).TriggerRelease();
        // A second, ordinary release doesn't lengthen the quick one: the note is over within 441
        // samples, or 0.01 s.
        Assert.InRange(Next(note, 10000).Length, 300, 441);
        Assert.Empty(Next(note, 10));

        // A stage without length is passed at once.
        var plucked = new AnalyticWave(1, 0, 0).ADSR(0, 0, 0.01, 0.5, 1, 0.01);
        var rest = Next(plucked, 44100);
        Assert.Equal(0.5, rest[0].Real, 1e-4);
        // The level is held for 441 samples, then falls from 0.5 to 1e-6 with a time constant of
        // 441 samples: about 6228 in all.
        Assert.Equal(441 + 441 * Math.Log(0.5e6), rest.Length, 10.0);
    }
}
