/*
 * Plays the pages that people meet in a battery, such as forms, surveys, breaks and sound checks,
 * with simulated keys, presses, scrolling and time, and compares what is shown and logged. A test
 * hands its stages to Play, acts through host, and reads the outcome from the screen, BatteryLog
 * or ValueOf. Form elements are created as strings; a global in a script before the form, or an
 * extern in one after it, turns them into numbers or boxes, so the order of stages matters. Script
 * stages leave no record, so a form that follows one can still be the first entry of the log.
 */
using Quarl.Data;
using Quarl.Host;

namespace Brisel.Shell.Tests;

public sealed class PanelTests : ScreensHost
{
    [Fact]
    public void What_is_entered_reaches_variables_the_log_and_the_report()
    {
        var input = new InputStageInfo("About you", "Please fill this in.");
        // All four are created as strings. The externs of the script below make a box of glasses
        // and numbers of age and height, while name is not declared and stays a text.
        foreach (var key in new[] { "glasses", "age", "height", "name" }) input.AddElement(new($"Your {key}", typeof(string), key));
        var survey = new SurveyStageInfo
        {
            StageLabel = "Hearing",
            QuestionText = "Could you hear well?",
            LowerBoundText = "No",
            UpperBoundText = "Yes",
            ResponseVariable = "heard",
        };
        var report = new ReportStageInfo();
        foreach (var key in new[] { "age", "height", "glasses", "name", "heard" })
        {
            report.Elements.Add(new() { LabelText = key, Key = key });
        }
        var script = "extern int age; extern double height; extern bool glasses; void Run() { age = age + 1; height = height + 1.0 / 3; }";
        Play(input, survey, new ScriptStageInfo { ScriptText = script }, report);

        Press("Your glasses");
        host.Find("Your age").Parent!.GetAll<TextField>().Single().TakeFocus();
        // Only the first field was given the focus. The enter key leads on, so the texts land in
        // age, height and name in turn.
        foreach (var text in new[] { "70", "1.65", "Ada" })
        {
            host.Type(text);
            host.PressKey(Key.Enter);
        }
        host.Run(0.5);
        Press("Continue");
        Assert.True(host.Shows("Could you hear well?"));
        // The later choice replaces the earlier one, so 4 has to arrive and not 2.
        Press("2", "4", "Continue");
        // The script has run by now: 70 + 1 is 71, and 1.65 + 1/3 is 1.98333, which the report
        // shows as 1.98.
        Assert.Equal(["71", "1.98", "True", "Ada", "4"], report.Elements.Select(element => ValueOf(element.LabelText)));
        Press("Continue");

        var log = BatteryLog();
        // The script adds no record, so "Stage" stands for the report.
        Assert.Equal(["Input", "Survey", "Stage", "End"], log.Select(record => (string)record!["StageType"]!));
        // The form is logged as it was filled in, before the script changes the variables: 70
        // here, but 71 in the report.
        Assert.Equal("""{"glasses":true,"age":70,"height":1.65,"name":"Ada"}""", log[0]!["Values"]!.ToJsonString());
        Assert.Equal(
            ["Hearing", "Could you hear well?", "No", "Yes", "4"],
            log[1]!.AsObject().TakeLast(5).Select(value => $"{value.Value}"));
    }

