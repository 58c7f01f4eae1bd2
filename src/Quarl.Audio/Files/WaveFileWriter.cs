/*
 * Writes the samples first and the header last, because the sequence is walked once and its length
 * is known only afterwards. The stream must therefore be able to seek, and the file begins at its
 * position 0.
 */
using System.Text;
using Quarl.Host;

namespace Quarl.Audio;

/// <summary>Writes samples of 16 bits as a wave file.</summary>
internal static class WaveFileWriter
{
    /// <summary>
    /// RIFF with WAVE takes 12 bytes, fmt 8 + 18, fact 8 + 4 and the head of data 8. A change in
    /// WriteHeader must change this sum, or the header and the samples no longer meet.
    /// </summary>
    private const int HeaderSize = 58;
    private const int SampleSize = 2;

    /// <summary>The file appears under its name when it is whole.</summary>
    public static void Write(string path, int channels, int sampleRate, IEnumerable<short> samples) =>
        DurableFile.Replace(path, file => Write(file, channels, sampleRate, samples));

    public static void Write(Stream file, int channels, int sampleRate, IEnumerable<short> samples)
    {
        // The stream stays open, since it belongs to the caller.
        using var writer = new BinaryWriter(file, Encoding.UTF8, leaveOpen: true);

        // Only the end tells how much there was to announce at the beginning.
        writer.Seek(HeaderSize, SeekOrigin.Begin);
        var count = 0;
        foreach (var sample in samples)
        {
            writer.Write(sample);
            count++;
        }

        writer.Seek(0, SeekOrigin.Begin);
        WriteHeader(writer, channels, sampleRate, count);
    }

    private static void WriteHeader(BinaryWriter writer, int channels, int sampleRate, int samples)
    {
        var dataSize = samples * SampleSize;
        // A RIFF size leaves out its own 8 bytes: 6 samples make 12 bytes of data and 62 here.
        WriteChunk("RIFF", HeaderSize - 8 + dataSize);
        writer.Write("WAVE"u8);
        WriteChunk("fmt ", 18);
        writer.Write((short)WaveEncoding.Format.PCM);
        writer.Write((short)channels);
        writer.Write(sampleRate);
        writer.Write(channels * sampleRate * SampleSize);
        writer.Write((short)(channels * SampleSize));
        writer.Write((short)(8 * SampleSize));
        writer.Write((short)0);
        WriteChunk("fact", 4);
        // The fact chunk counts frames, so 6 stereo samples give 3.
        writer.Write(samples / channels);
        WriteChunk("data", dataSize);

        void WriteChunk(string name, int size)
        {
            writer.Write(Encoding.ASCII.GetBytes(name));
            writer.Write(size);
        }
    }
}
