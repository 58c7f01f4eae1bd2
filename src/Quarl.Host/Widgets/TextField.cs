using System.Globalization;

namespace Quarl.Host;

public enum TextFieldKind { Plain, Integer, Decimal, Alphanumeric, Password }

/// <summary>A field to type into.</summary>
public sealed class TextField : FormQuestion, IKeyboardFocus, IText
{
    private readonly EditedText edited = new();
    private TextFieldKind kind;
    private bool multiLine;
    private bool code;
    private float textSize = Theme.TextSize;
    private int? markedLine;
    private string hint = "";
    private string before = "";
    private bool isUntouched;

    public TextField()
    {
        DragsAtOnce = true;
        // Whoever types here means it: a field is no button that lies where another was.
        TakesHastyPresses = true;
        Colors = new(Theme.Surface, Theme.Surface, Theme.Surface, Theme.Sunken);
        Pressed += pointer =>
        {
            if (!Usable) return;
            // The focus may scroll the field away from under the pointer.
            var place = View!.CharacterAt(pointer.Position);
            WasPressed = true;
            if (Focused && Engine.Input.Composition.Lasts) ComposeAnew();
            TakeFocus();
            Edit(() =>
            {
                edited.MoveTo(place, Engine.Input.Shift);
                if (pointer.IsDoubleClick) edited.SelectWord();
            });
        };
        DragMoved += pointer =>
        {
            // A hand that slips while it double-clicks would lose a part of the word.
            if (Focused && !pointer.IsDoubleClick) Edit(() => edited.MoveTo(View!.CharacterAt(pointer.Position), select: true));
        };
    }

    /// <summary>The user has changed the text by a key or a paste. Setting <see cref="Text"/> from code tells nobody.</summary>
    public event Action<string>? Changed;

    /// <summary>The user has finished: by the enter key in a field of one line, or by leaving the field.</summary>
    public event Action<string>? Ended;

    /// <summary>The enter key was pressed in a field of one line, whether or not the text has changed.</summary>
    public event Action? Confirmed;

    public string Text
    {
        get => edited.Text;
        set
        {
            if (edited.Text == value) return;
            // What takes the place of a text that was told of is no edit: typed again, the same text counts again.
            if (edited.Text == before) before = value ?? "";
            edited.Replace(value ?? "");
            Unfinished = 0;
            isUntouched = true;
            SignRefused = false;
            View?.FillWithText();
            Invalidate();
        }
    }

    public TextFieldKind Kind
    {
        get => kind;
        set => Change(ref kind, value);
    }

    public bool MultiLine
    {
        get => multiLine;
        set => Change(ref multiLine, value);
    }

    /// <summary>The text is code: set small, and in several lines the tab key indents.</summary>
    public bool Code
    {
        get => code;
        set => Change(ref code, value);
    }

    /// <summary>How large the text is set.</summary>
    public float TextSize
    {
        get => textSize;
        set => Change(ref textSize, value);
    }

    /// <summary>A line, from 0, at which something is wrong.</summary>
    public int? MarkedLine
    {
        get => markedLine;
        set => Change(ref markedLine, value);
    }

    /// <summary>What the empty field says.</summary>
    public string Hint
    {
        get => hint;
        set => Change(ref hint, value);
    }

    public bool Focused { get; private set; }

    /// <summary>Whether a pointer has ever pressed the field.</summary>
    internal bool WasPressed { get; private set; }

    /// <summary>
    /// A number can't take the sign that was typed last, as a decimal point, or the dash of a range. The digits that follow belong to it, so
    /// they are refused, too: "4.5" must not become 45, nor "3-4" 34.
    /// </summary>
    internal bool SignRefused { get; private set; }

    /// <summary>How many letters before the caret an input method still puts together.</summary>
    internal int Unfinished { get; private set; }

    internal TextFieldView? View { get; set; }

    internal override bool Scrolls => View!.Range > 0;

