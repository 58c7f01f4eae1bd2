using Quarl.Host;

namespace Brisel.Shell;

public static class AnswerButtons
{
    /// <summary>A button for the answer to a trial. It acts as soon as it is pressed, because the time counts.</summary>
    public static Button AnswerButton(this Node parent, string text, Action answer, ButtonStyle style = ButtonStyle.Normal)
    {
        var button = parent.Button(text, answer, style);
        button.ActsOnPress = true;
        // The pointer rests where the last answer was. That must not suggest the next one.
        button.Colors = button.Colors with { Hovered = button.Colors.Normal };
        return button;
    }
}
