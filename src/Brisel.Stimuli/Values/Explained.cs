/*
 * Keeps in one place the help texts that several settings share, so that their wording stays the
 * same. They are constants because attributes such as FieldInfo accept only constant text.
 */
namespace Brisel.Stimuli;

/// <summary>What the settings do that several kinds of sounds share.</summary>
internal static class Explained
{
    public const string AmplitudeDistribution = "Whether all tones are equally strong, or chance decides for each. Rayleigh is that of natural noise.";
    public const string SpectralWeight = "Whether high tones are stronger or weaker than low ones. Usually 0 dB/octave: neither.";
    /// <summary>
    /// Between 100 and 400 Hz, exponential puts as many tones into 100 to 200 as into 200 to 400;
    /// linear puts twice as many into the upper octave.
    /// </summary>
    public const string FrequencyDistribution = "Exponential: each octave has equally many tones. Linear: they lie equally many hertz apart.";
    public const string RmsBehavior = "Passthrough: a level that follows counts for the sound as it was before. Recalculate: as it is now.";
    public const string ShiftDelay = "On: one ear hears the sound later. Off: the other ear hears it earlier.";
    public const string Language = "The language of the sentences.";
    public const string ExcludePrevious = "The next sentence never has the same again.";
    public const string Exclusivity = "It is never the same as in the sentences that play at the same time.";
    public const string Ticked = "Whether chance may choose it.";
}
