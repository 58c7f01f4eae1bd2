/*
 * Checks that Ogg files are decoded at the right pitch, level and length, that broken ones end in
 * a sound or an InvalidDataException, and that written samples keep their place. Reading starts
 * from the embedded Tone.ogg, which is used whole, cut short or damaged at random. The writing
 * test sends clicks through OggCompressor and reads them back with OggEncoding.
 */
using System.Buffers.Binary;

namespace Quarl.Audio.Tests;

public class OggFileTests
{
    [Fact]
    public void A_tone_sounds_as_it_was_recorded()
    {
        // Half a second of 1 kHz, recorded at half the usual rate.
        using var file = typeof(OggFileTests).Assembly.GetManifestResourceStream("Tone.ogg")!;
        // The reader has to bring 22050 samples a second up to 44100. A plain repetition of
        // samples would leave an image of the tone at 22050 - 1000 = 21050 Hz, which the last
        // assertion looks for.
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
        // The cuts fall within the first page, a little later, in the middle and just before the
        // end. Either outcome will do, but another type of exception fails the test.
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

    /// <summary>Their checksums are right, so that the damage isn't skipped. Some were read for ever.</summary>
    [Fact]
    public void Damaged_files_are_heard_or_refused()
    {
        using var file = typeof(OggFileTests).Assembly.GetManifestResourceStream("Tone.ogg")!;
        var whole = new byte[file.Length];
        file.ReadExactly(whole);
        // Pages are found by their marker in the intact file. The damage never changes the length,
        // so these places hold for each copy.
        int[] pages = [.. Enumerable.Range(0, whole.Length - 4).Where(place => whole.AsSpan(place, 4).SequenceEqual("OggS"u8))];
        // The fixed seed makes a failing round repeatable.
        var random = new Random(1);
        for (var i = 0; i < 300; i++)
        {
            byte[] bytes = [.. whole];
            // The rate and the like, how sound is decoded, or the length.
            var (start, length) = (i % 3) switch { 0 => (pages[0] + 39, 18), 1 => (pages[1] + 100, 3000), _ => (pages[^1] + 6, 8) };
            for (var change = 0; change < 3; change++) bytes[start + random.Next(length)] = (byte)random.Next(256);
            // Each page is paired with the start of the next, the last one with the end of the
            // file. Signing has to come after the changes, or the reader could drop the page by
            // its checksum and the damage would go untested.
            foreach (var (page, end) in pages.Zip([.. pages[1..], bytes.Length])) Sign(bytes.AsSpan(page..end));
            try
            {
                OggEncoding.Read(new MemoryStream(bytes));
            }
            catch (InvalidDataException)
            {
            }
        }

        static void Sign(Span<byte> page)
        {
            // The checksum covers the page with its own four bytes set to zero, so they are
            // cleared before the sum is formed.
            var checksum = page.Slice(22, 4);
            checksum.Clear();
            var sum = 0u;
            foreach (var value in page)
            {
                sum ^= (uint)value << 24;
                // Multiplying by the top bit applies the polynomial only when a 1 is shifted out.
                for (var bit = 0; bit < 8; bit++) sum = sum << 1 ^ (sum >> 31) * 0x04C11DB7;
            }
            BinaryPrimitives.WriteUInt32LittleEndian(checksum, sum);
        }
    }

    /// <summary>How long somebody hesitated is measured in the file.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(735)]
    [InlineData(100_000)]
    public void What_is_written_bit_by_bit_lies_at_the_same_samples(int block)
    {
        // The first and the last sample are among the clicks, so a delay or a lost ending shows.
        // The blocks range from single samples to one that is larger than the whole sound.
        int[] clicks = [0, 1000, 5000, 44_100, 88_199];
        var samples = new float[88_200];
        foreach (var click in clicks) samples[click] = 0.9f;

        using var file = new MemoryStream();
        // The compressor must be disposed before the file is read, as that completes it; the
        // stream itself stays open.
        using (var compressor = new OggCompressor(file))
        {
            foreach (var part in samples.Chunk(block)) compressor.CompressSamples(part);
        }

        file.Position = 0;
        var read = OggEncoding.Read(file).Samples;
        Assert.Equal(samples.Length, read.Length);
        // The loudest sample within 199 of each click must be at the very same index. Its height
        // isn't compared, since the compression is lossy.
        Assert.Equal(clicks, clicks.Select(click => Enumerable.Range(0, read.Length).Where(i => Math.Abs(i - click) < 200).MaxBy(i => Math.Abs(read[i]))));
    }
}
