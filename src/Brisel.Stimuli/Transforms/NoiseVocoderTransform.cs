/*
 * Turns a mono sound into bands of noise that keep the envelopes of the original bands.
 * ApplyTransform refuses other channel counts and any settings that FindFault objects to, rounds
 * the two FFT settings up and passes everything to NoiseVocode. A generator for the noise comes
 * from the randomizer, so AssignRandomizer has to come first if the shared one is not wanted.
 */
using Quarl.Audio;
using Quarl.Host;
using Quarl.Mathematics;
using Quarl.Parameters;

namespace Brisel.Stimuli.Transforms;

[PropertyChoiceTitle("Noise Vocoder")]
[PropertyChoiceInfo(
    "Slices the underlying stimulus into discrete spectral bands from which envelopes are extracted and applied to noise. FFT Size and "
    + "Overlap Ratio will be rounded up to the next power of 2.")]
public sealed class NoiseVocoderTransform : TransformBase, IRandomizer, IVerifiedGroup
{
    /// <summary>
    /// Called at each ApplyTransform, so the supplier can hand out a different generator every
    /// time.
    /// </summary>
    private Func<Random> randomizer = () => Chance.Shared;

    [DoubleFieldDisplay("Frequency Lower Bound", 20, 0, 100000, "Hz")]
    [FieldInfo("Where the lowest band begins. Usually 20 Hz.")]
    public double LowerBound { get; set; }
    [DisplayInputFieldKey] public string LowerBoundKey { get; set; } = "";

    [DoubleFieldDisplay("Frequency Upper Bound", 16000, 0, 100000, "Hz")]
    [FieldInfo("Where the highest band ends. Usually 16000 Hz.")]
    public double UpperBound { get; set; }
    [DisplayInputFieldKey] public string UpperBoundKey { get; set; } = "";

    [RunsWith(atLeast: 1)]
    [IntFieldDisplay("Frequency Band Count", 22, 0, 1000, "bands")]
    [FieldInfo("Fewer bands make speech harder to understand. Usually 22.")]
    public int BandCount { get; set; }
    [DisplayInputFieldKey] public string BandCountKey { get; set; } = "";

    [IntFieldDisplay("FFT Size", 4096, 2, 1000000, "samples")]
    [FieldInfo("How long the pieces are that the sound is cut into. Usually 4096 samples: 93 ms.")]
    public int FFTSize { get; set; }
    [DisplayInputFieldKey] public string FFTSizeKey { get; set; } = "";

    /// <summary>
    /// The upper limit is itself a power of two, so rounding up can't carry an allowed ratio beyond
    /// it: 100 becomes 128.
    /// </summary>
    [RunsWith(atLeast: 1, atMost: 128)]
    [IntFieldDisplay("Overlap Ratio", 4, 1, 1024, "overlaps per window")]
    [FieldInfo("How many of these pieces overlap at a time. Usually 4.")]
    public int OverlapRatio { get; set; }
    [DisplayInputFieldKey] public string OverlapRatioKey { get; set; } = "";

    [EnumDropdownDisplay("RMS Behavior", TransformRMSBehavior.Passthrough, nameof(SetupMethods.GetRMSBehaviorChoices))]
    [FieldInfo(Explained.RmsBehavior)]
    public TransformRMSBehavior RMSBehavior { get; set; }

    public void AssignRandomizer(Func<Random> randomizerGetter) => randomizer = randomizerGetter;

    public override IQuarlStream ApplyTransform(IQuarlStream inputStream)
    {
        if (inputStream.Channels != 1)
        {
            throw this.Refuse($"NoiseVocoders can only be applied to Mono streams. Input stream has {inputStream.Channels} channels");
        }
        // Uses the same rules as the check of the settings, so both give the same message. The
        // pattern matches only if there is a fault.
        if (FindFault() is { } fault) throw this.Refuse(fault.Message);
        // Rounded only on the way out, so the properties keep what was entered: 3000 samples run
        // as 4096, a ratio of 3 as 4.
        return inputStream.NoiseVocode(
            LowerBound, UpperBound, BandCount, GeneralMath.CeilingToPowerOfTwo(FFTSize), GeneralMath.CeilingToPowerOfTwo(OverlapRatio),
            RMSBehavior, randomizer());
    }

    /// <summary>
    /// The negated form also catches NaN, for which every comparison is false. The sizes are
    /// compared after rounding, since those are the ones used: 100 samples with a ratio of 120
    /// pass, as both become 128.
    /// </summary>
    public SettingsFault? FindFault() => !(LowerBound > 0 && UpperBound > LowerBound)
        ? "The Frequency Lower Bound must lie above 0 Hz and below the Frequency Upper Bound."
        : GeneralMath.CeilingToPowerOfTwo(FFTSize) < GeneralMath.CeilingToPowerOfTwo(OverlapRatio)
            ? $"The FFT Size, {FFTSize}, must be at least as large as the Overlap Ratio, {OverlapRatio}."
            : null;
}
