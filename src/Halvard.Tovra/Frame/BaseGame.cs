using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Stimuli;
using Quarl.Audio;
using Quarl.DataStructures.Generic;
using Quarl.Host;
using static Halvard.Tovra.GameTexts;

namespace Halvard.Tovra;

/// <summary>
/// The base of the games: a tutorial, a practice until it is understood, the game itself, and the score. A game says what its tutorial
/// shows, and plays the trials of one section.
/// </summary>
public abstract class BaseGame<TStage> : TaskPanel<TStage> where TStage : GeneralBatteryStageInfo, IGameStageInfo
{
    // In milliseconds.
    private protected const int InterTrialInterval = 800;
    private protected const int FeedbackTime = 200;

    /// <summary>How long a late answer is waited for.</summary>
    private protected const int LateAnswerTime = 1000;

    /// <summary>Nobody sees and answers so fast. Whoever presses earlier has guessed.</summary>
    private const int FastestAnswer = 150;

    /// <summary>How often a trial comes again. Whoever spoils it each time would never get to the end.</summary>
    private const int MostRepeats = 2;

    /// <summary>The pause before a trial grows by some of these steps.</summary>
    private const int PauseStep = 100;

    /// <summary>In dB. They are heard after each trial, and not only now and then.</summary>
    private const double SofterBy = 20;

    /// <summary>So many seconds of a film everybody sees.</summary>
    private const double LeastFilmTime = 2;

    private readonly Dictionary<AnswerResult, IQuarlStream> sounds = [];
    private readonly GuideVoice voice = new();
    private QuarlClipPlayer player = null!;
    private FrameRate frameRate = null!;
    private DepletableBag<int> delays = null!;
    private bool practiceEnded;
    private bool practicePassed;
    private SkipTutorialBtn? skipButton;
    private bool comesAgain;

    /// <summary>Whether the game is played, and its record waits for a last answer.</summary>
    private bool isAskingForFinger;

    protected override QuitWords QuitWords => new(Say("Games_StopKept"))
    {
        Title = Say("Games_StopTitle"),
        Question = "",
        GoOn = Say("Games_GoOn"),
        Stop = Say("Games_Stop"),
    };

    protected override AbsenceWords AbsenceWords => new()
    {
        Title = Say("Games_Waited"),
        Hidden = Say("Games_WaitedHidden"),
        StoodStill = Say("Games_WaitedStill"),
        GoOn = Say("Games_GoOn"),
    };

    protected abstract GameTitle Title { get; }

    /// <summary>The pages of the tutorial: the key of each text, and the film below it.</summary>
    private protected abstract IEnumerable<(string Text, Func<Film, IEnumerator<Wait?>> Scenes)> Tutorial { get; }

    /// <summary>Whether somebody has begun with a finger, and not with keys or the mouse.</summary>
    private protected bool ByTouch { get; private set; }

    /// <summary>The key below the hand that somebody writes with.</summary>
    private protected static Key MainKey => WritingHand.IsLeft ? Key.F : Key.J;

    private protected bool IsPractice { get; private set; }

    private protected GameScreen Screen { get; private set; } = null!;

    private protected FairPlayGuardian Guardian { get; private set; } = null!;

    private protected GameSession Session { get; private set; } = null!;

    private protected PracticeTally Tally { get; set; } = new();

    private protected ScoreTracker Score { get; set; } = new(0);

    /// <summary>How long an answer took in practice, in milliseconds; null when there was none.</summary>
    private protected int? PracticeTime { get; private set; }

