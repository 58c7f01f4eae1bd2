/*
 * Turns the index of a tone into a frequency between two bounds, and a frequency back into the
 * nearest index. GetTone and GetClosestToneIndex use the same scale in opposite directions, so a
 * change to one needs the same change in the other, or targets would land in the wrong cells of a
 * ToneGrid. Nothing is stored between calls: each tone is computed from the current settings and
 * gets its phase in Draw.
 */
using Quarl.Audio;
using Quarl.Host;
using Quarl.Mathematics;
using Quarl.Parameters;

namespace Brisel.Stimuli.MultiBurst;

public enum ToneDistribution
{
    Linear = 0,
    Exponential = 1,
}

/// <summary>The frequencies from which chords are made.</summary>
[PropertyGroupTitle("Tone Composition")]
[PropertyGroupInfo("The frequencies from which the bursts are made.")]
[PropertyChoiceTitle("Default")]
public sealed class ToneComposition : StimulusPropertyGroup, IRandomizer, IVerifiedGroup
{
    private Func<Random> randomizer = () => Chance.Shared;

    [EnumDropdownDisplay("Tone Distribution", ToneDistribution.Exponential, nameof(Distributions))]
    [FieldInfo("Exponential: each octave has equally many tones. Linear: they lie equally many hertz apart.")]
    public ToneDistribution ToneDistribution { get; set; }

    /// <summary>
    /// With a single tone, GetTone would divide 0 by 0 and the frequency would be NaN.
    /// </summary>
    [RunsWith(atLeast: 2)]
    [IntFieldDisplay("Discrete Tone Count", 200, 1, 100000, "tones")]
    [FieldInfo("How many different tones there are. Usually 200.")]
    public int DiscreteToneCount { get; set; }
    [DisplayInputFieldKey] public string DiscreteToneCountKey { get; set; } = "";

    [DoubleFieldDisplay("Frequency Lower Bound", 180, 0, 100000, "Hz")]
    [FieldInfo("The lowest tone. Usually 180 Hz.")]
    public double LowerBound { get; set; }
    [DisplayInputFieldKey] public string LowerBoundKey { get; set; } = "";

    [DoubleFieldDisplay("Frequency Upper Bound", 8000, 0, 100000, "Hz")]
    [FieldInfo("The highest tone. Usually 8000 Hz.")]
    public double UpperBound { get; set; }
    [DisplayInputFieldKey] public string UpperBoundKey { get; set; } = "";

    public void AssignRandomizer(Func<Random> randomizerGetter) => randomizer = randomizerGetter;

    /// <summary>One of the tones, with a phase of its own each time.</summary>
    public ComplexCarrierTone GetTone(int index)
    {
        // Runs from 0 at the lower bound to 1 at the upper. With 201 tones from 180 to 8000 Hz,
        // index 100 gives 0.5: 4090 Hz if linear, 1200 Hz if exponential.
        var place = index / (DiscreteToneCount - 1.0);
        return Draw(ToneDistribution == ToneDistribution.Linear
            ? LowerBound + (UpperBound - LowerBound) * place
            : LowerBound * Math.Pow(UpperBound / LowerBound, place));
    }

    /// <summary>A tone of any frequency, with a random phase.</summary>
    public ComplexCarrierTone Draw(double frequency) =>
        new(frequency, Complex64.FromPolarCoordinates(1, 2 * Math.PI * randomizer().NextDouble()));

    /// <summary>
    /// Nearest is meant on the chosen scale. For 1000 Hz and 200 exponential tones from 180 to 8000
    /// Hz, place is about 0.452, times 199 is 89.9, so the index is 90.
    /// </summary>
    public int GetClosestToneIndex(double frequency)
    {
        var place = ToneDistribution == ToneDistribution.Linear
            ? (frequency - LowerBound) / (UpperBound - LowerBound)
            : Math.Log(frequency / LowerBound) / Math.Log(UpperBound / LowerBound);
        // Frequencies outside the bounds get the first or the last tone.
        return (int)Math.Clamp(Math.Round(place * (DiscreteToneCount - 1)), 0, DiscreteToneCount - 1);
    }

    private static IEnumerable<ValueNamePair> Distributions() =>
        Enum.GetValues<ToneDistribution>().Select(distribution => new ValueNamePair(distribution, $"{distribution}"));

    /// <summary>
    /// The exponential scale divides by the lower bound and takes logarithms: at 0 Hz, GetTone
    /// would give NaN for tones above the first. The linear one only subtracts, so it may begin at
    /// 0.
    /// </summary>
    public SettingsFault? FindFault() => ToneDistribution == ToneDistribution.Exponential && (LowerBound <= 0 || UpperBound <= 0)
        ? "Only frequencies above 0 Hz can lie equally many in each octave. Look at \"Frequency Lower Bound\" and \"Frequency Upper Bound\"."
        : null;
}
