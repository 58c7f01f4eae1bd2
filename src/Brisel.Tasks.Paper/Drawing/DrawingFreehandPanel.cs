/*
 * Gives the whole sheet to free drawing. If several drawings may be handed in, ArrangeTools puts a
 * column for previews beside the buttons, and SubmitOne shows each drawing there. Both this column
 * and the submit button depend on SubmitMultiple, so they must keep the same condition.
 */
using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Tasks.Paper;

/// <summary>The participant draws figures that they have seen before, or whatever they are asked to.</summary>
public sealed class DrawingFreehandPanel : DrawingTaskPanel<DrawingFreehandStageInfo>
{
    /// <summary>So many drawings fit beside the sheet before they shrink.</summary>
    private const int Slots = 4;

    /// <summary>
    /// Null unless SubmitMultiple is set; ArrangeTools must have run before SubmitOne uses it.
    /// </summary>
    private Node previews = null!;
    private int submitted;

    protected override IEnumerator<Wait?> Prepare()
    {
        Title.SetText(Texts.RecallTitleText);
        yield break;
    }

    protected override Node FindPlaceToDraw() => Sheet;

    protected override Node ArrangeTools()
    {
        if (!StageInfo.SubmitMultiple) return Tools;
        var row = Tools.Row("Beside each other").Stretched();
        var buttons = row.Column("Buttons").Flexible().Stretched();
        previews = row.Column("Submitted", Theme.SmallGap, Margins.All(Theme.SmallGap)).Sized(width: 200).Stretched();
        for (var i = 0; i < Slots; i++) previews.Add("Slot").Flexible();
        return buttons;
    }

    protected override void AddButtons(Node column)
    {
        if (StageInfo.SubmitMultiple) column.Button(Texts.SubmitButtonText, SubmitOne);
    }

    private void SubmitOne()
    {
        if (Submit() is not { } drawing) return;
        if (submitted == 0) previews.Add(new Box { Tint = Theme.Sunken, Corner = Theme.Corner });
        // The count is also the index of the next free slot. Drawings 1 to 4 fill slots 0 to 3;
        // the fifth finds submitted at 4 and adds a slot.
        var slot = submitted < Slots ? previews.Children[submitted] : previews.Add("Slot").Flexible();
        slot.Image(drawing).Node.Fill();
        submitted++;
    }
}
