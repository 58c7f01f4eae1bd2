using Quarl.Audio;

namespace Brisel.Testing;

/// <summary>What a listener understands: words or sentences, each known by its recording.</summary>
public sealed class Vocabulary<T>
{
    /// <summary>Recordings have this RMS where they are ready to be played, and headphones are known by what they make of the other.</summary>
    private const double RecordedRMS = 0.0078125, KnownRMS = 0.03125;

    private readonly List<(T Word, float[] Samples)> words = [];

    /// <summary>The softest that they understand, in dB.</summary>
    public double Threshold { get; set; }

    /// <summary>How far below everything else at the same ear a word may lie, in dB.</summary>
    public double Ratio { get; set; } = -10;

    public void Learn(T word, IQuarlStream recording)
    {
        var samples = recording.Cache().Samples;
        words.Add((word, [.. samples.AsSpan(Array.FindIndex(samples, sample => sample != 0))]));
    }

    /// <summary>What was said at an ear, if it was understood.</summary>
    /// <param name="isMeant">Whether the listener attends to a word.</param>
    public Understood? Recognize(HeardSound sound, AudioChannel ear, Predicate<T>? isMeant = null)
    {
        float[] heard = [.. sound.Stereo.Where((_, index) => index % 2 == (int)ear)];
        var power = Product(heard, heard);
        if (power == 0) return null;
        var (word, likeness, gain) = words.Where(known => isMeant?.Invoke(known.Word) ?? true).Select(known =>
        {
            var (product, own) = (Product(heard, known.Samples), Product(known.Samples, known.Samples));
            return (known.Word, Likeness: product * product / own / power, Gain: product / own);
        }).MaxBy(match => match.Likeness);
        var headphones = ear == AudioChannel.Left ? sound.Headphones.Left : sound.Headphones.Right;
        var level = headphones + 20 * Math.Log10(gain * RecordedRMS / KnownRMS);
        var ratio = 10 * Math.Log10(likeness / Math.Max(1e-9, 1 - likeness));
        return level >= Threshold && ratio >= Ratio ? new(word, level, ratio) : null;
    }

    private static double Product(float[] one, float[] other)
    {
        var sum = 0.0;
        for (var i = 0; i < Math.Min(one.Length, other.Length); i++) sum += (double)one[i] * other[i];
        return sum;
    }

    /// <param name="Level">In dB.</param>
    /// <param name="Ratio">How far it lies above everything else at the same ear, in dB.</param>
    public sealed record Understood(T Word, double Level, double Ratio);
}
