using Quarl.Audio;
using Quarl.Parameters;

namespace Brisel.Stimuli.SpatialRelease;

/// <summary>
/// A sentence to follow, while up to two others are said at the same time. The tracks' transforms decide where each comes from, and how
/// loud it is.
/// </summary>
[PropertyChoiceTitle("CRM Spatial Release", "CRMSpatialRelease")]
public sealed class SpatialReleaseStimulus : StimulusBase
{
    [PropertyGroupTitle("Target Track")]
    [AppendSelection(typeof(TargetCRMTrack))]
    public TargetCRMTrack TargetProperties { get; set; } = null!;

    [PropertyGroupTitle("Masking Track 1")]
    [AppendSelection(typeof(MaskingTrack), typeof(DisabledMaskingTrack))]
    public IMaskingTrack MaskingTrackA { get; set; } = null!;

    [PropertyGroupTitle("Masking Track 2")]
    [AppendSelection(typeof(MaskingTrack), typeof(DisabledMaskingTrack))]
    public IMaskingTrack MaskingTrackB { get; set; } = null!;

    private IEnumerable<CRMTrack> Tracks => [TargetProperties, .. new[] { MaskingTrackA, MaskingTrackB }.OfType<MaskingTrack>()];

    /// <summary>The recordings in all languages that are spoken.</summary>
    private IEnumerable<Module> Modules => Tracks.Select(track => track.TalkerSelection).OfType<ISpeaksLanguage>()
        .Select(talker => SpatialReleaseLibrary.GetModule(talker.TalkerLanguage)).Distinct();

    public override SoundBase ConstructSound() => new SpatialReleaseRenderer(this);

    public override bool HasLevelRegulation(bool target) =>
        base.HasLevelRegulation(target) || Tracks.All(track => track.Transforms.HasLevelRegulation(target));

    public override bool GetHasRequiredModules() => Modules.All(module => module.IsPresent);

    public override void PopulateModuleTypes(ISet<ModuleType> moduleTypes) => moduleTypes.UnionWith(Modules.Select(module => module.Type));
}

/// <summary>Knows the sentences of the trial that was built last.</summary>
public sealed class SpatialReleaseRenderer(SpatialReleaseStimulus stimulus) : SoundBase(stimulus)
{
    public SpatialReleaseTrackInfo Target { get; private set; } = SpatialReleaseTrackInfo.Silence;

    public SpatialReleaseTrackInfo MaskerA { get; private set; } = SpatialReleaseTrackInfo.Silence;

    public SpatialReleaseTrackInfo MaskerB { get; private set; } = SpatialReleaseTrackInfo.Silence;

    /// <summary>All intervals of a trial say the same. The first chooses what.</summary>
    public override bool FollowsFirstInterval => true;

    public bool VerifyTarget(SelectionColor color, SelectionNumber number) => (color, number) == (Target.Color, Target.Number);

    protected override IQuarlStream BuildBuffer(bool target, int index)
    {
        var (a, b) = (stimulus.MaskingTrackA as MaskingTrack, stimulus.MaskingTrackB as MaskingTrack);
        Target = stimulus.TargetProperties.ChooseSentence();
        MaskerA = a?.ChooseSentence(stimulus.TargetProperties, b) ?? SpatialReleaseTrackInfo.Silence;
        MaskerB = b?.ChooseSentence(stimulus.TargetProperties, a) ?? SpatialReleaseTrackInfo.Silence;
        return new[] { Speak(Target, stimulus.TargetProperties), Speak(MaskerA, a), Speak(MaskerB, b) }.OfType<IQuarlStream>().AddTogether();

        IQuarlStream? Speak(SpatialReleaseTrackInfo sentence, CRMTrack? track) =>
            track?.Transforms.ApplyTransforms(SpatialReleaseLibrary.GetSRClip(sentence), target);
    }
}
