/*
 * Gives the stages of paper tasks a switch that PaperPanel reads twice: LayOut reserves the
 * arrow's room, and OfferToContinue shows the arrow.
 */
using Brisel.Shell;
using Quarl.Parameters;

namespace Brisel.Tasks.Paper;

/// <summary>What the settings of all these tasks share.</summary>
public abstract class PaperStageInfo : GeneralBatteryStageInfo
{
    [BoolDisplay("Show Continue Arrow", initial: false)]
    [OverrideDefaultOrdering(1000)]
    [FieldInfo("An arrow points at the button that leads on, for people who don't expect one.")]
    public bool ShowContinueArrow { get; set; }
}
