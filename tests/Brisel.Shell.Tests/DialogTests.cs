/*
 * Drives modal dialogs by keys, presses and typed text on a headless host, and notes their answers
 * in a diary. Dialogs shown while another is open queue up behind it, so the diary has them in the
 * order in which they were shown and answered. Tests let the host run for a moment before they
 * act, which gives a dialog time to come up and accept input.
 */
using Quarl.Host;

namespace Brisel.Shell.Tests;

public sealed class DialogTests : IDisposable
{
    private readonly HeadlessHost host = new();
    private readonly List<string> diary = [];

    public void Dispose() => host.Dispose();

    [Fact]
    public void Messages_wait_until_the_question_is_answered()
    {
        ModalDialog.ShowSimpleModal(ModalDialog.Mode.YesNo, "Quit?", "Do you want to stop here?", answer => diary.Add($"{answer}"));
        ModalDialog.ShowSimpleModal(ModalDialog.Mode.Accept, "Notice", "The battery is low.", _ => diary.Add("read"));
        host.Run(0.3);
        Assert.False(host.Shows("Notice"));
        // Escape gives the second answer, B. The notice comes up once the question is gone, and
        // Enter accepts it.
        host.PressKey(Key.Escape);
        host.Run(0.3);
        host.PressKey(Key.Enter);
        Assert.Equal(["B", "read"], diary);
        Assert.False(ModalDialog.IsShown);
    }

    [Theory]
    [InlineData(false, 0.05)]
    [InlineData(true, 0.7)]
    [InlineData(false, 0.05, Key.Tab)]
    public void Whoever_types_their_name_where_no_field_is_answers_nothing_by_the_enter_key_after_it_even_if_that_comes_twice(
        bool isComposed, double pause, params Key[] before)
    {
        // The page behind takes what is typed, so the system composes letters.
        host.Engine.Input.TextTyped += _ => { };
        ModalDialog.ShowSimpleModal(ModalDialog.Mode.YesNo, "Are you 13?", "", answer => diary.Add($"{answer}"));
        host.Run(0.5);
        foreach (var key in before) host.PressKey(key);
        if (isComposed) host.Type("서울");
        else foreach (var key in new[] { Key.Digit1, Key.Keypad2 }) host.PressKey(key);
        // Enter may still belong to the typing, so both presses go unanswered, 0.05 seconds apart
        // after plain keys and 0.7 after composed letters. After a further quiet second the same
        // key answers.
        host.PressKey(Key.Enter);
        host.Run(pause);
        host.PressKey(Key.Enter);
        Assert.Empty(diary);
        host.Run(1);
        host.PressKey(Key.Enter);
        Assert.Single(diary);
    }

    [Fact]
    public void An_answer_carries_what_was_typed_and_switched()
    {
        ModalDialog.ShowInputToggleModal("Name", "What is it called?", "Copy", (answer, text, on) => diary.Add($"{answer} {text} {on}"));
        host.Run(0.3);
        host.Type("Mine");
        host.Press("Copy");
        host.Press("Confirm");
        Assert.Equal(["A Mine True"], diary);
    }

    [Fact]
    public void A_new_name_takes_the_place_of_the_old_one()
    {
        // The old name is there to be typed over: the answer is Music, not VoiceMusic.
        ModalDialog.ShowInputModal(ModalDialog.Mode.ConfirmCancel, "Rename", "New name", (_, name) => diary.Add(name), initialValue: "Voice");
        host.Run(0.3);
        host.Type("Music");
        host.PressKey(Key.Enter);
        Assert.Equal(["Music"], diary);
    }

