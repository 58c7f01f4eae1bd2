using System.Reflection;
using System.Text.RegularExpressions;
using Brisel.Shell;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Laboratory;

/// <summary>Something to choose.</summary>
/// <param name="Words">Further words by which people look for it.</param>
internal sealed partial record KindCard(string Title, string Purpose, string Words, Action Choose)
{
    public static KindCard Of(Type kind, Action<Type> choose) =>
        new(kind.GetSelectionTitle(), kind.DescribeChoice(), FindWords(kind), () => choose(kind));

    public static string FindWords(Type kind) => kind.GetCustomAttribute<FoundByAttribute>()?.Words ?? "";

    /// <summary>Whether a word of the card begins with each of those that somebody looks for. A plural finds the singular, too.</summary>
    public bool IsFoundBy(string wanted) => Letters().Matches(wanted).All(match =>
    {
        var word = match.Value is [_, _, _, .., 's' or 'S'] ? match.Value[..^1] : match.Value;
        return Regex.IsMatch($"{Title} {Purpose} {Words}", $@"\b{word}", RegexOptions.IgnoreCase);
    });

    [GeneratedRegex(@"\w+")]
    private static partial Regex Letters();
}

/// <summary>Lets people choose what to add, from cards that say what each kind is for.</summary>
internal static class KindPicker
{
    private const int KindsInRow = 3;
    public const float PurposeSize = 32;
    private const int MostLetters = 140;

    /// <summary>Nobody has to search among fewer.</summary>
    private const int ManyKinds = 13;

    /// <summary>Asks for a kind in a dialog. Where there is only one, it is that.</summary>
    public static void Ask(string header, IReadOnlyList<Type> kinds, Action<Type> choose)
    {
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
        var search = kinds.Count < ManyKinds ? null : top.ToolField("Find");
        top.Tool("Cancel", root.Destroy);
        root.Get<DialogKeys>()!.Cancel = root.Destroy;
        var place = card.Add("Kinds");
        var list = place.Scroll();
        KindCard[] cards = [.. kinds.Select(kind => KindCard.Of(kind, chosen =>
        {
            root.Destroy();
            choose(chosen);
        }))];
        List(list, cards);
        if (search is not null) search.Changed += text => Show(list, () => List(list, cards.Where(found => found.IsFoundBy(text))));
        engine.Arrange();
        place.Sized(height: Math.Min(list.Height, engine.Screen.Size.Y * 0.78f));
    }

    /// <summary>Fills a column anew with what somebody looks for.</summary>
    public static void Show(Node column, Action list)
    {
        column.GetAbove<ScrollView>()!.Offset = 0;
        column.DestroyChildren();
        list();
        if (column.Children.Length == 0) column.Text("Nothing here fits these letters.", WidgetFactory.TextSize);
    }

    /// <summary>Puts the cards below what the column holds already.</summary>
    public static void List(Node column, IEnumerable<KindCard> cards)
    {
        foreach (var some in cards.Chunk(KindsInRow))
        {
            var row = column.Row("Kinds", Theme.SmallGap).Stretched();
            for (var i = 0; i < KindsInRow; i++)
            {
                if (i < some.Length) AddCard(row, some[i]);
                else row.Add("None").Sized(height: 0).Flexible();
            }
        }
    }

    /// <summary>A card is as high as its texts, and as the others in its row.</summary>
    private static void AddCard(Node row, KindCard card)
    {
        var button = row.Button(card.Title, card.Choose);
        button.Node.Flexible();
        button.Node.Add(new Stack { Padding = Margins.Sides(Theme.Gap, Theme.SmallGap), Stretch = true });
        var title = button.Label!;
        (title.Size, title.SmallestSize, title.Alignment, title.Bold) = (WidgetFactory.TextSize, null, Align.MiddleLeft, true);
        var purpose = button.Node.Text(FormView.InShort(card.Purpose, MostLetters), PurposeSize);
        purpose.Tint = Theme.Muted;
        purpose.Node.Name = "Purpose";
    }
}
