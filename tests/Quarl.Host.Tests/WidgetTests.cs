/*
 * Drives buttons, fields, lists, scrolled pages and layouts on a headless host with simulated
 * pointers, wheel and keys, and checks what they report, show or measure. A test builds its scene
 * in host.Show, usually steps a frame so that nodes have their places, then acts and compares.
 * Callbacks write into the diary, where the order counts as much as the content. Host and diary
 * serve one test, or one row of a theory, since xUnit creates the class anew for it. Y grows
 * upward: a page follows a finger that goes up, and its Offset grows.
 */
using System.Numerics;

namespace Quarl.Host.Tests;

public sealed class WidgetTests : IDisposable
{
    private readonly HeadlessHost host = new();
    private readonly List<string> diary = [];

    public void Dispose() => host.Dispose();

    [Fact]
    public void A_press_reaches_the_foremost_button_that_can_be_used()
    {
        host.Show(root =>
        {
            var column = root.Centered(600);
            column.Button("Start", () => diary.Add("start"));
            column.Button("Locked", () => diary.Add("locked")).Interactable = false;
        });
        host.StepFrame();
        host.Press("Start");
        // Pressing a button that isn't interactable raises no error in the host; it just has no
        // effect, so the diary keeps its single entry.
        host.Press("Locked");
        Assert.Equal(["start"], diary);

        // The sheet lies in the lasting scene, over the shown one, and its box fills the screen.
        // The host refuses to press what is covered, so the exception is the proof that Start
        // can't be reached.
        host.Scenes.Lasting.Root.Add("Sheet").Fill().Add<Box>();
        Assert.Throws<InvalidOperationException>(() => host.Press("Start"));
    }

    [Fact]
    public void Arrow_keys_go_to_the_next_button_and_stay_where_there_is_none()
    {
        host.Show(root =>
        {
            var column = root.Centered(600);
            column.Button("Upper", () => diary.Add("upper"));
            column.Button("Lower", () => diary.Add("lower"));
            column.Button("Quit", () => diary.Add("quit")).ComesLast = true;
        });
        host.StepFrame();
        // The first three keys end on Upper, which Space presses: Up and Left find nothing further
        // there. The next three end on Lower. Its last Down doesn't lead to Quit, which has
        // ComesLast set, or Space would write "quit".
        foreach (var key in new[] { Key.Down, Key.Up, Key.Left, Key.Space, Key.Down, Key.Right, Key.Down, Key.Space }) host.PressKey(key);
        Assert.Equal(["upper", "lower"], diary);
        Assert.Empty(host.Problems);
    }

    [Fact]
    public void New_colors_of_a_button_show_at_once_on_its_picture_too()
    {
        Button? button = null;
        host.Show(root => button = root.Centered(600).Button("", () => { }));
        host.StepFrame();
        var picture = button!.Node.Add("Picture").Fill().Add<Box>();
        // Assigning the picture tints it at once, with no frame in between. The later change of
        // colors is looked at after a frame.
        button.Picture = picture;
        Assert.Equal(button.TextColors.Normal, picture.Tint);

        button.TextColors = button.TextColors with { Normal = Color.White };
        host.StepFrame();
        Assert.Equal(Color.White, picture.Tint);
    }

    [Fact]
    public void The_time_of_an_answer_is_the_time_of_the_press()
    {
        var pressed = 0.0;
        host.Show(root => root.Centered(600).Button("Answer", () => pressed = Time.Real).ActsOnPress = true);
        host.StepFrame();
        var before = Time.Real;
        // The frame that comes to see the press is late.
        host.FrameSeconds = 0.2;
        host.PressAfter(0.123, "Answer");
        // While the callback runs, Time.Real stands at the moment of the press, 0.123 s after the
        // start, and not at that of the late frame that handles it.
        Assert.Equal(before + 0.123, pressed, 1e-6);
    }

    [Fact]
    public void The_clock_stands_at_the_time_of_an_input_until_it_has_been_handled()
    {
        var time = new VirtualTime(DateTimeOffset.UnixEpoch);
        var clock = new FrameClock(time);
        time.Advance(TimeSpan.FromSeconds(5));
        // The clock is at 5 s, so an input of age 1 s puts it at 4. The 2 s that pass meanwhile
        // don't show until GoOn, but they aren't lost: the clock then jumps to 5 + 2 = 7.
        clock.Stand(age: 1);
        time.Advance(TimeSpan.FromSeconds(2));
        Assert.Equal((4.0, 4), (clock.Real, clock.UtcNow.ToUnixTimeSeconds()));
        clock.GoOn();
        Assert.Equal((7.0, 7), (clock.Real, clock.UtcNow.ToUnixTimeSeconds()));
    }

    [Fact]
    public void A_frame_can_ask_where_pointers_are_and_which_went_down()
    {
        host.Show(root => root.Add(new PointerDiary(diary)));
        // Pointer 1 comes and goes between two frames. The next frame has no position for it any
        // more, yet still reports it as pressed, so a tap shorter than a frame isn't missed.
        host.PointerDown(new(200, 300), 1);
        host.PointerUp(new(200, 300), 1);
        host.PointerDown(new(500, 600), 0);
        host.StepFrame();
        host.PointerMove(new(510, 600), 0);
        host.StepFrame();
        // The first entry is from a frame before any pointer came. In "500 01", pointer 0 is at
        // 500, and 0 and 1 went down. In the last one pointer 0 is still held, but no longer
        // counts as newly pressed.
        Assert.Equal([" ", "500 01", "510 "], diary);
    }

    private sealed class PointerDiary(List<string> diary) : Component
    {
        protected override void OnFrame()
        {
            var pointers = Engine.Pointers;
            Assert.Null(pointers.Position(1));
            // Writes the X of pointer 0, or nothing where it isn't down, then a space and the
            // numbers of those pointers that went down for this frame.
            diary.Add($"{pointers.Position(0)?.X} {string.Concat(new[] { 0, 1, 2 }.Where(pointers.WasPressed))}");
        }
    }

    [Fact]
    public void A_drag_tells_both_ends_and_is_no_click()
    {
        Node? card = null;
        host.Show(root =>
        {
            card = root.Add("Card").At(Align.LowerLeft, new(200, 200), new(100));
            card.Add<Box>();
            var target = root.Add("Target").At(Align.LowerLeft, new(900, 900), new(300));
            target.Add<Box>();
            var touchable = card.Add<Touchable>();
            touchable.Clicked += _ => diary.Add("clicked");
            touchable.DragBegan += drag => diary.Add($"began on {drag.PressedOn!.Name}");
            touchable.DragMoved += drag => card.Position += drag.Movement;
            touchable.DragEnded += _ => diary.Add("ended");
            // When the pointer goes up, the card lies under it as well, yet the target gets the
            // drop: what is dragged doesn't stand in its own way. Dropped comes before DragEnded,
            // as the diary shows.
            target.Add<Touchable>().Dropped += drop => diary.Add($"got {drop.Dragged!.Name}");
            card.Order = 1;
        });
        host.Drag(new(200, 200), new(900, 900));
        Assert.Equal(["began on Card", "got Card", "ended"], diary);
        // The card is pressed at its centre, so the sum of all movements has to bring it to where
        // the pointer ends. Up to 40 units may be missing.
        Assert.Equal(0, Vector2.Distance(card!.Position, new(900, 900)), 40f);
    }