    /// <summary>People press on the question, or miss the field, or ask to quit and stay. What they type then is meant.</summary>
    [Theory]
    [InlineData("Your age", """{"glasses":false,"name":"","age":72}""")]
    [InlineData("About you", """{"glasses":false,"name":"72","age":0}""")]
    [InlineData("Your age / 3 / Quit / No, go on", """{"glasses":false,"name":"","age":372}""")]
    [InlineData("Your name / 3 / Quit / Escape /  ", """{"glasses":false,"name":"3 72","age":0}""")]
    [InlineData("Your age / 3 / Your glasses", """{"glasses":true,"name":"","age":372}""")]
    [InlineData("Your age / 3 / About you / Backspace", """{"glasses":false,"name":"","age":72}""")]
    [InlineData("Your name / 3 / About you / Left", """{"glasses":false,"name":"723","age":0}""")]
    public void What_is_typed_after_a_press_beside_a_field_arrives(string before, string values)
    {
        PlayerData.GlobalData.IsLocked = false;
        var input = new InputStageInfo("About you", "");
        // The order matters: after a press on the title, typing goes to name, the first field that
        // takes text, and not to the box before it.
        foreach (var key in new[] { "glasses", "name", "age" }) input.AddElement(new($"Your {key}", typeof(string), key));
        Play(input, new ScriptStageInfo { ScriptText = "extern int age; extern bool glasses; void Run() { }" });
        foreach (var done in before.Split(" / "))
        {
            // Enum.TryParse also accepts digits as the number of a key, so "3" has to be caught
            // before it. What is neither typed nor a key is a text to press.
            if (done is "3" or " ") host.Type(done);
            else if (Enum.TryParse<Key>(done, out var key)) host.PressKey(key);
            else Press(done);
        }
        // These digits go in at the caret. After a 3 they make 372, with the caret moved left 723,
        // and with the 3 deleted 72.
        host.Type("72");
        Press("Continue");
        Assert.Equal(values, BatteryLog()[0]!["Values"]!.ToJsonString());
    }

    [Fact]
    public void Whoever_comes_to_the_way_out_by_keys_and_stays_goes_on_with_the_enter_key()
    {
        PlayerData.GlobalData.IsLocked = false;
        Play(new InstructionsStageInfo("First", ""), new InstructionsStageInfo("Second", ""));
        // Two tabs lead to the way out, the first enter key opens its question and the second one
        // stays. The third must then act on the page again.
        foreach (var key in new[] { Key.Tab, Key.Tab, Key.Enter, Key.Enter, Key.Enter })
        {
            host.PressKey(key);
            host.Run(1);
        }
        Assert.True(host.Shows("Second"));
    }

    /// <summary>Without that, whoever leaves out their age is 0 years old.</summary>
    [Theory]
    [InlineData("", """["age"] ["age"]""")]
    [InlineData("0", " ")]
    public void A_number_that_was_left_blank_is_marked_as_none(string age, string marks)
    {
        var input = new InputStageInfo();
        input.AddElement(new("Your age", typeof(string), "age"));
        Play(input, new ScriptStageInfo { ScriptText = "extern int age; void Run() { }" });
        // An empty text types nothing, so the field stays blank, whereas "0" is an answer and must
        // not be marked.
        host.Type(age);
        Press("Continue");
        // There are two records, the form's and the end's. A missing mark becomes an empty text,
        // so the single space between them means that neither has one.
        Assert.Equal(marks, string.Join(' ', BatteryLog().Select(record => record!["NotMeasured"]?.ToJsonString())));
    }

    /// <summary>One that is cut off would be another number, and send people into another group.</summary>
    [Theory]
    [InlineData("int", "7512345678", "2147483647")]
    [InlineData("long", "75123456789012345678", "7512345678")]
    [InlineData("ulong", "-1", "18446744073709551615")]
    [InlineData("uint", "7512345678", "4294967295")]
    [InlineData("short", "32768", "-32768")]
    [InlineData("ushort", "65536", "65535")]
    [InlineData("byte", "256", "255")]
    [InlineData("sbyte", "-129", "-128")]
    [InlineData("float", "7512345678901234567890123456789012345678", "7,5")]
    [InlineData("float", "7512345678", "7,5")]
    [InlineData("double", "7512345678901234567", "7,5")]
    [InlineData("decimal", "75123456789012345678901234567890", "7,5")]
    public void A_form_takes_every_kind_of_number_and_says_which_does_not_fit(string type, string beyond, string fitting)
    {
        // The rows exceed a type's range, such as 256 for byte, or its precision. 7512345678 is
        // within the range of float, but the nearest float is 7512345600, so the form has to
        // refuse it as well.
        var input = new InputStageInfo();
        foreach (var key in new[] { "first", "second" }) input.AddElement(new($"Your {key}", typeof(string), key));
        // The script copies both numbers into a global text, which the last record of the log
        // contains. This shows what later stages get to see.
        var read = $"extern {type} first; extern {type} second; global string both = ''; void Run() {{ both = $\"{{first}} {{second}}\"; }}";
        Play(input, new ScriptStageInfo { ScriptText = read }, new InstructionsStageInfo("Next", ""));
        host.Type(beyond);
        host.PressKey(Key.Enter);
        // A number that doesn't fit does not hold the enter key back here: this goes into the
        // second field, so two warnings are counted below.
        host.Type(beyond);
        host.Run(0.5);
        Assert.Equal(2, host.Texts().Count(text => text.EndsWith(" to be kept.")));
        // Selects all of the second field, so that the fitting number replaces what is there. The
        // first field keeps its warning.
        host.PressKey(Key.A, Key.LeftControl);
        host.Type(fitting);
        Assert.Equal(1, host.Texts().Count(text => text.EndsWith(" to be kept.")));
        // The button goes on in spite of the warning that is left.
        Press("Continue");
        Assert.True(host.Shows("Next"));
        Press("Continue");
        var (form, end) = (BatteryLog()[0]!, BatteryLog()[^1]!);
        // A decimal comma is accepted on entry, but the log and the script write a point: 7,5
        // becomes 7.5.
        var number = fitting.Replace(',', '.');
        // The number that was refused counts as 0 and is listed as not measured. It is neither cut
        // off nor set to the largest value.
        Assert.Equal($"{{\"first\":0,\"second\":{number}}} [\"first\"]", $"{form["Values"]!.ToJsonString()} {form["NotMeasured"]!.ToJsonString()}");
        Assert.Equal($"0 {number}", (string)end["ScriptContext"]!["both"]!);
    }

