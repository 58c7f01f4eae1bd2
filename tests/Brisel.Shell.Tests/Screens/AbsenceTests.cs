/*
 * Plays a small task of three trials and leaves it at pages, a question, sounds, answers and
 * rests. PlayUntil goes through the task up to a given text, Leave or LoseSound disturbs it, and
 * the task's log and the battery's record then tell what happened. The panel notes "new" or "away"
 * for each start of a trial, so a trial that was broken off and repeated reads "new away"; a
 * number after a text is the count of interruptions in that record. Settings of the stage can
 * lengthen its first page or make its end fail.
 */
using Brisel.Testing;
using Quarl.Audio;
using Quarl.Audio.Synthesis;
using Quarl.Data;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Shell.Tests;

/// <summary>Interrupts a small task everywhere, and in every way.</summary>
public sealed class AbsenceTests : ScreensHost
{
    /// <summary>In seconds. Nobody gets so long for an answer.</summary>
    private const double Absence = 20;

    private static readonly StageKind Kind = StageKind.Of<RecallStageInfo, RecallPanel>();

    /// <summary>
    /// Kinds are offered once for the process, while the windows belong to a host and are
    /// registered again for each test.
    /// </summary>
    static AbsenceTests() => StageKinds.Offer(Kind);

    public AbsenceTests()
    {
        StageKinds.RegisterWindows(host.Scenes, Kind);
        Administrator.Unlock();
    }

    /// <summary>
    /// Question presses Quit, Minimised and Asleep take the window or the device away, StoodStill
    /// halts the host for a while, and Unheard takes away the headphones.
    /// </summary>
    public enum Way { Question, Minimised, Asleep, StoodStill, Unheard }

    /// <param name="place">What is on the screen when somebody leaves.</param>
    /// <param name="trials">What each trial heard whenever it began, and how often its record says that it was interrupted.</param>
    [Theory]
    [InlineData("Read this", "new, new, new")]
    [InlineData("Are you ready?", "new, new, new")]
    [InlineData("Look 2", "new, new away 1, new")]
    [InlineData("Recall 2", "new, new away 1, new")]
    [InlineData("Rest 2", "new, new, away")]
    [InlineData("Listen 2", "new, new, away")]
    [InlineData("Thank you", "new, new, new")]
    public void Whoever_was_away_gets_what_they_missed_and_the_logs_say_so(string place, string trials)
    {
        var (isPage, isQuestion) = (place is "Read this" or "Thank you", place == "Are you ready?");
        foreach (var way in Enum.GetValues<Way>())
        {
            // Pages make no sound, nobody can quit what is over, and one question waits for the other.
            if (way == Way.Unheard && (isPage || isQuestion) || way == Way.Question && (isQuestion || place == "Thank you")) continue;
            Play(new RecallStageInfo(), new InstructionsStageInfo("After", ""));
            PlayUntil(place);
            Leave(way);
            // Twenty seconds are more than the five allowed for an answer. If time ran on during
            // the absence, the trial would end as "unanswered", which no expected text contains.
            host.Run(Absence);
            // A page needs nobody to say that they are back.
            Assert.Equal(isPage && way != Way.Question, !ModalDialog.IsShown);
            // The room is hidden while the trials are held back but stays in the tree, so "Now" is
            // still found there. On pages and at the question it isn't.
            if (!isPage) Assert.Equal(isQuestion, IsSeen);
            Assert.Equal(isPage || isQuestion, !host.Shows("Now"));
            if (ModalDialog.IsShown) host.PressKey(Key.Enter);
            Assert.False(ModalDialog.IsShown);
            PlayUntil("After");
            Press("Continue");
            Assert.Equal($"{way}: {trials}, results, closed", $"{way}: {Told()}");
            Assert.Equal($"{way}: 1", $"{way}: {BatteryLog()[0]!["Interruptions"]}");
        }
        Assert.Empty(host.Problems);
    }

