using Brisel.Stimuli.MultiBurst;
using Brisel.Stimuli.SpatialRelease;
using Brisel.Stimuli.Synthesized;
using Brisel.Stimuli.Transforms;
using Quarl.Parameters;
using Quarl.Parameters.Exceptions;

namespace Brisel.Stimuli;

/// <summary>
/// The sounds of an assessment. Those of an interval are mixed, and the mix goes through transforms of its own.
/// </summary>
[PropertyGroupTitle("Stimuli")]
[PropertyChoiceTitle("Default")]
public sealed class StimulusCollection : CommonPropertyGroup, IVerifiedGroup
{
    [PropertyGroupList("Stimuli")]
    [AppendAddition(
        typeof(STMStimulus), typeof(ChiSTMStimulus), typeof(MultiBurstStim), typeof(FrequencyModulationStimulus),
        typeof(SingleClickStimulus), typeof(SequentialClicksStimulus), typeof(GlideStimulus),
        typeof(SpatialReleaseStimulus), typeof(SpatialReleasePipesStimulus),
        typeof(CRMSentenceStimulus), typeof(CRMBabble),
        typeof(DichoticSentencesStimulus), typeof(DigitSequenceStimulus), typeof(GapDetectionStimulus), typeof(WaveformCompositionStimulus),
        typeof(NyquistPackedTonesStimulus), typeof(WhiteNoiseStimulus), typeof(PulsedPuretoneStimulus), typeof(CustomImportStimulus))]
    [PropertyGroupInfo("The sounds, which play at the same time.")]
    public List<StimulusBase> Stimuli { get; set; } = [];

    [AppendSelection(typeof(TransformCollection))]
    [OverrideDefaultOrdering(100)]
    public TransformCollection TransformCollection { get; set; } = null!;

    /// <summary>Everything that plays a part in the task: the assessment, or the collection itself when it belongs to none.</summary>
    internal IPropertyGroup Task => GetParent() as AssessmentInfo ?? (IPropertyGroup)this;

    /// <summary>A renderer for trials of up to so many intervals.</summary>
    /// <exception cref="ParameterizedCompositionException">Part of the assessment is of a kind that this version doesn't know.</exception>
    public StimulusCollectionRenderer ConstructSound(int maxCount = 4)
    {
        // Leaving out a masker or a filter would change what is measured.
        IEnumerable<IPropertyGroup> documents = [Task, .. Task.GetAll<ControlledParameterTemplate>()];
        var unknown = string.Join(", ", documents.SelectMany(document => document.GetUnknownKinds()));
        return unknown.Length == 0
            ? new(this, maxCount)
            : throw new ParameterizedCompositionException($"Not available in this version: {unknown}", this.GetGroupPath(false));
    }

    public bool GetHasRequiredModules() => Stimuli.TrueForAll(stimulus => stimulus.GetHasRequiredModules());

    public void PopulateModuleTypes(ISet<ModuleType> moduleTypes)
    {
        foreach (var stimulus in Stimuli) stimulus.PopulateModuleTypes(moduleTypes);
    }

    public SettingsFault? FindFault() => FindUnlikeSounds(
        this, Stimuli, stimulus => $"\"{stimulus.ItemTitle}\"", (stimulus, target) => stimulus.AppliesTo(target), (stimulus, target) => stimulus.HasLevelRegulation(target));

    /// <summary>A sound that has a level is made for two ears, and can't be mixed with one that hasn't.</summary>
    /// <param name="owner">What has these sounds.</param>
    internal static SettingsFault? FindUnlikeSounds<T>(
        IPropertyGroup owner, IEnumerable<T> sounds, Func<T, string> nameOf, Func<T, bool, bool> isHeard, Func<T, bool, bool> hasLevel)
    {
        var hasStandards = owner.GetRoot(true) is not AssessmentInfo { TaskConfiguration.HasStandards: false };
        foreach (var target in hasStandards ? new[] { true, false } : [true])
        {
            var mixed = sounds.Where(sound => isHeard(sound, target)).ToLookup(sound => hasLevel(sound, target), nameOf);
            if (!mixed.Contains(true) || !mixed.Contains(false)) continue;
            var name = mixed[true].First();
            return new($"{char.ToUpperInvariant(name[0])}{name[1..]} has a level regulator, and {mixed[false].First()} has none, so they can't be played together. Give both one.")
            {
                LetsRun = true,
            };
        }
        return null;
    }

    /// <summary>Whether all that is heard in intervals of this kind has a known level.</summary>
    public bool HasLevelRegulation(bool target) => TransformCollection.HasLevelRegulation(target)
        || Stimuli.Where(stimulus => stimulus.AppliesTo(target)).All(stimulus => stimulus.HasLevelRegulation(target));
}