    /// <summary>Consent forms have whole sentences there.</summary>
    [Theory]
    [InlineData(1280, 800)]
    [InlineData(800, 1280)]
    [InlineData(640, 480)]
    public void Texts_beside_boxes_have_room_for_all_their_lines(int width, int height)
    {
        host.Resize(width, height);
        // The texts run from one line to many. Their lengths of 13, 37, 127 and 487 characters
        // also keep the keys below apart.
        string[] sentences = [.. new[] { 1, 5, 20, 80 }.Select(words => "I agree" + string.Concat(Enumerable.Repeat(" again", words)))];
        var form = new InputStageInfo("Consent", "");
        foreach (var sentence in sentences) form.AddElement(new(sentence, typeof(string), $"agrees{sentence.Length}"));
        // The script must come before the form, since its globals of type bool are what makes the
        // elements boxes.
        Play(Boxes(form.Elements.Select(element => element.Key)), form);
        Check();

        // The same sentences again as switches in a plain list, and below in a dialog, since each
        // of these lays out its boxes in its own place.
        host.Show(root =>
        {
            var list = root.Centered(1800);
            foreach (var sentence in sentences) list.AddSwitch(sentence, sentence, on: false, _ => { });
        });
        Check();

        foreach (var sentence in sentences)
        {
            ModalDialog.ShowInputToggleModal("Name", "What is it called?", sentence, (_, _, _) => { });
            host.Run(0.3);
            Check();
            // Each dialog is closed before the next one opens, so that Check measures the boxes of
            // one sentence at a time.
            host.Press("Cancel");
            host.Run(0.3);
        }

        void Check()
        {
            var boxes = host.Scenes.GetAll<Toggle>().Where(box => box.Running).ToArray();
            // Without this, a screen that shows no boxes could pass the next line.
            Assert.NotEmpty(boxes);
            // The labels together may be as high as the box, with one unit to spare for rounding.
            // The lower limit catches a box whose text has no height.
            Assert.All(boxes, box => Assert.InRange(box.Node.GetAll<Label>().Sum(text => text.MeasuredSize.Y), 1, box.Node.Height + 1));
        }
    }

    [Fact]
    public void What_is_wrong_with_the_last_number_of_a_long_form_is_in_sight()
    {
        var input = new InputStageInfo();
        string[] keys = [.. Enumerable.Range(1, 9).Select(number => $"x{number}")];
        foreach (var key in keys) input.AddElement(new($"Your {key}", typeof(string), key));
        Play(input, new ScriptStageInfo { ScriptText = string.Concat(keys.Select(key => $"extern int {key}; ")) + "void Run() { }" });
        // Eight presses lead from the first of the nine fields to the last.
        foreach (var _ in keys.Skip(1)) host.PressKey(Key.Enter);
        host.Type("7512345678");
        host.Run(0.5);
        var problem = host.Find("This number is too large to be kept.");
        // Corner 0 is at the bottom and Y grows upwards, so the lower edge of the warning must not
        // lie below that of the page.
        Assert.True(problem.WorldCorners()[0].Y >= problem.GetAbove<ScrollView>()!.Node.WorldCorners()[0].Y);
    }

