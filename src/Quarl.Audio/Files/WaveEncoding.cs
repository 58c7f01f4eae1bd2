using System.Diagnostics.CodeAnalysis;
using Quarl.Host;
using Quarl.IO;

namespace Quarl.Audio;

/// <summary>Reads and writes wave files. What is read comes at 44100 Hz, whatever the file was recorded at.</summary>
public static class WaveEncoding
{
    public enum Format : ushort { UNDEFINED = 0, PCM = 1, IEEE_Float = 3, A_Law = 6, u_Law = 7, Extensible = 0xFFFE }

    public static bool LoadQuarlStream(string filepath, [NotNullWhen(true)] out IQuarlStream? stream)
    {
        var loaded = LoadQuarlSimple(filepath, out var clip);
        stream = clip;
        return loaded;
    }

    public static bool LoadQuarlSimple(string filepath, [NotNullWhen(true)] out SimpleAudioClip? simpleAudioClip)
    {
        simpleAudioClip = LoadFile(filepath, out var channels, out var samples) ? new(samples, channels) : null;
        return simpleAudioClip is not null;
    }

    public static bool LoadQuarlStereo(string filepath, [NotNullWhen(true)] out InterlacingAudioClip? interlacingAudioClip)
    {
        interlacingAudioClip = LoadStereoFile(filepath, out var left, out var right) ? new(left, right) : null;
        return interlacingAudioClip is not null;
    }

    /// <summary>The channels of a stereo file.</summary>
    public static bool LoadStereoFile(
        string filepath, [NotNullWhen(true)] out float[]? leftSamples, [NotNullWhen(true)] out float[]? rightSamples)
    {
        leftSamples = rightSamples = null;
        if (!LoadFile(filepath, out var channels, out var samples)) return false;
        if (channels != 2)
        {
            Log.Error($"Expected 2 channels, found {channels}.");
            return false;
        }

        leftSamples = [.. samples.Where((_, i) => i % 2 == 0)];
        rightSamples = [.. samples.Where((_, i) => i % 2 == 1)];
        return true;
    }

    /// <summary>The samples of a file as whole numbers of 16 bits.</summary>
    public static bool LoadPCMFile(string filepath, out int channels, [NotNullWhen(true)] out short[]? samples)
    {
        samples = LoadFile(filepath, out channels, out var read)
            ? Array.ConvertAll(read, ToNearestInt16)
            : null;
        return samples is not null;
    }

    /// <summary>The interleaved samples of a file. What keeps it from being read goes to the log.</summary>
    public static bool LoadFile(string filepath, out int channels, [NotNullWhen(true)] out float[]? samples)
    {
        (channels, samples) = (0, null);
        if (ReadFile(filepath) is not var (recorded, count, rate)) return false;
        channels = count;
        samples = rate == IQuarlStream.StandardRate ? recorded : SincInterpolation.Resample(recorded, rate, IQuarlStream.StandardRate, channels);
        return true;
    }

    /// <summary>A file as it was recorded, for whoever resamples it. What keeps it from being read goes to the log.</summary>
    internal static WaveFile? ReadFile(string filepath)
    {
        if (!File.Exists(filepath))
        {
            Log.Error($"File {filepath} does not exist.");
            return null;
        }

        try
        {
            var file = WaveFile.Read(filepath);
            if (file.SamplingRate != IQuarlStream.StandardRate) Log.Warning($"Sampling rate ({file.SamplingRate}) not 44100.  Resampling {filepath}");
            return file;
        }
        catch (Exception failure) when (failure is InvalidDataException or IOException or UnauthorizedAccessException)
        {
            Log.Error(failure.Message);
            return null;
        }
    }

    /// <summary>How many channels a file has, without reading its sound. Null where it can't be read.</summary>
    public static int? CountChannels(string filepath)
    {
        try
        {
            return WaveFile.CountChannels(filepath);
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }

    /// <summary>
    /// Writes a whole stream. Where a file of that name exists, the new one gets a number, unless it may overwrite the old.
    /// </summary>
    public static bool SaveStream(string filepath, IQuarlStream stream, bool overwrite = false)
    {
        if (stream.ChannelSamples == IQuarlStream.Endless)
        {
            Log.Error($"A stream without end can't be saved to {filepath}.");
            return false;
        }

        return Save(filepath, stream.Channels, (int)stream.SamplingRate, ReadAll(stream), overwrite);
    }

    /// <inheritdoc cref="SaveStream"/>
    public static bool SaveFile(string filepath, int channels, int sampleRate, float[] samples, bool overwrite = false) =>
        Save(filepath, channels, sampleRate, samples.Select(ToInt16), overwrite);

    /// <inheritdoc cref="SaveStream"/>
    public static bool SaveFile(string filepath, int channels, int sampleRate, short[] samples, bool overwrite = false) =>
        Save(filepath, channels, sampleRate, samples, overwrite);

    /// <inheritdoc cref="SaveStream"/>
    public static bool SaveFile(
        string filepath, int channels, int sampleRate, float[] leftSamples, float[] rightSamples, bool overwrite = false)
    {
        if (leftSamples.Length == rightSamples.Length)
        {
            return Save(filepath, channels, sampleRate, ReadAll(new InterlacingAudioClip(leftSamples, rightSamples)), overwrite);
        }

        Log.Error("Left and Right channels must be the same length");
        return false;
    }

    /// <summary>Writes a whole file into a stream, and fails as the stream does.</summary>
    public static void Write(Stream file, int channels, int sampleRate, IEnumerable<float> samples) =>
        WaveFileWriter.Write(file, channels, sampleRate, samples.Select(ToInt16));

    private static bool Save(string filepath, int channels, int sampleRate, IEnumerable<short> samples, bool overwrite)
    {
        try
        {
            WaveFileWriter.Write(overwrite ? filepath : FilePath.NextAvailableFilePath(filepath), channels, sampleRate, samples);
            return true;
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            Log.Error($"The sound can't be saved to {filepath}.", failure);
            return false;
        }
    }

    private static IEnumerable<short> ReadAll(IQuarlStream stream)
    {
        var block = new float[512];
        stream.Reset();
        while (stream.Read(block, 0, block.Length) is > 0 and var read)
        {
            for (var i = 0; i < read; i++) yield return ToInt16(block[i]);
        }

        stream.Reset();
    }

    internal static short ToNearestInt16(float sample) => (short)Math.Round(short.MaxValue * Math.Clamp(sample, -1, 1));

    private static short ToInt16(float sample) => (short)(short.MaxValue * Math.Clamp(sample, -1, 1));
}
