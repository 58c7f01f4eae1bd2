/*
 * Offers the ways in which a sentence gets its voice and, for some of them, its language. A track
 * calls Choose for the talker, then reads TalkerLanguage if the selection implements
 * ISpeaksLanguage, and otherwise takes the language from the target's selection. The language is a
 * setting and isn't drawn, so whichever talker comes out speaks the one that was set. Drawing,
 * ticking and exclusion are inherited.
 */
using Quarl.Parameters;

namespace Brisel.Stimuli.SpatialRelease;

[PropertyChoiceTitle("Fixed Talker")]
[PropertyChoiceInfo("Always the same voice.")]
public sealed class FixedTalker : FixedSelection<Talker>, ISpeaksLanguage
{
    [EnumDropdownDisplay("Talker", Talker._0, nameof(Choices))]
    [FieldInfo("Whose voice it is. 0 to 3 are men, 4 to 7 are women.")]
    public Talker Talker { get; set; }

    /// <summary>
    /// Also decides which recordings have to be present, since the stimulus gathers its modules
    /// from the selections that have a language.
    /// </summary>
    [EnumDropdownDisplay("Language", TalkerLanguage.English, nameof(Languages))]
    [OverrideDefaultOrdering(1)]
    [FieldInfo(Explained.Language)]
    public TalkerLanguage TalkerLanguage { get; set; }

    public override Talker Value => Talker;

    /// <summary>
    /// The attribute refers to this method by name, because attribute arguments can't hold
    /// delegates.
    /// </summary>
    private static IReadOnlyList<ValueNamePair> Languages() => Words<TalkerLanguage>.Choices;
}

[PropertyChoiceTitle("Random Talker")]
public sealed class RandomTalker : RandomSelection<Talker>, ISpeaksLanguage
{
    /// <summary>
    /// Once a new draw is due, Value reports none, yet the last talker is still stored. After
    /// talker 4, the next draw therefore leaves out 4.
    /// </summary>
    [BoolDisplay("Exclude Previous", true)]
    [OverrideDefaultOrdering(-1)]
    [FieldInfo(Explained.ExcludePrevious)]
    public bool ExcludePrevious { get => IsExclusive; set => IsExclusive = value; }

    [EnumDropdownDisplay("Language", TalkerLanguage.English, nameof(Languages))]
    [OverrideDefaultOrdering(1)]
    [FieldInfo(Explained.Language)]
    public TalkerLanguage TalkerLanguage { get; set; }

    private static IReadOnlyList<ValueNamePair> Languages() => Words<TalkerLanguage>.Choices;
}

/// <summary>
/// Has no language, so it fits maskers alone: for a target, there would be no other selection to
/// take the language from.
/// </summary>
[PropertyChoiceTitle("Random Talker")]
public sealed class RandomMaskerTalker : RandomSelection<Talker>
{
    [BoolDisplay("Enforce Talker Exclusivity", true)]
    [OverrideDefaultOrdering(-1)]
    [FieldInfo(Explained.Exclusivity)]
    public bool EnforceExclusivity { get => IsExclusive; set => IsExclusive = value; }
}

/// <summary>
/// Suppose the target can be talker 0 or 4 and is 0, and both maskers draw exclusively from its
/// set. The first gets 4; the second has nobody left and draws from 0 and 4 again.
/// </summary>
[BoolDisplay(nameof(EnforceExclusivity), "Enforce Talker Exclusivity", true)]
public sealed class DrawFromTargetTalker : DrawFromTarget<Talker>;

[PropertyChoiceTitle("Custom Random Talker")]
public abstract class TickedTalkers : CustomRandomSelection<Talker>, ISpeaksLanguage
{
    /// <summary>
    /// Setting a tick twice changes nothing, as the base keeps the talkers in a set.
    /// </summary>
    [BoolDisplay("Talker 0 (Male)", true)]
    [FieldInfo(Explained.Ticked)]
    public bool Talker0 { get => this[Talker._0]; set => this[Talker._0] = value; }

    [BoolDisplay("Talker 1 (Male)", true)]
    [FieldInfo(Explained.Ticked)]
    public bool Talker1 { get => this[Talker._1]; set => this[Talker._1] = value; }

    [BoolDisplay("Talker 2 (Male)", true)]
    [FieldInfo(Explained.Ticked)]
    public bool Talker2 { get => this[Talker._2]; set => this[Talker._2] = value; }

    [BoolDisplay("Talker 3 (Male)", true)]
    [FieldInfo(Explained.Ticked)]
    public bool Talker3 { get => this[Talker._3]; set => this[Talker._3] = value; }

    [BoolDisplay("Talker 4 (Female)", true)]
    [FieldInfo(Explained.Ticked)]
    public bool Talker4 { get => this[Talker._4]; set => this[Talker._4] = value; }

    [BoolDisplay("Talker 5 (Female)", true)]
    [FieldInfo(Explained.Ticked)]
    public bool Talker5 { get => this[Talker._5]; set => this[Talker._5] = value; }

    [BoolDisplay("Talker 6 (Female)", true)]
    [FieldInfo(Explained.Ticked)]
    public bool Talker6 { get => this[Talker._6]; set => this[Talker._6] = value; }

    [BoolDisplay("Talker 7 (Female)", true)]
    [FieldInfo(Explained.Ticked)]
    public bool Talker7 { get => this[Talker._7]; set => this[Talker._7] = value; }

    /// <summary>
    /// Holds for all ticked talkers. A masker with ticks uses this language even when the target
    /// speaks another.
    /// </summary>
    [EnumDropdownDisplay("Language", TalkerLanguage.English, nameof(Languages))]
    [OverrideDefaultOrdering(1)]
    [FieldInfo(Explained.Language)]
    public TalkerLanguage TalkerLanguage { get; set; }

    private static IReadOnlyList<ValueNamePair> Languages() => Words<TalkerLanguage>.Choices;
}

public sealed class CustomRandomTalker : TickedTalkers
{
    [BoolDisplay("Exclude Previous", true)]
    [OverrideDefaultOrdering(-1)]
    [FieldInfo(Explained.ExcludePrevious)]
    public bool ExcludePrevious { get => IsExclusive; set => IsExclusive = value; }
}

public sealed class CustomRandomMaskerTalker : TickedTalkers
{
    /// <summary>
    /// Leaves out who speaks now, not who spoke before: the same masker may keep its voice from one
    /// trial to the next.
    /// </summary>
    [BoolDisplay("Enforce Talker Exclusivity", true)]
    [OverrideDefaultOrdering(-1)]
    [FieldInfo(Explained.Exclusivity)]
    public bool EnforceExclusivity { get => IsExclusive; set => IsExclusive = value; }
}

/// <summary>For sentences that stand alone. Each interval may have another.</summary>
[PropertyChoiceTitle("Random Talker", "CustomRandomSimpleTalker")]
public sealed class CustomRandomSimpleTalker : TickedTalkers
{
    /// <summary>
    /// Replaces the inherited property to offer another list of phases. At Trial, the intervals
    /// share one talker, drawn by the first that asks.
    /// </summary>
    [EnumDropdownDisplay("Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq123))]
    [OverrideDefaultOrdering(-2)]
    [FieldInfo("When chance chooses anew.")]
    public override GenerationPhase GenerationFrequency { get; set; }
}
