using System.Text.RegularExpressions;

namespace Brisel.Stimuli;

/// <summary>What to change when sounds can't be built. The reasons themselves speak of streams and channels.</summary>
public static class SoundAdvice
{
    private static readonly (string Reason, string Advice)[] Known =
    [
        // These name a file, and its name may hold any of the words below.
        ("load WAV", "Is the file there, with the same name? If so, open it in a sound editor, and save it anew as a WAV file of 16 bits."),
        ("play WAV", "Please save this recording with one channel, as mono."),
        ("channel count", "Some of the sounds are alike for both ears, and others aren't. Give each of them a level regulator of its own."),
        ("mono|one channel|channels", "This transform needs a sound that is alike for both ears. Put it before the level regulator, and before whatever makes the ears differ. Clicks, glides and frequency modulations can't have it."),
        ("infinite|endless|unlimited", "The sound has no end. Let a \"Truncator\" be its first transform."),
        ("sampling ?rate", "Save all sound files with the same sampling rate."),
        ("was drawn", "Draw it from a narrower range."),
        ("no stimulus", "Add a sound on the page \"Stimulus\", and let it play in the target."),
        ("safety limit|clipping|headphones reach|Pod reaches", "Set a lower level."),
        ("targeted padding length|window of greater duration", "Make the sound shorter, or the time that it has to fill longer."),
        ("gap lies outside", "Let the sound be longer than the gap, also where it is shortest."),
        ("missing or can't be read", "\"Test\" in the editor of this hearing test offers to get recordings that are missing."),
    ];

    /// <summary>The reason, and behind it what to change, where that is known.</summary>
    public static string AddTo(string reason) =>
        Known.FirstOrDefault(known => Regex.IsMatch(reason, known.Reason, RegexOptions.IgnoreCase)).Advice is { } advice ? $"{reason}\n\n{advice}" : reason;
}
