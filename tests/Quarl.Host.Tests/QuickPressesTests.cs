/*
 * Checks that presses made in the rhythm of a task don't turn the page that comes after it. The
 * constructor shows both, with the page hidden; a test answers, calls TurnToPage to swap them, and
 * goes on pressing. Two counters tell which presses reached the task and which the page.
 */
namespace Quarl.Host.Tests;

/// <summary>A task, and the page that follows it. Its button lies where the answers were.</summary>
public sealed class QuickPressesTests : IDisposable
{
    private readonly HeadlessHost host = new();
    private int answers;
    private int pagesTurned;
    private QuickPresses presses = null!;
    private Node page = null!;
    private Button button = null!;

    public QuickPressesTests()
    {
        host.Show(root =>
        {
            page = root.Add("Page").Fill();
            page.Active = false;
            button = page.Centered(600).Button("Continue", () => pagesTurned++, ButtonStyle.Primary);
            var task = root.Add("Task").Fill();
            presses = task.Add<QuickPresses>();
            // It answers when pressed down, not when let go, and so takes fast answers.
            task.Centered(600).Button("Answer", () => answers++).ActsOnPress = true;
        });
        host.StepFrame();
    }

    public void Dispose() => host.Dispose();

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Nobody_turns_a_page_with_presses_that_were_meant_for_the_task(bool byKey)
    {
        PressEvery(0.7, times: 3, byKey: false);
        Assert.Equal(3, answers);
        TurnToPage();
        Assert.Equal(ControlState.Disabled, button.State);
        // Each press in vain starts the waiting anew, so five at 0.7 s get nowhere.
        PressEvery(0.7, times: 5, byKey);
        Assert.Equal(0, pagesTurned);

        // With the 0.7 s after the last press this makes about 1.1 s of rest, and the button
        // opens.
        host.Run(0.4);
        Assert.NotEqual(ControlState.Disabled, button.State);
        PressEvery(0.7, times: 1, byKey);
        Assert.Equal(1, pagesTurned);
    }

    /// <summary>Whoever has pressed a button that leads on isn't in that rhythm, and may type their age at once.</summary>
    [Theory]
    [InlineData(false, 0)]
    [InlineData(true, 1)]
    public void Whoever_answers_in_the_slow_rhythm_of_trials_turns_no_page_either(bool leadsOn, int turned)
    {
        presses.Node.GetAll<Button>().Single().TakesDoubleClickAsOne = leadsOn;
        PressEvery(1.8, times: 2, byKey: false);
        TurnToPage();
        host.Run(1.8);
        // About 3.6 s after the last answer, yet at a rhythm of 1.8 s this may still be meant for
        // the task. If the button led on, the press counts.
        PressEvery(0.9, times: 1, byKey: false);
        Assert.Equal(turned, pagesTurned);
        host.Run(0.2);
        // Another 1.1 s later it counts in both cases, hence one more than before.
        PressEvery(0.1, times: 1, byKey: false);
        Assert.Equal(turned + 1, pagesTurned);
    }

    [Fact]
    public void Nobody_is_locked_out_who_never_stops()
    {
        PressEvery(0.3, times: 1, byKey: false);
        TurnToPage();
        PressEvery(0.3, times: 20, byKey: true);
        // Twenty presses take 6 s without a pause. Some must get through, but far from all.
        Assert.InRange(pagesTurned, 1, 4);
    }

    [Fact]
    public void What_is_typed_into_a_field_is_meant_but_the_enter_key_and_a_mere_space_only_after_that()
    {
        var field = page.Field();
        var confirmed = 0;
        field.Confirmed += () => confirmed++;
        PressEvery(0.7, times: 3, byKey: false);
        TurnToPage();
        field.TakeFocus();
        host.Type(" ");
        // The space alone proves nothing, since it may be an answer key, so Enter still confirms
        // nothing.
        PressEvery(0.2, times: 2, byKey: true);
        Assert.Equal(0, confirmed);
        host.Type("7 2");
        host.PressKey(Key.Enter);
        // Real text shows that the field is meant, and Enter counts at once. The early space isn't
        // in the text, the one inside it is.
        Assert.Equal(("7 2", 1), (field.Text, confirmed));
    }

    [Fact]
    public void An_answer_that_comes_too_late_turns_no_page_either()
    {
        // The task expects an answer but gets none before the page turns, so the first press is
        // taken as that answer.
        presses.Expect();
        TurnToPage();
        PressEvery(0.7, times: 1, byKey: false);
        Assert.Equal(0, pagesTurned);
    }

    [Fact]
    public void Where_nothing_was_asked_a_page_reacts_at_once()
    {
        // Somebody has typed their name.
        presses.Node.Active = false;
        // The task is inactive during this key, so it doesn't count as an answer and the page has
        // no reason to wait.
        host.PressKey(Key.A);
        presses.Node.Active = true;
        TurnToPage();
        PressEvery(0.1, times: 1, byKey: false);
        Assert.Equal(1, pagesTurned);
    }

    /// <summary>
    /// Hides the task before it shows the page, and needs a frame for the page to take notice.
    /// </summary>
    private void TurnToPage()
    {
        presses.Node.Active = false;
        page.Active = true;
        host.StepFrame();
    }

    private void PressEvery(double seconds, int times, bool byKey)
    {
        // Corners 0 and 2 lie opposite each other, so their mean is the middle, where the answer
        // button lies as well.
        var centre = button.Node.WorldCorners();
        for (var i = 0; i < times; i++)
        {
            if (byKey) host.PressKey(Key.Enter);
            else host.PressAt((centre[0] + centre[2]) / 2);
            // Time passes after each press, the last one too: callers must add it to what they run
            // afterwards.
            host.Run(seconds - 2 * host.FrameSeconds);
        }
    }
}
