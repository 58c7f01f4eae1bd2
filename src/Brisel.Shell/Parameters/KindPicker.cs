/*
 * Offers choices as cards in rows of three, each a button with a title and a shortened purpose.
 * Asking for a kind turns types into cards and lists them in a scrolling dialog, which closes on a
 * choice or on cancel. The listing works on its own too, under whatever a column already holds.
 */
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Shell;

/// <summary>Something to choose.</summary>
internal sealed record KindCard(string Title, string Purpose, Action Choose)
{
    public static KindCard Of(Type kind, Action<Type> choose) =>
        new(kind.GetSelectionTitle(), kind.GetChoiceInfoText() ?? "", () => choose(kind));
}

/// <summary>Lets people choose what to add, from cards that say what each kind is for.</summary>
internal static class KindPicker
{
    private const int KindsInRow = 3;
    private const float KindHeight = 136;
    private const float TitleHeight = 60;
    private const int MostLetters = 100;

    /// <summary>Asks for a kind in a dialog. Where there is only one, it is that.</summary>
    public static void Ask(string header, IReadOnlyList<Type> kinds, Action<Type> choose)
    {
        // A single kind is chosen before this method returns, without a dialog. An empty list
        // still opens one, with no cards.
        if (kinds.Count == 1)
        {
            choose(kinds[0]);
            return;
        }

        var engine = Engine.Current;
        var root = engine.AddCover(Cover.ListDialog);
        var width = engine.Screen.Size.X - 4 * Theme.Edge;
        var card = root.Centered(width, "Card", Theme.Gap, Margins.All(Theme.Edge * 0.75f)).AsCard().Stretched();
        var top = card.Row("Top", Theme.Gap);
        top.Text(header, Theme.HeadingSize, bold: true).Node.Flexible();
        top.Tool("Cancel", root.Destroy);
        root.Get<DialogKeys>()!.Cancel = root.Destroy;
        // Rounds up, so 7 kinds give (7 + 2) / 3 = 3 rows. The list is as high as its rows, up to
        // 70% of the screen, and scrolls beyond that.
        var rows = (kinds.Count + KindsInRow - 1) / KindsInRow;
        var height = Math.Min(rows * (KindHeight + Theme.SmallGap), engine.Screen.Size.Y * 0.7f);
        List(card.Add("Kinds").Sized(height: height).Scroll(), kinds.Select(kind => KindCard.Of(kind, chosen =>
        {
            // The dialog goes first, so that it no longer covers what the choice may open.
            root.Destroy();
            choose(chosen);
        })));
    }

    /// <summary>Puts the cards below what the column holds already.</summary>
    public static void List(Node column, IEnumerable<KindCard> cards)
    {
        foreach (var some in cards.Chunk(KindsInRow))
        {
            var row = column.Row("Kinds", Theme.SmallGap).Sized(height: KindHeight).Stretched();
            // Counts to the full row even when fewer cards are left: with 4 cards the second row
            // gets two empty cells, which keep the last card a third wide.
            for (var i = 0; i < KindsInRow; i++)
            {
                var cell = row.Add("Kind").Flexible();
                if (i < some.Length) AddCard(cell, some[i]);
            }
        }
    }

    private static void AddCard(Node cell, KindCard card)
    {
        var button = cell.Button(card.Title, card.Choose);
        button.Node.Fill();
        (button.Label!.Size, button.Label.Alignment, button.Label.Bold) = (WidgetFactory.TextSize, Align.MiddleLeft, true);
        // The title stays within the top TitleHeight of the button, and the purpose below leaves
        // the same height free, so the two texts don't overlap.
        button.Label.Node.Anchor(new(0, 1), new(1, 1), new(Theme.Gap, -TitleHeight), new(-Theme.Gap, -8));
        button.Node.Add("Purpose").Fill(Theme.Gap, 8, Theme.Gap, TitleHeight).Add(new Label
        {
            Text = StimulusView.InShort(card.Purpose, MostLetters),
            Size = 28,
            SmallestSize = 20,
            Tint = Theme.Muted,
            Alignment = Align.UpperLeft,
        });
    }
}
