/*
 * Measures recursive filters by what they do to known sounds. Shapes pairs a filter factory with
 * the analog response it should follow, and Names feeds its keys to the theory, so a new entry is
 * tested without further code. The other tests cover extreme settings, a cutoff moved by an
 * envelope, and an all-pass filter that must keep the energy and survive a seek.
 */
using Quarl.Audio.Envelopes;
using Quarl.Audio.Filters;
using Quarl.Audio.Synthesis;
using Quarl.Mathematics;
using static Quarl.Audio.Filters.ContinuousFilter.FilterType;

namespace Quarl.Audio.Tests;

public class RecursiveFilterTests
{
    /// <summary>
    /// Shared by the filters and by the frequency ratio in the test. The swept entry has to arrive
    /// here too: 0.5 gives 2000 Hz if -1 to 1 is spread evenly over 500 to 2500 Hz.
    /// </summary>
    private const double Critical = 2000;

    /// <summary>The analog prototypes: their gain at a frequency that is x times the critical one.</summary>
    private static readonly Dictionary<string, Shape> Shapes = new()
    {
        ["low-pass"] = new(sound => sound.BiQuadLowpassFilter(Critical), s => 1 / (s * s + s * Math.Sqrt(2) + 1)),
        ["high-pass"] = new(sound => sound.BiQuadHighpassFilter(Critical, 2), s => s * s / (s * s + s / 2 + 1)),
        ["band-pass"] = new(sound => sound.BiQuadBandpassFilter(Critical, 3), s => s / 3 / (s * s + s / 3 + 1)),
        ["notch"] = new(sound => sound.BiQuadNotchFilter(Critical, 3), s => (s * s + 1) / (s * s + s / 3 + 1)),
        ["low shelf"] = new(
            sound => sound.BiQuadLowShelfFilter(Critical, 12),
            s => (s * s + s * Math.Sqrt(2 * V) + V) / (s * s + s * Math.Sqrt(2) + 1)),
        ["high shelf"] = new(
            sound => sound.BiQuadHighShelfFilter(Critical, -12),
            s => (s * s + s * Math.Sqrt(2) + 1) / (s * s * V + s * Math.Sqrt(2 * V) + 1)),
        ["swept"] = new(
            sound => sound.ContinuousFilter(new ConstantEnvelope(0.5), LowPass, 500, 2500), s => 1 / (s * s + s * Math.Sqrt(2) + 1)),
    };

    /// <summary>
    /// 12 dB as an amplitude factor, about 3.98. It is initialised after Shapes, which works
    /// because the lambdas there read it only when they are called.
    /// </summary>
    private static readonly double V = Math.Pow(10, 12 / 20.0);

    private sealed record Shape(Func<IQuarlStream, IQuarlStream> Filter, Func<Complex64, Complex64> Response);

    public static TheoryData<string> Names => [.. Shapes.Keys];

    [Theory, MemberData(nameof(Names))]
    public void Filters_respond_as_their_prototypes(string name)
    {
        foreach (var frequency in (double[])[200, 1000, 2000, 3000, 12000])
        {
            // The bilinear transform bends the frequencies.
            var ratio = Math.Tan(Math.PI * frequency / 44100) / Math.Tan(Math.PI * Critical / 44100);
            // On the imaginary axis s is j times the ratio. At 2000 Hz the ratio is 1, so the
            // low-pass gives 1 / |j√2|, about 0.707.
            var expected = Shapes[name].Response(new(0, ratio)).Magnitude;
            // An amplitude of √2 has an RMS of 1, so the RMS that comes out is the gain itself.
            // The first 4410 samples are left to the transient; the 44100 that remain hold whole
            // cycles of these frequencies.
            var filtered = Shapes[name].Filter(new SineWave(Math.Sqrt(2), frequency)).ReadNext(48510);
            Assert.Equal(expected, Sounds.RootMeanSquare(filtered.Skip(4410)), 1e-4);
        }
    }

    [Theory]
    [InlineData(30000, 0.7)]
    [InlineData(22050, double.NaN)]
    [InlineData(1000, 0)]
    [InlineData(0, 0)]
    public void No_setting_makes_a_filter_run_away(double frequency, double quality)
    {
        var sound = new SineWave(1, 500);
        foreach (var filter in (IQuarlStream[])
        [
            sound.BiQuadLowpassFilter(frequency, quality), sound.BiQuadHighpassFilter(frequency, quality),
            sound.BiQuadBandpassFilter(frequency, quality), sound.BiQuadNotchFilter(frequency, quality),
            sound.ContinuousFilter(new SineWave(1, 5), LowPass, frequency, 100),
            sound.ContinuousFilter(new SineWave(1, 5), BandPass, 100, frequency),
        ])
        {
            // NaN fails this check as well, since it is ordered below -2.
            Assert.All(filter.ReadNext(44100), sample => Assert.InRange(sample, -2, 2));
        }
    }

    [Fact]
    public void A_sweep_follows_its_envelope_and_ends_with_it()
    {
        // The tone has no end, so the 88200 samples come from the two seconds of the envelope.
        var swept = new SineWave(1, 4000).ContinuousFilter(new LinearEnvelope(2), LowPass, 100, 16000);
        Assert.Equal(88200, swept.ChannelSamples);
        var samples = swept.ReadAll();
        // The tone of 4000 Hz is almost gone while the cutoff is near 100 Hz, and back at its full
        // RMS of 0.707 once it nears 16000 Hz.
        Assert.InRange(Sounds.RootMeanSquare(samples.Take(4410)), 0, 0.1);
        Assert.Equal(Math.Sqrt(0.5), Sounds.RootMeanSquare(samples.TakeLast(4410)), 0.01);
    }

    [Fact]
    public void An_all_pass_filter_changes_phases_alone()
    {
        var sound = Sounds.Noise(5000);
        var filtered = sound.AllPass(new Complex64(0.1, 0), 50);
        var samples = filtered.ReadAll();
        // The tail adds twice the delay of 50. Its energy belongs in the sum below.
        Assert.Equal(5100, samples.Length);
        Assert.Equal(sound.Samples.Sum(sample => sample * sample), samples.Sum(sample => sample * sample), 0.1);
        Assert.NotEqual(sound.Samples[100], samples[100], 1e-3);

        // Output depends on earlier output, so a seek after the end must restore the filter's
        // state for sample 90, not just its position.
        filtered.Seek(90);
        Assert.Equal(samples.Skip(90), filtered.ReadAll());
    }
}