    internal override bool IsFilledIn => !string.IsNullOrWhiteSpace(Text);

    internal EditedText Edited => edited;

    public void TakeFocus() => Engine.Input.Focus = this;

    /// <summary>Goes on after a press beside the field, as if there had been none.</summary>
    internal void TakeFocusBack()
    {
        var refused = SignRefused;
        TakeFocus();
        SignRefused = refused;
    }

    /// <summary>Whether a key moves the caret or changes the text. Any other may lead on.</summary>
    internal bool Edits(Key key) => key switch
    {
        Key.Left or Key.Right or Key.Home or Key.End or Key.Backspace or Key.Delete => true,
        Key.Up or Key.Down => multiLine,
        Key.A or Key.V => Engine.Input.Command,
        _ => false,
    };

    /// <summary>Lets what is typed next replace the text.</summary>
    public void SelectAll() => Edit(edited.SelectAll);

    void IKeyboardFocus.FocusGained()
    {
        (Focused, SignRefused) = (true, false);
        before = edited.Text;
        // Whoever types a name that stands here already would make another one of it: an 8 must not become 88.
        if (isUntouched && !multiLine) edited.SelectAll();
        // Without the focus, the wheel scrolls the page and not the text.
        if (multiLine) Scrolled += ScrollText;
        Node.GetAbove<ScrollView>()?.Show(Node);
        Engine.EditText(Node);
        Invalidate();
    }

    void IKeyboardFocus.FocusLost()
    {
        Focused = false;
        Unfinished = 0;
        Scrolled -= ScrollText;
        edited.MoveTo(edited.Caret, select: false);
        Node.Engine?.EditText(null);
        Invalidate();
        TellEnd();
    }

    void IKeyboardFocus.TextTyped(string text)
    {
        // The space key answers trials, too, and nobody would see that it stands here.
        if (string.IsNullOrWhiteSpace(text) && Engine.Input.Haste.HoldsBack(Node)) return;
        View!.ShowOnPage();
        Insert(text, Unfinished);
        Unfinished = 0;
    }

    void IKeyboardFocus.TextComposed(string letters)
    {
        View!.ShowOnPage();
        Insert(letters, Unfinished, isUnfinished: true);
    }

    void IKeyboardFocus.KeyPressed(KeyEvent key)
    {
        var input = Engine.Input;
        if (Edits(key.Key)) View!.ShowOnPage();
        switch (key.Key)
        {
            case Key.Left: Move(edited.Next(-1, input.Command)); break;
            case Key.Right: Move(edited.Next(1, input.Command)); break;
            case Key.Up when multiLine: Move(View!.CharacterOnLine(-1)); break;
            case Key.Down when multiLine: Move(View!.CharacterOnLine(1)); break;
            case Key.Home: Move(input.Command ? 0 : edited.LineStart); break;
            case Key.End: Move(input.Command ? edited.Text.Length : edited.LineEnd); break;
            case Key.Backspace: Delete(edited.Next(-1, input.Command)); break;
            case Key.Delete: Delete(edited.Next(1, input.Command)); break;
            // It may still be meant for what was there before the field, and would pass it unread.
            case Key.Enter or Key.KeypadEnter when input.Haste.HoldsBack(Node): break;
            case Key.Enter or Key.KeypadEnter when multiLine: Insert("\n"); break;
            case Key.Tab when code && multiLine && !input.Shift: Insert("\t"); break;
            // Whoever still holds the key has confirmed what was there before.
            case Key.Enter or Key.KeypadEnter when !key.Repeated:
                TellEnd();
                Confirmed?.Invoke();
                break;
            case Key.Escape:
                input.Focus = null;
                input.Walk(this, key);
                break;
            case Key.A when input.Command: Edit(edited.SelectAll); break;
            case Key.C when input.Command: Copy(); break;
            case Key.X when input.Command:
                if (Copy()) Delete(edited.Caret);
                break;
            case Key.V when input.Command: Insert(Engine.ClipboardText); break;
            case Key.Tab or Key.Up or Key.Down: input.Walk(this, key); break;
        }
    }

