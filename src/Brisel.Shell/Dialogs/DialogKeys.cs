using Quarl.Host;

namespace Brisel.Shell;

/// <summary>Has the keyboard while something covers the screen, unless one of its controls wants it.</summary>
public sealed class DialogKeys : Component, IKeyboardFocus
{
    /// <summary>In seconds. Within that, a scanner or a nervous finger may send the enter key twice.</summary>
    private const double Echo = 0.8;

    /// <summary>
    /// Whether somebody types what the dialog has no field for, as their own name where it asks whether they are somebody else. The enter key
    /// ends that, and answers nothing.
    /// </summary>
    private bool isTyping;

    /// <summary>When the enter key has ended that, on the clock of <see cref="Time.Real"/>.</summary>
    private double typed = double.NegativeInfinity;

    /// <summary>Follows the enter key.</summary>
    public Action? Confirm { get; set; }

    /// <summary>Follows the escape key.</summary>
    public Action? Cancel { get; set; }

    /// <summary>The dialog's field. It hears what is typed even when somebody has pressed beside it.</summary>
    public TextField? Field { get; set; }

    public void FocusGained()
    {
    }

    public void FocusLost()
    {
    }

    /// <summary>Input methods hand over letters without their keys. A space is no name.</summary>
    public void TextTyped(string text) => isTyping |= !string.IsNullOrWhiteSpace(text);

    public void KeyPressed(KeyEvent key)
    {
        if (key.Key is not (Key.Enter or Key.KeypadEnter)) Engine.Input.Walk(this, key);
        // A key that is still held was pressed for what stood here before the dialog.
        else if (!key.Repeated) Confirm?.Invoke();
    }

    protected override void OnEnabled()
    {
        Engine.Input.Focus = this;
        Engine.Input.Claim(this, EndsTyping);
    }

    protected override void OnFrame()
    {
        // A field lets go of the keyboard when a press lands beside it.
        Engine.Input.Focus ??= (IKeyboardFocus?)Field ?? this;
    }

    protected override void OnDisabled() => Engine.Input.Release(this);

    /// <summary>Also where one of the buttons has the keyboard, which would take the enter key for itself.</summary>
    private bool EndsTyping(KeyEvent key)
    {
        if (key.Key is not (Key.Enter or Key.KeypadEnter))
        {
            isTyping |= key.Key is >= Key.A and <= Key.Keypad9;
            return false;
        }
        if (isTyping) (isTyping, typed) = (false, key.Time);
        return key.Time - typed <= Echo;
    }
}
