/*
 * Checks what becomes of half-composed letters when a text field loses focus, gets a shortcut or
 * refuses them. The constructor shows a form of two fields, a toggle and a button and puts the
 * focus into the first field; the tests then compose, press and read the fields. Composition is
 * also tested by itself, without a form.
 */
namespace Quarl.Host.Tests;

/// <summary>Korean, Chinese and Japanese letters, which an input method puts together while people type.</summary>
public sealed class CompositionTests : IDisposable
{
    private readonly HeadlessHost host = new();
    private TextField city = null!;
    private TextField work = null!;
    /// <summary>
    /// Null until Continue is pressed, then both texts as they were at that moment.
    /// </summary>
    private string? given;

    public CompositionTests()
    {
        host.Show(root =>
        {
            var page = root.Add("Page").Fill(0, 200, 0, 0).Scroll();
            page.Add<TypingBeside>();
            page.Text("Beside");
            city = page.Field();
            work = page.Field();
            var box = page.Toggle("Tick");
            var next = root.Button("Continue", () => given = $"{city.Text}, {work.Text}");
            next.Node.At(Align.LowerCenter, new(0, 100), new(400, 100));
            var keys = page.Add(new FormKeys { Then = next });
            var problem = page.Add("Problem");
            problem.Active = false;
            // This order is the one that Tab follows: city, work, box and then the button.
            keys.Add(city, problem);
            keys.Add(work, problem);
            keys.Add(box);
        });
        host.StepFrame();
        city.TakeFocus();
    }

    public void Dispose() => host.Dispose();

    /// <summary>
    /// Three ways lead to the second field, so the next letters go there. After "Tick", "Beside"
    /// and "window" they still go to the first, behind the earlier ones. "same" presses near a
    /// corner of the first field, which puts the caret before them.
    /// </summary>
    [Theory]
    [InlineData("press", "서울, 교사")]
    [InlineData("Tab", "서울, 교사")]
    [InlineData("Enter", "서울, 교사")]
    [InlineData("Tick", "서울교사, ")]
    [InlineData("Beside", "서울교사, ")]
    [InlineData("window", "서울교사, ")]
    [InlineData("same", "교사서울, ")]
    public void Letters_stay_where_they_were_typed_however_a_field_is_left(string way, string texts)
    {
        host.Compose("서울");
        if (way == "press") host.Press(work.Node);
        else if (way == "same") host.PressAt(city.Node.WorldCorners()[0] + new System.Numerics.Vector2(20, 20));
        else if (way == "window") host.LeaveWindow(1);
        else if (way is "Tab" or "Enter") host.PressKey(Enum.Parse<Key>(way));
        else host.Press(way);
        host.Compose("교사");
        host.Press("Continue");
        host.Run(1);
        Assert.Equal(texts, given);
        // Compared again after the run, since letters that arrive late would change the fields but
        // not what the button took.
        Assert.Equal(texts, $"{city.Text}, {work.Text}");
    }

    [Fact]
    public void A_shortcut_takes_no_letter_away()
    {
        host.Compose("서울");
        host.PressKey(Key.A, Key.LeftControl);
        host.PressKey(Key.C, Key.LeftControl);
        Assert.Equal(("서울", "서울"), (city.Text, host.Engine.ClipboardText));
    }

    /// <summary>One common Korean input method does that.</summary>
    [Fact]
    public void Letters_that_were_kept_are_cut_off_where_they_stand_behind_the_next_ones()
    {
        var composition = new Composition();
        // Each row is one stretch of typing between keeps. After "울" is kept, the method still
        // sends it behind the new letter, so "교울" must yield "교"; after the next keep the tail is
        // "교울", and "사교울" yields "사". The empty text ends that, so the last "교" counts in full.
        string[][] told = [["울"], ["ㄱ울", "교울"], ["ㅅ교울", "사교울", "교울", ""], ["교"]];
        string[][] composed = [["울"], ["ㄱ", "교"], ["ㅅ", "사", "", ""], ["교"]];
        foreach (var (now, letters) in told.Zip(composed))
        {
            Assert.Equal(letters, now.Select(composition.Renew));
            composition.Keep();
            composition.Part();
        }
        // Since a key has gone down, the same letter is a new one.
        Assert.True(composition.End("교"));
    }

    /// <summary>Else a Korean input method keeps the keys F and J from a task that follows.</summary>
    [Fact]
    public void Nothing_puts_letters_together_after_a_form_that_was_left_by_keys()
    {
        // Three tabs go from the first field past the second and the toggle to the button, which
        // Space presses.
        host.PressKey(Key.Tab);
        host.PressKey(Key.Tab);
        host.PressKey(Key.Tab);
        host.PressKey(Key.Space);
        Assert.NotNull(given);
        host.Show(_ => { });
        Assert.Throws<InvalidOperationException>(() => host.Compose("ㄹ"));
    }

    [Fact]
    public void What_a_field_cant_take_leaves_what_is_marked_there()
    {
        city.Kind = TextFieldKind.Integer;
        city.Text = "34";
        // Typing would normally replace the selected 34. The letter doesn't fit an integer field,
        // so the number must survive, and the letter must not turn up in the next field either.
        city.SelectAll();
        host.Compose("ㅎ");
        host.Press(work.Node);
        host.Run(1);
        Assert.Equal(("34", ""), (city.Text, work.Text));
    }
}