    protected sealed override IEnumerator<Wait?> Play()
    {
        QuitButton.SetText(Say("Games_Quit"));
        // The usual colour would vanish on the land.
        ContinueButton.Colors = ControlColors.Of(PlayField.Gold);
        ContinueButton.TextColors = ContinueButton.TextColors with { Normal = Theme.Text, Hovered = Theme.Text, Pressed = Theme.Text };
        Node.Add("Backdrop").Fill().Add(new PageBackdrop(Page));
        var touches = false;
        ContinueButton.Pressed += press => touches = press.Pointer >= 0;
        if (MapVisit.Knows(Title))
        {
            skipButton = Node.Add(new SkipTutorialBtn { Skip = Continue });
            skipButton.Button.Pressed += press => touches = press.Pointer >= 0;
        }
        Node.Add(voice);
        yield return Instruct(Say(Title.NameKey), "Games_Welcome", "Games_Start", AddTitlePicture);
        ByTouch = touches;
        Prepare();

        yield return Wait.For(ShowTutorial());
        if (StageInfo.EnablePractice) yield return Wait.For(Practise());
        yield return Wait.For(PlaySection("Games_ReadyToTest"));
        if (GlobalConfig.ShowScore || GlobalConfig.ShowStars) yield return ShowScore();
    }

    /// <summary>Puts on the screen what the game needs besides the field.</summary>
    private protected abstract void AddToScreen(PlayField field);

    /// <summary>Plays the trials of a practice, or of the game itself.</summary>
    /// <param name="heading">Stands above the first page of instructions.</param>
    private protected abstract IEnumerator<Wait?> PlayTrials(string heading);

    private protected abstract void AddTitlePicture(Node page);

    /// <summary>Takes away what a section that was broken off has left on the screen.</summary>
    private protected abstract void Clear();

    /// <summary>A text for this player: for their way to play, and for their hands.</summary>
    private protected string Tell(string key) => Say(key, ByTouch, new
    {
        Key = MainKey,
        Hand = Say(WritingHand.IsLeft ? "General_Left" : "General_Right"),
        OtherHand = Say(WritingHand.IsLeft ? "General_Right" : "General_Left"),
    });

    /// <summary>Explains something to read, and says it aloud.</summary>
    /// <param name="text">The text's key, as that of the button.</param>
    /// <inheritdoc cref="TaskPanel{TStage}.Explain"/>
    private protected Wait Instruct(string heading, string text, string button, Action<Node>? addMore = null, double leastSeconds = 0)
    {
        return Wait.For(Steps());

        IEnumerator<Wait?> Steps()
        {
            Speak(text);
            yield return Explain(heading, Tell(text), Say(button), addMore, leastSeconds);
            voice.Stop();
        }
    }

    /// <summary>
    /// Plays trials one after the other. One that was spoiled comes again at the end, unless it was for practice or has come often enough.
    /// </summary>
    private protected IEnumerator<Wait?> PlayEach<T>(T[] order, Func<T, IEnumerator<Wait?>> play)
    {
        List<(T Trial, int Repeats)> trials = [.. order.Select(trial => (trial, 0))];
        for (var i = 0; i < trials.Count; i++)
        {
            var (trial, repeats) = trials[i];
            MeasureFrameRate();
            Guardian.Spoiled = false;
            comesAgain = !IsPractice && repeats < MostRepeats;
            yield return Wait.For(play(trial));
            if (Guardian.Spoiled && comesAgain) trials.Add((trial, repeats + 1));
            Screen.Progress = (i + 1.0) / trials.Count;
        }
        if (IsPractice) PracticeTime = Tally.MedianTime;
    }

    /// <summary>
    /// Shows in one go what a trial asks about. Whoever was interrupted has the pause again before it comes anew: what flashes up at once
    /// nobody sees who has just come back.
    /// </summary>
    private protected Wait ShowAfterPause(Func<IEnumerator<Wait?>> present)
    {
        var isBack = false;
        return InOneGo(Steps);

        IEnumerator<Wait?> Steps()
        {
            if (isBack) yield return Wait.Shown(InterTrialInterval / 1000.0);
            isBack = true;
            yield return Wait.For(present());
        }
    }

    /// <summary>Begins to measure anew how many pictures the device draws, for the next record.</summary>
    private protected void MeasureFrameRate() => frameRate.Restart();

