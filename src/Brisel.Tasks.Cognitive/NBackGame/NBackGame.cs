/*
 * Runs a game in levels: Play explains a level when it is new, lets PlayLevel show its gems, and
 * then moves up or down by the number of errors. PlayLevel asks for a tap on each gem and hands
 * the outcome to Take, which counts errors and gives the feedback. The fields level, errors and
 * chances carry the state between them. A lost level costs a chance, and the game ends when one is
 * lost with none left.
 */
using Brisel.Shell;
using Brisel.Stimuli;
using Quarl.Audio;
using Quarl.Data;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Cognitive;

/// <summary>
/// The n-back as a game. Gems appear one by one, each with its note, and those that are the same as n gems before go into the chest.
/// Who gets most of them right rises a level. It is for fun: nothing is written down.
/// </summary>
public sealed class NBackGame : TaskPanel<NBackGameStageInfo>
{
    private const int GemsForEachLevel = 12;
    private const int MostErrors = 3;
    private const int HighestLevel = 20;

    // In seconds.
    private const double GemTime = 2.5;
    /// <summary>
    /// Comes before each gem and once more after the last, so that its feedback can be seen before
    /// the banner.
    /// </summary>
    private const double PauseTime = 0.5;
    private const double BannerTime = 3;

    private const double SlowSpeed = 0.75;

    private static readonly string[] Gems = ["Ruby", "Emerald", "Sapphire", "Topaz", "Amethyst", "Diamond", "Opal", "Garnet"];

    private static readonly Setting SlowMode =
        Setting.Flag("SlowMode", "Gems: Slower").Protected.Explained("Gives players of the game in the hub a third more time for each gem.");

    private static readonly Setting ReplayLimit =
        (Setting.Number("SM_ReplayLimit", "Gems: Second Chances", 2).Protected with { Minimum = 0, Maximum = 100 })
            .Explained("How often a level may go wrong before the game is over.");

    private NBackPanel.ConfigurationOptions texts = null!;
    private IReadOnlyList<NBackStimulus> gems = [];
    private NBackGameView view = null!;
    private QuarlClipPlayer notes = null!;
    private QuarlClipPlayer feedback = null!;
    /// <summary>
    /// Stretches gems and pauses, but not the banner. In slow mode it is 1 / 0.75, so a gem lasts
    /// about 3.33 s in place of 2.5 s.
    /// </summary>
    private double pace;
    private int level = 1;
    private int errors;

    /// <summary>How often a level may still go wrong.</summary>
    private int chances;

    protected override QuitWords QuitWords => new(QuitWords.OnlyPlayed);

    public static IEnumerable<Setting> Settings => [SlowMode, ReplayLimit];

    protected override IEnumerator<Wait?> Play()
    {
        // The settings are declared before SlowMode and ReplayLimit are read below.
        SettingsStore.Declare(Settings);
        texts = BatteryManager.GetConfiguration<NBackPanel.ConfigurationOptions>();
        pace = SlowMode.IsOn ? 1 / SlowSpeed : 1;
        (notes, feedback) = (Node.Add<QuarlClipPlayer>(), Node.Add<QuarlClipPlayer>());
        // The place in the list picks the note, so each gem keeps its own, and trials refer to
        // gems by the same index.
        gems = [.. Gems.Select((name, i) => new NBackStimulus(name, NBackStimuli.LoadPicture(name), FeedbackSounds.HarmonicComplex(i, NoteProgression.Scale, 2, 2)))];
        view = new(Room, texts.NBackPauseButtonText, () => Run(Ask(ModalDialog.Mode.Accept, "Pause", "The gems wait until you are back.")));

        var slides = new NBackSlides(texts, NearTransferSet.Animals, gems);
        chances = ReplayLimit.ReadNumber();
        var highest = 0;
        while (true)
        {
            // Only a level above all those played so far is explained, so falling back and rising
            // again shows no slide twice. A level without an example starts at once.
            if (level > highest && slides.Example(level) is { } slide)
            {
                yield return Explain(slide.Title, slide.Text, texts.NBackNextSlideButtonText, slide.AddRest);
            }
            highest = Math.Max(highest, level);
            yield return Wait.For(PlayLevel());

            var rises = errors < MostErrors;
            // Chances are compared first and lowered after, and only when the level was lost. With
            // a limit of 2, the third lost level ends the game; with 0, the first does.
            if (!rises && chances-- == 0) break;
            var before = level;
            // Losing level 1 repeats it, and so does winning level 20. There is no win that ends
            // the game: at the top it goes on until the chances are used up.
            level = Math.Clamp(level + (rises ? 1 : -1), 1, HighestLevel);
            yield return Wait.For(ShowBanner(before));
        }

        yield return Conclude(
            "", texts.NBackFinishedSessionText.Replace("{A}", $"{highest}"), texts.NBackExitButtonText,
            page => page.AddHelp(texts.GetHelpLine(nameof(texts.NBackExitButtonText))));
    }

    private IEnumerator<Wait?> PlayLevel()
    {
        // The view gets one more than the chances, as the current try counts too: with 2 left it
        // shows 3.
        errors = 0;
        (view.Level, view.Chances) = (level, chances + 1);
        foreach (var trial in NBackBlock.Construct(level, GemsForEachLevel, gems.Count))
        {
            yield return Wait.Shown(PauseTime * pace);
            var stimulus = gems[trial.Stimulus];
            var gem = view.Show(stimulus.Picture);
            notes.PlayAnew(stimulus.Sound!);
            // Waits for a tap or for the time to run out. Without a tap the response is null,
            // which Take reads as not tapped.
            yield return view.Answers.Ask(GemTime * pace);
            Take(gem, isTarget: trial.Type == StimulusType.Target, tapped: view.Answers.Reaction.Response is not null);
        }
        yield return Wait.Shown(PauseTime * pace);
    }

    /// <summary>
    /// A missed target and a needless tap weigh the same, and the third such error loses the level.
    /// Leaving a gem that is no target alone is right, but gets no sound, so that only a catch is
    /// celebrated.
    /// </summary>
    private void Take(NBackGem gem, bool isTarget, bool tapped)
    {
        if (isTarget && tapped)
        {
            view.Collect(gem);
            feedback.PlayStream(FeedbackSounds.TwoToneSuccess());
        }
        else if (isTarget || tapped)
        {
            errors++;
            gem.CollectUnsuccessfully();
            feedback.PlayStream(FeedbackSounds.TwoToneFailure());
        }
        else
        {
            gem.CollectNeutral();
        }
    }

    /// <summary>Says where it goes on. What was seen before doesn't count any more.</summary>
    private IEnumerator<Wait?> ShowBanner(int before)
    {
        if (level > before) feedback.PlayStream(FeedbackSounds.LevelCompleteFanfare());
        var direction = level > before ? texts.NBackFinishedButtonTextUp : texts.NBackFinishedButtonTextDown;
        // The level is unchanged at either end of the range. Then "Up" or "Down" would be untrue,
        // so only the number is shown.
        view.Banner = level == before
            ? $"N-Level = {level}"
            : texts.NBackFinishedButtonText.Replace("{L}", direction).Replace("{N}", $"{level}");
        yield return Wait.Shown(BannerTime);
        view.Banner = "";
    }
}
