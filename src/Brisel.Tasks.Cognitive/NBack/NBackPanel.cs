/*
 * Runs the whole n-back as nested coroutines. Play loads the stimuli, then repeats for each block:
 * explain the level if it is new, play the block, report it, and let NBackLevels decide what
 * follows. PlayBlock has the trials made, waits through the break, and alternates an empty screen
 * with one stimulus at a time. Judge counts answers in the shared score, which Play reads once the
 * block is over.
 */
using Brisel.Shell;
using Brisel.Stimuli;
using Quarl.Audio;
using Quarl.Host;
using Quarl.Parameters;
using Quarl.Utility;

namespace Brisel.Tasks.Cognitive;

/// <summary>
/// Pictures or sounds come one by one, and whatever is the same as n places before is to be tapped. With every block n grows, until
/// there are too many errors. That shows how much somebody can keep in mind while new things come in.
/// </summary>
public sealed partial class NBackPanel : TaskPanel<NBackStageInfo>
{
    // In seconds.
    private const double StimulusTime = 2.5;
    private const double NeutralTime = 0.3;
    /// <summary>
    /// Both empty parts take 0.3 + 0.2 = 0.5 seconds, so one trial lasts 3 seconds with its
    /// stimulus, or 4.5 in slow mode.
    /// </summary>
    private const double ClearFeedbackTime = 0.2;
    private const int BreakTime = 15;

    private const double SlowMode = 1.5;

    private readonly IQuarlStream success = FeedbackSounds.TwoToneSuccess();
    private readonly IQuarlStream failure = FeedbackSounds.TwoToneFailure();
    private ConfigurationOptions texts = null!;
    private IReadOnlyList<NBackStimulus> stimuli = [];
    private NBackLevels levels = null!;
    /// <summary>
    /// Replaced whenever a block is begun, so what was counted in an interrupted attempt is gone.
    /// </summary>
    private NBackScore score = null!;
    private NBackView view = null!;
    private NBackLog log = null!;
    private QuarlClipPlayer player = null!;
    private QuarlClipPlayer feedback = null!;
    private bool breakEnded;

    /// <summary>Whether no break has run out by itself yet.</summary>
    private bool firstRun = true;

    /// <summary>
    /// Stretches the stimuli and the empty screen between them, but not the break.
    /// </summary>
    private double Pace => StageInfo.EnableSlowMode ? SlowMode : 1;

    protected override IEnumerator<Wait?> Play()
    {
        texts = BatteryManager.GetConfiguration<ConfigurationOptions>();
        QuitButton.SetText(texts.NBackExitButtonText);
        (player, feedback) = (Node.Add<QuarlClipPlayer>(), Node.Add<QuarlClipPlayer>());
        // Has to be over before anything else is built: the slides draw the stimuli, and a block
        // needs their number.
        yield return Wait.For(LoadStimuli());
        levels = new(StageInfo);
        log = new(StageInfo, ScriptContext);
        view = new(Room, () => breakEnded = true);

        var slides = new NBackSlides(texts, StageInfo.StimSet, stimuli);
        for (var block = 0; !levels.IsDone;)
        {
            foreach (var slide in slides.TakeFor(levels.Level))
            {
                yield return Explain(slide.Title, slide.Text, texts.NBackNextSlideButtonText, slide.AddRest);
            }
            var attempt = 0;
            // The attempt goes up each time the function is called, so a block begun anew keeps
            // its number but gets another attempt.
            yield return InOneGo(() => PlayBlock(block, attempt++));
            // Without targets and without taps there is nothing to report, as with a practice
            // batch of 0 trials. The next block then takes the same number, but EndBlock still
            // moves on.
            if (score.Hits + score.Errors > 0)
            {
                StageInfo.NotifyStats(levels, score);
                HandOver();
                log.LogBlock(levels, score);
                block++;
            }
            // Comes last, because it changes level and practice, and the reports above must see
            // them as they were during the block.
            levels.EndBlock(score.Errors);
        }

        yield return Conclude(
            "", StageInfo.ShowScore ? texts.NBackFinishedSessionText.Replace("{A}", $"{levels.Level}") : texts.NBackFinishedSessionTextNoScore,
            texts.NBackExitButtonText, page => page.AddHelp(texts.GetHelpLine(nameof(texts.NBackExitButtonText))));
    }

    protected override void OnPaused()
    {
        player.Stop();
        feedback.Stop();
    }

    /// <summary>The battery goes on.</summary>
    protected override void Quit() => BatteryManager.SkipStage();

