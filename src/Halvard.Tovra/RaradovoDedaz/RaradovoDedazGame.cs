/*
 * Runs the parts of the game one after another: tapping for pictures, tracing figures, and both
 * together. PlayTrials picks the routine for each part; PlayCues shows the pictures in an order
 * found by CueOrder, and Trace shows figures until a function given by its caller says that it is
 * over. When both hands work, PlayCues runs beside Trace and its end stops the tracing. The
 * routines share the view, the tap counter and the flag for being stuck, so AddToScreen has to
 * build the view before any part is played. The tutorial films use views of their own.
 */
using System.Numerics;
using Brisel.Shell;
using Quarl.Host;
using Quarl.Utility;
using static Halvard.Tovra.GameTexts;

namespace Halvard.Tovra.RaradovoDedaz;

/// <summary>
/// One hand taps for a certain picture, the other traces figures: first each alone, and then both at once. How much worse both become
/// tells what it costs to do two things at a time.
/// </summary>
public sealed class RaradovoDedazGame : BaseGame<RaradovoDedazStageInfo>
{
    // In seconds.
    private const double TimeForEachFigure = 8;
    /// <summary>
    /// Once it has passed, Trace updates the counter and asks whether the part is over before
    /// another figure appears.
    /// </summary>
    private const double PauseAfterFigure = 1;

    /// <summary>Who doesn't get on with a line for so long, while practising, doesn't know how.</summary>
    private const double PatienceInPractice = 15;

    private readonly TapCounter taps = new();
    private HandsView view = null!;
    /// <summary>
    /// The played time of the last press that counted, not of the last press. PlayCue sets it back
    /// for each picture.
    /// </summary>
    private double lastTap;
    /// <summary>
    /// Set by FillBar while tracing alone is under way, and read by PractiseTracing once that has
    /// ended.
    /// </summary>
    private bool isStuck;

    /// <inheritdoc cref="GameTitle"/>
    public static readonly GameTitle Names = new(
        "TNT", "TovraRaradovoDedaz", "RUV", "Complete", [10000, 15000, 25000, 40000]);

    protected override GameTitle Title => Names;

    private protected override IEnumerable<(string Text, Func<Film, IEnumerator<Wait?>> Scenes)> Tutorial =>
    [
        ("TNT_TutorialTap", ShowTapping),
        ("TNT_TutorialTrace", ShowTracing),
        ("TNT_TutorialBoth", ShowBoth),
    ];

    private protected override void AddTitlePicture(Node page)
    {
        var row = page.Row("Pictures", 4 * Theme.Gap, alignment: Align.Center).Sized(height: 400);
        // The negative horizontal scale mirrors the drawing, so one image serves for both hands.
        row.Image(Drawings.Hand).Node.Sized(300, 300).Scale = new(-1, 1);
        row.Image(Drawings.Hand).Node.Sized(300, 300);
    }

    private protected override void AddToScreen(PlayField field)
    {
        view = new(field, MainKey, ByTouch);
        Guardian.Watch(view.Button, MainKey);
        Guardian.Tapped += () =>
        {
            // The gap is measured from the last press that counted. With an interval of 500 ms and
            // presses at 0, 0.3 and 0.6 s, the second doesn't count but the third does, because
            // the second left lastTap alone.
            var counts = Time.Played - lastTap >= InterTrialInterval / 1000.0;
            taps.Take(Session, counts);
            if (counts) lastTap = Time.Played;
        };
    }

