using Quarl.Audio;
using Quarl.Parameters;

namespace Brisel.Stimuli.SpatialRelease;

/// <summary>
/// A sentence to follow, while up to two others are said at the same time. The tracks' transforms decide where each comes from, and how
/// loud it is.
/// </summary>
public abstract class SentencesStimulus : StimulusBase, IVerifiedGroup
{
    public abstract CRMTrack TargetProperties { get; set; }

    public abstract IMaskingTrack MaskingTrackA { get; set; }

    public abstract IMaskingTrack MaskingTrackB { get; set; }

    private IEnumerable<CRMTrack> Tracks => [TargetProperties, .. new[] { MaskingTrackA, MaskingTrackB }.OfType<CRMTrack>()];

    /// <summary>The recordings in all languages that are spoken.</summary>
    private IEnumerable<Module> Modules => Tracks.Select(track => track.TalkerSelection).OfType<ISpeaksLanguage>()
        .Select(talker => SpatialReleaseLibrary.GetModule(talker.TalkerLanguage)).Distinct();

    public override bool HasLevelRegulation(bool target) =>
        base.HasLevelRegulation(target) || Tracks.All(track => track.Transforms.HasLevelRegulation(target));

    public SettingsFault? FindFault() => StimulusCollection.FindUnlikeSounds(
        this, Tracks, track => track == TargetProperties ? "the sentence to follow" : "a sentence that distracts", (_, _) => true,
        (track, target) => track.Transforms.HasLevelRegulation(target));

    public override bool GetHasRequiredModules() => Modules.All(module => module.IsPresent);

    public override void PopulateModuleTypes(ISet<ModuleType> moduleTypes) => moduleTypes.UnionWith(Modules.Select(module => module.Type));
}

/// <summary>The assessment decides which colours and numbers are named.</summary>
[PropertyChoiceTitle("CRM Spatial Release", "CRMSpatialRelease")]
[PropertyChoiceInfo("Spoken sentences from several directions. One of them is to be understood.")]
public sealed class SpatialReleaseStimulus : SentencesStimulus
{
    [PropertyGroupTitle("Target Track")]
    [AppendSelection(typeof(TargetCRMTrack))]
    [PropertyGroupInfo("The sentence that is to be understood.")]
    public override CRMTrack TargetProperties { get; set; } = null!;

    [PropertyGroupTitle("Masking Track 1")]
    [PropertyGroupInfo("A sentence that distracts.")]
    [AppendSelection(typeof(MaskingTrack), typeof(DisabledMaskingTrack))]
    public override IMaskingTrack MaskingTrackA { get; set; } = null!;

    [PropertyGroupTitle("Masking Track 2")]
    [PropertyGroupInfo("Another sentence that distracts.")]
    [AppendSelection(typeof(MaskingTrack), typeof(DisabledMaskingTrack))]
    public override IMaskingTrack MaskingTrackB { get; set; } = null!;

    public override SoundBase ConstructSound() => new SpatialReleaseRenderer(this);
}

/// <summary>A game decides which colours and numbers are named: see <see cref="SpatialReleasePipesRenderer.SetTrialInfo"/>.</summary>
[PropertyChoiceTitle("CRM Spatial Release Pipes", "CRMSpatialReleasePipes")]
[PropertyChoiceInfo("Spoken sentences from several directions, for the games with pipes. The game decides what they name.")]
public sealed class SpatialReleasePipesStimulus : SentencesStimulus
{
    [PropertyGroupTitle("Target Track")]
    [AppendSelection(typeof(TargetCRMPipesTrack))]
    [PropertyGroupInfo("The sentence that is to be understood.")]
    public override CRMTrack TargetProperties { get; set; } = null!;

    [PropertyGroupTitle("Masking Track 1")]
    [PropertyGroupInfo("A sentence that distracts.")]
    [AppendSelection(typeof(MaskingPipesTrack), typeof(DisabledMaskingTrack))]
    public override IMaskingTrack MaskingTrackA { get; set; } = null!;

