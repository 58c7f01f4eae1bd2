using Quarl.Audio.Spatialization;
using Quarl.Host;
using Quarl.IO;

namespace Quarl.Audio;

/// <summary>
/// The impulse responses that place a sound around the head. Measured ones are read from the data folder, a stereo file
/// for each tenth of a degree; where there are none, those of a spherical head serve.
/// </summary>
public static class Spatial
{
    private const string HRTFDirectory = "HRTF";

    /// <summary>Tenths of a degree: the position that stands for an azimuth in degrees.</summary>
    public static int NearestValidOffset(double offset)
    {
        if (offset is < -90 or > 90) Log.Error($"Spatialization offset ({offset})is outside of bounds [-90.0,90.0].  Clamping.");
        return (int)Math.Round(Math.Clamp(offset, -90, 90) * 10);
    }

    /// <summary>The file of a measured position, such as pos12p5_impulse.wav.</summary>
    public static string GetFilterFilename(int position)
    {
        var (degrees, tenths) = Math.DivRem(Math.Abs(position), 10);
        var name = position == 0 ? "0" : $"{(position > 0 ? "pos" : "neg")}{degrees}p{tenths}";
        return DataManagement.PathForDataFile(HRTFDirectory, name + "_impulse.wav");
    }

    /// <summary>The impulse responses of both ears for an azimuth in degrees, positive to the right. Null when a measured one can't be read.</summary>
    public static IQuarlStream? GetFilter(double angle)
    {
        var position = NearestValidOffset(angle);
        if (!File.Exists(GetFilterFilename(0))) return SphericalHead.ImpulseResponse(position / 10.0);

        var path = GetFilterFilename(position);
        if (WaveEncoding.ReadFile(path) is { } responses) return new SimpleAudioClip(Resample(responses), responses.Channels);
        Log.Error($"Failed to load impulse response function from path {path}");
        return null;
    }

    /// <summary>Brings responses to our rate, as loud as they were measured.</summary>
    private static float[] Resample(WaveFile responses)
    {
        var (samples, channels, rate) = responses;
        if (rate == IQuarlStream.StandardRate) return samples;

        // Resampling keeps the height of a wave. What a response makes of a sound goes by the sum of its samples.
        var gain = (float)rate / IQuarlStream.StandardRate;
        return Array.ConvertAll(SincInterpolation.Resample(samples, rate, IQuarlStream.StandardRate, channels), sample => gain * sample);
    }
}
