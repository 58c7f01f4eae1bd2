namespace Brisel.Shell;

/// <summary>
/// How high a row of a form is, and how its slots share the width. Lengths are in the forms' own measure, in which a row
/// with a field is 60 high.
/// </summary>
public sealed record ContainerConfig(float Height)
{
    public static readonly ContainerConfig Config_Normal_Even = new(60) { GapBetween = true };
    public static readonly ContainerConfig Config_Small_1st = Config_Normal_Even with { NarrowSlot = 0, GapBefore = true };
    public static readonly ContainerConfig Config_Small_3rd = Config_Normal_Even with { NarrowSlot = 2, GapBefore = true };
    public static readonly ContainerConfig Config_Small_4th = Config_Normal_Even with { NarrowSlot = 4, GapAfter = true };
    public static readonly ContainerConfig Config_Larger_Even = Config_Normal_Even with { Height = 70 };
    public static readonly ContainerConfig Config_Header = Config_Normal_Even with { Height = 80 };
    public static readonly ContainerConfig Config_Header_Small_1st = Config_Small_1st with { Height = 70 };
    public static readonly ContainerConfig Config_Spacer = new(30);
    public static readonly ContainerConfig Config_AddSpecial_OptionDelete = Config_Normal_Even with { NarrowSlot = 0, NormalWeight = 5 };
    public static readonly ContainerConfig Config_AddSpecial_OptionDelete_Header = Config_AddSpecial_OptionDelete with { Height = 70 };
    public static readonly ContainerConfig Config_InfoPanel_Header = Config_Normal_Even with { Gap = 20 };
    public static readonly ContainerConfig Config_InfoPanel_SubHeader = Config_InfoPanel_Header with { Height = 50 };
    public static readonly ContainerConfig Config_InfoPanel_Text = Config_InfoPanel_Header with { Height = 40 };
    public static readonly ContainerConfig Config_InfoPanel_Spacer = Config_InfoPanel_Header with { Height = 30 };

    /// <summary>The slot, from 0, that is narrower than the others.</summary>
    public int? NarrowSlot { get; init; }

    /// <summary>How many times wider than a narrow slot the others are.</summary>
    public int NormalWeight { get; init; } = 2;

    public float Gap { get; init; } = 10;

    public bool GapBetween { get; init; }

    public bool GapBefore { get; init; }

    public bool GapAfter { get; init; }

    /// <summary>Where a slot lies: its edges as shares of the row's width, and the free room at each.</summary>
    public (float From, float To, float Left, float Right) SlotAt(int index, int slots)
    {
        float before = Enumerable.Range(0, index).Sum(WeightOf);
        float total = Enumerable.Range(0, slots).Sum(WeightOf);
        return (
            before / total, (before + WeightOf(index)) / total,
            (index == 0 ? GapBefore : GapBetween) ? Gap : 0,
            (index == slots - 1 ? GapAfter : GapBetween) ? Gap : 0);
    }

    private int WeightOf(int slot) => slot == NarrowSlot ? 1 : NormalWeight;
}
