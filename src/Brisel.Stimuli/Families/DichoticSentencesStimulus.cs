/*
 * Mixes two different spoken sentences into one stream, after each has passed through the
 * transforms of its own track. For every buffer the renderer draws a pair of sentences, keeps it
 * in Targets and builds both tracks from it. VerifyTargets compares responses with that last pair,
 * so they have to be checked before the next buffer is built. The unheard pairs and the last pair
 * live in the renderer, and a new renderer starts the round afresh.
 */
using Brisel.Stimuli.Transforms;
using Quarl.Audio;
using Quarl.Parameters;

namespace Brisel.Stimuli;

/// <summary>Two sentences at the same time. The tracks' transforms decide which ear hears which, and how loud.</summary>
[PropertyChoiceTitle("Dichotic Sentences", "DichoticSentences")]
[PropertyChoiceInfo("Two spoken sentences at the same time, one for each ear.")]
public sealed class DichoticSentencesStimulus : StimulusBase, IVerifiedGroup
{
    [PropertyGroupTitle("Track A")]
    [PropertyGroupInfo("The first of the two sentences.")]
    [AppendSelection(typeof(DichoticTrack))]
    public DichoticTrack TrackAProperties { get; set; } = null!;

    [PropertyGroupTitle("Track B")]
    [PropertyGroupInfo("The second of the two sentences.")]
    [AppendSelection(typeof(DichoticTrack))]
    public DichoticTrack TrackBProperties { get; set; } = null!;

    [AppendSelection(typeof(DichoticLanguageSelector))]
    public DichoticLanguageSelector SelectedLanguage { get; set; } = null!;

    public override SoundBase ConstructSound() => new DichoticSentencesRenderer(this);

    /// <summary>
    /// Both tracks must regulate their level if the stimulus itself doesn't. One regulated track
    /// isn't enough.
    /// </summary>
    public override bool HasLevelRegulation(bool target) =>
        base.HasLevelRegulation(target)
        || TrackAProperties.TrackTransforms.HasLevelRegulation(target) && TrackBProperties.TrackTransforms.HasLevelRegulation(target);

    /// <summary>
    /// Treats the two tracks as the sounds to compare, and asks each track's own transforms whether
    /// its level is regulated.
    /// </summary>
    public SettingsFault? FindFault() => StimulusCollection.FindUnlikeSounds(
        this, [TrackAProperties, TrackBProperties], track => track == TrackAProperties ? "Track A" : "Track B", (_, _) => true,
        (track, target) => track.TrackTransforms.HasLevelRegulation(target));

    public override bool GetHasRequiredModules() => DichoticSentencesLibrary.GetModule(SelectedLanguage.DichoticSentenceLanguage).IsPresent;

    public override void PopulateModuleTypes(ISet<ModuleType> moduleTypes) =>
        moduleTypes.Add(DichoticSentencesLibrary.GetModule(SelectedLanguage.DichoticSentenceLanguage).Type);
}

public sealed class DichoticTrack : StimulusPropertyGroup
{
    [AppendSelection(typeof(TransformCollection))]
    public TransformCollection TrackTransforms { get; set; } = null!;
}

[PropertyGroupTitle("Language")]
[PropertyGroupInfo("The language of the sentences.")]
public sealed class DichoticLanguageSelector : StimulusPropertyGroup
{
    [EnumDropdownDisplay("SentenceLanguage", "Language", SentenceLanguage.English, nameof(Languages))]
    [FieldInfo("The language of the sentences.")]
    public SentenceLanguage DichoticSentenceLanguage { get; set; }

    private static List<ValueNamePair> Languages() => [new(SentenceLanguage.English, "English"), new(SentenceLanguage.Spanish, "Spanish")];
}

public sealed class DichoticSentencesRenderer(DichoticSentencesStimulus stimulus) : SoundBase(stimulus)
{
    /// <summary>
    /// Six sentences give 6 * 5 = 30 ordered pairs, since no sentence is paired with itself. (0, 1)
    /// and (1, 0) are two pairs, because the tracks can differ.
    /// </summary>
    private const int SentenceCount = 6;

    /// <summary>The pairs that haven't been heard yet.</summary>
    private readonly List<(int A, int B)> pairs = [];

    /// <summary>The sentences that were built last, from 0 to 5.</summary>
    public (int A, int B) Targets { get; private set; } = (-1, -1);

    public SentenceLanguage Language => stimulus.SelectedLanguage.DichoticSentenceLanguage;

    /// <summary>Whether both sentences are among the responses, in any order.</summary>
    public bool VerifyTargets(IEnumerable<int> responses) => responses.Intersect([Targets.A, Targets.B]).Count() == 2;

    protected override IQuarlStream BuildBuffer(bool target, int index)
    {
        // Set before the recordings are fetched, so it changes even if one of them is missing.
        Targets = DrawPair();
        return Track(Targets.A, stimulus.TrackAProperties).AddWith(Track(Targets.B, stimulus.TrackBProperties));

        // Sentences count from 0 here and from 1 in the message. The same target value goes to the
        // transforms of both tracks.
        IQuarlStream Track(int sentence, DichoticTrack track) => track.TrackTransforms.ApplyTransforms(
            DichoticSentencesLibrary.GetSentenceTrack(sentence, Language)
                ?? throw new StreamCompositionException($"The recording of sentence {sentence + 1} is missing or can't be read."),
            target);
    }

    /// <summary>All pairs come before any comes again. No track repeats its last sentence, unless only such pairs are left.</summary>
    private (int A, int B) DrawPair()
    {
        // Targets is kept when the list is refilled, so the last pair of one round also limits the
        // first of the next.
        if (pairs.Count == 0)
        {
            pairs.AddRange(
                from a in Enumerable.Range(0, SentenceCount)
                from b in Enumerable.Range(0, SentenceCount)
                where a != b
                select (a, b));
        }
        (int A, int B)[] fresh = [.. pairs.Where(pair => pair.A != Targets.A && pair.B != Targets.B)];
        // After (0, 1), the pairs (0, 3) and (2, 1) are held back, while (1, 0) may come. If that
        // leaves nothing, the draw is from all remaining pairs. At the start Targets is (-1, -1),
        // which holds back none.
        var drawn = Randomizer.GetItems(fresh.Length > 0 ? fresh : [.. pairs], 1)[0];
        pairs.Remove(drawn);
        return drawn;
    }
}