    /// <summary>In practice each hand learns its part by itself. In the game, what is done alone stands around what is done together.</summary>
    private protected override IEnumerator<Wait?> PlayTrials(string heading)
    {
        var (alone, together) = DrawFigures();
        // Adds up the figures traced alone and the pictures to tap for in both tapping parts. With
        // 16, 40 and 40 trials and a target share of 0.5 that is 16 + 20 + 20 = 56. CueOrder
        // rounds the targets by the same method, so the sum fits the orders that are played.
        Score = new(StageInfo.TraceTrialCount + CountTargets(StageInfo.TapTrialCount) + CountTargets(StageInfo.TntTrialCount));
        foreach (var part in IsPractice ? [Part.Tap, Part.Trace, Part.TapAndTrace] : new[] { Part.Tap, Part.TapAndTrace, Part.Trace })
        {
            var count = part switch
            {
                Part.Tap => StageInfo.TapTrialCount,
                Part.Trace => StageInfo.TraceTrialCount,
                _ => StageInfo.TntTrialCount,
            };
            // Skipped before anything begins, so a part left out shows no instructions. TraceAlone
            // relies on this too, as it divides by the count.
            if (count == 0) continue;
            Score.BeginPart();
            Screen.BeginPart();
            // With nothing to tap for, no press is wrong.
            view.Button.Node.Active = Guardian.Enabled = part != Part.Trace;
            // The text keys are put together from the names of Part, as in
            // TNT_InstructionsDescriptionTapPractice, so renaming a member means renaming texts.
            yield return Instruct(
                IsPractice ? heading : Tell($"TNT_Ready{part}"), $"TNT_InstructionsDescription{part}{(IsPractice ? "Practice" : "")}", "Games_Play");
            yield return Wait.For(part switch
            {
                Part.Tap => PlayCues(part, count),
                Part.Trace => IsPractice ? PractiseTracing(count, alone) : TraceAlone(count, alone),
                _ => PlayTogether(count, together),
            });
            view.Clear();
        }

        int CountTargets(int count) => CueOrder.CountTargets(count, StageInfo);
    }

    private protected override void Clear() => view.Clear();

    /// <summary>No figure is traced both alone and while the other hand taps.</summary>
    private static (Figure[] Alone, Figure[] Together) DrawFigures()
    {
        // Shuffling happens in place, so it works on a copy; Figure.All is shared, and the
        // tutorial takes its first figure.
        Figure[] figures = [.. Figure.All];
        Chance.Shared.Shuffle(figures);
        // The 8 figures give 4 for each side. With an odd number, the figures traced alone would
        // get the one left over.
        return (figures[(figures.Length / 2)..], figures[..(figures.Length / 2)]);
    }

    private IEnumerator<Wait?> PlayTogether(int count, Figure[] figures)
    {
        // The tapping runs beside the tracing and sets its length: Trace ends when the last
        // picture is done, even in the middle of a figure. The finally block stops the tapping if
        // this routine is left early.
        var tapping = Run(PlayCues(Part.TapAndTrace, count));
        try
        {
            yield return Wait.For(Trace(Part.TapAndTrace, figures, traced => traced, () => tapping.Ended));
            // Hands on what has gone wrong, if anything has.
            yield return tapping;
        }
        finally
        {
            tapping.Stop();
        }
    }

    /// <summary>Whoever gets stuck sees once more how it is done. If that doesn't help either, the practice goes on without them.</summary>
    private IEnumerator<Wait?> PractiseTracing(int count, Figure[] figures)
    {
        // There are two attempts at most. The second starts again from the first figure with
        // nothing done, and its outcome isn't looked at.
        yield return Wait.For(TraceAlone(count, figures));
        if (!isStuck) yield break;
        yield return Instruct(Say(Title.NameKey), "TNT_TutorialTrace", "Games_Next", page => Film.AddTo(page, ByTouch, ShowTracing));
        yield return Wait.For(TraceAlone(count, figures));
    }

    private IEnumerator<Wait?> TraceAlone(int count, Figure[] figures)
    {
        // This method is no iterator itself, so the clock starts when it is called. Trace calls
        // Left before it first asks FillBar in each round, which keeps the number of figures done
        // up to date.
        var start = Time.Played;
        var done = 0;
        return Trace(Part.Trace, figures, Left, FillBar);

        int Left(int traced)
        {
            done = traced;
            return count - traced;
        }

        // Either all figures or the time for them ends the game, and the bar shows which is nearer. In practice time doesn't count.
        bool FillBar()
        {
            // With 16 figures there are 16 * 8 = 128 seconds. After 48 seconds and 4 figures the
            // bar shows max(4, 48 / 8) / 16 = 0.375, so here time is nearer to the end.
            var share = Math.Max(done, IsPractice ? 0 : (Time.Played - start) / TimeForEachFigure) / count;
            Screen.Progress = share;
            isStuck = IsPractice && view.Board.Rest > PatienceInPractice;
            return share >= 1 || isStuck;
        }
    }

