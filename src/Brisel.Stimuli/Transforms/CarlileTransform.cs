/*
 * Cuts a mono sound of finite length into frequency bands and has each one rotated in time at
 * random. ApplyTransform refuses other streams, then passes the edges from GetEdges and a
 * generator from the randomizer to CarlileShuffle. AssignRandomizer has to come before
 * ApplyTransform if the draws are to come from another source than the shared one.
 */
using Quarl.Audio;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Stimuli.Transforms;

[PropertyChoiceTitle("Carlile Transform")]
[PropertyChoiceInfo(
    "Slices the underlying stimulus into discrete spectral bands which are cyclically (temporally) rotated randomly before resynthesis.  "
    + "This is the method that Carlile and colleagues have published.")]
public sealed class CarlileTransform : TransformBase, IRandomizer
{
    /// <summary>
    /// Holds a getter rather than a generator: it is called anew at each ApplyTransform, so its
    /// supplier decides each time which Random is used.
    /// </summary>
    private Func<Random> randomizer = () => Chance.Shared;

    /// <summary>
    /// With the other presets, 20 to 16000 Hz is 9.64 octaves: 22 exponential bands span 0.44
    /// octaves each, linear ones 726 Hz.
    /// </summary>
    [EnumDropdownDisplay("Frequency Distribution", FrequencyDistribution.Exponential, nameof(SetupMethods.FrequencyDistributionChoices))]
    [FieldInfo("Exponential: bands have equally many octaves. Linear: they have equally many hertz.")]
    public FrequencyDistribution FrequencyDistribution { get; set; }

    [DoubleFieldDisplay("Frequency Lower Bound", 20, 0, 100000, "Hz")]
    [FieldInfo("Where the lowest band begins. Usually 20 Hz.")]
    public double LowerBound { get; set; }
    [DisplayInputFieldKey] public string LowerBoundKey { get; set; } = "";

    [DoubleFieldDisplay("Frequency Upper Bound", 16000, 0, 100000, "Hz")]
    [FieldInfo("Where the highest band ends. Usually 16000 Hz.")]
    public double UpperBound { get; set; }
    [DisplayInputFieldKey] public string UpperBoundKey { get; set; } = "";

    [IntFieldDisplay("Frequency Band Count", 22, 0, 1000, "bands")]
    [FieldInfo("Into how many bands the sound is cut. Usually 22.")]
    public int BandCount { get; set; }
    [DisplayInputFieldKey] public string BandCountKey { get; set; } = "";

    [EnumDropdownDisplay("RMS Behavior", TransformRMSBehavior.Passthrough, nameof(SetupMethods.GetRMSBehaviorChoices))]
    [FieldInfo(Explained.RmsBehavior)]
    public TransformRMSBehavior RMSBehavior { get; set; }

    public void AssignRandomizer(Func<Random> randomizerGetter) => randomizer = randomizerGetter;

    public override IQuarlStream ApplyTransform(IQuarlStream inputStream)
    {
        if (inputStream.Channels != 1)
        {
            throw this.Refuse($"CarlileTransforms can only be applied to Mono streams. Input stream has {inputStream.Channels} channels");
        }
        // A cyclic rotation wraps the end of a band around to its beginning, and an endless stream
        // has no end.
        if (inputStream.ChannelSamples == IQuarlStream.Endless)
        {
            throw this.Refuse("CarlileTransforms can only be applied to finite duration streams. Apply a Truncator first.");
        }
        // Neighbouring bands share an edge, so GetEdges asks for one more edge than there are
        // bands: 23 for 22.
        return inputStream.CarlileShuffle(GetEdges(), RMSBehavior, randomizer());
    }

    /// <summary>The edges of the bands.</summary>
    internal IEnumerable<double> GetEdges() => Synthesized.Tones.Spread(LowerBound, UpperBound, BandCount + 1, FrequencyDistribution);
}