    /// <summary>Asks about what has just been put on the screen, until there is an answer or something has spoiled the trial.</summary>
    /// <inheritdoc cref="Answers{T}.Ask"/>
    private protected Wait Ask<T>(
        Answers<T> answers, int milliseconds, double cueSeconds = double.PositiveInfinity, Action? hideCue = null) where T : struct
    {
        return Wait.For(Steps());

        IEnumerator<Wait?> Steps()
        {
            var asking = Run(Only(answers.Ask(milliseconds / 1000.0, cueSeconds, hideCue)));
            try
            {
                yield return new Onset();
                Guardian.BeginTrial();
                yield return Wait.Until(() => asking.Ended || Guardian.Spoiled);
                if (answers.Reaction.Response is not null) Guardian.Judge(isTooEarly: answers.Reaction.ReactionTime < FastestAnswer);
            }
            finally
            {
                asking.Stop();
                Guardian.EndTrial();
                Session.Spoiled = !Guardian.Spoiled ? "" : comesAgain ? "Repeated" : "Kept";
            }
        }

        static IEnumerator<Wait?> Only(Wait wait)
        {
            yield return wait;
        }
    }

    /// <summary>Counts a trial, and shows what it has brought.</summary>
    /// <param name="responseTime">In milliseconds; null if nothing was pressed.</param>
    private protected void Count(AnswerResult result, int? responseTime, bool isTarget = true)
    {
        if (IsPractice) Tally.Add(result, responseTime, isTarget);
        Screen.ShowPoints(Score.Count(result, responseTime ?? 0, isTarget), Score);
    }

    /// <summary>Counts something that was done right beside the trials.</summary>
    private protected void CountApart()
    {
        Screen.ShowPoints(Score.CountApart(), Score);
        player.PlayAnew(sounds[AnswerResult.Correct]);
    }

    /// <summary>Says on the board how it went, and with a sound.</summary>
    private protected IEnumerator<Wait?> GiveFeedback(AnswerResult result)
    {
        Screen.Field.ShowMark(result);
        player.PlayAnew(sounds[result]);
        yield return Wait.Shown(FeedbackTime / 1000.0);
        Screen.Field.HideMark();
    }

    /// <summary>The time before the next trial, in milliseconds. It varies, so that nobody falls into a rhythm.</summary>
    private protected int DrawPause() => InterTrialInterval + delays.PopNext();

    private void Prepare()
    {
        Guardian = Room.Add(new FairPlayGuardian { Warn = key => Run(Warn(key)) });
        frameRate = Room.Add<FrameRate>();
        Room.Add<GameMusic>();
        player = Node.Add<QuarlClipPlayer>();
        sounds[AnswerResult.Correct] = FeedbackSounds.TwoToneSuccess(SofterBy);
        sounds[AnswerResult.LateAnswer] = FeedbackSounds.KeyTap();
        sounds[AnswerResult.Wrong] = sounds[AnswerResult.Unanswered] = FeedbackSounds.TwoToneFailure(SofterBy);
        Screen = new(Room, showsKeys: !ByTouch, GlobalConfig.ShowScore, () => practiceEnded = true);
        AddToScreen(Screen.Field);
        if (MapVisit.ShowsStats) Node.Add(new ActionButtonDebugMessage(Guardian));
    }

    private IEnumerator<Wait?> Warn(string key)
    {
        Speak(key);
        yield return Wait.For(Ask(ModalDialog.Mode.Accept, Say(Title.NameKey), Tell(key)));
        voice.Stop();
    }

    /// <summary>Texts that name keys or hands have a recording for either writing hand.</summary>
    private void Speak(string key)
    {
        var hand = WritingHand.IsLeft ? "_Left" : "_Right";
        string[] names = ByTouch ? [key + OnTouch, key] : [key];
        voice.Say([.. names.SelectMany(name => new[] { name + hand, name })]);
    }

    private IEnumerator<Wait?> ShowTutorial()
    {
        foreach (var (text, scenes) in Tutorial)
        {
            if (skipButton is { IsSkipped: true }) break;
            yield return Instruct(Say(Title.NameKey), text, "Games_Next", page => Film.AddTo(page, ByTouch, scenes), LeastFilmTime);
        }
        skipButton?.Hide();
    }