    /// <summary>Scanners end each number with the enter key.</summary>
    [Fact]
    public void The_enter_key_leads_nobody_away_from_a_number_that_cant_be_kept()
    {
        var input = new InputStageInfo();
        input.AddElement(new("Your number", typeof(string), "number"));
        input.AddElement(new("Your name", typeof(string), "name"));
        Play(input, new ScriptStageInfo { ScriptText = "extern int number; void Run() { }" });
        // The first enter key does lead on to the name, but the two presses without text must not
        // get past the form while the number doesn't fit.
        foreach (var typed in new[] { "7512345678", "Ada", "", "" })
        {
            if (typed != "") host.Type(typed);
            host.PressKey(Key.Enter);
            host.Run(1);
        }
        Assert.True(host.Shows("too large to be kept"));
        // By now the focus has to be back in the number's field. Otherwise 75 would replace "Ada"
        // and the values below would differ.
        host.PressKey(Key.A, Key.LeftControl);
        host.Type("75");
        host.PressKey(Key.Enter);
        Press("Continue");
        Assert.Equal("""{"number":75,"name":"Ada"}""", BatteryLog()[0]!["Values"]!.ToJsonString());
    }

    /// <summary>Whoever only presses the large button reads a consent to its end, and answers each question, in a window of any shape.</summary>
    [Theory]
    [InlineData(1280, 800, 60)]
    [InlineData(800, 1280, 60)]
    [InlineData(640, 480, 20)]
    public void Nobody_passes_what_they_have_not_seen(int width, int height, int frameRate)
    {
        host.Resize(width, height);
        // Sets how much time one frame covers: 1/20 of a second is 0.05, so movements take coarser
        // steps in the smallest window.
        host.FrameSeconds = 1.0 / frameRate;
        var consent = new InputStageInfo("Consent", string.Join(' ', Enumerable.Repeat("I may stop at any time.", 80)));
        for (var number = 1; number <= 12; number++) consent.AddElement(new($"Question {number}", typeof(string), $"{number}"));
        Play(consent, new InstructionsStageInfo("Next", ""));

        // The button's place is kept, because the second press of a pair goes there whatever the
        // page shows by then.
        var (view, button) = (host.Find("Consent").GetAbove<ScrollView>()!, host.Find("Continue").WorldPosition);
        var (length, read, presses, typed) = (view.Content.Height, 0f, 0, new Dictionary<string, string>());
        while (!host.Shows("Next"))
        {
            // Where a page goes on, it fades away.
            var top = view.Offset > 0 ? view.Offset + 48 : 0;
            // The lowest 96 units count as unread while more follows, and the top 48 once the page
            // has moved. With a page 600 high, the first one is read to 504, so the next may start
            // at 456 at most, as 456 + 48 is 504.
            var end = view.Offset + view.Node.Height < length - 1 ? view.Offset + view.Node.Height - 96 : length;
            // The page must begin no lower than where reading stopped, or a strip would have been
            // skipped.
            Assert.InRange(top, 0, read);
            read = end;
            Node[] questions = [.. view.Content.Children.Where(part => part.Name.StartsWith("Question", StringComparison.Ordinal) && IsWithin(part, top, end))];
            // Only the first new question on a page gets an answer, without being pressed, so the
            // form itself must have put the focus there.
            var next = questions.FirstOrDefault(question => !typed.ContainsKey(question.Name));
            // The others in sight are expected to stay empty. TryAdd keeps what was noted for a
            // question on an earlier page.
            foreach (var question in questions) typed.TryAdd(question.Name, question == next ? $"{presses}" : "");
            if (next is not null) host.Type($"{presses}");

            // People press twice, and some take their time for that.
            host.Press("Continue");
            // The second press follows after 0.2 seconds in even rounds and 0.6 in odd ones.
            // Neither may carry the reader past something unseen, which the next round checks.
            host.Run(presses++ % 2 == 0 ? 0.2 : 0.6);
            host.PressAt(button);
            host.Run(1.5);
        }
        Press("Continue");
        // The last page must have reached the end of the content before the form was left.
        Assert.Equal(length, read);
        Assert.Equal(typed.Values, BatteryLog()[0]!["Values"]!.AsObject().Select(value => $"{value.Value}"));

        bool IsWithin(Node part, float top, float end)
        {
            // Measures downwards from the top of the content, as offsets do, though Y grows
            // upwards. Corner 2 gives the upper edge and corner 0 the lower one, and both have to
            // be in the readable part.
            var (corners, start) = (part.WorldCorners(), view.Content.WorldCorners()[2].Y);
            return start - corners[2].Y >= top && start - corners[0].Y <= end;
        }
    }