    [Theory]
    [InlineData(ModalDialog.Mode.Accept, "לעצור כאן?", "אישור")]
    [InlineData(ModalDialog.Mode.YesNo, "לעצור כאן?", "כן", "לא")]
    [InlineData(ModalDialog.Mode.ConfirmCancel, "לעצור כאן?", "אישור", "ביטול")]
    [InlineData(ModalDialog.Mode.YesNo, "هل تتوقف هنا؟", "Yes", "No")]
    public void Only_a_Hebrew_dialog_has_Hebrew_buttons(ModalDialog.Mode mode, string question, params string[] buttons)
    {
        // The Arabic question is marked as right to left too but gets English buttons, so the
        // script decides and not the direction. The labels are sorted because their places don't
        // matter here.
        ModalDialog.ShowSimpleModal(mode, "RIR", RightToLeft.Mark(question));
        host.Run(0.3);
        Assert.Equal(buttons.Order(), host.Scenes.GetAll<Button>().Select(button => button.Text).Order());
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void What_is_typed_into_a_dialog_never_reaches_the_page_behind(bool hasFocus)
    {
        TextField field = null!;
        host.Show(root => field = root.Field());
        // Text that got past the dialog would add "sec" or "ret" to the diary, and the single
        // entry expected below rules that out.
        host.Engine.Input.TextTyped += diary.Add;
        if (hasFocus) field.TakeFocus();
        ModalDialog.ShowInputModal(ModalDialog.Mode.ConfirmCancel, "Password", "", (answer, text) => diary.Add($"{answer} {text}"));
        host.Run(0.3);
        host.Type("sec");
        // A press elsewhere in the middle of the word doesn't take the keyboard away, or "ret"
        // would be missing from the answer.
        host.PressAt(new(20, 20));
        host.Type("ret");
        host.PressKey(Key.Escape);
        Assert.Equal(["B secret"], diary);
        Assert.Equal(hasFocus, field.Focused);
        host.Type("Ada");
        Assert.Equal(hasFocus ? "Ada" : "", field.Text);
    }

    [Fact]
    public void A_form_that_comes_up_behind_dialogs_gets_the_keyboard_when_they_are_gone()
    {
        ModalDialog.ShowInputModal(ModalDialog.Mode.ConfirmCancel, "Password", "", (answer, text) => diary.Add($"{answer} {text}"));
        ModalDialog.ShowSimpleModal(ModalDialog.Mode.Accept, "Notice", "The battery is low.", _ => diary.Add("read"));
        host.Run(0.3);
        host.Type("sec");
        TextField field = null!;
        host.Show(root =>
        {
            field = root.Field();
            field.Confirmed += () => diary.Add("passed");
        });
        // The field asks for the keyboard while a dialog holds it, so it has to wait: "ret" still
        // completes the password, and neither Enter confirms the field. Once both dialogs are
        // gone, "72" arrives without another call.
        field.TakeFocus();
        host.Type("ret");
        host.PressKey(Key.Enter);
        host.Run(1);
        host.PressKey(Key.Enter);
        Assert.Equal(["A secret", "read"], diary);
        host.Type("72");
        Assert.Equal("72", field.Text);
    }

    [Fact]
    public void A_dialog_of_a_field_that_loses_the_keyboard_to_another_waits_for_that()
    {
        TextField field = null!;
        host.Show(root => field = root.Field());
        // The first dialog takes the keyboard, which ends the field and so shows a second dialog
        // from within the showing of the first.
        field.Ended += text => ModalDialog.ShowSimpleModal(ModalDialog.Mode.Accept, $"Is {text} right?", "", _ => diary.Add("second"));
        field.TakeFocus();
        host.Type("72");
        ModalDialog.ShowSimpleModal(ModalDialog.Mode.Accept, "The battery is low.", "", _ => diary.Add("first"));
        for (var i = 0; i < 2; i++)
        {
            host.Run(1);
            host.PressKey(Key.Enter);
        }
        Assert.Equal(["first", "second"], diary);
        Assert.False(ModalDialog.IsShown);
    }

    [Fact]
    public void An_answer_may_show_the_next_dialog_and_a_long_text_scrolls()
    {
        // 300 sentences of 13 characters with spaces between them make 4199, and Ok must still be
        // within reach.
        ModalDialog.ShowSimpleModal(ModalDialog.Mode.Accept, "First", string.Join(' ', Enumerable.Repeat("A long story.", 300)),
            _ => ModalDialog.ShowSimpleModal(ModalDialog.Mode.Accept, "Second", "That's all."));
        host.Run(0.3);
        host.Press("Ok");
        host.Run(0.3);
        Assert.True(host.Shows("Second"));
    }

    [Fact]
    public void Work_is_waited_for()
    {
        var work = new TaskCompletionSource();
        ModalDialog.ShowSimpleModal(ModalDialog.Mode.Accept, "Upload", "Send the logs now?", callbackAsync: _ => work.Task, awaitingMessage: "Sending…");
        host.Run(0.3);
        host.Press("Ok");
        host.Run(1);
        // The dialog stays open, with the waiting text, until the task that the callback returned
        // has completed.
        Assert.True(host.Shows("Sending…"));
        work.SetResult();
        host.Run(0.1);
        Assert.False(ModalDialog.IsShown);
    }
}
