using Quarl.Host;

namespace Brisel.Shell;

/// <summary>
/// The app's one dialog. Messages that come while another is shown wait for their turn, so nothing displaces a question
/// that hasn't been answered.
/// </summary>
public static class ModalDialog
{
    private static readonly PerHost<DialogQueue> Queue = new(() => new(Engine.Current));

    public enum Mode { ConfirmCancel, Accept, YesNo }

    public enum Response
    {
        A = 0, Confirm = A, Yes = A,
        B = 1, Cancel = B, No = B,
        C = 2, Accept = C,
    }

    /// <summary>Whether a dialog is on the screen.</summary>
    public static bool IsShown => Queue.Value.IsShown;

    /// <param name="callbackAsync">Work that the dialog waits for, with the waiting message instead of its buttons.</param>
    /// <param name="closeImmediately">Whether the dialog closes before the callback runs, so that it may show another.</param>
    public static void ShowSimpleModal(
        Mode mode, string headerText, string bodyText, Action<Response>? callback = null,
        Func<Response, Task>? callbackAsync = null, bool closeImmediately = true, string? awaitingMessage = null) =>
        Queue.Value.Show(new()
        {
            Header = headerText,
            Body = bodyText,
            Buttons = Buttons(mode, bodyText),
            Answered = answer => callback?.Invoke(answer.Response),
            Work = callbackAsync is null ? null : answer => callbackAsync(answer.Response),
            CloseFirst = closeImmediately,
            WaitingMessage = awaitingMessage,
        });

    /// <summary>Shows up to three buttons; one without a label is left out.</summary>
    /// <param name="escape">What the escape key answers; otherwise the last of them.</param>
    public static void ShowCustomSimpleModal(
        string headerText, string bodyText, string? buttonALabel, string? buttonBLabel, string? buttonCLabel, Action<Response>? callback = null,
        Response? escape = null) =>
        Queue.Value.Show(new()
        {
            Header = headerText,
            Body = bodyText,
            Answered = answer => callback?.Invoke(answer.Response),
            Escape = escape,
            Buttons = [.. new (string?, Response)[] { (buttonALabel, Response.A), (buttonBLabel, Response.B), (buttonCLabel, Response.C) }
                .Where(button => !string.IsNullOrEmpty(button.Item1)).Select(button => (button.Item1!, button.Item2))],
        });

    /// <summary>Waits for one of two answers, or for the only one. True for the first.</summary>
    /// <param name="escape">What the escape key answers; otherwise the second.</param>
    public static Task<bool> Ask(string headerText, string bodyText, string first, string? second = null, Response? escape = null)
    {
        var answered = new TaskCompletionSource<bool>();
        ShowCustomSimpleModal(headerText, bodyText, first, second, null, answer => answered.SetResult(answer == Response.A), escape);
        return answered.Task;
    }

    /// <summary>Asks for a text. The second callback hears only which button was pressed.</summary>
    public static void ShowInputModal(
        Mode mode, string headerText, string bodyText, Action<Response, string>? inputCallback, Action<Response>? buttonCallback = null,
        TextFieldKind inputType = TextFieldKind.Plain, string initialValue = "") =>
        Queue.Value.Show(new()
        {
            Header = headerText,
            Body = bodyText,
            Buttons = Buttons(mode, bodyText),
            Field = (inputType, initialValue),
            Answered = answer =>
            {
                inputCallback?.Invoke(answer.Response, answer.Text);
                buttonCallback?.Invoke(answer.Response);
            },
        });

    public static void ShowInputToggleModal(
        string headerText, string bodyText, string toggleText, Action<Response, string, bool> inputToggleCallback,
        TextFieldKind inputType = TextFieldKind.Plain, bool initialToggleState = false) =>
        Queue.Value.Show(new()
        {
            Header = headerText,
            Body = bodyText,
            Buttons = Buttons(Mode.ConfirmCancel, bodyText),
            Field = (inputType, ""),
            Toggle = (toggleText, initialToggleState),
            Answered = answer => inputToggleCallback(answer.Response, answer.Text, answer.On),
        });

    /// <summary>Closes the dialog that is shown without an answer.</summary>
    public static void CloseCurrentModal() => Queue.Value.Close();

    /// <summary>The usual buttons, in the language of the text above them.</summary>
    private static (string, Response)[] Buttons(Mode mode, string text)
    {
        var isHebrew = text.FirstOrDefault(char.IsLetter) is >= '\u0590' and <= '\u05FF';
        return mode switch
        {
            Mode.Accept => [(Say("Ok", "אישור"), Response.Accept)],
            Mode.YesNo => [(Say("Yes", "כן"), Response.Yes), (Say("No", "לא"), Response.No)],
            _ => [(Say("Confirm", "אישור"), Response.Confirm), (Say("Cancel", "ביטול"), Response.Cancel)],
        };

        string Say(string english, string hebrew) => isHebrew ? hebrew : english;
    }
}