    /// <param name="count">Says what the counter shows after so many figures.</param>
    private IEnumerator<Wait?> Trace(Part part, Figure[] figures, Func<int, int> count, Func<bool> isOver)
    {
        // The figures repeat in the same order if there are more rounds than figures: with 4 of
        // them, the sixth round shows figures[5 % 4], the second one.
        for (var traced = 0; ; )
        {
            view.Figures = Say(part == Part.Trace ? "TNT_FiguresLeft" : "TNT_FiguresDone", new { Count = count(traced) });
            if (isOver()) break;
            var figure = figures[traced % figures.Length];
            view.Board.Begin(figure);
            var start = Epoch.Time;
            // While the other hand taps, it is measured for each picture.
            if (part == Part.Trace) MeasureFrameRate();
            yield return Wait.Until(() => view.Board.Tracing!.IsComplete || isOver());
            // The wait ended because the part is over, so the unfinished figure is neither counted
            // nor written down.
            if (!view.Board.Tracing!.IsComplete) break;
            traced++;
            if (view.Board.Points.Count > 0)
            {
                Session.WriteWithoutPress(TracedFigure.Record, new(part, figure.Name, view.Board.Points), $"{part.Stage()}/trace", start);
            }
            CountApart();
            yield return Wait.Seconds(PauseAfterFigure);
        }
        view.Board.Clear();
    }

    private IEnumerator<Wait?> PlayCues(Part part, int count)
    {
        // CueOrder.Find gives null for numbers that lead to no order. The result may be read only
        // after the search has been waited for.
        var order = TrialOrder.Find(numbers => CueOrder.Find(count, StageInfo, numbers), TrialOrder.AnySeed);
        yield return order;
        // What was practised last says whether the game is understood.
        if (IsPractice) Tally = new();
        // One window serves for all pictures of the part, so what it learns from one answer holds
        // for the next. Each part begins with a new one.
        var window = new ResponseWindow(IsPractice ? ResponseWindow.Usual : PracticeTime ?? ResponseWindow.Usual);
        taps.BeginTrial();
        yield return Wait.Shown(InterTrialInterval / 1000.0);
        yield return Wait.For(PlayEach(order.Result, kind => PlayCue(part, kind, window)));
    }

    private IEnumerator<Wait?> PlayCue(Part part, CueKind kind, ResponseWindow window)
    {
        var isTarget = kind == CueKind.Target;
        var cue = Cue.Draw(kind);
        // Only pictures to leave alone, and only in practice, take their time from the settings.
        var milliseconds = IsPractice && !isTarget ? StageInfo.NoGoPracticeResponseWindowIntervalMs : window.Milliseconds;
        // Lets the first press after this count, however soon it follows the one before.
        lastTap = double.NegativeInfinity;
        // A target stays open for longer than its window, so that a late press is still caught and
        // judged by its time instead of passing for no answer. The log gets the window without
        // this extra time.
        yield return ShowAfterPause(() => Present(cue, milliseconds + (isTarget ? LateAnswerTime : 0)));
        var reaction = view.Answers.Reaction;
        int? responseTime = reaction.Response is null ? null : (int)reaction.ReactionTime;
        var result = (isTarget, responseTime) switch
        {
            (true, null) => AnswerResult.Unanswered,
            (true, _) => window.Judge(isRight: true, reaction.ReactionTime),
            (false, null) => AnswerResult.Correct,
            (false, _) => AnswerResult.Wrong,
        };
        // To leave the others alone makes it neither harder nor easier.
        if (!IsPractice && (isTarget || result == AnswerResult.Wrong)) window.Adapt(result);
        // Comes after the window has adapted, so a spoiled picture counts as wrong while the
        // window follows the answer itself.
        if (Guardian.Spoiled) result = AnswerResult.Wrong;

        // Drawn before the record is written, because the record contains it. BeginTrial has to
        // wait until after the write, which still reads the needless taps.
        var pause = DrawPause();
        Session.Write(PlayedCue.Record, new(part, kind, cue, milliseconds, responseTime, taps.Needless, pause), $"{part.Stage()}/discrimination");
        taps.BeginTrial();
        Count(result, responseTime, isTarget);
        yield return Wait.For(GiveFeedback(result));
        yield return Wait.Shown(pause / 1000.0);
    }

