/*
 * Sets up the game of comparing two numbers: it gives CardGamePanel the texts and deals a
 * ComparingTable with pairs of whole numbers.
 */
using System.Numerics;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Sections;

/// <summary>The card game in which the higher of two numbers is tapped.</summary>
[PropertyChoiceTitle("Magnitude Comparison Task", "MagnitudeComparisonTask")]
[PropertyChoiceInfo("Which of two numbers is higher? A game with cards.")]
public sealed class MagnitudeComparisonTaskStageInfo : CardGameStageInfo
{
    /// <summary>
    /// An upper limit: the table shows no more than are left, so there is one behind the last but
    /// one pair and none behind the last.
    /// </summary>
    private const int CardsBehind = 2;

    public override string TaskTitle => "Higher Card";

    internal override string PracticeText => "Tap on the higher number as fast as you can without making a mistake.";

    internal override string SecondPracticeText => $"Let's try another practice!\n\n{PracticeText}";

    internal override string GameText =>
        "Now we will start the game! Remember, tap on the higher number as fast as you can without making a mistake.";

    internal override string PracticeButton => "Let's Practice!";

    internal override string GameButton => "Let's Play!";

    public override void AddEmblem(Node island)
    {
        // Each card is 0.54 wide and 0.8 high, as shares of the island. The second ends at exactly
        // 1 both ways and covers the first by 0.08 in width.
        foreach (var (number, left, bottom) in new[] { ("2", 0f, 0f), ("9", 0.46f, 0.2f) })
        {
            var card = island.Add("Card").Anchor(new(left, bottom), new(left + 0.54f, bottom + 0.8f), default, default).AsCard();
            new WrittenNumber(number).AddEmblem(card, Vector2.Zero, Vector2.One);
        }
    }

    internal override CardTable Deal(Node room, bool isPractice)
    {
        // Practice pairs keep the order they are given in. Those of the game go through the same
        // Mix as in RUDirMagnitudePanel.
        var pairs = isPractice
            ? NumberSetLabel.WholeNumbers.ToPractiseComparing()
            : RUDirMagnitudePanel.Mix(NumberSetLabel.WholeNumbers.ToCompare());
        return new ComparingTable(room, [.. pairs.Select(RUDirMagnitudePanel.Compare)], isPractice, CardsBehind);
    }
}
