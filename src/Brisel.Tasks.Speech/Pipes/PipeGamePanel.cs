using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Stimuli.SpatialRelease;
using Brisel.Tasks.Psychoacoustic;
using Quarl.Data;
using Quarl.Host;

namespace Brisel.Tasks.Speech;

/// <summary>
/// What the games with pipes share: a sentence names one tile of the hidden route while others name other tiles, and the player presses
/// what they heard. Answers turn pipes and lead the procedure.
/// </summary>
public abstract class PipeGamePanel<TTask> : AssessmentPanel<TTask> where TTask : PipeTask
{
    /// <summary>How many presses more there are for solving than the route needs.</summary>
    protected const int SparePresses = 4;

    private SpatialReleaseLogManager? detailedLog;
    private PipeTrial trial = null!;
    private int gridNum;

    protected PipeGrid Grid { get; private set; } = null!;

    protected PipeBoard Board { get; private set; } = null!;

    protected SpatialReleasePipesRenderer Sentences { get; private set; } = null!;

    /// <summary>The tile that the latest sentence names.</summary>
    protected PipeCell? Target { get; private set; }

    /// <summary>How many answers this board has had.</summary>
    protected int GridTrialNum { get; private set; }

    /// <summary>Whether the procedure has found what it was looking for. A board that has begun is played to its end.</summary>
    protected bool IsProcedureDone { get; private set; }

    protected sealed override QuitWords QuitWords => new();

    /// <summary>Who stops early has results too.</summary>
    protected sealed override bool HasResults => Grid is not null;

    /// <summary>Builds the screen, before the first board.</summary>
    /// <returns>Where the pipes lie.</returns>
    protected abstract PipeBoard CreateBoard();

    /// <summary>Plays boards until the game is over.</summary>
    protected abstract IEnumerator<Wait?> PlayGame();

    protected sealed override IEnumerator<Wait?> PlayTrials()
    {
        Sentences = Measurement.GetStimulus<SpatialReleasePipesRenderer>();
        if (StandardSettings.SpatialReleaseLogging.IsOn) detailedLog = new(Assessment!, ScriptContext);
        Board = CreateBoard();
        return PlayGame();
    }

    protected override void TakeThresholds(JsonArray thresholds)
    {
        detailedLog?.Write(PipeLog.DetailedGrid, Grid);
        detailedLog?.LogDate("FINISHED RUN DATE");
    }

    protected void BeginGrid(PipeGrid grid)
    {
        Grid = grid;
        Board.Show(grid);
        Measurement.Log(PipeLog.NewGrid, grid);
        detailedLog?.Write(PipeLog.DetailedNewGrid, grid);
        gridNum++;
        GridTrialNum = 0;
    }

    protected void EndGrid(bool isSolved)
    {
        Measurement.Log(PipeLog.GridComplete, isSolved);
        detailedLog?.Write(PipeLog.DetailedGridComplete, isSolved);
        detailedLog?.LogDate("FINISHED ROUND DATE");
    }

    /// <summary>Chooses the tiles that the next sentences name, and waits until they can be heard.</summary>
    protected IEnumerator<Wait?> PrepareSentences()
    {
        List<PipeCell> targets = [.. Grid.Route.Where(cell => cell.State != PipeState.Correct)], others = [.. Grid.Cells.Except(targets)];
        Target = Draw(targets);
        Sentences.SetTrialInfo(Target?.Name, Draw(others)?.Name, Draw(others)?.Name);
        BeginTrial(true);
        while (!SoundsReady) yield return Wait.NextFrame;
        trial = new(
            TrialNum, gridNum, GridTrialNum, Sentences, Assessment!.GetLoggedParameters(), Task.GetAlgorithm().GetTrialMetaData());
        detailedLog?.Write(PipeLog.DetailedStimulus, trial);

        static PipeCell? Draw(List<PipeCell> cells)
        {
            if (cells.Count == 0) return null;
            var drawn = cells[Chance.Shared.Next(cells.Count)];
            cells.Remove(drawn);
            return drawn;
        }
    }

    /// <param name="begins">Called when the sentences begin.</param>
    protected IEnumerator<Wait?> PlaySentences(Action begins)
    {
        detailedLog?.Write(PipeLog.DetailedPress, "LISTEN PRESSED");
        yield return Wait.For(PlaySound(0, begins));
        trial = trial with { PresentationTime = Player.Onset, Sound = Measurement.DescribeSound(0) };
    }

    /// <summary>Waits for the tile that the player presses.</summary>
    /// <param name="isOver">Whether it is too late for that.</param>
    protected IEnumerator<Wait?> WaitForPress(Func<bool>? isOver = null)
    {
        Board.SetOpen(true);
        yield return Wait.Until(() => Board.Answer is not null || isOver?.Invoke() == true);
        Board.SetOpen(false);
    }

    /// <summary>How many presses put all pipes of the route into their place.</summary>
    protected int CountTurns() => Grid.Route.Sum(cell => cell.State switch
    {
        PipeState.Correct => 0,
        PipeState.Unrevealed => 2,
        var turned => (int)turned,
    });

    protected void LogBoost()
    {
        detailedLog?.Write(PipeLog.DetailedPress, "BOOST PRESSED");
        detailedLog?.Write(PipeLog.DetailedGrid, Grid);
    }

    /// <summary>Writes down the answer, and tells the procedure.</summary>
    /// <returns>Whether it was right.</returns>
    protected bool Judge()
    {
        trial = trial with { Response = Board.Answer!.Name, IsCorrect = Board.Answer == Target, ResponseTime = Board.ResponseTime };
        Measurement.LogTrial(PipeLog.Trial, trial);
        detailedLog?.Write(PipeLog.DetailedResponse, trial);
        var procedure = Task.GetAlgorithm();
        procedure.SubmitTrialResult(trial.IsCorrect);
        TrialNum++;
        GridTrialNum++;
        if (!IsProcedureDone && procedure.IsDone())
        {
            IsProcedureDone = true;
            var thresholds = Measurement.HandOverThresholds();
            Measurement.Log(PipeLog.AlgorithmComplete, thresholds);
            detailedLog?.LogCompletion(thresholds);
        }
        return trial.IsCorrect;
    }

    /// <summary>Turns the tile that was pressed.</summary>
    /// <param name="isRight">Whether a sentence had named it.</param>
    protected void Turn(bool isRight)
    {
        var (cell, before) = (Board.Answer!, Board.Answer!.State);
        cell.Press(isRight);
        Board.Turn(cell, before);
    }
}
