using Quarl.Data;
using Quarl.Host;

namespace Brisel.Stimuli;

/// <summary>What becomes of a sound that exceeds the range of samples.</summary>
public enum ClippingResponse
{
    ThrowError = 0,
    Ignore = 1,
}

/// <summary>What the operator allows sounds to do.</summary>
/// <param name="SafetyLimit">Refuses whatever is louder than 90 dB.</param>
public sealed record OutputSettings(bool SafetyLimit, ClippingResponse ClippingResponse)
{
    private static readonly PerHost<OutputSettings> Latest = new(() => new(true, ClippingResponse.ThrowError));

    /// <summary>The settings as they were when the last sounds were ordered, for the threads that build them.</summary>
    public static OutputSettings Cached => Latest.Value;

    /// <summary>Reads the settings anew: before each stage, and with each order for sounds.</summary>
    public static void Refresh() =>
        Latest.Value = new(StandardSettings.LimitsLevel, (ClippingResponse)StandardSettings.ClippingResponse.ReadNumber());
}