    private IEnumerator<Wait?> Present(Cue cue, int milliseconds)
    {
        try
        {
            Guardian.BeginCue();
            view.Cue = cue;
            yield return Ask(view.Answers, milliseconds);
        }
        finally
        {
            // Takes the picture away even if the question is broken off.
            view.Cue = null;
        }
    }

    private IEnumerator<Wait?> ShowTapping(Film film)
    {
        var scene = new HandsView(film.Field, MainKey, ByTouch);
        yield return film.PointAt(scene.Button, MainKey);
        yield return Wait.For(ShowCues(film, scene));
    }

    private static IEnumerator<Wait?> ShowCues(Film film, HandsView scene)
    {
        foreach (var cue in new[] { Cue.Target, new(CueShape.Square, CueColor.Green), new(CueShape.Triangle, CueColor.Red), Cue.Target })
        {
            yield return Wait.Seconds(0.4);
            scene.Cue = cue;
            yield return Wait.Seconds(0.5);
            // Leaving a picture alone is also right, so both cases get the same mark below.
            if (cue == Cue.Target) yield return film.Press(scene.Button, MainKey);
            else yield return Wait.Seconds(1.2);
            scene.Cue = null;
            film.Field.ShowMark(AnswerResult.Correct);
            yield return Wait.Seconds(0.6);
            film.Field.HideMark();
        }
    }

    private IEnumerator<Wait?> ShowTracing(Film film)
    {
        var scene = new HandsView(film.Field, MainKey, ByTouch);
        scene.Button.Node.Active = false;
        yield return Wait.For(ShowFigure(film, scene));
        film.Field.ShowMark(AnswerResult.Correct);
        yield return Wait.Seconds(0.6);
    }

    /// <summary>The other hand follows the line.</summary>
    private static IEnumerator<Wait?> ShowFigure(Film film, HandsView scene)
    {
        const double speed = 0.45;
        var figure = Figure.All[0];
        scene.Board.Begin(figure);
        yield return Wait.Seconds(0.6);
        foreach (var (from, to) in figure.Paths[0].Zip(figure.Paths[0].Skip(1)))
        {
            var length = Vector2.Distance(from, to);
            // Moves 0.45 sides of the square in a second, so the house's first line, 0.7 long,
            // takes about 1.6 seconds.
            for (var way = 0.0; way < length; way += speed * Time.Delta)
            {
                Move(Vector2.Lerp(from, to, (float)way / length));
                yield return null;
            }
            // The loop stops short of the corner. Tracing gives no help at the end of a line, so
            // the figure is complete only if its last corner is reached exactly.
            Move(to);
        }

        void Move(Vector2 place)
        {
            scene.Board.Trace(place);
            film.Lead(scene.Board.Node.ToWorld(place * scene.Board.Node.Size));
        }
    }

    private IEnumerator<Wait?> ShowBoth(Film film)
    {
        var scene = new HandsView(film.Field, MainKey, ByTouch);
        yield return film.PointAt(scene.Button, MainKey);
        var tracing = film.Run(ShowFigure(film, scene));
        yield return Wait.For(ShowCues(film, scene));
        // Waits for the tracing too, in case it outlasts the pictures.
        yield return tracing;
    }
}
