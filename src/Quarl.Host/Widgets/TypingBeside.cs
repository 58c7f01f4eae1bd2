namespace Quarl.Host;

/// <summary>Hands what is typed after a press beside the text fields, here and below, to the one that was used last, or else to the first.</summary>
public sealed class TypingBeside : Component
{
    private TextField? last;

    private TextField Field => last is { Running: true } ? last : Node.GetAll<TextField>().First();

    /// <summary>Nobody types into a field that still lies below what they are reading.</summary>
    private bool HasBeenSeen => Field.WasPressed || Field.Node.GetAbove<ScrollView>()?.HasShown(Field.Node) != false;

    protected override void OnEnabled()
    {
        Engine.Input.TextTyped += TypeOn;
        Engine.Input.TextComposed += ComposeOn;
        Engine.Input.Claim(this, TakeBack);
    }

    protected override void OnFrame()
    {
        // What else is pressed or asked after that changes nothing about it.
        if (Engine.Input.Focus is TextField field && field.Node.IsWithin(Node)) last = field;
    }

    protected override void OnDisabled()
    {
        Engine.Input.TextTyped -= TypeOn;
        Engine.Input.TextComposed -= ComposeOn;
        Engine.Input.Release(this);
    }

    private void TypeOn(string text)
    {
        // To whoever has just ticked a box here, the space key is a press on that.
        var isPress = string.IsNullOrWhiteSpace(text) && Engine.Input is { IsPressedBeside: false, LastUsed: { } used and not TextField }
            && used.Node.IsWithin(Node);
        if (!isPress && HasBeenSeen) GoBack().TextTyped(text);
    }

    private void ComposeOn(string letters)
    {
        if (HasBeenSeen) GoBack().TextComposed(letters);
    }

    /// <summary>Else "73" that somebody makes a 72 would become 732, and arrows would lead on to the next field.</summary>
    private bool TakeBack(KeyEvent key)
    {
        if (Engine.Input.Focus is not null || !Field.Edits(key.Key) || !HasBeenSeen) return false;
        GoBack().KeyPressed(key);
        return true;
    }

    private IKeyboardFocus GoBack()
    {
        var field = Field;
        field.TakeFocusBack();
        return field;
    }
}
