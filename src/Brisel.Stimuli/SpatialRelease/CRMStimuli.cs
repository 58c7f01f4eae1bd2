/*
 * Plays spoken sentences, one or many at once, whose voice, call sign, number and colour come from
 * settings. CRMStimulus holds these four selections, and its two subclasses each construct the
 * renderer that makes the sound. StimulusCollectionRenderer constructs a renderer once and lets it
 * build all intervals on worker threads, so a renderer here keeps nothing of an interval in
 * fields. For a single sentence the selections decide through Choose(); for babble they only
 * supply candidates, which bags deal out to the voices.
 */
using Quarl.Audio;
using Quarl.DataStructures.Generic;
using Quarl.Parameters;

namespace Brisel.Stimuli.SpatialRelease;

/// <summary>Sentences that nobody has to follow, each chosen by itself.</summary>
public abstract class CRMStimulus : StimulusBase
{
    [PropertyGroupTitle("Talker Selection")]
    [AppendSelection(typeof(CustomRandomSimpleTalker), typeof(FixedTalker))]
    [PropertyGroupInfo("The voice that says the sentence.")]
    public ISelection<Talker> TalkerSelection { get; set; } = null!;

    [PropertyGroupTitle("Callsign Selection")]
    [AppendSelection(typeof(CustomRandomSimpleCallsign), typeof(FixedCallsign))]
    [PropertyGroupInfo("The name that the sentence calls.")]
    public ISelection<Callsign> CallsignSelection { get; set; } = null!;

    [PropertyGroupTitle("Number Selection")]
    [AppendSelection(typeof(CustomRandomSimpleNumberSelection), typeof(FixedNumberSelection))]
    [PropertyGroupInfo("The number that the sentence names.")]
    public ISelection<SelectionNumber> NumberSelection { get; set; } = null!;

    [PropertyGroupTitle("Color Selection")]
    [AppendSelection(typeof(CustomRandomSimpleColorSelection), typeof(FixedColorSelection))]
    [PropertyGroupInfo("The colour that the sentence names.")]
    public ISelection<SelectionColor> ColorSelection { get; set; } = null!;

    /// <summary>
    /// The talker selection alone settles the language. A type offered there that lacks
    /// ISpeaksLanguage makes this cast throw, and with it the module check and the building.
    /// </summary>
    internal TalkerLanguage Language => ((ISpeaksLanguage)TalkerSelection).TalkerLanguage;

    public override bool GetHasRequiredModules() => SpatialReleaseLibrary.GetModule(Language).IsPresent;

    public override void PopulateModuleTypes(ISet<ModuleType> moduleTypes) => moduleTypes.Add(SpatialReleaseLibrary.GetModule(Language).Type);
}

[PropertyChoiceTitle("CRM Sentence")]
[PropertyChoiceInfo("A simple CRM sentence.")]
public sealed class CRMSentenceStimulus : CRMStimulus
{
    public override SoundBase ConstructSound() => new RandomCRMRenderer(this);
}

/// <summary>Many voices, none of which can be understood.</summary>
[PropertyChoiceTitle("CRM Babble")]
[PropertyChoiceInfo("Babble generated from multiple CRM Sentences")]
public sealed class CRMBabble : CRMStimulus
{
    [IntFieldDisplay("Talker Count", 6, 1, 100)]
    [OverrideDefaultOrdering(-1)]
    [FieldInfo("How many voices talk at once. Usually 6.")]
    public int TalkerCount { get; set; }

    public override SoundBase ConstructSound() => new CRMBabbleRenderer(this);
}

/// <summary>
/// Later intervals wait in BuildPlayable until the first is built, so a choice that holds for the
/// whole trial is made under the first interval's seed, whichever thread is quicker. If the first
/// fails, they fail with the same exception.
/// </summary>
public sealed class RandomCRMRenderer(CRMSentenceStimulus stimulus) : SoundBase(stimulus)
{
    /// <summary>What is drawn for a trial, its first interval draws.</summary>
    public override bool FollowsFirstInterval => true;

    protected override IQuarlStream BuildBuffer(bool target, int index) => SpatialReleaseLibrary.GetSRClip(new(
        stimulus.CallsignSelection.Choose(), stimulus.NumberSelection.Choose(), stimulus.ColorSelection.Choose(),
        stimulus.TalkerSelection.Choose(), stimulus.Language));
}

/// <summary>Lets each voice begin somewhere in its sentence. Nobody speaks twice before all have spoken, and the same holds for the words.</summary>
public sealed class CRMBabbleRenderer(CRMBabble stimulus) : SoundBase(stimulus)
{
    private const int RampSamples = 2000;

    protected override IQuarlStream BuildBuffer(bool target, int index)
    {
        // The bags live for one call only: intervals that are built at the same time don't take
        // from each other's, and each starts with all candidates.
        var (talkers, colors) = (Mix(stimulus.TalkerSelection), Mix(stimulus.ColorSelection));
        var (callsigns, numbers) = (Mix(stimulus.CallsignSelection), Mix(stimulus.NumberSelection));
        // ToArray lets each voice draw just once. Going through the bare query a second time would
        // pop other words and rotate anew.
        return Enumerable.Range(0, stimulus.TalkerCount).Select(_ => Speak()).ToArray().AddTogether();

        // With six voices and four colours, all four are dealt once, then the refilled bag gives
        // two of them again.
        DepletableBag<T> Mix<T>(ISelection<T> selection) where T : struct, Enum => new(selection.Candidates, autoRefill: true, Randomizer);

        // Rotation joins the sentence's end to its beginning; a ratio of 0.5 puts that seam in the
        // middle. The window must come first, so that the seam falls where the sound is already
        // turned down.
        IQuarlStream Speak() => SpatialReleaseLibrary
            .GetSRClip(new(callsigns.PopNext(), numbers.PopNext(), colors.PopNext(), talkers.PopNext(), stimulus.Language))
            .Window(Windowing.Function.Hamming, RampSamples).CyclicalRotateRatio(Randomizer.NextDouble());
    }
}
