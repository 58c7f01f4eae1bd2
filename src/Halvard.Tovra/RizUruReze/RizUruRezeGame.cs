/*
 * Runs a stage in which a cue names the rule, shape or color, and a picture is then answered with
 * one of two buttons. PlayTrials finds the order and tells each trial what came before it, which
 * decides whether it is a switch and so which response window it gets. PlayTrial presents it,
 * judges the answer, adapts that window, writes the log and gives feedback. The press count is
 * shared: the Guardian's event raises it, and PlayTrial resets it once it is logged.
 */
using Quarl.Host;

namespace Halvard.Tovra.RizUruReze;

/// <summary>
/// A word says what counts, the shape or the color, and then a picture asks for an answer. How much longer it takes after the rule has
/// changed tells how easily somebody turns to another.
/// </summary>
public sealed class RizUruRezeGame : BaseGame<RizUruRezeStageInfo>
{
    private RuleView view = null!;
    private int taps;

    /// <inheritdoc cref="GameTitle"/>
    public static readonly GameTitle Names = new(
        "ZadiDaroro2", "TovraRizUruReze", "TASK_SWITCH_V2", "Successful", [15000, 20000, 30000, 50000]);

    protected override GameTitle Title => Names;

    /// <summary>
    /// The last film shows the orange moon twice under different rules: by shape it belongs to the
    /// right button, by color to the left. So the same picture changes its answer with the rule.
    /// </summary>
    private protected override IEnumerable<(string Text, Func<Film, IEnumerator<Wait?>> Scenes)> Tutorial =>
    [
        ("ZadiDaroro2_TutorialColor", film => Show(film, new(Rule.Color, Glyph.Sun, GlyphColor.Purple), new(Rule.Color, Glyph.Moon, GlyphColor.Orange))),
        ("ZadiDaroro2_TutorialShape", film => Show(film, new(Rule.Shape, Glyph.Sun, GlyphColor.Purple), new(Rule.Shape, Glyph.Moon, GlyphColor.Orange))),
        (
            "ZadiDaroro2_TutorialBoth",
            film => Show(
                film, new(Rule.Shape, Glyph.Moon, GlyphColor.Orange), new(Rule.Color, Glyph.Moon, GlyphColor.Orange),
                new(Rule.Shape, Glyph.Sun, GlyphColor.Purple))
        ),
    ];

    private protected override void AddTitlePicture(Node page)
    {
        var row = page.Row("Pictures", 2 * Theme.Gap, alignment: Align.Center).Sized(height: 400);
        row.Image(Pictures.Sun).Node.Sized(300, 300);
        row.Image(Pictures.Moon).Node.Sized(300, 300);
        row.GetAll<VectorImage>().First().Tint = RuleView.Orange;
        row.GetAll<VectorImage>().Last().Tint = RuleView.Purple;
    }

    private protected override void AddToScreen(PlayField field)
    {
        view = new(field);
        foreach (var side in Enum.GetValues<Side>()) Guardian.Watch(view.Answers.ButtonFor(side), RuleView.KeysFor(side));
        Guardian.Tapped += () =>
        {
            // Tests the count before raising it, so the first press since the last reset is noted
            // as a press and those after it as further ones.
            if (taps++ == 0) Session.NotePress();
            else Session.NoteFurtherPress();
        };
    }

    private protected override IEnumerator<Wait?> PlayTrials(string heading)
    {
        var order = TrialOrder.Find(numbers => RuleOrder.Find(StageInfo, numbers), RuleOrder.Seeds);
        var instructions = IsPractice ? "ZadiDaroro2_InstructionDescriptionPractice" : "ZadiDaroro2_InstructionDescription";
        yield return Instruct(heading, instructions, "Games_Play");
        yield return order;

        // A time measured in practice sets the first window, with an allowance on top. Practice
        // itself, or a game without such a time, starts from the usual window.
        var first = !IsPractice && PracticeTime is { } time ? time + ResponseWindow.Allowance : ResponseWindow.Usual;
        // Switches and stays adapt apart, so that answers to one kind do not move the time allowed
        // for the other.
        var (switches, stays) = (new ResponseWindow(first), new ResponseWindow(first));
        // The order also holds the trials with one rule only, so its length can exceed
        // NumberOfTrials.
        Score = new(order.Result.Length);
        taps = 0;
        yield return Wait.Shown(InterTrialInterval / 1000.0);
        RuleTrial? before = null;
        yield return Wait.For(PlayEach(order.Result, next =>
        {
            // One that comes again stands after another trial than at first.
            var trial = next.After(before);
            before = trial;
            return PlayTrial(trial, trial.IsSwitch ? switches : stays);
        }));
    }

    private protected override void Clear() => view.Clear();

    private IEnumerator<Wait?> PlayTrial(RuleTrial trial, ResponseWindow window)
    {
        yield return InOneGo(() => Present(trial, window));
        // The window's length is read before Adapt can change it, so the log tells what applied to
        // this trial.
        var (reaction, milliseconds) = (view.Answers.Reaction, window.Milliseconds);
        int? responseTime = reaction.Response is null ? null : (int)reaction.ReactionTime;
        var result = reaction.Response is { } answer ? window.Judge(answer == trial.Answer, reaction.ReactionTime) : AnswerResult.Unanswered;
        // Adapts to the answer as judged, before a spoiled trial is turned into a wrong one.
        // Practice leaves the window as it is.
        if (!IsPractice) window.Adapt(result);
        if (Guardian.Spoiled) result = AnswerResult.Wrong;

        // Drawn before the record is written, because the record names the pause that is only
        // waited for at the end.
        var pause = DrawPause();
        Session.Write(PlayedRuleTrial.Record, new(trial, milliseconds, reaction.Response, responseTime, taps, pause));
        // Presses during the feedback and the pause fall after this reset, so they count towards
        // the next trial.
        taps = 0;
        Count(result, responseTime);
        yield return Wait.For(GiveFeedback(result));
        yield return Wait.Shown(pause / 1000.0);
    }

    private IEnumerator<Wait?> Present(RuleTrial trial, ResponseWindow window)
    {
        try
        {
            Guardian.BeginCue();
            view.ShowCue(trial.Rule);
            yield return Wait.Shown(StageInfo.HintIntervalMs / 1000.0);
            view.ShowPicture(trial);
            // Asks only once the picture is up, so the cue's time is not part of the wait. It goes
            // on for LateAnswerTime beyond the window, so an answer after the window can still
            // arrive and be judged.
            yield return Ask(view.Answers, window.Milliseconds + LateAnswerTime);
        }
        finally
        {
            // Takes cue and picture away even when the trial is broken off during either wait.
            view.Clear();
        }
    }

    private static IEnumerator<Wait?> Show(Film film, params RuleTrial[] trials)
    {
        var view = new RuleView(film.Field);
        foreach (var side in Enum.GetValues<Side>()) film.PointAt(view.Answers.ButtonFor(side), RuleView.KeysFor(side)[0]);
        foreach (var trial in trials)
        {
            view.ShowCue(trial.Rule);
            view.Explain(trial.Rule);
            yield return Wait.Seconds(1.2);
            view.ShowPicture(trial);
            yield return Wait.Seconds(0.6);
            yield return film.Press(view.Answers.ButtonFor(trial.Answer), RuleView.KeysFor(trial.Answer)[0]);
            view.Clear();
            film.Field.ShowMark(AnswerResult.Correct);
            yield return Wait.Seconds(0.8);
            film.Field.HideMark();
        }
    }
}
