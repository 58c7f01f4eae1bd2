/*
 * Plays the races one after another on a board of pipes, and decides who wins each. PlayRace sets
 * up a grid and its score, then alternates PlayTrial, which leaves the press in Board.Answer, with
 * TakeAnswer, which scores it and moves the rockets. Once the race is far enough on, or the
 * answers are used up, Boost lets the player turn the remaining pipes by hand. The field isWon
 * carries the outcome between these steps: while it is null, the race is undecided.
 */
using Quarl.Host;

namespace Brisel.Tasks.Speech;

/// <summary>
/// A race of rockets. Sentences tell which pipes bring the fuel, and each answer moves the rockets. After enough answers the player presses
/// the boost: a part of the route shows, the others set off for the finish, and the rest has to be turned before they arrive.
/// </summary>
public sealed class SpaceRacePanel : PipeGamePanel<SpaceRacePipes>
{
    /// <summary>The share of the race after which the boost is ready.</summary>
    private const double BoostLevel = 0.6;

    /// <summary>How near the others must be to the finish to count as there.</summary>
    private const double Margin = 50;

    /// <summary>
    /// Caps what MoveRacers makes of a streak: at 3 the own rocket gains 9 more, and the rivals'
    /// step shrinks by 3.
    /// </summary>
    private const int LongestStreak = 3;

    // In seconds.
    private const double RivalsTime = 25;
    private const double RevealTime = 0.85;
    private const double AnswerTime = 10;
    private const double LeastCalm = 5, MostCalm = 7;

    private RaceScreen screen = null!;
    private Repairs? repairs;
    private RaceScore score = null!;
    private PipeCell? lastTarget;
    private int streak;
    private int correct;
    private int answersLeft;
    private bool isPenaltyDue;

    /// <summary>Whether answers are what counts now. Only then pipes break.</summary>
    private bool isListening;

    /// <summary>None while the race goes on.</summary>
    private bool? isWon;

    protected override PipeBoard CreateBoard()
    {
        screen = new(Room);
        if (!Task.EnableListenButton) screen.HideListenButton();
        // Stays null without distractors, which also switches off the penalty, the time limit for
        // answers and the faults.
        if (Task.EnableDistractors) repairs = new(screen, Task.EnableDistractionTimer);
        return screen.Board;
    }

    protected override IEnumerator<Wait?> PlayGame()
    {
        // Started once for the whole game, beside the races; isListening holds it back between
        // them.
        if (repairs is not null && !Task.EnableDistractionSynchronization) Run(BreakNowAndThen());
        for (var race = 1; ; race++)
        {
            yield return Wait.For(PlayRace(race));
            if (IsLast(race)) break;
        }
    }

    protected override void WriteResults()
    {
        // Logged before the base writes its results, and only if there are some.
        if (HasResults) Measurement.Log(PipeLog.NewGrid, Grid);
        base.WriteResults();
    }

    /// <summary>
    /// "And" binds before "or": a game of one race ends after it in any case, while a longer one
    /// also needs the procedure to be done. With 3 races and an unfinished procedure, a fourth
    /// follows.
    /// </summary>
    private bool IsLast(int race) => race == 1 && Task.NumberOfRaces == 1 || IsProcedureDone && race >= Task.NumberOfRaces;

    private PipeGrid ChooseBoard(int race)
    {
        // The first switch that is on wins. The tutorial's list is made as long as the race's
        // number, so each race finds board 1; the other lists run out, and from then on boards are
        // generated.
        var stored = Task.UseColocatedBoards ? StoredBoards.Colocated
            : Task.UseSeparatedBoards ? StoredBoards.Separated
            : Task.EnableTutorialRace ? [.. Enumerable.Repeat(StoredBoards.Colocated[0], race)]
            : [];
        return race <= stored.Count ? PipeGrid.Read(stored[race - 1]) : PipeGrid.Generate(turnsBack: false);
    }

    private IEnumerator<Wait?> PlayRace(int race)
    {
        BeginGrid(ChooseBoard(race));
        score = new(Grid, ScoringRule.Normal);
        (streak, correct, answersLeft, isWon) = (0, 0, score.ExpectedAnswers, null);
        screen.Track.Begin();
        // With the streak at 0, this gives the rivals one average step before the first answer.
        MoveRacers();

        isListening = true;
        while (isWon is null && answersLeft > 0 && score.Progress < BoostLevel)
        {
            // Set out here because PlayTrial clears it: should InOneGo start the trial again, the
            // penalty still falls once at most.
            isPenaltyDue = repairs is not null;
            yield return InOneGo(PlayTrial);
            // A trial without an answer uses up none of answersLeft. Such a race goes on until the
            // penalties have brought the rivals to the end.
            if (Board.Answer is not null) TakeAnswer();
            else if (screen.Track.Rivals >= RaceTrack.Length) isWon = false;
            if (isWon is null && repairs is not null && Task.EnableDistractionSynchronization) yield return Wait.For(repairs.Break(Target!));
        }
        // Holds BreakNowAndThen at its next check, so that no new fault begins during the boost.
        isListening = false;
        repairs?.Stop();
        if (isWon is null) yield return Wait.For(Boost(race));

        EndGrid(isWon == true);
        if (isWon == true)
        {
            screen.Track.Win();
            screen.Chief.Say("The fuel flows!");
            // There is a flow here, since isWon becomes true only where FindFlow has found one.
            yield return Wait.For(Board.LetFlow(Grid.FindFlow()!));
        }
        else
        {
            Board.ShowFailure();
            screen.Track.LetRivalsFinish();
        }
        if (IsLast(race)) Complete();
        yield return Wait.For(screen.Chief.Tell(
            isWon != true ? RaceTexts.Lost
            : race >= Task.NumberOfRaces || IsProcedureDone ? RaceTexts.WonAll
            : RaceTexts.Won));
    }

