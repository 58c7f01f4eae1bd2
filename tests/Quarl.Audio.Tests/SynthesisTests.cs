/*
 * Listens to synthesised clips and checks that they have the spectrum, timing and modulation they
 * were asked for. Noise is judged by band levels, sweeps by counting sign changes, and ripples by
 * following the amplitude at two frequencies an octave apart. Envelope and Harmonic do the last of
 * these: one gives the amplitude over a second, the other the phase of its swing.
 */
using Quarl.Audio.Synthesis;
using Quarl.Mathematics;

namespace Quarl.Audio.Tests;

public class SynthesisTests
{
    [Theory]
    [InlineData(NoiseAudioClip.AmplitudeDistribution.Violet, 6.02)]
    [InlineData(NoiseAudioClip.AmplitudeDistribution.White, 0)]
    [InlineData(NoiseAudioClip.AmplitudeDistribution.Brown, -6.02)]
    public void Noise_has_its_colour_its_band_and_its_level(NoiseAudioClip.AmplitudeDistribution colour, double decibelsPerOctave)
    {
        using var noise = new NoiseAudioClip(2, 0.1, 500, 8000, 20000, colour, new Random(7));
        Assert.Equal(0.1, noise.CalculateRMS()[0], 1e-6);

        var density = new Spectrum(noise.ReadAll());
        // The bands are two octaves apart and equally wide in proportion, so violet noise should
        // differ by 12.04 dB between them.
        Assert.Equal(decibelsPerOctave * 2, density.Level(4000, 5000) - density.Level(1000, 1250), 1.5);
        Assert.True(density.Level(1000, 1250) - density.Level(100, 400) > 30);
    }

    [Fact]
    public void Noises_repeat_with_their_seed_only()
    {
        // Without a Random the clip picks its own, so two calls differ.
        float[] Make(Random? random) => new NoiseAudioClip(0.1, 0.1, 100, 1000, 50, NoiseAudioClip.AmplitudeDistribution.Pink, random).ReadAll();
        Assert.Equal(Make(new(3)), Make(new(3)));
        Assert.NotEqual(Make(null), Make(null));
    }

    [Theory]
    [InlineData(SweepAudioClip.SweepDirection.Up, 200, 3200)]
    [InlineData(SweepAudioClip.SweepDirection.Down, 3200, 200)]
    public void A_sweep_spends_the_same_time_on_each_octave(SweepAudioClip.SweepDirection direction, double from, double to)
    {
        using var sweep = new SweepAudioClip(4, 200, 3200, direction, new Random(1));
        var samples = sweep.ReadAll();
        // Four octaves in four seconds make one per second. Going up, the frequency at 0.5 s is
        // 200 · √2, about 283 Hz.
        for (var second = 0.5; second < 4; second++)
        {
            // Half the rate of the signs' changes around this time.
            var window = samples.AsSpan((int)(44100 * second) - 2205, 4410);
            // A cycle changes sign twice, so one change more or less within this tenth of a second
            // moves the result by 5 Hz.
            var crossings = 0;
            for (var i = 1; i < window.Length; i++) if (window[i - 1] < 0 != window[i] < 0) crossings++;
            Assert.Equal(from * Math.Pow(to / from, second / 4), crossings / 2.0 / 0.1, 12.0);
        }

        Assert.Equal(sweep.GetChannelRMS()[0], sweep.CalculateRMS()[0], 1e-3);
    }

    /// <summary>
    /// Both kinds of ripple share a rate of 4 Hz, a depth of 10 dB and a density of 0.5 cycles per
    /// octave, so that one test fits them all.
    /// </summary>
    public static TheoryData<RippleClip, double> Ripples => new()
    {
        { new STMAudioClip(2, 500, 4000, 4, 10, 0.5, 4, RippleClip.RippleDirection.Up, NoiseAudioClip.AmplitudeDistribution.Pink, new(2)), 0.5 },
        { new STMAudioClip(2, 500, 4000, 4, 10, 0.5, 4, RippleClip.RippleDirection.Down, NoiseAudioClip.AmplitudeDistribution.Pink, new(2)), -0.5 },
        { new ChiSTMAudioClip(2, 500, 4, 1, 10, 0.5, 4, 120, RippleClip.RippleDirection.Up, ChiSTMAudioClip.ComponentSpacing.Log, new(2)), 0.5 },
        { new ChiSTMAudioClip(2, 500, 4, 1, 10, 0.5, 4, 120, RippleClip.RippleDirection.Down, ChiSTMAudioClip.ComponentSpacing.Log, new(2)), -0.5 },
    };

    [Theory]
    [MemberData(nameof(Ripples))]
    public void A_ripples_level_swings_in_time_and_its_crests_drift(RippleClip ripple, double cyclesPerOctave)
    {
        var samples = ripple.ReadAll();
        // 500 and 1000 Hz are one octave apart, so the delay between their crests, in cycles, is
        // the density itself.
        var low = Envelope(samples, 500);
        var middle = Envelope(samples, 1000);

        // 10 dB up and down, four times a second.
        Assert.Equal(20, 20 * Math.Log10(middle.Max() / middle.Min()), 0.5);

        // The first harmonic of the envelope tells the time of its crest.
        var delay = (Harmonic(low).Phase - Harmonic(middle).Phase) / (2 * Math.PI);
        // A phase is known only up to whole cycles, so the remainder takes the distance to the
        // nearest match. With 0.5 expected, a delay of -0.49 counts as 0.51.
        Assert.Equal(cyclesPerOctave, Math.IEEERemainder(delay - cyclesPerOctave, 1) + cyclesPerOctave, 0.02);
    }

    /// <summary>The amplitude around one frequency, a hundred times a second, over one second.</summary>
    private static double[] Envelope(float[] samples, double frequency) => [.. Enumerable.Range(30, 100).Select(step =>
    {
        // Ten milliseconds of a raised cosine: wide enough for the modulation, narrow enough to leave the neighbours out.
        var sum = Complex64.Zero;
        // Steps 30 to 129 lie between 0.3 and 1.3 s, so the window of 882 samples to either side
        // stays inside the clip of two seconds.
        var middle = step * 441;
        for (var i = -882; i <= 882; i++)
        {
            // The weights are not normalised, since only ratios and phases of the result are used.
            sum += (samples[middle + i] * (1 + Math.Cos(Math.PI * i / 882))) * Complex64.FromPolarCoordinates(1, -2 * Math.PI * frequency * i / 44100);
        }

        return sum.Magnitude;
    })];

    /// <summary>
    /// A hundred points hold four whole cycles of 4 Hz, so the constant part of the envelope
    /// cancels out.
    /// </summary>
    private static Complex64 Harmonic(double[] envelope) =>
        envelope.Index().Aggregate(Complex64.Zero, (sum, value) => sum + Complex64.FromPolarCoordinates(value.Item, -2 * Math.PI * 4 * value.Index / 100));
}