    protected override void Use() => TakeFocus();

    /// <summary>In another window nobody goes on with the letters that aren't finished here.</summary>
    protected override void OnFocusChanged(bool focused)
    {
        if (!Focused || focused) return;
        Engine.Input.Composition.Keep();
        Unfinished = 0;
    }

    private void ComposeAnew()
    {
        Engine.EditText(null);
        Engine.EditText(Node);
    }

    private void ScrollText(PointerEvent wheel) => View!.ScrollBy(-wheel.Movement.Y * ScrollView.WheelStep);

    /// <summary>Tells the end of an edit, once for each text.</summary>
    private void TellEnd()
    {
        if (edited.Text == before) return;
        before = edited.Text;
        Ended?.Invoke(before);
    }

    private void Move(int place) => Edit(() => edited.MoveTo(place, Engine.Input.Shift));

    private void Edit(Action edit)
    {
        edit();
        SignRefused = isUntouched = false;
        Unfinished = 0;
        View?.ShowCaret();
        Invalidate();
    }

    private void Delete(int upTo)
    {
        if (!Usable) return;
        var text = edited.Text;
        Edit(() => edited.Delete(upTo));
        if (edited.Text != text) Changed?.Invoke(edited.Text);
    }

    /// <param name="replaced">How many letters before the caret it takes the place of.</param>
    private void Insert(string text, int replaced = 0, bool isUnfinished = false)
    {
        if (!multiLine) text = text.ReplaceLineEndings(" ");
        text = text.Replace("\t", "    ");
        text = string.Concat(text.Where(c => c == '\n' || !char.IsControl(c)));
        var isNumber = kind is TextFieldKind.Integer or TextFieldKind.Decimal;
        // Half the world writes the decimal point as a comma, and spreadsheets copy a line break along with a number.
        if (isNumber && text.Trim() is { Length: > 0 } number) text = Digits.ToPlain(number).Replace(',', '.');
        // A paste may have nothing for this field. What is marked stays then.
        if (text == "" && replaced == 0 || !Usable || SignRefused) return;
        if (!Allows(edited.With(text, replaced)))
        {
            SignRefused = isNumber && (text == "." || text is "-" or "–" or "/" or ":" && edited.Text[..edited.Selection.Start].Any(char.IsAsciiDigit));
            // Who writes "thirty" would see nothing happen.
            if (isNumber && edited.Text == "") Hint = "Only digits";
            return;
        }
        var old = edited.Text;
        Edit(() => edited.Insert(text, replaced));
        if (isUnfinished) Unfinished = text.Length;
        if (edited.Text == old) return;
        EndHaste();
        Changed?.Invoke(edited.Text);
    }

    /// <summary>Copies what is marked, if there is anything and others may read it.</summary>
    private bool Copy()
    {
        if (kind == TextFieldKind.Password || edited.SelectedText == "") return false;
        Engine.ClipboardText = edited.SelectedText;
        return true;
    }

    /// <summary>Whether a text may stand in the field, be it only on the way to a whole number.</summary>
    private bool Allows(string text)
    {
        const NumberStyles Whole = NumberStyles.AllowLeadingSign;
        const NumberStyles Fraction = Whole | NumberStyles.AllowDecimalPoint;
        return kind switch
        {
            TextFieldKind.Integer => text is "" or "-" || IsNumber(Whole),
            TextFieldKind.Decimal => text is "" or "-" or "." or "-." || IsNumber(Fraction),
            TextFieldKind.Alphanumeric => text.All(char.IsLetterOrDigit),
            _ => true,
        };

        bool IsNumber(NumberStyles style) => double.TryParse(text, style, null, out var number) && double.IsFinite(number);
    }
}
