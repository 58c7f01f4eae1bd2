using Quarl.Parameters;
using Quarl.Parameters.Exceptions;

namespace Brisel.Stimuli;

internal static class Refusals
{
    /// <summary>Ten minutes. Nobody waits for a longer sound to be built, and it may fill the memory.</summary>
    private const double LongestDrawn = 600_000;

    /// <summary>Says that a group's settings can't sound. The operator reads which group it is.</summary>
    public static ParameterizedCompositionException Refuse(this IPropertyGroup group, string reason) =>
        new(reason, group.GetGroupPath(false));

    /// <summary>The milliseconds that were drawn for a sound. A wide rove reaches below 0, and one by a large factor lasts for days.</summary>
    public static double GetDrawnDuration(this RandomizingDoubleProperty duration) => duration.DoubleValue switch
    {
        < 0 and var drawn => throw duration.Refuse($"A duration of {drawn:0.#} ms was drawn. No sound is shorter than 0 ms."),
        > LongestDrawn and var drawn => throw duration.Refuse($"A duration of {drawn:0} ms was drawn. That is more than {LongestDrawn / 60_000} minutes."),
        var drawn => drawn,
    };
}