    [Fact]
    public void A_drag_ends_with_what_is_dragged()
    {
        Node? card = null;
        host.Show(root =>
        {
            root.Add("Target").Fill().Add<Box>();
            root.Children[0].Add<Touchable>().Dropped += _ => diary.Add("dropped");
            card = root.Add("Card").At(Align.LowerLeft, new(200, 200), new(100));
            card.Add<Box>();
            card.Add<Touchable>().DragMoved += drag => diary.Add($"{drag.Movement.X:0}");
            card.Get<Touchable>()!.DragEnded += _ => diary.Add("ended");
        });
        host.PointerDown(new(200, 200));
        // A way of 2 is too short to begin a drag, so nothing is reported yet. The next move
        // begins it and reports 30, the whole way from 200 to 230, and not 28.
        host.PointerMove(new(202, 200));
        host.PointerMove(new(230, 200));
        host.StepFrame();
        // The pointer goes on and is released over the target, but with its node gone the drag is
        // over: neither DragEnded nor Dropped is raised.
        card!.Destroy();
        host.PointerMove(new(300, 200));
        host.PointerUp(new(300, 200));
        host.StepFrame();
        // The slip of 2 belongs to the drag that it became.
        Assert.Equal(["30"], diary);
    }

    [Fact]
    public void Each_finger_counts_and_the_right_button_presses_nothing()
    {
        Button? button = null;
        host.Show(root => button = root.Centered(600).Button("Press", () => diary.Add("pressed")));
        button!.Pressed += press => diary.Add($"{press.Pointer} came {press.Movement.Length()} far");
        host.StepFrame();
        var centre = host.Engine.Screen.Size / 2;
        host.PointerDown(centre, 0);
        host.PointerDown(centre, 1);
        host.PointerUp(centre, 0);
        host.StepFrame();
        // One finger has gone up and was counted, but the other still holds the button, so it has
        // to look pressed until that one leaves too.
        Assert.Equal(ControlState.Pressed, button.State);
        host.PointerUp(centre, 1);
        // Pointer -2 is the right mouse button. It neither raises Pressed nor clicks, so the diary
        // holds two arrivals and two clicks, one of each per finger.
        host.PointerDown(centre, -2);
        host.PointerUp(centre, -2);
        host.StepFrame();
        Assert.Equal(ControlState.Normal, button.State);
        Assert.Equal(["0 came 0 far", "1 came 0 far", "pressed", "pressed"], diary);
    }

    [Fact]
    public void A_list_glides_on_after_a_flick_but_not_after_a_rest()
    {
        ScrollView? view = null;
        host.Show(root =>
        {
            var rows = root.Add("Rows").Fill().Scroll();
            for (var i = 0; i < 200; i++) rows.Text($"Row {i}");
            view = rows.GetAbove<ScrollView>();
        });
        // Pulls the page up by 500 in steps of 50 per frame, holds still for the given time, lets
        // go, and returns how far the page moves by itself in the second after that. With a rest,
        // the speed of the pull must be forgotten, and the result is 0.
        float GlideAfter(double rest)
        {
            host.PointerDown(new(1000, 200));
            for (var y = 250; y <= 700; y += 50)
            {
                host.StepFrame();
                host.PointerMove(new(1000, y));
            }
            host.Run(rest);
            host.PointerUp(new(1000, 700));
            host.StepFrame();
            var before = view!.Offset;
            host.Run(1);
            return view.Offset - before;
        }
        Assert.InRange(GlideAfter(rest: 0), 200, 1000);
        Assert.Equal(0, GlideAfter(rest: 0.5));
    }

    [Fact]
    public void A_page_that_is_caught_on_a_button_while_it_glides_moves_as_far_as_the_finger()
    {
        Node page = null!;
        host.Show(root =>
        {
            page = root.Add("Page").Fill().Scroll();
            for (var i = 0; i < 200; i++) page.Button($"Choice {i}", () => diary.Add("pressed"));
        });
        var view = page.GetAbove<ScrollView>()!;
        host.Drag(new(1000, 200), new(1000, 700));
        var flicked = view.Offset;
        host.Run(0.1);
        var caught = view.Offset;
        // Makes sure that the page really is still gliding, or the press below would catch
        // nothing.
        Assert.True(caught > flicked + 50);
        host.PointerDown(new(1000, 400));
        for (var y = 400; y <= 700; y += 50)
        {
            host.PointerMove(new(1000, y));
            host.StepFrame();
            // A second frame without a new movement would show any glide that is left over. The
            // offset has to match the finger's way, such as 150 at y = 550, and no more.
            host.StepFrame();
            Assert.Equal(y - 400, view.Offset - caught, 0.1f);
        }
        host.PointerUp(new(1000, 700));
        // The finger went down and up on buttons, but in between it moved the page, so none of
        // them was pressed.
        Assert.Empty(diary);
    }

    [Theory]
    [InlineData("box")]
    [InlineData("button")]
    public void A_press_on_a_page_that_was_flicked_only_stops_it(string kind)
    {
        Node page = null!;
        host.Show(root =>
        {
            page = root.Add("Page").Fill().Scroll(0, Margins.Sides(300, 0));
            for (var i = 0; i < 200; i++)
            {
                if (kind == "box") page.Toggle($"Box {i}", changed: _ => diary.Add("used"));
                else page.Button($"Choice {i}", () => diary.Add("used")).ActsOnPress = true;
            }
        });
        // The rows leave 300 free at both sides. The flick runs at the side, at x = 1900, while
        // the presses at x = 400 hit a row.
        var (view, place) = (page.GetAbove<ScrollView>()!, new Vector2(400, 700));
        Flick();
        host.PressAt(place);
        var stopped = view.Offset;
        // A glide that was only interrupted would go on in this time. The press must neither use
        // the row nor give it the focus; the same press on the resting page then counts.
        host.Run(0.2);
        Assert.Equal(stopped, view.Offset);
        Assert.Empty(diary);
        Assert.Null(host.Engine.Input.Focus);
        host.PressAt(place);
        Assert.Single(diary);

        // What hardly moves any more can be aimed at, and so can what somebody has led on.
        Flick();
        // Compares the offset with that of the frame before, and goes on until a single frame
        // moves the page by 0.6 or less. From then on a press counts, although the page may not
        // quite have stopped.
        for (var before = 0f; view.Offset - before > 0.6f; host.StepFrame()) before = view.Offset;
        host.PressAt(place);
        Assert.Equal(2, diary.Count);
        Flick();
        // This press sets the page in motion once more. Since somebody asked for that movement, a
        // press during it is meant for the row and isn't used up by stopping the page.
        host.PressAt(view.More.WorldPosition);
        host.Run(0.1);
        host.PressAt(place);
        Assert.Equal(3, diary.Count);

        void Flick()
        {
            // Lets an earlier glide run out first, so that the new drag starts from a page at
            // rest.
            host.Run(1);
            host.Drag(new(1900, 200), new(1900, 700));
            host.Run(0.1);
        }
    }