    [Fact]
    public void Whoever_presses_every_second_never_presses_in_vain()
    {
        Play(new InstructionsStageInfo("Long", string.Join(' ', Enumerable.Repeat("Please read this with care.", 90))), new InstructionsStageInfo("Next", ""));
        var view = host.Find("Long").GetAbove<ScrollView>()!;
        while (!host.Shows("Next"))
        {
            var before = view.Offset;
            host.Press("Continue");
            // Just under a second, so a guard against double presses must be over by then.
            host.Run(0.9);
            // Each press either leaves the page or moves it by more than 100 units, so a tiny step
            // doesn't count.
            Assert.True(host.Shows("Next") || view.Offset > before + 100);
        }
    }

    [Fact]
    public void Whoever_has_scrolled_to_the_end_goes_on_from_anywhere_whatever_a_warning_pushes_down()
    {
        var input = new InputStageInfo();
        string[] keys = [.. Enumerable.Range(1, 9).Select(number => $"x{number}")];
        foreach (var key in keys) input.AddElement(new($"Your {key}", typeof(string), key));
        Play(input, new ScriptStageInfo { ScriptText = string.Concat(keys.Select(key => $"extern int {key}; ")) + "void Run() { }" }, new InstructionsStageInfo("Next", ""));
        // Scrolls to the end first and then back to the top, so the whole form has been seen when
        // the button is pressed there.
        foreach (var steps in new[] { -20, 20 })
        {
            host.Scroll(host.Engine.Screen.Size / 2, new(0, steps));
            host.Run(0.5);
        }
        // The warning makes the form longer after its end was seen. That must not demand another
        // reading.
        host.Type("7512345678");
        Assert.True(host.Shows("too large to be kept"));
        Press("Continue");
        Assert.True(host.Shows("Next"));
    }

    /// <summary>Small letters are fields, capitals are boxes. Whoever names one presses it, and digits are typed.</summary>
    [Theory]
    [InlineData("aBcD", "1 Enter Enter 2 Enter Enter", """{"a":"1","B":false,"c":"2","D":false}""")] // It ticks nothing,
    [InlineData("aBcD", "1 Enter Space 7 Enter 2 Enter Space Enter", """{"a":"1","B":true,"c":"2","D":true}""")] // but the space key does.
    [InlineData("ABc", "Enter Space Enter 1 Enter", """{"A":false,"B":true,"c":"1"}""")]
    [InlineData("AB", "Space Enter Enter", """{"A":true,"B":false}""")]
    [InlineData("aBc", "Tab Enter 2 Enter", """{"a":"","B":false,"c":"2"}""")] // That is so however one came to the box.
    [InlineData("aBc", "1 Title Enter Enter 2 Enter", """{"a":"1","B":false,"c":"2"}""")]
    [InlineData("aBcD", "1 B Enter 2 Enter Enter", """{"a":"1","B":true,"c":"2","D":false}""")]
    [InlineData("aBcDe", "c 1 B Enter Enter 2 Enter", """{"a":"","B":true,"c":"1","D":false,"e":"2"}""")] // After a tick it passes what is filled in,
    [InlineData("aBc", "c 1 a Enter Space Enter", """{"a":"","B":true,"c":"1"}""")]
    [InlineData("aBc", "c 1 a Enter Enter Enter", """{"a":"","B":false,"c":"1"}""")] // and else nothing.
    [InlineData("Ab", "A 1 Enter", """{"A":true,"b":"1"}""")] // A box that was pressed keeps no letters from the field.
    public void The_enter_key_leads_to_the_next_question_whatever_its_kind(string questions, string done, string values)
    {
        var input = new InputStageInfo("Title", "");
        foreach (var key in questions) input.AddElement(new($"{key}", typeof(string), $"{key}"));
        // Capitals are declared as bool before the form, and small letters are left as texts.
        Play(Boxes(questions.Where(char.IsUpper).Select(key => $"{key}")), input, new InstructionsStageInfo("Next", ""));
        foreach (var step in done.Split(' '))
        {
            // Checked before each step, so the next page may come with the last one only and not
            // earlier.
            Assert.False(host.Shows("Next"));
            // Digits come first because they too can be parsed as keys. Single letters are left
            // out because "A" would be taken for the key instead of the question. In "1 Enter
            // Space 7 Enter 2", the 7 is typed on a box and must show up nowhere.
            if (char.IsAsciiDigit(step[0])) host.Type(step);
            else if (Enum.TryParse<Key>(step, out var key) && step.Length > 1) host.PressKey(key);
            else host.Press(step);
            host.Run(1);
        }
        Assert.True(host.Shows("Next"));
        Press("Continue");
        Assert.Equal(values, BatteryLog()[0]!["Values"]!.ToJsonString());
    }