    /// <param name="place">What is on the screen when somebody leaves for good; nothing while the window still appears.</param>
    [Theory]
    [InlineData("", "")]
    [InlineData("Read this", "closed, results")]
    [InlineData("Recall 2", "new, closed 1, results")]
    [InlineData("Rest 2", "new, new, closed 1, results")]
    [InlineData("Thank you", "new, new, new, results, closed")]
    public void Whoever_leaves_keeps_what_they_have_done_and_the_next_one_can_begin(string place, string told)
    {
        var isDone = place == "Thank you";
        BatteryManager.RunBattery(new BatteryInfo("Tried", new RecallStageInfo()));
        // Quit is there before the first page. Whoever leaves at this point leaves no log of the
        // task, so Told gives an empty text.
        host.RunUntil(() => host.Shows("Quit"));
        // Its first page isn't there yet, and no empty one either.
        Assert.False(host.Shows("Continue"));
        if (place != "") PlayUntil(place);
        // A glimpse must last exactly as long as it should, also on a fast display. A page needs no such pace.
        Assert.Equal(place is "Recall 2" or "Rest 2", host.Engine.Display.EveryRefresh);
        Assert.Equal(!isDone, host.Shows("Quit"));
        if (isDone || place == "")
        {
            BatteryManager.AbortBattery();
        }
        else
        {
            // Quitting during the trials counts as an interruption, which is why "closed" carries
            // the 1 in "new, closed 1, results". The second trial was unfinished and has no
            // record.
            host.Press("Quit");
            host.PressAfter(Absence, "Yes, quit");
        }
        host.Run(0.5);
        Assert.False(host.Engine.Display.EveryRefresh);
        Assert.Equal(told, Told());
        var record = BatteryLog()[0]!;
        // The stage's output is recorded when the task is done: 3 sounds and no mark. Whoever left
        // has the mark and no count.
        Assert.Equal(isDone ? (null, 3) : (true, null), ((bool?)record["IsInterrupted"], (int?)record["SoundsHeard"]));

        Play(new RecallStageInfo(), new InstructionsStageInfo("After", ""));
        PlayUntil("After");
        Assert.Empty(host.Problems);
    }

    [Fact]
    public void Whoever_leaves_keeps_what_they_have_done_although_the_task_fails_to_end()
    {
        Play(new RecallStageInfo { FailsToEnd = true });
        PlayUntil("Recall 2");
        BatteryManager.AbortBattery();
        // Close writes "closed" and then throws, and the results are written all the same; the
        // failure is reported once.
        Assert.Equal("new, closed, results", Told());
        Assert.Single(host.Problems);
    }

    [Fact]
    public void A_page_that_shows_something_first_is_left_after_that_or_by_what_it_shows()
    {
        Play(new RecallStageInfo { FilmSeconds = 2 });
        // Texts speak of what is shown below them.
        Assert.Equal(["Read this", "Pass over"], host.Texts().Where(text => text is "Read this" or "Pass over"));
        // The first press comes after one second, within the two of the film, and the page stays.
        // The second comes more than a second later, past the film's end, and leaves it.
        host.PressAfter(1, "Go on");
        host.Run(0.2);
        Assert.True(host.Shows("Read this"));
        host.PressAfter(1, "Go on");
        host.Run(0.5);
        Press("Ok");
        BatteryManager.AbortBattery();

        Play(new RecallStageInfo { FilmSeconds = 60 });
        Press("Pass over", "Ok");
        Assert.True(host.Shows("Look 1"));
    }

    [Fact]
    public void Nothing_begins_before_it_can_be_heard_and_an_absence_after_that_counts()
    {
        // The data is locked and no administrator is logged in, so the second Ok below leads to a
        // wait for the sound and not into the trials.
        PlayerData.GlobalData.IsLocked = true;
        Administrator.LogOut();
        Play(new RecallStageInfo(), new InstructionsStageInfo("After", ""));
        host.HasHeadphones = false;
        Press("Go on", "Ok", "Ok");
        Assert.True(host.Shows("Nothing can be heard yet") && !host.Shows("Now"));
        host.HasHeadphones = true;
        PlayUntil("Look 2");
        Leave(Way.Minimised);
        PlayUntil("After");
        Press("Continue");
        Assert.Equal("new, new away 1, new, results, closed", Told());
        Assert.Equal(1, (int?)BatteryLog()[0]!["Interruptions"]);
    }

