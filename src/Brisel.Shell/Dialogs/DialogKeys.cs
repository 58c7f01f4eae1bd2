using Quarl.Host;

namespace Brisel.Shell;

/// <summary>Answers a dialog by the keyboard, and keeps what is typed from the page behind it.</summary>
internal sealed class DialogKeys : Component, IKeyboardFocus
{
    public required Action Confirm { get; init; }

    public required Action Cancel { get; init; }

    public void FocusGained()
    {
    }

    public void FocusLost()
    {
    }

    public void TextTyped(string text)
    {
    }

    public void KeyPressed(KeyEvent key)
    {
        // Whoever still holds the key has confirmed what was there before.
        if (key.Repeated) return;
        if (key.Key is Key.Enter or Key.KeypadEnter) Confirm();
        else if (key.Key == Key.Escape) Cancel();
    }

    protected override void OnDisabled()
    {
        if (Engine.Input.Focus == this) Engine.Input.Focus = null;
    }
}
