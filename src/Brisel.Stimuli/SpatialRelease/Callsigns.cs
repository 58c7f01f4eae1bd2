/*
 * Offers the ways in which a sentence can get its call sign: a fixed one, one drawn at random, one
 * drawn from those that are ticked, or one drawn from the target. The generic base classes do the
 * choosing, and the classes here add the fields that an operator sees. Ticks and exclusivity are
 * only passed on to the base, through its indexer and IsExclusive, while the fixed call sign is
 * stored here and handed over as Value.
 */
using Quarl.Parameters;

namespace Brisel.Stimuli.SpatialRelease;

[PropertyChoiceTitle("Fixed Callsign")]
[PropertyChoiceInfo("Always the same call sign.")]
public sealed class FixedCallsign : FixedSelection<Callsign>
{
    /// <summary>
    /// The property bears the name of its type. C# still reads Callsign.Charlie as the enum's
    /// member, so the default needs no qualifier.
    /// </summary>
    [EnumDropdownDisplay("Callsign", Callsign.Charlie, nameof(Choices))]
    [FieldInfo("The name that is called each time.")]
    public Callsign Callsign { get; set; }

    public override Callsign Value => Callsign;
}

[PropertyChoiceTitle("Random Callsign")]
public sealed class RandomCallsign : RandomSelection<Callsign>
{
    /// <summary>
    /// Another name for IsExclusive, with its own label and help. RandomMaskerCallsign shows the
    /// same flag as EnforceExclusivity.
    /// </summary>
    [BoolDisplay("Exclude Previous", true)]
    [OverrideDefaultOrdering(-1)]
    [FieldInfo(Explained.ExcludePrevious)]
    public bool ExcludePrevious { get => IsExclusive; set => IsExclusive = value; }
}

[PropertyChoiceTitle("Random Callsign")]
public sealed class RandomMaskerCallsign : RandomSelection<Callsign>
{
    [BoolDisplay("Enforce Callsign Exclusivity", true)]
    [OverrideDefaultOrdering(-1)]
    [FieldInfo(Explained.Exclusivity)]
    public bool EnforceExclusivity { get => IsExclusive; set => IsExclusive = value; }
}

/// <summary>
/// EnforceExclusivity is inherited and has no declaration here that could carry a label. The
/// attribute therefore stands on the class and names the property.
/// </summary>
[BoolDisplay(nameof(EnforceExclusivity), "Enforce Callsign Exclusivity", true)]
public sealed class DrawFromTargetCallsign : DrawFromTarget<Callsign>;

/// <summary>
/// Each tick reads and writes the base's entry for one call sign, and all eight start ticked. A new
/// member of the enum needs a property of its own here to get a tick. UnlikeSettings passes over
/// bool fields, so it doesn't name a differing tick as something that people can go by.
/// </summary>
[PropertyChoiceTitle("Custom Random Callsign")]
public abstract class TickedCallsigns : CustomRandomSelection<Callsign>
{
    [BoolDisplay("Charlie", true)]
    [FieldInfo(Explained.Ticked)]
    public bool Charlie { get => this[Callsign.Charlie]; set => this[Callsign.Charlie] = value; }

    [BoolDisplay("Ringo", true)]
    [FieldInfo(Explained.Ticked)]
    public bool Ringo { get => this[Callsign.Ringo]; set => this[Callsign.Ringo] = value; }

    [BoolDisplay("Laker", true)]
    [FieldInfo(Explained.Ticked)]
    public bool Laker { get => this[Callsign.Laker]; set => this[Callsign.Laker] = value; }

    [BoolDisplay("Hopper", true)]
    [FieldInfo(Explained.Ticked)]
    public bool Hopper { get => this[Callsign.Hopper]; set => this[Callsign.Hopper] = value; }

    [BoolDisplay("Arrow", true)]
    [FieldInfo(Explained.Ticked)]
    public bool Arrow { get => this[Callsign.Arrow]; set => this[Callsign.Arrow] = value; }

    [BoolDisplay("Tiger", true)]
    [FieldInfo(Explained.Ticked)]
    public bool Tiger { get => this[Callsign.Tiger]; set => this[Callsign.Tiger] = value; }

    [BoolDisplay("Eagle", true)]
    [FieldInfo(Explained.Ticked)]
    public bool Eagle { get => this[Callsign.Eagle]; set => this[Callsign.Eagle] = value; }

    [BoolDisplay("Baron", true)]
    [FieldInfo(Explained.Ticked)]
    public bool Baron { get => this[Callsign.Baron]; set => this[Callsign.Baron] = value; }
}

/// <summary>
/// Differs from CustomRandomMaskerCallsign only in the name and help under which IsExclusive
/// appears.
/// </summary>
public sealed class CustomRandomCallsign : TickedCallsigns
{
    [BoolDisplay("Exclude Previous", true)]
    [OverrideDefaultOrdering(-1)]
    [FieldInfo(Explained.ExcludePrevious)]
    public bool ExcludePrevious { get => IsExclusive; set => IsExclusive = value; }
}

public sealed class CustomRandomMaskerCallsign : TickedCallsigns
{
    [BoolDisplay("Enforce Callsign Exclusivity", true)]
    [OverrideDefaultOrdering(-1)]
    [FieldInfo(Explained.Exclusivity)]
    public bool EnforceExclusivity { get => IsExclusive; set => IsExclusive = value; }
}

/// <summary>For sentences that stand alone. Each interval may have another.</summary>
[PropertyChoiceTitle("Random Callsign", "CustomRandomSimpleCallsign")]
public sealed class CustomRandomSimpleCallsign : TickedCallsigns
{
    /// <summary>
    /// Overridden to give the field its label, its choices and Trial as default. BuildSet begins
    /// the trial phase once for all intervals, whereas Build begins the interval phase for each.
    /// Building a single interval anew doesn't begin the trial phase again.
    /// </summary>
    [EnumDropdownDisplay("Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq123))]
    [OverrideDefaultOrdering(-2)]
    [FieldInfo("When chance chooses anew.")]
    public override GenerationPhase GenerationFrequency { get; set; }
}
