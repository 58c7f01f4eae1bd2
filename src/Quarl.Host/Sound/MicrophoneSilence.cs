namespace Quarl.Host;

/// <summary>
/// What it means that a microphone gives nothing but zeros. Most hear noise in the quietest room, so they are unplugged or switched off.
/// Those with a noise gate hear only voices, and people think between words.
/// </summary>
internal sealed class MicrophoneSilence
{
    /// <summary>Seconds of silence after which a microphone may have gone.</summary>
    public const double Suspicious = 1;

    private const double MostBetweenWords = 10;

    /// <summary>A noise gate lets nothing through that is softer: -50 dB.</summary>
    private const float SoftestVoice = 0.003f;

    /// <summary>By how many halvings the room is softer than a voice: 18 dB.</summary>
    private const int Contrast = 3;

    /// <summary>
    /// Seconds of soft sound, without a silence in between, that no noise gate lets through. It stays open for a moment after each word.
    /// </summary>
    private const double LongestTail = 2;

    /// <summary>Seconds without a single sample that is not zero, even of a microphone with hardly any noise.</summary>
    private const double ShortestSilence = 0.1;

    /// <summary>For how many seconds it was how loud since the last silence, by halvings from the full level.</summary>
    private readonly double[] loudness = new double[32];

    private float loudest;
    private double silent;

    /// <summary>Whether it hears more than voices.</summary>
    private bool hearsRoom;

    /// <summary>Whether it was silent for long and then went on by itself.</summary>
    private bool comesBack;

    /// <summary>For how many seconds nothing had been heard at the end of the last recording.</summary>
    public double Length { get; set; }

    /// <summary>How many seconds of silence a microphone that is there may give.</summary>
    public double Most => loudest > SoftestVoice && (comesBack || !hearsRoom) ? MostBetweenWords : Suspicious;

    /// <summary>Learns from what has come in.</summary>
    public void Hear(ReadOnlySpan<float> sound, double seconds)
    {
        var peak = 0f;
        foreach (var sample in sound) peak = Math.Max(peak, Math.Abs(sample));
        if (peak == 0)
        {
            silent += seconds;
            if (silent > ShortestSilence) Array.Clear(loudness);
            return;
        }
        silent = 0;
        loudest = Math.Max(loudest, peak);
        loudness[GetHalvings(peak)] += seconds;
        hearsRoom |= loudness.Skip(GetHalvings(loudest) + Contrast).Sum() > LongestTail;
    }

    /// <summary>Learns that there is sound again, although nobody has plugged anything in.</summary>
    public void End(double seconds) => comesBack |= seconds > Suspicious;

    private int GetHalvings(float peak) => Math.Clamp((int)-MathF.Log2(peak), 0, loudness.Length - 1);
}