    [Theory]
    [InlineData(-1)]
    [InlineData(0)]
    public void What_is_typed_after_a_press_on_a_page_that_was_flicked_lands_in_the_field_that_was_pressed(int pointer)
    {
        Node page = null!;
        host.Show(root =>
        {
            page = root.Add("Page").Fill().Scroll(0, Margins.Sides(300, 0));
            for (var i = 0; i < 200; i++) page.Field();
        });
        var view = page.GetAbove<ScrollView>()!;
        host.Press(page.Children[0]);
        host.Type("34");
        host.Drag(new(1900, 200), new(1900, 700));
        host.Run(0.1);
        host.Pointer = pointer;
        // Here the one press does two things: it stops the page and moves the focus to the field
        // below it. Otherwise the "7" would end up behind the "34" in the first field.
        host.PressAt(new(400, 700));
        var stopped = view.Offset;
        host.Type("7");
        // The new focus must not set the page in motion again, as it might in order to show the
        // field or its caret.
        host.Run(0.5);
        Assert.Equal(stopped, view.Offset);
        Assert.Equal(["34", "7"], page.GetAll<TextField>().Select(field => field.Text).Where(text => text != ""));
    }

    [Theory]
    [InlineData(2, 0, true)]
    [InlineData(200, 0, false)]
    [InlineData(0, 0, true)]
    [InlineData(0, 9, false)]
    public void The_wheel_moves_the_page_where_a_list_or_a_field_has_nothing_to_scroll(int rows, int lines, bool moves)
    {
        Node page = null!, inner = null!;
        host.Show(root =>
        {
            page = root.Add("Page").Fill().Scroll();
            // Without rows there is a field that shows 3 lines. A text of n line breaks has n + 1
            // lines: 9 of them give 10 lines and something to scroll, 0 give an empty field and
            // nothing.
            inner = rows > 0 ? page.Add("List").Sized(height: 600) : page.Field(text: new('\n', lines), lines: 3).Node;
            if (rows > 0) inner.List(rows, (row, i) => row.Text($"Row {i}"));
            page.Add("Rest").Sized(height: 3000);
        });
        host.StepFrame();
        // A field is given the focus first, because it takes the wheel only while it is edited. A
        // list needs no focus for that.
        inner.Get<TextField>()?.TakeFocus();
        host.Scroll(inner.WorldPosition, new(0, -1));
        host.StepFrame();
        Assert.Equal(moves, page.GetAbove<ScrollView>()!.Offset > 0);
    }

