/*
 * Runs a stage in which a rising rocket asks for a press and a falling one asks for none.
 * PlayTrials finds an order of targets and hands it to PlayEach, which calls PlayTrial for its
 * entries. PlayTrial lets Present show the symbol and wait, then reads the reaction from the view,
 * writes one log record and counts the judged result. The view comes from AddToScreen, which
 * therefore has to run before any trial. The tap counter is fed by the Guardian's event and read
 * by PlayTrial.
 */
using Quarl.Host;

namespace Halvard.Tovra.Rir;

/// <summary>
/// Symbols flash up. Where most are to be pressed for, that soon becomes a habit; how often somebody presses for the others tells how well
/// they hold back. Where few are, how many somebody misses tells how long they stay alert.
/// </summary>
public sealed class RirGame : BaseGame<UFOStageInfo>
{
    // In seconds.
    private const double GettingReady = 2;
    private const double SymbolTime = 0.1;

    private readonly TapCounter taps = new();
    private SymbolView view = null!;

    /// <inheritdoc cref="GameTitle"/>
    public static readonly GameTitle Names = new(
        "ZAZA", "TovraUfo", "ZAZA_IMPULSIVE", "Complete", [75000, 100000, 150000, 300000]);

    /// <summary>
    /// Only the type name and the star thresholds differ; the rest is copied from Names, so both
    /// kinds of stage keep the same title.
    /// </summary>
    private static readonly GameTitle SustainedNames = Names with { TypeName = "ZAZA_SUSTAINED", StarThresholds = [10000, 30000, 50000, 80000] };

    protected override GameTitle Title => StageInfo.HasRareTargets ? SustainedNames : Names;

    private protected override IEnumerable<(string Text, Func<Film, IEnumerator<Wait?>> Scenes)> Tutorial =>
        [("ZAZA_Tutorial", film => Show(film, true, false, true))];

    private protected override void AddTitlePicture(Node page)
    {
        var rocket = page.Row("Pictures", alignment: Align.Center).Sized(height: 400).Image(Pictures.Rocket);
        rocket.Tint = Theme.Accent;
        rocket.Node.Sized(320, 320);
    }

    private protected override void AddToScreen(PlayField field)
    {
        view = new(field, MainKey);
        Guardian.Watch(view.Button, MainKey);
        Guardian.Tapped += () => taps.Take(Session);
    }

    private protected override IEnumerator<Wait?> PlayTrials(string heading)
    {
        // The search begins before the instructions and is waited for after them; order.Result may
        // only be read once that wait is over.
        var order = TrialOrder.Find(numbers => TargetOrder.Find(StageInfo, numbers), TrialOrder.AnySeed);
        var instructions = IsPractice ? "ZAZA_InstructionImpulsivePractice" : "ZAZA_InstructionImpulsiveReal";
        yield return Instruct(heading, instructions, "Games_Play");
        yield return order;

        // Built from the number of targets, not of trials: 0.75 of 40 gives 30. The cast cuts off
        // a fraction.
        Score = new((int)((float)StageInfo.TargetFrequency * StageInfo.NumberOfTrials));
        taps.BeginTrial();
        yield return Wait.Shown(GettingReady);
        yield return Wait.For(PlayEach(order.Result, PlayTrial));
    }

    private protected override void Clear() => view.Hide();

    private IEnumerator<Wait?> PlayTrial(bool isTarget)
    {
        // Only a practice trial without a target uses the interval from the settings; the others
        // wait the usual time.
        var window = IsPractice && !isTarget ? StageInfo.NoGoPracticeResponseWindowIntervalMs : ResponseWindow.Usual;
        yield return ShowAfterPause(() => Present(isTarget, window));
        var reaction = view.Answers.Reaction;
        int? responseTime = reaction.Response is null ? null : (int)reaction.ReactionTime;
        Session.Write(PlayedSymbol.Record, new(isTarget, window, responseTime, taps.Needless, InterTrialInterval));
        // Comes after the record is written, because the record still has to read Needless for the
        // trial just played.
        taps.BeginTrial();
        // A spoiled trial counts as wrong whatever was pressed, though the log keeps its response
        // time.
        Count(Guardian.Spoiled ? AnswerResult.Wrong : Judge(isTarget, responseTime, window), responseTime, isTarget);
        yield return Wait.Shown(InterTrialInterval / 1000.0);
    }

    /// <summary>
    /// A press exactly at the end of the window is already outside it. With a window of 2100, a
    /// press at 2099 for a falling rocket is wrong, and one at 2100 is correct. No press is correct
    /// there too, since null &lt; window is false; for a target it is caught first as unanswered.
    /// </summary>
    private static AnswerResult Judge(bool isTarget, int? responseTime, int window) => (isTarget, responseTime) switch
    {
        (true, null) => AnswerResult.Unanswered,
        (true, var time) => time < window ? AnswerResult.Correct : AnswerResult.LateAnswer,
        (false, var time) => time < window ? AnswerResult.Wrong : AnswerResult.Correct,
    };

    private IEnumerator<Wait?> Present(bool isTarget, int window)
    {
        try
        {
            Guardian.BeginCue();
            view.Show(isTarget);
            yield return Ask(view.Answers, window, SymbolTime, view.Hide);
        }
        finally
        {
            // Hides the symbol even if the trial is broken off and its iterator disposed before
            // the wait ends.
            view.Hide();
        }
    }

    /// <summary>In the film the symbols stay longer, so that everybody sees what they ask for.</summary>
    private static IEnumerator<Wait?> Show(Film film, params bool[] symbols)
    {
        var view = new SymbolView(film.Field, MainKey);
        yield return film.PointAt(view.Button, MainKey);
        foreach (var rises in symbols)
        {
            yield return Wait.Seconds(0.5);
            view.Show(rises);
            yield return Wait.Seconds(0.5);
            // For a falling rocket the film waits without a press, and then shows the same mark
            // for a correct answer, so holding back is seen to be right.
            if (rises) yield return film.Press(view.Button, MainKey);
            else yield return Wait.Seconds(1.2);
            view.Hide();
            film.Field.ShowMark(AnswerResult.Correct);
            yield return Wait.Seconds(0.7);
            film.Field.HideMark();
        }
    }
}