    [Fact]
    public void Whoever_only_wants_to_look_needs_no_sound()
    {
        host.HasHeadphones = false;
        Play(new RecallStageInfo(), new InstructionsStageInfo("After", ""));
        // Confirm accepts that there is no sound, and from then on a lost sound repeats no trial.
        Press("Go on", "Ok", "Confirm");
        PlayUntil("Look 2");
        LoseSound();
        PlayUntil("After");
        Press("Continue");
        Assert.Equal("new, new, new, results, closed", Told());
    }

    /// <param name="place">What is on the screen while sound is lost. Between the trials, nothing can come again, so only the log tells.</param>
    [Theory]
    [InlineData("Look 2", "new, new away 1, new, results, closed")]
    [InlineData("Listen 3", "new, new, new, results 1, closed")]
    public void A_sound_of_which_a_part_was_missing_comes_again_or_has_its_mark(string place, string told)
    {
        Play(new RecallStageInfo(), new InstructionsStageInfo("After", ""));
        PlayUntil(place);
        LoseSound();
        // In "Look 2" the sound lies within a trial, which is repeated after a message. In "Listen
        // 3" no trial is left to repeat, so the next record, "results", carries the 1.
        PlayUntil(place == "Look 2" ? "A part of the sound was missing" : "Thank you");
        PlayUntil("After");
        Press("Continue");
        Assert.Equal(told, Told());
        // The sound that was cut within a trial isn't counted, so the repeated trial still makes
        // 3, not 4.
        Assert.Equal(3, (int?)BatteryLog()[0]!["SoundsHeard"]);
    }

    [Fact]
    public void A_trial_ends_with_the_trials_that_the_task_has_stopped()
    {
        Play(new RecallStageInfo(), new InstructionsStageInfo("After", ""));
        PlayUntil("Look 2");
        host.Press("Enough");
        host.Run(5);
        PlayUntil("After");
        Press("Continue");
        // Trial 2 was stopped during its sound, so neither its record nor its count appears: one
        // "new" and one sound heard.
        Assert.Equal("new, results, closed", Told());
        Assert.Equal(1, (int?)BatteryLog()[0]!["SoundsHeard"]);
    }

    [Fact]
    public void Whoever_still_answers_when_the_trials_are_over_passes_over_no_page()
    {
        Play(new RecallStageInfo());
        PlayUntil("Thank you");
        // The press falls in the page's early moments, as a late answer to the last trial would,
        // and has no effect.
        host.PressAfter(1, "Go on");
        host.Run(0.5);
        Assert.True(host.Shows("Thank you"));
    }

    /// <summary>What the task's last log says, and how often it was interrupted before.</summary>
    private static string Told() => TaskHost.Logs("Recall") is [.., var last]
        ? string.Join(", ", last.Select(record => $"{record!["Text"]} {record["Interruptions"]}".Trim()))
        : "";

    private bool IsSeen => host.Find("Room").Get<Group>()!.Opacity == 1;

    private void Leave(Way way)
    {
        switch (way)
        {
            case Way.Question:
                host.Press("Quit");
                host.StepFrame();
                Assert.DoesNotContain(host.Scenes.GetAll<QuarlClipPlayer>(), player => player.IsPlaying);
                host.Run(Absence);
                break;
            case Way.Minimised:
                host.Minimise(Absence);
                break;
            case Way.Asleep:
                host.Sleep(600);
                break;
            case Way.StoodStill:
                host.StandStill(6);
                break;
            default:
                host.HasHeadphones = false;
                host.Run(Absence);
                host.HasHeadphones = true;
                break;
        }
    }

    private void LoseSound()
    {
        // PlayUntil has already let 0.3 seconds pass, so the gap lies between about 0.3 and 0.6 of
        // the one-second sound.
        host.SoundStandsStill = true;
        host.Run(0.3);
        host.SoundStandsStill = false;
    }

    /// <summary>Reads and answers what comes before something.</summary>
    private void PlayUntil(string place)
    {
        host.RunUntil(() =>
        {
            // The place is looked for first, or a dialog or page that is the place itself would be
            // answered away. Dialogs come before pages because they have to be answered first.
            if (host.Shows(place)) return true;
            if (ModalDialog.IsShown) host.PressKey(Key.Enter);
            else if (host.Shows("Go on")) host.Press("Go on");
            else if (host.Shows("Recall") && IsSeen) host.PressAfter(0.5, "Now");
            return false;
        });
        // 0.3 seconds go well into the place but not past it: a rest lasts 0.5 and a sound one
        // second.
        host.Run(0.3);
    }

