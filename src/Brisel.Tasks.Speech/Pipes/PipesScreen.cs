/*
 * Builds the table of the pipe game and turns its two buttons into waits. PipesPanel runs
 * OfferSentence before each sentence and OfferNextLevel after each board. The buttons only set
 * flags, which the waits watch. IsSolving is set by the first and taken back by the second, so the
 * choice to solve holds for the rest of a board.
 */
using Brisel.Tasks.Psychoacoustic;
using Quarl.Host;

namespace Brisel.Tasks.Speech;

/// <summary>The table on which the pipes lie, with the score and the buttons.</summary>
internal sealed class PipesScreen
{
    private const float TileSize = 184;

    private readonly Label hint;
    private readonly Label score;
    private readonly Node ear;
    private readonly Button listen;
    private readonly Button solve;
    /// <summary>
    /// PipesPanel gives no score below 0, so the first one is shown even if it is 0.
    /// </summary>
    private int shownScore = -1;
    private bool listenPressed;
    private bool solvePressed;

    public PipesScreen(Node room)
    {
        var table = room.Column("Table", Theme.SmallGap, Margins.All(40), Align.Center).Fill();
        table.Add(new Box { Tint = GameTable.Face, Corner = 36 });
        var top = table.Row("Top", Theme.Gap).Sized(width: 1820, height: 100);
        ear = top.Add("Ear").Sized(90, 90);
        ear.Add(new EarPicture { Tint = GameTable.Gold, CatchesPointer = false });
        hint = top.Text("", Theme.ReadingSize);
        hint.SmallestSize = Theme.TextSize;
        hint.Tint = Color.White;
        hint.Node.Flexible();
        var caption = top.Text("Score", Theme.TextSize);
        caption.Tint = GameTable.Soft;
        score = top.Text("", 84, bold: true, Align.MiddleRight);
        score.Tint = GameTable.Gold;
        score.Node.Sized(width: 170);
        Board = new(table, TileSize);
        var buttons = table.Row("Buttons", Theme.Gap, alignment: Align.Center);
        listen = buttons.TableButton("Listen", () => listenPressed = true, isMain: true);
        solve = buttons.TableButton("Solve", () => solvePressed = true);
        IsListening = listen.Interactable = solve.Interactable = false;
    }

    public PipeBoard Board { get; }

    /// <summary>Whether the player turns pipes without listening.</summary>
    public bool IsSolving { get; private set; }

    public bool IsListening { set => ear.Active = value; }

    public string Hint { set => hint.Text = value; }

    public int Score
    {
        set
        {
            if (value == shownScore) return;
            shownScore = value;
            score.Text = $"{value:00}";
            // The sine runs from 0 to 1 and back, so the number swells to 1.25 times its size
            // halfway and ends at its normal size.
            score.Animate(0.3, share => score.Node.Scale = new(1 + 0.25f * MathF.Sin(MathF.PI * (float)share))).With(Ease.Linear);
        }
    }

    /// <summary>Waits until the player wants to hear the next sentence, or to solve the rest alone.</summary>
    public IEnumerator<Wait?> OfferSentence(bool canSolve)
    {
        // Forgets earlier presses, or an old one would end the wait at once.
        listenPressed = solvePressed = false;
        (listen.Interactable, solve.Interactable) = (true, canSolve);
        try
        {
            yield return Wait.Until(() => listenPressed || solvePressed);
            // If both buttons were pressed before the wait looked, Solve wins.
            IsSolving = solvePressed;
        }
        finally
        {
            listen.Interactable = solve.Interactable = false;
        }
    }

    public IEnumerator<Wait?> OfferNextLevel()
    {
        // The Solve button doubles as Next Level and shares its flag, which is still set if the
        // player solved this board.
        solvePressed = false;
        solve.Text = "Next Level";
        solve.Interactable = true;
        yield return Wait.Until(() => solvePressed);
        // If IsSolving stayed true, the next board would skip its sentences and go straight to the
        // turning.
        solve.Interactable = IsSolving = false;
        solve.Text = "Solve";
    }
}
