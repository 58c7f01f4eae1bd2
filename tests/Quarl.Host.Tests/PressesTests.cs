/*
 * Checks when a press may use a button that has just appeared, changed or been uncovered. Most
 * tests show numbered pages whose buttons lie in the same place, press by key or pointer, and read
 * in the diary which buttons were really used. Time is virtual, so the gap between two presses is
 * set by running the host for a while.
 */
namespace Quarl.Host.Tests;

/// <summary>People press twice, and mean what was there at first.</summary>
public sealed class PressesTests : IDisposable
{
    private readonly HeadlessHost host = new();
    private readonly List<string> diary = [];
    private Node page = null!;

    public void Dispose() => host.Dispose();

    /// <summary>In a task people answer fast, but nobody within 0.3 s.</summary>
    [Theory]
    [InlineData(false, 0.15, 0)]
    [InlineData(false, 0.6, 0)]
    [InlineData(false, 0.9, 1)]
    [InlineData(true, 0.15, 0)]
    [InlineData(true, 0.4, 1)]
    public void The_second_press_uses_what_the_first_has_brought_only_when_it_can_be_meant(bool inTask, double seconds, int used)
    {
        foreach (var byKey in new[] { false, true })
        {
            ShowPages(inTask);
            Press(byKey);
            // Two frames are taken off for the press itself, so that the presses lie the given
            // seconds apart.
            host.Run(seconds - 2 * host.FrameSeconds);
            Press(byKey);
            // With 0 the list is just page 1: the second press came too early and was dropped.
            Assert.Equal(["page 1", .. Enumerable.Repeat("page 2", used)], diary);
        }
    }

    [Fact]
    public void Whoever_does_something_else_in_between_means_it()
    {
        host.Engine.Input.TextTyped += _ => { };
        // No time passes around these, so a plain double press would stop at page 1. The last one
        // presses near the corner, away from the button.
        foreach (var other in new[] { () => host.PressKey(Key.A), () => host.Type("a"), () => host.PressAt(new(10, 10)) })
        {
            ShowPages(inTask: false);
            Press(byKey: true);
            other();
            Press(byKey: true);
            Assert.Equal(["page 1", "page 2"], diary);
        }
    }

    /// <summary>People hold a tablet so, and the thumb trembles.</summary>
    [Fact]
    public void A_thumb_on_a_list_parts_no_double_click_elsewhere()
    {
        ShowPages(inTask: false);
        page.Parent!.Add("List").Anchor(default, new(0.2f, 1), default, default).Scroll().Add("Rows").Sized(height: 5000);
        host.StepFrame();
        // This finger stays down to the end of the test. It lies on the list, which takes the left
        // fifth of the screen.
        host.PointerDown(new(100, 700), pointer: 0);
        host.StepFrame();
        Press(byKey: false);
        // The held finger moves between the two presses. If that counted as doing something else,
        // the second press would turn page 1's successor as well.
        host.PointerMove(new(100, 800), pointer: 0);
        Press(byKey: false);
        Assert.Equal(["page 1"], diary);
    }

    [Fact]
    public void What_comes_by_itself_reacts_at_once()
    {
        foreach (var byKey in new[] { false, true })
        {
            ShowPages(inTask: false);
            // The first press finds no button. The page then comes without being asked for, so the
            // next press counts at once, though 0.6 s after a press that turned a page would be
            // too early.
            page.Active = false;
            Press(byKey);
            host.Run(0.6);
            page.Active = true;
            host.StepFrame();
            Press(byKey);
            Assert.Equal(["page 1"], diary);
        }
    }

    /// <summary>A page that loads slowly is there before the program comes to the presses of those who waited for it.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_press_uses_nothing_that_came_after_it(bool inTask)
    {
        ShowPages(inTask);
        page.Active = false;
        host.StepFrame();
        // The finger goes down while the page is hidden. The clock then jumps 0.6 s without a
        // frame, as in a slow load, and the page is there when the finger is lifted.
        host.PointerDown(host.Engine.Screen.Size / 2);
        ((VirtualTime)host.Engine.Clock.Provider).Advance(TimeSpan.FromSeconds(0.6));
        page.Active = true;
        host.StepFrame();
        host.PointerUp(host.Engine.Screen.Size / 2);
        host.StepFrame();
        // A press belongs to what was there when it began, even if a button lies under the finger
        // at its end.
        Assert.Empty(diary);
        host.Run(1);
        Press(byKey: false);
        Assert.Equal(["page 1"], diary);
    }

