using Quarl.Audio;
using Quarl.Host;

namespace Brisel.Stimuli;

/// <summary>
/// Recordings as tasks play them: all at one level, however they were recorded, with soft ends and a little silence around them.
/// </summary>
public static class Recording
{
    private const double RampSeconds = 0.02;
    private const int SilentSamples = 1024;

    /// <summary>Reads a wave or Ogg file anew, so that it may have been replaced. Without a readable file there is no stream.</summary>
    public static IQuarlStream? Load(string? path, Windowing.Function ramps = Windowing.Function.Sine)
    {
        if (path is null) return null;
        if (Path.GetExtension(path) != ".ogg") return WaveEncoding.LoadQuarlStream(path, out var stream) ? Prepare(stream, ramps) : null;
        try
        {
            using var file = File.OpenRead(path);
            return Prepare(OggEncoding.Read(file), ramps);
        }
        catch (Exception failure) when (failure is InvalidDataException or StreamCompositionException or IOException or UnauthorizedAccessException)
        {
            Log.Error($"{path} can't be played.", failure);
            return null;
        }
    }

    /// <param name="recording">Of several channels the mean is heard: which ear hears it is up to the task.</param>
    public static IQuarlStream Prepare(IQuarlStream recording, Windowing.Function ramps = Windowing.Function.Sine) =>
        Merge(recording).StandardizeRMS().Window(ramps, (int)(recording.SamplingRate * RampSeconds)).Center(SilentSamples, SilentSamples);

    private static IQuarlStream Merge(IQuarlStream recording)
    {
        var channels = recording.Channels;
        if (channels == 1) return recording;
        var samples = recording.SafeCache().Samples;
        var mean = new float[samples.Length / channels];
        for (var i = 0; i < samples.Length; i++) mean[i / channels] += samples[i] / channels;
        return new SimpleAudioClip(mean, 1);
    }
}