    private IEnumerator<Wait?> PlayTrial()
    {
        screen.Count(answersLeft, "until the boost");
        yield return Wait.For(PrepareSentences());
        if (Task.EnableListenButton)
        {
            screen.Chief.Say(RaceTexts.PressListen);
            yield return Wait.For(screen.OfferSentence());
        }
        else
        {
            yield return Wait.Seconds(Task.AudioToDistractionDelay);
        }
        // The finally also runs when the iterator is disposed halfway, so the board doesn't stay
        // open after a trial that was cut short.
        try
        {
            yield return Wait.For(PlaySentences(begins: () => screen.Chief.Say(RaceTexts.Listen)));
            // The player has until the sentences end to mend the pipe. After that the streak is
            // lost, and the rivals take a step without any answer.
            if (isPenaltyDue && !repairs!.IsDone)
            {
                streak = 0;
                MoveRacers();
            }
            isPenaltyDue = false;
            screen.Chief.Say(RaceTexts.PressTile);
            // Counted from the end of the sentences, so their length takes nothing from the 10
            // seconds.
            var end = Time.Now + AnswerTime;
            var isTimed = repairs is not null && Task.EnableAudioTimer;
            yield return Wait.For(WaitForPress(isTimed ? IsTimeUp : null));
            if (isTimed) screen.StopClock();

            bool IsTimeUp()
            {
                // Rounded up, so that 0.4 seconds left still show as 1, and 0 appears only when
                // time is up.
                screen.Count((int)Math.Ceiling(end - Time.Now), "seconds");
                return Time.Now >= end;
            }
        }
        finally
        {
            Board.SetOpen(false);
        }
    }

    private void TakeAnswer()
    {
        // Read before MoveRacers, so that the step which this answer brings the rivals can't lose
        // the race at once.
        var rivals = screen.Track.Rivals;
        answersLeft--;
        lastTarget = Target;
        var isRight = Judge();
        // A wrong answer takes one off rather than all: 3 becomes 2, and 0 stays 0.
        streak = Math.Clamp(streak + (isRight ? 1 : -1), 0, LongestStreak);
        if (isRight) correct++;
        if (ShowsFeedback && isRight) Board.Sparkle(Board.Answer!);
        else if (ShowsFeedback) Board.Reject(Board.Answer!);
        score.Add(Board.Answer!.Name, Sentences.Target, Sentences.MaskerA, Sentences.MaskerB);
        // Comes after score.Add, so that the progress taken includes this answer.
        MoveRacers();
        Turn(isRight);
        // Looked for after Turn, which may have closed the route. A flow wins even if the rivals
        // were already within the margin.
        if (Grid.FindFlow() is not null) isWon = true;
        else if (rivals + Margin >= RaceTrack.Length) isWon = false;
    }

    private void MoveRacers()
    {
        screen.Track.ShowStreak(streak);
        screen.Track.Advance(RaceTrack.Length * score.TakeProgress() + 3 * streak, RaceTrack.Length * score.AverageStep - streak);
    }

    private IEnumerator<Wait?> Boost(int race)
    {
        screen.Count(0, "until the boost");
        yield return Wait.For(screen.Chief.Tell(race == 1 ? RaceTexts.FirstBoost : RaceTexts.Boost));
        screen.Chief.Say(RaceTexts.PressBoost);
        yield return Wait.For(screen.OfferBoost());

        screen.Track.LetRivalsFinish(RivalsTime);
        var presses = SparePresses + CountTurns();
        // Half of the right answers, rounded down, and one more: 5 show 3 pipes, 0 still show 1.
        // ToArray settles the choice before the loop changes the states that it filters by.
        foreach (var cell in Grid.Route.Where(cell => cell.State == PipeState.Unrevealed).Take(correct / 2 + 1).ToArray())
        {
            cell.State = PipeState.Correct;
            Board.Turn(cell, PipeState.Unrevealed);
            Board.Sparkle(cell);
            yield return Wait.Seconds(RevealTime);
        }
        LogBoost();

        for (; Grid.FindFlow() is null && presses > 0 && screen.Track.Rivals + Margin < RaceTrack.Length; presses--)
        {
            screen.Count(presses, "turns left");
            screen.Chief.Say(RaceTexts.Solve);
            yield return Wait.For(WaitForPress(() => screen.Track.Rivals >= RaceTrack.Length));
            // No answer means that the rivals arrived before a press.
            if (Board.Answer is null) break;
            Turn(isRight: false);
        }
        // Only the flow counts, whatever ended the loop, so the very last turn can still win.
        isWon = Grid.FindFlow() is not null;
    }

    /// <summary>A pipe that no sentence names now: the fault would give the answer away.</summary>
    private PipeCell ChooseFault() => lastTarget is { } last && last != Target ? last : Grid.Cells.First(cell => cell != Target);

    private IEnumerator<Wait?> BreakNowAndThen()
    {
        while (true)
        {
            // Between 5 and 7 seconds, counted from the end of the last Break. A pause that runs
            // out while nobody listens brings its fault as soon as the next race does.
            yield return Wait.Seconds(LeastCalm + (MostCalm - LeastCalm) * Chance.Shared.NextDouble());
            while (!isListening) yield return Wait.NextFrame;
            yield return Wait.For(repairs!.Break(ChooseFault()));
        }
    }
}
