/*
 * Plays any card game that a CardGameStageInfo describes. Play explains and runs the practice,
 * repeats it once if there was a mistake, then runs the game with a Level and a progress bar.
 * PlayCards serves all three runs: it has the stage info deal a CardTable, then calls Play and
 * Respond for each card in turn. What an answer means is left to the count delegate.
 */
using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Tasks.Sections;

/// <summary>
/// Leads through a card game: a practice, a second one for those who made a mistake, and the game itself. It shows how far people get.
/// </summary>
public sealed class CardGamePanel<TGame> : TaskPanel<TGame> where TGame : CardGameStageInfo
{
    private const float TopHeight = 100;

    protected override QuitWords QuitWords => new(QuitWords.OnlyPlayed);

    protected override void OnCreated()
    {
        base.OnCreated();
        Backdrop.AddTo(Node, Node.Find("Screen/Top", inactive: true)!);
    }

    protected override IEnumerator<Wait?> Play()
    {
        var mistakes = 0;
        yield return Explain(StageInfo.TaskTitle, StageInfo.PracticeText, StageInfo.PracticeButton);
        yield return Wait.For(PlayCards(isPractice: true, isRight => mistakes += isRight ? 0 : 1));
        if (mistakes > 0)
        {
            yield return Explain(StageInfo.TaskTitle, StageInfo.SecondPracticeText, StageInfo.PracticeButton);
            // Mistakes are ignored here, so the game follows however this practice goes.
            yield return Wait.For(PlayCards(isPractice: true, _ => { }));
        }

        yield return Explain(StageInfo.TaskTitle, StageInfo.GameText, StageInfo.GameButton);
        var level = new Level(StageInfo.AnswersToRise);
        var top = Room.Row("Progress", Theme.Edge).Anchor(new(0, 1), new(1, 1), new(0, -TopHeight), default);
        var progress = top.ProgressBar();
        progress.Node.Flexible();
        var label = top.Text("", Theme.HeadingSize, bold: true);
        label.Tint = Color.White;
        yield return Wait.For(PlayCards(isPractice: false, level.Count, share =>
        {
            progress.Share = share;
            label.Text = $"Level {level.Current}";
        }));
        yield return Conclude("Well done!", $"You got as far as level {level.Best}.", "Continue");
    }

    /// <param name="count">Gets whether an answer was right.</param>
    /// <param name="show">Gets how much of the run is over.</param>
    private IEnumerator<Wait?> PlayCards(bool isPractice, Action<bool> count, Action<float>? show = null)
    {
        // The game leaves room at the top for the progress bar, which practice doesn't have.
        var room = Room.Add("Table").Fill(0, 0, 0, isPractice ? 0 : TopHeight);
        var table = StageInfo.Deal(room, isPractice);
        show?.Invoke(0);
        foreach (var card in Enumerable.Range(0, table.Cards))
        {
            yield return InOneGo(() => table.Play(card));
            // A card without an answer is a mistake in practice, but leaves the level alone in the
            // game. Counting comes before show, so that the label has the new level.
            if (table.WasRight is { } isRight) count(isRight);
            else if (isPractice) count(false);
            show?.Invoke((card + 1f) / table.Cards);
            yield return Wait.For(table.Respond(card));
        }
        room.Destroy();
    }
}
