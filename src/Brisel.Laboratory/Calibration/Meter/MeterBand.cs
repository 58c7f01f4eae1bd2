using System.Globalization;

namespace Brisel.Laboratory;

/// <summary>One of the bands into which a sound level meter divides what it hears.</summary>
/// <param name="Label">As the meter calls it.</param>
/// <param name="Frequency">Of its middle, in Hz.</param>
public sealed record MeterBand(string Label, double Frequency)
{
    public static MeterBand Read(string label)
    {
        var (end, factor) = label.EndsWith(" kHz", StringComparison.Ordinal) ? (" kHz", 1000) : (" Hz", 1);
        return label.EndsWith(end, StringComparison.Ordinal)
            && double.TryParse(label[..^end.Length], NumberStyles.Float, CultureInfo.InvariantCulture, out var number)
                ? new(label, number * factor)
                : throw new FormatException($"Unable to parse Frequency Label: {label}");
    }

    /// <summary>Whether a frequency lies between the lowest band and the highest.</summary>
    public static bool Covers(IReadOnlyList<MeterBand> bands, double frequency) =>
        bands.Count > 0 && frequency >= bands[0].Frequency && frequency <= bands[^1].Frequency;

    /// <summary>The number of the band that is nearest, as ears count it: in octaves.</summary>
    public static int FindNearest(IReadOnlyList<MeterBand> bands, double frequency)
    {
        if (!Covers(bands, frequency))
        {
            throw new ArgumentOutOfRangeException(nameof(frequency), frequency, "The meter has no band for this frequency.");
        }
        var upper = 0;
        while (bands[upper].Frequency < frequency) upper++;
        return upper > 0 && frequency / bands[upper - 1].Frequency <= bands[upper].Frequency / frequency ? upper - 1 : upper;
    }

    /// <summary>The second nearest band, for what doesn't lie in the middle of its own.</summary>
    public static MeterBand? FindNeighbor(IReadOnlyList<MeterBand> bands, double frequency)
    {
        var own = FindNearest(bands, frequency);
        var neighbor = own + Math.Sign(frequency - bands[own].Frequency);
        return neighbor != own && neighbor >= 0 && neighbor < bands.Count ? bands[neighbor] : null;
    }
}
