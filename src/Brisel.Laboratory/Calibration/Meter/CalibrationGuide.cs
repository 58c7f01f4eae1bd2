using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Laboratory;

/// <summary>
/// Leads an operator through a procedure: shows one step after the other, waits wherever they have something to do, and says how it ended.
/// </summary>
internal sealed class CalibrationGuide
{
    private readonly Label heading;
    private readonly Label instructions;
    private readonly Button goOn;
    private readonly Button cancel;
    private CancellationTokenSource? running;
    private TaskCompletionSource? pressed;

    public CalibrationGuide(Node page)
    {
        Node = page.Column("Step", Theme.Gap).Flexible().Stretched();
        heading = Node.Text("", Theme.HeadingSize, bold: true);
        instructions = Node.Text("");
        Details = Node.Column("Details", Theme.Gap).Stretched();
        Node.Add("Room").Sized(height: 0).Flexible();
        var bottom = Node.Row("Bottom", Theme.Gap, alignment: Align.MiddleRight);
        cancel = bottom.Button("Cancel", AskToCancel);
        goOn = bottom.Button("Continue", () => pressed?.TrySetResult(), ButtonStyle.Primary);
    }

    public Node Node { get; }

    /// <summary>Holds what belongs to single steps besides their texts.</summary>
    public Node Details { get; }

    /// <summary>Ends the procedure that is running.</summary>
    public CancellationToken Cancellation => running!.Token;

    public void Cancel() => running?.Cancel();

    /// <param name="cancelled">What to say if the operator cancels it.</param>
    /// <param name="describeRest">Says what is left of a procedure that ended early.</param>
    /// <returns>Whether it is over. If not, another one has begun in its place.</returns>
    public async Task<bool> Lead(Func<Task> procedure, string cancelled, Func<string> describeRest)
    {
        using var run = new CancellationTokenSource();
        running = run;
        try
        {
            await procedure();
        }
        catch (OperationCanceledException)
        {
            if (running == run) await ShowEnd(cancelled, describeRest());
        }
        catch (Exception failure)
        {
            Log.Error("Unexpected Calibration Error", failure);
            if (running == run) await ShowEnd($"Calibration Error: {failure.Message}", describeRest());
        }
        if (running != run) return false;
        running = null;
        return true;
    }

    /// <param name="details">What belongs to this step besides its text.</param>
    public void Show(string title, string text, Node? details = null) => Show(title, text, null, details);

    /// <summary>Tells what is going on in this step.</summary>
    public void Tell(string text) => instructions.Text = text;

    /// <summary>Shows what the operator has to do, and waits until it is done.</summary>
    public async Task Ask(string title, string text, Node? details = null)
    {
        Show(title, text, "Continue", details);
        pressed = new();
        await pressed.Task.WaitAsync(Cancellation);
    }

    public async Task ShowEnd(string title, string text)
    {
        Show(title, text, "Finish", null);
        cancel.Node.Active = false;
        pressed = new();
        await pressed.Task;
    }

    private void Show(string title, string text, string? button, Node? details)
    {
        (heading.Text, instructions.Text) = (title, text);
        goOn.Node.Active = button is not null;
        if (button is not null) goOn.SetText(button);
        foreach (var node in Details.Children) node.Active = node == details;
        cancel.Node.Active = true;
    }

    private void AskToCancel() => ModalDialog.ShowSimpleModal(
        ModalDialog.Mode.YesNo, "Cancel?", "Are you sure you want to cancel the current procedure?", answer =>
        {
            if (answer == ModalDialog.Response.Yes) Cancel();
        });
}
