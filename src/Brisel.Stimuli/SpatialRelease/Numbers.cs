/*
 * Offers the ways in which a sentence gets its number: a set one, a draw from all, a draw from
 * what the target can say, or a draw from those ticked. The drawing is inherited; a track calls
 * Choose on its selection, and these classes add the settings that steer it. Random targets and
 * maskers have classes of their own because IsExclusive works differently for them: with no target
 * passed in, a draw leaves out the previous number, otherwise those of the target and the other
 * masker.
 */
using Quarl.Parameters;

namespace Brisel.Stimuli.SpatialRelease;

[PropertyChoiceTitle("Fixed Number")]
[PropertyChoiceInfo("Always the same number.")]
public sealed class FixedNumberSelection : FixedSelection<SelectionNumber>
{
    [EnumDropdownDisplay("Number", SelectionNumber._1, nameof(Choices))]
    [FieldInfo("The number that is named each time.")]
    public SelectionNumber SelectionNumber { get; set; }

    public override SelectionNumber Value => SelectionNumber;
}

[PropertyChoiceTitle("Fixed Number")]
[PropertyChoiceInfo("Always the same number.")]
public sealed class FixedMaskerNumber : FixedSelection<SelectionNumber>
{
    [EnumDropdownDisplay("Number", SelectionNumber._1, nameof(Choices))]
    [FieldInfo("The number that is named each time.")]
    public SelectionNumber Number { get; set; }

    /// <summary>
    /// Choose returns this without looking at the target or the other masker, so a masker set to 3
    /// says 3 even when the target does.
    /// </summary>
    public override SelectionNumber Value => Number;
}

[PropertyChoiceTitle("Random Number")]
public sealed class RandomNumberSelection : RandomSelection<SelectionNumber>
{
    /// <summary>
    /// The last number stays stored when a new draw falls due, which is how it can be left out:
    /// after a 3, the next draw gives anything but 3.
    /// </summary>
    [BoolDisplay("Exclude Previous", true)]
    [OverrideDefaultOrdering(-1)]
    [FieldInfo(Explained.ExcludePrevious)]
    public bool ExcludePrevious { get => IsExclusive; set => IsExclusive = value; }
}

[PropertyChoiceTitle("Random Number")]
public sealed class RandomMaskerNumber : RandomSelection<SelectionNumber>
{
    /// <summary>
    /// The target has to choose first, as its Value is read during the draw. If it says 2 and the
    /// other masker 5, neither is drawn.
    /// </summary>
    [BoolDisplay("Enforce Number Exclusivity", true)]
    [OverrideDefaultOrdering(-1)]
    [FieldInfo(Explained.Exclusivity)]
    public bool EnforceExclusivity { get => IsExclusive; set => IsExclusive = value; }
}

/// <summary>
/// A target fixed to 3 has 3 as its one candidate. Exclusivity then leaves nothing, so the draw
/// falls back to 3.
/// </summary>
[BoolDisplay(nameof(EnforceExclusivity), "Enforce Number Exclusivity", true)]
public sealed class DrawFromTargetNumber : DrawFromTarget<SelectionNumber>;

[PropertyChoiceTitle("Custom Random Number")]
public abstract class TickedNumbers : CustomRandomSelection<SelectionNumber>
{
    /// <summary>
    /// The ticks are kept in one set in the base, which starts empty and is filled through these
    /// setters. With none ticked, FindFault reports it.
    /// </summary>
    [BoolDisplay("One", true)]
    [FieldInfo(Explained.Ticked)]
    public bool One { get => this[SelectionNumber._1]; set => this[SelectionNumber._1] = value; }

    [BoolDisplay("Two", true)]
    [FieldInfo(Explained.Ticked)]
    public bool Two { get => this[SelectionNumber._2]; set => this[SelectionNumber._2] = value; }

    [BoolDisplay("Three", true)]
    [FieldInfo(Explained.Ticked)]
    public bool Three { get => this[SelectionNumber._3]; set => this[SelectionNumber._3] = value; }

    [BoolDisplay("Four", true)]
    [FieldInfo(Explained.Ticked)]
    public bool Four { get => this[SelectionNumber._4]; set => this[SelectionNumber._4] = value; }

    [BoolDisplay("Five", true)]
    [FieldInfo(Explained.Ticked)]
    public bool Five { get => this[SelectionNumber._5]; set => this[SelectionNumber._5] = value; }

    [BoolDisplay("Six", true)]
    [FieldInfo(Explained.Ticked)]
    public bool Six { get => this[SelectionNumber._6]; set => this[SelectionNumber._6] = value; }

    [BoolDisplay("Seven", true)]
    [FieldInfo(Explained.Ticked)]
    public bool Seven { get => this[SelectionNumber._7]; set => this[SelectionNumber._7] = value; }

    [BoolDisplay("Eight", true)]
    [FieldInfo(Explained.Ticked)]
    public bool Eight { get => this[SelectionNumber._8]; set => this[SelectionNumber._8] = value; }
}

public sealed class CustomRandomNumberSelection : TickedNumbers
{
    /// <summary>
    /// With One and Two ticked, draws alternate between them; with One alone, it is repeated.
    /// </summary>
    [BoolDisplay("Exclude Previous", true)]
    [OverrideDefaultOrdering(-1)]
    [FieldInfo(Explained.ExcludePrevious)]
    public bool ExcludePrevious { get => IsExclusive; set => IsExclusive = value; }
}

public sealed class CustomRandomMaskerNumber : TickedNumbers
{
    [BoolDisplay("Enforce Number Exclusivity", true)]
    [OverrideDefaultOrdering(-1)]
    [FieldInfo(Explained.Exclusivity)]
    public bool EnforceExclusivity { get => IsExclusive; set => IsExclusive = value; }
}

/// <summary>For sentences that stand alone. Each interval may have another.</summary>
[PropertyChoiceTitle("Random Number", "CustomRandomSimpleNumber")]
public sealed class CustomRandomSimpleNumberSelection : TickedNumbers
{
    /// <summary>
    /// The base reads this property virtually, so the override governs it. At Interval, each Choose
    /// draws anew and keeps the result for its own thread.
    /// </summary>
    [EnumDropdownDisplay("Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq123))]
    [OverrideDefaultOrdering(-2)]
    [FieldInfo("When chance chooses anew.")]
    public override GenerationPhase GenerationFrequency { get; set; }
}