    /// <summary>Whoever fails gets another practice, then the tutorial again and a last one.</summary>
    private IEnumerator<Wait?> Practise()
    {
        yield return Wait.For(PlaySection("Games_Practice", isPractice: true));
        if (practicePassed || practiceEnded) yield break;
        yield return Wait.For(PlaySection("Games_PracticeAgain", isPractice: true));
        if (practicePassed || practiceEnded) yield break;
        skipButton?.Show();
        yield return Instruct(Say(Title.NameKey), "Games_InstructionsReminder", "Games_Next");
        yield return Wait.For(ShowTutorial());
        yield return Wait.For(PlaySection("Games_Practice", isPractice: true));
    }

    private IEnumerator<Wait?> PlaySection(string heading, bool isPractice = false)
    {
        (IsPractice, practiceEnded) = (isPractice, false);
        if (isPractice) Tally = new();
        delays = new([0, PauseStep, 2 * PauseStep, 3 * PauseStep, 4 * PauseStep], autoRefill: true);
        Session = new(
            Title, isPractice, StageInfo.Serialize(), ScriptContext.Serialize(), frameRate,
            SessionRecord.Begin(Title, DescribeSettings(), StageInfo.CreateDetails(), Screen.Field, isPractice, ByTouch));
        Screen.Begin(isPractice);

        var trials = Run(PlayTrials(Say(heading)));
        try
        {
            yield return Wait.Until(() => trials.Ended || practiceEnded);
            if (trials.Ended) yield return trials;
            trials.Stop();
            Screen.Field.HideMark();
            Clear();
            if (isPractice)
            {
                practicePassed = Tally.IsPassed && !practiceEnded;
            }
            else
            {
                MapVisit.Finish(Title, Score.Total);
                isAskingForFinger = ByTouch && MapVisit.AsksForFinger;
                if (isAskingForFinger) yield return AskForFinger();
                isAskingForFinger = false;
            }
            FinishSession();
        }
        finally
        {
            trials.Stop();
            Session.BreakOff();
        }
    }

    protected sealed override void WriteResults()
    {
        if (isAskingForFinger) FinishSession();
    }

    private void FinishSession() => Session.Finish(isComplete: !practiceEnded, practicePassed, Score.Total);

    /// <summary>What evaluations of sessions want to know of the settings, also of those that are the same for everybody.</summary>
    private JsonObject DescribeSettings()
    {
        var settings = new JsonObject
        {
            ["TrialsUsingAllRules"] = true,
            ["key"] = GameSession.KeyOf(IsPractice),
            ["interTrialIntervalVariation"] = PauseStep,
            ["responseWindowInterval"] = ResponseWindow.Usual,
            ["minStartResponseWI"] = ResponseWindow.Allowance,
            ["minimumResponseTimeWindow"] = ResponseWindow.Shortest,
            ["interTrialInterval"] = InterTrialInterval,
            ["trialResultInterval"] = FeedbackTime,
            ["correctStepFactor"] = ResponseWindow.StepAfterCorrect,
            ["incorrectStepFactor"] = ResponseWindow.StepAfterOthers,
        };
        foreach (var (name, value) in StageInfo.Describe()) settings[name] = value?.DeepClone();
        return settings;
    }

    private Wait AskForFinger()
    {
        ContinueButton.Node.Active = false;
        return Explain(Say("Games_WhichFinger"), "", "", page => DigitSelfReport.AddTo(page, finger =>
        {
            Session.FingerUsed = finger;
            ContinueButton.Node.Active = true;
            Continue();
        }));
    }

    private Wait ShowScore()
    {
        var stars = Stars.For(Score.Total, Title);
        var message = stars > 2 ? "Games_ScoreMessage" : "Games_ScoreMessageLow";
        Speak(message);
        return Conclude(
            Say(message),
            GlobalConfig.ShowScore ? Say(Score.Total < 0 ? "Games_ScoreBelowZero" : "Games_Score", new { Score = Write(Score.Total) }) : "",
            Say("Games_Continue"), page =>
            {
                if (GlobalConfig.ShowStars) StarsRow.AddTo(page, stars);
            });
    }
}