    private IEnumerator<Wait?> LoadStimuli()
    {
        var loading = NBackStimuli.Load(StageInfo.StimSet, StageInfo.AudioSoundLevel);
        yield return loading;
        stimuli = loading.Result;
        if (stimuli.Count == 0) throw new InvalidOperationException("None of the letters has a recording.");
        if (StageInfo.StimSet.IsAudio()) yield return Wait.For(AwaitSound());
    }

    /// <summary>Whoever is interrupted in a block has lost what they had in mind, and gets another one.</summary>
    private IEnumerator<Wait?> PlayBlock(int number, int attempt)
    {
        score = new(number);
        view.Level = levels.Level;
        // Drawn afresh for each attempt. At level 2 with 20 trials the list has 22 entries, the
        // first two having nothing to be compared with.
        var trials = NBackBlock.Construct(levels.Level, levels.Trials, stimuli.Count);
        try
        {
            yield return QuickPresses.Without(Room, Wait.For(TakeBreak()), isComment: false);
            view.ClearShading();
            for (var i = 0; i < trials.Count; i++)
            {
                // Taken before the empty screen, so it marks the end of the item before or of the
                // break.
                var expireTime = Epoch.Time;
                yield return Wait.For(ShowNothing());
                yield return Wait.For(Present(i, attempt, trials[i], expireTime));
            }
            // Gives the feedback on the last answer the same time as all others.
            yield return Wait.For(ShowNothing());
        }
        finally
        {
            // Also runs when the block is abandoned halfway and its iterator disposed of.
            view.Hide();
        }
    }

    private IEnumerator<Wait?> TakeBreak()
    {
        // Without this, the press that ended the last break would end this one at once.
        breakEnded = false;
        var end = Time.Now + BreakTime;
        while (!breakEnded && Time.Now < end)
        {
            // Whole seconds, cut off and kept from 1 to 14: the break begins with 14 rather than
            // 15, and 0.4 seconds left still show as 1.
            var seconds = Math.Clamp((int)(end - Time.Now), 1, BreakTime - 1);
            view.ShowBreak(BreakText.Replace("{R}", $"{seconds}").Replace("{A}", $"{levels.Level}"));
            yield return Wait.NextFrame;
        }
        // A break ended by a press leaves the first texts in use for the next one.
        if (!breakEnded) firstRun = false;
    }

    private string BreakText => (firstRun, levels.IsPractice) switch
    {
        (true, true) => texts.NBackFinishedTutorialText,
        (true, false) => texts.NBackFinishedFirstRunText,
        (false, true) => texts.NBackFinishedDefaultText,
        (false, false) => texts.NBackFinishedText,
    };

    /// <summary>What was said about the last answer stays for the first part of it.</summary>
    private IEnumerator<Wait?> ShowNothing()
    {
        view.ShowNeutral();
        yield return Wait.Shown(NeutralTime * Pace);
        view.ClearShading();
        yield return Wait.Shown(ClearFeedbackTime * Pace);
    }

    private IEnumerator<Wait?> Present(int number, int attempt, NBackTrial trial, double expireTime)
    {
        var stimulus = stimuli[trial.Stimulus];
        view.Present(stimulus);
        if (stimulus.Sound is { } sound) player.PlayAnew(sound);
        yield return view.Answers.Ask(StimulusTime * Pace);
        var reaction = view.Answers.Reaction;
        // Judged before the rest of the time is waited out, so that feedback follows the tap
        // directly.
        Judge(trial.Type, tapped: reaction.Response is not null);
        if (reaction.Response is not null) yield return reaction.After(StimulusTime * Pace);
        if (NeedsSound && !WasSpokenWhole(player)) yield break;

        // For sounds the player's own onset is used when it is known; otherwise the time comes
        // from the reaction.
        log.LogTrial(new(
            score.Block, attempt, levels.IsPractice, number, levels.Level, trial.Type, stimulus, reaction.Response is not null,
            double.IsFinite(player.Onset) ? player.Onset : reaction.PresentationTime, reaction.ResponseTime, expireTime));
    }

    private void Judge(StimulusType type, bool tapped)
    {
        var isTarget = type == StimulusType.Target;
        // Rightly leaving something alone is neither counted nor answered with colour or sound.
        // The other three cases are: a tapped target, a tap elsewhere, and a missed target.
        if (!tapped && !isTarget) return;
        if (tapped && isTarget) score.Hits++;
        else if (tapped) score.FalseAlarms++;
        else score.Misses++;
        view.Shade(tapped && isTarget);
        feedback.PlayAnew(tapped && isTarget ? success : failure);
    }
}
