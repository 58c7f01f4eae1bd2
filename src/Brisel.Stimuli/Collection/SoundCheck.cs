using Quarl.Audio;
using Quarl.Data;
using Quarl.Parameters;

namespace Brisel.Stimuli;

/// <summary>What can be said of a sound before it is built. What chance, procedures or script variables decide is left to them.</summary>
internal static class SoundCheck
{
    /// <summary>Hertz. Whatever is slower stands still.</summary>
    public const double LowestFrequency = 0.001;

    /// <summary>Milliseconds. Whatever is shorter has too few samples to be heard.</summary>
    public const double ShortestDuration = 0.1;

    /// <summary>Hertz. Half the sampling rate is silent.</summary>
    public const double HighestFrequency = StimulusBase.SamplingRate / 2 - 1;

    /// <summary>More than there are between the slowest wave and the quickest.</summary>
    public const double MostOctaves = 30;

    /// <summary>Whether a setting, with all that is inside it, is the same in each trial and known before the first.</summary>
    public static bool IsKnown(this IPropertyGroup setting) =>
        setting is not (IRandomizer or IControlled) && !setting.TakesVariables() && setting.GetAllPropertyGroups().All(IsKnown);

    /// <summary>Refuses a level that the device doesn't play. The limit is the same for dB SPL and dB HL.</summary>
    public static SettingsFault? FindExcess(string title, double level, string unit = "dB") =>
        StandardSettings.LimitsLevel && level > Calibration.SafetyLimit
            ? $"The {title} is {level} {unit}. The safety limit is {Calibration.SafetyLimit} dB."
            : null;

    /// <summary>Refuses a range from which a level may be drawn that the device doesn't play.</summary>
    public static SettingsFault? FindExcess(this RandomizingDoubleProperty level, string unit = "dB") =>
        level.RovingBehavior.IsKnown() && FindExcess("highest level", level.UpperBound, unit) is { } excess
            ? $"{excess.Message} {Advise(level.RovingBehavior)}"
            : null;

    /// <summary>Refuses tones of which none can be heard.</summary>
    /// <param name="settings">What decides about the frequencies.</param>
    public static SettingsFault? FindSilence(IEnumerable<double> frequencies, params IPropertyGroup[] settings) =>
        frequencies.Any(frequency => Math.Abs(frequency) is > 0 and < StimulusBase.SamplingRate / 2.0)
            ? null
            : $"There would be nothing to hear: no tone lies between 0 and {StimulusBase.SamplingRate / 2} Hz. {Advise(settings)}";

    /// <summary>Refuses a length of 0, unless there are other sounds to hear.</summary>
    public static SettingsFault? FindEmptiness(this IPropertyGroup group, string title, double duration)
    {
        if (duration > 0) return null;
        return group.GetAbove<StimulusCollection>()?.Stimuli is [var only] && only.AppliesTo(true) && !only.TakesVariables()
            ? $"There would be nothing to hear: the {title} is 0 ms."
            : null;
    }

    /// <summary>Names the numbers among which the slip is.</summary>
    public static string Advise(params IPropertyGroup[] settings)
    {
        var titles = settings.SelectMany(TitlesIn).Distinct().Select(title => $"\"{title}\"");
        return $"Look at {string.Join(", ", titles)}.";
    }

    private static IEnumerable<string> TitlesIn(IPropertyGroup group) =>
    [
        .. group.GetInputFieldProperties().Where(field => field.GetValue(group) is int or double)
            .Select(field => group.GetFieldDisplayAttribute(field.GetInputFieldName())!.DisplayTitle),
        .. group.GetAllPropertyGroups().SelectMany(TitlesIn),
    ];
}