    /// <param name="across">How far the pointer goes along the line, as a share of the field's width.</param>
    /// <param name="texts">What another field, that was used before, and this one say after somebody has typed on.</param>
    [Theory]
    [InlineData(0, 0, 300, "words", "beforex, words")]
    [InlineData(0, 0, 0, "words", "before, xwords")]
    [InlineData(0, 0.9f, 300, "words", "before, x")]
    [InlineData(-1, 0.9f, 300, "words", "before, x")]
    [InlineData(0, 0.9f, -600, "more\nlines\nthan\nthe\nfield\nshows", "before, x")]
    public void A_finger_that_pulls_at_a_field_only_scrolls_the_page_but_it_can_mark_text(
        int pointer, float across, float up, string text, string texts)
    {
        TextField before = null!, field = null!;
        host.Show(root =>
        {
            var page = root.Add("Page").Fill().Scroll();
            before = page.Field(text: "before");
            field = page.Field(text: text, lines: text.Contains('\n') ? 3 : 1);
            page.Add("Rest").Sized(height: 3000);
        });
        host.StepFrame();
        host.Press(before.Node);
        host.Run(1);
        // Corners run from the lower left by the lower right and upper right to the upper left,
        // which is number 3. The press so lands 45 units inside the field, before its first
        // letter.
        var start = field.Node.WorldCorners()[3] + new Vector2(45, -45);
        var way = new Vector2(across * field.Node.Width, up);
        host.PointerDown(start, pointer);
        for (var part = 0.1f; part <= 1; part += 0.1f)
        {
            host.StepFrame();
            host.PointerMove(start + part * way, pointer);
        }
        host.PointerUp(start + way, pointer);
        host.StepFrame();
        // Either the page has moved and the focus stayed with the other field, or the page stands
        // still and this field has the focus. Both or neither would be wrong.
        Assert.Equal(before.Focused, field.Node.GetAbove<ScrollView>()!.Offset > 0);
        host.Type("x");
        // The "x" shows where caret and selection are: at the end of "before" after a mere scroll,
        // before "words" after a press, and in place of the whole text after a pull along the
        // line.
        Assert.Equal(texts, $"{before.Text}, {field.Text}");
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void What_is_typed_while_a_finger_is_still_on_a_field_goes_there_unless_a_question_has_come(bool isAsked)
    {
        TextField field = null!;
        host.Show(root =>
        {
            var page = root.Add("Page").Fill().Scroll();
            page.Field().TakeFocus();
            field = page.Field();
            page.Add("Rest").Sized(height: 3000);
        });
        host.StepFrame();
        var place = field.Node.WorldPosition;
        host.PointerDown(place, 0);
        host.StepFrame();
        if (isAsked)
        {
            var question = host.Scenes.Lasting.Root.Add("Question").Fill();
            question.Add(new Layer { Order = 1, Modal = true });
            // From here on, the variable means the field of the question, which is to get both
            // letters. The finger is still down on the page's field, and lifting it must not take
            // the focus back there.
            field = question.Field();
            field.TakeFocus();
        }
        host.Type("x");
        host.PointerUp(place, 0);
        host.StepFrame();
        host.Type("y");
        Assert.Equal("xy", field.Text);
    }

    /// <summary>A finger of somebody who trembles, say.</summary>
    [Theory]
    [InlineData(false, 4.9f, true)]
    [InlineData(false, 5.3f, false)]
    [InlineData(true, 1.9f, true)]
    [InlineData(true, 2.2f, false)]
    public void A_press_may_slip_further_where_nothing_can_be_scrolled(bool scrolls, float millimetres, bool counts)
    {
        host.Show(root =>
        {
            var page = root.Add("Page").Fill().Scroll();
            // The button is 600 high so that the slip ends on it. What decides is the length of
            // the way, not whether the pointer has left the button.
            page.Button("Choice", () => diary.Add("chosen")).Node.Sized(height: 600);
            if (scrolls) page.Add("Rest").Sized(height: 3000);
        });
        host.StepFrame();
        var place = host.Find("Choice").WorldPosition;
        // Turns millimetres into dots: at 254 dots per inch, 1.9 mm would be 19. The limit lies
        // between 4.9 and 5.3 mm where nothing scrolls, and between 1.9 and 2.2 mm where the page
        // does.
        host.Drag(place, place + new Vector2(0, millimetres / 25.4f * host.Engine.Screen.DotsPerInch));
        Assert.Equal(counts, diary.Count == 1);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_thumb_that_rests_on_a_page_keeps_nobody_from_going_on(bool byKey)
    {
        Node page = null!;
        Button next = null!;
        host.Show(root =>
        {
            page = root.Add("Page").Fill(0, 200, 0, 0).Scroll();
            for (var i = 0; i < 200; i++) page.Button($"Choice {i}", () => { });
            next = root.Button("Next", () => { });
            next.Node.At(Align.LowerCenter, new(0, 100), new(400, 100));
        });
        (next.IsMain, next.Passes) = (true, page.GetAbove<ScrollView>());
        // This finger stays down on the page until the test ends. A page held like that would
        // follow the finger alone, but the button whose Passes names its view has to scroll it on
        // nevertheless.
        host.PointerDown(new(100, 800), 0);
        host.Run(1);
        host.Pointer = 1;
        // Enter reaches the button without a pointer, as it is the main one. Otherwise a second
        // finger presses it while the first one rests.
        if (byKey) host.PressKey(Key.Enter);
        else host.Press("Next");
        host.Run(1);
        Assert.True(next.Passes!.Offset > 500);
    }

    [Fact]
    public void What_somebody_is_about_to_press_stays_there_while_lines_above_it_come_and_go()
    {
        Node? warning = null, next = null;
        host.Show(root =>
        {
            var page = root.Add("Page").Fill().Scroll();
            warning = page.Text("Warning").Node;
            next = page.Button("Next").Node;
        });
        var view = next!.GetAbove<ScrollView>()!;
        var place = next.WorldPosition;
        host.PointerMove(place);
        foreach (var isShown in new[] { false, true, false })
        {
            host.StepFrame();
            // Keep runs the change and makes up for it at once: the button is compared before the
            // next frame, so that not a single picture shows it elsewhere.
            view.Keep(() => warning!.Active = isShown);
            Assert.Equal(place, next.WorldPosition);
            host.StepFrame();
            Assert.False(view.More.Active);
        }
        host.Scroll(place, new(0, -1));
        host.Run(0.1);
        // Holding the button in place lasts only until somebody scrolls. All lines fit on the
        // screen, so the page then belongs at its beginning.
        Assert.Equal(0, view.Offset);

        warning!.Get<Label>()!.Text = string.Join('\n', Enumerable.Repeat("A long text", 20));
        host.StepFrame();
        // Twenty lines vanish above the button this time, and the page has to stand at its
        // beginning afterwards.
        view.Keep(next, () => warning.Active = false);
        Assert.Equal(0, view.Offset);
    }

    [Fact]
    public void A_field_takes_what_its_kind_allows()
    {
        TextField? number = null, name = null;
        host.Show(root =>
        {
            var column = root.Centered(600);
            number = column.Field("Age", kind: TextFieldKind.Integer);
            name = column.Field("Name");
            number.Changed += text => diary.Add($"age {text}");
            number.Ended += text => diary.Add($"age is {text}");
        });
        host.StepFrame();
        host.Press("Age");
        // None of these letters is a digit, so the text stays empty, Changed isn't raised, and the
        // hint tells why. The "x" further down is dropped in the same way.
        host.Type("thirty");
        Assert.Equal(("", "Only digits"), (number!.Text, number.Hint));
        host.Type("4");
        host.Type("x");
        host.Type("2");
        host.PressKey(Key.Backspace);
        host.Type("7");
        host.PressKey(Key.Tab);
        host.Type("José Ángel");
        // Ctrl+Left goes to the start of "Ángel", Shift+Home marks "José " up to the start of the
        // line, and the cut leaves "Ángel". After End and a space, the paste gives "Ángel José ".
        host.PressKey(Key.Left, Key.LeftControl);
        host.PressKey(Key.Home, Key.LeftShift);
        host.PressKey(Key.X, Key.LeftControl);
        host.PressKey(Key.End);
        host.Type(" ");
        host.PressKey(Key.V, Key.LeftControl);
        // A text set by code raises neither Changed nor Ended, so the diary has no entry for it.
        // "age is 47" came from the Tab key, which left the field.
        number!.Text = "1";
        Assert.Equal(["age 4", "age 42", "age 4", "age 47", "age is 47"], diary);
        Assert.Equal("Ángel José ", name!.Text);
    }

    [Fact]
    public void What_is_typed_after_the_tab_key_takes_the_place_of_what_stands_in_the_next_field()
    {
        TextField? maximum = null, script = null;
        host.Show(root =>
        {
            var column = root.Centered(600);
            column.Field("Minimum", "-20");
            maximum = column.Field("Maximum", "90");
            script = column.Field("Script", "void Run()", lines: 3);
        });
        host.StepFrame();
        host.Press("-20");
        // Tab marks the whole text of a field with one line, so "80" replaces "90". In the field
        // with several lines nothing is marked and the caret stands at the start, so "// " is put
        // before the script.
        host.PressKey(Key.Tab);
        host.Type("80");
        host.PressKey(Key.Tab);
        host.Type("// ");
        Assert.Equal(("80", "// void Run()"), (maximum!.Text, script!.Text));
    }

    /// <summary>
    /// A comma, or its counterpart in other scripts, becomes a point, and other digits become 0 to
    /// 9. What may separate two numbers closes the number once digits stand there: "3-4" stays 3,
    /// and "4.5" as an integer stays 4 instead of becoming 45. Letters are merely passed over, so
    /// "--3x4" gives -34.
    /// </summary>
    [Theory]
    [InlineData(TextFieldKind.Decimal, "4,5", "4.5")]
    [InlineData(TextFieldKind.Decimal, "4.5", "4.5")]
    [InlineData(TextFieldKind.Decimal, "1,234.5", "1.234")]
    [InlineData(TextFieldKind.Integer, "4,5", "4")]
    [InlineData(TextFieldKind.Integer, "4.5", "4")]
    [InlineData(TextFieldKind.Integer, "3-4", "3")]
    [InlineData(TextFieldKind.Decimal, "2.5 – 3", "2.5")]
    [InlineData(TextFieldKind.Decimal, "2/3", "2")]
    [InlineData(TextFieldKind.Integer, "1:30", "1")]
    [InlineData(TextFieldKind.Integer, "--3x4", "-34")]
    [InlineData(TextFieldKind.Decimal, "/1e3", "13")]
    [InlineData(TextFieldKind.Integer, "۳۵", "35")]
    [InlineData(TextFieldKind.Integer, "３５．５", "35")]
    [InlineData(TextFieldKind.Decimal, "४٫५", "4.5")]
    [InlineData(TextFieldKind.Decimal, "４，５", "4.5")]
    public void What_a_number_cant_take_never_makes_it_larger(TextFieldKind kind, string typed, string shown)
    {
        TextField? field = null;
        host.Show(root => field = root.Centered(600).Field("Level", kind: kind));
        host.StepFrame();
        host.Press("Level");
        foreach (var letter in typed) host.Type($"{letter}");
        Assert.Equal(shown, field!.Text);
        // Deleting opens a closed number again: "1.234" becomes "1.23" and then takes the 7. For
        // "4" the field is empty in between.
        host.PressKey(Key.Backspace);
        host.Type("7");
        Assert.Equal(shown[..^1] + "7", field.Text);
    }

    [Theory]
    [InlineData(TextFieldKind.Integer, "12", "1.2")]
    [InlineData(TextFieldKind.Decimal, "-1.5", "NaN")]
    [InlineData(TextFieldKind.Alphanumeric, "É7", "a b")]
    [InlineData(TextFieldKind.Plain, "one line", "two\nlines")]
    public void A_paste_is_held_to_the_kind_of_the_field(TextFieldKind kind, string good, string bad)
    {
        TextField? field = null;
        host.Show(root => field = root.Centered(600).Field("Field", kind: kind));
        host.StepFrame();
        host.Press("Field");
        host.Engine.ClipboardText = bad;
        host.PressKey(Key.V, Key.LeftControl);
        // A number or alphanumeric field refuses an unfit paste as a whole instead of picking out
        // what would fit: "1.2" must not become 12. A plain field of one line takes the text, with
        // a space for the line break.
        Assert.Equal(kind == TextFieldKind.Plain ? "two lines" : "", field!.Text);
        // The plain field holds "two lines" by now. With everything marked, the good paste
        // replaces it and the same comparison works for all kinds.
        field.SelectAll();
        // Spreadsheets copy the end of the line along.
        host.Engine.ClipboardText = kind is TextFieldKind.Integer or TextFieldKind.Decimal ? $" {good}\r\n" : good;
        host.PressKey(Key.V, Key.LeftControl);
        Assert.Equal(good, field.Text);
    }

    /// <summary>An 8 that somebody types where one stands already must not become 88, but nobody loses what they have typed themselves.</summary>
    [Theory]
    [InlineData("code", "8")]
    [InlineData("code beside", "8")]
    [InlineData("code dialog", "8")]
    [InlineData("title", "8")]
    [InlineData("enter", "8")]
    [InlineData("press", "88")]
    [InlineData("press beside", "88")]
    [InlineData("code End", "88")]
    [InlineData("code End dialog", "88")]
    [InlineData("code End title", "88")]
    [InlineData("code End enter", "88")]
    public void What_stands_in_a_field_gives_way_until_somebody_has_touched_it(string ways, string text)
    {
        TextField? field = null;
        host.Show(root =>
        {
            var page = root.Centered(600);
            page.Add<TypingBeside>();
            page.Text("Beside");
            var before = page.Field("Before");
            var title = page.Text("Title");
            title.CatchesPointer = true;
            field = page.Field("Name", "8");
            title.Node.Add<Touchable>().Clicked += _ => field.TakeFocus();
            before.Confirmed += field.TakeFocus;
        });
        host.StepFrame();
        // Ways to get to the field, and things that happen afterwards. "code", "title" and "enter"
        // bring the focus by a call, "press" by the pointer. Only "press" and "End" count as
        // touching the field, so only after them is the 8 added to the one that stands there.
        Dictionary<string, Action> deeds = new()
        {
            ["code"] = field!.TakeFocus,
            ["enter"] = () => host.Press("Before"),
            ["press"] = () => host.PressAt(field.Node.WorldPosition + new Vector2(250, 0)),
            ["beside"] = () => host.Press("Beside"),
            ["title"] = () => host.Press("Title"),
            ["End"] = () => host.PressKey(Key.End),
            ["dialog"] = () => host.Scenes.Lasting.Root.Add("Dialog").Add(new Layer { Modal = true, Order = 1 }),
        };
        foreach (var way in ways.Split(' '))
        {
            deeds[way]();
            host.StepFrame();
            // Two ways need a second half after a frame: Enter confirms the field before, whose
            // handler passes the focus on, and the dialog is taken away again. When the focus
            // returns, the field still has to know whether somebody had touched it.
            if (way == "enter") host.PressKey(Key.Enter);
            if (way == "dialog") host.Scenes.Lasting.Root.DestroyChildren();
            host.StepFrame();
        }
        host.Type("8");
        Assert.Equal(text, field.Text);
    }

    /// <summary>People press beside a field, tick a box or scroll, and type on. Nothing that they see there gets lost, and nothing else comes in.</summary>
    [Theory]
    [InlineData(TextFieldKind.Integer, 1, "4 . beside 5", "4")]
    [InlineData(TextFieldKind.Decimal, 1, "4 . 5 . beside 6", "4.5")]
    [InlineData(TextFieldKind.Integer, 1, "4 . beside Backspace 7", "7")]
    [InlineData(TextFieldKind.Integer, 1, "4 . cleared 7", "7")]
    [InlineData(TextFieldKind.Integer, 1, "73 beside Ctrl+A 5", "5")]
    [InlineData(TextFieldKind.Plain, 1, "bc beside Home a beside End d", "abcd")]
    [InlineData(TextFieldKind.Password, 1, "ab beside Ctrl+V c", "abCopiedc")]
    [InlineData(TextFieldKind.Plain, 3, "a Enter b beside Up 1", "a1\nb")]
    [InlineData(TextFieldKind.Plain, 1, "a tick blank b", "ab")]
    [InlineData(TextFieldKind.Plain, 1, "a tick beside blank b", "a b")]
    [InlineData(TextFieldKind.Plain, 3, "a tick b blank c", "ab c")]
    [InlineData(TextFieldKind.Plain, 1, "a scroll b", "ab")]
    [InlineData(TextFieldKind.Plain, 1, "a flick b", "ab")]
    [InlineData(TextFieldKind.Plain, 3, "ab scroll Backspace", "a")]
    [InlineData(TextFieldKind.Plain, 1, "ab nothing Ctrl+A Ctrl+V", "ab")]
    [InlineData(TextFieldKind.Integer, 1, "12 nothing Ctrl+A Ctrl+V", "12")]
    [InlineData(TextFieldKind.Password, 1, "ab Ctrl+A Ctrl+X", "ab")]
    public void What_is_typed_on_lands_where_it_is_meant(TextFieldKind kind, int lines, string done, string text)
    {
        TextField? field = null;
        host.Show(root =>
        {
            var page = root.Add("Page").Fill().Scroll();
            page.Add<TypingBeside>();
            page.Text("Beside");
            page.Toggle("Tick");
            field = page.Field(lines: lines, kind: kind);
            page.Add("Rest").Sized(height: 3000);
        });
        host.StepFrame();
        field!.TakeFocus();
        host.Engine.ClipboardText = "Copied";
        // Performs the words one by one. The named steps are tried first, then "Ctrl+", since
        // "Ctrl+A" starts with a capital too; other words with a capital are names of keys, and
        // the rest is typed. "bc beside Home a" types bc, presses beside the field, goes to the
        // start and types a, which gives "abc".
        foreach (var step in done.Split(' '))
        {
            if (step == "beside") host.Press("Beside");
            else if (step == "tick") host.Press("Tick");
            else if (step == "scroll") host.Scroll(host.Engine.Screen.Size / 2, new(0, -10));
            else if (step == "flick") host.Drag(new(1900, 200), new(1900, 900));
            else if (step == "cleared") field.Text = "";
            else if (step == "nothing") host.Engine.ClipboardText = "";
            else if (step == "blank") host.Type(" ");
            else if (step.StartsWith("Ctrl+", StringComparison.Ordinal)) host.PressKey(Enum.Parse<Key>(step[5..]), Key.LeftControl);
            else if (char.IsAsciiLetterUpper(step[0])) host.PressKey(Enum.Parse<Key>(step));
            else host.Type(step);
            host.StepFrame();
        }
        host.Run(1);
        Assert.Equal(text, field.Text);
        // Wheel and flick have moved the field away from its place. Typing on has to bring it back
        // into sight, not only change its text.
        Assert.InRange(field.Node.WorldPosition.Y, 0, host.Engine.Screen.Size.Y);
    }

    /// <summary>The page glides on to the end of the field, until the next press stops it.</summary>
    [Fact]
    public void What_is_typed_after_a_tick_lands_in_the_field_that_was_pressed_even_if_its_end_is_out_of_sight()
    {
        Node page = null!;
        host.Show(root =>
        {
            page = root.Add("Page").Fill().Scroll();
            page.Add<TypingBeside>();
            for (var i = 0; i < 40; i++)
            {
                page.Toggle($"Box {i}");
                page.Field(lines: 3);
            }
        });
        host.StepFrame();
        var view = page.GetAbove<ScrollView>()!;
        host.PressAt(view.More.WorldPosition);
        TextField? field = null;
        // Stops in the midst of the movement, as soon as a field has its lower edge below the
        // screen while its centre is still in sight and can be pressed.
        host.RunUntil(() => (field = page.GetAll<TextField>().FirstOrDefault(IsCut)) is not null);
        host.PressAt(field!.Node.WorldPosition with { X = 300 });
        // Boxes and fields take turns among the children, so the one before the field is its box.
        // Ticking it must not keep the next letter from the field.
        host.Press(page.Children[page.Children.IndexOf(field.Node) - 1]);
        host.Type("x");
        Assert.Equal("x", field.Text);

        bool IsCut(TextField field) => field.Node.WorldCorners()[0].Y < 0 && field.Node.WorldPosition.Y > 10;
    }

    [Fact]
    public void A_number_that_was_refused_is_refused_again()
    {
        TextField? field = null;
        host.Show(root =>
        {
            field = root.Centered(600).Field("Level", "5", TextFieldKind.Integer);
            field.Ended += typed =>
            {
                diary.Add(typed);
                // The handler changes the text while the field is still reporting its end, and
                // this value has to be the one that remains.
                field.Text = "5";
            };
        });
        host.StepFrame();
        // The second round types the same number as the first. A field that compared it with what
        // it reported last would say nothing, and the refused 500 would stay. Escape, at the end,
        // reports it as well.
        for (var time = 0; time < 2; time++)
        {
            host.Press(field!.Node);
            field.SelectAll();
            host.Type("500");
            host.PressKey(Key.Enter);
            Assert.Equal("5", field.Text);
        }
        field!.SelectAll();
        host.Type("500");
        host.PressKey(Key.Escape);
        Assert.Equal(["500", "500", "500"], diary);
    }

    [Theory]
    [InlineData(1, "m")]
    [InlineData(3, "m\n")]
    public void Whoever_deletes_most_of_a_long_text_sees_the_rest(int lines, string part)
    {
        TextField? field = null;
        host.Show(root => field = root.Centered(600).Field("Text", lines: lines));
        host.StepFrame();
        host.Press("Text");
        for (var i = 0; i < 60; i++) host.Type(part);
        var view = field!.View!;
        var corners = view.Node.WorldCorners();
        // After 60 repeats the view has scrolled along with the caret and the beginning is out of
        // sight. Without this, the checks below would prove nothing.
        Assert.NotEqual(0, FirstInSight());
        while (field.Text.Length > 3) host.PressKey(Key.Backspace);
        Assert.Equal(0, FirstInSight());
        field.Text = string.Concat(Enumerable.Repeat(part, 60));
        host.PressKey(Key.End, Key.LeftControl);
        // The caret stood at the end of the long text. The view must not stay scrolled to a place
        // that the short text no longer has.
        field.Text = "new";
        host.StepFrame();
        Assert.Equal(0, FirstInSight());

        // The index of the character at the upper left corner of the view, one unit below its
        // edge. It is 0 while the beginning is in sight.
        int FirstInSight() => view.CharacterAt(new(corners[0].X, corners[2].Y - 1));
    }

    /// <summary>Whoever writes another word in its place means all of it, and nothing around it.</summary>
    [Theory]
    [InlineData("Did you hear the tones?", 19, "Did you hear the voice?")]
    [InlineData("(my_tones)", 1, "(voice)")]
    [InlineData("", 0, "voice")]
    public void A_double_click_selects_a_word(string text, int at, string then)
    {
        TextField? field = null;
        host.Show(root => field = root.Centered(1000).Field("Text", text));
        host.StepFrame();
        var corners = field!.Node.WorldCorners();
        // Starts at the middle of the left edge and goes right until the wanted character is
        // reached. Index 19 is the "n" in "tones", so the click lands within the word; the
        // question mark isn't part of it, while the underscore in "my_tones" is.
        var place = (corners[0] + corners[3]) / 2 + Vector2.UnitX;
        while (field.View!.CharacterAt(place) < at) place.X++;
        for (var click = 0; click < 2; click++)
        {
            host.PointerDown(place);
            // A hand shakes a little. The way of one unit must neither mark text like a pull nor
            // keep the second click from making a double one.
            host.PointerMove(place += Vector2.UnitX);
            host.PointerUp(place);
            host.StepFrame();
        }
        host.Type("voice");
        Assert.Equal(then, field.Text);
    }

    [Fact]
    public void Keys_move_within_the_lines_of_a_field()
    {
        TextField? field = null;
        host.Show(root => field = root.Centered(600).Field("Notes", "one\ntwo\nthree", lines: 4));
        host.StepFrame();
        field!.TakeFocus();
        // From the end of "three", Up goes to "two", where Home and "2" give "2two". End and Enter
        // add an empty line below it, and Delete at the very start takes the "o" of "one".
        host.PressKey(Key.End, Key.LeftControl);
        host.PressKey(Key.Up);
        host.PressKey(Key.Home);
        host.Type("2");
        host.PressKey(Key.End);
        host.PressKey(Key.Enter);
        host.PressKey(Key.Home, Key.LeftControl);
        host.PressKey(Key.Delete);
        Assert.Equal("ne\n2two\n\nthree", field.Text);

        // Behind a line break at the end, the caret stands on a line of its own.
        host.PressKey(Key.End, Key.LeftControl);
        host.PressKey(Key.Enter);
        // Enter has put the caret on an empty line behind "three". Up leads from there to the
        // start of "three", so "1 " is put before it.
        host.PressKey(Key.Up);
        host.Type("1 ");
        Assert.Equal("ne\n2two\n\n1 three\n", field.Text);
    }

    [Fact]
    public void A_field_for_code_indents_and_takes_the_wheel_while_it_is_edited()
    {
        TextField? script = null;
        host.Show(root =>
        {
            var page = root.Add("Page").Fill().Scroll();
            script = page.Field(text: string.Join('\n', Enumerable.Range(1, 40)), lines: 8);
            script.Code = true;
            page.Add("Rest").Sized(height: 3000);
        });
        host.StepFrame();
        var page = script!.Node.GetAbove<ScrollView>()!;
        var middle = host.Engine.Screen.Size / 2 + new Vector2(0, 400);
        // The field lies below the pointer but isn't being edited, so the wheel moves the page, by
        // 160 for one notch. The next scroll takes it back to 0 for the checks that follow.
        host.Scroll(middle, new(0, -1));
        host.StepFrame();
        Assert.Equal(160, page.Offset);
        host.Scroll(middle, new(0, 1));
        host.StepFrame();

        host.Press(script.Node);
        host.PressKey(Key.Home, Key.LeftControl);
        // In a field for code, Tab stays in the field and puts in four spaces, and so does a typed
        // tab character. Both together give the eight before "next1".
        host.PressKey(Key.Tab);
        host.Type("\tnext");
        // The field has the focus now and has lines to scroll, so the same turn of the wheel
        // leaves the page at 0.
        host.Scroll(middle, new(0, -1));
        host.StepFrame();

        Assert.StartsWith("        next1\n", script.Text);
        Assert.Equal(0, page.Offset);

        // The caret lies far below what the field shows, but the field is in sight.
        host.PressKey(Key.End, Key.LeftControl);
        // Turns the field back to its first lines while the caret stays in the last. Typing has to
        // scroll the field to the caret, but not the page, which shows the field already.
        host.Scroll(middle, new(0, 20));
        host.Type("!");
        host.StepFrame();
        Assert.Equal(0, page.Offset);
    }

    [Fact]
    public void A_list_opens_over_everything_scrolls_and_gives_the_choice()
    {
        DropDown? ears = null;
        var choices = Enumerable.Range(1, 30).Select(i => $"Choice {i}").ToArray();
        host.Show(root => ears = root.Centered(600).DropDown(choices, changed: choice => diary.Add($"{choice}")));
        host.StepFrame();
        host.Press(ears!.Node);
        host.StepFrame();
        // The list shows only part of its 30 choices at first. Choice 12 is out of sight, so the
        // host can't press it until the list has been scrolled.
        Assert.Throws<InvalidOperationException>(() => host.Press("Choice 12"));
        host.Scroll(host.Engine.Screen.Size / 2 - new Vector2(0, 200), new(0, -8));
        host.Run(0.5);
        host.Press("Choice 12");
        // Choices count from 0, so "Choice 12" is reported as 11.
        Assert.Equal(["11"], diary);
        Assert.Equal("Choice 12", ears.Label.Text);
        Assert.False(host.Shows("Choice 13"));

        // It opens where the choice stands.
        ears.Chosen = 24;
        host.Press(ears.Node);
        // With 24 chosen, the list opens around "Choice 25". Its neighbour can so be pressed
        // without any scrolling, which wouldn't work if the list opened at its beginning.
        host.Press("Choice 24");
        Assert.Equal(23, ears.Chosen);
    }

    [Theory]
    [InlineData(0, true)]
    [InlineData(1, false)]
    public void An_open_list_says_what_its_choices_are_for_where_there_is_room_beside_it(float side, bool hasRoom)
    {
        DropDown? ears = null;
        host.Show(root =>
        {
            ears = root.DropDown(["Left", "Right", "Both"], changed: choice => diary.Add($"{choice}"));
            // There may be fewer purposes than choices, and empty ones: "Left" has an empty one
            // and "Both" has none.
            ears.Purposes = ["", string.Join(' ', Enumerable.Repeat("The better ear of most people.", 5))];
            // With the same share for pivot and anchor, the field touches the left edge of the
            // screen at 0 and the right edge at 1, where nothing fits beside it.
            ears.Node.Pivot = new(side, 0.5f);
            ears.Node.At(new(side, 0.5f), default, ears.Node.Size);
        });
        host.StepFrame();
        host.Press(ears!.Node);
        host.StepFrame();
        Assert.Equal(hasRoom, host.Shows("The better ear"));
        // Corner 1 is the lower right one. The panel has to reach at least as far right as the
        // field, but not beyond the screen.
        Assert.InRange(host.Find("Panel").WorldCorners()[1].X, ears.Node.WorldCorners()[1].X, host.Engine.Screen.Width);
        // The text beside a choice belongs to it: pressing that chooses "Right" as well, which is
        // number 1.
        host.Press(hasRoom ? ears.Purposes[1] : "Right");
        Assert.Equal(["1"], diary);
    }

    [Fact]
    public void What_a_choice_changes_leaves_its_field_where_it_is()
    {
        DropDown? ears = null;
        host.Show(root =>
        {
            var page = root.Add("Page").Fill().Scroll();
            var warning = page.Text("Warning").Node;
            warning.Active = false;
            // Choosing puts a line above the field. Left to itself, the layout would push the
            // field down by the height of that line.
            ears = page.DropDown(["Left", "Right"], 0, _ => warning.Active = true);
            page.Add("Rest").Sized(height: 3000);
        });
        host.StepFrame();
        var place = ears!.Node.WorldPosition;
        host.Press(ears.Node);
        host.Press("Right");
        host.Run(0.1);
        Assert.Equal(place, ears.Node.WorldPosition);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_tab_key_leads_on_from_a_list_that_was_closed(bool chooses)
    {
        DropDown? ears = null;
        host.Show(root =>
        {
            var column = root.Centered(600);
            column.Button("Back", () => diary.Add("back"));
            ears = column.DropDown(["Left", "Right"], 0);
            column.Button("Next", () => diary.Add("next"));
        });
        host.StepFrame();
        host.Press(ears!.Node);
        if (chooses) host.Press("Right");
        else host.PressKey(Key.Escape);
        // The focus has to return from the closed list to its field. If it were lost, Tab would
        // begin with the first button, and Enter would write "back".
        host.PressKey(Key.Tab);
        host.PressKey(Key.Enter);
        Assert.Equal(["next"], diary);
    }

    [Fact]
    public void Keys_reach_nothing_behind_a_dialog()
    {
        Node? dialog = null;
        host.Show(root =>
        {
            // These key strokes belong to the screen behind the dialog. While the modal layer is
            // there, Enter goes to its primary button alone; once the dialog is destroyed, it
            // gives the answer.
            root.Add(new KeyStrokes(new Dictionary<Key, Action> { [Key.Enter] = () => diary.Add("answer") }));
            dialog = root.Add("Dialog");
            dialog.Add(new Layer { Order = 1, Modal = true });
            dialog.Button("Go on", () => diary.Add("go on"), ButtonStyle.Primary);
        });
        host.PressKey(Key.Enter);
        dialog!.Destroy();
        host.Run(1);
        host.PressKey(Key.Enter);
        Assert.Equal(["go on", "answer"], diary);
    }

    /// <summary>
    /// The bar separates runs. Closing two tags at once adds no empty run, as "c| d" shows. Unknown
    /// tags, an end without a beginning and a color that doesn't exist remain as text, so that
    /// nothing somebody wrote disappears.
    /// </summary>
    [Theory]
    [InlineData("<b>Bold</b> and <i>slanted</i>", "Bold| and |slanted")]
    [InlineData("a <color=red>b<size=60>c</size></color> d", "a |b|c| d")]
    [InlineData("1 < 2 <none> </b> <color=nowhere>x", "1 < 2 <none> </b> <color=nowhere>x")]
    public void Markup_is_read_and_anything_else_is_text(string text, string runs) =>
        Assert.Equal(runs, string.Join('|', Markup.Read(text, new(40)).Select(run => run.Text)));

    [Fact]
    public void Text_shrinks_to_fit_and_a_group_shares_the_size()
    {
        Label? longer = null, shorter = null;
        host.Show(root =>
        {
            longer = Shrinking(root, "A longer text than the other", new(300, 100));
            shorter = Shrinking(root, "Short", new(300, 100));
            // Alone, the short text would need less shrinking in the same room. Within a group,
            // the size that the longer one needs holds for both.
            longer.Group = shorter.Group = new();
        });
        Assert.InRange(longer!.ShownSize, 25, 45);
        Assert.Equal(longer.ShownSize, shorter!.ShownSize);
        Assert.InRange(longer.MeasuredSize.Y, 50, 100);
    }

    private static Label Shrinking(Node root, string text, Vector2 room) =>
        root.Add("Text").At(Align.Center, default, room).Add(new Label { Text = text, Size = 60, SmallestSize = 10 });

    [Fact]
    public void Text_shrinks_for_its_widest_word_but_not_where_a_column_has_room()
    {
        Label? word = null, roomy = null;
        host.Show(root =>
        {
            // The room is 400 high, so only the width of the second word forces a smaller size.
            // The height measured below is that of two lines, at 1.21 times the size each: the
            // word wasn't broken to make it fit.
            word = Shrinking(root, "illilillil WWWWWWWW", new(200, 400));
            roomy = root.Centered(600).Text("A text of several lines, all of which could be shown in their full size on this screen.");
            // A column gives its text the height it needs. A smallest size only permits shrinking,
            // and here there is no reason for it.
            roomy.SmallestSize = 10;
        });
        host.StepFrame();
        Assert.Equal(2 * 1.21f * word!.ShownSize, word.MeasuredSize.Y, 2f);
        Assert.Equal(Theme.TextSize, roomy!.ShownSize);
    }

    [Fact]
    public void Stacks_share_out_the_room()
    {
        Node? row = null;
        host.Show(root =>
        {
            row = root.Row("Row", 10, Margins.All(20)).At(Align.Center, default, new(1000, 200));
            row.Add("Fixed").Sized(100, 80);
            row.Add("One").Sized(height: 80).Flexible();
            row.Add("Three").Sized(height: 80).Flexible(3);
        });
        host.StepFrame();
        // Of 1000, margins take 2 * 20, gaps 2 * 10 and the fixed child 100, which leaves 840.
        // Shared 1 to 3, that is 210 and 630.
        Assert.Equal([100f, 210f, 630f], row!.Children.Select(child => MathF.Round(child.Width)));
        row.Children[1].Destroy();
        host.Engine.Arrange();
        // Without the second child there is one gap less and nobody to share with: 1000 - 40 - 10
        // - 100 = 850.
        Assert.Equal(850, row.Children[1].Width, 0.1f);
    }

    [Fact]
    public void A_grid_fills_its_rows_from_the_upper_left_and_a_shape_its_parent()
    {
        Node? grid = null, shape = null;
        host.Show(root =>
        {
            grid = root.Add("Grid").At(Align.LowerLeft, default, new(350, 500));
            grid.Add(new Grid { Cell = new(100), Spacing = new(20) });
            for (var i = 0; i < 4; i++) grid.Add($"Cell {i}");
            shape = grid.Children[3].Add("Shape");
            shape.Add(new FitAspect { Aspect = 2 });
        });
        host.StepFrame();
        // Three cells and two gaps take 340 of the 350, so the fourth cell starts a new row. The
        // upper row begins at 500 - 100 = 400, the next one 100 + 20 lower, at 280.
        Assert.Equal([new(0, 400), new(120, 400), new(240, 400), new(0, 280)], grid!.Children.Select(cell => cell.OffsetMin));
        // At an aspect of 2, the largest shape in a cell of 100 by 100 is 100 by 50. Centred, it
        // leaves 25 below.
        Assert.Equal((new Vector2(100, 50), new Vector2(0, 25)), (shape!.Size, shape.OffsetMin));
        grid.Get<Grid>()!.Columns = 2;
        host.Engine.Arrange();
        Assert.Equal(new(120, 280), grid.Children[3].OffsetMin);
    }

    /// <summary>As when a task ends, and another screen comes back.</summary>
    [Fact]
    public void What_a_routine_puts_on_the_screen_is_whole_in_its_first_picture()
    {
        var screen = host.Show(root => root.Add<Group>()).Root;
        screen.Need<Group>().Run(Build(screen));
        host.StepFrame();
        var first = host.Picture().Bytes;
        host.StepFrame();
        // The second picture has had one more frame to settle. If it equals the first, nothing was
        // still missing or out of place when the first was drawn.
        Assert.Equal(host.Picture().Bytes, first);

        static IEnumerator<Wait?> Build(Node root)
        {
            // Puts the building off to a later frame, after the screen itself has been laid out.
            // The new nodes then come up in the midst of a frame that is about to be drawn.
            yield return null;
            var column = root.Column().Fill().Stretched();
            column.Add("List").Flexible().List(3, (row, i) => row.Button($"Person {i}").Node.Fill());
            column.Add("Texts").Flexible().Scroll().Text("Two lines\nof text");
        }
    }

    [Fact]
    public void A_long_list_holds_only_the_rows_in_sight()
    {
        ListView list = null!;
        host.Show(root => list = root.Add("List").Fill()
            .List(10_000, (row, i) => row.Button($"Person {i}", () => diary.Add($"{i}")).Node.Fill()));
        host.StepFrame();
        host.Press("Person 3");
        list.Show(7000);
        host.StepFrame();
        host.Press("Person 7000");
        // Ten thousand rows are counted but only a few nodes exist. The callback still gets the
        // true index, so the button for 7000 reports 7000.
        Assert.InRange(list.Node.Children.Length, 5, 20);
        // The list stands near row 7000, which no longer exists. It has to come back to the rows
        // that are left, or "Person 1" couldn't be pressed.
        list.Count = 2;
        host.StepFrame();
        host.Press("Person 1");
        Assert.Equal(["3", "7000", "1"], diary);
        Assert.Equal(2, list.Node.Children.Length);
    }

    [Theory]
    [InlineData(2048, 1536, 3, 70, 400)] // There is room for all.
    [InlineData(2048, 1536, 30, 61, 305)] // Texts and pictures give way together.
    [InlineData(2048, 1536, 60, 52, 200)] // Only what is too long all the same is scrolled.
    [InlineData(1536, 2048, 3, 98, 560)] // An upright display has room for larger ones.
    public void What_is_to_be_read_is_as_large_as_the_page_allows(int width, int height, int sentences, float textSize, float pictureHeight)
    {
        // Takes the place of the field of the same name in this test, because the rows need
        // screens of different shapes.
        using var host = new HeadlessHost(width, height);
        Label text = null!;
        Node picture = null!;
        host.Show(root =>
        {
            var page = root.Add("Page").At(Align.Center, default, new(1600, 1100)).Scroll(givesWay: true);
            text = page.Reading(string.Concat(Enumerable.Repeat("Press the button. ", sentences)));
            // The miniature sits in a parent that takes part in the page's layout. Its height is
            // what shrinks or grows with the room.
            picture = page.Miniature("Picture", new(800, 400)).Parent!;
        });
        host.StepFrame();
        Assert.Equal(textSize, text.ShownSize, 5f);
        Assert.Equal(pictureHeight, picture.Height, 40f);
        // Sizes give way first and scrolling comes last: only the page with 60 sentences has a
        // range to scroll.
        Assert.Equal(sentences == 60, host.Scenes.GetAll<ScrollView>().Single().Range > 0);
    }
}
