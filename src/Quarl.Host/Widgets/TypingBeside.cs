namespace Quarl.Host;

/// <summary>Hands its text field what is typed after a press beside it: for the only field of a page.</summary>
public sealed class TypingBeside : Component
{
    protected override void OnEnabled() => Engine.Input.TextTyped += TypeOn;

    protected override void OnDisabled() => Engine.Input.TextTyped -= TypeOn;

    private void TypeOn(string text)
    {
        var field = Node.Get<TextField>()!;
        field.TakeFocus();
        ((IKeyboardFocus)field).TextTyped(text);
    }
}
