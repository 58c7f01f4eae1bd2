using Brisel.Stimuli.Synthesized;
using Quarl.Audio;
using Quarl.Parameters;

namespace Brisel.Stimuli;

/// <summary>Chance that always decides for the same place in a range.</summary>
/// <param name="place">From 0 to 1.</param>
internal sealed class ChanceAt(double place) : Random(0)
{
    /// <summary>Whether a group draws a value that a researcher gave a range. Noise, and the phases of its parts, need chance as it is.</summary>
    public static bool Decides(IRandomizer group) => group is not RandomPhase0123Value
        && group is RandomizingProperty<double> or RandomizingProperty<int> or RandomizingProperty<AudioChannel> or RandomizingProperty<FrequencyDirection>;

    public override long NextInt64(long minValue, long maxValue) => minValue + (long)((maxValue - minValue) * place);

    protected override double Sample() => place;
}