    [PropertyGroupTitle("Masking Track 2")]
    [PropertyGroupInfo("Another sentence that distracts.")]
    [AppendSelection(typeof(MaskingPipesTrack), typeof(DisabledMaskingTrack))]
    public override IMaskingTrack MaskingTrackB { get; set; } = null!;

    public override SoundBase ConstructSound() => new SpatialReleasePipesRenderer(this);
}

/// <summary>
/// Knows the sentences of the trial that was built last. Each kind of stimulus has a renderer of its own, by which its task finds it among
/// others.
/// </summary>
public abstract class SentencesRenderer(SentencesStimulus stimulus) : SoundBase(stimulus)
{
    public SpatialReleaseTrackInfo Target { get; private set; } = SpatialReleaseTrackInfo.Silence;

    public SpatialReleaseTrackInfo MaskerA { get; private set; } = SpatialReleaseTrackInfo.Silence;

    public SpatialReleaseTrackInfo MaskerB { get; private set; } = SpatialReleaseTrackInfo.Silence;

    /// <summary>The level in dB SPL and the direction in degrees of the target and the two maskers; 0 for one that is disabled.</summary>
    public IReadOnlyList<(double Level, double Offset)> Places { get; private set; } = [default, default, default];

    /// <summary>All intervals of a trial say the same. The first chooses what.</summary>
    public override bool FollowsFirstInterval => true;

    protected override IQuarlStream BuildBuffer(bool target, int index)
    {
        var (leader, a, b) = (stimulus.TargetProperties, stimulus.MaskingTrackA as CRMTrack, stimulus.MaskingTrackB as CRMTrack);
        Target = Name(0, leader.ChooseSentence());
        MaskerA = Name(1, a?.ChooseSentence(leader, b) ?? SpatialReleaseTrackInfo.Silence);
        MaskerB = Name(2, b?.ChooseSentence(leader, a) ?? SpatialReleaseTrackInfo.Silence);
        Places = [leader.Place, a?.Place ?? default, b?.Place ?? default];
        return new[] { Speak(Target, leader), Speak(MaskerA, a), Speak(MaskerB, b) }.OfType<IQuarlStream>().AddTogether();

        IQuarlStream? Speak(SpatialReleaseTrackInfo sentence, CRMTrack? track) =>
            track?.Transforms.ApplyTransforms(SpatialReleaseLibrary.GetSRClip(sentence), target);
    }

    /// <summary>Decides what a sentence names, where its track hasn't.</summary>
    /// <param name="track">0 for the target, then the maskers.</param>
    protected virtual SpatialReleaseTrackInfo Name(int track, SpatialReleaseTrackInfo sentence) => sentence;
}

public sealed class SpatialReleaseRenderer(SpatialReleaseStimulus stimulus) : SentencesRenderer(stimulus)
{
    public bool VerifyTarget(SelectionColor color, SelectionNumber number) => (color, number) == (Target.Color, Target.Number);
}

public sealed class SpatialReleasePipesRenderer(SpatialReleasePipesStimulus stimulus) : SentencesRenderer(stimulus)
{
    private NamedPlace?[] places = new NamedPlace?[3];

    /// <summary>Tells which colour and number each sentence of the next trial names. Those without any name what chance decides.</summary>
    public void SetTrialInfo(NamedPlace? target, NamedPlace? maskerA, NamedPlace? maskerB) => places = [target, maskerA, maskerB];

    protected override SpatialReleaseTrackInfo Name(int track, SpatialReleaseTrackInfo sentence)
    {
        var (color, number) = places[track] ?? new(Draw<SelectionColor>(), Draw<SelectionNumber>());
        return sentence with { Color = color, Number = number };
    }

    private T Draw<T>() where T : struct, Enum => Words<T>.All[Randomizer.Next(Words<T>.All.Count)];
}

/// <summary>Where a sentence sends whoever is called.</summary>
public readonly record struct NamedPlace(SelectionColor Color, SelectionNumber Number);
