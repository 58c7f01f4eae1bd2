/*
 * Sets up the game of placing numbers on a line: it gives CardGamePanel the texts and deals a
 * PlacingTable. With AnswersToRise at 1, each right answer lifts the level, while it still takes
 * two wrong ones since the last change to lower it.
 */
using System.Numerics;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Sections;

/// <summary>The card game in which numbers are put on a line.</summary>
[PropertyChoiceTitle("Number Line Task", "NumberLineTask")]
[PropertyChoiceInfo("Where on a line does a number belong? A game with cards.")]
public sealed class NumberLineTaskStageInfo : CardGameStageInfo
{
    public override string TaskTitle => "Place the Card";

    /// <summary>
    /// Promises a green mark, which the text for the game takes back. Both must agree with what
    /// PlacingTable does with isPractice.
    /// </summary>
    internal override string PracticeText =>
        "For this game, you are going to mark numbers where they belong on a number line. Drag the numbers to their spot. Let's practice! "
        + "The white mark will show your estimation and the green mark will show you where the number actually belongs. When you're ready to "
        + "see the next number, press the Submit button. Press Start to begin.";

    internal override string SecondPracticeText =>
        "Let's try another practice!\n\nRemember: drag the numbers to where they belong on the line.";

    internal override string GameText =>
        "Now let’s start the game! Drag the numbers to their spot on the number line. This time, there will be no green mark to tell you where "
        + "the number actually belongs. Press Start to begin";

    /// <summary>To be right is harder here than between two cards.</summary>
    internal override int AnswersToRise => 1;

    public override void AddEmblem(Node island)
    {
        // The card begins at 0.24 of the height, above the line, which ends at 0.16, so the two
        // don't touch.
        var card = island.Add("Card").Anchor(new(0.2f, 0.24f), new(0.8f, 1), default, default).AsCard();
        new WrittenNumber("3").AddEmblem(card, Vector2.Zero, Vector2.One);
        island.Add("Line").Anchor(new(0, 0.12f), new(1, 0.16f), default, default).Add(new Box { Tint = Theme.Text });
    }

    /// <summary>
    /// Only the numbers of the game are shuffled. Practice keeps its given order.
    /// </summary>
    internal override CardTable Deal(Node room, bool isPractice) => new PlacingTable(
        room, isPractice ? NumberSetLabel.WholeNumbers.ToPractisePlacing() : NumberSetLabel.WholeNumbers.ToPlace().Shuffled(), isPractice);
}
