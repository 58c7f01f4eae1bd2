using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Tasks.Sections;

/// <summary>Six places, some of them with an animal. On one panel all animals have the same size.</summary>
internal static class AnimalPanel
{
    public const int Places = 6;

    private const int Columns = 3;
    private const float SmallShare = 0.5f;

    /// <summary>Shows so many animals, in places that chance chooses.</summary>
    public static void AddTo(Node panel, int animals, bool isLarge) =>
        AddTo(panel, isLarge, Enumerable.Range(0, Places).Shuffled()[..animals]);

    public static void AddTo(Node panel, bool isLarge, params ReadOnlySpan<int> places)
    {
        foreach (var place in places)
        {
            var (row, column) = Math.DivRem(place, Columns);
            var cell = panel.Add("Animal").Anchor(
                new((float)column / Columns, row == 0 ? 0.5f : 0), new((column + 1f) / Columns, row == 0 ? 1 : 0.5f), default, default);
            var margin = isLarge ? 0 : (1 - SmallShare) / 2;
            cell.Image(Drawings.Dog, isLarge ? "Large" : "Small").Node.Anchor(new(margin), new(1 - margin), default, default);
        }
    }
}
