using NVorbis;

namespace Quarl.Audio;

/// <summary>Reads Ogg Vorbis files. What is read comes at 44100 Hz, whatever the file was recorded at.</summary>
public static class OggEncoding
{
    private const int BlockSize = 1 << 14;

    /// <summary>The whole sound. It stays in memory, where its level can be measured and any place in it is found at once.</summary>
    /// <exception cref="InvalidDataException">The stream holds no such sound.</exception>
    public static SimpleAudioClip Read(Stream stream)
    {
        try
        {
            using var reader = new VorbisReader(stream, closeOnDispose: false);
            var channels = reader.Channels;
            var samples = new List<float>((int)Math.Max(0, reader.TotalSamples) * channels);
            var block = new float[BlockSize / channels * channels];
            while (reader.ReadSamples(block, 0, block.Length) is > 0 and var read) samples.AddRange(block.AsSpan(0, read));

            // Some files end within a block, of which the reader hands out the whole.
            float[] decoded = [.. samples.Take((int)reader.TotalSamples * channels)];
            return new(reader.SampleRate == IQuarlStream.StandardRate
                ? decoded
                : SincInterpolation.Resample(decoded, reader.SampleRate, IQuarlStream.StandardRate, channels), channels);
        }
        catch (ArgumentException failure)
        {
            throw new InvalidDataException("This is no Ogg Vorbis file.", failure);
        }
    }
}
