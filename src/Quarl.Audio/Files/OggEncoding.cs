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
        var (samples, channels, rate) = Decode(stream);
        return new(
            rate == IQuarlStream.StandardRate ? samples : SincInterpolation.Resample(samples, rate, IQuarlStream.StandardRate, channels), channels);
    }

    private static (float[] Samples, int Channels, int Rate) Decode(Stream stream)
    {
        try
        {
            using var reader = new VorbisReader(stream, closeOnDispose: false);
            var channels = reader.Channels;
            // Of a sound that no memory holds, the reader would never find the end.
            if (reader.SampleRate is < WaveFile.LowestRate or > WaveFile.HighestRate || reader.TotalSamples > Array.MaxLength / channels)
            {
                throw new InvalidDataException($"This Ogg Vorbis file is damaged: it names {reader.SampleRate} Hz and {reader.TotalSamples} samples.");
            }

            var length = reader.TotalSamples * channels;
            var samples = new List<float>();
            var block = new float[BlockSize / channels * channels];
            // Some files end within a block, of which the reader hands out the whole. Behind the end of a damaged one, it may go on for ever.
            while (samples.Count < length
                && reader.ReadSamples(block, 0, (int)Math.Min(length - samples.Count, block.Length)) is > 0 and var read)
            {
                samples.AddRange(block.AsSpan(0, read));
            }
            return ([.. samples], channels, reader.SampleRate);
        }
        catch (Exception failure) when (failure is not (IOException or InvalidDataException))
        {
            // The reader stumbles over a damaged file in many ways.
            throw new InvalidDataException("This is no Ogg Vorbis file, or a damaged one.", failure);
        }
    }
}
