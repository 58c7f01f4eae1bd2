/*
 * Checks the two ways of turning sound into levels by frequency: Spectrogram, window by window,
 * and PowerSpectralDensity, for a sound as a whole. Tones on known bins fix the scale, and
 * silence, very short input and clipped samples fix the edges.
 */
using Quarl.Audio.Synthesis;
using Quarl.Audio.Visualization;

namespace Quarl.Audio.Tests;

public class SpectrogramTests
{
    [Fact]
    public void Levels_are_those_of_amplitudes_where_and_when_they_sound()
    {
        // Both lie on bins. The mean of the window is 0.35875, and each half of a spectrum has half of the amplitude.
        var (low, high) = (100 * 44100 / 4096.0, 800 * 44100 / 4096.0);
        float[] sound =
        [
            .. new SineWave(1, low).Truncate(22050).Cache().Samples, .. new SineWave(0.01, high).Truncate(22050).Cache().Samples,
        ];

        var spectrogram = Spectrogram.Decompose(sound);

        var level = 10 * Math.Log10(0.35875 / 2);
        Assert.Equal(level, spectrogram.LevelAt(50, low), 0.01);
        // Levels are 10 · log10 of a magnitude, not of a power, so a hundredth of the amplitude is
        // 20 dB less. Window 350 of 400 lies in the second half, where the high tone sounds.
        Assert.Equal(level - 20, spectrogram.LevelAt(350, high), 0.01);
        Assert.InRange(spectrogram.LevelAt(50, high), Spectrogram.Silence, level - 40);
    }

    /// <summary>
    /// Bin 0 and the last one are dropped: a window of 4096 leaves 2047 frequencies from 44100 /
    /// 4096 = 10.77 Hz up, and one of 128 leaves 63 from 344.53 Hz.
    /// </summary>
    [Theory]
    [InlineData(44100, 400, 2047, 10.77)]
    [InlineData(4000, 200, 1023, 21.53)]
    [InlineData(177, 12, 63, 344.53)]
    public void Short_sounds_get_fewer_and_shorter_windows(int samples, int windows, int frequencies, double lowest)
    {
        var spectrogram = Spectrogram.Decompose(new float[samples]);
        Assert.Equal(
            (windows, frequencies, lowest), (spectrogram.Windows, spectrogram.Frequencies.Length, Math.Round(spectrogram.Frequencies[0], 2)));
        Assert.Equal(Spectrogram.Silence, spectrogram.LevelAt(windows - 1, 1000));
        Assert.Throws<ArgumentException>(() => Spectrogram.Decompose(new float[20]));
    }

    [Fact]
    public void A_spectrum_can_have_its_peak_at_0_and_a_recording_that_was_cut_off_is_known()
    {
        var tone = new SineWave(0.1, 1000).Truncate(22050).Cache().Samples;
        var (shifted, shift) = PowerSpectralDensity.DecomposeAndShift(tone);
        Assert.Equal((0, PowerSpectralDensity.Decompose(tone).Max()), (shifted.Max(), shift));
        // Silence has no peak to shift by and must stay 0.
        Assert.All(PowerSpectralDensity.DecomposeAndShift(new float[4096]).Spectrum, power => Assert.Equal(0, power));

        float[] Loud(int count) => [.. Enumerable.Repeat(-0.95f, count), .. new float[100 - count]];
        // The limit lies at 25 loud samples in 100; the sign does not matter.
        Assert.Equal((true, false), (PowerSpectralDensity.IsClipped(Loud(25)), PowerSpectralDensity.IsClipped(Loud(24))));
    }
}
