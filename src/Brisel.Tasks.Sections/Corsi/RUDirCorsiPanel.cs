/*
 * Runs the Corsi task: it lays out demonstration, practice, remedial practice and assessment as
 * one block and plays the sequences of each. `PlayTrials` asks a span procedure how long the next
 * sequence should be, has `PlayTrial` show it and collect the taps, then logs and counts the
 * answer and reports it to the procedure, which decides whether to go on. `PlayTrial` hands its
 * result over in the field `answer`. The distress signals and their log belong to the panel and
 * outlast the sections.
 */
using Brisel.Shell;
using Brisel.Tasks.Cognitive;
using Quarl.Host;
using Quarl.Utility;

namespace Brisel.Tasks.Sections;

/// <summary>
/// Aliens look out of their holes one after the other, and are then tapped in the same order. In the complex task somebody calls for
/// help after each of them.
/// </summary>
public sealed partial class RUDirCorsiPanel : RUDirTaskPanel<RUDirCorsiTaskStageInfo>
{
    private const string Instructions = "Repeat the order in which aliens appear.";

    // In seconds.
    private const double SlideTime = 0.33;
    /// <summary>
    /// With the two slides an alien takes 0.33 + 1 + 0.33 = 1.66 s, and 2.16 s with the usual pause
    /// of 0.5 s after it.
    /// </summary>
    private const double StimDisplayTime = 1;
    private const double SignalTime = 10;
    private const double FeedbackTime = 0.5;

    private readonly DistressSignals signals = new();
    /// <summary>
    /// Stays null until the first signals are waiting to be written, so the simple task, which asks
    /// no questions, doesn't create it.
    /// </summary>
    private SectionLog? signalsLog;
    /// <summary>
    /// The result of `PlayTrial`, which as an iterator can't return it. Valid only once that has
    /// run to its end; `PlayTrials` reads it right after.
    /// </summary>
    private CorsiAnswer answer = null!;

    protected override string Subtitle => Instructions;

    protected override bool TaskOnly => StageInfo.TaskOnly;

    protected override IReadOnlyList<Block> CreateBlocks() =>
    [
        new()
        {
            Demonstration = Section(Instructions, "I'll show you.", ShowHow) with { Enabled = StageInfo.EnableTutorial, Button = "Let's Go!" },
            Practice = Section("Your turn to practice!", Instructions, Practice) with { Enabled = StageInfo.EnablePractice },
            Remedial = Section("Let’s try this again", "Remember, you want to select the aliens in the order they appear", Practice)
                with { Enabled = StageInfo.EnableRemedial },
            ErrorsForRemedial = StageInfo.PracticeErrorsForRemedial,
            Assessment = Section(
                "Let’s start the game.",
                StageInfo.IsComplex
                    ? "Remember the order in which aliens appear while responding to distress signals. Then repeat the order of aliens."
                    : Instructions,
                () => PlayTrials(StageInfo.Algorithm, isPractice: false)),
        },
    ];

    protected override void AddExample(Node page)
    {
        if (StageInfo.IsComplex)
        {
            DistressSignals.AddExample(page);
            return;
        }
        var example = page.Add("Example").Sized(height: 500);
        example.Add<Group>().Touchable = false;
        var board = new PlacesBoard(example, withHoles: true);
        AddAliens(board);
        board.Places[2].Move(up: true, seconds: 0);
    }

    protected override void WriteResults()
    {
        // Somebody may have left in the middle of a sequence.
        WriteSignals();
        // Ends only after the last signals are written, and before the base class writes its
        // results. It is null when there were no signals.
        signalsLog?.End();
        base.WriteResults();
    }

    private static void AddAliens(PlacesBoard board)
    {
        foreach (var place in board.Places) (place.Figure, place.Tint) = (Pictures.Alien, Alien.Yellow);
    }

    /// <summary>Lets an alien look out of its hole.</summary>
    private static IEnumerator<Wait?> Appear(BoardPlace place, double pauseAfter)
    {
        yield return place.Move(up: true, SlideTime);
        yield return Wait.Shown(StimDisplayTime);
        yield return place.Move(up: false, SlideTime);
        yield return Wait.Shown(pauseAfter);
    }

    private Section Section(string title, string text, Func<IEnumerator<Wait?>> play) => new(title, text, play) { AddExample = AddExample };

