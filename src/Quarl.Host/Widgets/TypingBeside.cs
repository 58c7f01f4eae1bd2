namespace Quarl.Host;

/// <summary>Hands what is typed after a press beside the text fields, here and below, to the one that was used last, or else to the first.</summary>
public sealed class TypingBeside : Component
{
    protected override void OnEnabled() => Engine.Input.TextTyped += TypeOn;

    protected override void OnDisabled() => Engine.Input.TextTyped -= TypeOn;

    private void TypeOn(string text)
    {
        TextField[] fields = [.. Node.GetAll<TextField>()];
        var field = fields.FirstOrDefault(field => field == Engine.Input.LastUsed) ?? fields[0];
        field.TakeFocus();
        ((IKeyboardFocus)field).TextTyped(text);
    }
}
