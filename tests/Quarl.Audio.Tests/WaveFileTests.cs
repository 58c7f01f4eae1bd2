/*
 * Tests saving and loading of wave files, including foreign formats, other sample rates and
 * damaged files. Files to be read are built byte by byte with Riff, Fmt and Chunk, written to a
 * temporary folder and loaded from there. Refusals are checked through the log: MessagesFrom
 * gathers what is written while an action runs. The test framework makes a new instance for each
 * case, so each has its own folder, which Dispose deletes.
 */
using System.Text;
using Quarl.Host;

namespace Quarl.Audio.Tests;

public sealed class WaveFileTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("brisel-wave-").FullName;

    /// <summary>
    /// Hides System.IO.File within this class, which is why that one is written out in full.
    /// </summary>
    private string File => Path.Combine(folder, "sound.wav");

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Fact]
    public void What_is_saved_can_be_loaded()
    {
        Assert.True(WaveEncoding.SaveFile(File, 1, 44100, [0.5f, -0.5f, 1, 2]));
        var bytes = System.IO.File.ReadAllBytes(File);
        // The header takes 58 bytes and four 16-bit samples take 8. The size at offset 4 leaves
        // out the first 8 bytes of the file, so it is 66 - 8 = 58.
        Assert.Equal(58 + 8, bytes.Length);
        // 0.5 * 32767 = 16383.5 loses its fraction, and the 2 is held at full scale instead of
        // wrapping round.
        Assert.Equal([16383, -16383, 32767, 32767], Enumerable.Range(0, 4).Select(i => (int)BitConverter.ToInt16(bytes, 58 + 2 * i)));
        Assert.Equal((50 + 8, 4, 8), (BitConverter.ToInt32(bytes, 4), BitConverter.ToInt32(bytes, 46), BitConverter.ToInt32(bytes, 54)));

        // Even values from -32000 to 31998, which must come back unchanged as 16-bit samples need
        // no conversion.
        short[] samples = [.. Enumerable.Range(-16000, 32000).Select(i => (short)(2 * i))];
        Assert.True(WaveEncoding.SaveFile(File, 2, 44100, samples, overwrite: true));
        Assert.True(WaveEncoding.LoadPCMFile(File, out var channels, out var loaded));
        Assert.Equal(2, channels);
        Assert.Equal(samples, loaded);

        var stereo = new InterlacingAudioClip([0.25f, 0.5f], [0, -1]);
        // The name is taken and overwriting was not asked for, so the stream goes to "sound
        // (2).wav" and the earlier file stays. That makes the two files counted at the end.
        Assert.True(WaveEncoding.SaveStream(File, stereo));
        Assert.True(WaveEncoding.LoadStereoFile(Path.Combine(folder, "sound (2).wav"), out var left, out var right));
        // A 16-bit step is about 0.00003, so 0.25 and 0.5 return only nearly, while 0 and -1
        // return exactly.
        Assert.Equal([0.25f, 0.5f], left, (expected, actual) => Math.Abs(expected - actual) < 1e-4);
        Assert.Equal([0, -1], right);
        Assert.Equal(2, Directory.GetFiles(folder).Length);
    }

    /// <summary>One sample of each kind, and the value it stands for.</summary>
    [Theory]
    [InlineData(1, 8, "FF", 1)]
    [InlineData(1, 16, "0180", -1)]
    [InlineData(1, 24, "010080", -1)]
    [InlineData(1, 32, "FFFFFF3F", 0.5)]
    [InlineData(3, 32, "0000003F", 0.5)]
    [InlineData(3, 64, "000000000000E0BF", -0.5)]
    [InlineData(7, 8, "80", 32124 / 32767.0)]
    [InlineData(7, 8, "7F", 0)]
    [InlineData(0xFFFE, 24, "010080", -1)]
    public void Samples_of_all_widths_are_read_truly(int code, int bits, string sample, double value)
    {
        // The chunk named "odd" has a body of one byte and a filler byte. A reader that did not
        // skip both would miss the data chunk. The sample is written twice, so a wrong width also
        // shows in the number of samples.
        System.IO.File.WriteAllBytes(File, Riff(Fmt(code, 1, 44100, bits), Chunk("odd", [1]), Chunk("data", Convert.FromHexString(sample + sample))));
        Assert.True(WaveEncoding.LoadFile(File, out var channels, out var samples));
        Assert.Equal(1, channels);
        Assert.Equal([value, value], samples.Select(read => (double)read), (expected, actual) => Math.Abs(expected - actual) < 1e-6);
    }

    [Fact]
    public void Other_rates_are_converted()
    {
        // High enough for straight lines between its samples to make it faint, and to add others.
        var high = Enumerable.Range(0, 4800).Select(i => (float)Math.Sin(2 * Math.PI * 12000 * i / 48000));
        System.IO.File.WriteAllBytes(File, Riff(Fmt(3, 1, 48000, 32), Chunk("data", [.. high.SelectMany(BitConverter.GetBytes)])));
        Assert.True(WaveEncoding.LoadQuarlStream(File, out var stream));
        // 4800 samples at 48000 Hz last 0.1 s, which is 4410 samples at 44100 Hz.
        Assert.Equal(4410, stream.ChannelSamples);
        var loaded = stream.ReadAll();
        // The first and last samples are left out, because interpolation lacks neighbours on one
        // side there.
        Assert.All(Enumerable.Range(50, 4300), i => Assert.Equal(Math.Sin(2 * Math.PI * 12000 * i / 44100), loaded[i], 2e-3));

        // A tone keeps its place and its level, whichever way the rate goes.
        foreach (var rate in (double[])[32000, 48000, 44100])
        {
            // At the lowest rate, 32000, the 8000 samples become about 5800, so the 5100 looked at
            // below exist at every rate.
            var tone = Enumerable.Range(0, 8000).Select(i => (float)(0.5 * Math.Sin(2 * Math.PI * 1000 * i / 44100))).ToArray();
            var converted = SincInterpolation.ResampleAndConvertTo16Bit(tone, 44100, rate, 1);
            Assert.All(Enumerable.Range(100, 5000), i => Assert.Equal(0.5 * Math.Sin(2 * Math.PI * 1000 * i / rate), converted[i] / 32767.0, 2e-3));
        }
    }

    /// <summary>
    /// Each row has the beginning of the expected message and the bytes of a file. The one at a
    /// rate of 1 Hz is well formed, but its 60000 samples would become 60000 * 44100, about 2.6
    /// billion, more than an array can hold. The last row keeps the announced data size but loses
    /// both data bytes.
    /// </summary>
    public static TheoryData<string, byte[]> Broken => new()
    {
        { "fmt chunk not found in ", Riff(Chunk("data", [0, 0]), Fmt(1, 1, 44100, 16)) },
        { "Found a second data chunk. Not built to handle that.", Riff(Fmt(1, 1, 44100, 16), Chunk("data", [0, 0]), Chunk("data", [0, 0])) },
        { "Unsupported Format: (A_Law) on file ", Riff(Fmt(6, 1, 44100, 8), Chunk("data", [0, 0])) },
        { "Unrecognized Format: (99) on file ", Riff(Fmt(99, 1, 44100, 8), Chunk("data", [0, 0])) },
        { "No way to read ", Riff(Fmt(1, 1, 44100, 12), Chunk("data", [0, 0])) },
        { "No way to read ", Riff(Fmt(1, 0, 44100, 16), Chunk("data", [0, 0])) },
        { "No way to read ", Riff(Fmt(1, 1, 1, 8), Chunk("data", new byte[60000])) },
        { "The fmt chunk of ", Riff(Chunk("fmt ", [1, 0]), Chunk("data", [0, 0])) },
        { "", Riff(Fmt(1, 1, 44100, 16)) },
        { "", [1, 2, 3] },
        { "", Riff(Fmt(1, 1, 44100, 16), Chunk("data", [0, 0]))[..^2] },
    };

    /// <summary>
    /// One fitting message is enough, since other tests may log at the same time. It must name the
    /// file, unless the expected text is a whole sentence that ends in a full stop.
    /// </summary>
    [Theory]
    [MemberData(nameof(Broken))]
    public void Broken_files_are_refused_with_a_reason(string reason, byte[] bytes) => Assert.Contains(
        MessagesFrom(() => Assert.False(Load(bytes, out _))),
        message => message.StartsWith(reason) && (message.Contains(File) || reason.EndsWith('.')));

    /// <summary>An interrupted copy announces more than there is. A recorder that streams announces as much as there could be.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void What_is_there_of_a_cut_file_is_read_and_what_is_missing_is_told(bool streamed)
    {
        var file = Riff(Fmt(1, 2, 44100, 16), Chunk("data", [0, 0, 1, 0, 2, 0, 3, 0]));
        // The data chunk ends the file with 8 bytes of samples, so its 4-byte size begins 12 bytes
        // from the end.
        if (streamed) file.AsSpan(file.Length - 12, 4).Fill(0xFF);
        float[]? samples = null;
        // Five of the eight data bytes remain. A stereo frame takes four, so one frame, or two
        // samples, is read and the odd byte is dropped.
        var messages = MessagesFrom(() => Assert.True(Load(file[..^3], out samples)));
        Assert.Equal(2, samples!.Length);
        // The message begins with this test's own path, so messages of other tests can't be
        // mistaken for it.
        Assert.Equal(!streamed, messages.Exists(message => message.StartsWith($"{File} breaks off: only 5 of 8 bytes")));
    }

    private bool Load(byte[] bytes, out float[]? samples)
    {
        System.IO.File.WriteAllBytes(File, bytes);
        return WaveEncoding.LoadFile(File, out _, out samples);
    }

    /// <summary>What the log says meanwhile, other tests included.</summary>
    private static List<string> MessagesFrom(Action action)
    {
        var messages = new List<string>();
        void Note(LogEntry entry)
        {
            // Log entries may arrive from other threads, and the list can't take simultaneous
            // additions.
            lock (messages) messages.Add(entry.Message);
        }

        Log.Written += Note;
        action();
        Log.Written -= Note;
        // A handler already under way may still add an entry after it is unsubscribed, so the list
        // is copied under the lock.
        lock (messages) return [.. messages];
    }

    private static byte[] Fmt(int code, int channels, int rate, int bits)
    {
        // Code 0xFFFE announces an extension of 22 bytes, in which the actual format code follows
        // the valid bits and the channel mask. Here it is 1, plain PCM.
        byte[] extension = code == 0xFFFE ? [22, 0, (byte)bits, 0, 0, 0, 0, 0, 1, 0, .. new byte[14]] : [];
        // The six zero bytes stand where byte rate and block size belong, so loading must work
        // without them.
        return Chunk("fmt ",
        [
            .. BitConverter.GetBytes((ushort)code), .. BitConverter.GetBytes((short)channels), .. BitConverter.GetBytes(rate), .. new byte[6],
            .. BitConverter.GetBytes((short)bits), .. extension,
        ]);
    }

    /// <summary>
    /// The stored size leaves out the filler byte that brings an odd body to an even length.
    /// </summary>
    private static byte[] Chunk(string name, byte[] body) =>
        [.. Encoding.ASCII.GetBytes(name.PadRight(4)), .. BitConverter.GetBytes(body.Length), .. body, .. new byte[body.Length % 2]];

    /// <summary>
    /// The overall size stays zero, so files that are to load must do so without it.
    /// </summary>
    private static byte[] Riff(params byte[][] chunks) => [.. "RIFF\0\0\0\0WAVE"u8, .. chunks.SelectMany(chunk => chunk)];
}