    /// <summary>
    /// Serves both practice and remedial practice. Its procedure is fixed here, so the setting
    /// `Algorithm` affects only the assessment.
    /// </summary>
    private IEnumerator<Wait?> Practice() => PlayTrials(new CorsiFixedAlgorithm { Trials = "2,3" }, isPractice: true);

    private IEnumerator<Wait?> PlayTrials(ISpanProcedure procedure, bool isPractice)
    {
        var screen = new SequenceScreen(Room.Add("Trials").Fill(), withHoles: true);
        var face = new FeedbackFace(Room);
        AddAliens(screen.Board);
        // Attached once for the section, since all its sequences share this screen. Attached for
        // each sequence, the handlers would pile up and move the aliens several times.
        screen.Tapped += place => screen.Board.Places[place].Move(up: false, SlideTime);
        screen.Cleared += () => screen.Board.MoveAll(up: true, SlideTime);
        var sequences = StageInfo.Sequence.Create();
        var counts = new CorsiCounts(signals, SectionLog.ScriptContext);
        // Set before the first sequence, but `counts` is read only when the summary is made. A
        // section that is left early thus sums up the answers it has so far.
        SectionLog.Summary = () => SectionLog.Summarize("Corsi", StageInfo.IsComplex ? CorsiLog.ComplexSummary : CorsiLog.SimpleSummary, counts);
        procedure.Initialize();
        do
        {
            yield return InOneGo(() => PlayTrial(screen, counts.Trials, sequences.Next(procedure.Difficulty)));
            Write(answer);
            counts.Add(answer);
            // Adds one for each imperfect sequence, however many of its taps were wrong.
            if (!answer.IsCorrect) Errors++;
            if (isPractice) yield return face.Show(answer.IsCorrect, FeedbackTime);
        }
        while (procedure.SubmitTrialResult(answer.IsCorrect));
    }

    private IEnumerator<Wait?> PlayTrial(SequenceScreen screen, int number, int[] sequence)
    {
        signals.Rewind();
        screen.Begin();
        // Aliens that weren't tapped in the last answer are still up and would give away places.
        // The move takes 0 seconds, so nothing waits for it.
        screen.Board.MoveAll(up: false, seconds: 0);
        screen.Title = "Watch the aliens.";
        // The `finally` also runs when the iterator is disposed halfway, for instance during a
        // question, while the screen is hidden.
        try
        {
            var presentationTime = Epoch.Time;
            foreach (var (turn, place) in sequence.Index())
            {
                yield return Wait.For(Appear(screen.Board.Places[place], StageInfo.BetweenCueDelay));
                if (!StageInfo.IsComplex) continue;
                screen.Visible = false;
                yield return Wait.For(signals.Ask(Room, SignalTime, number, turn));
                screen.Visible = true;
            }
            yield return screen.Board.MoveAll(up: true, SlideTime);

            screen.Title = "Repeat their order.";
            screen.DoneButton.Interactable = true;
            // Taken after the slide, so the 0.33 s in which the aliens come up don't count as time
            // to respond.
            var responseStartTime = Epoch.Time;
            yield return screen.Ask(StageInfo.SelectionTime, eachAction: false);
            // Taps and actions are copied, because the next sequence uses the same screen. The end
            // goes last, where `CorsiAnswer.End` looks for it.
            answer = new(
                number, sequence, presentationTime, responseStartTime, [.. screen.Taps], screen.ClearCount,
                [.. screen.Actions, screen.End!.Value]);
        }
        finally
        {
            screen.Visible = true;
            screen.Title = "";
            screen.Board.ClearNumbers();
        }
    }

    private void Write(CorsiAnswer answer)
    {
        SectionLog.Write(StageInfo.IsComplex ? CorsiLog.ComplexTrial : CorsiLog.SimpleTrial, answer);
        foreach (var action in answer.Actions)
        {
            SectionLog.Write(StageInfo.IsComplex ? CorsiLog.ComplexAction : CorsiLog.SimpleAction, (answer, action));
        }
        WriteSignals();
    }

    /// <summary>The questions go on through all sections, and so does their log.</summary>
    private void WriteSignals()
    {
        if (!signals.AreWaiting) return;
        // Made once, with the settings and the time of the first writing; later sections add to
        // the same log.
        signalsLog ??= new(StageInfo.Serialize(), ScriptContext.Serialize(), Epoch.Time, name: null);
        signals.Write(signalsLog, SectionLog);
    }
}