    [Fact]
    public void What_lay_behind_a_question_is_as_new_as_what_follows_it()
    {
        foreach (var byKey in new[] { false, true })
        {
            ShowPages(inTask: false);
            var question = page.Parent!.Add("Question").Fill();
            question.Add(new Layer { Modal = true, Order = 1 });
            question.Centered(600).Button("Go on", question.Destroy, ButtonStyle.Primary);
            // The question rests for a second, so the first press below answers it. The second
            // meets the page that was behind it and must do nothing, although that page is older
            // than the question.
            host.Run(1);
            Press(byKey);
            Press(byKey);
            Assert.Empty(diary);
            host.Run(1);
            Press(byKey);
            Assert.Equal(["page 1"], diary);
        }
    }

    [Fact]
    public void A_button_that_says_something_else_is_another_one()
    {
        Button? step = null;
        // Each use changes the text, which makes the button a new one that has to rest again.
        host.Show(root => step = root.Centered(600).Button("0", () => step!.Text = $"{int.Parse(step.Text) + 1}"));
        host.StepFrame();
        // Whoever goes on pressing gets on all the same.
        for (var i = 0; i < 10; i++)
        {
            Press(byKey: false);
            host.Run(0.35);
        }
        // Ten presses in about 3.5 s: not each one counts, but presses in vain don't put off the
        // next use for ever either.
        Assert.InRange(int.Parse(step!.Text), 3, 5);
    }

    /// <summary>It is the same afterwards, unless it has another name, or something else is asked.</summary>
    [Theory]
    [InlineData(2)]
    [InlineData(1, "Finish")]
    [InlineData(1, "Next", true)]
    public void A_button_that_has_rested_after_its_own_press_takes_the_next_one_at_once(int used, string name = "Next", bool isAskedAnew = false)
    {
        foreach (var byKey in new[] { false, true })
        {
            diary.Clear();
            Button next = null!;
            host.Show(root => next = root.Centered(600).Button("Next", () =>
            {
                diary.Add("used");
                // While the button can't be used, the second press below is lost, and only the
                // third decides the count.
                next.Interactable = false;
            }, ButtonStyle.Primary));
            host.Run(1);
            Press(byKey);
            // Whoever is impatient presses in vain as well.
            Press(byKey);
            next.Text = name;
            if (isAskedAnew) host.Engine.Input.AskAnew();
            next.Interactable = true;
            Press(byKey);
            // The first press always counts. The third makes it 2 if the text is still Next, but 1
            // after a new text or AskAnew.
            Assert.Equal(used, diary.Count);
        }
    }

    [Fact]
    public void A_double_click_that_leads_on_answers_nothing()
    {
        host.Show(root =>
        {
            // It sits on the root itself, so it outlives the children that the button destroys,
            // and the answer still belongs to a task.
            root.Add<QuickPresses>();
            root.Centered(600).Button("Next", () =>
            {
                root.DestroyChildren();
                root.Centered(600).Button("Answer", () => diary.Add("answer")).ActsOnPress = true;
            }).TakesDoubleClickAsOne = true;
        });
        host.StepFrame();
        Press(byKey: false);
        // In a task 0.4 s is enough after an ordinary button, but not after one that takes a
        // double click as one.
        host.Run(0.4);
        Press(byKey: false);
        Assert.Empty(diary);
        host.Run(0.5);
        Press(byKey: false);
        // The answer button has no such mark, so both of two quick presses count.
        Press(byKey: false);
        Assert.Equal(["answer", "answer"], diary);
    }

    /// <summary>
    /// Starts afresh with an empty diary and page 1, and lets it rest for a second so that the
    /// first press counts. Each Continue removes itself and puts the next page's button in the same
    /// place, as a double press would meet it.
    /// </summary>
    private void ShowPages(bool inTask)
    {
        diary.Clear();
        host.Show(root =>
        {
            page = root.Add("Page").Fill();
            if (inTask) page.Add<QuickPresses>();
            AddPage(1);
        });
        host.Run(1);

        void AddPage(int number) => page.Centered(600).Button("Continue", () =>
        {
            diary.Add($"page {number}");
            page.DestroyChildren();
            AddPage(number + 1);
        }, ButtonStyle.Primary);
    }

    /// <summary>At once, whatever is there.</summary>
    private void Press(bool byKey)
    {
        // Centered puts the buttons in the middle of the screen, so both ways reach the same one.
        if (byKey) host.PressKey(Key.Enter);
        else host.PressAt(host.Engine.Screen.Size / 2);
    }
}