    [Theory]
    [InlineData("field", Key.Enter)]
    [InlineData("box", Key.Enter)]
    [InlineData("box", Key.Tab)]
    [InlineData("box", Key.None)] // It is only pressed.
    public void A_question_that_is_longer_than_the_page_is_read_from_its_beginning_to_its_end(string kind, Key key)
    {
        // The second question has 300 repeated sentences, so it cannot fit on a page. Whether it
        // is a field or a box depends on the script below.
        var form = new InputStageInfo("", "");
        form.AddElement(new("Name", typeof(string), "name"));
        form.AddElement(new("Once." + string.Concat(Enumerable.Repeat(" And again.", 300)), typeof(string), "story"));
        Play(Boxes(kind == "box" ? ["story"] : []), form, new InstructionsStageInfo("Next", ""));
        var view = host.Find("Name").GetAbove<ScrollView>()!;
        var corners = view.Node.WorldCorners();
        // Without a key, the middle of the page is pressed.
        if (key == Key.None) host.PressAt((corners[0] + corners[2]) / 2);
        else host.PressKey(key);
        host.Run(1);
        // The question's upper edge must be in sight, at most 300 units below that of the page, so
        // that reading starts at its first line.
        Assert.InRange(corners[2].Y - view.Content.Children[^1].WorldCorners()[2].Y, 0, 300);
        while (view.Offset < view.Range - 1)
        {
            var before = view.Offset;
            host.PressKey(Key.Enter);
            host.Run(1.5);
            Assert.False(host.Shows("Next"));
            // Each press has to move on, but by no more than the height of the page, or lines
            // would be passed over.
            Assert.InRange(view.Offset, before + 1, before + view.Node.Height);
        }
    }

    [Fact]
    public void A_box_that_is_scrolled_away_has_no_ring_and_the_space_key_only_brings_it_back()
    {
        string[] keys = [.. Enumerable.Range(1, 20).Select(number => $"x{number}")];
        var form = new InputStageInfo("Consent", "");
        foreach (var key in keys) form.AddElement(new($"Question {key}", typeof(string), key));
        Play(Boxes(keys), form);
        var box = host.Find("Question x1").GetAbove<Toggle>()!;
        var view = box.Node.GetAbove<ScrollView>()!;
        var ring = host.Find("Focus").Get<Graphic>()!;
        // The first box has the focus without any press, and the ring shows it. Its alpha tells
        // whether it can be seen.
        Assert.NotEqual(0, ring.Tint.A);
        host.Scroll(view.Node.WorldPosition, new(0, -3));
        host.Run(0.5);
        Assert.Equal(0, ring.Tint.A);
        // The box still has the focus but is out of sight, so this press only scrolls back.
        // Ticking is left to the next one.
        host.PressKey(Key.Space);
        host.Run(1);
        Assert.False(box.On);
        Assert.NotEqual(0, ring.Tint.A);
        host.PressKey(Key.Space);
        Assert.True(box.On);
    }

