/*
 * Checks how samples are scaled to a wanted level, and what happens with silence, NaN, short
 * arrays and schemes that don't fit. The constructor sets the calibration anew for each test, as
 * xUnit builds an instance per test. The numbers expected at 71 dB follow from it: that is 20 dB
 * below 91 dB, so the target RMS is 0.03125 / 10 = 0.003125. Complaints that throw nothing are
 * collected by the host and compared in order.
 */
using Quarl.Audio.Synthesis;
using Quarl.Host;
using static Quarl.Audio.Normalization;

namespace Quarl.Audio.Tests;

/// <summary>Arrays of samples at levels in dB SPL; 91 dB stands for an RMS of 1/32.</summary>
public sealed class NormalizationTests : IDisposable
{
    private readonly HeadlessHost host = new();

    public NormalizationTests()
    {
        Calibration.FinishCalibration(91, 91);
        Calibration.PushCalibrationResults();
    }

    public void Dispose() => host.Dispose();

    [Fact]
    public void Stereo_samples_get_their_level_and_keep_their_balance()
    {
        // The louder channel sets one factor for both: its RMS is 0.4, so 0.003125 / 0.4 =
        // 0.0078125, and -0.2 on the right becomes -0.0015625. The fifth sample has no partner and
        // is neither measured nor written.
        float[] samples = [0.4f, -0.2f, -0.4f, 0.2f, 0.9f];
        var scaled = new float[5];
        Normalize(71, samples, scaled);
        Assert.Equal([0.003125f, -0.0015625f, -0.003125f, 0.0015625f, 0], scaled);

        Normalize(71, samples, scheme: Scheme.Peak);
        Assert.Equal([0.00875f, -0.004375f, -0.00875f, 0.004375f, 0.9f], samples, (a, b) => Math.Abs(a - b) < 1e-8);
    }

    /// <summary>A sound that swings to one side only is no silence.</summary>
    [Fact]
    public void The_peak_is_that_of_the_magnitudes()
    {
        float[] samples = [-0.5f, -0.5f, -1, -1];
        Normalize(71, samples, scheme: Scheme.Peak);
        Assert.Equal(-0.00875f, samples[2], 1e-8f);
    }

    [Fact]
    public void Mono_samples_are_spread_over_the_chosen_place()
    {
        Assert.Equal([0, 0, 0.003125f, 0.003125f, -0.003125f, -0.003125f], NormalizeMono(71, [9, 0.5f, -0.5f], inputOffset: 1, outputOffset: 1)!);

        // Behind the offset there is room for one pair, so one of the three samples is written and
        // the sevens in front stay.
        float[] output = [7, 7, 7, 7];
        Assert.Same(output, NormalizeMono(71, effectiveRMS: 0.5, [0.5f, 0.5f, 0.5f], output, outputOffset: 1, scheme: Scheme.RMSAssigned));
        Assert.Equal([7, 7, 0.003125f, 0.003125f], output);

        Assert.Same(output, NormalizeMono(71, [1, 1], output, sampleCount: 3));
        Assert.Same(output, NormalizeMono(71, [1, 1, 1], output, sampleCount: 3));
        Assert.Equal([7, 7, 0.003125f, 0.003125f], output);
        Assert.Equal(
            ["Input length (2) shorter than required length (3)", "Output length (4) shorter than required length (6)"],
            host.Problems.Select(problem => problem.Message));
    }

    [Fact]
    public void Only_silence_keeps_its_gain()
    {
        var silence = new float[4];
        Normalize(71, silence);
        NormalizeRMSMono(silence);
        Assert.Equal(new float[4], silence);

        // The refusals must come before the first write; the last assertion finds the samples
        // unchanged.
        float[] samples = [1, -1, 1, -1];
        Assert.Throws<StreamCompositionException>(() => Normalize(71, effectiveRMS: 0, samples));
        Assert.Throws<StreamCompositionException>(() => Normalize(71, effectiveRMS: double.NaN, samples));
        Assert.Throws<StreamCompositionException>(() => Normalize(double.NaN, samples));
        Assert.Throws<StreamCompositionException>(() => Normalize(71, [1, float.NaN]));
        Assert.Equal([1, -1, 1, -1], samples);
    }

    [Fact]
    public void A_level_beyond_full_scale_names_the_one_that_is_reached()
    {
        // With 60 dB for an RMS of 1/32, a full-scale sine reaches 60 + 20 * log10(0.7071 /
        // 0.03125) = 87.1 dB, so 87 dB takes a factor of about 0.99.
        Calibration.FinishCalibration(60, 91);
        var tone = new SineWave(1, 1000);
        var failure = Assert.Throws<StreamCompositionException>(() => GetRMSScalingFactors(tone, 90, out _, out _, Calibration.Source.Results));
        Assert.Equal("Unable to play 90 dB SPL: the headphones reach 87.1 dB SPL at the left ear.", failure.Message);
        GetRMSScalingFactors(tone, 87, out var left, out _, Calibration.Source.Results);
        Assert.InRange(left, 0.98, 1);
    }

    [Fact]
    public void A_scheme_that_doesnt_fit_is_told_and_replaced()
    {
        // The calls build on each other: the first measures 0.5 and leaves 0.003125, the second
        // ignores the 1 and changes nothing, the third does use 0.00625 and so halves the samples.
        float[] samples = [0.5f, 0.5f];
        Normalize(71, samples, scheme: Scheme.RMSAssigned);
        Normalize(71, 1, samples, scheme: Scheme.RMS);
        Normalize(71, 0.00625, samples, scheme: Scheme.MAX);
        Assert.Equal([0.0015625f, 0.0015625f], samples, (a, b) => Math.Abs(a - b) < 1e-7);
        Assert.Equal(
            ["You must provide a effectiveRMS to use this Scheme.", "Argument effectiveRMS provided, but not meaningful.", "Unexpected Scheme: MAX"],
            host.Problems.Select(problem => problem.Message));
    }
}
