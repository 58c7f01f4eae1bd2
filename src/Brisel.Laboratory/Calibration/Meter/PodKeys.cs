/*
 * Pairs the codes of a sound box's serial line with plain words, as a fixed table. The console
 * page goes through it from top to bottom and draws one row per entry, next to the consoles where
 * codes are typed by hand, so the table explains codes but neither sends nor checks them.
 */
namespace Brisel.Laboratory;

/// <summary>What a sound box (Pod) is asked and told on its serial line: a code of two letters and a whole number.</summary>
internal static class PodKeys
{
    /// <summary>
    /// The order here is the order on the page, and a short meaning leans on the fuller one above
    /// it: LA counts in tenths of a dB as RA does, so 125 means 12.5 dB.
    /// </summary>
    public static IReadOnlyList<(string Code, string Meaning)> All { get; } =
    [
        ("FV", "Firmware version"),
        ("RM", "Right output muted (1) or not (0)"),
        ("LM", "Left output muted"),
        ("RP", "Right output pulsing"),
        ("LP", "Left output pulsing"),
        ("RS", "What the right output plays: the computer (0), the oscillator (1)"),
        ("LS", "What the left output plays"),
        ("RA", "Right attenuation, in tenths of a dB"),
        ("LA", "Left attenuation"),
        ("RT", "Right filter type"),
        ("LT", "Left filter type"),
        ("RG", "Right preamplifier gain"),
        ("LG", "Left preamplifier gain"),
        ("RF", "Right filter frequency"),
        ("LF", "Left filter frequency"),
        ("SF", "Oscillator frequency"),
        ("MS", "Microphone selected"),
        ("MI", "Memory: which cell"),
        ("MV", "Memory: its value"),
        ("MA", "Memory: moves on by itself"),
        ("SS", "Synchronisation"),
        ("PP", "How long a pulse sounds"),
        ("PM", "How long the pause after it is"),
        ("LL", "Lowest attenuation allowed"),
        ("UL", "Highest attenuation allowed"),
        ("SC", "Calibration of the oscillator's frequency"),
        ("RC", "Calibration of the right channel's frequency"),
        ("LC", "Calibration of the left channel's frequency"),
        ("RV", "Right level meter"),
        ("LV", "Left level meter"),
        ("DC", "Position of the dial"),
        ("KR", "Keys pressed"),
        ("DR", "Dial reset"),
    ];
}