    /// <summary>Even if they scroll somewhere else in between.</summary>
    [Fact]
    public void Whoever_only_presses_the_enter_key_reads_a_long_consent_and_sees_each_question()
    {
        host.Resize(640, 480);
        var consent = new InputStageInfo("Consent", string.Join(' ', Enumerable.Repeat("I may stop at any time.", 80)));
        string[] keys = [.. Enumerable.Range(1, 12).Select(number => $"x{number}")];
        foreach (var key in keys) consent.AddElement(new($"Question {key}", typeof(string), key));
        // Two of three questions are boxes: x1 and x3 are, x2 is a field, and so on. Thus the
        // enter key crosses between both kinds in either direction.
        Play(Boxes(keys.Where((_, i) => i % 3 != 1)), consent, new InstructionsStageInfo("Next", ""));
        var view = host.Find("Consent").GetAbove<ScrollView>()!;
        List<string> asked = [];
        for (var presses = 0; !host.Shows("Next"); presses++)
        {
            host.PressKey(Key.Enter);
            host.Run(1.5);
            // While the text is still being read nothing has the focus, and the enter key only
            // turns the page.
            if (host.Engine.Input.Focus is not Control { Running: true } focused) continue;
            // The focus may lie deep inside a question, so the child of the content that contains
            // it is looked up.
            var question = view.Content.Children.Single(part => focused.Node.IsWithin(part));
            asked.Add(question.Name);
            var (corners, page) = (question.WorldCorners(), view.Node.WorldCorners());
            // The whole question must be in view at the moment it gets the focus, not just its
            // field or box.
            Assert.True(corners[0].Y >= page[0].Y && corners[2].Y <= page[2].Y);
            // Scrolls to the top and to the end in turn. The next enter key must still lead to the
            // question that follows.
            host.Scroll(view.Node.WorldPosition, new(0, presses % 2 == 0 ? 20 : -20));
            host.Run(0.5);
        }
        // Each question came up once and in order: a skipped or repeated one would make the lists
        // differ.
        Assert.Equal(consent.Elements.Select(element => element.LabelText), asked);
    }

