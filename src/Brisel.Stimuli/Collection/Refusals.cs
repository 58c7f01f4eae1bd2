using Quarl.Parameters;
using Quarl.Parameters.Exceptions;

namespace Brisel.Stimuli;

internal static class Refusals
{
    /// <summary>Says that a group's settings can't sound. The operator reads which group it is.</summary>
    public static ParameterizedCompositionException Refuse(this IPropertyGroup group, string reason) =>
        new(reason, group.GetGroupPath(false));

    /// <summary>The milliseconds that were drawn for a sound. A wide rove reaches below 0.</summary>
    public static double GetDrawnDuration(this RandomizingDoubleProperty duration) => duration.DoubleValue is var drawn && drawn >= 0
        ? drawn
        : throw duration.Refuse($"A duration of {drawn:0.#} ms was drawn. No sound is shorter than 0 ms.");
}
