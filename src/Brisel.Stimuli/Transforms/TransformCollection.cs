using System.Diagnostics.CodeAnalysis;
using Brisel.Stimuli.Transforms.Audiometry;
using Quarl.Audio;
using Quarl.Parameters;

namespace Brisel.Stimuli.Transforms;

/// <summary>Transforms in the order in which they apply: the last one is the outermost.</summary>
[PropertyGroupTitle("Transforms")]
[PropertyGroupInfo("A collection of transforms to apply to the underlying stimulus.")]
[PropertyChoiceTitle("Default")]
public sealed class TransformCollection : CommonPropertyGroup, IQualifiedGroup
{
    [PropertyGroupList("Transforms")]
    [AppendAddition(
        typeof(LevelRegulatorTransform), typeof(TruncatorTransform), typeof(PadderTransform), typeof(WindowerTransform),
        typeof(SpatializationTransform), typeof(BiQuadFilterTransform), typeof(ITDInjectorTransform), typeof(DelayTransform),
        typeof(CarlileTransform), typeof(AmplitudeModulationTransform), typeof(ChannelMaskTransform), typeof(ButterworthFIRFilter),
        typeof(InterauralInversionTransform), typeof(DeferredTruncatorTransform), typeof(NoiseVocoderTransform),
        typeof(AudiometricLevelRegulatorTransform))]
    [PropertyGroupInfo("What changes the sound, one after the other: level, length, ear, filters.")]
    public List<TransformBase> Transforms { get; set; } = [];

    [return: NotNullIfNotNull(nameof(inputStream))]
    public IQuarlStream? ApplyTransforms(IQuarlStream? inputStream, bool target) => inputStream is null
        ? null
        : Transforms.Aggregate(inputStream, (stream, transform) => transform.ApplyTransform(stream, target));

    /// <summary>Whether intervals of this kind come out at a known level.</summary>
    public bool HasLevelRegulation(bool target) =>
        Transforms.Exists(transform => transform.RegulatesLevel && transform.ShouldApply(target));

    /// <summary>Says at which level a sound plays that has none of its own. A part of a sound may well have none.</summary>
    public string? FindReservation() =>
        !(HasLevelRegulation(target: true) && HasLevelRegulation(target: false))
        && this == ((GetParent() as StimulusBase)?.TransformCollection ?? (GetParent() as StimulusCollection)?.TransformCollection)
        && this.GetRoot(true) is AssessmentInfo assessment && !assessment.HasLevelRegulation()
            ? "Where there is no level regulator, the sound plays at 50 dB SPL."
            : null;

    public bool UtilizesDeferredFeature() => Transforms.Exists(transform => transform.UtilizesDeferredFeature());

    /// <summary>Tells how long the other stimuli of the interval are that this thread is building.</summary>
    /// <param name="duration">Seconds.</param>
    public void UpdateDeferredDuration(double duration)
    {
        foreach (var truncator in Transforms.OfType<DeferredTruncatorTransform>()) truncator.UpdateDeferredDuration(duration);
    }
}