    [PropertyChoiceTitle("Recall")]
    [StringFieldDisplay("StageLabel", "Stage Label", "Recall")]
    private sealed class RecallStageInfo : GeneralBatteryStageInfo
    {
        public override string DisplayStageTypeText => "Recall";

        [DoubleFieldDisplay("Film Seconds", initial: 0)]
        public double FilmSeconds { get; set; }

        [BoolDisplay("Fails To End", initial: false)]
        public bool FailsToEnd { get; set; }

        [OutputField]
        public int SoundsHeard { get; set; }

        public override bool Run(BaseBatteryStageRunner runner) => runner.Show(this);
    }

    private sealed class RecallPanel : TaskPanel<RecallStageInfo>
    {
        private static readonly LogRecord<string> Record = new() { { "Text", "", text => text } };

        private GeneralBriselLog log = null!;
        private QuarlClipPlayer player = null!;

        protected override IEnumerator<Wait?> Play()
        {
            log = LogManager.CreateGeneralLog("Recall", null, null);
            player = Node.Add<QuarlClipPlayer>();
            yield return Explain("Read this", "", "Go on", page => page.Button("Pass over", Continue), StageInfo.FilmSeconds);
            yield return Wait.For(Ask(ModalDialog.Mode.Accept, "Are you ready?", ""));
            yield return Wait.For(AwaitSound());
            var trials = Run(PlayTrials());
            Room.Button("Enough", trials.Stop).Node.At(Align.LowerLeft, default, new(400, 200));
            yield return trials;
            yield return Conclude("Thank you", "", "Go on");
        }

        /// <summary>
        /// Without this the sound would play on behind the question. Stopping it also ends the wait
        /// in Speak.
        /// </summary>
        protected override void OnPaused() => player.Stop();

        protected override void Close()
        {
            log.Write(Record, "closed");
            if (StageInfo.FailsToEnd) throw new IOException("The disk is full.");
        }

        protected override void WriteResults() => log.Write(Record, "results");

        private IEnumerator<Wait?> PlayTrials()
        {
            var text = Room.Text("");
            var answers = Room.Add<Answers<bool>>();
            answers.Add(Room, "Now", true).Node.At(Align.LowerCenter, default, new(400, 200));
            for (var number = 1; number <= 3; number++)
            {
                // Kept outside Present, because each new attempt adds a word to it. The record is
                // written once, after the attempt that went through.
                var begun = "";
                yield return InOneGo(Present);
                log.Write(Record, begun.Trim());
                text.Text = $"Rest {number}";
                yield return Wait.Seconds(0.5);
                // Whoever leaves now ends the sound, so the next trial is due in the very frame of the question.
                text.Text = $"Listen {number}";
                yield return Wait.For(Speak());
                // Called for the mark it leaves: a sound between trials isn't repeated, so the
                // result is ignored here.
                WasSpokenWhole(player);

                IEnumerator<Wait?> Present(bool wasAway)
                {
                    // wasAway is also true on a first attempt when somebody left during the rest
                    // or the sound before it, which gives a single "away".
                    begun += wasAway ? " away" : " new";
                    text.Text = $"Look {number}";
                    yield return Wait.For(Speak());
                    // A sound that wasn't whole ends the attempt before it is counted, and InOneGo
                    // starts another with wasAway set.
                    if (!WasSpokenWhole(player)) yield break;
                    StageInfo.SoundsHeard++;
                    text.Text = $"Recall {number}";
                    yield return answers.Ask(seconds: 5);
                    if (answers.Reaction.Response is null) begun += " unanswered";
                }
            }
        }

        /// <summary>Says something for a second.</summary>
        private IEnumerator<Wait?> Speak()
        {
            player.PlayAnew(new SilenceStream(2, IQuarlStream.StandardRate));
            // The wait ends when the sound is over and also when something stops the player, so it
            // can't tell the two apart and callers ask WasSpokenWhole.
            yield return Wait.Until(() => !player.IsPlaying);
        }
    }
}
