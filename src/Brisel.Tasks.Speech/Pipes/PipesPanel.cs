/*
 * Runs the pipe game board by board. PlayBoard lays a new grid and repeats PlayTrial, Judge and
 * Turn until Grid.FindFlow finds a way for the water or the player chooses Solve on the
 * PipesScreen. Solve then grants a fixed number of presses without sentences. The points of the
 * running board follow from length, heard and errors, and join previousScore only if the water
 * runs. PlayBoard has to end with OfferNextLevel, because that also takes back IsSolving.
 */
using Quarl.Host;

namespace Brisel.Tasks.Speech;

/// <summary>
/// Pipes under lids. Sentences tell, one after the other, which of them lead water from one side to the other. Who has heard enough may
/// turn the rest without listening, but then each press counts.
/// </summary>
public sealed class PipesPanel : PipeGamePanel<CRMPipes>
{
    private PipesScreen screen = null!;
    private int previousScore;
    private int length;
    private int heard;
    private int errors;

    /// <summary>
    /// A board starts at two points for each cell of the route, and loses one for each sentence and
    /// each wrong answer. With a length of 12, 12 sentences and 2 errors leave 24 - 12 - 2 = 10.
    /// </summary>
    private int Score => Math.Max(0, 2 * length - heard - errors);

    protected override PipeBoard CreateBoard()
    {
        screen = new(Room);
        return screen.Board;
    }

    protected override IEnumerator<Wait?> PlayGame()
    {
        do yield return Wait.For(PlayBoard());
        while (!IsProcedureDone);
    }

    private IEnumerator<Wait?> PlayBoard()
    {
        BeginGrid(PipeGrid.Generate(turnsBack: true));
        (length, heard, errors) = (Grid.Route.Count(), 0, 0);
        ShowScore();
        var flow = Grid.FindFlow();
        while (flow is null && !screen.IsSolving)
        {
            yield return InOneGo(PlayTrial);
            // Solve was chosen instead of a sentence, so there is no new answer to judge.
            if (screen.IsSolving) break;
            var isRight = Judge();
            if (!isRight) errors++;
            ShowScore();
            if (isRight && ShowsFeedback) Board.Sparkle(Board.Answer!);
            Turn(isRight);
            flow = Grid.FindFlow();
        }
        if (flow is null)
        {
            yield return Wait.For(Solve());
            flow = Grid.FindFlow();
        }

        EndGrid(isSolved: flow is not null);
        if (flow is null)
        {
            screen.Hint = "No turns are left. This level brings no points.";
            Board.ShowFailure();
        }
        else
        {
            // Score still holds this board's points. ShowScore must not run again until the next
            // board has reset the counts, or they would be shown twice.
            previousScore += Score;
            screen.Hint = "The water runs!";
            yield return Wait.For(Board.LetFlow(flow));
        }
        if (IsProcedureDone) Complete();
        yield return Wait.For(screen.OfferNextLevel());
    }

    private IEnumerator<Wait?> PlayTrial()
    {
        screen.Hint = "";
        yield return Wait.For(PrepareSentences());
        screen.Hint = "Press Listen to hear which pipe leads the water on.";
        yield return Wait.For(screen.OfferSentence(canSolve: GridTrialNum >= length));
        if (screen.IsSolving) yield break;
        try
        {
            yield return Wait.For(PlaySentences(begins: () =>
            {
                screen.IsListening = true;
                screen.Hint = "Listen: which color, which number?";
                // A sentence that comes again after an interruption costs nothing.
                heard = GridTrialNum + 1;
                ShowScore();
            }));
            screen.IsListening = false;
            screen.Hint = "Press the number that you heard, in its color.";
            yield return Wait.For(WaitForPress());
        }
        finally
        {
            screen.IsListening = false;
            Board.SetOpen(false);
        }
    }

    private IEnumerator<Wait?> Solve()
    {
        var presses = SparePresses + CountTurns();
        Measurement.Log(PipeLog.SolvePressed, presses);
        // With 5 presses the hint counts from 5 down to 1. The flow is sought before each press,
        // so a finished board stops early; PlayBoard looks again after the last one.
        for (var count = 0; count < presses && Grid.FindFlow() is null; count++)
        {
            screen.Hint = $"Turn the pipes until the water can run. Turns left: {presses - count}";
            yield return Wait.For(WaitForPress());
            Measurement.Log(PipeLog.SolveInput, (count, Board.Answer!.Name));
            Turn(isRight: false);
        }
    }

    private void ShowScore() => screen.Score = previousScore + Score;
}
