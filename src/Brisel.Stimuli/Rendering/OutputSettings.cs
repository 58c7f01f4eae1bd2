using Quarl.Host;

namespace Stimuli;

/// <summary>What becomes of a sound that exceeds the range of samples.</summary>
public enum ClippingResponse
{
    ThrowError = 0,
    Ignore = 1,
}

/// <summary>What the operator allows sounds to do.</summary>
/// <param name="SafetyLimit">Refuses whatever is louder than 90 dB.</param>
public sealed record OutputSettings(bool SafetyLimit = true, ClippingResponse ClippingResponse = ClippingResponse.ThrowError)
{
    private static readonly PerHost<State> Current = new(() => new());

    /// <summary>Reads the settings. The program puts its own here when it starts.</summary>
    public static Func<OutputSettings> Source
    {
        get => Current.Value.Source;
        set => Current.Value.Source = value;
    }

    /// <summary>The settings as they were when the last sounds were ordered, for the threads that build them.</summary>
    public static OutputSettings Cached => Current.Value.Cached;

    internal static void Refresh() => Current.Value.Cached = Source();

    private sealed class State
    {
        public Func<OutputSettings> Source { get; set; } = static () => new();

        public OutputSettings Cached { get; set; } = new();
    }
}
