namespace Quarl.Host;

/// <summary>A text with a caret and a selection, and what typing and keys do to them. Places are counted in chars.</summary>
internal sealed class EditedText
{
    public string Text { get; private set; } = "";

    public int Caret { get; private set; }

    /// <summary>The other end of the selection; the same as the caret when nothing is selected.</summary>
    public int Anchor { get; private set; }

    public (int Start, int End) Selection => (Math.Min(Caret, Anchor), Math.Max(Caret, Anchor));

    /// <summary>Where the caret's line begins, and where it ends before its break.</summary>
    public int LineStart => Text.AsSpan(0, Caret).LastIndexOf('\n') + 1;

    public int LineEnd => Text.IndexOf('\n', Caret) is >= 0 and var end ? end : Text.Length;

    public string SelectedText => Text[Selection.Start..Selection.End];

    public void Replace(string text)
    {
        Text = text;
        Caret = Anchor = Math.Min(Caret, text.Length);
    }

    public void MoveTo(int place, bool select)
    {
        Caret = Math.Clamp(place, 0, Text.Length);
        if (Caret > 0 && Caret < Text.Length && char.IsLowSurrogate(Text[Caret])) Caret--;
        if (!select) Anchor = Caret;
    }

    public void SelectAll() => (Anchor, Caret) = (0, Text.Length);

    /// <summary>Selects the word at the caret, without what stands around it.</summary>
    public void SelectWord()
    {
        var (start, end) = (Caret, Caret);
        while (start > 0 && IsInWord(start - 1)) start--;
        while (end < Text.Length && IsInWord(end)) end++;
        (Anchor, Caret) = (start, end);
    }

    /// <summary>The text as it would be with something in place of the selection, and of some letters before it.</summary>
    public string With(string inserted, int before = 0) => Text[..(Selection.Start - before)] + inserted + Text[Selection.End..];

    public void Insert(string inserted, int before = 0)
    {
        var start = Selection.Start - before;
        Text = With(inserted, before);
        Caret = Anchor = start + inserted.Length;
    }

    /// <summary>Removes the selection, or else what lies between the caret and a place.</summary>
    public void Delete(int upTo)
    {
        if (Caret == Anchor) MoveTo(upTo, select: true);
        Insert("");
    }

    /// <summary>The place one character on, or one word on.</summary>
    public int Next(int direction, bool word)
    {
        var at = Step(Caret, direction);
        if (!word) return at;
        while (at > 0 && at < Text.Length && !IsWordStart(at)) at = Step(at, direction);
        return at;
    }

    private bool IsInWord(int at) => Text[at] == '_' || !char.IsWhiteSpace(Text[at]) && !char.IsPunctuation(Text[at]) && !char.IsSymbol(Text[at]);

    private bool IsWordStart(int at) => char.IsWhiteSpace(Text[at - 1]) && !char.IsWhiteSpace(Text[at]);

    private int Step(int at, int direction)
    {
        at = Math.Clamp(at + direction, 0, Text.Length);
        return at > 0 && at < Text.Length && char.IsLowSurrogate(Text[at]) ? at + direction : at;
    }
}
