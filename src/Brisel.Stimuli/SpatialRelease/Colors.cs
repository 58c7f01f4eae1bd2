/*
 * Offers the ways in which a sentence can get its colour, built on the same generic bases as the
 * call signs: fixed, random, random among ticked colours, or drawn from the target. The bases
 * choose; the classes here label the fields and pass ticks and exclusivity on to them. Several
 * classes share a title and differ in the property that they show, so the title alone doesn't tell
 * which one is in use.
 */
using Quarl.Parameters;

namespace Brisel.Stimuli.SpatialRelease;

[PropertyChoiceTitle("Fixed Color")]
[PropertyChoiceInfo("Always the same colour.")]
public sealed class FixedColorSelection : FixedSelection<SelectionColor>
{
    /// <summary>
    /// SelectionColor.Blue means the enum's member here, although the property has the same name as
    /// the type. UnlikeSettings compares this field: with blue in the target and red in the
    /// standard it finds a difference, and settling that gives the target red.
    /// </summary>
    [EnumDropdownDisplay("Color", SelectionColor.Blue, nameof(Choices))]
    [FieldInfo("The colour that is named each time.")]
    public SelectionColor SelectionColor { get; set; }

    public override SelectionColor Value => SelectionColor;
}

[PropertyChoiceTitle("Fixed Color")]
[PropertyChoiceInfo("Always the same colour.")]
public sealed class FixedMaskerColor : FixedSelection<SelectionColor>
{
    /// <summary>
    /// Holds the same kind of value as FixedColorSelection.SelectionColor, but under another
    /// property name. Code that finds fields by name must tell the two apart.
    /// </summary>
    [EnumDropdownDisplay("Color", SelectionColor.Blue, nameof(Choices))]
    [FieldInfo("The colour that is named each time.")]
    public SelectionColor Color { get; set; }

    public override SelectionColor Value => Color;
}

[PropertyChoiceTitle("Random Color")]
public sealed class RandomColorSelection : RandomSelection<SelectionColor>
{
    [BoolDisplay("Exclude Previous", true)]
    [OverrideDefaultOrdering(-1)]
    [FieldInfo(Explained.ExcludePrevious)]
    public bool ExcludePrevious { get => IsExclusive; set => IsExclusive = value; }
}

[PropertyChoiceTitle("Random Color")]
public sealed class RandomMaskerColor : RandomSelection<SelectionColor>
{
    /// <summary>
    /// Sets the very flag that RandomColorSelection shows as ExcludePrevious; only name, label and
    /// help differ.
    /// </summary>
    [BoolDisplay("Enforce Color Exclusivity", true)]
    [OverrideDefaultOrdering(-1)]
    [FieldInfo(Explained.Exclusivity)]
    public bool EnforceExclusivity { get => IsExclusive; set => IsExclusive = value; }
}

/// <summary>
/// The label names an inherited property, which has no declaration here to put it on.
/// </summary>
[BoolDisplay(nameof(EnforceExclusivity), "Enforce Color Exclusivity", true)]
public sealed class DrawFromTargetColor : DrawFromTarget<SelectionColor>;

/// <summary>
/// The four ticks keep no state of their own: each goes through the base's indexer under its enum
/// member. A property that is paired with the wrong member would silently switch another colour.
/// </summary>
[PropertyChoiceTitle("Custom Random Color")]
public abstract class TickedColors : CustomRandomSelection<SelectionColor>
{
    [BoolDisplay("Blue", true)]
    [FieldInfo(Explained.Ticked)]
    public bool Blue { get => this[SelectionColor.Blue]; set => this[SelectionColor.Blue] = value; }

    [BoolDisplay("Red", true)]
    [FieldInfo(Explained.Ticked)]
    public bool Red { get => this[SelectionColor.Red]; set => this[SelectionColor.Red] = value; }

    [BoolDisplay("White", true)]
    [FieldInfo(Explained.Ticked)]
    public bool White { get => this[SelectionColor.White]; set => this[SelectionColor.White] = value; }

    [BoolDisplay("Green", true)]
    [FieldInfo(Explained.Ticked)]
    public bool Green { get => this[SelectionColor.Green]; set => this[SelectionColor.Green] = value; }
}

public sealed class CustomRandomColorSelection : TickedColors
{
    [BoolDisplay("Exclude Previous", true)]
    [OverrideDefaultOrdering(-1)]
    [FieldInfo(Explained.ExcludePrevious)]
    public bool ExcludePrevious { get => IsExclusive; set => IsExclusive = value; }
}

/// <summary>
/// Adds only the exclusivity switch to the ticks, as CustomRandomColorSelection does under the name
/// ExcludePrevious.
/// </summary>
public sealed class CustomRandomMaskerColor : TickedColors
{
    [BoolDisplay("Enforce Color Exclusivity", true)]
    [OverrideDefaultOrdering(-1)]
    [FieldInfo(Explained.Exclusivity)]
    public bool EnforceExclusivity { get => IsExclusive; set => IsExclusive = value; }
}

/// <summary>For sentences that stand alone. Each interval may have another.</summary>
[PropertyChoiceTitle("Random Color", "CustomRandomSimpleColor")]
public sealed class CustomRandomSimpleColorSelection : TickedColors
{
    /// <summary>
    /// With Trial, the choice is due when BuildSet begins a trial; RandomCRMRenderer has later
    /// intervals wait for the first, so that they find it made. A phase that begins with each
    /// interval lets the colour change within a trial.
    /// </summary>
    [EnumDropdownDisplay("Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq123))]
    [OverrideDefaultOrdering(-2)]
    [FieldInfo("When chance chooses anew.")]
    public override GenerationPhase GenerationFrequency { get; set; }
}
