namespace Quarl.Audio.Tests;

public class OggFileTests
{
    [Fact]
    public void A_tone_sounds_as_it_was_recorded()
    {
        // Half a second of 1 kHz, recorded at half the usual rate.
        using var file = typeof(OggFileTests).Assembly.GetManifestResourceStream("Tone.ogg")!;
        var tone = OggEncoding.Read(file);
        Assert.Equal(0.5, tone.Duration, 0.001);
        Assert.Equal(0.25 / Math.Sqrt(2), tone.GetChannelRMS()[0], 0.01);
        var spectrum = new Spectrum(tone.Samples);
        Assert.Equal(1000, spectrum.Peak(100, 10000), 2.0);
        // Half the usual rate mirrors the tone at 21 kHz.
        Assert.True(spectrum.Level(21000, 21100) < spectrum.Level(950, 1050) - 70);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(5000)]
    public void What_is_no_sound_is_refused(int length) =>
        Assert.Throws<InvalidDataException>(() => OggEncoding.Read(new MemoryStream(new byte[length])));

    /// <summary>A download that broke off, for instance.</summary>
    [Fact]
    public void The_beginning_of_a_file_is_heard_or_refused()
    {
        using var file = typeof(OggFileTests).Assembly.GetManifestResourceStream("Tone.ogg")!;
        var bytes = new byte[file.Length];
        file.ReadExactly(bytes);
        foreach (var length in new[] { 40, 1000, bytes.Length / 2, bytes.Length - 10 })
        {
            try
            {
                Assert.InRange(OggEncoding.Read(new MemoryStream(bytes, 0, length)).Duration, 0, 0.5);
            }
            catch (InvalidDataException)
            {
            }
        }
    }

    /// <summary>How long somebody hesitated is measured in the file.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(735)]
    [InlineData(100_000)]
    public void What_is_written_bit_by_bit_lies_at_the_same_samples(int block)
    {
        int[] clicks = [0, 1000, 5000, 44_100, 88_199];
        var samples = new float[88_200];
        foreach (var click in clicks) samples[click] = 0.9f;

        using var file = new MemoryStream();
        using (var compressor = new OggCompressor(file))
        {
            foreach (var part in samples.Chunk(block)) compressor.CompressSamples(part);
        }

        file.Position = 0;
        var read = OggEncoding.Read(file).Samples;
        Assert.Equal(samples.Length, read.Length);
        Assert.Equal(clicks, clicks.Select(click => Enumerable.Range(0, read.Length).Where(i => Math.Abs(i - click) < 200).MaxBy(i => Math.Abs(read[i]))));
    }
}