    [Fact]
    public void A_number_that_a_script_has_declared_before_can_be_entered()
    {
        var input = new InputStageInfo();
        input.AddElement(new("Your age", typeof(string), "age"));
        // Here the script comes first and declares a global, so the form has to take the type from
        // there. The log then holds 31 as a number, without quotes.
        Play(new ScriptStageInfo { ScriptText = "global int age = 0; void Run() { }" }, input);
        host.Type("31");
        Press("Continue");
        Assert.Equal("""{"age":31}""", BatteryLog()[0]!["Values"]!.ToJsonString());
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_break_ends_by_itself_or_waits(bool automatically)
    {
        Play(
            new BreakStageInfo { BreakDuration = 65, AllowSkipBreak = true, AutomaticallyEndBreak = automatically },
            new InstructionsStageInfo("Next", ""));
        Assert.True(host.Shows("1:05"));
        Press("Skip Break", "No");
        host.Run(30);
        // The clock runs on after the question was answered: a little more than 30 of the 65
        // seconds are gone.
        Assert.True(host.Shows("0:34"));
        Press("Skip Break");
        // The question is left open while the remaining time runs out, and the end of the break
        // has to close it.
        host.Run(40);
        Assert.False(ModalDialog.IsShown);
        if (!automatically)
        {
            Assert.True(host.Shows("0:00"));
            Press("Continue");
        }
        Assert.True(host.Shows("Next"));
    }

    /// <summary>The break ends while nobody is there, so the form waits from its beginning.</summary>
    [Fact]
    public void The_log_says_how_often_a_page_has_waited()
    {
        Administrator.Unlock();
        var input = new InputStageInfo();
        input.AddElement(new("Your age", typeof(string), "age"));
        Play(new BreakStageInfo { BreakDuration = 10, AllowSkipBreak = true, AutomaticallyEndBreak = true }, input, new InstructionsStageInfo("Next", ""));
        // This question belongs to the break.
        Press("Skip Break", "No");
        // Longer than the break's 10 seconds, so the break ends meanwhile and the form begins
        // while the window is still minimised.
        host.Minimise(20);
        Press("Quit");
        host.Run(20);
        Press("No, go on");
        host.Sleep(20);
        Press("Continue", "Continue");
        // The break counts the minimising once. The form counts 3: the rest of the minimising, the
        // question about quitting and the sleep. The end adds up 1 + 3, and a page without
        // interruptions has no number.
        Assert.Equal(["Stage 1", "Input 3", "Stage ", "End 4"], BatteryLog().Select(record => $"{record!["StageType"]} {record["Interruptions"]}"));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void An_error_page_speaks_to_participants_and_gives_the_administrator_the_details(bool toAdministrator)
    {
        if (toAdministrator) Administrator.Unlock();
        Play(new SubBatteryStageInfo { BatteryName = "Lost" }, new InstructionsStageInfo("Next", ""));
        Assert.True(host.Shows("It isn't your fault."));
        // The name of what is missing appears on the page for the administrator only.
        Assert.Equal(toAdministrator, host.Shows("Missing SubBattery"));
        // The problem is recorded in both cases, and the battery can still go on afterwards.
        Assert.Contains(host.Problems, problem => problem.Message.Contains("Missing SubBattery"));
        Press("Continue");
        Assert.True(host.Shows("Next"));
    }

    [Fact]
    public void The_progress_bar_follows_its_variable()
    {
        var options = new ConfigurationStageInfo { BatteryStageConfiguration = new ProgressConfigurationOptions { MaxProgress = 4 } };
        Play(new InstructionsStageInfo("Before", ""), options, new IncrementProgressStageInfo(), new InstructionsStageInfo("After", ""));
        // No bar shows before the configuration stage has been played. One step of 4 then makes
        // 25%.
        Assert.False(host.Shows("%"));
        Press("Continue");
        Assert.True(host.Shows("25%"));
    }

    [Theory]
    [InlineData(0.4f, "Please turn the volume all the way up")]
    [InlineData(1.5f, "Please turn the volume down")]
    public void The_sound_level_dialog_waits_for_the_full_volume(float volume, string advice)
    {
        var options = new ConfigurationStageInfo { BatteryStageConfiguration = new SoundLevelDialog.SoundConfigurationOptions() };
        Play(options, new InstructionsStageInfo("Before", ""), new InstructionsStageInfo("Listen", ""));
        // Set while the first page is showing, so the dialog comes up on the way to the second.
        host.SystemVolume = volume;
        Press("Continue");
        host.Run(5);
        Assert.True(host.Shows(advice));
        host.SystemVolume = 1;
        // Nothing is pressed: the dialog has to notice the right volume and close by itself.
        host.Run(1);
        Assert.True(host.Shows("Listen"));
    }

    [Fact]
    public void The_room_is_listened_to_and_its_level_kept()
    {
        var report = new ReportStageInfo();
        report.Elements.Add(new() { LabelText = "Noise", Key = "noise" });
        // A quiet sine wave with an amplitude of 0.1 serves as the sound of the room.
        host.Say([.. Enumerable.Range(0, 50000).Select(i => 0.1f * MathF.Sin(i * 0.2f))]);
        Play(new AmbientNoiseStageInfo { Duration = 0.4, PowerKey = "noise" }, report);
        Assert.True(host.Shows("Please be quiet"));
        host.Run(1);
        // Infinity and NaN would be refused here, so a level must really have been measured.
        Assert.True(double.IsFinite(double.Parse(ValueOf("Noise"))));
    }

    [Fact]
    public void Without_a_microphone_later_stages_find_a_level_that_is_no_number()
    {
        var report = new ReportStageInfo { Elements = [new() { LabelText = "Noise", Key = "noise" }] };
        // NaN + 1 is still NaN. Had the missing level been stored as 0, the report would show 1
        // like a real measurement.
        var script = new ScriptStageInfo { ScriptText = "extern double noise; void Run() { noise = noise + 1; }" };
        host.HasMicrophone = false;
        Play(new AmbientNoiseStageInfo { PowerKey = "noise" }, script, report);
        Assert.True(host.Shows("no microphone has been detected"));
        Press("Ok");
        Assert.Equal("NaN", ValueOf("Noise"));
    }

    /// <summary>Lets a form ask by boxes for what a script has declared.</summary>
    private static ScriptStageInfo Boxes(IEnumerable<string> keys) =>
        new() { ScriptText = string.Concat(keys.Select(key => $"global bool {key} = false; ")) + "void Run() { }" };
}
