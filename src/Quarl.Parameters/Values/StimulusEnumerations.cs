namespace Quarl.Parameters;

/// <summary>How strong each component of a carrier is.</summary>
public enum AmplitudeDistribution
{
    Unitary = 0,
    FlatRandom = 1,
    Rayleigh = 2,
    MAX = 3,
}

/// <summary>How the amplitude of a carrier's components follows their frequency.</summary>
public enum AmplitudeFactor
{
    Violet = 0,
    Blue = 1,
    White = 2,
    Pink = 3,
    Brown = 4,
    MAX = 5,
}

/// <summary>How the components of a carrier are spaced.</summary>
public enum FrequencyDistribution
{
    /// <summary>A constant ratio between neighbours.</summary>
    Exponential = 0,

    /// <summary>A constant difference in hertz.</summary>
    Linear = 1,

    MAX = 2,
}

public enum PlotType
{
    LimitedSpectrogram = 0,
    Spectrogram = 1,
    Waveform = 2,
    Envelope = 3,
    PowerSpectralDensity = 4,
    MAX = 5,
}
