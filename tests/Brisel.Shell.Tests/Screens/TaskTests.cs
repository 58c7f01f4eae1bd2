/*
 * Plays a small task made for these tests, to check what the shell does around a task: turning
 * pages, scrolling, passing on results, asking questions and surviving exceptions.
 * CountingStageInfo holds the settings and the result, CountingPanel plays them, and Kind ties the
 * two together. The kind is offered once for the class, but its window is registered for each
 * test's own host. A battery then shows the panel, whose Play runs from one wait to the next.
 */
using Quarl.Data;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Shell.Tests;

public sealed class TaskTests : ScreensHost
{
    private static readonly StageKind Kind = StageKind.Of<CountingStageInfo, CountingPanel>();

    static TaskTests() => StageKinds.Offer(Kind);

    /// <summary>
    /// The base constructor has run by now, so the host and the shell's own screens exist. Each
    /// test gets a new host, and with it new scenes that don't know this window yet.
    /// </summary>
    public TaskTests() => StageKinds.RegisterWindows(host.Scenes, Kind);

    [Fact]
    public void A_task_goes_from_page_to_page_but_not_by_a_double_click()
    {
        Play(new CountingStageInfo { LastPage = 3 }, new InstructionsStageInfo("After", ""));
        host.Press("Go on");
        // The host is used directly here, because the inherited Press would let half a second pass
        // and there would be no double click. The second press comes 0.1 seconds after the first
        // and must not turn page 2.
        host.PressAfter(0.1, "Go on");
        host.Run(0.5);
        Assert.True(host.Shows("Page 2") && !host.Shows("Page 1"));
        Press("Go on");
        Assert.True(host.Shows("Page 3"));
        Press("Go on");
        Assert.True(host.Shows("After"));
    }

    [Fact]
    public void Each_page_of_a_task_begins_at_its_beginning_however_far_the_one_before_was_scrolled()
    {
        Play(new CountingStageInfo { LastPage = 2, Lines = 40 }, new InstructionsStageInfo("After", ""));
        var view = host.Find("Page 1").GetAbove<ScrollView>()!;
        host.Scroll(view.Node.WorldPosition, new(0, -50));
        host.Run(0.5);
        Press("Go on");
        Assert.True(host.Shows("Page 2"));
        Assert.Equal(0, view.Offset);
        // This press leaves page 2 where it is and only its text further down. Page 1 was turned
        // at the first press because it had been scrolled far down before.
        Press("Go on");
        Assert.True(host.Shows("Page 2"));
        Assert.True(view.Offset > 0);
    }

    [Fact]
    public void A_task_begins_when_its_window_can_be_seen_and_pressed()
    {
        BatteryManager.RunBattery(new BatteryInfo("Tried", new CountingStageInfo()));
        // Play would run on for half a second and could hide a window that is still fading in.
        // This stops as soon as the page is shown.
        host.RunUntil(() => host.Shows("Page 1"));
        var window = host.Scenes.Get(MenuManager.Current!)!.Root.Get<Group>()!;
        Assert.Equal((1, true), (window.Opacity, window.Touchable));
    }

    [Fact]
    public void The_next_stages_know_the_results_of_a_task()
    {
        var report = new ReportStageInfo();
        report.Elements.Add(new() { LabelText = "Pages", Key = "pages" });
        // Both rounds use the same stage object, and the panel only ever adds to PagesRead. The
        // second report must still say 2 and not 4, so the count has to start again with each run.
        var battery = new BatteryInfo("Twice", "", [new CountingStageInfo { LastPage = 2, PagesReadKey = "pages" }, report]);
        for (var time = 0; time < 2; time++)
        {
            BatteryManager.RunBattery(battery);
            host.Run(0.5);
            Press("Go on", "Go on");
            Assert.Equal("2", ValueOf("Pages"));
            Press("Continue");
        }
    }

    [Fact]
    public void Nothing_begins_behind_a_question_whichever_frame_that_comes_in()
    {
        Administrator.Unlock();
        // A trial and the pause after it take 0.2 seconds, so 1000 of them last about 200 seconds.
        // The twelve rounds below need far less, and the task is still running in the last one.
        Play(new CountingStageInfo { Trials = 1000 });
        Press("Go on");
        for (var frames = 0; frames < 12; frames++)
        {
            // Waiting 0 to 11 frames more moves the question to another point of the trial or the
            // pause.
            for (var i = 0; i < frames; i++) host.StepFrame();
            Press("Quit", "No, go on");
            Assert.False(host.Shows("Nobody sees this."));
        }
    }

    /// <param name="lastPage">-1 fails while it is played, and 0 when its results are written.</param>
    [Theory]
    [InlineData(-1)]
    [InlineData(0)]
    public void A_task_that_fails_says_so_and_the_battery_goes_on(int lastPage)
    {
        Play(new CountingStageInfo { LastPage = lastPage }, new InstructionsStageInfo("After", ""));
        Assert.True(host.Shows("Something went wrong. It isn't your fault."));
        Press("Ok");
        Assert.True(host.Shows("After"));
        Assert.Contains(host.Problems, problem => problem.Exception is InvalidOperationException);
    }

    [PropertyChoiceTitle("Counting")]
    [StringFieldDisplay("StageLabel", "Stage Label", "Counting")]
    private sealed class CountingStageInfo : GeneralBatteryStageInfo
    {
        public override string DisplayStageTypeText => "Counting";

        /// <summary>
        /// Tests that don't set this count on the initial 1: with 0 the loop in Play would show no
        /// page, and writing the results would fail.
        /// </summary>
        [IntFieldDisplay("Last Page", initial: 1)]
        public int LastPage { get; set; }

        [IntFieldDisplay("Lines", initial: 0)]
        public int Lines { get; set; }

        [IntFieldDisplay("Trials", initial: 0)]
        public int Trials { get; set; }

        [OutputField]
        public int PagesRead { get; set; }
        [DisplayOutputFieldKey, StringFieldDisplay("Pages Read")] public string PagesReadKey { get; set; } = "";

        public override bool Run(BaseBatteryStageRunner runner) => runner.Show(this);
    }

    private sealed class CountingPanel : TaskPanel<CountingStageInfo>
    {
        protected override IEnumerator<Wait?> Play()
        {
            for (var page = 1; page <= StageInfo.LastPage; page++)
            {
                yield return Explain($"Page {page}", string.Join('\n', Enumerable.Repeat("A line", StageInfo.Lines)), "Go on");
                // Reached only when "Go on" has been pressed, so a page that is still open isn't
                // counted.
                StageInfo.PagesRead++;
            }
            // With -1 the loop above shows no page and this is reached at once. With 0 Play ends
            // normally, and WriteResults throws instead.
            if (StageInfo.LastPage < 0) throw new InvalidOperationException("There are no such pages.");
            for (var trial = 0; trial < StageInfo.Trials; trial++)
            {
                yield return InOneGo(ShowTrial);
                yield return Wait.Seconds(0.1);
            }
        }

        private IEnumerator<Wait?> ShowTrial()
        {
            // Leaves a trace only if a trial starts while a question is open, which is what the
            // test with the twelve rounds looks for.
            if (ModalDialog.IsShown) Room.Text("Nobody sees this.");
            yield return Wait.Seconds(0.1);
        }

        protected override void WriteResults()
        {
            if (StageInfo.LastPage == 0) throw new InvalidOperationException("There is nothing to write.");
        }
    }
}
